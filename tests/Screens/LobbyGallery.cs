/*
 * Brings the lobby, its drawers and the list of top players into fixed states for the gallery.
 * OpenLobby registers the screens and loads the lobby without a login; LogInToLobby builds on it,
 * creates an account and logs in; OpenTopPlayers goes one click further. Each returns the host, so
 * that an entry can go on with Advance or more clicks. Entries that need special answers from the
 * server register them before the step that asks for them.
 */
using Korval.Common;
using Korval.Games.SlotMachine;
using Korval.Kit;
using Korval.Lobby;
using Korval.MiniGames;

namespace Korval.Screens;

internal static class LobbyGallery
{
    public static readonly GalleryEntry[] Entries =
    [
        new("lobby", client => LogInToLobby(client).Advance(2)),
        new("lobby-guest", client => OpenLobby(client).Advance(0.5)),
        new("film-lobby-loads", client =>
        {
            OpenLobby(client).Advance(0.5);
            // The lobby is opened first, over a connection without delay. The wrapper is set
            // before LogIn, so the film shows the lobby filling while data arrives 0.2 seconds
            // late.
            NetworkConditions conditions = new() { GetReceiveDelaySeconds = static () => 0.2 };
            client.WrapConnection = connection => new UnreliableConnection(connection, client.Server.Clock, conditions);
            client.LogIn();
        }, Film: new(0.75)),
        new("lobby-more-games", client =>
        {
            TestHost host = LogInToLobby(client);
            host.Engine.Input.TurnWheel(new(800, 500), -5);
            host.Advance(1);
        }),
        new("lobby-rich", client =>
        {
            TestHost host = LogInToLobby(client, 999_999_999_999, "Ổ Bánh Mì Thịt Nướng");
            host.Advance(1);
            // Raised once the lobby has run for a second, so that its parts exist and can react.
            // No time passes here afterwards.
            client.Session.UnreadMessagesChanged.Raise(3);
        }),
        new("lobby-download", client =>
        {
            TestHost host = LogInToLobby(client);
            host.Advance(1);
            // Three states side by side: 64 percent, 20 percent, and null where no fraction is
            // given.
            host.Find("shelf/fish").Get<GameTile>().ShowDownload(0.64f);
            host.Find("shelf/bird").Get<GameTile>().ShowDownload(0.2f);
            host.Find("shelf/chest").Get<GameTile>().ShowDownload(null);
            host.Advance(0.7);
        }),
        new("lobby-jackpots", client =>
        {
            LogInToLobby(client).Advance(1);
            client.Host.Click("floating/jackpots");
            client.Host.Advance(2);
        }),
        new("lobby-news", client =>
        {
            LogInToLobby(client).Advance(1);
            client.Host.Click("floating/jackpots");
            client.Host.Advance(2);
            client.Host.Click("drawer/show news");
            client.Host.Advance(0.5);
        }),
        new("top-players", client => OpenTopPlayers(client).Advance(2)),
        new("top-players-chosen", client =>
        {
            OpenTopPlayers(client).Advance(2);
            client.Host.Engine.Input.Move(TestHost.GetCentre(client.Host.Find("games/diduv")));
            client.Host.Draw().Dispose(); // as in a window, the tile is drawn with the pointer over it before it is clicked
            client.Host.Click("games/diduv");
            client.Host.Advance(1);
        }),
        new("top-players-own", client =>
        {
            // Registered before the list is opened, because opening it sends the command. Rank 5
            // carries the id of the logged-in account, which makes that row the player's own. Gold
            // falls with the rank: 999,999,999,999 for rank 1, then 90,000,000 / rank, so
            // 45,000,000 for rank 2 and 18,000,000 for rank 5.
            client.Server.OnPlayerCommand("UTIL.TOP_GAME_PLAYER", static (session, _) => session.Reply("UTIL.TOP_GAME_PLAYER", reply => reply
                .WriteList([.. Enumerable.Range(1, 14)], (row, rank) => row
                    .WriteLong(rank == 5 ? session.Account!.Id : 30_000 + rank * 37)
                    .WriteString(rank == 5 ? "Mây Trắng" : "Người chơi tên dài thứ " + rank).WriteString("").WriteLong(rank == 1 ? 999_999_999_999 : 90_000_000 / rank))));
            OpenTopPlayers(client).Advance(2);
        }),
        new("top-players-empty", client =>
        {
            // The zero byte stands where the number of rows is expected, so the list is empty.
            client.Server.OnPlayerCommand("UTIL.TOP_GAME_PLAYER", static (session, _) => session.Reply("UTIL.TOP_GAME_PLAYER", reply => reply.WriteByte(0)));
            OpenTopPlayers(client).Advance(2);
        }),
        new("game-entry", client =>
        {
            client.LogIn();
            // With UsesFullClient this entry registers no screens itself and doesn't go through
            // OpenLobby.
            client.Host.Engine.Scenes.Load("Chest");
            client.Host.Advance(1.8);
        }, UsesFullClient: true),
        new("slot-machine", client =>
        {
            LogInToLobby(client).Advance(1);
            // The game must be added before its scene is loaded by name.
            SlotMachineGame.Add(client.Host.Engine);
            client.Host.Engine.Scenes.Load("SlotMachineScene");
            client.Host.Advance(1.5);
        }),
    ];

    private static TestHost OpenTopPlayers(TestClient client)
    {
        LogInToLobby(client).Advance(1);
        client.Host.Click("entries/TopPlayers");
        return client.Host;
    }

    private static TestHost OpenLobby(TestClient client)
    {
        // Components, screens and games are registered first, so that the lobby finds them when
        // its scene loads.
        PlayerEventHandler.AddComponents(client.Host.Engine);
        LobbyScreens.Add(client.Host.Engine);
        PlaceholderGames.AddAll(client.Host.Engine);
        MiniGameScreens.Add(client.Host.Engine);
        client.Host.Engine.Scenes.Load(SceneNames.Lobby);
        return client.Host;
    }

    private static TestHost LogInToLobby(TestClient client, long gold = 1_234_567, string name = "Mây Trắng")
    {
        // The lobby is already on screen when the login happens, as it is for a player who starts
        // as a guest.
        OpenLobby(client).Advance(0.1);
        // Name and gold are set between creating the account and logging in, so the client gets
        // these values with the login and needs no later update.
        Practice.Account account = client.Server.Accounts.Create("maytrang", "matkhau1");
        (account.DisplayName, account.Gold) = (name, gold);
        client.LogIn();
        return client.Host;
    }
}

/*
 * Shows the launcher of the mini games and their windows over the lobby and over card tables.
 * Lobby entries and sample entries run in the full client, where the lobby and the launcher are
 * already set up. The entries for the compact launcher put together a bare table with just the
 * screens they need. Each helper logs in first, then acts, then lets time pass so that animations
 * reach the wanted point.
 */
using Korval.Common;
using Korval.Engine;
using Korval.Games.CaoThap;
using Korval.Games.Feast;
using Korval.Kit;
using Korval.MiniGames;

namespace Korval.Screens;

internal static class MiniGameGallery
{
    public static readonly GalleryEntry[] Entries =
    [
        CreateLobbyEntry("launcher", static host => host.Click("mini games/button")),
        CreateLobbyEntry("launcher-won", static host =>
        {
            host.Click("mini games/button");
            // The round ends while the launcher is open, so the result appears inside it.
            host.Engine.Get<DiceRound>().End(DiceSide.Tai);
        }),
        CreateLobbyEntry("mini-button-list", static host => host.Click("shelf/tlmn")),
        CreateLobbyEntry("mini-button-chart", static host => host.Click("entries/TopPlayers")),
        CreateLobbyEntry("mini-button-table", static host => OpenCardTable(host)),
        CreateLobbyEntry("mini-button-dragged", static host =>
        {
            OpenCardTable(host);
            // Without the release, the button is shown while it is still held.
            host.Drag(TestHost.GetCentre(host.Find("mini games/floating")), new(500, 500), release: false);
        }),
        CreateLobbyEntry("minis-over-table", static host =>
        {
            OpenCardTable(host);
            // Both windows must be open before the click below, which needs the start button of
            // the second one. The half second lets them finish opening.
            host.Engine.Get<GameRegistry>().OpenWindow(FeastGame.Info.Id);
            host.Engine.Get<GameRegistry>().OpenWindow(CaoThapGame.Info.Id);
            host.Advance(0.5);
            host.Click("Windows/caothap/start");
            host.Advance(2);
        }),
        CreateSampleEntry("mini-sample", static host => host.Click("Windows/war/spin"), 3),
        CreateSampleEntry("mini-win", static host => host.Click("Windows/war/spin"), 2.6, drawnNumber: 777),
        CreateSampleEntry("mini-waits", static host => host.Click("Windows/war/spin"), 0.5),
        CreateSampleEntry("mini-lists", static host => host.Click("Windows/war/best wins button"), 0.6),
        CreateCompactLauncherEntry("launcher-compact", new(1600, 520)),
        CreateCompactLauncherEntry("launcher-compact-left", new(100, 820)),
    ];

    /// <summary>Shows features that all mini games share, in a game that exists only for tests.</summary>
    private static GalleryEntry CreateSampleEntry(string name, Action<TestHost> click, double waitSeconds, int drawnNumber = 940) => new(name, client =>
    {
        client.LogIn();
        // The server answers with the same drawn number each time, so the picture doesn't depend
        // on chance. Pass another one, such as 777, to show a different result.
        SampleGame.RegisterCommands(client.Server, _ => drawnNumber);
        // The game has to be known to the engine before its window can be opened by key.
        client.Host.Engine.AddGame(SampleGame.Info, SampleGame.MakeNode);
        client.Games.OpenWindow(SampleGame.ServerKey);
        client.Host.Advance(0.5);
        click(client.Host);
        client.Host.Advance(waitSeconds);
    }, UsesFullClient: true);

    private static GalleryEntry CreateCompactLauncherEntry(string name, System.Numerics.Vector2 buttonPosition) => new(name, client =>
    {
        client.LogIn();
        client.Host.Show(new("table", Box.FillParent, new Picture("places/table-jade"))).SendToBack();
        // Without UsesFullClient, the sound manager, the games and the launcher have to be added
        // by hand, and before the launcher's button is used.
        client.Host.Engine.Add(new SoundManager(client.Host.Engine));
        PlaceholderGames.AddAll(client.Host.Engine);
        MiniGameScreens.Add(client.Host.Engine, compactLauncher: true);
        client.Host.Advance(0.5);
        // The button is moved before the launcher opens, so the entries show how it unfolds from
        // different places, such as near the left edge.
        client.Host.Drag(TestHost.GetCentre(client.Host.Find("mini games/floating")), buttonPosition);
        client.Host.Advance(0.5);
        client.Host.Click("mini games/button");
        client.Host.Advance(0.8);
    });

    /// <summary>Opens a mini game at each side of a card table.</summary>
    public static void OpenWindowsAtTheSides(TestClient client)
    {
        // Call this with the login done and the table on screen. It waits a second for both
        // windows to open.
        client.Games.OpenWindow(CaoThapGame.Info.Id);
        client.Games.OpenWindow(FeastGame.Info.Id);
        client.Host.Advance(1);
    }

    private static void OpenCardTable(TestHost host)
    {
        // Needs the lobby on screen. The 2 seconds let the game's screen open, and the 9 seconds
        // cover joining a table and the start of a match.
        host.Click("shelf/tlmn");
        host.Advance(2);
        host.Click("quick");
        host.Advance(9);
    }

    private static GalleryEntry CreateLobbyEntry(string name, Action<TestHost> open) => new(name, client =>
    {
        client.LogIn();
        client.Host.Advance(1);
        open(client.Host);
        // Comes on top of the waits inside the open action: "minis-over-table" is pictured 2.8
        // seconds after its last click.
        client.Host.Advance(0.8);
    }, UsesFullClient: true);
}

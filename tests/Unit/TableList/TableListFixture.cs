/*
 * Sets up a logged-in client and a practice server for the tests of the table list, and records
 * what the client sends. The constructor installs default handlers that answer from Tables,
 * RaiseLimit and NewTableNumber at the time of each request, so a test can change these at any
 * point. OpenTableList then puts the player at a place on the server and loads the screen. A test
 * has to call it at least once, because Dispose compares the number of objects and tweens with the
 * count taken there.
 */
using Korval.CardTable.List;
using Korval.Common;
using Korval.Net;

namespace Korval.Tests.TableList;

/// <summary>
/// The base of tests with a player at the table list. Each test defines the tables on the server, and can check all requests.
/// </summary>
public abstract class TableListFixture : IDisposable
{
    private readonly HashSet<string> refusedCommands = [];
    /// <summary>
    /// Counted before the first screen is loaded and kept when a test opens the list again, so that
    /// leftovers of all its screens add up.
    /// </summary>
    private int? initialItemCount;

    protected TableListFixture()
    {
        Client.LogIn();
        Client.Host.Engine.Scenes.Add("Lobby", static () => new Node("lobby"));
        PlaceholderGames.AddAll(Client.Host.Engine);
        TableListScreens.Add(Client.Host.Engine);
        // The hook is installed after LogIn, so the commands of the login are not recorded. A
        // command is recorded before the refusal is decided, so CountRequests includes refused
        // requests.
        Client.Server.Options.ShouldRefuseCommand = command =>
        {
            SentCommands.Add(command);
            return refusedCommands.Contains(command);
        };
        Client.Server.OnPlayerCommand("LIST_ZONE_TABLE", (session, _) => session.Reply("LIST_ZONE_TABLE", reply =>
        {
            reply.WriteInt(Tables.Count);
            foreach (ServerTable table in Tables)
            {
                // SeatCount is missing from the row, so the client can learn the number of seats
                // only from GET_TABLE_DATA.
                reply.WriteShort(table.Id).WriteString("Bàn").WriteByte(0).WriteByte(table.BetIndex).WriteByte(table.PlayerCount).WriteByte(0).WriteBool(table.IsClosed);
            }
        }));
        Client.Server.OnPlayerCommand("GET_TABLE_DATA", (session, request) =>
        {
            string path = request.ReadAsciiString();
            RequestedTables.Add(path);
            // The dot keeps table 7 from matching a path that ends in ".17". A table that is not
            // in Tables, such as one from an invitation, gets 4 seats.
            int size = Tables.Find(table => path.EndsWith($".{table.Id}", StringComparison.Ordinal))?.SeatCount ?? 4;
            session.Reply("GET_TABLE_DATA", reply => reply.WriteAsciiString("").WriteByte(1)
                .WriteLong(1).WriteAsciiString("haiau").WriteAsciiString("").WriteShort(3).WriteLong(5).WriteLong(5).WriteLong(5).WriteByte(0)
                .WriteByte(3).WriteAsciiString("password").WriteString("").WriteAsciiString("maxNumberOfSlot").WriteString($"{size}").WriteAsciiString("maxBet").WriteString(RaiseLimit).WriteByte(0).WriteByte(0));
        });
        Client.Server.OnPlayerCommand("ENTER_PLACE", (session, request) =>
        {
            // Gives entries such as "Lobby.1.1.17 'lua' 1": the path, the password in quotes and
            // the byte that follows. The fields must be read in this order.
            EnteredTables.Add($"{request.ReadAsciiString()} '{request.ReadString()}' {request.ReadByte()}");
            session.Reply("ENTER_PLACE");
        });
        Client.Server.OnPlayerCommand("CREATE_RULE", (session, request) =>
        {
            CreatedTables.Add(FormatTableOptions(request));
            session.Reply("CREATE_RULE", reply => reply.WriteAsciiString(NewTableNumber));
        });
    }

    protected sealed record ServerTable(int Id, int BetIndex, int PlayerCount, bool IsClosed = false, int SeatCount = 4);

    protected TestClient Client { get; } = new();
    protected SessionData Session => Client.Session;
    protected string Scene => Client.Host.Engine.Scenes.CurrentName;

    protected List<ServerTable> Tables { get; } = [];
    /// <summary>
    /// A string rather than a number, so that a test can send text that is not a number.
    /// </summary>
    protected string RaiseLimit { get; set; } = "50";
    protected string NewTableNumber { get; set; } = "25";

    /// <summary>The commands of all requests, in order.</summary>
    protected List<string> SentCommands { get; } = [];
    protected List<string> RequestedTables { get; } = [];
    protected List<string> EnteredTables { get; } = [];
    protected List<string> CreatedTables { get; } = [];

    protected int CountRequests(string command) => SentCommands.Count(sentCommand => sentCommand == command);
    /// <summary>
    /// Applies to each later request with this command until AcceptAllCommands is called.
    /// </summary>
    protected void RefuseCommand(string command) => refusedCommands.Add(command);
    protected void AcceptAllCommands() => refusedCommands.Clear();

    // Formats everything after the bet: the number of options, then the options themselves.
    private static string FormatTableOptions(IncomingMessage request)
    {
        // The first byte is the bet index. If nothing follows it, the result is only "2:", for
        // example.
        List<string> options = [$"{request.ReadByte()}:"];
        if (request.RemainingBytes > 0)
        {
            options.Add($"{request.ReadByte()}");
        }

        while (request.RemainingBytes > 0)
        {
            options.Add($"{request.ReadAsciiString()}={request.ReadString()}");
        }

        return string.Join(' ', options);
    }

    /// <param name="placesToEnter">The number of places on the server that the player still has to enter to reach the bets.</param>
    /// <param name="path">Where the player is according to the server, if this does not match the number of places.</param>
    protected void OpenTableList(string zone = "1", long gold = 1_000_000, int placesToEnter = 0, string? path = null)
    {
        // The account on the server and the session of the client get the same balance, so that
        // both judge a bet by the same amount.
        Client.Account!.Gold = Session.chipBalance = gold;
        Client.Host.Engine.Get<MoneyManager>().OnLoginUpdateCurrCoin();
        // A new table record also clears what an earlier table has left in the session, such as a
        // reason for leaving.
        Session.table = new(PlaceholderGames.GetCardGame(zone)) { ServerPlacesToEnter = placesToEnter };
        initialItemCount ??= Client.Host.OwnedObjectAndTweenCount;
        // Without a path, the place follows from the count: 2 stands for the lobby, 1 for the game
        // and 0 for its room 0.
        Client.Connection!.Session!.LocationPath = path ?? placesToEnter switch { 2 => "Lobby", 1 => $"Lobby.{zone}", _ => $"Lobby.{zone}.0" };
        Client.Host.Engine.Scenes.Load(SceneNames.TableList);
        Client.Host.Advance(0.5);
    }

    protected void ClickAndWait(string path, double seconds = 0.5)
    {
        Client.Host.Click(path);
        Client.Host.Advance(seconds);
    }

    protected string GetText(string path) => Client.Host.Find(path).FindAll<Label>(includeHidden: true).First().PlainText;

    /// <summary>
    /// Raises the event in the client directly, without a request to the server. The defaults name
    /// table 17 in room 1, with a password and bet 4.
    /// </summary>
    protected void Invite(int level = 4, int zone = 1, int table = 17, string password = "lua")
    {
        Session.InvitationReceived.Raise(new("haiau", zone, table, password, level));
        Client.Host.Advance(0.1);
    }

    /// <summary>Checks that nothing keeps running after the screen has been closed.</summary>
    public void Dispose()
    {
        // The current screen still owns objects, so it is destroyed before they are counted. A
        // game scene that a test has ended in is handled in the same way.
        if (Client.Host.Engine.Scenes.Current is { IsInScene: true } screen)
        {
            screen.Destroy();
        }

        Assert.Equal(initialItemCount, Client.Host.OwnedObjectAndTweenCount);
        Client.Dispose();
        GC.SuppressFinalize(this);
    }
}

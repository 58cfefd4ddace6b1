using Korval.CardTable.List;
using Korval.Common;
using Korval.Net;

namespace Korval.Tests.TableList;

/// <summary>A player at the table list, a server whose tables the test lays out, and all that was asked of it.</summary>
public abstract class TableListFixture : IDisposable
{
    private readonly HashSet<string> refused = [];
    private int? heldBefore;

    protected TableListFixture()
    {
        Client.LogIn();
        Client.Host.Engine.Scenes.Add("Lobby", static () => new Node("lobby"));
        BlankGames.Add(Client.Host.Engine);
        TableListScreens.Add(Client.Host.Engine);
        Client.Server.Options.ShouldRefuse = command =>
        {
            Asked.Add(command);
            return refused.Contains(command);
        };
        Client.Server.OnPlayerCommand("LIST_ZONE_TABLE", (session, _) => session.Reply("LIST_ZONE_TABLE", reply =>
        {
            reply.WriteInt(Tables.Count);
            foreach (ServerTable table in Tables)
            {
                reply.WriteShort(table.Id).WriteString("Bàn").WriteByte(0).WriteByte(table.Level).WriteByte(table.Seated).WriteByte(0).WriteBool(table.Closed);
            }
        }));
        Client.Server.OnPlayerCommand("GET_TABLE_DATA", (session, request) =>
        {
            string path = request.ReadAsciiString();
            Looked.Add(path);
            int size = Tables.Find(table => path.EndsWith($".{table.Id}", StringComparison.Ordinal))?.Size ?? 4;
            session.Reply("GET_TABLE_DATA", reply => reply.WriteAsciiString("").WriteByte(1)
                .WriteLong(1).WriteAsciiString("haiau").WriteAsciiString("").WriteShort(3).WriteLong(5).WriteLong(5).WriteLong(5).WriteByte(0)
                .WriteByte(3).WriteAsciiString("password").WriteString("").WriteAsciiString("maxNumberOfSlot").WriteString($"{size}").WriteAsciiString("maxBet").WriteString(Maximum).WriteByte(0).WriteByte(0));
        });
        Client.Server.OnPlayerCommand("ENTER_PLACE", (session, request) =>
        {
            Entered.Add($"{request.ReadAsciiString()} '{request.ReadString()}' {request.ReadByte()}");
            session.Reply("ENTER_PLACE");
        });
        Client.Server.OnPlayerCommand("CREATE_RULE", (session, request) =>
        {
            Created.Add(Wishes(request));
            session.Reply("CREATE_RULE", reply => reply.WriteAsciiString(NewTable));
        });
    }

    protected sealed record ServerTable(int Id, int Level, int Seated, bool Closed = false, int Size = 4);

    protected TestClient Client { get; } = new();
    protected SessionData Session => Client.Session;
    protected string Scene => Client.Host.Engine.Scenes.CurrentName;

    protected List<ServerTable> Tables { get; } = [];
    protected string Maximum { get; set; } = "50";
    protected string NewTable { get; set; } = "25";

    /// <summary>The commands of all requests, in order.</summary>
    protected List<string> Asked { get; } = [];
    protected List<string> Looked { get; } = [];
    protected List<string> Entered { get; } = [];
    protected List<string> Created { get; } = [];

    protected int Times(string command) => Asked.Count(asked => asked == command);
    protected void Refuse(string command) => refused.Add(command);
    protected void Grant() => refused.Clear();

    // Every byte behind the bet: the announced number of wishes, then the wishes themselves.
    private static string Wishes(IncomingMessage request)
    {
        List<string> read = [$"{request.ReadByte()}:"];
        if (request.RemainingBytes > 0)
        {
            read.Add($"{request.ReadByte()}");
        }

        while (request.RemainingBytes > 0)
        {
            read.Add($"{request.ReadAsciiString()}={request.ReadString()}");
        }

        return string.Join(' ', read);
    }

    /// <param name="ahead">How many places lie between the player and the bets.</param>
    /// <param name="path">Where the server sees him, if not there.</param>
    protected void Open(string zone = "1", long gold = 1_000_000, int ahead = 0, string? path = null)
    {
        Client.Account!.Gold = Session.chipBalance = gold;
        Client.Host.Engine.Get<MoneyManager>().OnLoginUpdateCurrCoin();
        Session.table = new(BlankGames.Of(zone)) { PlacesToEnter = ahead };
        heldBefore ??= Client.Host.StillHeld;
        Client.Link!.Session!.Path = path ?? ahead switch { 2 => "Lobby", 1 => $"Lobby.{zone}", _ => $"Lobby.{zone}.0" };
        Client.Host.Engine.Scenes.Load(SceneNames.TableList);
        Client.Host.Advance(0.5);
    }

    protected void Press(string path, double wait = 0.5)
    {
        Client.Host.Click(path);
        Client.Host.Advance(wait);
    }

    protected string TextOf(string path) => Client.Host.Find(path).FindAll<Label>(includeHidden: true).First().PlainText;

    protected void Invite(int level = 4, int zone = 1, int table = 17, string password = "lua")
    {
        Session.InvitationReceived.Raise(new("haiau", zone, table, password, level));
        Client.Host.Advance(0.1);
    }

    /// <summary>Whatever a test did, the screen ends without a trace.</summary>
    public void Dispose()
    {
        if (Client.Host.Engine.Scenes.Current is { IsLive: true } screen)
        {
            screen.Destroy();
        }

        Assert.Equal(heldBefore, Client.Host.StillHeld);
        Client.Dispose();
        GC.SuppressFinalize(this);
    }
}

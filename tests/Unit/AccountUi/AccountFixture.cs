using Korval.AccountUi;
using Korval.AccountUi.Frame;
using Korval.Boot.Chat;
using Korval.Common;
using Korval.Lobby;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.AccountUi;

/// <summary>A player at his account screens, with a practice server behind them; what he would be told is written down.</summary>
public abstract class AccountFixture : IDisposable
{
    private readonly List<TestClient> clients = [];

    protected PracticeServer Server { get; } = new(new() { RandomSeed = 1, HashRounds = 1 });
    protected TestClient Client => clients[0];
    protected TestHost Host => Client.Host;
    protected List<string> Said => Client.Panels.Said;

    protected static Node[] Screens(TestClient client) => [.. client.Host.Engine.Get<Layers>()[Layer.Windows].Children.Where(static node => node.TryGet<AccountFrame>() != null)];
    protected Node Screen => Screens(Client)[^1];

    /// <summary>A player with so much Gold comes in.</summary>
    protected TestClient Join(string name = "maytrang", long gold = 1_000_000, TimeProvider? clock = null)
    {
        Account account = Server.Accounts.Find(name) ?? Server.Accounts.Create(name, "matkhau1");
        (account.Gold, account.Phone) = (gold, "0912345678");
        TestClient client = new(Server, new() { DataFolder = Directory.CreateTempSubdirectory("korval").FullName, Clock = clock ?? TimeProvider.System });
        client.Host.FrameBegins += clients.Count == 0 ? Server.Advance : static _ => { };
        clients.Add(client);
        PlayerEvents.Add(client.Host.Engine);
        LobbyScreens.Add(client.Host.Engine);
        BlankGames.Add(client.Host.Engine);
        AccountScreens.Add(client.Host.Engine);
        ChatScreens.Add(client.Host.Engine);
        client.LogIn(name);
        return client;
    }

    protected void Open(Door door, TestClient? client = null)
    {
        (client ?? Client).Host.Engine.Get<ScreenOpener>().Open(door);
        Wait(1);
    }

    /// <summary>Presses something on the screen in front.</summary>
    protected void Press(string path, TestClient? client = null)
    {
        client ??= Client;
        client.Host.Click(Screens(client)[^1].Find(path) ?? throw new InvalidOperationException($"There is no '{path}'."));
    }

    /// <summary>The server answers a command only when the test does.</summary>
    protected List<(Session Session, IncomingMessage Request)> Hold(string command)
    {
        List<(Session, IncomingMessage)> held = [];
        Server.OnPlayerCommand(command, (session, request) => held.Add((session, request)));
        return held;
    }

    /// <summary>All clients step together.</summary>
    protected void Wait(double seconds)
    {
        for (double end = Host.Now + seconds; Host.Now < end;)
        {
            clients.ForEach(static client => client.Host.Frame());
        }
    }

    protected static string TextOf(Node node, string path) => node.Get<Label>(path).PlainText;

    /// <summary>The texts of a list's rows, each joined by blanks.</summary>
    protected static string[] Rows(Node screen, string list) => [.. screen.Find(list + "/content")!.Children
        .Select(static row => string.Join(' ', row.FindAll<Label>().Select(static label => label.PlainText).Where(static text => text.Length > 0)))];

    public void Dispose()
    {
        foreach (TestClient client in clients)
        {
            string folder = client.Host.Engine.Preferences.DataFolder!;
            client.Dispose();
            Directory.Delete(folder, recursive: true);
        }

        Server.Dispose();
        GC.SuppressFinalize(this);
    }
}

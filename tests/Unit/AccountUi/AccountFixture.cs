using Korval.AccountUi;
using Korval.AccountUi.Frame;
using Korval.Boot.Chat;
using Korval.Common;
using Korval.Lobby;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.AccountUi;

/// <summary>Tests of the account screens with one or more players on a practice server. Messages to the players are recorded.</summary>
public abstract class AccountFixture : IDisposable
{
    private readonly List<TestClient> clients = [];

    protected PracticeServer Server { get; } = new(new() { RandomSeed = 1, PasswordHashRounds = 1 });
    protected TestClient Client => clients[0];
    protected TestHost Host => Client.Host;
    protected List<string> Messages => Client.Panels.ShownTexts;

    protected static Node[] GetScreens(TestClient client) => [.. client.Host.Engine.Get<Layers>()[Layer.Windows].Children.Where(static node => node.TryGet<AccountFrame>() != null)];
    protected Node Screen => GetScreens(Client)[^1];

    /// <summary>Starts a client and logs in a player with this amount of Gold.</summary>
    protected TestClient LogInPlayer(string name = "maytrang", long gold = 1_000_000, TimeProvider? clock = null)
    {
        Account account = Server.Accounts.Find(name) ?? Server.Accounts.Create(name, "matkhau1");
        (account.Gold, account.Phone) = (gold, "0912345678");
        TestClient client = new(Server, new() { DataFolder = Directory.CreateTempSubdirectory("korval").FullName, Clock = clock ?? TimeProvider.System });
        client.Host.FrameStarting += clients.Count == 0 ? Server.Advance : static _ => { };
        clients.Add(client);
        PlayerEventHandler.AddComponents(client.Host.Engine);
        LobbyScreens.Add(client.Host.Engine);
        PlaceholderGames.AddAll(client.Host.Engine);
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

    /// <summary>Clicks a node of the account screen in front.</summary>
    protected void Click(string path, TestClient? client = null)
    {
        client ??= Client;
        client.Host.Click(GetScreens(client)[^1].Find(path) ?? throw new InvalidOperationException($"There is no '{path}'."));
    }

    /// <summary>Prevents the server from replying to requests with this command, so that the test can reply later.</summary>
    protected List<(Session Session, IncomingMessage Request)> InterceptRequests(string command)
    {
        List<(Session, IncomingMessage)> interceptedRequests = [];
        Server.OnPlayerCommand(command, (session, request) => interceptedRequests.Add((session, request)));
        return interceptedRequests;
    }

    /// <summary>Advances all clients together.</summary>
    protected void Wait(double seconds)
    {
        for (double end = Host.Now + seconds; Host.Now < end;)
        {
            clients.ForEach(static client => client.Host.RunFrame());
        }
    }

    protected static string GetText(Node node, string path) => node.Get<Label>(path).PlainText;

    /// <summary>Returns the texts of each row of a list, joined by spaces.</summary>
    protected static string[] GetRowTexts(Node screen, string list) => [.. screen.Find(list + "/content")!.Children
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

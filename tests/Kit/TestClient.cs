using System.Text;
using Korval.Boot.Login;
using Korval.Common;
using Korval.Engine;
using Korval.Games;
using Korval.MiniGames;
using Korval.Net;
using Korval.Practice;

namespace Korval.Kit;

/// <summary>
/// A client without a window, connected to a practice server in the same process. By default, the client creates this server and advances
/// its clock. If the test passes an existing server, the test must advance the server's clock itself.
/// </summary>
public sealed class TestClient : IDisposable
{
    private readonly bool ownsServer, isFullClient;
    private double lastServerFrameTime;

    /// <summary>Creates a client with only the shared services, for tests of single screens.</summary>
    public TestClient(PracticeServer? server = null, HostOptions? options = null) : this(server, options, isFullClient: false)
    {
        Host.Engine.Add(new SessionData());
        Host.Engine.Add(new AppUtil(Host.Engine, CreateSettings())).InitRequestSender();
        Host.Engine.Add(new GameRegistry(Host.Engine));
        ScreenOpener screenOpener = Host.Engine.Add(new ScreenOpener(Host.Engine));
        screenOpener.Add(Door.Settings, () => Panels.ShownTexts.Add("settings"));
        screenOpener.Add(Door.Events, () => Panels.ShownTexts.Add("events"));
        screenOpener.Add(Door.Chat, () => Panels.openChatBox(ChatChannel.General));
        Host.Engine.Add<IAppPanels>(Panels);
        Host.Engine.Add<ILogin>(Panels);
        Host.Engine.Add<IPlayerInfoPanel>(Panels);
        Host.Engine.Add<IReports>(Panels);
        Host.Engine.Add<ICoins>(Panels);
        Host.Engine.Add<IInvites>(Panels);
        Host.Engine.Add<IBanners>(Panels);
        Host.Engine.Add<IWebPages>(Panels);
        Host.Engine.Add<IChat>(Panels);
        Host.Engine.Add(new Layers(Host.Engine));
    }

    private TestClient(PracticeServer? server, HostOptions? options, bool isFullClient)
    {
        Host = new(options);
        this.isFullClient = isFullClient;
        ownsServer = server == null;
        Server = server ?? new(new() { RandomSeed = 1, Log = Host.Log, PasswordHashRounds = 1 });
        if (!ownsServer)
        {
            Host.WatchLog(Server.Log);
        }

        Host.GetWebPage = address => Server.OpenPage(address) is { } page ? Encoding.UTF8.GetBytes(page) : null;
        if (ownsServer)
        {
            Host.FrameStarting += seconds => Server.Advance(seconds);
        }
    }

    /// <summary>Creates and starts the complete client as players use it. <see cref="LogIn"/> takes it to the lobby.</summary>
    /// <param name="server">If null, the client creates its own server.</param>
    /// <param name="options">The data folder in the options stores the player's login.</param>
    /// <param name="configureHost">Called before the client starts. Can add services that only some computers have, such as an app store.</param>
    /// <param name="usesAlternativeLayouts">Whether to use the alternative layouts that the settings file offers for some screens.</param>
    public static TestClient CreateFullClient(PracticeServer? server = null, HostOptions? options = null, Action<Host>? configureHost = null, bool usesAlternativeLayouts = false)
    {
        TestClient client = new(server, options, isFullClient: true);
        configureHost?.Invoke(client.Host.Engine);
        new KorvalClient(client.Host.Engine, client.CreateSettings())
        {
            UsesCompactLauncher = usesAlternativeLayouts,
            UsesSecondTienLenBoard = usesAlternativeLayouts,
            UsesPearlsWindowBlindLayout = usesAlternativeLayouts,
        }.Start();
        return client;
    }

    private ServerSettings CreateSettings() => new()
    {
        CreateConnection = () =>
        {
            IConnection connection = WrapConnection(Connection = new PipeConnection(Server));
            connection.Received += _ => (lastServerFrameTime, SecondsBetweenServerFrames) = (Host.Now, Host.Now - lastServerFrameTime);
            return connection;
        },
        Commands = Server.Commands,
        GameDataUrl = Server.Options.WebAddress,
        CountryPageUrl = "http://127.0.0.1/country-by-address",
    };

    public TestHost Host { get; }

    /// <summary>The server to which the next connection is made. Tests replace it to simulate a restart.</summary>
    public PracticeServer Server { get; set; }
    public SessionData Session => Host.Engine.Get<SessionData>();
    public AppUtil Util => Host.Engine.Get<AppUtil>();
    public GameRegistry Games => Host.Engine.Get<GameRegistry>();

    /// <summary>Records the panels and messages that the client shows, unless a test adds the real panels.</summary>
    public RecordingPanels Panels { get; } = new();

    /// <summary>Called with each new connection. Returns the connection to use, which can be a wrapper such as <see cref="UnreliableConnection"/>.</summary>
    public Func<IConnection, IConnection> WrapConnection { get; set; } = static connection => connection;

    /// <summary>From the next connection on, the server behaves in unusual but valid ways: see <see cref="UnusualServerConnection"/>.</summary>
    public void UseUnusualServer(int seed)
    {
        Server.Options.UsesUnusualTableBehaviour = true;
        Func<IConnection, IConnection> previousWrap = WrapConnection;
        WrapConnection = connection => previousWrap(new UnusualServerConnection(connection, Server.Clock, seed, () => Host.Engine.Scenes.CurrentName));
        Server.Options.PageLength = seed % 2 == 0 ? 3 : 30;
        Server.Options.SuppressedChatEvent = (seed % 3) switch { 0 => "CHAT.MSG", 1 => "BROADCAST", _ => null };
    }

    /// <summary>From the next connection on, simulates the delays of the real server: see <see cref="NetworkConditions.CreateSlow"/>.</summary>
    public void UseSlowConnection(int seed)
    {
        Func<IConnection, IConnection> previousWrap = WrapConnection;
        NetworkConditions conditions = NetworkConditions.CreateSlow(seed);
        WrapConnection = connection => new UnreliableConnection(previousWrap(connection), Server.Clock, conditions);
    }

    /// <summary>The latest connection. <see cref="BreakConnection"/> breaks it.</summary>
    public PipeConnection? Connection { get; private set; }

    /// <summary>Seconds between the latest two messages from the server.</summary>
    public double SecondsBetweenServerFrames { get; private set; }

    public Account? Account => Connection?.Session?.Account;

    /// <summary>Connects to the server and waits until the connection is open.</summary>
    public RequestSender Connect()
    {
        RequestSender sender = Util.connectionActive ? Util.requestSender! : Util.InitRequestSender();
        sender.Socket.UntilDestroyed.Run(sender.Socket.Connect());
        Host.AdvanceUntil(() => sender.Socket.IsConnected, conditionDescription: "the connection");
        return sender;
    }

    /// <summary>Connects and logs a player in, without using the login form. A complete client then shows the lobby.</summary>
    /// <param name="name">The name of the account, which is created if it does not exist.</param>
    /// <param name="keepsGameWindow">True to keep the game window that each login opens over the lobby. Otherwise this window is closed.</param>
    public Account LogIn(string name = "maytrang", bool keepsGameWindow = false)
    {
        Account account = Server.Accounts.Find(name) ?? Server.Accounts.Create(name, "matkhau1");
        if (isFullClient)
        {
            Host.AdvanceUntil(() => Host.Root.Find("Panels/login") is { Active: true } || Host.Engine.Scenes.CurrentName == "Lobby", conditionDescription: "the login panel");
            Host.Engine.Get<PlayerLogin>().DoLogin(name, "matkhau1", remember: false);
            Host.AdvanceUntil(() => Session.loggedIn, conditionDescription: "the lobby");
            if (!keepsGameWindow)
            {
                CloseGameWindows();
            }

            return account;
        }

        RequestSender sender = Connect();
        sender.Send(new OutgoingRequest("LOGIN_EX").WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0)
            .WriteAsciiString(name).WriteString("matkhau1").WriteString(AppUtil.PlatformTag).WriteString("VN").WriteByte(1), reply =>
        {
            Session.userId = reply.ReadLong();
            Session.nickname = reply.ReadAsciiString();
            Session.displayName = reply.ReadString();
            Session.loginType = "log";
            Session.loggedIn = true;
            Session.chipBalance = account.Gold;
        });
        Host.AdvanceUntil(() => Session.loggedIn, conditionDescription: "the login");
        if (Host.Engine.TryGet<MoneyManager>() is { } moneyManager)
        {
            moneyManager.OnLoginUpdateCurrCoin();
        }
        else
        {
            Host.Root.Add(Host.Engine.Add(new MoneyManager()));
        }

        Host.Engine.Get<ILogin>().LoggedIn.Raise(Session.userId);
        return account;
    }

    private void CloseGameWindows()
    {
        foreach (GameWindow window in Host.Root.FindAll<GameWindow>().ToArray())
        {
            window.Close();
        }

        Host.AdvanceUntil(() => !Host.Root.FindAll<GameWindow>().Any() && Host.Find("game windows/scrim") is { Active: false }, conditionDescription: "the game windows to close");
    }

    /// <summary>Makes the server close the connection.</summary>
    public void BreakConnection() => Connection?.Session?.Disconnect();

    public void Dispose()
    {
        Host.Dispose();
        if (ownsServer)
        {
            Server.Dispose();
        }
    }
}

/// <summary>Takes the place of the app's panels and records what they would have shown to the player.</summary>
public sealed class RecordingPanels : IAppPanels, ILogin, IPlayerInfoPanel, IReports, ICoins, IInvites, IBanners, IWebPages, IChat
{
    public bool IsOpen { get; set; }
    public IReadOnlyList<string> ChatTicker { get; set; } = [];
    public Signal<IReadOnlyList<string>> ChatTickerChanged { get; } = new();
    public Signal<ChatMessage> GeneralMessageReceived { get; } = new();
    public Signal<ChatMessage> PrivateMessageReceived { get; } = new();

    /// <summary>Answers yes to the latest question. Null if no question has been shown.</summary>
    public Action? ConfirmLastQuestion { get; private set; }

    /// <summary>Everything that the client has shown: messages with their text, questions as "? text", and panels by name.</summary>
    public List<string> ShownTexts { get; } = [];
    public bool IsDisconnectPanelShown { get; private set; }

    public Signal<long> LoggedIn { get; } = new();

    public void showLogPanel(string mode) => ShownTexts.Add("login: " + mode);
    public void PlayNow() => ShownTexts.Add("play now");
    public void DoAuthen(Component screen, Control pressedControl) => ShownTexts.Add("verification");
    public void showProcessing(bool show) { }

    public void showDisconnectPanel(bool show)
    {
        IsDisconnectPanelShown = show;
        if (show)
        {
            ShownTexts.Add("disconnected");
        }
    }

    public void showError(string text, bool hasToBeRead = false, bool isSuccess = false, Action? onClosed = null) => ShownTexts.Add(text);

    public void ShowConfirm(string text, Action onConfirm, float minButtonTop = 0)
    {
        ShownTexts.Add("? " + text);
        ConfirmLastQuestion = onConfirm;
    }

    public void showConfirmDialog(string text, string confirmText, Action onConfirm, string title = "Xác nhận", Action? onDecline = null, string declineText = "Để sau")
    {
        ShownTexts.Add("? " + text);
        ConfirmLastQuestion = onConfirm;
    }

    /// <summary>The players who are looking for a table. If null, the request for their names fails.</summary>
    public IReadOnlyList<string>? PlayersToInvite { get; set; } = ["tom", "cua", "oc"];

    /// <summary>The information in the player card that was opened last.</summary>
    public PlayerInfo? ShownPlayerInfo { get; private set; }

    public void showPlayerInfo(PlayerInfo player)
    {
        ShownPlayerInfo = player;
        ShownTexts.Add($"card: {player.Name} {player.Mode}");
    }

    public void flyCoins(string kind, int count, System.Numerics.Vector2 from, System.Numerics.Vector2 to, double delay = 0, Node? holder = null) => ShownTexts.Add($"{count} coins {kind}");
    public void delCoins() { }
    public void openChatBox(int channel) => ShownTexts.Add($"chat {channel}");
    public void closeChatPanel() => IsOpen = false;
    public void showRechargeScene(bool fromTable) => ShownTexts.Add("recharge");
    public void sendInvite(Control? pressedControl = null) => ShownTexts.Add("invite");
    public void FindPlayersToInvite(Component screen, Action<IReadOnlyList<string>?> onFound) => onFound(PlayersToInvite);
    public void Invite(string name) => ShownTexts.Add("invite " + name);
    public void openReportPanel(long playerId, bool reportsPlayer, bool isFeedback = false, string playerName = "") => ShownTexts.Add($"{(reportsPlayer ? "report" : isFeedback ? "feedback" : "message")} {playerId}");
    public void showNotifyAll(string player, string game, string bet, string prize) => ShownTexts.Add($"jackpot: {player} {game} {bet} {prize}");
    public void Suppress(Lifetime lifetime) { }
    public void openWebview(string address, bool recovery = false) => ShownTexts.Add("page " + address);
    public void closeWebview() => ShownTexts.Add("page closed");
    public void loadChatData(int channel, bool removesShownMessages) { }
    public void notEnoughChip(string text) => ShownTexts.Add("not enough: " + text);
    public void ShowSmsDialog(string number, string text) => ShownTexts.Add($"{number}: {text}");
}

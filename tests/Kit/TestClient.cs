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
/// A client without a window, linked to a practice server inside the process. Both share the client's clock; further
/// clients of the same server only step their own frames.
/// </summary>
public sealed class TestClient : IDisposable
{
    private readonly bool ownsServer, whole;
    private double heard;

    /// <summary>The shared services alone, for a test that shows single screens.</summary>
    public TestClient(PracticeServer? server = null, HostOptions? options = null) : this(server, options, whole: false)
    {
        Host.Engine.Add(new SessionData());
        Host.Engine.Add(new AppUtil(Host.Engine, Settings())).InitRequestSender();
        Host.Engine.Add(new GameRegistry(Host.Engine));
        ScreenOpener doors = Host.Engine.Add(new ScreenOpener(Host.Engine));
        doors.Add(Door.Settings, () => Panels.Said.Add("settings"));
        doors.Add(Door.Events, () => Panels.Said.Add("events"));
        doors.Add(Door.Chat, () => Panels.openChatBox(ChatChannel.General));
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

    private TestClient(PracticeServer? server, HostOptions? options, bool whole)
    {
        Host = new(options);
        this.whole = whole;
        ownsServer = server == null;
        Server = server ?? new(new() { RandomSeed = 1, Log = Host.Log, HashRounds = 1 });
        if (!ownsServer)
        {
            Host.Hear(Server.Log);
        }

        Host.WebPage = address => Server.GetPageText(address) is { } page ? Encoding.UTF8.GetBytes(page) : null;
        if (ownsServer)
        {
            Host.FrameBegins += seconds => Server.Advance(seconds);
        }
    }

    /// <summary>The whole client as players have it, from its first picture on. <see cref="LogIn"/> takes it into the lobby.</summary>
    /// <param name="server">None makes one for this client.</param>
    /// <param name="options">The data folder is where it remembers its player.</param>
    /// <param name="before">Adds what only some computers have, such as a store.</param>
    /// <param name="otherLayouts">Those that a setting brings.</param>
    public static TestClient Whole(PracticeServer? server = null, HostOptions? options = null, Action<Host>? before = null, bool otherLayouts = false)
    {
        TestClient client = new(server, options, whole: true);
        before?.Invoke(client.Host.Engine);
        new KorvalClient(client.Host.Engine, client.Settings())
        {
            CompactLauncher = otherLayouts,
            SecondTienLenBoard = otherLayouts,
            PearlsBehindBlind = otherLayouts,
        }.Start();
        return client;
    }

    private ServerSettings Settings() => new()
    {
        CreateConnection = () =>
        {
            IConnection link = Road(Link = new PipeConnection(Server));
            link.Received += _ => (heard, Silence) = (Host.Now, Host.Now - heard);
            return link;
        },
        Commands = Server.Commands,
        GameDataUrl = Server.Options.WebAddress,
        CountryPageUrl = "http://127.0.0.1/country-by-address",
    };

    public TestHost Host { get; }

    /// <summary>Another one, which runs on after the first, is found by the next link.</summary>
    public PracticeServer Server { get; set; }
    public SessionData Session => Host.Engine.Get<SessionData>();
    public AppUtil Util => Host.Engine.Get<AppUtil>();
    public GameRegistry Games => Host.Engine.Get<GameRegistry>();

    /// <summary>What the client told its player, until real panels take the place of these.</summary>
    public SpokenPanels Panels { get; } = new();

    /// <summary>What each new link goes through, such as a <see cref="RoughLink"/>.</summary>
    public Func<IConnection, IConnection> Road { get; set; } = static link => link;

    /// <summary>From the next link on the server does all that it may: see <see cref="UnkindLink"/>.</summary>
    public void MeetAnUnkindServer(int seed)
    {
        Server.Options.UsesUnusualTableBehaviour = true;
        Func<IConnection, IConnection> road = Road;
        Road = link => road(new UnkindLink(link, Server.Clock, seed, () => Host.Engine.Scenes.CurrentName));
        Server.Options.PageLength = seed % 2 == 0 ? 3 : 30;
        Server.Options.SuppressedChatEvent = (seed % 3) switch { 0 => "CHAT.MSG", 1 => "BROADCAST", _ => null };
    }

    /// <summary>From the next link on the server is as far away as the real one: see <see cref="Weather.Far"/>.</summary>
    public void MoveAway(int seed)
    {
        Func<IConnection, IConnection> road = Road;
        Weather weather = Weather.Far(seed);
        Road = link => new RoughLink(road(link), Server.Clock, weather);
    }

    /// <summary>The latest link; cut it with <see cref="Cut"/>.</summary>
    public PipeConnection? Link { get; private set; }

    /// <summary>How long nothing had come from the server before its latest frame.</summary>
    public double Silence { get; private set; }

    public Account? Account => Link?.Session?.Account;

    /// <summary>Opens the link and waits for it.</summary>
    public RequestSender Connect()
    {
        RequestSender sender = Util.connectionActive ? Util.requestSender! : Util.InitRequestSender();
        sender.Socket.UntilDestroyed.Run(sender.Socket.Connect());
        Host.Until(() => sender.Socket.IsConnected, what: "the link");
        return sender;
    }

    /// <summary>Links up and logs a new player in, without any screen; the whole client ends up in its lobby.</summary>
    /// <param name="name">Of the account, which is made if need be.</param>
    /// <param name="withWindow">Leaves the game window open that every login opens over the lobby.</param>
    public Account LogIn(string name = "maytrang", bool withWindow = false)
    {
        Account account = Server.Accounts.Find(name) ?? Server.Accounts.Create(name, "matkhau1");
        if (whole)
        {
            Host.Until(() => Host.Root.Find("Panels/login") is { Active: true } || Host.Engine.Scenes.CurrentName == "Lobby", what: "the gate");
            Host.Engine.Get<PlayerLogin>().DoLogin(name, "matkhau1", remember: false);
            Host.Until(() => Session.loggedIn, what: "the lobby");
            if (!withWindow)
            {
                CloseWindows();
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
        Host.Until(() => Session.loggedIn, what: "the login");
        if (Host.Engine.TryGet<MoneyManager>() is { } money)
        {
            money.OnLoginUpdateCurrCoin();
        }
        else
        {
            Host.Root.Add(Host.Engine.Add(new MoneyManager()));
        }

        Host.Engine.Get<ILogin>().LoggedIn.Raise(Session.userId);
        return account;
    }

    private void CloseWindows()
    {
        foreach (GameWindow window in Host.Root.FindAll<GameWindow>().ToArray())
        {
            window.Close();
        }

        Host.Until(() => !Host.Root.FindAll<GameWindow>().Any() && Host.Find("game windows/scrim") is { Active: false }, what: "the free lobby");
    }

    /// <summary>The server's end breaks.</summary>
    public void Cut() => Link?.Session?.Disconnect();

    public void Dispose()
    {
        Host.Dispose();
        if (ownsServer)
        {
            Server.Dispose();
        }
    }
}

/// <summary>Writes down what the player would have been told.</summary>
public sealed class SpokenPanels : IAppPanels, ILogin, IPlayerInfoPanel, IReports, ICoins, IInvites, IBanners, IWebPages, IChat
{
    public bool IsOpen { get; set; }
    public IReadOnlyList<string> ChatTicker { get; set; } = [];
    public Signal<IReadOnlyList<string>> ChatTickerChanged { get; } = new();
    public Signal<ChatMessage> GeneralMessageReceived { get; } = new();
    public Signal<ChatMessage> PrivateMessageReceived { get; } = new();

    /// <summary>The act of the question that is open.</summary>
    public Action? Act { get; private set; }

    public List<string> Said { get; } = [];
    public bool Disconnected { get; private set; }

    public Signal<long> LoggedIn { get; } = new();

    public void showLogPanel(string mode) => Said.Add("login: " + mode);
    public void PlayNow() => Said.Add("play now");
    public void DoAuthen(Component screen, Control pressed) => Said.Add("verification");
    public void showProcessing(bool show) { }

    public void showDisconnectPanel(bool show)
    {
        Disconnected = show;
        if (show)
        {
            Said.Add("disconnected");
        }
    }

    public void showError(string text, bool hasToBeRead = false, bool isGood = false, Action? read = null) => Said.Add(text);

    public void ShowConfirm(string text, Action onConfirm, float below = 0)
    {
        Said.Add("? " + text);
        Act = onConfirm;
    }

    public void showConfirmDialog(string text, string act, Action onConfirm, string title = "Xác nhận", Action? onDecline = null, string back = "Để sau")
    {
        Said.Add("? " + text);
        Act = onConfirm;
    }

    /// <summary>The player's card that was opened last.</summary>
    public PlayerCardInfo? Card { get; private set; }

    public void showPlayerInfo(PlayerCardInfo player)
    {
        Card = player;
        Said.Add($"card: {player.Name} {player.Mode}".TrimEnd());
    }

    public void flyCoins(string kind, int count, System.Numerics.Vector2 from, System.Numerics.Vector2 to, double delay = 0, Node? holder = null) => Said.Add($"{count} coins {kind}");
    public void delCoins() { }
    public void openChatBox(int channel) => Said.Add($"chat {channel}");
    public void closeChatPanel() => IsOpen = false;
    public void showRechargeScene(bool fromTable) => Said.Add("recharge");
    public void sendInvite(Control? pressed = null) => Said.Add("invite");
    public void FindPlayers(Component asker, Action<IReadOnlyList<string>?> found) => found(["tom", "cua", "oc"]);
    public void Invite(string name) => Said.Add("invite " + name);
    public void openReportPanel(long playerId, bool report, bool feedback = false, string player = "") => Said.Add($"{(report ? "report" : feedback ? "feedback" : "message")} {playerId}");
    public void showNotifyAll(string player, string game, string bet, string prize) => Said.Add($"jackpot: {player} {game} {bet} {prize}");
    public void Suppress(Lifetime until) { }
    public void openWebview(string address, bool recovery = false) => Said.Add("page " + address);
    public void closeWebview() => Said.Add("page closed");
    public void loadChatData(int channel, bool fresh) { }
    public void notEnoughChip(string text) => Said.Add("not enough: " + text);
    public void showPhoneMessage(string number, string text) => Said.Add($"{number}: {text}");
}

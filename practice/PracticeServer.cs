using Korval.Engine;
using Korval.Net;
using Korval.Practice.Chan;
using Korval.Practice.MauBinh;
using Korval.Practice.Phom;
using Korval.Practice.Poker;
using Korval.Practice.TienLen;
using Korval.Practice.XiDach;
using Korval.Practice.XiTo;
using Korval.Practice.XocDia;

namespace Korval.Practice;

/// <summary>
/// A game server for practice. It stores accounts and balances, and enforces the rules of each game. Everything runs on one thread and on
/// the server's own clock. Each part of the server handles its own commands, and reaches the other parts through this class.
/// </summary>
public sealed class PracticeServer : IDisposable
{
    public delegate void CommandHandler(Session session, IncomingMessage request);

    /// <summary>A number that no phone network uses: a text message to a real number would cost the player money.</summary>
    public const string FakePhoneNumber = "0000";

    /// <summary>The text that players see after an error in the server's own code.</summary>
    internal const string ServerErrorText = "Hệ thống gặp lỗi, vui lòng thử lại.";

    /// <summary>The time after a login until the client shows the lobby. Players can miss messages that are sent earlier.</summary>
    internal const double LobbyLoadSeconds = 4;

    private readonly Dictionary<string, CommandHandler> handlers = [];
    private readonly List<Session> sessions = [];
    private readonly List<CardGame> cardGames = [];
    private readonly List<WindowGameInfo> windowGames = [];

    public PracticeServer(PracticeOptions options)
    {
        Options = options;
        Log = Options.Log ?? new Log();
        RateLimiter = new(Clock);
        Random = Options.MakeRandom();
        Cashier = new(this);
        Accounts = new(Options.DataFolder, Log, Options.AreAccountsReadOnly)
        {
            PasswordHasher = new(Options.PasswordHashRounds),
            GetUnsettledGoldChange = Cashier.GetUnsettledChange,
        };
        Steps = new(Log, Accounts.SaveIfRequired);
        Clock.RunCallback = Steps.Run;

        LoggedIn += session => Log.Info($"{session.Player.Name} has logged in with {session.Player.Gold:N0} Gold.");
        LoggedOut += session => Log.Info($"{session.Player.Name} has left with {session.Player.Gold:N0} Gold.");

        // Of messages that are due at the same time, players receive those of the first part first.
        AutoSave.Start(this);
        Clock.Every(60, () => Broadcast("ALERT")); // clients assume that the connection is lost if they receive nothing for a long time
        LoginCommands.RegisterCommands(this);
        Captcha = new(this);
        StartupCommands.RegisterCommands(this);
        Shop.RegisterCommands(this);
        Bots = new(this);
        TableManager = new(this);
        Chat = new(this);
        SystemMessages = new(this);
        PrivateMessages = new(this, SystemMessages);
        AccountCommands.RegisterCommands(this);
        new Payments(this).Start();
        new Rewards(this).Start();
        LobbyNews = new(this);
        BestHands.RegisterCommands(this);
        BigWins = new(this);
        Jackpots = new(this);
        WinnerRanking.RegisterCommands(this);
        PortalEvents.RegisterCommands(this);
        CommunityCommands.RegisterCommands(this);
        Relief.Start(this);
        History = new(this);
        AddGames();
        Jackpots.Start();
    }

    private void AddGames()
    {
        Add(PhomTable.Info);
        Add(TienLenTable.Info);
        Add(XocDiaTable.Info);
        Add(MauBinhTable.Info);
        Add(XiToTable.Info);
        Add(XiDachTable.Info);
        Add(ChanTable.Info);
        Add(PokerTable.Info);
        Add(new TaiXiuGame(this));
        Add(new CaoThapGame(this));
        Add(new BauCuaGame(this));
        Add(new MiniPokerGame(this));
        Add(new WheelGame(this));
        Add(new EggGame(this));
        Add(new FruitGame(this));
        Add(new WarGame(this));
        Add(new AutoChessGame(this));
        Add(new JourneySlot(this, Add(new DropBallGame(this))));
        Add(new HeroesSlot(this, Add(new GoldRushBonus(this))));
        Add(new PearlsSlot(this, Add(new RedBlackBonus(this))));
        Add(new SlotMachine(this));
    }

    public PracticeOptions Options { get; }
    public Log Log { get; }
    public Clock Clock { get; } = new();
    internal RateLimiter RateLimiter { get; }
    public DateOnly Today => DateOnly.FromDateTime(Options.Time.GetLocalNow().Date);
    public Random Random { get; }
    internal StepRunner Steps { get; }
    public Accounts Accounts { get; }
    public Cashier Cashier { get; }
    public Captcha Captcha { get; }
    public BotPool Bots { get; }
    public TableManager TableManager { get; }
    public Chat Chat { get; }
    public PrivateMessages PrivateMessages { get; }
    public HouseMail SystemMessages { get; }
    public LobbyNews LobbyNews { get; }
    public Glory BigWins { get; }
    public Jackpots Jackpots { get; }
    public History History { get; }
    public CommandTable Commands => Options.Commands;

    public IReadOnlyList<Session> Sessions => sessions;

    /// <summary>The games that are played at tables.</summary>
    public IReadOnlyList<CardGame> CardGames => cardGames;

    /// <summary>The games in windows and the slots with their own screen.</summary>
    public IReadOnlyList<WindowGameInfo> WindowGames => windowGames;

    public void Add(CardGame game)
    {
        cardGames.Add(game);
        TableManager.RegisterCommands(game);
    }

    public T Add<T>(T game) where T : WindowGame
    {
        windowGames.Add(game.Info);
        Jackpots.Add(game.Info);
        return game;
    }

    /// <summary>If false, new connections are refused, as if the server were down.</summary>
    public bool AcceptsClients { get; set; } = true;

    /// <summary>Called when a player has logged in.</summary>
    public event Action<Session>? LoggedIn;
    /// <summary>Called when a player has logged out or disconnected.</summary>
    public event Action<Session>? LoggedOut;

    // ---- commands

    /// <summary>
    /// Sets what happens when a client sends a command. The handler replies with <see cref="Session.Reply"/> or throws a
    /// <see cref="RefusedException"/>.
    /// </summary>
    public void On(string command, CommandHandler handler)
    {
        Commands.GetNumber(command); // throws if the command does not exist
        handlers[command] = handler;
    }

    /// <summary>Like <see cref="On"/>, but refuses the command if the client is not logged in.</summary>
    public void OnPlayerCommand(string command, CommandHandler handler) => On(command, (session, request) =>
    {
        if (session.Account == null)
        {
            throw new RefusedException("Bạn chưa đăng nhập.");
        }

        handler(session, request);
    });

    /// <summary>Handles a request. If it is refused or causes an error, all balances stay as they were.</summary>
    internal void Receive(Session session, byte[] frame)
    {
        if (session.IsOpen)
        {
            Steps.Run(() => HandleRequest(session, frame));
        }
    }

    private void HandleRequest(Session session, byte[] frame)
    {
        string command = "";
        session.OnRequestReceived();
        try
        {
            IncomingMessage request = new(frame);
            command = Commands.GetName(request.CommandNumber);
            Steps.RunRequest(() => GetHandler(command)(session, request));
        }
        catch (RefusedException refusal)
        {
            Refuse(refusal.Message);
        }
        catch (InvalidFrameException fault)
        {
            Log.Warning($"The practice server has received an invalid request '{command}': {fault.Message}", fault);
            Refuse("Yêu cầu không hợp lệ.");
        }
        catch (Exception fault)
        {
            Log.Error($"An error has occurred in the practice server during the request '{command}'.", fault);
            Refuse(ServerErrorText);
        }

        void Refuse(string text)
        {
            if (session.HasReplied)
            {
                Log.Warning($"The request '{command}' has failed after the reply was sent: {text}");
            }
            else if (frame.Length >= 2)
            {
                session.Refuse(frame, text);
            }
        }
    }

    private CommandHandler GetHandler(string command)
    {
        if (Options.ShouldRefuseCommand?.Invoke(command) == true)
        {
            throw new RefusedException("Hệ thống đang bận, vui lòng thử lại.");
        }

        return handlers.GetValueOrDefault(command) ?? throw new RefusedException("Sắp ra mắt");
    }

    // ---- sessions

    public Session Connect(Action<byte[]> deliver, Action closeConnection)
    {
        Session session = new(this, deliver, closeConnection);
        sessions.Add(session);
        return session;
    }

    internal void LogIn(Session session, Account account)
    {
        if (session.Account != null)
        {
            NotifyListeners(LoggedOut, session); // the client was already logged in, perhaps as another player
            session.LocationPath = "Lobby";
        }

        // A player can be logged in only once: a new login ends the earlier one.
        foreach (Session other in sessions.Where(other => other != session && other.Account == account).ToArray())
        {
            Log.Info($"{account.Name} logs in again, which ends their earlier connection.");
            other.SendEvent("ALERT", static message => message.WriteString("Tài khoản của bạn vừa được đăng nhập ở nơi khác."));
            other.Disconnect();
        }

        session.Account = account;
        NotifyListeners(LoggedIn, session);
    }

    internal void RemoveSession(Session session)
    {
        sessions.Remove(session);
        if (session.Account != null)
        {
            NotifyListeners(LoggedOut, session);
        }
    }

    // Errors are caught and logged for each listener, so an error in one game does not affect the others.
    private void NotifyListeners(Action<Session>? listeners, Session session)
    {
        foreach (Action<Session> listener in Delegate.EnumerateInvocationList(listeners))
        {
            Steps.Run(() => listener(session));
        }
    }

    public Session? FindSession(Account account) => sessions.Find(session => session.Account == account);

    /// <summary>Sends an event to all players who are logged in.</summary>
    public void Broadcast(string command, Action<OutgoingRequest>? write = null)
    {
        foreach (Session session in sessions.Where(session => session.Account != null).ToArray())
        {
            session.SendEvent(command, write);
        }
    }

    /// <summary>Whether a client is connected, or the Gold of a player who has left is still at stake.</summary>
    internal bool IsInUse => sessions.Count > 0 || Cashier.IsHumanGoldAtStake;

    /// <summary>Returns the text of one of the server's web pages, given its name or full address; null if there is no such page.</summary>
    public string? OpenPage(string address) => address.Replace(Options.WebAddress, "") switch
    {
        "country" => "VN",
        "version.txt" => Options.DataVersionList ?? GameFiles.GetVersionList(this),
        "lost-password" => "Sảnh chơi thử không lấy lại được mật khẩu. Bạn hãy đăng ký tài khoản mới.",
        "verify-phone" => "Số điện thoại của bạn đã được xác thực.",
        "jackpots" => Jackpots.LargestJackpotsText,
        "update" => "Bạn đang dùng phiên bản mới nhất.",
        string file => Captcha.HandlePageRequest(file) ?? GameFiles.FindBundleText(this, file),
    };

    // ---- clock and shutdown

    public void Advance(double seconds) => Clock.Advance(seconds);

    public void Dispose()
    {
        Cashier.CancelAllMatches(); // nobody can finish them any more
        foreach (Session session in sessions.ToArray())
        {
            session.Disconnect();
        }

        Accounts.Save();
    }
}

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
/// A game server to play against without the real one: it keeps accounts and balances, plays by the rules and refuses
/// what is not allowed. Everything runs on one thread and on its own clock.
/// </summary>
public sealed partial class PracticeServer : IDisposable
{
    public delegate void CommandHandler(Session session, IncomingMessage request);

    /// <summary>No network knows it: a message that really went out would cost real money, and nobody would read it.</summary>
    public const string FakePhoneNumber = "0000";

    /// <summary>What players are told when the fault is ours.</summary>
    internal const string ServerErrorText = "Hệ thống gặp lỗi, vui lòng thử lại.";

    /// <summary>By then a client that has logged in shows the lobby, where its player can read what he is told.</summary>
    internal const double SecondsToLobby = 4;

    private readonly Dictionary<string, CommandHandler> handlers = [];
    private readonly List<Session> sessions = [];
    private readonly List<CardGame> cardGames = [];
    private readonly List<HouseGame> games = [];

    /// <summary>What takes back the Gold that the present request has moved; none outside of requests.</summary>
    private Stack<Action>? undoActions;

    /// <summary>What the present step tells when it has ended; none outside of steps.</summary>
    private List<Action>? pendingSends;

    public PracticeServer(PracticeOptions? options = null)
    {
        Options = options ?? new();
        Log = Options.Log ?? new Log();
        RateLimiter = new(Clock);
        Random = Options.MakeRandom();
        Accounts = new(Options.DataFolder, Log, Options.AreAccountsReadOnly) { HashRounds = Options.HashRounds, GetOpenMatchChange = player => OpenLedgers.Sum(match => match[player]) };
        Clock.RunCall = RunStep;
        AutoSave.Add(this);
        Clock.Every(60, () => Broadcast("ALERT")); // a client takes a long silence for a lost link
        Login.Add(this);
        Captcha = new(this);
        StartupCommands.Add(this);
        Shop.Add(this);
        Bots = new(this);
        TableManager = new(this);
        Chat = new(this);
        PrivateMessages = new(this);
        HouseMail = new(this);
        AccountCommands.Add(this);
        _ = new Payments(this);
        _ = new Rewards(this);
        LobbyNews = new(this);
        BestHands.Add(this);
        BigWinBoards = new(this);
        Jackpots = new(this);
        WinnerRanking.Add(this);
        PortalEvents.Add(this);
        CommunityCommands.Add(this);
        Relief.Add(this);
        History = new(this);

        // One line for each game.
        Add(PhomTable.Info);
        Add(TienLenTable.Info);
        Add(XocDiaTable.Info);
        Add(MauBinhTable.Info);
        Add(XiToTable.Info);
        Add(XiDachTable.Info);
        Add(ChanTable.Info);
        Add(PokerTable.Info);
        _ = new TaiXiuGame(this);
        _ = new CaoThapGame(this);
        _ = new BauCuaGame(this);
        _ = new MiniPokerGame(this);
        _ = new WheelGame(this);
        _ = new EggGame(this);
        _ = new FruitGame(this);
        _ = new WarGame(this);
        _ = new AutoChessGame(this);
        _ = new JourneySlot(this, new DropBallGame(this));
        _ = new HeroesSlot(this, new GoldRushBonus(this));
        _ = new PearlsSlot(this, new RedBlackBonus(this));
        _ = new SlotMachine(this);
        Jackpots.Begin();
    }

    public PracticeOptions Options { get; }
    public Log Log { get; }
    public Clock Clock { get; } = new();
    internal RateLimiter RateLimiter { get; }
    public DateOnly Today => DateOnly.FromDateTime(Options.Time.GetLocalNow().Date);
    public Random Random { get; }
    public Accounts Accounts { get; }
    public Captcha Captcha { get; }
    public BotPool Bots { get; }
    public TableManager TableManager { get; }
    public Chat Chat { get; }
    public PrivateMessages PrivateMessages { get; }
    public HouseMail HouseMail { get; }
    public LobbyNews LobbyNews { get; }
    public Glory BigWinBoards { get; }
    public Jackpots Jackpots { get; }
    public History History { get; }
    public CommandTable Commands => Options.Commands;

    /// <summary>Matches and rounds in which Gold is at stake.</summary>
    internal HashSet<Ledger> OpenLedgers { get; } = [];

    /// <summary>
    /// Whoever keeps rounds or orders of a player tells here what he has staked in one that can still bring him Gold; none when
    /// nothing runs.
    /// </summary>
    internal List<Func<Account, long?>> OpenStakes { get; } = [];

    public IReadOnlyList<Session> Sessions => sessions;

    /// <summary>The card games, which have tables.</summary>
    public IReadOnlyList<CardGame> CardGames => cardGames;

    /// <summary>The games in windows and on screens of their own.</summary>
    public IReadOnlyList<HouseGame> Games => games;

    public void Add(CardGame game)
    {
        cardGames.Add(game);
        TableManager.RegisterCommands(game);
    }

    internal void Add(HouseGame game)
    {
        games.Add(game);
        Jackpots.Add(game);
    }

    /// <summary>False turns clients away, as a server that is down does.</summary>
    public bool AcceptsClients { get; set; } = true;

    /// <summary>Told when a player has logged in, and when he has gone.</summary>
    public event Action<Session>? LoggedIn;
    public event Action<Session>? LoggedOut;

    // ---- commands

    /// <summary>What a command does. It answers with <see cref="Session.Reply"/> or throws a <see cref="RefusedException"/>.</summary>
    public void On(string command, CommandHandler handler)
    {
        Commands.GetNumber(command); // throws for a name that no client can send
        handlers[command] = handler;
    }

    /// <summary>As <see cref="On"/>, for players who are logged in.</summary>
    public void OnPlayerCommand(string command, CommandHandler handler) => On(command, (session, request) =>
    {
        if (session.Account == null)
        {
            throw new RefusedException("Bạn chưa đăng nhập.");
        }

        handler(session, request);
    });

    /// <summary>A request that is refused, or that meets a fault in our own code, leaves all balances as they were.</summary>
    internal void Receive(Session session, byte[] frame)
    {
        if (session.IsOpen)
        {
            RunStep(() => HandleRequest(session, frame));
        }
    }

    private void HandleRequest(Session session, byte[] frame)
    {
        string command = "";
        undoActions = [];
        session.HasReplied = false;
        try
        {
            IncomingMessage request = new(frame);
            command = Commands.GetName(request.CommandNumber);
            if (Options.ShouldRefuse?.Invoke(command) == true)
            {
                throw new RefusedException("Hệ thống đang bận, vui lòng thử lại.");
            }

            if (!handlers.TryGetValue(command, out CommandHandler? handler))
            {
                throw new RefusedException("Sắp ra mắt");
            }

            handler(session, request);
        }
        catch (RefusedException refusal)
        {
            Refuse(refusal.Message);
        }
        catch (InvalidFrameException fault)
        {
            Log.Warning($"Practice server: a request '{command}' ends too early.", fault);
            Refuse("Yêu cầu không hợp lệ.");
        }
        catch (Exception fault)
        {
            Log.Error($"The practice server stumbled over '{command}'.", fault);
            Refuse(ServerErrorText);
        }
        finally
        {
            undoActions = null;
        }

        void Refuse(string text)
        {
            Stack<Action> done = undoActions!;
            undoActions = null;
            foreach (Action takeBack in done)
            {
                takeBack();
            }

            if (session.HasReplied)
            {
                Log.Warning($"'{command}' has failed after its answer: {text}");
            }
            else if (frame.Length >= 2)
            {
                session.Refuse(frame, text);
            }
        }
    }

    /// <summary>Says how to take back what the present request does, in case that it fails.</summary>
    internal void UndoOnFailure(Action undo) => undoActions?.Push(undo);

    // ---- steps

    /// <summary>
    /// Does what a request, the clock or a lost link asks for. What clients are told of it waits until it is done and, where
    /// something was decided, saved: nobody knows of a result that a killed server would forget.
    /// </summary>
    private void RunStep(Action action)
    {
        bool isOutermost = pendingSends == null;
        pendingSends ??= [];
        RunAndLogErrors(action);
        if (isOutermost)
        {
            RunAndLogErrors(Accounts.SaveIfRequired); // also when the step has stumbled
            List<Action> leaving = pendingSends;
            pendingSends = null;
            leaving.ForEach(RunAndLogErrors);
        }
    }

    private void RunAndLogErrors(Action action)
    {
        try
        {
            action();
        }
        catch (Exception fault)
        {
            Log.Error("The practice server stumbled.", fault);
        }
    }

    /// <summary>Tells a client something, at the end of the present step if there is one.</summary>
    internal void Send(Action send)
    {
        if (pendingSends == null)
        {
            send();
        }
        else
        {
            pendingSends.Add(send);
        }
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
            Notify(LoggedOut, session); // a link has one player at a time
            session.Path = "Lobby";
        }

        // One player, one place: a second login ends the first.
        foreach (Session other in sessions.Where(other => other != session && other.Account == account).ToArray())
        {
            other.Push("ALERT", static note => note.WriteString("Tài khoản của bạn vừa được đăng nhập ở nơi khác."));
            other.Disconnect();
        }

        session.Account = account;
        Notify(LoggedIn, session);
    }

    internal void RemoveSession(Session session)
    {
        sessions.Remove(session);
        if (session.Account != null)
        {
            Notify(LoggedOut, session);
        }
    }

    // A fault in one game must not keep the news from the others.
    private void Notify(Action<Session>? listeners, Session session)
    {
        foreach (Action<Session> listener in Delegate.EnumerateInvocationList(listeners))
        {
            RunStep(() => listener(session));
        }
    }

    public Session? SessionOf(Account account) => sessions.Find(session => session.Account == account);

    /// <summary>Tells every player who is logged in.</summary>
    public void Broadcast(string command, Action<OutgoingRequest>? write = null)
    {
        foreach (Session session in sessions.Where(session => session.Account != null).ToArray())
        {
            session.Push(command, write);
        }
    }

    /// <summary>Somebody is here, or his Gold is still played for.</summary>
    internal bool IsInUse => sessions.Count > 0 || OpenLedgers.Any(static match => match.HasHumanStakes);

    /// <summary>The text of a page at the server's own web address, by its name or its whole address.</summary>
    public string? GetPageText(string address) => address.Replace(Options.WebAddress, "") switch
    {
        "country" => "VN",
        "version.txt" => Options.DataVersions ?? GameFiles.GetVersionList(this),
        "lost-password" => "Sảnh chơi thử không lấy lại được mật khẩu. Bạn hãy đăng ký tài khoản mới.",
        "verify-phone" => "Số điện thoại của bạn đã được xác thực.",
        "jackpots" => Jackpots.Summary,
        "update" => "Bạn đang dùng phiên bản mới nhất.",
        string file => Captcha.OpenPage(file) ?? GameFiles.FindBundle(this, file),
    };

    // ---- time and faults

    public void Advance(double seconds) => Clock.Advance(seconds);

    /// <summary>Tests can make frames arrive short or odd.</summary>
    internal byte[] AlterFrame(byte[] frame) => Options.AlterFrame?.Invoke(frame) ?? frame;

    public void Dispose()
    {
        foreach (Ledger match in OpenLedgers.ToArray())
        {
            match.RefundAll(); // nobody will play it to its end
        }

        foreach (Session session in sessions.ToArray())
        {
            session.Disconnect();
        }

        Accounts.Save();
    }
}

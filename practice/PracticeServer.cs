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
    public delegate void Handler(Session session, IncomingMessage request);

    /// <summary>No network knows it: a message that really went out would cost real money, and nobody would read it.</summary>
    public const string NoPhone = "0000";

    /// <summary>What players are told when the fault is ours.</summary>
    internal const string Sorry = "Hệ thống gặp lỗi, vui lòng thử lại.";

    /// <summary>By then a client that has logged in shows the lobby, where its player can read what he is told.</summary>
    internal const double SecondsToLobby = 4;

    private readonly Dictionary<string, Handler> handlers = [];
    private readonly List<Session> sessions = [];
    private readonly List<CardGame> cardGames = [];
    private readonly List<HouseGame> games = [];

    /// <summary>What takes back the Gold that the present request has moved; none outside of requests.</summary>
    private Stack<Action>? undo;

    /// <summary>What the present step tells when it has ended; none outside of steps.</summary>
    private List<Action>? told;

    public PracticeServer(PracticeOptions? options = null)
    {
        Options = options ?? new();
        Log = Options.Log ?? new Log();
        Pace = new(Clock);
        Random = Options.MakeRandom();
        Accounts = new(Options.DataFolder, Log, Options.KeepsNothing) { HashRounds = Options.HashRounds, InPlay = player => OpenLedgers.Sum(match => match[player]) };
        Clock.Guard = Step;
        Saving.Add(this);
        Clock.Every(60, () => Everyone("ALERT")); // a client takes a long silence for a lost link
        Login.Add(this);
        Captcha = new(this);
        Versions.Add(this);
        Shop.Add(this);
        Bots = new(this);
        Places = new(this);
        Chat = new(this);
        PrivateMessages = new(this);
        HouseMail = new(this);
        Desk.Add(this);
        _ = new Payments(this);
        _ = new Rewards(this);
        Lobby = new(this);
        BestHands.Add(this);
        Glory = new(this);
        Jackpots = new(this);
        Champions.Add(this);
        Events.Add(this);
        Friends.Add(this);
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
    internal Pace Pace { get; }
    public DateOnly Today => DateOnly.FromDateTime(Options.Time.GetLocalNow().Date);
    public Random Random { get; }
    public Accounts Accounts { get; }
    public Captcha Captcha { get; }
    public Bots Bots { get; }
    public Places Places { get; }
    public Chat Chat { get; }
    public PrivateMessages PrivateMessages { get; }
    public HouseMail HouseMail { get; }
    public LobbyNews Lobby { get; }
    public Glory Glory { get; }
    public Jackpots Jackpots { get; }
    public History History { get; }
    public CommandTable Commands => Options.Commands;

    /// <summary>Matches and rounds in which Gold is at stake.</summary>
    internal HashSet<Ledger> OpenLedgers { get; } = [];

    /// <summary>
    /// Whoever keeps rounds or orders of a player tells here what he has staked in one that can still bring him Gold; none when
    /// nothing runs.
    /// </summary>
    internal List<Func<Account, long?>> StillRuns { get; } = [];

    public IReadOnlyList<Session> Sessions => sessions;

    /// <summary>The card games, which have tables.</summary>
    public IReadOnlyList<CardGame> CardGames => cardGames;

    /// <summary>The games in windows and on screens of their own.</summary>
    public IReadOnlyList<HouseGame> Games => games;

    public void Add(CardGame game)
    {
        cardGames.Add(game);
        Places.Carry(game);
    }

    internal void Add(HouseGame game)
    {
        games.Add(game);
        Jackpots.Add(game);
    }

    /// <summary>False turns clients away, as a server that is down does.</summary>
    public bool IsUp { get; set; } = true;

    /// <summary>Told when a player has logged in, and when he has gone.</summary>
    public event Action<Session>? LoggedIn;
    public event Action<Session>? LoggedOut;

    // ---- commands

    /// <summary>What a command does. It answers with <see cref="Session.Reply"/> or throws a <see cref="RefusedException"/>.</summary>
    public void On(string command, Handler handler)
    {
        Commands.GetNumber(command); // throws for a name that no client can send
        handlers[command] = handler;
    }

    /// <summary>As <see cref="On"/>, for players who are logged in.</summary>
    public void OnPlayer(string command, Handler handler) => On(command, (session, request) =>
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
            Step(() => Handle(session, frame));
        }
    }

    private void Handle(Session session, byte[] frame)
    {
        string command = "";
        undo = [];
        session.HasAnswer = false;
        try
        {
            IncomingMessage request = new(frame);
            command = Commands.NameOf(request.CommandNumber);
            if (Options.Refuses?.Invoke(command) == true)
            {
                throw new RefusedException("Hệ thống đang bận, vui lòng thử lại.");
            }

            if (!handlers.TryGetValue(command, out Handler? handler))
            {
                throw new RefusedException("Sắp ra mắt");
            }

            handler(session, request);
        }
        catch (RefusedException refusal)
        {
            Refuse(refusal.Message);
        }
        catch (ShortFrameException fault)
        {
            Log.Warning($"Practice server: a request '{command}' ends too early.", fault);
            Refuse("Yêu cầu không hợp lệ.");
        }
        catch (Exception fault)
        {
            Log.Error($"The practice server stumbled over '{command}'.", fault);
            Refuse(Sorry);
        }
        finally
        {
            undo = null;
        }

        void Refuse(string text)
        {
            Stack<Action> done = undo!;
            undo = null;
            foreach (Action takeBack in done)
            {
                takeBack();
            }

            if (session.HasAnswer)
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
    internal void OnFailure(Action takeBack) => undo?.Push(takeBack);

    // ---- steps

    /// <summary>
    /// Does what a request, the clock or a lost link asks for. What clients are told of it waits until it is done and, where
    /// something was decided, saved: nobody knows of a result that a killed server would forget.
    /// </summary>
    private void Step(Action act)
    {
        bool isOutermost = told == null;
        told ??= [];
        Try(act);
        if (isOutermost)
        {
            Try(Accounts.SaveDecided); // also when the step has stumbled
            List<Action> leaving = told;
            told = null;
            leaving.ForEach(Try);
        }
    }

    private void Try(Action act)
    {
        try
        {
            act();
        }
        catch (Exception fault)
        {
            Log.Error("The practice server stumbled.", fault);
        }
    }

    /// <summary>Tells a client something, at the end of the present step if there is one.</summary>
    internal void Send(Action tell)
    {
        if (told == null)
        {
            tell();
        }
        else
        {
            told.Add(tell);
        }
    }

    // ---- sessions

    public Session Connect(Action<byte[]> deliver, Action cut)
    {
        Session session = new(this, deliver, cut);
        sessions.Add(session);
        return session;
    }

    internal void Enter(Session session, Account account)
    {
        if (session.Account != null)
        {
            Tell(LoggedOut, session); // a link has one player at a time
            session.Path = "Lobby";
        }

        // One player, one place: a second login ends the first.
        foreach (Session other in sessions.Where(other => other != session && other.Account == account).ToArray())
        {
            other.Push("ALERT", static note => note.WriteString("Tài khoản của bạn vừa được đăng nhập ở nơi khác."));
            other.Cut();
        }

        session.Account = account;
        Tell(LoggedIn, session);
    }

    internal void Left(Session session)
    {
        sessions.Remove(session);
        if (session.Account != null)
        {
            Tell(LoggedOut, session);
        }
    }

    // A fault in one game must not keep the news from the others.
    private void Tell(Action<Session>? listeners, Session session)
    {
        foreach (Action<Session> listener in Delegate.EnumerateInvocationList(listeners))
        {
            Step(() => listener(session));
        }
    }

    public Session? SessionOf(Account account) => sessions.Find(session => session.Account == account);

    /// <summary>Tells every player who is logged in.</summary>
    public void Everyone(string command, Action<OutgoingRequest>? write = null)
    {
        foreach (Session session in sessions.Where(session => session.Account != null).ToArray())
        {
            session.Push(command, write);
        }
    }

    /// <summary>Somebody is here, or his Gold is still played for.</summary>
    internal bool IsInUse => sessions.Count > 0 || OpenLedgers.Any(static match => match.ConcernsPeople);

    /// <summary>The text of a page at the server's own web address, by its name or its whole address.</summary>
    public string? Page(string address) => address.Replace(Options.WebAddress, "") switch
    {
        "country" => "VN",
        "version.txt" => Options.DataVersions ?? GameFiles.Versions(this),
        "lost-password" => "Sảnh chơi thử không lấy lại được mật khẩu. Bạn hãy đăng ký tài khoản mới.",
        "verify-phone" => "Số điện thoại của bạn đã được xác thực.",
        "jackpots" => Jackpots.Written,
        "update" => "Bạn đang dùng phiên bản mới nhất.",
        string file => Captcha.Open(file) ?? GameFiles.Bundle(this, file),
    };

    // ---- time and faults

    public void Advance(double seconds) => Clock.Advance(seconds);

    /// <summary>Tests can make frames arrive short or odd.</summary>
    internal byte[] Spoil(byte[] frame) => Options.Spoils?.Invoke(frame) ?? frame;

    public void Dispose()
    {
        foreach (Ledger match in OpenLedgers.ToArray())
        {
            match.GiveBack(); // nobody will play it to its end
        }

        foreach (Session session in sessions.ToArray())
        {
            session.Cut();
        }

        Accounts.Save();
    }
}

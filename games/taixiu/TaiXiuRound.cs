using Korval.MiniGames;

namespace Korval.Games.TaiXiu;

internal enum RoundPhase { Waiting, Prepare, Bet, BetsClosed, ShowResult }

/// <summary>What has just happened in the round.</summary>
internal enum RoundEvent { Entered, PotsChanged, PhaseBegan, Refunded, Paid, RoundOver }

/// <summary>One side of the game: 0 is Tài (11 and more), 1 is Xỉu.</summary>
internal sealed class Gate
{
    public int PlayerCount { get; internal set; }
    public long Pot { get; internal set; }

    /// <summary>What the player himself has bet on it.</summary>
    public long OwnBet { get; internal set; }

    /// <summary>A bet of his is under way.</summary>
    public bool IsBetPending { get; internal set; }
}

/// <summary>
/// The round that all players share, followed from the login on, whether or not the window is open: an event has one
/// listener, and both the window and the floating button need it.
/// </summary>
internal sealed class TaiXiuRound : Component
{
    public const int TaiSide = 0, XiuSide = 1;
    private const int MaxResults = 20;

    /// <summary>How long each phase was when the client saw it begin; who enters in the middle hears only what is left.</summary>
    private readonly Dictionary<RoundPhase, int> fullPhaseSeconds = new() { [RoundPhase.Bet] = 50 };

    private DiceRound diceRound = null!;
    private bool hasEntered;
    private Routine? enterRoutine;

    public RoundPhase Phase { get; private set; }

    /// <summary>When the phase ends, on the host's clock, and how long it is in all.</summary>
    public double PhaseEndTime { get; private set; }
    public int PhaseSeconds { get; private set; }
    public int Number { get; private set; }

    /// <summary>The server has told how the round stands.</summary>
    public bool IsStateKnown => Phase != RoundPhase.Waiting || Number > 0;

    /// <summary>New ones in each round.</summary>
    public Gate[] Gates { get; private set; } = [new(), new()];

    /// <summary>The sides that won the latest rounds, newest last.</summary>
    public IReadOnlyList<int> RecentWinningSides { get; private set; } = [];

    /// <summary>The dice and the side that has won, while they are out.</summary>
    public int[]? Dice { get; private set; }
    public int WinningSide { get; private set; }

    /// <summary>What the round has brought the player, once the server has told.</summary>
    public long? NetWin { get; private set; }

    /// <summary>What came back of the last refund, and from which side.</summary>
    public (long Gold, int Side) Refund { get; private set; }

    /// <summary>The player wants to lift the bowl himself, also after he has logged in again.</summary>
    public bool IsManualReveal { get; set; }

    public Signal<RoundEvent> EventOccurred { get; } = new();

    /// <summary>Bets are closed, and the dice have to come. When they are long overdue nothing waits for them any more.</summary>
    public bool AreDicePending => Phase == RoundPhase.BetsClosed && Host.Now < PhaseEndTime + 10;

    public int SecondsLeft => Math.Max(0, (int)Math.Ceiling(PhaseEndTime - Host.Now - 1e-6));
    public long OwnBetTotal => Gates[TaiSide].OwnBet + Gates[XiuSide].OwnBet;

    /// <summary>The player has a bet in this round. One that is under way can have been taken, too.</summary>
    public bool CanWin => OwnBetTotal > 0 || Gates.Any(static gate => gate.IsBetPending);

    protected override void OnCreated()
    {
        diceRound = Host.Get<DiceRound>();
        this.Listen("TAIXIU.UPDATE_POT", OnUpdatePot);
        this.Listen("TAIXIU.PREPARE", OnPrepare);
        this.Listen("TAIXIU.START", OnStart);
        this.Listen("TAIXIU.SELL_GATE", OnSellGate);
        this.Listen("TAIXIU.REFUND", OnRefund);
        this.Listen("TAIXIU.SHOW_RESULT", OnShowResult);
        this.Listen("TAIXIU.DIVIDE_CHIP", OnDivideChip);
        this.Listen("TAIXIU.GAMEOVER", OnGameOver);

        this.RefreshAfterResume(() =>
        {
            if (hasEntered)
            {
                Enter();
            }
        });

        // The lobby opens the window after a login. Where it does not, the round is followed all the same.
        Host.Get<ILogin>().LoggedIn.Listen(UntilDestroyed, _ => UntilDestroyed.After(1, () =>
        {
            if (!hasEntered)
            {
                Enter();
            }
        }));
    }

    // ---- coming and going

    /// <summary>Asks how the round stands. The server tells its events only to those who have entered.</summary>
    /// <param name="hidesErrors">The player has not asked for it: a refusal is no news to him.</param>
    public void Enter(bool hidesErrors = false)
    {
        hasEntered = true;
        enterRoutine?.Stop();
        enterRoutine = this.SendWithRetry(new("TAIXIU.ENTER"), OnEnterReply, hidesErrors: hidesErrors);
    }

    /// <summary>The window closes; the floating button goes on following the round.</summary>
    public void Leave()
    {
        if (Host.Get<RequestSender>().Socket.IsConnected)
        {
            this.Send(new("TAIXIU.EXIT"), hidesErrors: true);
            Enter(hidesErrors: true);
        }
    }

    private void OnEnterReply(IncomingMessage reply)
    {
        string phase = reply.ReadString();
        int seconds = reply.ReadByte();
        (int taiPlayers, int xiuPlayers) = (reply.ReadInt(), reply.ReadInt());
        (long taiPot, long xiuPot, long taiOwn, long xiuOwn) = (reply.ReadLong(), reply.ReadLong(), reply.ReadLong(), reply.ReadLong());
        List<int> results = ReadWinningSides(reply);
        int session = reply.ReadInt();
        if (session < Number)
        {
            return; // the next round has begun since
        }

        foreach ((int side, long own) in (ReadOnlySpan<(int, long)>)[(TaiSide, taiOwn), (XiuSide, xiuOwn)])
        {
            if (session != Number || own != Gates[side].OwnBet)
            {
                SetOwnBet(side, own);
            }
        }

        (Number, RecentWinningSides) = (session, results);
        SetPots(taiPlayers, xiuPlayers, taiPot, xiuPot);
        RoundPhase now = phase switch
        {
            "prepare" => RoundPhase.Prepare,
            "bet" => RoundPhase.Bet,
            "sellGate" => RoundPhase.BetsClosed,
            "showResult" => RoundPhase.ShowResult,
            _ => RoundPhase.Waiting,
        };
        if (now == RoundPhase.Prepare)
        {
            ClearRound(); // what is told of bets is still that of the round before
        }
        else if (now != RoundPhase.ShowResult || Phase != now)
        {
            (Dice, NetWin) = (null, null); // who comes now has not seen them
        }

        SetPhase(now, seconds, Math.Max(seconds, fullPhaseSeconds.GetValueOrDefault(now)));
        EventOccurred.Raise(RoundEvent.Entered);
    }

    // ---- what the server tells; each event begins with a byte that says nothing

    private void OnUpdatePot(IncomingMessage message)
    {
        message.ReadByte();
        SetPots(message.ReadInt(), message.ReadInt(), message.ReadLong(), message.ReadLong());
        EventOccurred.Raise(RoundEvent.PotsChanged);
    }

    private void OnPrepare(IncomingMessage message)
    {
        message.ReadByte();
        int seconds = message.ReadByte();
        ClearRound();
        BeginPhase(RoundPhase.Prepare, seconds);
    }

    private void ClearRound() => (Gates, Dice, NetWin) = ([new(), new()], null, null);

    private void OnStart(IncomingMessage message)
    {
        message.ReadByte();
        (int seconds, int session) = (message.ReadByte(), message.ReadInt());
        if (Phase != RoundPhase.Prepare && session != Number)
        {
            ClearRound(); // it has begun at once
        }

        Number = session;
        BeginPhase(RoundPhase.Bet, seconds);
    }

    private void OnSellGate(IncomingMessage message)
    {
        message.ReadByte();
        int seconds = message.ReadByte();
        NetWin = null; // what has come until now was of an earlier round
        BeginPhase(RoundPhase.BetsClosed, seconds);
    }

    /// <summary>The server tells how much of the bet stays.</summary>
    private void OnRefund(IncomingMessage message)
    {
        message.ReadByte();
        (long stays, int side) = (message.ReadLong(), message.ReadByte());
        if (side is TaiSide or XiuSide)
        {
            Refund = (Math.Max(0, Gates[side].OwnBet - stays), side);
            SetOwnBet(side, stays);
            EventOccurred.Raise(RoundEvent.Refunded);
        }
    }

    /// <summary>The server has told all of it, whatever bets are still to be answered.</summary>
    private void SetOwnBet(int side, long gold) => Gates[side] = new() { PlayerCount = Gates[side].PlayerCount, Pot = Gates[side].Pot, OwnBet = gold };

    private void OnShowResult(IncomingMessage message)
    {
        message.ReadByte();
        int[] dice = [message.ReadByte(), message.ReadByte(), message.ReadByte()];
        (int side, int wait) = (message.ReadByte(), message.ReadInt());
        if (side is TaiSide or XiuSide && dice.All(static die => die is >= 1 and <= 6))
        {
            (Dice, WinningSide) = (dice, side);
        }

        BeginPhase(RoundPhase.ShowResult, wait);
    }

    private void OnDivideChip(IncomingMessage message)
    {
        message.ReadByte();
        NetWin = message.ReadInt();
        EventOccurred.Raise(RoundEvent.Paid);
    }

    private void OnGameOver(IncomingMessage message)
    {
        message.ReadByte();
        RecentWinningSides = ReadWinningSides(message);
        EventOccurred.Raise(RoundEvent.RoundOver);
    }

    // ---- what the player does

    /// <summary>The gate waits for the answer, but the next round does not: that has new ones.</summary>
    public void Bet(long gold, int side)
    {
        Gate gate = Gates[side];
        gate.IsBetPending = true;
        EventOccurred.Raise(RoundEvent.PotsChanged);
        this.Send(new OutgoingRequest("TAIXIU.BET").WriteLong(gold).WriteByte(side), _ => FinishBet(gold), onFailed: () => FinishBet(0));

        void FinishBet(long acceptedGold)
        {
            gate.OwnBet += acceptedGold;
            gate.IsBetPending = false;
            EventOccurred.Raise(RoundEvent.PotsChanged);
        }
    }

    private static List<int> ReadWinningSides(IncomingMessage message) =>
        [.. message.ReadList(static side => side.ReadByte() == TaiSide ? TaiSide : XiuSide).TakeLast(MaxResults)];

    private void SetPots(int taiPlayers, int xiuPlayers, long taiPot, long xiuPot)
    {
        (Gates[TaiSide].PlayerCount, Gates[XiuSide].PlayerCount) = (taiPlayers, xiuPlayers);
        (Gates[TaiSide].Pot, Gates[XiuSide].Pot) = (taiPot, xiuPot);
    }

    private void BeginPhase(RoundPhase phase, int seconds)
    {
        fullPhaseSeconds[phase] = seconds;
        SetPhase(phase, seconds, seconds);
        EventOccurred.Raise(RoundEvent.PhaseBegan);
    }

    private void SetPhase(RoundPhase phase, int seconds, int totalSeconds)
    {
        PhaseSeconds = Math.Max(0, totalSeconds);
        (Phase, PhaseEndTime) = (phase, Host.Now + Math.Max(0, seconds));
        if (phase == RoundPhase.ShowResult && Dice != null)
        {
            diceRound.End(WinningSide);
        }
        else
        {
            diceRound.BeginPhase(PhaseEndTime, isBettingOpen: phase == RoundPhase.Bet);
        }
    }
}

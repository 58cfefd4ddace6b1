using Korval.MiniGames;

namespace Korval.Games.TaiXiu;

internal enum RoundPhase { Waiting, Preparation, Bet, BetsClosed, ShowResult }

/// <summary>The events that <see cref="TaiXiuRound.EventOccurred"/> reports.</summary>
internal enum RoundEvent { StateReceived, PotsChanged, PhaseBegan, Refunded, NetWinReceived, RoundOver }

/// <summary>
/// The round that all players share. The client follows it from the login on, even while the window is closed, because the
/// floating button shows it too.
/// </summary>
internal sealed class TaiXiuRound : Component
{
    public const int TaiSide = 0, XiuSide = 1;
    private const int MaxResults = 20;

    /// <summary>
    /// The full length of each phase, as the server last sent it. A client that enters during a phase receives only the remaining time.
    /// </summary>
    private readonly Dictionary<RoundPhase, int> fullSecondsByPhase = new() { [RoundPhase.Bet] = 50 };

    private DiceRound diceRound = null!;
    private bool hasPlayerEntered;
    private Routine? enterRoutine;

    public RoundPhase Phase { get; private set; }

    /// <summary>When the phase ends, on the host's clock.</summary>
    public double PhaseEndTime { get; private set; }
    /// <summary>The length of the whole phase.</summary>
    public int PhaseSeconds { get; private set; }
    public int Number { get; private set; }

    /// <summary>Whether the server has sent the state of the round.</summary>
    public bool IsStateKnown => Phase != RoundPhase.Waiting || Number > 0;

    /// <summary>Both sides. Each round has new objects, so a late reply to a bet cannot change the next round.</summary>
    public BettingSide[] Sides { get; private set; } = [new(), new()];

    /// <summary>The winning sides of the latest rounds, newest last.</summary>
    public IReadOnlyList<int> RecentWinningSides { get; private set; } = [];

    /// <summary>The dice of this round; null until the server has sent them.</summary>
    public int[]? Dice { get; private set; }
    /// <summary>The side that has won, if <see cref="Dice"/> is set.</summary>
    public int WinningSide { get; private set; }

    /// <summary>Whether the result phase has begun and the server has sent the dice. The player may not have seen them yet.</summary>
    public bool HasResult => Phase == RoundPhase.ShowResult && Dice != null;

    /// <summary>The Gold that the player has won in this round, negative for a loss; null until the server has sent it.</summary>
    public long? NetWin { get; private set; }

    /// <summary>The Gold that the last refund returned to the player, and the side of that bet.</summary>
    public (long Gold, int Side) Refund { get; private set; }

    /// <summary>Whether the player wants to lift the bowl by hand. The choice is kept after a new login.</summary>
    public bool IsManualReveal { get; set; }

    public Signal<RoundEvent> EventOccurred { get; } = new();

    /// <summary>
    /// Whether betting has closed and the server has not sent the dice yet. False once the dice are ten seconds late, so that the
    /// balance on screen does not wait for them forever.
    /// </summary>
    public bool AreDicePending => Phase == RoundPhase.BetsClosed && Host.Now < PhaseEndTime + 10;

    public int RemainingSeconds => Math.Max(0, (int)Math.Ceiling(PhaseEndTime - Host.Now - 1e-6));
    public long OwnBetTotal => Sides[TaiSide].OwnBet + Sides[XiuSide].OwnBet;

    /// <summary>Whether the player can win in this round. Pending bets count, because the server may have accepted them.</summary>
    public bool HasConfirmedOrPendingBets => OwnBetTotal > 0 || Sides.Any(static side => side.IsBetPending);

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
            if (hasPlayerEntered)
            {
                Enter();
            }
        });

        // After a login, the lobby usually opens the window, and the window enters the round. Otherwise the round is entered here.
        Host.Get<ILogin>().LoggedIn.Listen(UntilDestroyed, _ => UntilDestroyed.After(1, () =>
        {
            if (!hasPlayerEntered)
            {
                Enter();
            }
        }));
    }

    // ---- entering and leaving

    /// <summary>Requests the state of the round. The server sends events only to players who have entered.</summary>
    /// <param name="hidesErrors">True if a refusal shows no message. Used when the window closes.</param>
    public void Enter(bool hidesErrors = false)
    {
        hasPlayerEntered = true;
        enterRoutine?.Stop();
        enterRoutine = this.SendWithRetry(new("TAIXIU.ENTER"), OnEnterReply, hidesErrors: hidesErrors);
    }

    /// <summary>
    /// Called when the window closes. The round is entered again immediately, because the floating button still shows it.
    /// </summary>
    public void LeaveAndReenter()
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
        int taiPlayers = reply.ReadInt();
        int xiuPlayers = reply.ReadInt();
        long taiPot = reply.ReadLong();
        long xiuPot = reply.ReadLong();
        long[] ownBets = [reply.ReadLong(), reply.ReadLong()];
        List<int> results = ReadWinningSides(reply);
        int roundNumber = reply.ReadInt();
        if (roundNumber < Number)
        {
            return; // the reply is late, and the next round has already begun
        }

        bool isNewRound = roundNumber != Number;
        for (int side = 0; side < Sides.Length; side++)
        {
            if (isNewRound || ownBets[side] != Sides[side].OwnBet)
            {
                SetOwnBet(side, ownBets[side]);
            }
        }

        Number = roundNumber;
        RecentWinningSides = results;
        SetPots(taiPlayers, xiuPlayers, taiPot, xiuPot);
        RoundPhase newPhase = phase switch
        {
            "prepare" => RoundPhase.Preparation,
            "bet" => RoundPhase.Bet,
            "sellGate" => RoundPhase.BetsClosed,
            "showResult" => RoundPhase.ShowResult,
            _ => RoundPhase.Waiting,
        };
        if (newPhase == RoundPhase.Preparation)
        {
            ClearRound(); // the bets in the reply still belong to the previous round
        }
        else if (isNewRound || newPhase != RoundPhase.ShowResult || Phase != newPhase)
        {
            Dice = null; // the known dice belong to an earlier round
            NetWin = null;
        }

        SetPhase(newPhase, seconds, Math.Max(seconds, fullSecondsByPhase.GetValueOrDefault(newPhase)));
        EventOccurred.Raise(RoundEvent.StateReceived);
    }

    // ---- server events (the first byte of each is unused)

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
        BeginPhase(RoundPhase.Preparation, seconds);
    }

    private void ClearRound()
    {
        Sides = [new(), new()];
        Dice = null;
        NetWin = null;
    }

    private void OnStart(IncomingMessage message)
    {
        message.ReadByte();
        int seconds = message.ReadByte();
        int roundNumber = message.ReadInt();
        if (Phase != RoundPhase.Preparation && roundNumber != Number)
        {
            ClearRound(); // the server has skipped the preparation
        }

        Number = roundNumber;
        BeginPhase(RoundPhase.Bet, seconds);
    }

    private void OnSellGate(IncomingMessage message)
    {
        message.ReadByte();
        int seconds = message.ReadByte();
        NetWin = null; // a win or loss that has already arrived belongs to an earlier round
        BeginPhase(RoundPhase.BetsClosed, seconds);
    }

    /// <summary>
    /// Called when the server returns part of a bet, to make the total bets on both sides equal. The message contains the bet that
    /// remains.
    /// </summary>
    private void OnRefund(IncomingMessage message)
    {
        message.ReadByte();
        long remainingBet = message.ReadLong();
        int side = message.ReadByte();
        if (side is TaiSide or XiuSide)
        {
            Refund = (Math.Max(0, Sides[side].OwnBet - remainingBet), side);
            SetOwnBet(side, remainingBet);
            EventOccurred.Raise(RoundEvent.Refunded);
        }
    }

    /// <summary>
    /// Sets the player's bet to the total that the server has sent. This total already includes earlier bets whose replies are still
    /// missing. A new object is created for the side, so that these replies change only the old object.
    /// </summary>
    private void SetOwnBet(int side, long gold) => Sides[side] = new(Sides[side].PlayerCount, Sides[side].Pot, gold);

    private void OnShowResult(IncomingMessage message)
    {
        message.ReadByte();
        int[] dice = [message.ReadByte(), message.ReadByte(), message.ReadByte()];
        int side = message.ReadByte();
        int seconds = message.ReadInt();
        if (side is TaiSide or XiuSide && dice.All(static die => die is >= 1 and <= 6))
        {
            Dice = dice;
            WinningSide = side;
        }

        BeginPhase(RoundPhase.ShowResult, seconds);
    }

    private void OnDivideChip(IncomingMessage message)
    {
        message.ReadByte();
        NetWin = message.ReadInt();
        EventOccurred.Raise(RoundEvent.NetWinReceived);
    }

    private void OnGameOver(IncomingMessage message)
    {
        message.ReadByte();
        RecentWinningSides = ReadWinningSides(message);
        EventOccurred.Raise(RoundEvent.RoundOver);
    }

    // ---- player actions

    /// <summary>
    /// Sends a bet. A reply that arrives in the next round changes nothing there, because each round has its own side objects.
    /// </summary>
    public void Bet(long gold, int side)
    {
        BettingSide bettingSide = Sides[side];
        bettingSide.BeginBet();
        EventOccurred.Raise(RoundEvent.PotsChanged);
        this.Send(new OutgoingRequest("TAIXIU.BET").WriteLong(gold).WriteByte(side), _ => FinishBet(gold), onFailed: () => FinishBet(0));

        void FinishBet(long acceptedGold)
        {
            bettingSide.FinishBet(acceptedGold);
            EventOccurred.Raise(RoundEvent.PotsChanged);
        }
    }

    private static List<int> ReadWinningSides(IncomingMessage message) =>
        [.. message.ReadList(static side => side.ReadByte() == TaiSide ? TaiSide : XiuSide).TakeLast(MaxResults)];

    private void SetPots(int taiPlayers, int xiuPlayers, long taiPot, long xiuPot)
    {
        Sides[TaiSide].SetPot(taiPlayers, taiPot);
        Sides[XiuSide].SetPot(xiuPlayers, xiuPot);
    }

    private void BeginPhase(RoundPhase phase, int seconds)
    {
        fullSecondsByPhase[phase] = seconds;
        SetPhase(phase, seconds, seconds);
        EventOccurred.Raise(RoundEvent.PhaseBegan);
    }

    private void SetPhase(RoundPhase phase, int seconds, int totalSeconds)
    {
        PhaseSeconds = Math.Max(0, totalSeconds);
        Phase = phase;
        PhaseEndTime = Host.Now + Math.Max(0, seconds);
        if (HasResult)
        {
            diceRound.End(WinningSide == TaiSide ? DiceSide.Tai : DiceSide.Xiu);
        }
        else
        {
            diceRound.BeginPhase(PhaseEndTime, isBettingOpen: phase == RoundPhase.Bet);
        }
    }
}

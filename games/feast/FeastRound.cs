using System.Globalization;

namespace Korval.Games.Feast;

internal enum RoundPhase { Waiting, Preparation, Bet, Shaking, Result }

/// <summary>The events that <see cref="FeastRound.EventOccurred"/> reports.</summary>
internal enum RoundEvent { StateReceived, PotsChanged, BetAccepted, PhaseBegan, PrizesReceived }

/// <summary>
/// The round that all players share. After the player has opened the window once, the client keeps following the rounds even
/// while the window is closed, so the window always opens with the current state.
/// </summary>
internal sealed class FeastRound : Component
{
    private const int MaxResults = 21;
    private bool hasPlayerEntered;

    public RoundPhase Phase { get; private set; }

    /// <summary>When the phase ends, on the host's clock.</summary>
    public double PhaseEndTime { get; private set; }
    /// <summary>The remaining seconds of the phase when the client was informed about it. The countdown starts with this number.</summary>
    public int InitialCountdownSeconds { get; private set; }
    public int Number { get; private set; }

    /// <summary>Whether the server has sent the state of the round.</summary>
    public bool IsStateKnown => Phase != RoundPhase.Waiting || Number > 0;

    /// <summary>The total of all players' bets on each face.</summary>
    public IReadOnlyList<long> Pots { get; private set; } = new long[DieFace.Count];

    /// <summary>The dice of the latest rounds, newest last. An unknown face is -1.</summary>
    public IReadOnlyList<int[]> Results { get; private set; } = [];

    /// <summary>The dice of the latest result; null from the start of betting until the next result.</summary>
    public int[]? Dice { get; private set; }

    /// <summary>The player's prizes in this round, by face; null until the server has sent them.</summary>
    public IReadOnlyList<(int Face, long Gold)>? Prizes { get; private set; }

    internal FeastBets Bets { get; } = new();

    public Signal<RoundEvent> EventOccurred { get; } = new();

    /// <summary>
    /// Whether betting has closed and the server has not sent the dice yet. False once the dice are ten seconds late, so that the
    /// balance on screen does not wait for them forever.
    /// </summary>
    public bool AreDicePending => Phase == RoundPhase.Shaking && Host.Now < PhaseEndTime + 10;

    public int RemainingSeconds => Math.Max(0, (int)Math.Ceiling(PhaseEndTime - Host.Now - 1e-6));

    protected override void OnCreated()
    {
        this.RefreshAfterResume(() =>
        {
            if (hasPlayerEntered)
            {
                RequestState();
            }
        });
        this.Listen("BAUCUA.PREPARE", OnPrepare);
        this.Listen("BAUCUA.UPDATE_POT", OnUpdatePot);
        this.Listen("BAUCUA.START", OnStart);
        this.Listen("BAUCUA.COMPLETED", OnCompleted);
        this.Listen("BAUCUA.SHOW_RESULT", OnShowResult);
        this.Listen("BAUCUA.DIVIDE_CHIP", OnDivideChip);
        this.Listen("BAUCUA.GAMEOVER", OnGameOver);
    }

    // ---- player actions

    /// <summary>Requests the state of the round at the first call. After that the server sends every change.</summary>
    public void Enter()
    {
        if (!hasPlayerEntered)
        {
            hasPlayerEntered = true;
            RequestState();
        }
    }

    private void RequestState() => this.SendWithRetry(new("BAUCUA.ENTER"), OnEnterReply);

    /// <summary>
    /// Sends the bets that have been placed since the last request. The reply is handled even if the window closes meanwhile.
    /// </summary>
    /// <param name="goldByFace">The Gold on each face.</param>
    public void SendBets(int[] goldByFace)
    {
        int roundNumber = Number;
        Bets.SetPendingBets(goldByFace);
        this.Send(
            new OutgoingRequest("BAUCUA.BET").WriteInt(goldByFace.Sum()).WriteString(string.Join('-', goldByFace)),
            _ => FinishBet(Bets.ConfirmPendingBets, RoundEvent.BetAccepted),
            () => FinishBet(Bets.CancelPendingBets, RoundEvent.PotsChanged));

        void FinishBet(Action updateBets, RoundEvent roundEvent)
        {
            if (roundNumber == Number && Bets.HasPendingBets) // otherwise the reply belongs to bets that have already been cleared
            {
                updateBets();
                EventOccurred.Raise(roundEvent);
            }
        }
    }

    // ---- messages of the server (the first byte of each event is unused)

    private void OnEnterReply(IncomingMessage reply)
    {
        string phase = reply.ReadString();
        int seconds = reply.ReadByte();
        SkipPlayerCounts(reply);
        long[] pots = ReadGoldByFace(reply);
        long[] ownBets = ReadGoldByFace(reply);
        List<string> results = reply.ReadList(static result => result.ReadString());
        int number = reply.ReadInt();
        IEnumerable<int[]> receivedResults = results
            .Select(static result => result.Split('-').Take(3).Select(DieFace.FindIndexByName).ToArray());
        if (number < Number)
        {
            // The reply is late: only its past results are still of use.
            Results = [.. receivedResults.Concat(Results).TakeLast(MaxResults)];
        }
        else
        {
            if (number != Number)
            {
                Dice = null;
                Prizes = null;
                Bets.Clear();
            }

            Number = number;
            Pots = pots;
            Results = [.. receivedResults];
            Bets.SetConfirmedBets(ownBets);
            RoundPhase currentPhase = phase switch
            {
                "prepare" => RoundPhase.Preparation,
                _ when phase.Contains("bet", StringComparison.Ordinal) => RoundPhase.Bet,
                _ => RoundPhase.Waiting,
            };
            SetPhaseWithoutEvent(currentPhase, seconds);
        }

        EventOccurred.Raise(RoundEvent.StateReceived);
    }

    private static void SkipPlayerCounts(IncomingMessage message)
    {
        for (int face = 0; face < DieFace.Count; face++)
        {
            message.ReadInt(); // the number of players who bet on this face
        }
    }

    private static long[] ReadGoldByFace(IncomingMessage message) => [.. message.ReadList(DieFace.Count, static gold => gold.ReadLong())];

    private void OnPrepare(IncomingMessage message)
    {
        message.ReadByte();
        int seconds = message.ReadByte();
        ClearRound();
        BeginPhase(RoundPhase.Preparation, seconds);
    }

    private void OnStart(IncomingMessage message)
    {
        message.ReadByte();
        int seconds = message.ReadByte();
        Number = message.ReadInt();
        Dice = null;
        Prizes = null; // prizes are cleared only now, because those of the last round can arrive while this round is being prepared
        ClearRound();
        BeginPhase(RoundPhase.Bet, seconds);
    }

    private void ClearRound()
    {
        Bets.Clear();
        Pots = new long[DieFace.Count];
    }

    private void OnUpdatePot(IncomingMessage message)
    {
        message.ReadByte();
        SkipPlayerCounts(message);
        Pots = ReadGoldByFace(message);
        EventOccurred.Raise(RoundEvent.PotsChanged);
    }

    private void OnCompleted(IncomingMessage message)
    {
        message.ReadByte();
        Prizes = null; // prizes that have already arrived belong to an earlier round
        BeginPhase(RoundPhase.Shaking, message.ReadByte());
    }

    private void OnShowResult(IncomingMessage message)
    {
        message.ReadByte();
        SkipDice(message);
        Dice = [.. message.ReadString().Split('-').Take(3).Select(DieFace.FindIndexByNumber)];
        Results = [.. Results.Skip(Results.Count >= MaxResults ? 1 : 0), Dice];
        BeginPhase(RoundPhase.Result, 0);
    }

    private static void SkipDice(IncomingMessage message) => message.ReadList(3, static die => die.ReadByte());

    /// <summary>
    /// Reads the player's prizes: "1-500;5-800;" means 500 Gold on face 1 and 800 on face 5. Invalid entries and prizes of 0 are
    /// skipped, and several prizes on one face are added up. The server can send more prizes in a later event.
    /// </summary>
    private void OnDivideChip(IncomingMessage message)
    {
        message.ReadByte();
        List<(int Face, decimal Gold)> prizes = [];
        foreach (string entry in message.ReadString().Split(';')[..^1])
        {
            if (entry.Split('-') is [var number, var gold]
                && DieFace.FindIndexByNumber(number) is >= 0 and var face
                && decimal.TryParse(gold, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out decimal amount)
                && amount is >= 1 and < long.MaxValue)
            {
                prizes.Add((face, amount));
            }
        }

        IEnumerable<(int Face, long Gold)> newPrizes = prizes
            .GroupBy(static prize => prize.Face, static prize => prize.Gold)
            .Select(static face => (face.Key, (long)Math.Min(face.Sum(), long.MaxValue)));
        Prizes = [.. newPrizes.Concat(Prizes ?? []).DistinctBy(static prize => prize.Face)];
        EventOccurred.Raise(RoundEvent.PrizesReceived);
    }

    // After a result, the dice stay visible until betting opens again. A round that ends without dice has been cancelled.
    private void OnGameOver(IncomingMessage message)
    {
        if (Phase != RoundPhase.Result)
        {
            BeginPhase(RoundPhase.Waiting, 0);
        }
    }

    private void BeginPhase(RoundPhase phase, int seconds)
    {
        SetPhaseWithoutEvent(phase, seconds);
        EventOccurred.Raise(RoundEvent.PhaseBegan);
    }

    private void SetPhaseWithoutEvent(RoundPhase phase, int seconds)
    {
        InitialCountdownSeconds = Math.Max(0, seconds);
        Phase = phase;
        PhaseEndTime = Host.Now + InitialCountdownSeconds;
    }
}

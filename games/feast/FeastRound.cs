using System.Globalization;

namespace Korval.Games.Feast;

internal enum RoundStage { Waiting, Prepare, Bet, Shake, Result }

/// <summary>What has just happened in the round.</summary>
internal enum RoundEvent { Entered, PotsChanged, BetAccepted, StageBegan, Paid }

/// <summary>
/// The round that all players share. Once the window has been opened it is followed to the end of the evening, whether the
/// window is open or not; so the player comes back to what he has left.
/// </summary>
internal sealed class FeastRound : Component
{
    private const int MaxResults = 21;
    private bool hasEntered;

    public RoundStage Stage { get; private set; }

    /// <summary>When the stage ends, on the host's clock, and how long it was when the client heard of it.</summary>
    public double StageEndTime { get; private set; }
    public int InitialSecondsLeft { get; private set; }
    public int Number { get; private set; }

    /// <summary>The server has told how the round stands.</summary>
    public bool IsStateKnown => Stage != RoundStage.Waiting || Number > 0;

    /// <summary>What the whole house has bet on each face.</summary>
    public IReadOnlyList<long> Pots { get; private set; } = new long[DieFace.Count];

    /// <summary>The dice of the latest rounds, newest last; below 0 for a face that nobody knows.</summary>
    public IReadOnlyList<int[]> Results { get; private set; } = [];

    /// <summary>The dice that are out, until the next bets.</summary>
    public int[]? Dice { get; private set; }

    /// <summary>What the round has brought the player, by face; none before the server has told.</summary>
    public IReadOnlyList<(int Face, long Gold)>? Prizes { get; private set; }

    internal FeastBets Bets { get; } = new();

    public Signal<RoundEvent> EventOccurred { get; } = new();

    /// <summary>Bets are closed, and the dice have to come. When they are long overdue nothing waits for them any more.</summary>
    public bool AreDicePending => Stage == RoundStage.Shake && Host.Now < StageEndTime + 10;

    public int SecondsLeft => Math.Max(0, (int)Math.Ceiling(StageEndTime - Host.Now - 1e-6));

    protected override void OnCreated()
    {
        this.RefreshAfterResume(() =>
        {
            if (hasEntered)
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

    // ---- what the player does

    /// <summary>Asks how the round stands, once: from then on the server tells of it.</summary>
    public void Enter()
    {
        if (!hasEntered)
        {
            hasEntered = true;
            RequestState();
        }
    }

    private void RequestState() => this.SendWithRetry(new("BAUCUA.ENTER"), OnEnterReply);

    /// <summary>Sends what has been laid since the last answer. It is answered for even if the window closes meanwhile.</summary>
    /// <param name="stakes">One for each face.</param>
    public void SendBets(int[] stakes)
    {
        int round = Number;
        Bets.Send(stakes);
        this.Send(
            new OutgoingRequest("BAUCUA.BET").WriteInt(stakes.Sum()).WriteString(string.Join('-', stakes)),
            _ => FinishBet(Bets.ConfirmPending, RoundEvent.BetAccepted),
            () => FinishBet(Bets.CancelPending, RoundEvent.PotsChanged));

        void FinishBet(Action updateBets, RoundEvent step)
        {
            if (round == Number && Bets.IsPending) // else it tells of chips that are gone
            {
                updateBets();
                EventOccurred.Raise(step);
            }
        }
    }

    // ---- what the server tells; each event begins with a byte that says nothing

    private void OnEnterReply(IncomingMessage reply)
    {
        (string stage, int seconds) = (reply.ReadString(), reply.ReadByte());
        SkipPlayerCounts(reply);
        (long[] pots, long[] own) = (ReadGold(reply), ReadGold(reply));
        List<string> results = reply.ReadList(static result => result.ReadString());
        int number = reply.ReadInt();
        IEnumerable<int[]> past = results.Select(static result => result.Split('-').Take(3).Select(DieFace.FindIndexByName).ToArray());
        if (number < Number)
        {
            Results = [.. past.Concat(Results).TakeLast(MaxResults)]; // the rest is of a round that is over
        }
        else
        {
            if (number != Number)
            {
                (Dice, Prizes) = (null, null);
                Bets.Clear();
            }

            (Number, Pots, Results) = (number, pots, [.. past]);
            Bets.SetConfirmedGold(own);
            SetStage(stage.Contains("bet", StringComparison.Ordinal) ? RoundStage.Bet : stage == "prepare" ? RoundStage.Prepare : RoundStage.Waiting, seconds);
        }

        EventOccurred.Raise(RoundEvent.Entered);
    }

    private static void SkipPlayerCounts(IncomingMessage message)
    {
        for (int face = 0; face < DieFace.Count; face++)
        {
            message.ReadInt(); // how many have bet on it
        }
    }

    private static long[] ReadGold(IncomingMessage message) => [.. message.ReadList(DieFace.Count, static gold => gold.ReadLong())];

    private void OnPrepare(IncomingMessage message)
    {
        message.ReadByte();
        int seconds = message.ReadByte();
        ClearRound();
        BeginStage(RoundStage.Prepare, seconds);
    }

    private void OnStart(IncomingMessage message)
    {
        message.ReadByte();
        (int seconds, int number) = (message.ReadByte(), message.ReadInt());
        Number = number;
        Dice = null;
        Prizes = null; // they can come late
        ClearRound();
        BeginStage(RoundStage.Bet, seconds);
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
        Pots = ReadGold(message);
        EventOccurred.Raise(RoundEvent.PotsChanged);
    }

    private void OnCompleted(IncomingMessage message)
    {
        message.ReadByte();
        Prizes = null; // what has come until now was of an earlier round
        BeginStage(RoundStage.Shake, message.ReadByte());
    }

    private void OnShowResult(IncomingMessage message)
    {
        message.ReadByte();
        SkipDice(message);
        Dice = [.. message.ReadString().Split('-').Take(3).Select(DieFace.FindIndexByNumber)];
        Results = [.. Results.Skip(Results.Count >= MaxResults ? 1 : 0), Dice];
        BeginStage(RoundStage.Result, 0);
    }

    private static void SkipDice(IncomingMessage message) => message.ReadList(3, static die => die.ReadByte());

    /// <summary>"1-500;5-800;": what is no prize is passed over, as one of 0, and what has come on one face is one prize. Others can follow.</summary>
    private void OnDivideChip(IncomingMessage message)
    {
        message.ReadByte();
        List<(int Face, decimal Gold)> prizes = [];
        foreach (string piece in message.ReadString().Split(';')[..^1])
        {
            if (piece.Split('-') is [var number, var gold] && DieFace.FindIndexByNumber(number) is >= 0 and var face && decimal.TryParse(gold, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out decimal won) && won is >= 1 and < long.MaxValue)
            {
                prizes.Add((face, won));
            }
        }

        IEnumerable<(int Face, long Gold)> newPrizes = prizes.GroupBy(static prize => prize.Face, static prize => prize.Gold).Select(static face => (face.Key, (long)Math.Min(face.Sum(), long.MaxValue)));
        Prizes = [.. newPrizes.Concat(Prizes ?? []).DistinctBy(static prize => prize.Face)];
        EventOccurred.Raise(RoundEvent.Paid);
    }

    // The dice stay until the next bets. A round without dice has been called off.
    private void OnGameOver(IncomingMessage message)
    {
        if (Stage != RoundStage.Result)
        {
            BeginStage(RoundStage.Waiting, 0);
        }
    }

    private void BeginStage(RoundStage stage, int seconds)
    {
        SetStage(stage, seconds);
        EventOccurred.Raise(RoundEvent.StageBegan);
    }

    private void SetStage(RoundStage stage, int seconds)
    {
        InitialSecondsLeft = Math.Max(0, seconds);
        (Stage, StageEndTime) = (stage, Host.Now + InitialSecondsLeft);
    }
}

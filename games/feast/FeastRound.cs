using System.Globalization;

namespace Korval.Games.Feast;

internal enum Stage { Waiting, Prepare, Bet, Shake, Result }

/// <summary>What has just happened in the round.</summary>
internal enum Step { Entered, PotsChanged, BetTaken, Began, Paid }

/// <summary>
/// The round that all players share. Once the window has been opened it is followed to the end of the evening, whether the
/// window is open or not; so the player comes back to what he has left.
/// </summary>
internal sealed class FeastRound : Component
{
    private const int MostResults = 21;
    private bool entered;

    public Stage Stage { get; private set; }

    /// <summary>When the stage ends, on the host's clock, and how long it was when the client heard of it.</summary>
    public double Ends { get; private set; }
    public int Length { get; private set; }
    public int Number { get; private set; }

    /// <summary>The server has told how the round stands.</summary>
    public bool IsKnown => Stage != Stage.Waiting || Number > 0;

    /// <summary>What the whole house has bet on each face.</summary>
    public IReadOnlyList<long> Pots { get; private set; } = new long[Face.Count];

    /// <summary>The dice of the latest rounds, newest last; below 0 for a face that nobody knows.</summary>
    public IReadOnlyList<int[]> Results { get; private set; } = [];

    /// <summary>The dice that are out, until the next bets.</summary>
    public int[]? Dice { get; private set; }

    /// <summary>What the round has brought the player, by face; none before the server has told.</summary>
    public IReadOnlyList<(int Face, long Gold)>? Prizes { get; private set; }

    internal FeastBets Bets { get; } = new();

    public Signal<Step> News { get; } = new();

    /// <summary>Bets are closed, and the dice have to come. When they are long overdue nothing waits for them any more.</summary>
    public bool AwaitsDice => Stage == Stage.Shake && Host.Now < Ends + 10;

    public int SecondsLeft => Math.Max(0, (int)Math.Ceiling(Ends - Host.Now - 1e-6));

    protected override void OnCreated()
    {
        this.AskWhenAwake(() =>
        {
            if (entered)
            {
                Ask();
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
        if (!entered)
        {
            entered = true;
            Ask();
        }
    }

    private void Ask() => this.AskUntilTold(new("BAUCUA.ENTER"), OnEnterReply);

    /// <summary>Sends what has been laid since the last answer. It is answered for even if the window closes meanwhile.</summary>
    /// <param name="stakes">One for each face.</param>
    public void SendBets(int[] stakes)
    {
        int round = Number;
        Bets.Send(stakes);
        this.Send(
            new OutgoingRequest("BAUCUA.BET").WriteInt(stakes.Sum()).WriteString(string.Join('-', stakes)),
            _ => Settle(Bets.Accept, Step.BetTaken),
            () => Settle(Bets.Refuse, Step.PotsChanged));

        void Settle(Action settle, Step step)
        {
            if (round == Number && Bets.IsUnderWay) // else it tells of chips that are gone
            {
                settle();
                News.Raise(step);
            }
        }
    }

    // ---- what the server tells; each event begins with a byte that says nothing

    private void OnEnterReply(IncomingMessage reply)
    {
        (string stage, int seconds) = (reply.ReadString(), reply.ReadByte());
        ReadPlayers(reply);
        (long[] pots, long[] own) = (ReadGold(reply), ReadGold(reply));
        List<string> results = reply.ReadList(static result => result.ReadString());
        int number = reply.ReadInt();
        IEnumerable<int[]> past = results.Select(static result => result.Split('-').Take(3).Select(Face.Named).ToArray());
        if (number < Number)
        {
            Results = [.. past.Concat(Results).TakeLast(MostResults)]; // the rest is of a round that is over
        }
        else
        {
            if (number != Number)
            {
                (Dice, Prizes) = (null, null);
                Bets.Clear();
            }

            (Number, Pots, Results) = (number, pots, [.. past]);
            Bets.Resume(own);
            SetStage(stage.Contains("bet", StringComparison.Ordinal) ? Stage.Bet : stage == "prepare" ? Stage.Prepare : Stage.Waiting, seconds);
        }

        News.Raise(Step.Entered);
    }

    private static void ReadPlayers(IncomingMessage message)
    {
        for (int face = 0; face < Face.Count; face++)
        {
            message.ReadInt(); // how many have bet on it
        }
    }

    private static long[] ReadGold(IncomingMessage message) => [.. message.ReadList(Face.Count, static gold => gold.ReadLong())];

    private void OnPrepare(IncomingMessage note)
    {
        note.ReadByte();
        int seconds = note.ReadByte();
        ClearRound();
        Begin(Stage.Prepare, seconds);
    }

    private void OnStart(IncomingMessage note)
    {
        note.ReadByte();
        (int seconds, int number) = (note.ReadByte(), note.ReadInt());
        Number = number;
        Dice = null;
        Prizes = null; // they can come late
        ClearRound();
        Begin(Stage.Bet, seconds);
    }

    private void ClearRound()
    {
        Bets.Clear();
        Pots = new long[Face.Count];
    }

    private void OnUpdatePot(IncomingMessage note)
    {
        note.ReadByte();
        ReadPlayers(note);
        Pots = ReadGold(note);
        News.Raise(Step.PotsChanged);
    }

    private void OnCompleted(IncomingMessage note)
    {
        note.ReadByte();
        Prizes = null; // what has come until now was of an earlier round
        Begin(Stage.Shake, note.ReadByte());
    }

    private void OnShowResult(IncomingMessage note)
    {
        note.ReadByte();
        ReadDice(note);
        Dice = [.. note.ReadString().Split('-').Take(3).Select(Face.Numbered)];
        Results = [.. Results.Skip(Results.Count >= MostResults ? 1 : 0), Dice];
        Begin(Stage.Result, 0);
    }

    private static void ReadDice(IncomingMessage note) => note.ReadList(3, static die => die.ReadByte());

    /// <summary>"1-500;5-800;": what is no prize is passed over, as one of 0, and what has come on one face is one prize. Others can follow.</summary>
    private void OnDivideChip(IncomingMessage note)
    {
        note.ReadByte();
        List<(int Face, decimal Gold)> prizes = [];
        foreach (string piece in note.ReadString().Split(';')[..^1])
        {
            if (piece.Split('-') is [var number, var gold] && Face.Numbered(number) is >= 0 and var face && decimal.TryParse(gold, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out decimal won) && won is >= 1 and < long.MaxValue)
            {
                prizes.Add((face, won));
            }
        }

        IEnumerable<(int Face, long Gold)> told = prizes.GroupBy(static prize => prize.Face, static prize => prize.Gold).Select(static face => (face.Key, (long)Math.Min(face.Sum(), long.MaxValue)));
        Prizes = [.. told.Concat(Prizes ?? []).DistinctBy(static prize => prize.Face)];
        News.Raise(Step.Paid);
    }

    // The dice stay until the next bets. A round without dice has been called off.
    private void OnGameOver(IncomingMessage note)
    {
        if (Stage != Stage.Result)
        {
            Begin(Stage.Waiting, 0);
        }
    }

    private void Begin(Stage stage, int seconds)
    {
        SetStage(stage, seconds);
        News.Raise(Step.Began);
    }

    private void SetStage(Stage stage, int seconds)
    {
        Length = Math.Max(0, seconds);
        (Stage, Ends) = (stage, Host.Now + Length);
    }
}

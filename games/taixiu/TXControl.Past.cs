/*
 * Fills a fixed row of cells from the round's results and fetches older rounds on demand. A press
 * on a cell takes two requests: TAIXIU.REPORT turns the cell's place into a session number, then
 * MathInfoTX asks for that session's dice and hands them to Detail. OpenTrack draws the board from
 * the same kind of report, without the rounds that IsSecretIn picks out.
 */
namespace Korval.Games.TaiXiu;

/// <summary>Rounds of the past: the strip of results, one of them in detail, and the trend board.</summary>
internal sealed partial class TXControl
{
    public const int MostCells = 20;

    public readonly Node[] cells = new Node[MostCells];
    public readonly Picture[] dots = new Picture[MostCells];
    public TrendBoard board = null!;

    public RoundDetail Detail { get; } = new();

    private void ShowResults()
    {
        for (int i = 0; i < MostCells; i++)
        {
            cells[i].Active = i < round.Results.Count;
            if (cells[i].Active)
            {
                bool newest = i == round.Results.Count - 1;
                dots[i].Name = $"taixiu/dot-{(round.Results[i] == Round.Tai ? "big" : "small")}{(newest ? "-last" : "")}";
                dots[i].Node.Zoom = newest ? 50f / 41 : 1;
            }
        }
    }

    /// <summary>A result in the strip is pressed: the newest one is the last of the report.</summary>
    public void ClickPostion(int cell)
    {
        IReadOnlyList<int> strip = round.Results;
        Button pressed = cells[cell].Get<Button>();
        this.Ask(new("TAIXIU.REPORT"), report =>
        {
            List<PastRound> rounds = PastRound.ReadAll(report);
            // Both lists end with the newest round, so they are aligned at their ends: with 100
            // rounds, 20 dots and lead 0, cell 5 is round 85. Lead tries shifts 0, -1 and 1 and
            // keeps the one with most matching winners, preferring 0 on a tie.
            int place = rounds.Count - strip.Count + cell + Lead(rounds, strip);
            if (place >= 0 && place < rounds.Count)
            {
                MathInfoTX(rounds[place].Session, pressed);
            }
        }, pressed: pressed);
    }

    // Either can have the newest round before the other.
    private static int Lead(List<PastRound> rounds, IReadOnlyList<int> strip) =>
        ((int[])[0, -1, 1]).MaxBy(lead => strip.Index().Count(dot => rounds.ElementAtOrDefault(rounds.Count - strip.Count + dot.Index + lead)?.Winner == dot.Item));

    private void MathInfoTX(int number, Button pressed) => this.Ask(new OutgoingRequest("TAIXIU.MATCH_INFO").WriteInt(number), answer =>
    {
        int[] dice = [answer.ReadByte(), answer.ReadByte(), answer.ReadByte()];
        // Any byte other than Round.Tai counts as Xiu.
        int winner = answer.ReadByte() == Round.Tai ? Round.Tai : Round.Xiu;
        if (dice.All(static die => die is >= 1 and <= 6))
        {
            Detail.Show(number, dice, winner);
        }
    }, pressed: pressed);

    public void OpenTrack(bool open)
    {
        if (!open)
        {
            board.Close();
            return;
        }

        board.Open();
        this.Load(board.waiting, new("TAIXIU.REPORT"), report => board.DrawTrack([.. PastRound.ReadAll(report).Where(past => !IsSecretIn($"{past.Session}"))]));
    }
}

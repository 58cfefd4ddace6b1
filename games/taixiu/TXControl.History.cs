namespace Korval.Games.TaiXiu;

/// <summary>Rounds of the past: the strip of results, one of them in detail, and the trend board.</summary>
internal sealed partial class TXControl
{
    public const int ResultCellCount = 20;

    public readonly Node[] cells = new Node[ResultCellCount];
    public readonly Picture[] resultDots = new Picture[ResultCellCount];
    public TrendChartPanel trendBoard = null!;

    public PastRoundDetails PastRoundDetails { get; } = new();

    private void ShowResults()
    {
        for (int i = 0; i < ResultCellCount; i++)
        {
            cells[i].Active = i < round.RecentWinningSides.Count;
            if (cells[i].Active)
            {
                bool newest = i == round.RecentWinningSides.Count - 1;
                resultDots[i].Name = $"taixiu/dot-{(round.RecentWinningSides[i] == TaiXiuRound.TaiSide ? "big" : "small")}{(newest ? "-last" : "")}";
                resultDots[i].Node.Zoom = newest ? 50f / 41 : 1;
            }
        }
    }

    /// <summary>A result in the strip is pressed: the newest one is the last of the report.</summary>
    public void ClickPostion(int cell)
    {
        IReadOnlyList<int> strip = round.RecentWinningSides;
        Button pressed = cells[cell].Get<Button>();
        this.SendAndWait(new("TAIXIU.REPORT"), report =>
        {
            List<PastRound> rounds = PastRound.ReadAll(report);
            int index = rounds.Count - strip.Count + cell + FindReportOffset(rounds, strip);
            if (index >= 0 && index < rounds.Count)
            {
                MathInfoTX(rounds[index].Number, pressed);
            }
        }, pressed: pressed);
    }

    // Either can have the newest round before the other.
    private static int FindReportOffset(List<PastRound> rounds, IReadOnlyList<int> winningSides) =>
        ((int[])[0, -1, 1]).MaxBy(lead => winningSides.Index().Count(dot => rounds.ElementAtOrDefault(rounds.Count - winningSides.Count + dot.Index + lead)?.WinningSide == dot.Item));

    private void MathInfoTX(int number, Button pressed) => this.SendAndWait(new OutgoingRequest("TAIXIU.MATCH_INFO").WriteInt(number), reply =>
    {
        int[] dice = [reply.ReadByte(), reply.ReadByte(), reply.ReadByte()];
        int winner = reply.ReadByte() == TaiXiuRound.TaiSide ? TaiXiuRound.TaiSide : TaiXiuRound.XiuSide;
        if (dice.All(static die => die is >= 1 and <= 6))
        {
            PastRoundDetails.Show(number, dice, winner);
        }
    }, pressed: pressed);

    public void OpenTrack(bool open)
    {
        if (!open)
        {
            trendBoard.Close();
            return;
        }

        trendBoard.Open();
        this.LoadList(trendBoard.loadingIndicator, new("TAIXIU.REPORT"), report => trendBoard.DrawTrack([.. PastRound.ReadAll(report).Where(past => !IsResultHiddenIn($"{past.Number}"))]));
    }
}

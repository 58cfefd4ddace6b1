namespace Korval.Games.TaiXiu;

/// <summary>Past rounds: the strip of results, the details of one round, and the trend chart.</summary>
internal sealed partial class TXControl
{
    public const int ResultCellCount = 20;

    public readonly Node[] cells = new Node[ResultCellCount];
    public readonly Picture[] resultDots = new Picture[ResultCellCount];
    public TrendChartPanel trendChart = null!;

    public PastRoundDetails PastRoundDetails { get; } = new();

    private void ShowResults()
    {
        for (int i = 0; i < ResultCellCount; i++)
        {
            cells[i].Active = i < round.RecentWinningSides.Count;
            if (cells[i].Active)
            {
                bool isNewest = i == round.RecentWinningSides.Count - 1;
                string dotPicture = round.RecentWinningSides[i] == TaiXiuRound.TaiSide ? "taixiu/dot-big" : "taixiu/dot-small";
                resultDots[i].Name = isNewest ? dotPicture + "-last" : dotPicture;
                resultDots[i].Node.Zoom = isNewest ? 50f / 41 : 1;
            }
        }
    }

    /// <summary>
    /// Called when the player clicks a result in the strip. Finds its round in the server's report and shows the dice. The strip
    /// and the report both end with the newest round.
    /// </summary>
    public void ClickPostion(int cell)
    {
        IReadOnlyList<int> winningSides = round.RecentWinningSides;
        Button pressed = cells[cell].Get<Button>();
        this.SendAndWait(new("TAIXIU.REPORT"), report =>
        {
            List<PastRound> rounds = PastRound.ReadAll(report);
            int index = rounds.Count - winningSides.Count + cell + FindReportOffset(rounds, winningSides);
            if (index >= 0 && index < rounds.Count)
            {
                MathInfoTX(rounds[index].Number, pressed);
            }
        }, pressedControl: pressed);
    }

    // The list of past rounds from the server can be one round ahead of the results in the window, or one behind. Returns this
    // difference, from -1 to 1: the one with which most results match.
    private static int FindReportOffset(List<PastRound> rounds, IReadOnlyList<int> winningSides)
    {
        int firstIndex = rounds.Count - winningSides.Count;
        return ((int[])[0, -1, 1]).MaxBy(offset => winningSides.Index()
            .Count(result => rounds.ElementAtOrDefault(firstIndex + result.Index + offset)?.WinningSide == result.Item));
    }

    /// <summary>Requests the dice of a past round and shows them.</summary>
    private void MathInfoTX(int number, Button pressed)
    {
        OutgoingRequest request = new OutgoingRequest("TAIXIU.MATCH_INFO").WriteInt(number);
        this.SendAndWait(request, reply =>
        {
            int[] dice = [reply.ReadByte(), reply.ReadByte(), reply.ReadByte()];
            int winningSide = reply.ReadByte() == TaiXiuRound.TaiSide ? TaiXiuRound.TaiSide : TaiXiuRound.XiuSide;
            if (dice.All(static die => die is >= 1 and <= 6))
            {
                PastRoundDetails.Show(number, dice, winningSide);
            }
        }, pressedControl: pressed);
    }

    /// <summary>Opens or closes the trend chart.</summary>
    public void OpenTrack(bool open)
    {
        if (!open)
        {
            trendChart.Close();
            return;
        }

        trendChart.Open();
        this.LoadList(trendChart.loadingIndicator, new("TAIXIU.REPORT"), report =>
            trendChart.DrawTrack([.. PastRound.ReadAll(report).Where(round => !IsResultHiddenInRound($"{round.Number}"))]));
    }
}

namespace Korval.Games.TaiXiu;

/// <summary>A past round, as listed in the server's report.</summary>
internal sealed record PastRound(int Number, int[] Dice, int DiceSum)
{
    public int WinningSide => DiceSum >= 11 ? TaiXiuRound.TaiSide : TaiXiuRound.XiuSide;

    /// <summary>Reads all rounds of the report, oldest first.</summary>
    public static List<PastRound> ReadAll(IncomingMessage report)
    {
        int count = report.ReadInt();
        return report.ReadList(count, static row =>
            new PastRound(row.ReadInt(), [row.ReadInt(), row.ReadInt(), row.ReadInt()], row.ReadInt()));
    }

    /// <summary>Returns the round of one of the latest results, or null if the report does not contain the round.</summary>
    /// <param name="rounds">The report. It can end one round before or after the latest result.</param>
    /// <param name="winningSides">The latest results, newest last.</param>
    public static PastRound? FindResult(List<PastRound> rounds, IReadOnlyList<int> winningSides, int index)
    {
        int firstIndex = rounds.Count - winningSides.Count;
        int offset = ((int[])[0, -1, 1]).MaxBy(CountMatchingResults);
        return rounds.ElementAtOrDefault(firstIndex + index + offset);

        int CountMatchingResults(int offset) => winningSides.Index()
            .Count(result => rounds.ElementAtOrDefault(firstIndex + result.Index + offset)?.WinningSide == result.Item);
    }
}

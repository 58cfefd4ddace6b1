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
}

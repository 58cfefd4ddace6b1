namespace Korval.Games.TaiXiu;

/// <summary>A past round, as the server's report tells it.</summary>
internal sealed record PastRound(int Number, int[] Dice, int DiceSum)
{
    public int WinningSide => DiceSum >= 11 ? TaiXiuRound.TaiSide : TaiXiuRound.XiuSide;

    /// <summary>Oldest first.</summary>
    public static List<PastRound> ReadAll(IncomingMessage report)
    {
        int count = report.ReadInt();
        return report.ReadList(count, static row => new PastRound(row.ReadInt(), [row.ReadInt(), row.ReadInt(), row.ReadInt()], row.ReadInt()));
    }
}

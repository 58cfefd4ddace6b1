namespace Korval.Practice.MauBinh;

/// <summary>Two hands compared row by row. All points are chi, seen from the first hand.</summary>
public sealed class HandComparison
{
    private HandComparison(int[] rows)
    {
        RowPoints = rows;
        bool isSweep = rows.All(static row => row > 0) || rows.All(static row => row < 0);
        SweepBonus = isSweep ? rows.Sum() : 0;
    }

    public HandComparison(Hand one, Hand other) : this([.. Enumerable.Range(0, 3).Select(row => GetRowPoints(one, other, row))]) { }

    /// <summary>From the back row to the front.</summary>
    public IReadOnlyList<int> RowPoints { get; }

    /// <summary>Who wins all three rows is paid twice.</summary>
    public int SweepBonus { get; }

    public int TotalPoints => RowPoints.Sum() + SweepBonus;

    /// <summary>The same, seen from the other hand.</summary>
    public HandComparison Reversed => new([.. RowPoints.Select(static row => -row)]);

    private static int GetRowPoints(Hand one, Hand other, int row)
    {
        int sign = Math.Sign(one.RowRanks[row].CompareTo(other.RowRanks[row]));
        return sign * PointsFor(row, (sign > 0 ? one : other).RowRanks[row].Kind);
    }

    /// <summary>What a row wins: more where such a hand is rare.</summary>
    public static int PointsFor(int row, HandKind kind) => (row, kind) switch
    {
        (0, HandKind.FourOfAKind) => 4,
        (0, HandKind.StraightFlush) => 5,
        (1, HandKind.FullHouse) => 2,
        (1, HandKind.FourOfAKind) => 8,
        (1, HandKind.StraightFlush) => 10,
        (2, HandKind.Triple) => 3,
        _ => 1,
    };

    /// <summary>What each player who has none pays to a hand that wins without being compared.</summary>
    public static int PointsFor(SpecialHand special) => special switch
    {
        SpecialHand.FullStraightFlush => 36,
        SpecialHand.FullStraight => 24,
        SpecialHand.FivePairAndATriple => 12,
        SpecialHand.None => 0,
        _ => 6,
    };
}

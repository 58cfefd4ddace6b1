namespace Korval.Practice.MauBinh;

/// <summary>Compares two hands row by row. The results are points ("chi") that the first hand wins or loses.</summary>
public sealed class HandComparison
{
    private HandComparison(int[] rows)
    {
        RowPoints = rows;
        bool isSweep = rows.All(static row => row > 0) || rows.All(static row => row < 0);
        SweepBonus = isSweep ? rows.Sum() : 0;
    }

    public HandComparison(Hand one, Hand other) : this([.. Enumerable.Range(0, 3).Select(row => GetRowPoints(one, other, row))]) { }

    /// <summary>The points for the back, middle and front row.</summary>
    public IReadOnlyList<int> RowPoints { get; }

    /// <summary>Additional points if one hand wins all three rows: the points of the rows count twice.</summary>
    public int SweepBonus { get; }

    public int TotalPoints => RowPoints.Sum() + SweepBonus;

    /// <summary>The same result from the point of view of the second hand.</summary>
    public HandComparison Reversed => new([.. RowPoints.Select(static row => -row)]);

    private static int GetRowPoints(Hand one, Hand other, int row)
    {
        int sign = Math.Sign(one.RowRanks[row].CompareTo(other.RowRanks[row]));
        return sign * PointsFor(row, (sign > 0 ? one : other).RowRanks[row].Kind);
    }

    /// <summary>Returns the points for winning a row. Hands that are rare in this row win more.</summary>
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

    /// <summary>Returns the points that a special hand wins from each opponent with a lower hand.</summary>
    public static int PointsFor(SpecialHand special) => special switch
    {
        SpecialHand.FullStraightFlush => 36,
        SpecialHand.FullStraight => 24,
        SpecialHand.FivePairAndATriple => 12,
        SpecialHand.None => 0,
        _ => 6,
    };
}

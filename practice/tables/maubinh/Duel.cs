namespace Korval.Practice.MauBinh;

/// <summary>Two hands compared row by row. All points are chi, seen from the first hand.</summary>
public sealed class Duel
{
    private Duel(int[] rows)
    {
        Rows = rows;
        bool isSweep = rows.All(static row => row > 0) || rows.All(static row => row < 0);
        Extra = isSweep ? rows.Sum() : 0;
    }

    public Duel(Hand one, Hand other) : this([.. Enumerable.Range(0, 3).Select(row => Compare(one, other, row))]) { }

    /// <summary>From the back row to the front.</summary>
    public IReadOnlyList<int> Rows { get; }

    /// <summary>Who wins all three rows is paid twice.</summary>
    public int Extra { get; }

    public int Total => Rows.Sum() + Extra;

    /// <summary>The same, seen from the other hand.</summary>
    public Duel Reversed => new([.. Rows.Select(static row => -row)]);

    private static int Compare(Hand one, Hand other, int row)
    {
        int sign = Math.Sign(one.Rows[row].CompareTo(other.Rows[row]));
        return sign * Worth(row, (sign > 0 ? one : other).Rows[row].Kind);
    }

    /// <summary>What a row wins: more where such a hand is rare.</summary>
    public static int Worth(int row, HandKind kind) => (row, kind) switch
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
    public static int Worth(Special special) => special switch
    {
        Special.FullStraightFlush => 36,
        Special.FullStraight => 24,
        Special.FivePairAndATriple => 12,
        Special.None => 0,
        _ => 6,
    };
}

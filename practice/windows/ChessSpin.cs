namespace Korval.Practice;

/// <summary>Nine chess pieces, down the first column, then down the second, and what they are worth on lines.</summary>
public sealed record ChessSpin(IReadOnlyList<int> Cells)
{
    private const int Rows = 3;

    public const int BigWinMultiplier = 150;

    /// <summary>Three of a kind on a line pay so many times its bet; three of the last take the jackpot.</summary>
    public static readonly int[] Multipliers = [10, 15, 25, 60, 150, 500, 0];

    /// <summary>How often each piece comes: nine tenths of the stakes come back, and a little from the jackpot.</summary>
    public static readonly WeightedReel Reel = new(9, 7, 6, 4, 3, 2, 1);

    // The row in each column, from the top.
    private static readonly string[] lines =
    [
        "000", "111", "222", "020", "202", "010", "012", "210", "121", "101",
        "212", "001", "112", "110", "221", "100", "211", "011", "122", "021",
    ];

    public static int LineCount => lines.Length;
    public static int King => Multipliers.Length - 1;

    /// <summary>The piece that lies three times on a line; none when they differ.</summary>
    public int? On(int line)
    {
        int[] three = [.. lines[line].Select((row, column) => Cells[Rows * column + row - '0'])];
        return Array.TrueForAll(three, piece => piece == three[0]) ? three[0] : null;
    }

    public static bool IsBigWin(int piece) => Multipliers[piece] >= BigWinMultiplier;

    public static ChessSpin Draw(Random random) => new([.. Enumerable.Range(0, Rows * Rows).Select(_ => Reel.Draw(random))]);
}

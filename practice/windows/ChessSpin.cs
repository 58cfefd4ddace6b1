namespace Korval.Practice;

/// <summary>The result of a spin in Auto Chess: nine pieces, column by column, each column from the top.</summary>
public sealed record ChessSpin(IReadOnlyList<int> Cells)
{
    private const int Rows = 3;

    public const int BigWinMultiplier = 150;

    /// <summary>
    /// The prize for three equal pieces on a line, as a multiple of the line bet. The last piece, the king, wins the jackpot instead.
    /// </summary>
    public static readonly int[] Multipliers = [10, 15, 25, 60, 150, 500, 0];

    /// <summary>
    /// How often each piece is drawn. With these weights, players get back 90 % of their bets, and a little more from the jackpot.
    /// </summary>
    public static readonly WeightedReel Reel = new(9, 7, 6, 4, 3, 2, 1);

    // For each line, its row in each column; 0 is the top row.
    private static readonly string[] lines =
    [
        "000", "111", "222", "020", "202", "010", "012", "210", "121", "101",
        "212", "001", "112", "110", "221", "100", "211", "011", "122", "021",
    ];

    public static int LineCount => lines.Length;
    public static int KingPiece => Multipliers.Length - 1;

    /// <summary>Returns the piece that wins on a line; null if the line has different pieces.</summary>
    public int? GetWinningPiece(int line)
    {
        int[] pieces = [.. lines[line].Select((row, column) => Cells[Rows * column + row - '0'])];
        return Array.TrueForAll(pieces, piece => piece == pieces[0]) ? pieces[0] : null;
    }

    public static bool IsBigWin(int piece) => Multipliers[piece] >= BigWinMultiplier;

    public static ChessSpin Draw(Random random) => new([.. Enumerable.Range(0, Rows * Rows).Select(_ => Reel.Draw(random))]);
}

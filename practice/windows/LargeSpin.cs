namespace Korval.Practice;

/// <summary>A line that has won: so many of a symbol, one after the other from the line's first reel on.</summary>
/// <param name="Line">From 0.</param>
/// <param name="Symbol">From 0, the least precious.</param>
public readonly record struct LargeWin(int Line, int Symbol, int Count)
{
    private const int Least = 3;

    /// <summary>So many times the bet of a line; five of the last symbol take the jackpot.</summary>
    private static readonly int[][] prizes =
    [
        [10, 40, 200], [12, 50, 250], [15, 60, 300], [20, 80, 500], [25, 120, 800], [40, 200, 1_000], [60, 300, 2_000], [100, 500, 4_000], [300, 3_000, 0],
    ];

    // Three, four or five of these bring something beside their prize.
    private static readonly int[] freeSpins = [2, 5, 10], bonus = [2, 5, 10];
    private const int FreeSymbol = 3, BonusSymbol = 6;

    public int Times => prizes[Symbol][Count - Least];
    public bool IsJackpot => Times == 0;
    public int Free => Symbol == FreeSymbol ? freeSpins[Count - Least] : 0;
    public int Bonus => Symbol == BonusSymbol ? bonus[Count - Least] : 0;

    /// <summary>All that can be won on a line, the most precious first.</summary>
    public static IEnumerable<LargeWin> All =>
        from symbol in Enumerable.Range(0, prizes.Length).Reverse()
        from count in (int[])[5, 4, 3]
        select new LargeWin(0, symbol, count);
}

/// <summary>A spin of a large slot: fifteen symbols, down the first reel, then down the second.</summary>
public sealed record LargeSpin(IReadOnlyList<int> Cells)
{
    private const int Reels = 5, Rows = 3;

    /// <summary>How often each symbol comes: 77 % of the stakes come back on the lines.</summary>
    public static readonly WeightedReel Reel = new(20, 19, 18, 17, 16, 15, 14, 12, 11);

    // The row on each reel, from the left; 1 is the upper one. The second half of the lines begins at the right.
    private static readonly string[] rows =
    [
        "22222", "11111", "33333", "22122", "22322", "11211", "33233", "13131", "31313", "21312",
        "32123", "12321", "23212", "21232", "32223", "12221", "23332", "21112", "33211", "11233",
    ];

    /// <summary>The cells of each line, from its first reel on.</summary>
    public static readonly int[][] Lines = [.. rows.Select(static (line, number) =>
    {
        IEnumerable<int> cells = line.Select(static (row, reel) => Rows * reel + row - '1');
        return (int[])[.. number < rows.Length / 2 ? cells : cells.Reverse()];
    })];

    public static LargeSpin Draw(Random random) => new([.. Enumerable.Range(0, Reels * Rows).Select(_ => Reel.Draw(random))]);

    public LargeWin[] On(IEnumerable<int> lines) => [.. lines.Select(Win).OfType<LargeWin>()];

    private LargeWin? Win(int line)
    {
        int symbol = Cells[Lines[line][0]], count = Lines[line].TakeWhile(cell => Cells[cell] == symbol).Count();
        return count < 3 ? null : new(line, symbol, count);
    }

    /// <summary>How often a line wins this.</summary>
    public static double Chance(LargeWin win) => Math.Pow(Reel.Chance(win.Symbol), win.Count) * (win.Count < Reels ? 1 - Reel.Chance(win.Symbol) : 1);
}

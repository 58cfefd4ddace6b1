namespace Korval.Practice;

/// <summary>The result of a spin on the fruit slot: fifteen fruits, reel by reel, each reel from the top.</summary>
public sealed record FruitSpin(IReadOnlyList<int> Cells)
{
    private const int Columns = 5, Rows = 3, BigWinMultiplier = 20;

    /// <summary>The prize for three equal fruits on a line, as a multiple of the bet. The first fruit wins the jackpot instead.</summary>
    public static readonly (string Name, int Multiplier)[] Fruits =
    [
        ("watermelon", 0), ("durian", 100), ("dragon-fruit", 50), ("pineapple", 20),
        ("mangosteen", 10), ("coconut", 5), ("orange", 3), ("banana", 2),
    ];

    /// <summary>
    /// How often each fruit is drawn. With these weights, players get back 76 % of their bets from winning lines, and about 15 % from jackpots.
    /// </summary>
    public static readonly WeightedReel Reel = new(3, 5, 7, 9, 12, 15, 20, 29);

    /// <summary>The positions on each line. They are numbered from 1, reel by reel.</summary>
    public static readonly int[][] PositionsByLine = [[1, 4, 7], [2, 5, 8], [3, 6, 9], [1, 5, 9], [3, 5, 7]];

    public IReadOnlyList<int[]> WinningLines { get; } =
        [.. PositionsByLine.Where(line => line.All(position => Cells[position - 1] == Cells[line[0] - 1]))];

    public int Multiplier => WinningLines.Sum(line => Fruits[Cells[line[0] - 1]].Multiplier);
    public bool IsJackpot => WinningLines.Any(line => Cells[line[0] - 1] == 0);
    public bool IsBigWin => Multiplier >= BigWinMultiplier;

    public static FruitSpin Draw(Random random) => new([.. Enumerable.Range(0, Columns * Rows).Select(_ => Reel.Draw(random))]);
}

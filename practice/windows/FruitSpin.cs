namespace Korval.Practice;

/// <summary>Fifteen fruits, and what those on the three large reels are worth.</summary>
public sealed record FruitSpin(IReadOnlyList<int> Cells)
{
    private const int Columns = 5, Rows = 3, BigWinMultiplier = 20;

    /// <summary>Three of a kind on a line pay so many times the bet; three of the first take the jackpot.</summary>
    public static readonly (string Name, int Multiplier)[] Fruits =
    [
        ("watermelon", 0), ("durian", 100), ("dragon-fruit", 50), ("pineapple", 20), ("mangosteen", 10), ("coconut", 5), ("orange", 3), ("banana", 2),
    ];

    /// <summary>How often each fruit comes: 76 % of the stakes come back on the lines, and some 15 % as jackpots.</summary>
    public static readonly WeightedReel Reel = new(3, 5, 7, 9, 12, 15, 20, 29);

    /// <summary>Places from 1 on, down the first reel, then down the second.</summary>
    public static readonly int[][] Lines = [[1, 4, 7], [2, 5, 8], [3, 6, 9], [1, 5, 9], [3, 5, 7]];

    public IReadOnlyList<int[]> WinningLines { get; } = [.. Lines.Where(line => line.All(place => Cells[place - 1] == Cells[line[0] - 1]))];

    public int Multiplier => WinningLines.Sum(line => Fruits[Cells[line[0] - 1]].Multiplier);
    public bool IsJackpot => WinningLines.Any(line => Cells[line[0] - 1] == 0);
    public bool IsBigWin => Multiplier >= BigWinMultiplier;

    public static FruitSpin Draw(Random random) => new([.. Enumerable.Range(0, Columns * Rows).Select(_ => Reel.Draw(random))]);
}

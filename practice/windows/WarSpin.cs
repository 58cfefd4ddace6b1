namespace Korval.Practice;

/// <summary>Three symbols on a line, and what they are worth.</summary>
public sealed record WarSpin(IReadOnlyList<int> Symbols)
{
    private const int PositionCount = 3, BigWinMultiplier = 20;

    /// <summary>Three and two of a kind pay so many times the bet; three of the first take the jackpot.</summary>
    public static readonly (int ForThree, int ForTwo)[] Prizes = [(0, 10), (100, 4), (50, 3), (30, 2), (20, 1), (15, 1), (10, 1), (10, 0)];

    /// <summary>How often each symbol comes: 86 % of the stakes come back, and some 6 % as jackpots.</summary>
    public static readonly WeightedReel Reel = new(2, 3, 4, 5, 6, 6, 7, 7);

    /// <summary>The places of those that are alike.</summary>
    private IReadOnlyList<int> MatchingPositions { get; } = [.. Enumerable.Range(0, PositionCount).Where(place => Symbols.Count(symbol => symbol == Symbols[place]) > 1)];

    public int Multiplier => MatchingPositions.Count switch { 3 => Prizes[Symbols[0]].ForThree, 2 => Prizes[Symbols[MatchingPositions[0]]].ForTwo, _ => 0 };
    public bool IsJackpot => MatchingPositions.Count == PositionCount && Symbols[0] == 0;
    public bool IsBigWin => Multiplier >= BigWinMultiplier;

    /// <summary>The places that have won, from 0.</summary>
    public IReadOnlyList<int> WinningPositions => Multiplier > 0 || IsJackpot ? MatchingPositions : [];

    public static WarSpin Draw(Random random) => new([.. Enumerable.Range(0, PositionCount).Select(_ => Reel.Draw(random))]);
}

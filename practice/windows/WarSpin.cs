namespace Korval.Practice;

/// <summary>The result of a spin in War: three symbols on one line.</summary>
public sealed record WarSpin(IReadOnlyList<int> Symbols)
{
    private const int PositionCount = 3, BigWinMultiplier = 20;

    /// <summary>
    /// The prizes for three and two equal symbols, as multiples of the bet. Three of the first symbol win the jackpot instead.
    /// </summary>
    public static readonly (int ForThree, int ForTwo)[] Prizes = [(0, 10), (100, 4), (50, 3), (30, 2), (20, 1), (15, 1), (10, 1), (10, 0)];

    /// <summary>
    /// How often each symbol is drawn. With these weights, players get back 86 % of their bets, and about 6 % more as jackpots.
    /// </summary>
    public static readonly WeightedReel Reel = new(2, 3, 4, 5, 6, 6, 7, 7);

    /// <summary>The positions of equal symbols.</summary>
    private IReadOnlyList<int> MatchingPositions { get; } =
        [.. Enumerable.Range(0, PositionCount).Where(position => Symbols.Count(symbol => symbol == Symbols[position]) > 1)];

    public int Multiplier => MatchingPositions.Count switch
    {
        3 => Prizes[Symbols[0]].ForThree,
        2 => Prizes[Symbols[MatchingPositions[0]]].ForTwo,
        _ => 0,
    };

    public bool IsJackpot => MatchingPositions.Count == PositionCount && Symbols[0] == 0;
    public bool IsBigWin => Multiplier >= BigWinMultiplier;

    /// <summary>The positions of the symbols that have won, numbered from 0.</summary>
    public IReadOnlyList<int> WinningPositions => Multiplier > 0 || IsJackpot ? MatchingPositions : [];

    public static WarSpin Draw(Random random) => new([.. Enumerable.Range(0, PositionCount).Select(_ => Reel.Draw(random))]);
}

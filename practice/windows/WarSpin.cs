namespace Korval.Practice;

/// <summary>Three symbols on a line, and what they are worth.</summary>
public sealed record WarSpin(IReadOnlyList<int> Symbols)
{
    private const int Places = 3, BigTimes = 20;

    /// <summary>Three and two of a kind pay so many times the bet; three of the first take the jackpot.</summary>
    public static readonly (int Three, int Two)[] Prizes = [(0, 10), (100, 4), (50, 3), (30, 2), (20, 1), (15, 1), (10, 1), (10, 0)];

    /// <summary>How often each symbol comes: 86 % of the stakes come back, and some 6 % as jackpots.</summary>
    public static readonly WeightedReel Reel = new(2, 3, 4, 5, 6, 6, 7, 7);

    /// <summary>The places of those that are alike.</summary>
    private IReadOnlyList<int> Alike { get; } = [.. Enumerable.Range(0, Places).Where(place => Symbols.Count(symbol => symbol == Symbols[place]) > 1)];

    public int Times => Alike.Count switch { 3 => Prizes[Symbols[0]].Three, 2 => Prizes[Symbols[Alike[0]]].Two, _ => 0 };
    public bool IsJackpot => Alike.Count == Places && Symbols[0] == 0;
    public bool IsBig => Times >= BigTimes;

    /// <summary>The places that have won, from 0.</summary>
    public IReadOnlyList<int> Won => Times > 0 || IsJackpot ? Alike : [];

    public static WarSpin Draw(Random random) => new([.. Enumerable.Range(0, Places).Select(_ => Reel.Draw(random))]);
}

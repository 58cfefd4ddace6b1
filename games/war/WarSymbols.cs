namespace Korval.Games.War;

/// <summary>The symbols on the reels. The server sends them as letters from a to h, and the winning reels as numbers from 0.</summary>
internal static class WarSymbols
{
    private const int ValuableSymbolCount = 3, ReelCount = 3;

    /// <summary>The picture names of the symbols, from the most to the least valuable.</summary>
    public static readonly string[] Names = ["elephant", "citadel", "banner", "drum", "boat", "horse", "helmet", "crossbow"];

    /// <summary>Whether the third reel can still complete three equal valuable symbols. Called with those of the first reels.</summary>
    public static bool IsBigWinPossible(IReadOnlyList<int> symbols) =>
        symbols.Count == ReelCount - 1 && symbols[0] == symbols[1] && symbols[0] < ValuableSymbolCount;

    /// <summary>Reads symbols such as "a-c-h". An unknown symbol counts as the first one.</summary>
    public static int[] ReadSymbols(string text) => [.. text.Split('-').Select(static symbol =>
        symbol.Length > 0 && char.ToLowerInvariant(symbol[0]) - 'a' is >= 0 and < 8 and int number ? number : 0)];

    /// <summary>Reads the indexes of the winning reels, such as "0-2". Returns an empty array if any index is invalid.</summary>
    public static int[] ReadWinningReels(string text)
    {
        int[] reels = [.. text.Split('-').Select(static reel => int.TryParse(reel, out int number) ? number : -1).Distinct().Order()];
        return Array.TrueForAll(reels, static reel => reel is >= 0 and < ReelCount) ? reels : [];
    }
}

namespace Korval.Games.War;

/// <summary>What marches on the reels. The server names each by a letter from a to h and tells which places have won.</summary>
internal static class WarSymbols
{
    private const int HighValueCount = 3, ReelCount = 3;

    /// <summary>Their pictures, the most precious one first.</summary>
    public static readonly string[] Names = ["elephant", "citadel", "banner", "drum", "boat", "horse", "helmet", "crossbow"];

    /// <summary>Two of the most precious ones lie there, and the third is still to come.</summary>
    public static bool IsBigWinPossible(IReadOnlyList<int> symbols) => symbols.Count == ReelCount - 1 && symbols[0] == symbols[1] && symbols[0] < HighValueCount;

    /// <summary>Reads "a-c-h"; what is no letter of ours counts as the first.</summary>
    public static int[] ReadSymbols(string text) => [.. text.Split('-').Select(static symbol =>
        symbol.Length > 0 && char.ToLowerInvariant(symbol[0]) - 'a' is >= 0 and < 8 and int number ? number : 0)];

    /// <summary>Reads "0-2", in the order of the reels; nothing when any of it is no place.</summary>
    public static int[] ReadPositions(string text)
    {
        int[] places = [.. text.Split('-').Select(static place => int.TryParse(place, out int number) ? number : -1).Distinct().Order()];
        return Array.TrueForAll(places, static place => place is >= 0 and < ReelCount) ? places : [];
    }
}

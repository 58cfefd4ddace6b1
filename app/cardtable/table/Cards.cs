namespace Korval.CardTable;

/// <summary>The 52 playing cards by code: suit × 13 + rank, from the ace of spades to the king of hearts.</summary>
public static class Cards
{
    public const int Count = 52;

    /// <summary>The code of a card whose face is unknown to the player.</summary>
    public const int FaceDownCard = 52;

    private static readonly string[] suits = ["spade", "club", "diamond", "heart"];
    private static readonly string[] ranks = ["a", "2", "3", "4", "5", "6", "7", "8", "9", "10", "j", "q", "k"];
    private static readonly string[] suitNames = ["bích", "tép", "rô", "cơ"];

    /// <summary>Returns the Vietnamese names of cards, for the log.</summary>
    public static string FormatNames(IEnumerable<int> codes) => string.Join(", ", codes.Select(static code =>
        code is >= 0 and < Count ? $"{ranks[code % 13].ToUpperInvariant()} {suitNames[code / 13]}" : "?"));

    /// <summary>Returns the codes of the cards in a text such as "3♠ 10♥".</summary>
    public static int[] Parse(string cards) =>
        [.. cards.Split(' ').Select(static card => "♠♣♦♥".IndexOf(card[^1]) * 13 + Array.IndexOf(ranks, card[..^1].ToLowerInvariant()))];

    /// <summary>Returns the name of a card's picture. For an unknown code, this is the picture of the back.</summary>
    public static string GetPictureName(int code) =>
        code is >= 0 and < Count ? $"cards/{suits[code / 13]}-{ranks[code % 13]}" : "cards/back";
}

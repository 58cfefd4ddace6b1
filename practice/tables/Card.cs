namespace Korval.Practice;

/// <summary>A playing card.</summary>
/// <param name="Code">The card's number in messages, from 0 to 51: spades from ace to king, then clubs, diamonds and hearts.</param>
public readonly record struct Card(int Code)
{
    private const string SuitSymbols = "♠♣♦♥";
    private static readonly string[] rankNames = ["A", "2", "3", "4", "5", "6", "7", "8", "9", "10", "J", "Q", "K"];

    /// <summary>0 for ♠, 1 for ♣, 2 for ♦, 3 for ♥.</summary>
    public int Suit => Code / 13;

    /// <summary>0 for the ace, 12 for the king.</summary>
    public int Rank => Code % 13;

    public bool IsRed => Suit >= 2;

    public override string ToString() => rankNames[Rank] + SuitSymbols[Suit];

    /// <summary>Reads a card from a text such as "10♥".</summary>
    public static Card Parse(string text) => new(SuitSymbols.IndexOf(text[^1]) * 13 + Array.IndexOf(rankNames, text[..^1]));

    /// <summary>Returns all 52 cards in random order.</summary>
    public static Card[] CreateShuffledDeck(Random random)
    {
        Card[] deck = [.. Enumerable.Range(0, 52).Select(code => new Card(code))];
        random.Shuffle(deck);
        return deck;
    }
}

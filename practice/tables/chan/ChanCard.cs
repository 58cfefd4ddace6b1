namespace Korval.Practice.Chan;

/// <summary>One of the 100 cards of Chắn: four copies each of the numbers 2 to 9 in three suits, and of the "chi chi".</summary>
/// <param name="Code">The card's number in messages. Each suit (vạn, sách, văn) has ten codes, for the card numbers 1 to 10.</param>
public readonly record struct ChanCard(int Code)
{
    public static ChanCard ChiChi { get; } = new(0);

    /// <summary>The card's rank, which is printed on it as a number from 1 to 10.</summary>
    public int Number => Code % 10 + 1;

    /// <summary>Whether the card has a red seal. This does not depend on the colour of its suit.</summary>
    public bool IsRed => this == ChiChi || Code is 7 or 8 or 17 or 18; // bát vạn, cửu vạn, bát sách, cửu sách

    /// <summary>Returns the whole deck in random order.</summary>
    public static ChanCard[] CreateShuffledDeck(Random random)
    {
        IEnumerable<ChanCard> cards = Enumerable.Range(0, 30)
            .Select(static code => new ChanCard(code))
            .Where(static card => card == ChiChi || card.Number is >= 2 and <= 9);
        ChanCard[] deck = [.. cards.SelectMany(static card => Enumerable.Repeat(card, 4))];
        random.Shuffle(deck);
        return deck;
    }
}

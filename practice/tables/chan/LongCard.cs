namespace Korval.Practice.Chan;

/// <summary>One of the 100 long cards: 2 to 9 in three suits, and the "chi chi", each of them four times.</summary>
/// <param name="Code">On the wire: ten for each suit (vạn, sách, văn), in it the numbers from 1 to 10.</param>
public readonly record struct LongCard(int Code)
{
    public static LongCard ChiChi { get; } = new(0);

    public int Number => Code % 10 + 1;

    /// <summary>Bears a red seal, whatever its suit's colour.</summary>
    public bool IsRed => this == ChiChi || Code is 7 or 8 or 17 or 18; // bát vạn, cửu vạn, bát sách, cửu sách

    /// <summary>The whole deck in random order.</summary>
    public static LongCard[] CreateShuffledDeck(Random random)
    {
        IEnumerable<LongCard> cards = Enumerable.Range(0, 30).Select(static code => new LongCard(code)).Where(static card => card == ChiChi || card.Number is >= 2 and <= 9);
        LongCard[] deck = [.. cards.SelectMany(static card => Enumerable.Repeat(card, 4))];
        random.Shuffle(deck);
        return deck;
    }
}

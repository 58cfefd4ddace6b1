namespace Korval.Practice.Chan;

/// <summary>One of the 100 long cards: 2 to 9 in three suits, and the "chi chi", each of them four times.</summary>
/// <param name="Code">On the wire: ten for each suit, in it the numbers from 1 to 10.</param>
public readonly record struct LongCard(int Code)
{
    public int Number => Code % 10 + 1;

    /// <summary>The whole deck in random order.</summary>
    public static LongCard[] Shuffled(Random random)
    {
        const int ChiChi = 0;
        IEnumerable<int> codes = Enumerable.Range(0, 30).Where(static code => code == ChiChi || new LongCard(code).Number is >= 2 and <= 9);
        LongCard[] deck = [.. codes.SelectMany(static code => Enumerable.Repeat(new LongCard(code), 4))];
        random.Shuffle(deck);
        return deck;
    }
}

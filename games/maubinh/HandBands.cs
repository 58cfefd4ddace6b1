namespace Korval.Games.MauBinh;

/// <summary>
/// The three rows of a hand: row 0 at the back has five cards, row 1 in the middle has five, and row 2 at the front has three.
/// A list of all thirteen cards begins with the front row, because the other rows are drawn over it.
/// </summary>
internal static class HandBands
{
    public const int Count = 3, Cards = 13;

    /// <summary>Returns where the cards of a row are in the list of all cards.</summary>
    public static Range RangeOf(int band) => band switch { 0 => 8..13, 1 => 3..8, _ => 0..3 };

    public static int BandOfCard(int index) => index < 3 ? 2 : index < 8 ? 1 : 0;

    /// <summary>Returns the cards of a row. An incomplete hand can have fewer.</summary>
    public static IReadOnlyList<int> GetBand(this IEnumerable<int> hand, int band) => [.. hand.Take(RangeOf(band))];

    /// <summary>Reorders cards from the server, which begins with the back row. Missing cards are added face down.</summary>
    public static int[] FromServerOrder(IReadOnlyList<int> cards)
    {
        int[] allCards = [.. cards.Take(Cards), .. Enumerable.Repeat(CardTable.Cards.FaceDownCard, Math.Max(0, Cards - cards.Count))];
        return [.. allCards[10..], .. allCards[5..10], .. allCards[..5]];
    }
}

/// <summary>The three rows of the player's hand with their names and scores.</summary>
internal sealed class HandArrangement
{
    private readonly BandValue[] values = new BandValue[HandBands.Count];

    public HandArrangement(IReadOnlyList<int> hand)
    {
        for (int band = 0; band < HandBands.Count; band++)
        {
            BandValue value = HandEvaluator.evaluateBand(hand.GetBand(band));
            // Three cards count as a flush or a straight only if the other two rows have the same name.
            bool isCategoryValid = value.plainScore < 0 || (values[0].name == value.name && values[1].name == value.name);
            values[band] = isCategoryValid ? value : new(HandEvaluator.HighCard, value.plainScore);
            if (FoulBand == 0 && (value.score == 0 || (band > 0 && values[band].score > values[band - 1].score)))
            {
                FoulBand = Math.Max(1, band);
            }
        }
    }

    /// <summary>The first row that beats the row behind it, which makes the hand a fouled one; 0 if the order is right.</summary>
    public int FoulBand { get; }

    public BandValue this[int band] => values[band];
}

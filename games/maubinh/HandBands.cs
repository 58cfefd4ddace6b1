namespace Korval.Games.MauBinh;

/// <summary>
/// The rows of a hand: 0 is the back one with five cards, 1 the middle one with five, 2 the front one with three. On the
/// screen each lies over the one before it, so a hand holds its cards from the front row on.
/// </summary>
internal static class HandBands
{
    public const int Count = 3, Cards = 13;

    /// <summary>Where a row lies in the hand.</summary>
    public static Range RangeOf(int band) => band switch { 0 => 8..13, 1 => 3..8, _ => 0..3 };

    public static int BandOfCard(int index) => index < 3 ? 2 : index < 8 ? 1 : 0;

    /// <summary>A row of a hand, shorter if the hand is.</summary>
    public static IReadOnlyList<int> GetBand(this IEnumerable<int> hand, int band) => [.. hand.Take(RangeOf(band))];

    /// <summary>The server tells thirteen cards from the back row on; those that it leaves out are closed.</summary>
    public static int[] FromServerOrder(IReadOnlyList<int> cards)
    {
        int[] all = [.. cards.Take(Cards), .. Enumerable.Repeat(CardTable.Cards.FaceDownCard, Math.Max(0, Cards - cards.Count))];
        return [.. all[10..], .. all[5..10], .. all[..5]];
    }
}

/// <summary>What the three rows of the own hand are worth together.</summary>
internal sealed class HandArrangement
{
    private readonly BandValue[] values = new BandValue[HandBands.Count];

    public HandArrangement(IReadOnlyList<int> hand)
    {
        for (int band = 0; band < HandBands.Count; band++)
        {
            BandValue value = HandEvaluator.evaluateBand(hand.GetBand(band));
            // Three cards are a flush or a straight only under two rows of the same name.
            bool counts = value.plainScore < 0 || (values[0].name == value.name && values[1].name == value.name);
            values[band] = counts ? value : new(HandEvaluator.HighCard, value.plainScore);
            if (FoulBand == 0 && (value.score == 0 || (band > 0 && values[band].score > values[band - 1].score)))
            {
                FoulBand = Math.Max(1, band);
            }
        }
    }

    /// <summary>The first row that is stronger than the one behind it; 0 when the order is right.</summary>
    public int FoulBand { get; }

    public BandValue this[int band] => values[band];
}

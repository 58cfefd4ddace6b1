namespace Korval.Games.MauBinh;

/// <summary>
/// The three rows of a hand: row 0 at the back has five cards, row 1 in the middle has five, and row 2 at the front has three.
/// A list of all thirteen cards begins with the front row, because the other rows are drawn over it.
/// </summary>
internal static class HandRows
{
    public const int Count = 3, CardCount = 13;

    /// <summary>Returns where the cards of a row are in the list of all cards.</summary>
    public static Range CardRangeOf(int row) => row switch { 0 => 8..13, 1 => 3..8, _ => 0..3 };

    public static int RowOfCard(int cardIndex) => cardIndex switch { < 3 => 2, < 8 => 1, _ => 0 };

    /// <summary>Returns the cards of a row. An incomplete hand can have fewer.</summary>
    public static IReadOnlyList<int> GetRow(this IEnumerable<int> hand, int row) => [.. hand.Take(CardRangeOf(row))];

    /// <summary>Reorders cards from the server, which begins with the back row. Missing cards are added face down.</summary>
    public static int[] ConvertFromServerOrder(IReadOnlyList<int> cards)
    {
        IEnumerable<int> missingCards = Enumerable.Repeat(CardTable.Cards.FaceDownCard, Math.Max(0, CardCount - cards.Count));
        int[] allCards = [.. cards.Take(CardCount), .. missingCards];
        return [.. allCards[10..], .. allCards[5..10], .. allCards[..5]];
    }
}

/// <summary>The three rows of the player's hand with their names and scores.</summary>
internal sealed class HandArrangement
{
    private readonly BandValue[] rowValues = new BandValue[HandRows.Count];

    public HandArrangement(IReadOnlyList<int> hand)
    {
        for (int row = 0; row < HandRows.Count; row++)
        {
            BandValue value = HandEvaluator.evaluateBand(hand.GetRow(row));
            // Three cards count as a flush or a straight only if the other two rows have the same name.
            bool isKindValid = value.plainScore < 0 || (rowValues[0].name == value.name && rowValues[1].name == value.name);
            rowValues[row] = isKindValid ? value : HandEvaluator.ToHighCard(value);
            if (FirstInvalidRow == 0 && (value.score == 0 || (row > 0 && rowValues[row].score > rowValues[row - 1].score)))
            {
                FirstInvalidRow = Math.Max(1, row);
            }
        }
    }

    /// <summary>The first row that beats the row behind it, which makes the hand invalid; 0 if the hand is valid.</summary>
    public int FirstInvalidRow { get; }
    public bool IsInvalid => FirstInvalidRow > 0;

    public BandValue this[int row] => rowValues[row];
}

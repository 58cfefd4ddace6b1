namespace Korval.Games.XiTo;

/// <summary>Names the hands of Xì Tố, and finds the cards that give a hand its name.</summary>
internal static class XiToHand
{
    /// <summary>
    /// Returns the name of a hand of up to five cards. Hands of fewer than five cards are named only after cards of equal rank.
    /// </summary>
    public static string GetName(IReadOnlyCollection<int> cards)
    {
        const int Ace = 13;
        int[] values = [.. cards.Select(static card => card % 13 == 0 ? Ace : card % 13).Order()];
        int[] counts = [.. values.CountBy(static value => value).Select(static group => group.Value).OrderDescending()];
        if (values.Length != 5)
        {
            return counts switch { [4] => "Tứ", [3, ..] => "Sám cô", [2, ..] => "Đôi", _ => "Mậu thầu" };
        }

        bool isFlush = cards.DistinctBy(static card => card / 13).Count() == 1;
        bool isConsecutive = counts.Length == 5 && values[4] - values[0] == 4;
        return counts switch
        {
            _ when isFlush && isConsecutive => "Thùng phá sảnh",
            [4, 1] => "Tứ quý",
            [3, 2] => "Cù lũ",
            _ when isFlush => "Thùng", // includes A-2-3-4-5 of one suit, which does not count as a straight flush
            _ when isConsecutive || values is [1, 2, 3, 4, Ace] => "Sảnh",
            [3, ..] => "Sám cô",
            [2, 2, ..] => "Thú",
            [2, ..] => "Đôi",
            _ => "Mậu thầu",
        };
    }

    /// <summary>
    /// Returns the cards of the hand's combination: all cards whose rank occurs more than once, or the whole hand if there are none.
    /// </summary>
    public static IReadOnlyList<int> FindCombinationCards(IReadOnlyList<int> cards)
    {
        int[] matchingCards =
        [
            .. cards.GroupBy(static card => card % 13)
                .Where(static group => group.Count() > 1)
                .SelectMany(static group => group),
        ];
        return matchingCards.Length > 0 ? matchingCards : cards;
    }
}

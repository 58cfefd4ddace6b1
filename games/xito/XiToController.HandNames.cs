namespace Korval.Games.XiTo;

internal sealed partial class XiToController
{
    /// <summary>The name of what these cards make; straights, flushes and two pairs take five.</summary>
    public static string getChiByIds(IReadOnlyCollection<int> ids)
    {
        const int Ace = 13;
        int[] values = [.. ids.Select(static id => id % 13 == 0 ? Ace : id % 13).Order()];
        int[] counts = [.. values.CountBy(static value => value).Select(static group => group.Value).OrderDescending()];
        if (values.Length != 5)
        {
            return counts switch { [4] => "Tứ", [3, ..] => "Sám cô", [2, ..] => "Đôi", _ => "Mậu thầu" };
        }

        bool isFlush = ids.DistinctBy(static id => id / 13).Count() == 1, inRow = counts.Length == 5 && values[4] - values[0] == 4;
        return counts switch
        {
            _ when isFlush && inRow => "Thùng phá sảnh",
            [4, 1] => "Tứ quý",
            [3, 2] => "Cù lũ",
            _ when isFlush => "Thùng", // also ace to five
            _ when inRow || values is [1, 2, 3, 4, Ace] => "Sảnh",
            [3, ..] => "Sám cô",
            [2, 2, ..] => "Thú",
            [2, ..] => "Đôi",
            _ => "Mậu thầu",
        };
    }

    /// <summary>The cards that a hand is named after: those of equal value, where there are any, or all.</summary>
    public static IReadOnlyList<int> FindHandNameCards(IReadOnlyList<int> ids)
    {
        int[] equal = [.. ids.GroupBy(static id => id % 13).Where(static group => group.Count() > 1).SelectMany(static group => group)];
        return equal.Length > 0 ? equal : ids;
    }
}

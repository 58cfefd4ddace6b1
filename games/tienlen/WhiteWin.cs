namespace Korval.Games.TienLen;

/// <summary>Hands that win as they are dealt.</summary>
internal static class WhiteWin
{
    /// <summary>What such a hand is called; empty for any other.</summary>
    public static string NameOf(IReadOnlyCollection<int> cards)
    {
        const int Ace = 11, Two = 12;
        int[] counts = new int[13]; // from the threes up to the twos
        foreach (int card in cards)
        {
            counts[(card % 13 + 24) % 13]++; // below 0 a card is closed
        }

        int row = 0, longest = 0;
        foreach (int count in counts[..Two])
        {
            row = count >= 2 ? row + 1 : 0;
            longest = Math.Max(longest, row);
        }

        return counts[Two] == 4 ? "Tứ quý 2"
            : counts[..(Ace + 1)].All(count => count > 0) ? "Sảnh rồng"
            : longest >= 5 ? longest == 5 ? "Năm đôi thông" : "Sáu đôi thông"
            : counts.Sum(count => count / 2) == 6 ? "Sáu đôi"
            : counts[0] == 4 ? "Tứ quý 3"
            : counts[..3].All(count => count >= 2) ? "Ba đôi thông có 3 bích"
            : "";
    }
}

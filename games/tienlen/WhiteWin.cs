namespace Korval.Games.TienLen;

/// <summary>Recognises white wins: hands that win as soon as they are dealt.</summary>
internal static class WhiteWin
{
    /// <summary>Returns the name of a white win, or an empty string for any other hand.</summary>
    public static string NameOf(IReadOnlyCollection<int> cards)
    {
        const int AceIndex = 11, TwoIndex = 12;
        int[] counts = new int[13]; // number of cards of each rank, from the threes to the twos
        foreach (int card in cards)
        {
            // Aces and twos move to the end. Face-down cards can have negative codes, and 24 keeps their index positive.
            counts[(card % 13 + 24) % 13]++;
        }

        int pairRunLength = 0, maxPairRunLength = 0;
        foreach (int count in counts[..TwoIndex])
        {
            pairRunLength = count >= 2 ? pairRunLength + 1 : 0;
            maxPairRunLength = Math.Max(maxPairRunLength, pairRunLength);
        }

        return counts switch
        {
            _ when counts[TwoIndex] == 4 => "Tứ quý 2",
            _ when counts[..(AceIndex + 1)].All(count => count > 0) => "Sảnh rồng",
            _ when maxPairRunLength > 5 => "Sáu đôi thông",
            _ when maxPairRunLength == 5 => "Năm đôi thông",
            _ when counts.Sum(count => count / 2) == 6 => "Sáu đôi",
            _ when counts[0] == 4 => "Tứ quý 3",
            _ when counts[..3].All(count => count >= 2) => "Ba đôi thông có 3 bích",
            _ => "",
        };
    }
}

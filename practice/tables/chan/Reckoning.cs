namespace Korval.Practice.Chan;

/// <summary>What a hand that has won is called ("cước"), and its points: the best name counts in full, each further one less.</summary>
public sealed record Reckoning(string Title, string Sum, int Points)
{
    private static readonly LongCard[] shrimp = [new(2), new(12), new(26)]; // tam vạn, tam sách, thất văn
    private static readonly LongCard[] chain = [new(8), new(17), LongCard.ChiChi]; // cửu vạn, bát sách, chi chi

    /// <param name="hand">Complete.</param>
    /// <param name="last">The card that has completed it; none if it was dealt so.</param>
    /// <param name="wonBefore">The same player has won the match before this one.</param>
    /// <param name="drewIt">He drew the last card himself.</param>
    /// <param name="isFirst">The last card was the first one from the deck.</param>
    public static Reckoning Of(Hand hand, LongCard? last, bool wonBefore = false, bool drewIt = false, bool isFirst = false)
    {
        const int Pairs = 10, Plain = 2;
        LongCard[] all = [.. hand.All], red = [.. all.Where(static card => card.IsRed)];
        bool wasLone = hand.Twins == Hand.LeastTwins && last is { } card && hand.Without(card).Twins < Hand.LeastTwins;
        (string Name, int Points, int Further, int Times)[] names =
        [
            ("kính tứ chi", 12, 9, Once(red.Length == 4 && red.All(static card => card == LongCard.ChiChi))),
            ("thập thành", 12, 9, Once(hand.Twins == Pairs)),
            ("tám đỏ", 8, 5, Once(red.Length == 8)),
            ("bạch định", 7, 4, Once(red.Length == 0)),
            ("bạch thủ chi", 6, 3, Once(wasLone && last == LongCard.ChiChi)),
            ("có lèo", 5, 2, Sets(chain)),
            ("bạch thủ", 4, 1, Once(wasLone && last != LongCard.ChiChi)),
            ("có tôm", 4, 1, Sets(shrimp)),
            ("thông", 3, 1, Once(wonBefore)),
            ("chì", 3, 1, Once(drewIt)),
            ("thiên ù", 3, 1, Once(last == null)),
            ("địa ù", 3, 1, Once(isFirst)),
            ("có thiên khai", 3, 1, hand.Fours(fromDeal: 4)),
            ("có chíu", 3, 1, hand.Fours(fromDeal: 3)),
            ("có ăn bòn", 3, 1, hand.Fours(fromDeal: 2)),
        ];
        var earned = names.Where(static name => name.Times > 0).ToArray();
        if (earned.Length == 0)
        {
            return new("Suông", $"{Plain} điểm", Plain);
        }

        string title = string.Join(", ", earned.Select(static name => name.Times == 1 ? name.Name : name.Name.Replace("có", $"có {name.Times}")));
        int[] points = [earned[0].Points, .. earned.SelectMany(static name => Enumerable.Repeat(name.Further, name.Times)).Skip(1)];
        string sum = points.Length == 1 ? "" : string.Join(" + ", points) + " = ";
        return new(char.ToUpperInvariant(title[0]) + title[1..], $"{sum}{points.Sum()} điểm", points.Sum());

        int Sets(LongCard[] set) => set.Min(card => all.Count(other => other == card));
        static int Once(bool holds) => holds ? 1 : 0;
    }
}

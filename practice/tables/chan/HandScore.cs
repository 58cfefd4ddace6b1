namespace Korval.Practice.Chan;

/// <summary>What a hand that has won is called ("cước"), and its points: the best name counts in full, each further one less.</summary>
public sealed record HandScore(string Title, string PointsText, int Points)
{
    private static readonly LongCard[] tomCards = [new(2), new(12), new(26)]; // tam vạn, tam sách, thất văn
    private static readonly LongCard[] leoCards = [new(8), new(17), LongCard.ChiChi]; // cửu vạn, bát sách, chi chi

    /// <param name="hand">Complete.</param>
    /// <param name="last">The card that has completed it; none if it was dealt so.</param>
    /// <param name="wonPreviousMatch">The same player has won the match before this one.</param>
    /// <param name="drewLastCard">He drew the last card himself.</param>
    /// <param name="isFirstFromDeck">The last card was the first one from the deck.</param>
    public static HandScore Of(Hand hand, LongCard? last, bool wonPreviousMatch = false, bool drewLastCard = false, bool isFirstFromDeck = false)
    {
        const int Pairs = 10, Plain = 2;
        LongCard[] all = [.. hand.AllCards], red = [.. all.Where(static card => card.IsRed)];
        bool wasLone = hand.EqualPairCount == Hand.MinEqualPairs && last is { } card && hand.Without(card).EqualPairCount < Hand.MinEqualPairs;
        (string Name, int Points, int PointsAfterFirst, int Count)[] names =
        [
            ("kính tứ chi", 12, 9, OneIf(red.Length == 4 && red.All(static card => card == LongCard.ChiChi))),
            ("thập thành", 12, 9, OneIf(hand.EqualPairCount == Pairs)),
            ("tám đỏ", 8, 5, OneIf(red.Length == 8)),
            ("bạch định", 7, 4, OneIf(red.Length == 0)),
            ("bạch thủ chi", 6, 3, OneIf(wasLone && last == LongCard.ChiChi)),
            ("có lèo", 5, 2, CountSets(leoCards)),
            ("bạch thủ", 4, 1, OneIf(wasLone && last != LongCard.ChiChi)),
            ("có tôm", 4, 1, CountSets(tomCards)),
            ("thông", 3, 1, OneIf(wonPreviousMatch)),
            ("chì", 3, 1, OneIf(drewLastCard)),
            ("thiên ù", 3, 1, OneIf(last == null)),
            ("địa ù", 3, 1, OneIf(isFirstFromDeck)),
            ("có thiên khai", 3, 1, hand.CountFoursOfAKind(dealtCount: 4)),
            ("có chíu", 3, 1, hand.CountFoursOfAKind(dealtCount: 3)),
            ("có ăn bòn", 3, 1, hand.CountFoursOfAKind(dealtCount: 2)),
        ];
        var earned = names.Where(static name => name.Count > 0).ToArray();
        if (earned.Length == 0)
        {
            return new("Suông", $"{Plain} điểm", Plain);
        }

        string title = string.Join(", ", earned.Select(static name => name.Count == 1 ? name.Name : name.Name.Replace("có", $"có {name.Count}")));
        int[] points = [earned[0].Points, .. earned.SelectMany(static name => Enumerable.Repeat(name.PointsAfterFirst, name.Count)).Skip(1)];
        string sum = points.Length == 1 ? "" : string.Join(" + ", points) + " = ";
        return new(char.ToUpperInvariant(title[0]) + title[1..], $"{sum}{points.Sum()} điểm", points.Sum());

        int CountSets(LongCard[] set) => set.Min(card => all.Count(other => other == card));
        static int OneIf(bool condition) => condition ? 1 : 0;
    }
}

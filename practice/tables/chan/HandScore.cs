namespace Korval.Practice.Chan;

/// <summary>The names of a winning hand ("cước") and its points. The most valuable name counts in full, each further name less.</summary>
public sealed record HandScore(string Title, string PointsText, int Points)
{
    // The set "tôm": tam vạn, tam sách, thất văn.
    private static readonly ChanCard[] threeThreeSevenCards = [new(2), new(12), new(26)];

    // The set "lèo": cửu vạn, bát sách, chi chi.
    private static readonly ChanCard[] nineEightChiChiCards = [new(8), new(17), ChanCard.ChiChi];

    /// <param name="hand">A complete hand.</param>
    /// <param name="lastCard">The card that completed the hand; null if it was complete from the deal.</param>
    /// <param name="wonPreviousMatch">Whether the same player also won the previous match.</param>
    /// <param name="drewLastCard">Whether the player drew the last card in their own turn.</param>
    /// <param name="isFirstDrawnCard">Whether the last card was the first one drawn from the deck.</param>
    public static HandScore Of(Hand hand, ChanCard? lastCard, bool wonPreviousMatch, bool drewLastCard, bool isFirstDrawnCard)
    {
        const int PairCount = 10, PlainPoints = 2;
        ChanCard[] allCards = [.. hand.AllCards];
        ChanCard[] redCards = [.. allCards.Where(static card => card.IsRed)];
        bool completedSixthPair = hand.EqualPairCount == Hand.MinEqualPairs
            && lastCard is { } card
            && hand.Without(card).EqualPairCount < Hand.MinEqualPairs;
        (string Name, int Points, int ReducedPoints, int Count)[] possibleNames =
        [
            ("kính tứ chi", 12, 9, ToCount(redCards.Length == 4 && redCards.All(static card => card == ChanCard.ChiChi))),
            ("thập thành", 12, 9, ToCount(hand.EqualPairCount == PairCount)),
            ("tám đỏ", 8, 5, ToCount(redCards.Length == 8)),
            ("bạch định", 7, 4, ToCount(redCards.Length == 0)),
            ("bạch thủ chi", 6, 3, ToCount(completedSixthPair && lastCard == ChanCard.ChiChi)),
            ("có lèo", 5, 2, CountSets(nineEightChiChiCards)),
            ("bạch thủ", 4, 1, ToCount(completedSixthPair && lastCard != ChanCard.ChiChi)),
            ("có tôm", 4, 1, CountSets(threeThreeSevenCards)),
            ("thông", 3, 1, ToCount(wonPreviousMatch)),
            ("chì", 3, 1, ToCount(drewLastCard)),
            ("thiên ù", 3, 1, ToCount(lastCard == null)),
            ("địa ù", 3, 1, ToCount(isFirstDrawnCard)),
            ("có thiên khai", 3, 1, hand.CountFoursOfAKind(dealtCardCount: 4)),
            ("có chíu", 3, 1, hand.CountFoursOfAKind(dealtCardCount: 3)),
            ("có ăn bòn", 3, 1, hand.CountFoursOfAKind(dealtCardCount: 2)),
        ];
        var earnedNames = possibleNames.Where(static name => name.Count > 0).ToArray();
        if (earnedNames.Length == 0)
        {
            return new("Suông", $"{PlainPoints} điểm", PlainPoints);
        }

        string title = string.Join(", ", earnedNames.Select(static name =>
            name.Count == 1 ? name.Name : name.Name.Replace("có", $"có {name.Count}")));
        int[] points =
        [
            earnedNames[0].Points,
            .. earnedNames.SelectMany(static name => Enumerable.Repeat(name.ReducedPoints, name.Count)).Skip(1),
        ];
        string sumText = points.Length == 1 ? "" : string.Join(" + ", points) + " = ";
        return new(char.ToUpperInvariant(title[0]) + title[1..], $"{sumText}{points.Sum()} điểm", points.Sum());

        int CountSets(ChanCard[] set) => set.Min(card => allCards.Count(other => other == card));
        static int ToCount(bool condition) => condition ? 1 : 0;
    }
}

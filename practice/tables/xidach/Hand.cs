namespace Korval.Practice.XiDach;

public enum HandValue
{
    Plain,

    /// <summary>More than 21: "quắc".</summary>
    Bust,

    /// <summary>Five cards and not more than 21: "ngũ linh".</summary>
    FiveCards,

    /// <summary>An ace with a ten or a court card: "xì lát".</summary>
    AceAndTen,

    /// <summary>"Xì bàng".</summary>
    TwoAces,
}

/// <summary>A player's cards and what they are worth. Courts count 10, an ace 1, 10 or 11, as it suits him best.</summary>
public sealed class Hand(params IEnumerable<Card> cards)
{
    private const int MaxPoints = 21, MaxCards = 5;

    public List<Card> Cards { get; } = [.. cards];

    private int AceCount => Cards.Count(card => card.Rank == 0);
    private int MinPoints => Cards.Sum(card => Math.Min(card.Rank + 1, 10));

    public HandValue Kind => (Cards.Count, AceCount, MinPoints) switch
    {
        (2, 2, _) => HandValue.TwoAces,
        (2, 1, 11) => HandValue.AceAndTen,
        (_, _, > MaxPoints) => HandValue.Bust,
        (MaxCards, _, _) => HandValue.FiveCards,
        _ => HandValue.Plain,
    };

    /// <summary>As near to 21 as can be without going over it; of five cards the least, for there the fewer points win.</summary>
    public int Points
    {
        get
        {
            int best = MinPoints;
            for (int tens = 0; tens <= AceCount && Cards.Count < MaxCards; tens++)
            {
                for (int elevens = 0; elevens <= AceCount - tens; elevens++)
                {
                    int total = MinPoints + 9 * tens + 10 * elevens;
                    best = total <= MaxPoints ? Math.Max(best, total) : best;
                }
            }

            return best;
        }
    }

    /// <summary>It has won or lost with its first two cards, unless the other one has done so too.</summary>
    public bool IsSpecial => Kind is HandValue.AceAndTen or HandValue.TwoAces;

    /// <summary>No further card is of any use.</summary>
    public bool IsComplete => Kind != HandValue.Plain || Points == MaxPoints;

    private int Strength => Kind switch
    {
        HandValue.Bust => 0,
        HandValue.FiveCards => 100 - Points,
        HandValue.AceAndTen => 200,
        HandValue.TwoAces => 300,
        _ => Points,
    };

    /// <summary>1 when it beats the other hand, 0 when they are equal; two that went over 21 are.</summary>
    public int CompareTo(Hand other) => Math.Sign(Strength - other.Strength);
}

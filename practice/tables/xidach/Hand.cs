namespace Korval.Practice.XiDach;

public enum HandValue
{
    Plain,

    /// <summary>More than 21 points ("quắc").</summary>
    Bust,

    /// <summary>Five cards with no more than 21 points ("ngũ linh").</summary>
    FiveCards,

    /// <summary>An ace with a ten, jack, queen or king ("xì lát").</summary>
    AceAndTen,

    /// <summary>Two aces ("xì bàng").</summary>
    TwoAces,
}

/// <summary>A player's cards and their points. Jacks, queens and kings count 10. An ace counts 1, 10 or 11, whichever is best.</summary>
public sealed class Hand(params IEnumerable<Card> cards)
{
    private const int MaxPoints = 21, MaxCards = 5;

    public List<Card> Cards { get; } = [.. cards];

    /// <summary>Whether all players can see the cards.</summary>
    public bool IsRevealed { get; private set; }

    /// <summary>Whether the player has stopped drawing, or cannot draw any more.</summary>
    public bool HasFinished { get; private set; }

    public void Reveal() => IsRevealed = true;
    public void Finish() => HasFinished = true;

    private int AceCount => Cards.Count(card => card.Rank == 0);
    private int MinPoints => Cards.Sum(card => Math.Min(card.Rank + 1, 10));

    public HandValue Value => (Cards.Count, AceCount, MinPoints) switch
    {
        (2, 2, _) => HandValue.TwoAces,
        (2, 1, 11) => HandValue.AceAndTen,
        (_, _, > MaxPoints) => HandValue.Bust,
        (MaxCards, _, _) => HandValue.FiveCards,
        _ => HandValue.Plain,
    };

    /// <summary>The highest total up to 21. Five cards count their lowest total, because the lower of two such hands wins.</summary>
    public int Points
    {
        get
        {
            int best = MinPoints;
            for (int acesAsTen = 0; acesAsTen <= AceCount && Cards.Count < MaxCards; acesAsTen++)
            {
                for (int acesAsEleven = 0; acesAsEleven <= AceCount - acesAsTen; acesAsEleven++)
                {
                    int total = MinPoints + 9 * acesAsTen + 10 * acesAsEleven;
                    best = total <= MaxPoints ? Math.Max(best, total) : best;
                }
            }

            return best;
        }
    }

    /// <summary>Whether the hand is an ace with a ten-point card, or two aces. These hands beat all others.</summary>
    public bool IsSpecial => Value is HandValue.AceAndTen or HandValue.TwoAces;

    /// <summary>Whether the hand is final because no further card can improve it.</summary>
    public bool IsComplete => Value != HandValue.Plain || Points == MaxPoints;

    private int Strength => Value switch
    {
        HandValue.Bust => 0,
        HandValue.FiveCards => 100 - Points,
        HandValue.AceAndTen => 200,
        HandValue.TwoAces => 300,
        _ => Points,
    };

    /// <summary>Returns 1 if this hand beats the other one, -1 if it loses, and 0 for a draw. Two hands over 21 points are a draw.</summary>
    public int CompareTo(Hand other) => Math.Sign(Strength - other.Strength);
}

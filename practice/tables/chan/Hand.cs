namespace Korval.Practice.Chan;

/// <summary>
/// A player's cards. They have to become ten pairs: of two equal cards ("chắn"), at least six of these, or of two with the same
/// number ("cạ").
/// </summary>
/// <param name="cards">As they are dealt.</param>
public sealed class Hand(params IReadOnlyCollection<LongCard> cards)
{
    public const int MinEqualPairs = 6;
    private readonly LongCard[] dealtCards = [.. cards];

    public List<LongCard> Cards { get; } = [.. cards];

    /// <summary>Pairs that he has eaten and that lie open, card after card.</summary>
    public List<LongCard> EatenCards { get; } = [];

    public IEnumerable<LongCard> AllCards => Cards.Concat(EatenCards);

    private IEnumerable<LongCard[]> EatenPairs => EatenCards.Chunk(2);

    /// <summary>Pairs of equal cards, eaten ones too.</summary>
    public int EqualPairCount => EatenPairs.Count(static pair => pair[0] == pair[1]) + Cards.CountBy(static card => card).Sum(static group => group.Value / 2);

    /// <summary>Cards in the hand that have no partner ("què").</summary>
    public int UnpairedCardCount => Cards.CountBy(static card => card.Number).Count(static group => group.Value % 2 == 1);

    /// <summary>How often he has all four cards of a kind, so many of them from the deal. The others he has taken, be it to win.</summary>
    public int CountFoursOfAKind(int dealtCount) => AllCards.CountBy(static card => card).Count(group => group.Value == 4 && dealtCards.Count(card => card == group.Key) == dealtCount);

    public bool IsComplete => UnpairedCardCount == 0 && EqualPairCount >= MinEqualPairs;

    /// <summary>How far he is from winning; 0 when all is there.</summary>
    private double DistanceToWin => UnpairedCardCount + 1.6 * Math.Max(0, MinEqualPairs - EqualPairCount);

    public bool WinsWith(LongCard card)
    {
        Hand newHand = Copy();
        newHand.Cards.Add(card);
        return newHand.IsComplete;
    }

    /// <summary>He holds the other three, and one more to discard.</summary>
    public bool CanClaim(LongCard card) => Cards.Count > 3 && Cards.Count(ownCard => ownCard == card) == 3;

    // For a look ahead.
    private Hand Copy()
    {
        Hand copy = new(Cards);
        copy.EatenCards.AddRange(EatenCards);
        return copy;
    }

    internal Hand Without(LongCard card)
    {
        Hand copy = Copy();
        copy.Cards.Remove(card);
        return copy;
    }

    // ---- what he does

    /// <summary>Lays a card that is free for him down with one of his own, or with all three that are like it.</summary>
    public void Eat(LongCard card, IReadOnlyCollection<LongCard> ownCards)
    {
        EatenCards.Add(card);
        foreach (LongCard partner in ownCards)
        {
            Cards.Remove(partner);
            EatenCards.Add(partner);
        }
    }

    /// <summary>The card that he misses least; those like the ones that he has taken stay.</summary>
    public LongCard SelectDiscard() => Cards.Distinct().MinBy(card => (EatenCards.Contains(card), Without(card).DistanceToWin));

    /// <summary>With which of his cards he may eat this one: only with its twin if he holds that, and never with one of a pair of twins.</summary>
    private IEnumerable<LongCard> PartnersOf(LongCard card) => Cards.Contains(card)
        ? [card]
        : Cards.CountBy(static ownCard => ownCard).Where(group => group.Key.Number == card.Number && group.Value % 2 == 1).Select(static group => group.Key);

    /// <summary>The own card with which he would eat this one; none if that brings him no nearer to winning, or leaves nothing to discard.</summary>
    public LongCard? SelectPartner(LongCard card)
    {
        if (Cards.Count < 2)
        {
            return null;
        }

        (LongCard Partner, double Distance)[] choices = [.. PartnersOf(card).Select(ownCard =>
        {
            Hand newHand = Copy();
            newHand.Eat(card, [ownCard]);
            return (ownCard, newHand.Without(newHand.SelectDiscard()).DistanceToWin);
        })];
        return choices.Length > 0 && choices.MinBy(static choice => choice.Distance) is { } best && best.Distance < DistanceToWin ? best.Partner : null;
    }

    /// <summary>The cards in his hand, each beside its partner.</summary>
    public IReadOnlyList<LongCard> SortIntoPairs()
    {
        ILookup<bool, LongCard> cards = Cards.GroupBy(static card => card).SelectMany(static group => group.Select((card, i) => (card, IsTwin: i < group.Count() / 2 * 2)))
            .ToLookup(static entry => entry.IsTwin, static entry => entry.card);
        return [.. cards[true], .. cards[false].OrderBy(static card => card.Number)];
    }
}

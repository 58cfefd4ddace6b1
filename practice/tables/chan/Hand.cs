namespace Korval.Practice.Chan;

/// <summary>
/// The cards of a player in Chắn. To win, they must form ten pairs. At least six of these must be pairs of equal cards ("chắn"); the
/// others can be cards with the same number ("cạ").
/// </summary>
/// <param name="cards">The cards that the player was dealt.</param>
public sealed class Hand(params IReadOnlyCollection<ChanCard> cards)
{
    public const int MinEqualPairs = 6;
    private readonly ChanCard[] dealtCards = [.. cards];

    public List<ChanCard> Cards { get; } = [.. cards];

    /// <summary>
    /// The pairs that the player has formed with cards from the table ("eaten"). They lie face up, and the cards of a pair follow each
    /// other.
    /// </summary>
    public List<ChanCard> EatenCards { get; } = [];

    public IEnumerable<ChanCard> AllCards => Cards.Concat(EatenCards);

    private IEnumerable<ChanCard[]> EatenPairs => EatenCards.Chunk(2);

    /// <summary>The number of pairs of equal cards, including eaten ones.</summary>
    public int EqualPairCount =>
        EatenPairs.Count(static pair => pair[0] == pair[1])
        + Cards.CountBy(static card => card).Sum(static group => group.Value / 2);

    /// <summary>The number of cards in the hand without a partner ("què").</summary>
    public int UnpairedCardCount => Cards.CountBy(static card => card.Number).Count(static group => group.Value % 2 == 1);

    /// <summary>Counts the sets of four equal cards. Only sets that began with exactly this number of dealt cards count.</summary>
    public int CountFoursOfAKind(int dealtCardCount) => AllCards
        .CountBy(static card => card)
        .Count(group => group.Value == 4 && dealtCards.Count(card => card == group.Key) == dealtCardCount);

    public bool IsComplete => UnpairedCardCount == 0 && EqualPairCount >= MinEqualPairs;

    /// <summary>Estimates how far the hand is from winning; 0 if it is complete.</summary>
    private double DistanceToWin => UnpairedCardCount + 1.6 * Math.Max(0, MinEqualPairs - EqualPairCount);

    public bool WinsWith(ChanCard card)
    {
        Hand newHand = Copy();
        newHand.Cards.Add(card);
        return newHand.IsComplete;
    }

    /// <summary>Whether the player can take this card out of turn. They need the three other copies, and another card to discard.</summary>
    public bool CanClaim(ChanCard card) => Cards.Count > 3 && Cards.Count(ownCard => ownCard == card) == 3;

    private Hand Copy()
    {
        Hand copy = new(Cards);
        copy.EatenCards.AddRange(EatenCards);
        return copy;
    }

    internal Hand Without(ChanCard card)
    {
        Hand copy = Copy();
        copy.Cards.Remove(card);
        return copy;
    }

    // ---- actions

    /// <summary>Lays down a card from the table, together with one card from the hand or with the three other copies.</summary>
    public void Eat(ChanCard card, IReadOnlyCollection<ChanCard> ownCards)
    {
        EatenCards.Add(card);
        foreach (ChanCard partner in ownCards)
        {
            Cards.Remove(partner);
            EatenCards.Add(partner);
        }
    }

    /// <summary>Returns the card that the player needs least. Copies of eaten cards and pairs of equal cards are kept if possible.</summary>
    public ChanCard SelectDiscard() => Cards.Distinct().MinBy(card =>
        (EatenCards.Contains(card), Without(card).DistanceToWin, -Without(card).EqualPairCount));

    /// <summary>
    /// Returns the cards in the hand with which the player can eat this card. A player with an equal card must use that one. Pairs of
    /// equal cards must not be split.
    /// </summary>
    private IEnumerable<ChanCard> PartnersOf(ChanCard card) => Cards.Contains(card)
        ? [card]
        : Cards.CountBy(static ownCard => ownCard)
            .Where(group => group.Key.Number == card.Number && group.Value % 2 == 1)
            .Select(static group => group.Key);

    /// <summary>
    /// Returns the card in the hand with which the player should eat this card. Null if eating it does not bring the hand closer to
    /// winning, or leaves no card to discard.
    /// </summary>
    public ChanCard? SelectPartner(ChanCard card)
    {
        if (Cards.Count < 2)
        {
            return null;
        }

        (ChanCard Partner, double Distance)[] choices = [.. PartnersOf(card).Select(ownCard =>
        {
            Hand newHand = Copy();
            newHand.Eat(card, [ownCard]);
            return (ownCard, newHand.Without(newHand.SelectDiscard()).DistanceToWin);
        })];
        if (choices.Length == 0)
        {
            return null;
        }

        (ChanCard bestPartner, double distance) = choices.MinBy(static choice => choice.Distance);
        return distance < DistanceToWin ? bestPartner : null;
    }

    /// <summary>Returns the cards in the hand, sorted so that partners are next to each other.</summary>
    public IReadOnlyList<ChanCard> SortIntoPairs()
    {
        ILookup<bool, ChanCard> cards = Cards
            .GroupBy(static card => card)
            .SelectMany(static group => group.Select((card, i) => (card, IsTwin: i < group.Count() / 2 * 2)))
            .ToLookup(static entry => entry.IsTwin, static entry => entry.card);
        return [.. cards[true], .. cards[false].OrderBy(static card => card.Number)];
    }
}

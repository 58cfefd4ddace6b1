namespace Korval.Practice.XiDach;

/// <summary>The bets and hands of one match. The table decides when the next step begins, and informs the clients.</summary>
public sealed class Match(Seat dealer)
{
    private const int MinPlayerPoints = 16, MinDealerPoints = 15;

    private readonly Dictionary<Seat, long> bets = [];
    private readonly Dictionary<Seat, Hand> hands = [];
    private Queue<Card> deck = [];

    /// <summary>The bets in the order in which they were placed.</summary>
    public IReadOnlyDictionary<Seat, long> Bets => bets;

    /// <summary>The cards of the players and the dealer; empty until they are dealt.</summary>
    public IReadOnlyDictionary<Seat, Hand> Hands => hands;

    /// <summary>What the dealer owes if all other players win.</summary>
    public long TotalBets => bets.Values.Sum();

    public void PlaceBet(Seat seat, long gold) => bets.Add(seat, gold);

    /// <param name="seats">The seats of the players and the dealer.</param>
    /// <param name="handSize">The number of cards in each hand. Further cards are drawn one by one.</param>
    public void Deal(IEnumerable<Card> shuffledDeck, IEnumerable<Seat> seats, int handSize)
    {
        deck = new(shuffledDeck);
        foreach (Seat seat in seats)
        {
            hands.Add(seat, new(Enumerable.Range(0, handSize).Select(_ => deck.Dequeue())));
        }
    }

    public Card Draw(Seat seat)
    {
        Card card = deck.Dequeue();
        hands[seat].Cards.Add(card);
        return card;
    }

    public int GetMinPointsToStay(Seat seat) => seat == dealer ? MinDealerPoints : MinPlayerPoints;

    public bool CanStay(Seat seat) => hands[seat].IsComplete || hands[seat].Points >= GetMinPointsToStay(seat);

    /// <summary>Returns the Gold that a player wins from the dealer; negative for a loss.</summary>
    public long GetNetWin(Seat seat) => hands[seat].CompareTo(hands[dealer]) * bets[seat];
}

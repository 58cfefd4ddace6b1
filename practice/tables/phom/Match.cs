namespace Korval.Practice.Phom;

/// <summary>The cards of a player, in their hand and in front of them on the table.</summary>
public sealed class Hand(IEnumerable<Card> cards)
{
    public List<Card> Cards { get; } = [.. cards];

    /// <summary>Discards of the previous player that this player has taken ("eaten"). Each must become part of a meld.</summary>
    public List<Card> EatenCards { get; } = [];
    public List<List<Card>> Melds { get; } = [];
    public List<Card> Discards { get; } = [];

    /// <summary>How many of this player's discards the next player has eaten, and how many bets this player pays for them.</summary>
    public (int Count, int CostInBets) EatenDiscards { get; internal set; }
    public bool HasAddedCardsToMelds { get; internal set; }

    /// <summary>Whether the player has laid down no meld ("móm").</summary>
    public bool HasNoMeld => Melds.Count == 0;
    public int Points => Cards.Sum(card => card.Points);

    /// <summary>All cards that the other players can see.</summary>
    public IEnumerable<Card> VisibleCards => [.. EatenCards, .. Melds.SelectMany(meld => meld), .. Discards];

    /// <summary>The best melds among the cards that have not been laid down.</summary>
    public MeldSplit BestSplit => Phom.Melds.FindBestSplit(Cards, EatenCards)!;
}

/// <summary>What the current player must do next.</summary>
public enum TurnStep
{
    /// <summary>Draw a card, or take ("eat") the last discard of the previous player.</summary>
    TakeCard,

    /// <summary>Only in the last round: lay down melds, then add single cards to melds that are on the table.</summary>
    LayMelds,
    Discard,
}

/// <summary>The result of a player.</summary>
/// <param name="NetWinInBets">
/// The bets won or lost, including payments for discards that another player has taken. The total of all players is zero.
/// </param>
public sealed record PlayerResult(int Player, Grade Grade, int NetWinInBets);

/// <summary>The number that messages use for a player's result.</summary>
public enum Grade { None = -1, NoMeld, First, Second, Third, Fourth, FullHand }

/// <summary>
/// The rules of one match. Each player gets nine cards; the first player gets one more and begins with a discard. When all players
/// have four discards in front of them, the lowest number of points wins. Time and Gold are handled elsewhere.
/// </summary>
public sealed class Match
{
    public const int RoundCount = 4, FullHandCostInBets = 5, LastDiscardCostInBets = 4;
    private const int NoMeldCostInBets = 4, HandSize = 9;
    private readonly List<Hand> hands = [];
    private readonly List<int> finishOrder = []; // players in the order in which they finished their last round
    private readonly Queue<Card> deck;

    /// <param name="cards">The whole deck. Player 0 gets the first cards.</param>
    /// <param name="playerCount">Two to four.</param>
    /// <param name="firstPlayer">The player who begins.</param>
    public Match(IEnumerable<Card> cards, int playerCount, int firstPlayer)
    {
        deck = new(cards);
        FirstPlayerToLayMelds = CurrentPlayer = firstPlayer;
        for (int player = 0; player < playerCount; player++)
        {
            hands.Add(new(Enumerable.Range(0, player == firstPlayer ? HandSize + 1 : HandSize).Select(_ => deck.Dequeue())));
        }

        Step = TurnStep.Discard;
        FullHandPlayer = hands.FindIndex(hand => IsFullHand(hand) || CanNeverFormMeld(hand));
    }

    public IReadOnlyList<Hand> Hands => hands;
    public int CurrentPlayer { get; private set; }
    public TurnStep Step { get; private set; }

    /// <summary>The player who has won ("ù") because all their cards form melds, or because no two of them ever could; or -1.</summary>
    public int FullHandPlayer { get; private set; }
    public bool IsOver => FullHandPlayer >= 0 || hands.All(hand => hand.Discards.Count == RoundCount);

    /// <summary>The player who lays down melds before all others.</summary>
    public int FirstPlayerToLayMelds { get; private set; }

    private Hand CurrentHand => hands[CurrentPlayer];
    private int PreviousPlayer => (CurrentPlayer + hands.Count - 1) % hands.Count;

    private static bool IsFullHand(Hand hand) => !hand.HasAddedCardsToMelds && hand.BestSplit.UnmeldedCards.Length == 0;

    // A hand in which no two cards could ever be part of the same meld also wins, because it is as rare as a full hand.
    private static bool CanNeverFormMeld(Hand hand) =>
        !hand.Cards.Any(card => hand.Cards.Any(other => other != card && AreOneCardFromMeld(card, other)));

    internal static bool AreOneCardFromMeld(Card one, Card other) =>
        one.Rank == other.Rank || (one.Suit == other.Suit && Math.Abs(one.Rank - other.Rank) <= 2);

    // ---- taking a card

    /// <summary>The discard that the current player can take ("eat") instead of drawing a card; null if there is none.</summary>
    public Card? EdibleCard
    {
        get
        {
            if (Step != TurnStep.TakeCard || hands[PreviousPlayer].Discards is not [.., var last])
            {
                return null;
            }

            bool canBeMelded = Melds.FindBestSplit(CurrentHand.Cards, [.. CurrentHand.EatenCards, last]) != null;
            return canBeMelded ? last : null;
        }
    }

    public Card Draw()
    {
        Card card = deck.Dequeue();
        CurrentHand.Cards.Add(card);
        FinishTakingCard();
        return card;
    }

    /// <summary>
    /// Moves the last discard of the previous player to the current player. To replace it, the previous player gets the latest discard of the
    /// player who lays down melds first. That player now has one discard less and therefore gets another turn, even after laying down melds
    /// ("tái"). The next player becomes the first to lay down melds.
    /// </summary>
    public Card Eat()
    {
        Card card = EdibleCard!.Value;
        Hand loser = hands[PreviousPlayer];
        Hand firstHand = hands[FirstPlayerToLayMelds];
        int cost = loser.Discards.Count == RoundCount ? LastDiscardCostInBets : loser.EatenDiscards.Count + 1;
        loser.EatenDiscards = (loser.EatenDiscards.Count + 1, loser.EatenDiscards.CostInBets + cost);
        loser.Discards.Remove(card);
        if (firstHand != loser)
        {
            loser.Discards.Add(firstHand.Discards[^1]);
            firstHand.Discards.RemoveAt(firstHand.Discards.Count - 1);
        }

        FirstPlayerToLayMelds = (FirstPlayerToLayMelds + 1) % hands.Count;
        CurrentHand.EatenCards.Add(card);
        FinishTakingCard();
        return card;
    }

    private void FinishTakingCard()
    {
        // A player whose cards all form melds wins even after adding cards to other melds, because no card is left to discard.
        FullHandPlayer = CurrentHand.BestSplit.UnmeldedCards.Length == 0 ? CurrentPlayer : -1;
        Step = TurnStep.Discard;
        if (CurrentHand.Discards.Count == RoundCount - 1)
        {
            Step = TurnStep.LayMelds;
            ContinueLayingMelds();
        }
    }

    // ---- laying down melds

    /// <summary>
    /// Returns the melds that the selected cards form, if necessary with eaten cards. Returns none if a selected card is left over.
    /// </summary>
    public IReadOnlyList<Card[]> FindMelds(IReadOnlyCollection<Card> selectedCards)
    {
        if (!selectedCards.All(CurrentHand.Cards.Contains))
        {
            return [];
        }

        for (int mask = 0; mask < 1 << CurrentHand.EatenCards.Count; mask++)
        {
            Card[] eatenCards = [.. CurrentHand.EatenCards.Where((_, i) => (mask >> i & 1) == 1)];
            Card[] otherCards = [.. CurrentHand.Cards.Except(selectedCards)];
            Card[] otherEatenCards = [.. CurrentHand.EatenCards.Except(eatenCards)];
            if (Melds.FindBestSplit(selectedCards, eatenCards) is { UnmeldedCards: [] } split
                && Melds.FindBestSplit(otherCards, otherEatenCards) != null)
            {
                return split.Melds;
            }
        }

        return [];
    }

    public void LayMelds(IReadOnlyList<Card[]> melds)
    {
        foreach (Card[] meld in melds)
        {
            CurrentHand.Melds.Add([.. meld]);
            CurrentHand.Cards.RemoveAll(meld.Contains);
            CurrentHand.EatenCards.RemoveAll(meld.Contains);
        }

        ContinueLayingMelds();
    }

    /// <summary>Returns the player to whose melds the card can be added, or -1. The current player must keep a card to discard.</summary>
    public int FindMeldOwnerFor(Card card)
    {
        bool canAddCard = Step == TurnStep.LayMelds
            && !CurrentHand.HasNoMeld
            && CurrentHand.Cards.Contains(card)
            && FindBestSplitWithout(card) is { UnmeldedCards.Length: > 0 };
        return canAddCard ? hands.FindIndex(hand => FindMeldFor(hand, card) != null) : -1;
    }

    private static List<Card>? FindMeldFor(Hand hand, Card card) => hand.Melds.Find(meld => Melds.IsMeld([.. meld, card]));

    /// <summary>Adds the card to the meld of the player whom <see cref="FindMeldOwnerFor"/> returns.</summary>
    public void AddCardToMeld(Card card)
    {
        FindMeldFor(hands[FindMeldOwnerFor(card)], card)!.Add(card);
        CurrentHand.Cards.Remove(card);
        CurrentHand.HasAddedCardsToMelds = true;
        ContinueLayingMelds();
    }

    // The step goes on as long as the player can lay down melds, or add cards to melds on the table.
    private void ContinueLayingMelds()
    {
        bool canContinue = CurrentHand.BestSplit.Melds.Count > 0 || CurrentHand.Cards.Any(card => FindMeldOwnerFor(card) >= 0);
        Step = canContinue ? TurnStep.LayMelds : TurnStep.Discard;
    }

    /// <summary>Called when the player does not want to add any more cards to melds on the table.</summary>
    public void StopAddingCards() => Step = TurnStep.Discard;

    // ---- discarding

    /// <summary>Whether the current player can discard this card. They cannot if a card that they have eaten needs it for a meld.</summary>
    public bool CanDiscard(Card card) => FindBestSplitWithout(card) != null;

    private MeldSplit? FindBestSplitWithout(Card card) =>
        Melds.FindBestSplit([.. CurrentHand.Cards.Where(other => other != card)], CurrentHand.EatenCards);

    public void Discard(Card card)
    {
        CurrentHand.Cards.Remove(card);
        CurrentHand.Discards.Add(card);
        if (CurrentHand.Discards.Count == RoundCount && !finishOrder.Contains(CurrentPlayer))
        {
            finishOrder.Add(CurrentPlayer);
        }

        FullHandPlayer = IsFullHand(CurrentHand) ? CurrentPlayer : -1;
        CurrentPlayer = (CurrentPlayer + 1) % hands.Count;
        Step = TurnStep.TakeCard;
    }

    // ---- results

    // The players from best to worst. If two players have equal points, the one who laid down earlier is ahead.
    private int[] Ranking => FullHandPlayer >= 0
        ? [FullHandPlayer, .. Enumerable.Range(0, hands.Count).Where(player => player != FullHandPlayer)]
        : [.. finishOrder.OrderBy(player => hands[player].HasNoMeld).ThenBy(player => hands[player].HasNoMeld ? 0 : hands[player].Points)];

    public IReadOnlyList<PlayerResult> GetResults()
    {
        int[] ranking = Ranking;
        return
        [
            .. ranking.Select((player, rank) =>
                new PlayerResult(player, GradeOf(player, rank), ranking.Sum(other => GetNetWinInBets(player, other)))),
        ];
    }

    private Grade GradeOf(int player, int rank)
    {
        if (FullHandPlayer >= 0)
        {
            return rank == 0 ? Grade.FullHand : Grade.None;
        }

        return rank > 0 && hands[player].HasNoMeld ? Grade.NoMeld : Grade.First + rank;
    }

    /// <summary>Returns how many bets a player has won from another player.</summary>
    public int GetNetWinInBets(int player, int opponent) => GetDebtInBets(opponent, player) - GetDebtInBets(player, opponent);

    // All players pay the winner. Each player also pays the next player for the discards that the next player has eaten.
    private int GetDebtInBets(int player, int opponent)
    {
        int debt = 0;
        if (Ranking[0] == opponent)
        {
            int rankCost = hands[player].HasNoMeld ? NoMeldCostInBets : Array.IndexOf(Ranking, player);
            debt = FullHandPlayer >= 0 ? FullHandCostInBets : rankCost;
        }

        if (opponent == (player + 1) % hands.Count)
        {
            debt += hands[player].EatenDiscards.CostInBets;
        }

        return debt;
    }
}

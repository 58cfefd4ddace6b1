namespace Korval.Practice.Phom;

/// <summary>What a player has, in his hand and before him on the table.</summary>
public sealed class Hand(IEnumerable<Card> cards)
{
    public List<Card> Cards { get; } = [.. cards];

    /// <summary>Taken from the player before him; each must end in a meld.</summary>
    public List<Card> EatenCards { get; } = [];
    public List<List<Card>> Melds { get; } = [];
    public List<Card> Discards { get; } = [];

    /// <summary>How many of his discards the next player has eaten, and what they have cost him, in bets.</summary>
    public (int Cards, int CostInBets) EatenDiscards { get; internal set; }
    public bool HasSentCards { get; internal set; }

    /// <summary>No meld came together: "móm".</summary>
    public bool HasNoMeld => Melds.Count == 0;
    public int Points => Cards.Sum(card => card.Points);

    /// <summary>All that the others see of it.</summary>
    public IEnumerable<Card> VisibleCards => [.. EatenCards, .. Melds.SelectMany(meld => meld), .. Discards];

    /// <summary>The best that can be made of the cards that are not laid down yet.</summary>
    public MeldSplit BestSplit => Phom.Melds.FindBestSplit(Cards, EatenCards)!;
}

/// <summary>What the player on turn has to do.</summary>
public enum TurnStep
{
    /// <summary>Draw a card, or eat the last discard.</summary>
    TakeCard,

    /// <summary>In the last round: lay down melds, then send what fits those of the others.</summary>
    LayMelds,
    Discard,
}

/// <summary>A player's place in the result.</summary>
/// <param name="NetWinInBets">What he has won or lost, with eaten cards, in bets; all together are zero.</param>
public sealed record PlayerResult(int Player, Grade Grade, int NetWinInBets);

/// <summary>As clients know them by number.</summary>
public enum Grade { None = -1, NoMeld, First, Second, Third, Fourth, FullHand }

/// <summary>
/// One match: nine cards each and one more for the first player, who begins with a discard. Once four discards lie before
/// each player the fewest points win. It knows no clock and no money.
/// </summary>
public sealed class Match
{
    public const int RoundCount = 4, FullHandCostInBets = 5, NoMeldCostInBets = 4, LastCardCostInBets = 4;
    private const int HandSize = 9;
    private readonly List<Hand> hands = [];
    private readonly List<int> layOrder = []; // who has had a last round, in this order
    private readonly Queue<Card> deck;

    /// <param name="cards">The whole deck, the first player's cards on top.</param>
    /// <param name="playerCount">Two to four.</param>
    /// <param name="firstPlayer">Who begins.</param>
    public Match(IEnumerable<Card> cards, int playerCount, int firstPlayer)
    {
        deck = new(cards);
        FirstToLay = CurrentPlayer = firstPlayer;
        for (int player = 0; player < playerCount; player++)
        {
            hands.Add(new(Enumerable.Range(0, player == firstPlayer ? HandSize + 1 : HandSize).Select(_ => deck.Dequeue())));
        }

        Step = TurnStep.Discard;
        FullHandPlayer = hands.FindIndex(hand => IsFullHand(hand) || HasNoMeldChance(hand));
    }

    public IReadOnlyList<Hand> Hands => hands;
    public int CurrentPlayer { get; private set; }
    public TurnStep Step { get; private set; }

    /// <summary>Somebody whose cards all lie in melds ("ù"), or -1.</summary>
    public int FullHandPlayer { get; private set; }
    public bool IsOver => FullHandPlayer >= 0 || hands.All(hand => hand.Discards.Count == RoundCount);

    /// <summary>Who lays down before the others, or has done so.</summary>
    public int FirstToLay { get; private set; }

    private Hand CurrentHand => hands[CurrentPlayer];
    private int PreviousPlayer => (CurrentPlayer + hands.Count - 1) % hands.Count;

    private static bool IsFullHand(Hand hand) => !hand.HasSentCards && hand.BestSplit.UnmeldedCards.Length == 0;

    // No two cards that could ever come into one meld: as rare, and worth as much.
    private static bool HasNoMeldChance(Hand hand) => !hand.Cards.Any(card => hand.Cards.Any(other => other != card && AreOneCardFromMeld(card, other)));

    internal static bool AreOneCardFromMeld(Card one, Card other) => one.Rank == other.Rank || (one.Suit == other.Suit && Math.Abs(one.Rank - other.Rank) <= 2);

    // ---- taking

    /// <summary>What the player on turn may eat instead of drawing.</summary>
    public Card? EdibleCard => Step == TurnStep.TakeCard && hands[PreviousPlayer].Discards is [.., var last] && Melds.FindBestSplit(CurrentHand.Cards, [.. CurrentHand.EatenCards, last]) != null ? last : null;

    public Card Draw()
    {
        Card card = deck.Dequeue();
        CurrentHand.Cards.Add(card);
        FinishTaking();
        return card;
    }

    /// <summary>
    /// The first to lay down fills the gap with his newest discard, unless the gap is his own. He has a turn more to come then,
    /// even if he has laid down already ("tái"), and the next one is the first.
    /// </summary>
    public Card Eat()
    {
        Card card = EdibleCard!.Value;
        Hand loser = hands[PreviousPlayer], firstHand = hands[FirstToLay];
        int cost = loser.Discards.Count == RoundCount ? LastCardCostInBets : loser.EatenDiscards.Cards + 1;
        loser.EatenDiscards = (loser.EatenDiscards.Cards + 1, loser.EatenDiscards.CostInBets + cost);
        loser.Discards.Remove(card);
        if (firstHand != loser)
        {
            loser.Discards.Add(firstHand.Discards[^1]);
            firstHand.Discards.RemoveAt(firstHand.Discards.Count - 1);
        }

        FirstToLay = (FirstToLay + 1) % hands.Count;
        CurrentHand.EatenCards.Add(card);
        FinishTaking();
        return card;
    }

    private void FinishTaking()
    {
        FullHandPlayer = CurrentHand.BestSplit.UnmeldedCards.Length == 0 ? CurrentPlayer : -1; // even if he has sent some before: he could discard nothing
        Step = TurnStep.Discard;
        if (CurrentHand.Discards.Count == RoundCount - 1)
        {
            Step = TurnStep.LayMelds;
            ContinueLaying();
        }
    }

    // ---- laying down and sending

    /// <summary>The melds that come of some cards of the hand, with the eaten ones that they have waited for; none if a card is left over.</summary>
    public IReadOnlyList<Card[]> FindMelds(IReadOnlyCollection<Card> selectedCards)
    {
        if (!selectedCards.All(CurrentHand.Cards.Contains))
        {
            return [];
        }

        for (int mask = 0; mask < 1 << CurrentHand.EatenCards.Count; mask++)
        {
            Card[] eatenCards = [.. CurrentHand.EatenCards.Where((_, i) => (mask >> i & 1) == 1)];
            if (Melds.FindBestSplit(selectedCards, eatenCards) is { UnmeldedCards: [] } split && Melds.FindBestSplit([.. CurrentHand.Cards.Except(selectedCards)], [.. CurrentHand.EatenCards.Except(eatenCards)]) != null)
            {
                return split.Melds;
            }
        }

        return [];
    }

    public void Lay(IReadOnlyList<Card[]> melds)
    {
        foreach (Card[] meld in melds)
        {
            CurrentHand.Melds.Add([.. meld]);
            CurrentHand.Cards.RemoveAll(meld.Contains);
            CurrentHand.EatenCards.RemoveAll(meld.Contains);
        }

        ContinueLaying();
    }

    /// <summary>The player whose melds a card of the hand fits, or -1. One that is in no meld stays to be discarded.</summary>
    public int FindRecipient(Card card) => Step == TurnStep.LayMelds && !CurrentHand.HasNoMeld && CurrentHand.Cards.Contains(card) && SplitWithout(card) is { UnmeldedCards.Length: > 0 }
        ? hands.FindIndex(hand => FindMeldFor(hand, card) != null)
        : -1;

    private static List<Card>? FindMeldFor(Hand hand, Card card) => hand.Melds.Find(meld => Melds.IsMeld([.. meld, card]));

    /// <summary>Puts a card that has a target there.</summary>
    public void Send(Card card)
    {
        FindMeldFor(hands[FindRecipient(card)], card)!.Add(card);
        CurrentHand.Cards.Remove(card);
        CurrentHand.HasSentCards = true;
        ContinueLaying();
    }

    // As long as there is something to lay down or to send.
    private void ContinueLaying() => Step = CurrentHand.BestSplit.Melds.Count > 0 || CurrentHand.Cards.Any(card => FindRecipient(card) >= 0) ? TurnStep.LayMelds : TurnStep.Discard;

    /// <summary>What could still be sent stays in the hand.</summary>
    public void StopSending() => Step = TurnStep.Discard;

    // ---- discarding

    /// <summary>A meld that an eaten card needs may not be torn apart.</summary>
    public bool CanDiscard(Card card) => SplitWithout(card) != null;

    private MeldSplit? SplitWithout(Card card) => Melds.FindBestSplit([.. CurrentHand.Cards.Where(other => other != card)], CurrentHand.EatenCards);

    public void Discard(Card card)
    {
        CurrentHand.Cards.Remove(card);
        CurrentHand.Discards.Add(card);
        if (CurrentHand.Discards.Count == RoundCount && !layOrder.Contains(CurrentPlayer))
        {
            layOrder.Add(CurrentPlayer);
        }

        FullHandPlayer = IsFullHand(CurrentHand) ? CurrentPlayer : -1;
        CurrentPlayer = (CurrentPlayer + 1) % hands.Count;
        Step = TurnStep.TakeCard;
    }

    // ---- the end

    // Best first. Equal points go to the one who laid down earlier.
    private int[] Ranking => FullHandPlayer >= 0
        ? [FullHandPlayer, .. Enumerable.Range(0, hands.Count).Where(player => player != FullHandPlayer)]
        : [.. layOrder.OrderBy(player => hands[player].HasNoMeld).ThenBy(player => hands[player].HasNoMeld ? 0 : hands[player].Points)];

    public IReadOnlyList<PlayerResult> GetResults()
    {
        int[] ranking = Ranking;
        return [.. ranking.Select((player, rank) => new PlayerResult(player, GradeOf(player, rank), ranking.Sum(other => BetsWon(player, other))))];
    }

    private Grade GradeOf(int player, int rank) =>
        FullHandPlayer >= 0 ? rank == 0 ? Grade.FullHand : Grade.None :
        rank > 0 && hands[player].HasNoMeld ? Grade.NoMeld :
        Grade.First + rank;

    /// <summary>What one has won from another, in bets.</summary>
    public int BetsWon(int player, int other) => BetsOwed(other, player) - BetsOwed(player, other);

    // All pay the first; for eaten cards each pays the next player.
    private int BetsOwed(int player, int other)
    {
        int rank = Array.IndexOf(Ranking, player);
        int rankCost = Ranking[0] != other ? 0 : FullHandPlayer >= 0 ? FullHandCostInBets : hands[player].HasNoMeld ? NoMeldCostInBets : rank;
        return rankCost + (other == (player + 1) % hands.Count ? hands[player].EatenDiscards.CostInBets : 0);
    }
}

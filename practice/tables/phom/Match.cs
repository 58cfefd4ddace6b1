namespace Korval.Practice.Phom;

/// <summary>What a player has, in his hand and before him on the table.</summary>
public sealed class Hand(IEnumerable<Card> cards)
{
    public List<Card> Cards { get; } = [.. cards];

    /// <summary>Taken from the player before him; each must end in a meld.</summary>
    public List<Card> Eaten { get; } = [];
    public List<List<Card>> Melds { get; } = [];
    public List<Card> Discards { get; } = [];

    /// <summary>How many of his discards the next player has eaten, and what they have cost him, in bets.</summary>
    public (int Cards, int Bets) Lost { get; internal set; }
    public bool HasSent { get; internal set; }

    /// <summary>No meld came together: "móm".</summary>
    public bool IsEmptyHanded => Melds.Count == 0;
    public int Points => Cards.Sum(card => card.Points);

    /// <summary>All that the others see of it.</summary>
    public IEnumerable<Card> Open => [.. Eaten, .. Melds.SelectMany(meld => meld), .. Discards];

    /// <summary>The best that can be made of the cards that are not laid down yet.</summary>
    public Split Best => Phom.Melds.Best(Cards, Eaten)!;
}

/// <summary>What the player on turn has to do.</summary>
public enum Step
{
    /// <summary>Draw a card, or eat the last discard.</summary>
    Take,

    /// <summary>In the last round: lay down melds, then send what fits those of the others.</summary>
    Lay,
    Discard,
}

/// <summary>A player's place in the result.</summary>
/// <param name="Bets">What he has won or lost, with eaten cards, in bets; all together are zero.</param>
public sealed record Standing(int Player, Grade Grade, int Bets);

/// <summary>As clients know them by number.</summary>
public enum Grade { None = -1, EmptyHanded, First, Second, Third, Fourth, Full }

/// <summary>
/// One match: nine cards each and one more for the first player, who begins with a discard. Once four discards lie before
/// each player the fewest points win. It knows no clock and no money.
/// </summary>
public sealed class Match
{
    public const int Rounds = 4, FullPays = 5, EmptyHandedPays = 4, LastCardPays = 4;
    private const int Dealt = 9;
    private readonly List<Hand> hands = [];
    private readonly List<int> laid = []; // who has had a last round, in this order
    private readonly Queue<Card> deck;

    /// <param name="cards">The whole deck, the first player's cards on top.</param>
    /// <param name="players">Two to four.</param>
    /// <param name="first">Who begins.</param>
    public Match(IEnumerable<Card> cards, int players, int first)
    {
        deck = new(cards);
        FirstToLay = Turn = first;
        for (int player = 0; player < players; player++)
        {
            hands.Add(new(Enumerable.Range(0, player == first ? Dealt + 1 : Dealt).Select(_ => deck.Dequeue())));
        }

        Step = Step.Discard;
        FullHand = hands.FindIndex(hand => IsFull(hand) || IsBare(hand));
    }

    public IReadOnlyList<Hand> Hands => hands;
    public int Turn { get; private set; }
    public Step Step { get; private set; }

    /// <summary>Somebody whose cards all lie in melds ("ù"), or -1.</summary>
    public int FullHand { get; private set; }
    public bool IsOver => FullHand >= 0 || hands.All(hand => hand.Discards.Count == Rounds);

    /// <summary>Who lays down before the others, or has done so.</summary>
    public int FirstToLay { get; private set; }

    private Hand Own => hands[Turn];
    private int Previous => (Turn + hands.Count - 1) % hands.Count;

    private static bool IsFull(Hand hand) => !hand.HasSent && hand.Best.Rest.Length == 0;

    // No two cards that could ever come into one meld: as rare, and worth as much.
    private static bool IsBare(Hand hand) => !hand.Cards.Any(card => hand.Cards.Any(other => other != card && AreNear(card, other)));

    internal static bool AreNear(Card one, Card other) => one.Rank == other.Rank || (one.Suit == other.Suit && Math.Abs(one.Rank - other.Rank) <= 2);

    // ---- taking

    /// <summary>What the player on turn may eat instead of drawing.</summary>
    public Card? Edible => Step == Step.Take && hands[Previous].Discards is [.., var last] && Melds.Best(Own.Cards, [.. Own.Eaten, last]) != null ? last : null;

    public Card Draw()
    {
        Card card = deck.Dequeue();
        Own.Cards.Add(card);
        HasTaken();
        return card;
    }

    /// <summary>
    /// The first to lay down fills the gap with his newest discard, unless the gap is his own. He has a turn more to come then,
    /// even if he has laid down already ("tái"), and the next one is the first.
    /// </summary>
    public Card Eat()
    {
        Card card = Edible!.Value;
        Hand loser = hands[Previous], first = hands[FirstToLay];
        int price = loser.Discards.Count == Rounds ? LastCardPays : loser.Lost.Cards + 1;
        loser.Lost = (loser.Lost.Cards + 1, loser.Lost.Bets + price);
        loser.Discards.Remove(card);
        if (first != loser)
        {
            loser.Discards.Add(first.Discards[^1]);
            first.Discards.RemoveAt(first.Discards.Count - 1);
        }

        FirstToLay = (FirstToLay + 1) % hands.Count;
        Own.Eaten.Add(card);
        HasTaken();
        return card;
    }

    private void HasTaken()
    {
        FullHand = Own.Best.Rest.Length == 0 ? Turn : -1; // even if he has sent some before: he could discard nothing
        Step = Step.Discard;
        if (Own.Discards.Count == Rounds - 1)
        {
            Step = Step.Lay;
            GoOnLaying();
        }
    }

    // ---- laying down and sending

    /// <summary>The melds that come of some cards of the hand, with the eaten ones that they have waited for; none if a card is left over.</summary>
    public IReadOnlyList<Card[]> MeldsOf(IReadOnlyCollection<Card> chosen)
    {
        if (!chosen.All(Own.Cards.Contains))
        {
            return [];
        }

        for (int some = 0; some < 1 << Own.Eaten.Count; some++)
        {
            Card[] taken = [.. Own.Eaten.Where((_, i) => (some >> i & 1) == 1)];
            if (Melds.Best(chosen, taken) is { Rest: [] } split && Melds.Best([.. Own.Cards.Except(chosen)], [.. Own.Eaten.Except(taken)]) != null)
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
            Own.Melds.Add([.. meld]);
            Own.Cards.RemoveAll(meld.Contains);
            Own.Eaten.RemoveAll(meld.Contains);
        }

        GoOnLaying();
    }

    /// <summary>The player whose melds a card of the hand fits, or -1. One that is in no meld stays to be discarded.</summary>
    public int TargetOf(Card card) => Step == Step.Lay && !Own.IsEmptyHanded && Own.Cards.Contains(card) && Without(card) is { Rest.Length: > 0 }
        ? hands.FindIndex(hand => MeldFor(hand, card) != null)
        : -1;

    private static List<Card>? MeldFor(Hand hand, Card card) => hand.Melds.Find(meld => Melds.IsMeld([.. meld, card]));

    /// <summary>Puts a card that has a target there.</summary>
    public void Send(Card card)
    {
        MeldFor(hands[TargetOf(card)], card)!.Add(card);
        Own.Cards.Remove(card);
        Own.HasSent = true;
        GoOnLaying();
    }

    // As long as there is something to lay down or to send.
    private void GoOnLaying() => Step = Own.Best.Melds.Count > 0 || Own.Cards.Any(card => TargetOf(card) >= 0) ? Step.Lay : Step.Discard;

    /// <summary>What could still be sent stays in the hand.</summary>
    public void StopSending() => Step = Step.Discard;

    // ---- discarding

    /// <summary>A meld that an eaten card needs may not be torn apart.</summary>
    public bool MayDiscard(Card card) => Without(card) != null;

    private Split? Without(Card card) => Melds.Best([.. Own.Cards.Where(other => other != card)], Own.Eaten);

    public void Discard(Card card)
    {
        Own.Cards.Remove(card);
        Own.Discards.Add(card);
        if (Own.Discards.Count == Rounds && !laid.Contains(Turn))
        {
            laid.Add(Turn);
        }

        FullHand = IsFull(Own) ? Turn : -1;
        Turn = (Turn + 1) % hands.Count;
        Step = Step.Take;
    }

    // ---- the end

    // Best first. Equal points go to the one who laid down earlier.
    private int[] Places => FullHand >= 0
        ? [FullHand, .. Enumerable.Range(0, hands.Count).Where(player => player != FullHand)]
        : [.. laid.OrderBy(player => hands[player].IsEmptyHanded).ThenBy(player => hands[player].IsEmptyHanded ? 0 : hands[player].Points)];

    public IReadOnlyList<Standing> Result()
    {
        int[] places = Places;
        return [.. places.Select((player, place) => new Standing(player, GradeOf(player, place), places.Sum(other => Won(player, other))))];
    }

    private Grade GradeOf(int player, int place) =>
        FullHand >= 0 ? place == 0 ? Grade.Full : Grade.None :
        place > 0 && hands[player].IsEmptyHanded ? Grade.EmptyHanded :
        Grade.First + place;

    /// <summary>What one has won from another, in bets.</summary>
    public int Won(int player, int other) => Due(other, player) - Due(player, other);

    // All pay the first; for eaten cards each pays the next player.
    private int Due(int player, int other)
    {
        int place = Array.IndexOf(Places, player);
        int forPlace = Places[0] != other ? 0 : FullHand >= 0 ? FullPays : hands[player].IsEmptyHanded ? EmptyHandedPays : place;
        return forPlace + (other == (player + 1) % hands.Count ? hands[player].Lost.Bets : 0);
    }
}

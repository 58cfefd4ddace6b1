namespace Korval.Practice.Chan;

/// <summary>Where a card lies. The values are the numbers in messages.</summary>
public enum CardGroup { Deck, Hand, EatenCards, Discards }

/// <summary>Cards that move to another place.</summary>
/// <param name="FromPlayer">The player who loses the cards; null if the cards come from the deck.</param>
public sealed record CardMove(IReadOnlyList<ChanCard> Cards, int? FromPlayer, CardGroup From, int ToPlayer, CardGroup To);

/// <summary>The latest discard, which players can take ("eat"). A card drawn from the deck also becomes a discard.</summary>
/// <param name="AtPlayer">The player in front of whom the card lies.</param>
/// <param name="FromPlayer">The player who has discarded the card; null if it was drawn.</param>
public sealed record FreeCard(ChanCard Card, int AtPlayer, int? FromPlayer);

/// <summary>
/// The cards of one match and the rules by which they move. In their turn, a player eats the free card and discards another one, or draws a
/// card for everybody to take. Time, messages and Gold are handled elsewhere.
/// </summary>
public sealed class Match
{
    public const int PlayerCount = 4;
    private const int HandSize = 19;
    private readonly Queue<ChanCard> deck;
    private readonly Hand[] hands;
    private readonly List<ChanCard>[] discards = [.. Enumerable.Range(0, PlayerCount).Select(static _ => new List<ChanCard>())];

    /// <summary>The card that players can eat; null if there is none.</summary>
    private FreeCard? freeCard;

    /// <param name="cards">The whole deck. Player 0 gets the first cards.</param>
    /// <param name="firstPlayer">The player who gets one more card than the others and begins with a discard.</param>
    public Match(IEnumerable<ChanCard> cards, int firstPlayer)
    {
        deck = new(cards);
        hands = [.. Enumerable.Range(0, PlayerCount).Select(player => DealHand(player == firstPlayer ? HandSize + 1 : HandSize))];
        CurrentPlayer = firstPlayer;

        Hand DealHand(int size) => new([.. Enumerable.Range(0, size).Select(_ => deck.Dequeue())]);
    }

    public IReadOnlyList<Hand> Hands => hands;

    /// <summary>The discards in front of each player.</summary>
    public IReadOnlyList<IReadOnlyList<ChanCard>> Discards => discards;

    public bool IsDeckEmpty => deck.Count == 0;

    // ---- the turn

    /// <summary>The player whose turn it is. All discards are laid in front of this player, even those of others.</summary>
    public int CurrentPlayer { get; private set; }

    /// <summary>Whether the current player has drawn a card. After that, they can only eat a card or end the turn.</summary>
    public bool HasDrawn { get; private set; }

    public void EndTurn()
    {
        CurrentPlayer = (CurrentPlayer + 1) % PlayerCount;
        HasDrawn = false;
    }

    public CardMove Draw()
    {
        HasDrawn = true;
        return Offer(deck.Dequeue(), fromPlayer: null);
    }

    /// <summary>Lays down the card that the player needs least.</summary>
    public CardMove Discard(int player)
    {
        ChanCard card = hands[player].SelectDiscard();
        hands[player].Cards.Remove(card);
        return Offer(card, player);
    }

    private CardMove Offer(ChanCard card, int? fromPlayer)
    {
        discards[CurrentPlayer].Add(card);
        freeCard = new(card, CurrentPlayer, fromPlayer);
        return new([card], fromPlayer, fromPlayer == null ? CardGroup.Deck : CardGroup.Hand, CurrentPlayer, CardGroup.Discards);
    }

    // ---- taking the free card

    /// <summary>Returns the card with which the current player should eat the free card; null if they should not or cannot eat it.</summary>
    public ChanCard? SelectPartner() => freeCard is { } free && free.FromPlayer != CurrentPlayer
        ? hands[CurrentPlayer].SelectPartner(free.Card)
        : null;

    /// <summary>Lets the current player eat the free card with this card from their hand.</summary>
    public CardMove Eat(ChanCard partner)
    {
        HasDrawn = false;
        return TakeFreeCard(CurrentPlayer, partner);
    }

    /// <summary>Returns the player who can take the free card out of turn, because they hold its three other copies; null if nobody can.</summary>
    public int? FindClaimant() => FindInTurnOrder(hand => hand.CanClaim(freeCard!.Card));

    /// <summary>Lets the player whom <see cref="FindClaimant"/> has returned take the free card ("chíu").</summary>
    public CardMove Claim(int player)
    {
        ChanCard card = freeCard!.Card;
        return TakeFreeCard(player, card, card, card);
    }

    private CardMove TakeFreeCard(int player, params ChanCard[] ownCards)
    {
        (ChanCard card, int atPlayer, _) = freeCard!;
        discards[atPlayer].RemoveAt(discards[atPlayer].Count - 1);
        freeCard = null;
        hands[player].Eat(card, ownCards);
        return new([card, .. ownCards], atPlayer, CardGroup.Discards, player, CardGroup.EatenCards);
    }

    // ---- winning

    /// <summary>Returns the player whose hand is complete with the free card; null if there is none.</summary>
    public int? FindWinner() => FindInTurnOrder(hand => hand.WinsWith(freeCard!.Card));

    private int? FindInTurnOrder(Predicate<Hand> condition)
    {
        for (int i = 0; i < PlayerCount; i++)
        {
            int player = (CurrentPlayer + i) % PlayerCount;
            if (condition(hands[player]))
            {
                return player;
            }
        }

        return null;
    }

    /// <summary>Adds the free card, if there is one, to the winner's hand, and returns the value of the hand.</summary>
    public HandScore CompleteHand(int winner, bool wonPreviousMatch)
    {
        const int DeckCountAfterFirstDraw = 22;
        Hand hand = hands[winner];
        if (freeCard != null)
        {
            hand.Cards.Add(freeCard.Card);
        }

        bool isFirstDrawnCard = deck.Count == DeckCountAfterFirstDraw;
        return HandScore.Of(hand, freeCard?.Card, wonPreviousMatch, drewLastCard: freeCard?.AtPlayer == winner, isFirstDrawnCard);
    }
}

using Korval.CardTable;

namespace Korval.Games.Chan;

/// <summary>
/// The cards of the player at a seat: the hand, the eaten cards, and the discards, which include cards drawn from the deck. To eat a card is
/// to take a discard and lay it down as a pair with a card from the hand.
/// </summary>
internal sealed class PlayerCards(Node handNode, Node discardsNode, Node eatenCardsNode)
{
    public const double FlySeconds = 0.5;

    private readonly HandStack hand = handNode.Get<HandStack>();
    private readonly CardRow discards = discardsNode.Get<CardRow>(), eatenCards = eatenCardsNode.Get<CardRow>();

    public Node HandNode => handNode;
    public Node DiscardsNode => discardsNode;
    public Node EatenCardsNode => eatenCardsNode;

    public bool HasHand => hand.Count > 0;

    /// <summary>Adds cards without an animation.</summary>
    /// <param name="groups">The cards in the hand, the eaten cards and the discards, in this order.</param>
    public void Place(IReadOnlyList<CardGroup> groups)
    {
        for (int i = 0; i < groups.Count; i++)
        {
            int[] cards = ChanGame.NormalizeCardCodes(groups[i].Cards ?? []);
            switch (i)
            {
                case 1:
                    eatenCards.PlaceCards(cards);
                    break;
                case 2:
                    discards.PlaceCards(cards);
                    break;
                default:
                    hand.AddCards(cards);
                    hand.AddFaceDownCards(groups[i].Cards == null ? groups[i].Count : 0);
                    break;
            }
        }
    }

    public void ShowDealing() => hand.ShowDealing(ChanLook.DeckPosition);

    /// <summary>Lays cards among the discards.</summary>
    /// <param name="owner">
    /// The player from whose hand the cards come; null for cards from the deck. This can be another player: after eating a card out of turn,
    /// a player discards at the seat from which that card came.
    /// </param>
    public void AddDiscards(IReadOnlyList<int> cards, PlayerCards? owner) =>
        discards.Add(cards, i => owner?.hand.TakeCard(cards[i]) ?? ChanLook.DeckPosition, turnsFaceUp: true, FlySeconds);

    /// <summary>Moves the latest discard of a player to the eaten cards of this player. Returns false if there is no discard.</summary>
    public bool TryEatDiscardOf(PlayerCards player)
    {
        if (player.discards.Count == 0)
        {
            return false;
        }

        int card = player.discards.Codes[^1];
        CardPosition cardPosition = player.discards.RemoveLastCard()!.Value;
        if (eatenCards.Count % 2 != 0)
        {
            // The partner of the previous card is still unknown, so an invisible card takes its place.
            eatenCards.Add(Cards.FaceDownCard, cardPosition);
            eatenCards.Cards[^1].Active = false;
        }

        eatenCards.Add([card], _ => cardPosition, flySeconds: FlySeconds);
        return true;
    }

    /// <summary>Moves cards from the hand to the eaten cards, to form pairs with discards that the player has eaten.</summary>
    public void AddPartners(IReadOnlyList<int> cards) =>
        eatenCards.Add(cards, i => hand.TakeCard(cards[i]), turnsFaceUp: true, FlySeconds);

    /// <summary>Returns the codes and positions of all cards of the winner.</summary>
    /// <param name="revealedHand">The cards in the hand, as revealed by the server. A list of 20 cards includes the eaten cards.</param>
    public (int Code, CardPosition Position)[] GetWinningCards(IReadOnlyList<int> revealedHand)
    {
        const int FullHandSize = 20;
        IEnumerable<Node> eatenPairs = revealedHand.Count < FullHandSize ? eatenCards.Cards.Where(static card => card.Active) : [];
        return
        [
            .. eatenPairs.Select(static card => (card.Get<CardView>().Code, card.GetCardPosition())),
            .. revealedHand.Select(card => (card, hand.TopCardPosition)),
        ];
    }

    public void Clear()
    {
        hand.Clear();
        eatenCards.Clear();
        discards.Clear();
    }
}

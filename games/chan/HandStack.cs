using Korval.CardTable;

namespace Korval.Games.Chan;

/// <summary>The cards in a player's hand, shown as one stack. Only the top card can be face up.</summary>
internal sealed class HandStack : Component
{
    private const int MaxVisibleCards = 3, FaceDownCard = -1;
    private readonly List<int> cards = [];
    private Routine? dealRoutine;

    /// <summary>Upper left corner of the top card, measured from the top left of the canvas.</summary>
    public required (float X, float Y) TopLeft { get; init; }

    public required float CardWidth { get; init; }

    /// <summary>Position of the top card, from which played cards leave the stack.</summary>
    public CardPosition TopCardPosition => GetPositionAtDepth(0);

    public int Count => cards.Count;

    // Lower cards are shifted to the right and down, so that their edges are visible.
    private CardPosition GetPositionAtDepth(int depth)
    {
        float step = 3 * depth * CardWidth / 54;
        return CardPosition.At(TopLeft.X + step, TopLeft.Y + step, CardWidth, ChanGame.Deck);
    }

    public static Node MakeNode(int seat, float x, float y, float width)
    {
        HandStack stack = new() { TopLeft = (x, y), CardWidth = width };
        return new("stack" + seat, Box.FillParent, stack, MakeFaceDownCard(2), MakeFaceDownCard(1), MakeFaceDownCard(0));

        Node MakeFaceDownCard(int depth) => CardView.MakeNode(FaceDownCard, stack.GetPositionAtDepth(depth), ChanGame.Deck).Hidden();
    }

    /// <summary>Adds cards on top of the stack. Codes below 0 are face-down cards.</summary>
    public void AddCards(IEnumerable<int> codes)
    {
        cards.AddRange(codes);
        UpdateVisibleCards();
    }

    public void AddFaceDownCards(int count) => AddCards(Enumerable.Repeat(FaceDownCard, Math.Max(0, count)));

    /// <summary>Shows an animation in which the cards of this stack are dealt from the deck.</summary>
    public void ShowDealing(CardPosition deckPosition)
    {
        dealRoutine?.Stop();
        dealRoutine = UntilDestroyed.Run(AnimateDealing(deckPosition));
    }

    private IEnumerator<Wait> AnimateDealing(CardPosition deckPosition)
    {
        const int FlyingCardCount = 8;
        foreach (Node card in Node.Children.Take(MaxVisibleCards))
        {
            card.Active = false;
        }

        for (int i = 0; i < FlyingCardCount; i++)
        {
            Node card = CardView.MakeNode(FaceDownCard, deckPosition, ChanGame.Deck);
            Node.Add(card);
            card.FlyTo(TopCardPosition, AnimationSeconds.DealCard).Then(card.Destroy);
            yield return AnimationSeconds.DealInterval;
        }

        yield return AnimationSeconds.DealCard;
        UpdateVisibleCards();
    }

    /// <summary>Removes a card, or the top card if the code is not in the stack. Returns the position from which the card leaves.</summary>
    public CardPosition TakeCard(int code)
    {
        if (!cards.Remove(code) && cards.Count > 0)
        {
            cards.RemoveAt(cards.Count - 1);
        }

        UpdateVisibleCards();
        return TopCardPosition;
    }

    private void UpdateVisibleCards()
    {
        for (int depth = 0; depth < MaxVisibleCards; depth++)
        {
            Node card = Node.Children[MaxVisibleCards - 1 - depth];
            card.Get<CardView>().Code = depth == 0 && cards.Count > 0 ? cards[^1] : FaceDownCard;
            if (cards.Count > depth)
            {
                card.ShowImmediately(); // the cards of the previous match may still be fading out
            }
            else
            {
                card.Active = false;
            }
        }
    }

    /// <summary>Removes all cards when the table is cleared. They fade out like the other cards on the table.</summary>
    public void Clear()
    {
        dealRoutine?.Stop();
        cards.Clear();
        foreach (Node card in Node.Children.Take(MaxVisibleCards))
        {
            card.FadeFromTable();
        }
    }
}

using System.Numerics;

namespace Korval.CardTable;

/// <summary>
/// The local player's cards. They are added, removed and sorted immediately; only their movement on the screen takes time.
/// </summary>
public sealed partial class OwnHand : Component
{
    public const double RearrangeSeconds = 0.25;
    private const int MaxCards = 60; // more than any game needs; the limit is for invalid messages
    private const float SelectedOffsetY = 65; // how far a selected card is raised
    private readonly List<HandCard> cards = [];
    private Routine? dealRoutine;

    /// <summary>
    /// The positions of the cards. Later cards lie in front. When the layout changes, the cards move to their new positions.
    /// </summary>
    public CardLayout Layout
    {
        get;
        set
        {
            field = value;
            Arrange(RearrangeSeconds);
        }
    } = CardLayouts.CentredAt(903, 740, 146, 90);

    /// <summary>The position from which dealt cards fly in.</summary>
    public CardPosition DeckPosition { get; init; } = CardPosition.InRow(0, 1, 853, 444, 80, 0);

    /// <summary>Called when the cards, their order or their selection have changed.</summary>
    public Action? Changed { get; set; }

    public IReadOnlyList<HandCard> Cards => cards;

    /// <summary>The codes of the selected cards, from left to right.</summary>
    public IReadOnlyList<int> SelectedCodes => [.. cards.Where(card => card.IsSelected).Select(card => card.Code)];

    // ---- dealing

    /// <summary>Replaces the hand with new cards.</summary>
    public void Deal(IReadOnlyList<int> codes, bool immediately)
    {
        Clear();
        for (int i = 0; i < codes.Count; i++)
        {
            CreateCard(i, codes[i], immediately ? Layout(i, codes.Count) : DeckPosition);
        }

        if (!immediately)
        {
            DelayCardActions(codes.Count * AnimationSeconds.DealInterval + AnimationSeconds.FlipCard);
            dealRoutine = UntilDestroyed.Run(DealCards([.. cards]));
        }

        Changed?.Invoke();
    }

    private HandCard CreateCard(int index, int code, CardPosition position)
    {
        HandCard card = new(this);
        cards.Insert(index, card);
        Node.Add(CardView.MakeNode(code, position, CardDeck.Standard, card));
        return card;
    }

    private IEnumerator<Wait> DealCards(HandCard[] hand)
    {
        foreach (HandCard card in hand)
        {
            card.Node.FlipAngle = 180;
            card.Node.Active = false;
        }

        for (int i = 0; i < hand.Length; i++)
        {
            if (hand[i] is { IsInScene: true } card)
            {
                card.Node.Active = true;
                card.Node.FlyTo(PositionOf(card), AnimationSeconds.DealCard);
                card.Node.FlipTo(0, AnimationSeconds.FlipCard).With(Ease.QuadInOut, delay: AnimationSeconds.DealInterval);
                if (i % 2 == 0)
                {
                    PlaySound("card_start", SoundChannel.Interface);
                }
            }

            yield return AnimationSeconds.DealInterval;
        }
    }

    public void Clear()
    {
        dealRoutine?.Stop();
        draggedCard = null;
        swapTarget = null;
        dragPointer = null;
        foreach (HandCard card in cards)
        {
            card.Node.FadeAndDestroy();
        }

        cards.Clear();
        Changed?.Invoke();
    }

    // ---- changes by the game (they end a drag)

    /// <summary>Adds a card that flies to the hand.</summary>
    /// <param name="from">The position from which the card flies to the hand.</param>
    /// <param name="index">The card's index in the hand; the end by default.</param>
    /// <param name="turnsFaceUp">Whether the card was face-down and turns over.</param>
    public void Add(int code, CardPosition from, int index = int.MaxValue, bool turnsFaceUp = false)
    {
        if (cards.Count >= MaxCards)
        {
            return;
        }

        EndDrag();
        HandCard card = CreateCard(Math.Clamp(index, 0, cards.Count), code, from);
        if (turnsFaceUp)
        {
            card.Node.TurnFaceUp();
        }

        Arrange(AnimationSeconds.PlayCard);
        Changed?.Invoke();
    }

    /// <summary>Removes cards and returns their last positions; null for each card that is not in the hand.</summary>
    public CardPosition?[] RemoveCards(IReadOnlyList<int> codes)
    {
        EndDrag();
        CardPosition?[] positions = new CardPosition?[codes.Count];
        for (int i = 0; i < codes.Count; i++)
        {
            if (cards.Find(card => card.Code == codes[i]) is { } card)
            {
                positions[i] = card.Node.GetCardPosition();
                cards.Remove(card);
                card.Node.Destroy();
            }
        }

        foreach (HandCard card in cards)
        {
            card.SetSelected(false);
        }

        Arrange(AnimationSeconds.PlayCard);
        Changed?.Invoke();
        return positions;
    }

    /// <summary>Sorts the cards in the order of these codes. Cards that are not in the list come last.</summary>
    public void SetOrder(IReadOnlyList<int> codes)
    {
        EndDrag();
        int[] order = [.. codes];
        HandCard[] sorted = [.. cards.OrderBy(card => (uint)Array.IndexOf(order, card.Code))];
        cards.Clear();
        cards.AddRange(sorted);
        Arrange(RearrangeSeconds);
        Changed?.Invoke();
    }

    /// <summary>Moves the cards to a new layout one after the other, beginning with the last card.</summary>
    public void SpreadOut(CardLayout layout)
    {
        const double IntervalSeconds = 0.1, SlideSeconds = 0.1;
        Layout = layout;
        for (int i = 0; i < cards.Count; i++)
        {
            cards[i].Node.FlyTo(PositionOf(cards[i]), SlideSeconds, (cards.Count - 1 - i) * IntervalSeconds);
        }
    }

    // ---- positions

    private CardPosition PositionOf(HandCard card)
    {
        CardPosition position = Layout(cards.IndexOf(card), cards.Count);
        return card.IsSelected ? position with { Centre = position.Centre + new Vector2(0, SelectedOffsetY) } : position;
    }

    private void Arrange(double seconds)
    {
        UpdateDrawOrder();
        foreach (HandCard card in cards.Where(card => card != draggedCard))
        {
            card.Node.FlyTo(PositionOf(card), seconds);
        }
    }

    private void UpdateDrawOrder()
    {
        foreach (HandCard card in cards.Where(card => card != draggedCard))
        {
            card.Node.BringToFront();
        }

        draggedCard?.Node.BringToFront();
    }
}

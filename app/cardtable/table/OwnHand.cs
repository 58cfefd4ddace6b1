using System.Numerics;

namespace Korval.CardTable;

/// <summary>The local player's cards. They change immediately; only their movement on the screen takes time.</summary>
public sealed class OwnHand : Component
{
    public const double RearrangeSeconds = 0.25;
    private const int MaxCards = 60; // more than any game needs; the limit is for invalid messages
    private const float SelectedOffsetY = 65; // how far a selected card is raised
    private readonly List<HandCard> cards = [];
    private CardDrag? drag; // null while the player is not dragging a card
    private Routine? dealRoutine;

    /// <summary>The positions of the cards. Later cards lie in front. When the layout changes, the cards move.</summary>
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

    /// <summary>Whether the player can select cards by clicking them.</summary>
    public bool CanSelect
    {
        get;
        set
        {
            field = value;
            if (!value)
            {
                ClearSelection();
            }
        }
    } = true;

    /// <summary>True if a dragged card is inserted between the others, false if it is swapped with one of them.</summary>
    public bool InsertsDraggedCard { get; init; }

    /// <summary>Whether the player can rearrange the cards by dragging them.</summary>
    public bool CanRearrange
    {
        get;
        set
        {
            field = value;
            if (!value)
            {
                EndDrag();
                ShowHints([]);
            }
        }
    } = true;

    /// <summary>The offset from the pointer to the centre of a dragged card. It keeps the rank visible beside a finger.</summary>
    public Vector2 DragOffset { get; init; } = new(-37, -48);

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
        drag = null;
        foreach (HandCard card in cards)
        {
            card.Node.FadeAndDestroy();
        }

        cards.Clear();
        Changed?.Invoke();
    }

    // ---- changes by the game (they end a drag)

    /// <summary>Adds a card that flies to the hand.</summary>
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

    // ---- selection

    internal void ToggleSelection(HandCard card)
    {
        if (drag == null && CanSelect)
        {
            card.SetSelected(!card.IsSelected);
            PlaySound("card_start", SoundChannel.Interface);
            card.Node.FlyTo(PositionOf(card), AnimationSeconds.SelectCard);
            Changed?.Invoke();
        }
    }

    /// <summary>Selects these cards and no others. The player can still change the selection.</summary>
    public void Select(IReadOnlyCollection<int> codes)
    {
        foreach (HandCard card in RestingCards)
        {
            card.SetSelected(codes.Contains(card.Code));
            card.Node.FlyTo(PositionOf(card), AnimationSeconds.SelectCard);
        }

        Changed?.Invoke();
    }

    /// <summary>Raises cards a little that form a meld with a card that the player can take. An empty list removes the hints.</summary>
    public void ShowHints(IReadOnlyCollection<int> codes)
    {
        foreach (HandCard card in cards.Where(card => card.IsHinted != codes.Contains(card.Code)))
        {
            card.IsHinted = !card.IsHinted;
        }
    }

    public void ClearSelection()
    {
        foreach (HandCard card in RestingCards.Where(static card => card.IsSelected))
        {
            card.SetSelected(false);
            card.Node.FlyTo(PositionOf(card), AnimationSeconds.SelectCard);
        }

        Changed?.Invoke();
    }

    /// <summary>Shakes the selected cards because they cannot be played. They stay selected.</summary>
    public void ShakeSelected()
    {
        const float MaxAngle = 4;
        const int SwingCount = 3;
        foreach (HandCard card in RestingCards.Where(static card => card.IsSelected))
        {
            card.Node
                .Animate("rotation", 0, 1, 0.36, t => card.Node.Rotation = MaxAngle * (1 - t) * MathF.Sin(t * SwingCount * MathF.Tau))
                .With(Ease.Linear);
        }
    }

    // ---- dragging

    public bool IsDragging => drag != null;

    // Only one card can be dragged at a time, even with several fingers.
    internal void BeginDrag(HandCard card, Pointer pointer)
    {
        if (drag == null && CanRearrange)
        {
            drag = new(card, pointer);
            drag.Begin(DragOffset, PositionOf(card).Scale);
        }
    }

    protected override void OnUpdate(double seconds)
    {
        if (drag == null)
        {
            return;
        }

        drag.FollowPointer(seconds);
        UpdateDropPosition(drag);
        if (!drag.IsPointerDown)
        {
            EndDrag();
        }
    }

    private void UpdateDropPosition(CardDrag drag)
    {
        if (!InsertsDraggedCard)
        {
            drag.SetSwapTarget(CardAt(drag.PointerPosition));
        }
        else if (drag.Card.IsLongPress)
        {
            InsertAtPointer(drag.Card, drag.PointerPosition.X);
        }
    }

    internal void Drop(HandCard card)
    {
        if (card == drag?.Card)
        {
            bool isCancelled = drag.PointerPosition == Pointer.Outside;
            if (!isCancelled)
            {
                UpdateDropPosition(drag); // the pointer can have moved since the last frame
            }

            EndDrag(isCancelled);
        }
    }

    /// <summary>
    /// Ends the drag as if the player had released the card now. The card is swapped with the one under the pointer, or returns to its
    /// position. After a very short drag the card is selected instead, as if it had been clicked.
    /// </summary>
    /// <param name="isCancelled">Whether the dragged card returns without being swapped with another one.</param>
    public void EndDrag(bool isCancelled = false)
    {
        if (drag == null)
        {
            return;
        }

        HandCard card = drag.Card;
        HandCard? other = isCancelled ? null : drag.SwapTarget;
        drag.End();
        drag = null;
        if (other != null)
        {
            Swap(card, other);
        }
        else if (!card.IsLongPress)
        {
            Arrange(RearrangeSeconds);
            ToggleSelection(card);
            return;
        }
        else if (InsertsDraggedCard)
        {
            card.SetSelected(false);
        }

        Arrange(RearrangeSeconds);
        other?.Node.BringToFront();
        card.Node.BringToFront();
        Node.Animate("order", 0, 1, RearrangeSeconds, static _ => { }).Then(UpdateDrawOrder);
        if (other != null || InsertsDraggedCard)
        {
            Changed?.Invoke();
        }
    }

    private void Swap(HandCard card, HandCard other)
    {
        int from = cards.IndexOf(card);
        int to = cards.IndexOf(other);
        cards[from] = other;
        cards[to] = card;
        DelayCardActions(RearrangeSeconds);
    }

    /// <summary>Marks a card, or swaps it with the card that has been marked before.</summary>
    internal void SwapByKey(HandCard card)
    {
        if (drag != null || !CanRearrange)
        {
            return;
        }

        if (cards.Find(static entry => entry.IsHinted) is not { } other)
        {
            ShowHints([card.Code]);
            return;
        }

        ShowHints([]);
        Swap(card, other);
        Arrange(RearrangeSeconds);
        Changed?.Invoke();
    }

    // Only the horizontal position of the pointer matters, so the pointer can also be above the hand.
    private void InsertAtPointer(HandCard card, float pointerX)
    {
        int from = cards.IndexOf(card);
        int to = Enumerable.Range(1, cards.Count - 1).Count(IsPointerPast);
        if (to != from)
        {
            cards.RemoveAt(from);
            cards.Insert(to, card);
            Arrange(AnimationSeconds.PlayCard);
        }

        bool IsPointerPast(int index)
        {
            CardPosition position = Layout(index, cards.Count);
            return position.Centre.X - CardDeck.Standard.CardWidth * position.Scale / 2 <= pointerX;
        }
    }

    // ---- positions

    private IEnumerable<HandCard> RestingCards => cards.Where(card => card != drag?.Card);

    private CardPosition PositionOf(HandCard card)
    {
        CardPosition position = Layout(cards.IndexOf(card), cards.Count);
        return card.IsSelected ? position with { Centre = position.Centre + new Vector2(0, SelectedOffsetY) } : position;
    }

    private void Arrange(double seconds)
    {
        UpdateDrawOrder();
        foreach (HandCard card in RestingCards)
        {
            card.Node.FlyTo(PositionOf(card), seconds);
        }
    }

    private void UpdateDrawOrder()
    {
        foreach (HandCard card in RestingCards)
        {
            card.Node.BringToFront();
        }

        drag?.Card.Node.BringToFront();
    }

    // Cards overlap, so only the visible part of each card can be hit. At the position of the dragged card, no card is hit.
    private HandCard? CardAt(Vector2 point)
    {
        for (int i = cards.Count - 1; i >= 0; i--)
        {
            CardPosition position = Layout(i, cards.Count);
            Vector2 halfSize = new Vector2(CardDeck.Standard.CardWidth, CardDeck.Standard.CardHeight) * position.Scale / 2;
            Vector2 offset = point - position.Centre;
            if (Math.Abs(offset.X) <= halfSize.X && offset.Y >= -halfSize.Y && offset.Y <= halfSize.Y + (CanSelect ? SelectedOffsetY : 0))
            {
                return cards[i] == drag?.Card ? null : cards[i];
            }
        }

        return null;
    }

    private void DelayCardActions(double seconds) => Node.FindUpwards<CardActionQueue>()?.Delay(seconds);
}

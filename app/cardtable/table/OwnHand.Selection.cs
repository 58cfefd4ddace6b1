using System.Numerics;

namespace Korval.CardTable;

/// <summary>Selecting and dragging cards of the player's hand.</summary>
public sealed partial class OwnHand
{
    private HandCard? draggedCard, swapTarget;
    private Pointer? dragPointer;
    private Vector2 dragOffset;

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
            }
        }
    } = true;

    /// <summary>
    /// The offset from the pointer to the centre of a dragged card. It keeps the card's rank and suit visible beside a finger.
    /// </summary>
    public Vector2 DragOffset { get; init; } = new(-37, -48);

    public bool IsDragging => draggedCard != null;

    internal void ToggleSelection(HandCard card)
    {
        if (draggedCard == null && CanSelect)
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
        foreach (HandCard card in cards.Where(card => card != draggedCard))
        {
            card.SetSelected(codes.Contains(card.Code));
            card.Node.FlyTo(PositionOf(card), AnimationSeconds.SelectCard);
        }

        Changed?.Invoke();
    }

    /// <summary>
    /// Raises these cards a little because they form a meld with a card that the player can take. An empty list removes the hints.
    /// </summary>
    public void ShowHints(IReadOnlyCollection<int> codes)
    {
        foreach (HandCard card in cards.Where(card => card.IsHinted != codes.Contains(card.Code)))
        {
            card.IsHinted = !card.IsHinted;
        }
    }

    public void ClearSelection()
    {
        foreach (HandCard card in cards.Where(card => card.IsSelected && card != draggedCard))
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
        foreach (HandCard card in cards.Where(card => card.IsSelected && card != draggedCard))
        {
            card.Node
                .Animate("rotation", 0, 1, 0.36, t => card.Node.Rotation = MaxAngle * (1 - t) * MathF.Sin(t * SwingCount * MathF.Tau))
                .With(Ease.Linear);
        }
    }

    // Only one card can be dragged at a time, even with several fingers.
    internal void BeginDrag(HandCard card, Pointer pointer)
    {
        if (draggedCard != null || !CanRearrange)
        {
            return;
        }

        draggedCard = card;
        dragPointer = pointer;
        card.IsDragged = true;
        card.Node.StopTweens("position");
        card.Node.BringToFront();
        dragOffset = card.Node.Position - pointer.Position;
        card.Node.Animate("grip", 0, 1, 0.12, t => dragOffset = Vector2.Lerp(dragOffset, DragOffset, t));
        card.Node.ScaleTo(PositionOf(card).Scale * 1.06f, 0.12);
    }

    /// <summary>
    /// Ends a drag. The card is swapped with the one under the pointer, or returns to its position. After a very short drag the
    /// card is selected instead, as if it had been clicked.
    /// </summary>
    internal void Drop(HandCard card)
    {
        if (card != draggedCard)
        {
            return;
        }

        HandCard? other = swapTarget;
        SetSwapTarget(null);
        draggedCard = null;
        dragPointer = null;
        card.IsDragged = false;
        if (other == null && !card.IsLongPress)
        {
            Arrange(RearrangeSeconds);
            ToggleSelection(card);
            return;
        }

        if (other != null)
        {
            int from = cards.IndexOf(card);
            int to = cards.IndexOf(other);
            cards[from] = other;
            cards[to] = card;
            DelayCardActions(RearrangeSeconds);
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

    /// <summary>Ends the drag as if the player had released the card now.</summary>
    /// <param name="isCancelled">Whether the dragged card returns without being swapped with another one.</param>
    public void EndDrag(bool isCancelled = false)
    {
        if (isCancelled)
        {
            SetSwapTarget(null);
        }

        if (draggedCard != null)
        {
            Drop(draggedCard);
        }
    }

    private void DelayCardActions(double seconds) => Node.FindUpwards<CardActionQueue>()?.Delay(seconds);

    protected override void OnUpdate(double seconds)
    {
        if (draggedCard is { } card && dragPointer != null)
        {
            Vector2 target = dragPointer.Position + dragOffset;
            float tilt = Math.Clamp((card.Node.X - target.X) * 0.35f, -9, 9); // the card tilts against the direction of its movement
            card.Node.Rotation += (tilt - card.Node.Rotation) * Math.Min(1, (float)seconds * 14);
            card.Node.Position = target;
            if (!InsertsDraggedCard)
            {
                SetSwapTarget(CardAt(dragPointer.Position));
            }
            else if (card.IsLongPress)
            {
                InsertAtPointer(card, dragPointer.Position.X);
            }

            if (!dragPointer.IsDown)
            {
                Drop(card);
            }
        }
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

    private void SetSwapTarget(HandCard? card)
    {
        if (card != swapTarget)
        {
            if (swapTarget is { IsInScene: true })
            {
                swapTarget.IsHighlighted = false;
            }

            swapTarget = card;
            if (card != null)
            {
                card.IsHighlighted = true;
            }
        }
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
                return cards[i] == draggedCard ? null : cards[i];
            }
        }

        return null;
    }
}

using System.Numerics;

namespace Korval.CardTable;

/// <summary>What the player does with his cards: he chooses them, and drags them to other places.</summary>
public sealed partial class OwnHand
{
    private HandCard? draggedCard, swapTarget;
    private Pointer? dragPointer;
    private Vector2 dragOffset;

    /// <summary>A tap chooses a card, or puts it back.</summary>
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

    /// <summary>A dragged card goes between the others of a row, which make way for it, instead of changing places with one.</summary>
    public bool InsertsDraggedCard { get; init; }

    /// <summary>A drag gives cards other places.</summary>
    public bool CanMove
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

    /// <summary>The middle of a dragged card, seen from the finger: it holds it so that its index stays in sight.</summary>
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

    /// <summary>Proposes these in place of what is chosen; the player can still change it.</summary>
    public void Select(IReadOnlyCollection<int> codes)
    {
        foreach (HandCard card in cards.Where(card => card != draggedCard))
        {
            card.SetSelected(codes.Contains(card.Code));
            card.Node.FlyTo(PositionOf(card), AnimationSeconds.SelectCard);
        }

        Changed?.Invoke();
    }

    /// <summary>These would go well with a card that can be had: they stand out a little. None ends it.</summary>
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

    /// <summary>The chosen cards may not be played: they shake their heads and stay chosen.</summary>
    public void ShakeSelected()
    {
        const float Swing = 4;
        const int Times = 3;
        foreach (HandCard card in cards.Where(card => card.IsSelected && card != draggedCard))
        {
            card.Node.Animate("rotation", 0, 1, 0.36, t => card.Node.Rotation = Swing * (1 - t) * MathF.Sin(t * Times * MathF.Tau)).With(Ease.Linear);
        }
    }

    // One finger, one card: what others do meanwhile does not count.
    internal void BeginDrag(HandCard card, Pointer pointer)
    {
        if (draggedCard != null || !CanMove)
        {
            return;
        }

        (draggedCard, dragPointer) = (card, pointer);
        card.IsHeld = true;
        card.Node.StopTweens("position");
        card.Node.BringToFront();
        dragOffset = card.Node.Position - pointer.Position;
        card.Node.Animate("grip", 0, 1, 0.12, t => dragOffset = Vector2.Lerp(dragOffset, DragOffset, t));
        card.Node.ScaleTo(PositionOf(card).Scale * 1.06f, 0.12);
    }

    /// <summary>The dragged card changes places with the one under the finger, or goes back. Let go at once, it was only tapped.</summary>
    internal void Drop(HandCard card)
    {
        if (card != draggedCard)
        {
            return;
        }

        HandCard? other = swapTarget;
        SetSwapTarget(null);
        (draggedCard, dragPointer) = (null, null);
        card.IsHeld = false;
        if (other == null && !card.IsLongPress)
        {
            Arrange(RearrangeSeconds);
            ToggleSelection(card);
            return;
        }

        if (other != null)
        {
            int from = cards.IndexOf(card), to = cards.IndexOf(other);
            (cards[from], cards[to]) = (other, card);
            DelayQueue(RearrangeSeconds);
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

    /// <summary>As if the finger had let go of the card now.</summary>
    /// <param name="isCancelled">Whatever lies below it stays where it is.</param>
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

    private void DelayQueue(double seconds) => Node.FindUpwards<CardActionQueue>()?.Delay(seconds);

    protected override void OnUpdate(double seconds)
    {
        if (draggedCard is { } card && dragPointer != null)
        {
            Vector2 to = dragPointer.Position + dragOffset;
            float swing = Math.Clamp((card.Node.X - to.X) * 0.35f, -9, 9); // it hangs behind the finger's way
            card.Node.Rotation += (swing - card.Node.Rotation) * Math.Min(1, (float)seconds * 14);
            card.Node.Position = to;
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

    // Its new place is the one that the finger is over, however far above the hand.
    private void InsertAtPointer(HandCard card, float x)
    {
        int from = cards.IndexOf(card), to = Enumerable.Range(1, cards.Count - 1).Count(IsPassed);
        if (to != from)
        {
            cards.RemoveAt(from);
            cards.Insert(to, card);
            Arrange(AnimationSeconds.PlayCard);
        }

        bool IsPassed(int index)
        {
            CardPosition place = Layout(index, cards.Count);
            return place.Centre.X - CardDeck.Standard.CardWidth * place.Scale / 2 <= x;
        }
    }

    private void SetSwapTarget(HandCard? card)
    {
        if (card != swapTarget)
        {
            if (swapTarget is { IsLive: true })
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

    // Cards overlap: each answers for the part of it that is seen, the dragged one for the gap that it left.
    private HandCard? CardAt(Vector2 point)
    {
        for (int i = cards.Count - 1; i >= 0; i--)
        {
            CardPosition place = Layout(i, cards.Count);
            Vector2 reach = new Vector2(CardDeck.Standard.CardWidth, CardDeck.Standard.CardHeight) * place.Scale / 2, off = point - place.Centre;
            if (Math.Abs(off.X) <= reach.X && off.Y >= -reach.Y && off.Y <= reach.Y + (CanSelect ? SelectedOffsetY : 0))
            {
                return cards[i] == draggedCard ? null : cards[i];
            }
        }

        return null;
    }
}

using System.Numerics;

namespace Korval.CardTable;

/// <summary>What the player does with his cards: he chooses them, and drags them to other places.</summary>
public sealed partial class OwnHand
{
    private HandCard? dragged, under;
    private Pointer? finger;
    private Vector2 grip;

    /// <summary>A tap chooses a card, or puts it back.</summary>
    public bool CanChoose
    {
        get;
        set
        {
            field = value;
            if (!value)
            {
                Unselect();
            }
        }
    } = true;

    /// <summary>A dragged card goes between the others of a row, which make way for it, instead of changing places with one.</summary>
    public bool Inserts { get; init; }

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
    public Vector2 Grip { get; init; } = new(-37, -48);

    public bool IsDragging => dragged != null;

    internal void Toggle(HandCard card)
    {
        if (dragged == null && CanChoose)
        {
            card.Choose(!card.Chosen);
            PlaySound("card_start", SoundChannel.Interface);
            card.Node.FlyTo(PlaceOf(card), Motion.ChooseCard);
            Changed?.Invoke();
        }
    }

    /// <summary>Proposes these in place of what is chosen; the player can still change it.</summary>
    public void Choose(IReadOnlyCollection<int> codes)
    {
        foreach (HandCard card in cards.Where(card => card != dragged))
        {
            card.Choose(codes.Contains(card.Code));
            card.Node.FlyTo(PlaceOf(card), Motion.ChooseCard);
        }

        Changed?.Invoke();
    }

    /// <summary>These would go well with a card that can be had: they stand out a little. None ends it.</summary>
    public void Await(IReadOnlyCollection<int> codes)
    {
        foreach (HandCard card in cards.Where(card => card.Awaiting != codes.Contains(card.Code)))
        {
            card.Awaiting = !card.Awaiting;
        }
    }

    public void Unselect()
    {
        foreach (HandCard card in cards.Where(card => card.Chosen && card != dragged))
        {
            card.Choose(false);
            card.Node.FlyTo(PlaceOf(card), Motion.ChooseCard);
        }

        Changed?.Invoke();
    }

    /// <summary>The chosen cards may not be played: they shake their heads and stay chosen.</summary>
    public void Refuse()
    {
        const float Swing = 4;
        const int Times = 3;
        foreach (HandCard card in cards.Where(card => card.Chosen && card != dragged))
        {
            card.Node.Animate("rotation", 0, 1, 0.36, t => card.Node.Rotation = Swing * (1 - t) * MathF.Sin(t * Times * MathF.Tau)).With(Ease.Linear);
        }
    }

    // One finger, one card: what others do meanwhile does not count.
    internal void Lift(HandCard card, Pointer pointer)
    {
        if (dragged != null || !CanMove)
        {
            return;
        }

        (dragged, finger) = (card, pointer);
        card.Held = true;
        card.Node.StopTweens("position");
        card.Node.ToFront();
        grip = card.Node.Position - pointer.Position;
        card.Node.Animate("grip", 0, 1, 0.12, t => grip = Vector2.Lerp(grip, Grip, t));
        card.Node.ScaleTo(PlaceOf(card).Scale * 1.06f, 0.12);
    }

    /// <summary>The dragged card changes places with the one under the finger, or goes back. Let go at once, it was only tapped.</summary>
    internal void Drop(HandCard card)
    {
        if (card != dragged)
        {
            return;
        }

        HandCard? other = under;
        Mark(null);
        (dragged, finger) = (null, null);
        card.Held = false;
        if (other == null && !card.IsHeldFirmly)
        {
            Arrange(Swap);
            Toggle(card);
            return;
        }

        if (other != null)
        {
            int from = cards.IndexOf(card), to = cards.IndexOf(other);
            (cards[from], cards[to]) = (other, card);
            Hold(Swap);
        }
        else if (Inserts)
        {
            card.Choose(false);
        }

        Arrange(Swap);
        other?.Node.ToFront();
        card.Node.ToFront();
        Node.Animate("order", 0, 1, Swap, static _ => { }).Then(Order);
        if (other != null || Inserts)
        {
            Changed?.Invoke();
        }
    }

    /// <summary>As if the finger had let go of the card now.</summary>
    /// <param name="goesBack">Whatever lies below it stays where it is.</param>
    public void EndDrag(bool goesBack = false)
    {
        if (goesBack)
        {
            Mark(null);
        }

        if (dragged != null)
        {
            Drop(dragged);
        }
    }

    private void Hold(double seconds) => Node.Above<CardQueue>()?.Hold(seconds);

    protected override void OnUpdate(double seconds)
    {
        if (dragged is { } card && finger != null)
        {
            Vector2 to = finger.Position + grip;
            float swing = Math.Clamp((card.Node.X - to.X) * 0.35f, -9, 9); // it hangs behind the finger's way
            card.Node.Rotation += (swing - card.Node.Rotation) * Math.Min(1, (float)seconds * 14);
            card.Node.Position = to;
            if (!Inserts)
            {
                Mark(CardAt(finger.Position));
            }
            else if (card.IsHeldFirmly)
            {
                MakeWay(card, finger.Position.X);
            }

            if (!finger.IsDown)
            {
                Drop(card);
            }
        }
    }

    // Its new place is the one that the finger is over, however far above the hand.
    private void MakeWay(HandCard card, float x)
    {
        int from = cards.IndexOf(card), to = Enumerable.Range(1, cards.Count - 1).Count(IsPassed);
        if (to != from)
        {
            cards.RemoveAt(from);
            cards.Insert(to, card);
            Arrange(Motion.PlayCard);
        }

        bool IsPassed(int index)
        {
            CardPlace place = Places(index, cards.Count);
            return place.Middle.X - CardDeck.Playing.Width * place.Scale / 2 <= x;
        }
    }

    private void Mark(HandCard? card)
    {
        if (card != under)
        {
            if (under is { IsLive: true })
            {
                under.Marked = false;
            }

            under = card;
            if (card != null)
            {
                card.Marked = true;
            }
        }
    }

    // Cards overlap: each answers for the part of it that is seen, the dragged one for the gap that it left.
    private HandCard? CardAt(Vector2 at)
    {
        for (int i = cards.Count - 1; i >= 0; i--)
        {
            CardPlace place = Places(i, cards.Count);
            Vector2 reach = new Vector2(CardDeck.Playing.Width, CardDeck.Playing.Height) * place.Scale / 2, off = at - place.Middle;
            if (Math.Abs(off.X) <= reach.X && off.Y >= -reach.Y && off.Y <= reach.Y + (CanChoose ? Raise : 0))
            {
                return cards[i] == dragged ? null : cards[i];
            }
        }

        return null;
    }
}

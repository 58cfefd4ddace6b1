using System.Numerics;

namespace Korval.CardTable;

/// <summary>
/// The fan of the player's own cards. A card and its code are one thing here, and each change of the hand takes effect at
/// once in their order; what is seen only travels to where it belongs. So the hand on screen is always the one that is
/// played from.
/// </summary>
public sealed class OwnHand : Component
{
    public const double Swap = 0.25;

    /// <summary>The finger holds a dragged card at its upper right, so that its index stays in sight.</summary>
    private static readonly Vector2 held = new(-37, -48);
    private readonly List<HandCard> cards = [];
    private readonly Queue<Action> changes = [];
    private Routine? dealing;
    private HandCard? dragged, under;
    private Pointer? finger;
    private Vector2 grip;
    private double busyUntil;

    // Places count from the upper left corner downwards.
    public float Middle { get; init; } = 903;
    public float Top { get; init; } = 740;
    public float CardWidth { get; init; } = 146;
    public float Step { get; init; } = 90;

    /// <summary>So far a chosen card stands out.</summary>
    public float Raise { get; init; } = 65;

    /// <summary>Where dealt cards come from.</summary>
    public CardPlace Deck { get; init; } = CardPlace.InRow(0, 1, 853, 444, 80, 0);

    public IReadOnlyList<HandCard> Cards => cards;

    /// <summary>The chosen cards from left to right.</summary>
    public IReadOnlyList<int> Chosen => [.. cards.Where(card => card.Chosen).Select(card => card.Code)];

    public bool IsDragging => dragged != null;

    // ---- dealing

    /// <summary>A new hand takes the place of the old one, and of all that was still to happen to it.</summary>
    public void Deal(IReadOnlyList<int> codes, bool atOnce)
    {
        Clear();
        foreach (int code in codes)
        {
            HandCard card = new(this);
            cards.Add(card);
            Node.Add(CardView.Make(code, atOnce ? PlaceOf(card, codes.Count) : Deck, card));
        }

        if (!atOnce)
        {
            busyUntil = Host.Now + codes.Count * Motion.NextCard + Motion.TurnCard;
            dealing = UntilDestroyed.Run(DealCards([.. cards]));
        }
    }

    private IEnumerator<Wait> DealCards(HandCard[] hand)
    {
        foreach (HandCard card in hand)
        {
            card.Node.Turn = 180;
            card.Node.Active = false;
        }

        for (int i = 0; i < hand.Length; i++)
        {
            if (hand[i] is { IsLive: true } card)
            {
                card.Node.Active = true;
                card.Node.FlyTo(PlaceOf(card), Motion.DealCard);
                card.Node.TurnTo(0, Motion.TurnCard).With(Ease.QuadInOut, delay: Motion.NextCard);
                if (i % 2 == 0)
                {
                    Host.Sounds.Play("card_start", SoundChannel.Interface);
                }
            }

            yield return Motion.NextCard;
        }
    }

    public void Clear()
    {
        dealing?.Stop();
        changes.Clear();
        (dragged, under, finger, busyUntil) = (null, null, null, 0);
        foreach (HandCard card in cards)
        {
            card.Node.Destroy();
        }

        cards.Clear();
    }

    // ---- changes from outside

    /// <summary>
    /// Does something to the hand as soon as the player's own move and all earlier changes are over. A drag ends for it: the
    /// card goes where it would have gone.
    /// </summary>
    public void Change(Action change)
    {
        if (dragged != null)
        {
            Drop(dragged);
        }

        changes.Enqueue(change);
        RunChanges();
    }

    private void RunChanges()
    {
        while (Host.Now >= busyUntil && changes.TryDequeue(out Action? change))
        {
            change();
        }
    }

    /// <summary>Takes cards out of the hand and tells where each was; nothing for one that is not there. The rest closes up.</summary>
    public CardPlace?[] Take(IReadOnlyList<int> codes)
    {
        CardPlace?[] places = new CardPlace?[codes.Count];
        for (int i = 0; i < codes.Count; i++)
        {
            if (cards.Find(card => card.Code == codes[i]) is { } card)
            {
                places[i] = new(card.Node.Position, card.Node.Scale.X, card.Node.Rotation);
                cards.Remove(card);
                card.Node.Destroy();
            }
        }

        foreach (HandCard card in cards)
        {
            card.Choose(false);
        }

        Arrange(Motion.PlayCard);
        return places;
    }

    // ---- the player's own moves

    internal void Toggle(HandCard card)
    {
        if (dragged == null)
        {
            card.Choose(!card.Chosen);
            Host.Sounds.Play("card_start", SoundChannel.Interface);
            card.Node.FlyTo(PlaceOf(card), Motion.ChooseCard);
        }
    }

    public void Unselect()
    {
        foreach (HandCard card in cards.Where(card => card.Chosen && card != dragged))
        {
            card.Choose(false);
            card.Node.FlyTo(PlaceOf(card), Motion.ChooseCard);
        }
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
        if (dragged != null)
        {
            return;
        }

        (dragged, finger) = (card, pointer);
        card.Held = true;
        card.Node.StopTweens("position");
        card.Node.ToFront();
        grip = card.Node.Position - pointer.Position;
        card.Node.Animate("grip", 0, 1, 0.12, t => grip = Vector2.Lerp(grip, held, t));
        card.Node.ScaleTo(CardWidth / CardView.Width * 1.06f, 0.12);
    }

    /// <summary>The dragged card changes places with the one under the finger, or goes back.</summary>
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
        if (other != null)
        {
            int from = cards.IndexOf(card), to = cards.IndexOf(other);
            (cards[from], cards[to]) = (other, card);
            busyUntil = Math.Max(busyUntil, Host.Now + Swap);
        }

        Arrange(Swap);
        other?.Node.ToFront();
        card.Node.ToFront();
        Node.Animate("order", 0, 1, Swap, static _ => { }).Then(Order);
    }

    protected override void OnUpdate(double seconds)
    {
        RunChanges();
        if (dragged is { } card && finger != null)
        {
            Vector2 to = finger.Position + grip;
            float swing = Math.Clamp((card.Node.X - to.X) * 0.35f, -9, 9); // it hangs behind the finger's way
            card.Node.Rotation += (swing - card.Node.Rotation) * Math.Min(1, (float)seconds * 14);
            card.Node.Position = to;
            Mark(CardAt(finger.Position));
            if (!finger.IsDown)
            {
                Drop(card);
            }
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

    // Cards overlap: each answers for the strip of it that is seen, the dragged one for the gap that it left.
    private HandCard? CardAt(Vector2 at)
    {
        float left = LeftOf(cards.Count), right = left + (cards.Count - 1) * Step + CardWidth;
        if (cards.Count == 0 || at.X < left || at.X > right || at.Y > Host.CanvasHeight - Top + Raise)
        {
            return null;
        }

        HandCard card = cards[Math.Min((int)((at.X - left) / Step), cards.Count - 1)];
        return card == dragged ? null : card;
    }

    // ---- places

    private float LeftOf(int count) => Middle - ((count - 1) * Step + CardWidth) / 2;

    private CardPlace PlaceOf(HandCard card) => PlaceOf(card, cards.Count);

    private CardPlace PlaceOf(HandCard card, int count) =>
        CardPlace.At(LeftOf(count) + cards.IndexOf(card) * Step, Top - (card.Chosen ? Raise : 0), CardWidth);

    private void Arrange(double seconds)
    {
        Order();
        foreach (HandCard card in cards.Where(card => card != dragged))
        {
            card.Node.FlyTo(PlaceOf(card), seconds);
        }
    }

    private void Order()
    {
        foreach (HandCard card in cards.Where(card => card != dragged))
        {
            card.Node.ToFront();
        }

        dragged?.Node.ToFront();
    }
}

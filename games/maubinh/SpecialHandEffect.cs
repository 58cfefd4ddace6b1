using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>
/// Shows a special hand, which wins without a comparison, enlarged on the lit table. All other hands are hidden meanwhile. A straight of
/// thirteen cards becomes a dragon.
/// </summary>
internal sealed class SpecialHandEffect(TableHands hands) : Component
{
    private Node cards = null!, dragonFins = null!, dragonHead = null!, dragonTail = null!, announcement = null!, titleRibbon = null!;
    private Label title = null!;
    private WinEffect winEffect = null!;
    private Routine? showRoutine;
    private (int Slot, SpecialHand Hand)? winner; // whose cards are shown; null while all cards are at their seats

    /// <summary>Creates the light on the table, which lies under all cards.</summary>
    public Node MakeLight() => WinEffect.MakeNode().AssignTo(out winEffect);

    public Node MakeNode() => new Node("special hand", FillParent, this,
        new Node("tail", AroundPointOnCanvas(228, 700, 98), new Picture("table/dragon-tail")).AssignTo(out dragonTail),
        new Node("fins", FillParent).AssignTo(out dragonFins),
        new Node("dragon", FillParent).AssignTo(out cards),
        new Node("head", OnCanvas(1518 - 173, 662 - 158, 346, 316), new Picture("table/dragon-head")).AssignTo(out dragonHead),
        Ui.Text("words", TextPosition.Centre(853, 398), "THẮNG TRẮNG", TableLook.Countdown.WithSize(110)).AssignTo(out announcement),
        new Node("ribbon", FillParent,
            new Picture("effects/ribbon"),
            new Node("title", FillParent, new Label("", TextStyles.WindowTitle.WithSize(36)).AssignTo(out title)))
            .AssignTo(out titleRibbon))
        .Hidden();

    /// <summary>The seat number of the player whose cards are shown here instead of at their seat; null if there is none.</summary>
    public int? WinnerSlot => winner?.Slot;

    /// <summary>Moves a player's cards here and shows them. A special hand that is still shown returns to its seat before.</summary>
    public void Show(int slot, SpecialHand specialHand)
    {
        ReturnCards();
        winner = (slot, specialHand);
        SeatHand winningHand = hands.Of(slot)!;
        cards.DestroyChildren();
        dragonFins.DestroyChildren();
        announcement.Alpha = titleRibbon.Alpha = 1;
        Node.ShowImmediately();
        showRoutine?.Stop();
        (Node, CardPosition)[] placedCards = [.. specialHand.Arrange(winningHand.ReleaseCards(hands.CardsOf(slot)))];
        showRoutine = UntilDisabled.Run(Animate(placedCards, specialHand));
        foreach (SeatHand other in hands.All.Where(other => other != winningHand))
        {
            other.Node.FadeTo(0, 0.2);
        }
    }

    private IEnumerator<Wait> Animate((Node Card, CardPosition Position)[] placedCards, SpecialHand hand)
    {
        const double CardDelaySeconds = 0.025, FlySeconds = 0.24, WinEffectTime = 0.525, NameTime = 0.9;
        foreach (Node part in (Node[])[dragonHead, dragonTail, announcement, titleRibbon])
        {
            part.Active = false;
        }

        dragonHead.Rotation = -6;
        for (int i = 0; i < placedCards.Length; i++)
        {
            (Node card, CardPosition position) = placedCards[i];
            card.MoveInto(cards, keepCanvasPosition: false);
            card.FlyTo(position, FlySeconds, i * CardDelaySeconds);
            card.Get<CardView>().GlowTo(hand.HasGlow ? 1 : 0);
            card.Get<CardView>().ShadeTo(0);
        }

        yield return WinEffectTime;
        winEffect.Show(0, 0.45, 1.3, 1.8, 2.7, 3.2);
        Grow(announcement, 0.5f, 0.5).With(Ease.BackOut);
        if (hand.IsFullStraight)
        {
            Grow(dragonHead, 0.3f, 0.3).With(Ease.BackOut);
            Grow(dragonTail, 0.3f, 0.3).With(Ease.BackOut);
            foreach ((Node card, CardPosition position) in placedCards)
            {
                dragonFins.Add(MakeDragonFin(position));
            }
        }

        yield return NameTime - WinEffectTime;
        float width = hand.Name.Length > 12 ? 640 : 460;
        float height = width * 140 / 600;
        titleRibbon.Box = OnCanvas(853 - width / 2, 465 - 0.44f * height, width, height);
        title.Node.Box = InParent(0, 0, width, 0.88f * height);
        title.Text = hand.Name;
        Grow(titleRibbon, 0.3f, 0.35).With(Ease.BackOut);

        yield return 0.1;
        for (int i = 0; i < placedCards.Length; i++)
        {
            AnimateWave(placedCards[i].Card, i);
            if (hand.IsFullStraight)
            {
                AnimateWave(dragonFins.Children[i], i);
            }
        }

        dragonHead.RotateTo(-2, 1.2).With(Ease.QuadInOut, loops: -1, backAndForth: true);
    }

    private static Tween Grow(Node part, float startScale, double seconds)
    {
        part.Active = true;
        part.Scale = new(startScale);
        return part.ScaleTo(1, seconds);
    }

    // Moves the cards up and down, one after the other, so that a wave runs from the tail to the head.
    private static void AnimateWave(Node part, int index) =>
        part.Animate("wave", 0, MathF.Tau, 2.4, t => part.DrawOffset = new(0, 10 * MathF.Sin(t)))
            .With(Ease.Linear, delay: index * 0.12, loops: -1);

    private static Node MakeDragonFin(CardPosition cardPosition)
    {
        const float Width = 134, Height = 86, AboveCard = 56;
        Vector2 uprightOffset = new(0, SpecialHand.CardHeight / 2 + AboveCard - Height / 2);
        Vector2 offset = Vector2.Transform(uprightOffset, Matrix3x2.CreateRotation(cardPosition.Tilt * MathF.PI / 180));
        Node fin = new("fin", InParent(0, 0, Width, Height), new Picture("table/dragon-fin")) { Rotation = cardPosition.Tilt };
        fin.AnchorMin = Vector2.Zero;
        fin.AnchorMax = Vector2.Zero;
        fin.Position = cardPosition.Centre + offset;
        return fin;
    }

    /// <summary>Moves the cards back to the winner's seat and shows the other hands again. Only the light on the table remains.</summary>
    public void ReturnCards()
    {
        if (winner is not var (slot, specialHand))
        {
            return;
        }

        winner = null;
        showRoutine?.Stop();
        if (hands.Of(slot) is { } winningHand) // the winner may have left
        {
            int[] codes = hands.CardsOf(slot);
            winningHand.ReceiveCards(codes, [.. codes.Select(code => FindCard(code)?.GetCardPosition())]);
            winningHand.ShowGoldEdges();
            winningHand.Tags.ShowSpecialHand(specialHand.Name);
            cards.DestroyChildren();
            dragonTail.Active = false; // the open end of the tail would be visible without the first card
            dragonFins.DestroyChildren(); // the fins would lie in front of the returning cards
        }

        Node.FadeFromTable();
        foreach (SeatHand hand in hands.All)
        {
            hand.Node.FadeTo(1, 0.2);
        }
    }

    private Node? FindCard(int code) => cards.Children.FirstOrDefault(card => card.Get<CardView>().Code == code);

    /// <summary>Hides the texts when the results appear. The cards return to their seat, unless they are already in front of it.</summary>
    public void MakeRoomForResults()
    {
        announcement.FadeTo(0, 0.2);
        titleRibbon.FadeTo(0, 0.2);
        if (winner is { } shown && hands.Of(shown.Slot) != hands.Own)
        {
            ReturnCards();
        }
    }

    public void Clear()
    {
        winner = null;
        showRoutine?.Stop();
        Node.FadeFromTable();
        winEffect.Hide();
    }
}

using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>
/// Shows a special hand, which wins without a comparison, in the middle of the lit table. A straight of thirteen cards becomes a dragon.
/// </summary>
internal sealed class SpecialHandEffect(WinEffect winEffect) : Component
{
    private const float CardWidth = 140, CardHeight = 196;
    private static readonly (float Y, float Tilt)[] dragonCardLayout =
    [
        (705, -14), (681, -10), (670, -1), (677, 8), (700, 14), (728, 14), (752, 9),
        (762, 0), (754, -9), (731, -14), (702, -14), (679, -9), (670, 0),
    ];
    private Node cards = null!, dragonFins = null!, dragonHead = null!, dragonTail = null!, announcement = null!, titleRibbon = null!;
    private Label title = null!;
    private Routine? showRoutine;

    public static Node MakeNode(WinEffect winEffect)
    {
        SpecialHandEffect effect = new(winEffect);
        return new Node("special hand", FillParent, effect,
            new Node("tail", AroundPointOnCanvas(228, 700, 98), new Picture("table/dragon-tail")).AssignTo(out effect.dragonTail),
            new Node("fins", FillParent).AssignTo(out effect.dragonFins),
            new Node("dragon", FillParent).AssignTo(out effect.cards),
            new Node("head", OnCanvas(1518 - 173, 662 - 158, 346, 316), new Picture("table/dragon-head")).AssignTo(out effect.dragonHead),
            Ui.Text("words", TextPosition.Centre(853, 398), "THẮNG TRẮNG", TableLook.Countdown.WithSize(110))
                .AssignTo(out effect.announcement),
            new Node("ribbon", FillParent,
                new Picture("effects/ribbon"),
                new Node("title", FillParent, new Label("", TextStyles.WindowTitle.WithSize(36)).AssignTo(out effect.title)))
                .AssignTo(out effect.titleRibbon))
            .Hidden();
    }

    public string Title => title.Text;

    /// <param name="hand">The winner's hand. Its cards move to this effect.</param>
    /// <param name="cardCodes">The codes of the cards.</param>
    /// <param name="handCode">The server's name of the special hand.</param>
    /// <param name="handName">The name that players see.</param>
    public void Show(SeatHand hand, IReadOnlyList<int> cardCodes, string handCode, string handName)
    {
        cards.DestroyChildren();
        dragonFins.DestroyChildren();
        announcement.Alpha = titleRibbon.Alpha = 1;
        Node.ShowImmediately();
        showRoutine?.Stop();
        (Node, CardPosition)[] placedCards = [.. ArrangeCards(hand.ReleaseCards(cardCodes), handCode)];
        showRoutine = UntilDisabled.Run(Animate(placedCards, IsFullStraight(handCode), handCode != "FullStraight", handName));
    }

    private IEnumerator<Wait> Animate((Node Card, CardPosition Position)[] placedCards, bool isStraight, bool isGlowing, string handName)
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
            card.Get<CardView>().GlowTo(isGlowing ? 1 : 0);
            card.Get<CardView>().ShadeTo(0);
        }

        yield return WinEffectTime;
        winEffect.Show(0, 0.45, 1.3, 1.8, 2.7, 3.2);
        Grow(announcement, 0.5f, 0.5).With(Ease.BackOut);
        if (isStraight)
        {
            Grow(dragonHead, 0.3f, 0.3).With(Ease.BackOut);
            Grow(dragonTail, 0.3f, 0.3).With(Ease.BackOut);
            foreach ((Node card, CardPosition position) in placedCards)
            {
                dragonFins.Add(MakeDragonFin(position));
            }
        }

        yield return NameTime - WinEffectTime;
        float width = handName.Length > 12 ? 640 : 460;
        float height = width * 140 / 600;
        titleRibbon.Box = OnCanvas(853 - width / 2, 465 - 0.44f * height, width, height);
        title.Node.Box = InParent(0, 0, width, 0.88f * height);
        title.Text = handName;
        Grow(titleRibbon, 0.3f, 0.35).With(Ease.BackOut);

        yield return 0.1;
        for (int i = 0; i < placedCards.Length; i++)
        {
            AnimateWave(placedCards[i].Card, i);
            if (isStraight)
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
        Vector2 uprightOffset = new(0, CardHeight / 2 + AboveCard - Height / 2);
        Vector2 offset = Vector2.Transform(uprightOffset, Matrix3x2.CreateRotation(cardPosition.Tilt * MathF.PI / 180));
        Node fin = new("fin", InParent(0, 0, Width, Height), new Picture("table/dragon-fin")) { Rotation = cardPosition.Tilt };
        fin.AnchorMin = Vector2.Zero;
        fin.AnchorMax = Vector2.Zero;
        fin.Position = cardPosition.Centre + offset;
        return fin;
    }

    /// <summary>Hides the texts, but leaves the cards where they are.</summary>
    public void HideTitle()
    {
        announcement.FadeTo(0, 0.2);
        titleRibbon.FadeTo(0, 0.2);
    }

    /// <summary>
    /// Moves the cards back to the winner's seat, unless the winner has left, and ends the effect. Only the light on the table remains.
    /// </summary>
    public void MoveCardsBackToSeat(SeatHand? winner, IReadOnlyList<int> cardCodes)
    {
        showRoutine?.Stop();
        if (winner != null)
        {
            ILookup<int, CardPosition> lastPositions = cards.Children.ToLookup(GetCode, static card => card.GetCardPosition());
            winner.ReceiveCards(cardCodes, i => lastPositions[cardCodes[i]].Append(winner.Layout[i]).First());
            winner.ShowGoldEdges();
            cards.DestroyChildren();
            dragonTail.Active = false; // the open end of the tail would be visible without the first card
        }

        Node.FadeFromTable();
    }

    public void Clear()
    {
        showRoutine?.Stop();
        Node.FadeFromTable();
        winEffect.Hide();
    }

    // ---- card positions

    private static IEnumerable<(Node, CardPosition)> ArrangeCards(IReadOnlyList<Node> hand, string handCode)
    {
        const float Scale = CardWidth / 100, CardSpacing = 76, GroupSpacing = 28, DragonLeft = 314, DragonCardSpacing = 88;
        if (IsFullStraight(handCode))
        {
            return hand.OrderBy(card => (GetCode(card) + 12) % 13) // from the two to the ace
                .Select((card, i) =>
                {
                    Vector2 centre = new(DragonLeft + i * DragonCardSpacing, Host.CanvasHeight - dragonCardLayout[i].Y);
                    return (card, new CardPosition(centre, Scale, -dragonCardLayout[i].Tilt));
                });
        }

        (IEnumerable<Node> cards, int[] groups) = handCode switch
        {
            "SixPair" => (OrderByPairs(hand), [2, 2, 2, 2, 2, 2, 1]),
            "FivePairAndATriple" => (OrderByPairs(hand), [2, 2, 2, 2, 2, 3]),
            _ => (
                hand.Take(HandRows.CardRangeOf(0)).Concat(hand.Take(HandRows.CardRangeOf(1))).Concat(hand.Take(HandRows.CardRangeOf(2))),
                new[] { 5, 5, 3 }),
        };
        float[] gaps = [.. groups.SelectMany((size, group) => Enumerable.Repeat(group * GroupSpacing, size))];
        float left = 853 - ((hand.Count - 1) * CardSpacing + gaps[^1]) / 2;
        return cards.Select((card, i) => (card, new CardPosition(new(left + i * CardSpacing + gaps[i], Host.CanvasHeight - 716), Scale)));
    }

    private static bool IsFullStraight(string handCode) => handCode.StartsWith("FullStraight", StringComparison.Ordinal);
    private static int GetCode(Node card) => card.Get<CardView>().Code;

    // The group with an odd number of cards comes last.
    private static IEnumerable<Node> OrderByPairs(IReadOnlyList<Node> hand) =>
        hand.GroupBy(card => GetCode(card) % 13).OrderBy(rank => rank.Count() % 2).ThenBy(rank => rank.Key).SelectMany(rank => rank);
}

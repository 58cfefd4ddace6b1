using System.Numerics;
using Korval.CardTable;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>
/// The effect for a full hand ("Ù"), which wins at once: its melds open like fans, and a drum on the table is struck.
/// </summary>
internal sealed class FullHandEffect : Component
{
    /// <summary>The duration of the effect. All other cards are hidden meanwhile.</summary>
    public const double TotalSeconds = 2.5;

    private const double MeldIntervalSeconds = 0.125, MeldOpenSeconds = 0.24, TitleDropSeconds = 0.825, TitleLeaveSeconds = 1;
    private const double DrumstickSwingStartTime = 0.46, DrumStrikeTime = 0.56, TitleLeaveStartTime = 1.5;
    private static readonly Vector2 titlePosition = new(853, 448), drumstickPosition = new(742, 686);
    private readonly List<Node> cards = [];
    private Node drum = null!, firstRing = null!, secondRing = null!, title = null!, drumstick = null!, strikeFlash = null!;
    private CardGlow cardGlow = null!;
    private WinEffect winEffect = null!;
    private Routine? showRoutine;

    public Node MakeNode() => new("full hand", FillParent, this,
        CardGlow.MakeNode("fan light", CardGlow.GoldPicture).AssignTo(out cardGlow),
        Ui.Picture("letter", OnCanvas(683, 357, 340, 310), "table/u").Hidden().AssignTo(out title),
        // The pivot of the drumstick is the end at which it is held.
        new Node("stick", OnCanvas(723, 257.5f, 214, 121), new Picture("table/u-stick")) { Pivot = new(0.09f, 0.86f) }
            .Hidden()
            .AssignTo(out drumstick),
        Ui.Picture("blow", OnCanvas(738, 206, 300, 160), "table/strike").Hidden().AssignTo(out strikeFlash));

    /// <summary>Creates the light and the drum, which lie behind the cards of the table.</summary>
    public Node[] MakeTableNodes() =>
    [
        WinEffect.MakeNode().AssignTo(out winEffect),
        Ui.Group("drum", FillParent,
            Ui.Picture("lit", AroundPointOnCanvas(853, 420, 380), "table/drum-lit"),
            MakeRing("ring0", 220, 9, 0.9f).AssignTo(out firstRing),
            MakeRing("ring1", 258, 5, 0.45f).AssignTo(out secondRing)).Hidden().AssignTo(out drum),
    ];

    private static Node MakeRing(string name, float radius, float width, float alpha)
    {
        Surface ring = new(SKColors.Transparent, 999) { Line = Palette.Gold1.Fade(alpha), LineWidth = width };
        return new(name, AroundPointOnCanvas(853, 420, radius), new DrawingView(ring));
    }

    /// <param name="melds">The cards of each meld.</param>
    /// <param name="getStartPosition">Returns the position from which a card flies in.</param>
    /// <param name="turnsFaceUp">Whether the cards were face down and turn over in flight.</param>
    /// <param name="winner">The winner's seat, whose status tag shows "Ù" at the end.</param>
    /// <param name="onEnded">
    /// Called with a function that returns the last position of each card, so that the table can show its own cards there.
    /// </param>
    public void Show(
        IReadOnlyList<int[]> melds, Func<int, CardPosition> getStartPosition, bool turnsFaceUp, Seat winner,
        Action<Func<int, CardPosition>> onEnded)
    {
        Clear();
        showRoutine = UntilDestroyed.Run(Play());

        IEnumerator<Wait> Play()
        {
            FanOutMelds(melds, getStartPosition, turnsFaceUp);
            ShowPart(title, titlePosition);
            title.Alpha = 0;
            title.FadeTo(1, 0.3);
            title.DropOntoScreen(10, TitleDropSeconds, bounce: 0.15f);

            yield return DrumstickSwingStartTime;
            ShowPart(drumstick, drumstickPosition);
            drumstick.Rotation = 60;
            drumstick.RotateTo(0, DrumStrikeTime - DrumstickSwingStartTime).With(Ease.QuadIn);

            yield return DrumStrikeTime - DrumstickSwingStartTime;
            winEffect.Show(0.5, 1.06);
            winner.ShowWinEffects();
            LightUpDrum();
            ShowPart(strikeFlash, strikeFlash.CanvasPosition);
            strikeFlash.FadeOut(0.1).With(delay: 0.1);

            yield return TitleLeaveStartTime - DrumStrikeTime;
            foreach (Node part in (Node[])[title, drumstick])
            {
                part.MoveOnCanvasTo(winner.StatusTag.Node.CanvasPosition, TitleLeaveSeconds).With(Ease.QuadInOut);
                part.ScaleTo(0.12f, TitleLeaveSeconds).With(Ease.QuadInOut);
            }

            yield return TitleLeaveSeconds;
            Dictionary<int, CardPosition> positions = cards.ToDictionary(card => card.Get<CardView>().Code, card => card.GetCardPosition());
            cards.ForEach(static card => card.Destroy()); // onEnded replaces them
            cards.Clear();
            Clear();
            winner.StatusTag.Show("Ù", TagColour.Gold);
            onEnded(card => positions[card]);
        }
    }

    private static void ShowPart(Node part, Vector2 position)
    {
        part.Active = true;
        part.Alpha = 1;
        part.Scale = new(1);
        part.CanvasPosition = position;
    }

    private void LightUpDrum()
    {
        drum.Active = true;
        drum.Alpha = 0;
        drum.FadeTo(1, 0.2);
        foreach ((Node ring, float radius, double delay) in ((Node, float, double)[])[(firstRing, 220, 0), (secondRing, 258, 0.12)])
        {
            ring.Scale = new(190 / radius);
            ring.Alpha = 1;
            ring.ScaleTo(276 / radius, 0.6).With(Ease.CubicOut, delay);
            ring.FadeTo(0, 0.6).With(Ease.QuadIn, delay);
        }
    }

    // Places the melds side by side at the bottom of the table.
    private void FanOutMelds(IReadOnlyList<int[]> melds, Func<int, CardPosition> getStartPosition, bool turnsFaceUp)
    {
        const float MeldSpacing = 30, CentreX = 853;
        float left = CentreX - (melds.Sum(meld => FanLayout.WidthOf(meld.Length)) + MeldSpacing * (melds.Count - 1)) / 2;
        foreach ((int meldIndex, int[] meld) in melds.Index())
        {
            float width = FanLayout.WidthOf(meld.Length);
            for (int i = 0; i < meld.Length; i++)
            {
                Node card = CardView.MakeNode(meld[i], getStartPosition(meld[i]));
                Node.Add(card);
                cards.Add(card);
                card.SiblingIndex = cards.Count; // in front of the glow, but behind the letter "Ù" and the picture of a drumstick
                CardPosition fanPosition = FanLayout.PositionOf(i, meld.Length, left + width / 2);
                card.FlyTo(fanPosition, MeldOpenSeconds, meldIndex * MeldIntervalSeconds).With(Ease.BackOut);
                if (turnsFaceUp)
                {
                    card.TurnFaceUp(meldIndex * MeldIntervalSeconds);
                }
            }

            left += width + MeldSpacing;
        }

        cardGlow.Show(cards);
    }

    public void Clear()
    {
        showRoutine?.Stop();
        cards.ForEach(static card => card.FadeAndDestroy());
        cards.Clear();
        winEffect.Hide();
        drum.FadeOut(0.2);
        title.Active = drumstick.Active = strikeFlash.Active = false;
    }

    /// <summary>The positions of cards that are held like a fan: the middle card is upright, the outer ones are tilted and lower.</summary>
    private static class FanLayout
    {
        private const float CardSpacing = 74, CardWidth = 146, CardHeight = 204;

        private static float GetTiltBetweenCards(int cardCount) => Math.Min(8, 32f / cardCount);

        public static float WidthOf(int cardCount)
        {
            (float sin, float cos) = MathF.SinCos(GetTiltBetweenCards(cardCount) * (cardCount - 1) / 2 * MathF.PI / 180);
            return (cardCount - 1) * CardSpacing + CardWidth * cos + CardHeight * sin;
        }

        public static CardPosition PositionOf(int cardIndex, int cardCount, float centreX)
        {
            const float UprightCardY = 800;
            float offset = cardIndex - (cardCount - 1) / 2f;
            float tilt = GetTiltBetweenCards(cardCount) * offset;
            float offsetY = CardSpacing * offset * MathF.Tan(tilt / 2 * MathF.PI / 180);
            Vector2 centre = new(centreX + CardSpacing * offset, Host.CanvasHeight - UprightCardY - offsetY);
            return new(centre, CardWidth / CardDeck.Standard.CardWidth, -tilt);
        }
    }
}

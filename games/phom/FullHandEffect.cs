using System.Numerics;
using Korval.CardTable;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>"Ù": all cards lie in melds. They open like fans, and the drum of the table is struck.</summary>
internal sealed class FullHandEffect : Component
{
    /// <summary>How long it has the table for itself.</summary>
    public const double TotalSeconds = 2.5;

    private const double MeldDelaySeconds = 0.125, MeldOpenSeconds = 0.24, LetterLandSeconds = 0.825, LetterLeaveTime = 1.5, DrumstickSwingTime = 0.46, StrikeTime = 0.56, LetterLeaveSeconds = 1;
    private static readonly Vector2 letterPosition = new(853, 448), drumstickPosition = new(742, 686);
    private readonly List<Node> cards = [];
    private Node drum = null!, firstRing = null!, secondRing = null!, letter = null!, drumstick = null!, strikeFlash = null!;
    private CardGlow light = null!;
    private Routine? showRoutine;

    /// <summary>Filled in by the look of the table.</summary>
    internal WinEffect winEffect = null!;

    public Node Make() => new("full hand", FillParent, this,
        CardGlow.Make("fan light", CardGlow.GoldPicture).AssignTo(out light),
        Ui.Picture("letter", On(683, 357, 340, 310), "table/u").Hidden().AssignTo(out letter),
        new Node("stick", On(723, 257.5f, 214, 121), new Picture("table/u-stick")) { Pivot = new(0.09f, 0.86f) }.Hidden().AssignTo(out drumstick), // the hand that holds it
        Ui.Picture("blow", On(738, 206, 300, 160), "table/strike").Hidden().AssignTo(out strikeFlash));

    /// <summary>Belongs behind the cards of the table.</summary>
    public Node MakeDrum() => Ui.Group("drum", FillParent,
        Ui.Picture("lit", AroundPointOnCanvas(853, 420, 380), "table/drum-lit"),
        Ring("ring0", 220, 9, 0.9f).AssignTo(out firstRing),
        Ring("ring1", 258, 5, 0.45f).AssignTo(out secondRing)).Hidden().AssignTo(out drum);

    private static Node Ring(string name, float radius, float width, float strength) =>
        new(name, AroundPointOnCanvas(853, 420, radius), new DrawingView(new Surface(SKColors.Transparent, 999) { Line = Palette.Gold1.Fade(strength), LineWidth = width }));

    /// <param name="melds">The cards of each.</param>
    /// <param name="from">Where a card was seen before.</param>
    /// <param name="turnOver">Nobody could see them.</param>
    /// <param name="winner">His seat gets the word in the end.</param>
    /// <param name="onEnded">Gets the place of each card; they lie on the table from then on.</param>
    public void Show(IReadOnlyList<int[]> melds, Func<int, CardPosition> from, bool turnOver, Seat winner, Action<Func<int, CardPosition>> onEnded)
    {
        Clear();
        showRoutine = UntilDestroyed.Run(Play(melds, from, turnOver, winner, onEnded));
    }

    private IEnumerator<Wait> Play(IReadOnlyList<int[]> melds, Func<int, CardPosition> from, bool turnOver, Seat winner, Action<Func<int, CardPosition>> onEnded)
    {
        OpenFans(melds, from, turnOver);
        ShowPart(letter, 1, letterPosition);
        letter.Alpha = 0;
        letter.FadeTo(1, 0.3);
        letter.DropFromZoom(10, LetterLandSeconds, bounce: 0.15f);

        yield return DrumstickSwingTime;
        ShowPart(drumstick, 1, drumstickPosition);
        drumstick.Rotation = 60;
        drumstick.RotateTo(0, StrikeTime - DrumstickSwingTime).With(Ease.QuadIn);

        yield return StrikeTime - DrumstickSwingTime;
        winEffect.Show(0.5, 1.06);
        winner.Celebrate();
        LightDrum();
        ShowPart(strikeFlash, 1, strikeFlash.CanvasPosition);
        strikeFlash.FadeOut(0.1).With(delay: 0.1);

        yield return LetterLeaveTime - StrikeTime;
        foreach (Node part in (Node[])[letter, drumstick])
        {
            part.MoveOnCanvasTo(winner.StatusTag.Node.CanvasPosition, LetterLeaveSeconds).With(Ease.QuadInOut);
            part.ScaleTo(0.12f, LetterLeaveSeconds).With(Ease.QuadInOut);
        }

        yield return LetterLeaveSeconds;
        Dictionary<int, CardPosition> places = cards.ToDictionary(card => card.Get<CardView>().Code, card => card.GetCardPosition());
        cards.ForEach(static card => card.Destroy()); // others take their places
        cards.Clear();
        Clear();
        winner.StatusTag.Show("Ù", TagColour.Gold);
        onEnded(card => places[card]);
    }

    private static void ShowPart(Node part, float scale, Vector2 position) => (part.Active, part.Alpha, part.Scale, part.CanvasPosition) = (true, 1, new(scale), position);

    private void LightDrum()
    {
        (drum.Active, drum.Alpha) = (true, 0);
        drum.FadeTo(1, 0.2);
        foreach ((Node ring, float radius, double delay) in ((Node, float, double)[])[(firstRing, 220, 0), (secondRing, 258, 0.12)])
        {
            (ring.Scale, ring.Alpha) = (new(190 / radius), 1);
            ring.ScaleTo(276 / radius, 0.6).With(Ease.CubicOut, delay);
            ring.FadeTo(0, 0.6).With(Ease.QuadIn, delay);
        }
    }

    // Side by side, 30 between them, round the middle of the table.
    private void OpenFans(IReadOnlyList<int[]> melds, Func<int, CardPosition> from, bool turnOver)
    {
        const float Between = 30, Middle = 853;
        float left = Middle - (melds.Sum(meld => FanLayout.WidthOf(meld.Length)) + Between * (melds.Count - 1)) / 2;
        foreach ((int number, int[] meld) in melds.Index())
        {
            float width = FanLayout.WidthOf(meld.Length);
            for (int i = 0; i < meld.Length; i++)
            {
                Node card = CardView.Make(meld[i], from(meld[i]));
                Node.Add(card);
                cards.Add(card);
                card.Index = cards.Count; // over their light, behind letter and stick
                card.FlyTo(FanLayout.PositionOf(i, meld.Length, left + width / 2), MeldOpenSeconds, number * MeldDelaySeconds).With(Ease.BackOut);
                if (turnOver)
                {
                    card.TurnFaceUp(number * MeldDelaySeconds);
                }
            }

            left += width + Between;
        }

        light.Show(cards);
    }

    public void Clear()
    {
        showRoutine?.Stop();
        foreach (Node card in cards)
        {
            card.FadeAndDestroy();
        }

        cards.Clear();
        winEffect.Hide();
        drum.FadeOut(0.2);
        letter.Active = drumstick.Active = strikeFlash.Active = false;
    }

    /// <summary>Cards in a hand: the middle one upright, the outer ones turned and lower.</summary>
    private static class FanLayout
    {
        private const float CardSpacing = 74, CardWidth = 146, CardHeight = 204;

        private static float GetTiltStep(int count) => Math.Min(8, 32f / count);

        public static float WidthOf(int count)
        {
            (float sin, float cos) = MathF.SinCos(GetTiltStep(count) * (count - 1) / 2 * MathF.PI / 180);
            return (count - 1) * CardSpacing + CardWidth * cos + CardHeight * sin;
        }

        public static CardPosition PositionOf(int index, int count, float centreX)
        {
            const float Upright = 800;
            float off = index - (count - 1) / 2f, turn = GetTiltStep(count) * off;
            float lower = CardSpacing * off * MathF.Tan(turn / 2 * MathF.PI / 180);
            return new(new(centreX + CardSpacing * off, Host.CanvasHeight - Upright - lower), CardWidth / CardDeck.Standard.CardWidth, -turn);
        }
    }
}

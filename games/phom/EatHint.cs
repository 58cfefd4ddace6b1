using System.Numerics;
using Korval.CardTable;
using SkiaSharp;

namespace Korval.Games.Phom;

/// <summary>A discard that can be eaten lifts, and lights run from it to the cards that wait for it.</summary>
internal sealed class EatHint : Component
{
    private const int LightCount = 9;
    private const double LiftSeconds = 0.24, HandHintTime = 0.15, LightsStartTime = 0.3, LightTravelSeconds = 1.2;
    private const float LiftedScale = 1.5f, LiftedTilt = 4;
    private static readonly Vector2 liftOffset = new(12, 8);
    private static readonly SKColor colour = SKColor.Parse("#FFF6D0");

    // Filled in by the look.
    internal OwnHand hand = null!;
    internal Node glow = null!; // behind the discards

    private CardRow? row;
    private Routine? showRoutine;
    private Vector2 from, to; // from the upper left corner
    private double startTime = double.MaxValue;

    /// <param name="discards">The last card of this row can be eaten.</param>
    /// <param name="matchingCards">The cards of the hand that make a meld with it.</param>
    public void Show(CardRow discards, IReadOnlyCollection<int> matchingCards)
    {
        Hide();
        row = discards;
        showRoutine = UntilDestroyed.Run(PlayHint(discards.Cards[^1], discards.Layout(discards.Count - 1, discards.Count), matchingCards));
    }

    private IEnumerator<Wait> PlayHint(Node card, CardPosition basePosition, IReadOnlyCollection<int> matchingCards)
    {
        CardPosition lifted = new(basePosition.Centre + liftOffset, basePosition.Scale * LiftedScale, LiftedTilt);
        card.BringToFront();
        card.Get<CardView>().GlowTo(1);
        card.FlyTo(lifted, LiftSeconds).With(Ease.BackOut);
        glow.CanvasPosition = lifted.Centre;
        (glow.Active, glow.Alpha) = (true, 0);
        glow.FadeTo(0.6f, LiftSeconds);

        yield return HandHintTime;
        hand.ShowHints(matchingCards);

        yield return LightsStartTime - HandHintTime;
        const float HalfCard = 70, AboveTheHand = 690;
        float middle = hand.Cards.Index().Where(card => matchingCards.Contains(card.Item.Code)).Average(card => hand.Layout(card.Index, hand.Cards.Count).Centre.X);
        from = new(lifted.Centre.X, Host.CanvasHeight - lifted.Centre.Y + HalfCard * lifted.Scale + 8);
        to = new(middle - 20, AboveTheHand);
        startTime = Host.Now;
    }

    public void Hide()
    {
        if (row == null)
        {
            return;
        }

        showRoutine?.Stop();
        startTime = double.MaxValue;
        hand.ShowHints([]);
        glow.FadeOut(AnimationSeconds.SelectCard);
        if (row.IsFirstInFront && row.Count > 0)
        {
            row.Cards[^1].SendToBack();
        }

        row.RemoveHighlight();
        row = null;
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        double time = Host.Now - startTime;
        for (int i = 0; i < LightCount && time >= 0; i++)
        {
            float way = (float)((time / LightTravelSeconds + (double)i / LightCount) % 1);
            Vector2 bend = Vector2.Lerp(from, to, 0.5f) + new Vector2(0.12f, -0.12f) * (to - from).Length();
            Vector2 at = Vector2.Lerp(Vector2.Lerp(from, bend, way), Vector2.Lerp(bend, to, way), way);
            float radius = 4 + 3 * way, strength = alpha * Math.Min(1, Math.Min(way, 1 - way) * 8) * Math.Min(1, (float)time * 4);
            Paint paint = painter.Paint;
            paint.Color = Palette.Gold2.Fade(0.35f * strength);
            painter.Canvas.DrawCircle(at.X, at.Y, 2.2f * radius, paint);
            paint.Color = Palette.Gold2.Fade(0.5f * strength);
            painter.Canvas.DrawCircle(at.X, at.Y, 1.5f * radius, paint);
            paint.Color = colour.Fade(strength);
            painter.Canvas.DrawCircle(at.X, at.Y, radius, paint);
        }
    }
}

using System.Numerics;
using Korval.CardTable;
using SkiaSharp;

namespace Korval.Games.Phom;

/// <summary>A discard that can be eaten lifts, and lights run from it to the cards that wait for it.</summary>
internal sealed class EatHint : Component
{
    private const int Lights = 9;
    private const double Lifts = 0.24, CardsRise = 0.15, LightsBegin = 0.3, Runs = 1.2;
    private const float Larger = 1.5f, Tilt = 4;
    private static readonly Vector2 rise = new(12, 8);
    private static readonly SKColor colour = SKColor.Parse("#FFF6D0");

    // Filled in by the look.
    internal OwnHand hand = null!;
    internal Node glow = null!; // behind the discards

    private CardRow? row;
    private Routine? showing;
    private Vector2 from, to; // from the upper left corner
    private double began = double.MaxValue;

    /// <param name="discards">The last card of this row can be eaten.</param>
    /// <param name="waiting">The cards of the hand that make a meld with it.</param>
    public void Show(CardRow discards, IReadOnlyCollection<int> waiting)
    {
        Hide();
        row = discards;
        showing = UntilDestroyed.Run(Lift(discards.Cards[^1], discards.Places(discards.Count - 1, discards.Count), waiting));
    }

    private IEnumerator<Wait> Lift(Node card, CardPlace home, IReadOnlyCollection<int> waiting)
    {
        CardPlace lifted = new(home.Middle + rise, home.Scale * Larger, Tilt);
        card.ToFront();
        card.Get<CardView>().GlowTo(1);
        card.FlyTo(lifted, Lifts).With(Ease.BackOut);
        glow.CanvasPosition = lifted.Middle;
        (glow.Active, glow.Alpha) = (true, 0);
        glow.FadeTo(0.6f, Lifts);

        yield return CardsRise;
        hand.Await(waiting);

        yield return LightsBegin - CardsRise;
        const float HalfCard = 70, AboveTheHand = 690;
        float middle = hand.Cards.Index().Where(card => waiting.Contains(card.Item.Code)).Average(card => hand.Places(card.Index, hand.Cards.Count).Middle.X);
        from = new(lifted.Middle.X, Host.CanvasHeight - lifted.Middle.Y + HalfCard * lifted.Scale + 8);
        to = new(middle - 20, AboveTheHand);
        began = Host.Now;
    }

    public void Hide()
    {
        if (row == null)
        {
            return;
        }

        showing?.Stop();
        began = double.MaxValue;
        hand.Await([]);
        glow.FadeAway(Motion.ChooseCard);
        if (row.Behind && row.Count > 0)
        {
            row.Cards[^1].ToBack();
        }

        row.Unlight();
        row = null;
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        double time = Host.Now - began;
        for (int i = 0; i < Lights && time >= 0; i++)
        {
            float way = (float)((time / Runs + (double)i / Lights) % 1);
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

/*
 * Points out a discard that fits cards in the hand. Show starts a routine that lifts the card and
 * its glow, then marks the matching cards, and finally sets lightPath, from which Draw computes
 * the moving lights out of the elapsed time alone. Hide stops the routine wherever it is and
 * undoes these steps; Show calls it first, so at most one hint exists.
 */
using System.Numerics;
using Korval.CardTable;
using SkiaSharp;

namespace Korval.Games.Phom;

/// <summary>
/// Shows that the player can eat a discard, that is, take it for a meld. The discard rises, and lights run from it to the
/// matching cards in the hand.
/// </summary>
internal sealed class EatHint(OwnHand hand) : Component
{
    private const int LightCount = 9;
    /// <summary>
    /// Both start times count from the beginning of the hint, so the routine's second wait is only
    /// 0.3 - 0.15 = 0.15 seconds.
    /// </summary>
    private const double LiftSeconds = 0.24, HandHintStartTime = 0.15, LightsStartTime = 0.3, LightTravelSeconds = 1.2;
    private const float LiftedScale = 1.5f, LiftedTilt = 4;
    private static readonly Vector2 liftOffset = new(12, 8);
    private static readonly SKColor colour = SKColor.Parse("#FFF6D0");

    private Node glow = null!;
    /// <summary>
    /// Not null exactly while a hint is up, which lets Hide be called at other times without
    /// effect.
    /// </summary>
    private CardRow? hintedDiscards;
    private Routine? showRoutine;
    private (Vector2 Start, Vector2 End, double StartTime)? lightPath; // from the top left corner of the canvas; null without lights

    /// <summary>Creates the glow around the discard, which lies under all cards.</summary>
    public Node MakeGlow() => Ui.Picture("eat glow", Box.AroundPointOnCanvas(0, 0, 180), "effects/glow-disc").Hidden().AssignTo(out glow);

    /// <param name="discards">The row whose last card can be eaten.</param>
    /// <param name="matchingCards">The cards in the hand that form a meld with the discard.</param>
    public void Show(CardRow discards, IReadOnlyCollection<int> matchingCards)
    {
        Hide();
        hintedDiscards = discards;
        // Takes the card's place in the row, not its present position, as the base of the lift.
        // The row must not be empty.
        CardPosition discardPosition = discards.Layout(discards.Count - 1, discards.Count);
        showRoutine = UntilDestroyed.Run(AnimateHint(discards.Cards[^1], discardPosition, matchingCards));
    }

    private IEnumerator<Wait> AnimateHint(Node card, CardPosition basePosition, IReadOnlyCollection<int> matchingCards)
    {
        CardPosition liftedPosition = new(basePosition.Centre + liftOffset, basePosition.Scale * LiftedScale, LiftedTilt);
        card.BringToFront();
        card.Get<CardView>().GlowTo(1);
        card.FlyTo(liftedPosition, LiftSeconds).With(Ease.BackOut);
        glow.CanvasPosition = liftedPosition.Centre;
        glow.Active = true;
        glow.Alpha = 0;
        glow.FadeTo(0.6f, LiftSeconds);

        yield return HandHintStartTime;
        hand.ShowHints(matchingCards);

        yield return LightsStartTime - HandHintStartTime;
        const float HalfCardHeight = 70, AboveHandY = 690;
        // The lights aim at the mean x of the matching cards. At least one of them must still be
        // in the hand, as Average throws on an empty sequence.
        float centreX = hand.Cards.Index()
            .Where(card => matchingCards.Contains(card.Item.Code))
            .Average(card => hand.Layout(card.Index, hand.Cards.Count).Centre.X);
        // Card positions count y from the bottom, the light path from the top, hence the
        // subtraction. At a lifted scale of 1.5 the card's lower edge is 70 * 1.5 = 105 below its
        // centre.
        float cardBottom = Host.CanvasHeight - liftedPosition.Centre.Y + HalfCardHeight * liftedPosition.Scale;
        lightPath = (new(liftedPosition.Centre.X, cardBottom + 8), new(centreX - 20, AboveHandY), Host.Now);
    }

    public void Hide()
    {
        if (hintedDiscards == null)
        {
            return;
        }

        // Without this, a routine that is still waiting would mark the cards or set the light path
        // after the hint is gone.
        showRoutine?.Stop();
        lightPath = null;
        hand.ShowHints([]);
        glow.FadeOut(AnimationSeconds.SelectCard);
        // Undoes BringToFront in rows whose first card lies in front. The row may have become
        // empty in the meantime.
        if (hintedDiscards.IsFirstCardInFront && hintedDiscards.Count > 0)
        {
            hintedDiscards.Cards[^1].SendToBack();
        }

        hintedDiscards.RemoveHighlight();
        hintedDiscards = null;
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (lightPath is not var (start, end, startTime))
        {
            return;
        }

        double elapsedSeconds = Host.Now - startTime;
        // Bends the path to the right and upwards by 12% of its length each way, so 60 units for a
        // length of 500.
        Vector2 controlPoint = Vector2.Lerp(start, end, 0.5f) + new Vector2(0.12f, -0.12f) * (end - start).Length();
        for (int i = 0; i < LightCount; i++)
        {
            // Spreads the lights evenly and lets them start over at the end. After 0.6 seconds
            // light 0 is at 0.5, and light 6 at 0.5 + 6 / 9, which wraps to about 0.17.
            float progress = (float)((elapsedSeconds / LightTravelSeconds + (double)i / LightCount) % 1);
            Vector2 lightPosition = Vector2.Lerp(
                Vector2.Lerp(start, controlPoint, progress), Vector2.Lerp(controlPoint, end, progress), progress);
            float radius = 4 + 3 * progress;
            // Fades a light over the first and last eighth of the path, which hides its jump back
            // to the start. All lights together fade in during the first quarter of a second.
            float strength = alpha * Math.Min(1, Math.Min(progress, 1 - progress) * 8) * Math.Min(1, (float)elapsedSeconds * 4);
            Paint paint = painter.NewPaint;
            paint.Color = Palette.Gold2.Fade(0.35f * strength);
            painter.Canvas.DrawCircle(lightPosition.X, lightPosition.Y, 2.2f * radius, paint);
            paint.Color = Palette.Gold2.Fade(0.5f * strength);
            painter.Canvas.DrawCircle(lightPosition.X, lightPosition.Y, 1.5f * radius, paint);
            paint.Color = colour.Fade(strength);
            painter.Canvas.DrawCircle(lightPosition.X, lightPosition.Y, radius, paint);
        }
    }
}

/*
 * Plays the slow reveal of the fifth board card over the poker table.
 * `PokerController.ShowLastCard` calls `Show`, which stops an earlier run and starts `Animate` as
 * a routine. That routine deals a face-down card, lifts its corner in two pictures, flips it and
 * hands its final position back through `onFinished`. The lights made in `MakeNode` stay for the
 * life of the node, while the card is created anew in each run.
 */
using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Poker;

/// <summary>
/// Reveals the last board card slowly if nobody can bet any more: a large face-down card shows one corner before it is turned over.
/// </summary>
internal sealed class LastCardEffect : Component
{
    /// <summary>Seconds from the start of the effect until the card lies on the board.</summary>
    public const double TotalSeconds = 2.5;

    /// <summary>
    /// Y counts up from the bottom here, so this is the same point (1118, 434) around which the
    /// rays and halo are placed from the top.
    /// </summary>
    private static readonly CardPosition revealPosition = new(new(1118, Host.CanvasHeight - 434), 1.86f, -4);
    private Routine? showRoutine;
    private Node rays = null!, halo = null!, cornerGlow = null!;
    private Node? card;

    public static Node MakeNode()
    {
        LastCardEffect effect = new();
        return new("last card", FillParent, effect,
            new Node("rays", AroundPointOnCanvas(1118, 434, 380), LightRays.CreateGolden()).WithAlpha(0).AssignTo(out effect.rays),
            Ui.Picture("halo", AroundPointOnCanvas(1118, 434, 230), "effects/glow-disc").WithAlpha(0).AssignTo(out effect.halo),
            Ui.Picture("below", AroundPointOnCanvas(1177, 542, 115), "effects/glow-disc").WithAlpha(0).AssignTo(out effect.cornerGlow));
    }

    protected override void OnCreated()
    {
        foreach (string picture in (string[])["cards/back-lift-1", "cards/back-lift-2"])
        {
            Host.Pictures.Preload(new ArtDrawing(picture), CardDeck.Standard.CardWidth, CardDeck.Standard.CardHeight, revealPosition.Scale);
        }
    }

    /// <param name="code">The code of the revealed card.</param>
    /// <param name="onFinished">Called at the end with the position of the card, so that the caller can move it to the board.</param>
    public void Show(int code, Action<CardPosition> onFinished)
    {
        Stop();
        showRoutine = UntilDestroyed.Run(Animate(code, onFinished));
    }

    public void Stop()
    {
        // The routine ends before its card is destroyed, so no later step touches that card and
        // `onFinished` is not called.
        showRoutine?.Stop();
        Clear();
    }

    private void Clear()
    {
        card?.Destroy();
        foreach (Node light in Node.Children)
        {
            light.FadeTo(0, 0.2);
        }
    }

    private IEnumerator<Wait> Animate(int code, Action<CardPosition> onFinished)
    {
        // With the first 0.2, the waits add up to 2.15 seconds. They must stay within
        // `TotalSeconds`, for which the caller holds up its queue.
        const double GrowSeconds = 0.45, SuspenseSeconds = 0.4, LiftSeconds = 0.15;
        const double PeekSeconds = 0.35, FlipSeconds = 0.3, VisibleSeconds = 0.3;
        yield return 0.2;
        PlaySound("card_start", SoundChannel.Interface);
        card = CardView.MakeNode(Cards.FaceDownCard, PokerLook.DeckPosition);
        Node.Add(card);
        card.FlyTo(revealPosition, GrowSeconds);
        rays.FadeTo(0.2f, GrowSeconds);
        rays.RotateBy(-30, 4).With(Ease.Linear);
        halo.FadeTo(0.34f, GrowSeconds);
        yield return GrowSeconds;

        card.ZoomTo(1.03f, SuspenseSeconds / 2).Then(() => card.ZoomTo(1, SuspenseSeconds / 2));
        yield return SuspenseSeconds;

        CardView view = card.Get<CardView>();
        Picture liftedPicture = new("cards/back-lift-1");
        Node liftedCard = new("lifted", FillParent, liftedPicture);
        card.Add(liftedCard);
        // The lifted picture is a child of the card and stands in for its back, so the normal view
        // is off until the flip.
        view.Enabled = false;
        cornerGlow.Alpha = 0.9f;
        cornerGlow.Scale = Vector2.Zero;
        cornerGlow.ScaleTo(1, LiftSeconds + PeekSeconds).With(Ease.CubicOut);
        yield return LiftSeconds;
        liftedPicture.Name = "cards/back-lift-2";
        yield return PeekSeconds;

        liftedCard.Destroy();
        cornerGlow.FadeTo(0, FlipSeconds);
        view.Enabled = true;
        // Until this step the card holds only `Cards.FaceDownCard`, so the peek cannot show the
        // real value.
        view.Code = code;
        card.FlipAngle = 180;
        card.FlipTo(0, FlipSeconds).With(Ease.QuadInOut);
        PlaySound("card_drop", SoundChannel.Interface);
        yield return FlipSeconds + VisibleSeconds;

        // Read before `Clear` destroys the card; the caller then adds the board card at this
        // position.
        CardPosition cardPosition = card.GetCardPosition();
        Clear();
        onFinished(cardPosition);
    }
}

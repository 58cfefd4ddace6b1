/*
 * Plays the slow reveal of one card over the poker table. Make builds the faded light effects
 * once, and each Show runs Steps as a routine that creates a card, animates it and destroys it
 * again. At the end the card's last place goes to the landed callback, whose receiver carries on
 * from there. Stop ends the routine early, and landed is then not called.
 */
using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Poker;

/// <summary>
/// The card that decides when nobody can bet any more. It grows out of the deck, lifts a corner, and turns over while all hold
/// their breath.
/// </summary>
internal sealed class LastCard : Component
{
    /// <summary>Until it lies on the board.</summary>
    public const double Seconds = 2.5;

    /// <summary>
    /// The same point as the 1118, 434 of the rays and halo, with Y counted from the opposite edge;
    /// move them together.
    /// </summary>
    private static readonly CardPlace middle = new(new(1118, Host.CanvasHeight - 434), 1.86f, -4);
    private Routine? showing;
    private Node rays = null!, halo = null!, below = null!;
    private Node? card;

    public static Node Make()
    {
        LastCard last = new();
        return new("last card", All, last,
            new Node("rays", OnDisc(1118, 434, 380), Rays.Bright()).Faded(0).As(out last.rays),
            Ui.Picture("halo", OnDisc(1118, 434, 230), "effects/glow-disc").Faded(0).As(out last.halo),
            Ui.Picture("below", OnDisc(1177, 542, 115), "effects/glow-disc").Faded(0).As(out last.below));
    }

    protected override void OnCreated()
    {
        // Prepared at the enlarged scale at which Steps shows them, so both names must match the
        // ones used there.
        foreach (string back in (string[])["cards/back-lift-1", "cards/back-lift-2"])
        {
            Host.Pictures.Prepare(new ArtDrawing(back), CardDeck.Playing.Width, CardDeck.Playing.Height, middle.Scale);
        }
    }

    /// <param name="code">Which card it is.</param>
    /// <param name="landed">Takes it over from where it is seen then.</param>
    public void Show(int code, Action<CardPlace> landed)
    {
        // Only one reveal runs at a time, since the card and lights are shared.
        Stop();
        showing = UntilDestroyed.Run(Steps(code, landed));
    }

    public void Stop()
    {
        showing?.Stop();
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

    private IEnumerator<Wait> Steps(int code, Action<CardPlace> landed)
    {
        // With the first 0.2, the waits add up to 2.15 seconds before landed is called, which
        // leaves 0.35 of Seconds; keep the two in step when changing a duration.
        const double Grows = 0.45, HoldsBreath = 0.4, Lifts = 0.15, Peeks = 0.35, Turns = 0.3, IsSeen = 0.3;
        yield return 0.2;
        PlaySound("card_start", SoundChannel.Interface);
        card = CardView.Make(Cards.Hidden, PokerLook.Deck);
        Node.Add(card);
        card.FlyTo(middle, Grows);
        rays.FadeTo(0.2f, Grows);
        // Takes longer than the 1.95 seconds of waits that remain, so the rays are still turning
        // when Clear fades them.
        rays.RotateBy(-30, 4).With(Ease.Linear);
        halo.FadeTo(0.34f, Grows);
        yield return Grows;

        card.ZoomTo(1.03f, HoldsBreath / 2).Then(() => card.ZoomTo(1, HoldsBreath / 2));
        yield return HoldsBreath;

        CardView view = card.Get<CardView>();
        Picture back = new("cards/back-lift-1");
        Node lifted = new("lifted", All, back);
        card.Add(lifted);
        // The lifted picture stands in for the ordinary back until the card turns.
        view.Enabled = false;
        (below.Alpha, below.Scale) = (0.9f, Vector2.Zero);
        below.ScaleTo(1, Lifts + Peeks).With(Ease.CubicOut);
        yield return Lifts;
        back.Name = "cards/back-lift-2";
        yield return Peeks;

        lifted.Destroy();
        below.FadeTo(0, Turns);
        (view.Enabled, view.Code) = (true, code);
        // Starts half a turn away, so that the turn ends at zero with the face showing.
        card.Turn = 180;
        card.TurnTo(0, Turns).With(Ease.QuadInOut);
        PlaySound("card_drop", SoundChannel.Interface);
        yield return Turns + IsSeen;

        // Read before Clear destroys the card.
        CardPlace seen = card.Place();
        Clear();
        landed(seen);
    }
}

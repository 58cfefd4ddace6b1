using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Poker;

/// <summary>
/// The card that decides when nobody can bet any more. It grows out of the deck, lifts a corner, and turns over while all hold
/// their breath.
/// </summary>
internal sealed class LastCardEffect : Component
{
    /// <summary>Until it lies on the board.</summary>
    public const double TotalSeconds = 2.5;

    private static readonly CardPosition showPosition = new(new(1118, Host.CanvasHeight - 434), 1.86f, -4);
    private Routine? showRoutine;
    private Node rays = null!, halo = null!, cornerGlow = null!;
    private Node? card;

    public static Node Make()
    {
        LastCardEffect last = new();
        return new("last card", FillParent, last,
            new Node("rays", AroundPointOnCanvas(1118, 434, 380), LightRays.CreateGolden()).Faded(0).AssignTo(out last.rays),
            Ui.Picture("halo", AroundPointOnCanvas(1118, 434, 230), "effects/glow-disc").Faded(0).AssignTo(out last.halo),
            Ui.Picture("below", AroundPointOnCanvas(1177, 542, 115), "effects/glow-disc").Faded(0).AssignTo(out last.cornerGlow));
    }

    protected override void OnCreated()
    {
        foreach (string back in (string[])["cards/back-lift-1", "cards/back-lift-2"])
        {
            Host.Pictures.Preload(new ArtDrawing(back), CardDeck.Standard.CardWidth, CardDeck.Standard.CardHeight, showPosition.Scale);
        }
    }

    /// <param name="code">Which card it is.</param>
    /// <param name="onLanded">Takes it over from where it is seen then.</param>
    public void Show(int code, Action<CardPosition> onLanded)
    {
        Stop();
        showRoutine = UntilDestroyed.Run(Animate(code, onLanded));
    }

    public void Stop()
    {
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

    private IEnumerator<Wait> Animate(int code, Action<CardPosition> onLanded)
    {
        const double Grows = 0.45, HoldsBreath = 0.4, Lifts = 0.15, Peeks = 0.35, Turns = 0.3, IsSeen = 0.3;
        yield return 0.2;
        PlaySound("card_start", SoundChannel.Interface);
        card = CardView.Make(Cards.FaceDownCard, PokerLook.DeckPosition);
        Node.Add(card);
        card.FlyTo(showPosition, Grows);
        rays.FadeTo(0.2f, Grows);
        rays.RotateBy(-30, 4).With(Ease.Linear);
        halo.FadeTo(0.34f, Grows);
        yield return Grows;

        card.ZoomTo(1.03f, HoldsBreath / 2).Then(() => card.ZoomTo(1, HoldsBreath / 2));
        yield return HoldsBreath;

        CardView view = card.Get<CardView>();
        Picture back = new("cards/back-lift-1");
        Node lifted = new("lifted", FillParent, back);
        card.Add(lifted);
        view.Enabled = false;
        (cornerGlow.Alpha, cornerGlow.Scale) = (0.9f, Vector2.Zero);
        cornerGlow.ScaleTo(1, Lifts + Peeks).With(Ease.CubicOut);
        yield return Lifts;
        back.Name = "cards/back-lift-2";
        yield return Peeks;

        lifted.Destroy();
        cornerGlow.FadeTo(0, Turns);
        (view.Enabled, view.Code) = (true, code);
        card.FlipAngle = 180;
        card.FlipTo(0, Turns).With(Ease.QuadInOut);
        PlaySound("card_drop", SoundChannel.Interface);
        yield return Turns + IsSeen;

        CardPosition seen = card.GetCardPosition();
        Clear();
        onLanded(seen);
    }
}

using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>
/// The bowl over the dice: shaken, taken away by itself, or lifted by the player's own hand, as slowly as he dares. Once
/// its middle has left the plate the dice are out.
/// </summary>
internal sealed class BowlDragControl : Component, IHitTarget
{
    private const float Radius = 149, MostLean = 9;
    private static readonly Box area = In(400, 88, 300, 300);

    private readonly Node[] ghosts = new Node[2];
    private Node hand = null!, shadow = null!;
    private Vector2 rest;
    private bool mayLift, pulled;

    /// <summary>The hand that holds it, and where that was in the frame before.</summary>
    private Pointer? holder;
    private Vector2 handWas;

    /// <summary>The player has pulled it for the first time.</summary>
    public Action Pulled { get; set; } = static () => { };

    /// <summary>The dice are out: by the hand or by itself.</summary>
    public Action Opened { get; set; } = static () => { };

    /// <summary>From 0 (covers all) to 1 (its middle leaves the plate).</summary>
    public float Gap => Math.Clamp(Vector2.Distance(Node.Position, rest) / (area.Width / 2), 0, 1);

    /// <summary>Its middle, from the corner of the window downwards.</summary>
    public Vector2 Middle => Node.Box.Middle;

    public static Node Make()
    {
        BowlDragControl bowl = new();
        return new Node("bowl", InDisc(550, 232, Radius), bowl,
            Ui.Picture("ghost2", All, "taixiu/bowl").Faded(0).As(out bowl.ghosts[1]),
            Ui.Picture("ghost1", All, "taixiu/bowl").Faded(0).As(out bowl.ghosts[0]),
            Ui.Surface("shadow", InDisc(Radius, Radius + 24, Radius - 20), new Surface(SKColors.Transparent, 999) { Glow = (Palette.Ink.Fade(0.6f), 14) }).Faded(0).As(out bowl.shadow),
            Ui.Picture("picture", All, "taixiu/bowl"),
            Ui.Picture("hand", InDisc(Radius + 44, Radius - 16, 84), "taixiu/hand-open").Hidden().As(out bowl.hand)).Hidden();
    }

    protected override void OnCreated() => rest = Node.Position;

    protected override void OnEnable() => Lie();

    protected override void OnDisable() => Lie();

    private void Lie()
    {
        Node.StopTweensBelow();
        (Node.Position, Node.Rotation, Node.Lift, Node.Zoom, Node.Veil) = (rest, 0, default, 1, 0);
        (mayLift, pulled, holder, hand.Active, shadow.Alpha) = (false, false, null, false, 0);
        Array.ForEach(ghosts, static ghost => ghost.Alpha = 0);
    }

    // ---- by itself

    private const double Falls = 0.25, Dips = 0.08, OneWay = 0.09, Swells = 0.3, Dies = 0.4;
    public const double Shakes = 2;

    /// <param name="plate">Comes with it.</param>
    public void ComeDown(Node plate)
    {
        float size = plate.Zoom;
        (plate.Zoom, plate.Veil) = (1.4f * size, 1);
        plate.VeilTo(0, Falls);
        plate.ZoomTo(size, Falls).With(Ease.QuadIn);
        (Node.Zoom, Node.Veil) = (1.4f, 1);
        Node.VeilTo(0, Falls);
        Node.ZoomTo(1, Falls).With(Ease.QuadIn).Then(() =>
        {
            PlaySound("bet");
            Node.ZoomTo(0.96f, Dips / 2).Then(() => Node.ZoomTo(1, Dips / 2));
        });
    }

    /// <param name="moved">Told how strongly it shakes, from 0 to 1.</param>
    public void Shake(Action<float> moved)
    {
        PlaySound("taxiu_shake");
        Node.Animate("shake", 0, (float)Shakes, Shakes, time =>
        {
            float strength = (float)Math.Clamp(Math.Min(time / Swells, (Shakes - time) / Dies), 0, 1);
            (float swing, float speed) = MathF.SinCos(time / (float)OneWay * MathF.PI);
            (Node.Lift, Node.Rotation) = (new(10 * swing * strength, 0), -6 * swing * strength);
            for (int i = 0; i < ghosts.Length; i++)
            {
                // Behind it, where it has just been.
                (ghosts[i].Lift, ghosts[i].Alpha) = (new((i == 0 ? -17 : -28) * speed * strength, 0), (i == 0 ? 0.4f : 0.28f) * strength * MathF.Abs(speed));
            }

            moved(strength);
        }).With(Ease.Linear);
    }

    public void FlyUp()
    {
        PlaySound("open_bowl");
        (mayLift, holder, hand.Active) = (false, null, false);
        Node.ZoomTo(1.3f, Falls).With(Ease.QuadIn);
        Node.VeilTo(1, Falls).With(Ease.QuadIn).Then(End);
    }

    private void End()
    {
        Node.Active = false;
        Opened();
    }

    // ---- by hand

    /// <summary>From now on the player can lift it.</summary>
    public void Offer() => mayLift = true;

    bool IHitTarget.IsHit(Vector2 at) => Vector2.Distance(at, new(Radius)) <= Radius * 0.92f;

    protected override bool Takes(PointerStep step) => mayLift && step is PointerStep.Enter or PointerStep.Press or PointerStep.DragBegin;

    protected override void OnPointer(PointerStep step, Pointer pointer)
    {
        switch (step)
        {
            case PointerStep.Enter or PointerStep.Leave:
                hand.Active = mayLift && (step == PointerStep.Enter || holder != null);
                break;
            case PointerStep.Press when mayLift:
                (holder, handWas) = (pointer, pointer.Position);
                Grip(true);
                break;
            case PointerStep.Release when holder != null:
                holder = null;
                Grip(false);
                break;
        }
    }

    private void Grip(bool holds)
    {
        hand.Active = true;
        (hand.Get<Picture>().Name, hand.Rotation) = holds ? ("taixiu/hand-hold", 34) : ("taixiu/hand-open", 0);
        Node.ZoomTo(holds ? 1.08f : 1, 0.08);
        shadow.FadeTo(holds ? 1 : 0, 0.08);
    }

    // It follows at once: the player feels each bit of the way.
    protected override void OnUpdate(double seconds)
    {
        if (holder is not { } pointer || pointer.Position == handWas)
        {
            return;
        }

        Node.CanvasPosition += pointer.Position - handWas;
        Node.Rotation = -Math.Clamp((Node.Position.X - rest.X) / (area.Width / 2), -1, 1) * MostLean;
        handWas = pointer.Position;
        if (!pulled)
        {
            pulled = true;
            Pulled();
        }

        Vector2 at = Middle;
        if (at.X < area.X || at.Y < area.Y || at.X > area.X + area.Width || at.Y > area.Y + area.Height)
        {
            FlyOn();
        }
    }

    private void FlyOn()
    {
        PlaySound("open_bowl");
        (mayLift, holder, hand.Active) = (false, null, false);
        Vector2 way = Vector2.Normalize(Node.Position - rest);
        Node.LiftTo(way * 300, Falls).With(Ease.QuadIn);
        Node.RotateBy(way.X < 0 ? 40 : -40, Falls).With(Ease.QuadIn);
        Node.VeilTo(1, Falls).With(Ease.QuadIn).Then(End);
    }
}

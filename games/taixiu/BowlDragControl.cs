using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>
/// The bowl over the dice. After it has been shaken, it flies away by itself, or the player drags it away as slowly as they
/// like. The dice count as revealed when the bowl's centre leaves the plate.
/// </summary>
internal sealed class BowlDragControl : Component, IHitTarget
{
    private const float Radius = 149, MaxLeanDegrees = 9;
    private static readonly Box dragArea = InParent(400, 88, 300, 300);

    private readonly Node[] afterimages = new Node[2];
    private Node handIcon = null!, shadow = null!;
    private Vector2 basePosition;
    private bool canBeLifted, wasDragged;

    /// <summary>The pointer that drags the bowl, and its position in the previous frame.</summary>
    private Pointer? draggingPointer;
    private Vector2 lastPointerPosition;

    /// <summary>Called when the player first moves the bowl in a round.</summary>
    public Action FirstDragStarted { get; set; } = static () => { };

    /// <summary>Called when the bowl has left the plate, whether the player has dragged it or not.</summary>
    public Action Opened { get; set; } = static () => { };

    /// <summary>How far the bowl has been moved: at 0 it covers the plate, at 1 its centre leaves the plate.</summary>
    public float OpenFraction => Math.Clamp(Vector2.Distance(Node.Position, basePosition) / (dragArea.Width / 2), 0, 1);

    /// <summary>The centre of the bowl, relative to the window's top left corner.</summary>
    public Vector2 Centre => Node.Box.Centre;

    public static Node MakeNode()
    {
        BowlDragControl bowl = new();
        return new Node("bowl", AroundPointInParent(550, 232, Radius), bowl,
            Ui.Picture("ghost2", FillParent, "taixiu/bowl").WithAlpha(0).AssignTo(out bowl.afterimages[1]),
            Ui.Picture("ghost1", FillParent, "taixiu/bowl").WithAlpha(0).AssignTo(out bowl.afterimages[0]),
            Ui.Surface("shadow", AroundPointInParent(Radius, Radius + 24, Radius - 20),
                new Surface(SKColors.Transparent, 999) { Glow = (Palette.Ink.Fade(0.6f), 14) })
                .WithAlpha(0).AssignTo(out bowl.shadow),
            Ui.Picture("picture", FillParent, "taixiu/bowl"),
            Ui.Picture("hand", AroundPointInParent(Radius + 44, Radius - 16, 84), "taixiu/hand-open").Hidden().AssignTo(out bowl.handIcon))
            .Hidden();
    }

    protected override void OnCreated() => basePosition = Node.Position;

    protected override void OnEnable() => Reset();

    protected override void OnDisable() => Reset();

    private void Reset()
    {
        Node.StopTweensInSubtree();
        Node.Position = basePosition;
        Node.Rotation = 0;
        Node.DrawOffset = default;
        Node.Zoom = 1;
        Node.Transparency = 0;
        canBeLifted = false;
        wasDragged = false;
        draggingPointer = null;
        handIcon.Active = false;
        shadow.Alpha = 0;
        Array.ForEach(afterimages, static afterimage => afterimage.Alpha = 0);
    }

    // ---- animations

    private const double MoveSeconds = 0.25, DipSeconds = 0.08, SwingSeconds = 0.09, ShakeRiseSeconds = 0.3, ShakeFadeSeconds = 0.4;
    public const double ShakeSeconds = 2;

    /// <param name="plate">The plate, which comes down together with the bowl.</param>
    public void LowerBowlAndPlate(Node plate)
    {
        float plateZoom = plate.Zoom;
        plate.Zoom = 1.4f * plateZoom;
        plate.Transparency = 1;
        plate.AnimateTransparency(0, MoveSeconds);
        plate.ZoomTo(plateZoom, MoveSeconds).With(Ease.QuadIn);
        Node.Zoom = 1.4f;
        Node.Transparency = 1;
        Node.AnimateTransparency(0, MoveSeconds);
        Node.ZoomTo(1, MoveSeconds).With(Ease.QuadIn).Then(() =>
        {
            PlaySound("bet");
            Node.ZoomTo(0.96f, DipSeconds / 2).Then(() => Node.ZoomTo(1, DipSeconds / 2));
        });
    }

    /// <param name="onStrengthChanged">Called in each frame with the strength of the shaking, from 0 to 1.</param>
    public void Shake(Action<float> onStrengthChanged)
    {
        PlaySound("taxiu_shake");
        Node.Animate("shake", 0, (float)ShakeSeconds, ShakeSeconds, time =>
        {
            float strength = (float)Math.Clamp(Math.Min(time / ShakeRiseSeconds, (ShakeSeconds - time) / ShakeFadeSeconds), 0, 1);
            (float swing, float speed) = MathF.SinCos(time / (float)SwingSeconds * MathF.PI);
            Node.DrawOffset = new(10 * swing * strength, 0);
            Node.Rotation = -6 * swing * strength;
            for (int i = 0; i < afterimages.Length; i++)
            {
                // The afterimages lie where the bowl has just been.
                float offsetX = i == 0 ? -17 : -28;
                float alpha = i == 0 ? 0.4f : 0.28f;
                afterimages[i].DrawOffset = new(offsetX * speed * strength, 0);
                afterimages[i].Alpha = alpha * strength * MathF.Abs(speed);
            }

            onStrengthChanged(strength);
        }).With(Ease.Linear);
    }

    public void FlyUp()
    {
        PlaySound("open_bowl");
        canBeLifted = false;
        draggingPointer = null;
        handIcon.Active = false;
        Node.ZoomTo(1.3f, MoveSeconds).With(Ease.QuadIn);
        Node.AnimateTransparency(1, MoveSeconds).With(Ease.QuadIn).Then(FinishOpening);
    }

    private void FinishOpening()
    {
        Node.Active = false;
        Opened();
    }

    // ---- dragging

    public void AllowLifting() => canBeLifted = true;

    bool IHitTarget.IsHit(Vector2 point) => Vector2.Distance(point, new(Radius)) <= Radius * 0.92f;

    protected override bool Accepts(PointerEvent pointerEvent) =>
        canBeLifted && pointerEvent is PointerEvent.Enter or PointerEvent.Press or PointerEvent.DragBegin;

    protected override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        switch (pointerEvent)
        {
            case PointerEvent.Enter or PointerEvent.Leave:
                handIcon.Active = canBeLifted && (pointerEvent == PointerEvent.Enter || draggingPointer != null);
                break;
            case PointerEvent.Press when canBeLifted:
                draggingPointer = pointer;
                lastPointerPosition = pointer.Position;
                ShowGrip(true);
                break;
            case PointerEvent.Release:
                if (pointer.Position != Pointer.Outside)
                {
                    FollowPointer(); // the pointer can have moved since the last frame
                }

                if (draggingPointer != null)
                {
                    draggingPointer = null;
                    ShowGrip(false);
                }

                break;
        }
    }

    private void ShowGrip(bool isHolding)
    {
        handIcon.Active = true;
        (handIcon.Get<Picture>().Name, handIcon.Rotation) = isHolding ? ("taixiu/hand-hold", 34) : ("taixiu/hand-open", 0);
        Node.ZoomTo(isHolding ? 1.08f : 1, 0.08);
        shadow.FadeTo(isHolding ? 1 : 0, 0.08);
    }

    protected override void OnUpdate(double seconds) => FollowPointer();

    // The bowl follows the pointer exactly and without delay, so that the player controls how much of the dice is visible.
    private void FollowPointer()
    {
        if (draggingPointer is not { } pointer || pointer.Position == lastPointerPosition)
        {
            return;
        }

        Node.CanvasPosition += pointer.Position - lastPointerPosition;
        Node.Rotation = -Math.Clamp((Node.Position.X - basePosition.X) / (dragArea.Width / 2), -1, 1) * MaxLeanDegrees;
        lastPointerPosition = pointer.Position;
        if (!wasDragged)
        {
            wasDragged = true;
            FirstDragStarted();
        }

        Vector2 centre = Centre;
        bool isOutsideX = centre.X < dragArea.X || centre.X > dragArea.X + dragArea.Width;
        bool isOutsideY = centre.Y < dragArea.Y || centre.Y > dragArea.Y + dragArea.Height;
        if (isOutsideX || isOutsideY)
        {
            FlyInDragDirection();
        }
    }

    private void FlyInDragDirection()
    {
        PlaySound("open_bowl");
        canBeLifted = false;
        draggingPointer = null;
        handIcon.Active = false;
        Vector2 direction = Vector2.Normalize(Node.Position - basePosition);
        Node.AnimateDrawOffset(direction * 300, MoveSeconds).With(Ease.QuadIn);
        Node.RotateBy(direction.X < 0 ? 40 : -40, MoveSeconds).With(Ease.QuadIn);
        Node.AnimateTransparency(1, MoveSeconds).With(Ease.QuadIn).Then(FinishOpening);
    }
}

/*
 * Draws the states of pressable controls: a button with a lip and a sinking face, a lighter look
 * that rises and shrinks, and the focus ring that both draw last. OnState takes a new state and
 * starts or skips the tweens. Their setters store the progress and shift the node or its content,
 * and Draw reads that progress. Shifts are applied as differences, so each look remembers how much
 * it has already added.
 */
using SkiaSharp;

namespace Korval.Engine.Look;

/// <summary>A button's lip and face in every state. Its other children ("label", "icon") move with the face.</summary>
public sealed class ButtonLook : ControlLook
{
    private static readonly SKColor dark = SKColor.Parse("#1A0A20");
    private static readonly SKColor pale = SKColor.Parse("#A0A8CC");
    private Raster? lip, face, pressedLip;
    /// <summary>
    /// Built together for one colour and one size; Draw renews all three when lip is null or the
    /// box size changes.
    /// </summary>
    private (ButtonLip Lip, ButtonLip PressedLip, ButtonFace Face) drawings;
    private SKSize drawnFor;
    private ControlState state;
    /// <summary>
    /// Progress of the press from 0 (up) to 1 (down), and the value it was last sent towards.
    /// </summary>
    private float down, downTo;
    /// <summary>
    /// The shift that SetDown has already taken from the content's Y.
    /// </summary>
    private float lift;

    public ButtonLook() { }

    public ButtonLook(ButtonColour colour, bool round = false) => (Colour, Round) = (colour, round);

    public ButtonColour Colour
    {
        get;
        set
        {
            field = value;
            (lip, face, pressedLip) = (null, null, null);
        }
    }

    public bool Round { get; set; }

    /// <summary>Moves with the face.</summary>
    private Node? Content => Node.Children.Count > 0 ? Node.Children[0] : null;

    /// <summary>
    /// A height of 50 gives 14; from about 64.3 upwards the cap of 18 applies.
    /// </summary>
    private float Radius(SKRect box) => Round ? box.Height / 2 : Math.Min(18, 0.28f * box.Height);

    private float Depth(SKRect box) => Round ? 0.12f * box.Height / 2 : box.Height < 56 ? 4 : 6;

    protected internal override void OnState(ControlState now, bool atOnce)
    {
        // Disabled and Waiting share the grey drawings, so a change between them keeps the rasters
        // unless it is made at once.
        bool wasOff = state is ControlState.Disabled or ControlState.Waiting, isOff = now is ControlState.Disabled or ControlState.Waiting;
        state = now;
        if (wasOff != isOff || atOnce)
        {
            (lip, face, pressedLip) = (null, null, null);
        }

        if (Content is { } content)
        {
            content.Alpha = now == ControlState.Waiting ? 0 : 1;
            GreyOut(content, now == ControlState.Disabled);
        }

        float to = now == ControlState.Pressed ? 1 : 0;
        if (atOnce)
        {
            Node.StopTweens("press");
            SetDown(to);
        }
        else if (to != downTo)
        {
            // A change such as Hover to Disabled keeps the target at 0 and does not restart the
            // movement.
            Node.Animate("press", () => down, to, to > 0 ? Motion.ButtonDown : Motion.ButtonUp, SetDown)
                .With(to > 0 ? Ease.Linear : Ease.QuadOut);
        }

        downTo = to;
    }

    private static void GreyOut(Node content, bool grey)
    {
        foreach (Label label in content.All<Label>(hiddenToo: true))
        {
            label.Muted = grey ? pale : null;
        }

        foreach (Picture icon in content.All<Picture>(hiddenToo: true))
        {
            icon.Muted = grey && icon.Colour != null ? pale : null;
        }
    }

    private void SetDown(float value)
    {
        down = value;
        if (Content is { } content)
        {
            // Only the difference to the last shift is applied, so a Y set elsewhere is kept. At
            // height 60, not round, the full shift is 6 - 2 = 4: going from 0 to 0.5 takes 2 from
            // Y, and going on to 1 takes 2 more.
            content.Y -= value * (Depth(new(0, 0, Node.Width, Node.Height)) - 2) - lift;
            lift = value * (Depth(new(0, 0, Node.Width, Node.Height)) - 2);
        }
    }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        float radius = Radius(box), depth = Depth(box);
        if (drawnFor != box.Size || lip == null)
        {
            ButtonColour colour = state is ControlState.Disabled or ControlState.Waiting ? ButtonColour.Grey : Colour;
            drawnFor = box.Size;
            drawings = (new(colour, radius, depth, Shadow: true), new(colour, radius, depth, Shadow: false), new(colour, radius, Shine: !Round));
        }

        // Fetched even while pressedLip is drawn, because a null lip would make the block above
        // run again in each frame.
        lip = painter.Pictures.Get(lip, drawings.Lip, box.Width, box.Height, painter.Scale);
        if (down < 0.5f)
        {
            painter.Draw(lip, box, alpha);
        }
        else
        {
            pressedLip = painter.Pictures.Get(pressedLip, drawings.PressedLip, box.Width, box.Height, painter.Scale);
            painter.Draw(pressedLip, box, alpha);
        }

        // Two units of the lip stay in view at the lowest point: with a depth of 6 the face sinks
        // by 4.
        SKRect at = box.Moved(0, down * (depth - 2));
        face = painter.Pictures.Get(face, drawings.Face, box.Width, box.Height, painter.Scale);
        painter.Draw(face, at, alpha);

        // The dark veil fades as the face rises, so the white of Hover appears only once down is
        // back at 0.
        if (down > 0)
        {
            Veil(dark, 0.2f * down);
        }
        else if (state == ControlState.Hover)
        {
            Veil(SKColors.White, 0.1f);
        }

        if (state == ControlState.Waiting)
        {
            Ring.DrawTurning(painter, at.MidX, at.MidY, Math.Min(18, box.Height * 0.28f), alpha, Node.Host.RealNow);
        }

        // Takes the unmoved box, so the ring stays still while the face sinks.
        FocusRing.Draw(painter, Node.TryGet<Control>(), box, radius, alpha, depth);

        void Veil(SKColor veil, float strength)
        {
            SKPaint paint = painter.Paint;
            paint.Color = veil.Fade(strength * alpha);
            painter.Canvas.DrawRoundRect(at, radius, radius, paint);
        }
    }
}

/// <summary>Shows where the keyboard is; a control's own look draws it last.</summary>
public static class FocusRing
{
    public static void Draw(Painter painter, Control? control, SKRect box, float radius, float alpha, float lip = 0)
    {
        if (control is { IsFocused: true } && control.Host.Input.FocusVisible)
        {
            SKPaint paint = painter.Paint;
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = 3;
            paint.Color = Palette.Gold2.Fade(alpha);
            // The line is 3 wide, so its inner edge lies 4 outside the box (5.5 - 1.5). The corner
            // radius grows by the same 5.5 to keep the gap even.
            SKRect around = box.Inset(-5.5f);
            around.Bottom += lip;
            painter.Canvas.DrawRoundRect(around, radius + 5.5f, radius + 5.5f, paint);
        }
    }
}

/// <summary>Something else that can be pressed: a tile, a row, a name. It rises under the mouse and gives way when pressed.</summary>
public sealed class PressLook : ControlLook
{
    private float rise;
    private float over, overTo;
    private bool off;

    /// <summary>So far it rises under the mouse.</summary>
    public float Rise { get; set; }
    public float PressedScale { get; set; } = 0.97f;

    /// <summary>How much of it is seen while it cannot be used.</summary>
    public float OffAlpha { get; set; } = 0.5f;

    /// <summary>The white that a row under the mouse gets, from 0 to 1.</summary>
    public float Light { get; set; }
    public float Radius { get; set; } = 12;

    protected internal override void OnState(ControlState state, bool atOnce)
    {
        // Alpha is written only when this flips, so a hover or a press does not overwrite an alpha
        // set elsewhere.
        if (off != (state is ControlState.Disabled or ControlState.Waiting))
        {
            off = !off;
            Node.Alpha = off ? OffAlpha : 1;
        }

        // Pressed counts as over, so the press itself does not lower the node.
        float wanted = state is ControlState.Hover or ControlState.Pressed ? 1 : 0;
        bool changed = wanted != overTo;
        overTo = wanted;
        if (atOnce)
        {
            Node.StopTweens("rise");
            SetOver(wanted);
            Node.Scale = new(1);
            return;
        }

        if (changed)
        {
            Node.Animate("rise", () => over, wanted, 0.12, SetOver);
        }

        Node.ScaleTo(state == ControlState.Pressed ? PressedScale : 1, state == ControlState.Pressed ? Motion.ButtonDown : Motion.ButtonUp);
    }

    private void SetOver(float value)
    {
        over = value;
        // With a Rise of 4, the step from 0 to 0.5 adds 2, and the step to 1 adds 4 - 2 = 2 more.
        Node.Y += value * Rise - rise;
        rise = value * Rise;
    }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (over > 0 && Light > 0)
        {
            SKPaint paint = painter.Paint;
            paint.Color = SKColors.White.Fade(Light * over * alpha);
            painter.Canvas.DrawRoundRect(box, Radius, Radius, paint);
        }

        FocusRing.Draw(painter, Node.TryGet<Control>(), box, Radius, alpha);
    }
}

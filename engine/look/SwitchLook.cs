/*
 * Draws switches, sliders, text fields and progress bars from shared static drawings. A component
 * keeps its own rasters: Draw hands the last one to Pictures.Get with the present size and scale
 * and stores what comes back. Movement comes from where a raster is drawn, how it is clipped or
 * how strong it is, not from a new drawing for each step. Pressed, hovered and focused are read
 * from the node's control during Draw, while OnChecked and OnState bring the changes that have to
 * be kept.
 */
using SkiaSharp;

namespace Korval.Engine.Look;

/// <summary>A switch: its knob runs to the side that it is on.</summary>
public sealed class SwitchLook : ControlLook, IToggleLook
{
    private static readonly Surface on = new("#0B6B5A #2CC48F", 99) { Line = "#9CF7C8 #5FE3B4", LineWidth = 2.5f };
    private static readonly Surface off = new(Palette.Well, 99) { Line = Palette.InputLine, LineWidth = 2.5f, Sunken = true };
    private static readonly Knob knobOn = new(On: true), knobOff = new(On: false);
    private Raster? trackOn, trackOff, rasterOn, rasterOff;
    /// <summary>
    /// How far the knob has run, from 0 for off to 1 for on; it is also the strength of the picture
    /// for on.
    /// </summary>
    private float share;

    /// <summary>Told when the knob has arrived.</summary>
    public Action? Arrived { get; set; }

    public void OnChecked(bool isChecked, bool atOnce)
    {
        float to = isChecked ? 1 : 0;
        if (atOnce)
        {
            // Without this a running animation would go on writing share after it was set. Arrived
            // is not called on this way.
            Node.StopTweens("switch");
            share = to;
        }
        else
        {
            // Starts from where the knob is now, so a switch turned back halfway does not jump.
            Node.Animate("switch", () => share, to, 0.1, value => share = value).Then(() => Arrived?.Invoke());
        }
    }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        Control? control = Node.TryGet<Control>();
        alpha *= control is { Usable: false } or { Waiting: true } ? 0.5f : 1;
        float knob = box.Height - 8;
        // The knob keeps 4 free all round. In a box of 80 by 40 it is 32 wide and has 80 - 8 - 32
        // = 40 to run, so x goes from 4 to 44 and is 24 at half.
        float x = 4 + (box.Width - 8 - knob) * share;
        // Only the target changes: 2 smaller on each side when pressed, 1.5 larger under the
        // mouse. The raster keeps its size.
        SKRect at = new SKRect(x, 4, x + knob, 4 + knob).Inset(control is { IsPressed: true } ? 2 : control is { IsHovered: true } ? -1.5f : 0);
        // The picture for off keeps its full strength while the one for on fades in above it; if
        // both were faded, what lies behind would show through halfway. At either end only one of
        // them is drawn.
        if (share < 1)
        {
            trackOff = painter.Pictures.Get(trackOff, off, box.Width, box.Height, painter.Scale);
            painter.Draw(trackOff, box, alpha);
            rasterOff = painter.Pictures.Get(rasterOff, knobOff, knob, knob, painter.Scale);
            painter.Draw(rasterOff, at, alpha);
        }

        if (share > 0)
        {
            trackOn = painter.Pictures.Get(trackOn, on, box.Width, box.Height, painter.Scale);
            painter.Draw(trackOn, box, alpha * share);
            rasterOn = painter.Pictures.Get(rasterOn, knobOn, knob, knob, painter.Scale);
            painter.Draw(rasterOn, at, alpha * share);
        }

        FocusRing.Draw(painter, control, box, box.Height / 2, alpha);
    }
}

public sealed class SliderLook : ControlLook
{
    private static readonly Surface track = new(Palette.Well, 6) { Sunken = true, Line = Palette.InputLine.WithAlpha(150), LineWidth = 1.5f };
    private static readonly Surface fill = new("#FFF0B8 #FFC63D #E8901A", 6);
    private static readonly Knob knob = new(On: true, Dot: true);
    private Raster? trackRaster, fillRaster, knobRaster;

    public const float KnobRadius = 18, Bar = 12;

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (Node.TryGet<Slider>() is not { } slider)
        {
            return;
        }

        alpha *= slider is { Usable: true, Waiting: false } ? 1 : 0.5f;
        // The knob's middle runs over the full width, so at both ends the knob reaches beyond the
        // box by its radius. A share of 0.25 on 300 puts it at 75.
        float x = box.Width * slider.Share, top = box.MidY - Bar / 2;
        trackRaster = painter.Pictures.Get(trackRaster, track, box.Width, Bar, painter.Scale);
        painter.Draw(trackRaster, new(0, top, box.Width, top + Bar), alpha);
        if (x > 1)
        {
            fillRaster = painter.Pictures.Get(fillRaster, fill, box.Width, Bar, painter.Scale);
            int saved = painter.Canvas.Save();
            // The fill is always rastered at full width and cut off at x, so dragging needs no new
            // raster and does not squeeze the rounded start.
            painter.Canvas.ClipRect(new(0, top, x, top + Bar));
            painter.Draw(fillRaster, new(0, top, box.Width, top + Bar), alpha);
            painter.Canvas.RestoreToCount(saved);
        }

        float radius = KnobRadius * (slider.IsPressed ? 0.94f : slider.IsHovered ? 1.06f : 1);
        // Rastered at its resting size; the target is scaled instead, to a radius of 16.92 when
        // pressed and 19.08 under the mouse.
        knobRaster = painter.Pictures.Get(knobRaster, knob, 2 * KnobRadius, 2 * KnobRadius, painter.Scale);
        painter.Draw(knobRaster, new(x - radius, box.MidY - radius, x + radius, box.MidY + radius), alpha);
        FocusRing.Draw(painter, slider, new(x - radius, box.MidY - radius, x + radius, box.MidY + radius), radius, alpha);
    }
}

/// <summary>The box of a text field, with an error that can be shown in it.</summary>
public sealed class FieldLook : ControlLook
{
    /// <summary>
    /// Draw takes the box by the number of its state, so the order must be that of FieldState.
    /// </summary>
    private static readonly FieldBox[] boxes = [new(FieldState.Normal), new(FieldState.Hover), new(FieldState.Focus), new(FieldState.Error)];
    private Raster? raster;
    private FieldState shown;
    private bool off;

    /// <summary>The line turns red.</summary>
    public bool Error { get; set; }

    /// <summary>An icon that turns gold with the focus.</summary>
    public Skin? Icon { get; set; }

    protected internal override void OnState(ControlState state, bool atOnce)
    {
        // Alpha is written only when this changes, so other code may fade the node in between.
        if (off != (state is ControlState.Disabled or ControlState.Waiting))
        {
            off = !off;
            Node.Alpha = off ? 0.5f : 1;
        }
    }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        Control? control = Node.TryGet<Control>();
        bool focused = control is { IsFocused: true };
        // The first that holds wins: an error hides the focus, so a focused field with an error
        // has no glow, though its icon still turns gold.
        FieldState now = Error ? FieldState.Error : focused ? FieldState.Focus : control is { IsHovered: true, Usable: true } ? FieldState.Hover : FieldState.Normal;
        // The old raster shows another box and must not be handed to Get for the new one.
        if (now != shown)
        {
            (shown, raster) = (now, null);
        }

        Icon?.Colour = focused ? Palette.Gold2 : Palette.Quiet;
        raster = painter.Pictures.Get(raster, boxes[(int)now], box.Width, box.Height, painter.Scale);
        painter.Draw(raster, box, alpha);
    }
}

public sealed class ProgressBar : Component
{
    private static readonly Surface track = new(Palette.Well, 99) { Sunken = true };
    private static readonly ProgressFill fill = new();
    /// <summary>
    /// Made at the first Draw and used again for each later one, then disposed with the component.
    /// </summary>
    private SKRoundRect? round;
    private Raster? trackRaster, fillRaster;

    /// <summary>From 0 to 1; below 0 the length is not known and a stretch runs through.</summary>
    public float Value { get; set; }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        trackRaster = painter.Pictures.Get(trackRaster, track, box.Width, box.Height, painter.Scale);
        painter.Draw(trackRaster, box, alpha);
        SKRect bar = box.Inset(3);
        int saved = painter.Canvas.Save();
        round ??= new();
        SKRect done = bar;
        // The clip, not the fill, shows the progress: 0.25 of a bar 300 wide leaves 75 open, and
        // values above 1 count as 1. With an unknown length the whole bar is open for the stretch.
        done.Right = Value < 0 ? bar.Right : bar.Left + bar.Width * Math.Min(1, Value);
        round.SetRect(done, bar.Height / 2, bar.Height / 2);
        painter.Canvas.ClipRoundRect(round, antialias: true);
        if (Value < 0)
        {
            float stretch = Math.Min(180, bar.Width * 0.8f);
            // Runs from just outside the left end to just outside the right one, then starts
            // again, so the jump back is not seen. On a bar of 300 the stretch is 180 wide and
            // goes from -180 to 300, with 60 at half time.
            float x = bar.Left - stretch + (float)(Host.RealNow / 1.2 % 1) * (bar.Width + stretch);
            fillRaster = painter.Pictures.Get(fillRaster, fill, stretch, bar.Height, painter.Scale);
            painter.Draw(fillRaster, new(x, bar.Top, x + stretch, bar.Bottom), alpha);
        }
        else if (Value > 0)
        {
            fillRaster = painter.Pictures.Get(fillRaster, fill, bar.Width, bar.Height, painter.Scale);
            painter.Draw(fillRaster, bar, alpha);
        }

        painter.Canvas.RestoreToCount(saved);
    }

    protected override void OnDestroyed() => round?.Dispose();
}

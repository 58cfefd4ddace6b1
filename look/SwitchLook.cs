/*
 * Paints two controls, a switch and a slider, and the round knob that both share. The drawings are
 * static and shared, while each look keeps its own rasters and passes them back to the picture
 * library at every draw. The switch animates a knob position between 0 and 1 that Draw turns into
 * a place and a cross-fade; the slider reads its fraction straight from its control. Both draw the
 * track first, then the knob, then the focus ring.
 */
using SkiaSharp;

namespace Korval.Look;

/// <summary>The look of a switch with a knob that moves to the left or right.</summary>
public sealed class SwitchLook : ControlLook, IToggleLook
{
    /// <summary>
    /// The radius of 99 gives fully round ends, because Surface.Paint limits it to half of the
    /// shorter side.
    /// </summary>
    private static readonly Surface trackSurfaceOn = new("#0B6B5A #2CC48F", 99) { Line = "#9CF7C8 #5FE3B4", LineWidth = 2.5f };
    private static readonly Surface trackSurfaceOff = new("#060A24 #181E50", 99)
    {
        Line = Palette.FieldOutline,
        LineWidth = 2.5f,
        IsSunken = true,
    };

    private static readonly Knob knobOn = new(Knob.GoldColours), knobOff = new("#C9D0EE #7F8AB8");
    private Raster? trackRasterOn, trackRasterOff, knobRasterOn, knobRasterOff;
    /// <summary>
    /// 0 is off and 1 is on. Values between them occur while the switch animation runs.
    /// </summary>
    private float knobPosition;

    /// <summary>Called when the knob has reached its new position.</summary>
    public Action? SwitchFinished { get; set; }

    /// <summary>
    /// Moves the knob at once or within 0.1 seconds. SwitchFinished is called at the end of the
    /// animation, not after an immediate change.
    /// </summary>
    public void OnCheckedChanged(bool isChecked, bool immediately)
    {
        float target = isChecked ? 1 : 0;
        if (immediately)
        {
            // A running animation would otherwise go on overwriting the position that is set next.
            Node.StopTweens("switch");
            knobPosition = target;
        }
        else
        {
            Node.Animate("switch", () => knobPosition, target, 0.1, value => knobPosition = value).Then(() => SwitchFinished?.Invoke());
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Control? control = Node.TryGet<Control>();
        // Without a control, neither pattern matches, so the switch is drawn as enabled.
        bool isDisabled = control is { Usable: false } or { Waiting: true };
        float trackAlpha = isDisabled ? 0.5f * alpha : alpha;
        float knobSize = box.Height - 8;
        // The knob keeps 4 units of space on every side. In a box of 100 x 48 its size is 40, so x
        // runs from 4 to 56 and the right end stops at 96.
        float x = 4 + (box.Width - 8 - knobSize) * knobPosition;
        float knobInset = control switch
        {
            { IsPressed: true } => 2,
            { IsHovered: true } => -1.5f,
            _ => 0,
        };
        SKRect knobBox = new SKRect(x, 4, x + knobSize, 4 + knobSize).Inset(knobInset);
        // The off look stays at full strength until the knob arrives, and the on look fades in
        // over it. If both faded, the background would show through halfway.
        if (knobPosition < 1)
        {
            trackRasterOff = painter.Pictures.Get(trackRasterOff, trackSurfaceOff, box.Width, box.Height, painter.Scale);
            painter.Draw(trackRasterOff, box, trackAlpha);
            knobRasterOff = painter.Pictures.Get(knobRasterOff, isDisabled ? Knob.Disabled : knobOff, knobSize, knobSize, painter.Scale);
            painter.Draw(knobRasterOff, knobBox, alpha);
        }

        if (knobPosition > 0)
        {
            trackRasterOn = painter.Pictures.Get(trackRasterOn, trackSurfaceOn, box.Width, box.Height, painter.Scale);
            painter.Draw(trackRasterOn, box, trackAlpha * knobPosition);
            knobRasterOn = painter.Pictures.Get(knobRasterOn, isDisabled ? Knob.Disabled : knobOn, knobSize, knobSize, painter.Scale);
            painter.Draw(knobRasterOn, knobBox, alpha * knobPosition);
        }

        FocusRing.Draw(painter, control, box, box.Height / 2, alpha);
    }
}

internal sealed class SliderLook : ControlLook
{
    private static readonly Surface track = new("#0A0F30", 6) { Line = Palette.FieldOutline.WithAlpha(150), LineWidth = 1.5f };
    private static readonly Surface fill = new("#FFF0B8 #FFC63D #E8901A", 6);
    private static readonly Knob knob = new(Knob.GoldColours, HasDot: true);
    private const float KnobRadius = Slider.KnobRadius, TrackHeight = 12;
    private Raster? trackRaster, fillRaster, knobRaster;

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        // The fill and the knob depend on the slider's fraction, so nothing is drawn without a
        // slider.
        if (Node.TryGet<Slider>() is not { } slider)
        {
            return;
        }

        bool isDisabled = slider is { Usable: false } or { Waiting: true };
        float trackAlpha = isDisabled ? 0.5f * alpha : alpha;
        // The knob's centre runs along the whole box: at fraction 0 it lies on the left edge, so
        // half of the knob is outside the box.
        float x = box.Width * slider.Fraction;
        float top = box.MidY - TrackHeight / 2;
        trackRaster = painter.Pictures.Get(trackRaster, track, box.Width, TrackHeight, painter.Scale);
        painter.Draw(trackRaster, new(0, top, box.Width, top + TrackHeight), trackAlpha);
        if (x > 1)
        {
            // The fill is rendered at full width and clipped at the knob's centre. Its raster
            // therefore keeps one size while the slider moves, and the knob covers the straight
            // cut.
            fillRaster = painter.Pictures.Get(fillRaster, fill, box.Width, TrackHeight, painter.Scale);
            int savedState = painter.Canvas.Save();
            painter.Canvas.ClipRect(new(0, top, x, top + TrackHeight));
            painter.Draw(fillRaster, new(0, top, box.Width, top + TrackHeight), trackAlpha);
            painter.Canvas.RestoreToCount(savedState);
        }

        float knobScale = slider switch
        {
            { IsPressed: true } => 0.94f,
            { IsHovered: true } => 1.06f,
            _ => 1,
        };
        float radius = KnobRadius * knobScale;
        // The raster is requested at the unscaled size, so hovering and pressing change just the
        // target rectangle.
        knobRaster = painter.Pictures.Get(knobRaster, isDisabled ? Knob.Disabled : knob, 2 * KnobRadius, 2 * KnobRadius, painter.Scale);
        painter.Draw(knobRaster, new(x - radius, box.MidY - radius, x + radius, box.MidY + radius), alpha);
        FocusRing.Draw(painter, slider, new(x - radius, box.MidY - radius, x + radius, box.MidY + radius), radius, alpha);
    }
}

internal sealed record Knob(string Colours, bool HasDot = false) : Drawing
{
    public const string GoldColours = "#FFFFFF #FFE9A8 #FFC63D";

    /// <summary>The greyed-out knob of a disabled control. It is opaque, because otherwise the track would be visible through it.</summary>
    public static readonly Knob Disabled = new("#98A1C8 #5F688F");

    /// <summary>
    /// Room for the shadow by the same sum as in Surface.Margin: offset 3 + 3 * blur 3 + 2 = 14.
    /// </summary>
    public override float Margin => 14;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        canvas.DrawShadow(box, height / 2, 3, 3, 0.45f);
        canvas.FillRoundRect(box, height / 2, Colours);
        canvas.StrokeRoundRect(box.Inset(1), height / 2 - 1, "#E0FFFFFF #10FFFFFF", 2);
        if (HasDot)
        {
            canvas.StrokeRoundRect(box.Inset(0.75f), height / 2 - 0.75f, Palette.Gold4, 1.5f);
            // An inset of 34% on both sides leaves a dot of 32% of the knob's width, or 12.8 for a
            // knob of 40.
            canvas.FillRoundRect(box.Inset(width * 0.34f), width, Palette.Gold3);
        }
    }
}

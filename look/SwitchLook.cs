using SkiaSharp;

namespace Korval.Look;

/// <summary>A switch: its knob runs to the side that it is on.</summary>
public sealed class SwitchLook : ControlLook, IToggleLook
{
    private static readonly Surface on = new("#0B6B5A #2CC48F", 99) { Line = "#9CF7C8 #5FE3B4", LineWidth = 2.5f };
    private static readonly Surface off = new("#060A24 #181E50", 99) { Line = Palette.InputLine, LineWidth = 2.5f, Sunken = true };
    private static readonly Knob knobOn = new(Knob.Gold), knobOff = new("#C9D0EE #7F8AB8");
    private Raster? trackOn, trackOff, rasterOn, rasterOff;
    private float share;

    /// <summary>Told when the knob has arrived.</summary>
    public Action? Arrived { get; set; }

    public void OnChecked(bool isChecked, bool atOnce)
    {
        float to = isChecked ? 1 : 0;
        if (atOnce)
        {
            Node.StopTweens("switch");
            share = to;
        }
        else
        {
            Node.Animate("switch", () => share, to, 0.1, value => share = value).Then(() => Arrived?.Invoke());
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Control? control = Node.TryGet<Control>();
        bool locked = control is { Usable: false } or { Waiting: true };
        float faded = locked ? 0.5f * alpha : alpha;
        float knob = box.Height - 8;
        float x = 4 + (box.Width - 8 - knob) * share;
        SKRect at = new SKRect(x, 4, x + knob, 4 + knob).Inset(control is { IsPressed: true } ? 2 : control is { IsHovered: true } ? -1.5f : 0);
        if (share < 1)
        {
            trackOff = painter.Pictures.Get(trackOff, off, box.Width, box.Height, painter.Scale);
            painter.Draw(trackOff, box, faded);
            rasterOff = painter.Pictures.Get(rasterOff, locked ? Knob.Locked : knobOff, knob, knob, painter.Scale);
            painter.Draw(rasterOff, at, alpha);
        }

        if (share > 0)
        {
            trackOn = painter.Pictures.Get(trackOn, on, box.Width, box.Height, painter.Scale);
            painter.Draw(trackOn, box, faded * share);
            rasterOn = painter.Pictures.Get(rasterOn, locked ? Knob.Locked : knobOn, knob, knob, painter.Scale);
            painter.Draw(rasterOn, at, alpha * share);
        }

        FocusRing.Draw(painter, control, box, box.Height / 2, alpha);
    }
}

public sealed class SliderLook : ControlLook
{
    private static readonly Surface track = new("#0A0F30", 6) { Line = Palette.InputLine.WithAlpha(150), LineWidth = 1.5f };
    private static readonly Surface fill = new("#FFF0B8 #FFC63D #E8901A", 6);
    private static readonly Knob knob = new(Knob.Gold, Dot: true);
    private const float KnobRadius = Slider.KnobRadius, Bar = 12;
    private Raster? trackRaster, fillRaster, knobRaster;

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (Node.TryGet<Slider>() is not { } slider)
        {
            return;
        }

        bool locked = slider is { Usable: false } or { Waiting: true };
        float faded = locked ? 0.5f * alpha : alpha;
        float x = box.Width * slider.Share, top = box.MidY - Bar / 2;
        trackRaster = painter.Pictures.Get(trackRaster, track, box.Width, Bar, painter.Scale);
        painter.Draw(trackRaster, new(0, top, box.Width, top + Bar), faded);
        if (x > 1)
        {
            fillRaster = painter.Pictures.Get(fillRaster, fill, box.Width, Bar, painter.Scale);
            int saved = painter.Canvas.Save();
            painter.Canvas.ClipRect(new(0, top, x, top + Bar));
            painter.Draw(fillRaster, new(0, top, box.Width, top + Bar), faded);
            painter.Canvas.RestoreToCount(saved);
        }

        float radius = KnobRadius * (slider.IsPressed ? 0.94f : slider.IsHovered ? 1.06f : 1);
        knobRaster = painter.Pictures.Get(knobRaster, locked ? Knob.Locked : knob, 2 * KnobRadius, 2 * KnobRadius, painter.Scale);
        painter.Draw(knobRaster, new(x - radius, box.MidY - radius, x + radius, box.MidY + radius), alpha);
        FocusRing.Draw(painter, slider, new(x - radius, box.MidY - radius, x + radius, box.MidY + radius), radius, alpha);
    }
}

/// <summary>The knob of switches and sliders.</summary>
internal sealed record Knob(string Face, bool Dot = false) : Drawing
{
    public const string Gold = "#FFFFFF #FFE9A8 #FFC63D";

    /// <summary>It cannot be moved: pale, but solid, for the track would shine through.</summary>
    public static readonly Knob Locked = new("#98A1C8 #5F688F");

    public override float Margin => 14;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Shadow(box, height / 2, 3, 3, 0.45f);
        canvas.Round(box, height / 2, Face);
        canvas.RoundLine(box.Inset(1), height / 2 - 1, "#E0FFFFFF #10FFFFFF", 2);
        if (Dot)
        {
            canvas.RoundLine(box.Inset(0.75f), height / 2 - 0.75f, Palette.Gold4, 1.5f);
            canvas.Round(box.Inset(width * 0.34f), width, Palette.Gold3);
        }
    }
}

using SkiaSharp;

namespace Korval.Engine;

/// <summary>Draws one drawing over the node's box.</summary>
public class Skin : Component
{
    private Raster? raster, before;
    private Drawing? drawing;

    public Skin() { }

    public Skin(Drawing? drawing) => this.drawing = drawing;

    public Drawing? Drawing
    {
        get => drawing;
        set
        {
            if (!Equals(drawing, value))
            {
                drawing = value;
                before = value != null && raster is { Ready: true } ? raster : null;
                raster = null;
            }
        }
    }

    /// <summary>For a picture of one colour: shown in this one.</summary>
    public SKColor? Colour
    {
        get => colour;
        set
        {
            if (colour != value)
            {
                colour = value;
                Tint();
            }
        }
    }

    /// <summary>Takes the place of the colour while it is set: what a disabled button holds is shown so.</summary>
    public SKColor? Muted
    {
        get => muted;
        set
        {
            if (muted != value)
            {
                muted = value;
                Tint();
            }
        }
    }

    private SKColor? colour, muted;
    private SKColorFilter? filter;

    private protected virtual void Tint()
    {
        filter?.Dispose();
        filter = (muted ?? colour) is { } now ? SKColorFilter.CreateBlendMode(now, SKBlendMode.Modulate) : null;
    }

    public float Alpha { get; set; } = 1;

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (drawing != null && box.Width > 0 && box.Height > 0)
        {
            raster = painter.Pictures.Get(raster, drawing, box.Width, box.Height, painter.Scale);
            before = raster.Ready ? null : before; // no gap while the next picture is made
            DrawRaster(painter, before ?? raster, box, alpha * Alpha, filter);
        }
    }

    protected virtual void DrawRaster(Painter painter, Raster raster, SKRect box, float alpha, SKColorFilter? filter) =>
        painter.Draw(raster, box, alpha, filter);

    protected override void OnDestroyed() => filter?.Dispose();
}

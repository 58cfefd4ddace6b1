using SkiaSharp;

namespace Korval.Engine;

/// <summary>Draws a <see cref="Drawing"/> that fills the node's box.</summary>
public class DrawingView : Component
{
    private Raster? raster, previousRaster;
    private Drawing? drawing;

    public DrawingView() { }

    public DrawingView(Drawing? drawing) => this.drawing = drawing;

    public Drawing? Drawing
    {
        get => drawing;
        set
        {
            if (!Equals(drawing, value))
            {
                drawing = value;
                previousRaster = value != null && raster is { IsReady: true } ? raster : null;
                raster = null;
            }
        }
    }

    /// <summary>Tints the picture: a white picture takes this colour.</summary>
    public SKColor? Colour
    {
        get => colour;
        set
        {
            if (colour != value)
            {
                colour = value;
                UpdateColourFilter();
            }
        }
    }

    /// <summary>Replaces <see cref="Colour"/> while it is set, for example while the button around the picture is disabled.</summary>
    public SKColor? DisabledColour
    {
        get => disabledColour;
        set
        {
            if (disabledColour != value)
            {
                disabledColour = value;
                UpdateColourFilter();
            }
        }
    }

    private SKColor? colour, disabledColour;
    private SKColorFilter? colourFilter;

    private protected virtual void UpdateColourFilter()
    {
        colourFilter?.Dispose();
        colourFilter = (disabledColour ?? colour) is { } activeColour
            ? SKColorFilter.CreateBlendMode(activeColour, SKBlendMode.Modulate)
            : null;
    }

    public float Alpha { get; set; } = 1;

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (drawing != null && box.Width > 0 && box.Height > 0)
        {
            raster = painter.Pictures.Get(raster, drawing, box.Width, box.Height, painter.Scale);
            previousRaster = raster.IsReady ? null : previousRaster; // the previous picture is shown until the new one is ready
            DrawRaster(painter, previousRaster ?? raster, box, alpha * Alpha, colourFilter);
        }
    }

    protected virtual void DrawRaster(Painter painter, Raster raster, SKRect box, float alpha, SKColorFilter? filter) =>
        painter.Draw(raster, box, alpha, filter);

    protected override void OnDestroyed() => colourFilter?.Dispose();
}

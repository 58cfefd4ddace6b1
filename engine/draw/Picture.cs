using SkiaSharp;

namespace Korval.Engine;

/// <summary>Shows one of the game's pictures by its name.</summary>
public sealed class Picture : DrawingView
{
    private readonly bool isRound;
    private string name = "";
    private SKColor? outlineColour;

    public Picture() { }

    public Picture(string name, bool isRound = false)
    {
        this.name = name;
        this.isRound = isRound;
        UpdateDrawing();
    }

    public string Name
    {
        get => name;
        set
        {
            name = value;
            UpdateDrawing();
        }
    }

    /// <summary>The colour of a line around an icon. Without a colour there is no line.</summary>
    public SKColor? OutlineColour
    {
        get => outlineColour;
        set
        {
            outlineColour = value;
            UpdateDrawing();
        }
    }

    /// <summary>The visible fraction of the picture, from 0 to 1, measured from the bottom.</summary>
    public float VisibleFraction { get; set; } = 1;

    private protected override void UpdateColourFilter()
    {
        base.UpdateColourFilter();
        if (outlineColour != null)
        {
            UpdateDrawing();
        }
    }

    private void UpdateDrawing()
    {
        SKColor? shownOutlineColour = DisabledColour == null ? outlineColour : null;
        Drawing = name.Length == 0 ? null : new ArtDrawing(name, isRound) { OutlineColour = shownOutlineColour };
    }

    protected override void DrawRaster(Painter painter, Raster raster, SKRect box, float alpha, SKColorFilter? filter)
    {
        if (VisibleFraction >= 1)
        {
            painter.Draw(raster, box, alpha, filter);
            return;
        }

        Canvas canvas = painter.Canvas;
        int saved = canvas.Save();
        canvas.ClipRect(new SKRect(box.Left, box.Bottom - box.Height * VisibleFraction, box.Right, box.Bottom));
        painter.Draw(raster, box, alpha, filter);
        canvas.RestoreToCount(saved);
    }
}

using SkiaSharp;

namespace Korval.Engine;

/// <summary>How a picture is filled if only a fraction of it is visible, for example in a progress bar.</summary>
public enum FillKind { Whole, Radial, FromLeft, FromBottom }

/// <summary>Shows one of the game's pictures by its name. <see cref="NameOverride"/> replaces the name while it is set.</summary>
public sealed class Picture : DrawingView
{
    private string name = "";
    private string? nameOverride;
    private bool isRound;
    private SKColor? outlineColour;
    private SKPath? wedgePath;
    private (float, SKRect) wedgeFractionAndBox;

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

    public string? NameOverride
    {
        get => nameOverride;
        set
        {
            nameOverride = value;
            UpdateDrawing();
        }
    }

    public bool IsRound
    {
        get => isRound;
        set
        {
            isRound = value;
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

    public FillKind FillKind { get; set; }

    /// <summary>
    /// The visible fraction of the picture, from 0 to 1. <see cref="FillKind"/> determines which part becomes visible first. A radial fill
    /// runs clockwise from the top.
    /// </summary>
    public float FillFraction
    {
        get;
        set => field = float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 1);
    } = 1;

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
        string? shownName = nameOverride ?? (name.Length > 0 ? name : null);
        SKColor? shownOutlineColour = DisabledColour == null ? outlineColour : null;
        Drawing = shownName == null ? null : new ArtDrawing(shownName, isRound) { OutlineColour = shownOutlineColour };
    }

    protected override void DrawRaster(Painter painter, Raster raster, SKRect box, float alpha, SKColorFilter? filter)
    {
        if (FillKind == FillKind.Whole || FillFraction >= 1)
        {
            painter.Draw(raster, box, alpha, filter);
            return;
        }

        if (FillFraction <= 0)
        {
            return;
        }

        Canvas canvas = painter.Canvas;
        int saved = canvas.Save();
        if (FillKind == FillKind.Radial)
        {
            canvas.ClipPath(GetWedgePath(box));
        }
        else
        {
            canvas.ClipRect(FillKind == FillKind.FromLeft
                ? new SKRect(box.Left, box.Top, box.Left + box.Width * FillFraction, box.Bottom)
                : new SKRect(box.Left, box.Bottom - box.Height * FillFraction, box.Right, box.Bottom));
        }

        painter.Draw(raster, box, alpha, filter);
        canvas.RestoreToCount(saved);
    }

    private SKPath GetWedgePath(SKRect box)
    {
        if (wedgePath == null || wedgeFractionAndBox != (FillFraction, box))
        {
            wedgePath?.Dispose();
            wedgeFractionAndBox = (FillFraction, box);
            using SKPathBuilder builder = new();

            // Half the diagonal of the box, so that the circle includes its corners.
            float radius = MathF.Sqrt(box.Width * box.Width + box.Height * box.Height) / 2;
            SKRect circleBox = new(box.MidX - radius, box.MidY - radius, box.MidX + radius, box.MidY + radius);
            builder.MoveTo(box.MidX, box.MidY);
            builder.ArcTo(circleBox, -90, 360 * FillFraction, false);
            builder.Close();
            wedgePath = builder.Detach();
        }

        return wedgePath;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        wedgePath?.Dispose();
    }
}

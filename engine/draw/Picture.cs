using SkiaSharp;

namespace Korval.Engine;

public enum FillKind { Whole, Radial, FromLeft, FromBottom }

/// <summary>One of the game's pictures, by name; an override shows instead while it is set.</summary>
public sealed class Picture : Skin
{
    private string name = "";
    private string? over;
    private bool round;
    private SKColor? outline;
    private SKPath? wedge;
    private (float, SKRect) wedgeFor;

    public Picture() { }

    public Picture(string name, bool round = false)
    {
        this.name = name;
        this.round = round;
        Choose();
    }

    public string Name
    {
        get => name;
        set
        {
            name = value;
            Choose();
        }
    }

    public string? Override
    {
        get => over;
        set
        {
            over = value;
            Choose();
        }
    }

    public bool Round
    {
        get => round;
        set
        {
            round = value;
            Choose();
        }
    }

    /// <summary>A line round an icon.</summary>
    public SKColor? Outline
    {
        get => outline;
        set
        {
            outline = value;
            Choose();
        }
    }

    public FillKind FillKind { get; set; }

    /// <summary>The part that shows, from 0 to 1: clockwise from the top, from the left or from the bottom.</summary>
    public float Fill
    {
        get;
        set => field = float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 1);
    } = 1;

    private protected override void Tint()
    {
        base.Tint();
        if (outline != null)
        {
            Choose();
        }
    }

    private void Choose() => Drawing =
        over != null ? new ArtDrawing(over, round) { Outline = Muted == null ? outline : null }
        : name.Length > 0 ? new ArtDrawing(name, round) { Outline = Muted == null ? outline : null }
        : null;

    protected override void DrawRaster(Painter painter, Raster raster, SKRect box, float alpha, SKColorFilter? filter)
    {
        if (FillKind == FillKind.Whole || Fill >= 1)
        {
            painter.Draw(raster, box, alpha, filter);
            return;
        }

        if (Fill <= 0)
        {
            return;
        }

        Canvas canvas = painter.Canvas;
        int saved = canvas.Save();
        if (FillKind == FillKind.Radial)
        {
            canvas.ClipPath(Wedge(box));
        }
        else
        {
            canvas.ClipRect(FillKind == FillKind.FromLeft
                ? new SKRect(box.Left, box.Top, box.Left + box.Width * Fill, box.Bottom)
                : new SKRect(box.Left, box.Bottom - box.Height * Fill, box.Right, box.Bottom));
        }

        painter.Draw(raster, box, alpha, filter);
        canvas.RestoreToCount(saved);
    }

    private SKPath Wedge(SKRect box)
    {
        if (wedge == null || wedgeFor != (Fill, box))
        {
            wedge?.Dispose();
            wedgeFor = (Fill, box);
            using SKPathBuilder builder = new();
            float reach = MathF.Sqrt(box.Width * box.Width + box.Height * box.Height) / 2; // to the corners
            builder.MoveTo(box.MidX, box.MidY);
            builder.ArcTo(new SKRect(box.MidX - reach, box.MidY - reach, box.MidX + reach, box.MidY + reach), -90, 360 * Fill, false);
            builder.Close();
            wedge = builder.Detach();
        }

        return wedge;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        wedge?.Dispose();
    }
}

using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Something that is drawn once for each size and then kept as a picture. Two equal records are one picture, so a
/// drawing holds plain values only.
/// </summary>
public abstract record Drawing
{
    /// <summary>Room outside the box for shadows and glows.</summary>
    public virtual float Margin => 0;

    /// <summary>Takes long: made beside the main thread.</summary>
    public virtual bool IsSlow => false;

    /// <summary>
    /// All its columns are alike but for so many units at either side: then these alone are kept, with a few between them,
    /// whatever its width. 0 keeps it whole.
    /// </summary>
    public virtual float GetFixedSideWidth(float height) => 0;

    /// <summary>Without any edge: enlarged pixel by pixel it looks the same, and is drawn many times as quickly.</summary>
    public virtual bool HasNoSharpEdges => false;

    protected static void ClipToCircle(SKCanvas canvas, float width, float height)
    {
        float radius = Math.Min(width, height) / 2;
        using SKRoundRect disc = new(SKRect.Create(width / 2 - radius, height / 2 - radius, 2 * radius, 2 * radius), radius);
        canvas.ClipRoundRect(disc, antialias: true);
    }

    /// <summary>Draws into a box of the given size at 0, 0; may run on any thread.</summary>
    public abstract void Paint(SKCanvas canvas, float width, float height, DrawingTools tools);
}

/// <summary>What a drawing may need on whatever thread it runs.</summary>
public sealed record DrawingTools(Fonts Fonts, ArtLibrary Art);

/// <summary>One of the game's own pictures, fitted into the box in its shape.</summary>
public sealed record ArtDrawing(string Name, bool IsRound = false) : Drawing
{
    private const float OutlineWidth = 5.5f;

    /// <summary>A line round the shape of an icon, so that it stands out from a bright face.</summary>
    public SKColor? OutlineColour { get; init; }

    public override bool IsSlow => true;
    public override float Margin => OutlineColour == null ? 0 : OutlineWidth + 1;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        if (tools.Art.Load(Name) is not { } art)
        {
            return;
        }

        SKRect bounds = art.Bounds;
        if (IsRound)
        {
            ClipToCircle(canvas, width, height);
        }

        float scaleX = width / bounds.Width, scaleY = height / bounds.Height;
        float scale = IsRound ? Math.Max(scaleX, scaleY) : Math.Min(scaleX, scaleY);
        canvas.Translate((width - bounds.Width * scale) / 2, (height - bounds.Height * scale) / 2);
        canvas.Scale(scale);
        canvas.Translate(-bounds.Left, -bounds.Top);
        lock (art.Picture)
        {
            if (OutlineColour is { } outline)
            {
                DrawOutline(canvas, art.Picture, outline, OutlineWidth * width / 100 / scale);
            }

            canvas.DrawPicture(art.Picture);
        }
    }

    // The shape in one colour, all round its place.
    private static void DrawOutline(SKCanvas canvas, SKPicture picture, SKColor colour, float outlineWidth)
    {
        using SKColorFilter filter = SKColorFilter.CreateBlendMode(colour, SKBlendMode.SrcIn);
        using SKPaint paint = new() { ColorFilter = filter };
        int saved = canvas.SaveLayer(paint);
        for (int i = 0; i < 20; i++)
        {
            (float sin, float cos) = MathF.SinCos(i * MathF.Tau / 20);
            canvas.DrawPicture(picture, sin * outlineWidth, cos * outlineWidth);
        }

        canvas.RestoreToCount(saved);
    }
}

/// <summary>
/// A picture whose middle stretches: its edges keep their width, in units of the picture, whatever the size of the box.
/// </summary>
public sealed record StretchedArtDrawing(string Name, float EdgeWidth) : Drawing
{
    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        if (tools.Art.Load(Name) is not { } art)
        {
            return;
        }

        SKRect from = art.Bounds;
        float edge = Math.Min(EdgeWidth, Math.Min(width, height) / 2);
        ReadOnlySpan<float> x = [from.Left, from.Left + edge, from.Right - edge, from.Right], y = [from.Top, from.Top + edge, from.Bottom - edge, from.Bottom];
        ReadOnlySpan<float> toX = [0, edge, width - edge, width], toY = [0, edge, height - edge, height];
        lock (art.Picture)
        {
            for (int i = 0; i < 9; i++)
            {
                (int column, int row) = (i % 3, i / 3);
                float scaleX = (toX[column + 1] - toX[column]) / (x[column + 1] - x[column]), scaleY = (toY[row + 1] - toY[row]) / (y[row + 1] - y[row]);
                if (scaleX <= 0 || scaleY <= 0)
                {
                    continue; // the box is as small as its edges
                }

                int saved = canvas.Save();
                canvas.ClipRect(new(toX[column], toY[row], toX[column + 1], toY[row + 1]));
                canvas.Translate(toX[column], toY[row]);
                canvas.Scale(scaleX, scaleY);
                canvas.Translate(-x[column], -y[row]);
                canvas.DrawPicture(art.Picture);
                canvas.RestoreToCount(saved);
            }
        }
    }
}

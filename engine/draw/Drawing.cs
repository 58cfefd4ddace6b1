using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Describes something that is drawn once for each size and then stored as a picture. Equal records share one picture, so a
/// drawing must only contain values that can be compared.
/// </summary>
public abstract record Drawing
{
    /// <summary>The space outside the box that shadows and glows need, in units.</summary>
    public virtual float Margin => 0;

    /// <summary>Whether drawing takes so long that it must not happen on the main thread.</summary>
    public virtual bool IsSlow => false;

    /// <summary>
    /// Returns the width of the left and right sides of a drawing that can be stretched between them, such as a button. For such a drawing,
    /// only the sides and a narrow strip of the centre are stored, whatever its width is. Returns 0 for any other drawing.
    /// </summary>
    public virtual float GetFixedSideWidth(float height) => 0;

    /// <summary>Whether all transitions in the drawing are soft. It can then be enlarged without smoothing, which is much faster.</summary>
    public virtual bool HasOnlySoftEdges => false;

    protected static void ClipToCircle(SKCanvas canvas, float width, float height)
    {
        float radius = Math.Min(width, height) / 2;
        using SKRoundRect disc = new(SKRect.Create(width / 2 - radius, height / 2 - radius, 2 * radius, 2 * radius), radius);
        canvas.ClipRoundRect(disc, antialias: true);
    }

    /// <summary>Draws into a box of the given size, whose top left corner is (0, 0). Can be called on any thread.</summary>
    public abstract void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures);
}

/// <summary>One of the game's pictures, never distorted. It fits into the box or, if it is round, fills a circle in the box.</summary>
public sealed record ArtDrawing(string Name, bool IsRound = false) : Drawing
{
    // The width of the outline on a picture that is 100 units wide. It grows with the picture.
    private const float OutlineWidth = 5.5f;

    /// <summary>The colour of a line around an icon, which separates the icon from a bright button. Null draws no line.</summary>
    public SKColor? OutlineColour { get; init; }

    public override bool IsSlow => true;
    public override float Margin => OutlineColour == null ? 0 : OutlineWidth + 1;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        if (pictures.Load(Name) is not { } art)
        {
            return;
        }

        SKRect bounds = art.Bounds;
        if (IsRound)
        {
            ClipToCircle(canvas, width, height);
        }

        float scaleX = width / bounds.Width;
        float scaleY = height / bounds.Height;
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

    // Draws the picture's shape in one colour 20 times, each time shifted in another direction. Together, they form the outline.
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
/// A picture whose centre is stretched to fill the box. Its edges keep their width, which is measured in units of the picture.
/// </summary>
public sealed record StretchedArtDrawing(string Name, float EdgeWidth) : Drawing
{
    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        if (pictures.Load(Name) is not { } art)
        {
            return;
        }

        SKRect source = art.Bounds;
        float edgeWidth = Math.Min(EdgeWidth, Math.Min(width, height) / 2);
        ReadOnlySpan<float> sourceX = [source.Left, source.Left + edgeWidth, source.Right - edgeWidth, source.Right];
        ReadOnlySpan<float> sourceY = [source.Top, source.Top + edgeWidth, source.Bottom - edgeWidth, source.Bottom];
        ReadOnlySpan<float> targetX = [0, edgeWidth, width - edgeWidth, width];
        ReadOnlySpan<float> targetY = [0, edgeWidth, height - edgeWidth, height];
        lock (art.Picture)
        {
            for (int i = 0; i < 9; i++)
            {
                int column = i % 3;
                int row = i / 3;
                float scaleX = (targetX[column + 1] - targetX[column]) / (sourceX[column + 1] - sourceX[column]);
                float scaleY = (targetY[row + 1] - targetY[row]) / (sourceY[row + 1] - sourceY[row]);
                if (scaleX <= 0 || scaleY <= 0)
                {
                    continue; // the edges fill the whole box, so nothing remains for the centre
                }

                int saved = canvas.Save();
                canvas.ClipRect(new(targetX[column], targetY[row], targetX[column + 1], targetY[row + 1]));
                canvas.Translate(targetX[column], targetY[row]);
                canvas.Scale(scaleX, scaleY);
                canvas.Translate(-sourceX[column], -sourceY[row]);
                canvas.DrawPicture(art.Picture);
                canvas.RestoreToCount(saved);
            }
        }
    }
}

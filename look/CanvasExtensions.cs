using SkiaSharp;

namespace Korval.Look;

/// <summary>Methods that draw rounded rectangles, shadows, stars and other shapes.</summary>
public static class CanvasExtensions
{
    public static SKRect Inset(this SKRect box, float distance) =>
        new(box.Left + distance, box.Top + distance, box.Right - distance, box.Bottom - distance);

    public static SKRect MovedDown(this SKRect box, float distance) =>
        new(box.Left, box.Top + distance, box.Right, box.Bottom + distance);

    public static void FillRoundRect(this SKCanvas canvas, SKRect box, float radius, TextFill fill, float alpha = 1)
    {
        using SKPaint paint = new() { IsAntialias = true };
        using IDisposable? shader = fill.Apply(paint, box.Top, box.Bottom);
        paint.Color = paint.Color.Fade(alpha);
        canvas.DrawRoundRect(box, Math.Max(0, radius), Math.Max(0, radius), paint);
    }

    /// <summary>Draws an outline. The centre of the line lies on the edge of the box.</summary>
    public static void StrokeRoundRect(this SKCanvas canvas, SKRect box, float radius, TextFill fill, float width, float alpha = 1)
    {
        using SKPaint paint = new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = width };
        using IDisposable? shader = fill.Apply(paint, box.Top, box.Bottom);
        paint.Color = paint.Color.Fade(alpha);
        canvas.DrawRoundRect(box, Math.Max(0, radius), Math.Max(0, radius), paint);
    }

    /// <summary>
    /// Fills a path, or draws its outline if a line width is given. <paramref name="top"/> and <paramref name="bottom"/> are the y
    /// coordinates at which the colour gradient begins and ends.
    /// </summary>
    public static void DrawShape(this SKCanvas canvas, SKPath path, TextFill fill, float top, float bottom, float lineWidth = 0, float alpha = 1)
    {
        using SKPaint paint = new()
        {
            IsAntialias = true,
            Style = lineWidth > 0 ? SKPaintStyle.Stroke : SKPaintStyle.Fill,
            StrokeWidth = lineWidth,
            StrokeJoin = SKStrokeJoin.Round,
        };
        using IDisposable? shader = fill.Apply(paint, top, bottom);
        paint.Color = paint.Color.Fade(alpha);
        canvas.DrawPath(path, paint);
    }

    /// <summary>Draws the shadow of a box, moved down by <paramref name="offsetY"/>.</summary>
    public static void DrawShadow(this SKCanvas canvas, SKRect box, float radius, float offsetY, float blur, float opacity) =>
        canvas.DrawGlow(box.MovedDown(offsetY), radius, Palette.Ink.Fade(opacity), blur);

    /// <summary>Draws a shadow of any shape. The path must already be at the position of the shadow.</summary>
    public static void DrawShadow(this SKCanvas canvas, SKPath shape, float blur, float opacity)
    {
        using SKMaskFilter filter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur);
        using SKPaint paint = new() { IsAntialias = true, MaskFilter = filter, Color = Palette.Ink.Fade(opacity) };
        canvas.DrawPath(shape, paint);
    }

    public static void DrawGlow(this SKCanvas canvas, SKRect box, float radius, SKColor colour, float blur)
    {
        using SKMaskFilter filter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur);
        using SKPaint paint = new() { IsAntialias = true, MaskFilter = filter, Color = colour };
        canvas.DrawRoundRect(box, radius, radius, paint);
    }

    /// <summary>Creates a rectangle whose corners curve inwards.</summary>
    public static SKPath CreateNotchedPath(SKRect box, float notchRadius)
    {
        using SKPathBuilder path = new();
        path.MoveTo(box.Left + notchRadius, box.Top);
        path.LineTo(box.Right - notchRadius, box.Top);
        AddCorner(box.Right, box.Top + notchRadius);
        path.LineTo(box.Right, box.Bottom - notchRadius);
        AddCorner(box.Right - notchRadius, box.Bottom);
        path.LineTo(box.Left + notchRadius, box.Bottom);
        AddCorner(box.Left, box.Bottom - notchRadius);
        path.LineTo(box.Left, box.Top + notchRadius);
        AddCorner(box.Left + notchRadius, box.Top);
        path.Close();
        return path.Detach();

        void AddCorner(float x, float y) =>
            path.ArcTo(notchRadius, notchRadius, 0, SKPathArcSize.Small, SKPathDirection.CounterClockwise, x, y);
    }

    /// <summary>Creates the outline of a board that hangs from the upper edge of its node and is narrower at the bottom.</summary>
    /// <param name="inset">How far the outline lies inside the edge of the board.</param>
    /// <param name="slant">How far each side moves inwards from top to bottom.</param>
    public static SKPath CreateHangingBoardPath(float width, float height, float inset, float slant, float cornerRadius)
    {
        const float TopY = -6;
        float sideInset = inset * 1.04f;
        float bottomY = height - inset;
        using SKPathBuilder path = new();
        path.MoveTo(sideInset, TopY);
        path.LineTo(width - sideInset, TopY);
        path.ArcTo(new SKPoint(width - slant - sideInset, bottomY), new SKPoint(width / 2, bottomY), cornerRadius);
        path.ArcTo(new SKPoint(slant + sideInset, bottomY), new SKPoint(sideInset, TopY), cornerRadius);
        path.Close();
        return path.Detach();
    }

    public static SKPath CreateStarPath(float x, float y, float radius, int pointCount = 4, float innerRadiusFraction = 0.32f)
    {
        using SKPathBuilder path = new();
        for (int i = 0; i < pointCount * 2; i++)
        {
            (float sin, float cos) = MathF.SinCos(i * MathF.PI / pointCount);
            float pointRadius = i % 2 == 0 ? radius : radius * innerRadiusFraction;
            if (i == 0)
            {
                path.MoveTo(x + sin * pointRadius, y - cos * pointRadius);
            }
            else
            {
                path.LineTo(x + sin * pointRadius, y - cos * pointRadius);
            }
        }

        path.Close();
        return path.Detach();
    }

    /// <summary>Draws the white emblem of the game: a star within rings, as on a bronze drum.</summary>
    public static void DrawStarEmblem(this SKCanvas canvas, float x, float y, float radius, float alpha)
    {
        using SKPaint paint = new() { IsAntialias = true, Color = SKColors.White.Fade(alpha) };
        using (SKPath star = CreateStarPath(x, y, 0.5f * radius, 12, 0.34f))
        {
            canvas.DrawPath(star, paint);
        }

        for (int i = 0; i < 24; i++)
        {
            (float sin, float cos) = MathF.SinCos(i * MathF.PI / 12);
            canvas.DrawCircle(x + sin * 0.865f * radius, y - cos * 0.865f * radius, 0.035f * radius, paint);
        }

        paint.Style = SKPaintStyle.Stroke;
        foreach ((float ringRadius, float lineWidth) in (ReadOnlySpan<(float, float)>)[(0.56f, 0.025f), (0.78f, 0.025f), (0.96f, 0.05f)])
        {
            paint.StrokeWidth = lineWidth * radius;
            canvas.DrawCircle(x, y, ringRadius * radius, paint);
        }

        paint.StrokeWidth = 0.02f * radius;
        for (int i = 0; i < 36; i++)
        {
            (float sin, float cos) = MathF.SinCos(i * MathF.PI / 18);
            (float outerSin, float outerCos) = MathF.SinCos((i * 10 + 5) * MathF.PI / 180);
            SKPoint innerEnd = new(x + sin * 0.62f * radius, y - cos * 0.62f * radius);
            SKPoint outerEnd = new(x + outerSin * 0.72f * radius, y - outerCos * 0.72f * radius);
            canvas.DrawLine(innerEnd, outerEnd, paint);
        }
    }
}

using SkiaSharp;

namespace Korval.Engine;

/// <summary>What can be drawn: each is noted in the first round, and drawn in the second.</summary>
public sealed partial class Canvas
{
    public void DrawRect(float x, float y, float width, float height, in Paint paint) => DrawRect(SKRect.Create(x, y, width, height), paint);

    public void DrawRect(SKRect box, in Paint paint)
    {
        if (target != null)
        {
            target.DrawRect(box, PreparePaint(paint));
            return;
        }

        RecordShape(ShapeKind.Rect, box, paint);
        if (paint is { Style: SKPaintStyle.Fill, Shader: null })
        {
            Hide(box, paint);
        }
    }

    public void DrawRoundRect(SKRect box, float radiusX, float radiusY, in Paint paint)
    {
        if (target == null)
        {
            RecordShape(ShapeKind.RoundRect, box, paint, radiusX, radiusY);
        }
        else
        {
            target.DrawRoundRect(box, radiusX, radiusY, PreparePaint(paint));
        }
    }

    public void DrawCircle(float x, float y, float radius, in Paint paint)
    {
        if (target == null)
        {
            RecordShape(ShapeKind.Circle, new(x - radius, y - radius, x + radius, y + radius), paint);
        }
        else
        {
            target.DrawCircle(x, y, radius, PreparePaint(paint));
        }
    }

    public void DrawArc(SKRect oval, float startAngle, float sweepAngle, bool useCenter, in Paint paint)
    {
        if (target == null)
        {
            RecordShape(useCenter ? ShapeKind.Pie : ShapeKind.Arc, oval, paint, startAngle, sweepAngle);
        }
        else
        {
            target.DrawArc(oval, startAngle, sweepAngle, useCenter, PreparePaint(paint));
        }
    }

    public void DrawLine(float x0, float y0, float x1, float y1, Paint paint)
    {
        paint.Style = SKPaintStyle.Stroke;
        if (target == null)
        {
            RecordShape(ShapeKind.Line, new(Math.Min(x0, x1), Math.Min(y0, y1), Math.Max(x0, x1), Math.Max(y0, y1)), paint, x0 < x1 ? 0 : 1, y0 < y1 ? 0 : 1);
        }
        else
        {
            target.DrawLine(x0, y0, x1, y1, PreparePaint(paint));
        }
    }

    /// <summary>Keep the path as long as it looks the same, and make a new one when it changes.</summary>
    public void DrawPath(SKPath path, in Paint paint)
    {
        if (target == null)
        {
            fingerprint.Add(path);
            RecordShape(ShapeKind.Path, path.Bounds, paint);
        }
        else
        {
            target.DrawPath(path, PreparePaint(paint));
        }
    }

    public void DrawText(SKTextBlob text, float x, float y, in Paint paint)
    {
        if (target == null)
        {
            fingerprint.Add(text.UniqueId);
            SKRect bounds = text.Bounds;
            bounds.Offset(x, y);
            RecordShape(ShapeKind.Text, bounds, paint, x, y);
        }
        else
        {
            target.DrawText(text, x, y, PreparePaint(paint));
        }
    }

    /// <summary>
    /// What stands still is drawn pixel for pixel: sharp, and many times as quick as with a shift by a part of one, which
    /// only a movement needs.
    /// </summary>
    /// <param name="image">Keep it as long as it looks the same.</param>
    /// <param name="box">Where it is drawn.</param>
    /// <param name="sampling">How its pixels are mixed.</param>
    /// <param name="paint">How it is drawn.</param>
    /// <param name="opaqueArea">Nothing shines through these of its pixels.</param>
    public void DrawImage(SKImage image, SKRect box, SKSamplingOptions sampling, in Paint paint, SKRectI opaqueArea = default)
    {
        SKRect at = Rects.TransformBounds(box, matrix);
        bool exact = isStationary && IsUpright && Math.Abs(at.Width - image.Width) < 1 && Math.Abs(at.Height - image.Height) < 1;
        float left = MathF.Round(at.Left), top = MathF.Round(at.Top);
        if (target == null && exact)
        {
            RecordPixels(image, SKRect.Create(left, top, image.Width, image.Height), SKRect.Create(left + opaqueArea.Left, top + opaqueArea.Top, opaqueArea.Width, opaqueArea.Height), paint);
        }
        else if (target == null)
        {
            fingerprint.Add(image.UniqueId);
            RecordShape(at.Width * at.Height < MinBackgroundPixels ? ShapeKind.Image : ShapeKind.Background, box, paint, (float)sampling.Filter, (float)sampling.Mipmap);
        }
        else if (exact)
        {
            target.ResetMatrix();
            target.DrawImage(image, left, top, SKSamplingOptions.Default, PreparePaint(paint));
            target.SetMatrix(ToSkia(matrix));
        }
        else
        {
            target.DrawImage(image, box, sampling, PreparePaint(paint));
        }
    }

    /// <summary>Both sides keep their shape; what lies between them is stretched.</summary>
    /// <param name="image">All its columns between the sides are alike.</param>
    /// <param name="side">The share of the picture's width that each side takes.</param>
    /// <param name="box">Where it is drawn.</param>
    /// <param name="paint">How it is drawn.</param>
    /// <param name="opaqueArea">Nothing shines through these of its pixels.</param>
    public void DrawStretched(SKImage image, float side, SKRect box, in Paint paint, SKRectI opaqueArea = default)
    {
        SKRect at = Rects.TransformBounds(box, matrix);
        bool exact = isStationary && IsUpright && Math.Abs(at.Height - image.Height) < 1;
        at = SKRect.Create(MathF.Round(at.Left), MathF.Round(at.Top), MathF.Round(at.Width), image.Height);
        float pixels = MathF.Floor(image.Width * side);
        if (target == null && exact)
        {
            bool isSolid = opaqueArea.Left <= pixels && opaqueArea.Right >= image.Width - pixels;
            RecordPixels(image, at, isSolid ? new(at.Left + opaqueArea.Left, at.Top + opaqueArea.Top, at.Right - (image.Width - opaqueArea.Right), at.Top + opaqueArea.Bottom) : default, paint, side);
        }
        else if (target == null)
        {
            fingerprint.Add(image.UniqueId);
            RecordShape(ShapeKind.Image, box, paint, side);
        }
        else if (exact)
        {
            target.ResetMatrix();
            DrawParts(target, image, pixels, at, pixels, SKSamplingOptions.Default, paint);
            target.SetMatrix(ToSkia(matrix));
        }
        else
        {
            DrawParts(target, image, pixels, box, pixels * box.Height / image.Height, new(SKFilterMode.Linear), paint);
        }
    }

    private void DrawParts(SKCanvas canvas, SKImage image, float side, SKRect box, float targetSideWidth, SKSamplingOptions sampling, in Paint paint)
    {
        SKPaint plain = PreparePaint(paint);
        plain.IsAntialias = false; // the parts meet without a seam
        DrawPart(0, side, box.Left, box.Left + targetSideWidth);
        DrawPart(side, image.Width - side, box.Left + targetSideWidth, box.Right - targetSideWidth);
        DrawPart(image.Width - side, image.Width, box.Right - targetSideWidth, box.Right);

        void DrawPart(float from, float until, float left, float right) =>
            canvas.DrawImage(image, new SKRect(from, 0, until, image.Height), new SKRect(left, box.Top, right, box.Bottom), sampling, plain);
    }
}

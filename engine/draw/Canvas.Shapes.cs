using SkiaSharp;

namespace Korval.Engine;

/// <summary>Draws shapes, texts and pictures. While there is no target surface, they are only recorded.</summary>
public sealed partial class Canvas
{
    public void DrawRect(float x, float y, float width, float height, in Paint paint) =>
        DrawRect(SKRect.Create(x, y, width, height), paint);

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
            RecordOpaqueArea(box, paint);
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
            SKRect bounds = new(Math.Min(x0, x1), Math.Min(y0, y1), Math.Max(x0, x1), Math.Max(y0, y1));
            RecordShape(ShapeKind.Line, bounds, paint, x0 < x1 ? 0 : 1, y0 < y1 ? 0 : 1);
        }
        else
        {
            target.DrawLine(x0, y0, x1, y1, PreparePaint(paint));
        }
    }

    /// <summary>Draws a path. Create a new path object only if the shape changes, because each new object causes a redraw.</summary>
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
    /// Draws a picture. If the component is not moving and the picture needs no scaling, it is aligned to whole pixels. This looks
    /// sharper and is many times faster.
    /// </summary>
    /// <param name="image">Create a new image object only if the content changes, because each new object causes a redraw.</param>
    /// <param name="box">The area that the picture fills.</param>
    /// <param name="sampling">How pixels are mixed when the picture is scaled.</param>
    /// <param name="paint">The alpha value of its colour sets the opacity of the picture.</param>
    /// <param name="opaqueArea">The part of the picture that hides everything behind it, in pixels of the picture.</param>
    public void DrawImage(SKImage image, SKRect box, SKSamplingOptions sampling, in Paint paint, SKRectI opaqueArea = default)
    {
        SKRect pixelBox = Rects.TransformBounds(box, matrix);
        bool needsNoScaling = Math.Abs(pixelBox.Width - image.Width) < 1 && Math.Abs(pixelBox.Height - image.Height) < 1;
        bool isPixelExact = isStationary && IsUnrotated && needsNoScaling;
        float left = MathF.Round(pixelBox.Left);
        float top = MathF.Round(pixelBox.Top);
        if (target == null && isPixelExact)
        {
            SKRect bounds = SKRect.Create(left, top, image.Width, image.Height);
            SKRect opaqueBounds = SKRect.Create(left + opaqueArea.Left, top + opaqueArea.Top, opaqueArea.Width, opaqueArea.Height);
            RecordUnscaledImage(image, bounds, opaqueBounds, paint);
        }
        else if (target == null)
        {
            fingerprint.Add(image.UniqueId);
            ShapeKind shape = pixelBox.Width * pixelBox.Height < MinBackgroundPixels ? ShapeKind.Image : ShapeKind.Background;
            RecordShape(shape, box, paint, (float)sampling.Filter, (float)sampling.Mipmap);
        }
        else if (isPixelExact)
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

    /// <summary>Draws a picture whose left and right sides keep their shape while the part between them is stretched.</summary>
    /// <param name="image">All pixel columns between its two sides must be equal.</param>
    /// <param name="fixedSideFraction">The width of each side as a fraction of the picture's width.</param>
    /// <param name="box">The area that the picture fills.</param>
    /// <param name="paint">The alpha value of its colour sets the opacity of the picture.</param>
    /// <param name="opaqueArea">The part of the picture that hides everything behind it, in pixels of the picture.</param>
    public void DrawStretched(SKImage image, float fixedSideFraction, SKRect box, in Paint paint, SKRectI opaqueArea = default)
    {
        SKRect pixelBox = Rects.TransformBounds(box, matrix);
        bool isPixelExact = isStationary && IsUnrotated && Math.Abs(pixelBox.Height - image.Height) < 1;
        pixelBox = SKRect.Create(MathF.Round(pixelBox.Left), MathF.Round(pixelBox.Top), MathF.Round(pixelBox.Width), image.Height);
        float sidePixels = MathF.Floor(image.Width * fixedSideFraction);
        if (target == null && isPixelExact)
        {
            SKRect opaqueBounds = default;
            bool isCentreOpaque = opaqueArea.Left <= sidePixels && opaqueArea.Right >= image.Width - sidePixels;
            if (isCentreOpaque)
            {
                opaqueBounds = new(
                    pixelBox.Left + opaqueArea.Left,
                    pixelBox.Top + opaqueArea.Top,
                    pixelBox.Right - (image.Width - opaqueArea.Right),
                    pixelBox.Top + opaqueArea.Bottom);
            }

            RecordUnscaledImage(image, pixelBox, opaqueBounds, paint, fixedSideFraction);
        }
        else if (target == null)
        {
            fingerprint.Add(image.UniqueId);
            RecordShape(ShapeKind.Image, box, paint, fixedSideFraction);
        }
        else if (isPixelExact)
        {
            target.ResetMatrix();
            DrawStretchedParts(target, image, sidePixels, pixelBox, sidePixels, SKSamplingOptions.Default, paint);
            target.SetMatrix(ToSkia(matrix));
        }
        else
        {
            DrawStretchedParts(target, image, sidePixels, box, sidePixels * box.Height / image.Height, new(SKFilterMode.Linear), paint);
        }
    }

    private void DrawStretchedParts(
        SKCanvas canvas, SKImage image, float sideWidth, SKRect box, float targetSideWidth, SKSamplingOptions sampling, in Paint paint)
    {
        SKPaint aliasedPaint = PreparePaint(paint);
        aliasedPaint.IsAntialias = false; // antialiased edges would leave seams between the parts
        DrawPart(0, sideWidth, box.Left, box.Left + targetSideWidth);
        DrawPart(sideWidth, image.Width - sideWidth, box.Left + targetSideWidth, box.Right - targetSideWidth);
        DrawPart(image.Width - sideWidth, image.Width, box.Right - targetSideWidth, box.Right);

        void DrawPart(float sourceLeft, float sourceRight, float targetLeft, float targetRight)
        {
            SKRect sourceBox = new(sourceLeft, 0, sourceRight, image.Height);
            SKRect targetBox = new(targetLeft, box.Top, targetRight, box.Bottom);
            canvas.DrawImage(image, sourceBox, targetBox, sampling, aliasedPaint);
        }
    }
}

using SkiaSharp;

namespace Korval.Engine;

/// <summary>What can be drawn: each is noted in the first round, and drawn in the second.</summary>
public sealed partial class Canvas
{
    public void DrawRect(float x, float y, float width, float height, in Paint with) => DrawRect(SKRect.Create(x, y, width, height), with);

    public void DrawRect(SKRect box, in Paint with)
    {
        if (target != null)
        {
            target.DrawRect(box, Ready(with));
            return;
        }

        Note(ShapeKind.Rect, box, with);
        if (with is { Style: SKPaintStyle.Fill, Shader: null })
        {
            Hide(box, with);
        }
    }

    public void DrawRoundRect(SKRect box, float radiusX, float radiusY, in Paint with)
    {
        if (target == null)
        {
            Note(ShapeKind.RoundRect, box, with, radiusX, radiusY);
        }
        else
        {
            target.DrawRoundRect(box, radiusX, radiusY, Ready(with));
        }
    }

    public void DrawCircle(float x, float y, float radius, in Paint with)
    {
        if (target == null)
        {
            Note(ShapeKind.Circle, new(x - radius, y - radius, x + radius, y + radius), with);
        }
        else
        {
            target.DrawCircle(x, y, radius, Ready(with));
        }
    }

    public void DrawArc(SKRect oval, float startAngle, float sweepAngle, bool useCenter, in Paint with)
    {
        if (target == null)
        {
            Note(useCenter ? ShapeKind.Pie : ShapeKind.Arc, oval, with, startAngle, sweepAngle);
        }
        else
        {
            target.DrawArc(oval, startAngle, sweepAngle, useCenter, Ready(with));
        }
    }

    public void DrawLine(float x0, float y0, float x1, float y1, Paint with)
    {
        with.Style = SKPaintStyle.Stroke;
        if (target == null)
        {
            Note(ShapeKind.Line, new(Math.Min(x0, x1), Math.Min(y0, y1), Math.Max(x0, x1), Math.Max(y0, y1)), with, x0 < x1 ? 0 : 1, y0 < y1 ? 0 : 1);
        }
        else
        {
            target.DrawLine(x0, y0, x1, y1, Ready(with));
        }
    }

    /// <summary>Keep the path as long as it looks the same, and make a new one when it changes.</summary>
    public void DrawPath(SKPath path, in Paint with)
    {
        if (target == null)
        {
            print.Add(path);
            Note(ShapeKind.Path, path.Bounds, with);
        }
        else
        {
            target.DrawPath(path, Ready(with));
        }
    }

    public void DrawText(SKTextBlob text, float x, float y, in Paint with)
    {
        if (target == null)
        {
            print.Add(text.UniqueId);
            SKRect bounds = text.Bounds;
            bounds.Offset(x, y);
            Note(ShapeKind.Text, bounds, with, x, y);
        }
        else
        {
            target.DrawText(text, x, y, Ready(with));
        }
    }

    /// <summary>
    /// What stands still is drawn pixel for pixel: sharp, and many times as quick as with a shift by a part of one, which
    /// only a movement needs.
    /// </summary>
    /// <param name="image">Keep it as long as it looks the same.</param>
    /// <param name="box">Where it is drawn.</param>
    /// <param name="sampling">How its pixels are mixed.</param>
    /// <param name="with">How it is drawn.</param>
    /// <param name="solid">Nothing shines through these of its pixels.</param>
    public void DrawImage(SKImage image, SKRect box, SKSamplingOptions sampling, in Paint with, SKRectI solid = default)
    {
        SKRect at = Rects.Place(box, matrix);
        bool exact = rests && IsUpright && Math.Abs(at.Width - image.Width) < 1 && Math.Abs(at.Height - image.Height) < 1;
        float left = MathF.Round(at.Left), top = MathF.Round(at.Top);
        if (target == null && exact)
        {
            NotePixels(image, SKRect.Create(left, top, image.Width, image.Height), SKRect.Create(left + solid.Left, top + solid.Top, solid.Width, solid.Height), with);
        }
        else if (target == null)
        {
            print.Add(image.UniqueId);
            Note(at.Width * at.Height < Ground ? ShapeKind.Image : ShapeKind.Background, box, with, (float)sampling.Filter, (float)sampling.Mipmap);
        }
        else if (exact)
        {
            target.ResetMatrix();
            target.DrawImage(image, left, top, SKSamplingOptions.Default, Ready(with));
            target.SetMatrix(ToSkia(matrix));
        }
        else
        {
            target.DrawImage(image, box, sampling, Ready(with));
        }
    }

    /// <summary>Both sides keep their shape; what lies between them is stretched.</summary>
    /// <param name="image">All its columns between the sides are alike.</param>
    /// <param name="side">The share of the picture's width that each side takes.</param>
    /// <param name="box">Where it is drawn.</param>
    /// <param name="with">How it is drawn.</param>
    /// <param name="solid">Nothing shines through these of its pixels.</param>
    public void DrawStretched(SKImage image, float side, SKRect box, in Paint with, SKRectI solid = default)
    {
        SKRect at = Rects.Place(box, matrix);
        bool exact = rests && IsUpright && Math.Abs(at.Height - image.Height) < 1;
        at = SKRect.Create(MathF.Round(at.Left), MathF.Round(at.Top), MathF.Round(at.Width), image.Height);
        float pixels = MathF.Floor(image.Width * side);
        if (target == null && exact)
        {
            bool isSolid = solid.Left <= pixels && solid.Right >= image.Width - pixels;
            NotePixels(image, at, isSolid ? new(at.Left + solid.Left, at.Top + solid.Top, at.Right - (image.Width - solid.Right), at.Top + solid.Bottom) : default, with, side);
        }
        else if (target == null)
        {
            print.Add(image.UniqueId);
            Note(ShapeKind.Image, box, with, side);
        }
        else if (exact)
        {
            target.ResetMatrix();
            DrawParts(target, image, pixels, at, pixels, SKSamplingOptions.Default, with);
            target.SetMatrix(ToSkia(matrix));
        }
        else
        {
            DrawParts(target, image, pixels, box, pixels * box.Height / image.Height, new(SKFilterMode.Linear), with);
        }
    }

    private void DrawParts(SKCanvas on, SKImage image, float side, SKRect box, float width, SKSamplingOptions sampling, in Paint with)
    {
        SKPaint plain = Ready(with);
        plain.IsAntialias = false; // the parts meet without a seam
        Part(0, side, box.Left, box.Left + width);
        Part(side, image.Width - side, box.Left + width, box.Right - width);
        Part(image.Width - side, image.Width, box.Right - width, box.Right);

        void Part(float from, float until, float left, float right) =>
            on.DrawImage(image, new SKRect(from, 0, until, image.Height), new SKRect(left, box.Top, right, box.Bottom), sampling, plain);
    }
}

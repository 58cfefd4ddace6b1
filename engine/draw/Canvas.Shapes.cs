using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>What can be drawn: each is noted in the first round, and drawn in the second.</summary>
public sealed partial class Canvas
{
    public void DrawRect(float x, float y, float width, float height, in Paint with) => DrawRect(SKRect.Create(x, y, width, height), with);

    public void DrawRect(SKRect box, in Paint with)
    {
        if (!Notes(4, box, with))
        {
            target!.DrawRect(box, Ready(with));
            return;
        }

        if (with is { Style: SKPaintStyle.Fill, Shader: null })
        {
            Hide(box, with);
        }
    }

    public void DrawRoundRect(SKRect box, float radiusX, float radiusY, in Paint with)
    {
        if (!Notes(5, box, with, radiusX, radiusY))
        {
            target!.DrawRoundRect(box, radiusX, radiusY, Ready(with));
        }
    }

    public void DrawCircle(float x, float y, float radius, in Paint with)
    {
        if (!Notes(6, new(x - radius, y - radius, x + radius, y + radius), with))
        {
            target!.DrawCircle(x, y, radius, Ready(with));
        }
    }

    public void DrawArc(SKRect oval, float startAngle, float sweepAngle, bool useCenter, in Paint with)
    {
        if (!Notes(useCenter ? 7 : 8, oval, with, startAngle, sweepAngle))
        {
            target!.DrawArc(oval, startAngle, sweepAngle, useCenter, Ready(with));
        }
    }

    public void DrawLine(float x0, float y0, float x1, float y1, Paint with)
    {
        with.Style = SKPaintStyle.Stroke;
        if (!Notes(9, new(Math.Min(x0, x1), Math.Min(y0, y1), Math.Max(x0, x1), Math.Max(y0, y1)), with, x0 < x1 ? 0 : 1, y0 < y1 ? 0 : 1))
        {
            target!.DrawLine(x0, y0, x1, y1, Ready(with));
        }
    }

    /// <summary>Keep the path as long as it looks the same, and make a new one when it changes.</summary>
    public void DrawPath(SKPath path, in Paint with)
    {
        if (target == null)
        {
            print.Add(path);
            Notes(10, path.Bounds, with);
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
            Notes(11, bounds, with, x, y);
        }
        else
        {
            target.DrawText(text, x, y, Ready(with));
        }
    }

    /// <param name="image">Keep it as long as it looks the same.</param>
    /// <param name="box">Where it is drawn.</param>
    /// <param name="sampling">How its pixels are mixed.</param>
    /// <param name="with">How it is drawn.</param>
    /// <param name="solid">Nothing shines through these of its pixels.</param>
    public void DrawImage(SKImage image, SKRect box, SKSamplingOptions sampling, in Paint with, SKRectI solid = default)
    {
        SKRect at = Rects.Place(box, matrix);
        if (rests && IsUpright && Math.Abs(at.Width - image.Width) < 1 && Math.Abs(at.Height - image.Height) < 1)
        {
            DrawPixels(image, MathF.Round(at.Left), MathF.Round(at.Top), with, solid);
        }
        else if (target == null)
        {
            print.Add(image.UniqueId);
            curved |= at.Width * at.Height < Ground; // what lies between pixels is rounded from its left edge on, and never quite solid
            Notes(12, box, with, (float)sampling.Filter, (float)sampling.Mipmap);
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
        if (exact)
        {
            at = SKRect.Create(MathF.Round(at.Left), MathF.Round(at.Top), MathF.Round(at.Width), image.Height);
        }

        SKRect to = exact ? at : box;
        float pixels = MathF.Floor(image.Width * side);
        if (target == null)
        {
            print.Add(image.UniqueId);
            Matrix3x2 own = matrix;
            matrix = exact ? Matrix3x2.Identity : own;
            Notes(exact ? 13 : 12, to, with, side);
            if (exact && solid.Left <= pixels && solid.Right >= image.Width - pixels)
            {
                Hide(new(to.Left + solid.Left, to.Top + solid.Top, to.Right - (image.Width - solid.Right), to.Top + solid.Bottom), with);
            }

            matrix = own;
            curved |= !exact;
            return;
        }

        float width = exact ? pixels : pixels * box.Height / image.Height;
        SKPaint plain = Ready(with);
        plain.IsAntialias = false; // the parts meet without a seam
        if (exact)
        {
            target.ResetMatrix();
        }

        SKSamplingOptions sampling = exact ? SKSamplingOptions.Default : new(SKFilterMode.Linear);
        Part(0, pixels, to.Left, to.Left + width);
        Part(pixels, image.Width - pixels, to.Left + width, to.Right - width);
        Part(image.Width - pixels, image.Width, to.Right - width, to.Right);
        target.SetMatrix(Painter.ToSkia(matrix));

        void Part(float from, float until, float left, float right) =>
            target.DrawImage(image, new SKRect(from, 0, until, image.Height), new SKRect(left, to.Top, right, to.Bottom), sampling, plain);
    }

    // Pixel for pixel: sharp, and many times as quick as with a shift by a part of one, which only a movement needs.
    private void DrawPixels(SKImage image, float left, float top, in Paint with, SKRectI solid)
    {
        Matrix3x2 own = matrix;
        matrix = Matrix3x2.Identity;
        if (target == null)
        {
            print.Add(image.UniqueId);
            Notes(13, SKRect.Create(left, top, image.Width, image.Height), with);
            Hide(SKRect.Create(left + solid.Left, top + solid.Top, solid.Width, solid.Height), with);
        }
        else
        {
            target.ResetMatrix();
            target.DrawImage(image, left, top, SKSamplingOptions.Default, Ready(with));
            target.SetMatrix(Painter.ToSkia(own));
        }

        matrix = own;
    }
}

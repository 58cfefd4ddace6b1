using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// What components draw on, in their own box: from its top left corner, y down. Every frame it first only notes what is
/// drawn and where; where that differs from the frame before, it is drawn a second time, on the picture. So a component
/// never says that it has changed, and its drawing changes nothing. What it moves, turns or clips is undone behind it.
/// </summary>
public sealed class Canvas
{
    private readonly SKPaint paint = new();
    private readonly SKRoundRect round = new();
    private readonly Stack<(Matrix3x2 Matrix, SKRect Clip)> saved = new();
    private Fingerprint print;
    private Matrix3x2 matrix;
    private SKRect clip, seen, inside, shapes;
    private bool curved, rests;
    private float cost;

    // None while it is only noted what is drawn.
    private SKCanvas? target;

    /// <summary>A picture of so many pixels lies behind all others and may be cut.</summary>
    internal float Ground { get; set; }

    // ---- one component's drawing

    internal void BeginNote(in Matrix3x2 at, bool rests, SKRect inside, ulong clipPrint)
    {
        (target, matrix, clip, seen, curved, print) = (null, at, inside, SKRect.Empty, false, default);
        (this.inside, shapes, cost) = (inside, SKRect.Empty, 0);
        this.rests = rests;
        saved.Clear();
        print.Add((uint)clipPrint);
        print.Add((uint)(clipPrint >> 32));
        AddMatrix(at);
    }

    /// <summary>Where it is seen, in pixels, what is drawn there, what must not be cut because it has curves, and what it costs.</summary>
    internal (SKRectI Bounds, ulong Print, SKRectI Uncut, float Cost) EndNote() =>
        (Pixels(seen), print.Value, curved ? Pixels(Union(seen, shapes)) : SKRectI.Empty, cost);

    private static SKRectI Pixels(SKRect area) => area.IsEmpty ? SKRectI.Empty : SKRectI.Ceiling(area, outwards: true);

    private static SKRect Union(SKRect a, SKRect b) => a.IsEmpty ? b : b.IsEmpty ? a : SKRect.Union(a, b);

    internal void BeginDrawing(SKCanvas on, in Matrix3x2 at, bool rests)
    {
        this.rests = rests;
        (target, matrix) = (on, at);
        on.SetMatrix(Painter.ToSkia(at));
        saved.Clear();
    }

    internal void EndDrawing()
    {
        RestoreToCount(0);
        target = null;
    }

    // ---- places

    internal bool IsTurned => matrix is not { M12: 0, M21: 0 };

    public int Save()
    {
        target?.Save();
        saved.Push((matrix, clip));
        return saved.Count - 1;
    }

    public void RestoreToCount(int count)
    {
        while (saved.Count > count)
        {
            target?.Restore();
            (matrix, clip) = saved.Pop();
        }
    }

    public void Translate(float x, float y) => Move(Matrix3x2.CreateTranslation(x, y));

    public void Scale(float x, float y) => Move(Matrix3x2.CreateScale(x, y));

    public void RotateDegrees(float degrees, float x = 0, float y = 0) => Move(Matrix3x2.CreateRotation(degrees * MathF.PI / 180, new(x, y)));

    /// <summary>
    /// What follows stands upright round a point, however the node is turned: for what looks the same from all sides, since
    /// a turned picture costs many times as much without a graphics card.
    /// </summary>
    public void StandUpright(float x, float y)
    {
        Vector2 at = Vector2.Transform(new(x, y), matrix);
        float wide = new Vector2(matrix.M11, matrix.M12).Length(), high = new Vector2(matrix.M21, matrix.M22).Length();
        Set(new(wide, 0, 0, high, at.X - x * wide, at.Y - y * high));
    }

    private void Move(Matrix3x2 by) => Set(by * matrix);

    private void Set(Matrix3x2 to)
    {
        matrix = to;
        if (target == null)
        {
            AddMatrix(matrix);
        }
        else
        {
            target.SetMatrix(Painter.ToSkia(matrix));
        }
    }

    private void AddMatrix(in Matrix3x2 added)
    {
        print.Add(added.M11, added.M12);
        print.Add(added.M21, added.M22);
        print.Add(added.M31, added.M32);
    }

    public void ClipRect(SKRect box)
    {
        if (!Clips(1, box, 0))
        {
            target!.ClipRect(box);
        }
    }

    public void ClipRoundRect(SKRect box, float radius)
    {
        if (!Clips(2, box, radius))
        {
            round.SetRect(box, radius, radius);
            target!.ClipRoundRect(round, antialias: true);
        }
    }

    public void ClipPath(SKPath path, bool antialias = true)
    {
        if (!Clips(3, path.Bounds, 0))
        {
            target!.ClipPath(path, antialias: antialias);
        }
        else
        {
            print.Add(path);
        }
    }

    private bool Clips(int kind, SKRect box, float radius)
    {
        if (saved.Count == 0)
        {
            Save(); // undone behind the component
        }

        if (target != null)
        {
            return false;
        }

        print.Add(kind);
        print.Add(box);
        print.Add(radius);
        SKRect shape = Place(box, matrix);
        if (kind > 1)
        {
            curved = true;
            shapes = Union(shapes, Overlap(inside, shape)); // it can reach far beyond what is drawn in it
        }

        clip = Overlap(clip, shape);
        return true;
    }

    // ---- shapes

    public void DrawRect(float x, float y, float width, float height, in Paint with) => DrawRect(SKRect.Create(x, y, width, height), with);

    public void DrawRect(SKRect box, in Paint with)
    {
        if (!Notes(4, box, with))
        {
            target!.DrawRect(box, Ready(with));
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

    public void DrawImage(SKImage image, SKRect box, SKSamplingOptions sampling, in Paint with)
    {
        SKRect at = Place(box, matrix);
        bool upright = matrix is { M12: 0, M21: 0, M11: > 0, M22: > 0 };
        if (rests && upright && Math.Abs(at.Width - image.Width) < 1 && Math.Abs(at.Height - image.Height) < 1)
        {
            DrawPixels(image, MathF.Round(at.Left), MathF.Round(at.Top), with);
        }
        else if (target == null)
        {
            print.Add(image.UniqueId);
            curved |= at.Width * at.Height < Ground; // what lies between pixels is rounded from its left edge on
            Notes(12, box, with, (float)sampling.Filter, (float)sampling.Mipmap);
        }
        else
        {
            target.DrawImage(image, box, sampling, Ready(with));
        }
    }

    // Pixel for pixel: sharp, and many times as quick as with a shift by a part of one, which only a movement needs.
    private void DrawPixels(SKImage image, float left, float top, in Paint with)
    {
        Matrix3x2 own = matrix;
        matrix = Matrix3x2.Identity;
        if (target == null)
        {
            print.Add(image.UniqueId);
            Notes(13, SKRect.Create(left, top, image.Width, image.Height), with);
        }
        else
        {
            target.ResetMatrix();
            target.DrawImage(image, left, top, SKSamplingOptions.Default, Ready(with));
            target.SetMatrix(Painter.ToSkia(own));
        }

        matrix = own;
    }

    private SKPaint Ready(in Paint with)
    {
        with.Fill(paint);
        return paint;
    }

    private bool Notes(int kind, SKRect box, in Paint with, float a = 0, float b = 0)
    {
        if (target != null)
        {
            return false;
        }

        curved |= kind is >= 5 and <= 10;
        print.Add(kind);
        print.Add(box);
        print.Add(a, b);
        with.AddTo(ref print);
        float reach = with.Reach;
        SKRect at = Place(new(box.Left - reach, box.Top - reach, box.Right + reach, box.Bottom + reach), matrix);
        at = Overlap(clip, new(at.Left - 1, at.Top - 1, at.Right + 1, at.Bottom + 1)); // a soft edge takes part of the next pixel
        seen = Union(seen, at);
        cost += at.Width * at.Height * kind switch { 11 => 5, 12 => IsTurned ? 10 : 2.5f, 13 => 0.3f, _ => 1 };
        return true;
    }

    internal static SKRect Place(SKRect box, in Matrix3x2 by)
    {
        Vector2 middle = Vector2.Transform(new(box.MidX, box.MidY), by);
        float width = (Math.Abs(by.M11) * box.Width + Math.Abs(by.M21) * box.Height) / 2;
        float height = (Math.Abs(by.M12) * box.Width + Math.Abs(by.M22) * box.Height) / 2;
        return new(middle.X - width, middle.Y - height, middle.X + width, middle.Y + height);
    }

    internal static SKRect Overlap(SKRect a, SKRect b)
    {
        SKRect both = new(Math.Max(a.Left, b.Left), Math.Max(a.Top, b.Top), Math.Min(a.Right, b.Right), Math.Min(a.Bottom, b.Bottom));
        return both.Width > 0 && both.Height > 0 ? both : SKRect.Empty;
    }
}

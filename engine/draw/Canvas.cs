using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// What components draw on, in their own box: from its top left corner, y down. Every frame it first only notes what is
/// drawn and where; where that differs from the frame before, it is drawn a second time, on the picture. So a component
/// never says that it has changed, and its drawing changes nothing. What it moves, turns or clips is undone behind it.
/// </summary>
public sealed partial class Canvas
{
    private readonly SKPaint paint = new();
    private readonly SKRoundRect round = new();
    private readonly Stack<(Matrix3x2 Matrix, SKRect Clip, SKRect Open)> saved = new();
    private Fingerprint print;
    private Matrix3x2 matrix;
    private SKRect clip, seen, shapes;

    // Here no corner of a clip takes anything away.
    private SKRect open;
    private SKRectI hidden;
    private bool curved, rests;
    private float cost;

    // None while it is only noted what is drawn.
    private SKCanvas? target;

    /// <summary>A picture of so many pixels lies behind all others and may be cut.</summary>
    internal float Ground { get; set; }

    // ---- one component's drawing

    internal void BeginNote(in Matrix3x2 at, bool rests, in NotedClip within)
    {
        (target, matrix, clip, seen, curved, print) = (null, at, within.Bounds, SKRect.Empty, false, default);
        (open, shapes, hidden, cost) = (within.Open, SKRect.Empty, SKRectI.Empty, 0);
        this.rests = rests;
        saved.Clear();
        print.Add((uint)within.Print);
        print.Add((uint)(within.Print >> 32));
        AddMatrix(at);
    }

    /// <summary>Tells what has been drawn since the beginning.</summary>
    internal void EndNote(ref Note note)
    {
        (note.Bounds, note.Print, note.Hides, note.Cost) = (Rects.Touched(seen), print.Value, hidden, cost);
        note.Uncut = curved ? Rects.Touched(Rects.Union(seen, shapes)) : SKRectI.Empty;
    }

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

    private bool IsUpright => matrix is { M12: 0, M21: 0, M11: > 0, M22: > 0 };

    public int Save()
    {
        target?.Save();
        saved.Push((matrix, clip, open));
        return saved.Count - 1;
    }

    public void RestoreToCount(int count)
    {
        while (saved.Count > count)
        {
            target?.Restore();
            (matrix, clip, open) = saved.Pop();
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
        SKRect shape = Rects.Place(box, matrix);
        if (kind > 1)
        {
            curved = true;
            shapes = Rects.Union(shapes, Rects.Overlap(clip, shape)); // it can reach far beyond what is drawn in it
        }

        clip = Rects.Overlap(clip, shape);
        open = kind == 1 && IsUpright ? Rects.Overlap(open, shape) : SKRect.Empty;
        return true;
    }

    /// <summary>Nothing of what follows is to be seen farther from a point.</summary>
    internal void Within(float x, float y, float reach)
    {
        if (target == null)
        {
            Vector2 middle = Vector2.Transform(new(x, y), matrix);
            reach *= Math.Max(new Vector2(matrix.M11, matrix.M12).Length(), new Vector2(matrix.M21, matrix.M22).Length());
            clip = Rects.Overlap(clip, new(middle.X - reach, middle.Y - reach, middle.X + reach, middle.Y + reach));
        }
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
        SKRect at = Rects.Place(new(box.Left - reach, box.Top - reach, box.Right + reach, box.Bottom + reach), matrix);
        at = Rects.Overlap(clip, new(at.Left - 1, at.Top - 1, at.Right + 1, at.Bottom + 1)); // a soft edge takes part of the next pixel
        seen = Rects.Union(seen, at);
        cost += at.Width * at.Height * kind switch { 11 => 5, 12 => IsTurned ? 10 : 2.5f, 13 => 0.3f, _ => 1 };
        return true;
    }

    /// <summary>Nothing is to be seen any more of what lies behind a box.</summary>
    private void Hide(SKRect box, in Paint with)
    {
        if (with.Color.Alpha < 255 || with.ColorFilter != null || !IsUpright || open.IsEmpty || box.Width <= 0 || box.Height <= 0)
        {
            return;
        }

        SKRectI whole = Rects.Covered(Rects.Overlap(open, Rects.Place(box, matrix)));
        if (Rects.Size(whole) > Rects.Size(hidden))
        {
            hidden = whole;
        }
    }
}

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
    private readonly SKPaint skiaPaint = new();
    private readonly SKRoundRect roundRect = new();
    private readonly Stack<(Matrix3x2 Matrix, SKRect Clip, SKRect InnerArea)> savedStates = new();

    // None while it is only noted what is drawn.
    private SKCanvas? target;

    // From the component's box to the pixels of the window.
    private Matrix3x2 matrix;
    private bool isStationary;

    /// <param name="canvas">The picture.</param>
    /// <param name="transform">The place of the component's box there.</param>
    /// <param name="isStationary">It does not move: pictures stand on whole pixels.</param>
    internal void BeginDrawing(SKCanvas canvas, in Matrix3x2 transform, bool isStationary)
    {
        (target, matrix, this.isStationary) = (canvas, transform, isStationary);
        canvas.SetMatrix(ToSkia(transform));
        savedStates.Clear();
    }

    internal void EndDrawing()
    {
        RestoreToCount(0);
        target = null;
    }

    internal static SKMatrix ToSkia(in Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);

    private SKPaint PreparePaint(in Paint paint)
    {
        paint.CopyTo(skiaPaint);
        return skiaPaint;
    }

    // ---- places

    internal bool IsRotated => matrix is not { M12: 0, M21: 0 };

    private bool IsUpright => matrix is { M12: 0, M21: 0, M11: > 0, M22: > 0 };

    public int Save()
    {
        target?.Save();
        savedStates.Push((matrix, clip, open));
        return savedStates.Count - 1;
    }

    public void RestoreToCount(int count)
    {
        while (savedStates.Count > count)
        {
            target?.Restore();
            (matrix, clip, open) = savedStates.Pop();
        }
    }

    public void Translate(float x, float y) => Transform(Matrix3x2.CreateTranslation(x, y));

    public void Scale(float x, float y) => Transform(Matrix3x2.CreateScale(x, y));

    public void RotateDegrees(float degrees, float x = 0, float y = 0) => Transform(Matrix3x2.CreateRotation(degrees * MathF.PI / 180, new(x, y)));

    /// <summary>
    /// What follows stands upright round a point, however the node is turned: for what looks the same from all sides, since
    /// a turned picture costs many times as much without a graphics card.
    /// </summary>
    public void ResetRotation(float x, float y)
    {
        Vector2 at = Vector2.Transform(new(x, y), matrix);
        float wide = new Vector2(matrix.M11, matrix.M12).Length(), high = new Vector2(matrix.M21, matrix.M22).Length();
        SetMatrix(new(wide, 0, 0, high, at.X - x * wide, at.Y - y * high));
    }

    private void Transform(Matrix3x2 transform) => SetMatrix(transform * matrix);

    private void SetMatrix(Matrix3x2 to)
    {
        matrix = to;
        if (target == null)
        {
            fingerprint.Add(to);
        }
        else
        {
            target.SetMatrix(ToSkia(to));
        }
    }

    // ---- clips

    public void ClipRect(SKRect box)
    {
        BeginClip();
        if (target == null)
        {
            RecordClip(ShapeKind.Rect, box);
        }
        else
        {
            target.ClipRect(box);
        }
    }

    public void ClipRoundRect(SKRect box, float radius)
    {
        BeginClip();
        if (target == null)
        {
            RecordClip(ShapeKind.RoundRect, box, radius);
        }
        else
        {
            roundRect.SetRect(box, radius, radius);
            target.ClipRoundRect(roundRect, antialias: true);
        }
    }

    public void ClipPath(SKPath path, bool antialias = true)
    {
        BeginClip();
        if (target == null)
        {
            fingerprint.Add(path);
            RecordClip(ShapeKind.Path, path.Bounds);
        }
        else
        {
            target.ClipPath(path, antialias: antialias);
        }
    }

    private void BeginClip()
    {
        if (savedStates.Count == 0)
        {
            Save(); // undone behind the component
        }
    }
}

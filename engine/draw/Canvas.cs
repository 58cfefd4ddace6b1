using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Components draw on this canvas. Coordinates start at the top left corner of the component's box, and y counts down.
/// In every frame, each component is first recorded: the canvas only notes what it draws and where. Only if this differs
/// from the last frame is the component called again to draw on the window's surface. A component therefore never has to
/// report a change, and its Draw method must not change any state. Its transforms and clips are undone afterwards.
/// </summary>
public sealed partial class Canvas
{
    private readonly SKPaint skiaPaint = new();
    private readonly SKRoundRect roundRect = new();
    private readonly Stack<(Matrix3x2 Matrix, SKRect Clip, SKRect InnerArea)> savedStates = new();

    // Null while recording.
    private SKCanvas? target;

    // From the component's box to the pixels of the window.
    private Matrix3x2 matrix;
    private bool isStationary;

    /// <param name="canvas">The surface to draw on.</param>
    /// <param name="transform">From the component's box to the pixels of the surface.</param>
    /// <param name="isStationary">Whether the component does not move, so that its pictures are aligned to whole pixels.</param>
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

    // ---- transforms

    internal bool IsRotated => matrix is not { M12: 0, M21: 0 };

    private bool IsUpright => matrix is { M12: 0, M21: 0, M11: > 0, M22: > 0 };

    public int Save()
    {
        target?.Save();
        savedStates.Push((matrix, clipBounds, innerArea));
        return savedStates.Count - 1;
    }

    public void RestoreToCount(int count)
    {
        while (savedStates.Count > count)
        {
            target?.Restore();
            (matrix, clipBounds, innerArea) = savedStates.Pop();
        }
    }

    public void Translate(float x, float y) => Transform(Matrix3x2.CreateTranslation(x, y));

    public void Scale(float x, float y) => Transform(Matrix3x2.CreateScale(x, y));

    public void RotateDegrees(float degrees, float x = 0, float y = 0) => Transform(Matrix3x2.CreateRotation(degrees * MathF.PI / 180, new(x, y)));

    /// <summary>
    /// Undoes the node's rotation about a point for everything drawn from now on. Use it for shapes that look the same at any
    /// angle: without a graphics card, a rotated picture takes many times longer to draw.
    /// </summary>
    public void ResetRotation(float x, float y)
    {
        Vector2 centre = Vector2.Transform(new(x, y), matrix);
        float scaleX = new Vector2(matrix.M11, matrix.M12).Length(), scaleY = new Vector2(matrix.M21, matrix.M22).Length();
        SetMatrix(new(scaleX, 0, 0, scaleY, centre.X - x * scaleX, centre.Y - y * scaleY));
    }

    private void Transform(Matrix3x2 transform) => SetMatrix(transform * matrix);

    private void SetMatrix(Matrix3x2 newMatrix)
    {
        matrix = newMatrix;
        if (target == null)
        {
            fingerprint.Add(newMatrix);
        }
        else
        {
            target.SetMatrix(ToSkia(newMatrix));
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
            Save(); // EndDrawing restores this state, which removes the clip
        }
    }
}

using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// The canvas on which components draw. The origin is the top left corner of the component's box, and y points down.
/// In every frame, the Draw method of each component is first called only to record what it would draw. Components in areas
/// that have changed since the last frame are then called again to draw on the window. A component therefore never has to
/// report a change, and its Draw method must not change any state. Transforms and clips are reset after each component.
/// </summary>
public sealed partial class Canvas
{
    private readonly SKPaint skiaPaint = new();
    private readonly SKRoundRect roundRect = new();
    private readonly Stack<(Matrix3x2 Matrix, SKRect ClipBounds, SKRect UnclippedArea)> savedStates = new();

    // The surface to draw on, or null while recording.
    private SKCanvas? target;

    // Converts positions in the component's box to pixels of the window.
    private Matrix3x2 matrix;
    private bool isStationary;

    /// <param name="canvas">The surface to draw on.</param>
    /// <param name="transform">Converts positions in the component's box to pixels of the surface.</param>
    /// <param name="isStationary">Whether the component has stopped moving. Its pictures are then aligned to whole pixels.</param>
    internal void BeginDrawing(SKCanvas canvas, in Matrix3x2 transform, bool isStationary)
    {
        target = canvas;
        matrix = transform;
        this.isStationary = isStationary;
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

    private bool IsUnrotated => matrix is { M12: 0, M21: 0, M11: > 0, M22: > 0 };

    public int Save()
    {
        target?.Save();
        savedStates.Push((matrix, clipBounds, unclippedArea));
        return savedStates.Count - 1;
    }

    public void RestoreToCount(int count)
    {
        while (savedStates.Count > count)
        {
            target?.Restore();
            (matrix, clipBounds, unclippedArea) = savedStates.Pop();
        }
    }

    public void Translate(float x, float y) => Transform(Matrix3x2.CreateTranslation(x, y));

    public void Scale(float x, float y) => Transform(Matrix3x2.CreateScale(x, y));

    public void RotateDegrees(float degrees, float x = 0, float y = 0) =>
        Transform(Matrix3x2.CreateRotation(degrees * MathF.PI / 180, new(x, y)));

    /// <summary>
    /// Undoes the node's rotation about a point for everything drawn from now on. Use it for shapes that look the same at any
    /// angle: without a graphics card, a rotated picture takes many times longer to draw.
    /// </summary>
    public void ResetRotation(float x, float y)
    {
        Vector2 centre = Vector2.Transform(new(x, y), matrix);
        float scaleX = new Vector2(matrix.M11, matrix.M12).Length();
        float scaleY = new Vector2(matrix.M21, matrix.M22).Length();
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
        EnsureSavedState();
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
        EnsureSavedState();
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
        EnsureSavedState();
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

    private void EnsureSavedState()
    {
        if (savedStates.Count == 0)
        {
            Save(); // EndDrawing restores this state, which removes the clip
        }
    }
}

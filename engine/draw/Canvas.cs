using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// The canvas on which components draw. The origin is the top left corner of the component's box, and y points down.
/// In every frame, each component first draws on a <see cref="RecordingCanvas"/>, which only records what would be visible. Components
/// in areas that have changed since the last frame then draw again, this time on a <see cref="SurfaceCanvas"/>. A component therefore
/// never has to report a change, and its Draw method must not change any state. Transforms and clips are reset after each component.
/// </summary>
public abstract class Canvas
{
    private readonly Stack<Matrix3x2> savedMatrices = new();
    private bool isStationary;

    private protected Canvas() { }

    /// <summary>Converts the current coordinates to pixels of the window.</summary>
    private protected Matrix3x2 Matrix { get; private set; }

    /// <summary>The number of the window's pixels in one unit of the component's box.</summary>
    internal float PixelsPerUnit { get; private set; } = 1;

    /// <summary>Whether the processor draws, and not the graphics card.</summary>
    internal bool IsSoftwareRendering { get; private set; }

    private protected bool HasSavedState => savedMatrices.Count > 0;

    internal bool IsRotated => Matrix is not { M12: 0, M21: 0 };

    private protected bool IsUpright => Matrix is { M12: 0, M21: 0, M11: > 0, M22: > 0 };

    /// <summary>Prepares the canvas for the next component.</summary>
    /// <param name="transform">Converts positions in the component's box to pixels of the window.</param>
    /// <param name="isStationary">Whether the component has stopped moving. Its pictures are then aligned to whole pixels.</param>
    private protected void Reset(in Matrix3x2 transform, bool isStationary, bool isSoftwareRendering)
    {
        savedMatrices.Clear();
        Matrix = transform;
        PixelsPerUnit = MathF.Max(GetScaleX(transform), GetScaleY(transform));
        this.isStationary = isStationary;
        IsSoftwareRendering = isSoftwareRendering;
    }

    // ---- transforms and clips

    /// <summary>Saves the current transform and clip, and returns the number for <see cref="RestoreToCount"/>.</summary>
    public int Save()
    {
        savedMatrices.Push(Matrix);
        SaveClip();
        return savedMatrices.Count - 1;
    }

    public void RestoreToCount(int count)
    {
        while (savedMatrices.Count > count)
        {
            Matrix = savedMatrices.Pop();
            RestoreClip();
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
        Vector2 centre = Vector2.Transform(new(x, y), Matrix);
        float scaleX = GetScaleX(Matrix);
        float scaleY = GetScaleY(Matrix);
        SetMatrix(new(scaleX, 0, 0, scaleY, centre.X - x * scaleX, centre.Y - y * scaleY));
    }

    private void Transform(Matrix3x2 transform) => SetMatrix(transform * Matrix);

    private void SetMatrix(Matrix3x2 matrix)
    {
        Matrix = matrix;
        OnTransformed();
    }

    private protected static float GetScaleX(in Matrix3x2 matrix) => new Vector2(matrix.M11, matrix.M12).Length();

    private protected static float GetScaleY(in Matrix3x2 matrix) => new Vector2(matrix.M21, matrix.M22).Length();

    private protected abstract void OnTransformed();

    private protected abstract void SaveClip();

    private protected abstract void RestoreClip();

    public abstract void ClipRect(SKRect box);

    public abstract void ClipRoundRect(SKRect box, float radius);

    public abstract void ClipPath(SKPath path, bool antialias = true);

    /// <summary>Announces that nothing will be visible outside a circle.</summary>
    internal virtual void LimitVisibleArea(float x, float y, float radius) { }

    // ---- shapes

    public void DrawRect(float x, float y, float width, float height, in Paint paint) =>
        DrawRect(SKRect.Create(x, y, width, height), paint);

    public abstract void DrawRect(SKRect box, in Paint paint);

    public abstract void DrawRoundRect(SKRect box, float radiusX, float radiusY, in Paint paint);

    public abstract void DrawCircle(float x, float y, float radius, in Paint paint);

    public abstract void DrawArc(SKRect oval, float startAngle, float sweepAngle, in Paint paint);

    /// <summary>Draws a path. Create a new path object only if the shape changes, because each new object causes a redraw.</summary>
    public abstract void DrawPath(SKPath path, in Paint paint);

    public abstract void DrawText(SKTextBlob text, float x, float y, in Paint paint);

    // ---- pictures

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
        SKRect pixelBox = Rects.TransformBounds(box, Matrix);
        bool needsNoScaling = Math.Abs(pixelBox.Width - image.Width) < 1 && Math.Abs(pixelBox.Height - image.Height) < 1;
        if (isStationary && IsUpright && needsNoScaling)
        {
            DrawUnscaledImage(image, MathF.Round(pixelBox.Left), MathF.Round(pixelBox.Top), paint, opaqueArea);
        }
        else
        {
            DrawScaledImage(image, box, sampling, paint);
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
        SKRect pixelBox = Rects.TransformBounds(box, Matrix);
        float sidePixels = MathF.Floor(image.Width * fixedSideFraction);
        if (isStationary && IsUpright && Math.Abs(pixelBox.Height - image.Height) < 1)
        {
            pixelBox = SKRect.Create(MathF.Round(pixelBox.Left), MathF.Round(pixelBox.Top), MathF.Round(pixelBox.Width), image.Height);
            DrawImageWithUnscaledSides(image, sidePixels, pixelBox, paint, opaqueArea);
        }
        else
        {
            DrawImageWithScaledSides(image, sidePixels, box, paint);
        }
    }

    // The positions of unscaled images are in pixels of the window. All other positions use the current transform.
    private protected abstract void DrawUnscaledImage(SKImage image, float left, float top, in Paint paint, SKRectI opaqueArea);

    private protected abstract void DrawScaledImage(SKImage image, SKRect box, SKSamplingOptions sampling, in Paint paint);

    private protected abstract void DrawImageWithUnscaledSides(
        SKImage image, float sidePixels, SKRect pixelBox, in Paint paint, SKRectI opaqueArea);

    private protected abstract void DrawImageWithScaledSides(SKImage image, float sidePixels, SKRect box, in Paint paint);
}

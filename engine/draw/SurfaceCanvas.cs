/*
 * Passes drawing calls on to the Skia canvas given to Begin, which must run before anything is
 * drawn; End then undoes the component's clips. Shapes are placed by the matrix that OnTransformed
 * copies to the surface. Pictures that are positioned in surface pixels bypass that matrix and put
 * it back afterwards. One Skia paint and one round rectangle are reused for all calls, so each
 * call must fill them before use.
 */
using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Draws on a surface, such as the window or a picture in memory.</summary>
internal sealed class SurfaceCanvas : Canvas
{
    private readonly SKPaint skiaPaint = new();
    private readonly SKRoundRect roundRect = new();
    private SKCanvas surface = null!; // set by Begin

    /// <summary>Prepares the canvas for the next component.</summary>
    /// <param name="target">The surface to draw on.</param>
    /// <param name="transform">Converts positions in the component's box to pixels of the surface.</param>
    /// <param name="isStationary">Whether the component has stopped moving.</param>
    public void Begin(SKCanvas target, in Matrix3x2 transform, bool isStationary, bool isSoftwareRendering)
    {
        // Must be set first, because OnTransformed writes the matrix to this surface.
        surface = target;
        Reset(transform, isStationary, isSoftwareRendering);
        OnTransformed();
    }

    /// <summary>Removes the clips that the component has added.</summary>
    public void End() => RestoreToCount(0);

    /// <summary>
    /// Skia keeps the translation in the last column, Matrix3x2 in the last row, so the values are
    /// transposed: M31 and M32 become the third value of the first and second row.
    /// </summary>
    public static SKMatrix ToSkia(in Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);

    /// <summary>
    /// The returned paint is shared and is overwritten by the next call, so use it at once and do
    /// not keep it.
    /// </summary>
    private SKPaint PreparePaint(in Paint paint)
    {
        paint.CopyTo(skiaPaint);
        return skiaPaint;
    }

    // ---- transforms and clips

    private protected override void OnTransformed() => surface.SetMatrix(ToSkia(Matrix));

    /// <summary>
    /// Skia saves the matrix together with the clip, so RestoreClip brings back both.
    /// </summary>
    private protected override void SaveClip() => surface.Save();

    private protected override void RestoreClip() => surface.Restore();

    /// <summary>
    /// Not antialiased, unlike the round clip: a pixel at the edge is either inside or outside.
    /// </summary>
    public override void ClipRect(SKRect box)
    {
        SaveBeforeFirstClip();
        surface.ClipRect(box);
    }

    public override void ClipRoundRect(SKRect box, float radius)
    {
        SaveBeforeFirstClip();
        // Skia reduces radii that do not fit: a box of 100 by 40 with radius 30 gets corners of
        // 20.
        roundRect.SetRect(box, radius, radius);
        surface.ClipRoundRect(roundRect, antialias: true);
    }

    public override void ClipPath(SKPath path, bool antialias = true)
    {
        SaveBeforeFirstClip();
        surface.ClipPath(path, antialias: antialias);
    }

    // End restores the state without the clip.
    private void SaveBeforeFirstClip()
    {
        // A clip added inside a saved state disappears with that state, so a new one is needed
        // only if there is none.
        if (!HasSavedState)
        {
            Save();
        }
    }

    // ---- shapes

    public override void DrawRect(SKRect box, in Paint paint) => surface.DrawRect(box, PreparePaint(paint));

    public override void DrawRoundRect(SKRect box, float radiusX, float radiusY, in Paint paint) =>
        surface.DrawRoundRect(box, radiusX, radiusY, PreparePaint(paint));

    public override void DrawCircle(float x, float y, float radius, in Paint paint) =>
        surface.DrawCircle(x, y, radius, PreparePaint(paint));

    /// <summary>
    /// Angles are in degrees, clockwise from the right: start 0 and sweep 90 run from the right to
    /// the bottom. Without the centre, a stroke follows only the curve.
    /// </summary>
    public override void DrawArc(SKRect oval, float startAngle, float sweepAngle, in Paint paint) =>
        surface.DrawArc(oval, startAngle, sweepAngle, useCenter: false, PreparePaint(paint));

    public override void DrawPath(SKPath path, in Paint paint) => surface.DrawPath(path, PreparePaint(paint));

    public override void DrawText(SKTextBlob text, float x, float y, in Paint paint) => surface.DrawText(text, x, y, PreparePaint(paint));

    // ---- pictures

    private protected override void DrawUnscaledImage(SKImage image, float left, float top, in Paint paint, SKRectI opaqueArea)
    {
        // The position is in surface pixels, so the component's matrix must not apply. It is set
        // again below for the shapes that follow.
        surface.ResetMatrix();
        surface.DrawImage(image, left, top, SKSamplingOptions.Default, PreparePaint(paint));
        surface.SetMatrix(ToSkia(Matrix));
    }

    private protected override void DrawScaledImage(SKImage image, SKRect box, SKSamplingOptions sampling, in Paint paint) =>
        surface.DrawImage(image, box, sampling, PreparePaint(paint));

    /// <summary>
    /// The side width is the same in the picture and on the surface, so only the middle part
    /// absorbs the difference in width.
    /// </summary>
    private protected override void DrawImageWithUnscaledSides(
        SKImage image, float sidePixels, SKRect pixelBox, in Paint paint, SKRectI opaqueArea)
    {
        surface.ResetMatrix();
        DrawStretchedParts(image, sidePixels, pixelBox, sidePixels, SKSamplingOptions.Default, paint);
        surface.SetMatrix(ToSkia(Matrix));
    }

    /// <summary>
    /// The sides are scaled by the same factor as the height and so keep their proportions: sides
    /// of 20 in a picture 64 high become 10 in a box 32 high.
    /// </summary>
    private protected override void DrawImageWithScaledSides(SKImage image, float sidePixels, SKRect box, in Paint paint) =>
        DrawStretchedParts(image, sidePixels, box, sidePixels * box.Height / image.Height, new(SKFilterMode.Linear), paint);

    /// <summary>
    /// Splits the picture into left side, middle and right side. A picture 100 wide with sides of
    /// 20, drawn 300 wide with the same sides, has its middle stretched from 60 to 260. The box
    /// must be at least two target sides wide, or the edges of the middle part swap.
    /// </summary>
    private void DrawStretchedParts(
        SKImage image, float sideWidth, SKRect box, float targetSideWidth, SKSamplingOptions sampling, in Paint paint)
    {
        SKPaint aliasedPaint = PreparePaint(paint);
        aliasedPaint.IsAntialias = false; // antialiased edges would leave seams between the parts
        DrawPart(0, sideWidth, box.Left, box.Left + targetSideWidth);
        DrawPart(sideWidth, image.Width - sideWidth, box.Left + targetSideWidth, box.Right - targetSideWidth);
        DrawPart(image.Width - sideWidth, image.Width, box.Right - targetSideWidth, box.Right);

        // Each part takes the full height, so all three are stretched equally in that direction.
        void DrawPart(float sourceLeft, float sourceRight, float targetLeft, float targetRight)
        {
            SKRect sourceBox = new(sourceLeft, 0, sourceRight, image.Height);
            SKRect targetBox = new(targetLeft, box.Top, targetRight, box.Bottom);
            surface.DrawImage(image, sourceBox, targetBox, sampling, aliasedPaint);
        }
    }
}

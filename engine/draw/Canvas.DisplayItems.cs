using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Recording: describes what a component draws, without drawing it.</summary>
public sealed partial class Canvas
{
    // In pixels of the window: the bounds of the current clip, and a rectangle in it that no rounded corner cuts.
    private SKRect clipBounds, innerArea;

    // The clip of the nodes around the component, without the clips that the component adds itself.
    private SKRect outerClipBounds;

    // What has been recorded since BeginRecording, for the display item.
    private Fingerprint fingerprint;
    private SKRect visibleBounds, curvedClipBounds;
    private SKRectI opaqueArea;
    private bool isIndivisible, hasFullyClippedShape;
    private float drawNanoseconds;

    /// <summary>A picture with at least this many pixels counts as a background, which lies behind everything else.</summary>
    internal float MinBackgroundPixels { get; set; }

    /// <param name="transform">From the component's box to the pixels of the window.</param>
    /// <param name="isStationary">Whether the component does not move, so that its pictures are aligned to whole pixels.</param>
    /// <param name="displayClip">The clip of the nodes around the component.</param>
    internal void BeginRecording(in Matrix3x2 transform, bool isStationary, in DisplayClip displayClip)
    {
        (target, matrix, this.isStationary) = (null, transform, isStationary);
        (clipBounds, innerArea, outerClipBounds) = (displayClip.Bounds, displayClip.InnerArea, displayClip.Bounds);
        (fingerprint, visibleBounds, curvedClipBounds, opaqueArea, isIndivisible, hasFullyClippedShape, drawNanoseconds) = (default, SKRect.Empty, SKRect.Empty, SKRectI.Empty, false, false, 0);
        savedStates.Clear();
        fingerprint.Add(displayClip.Fingerprint);
        fingerprint.Add(transform);
    }

    /// <summary>Stores what has been recorded since <see cref="BeginRecording"/> in a display item.</summary>
    internal void EndRecording(ref DisplayItem item)
    {
        (item.Bounds, item.Fingerprint, item.OpaqueArea, item.DrawNanoseconds, item.HasFullyClippedShape) = (Rects.RoundOutwards(visibleBounds), fingerprint.Value, opaqueArea, drawNanoseconds, hasFullyClippedShape);
        item.IndivisibleArea = isIndivisible ? Rects.RoundOutwards(Rects.Union(visibleBounds, curvedClipBounds)) : SKRectI.Empty;
    }

    // parameter1 and parameter2 stand for everything else that changes the look of the shape, such as its corner radii.
    private void RecordShape(ShapeKind shape, SKRect box, in Paint paint, float parameter1 = 0, float parameter2 = 0)
    {
        fingerprint.Add(shape.Id);
        fingerprint.Add(box);
        fingerprint.Add(parameter1, parameter2);
        paint.AddTo(ref fingerprint);
        float margin = paint.StrokeMargin;
        SKRect bounds = Rects.TransformBounds(new(box.Left - margin, box.Top - margin, box.Right + margin, box.Bottom + margin), matrix);
        bounds = new(bounds.Left - 1, bounds.Top - 1, bounds.Right + 1, bounds.Bottom + 1); // antialiasing can colour the neighbouring pixels
        hasFullyClippedShape |= Rects.Overlap(outerClipBounds, bounds).IsEmpty;
        bounds = Rects.Overlap(clipBounds, bounds);
        visibleBounds = Rects.Union(visibleBounds, bounds);
        isIndivisible |= shape.IsCurved;
        drawNanoseconds += bounds.Width * bounds.Height * (IsRotated ? shape.RotatedNanosecondsPerPixel : shape.NanosecondsPerPixel);
    }

    // Records a picture that is drawn without scaling. The bounds and the opaque area are in pixels of the window.
    private void RecordPixels(SKImage image, SKRect bounds, SKRect opaqueArea, in Paint paint, float sideFraction = 0)
    {
        Matrix3x2 savedMatrix = matrix;
        matrix = Matrix3x2.Identity;
        fingerprint.Add(image.UniqueId);
        RecordShape(ShapeKind.UnscaledImage, bounds, paint, sideFraction);
        RecordOpaqueArea(opaqueArea, paint);
        matrix = savedMatrix;
    }

    private void RecordClip(ShapeKind shape, SKRect box, float radius = 0)
    {
        fingerprint.Add(-shape.Id); // negative: clipping to a shape must not look like drawing it
        fingerprint.Add(box);
        fingerprint.Add(radius);
        SKRect bounds = Rects.TransformBounds(box, matrix);
        if (shape.IsCurved)
        {
            isIndivisible = true;
            curvedClipBounds = Rects.Union(curvedClipBounds, Rects.Overlap(clipBounds, bounds)); // the clip can reach far beyond what is drawn in it
        }

        clipBounds = Rects.Overlap(clipBounds, bounds);
        innerArea = !shape.IsCurved && IsUpright ? Rects.Overlap(innerArea, bounds) : SKRect.Empty;
    }

    /// <summary>Limits the recorded area to a circle. Called before drawing a picture that is empty outside this circle.</summary>
    internal void LimitVisibleArea(float x, float y, float radius)
    {
        if (target == null)
        {
            Vector2 centre = Vector2.Transform(new(x, y), matrix);
            radius *= Math.Max(new Vector2(matrix.M11, matrix.M12).Length(), new Vector2(matrix.M21, matrix.M22).Length());
            clipBounds = Rects.Overlap(clipBounds, new(centre.X - radius, centre.Y - radius, centre.X + radius, centre.Y + radius));
        }
    }

    // Remembers the largest box that hides everything behind it.
    private void RecordOpaqueArea(SKRect box, in Paint paint)
    {
        if (paint.Color.Alpha < 255 || paint.ColorFilter != null || !IsUpright || innerArea.IsEmpty || box.Width <= 0 || box.Height <= 0)
        {
            return;
        }

        SKRectI wholePixels = Rects.RoundInwards(Rects.Overlap(innerArea, Rects.TransformBounds(box, matrix)));
        if (Rects.CountPixels(wholePixels) > Rects.CountPixels(opaqueArea))
        {
            opaqueArea = wholePixels;
        }
    }
}

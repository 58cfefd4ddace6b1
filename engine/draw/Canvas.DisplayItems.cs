using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>The part of the canvas that records what a component draws, without drawing it.</summary>
public sealed partial class Canvas
{
    // The bounds of the current clip, and a rectangle in which the clip hides nothing. Both are in pixels of the window.
    private SKRect clipBounds, unclippedArea;

    // The bounds of the clips that the component's ancestors apply, without clips that the component itself adds.
    private SKRect outerClipBounds;

    // The results of the current recording. EndRecording copies them to a display item.
    private Fingerprint fingerprint;
    private SKRect visibleBounds, curvedClipBounds;
    private SKRectI opaqueArea;
    private bool isRedrawnAsWhole, hasShapeOutsideClip;
    private float drawNanoseconds;

    /// <summary>A picture with at least this many pixels counts as a background, which lies behind everything else.</summary>
    internal float MinBackgroundPixels { get; set; }

    /// <param name="transform">Converts positions in the component's box to pixels of the window.</param>
    /// <param name="isStationary">Whether the component has stopped moving. Its pictures are then aligned to whole pixels.</param>
    /// <param name="displayClip">The clip that the component's ancestors apply.</param>
    internal void BeginRecording(in Matrix3x2 transform, bool isStationary, in DisplayClip displayClip)
    {
        target = null;
        matrix = transform;
        this.isStationary = isStationary;
        clipBounds = displayClip.Bounds;
        unclippedArea = displayClip.UnclippedArea;
        outerClipBounds = displayClip.Bounds;

        fingerprint = default;
        visibleBounds = SKRect.Empty;
        curvedClipBounds = SKRect.Empty;
        opaqueArea = SKRectI.Empty;
        isRedrawnAsWhole = false;
        hasShapeOutsideClip = false;
        drawNanoseconds = 0;

        savedStates.Clear();
        fingerprint.Add(displayClip.Fingerprint);
        fingerprint.Add(transform);
    }

    /// <summary>Stores what has been recorded since <see cref="BeginRecording"/> in a display item.</summary>
    internal void EndRecording(ref DisplayItem item)
    {
        item.Bounds = Rects.RoundOutwards(visibleBounds);
        item.Fingerprint = fingerprint.Value;
        item.OpaqueArea = opaqueArea;
        item.DrawNanoseconds = drawNanoseconds;
        item.HasShapeOutsideClip = hasShapeOutsideClip;
        item.AreaRedrawnAsWhole = isRedrawnAsWhole ? Rects.RoundOutwards(Rects.Union(visibleBounds, curvedClipBounds)) : SKRectI.Empty;
    }

    // parameter1 and parameter2 are other values that determine how the shape looks, such as its corner radii.
    private void RecordShape(ShapeKind shape, SKRect box, in Paint paint, float parameter1 = 0, float parameter2 = 0)
    {
        fingerprint.Add(shape.Id);
        fingerprint.Add(box);
        fingerprint.Add(parameter1, parameter2);
        paint.AddTo(ref fingerprint);
        float margin = paint.StrokeMargin;
        SKRect bounds = Rects.TransformBounds(new(box.Left - margin, box.Top - margin, box.Right + margin, box.Bottom + margin), matrix);

        // Antialiasing can colour the neighbouring pixels.
        bounds = new(bounds.Left - 1, bounds.Top - 1, bounds.Right + 1, bounds.Bottom + 1);
        hasShapeOutsideClip |= Rects.Overlap(outerClipBounds, bounds).IsEmpty;
        bounds = Rects.Overlap(clipBounds, bounds);
        visibleBounds = Rects.Union(visibleBounds, bounds);
        isRedrawnAsWhole |= shape.IsRedrawnAsWhole;
        drawNanoseconds += bounds.Width * bounds.Height * (IsRotated ? shape.NanosecondsPerRotatedPixel : shape.NanosecondsPerPixel);
    }

    // Records a picture that is drawn without scaling. The bounds and the opaque area are in pixels of the window.
    private void RecordUnscaledImage(SKImage image, SKRect bounds, SKRect opaqueArea, in Paint paint, float fixedSideFraction = 0)
    {
        Matrix3x2 savedMatrix = matrix;
        matrix = Matrix3x2.Identity;
        fingerprint.Add(image.UniqueId);
        RecordShape(ShapeKind.UnscaledImage, bounds, paint, fixedSideFraction);
        RecordOpaqueArea(opaqueArea, paint);
        matrix = savedMatrix;
    }

    private void RecordClip(ShapeKind shape, SKRect box, float radius = 0)
    {
        fingerprint.Add(-shape.Id); // negative, so that clipping to a shape gives another fingerprint than drawing the shape
        fingerprint.Add(box);
        fingerprint.Add(radius);
        SKRect bounds = Rects.TransformBounds(box, matrix);
        if (shape.IsRedrawnAsWhole)
        {
            isRedrawnAsWhole = true;

            // The area to redraw includes the whole clip, which can be larger than the shapes drawn in it.
            curvedClipBounds = Rects.Union(curvedClipBounds, Rects.Overlap(clipBounds, bounds));
        }

        clipBounds = Rects.Overlap(clipBounds, bounds);
        unclippedArea = !shape.IsRedrawnAsWhole && IsUnrotated ? Rects.Overlap(unclippedArea, bounds) : SKRect.Empty;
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

    // Records a box that hides everything behind it, if it is the largest such box so far.
    private void RecordOpaqueArea(SKRect box, in Paint paint)
    {
        bool isOpaque = paint.Color.Alpha == 255 && paint.ColorFilter == null;
        bool isEmpty = unclippedArea.IsEmpty || box.Width <= 0 || box.Height <= 0;
        if (!isOpaque || !IsUnrotated || isEmpty)
        {
            return;
        }

        SKRectI wholePixels = Rects.RoundInwards(Rects.Overlap(unclippedArea, Rects.TransformBounds(box, matrix)));
        if (Rects.CountPixels(wholePixels) > Rects.CountPixels(opaqueArea))
        {
            opaqueArea = wholePixels;
        }
    }
}

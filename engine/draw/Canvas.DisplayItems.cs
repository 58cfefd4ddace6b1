using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>The first round: what a component would draw becomes a <see cref="RecordShape"/>.</summary>
public sealed partial class Canvas
{
    // In pixels of the window: what the clips leave, and where no round corner of theirs takes anything away.
    private SKRect clip, open;

    // The clip that others have laid round the component.
    private SKRect outerClip;

    // What becomes the note.
    private Fingerprint fingerprint;
    private SKRect visibleBounds, curvedClipBounds;
    private SKRectI opaqueArea;
    private bool isIndivisible, hasFullyClippedShape;
    private float drawNanoseconds;

    /// <summary>A picture of so many pixels lies behind all others.</summary>
    internal float MinBackgroundPixels { get; set; }

    /// <param name="transform">The place of the component's box in the window.</param>
    /// <param name="isStationary">It does not move: pictures stand on whole pixels.</param>
    /// <param name="displayClip">The clip through which it is seen.</param>
    internal void BeginRecording(in Matrix3x2 transform, bool isStationary, in DisplayClip displayClip)
    {
        (target, matrix, this.isStationary) = (null, transform, isStationary);
        (clip, open, outerClip) = (displayClip.Bounds, displayClip.InnerArea, displayClip.Bounds);
        (fingerprint, visibleBounds, curvedClipBounds, opaqueArea, isIndivisible, hasFullyClippedShape, drawNanoseconds) = (default, SKRect.Empty, SKRect.Empty, SKRectI.Empty, false, false, 0);
        savedStates.Clear();
        fingerprint.Add(displayClip.Fingerprint);
        fingerprint.Add(transform);
    }

    /// <summary>Tells what has been drawn since the beginning.</summary>
    internal void EndRecording(ref DisplayItem item)
    {
        (item.Bounds, item.Fingerprint, item.OpaqueArea, item.DrawNanoseconds, item.HasFullyClippedShape) = (Rects.RoundOutwards(visibleBounds), fingerprint.Value, opaqueArea, drawNanoseconds, hasFullyClippedShape);
        item.IndivisibleArea = isIndivisible ? Rects.RoundOutwards(Rects.Union(visibleBounds, curvedClipBounds)) : SKRectI.Empty;
    }

    // What else makes a difference to how it looks comes as two numbers.
    private void RecordShape(ShapeKind shape, SKRect box, in Paint paint, float a = 0, float b = 0)
    {
        fingerprint.Add(shape.Id);
        fingerprint.Add(box);
        fingerprint.Add(a, b);
        paint.AddTo(ref fingerprint);
        float reach = paint.StrokeMargin;
        SKRect at = Rects.TransformBounds(new(box.Left - reach, box.Top - reach, box.Right + reach, box.Bottom + reach), matrix);
        at = new(at.Left - 1, at.Top - 1, at.Right + 1, at.Bottom + 1); // a soft edge takes part of the next pixel
        hasFullyClippedShape |= Rects.Overlap(outerClip, at).IsEmpty;
        at = Rects.Overlap(clip, at);
        visibleBounds = Rects.Union(visibleBounds, at);
        isIndivisible |= shape.IsCurved;
        drawNanoseconds += at.Width * at.Height * (IsRotated ? shape.RotatedNanosecondsPerPixel : shape.NanosecondsPerPixel);
    }

    // A picture pixel for pixel, and what of it is solid: both in pixels of the window.
    private void RecordPixels(SKImage image, SKRect bounds, SKRect opaqueArea, in Paint paint, float side = 0)
    {
        Matrix3x2 own = matrix;
        matrix = Matrix3x2.Identity;
        fingerprint.Add(image.UniqueId);
        RecordShape(ShapeKind.UnscaledImage, bounds, paint, side);
        Hide(opaqueArea, paint);
        matrix = own;
    }

    private void RecordClip(ShapeKind shape, SKRect box, float radius = 0)
    {
        fingerprint.Add(-shape.Id); // not the same as drawing it
        fingerprint.Add(box);
        fingerprint.Add(radius);
        SKRect at = Rects.TransformBounds(box, matrix);
        if (shape.IsCurved)
        {
            isIndivisible = true;
            curvedClipBounds = Rects.Union(curvedClipBounds, Rects.Overlap(clip, at)); // it can reach far beyond what is drawn in it
        }

        clip = Rects.Overlap(clip, at);
        open = !shape.IsCurved && IsUpright ? Rects.Overlap(open, at) : SKRect.Empty;
    }

    /// <summary>Nothing of what follows is to be seen farther from a point.</summary>
    internal void LimitVisibleArea(float x, float y, float radius)
    {
        if (target == null)
        {
            Vector2 middle = Vector2.Transform(new(x, y), matrix);
            radius *= Math.Max(new Vector2(matrix.M11, matrix.M12).Length(), new Vector2(matrix.M21, matrix.M22).Length());
            clip = Rects.Overlap(clip, new(middle.X - radius, middle.Y - radius, middle.X + radius, middle.Y + radius));
        }
    }

    /// <summary>Nothing is to be seen any more of what lies behind a box.</summary>
    private void Hide(SKRect box, in Paint paint)
    {
        if (paint.Color.Alpha < 255 || paint.ColorFilter != null || !IsUpright || open.IsEmpty || box.Width <= 0 || box.Height <= 0)
        {
            return;
        }

        SKRectI whole = Rects.RoundInwards(Rects.Overlap(open, Rects.TransformBounds(box, matrix)));
        if (Rects.CountPixels(whole) > Rects.CountPixels(opaqueArea))
        {
            opaqueArea = whole;
        }
    }
}

using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Records where and how a component would be visible, without drawing it. The result is a <see cref="DisplayItem"/>.</summary>
internal sealed class RecordingCanvas : Canvas
{
    /// <summary>The bounds of a clip, and a rectangle in which the clip hides nothing. Both are in pixels of the window.</summary>
    private readonly record struct ClipArea(SKRect Bounds, SKRect UnclippedArea);

    // What the component has drawn so far. All areas are in pixels of the window.
    private struct Recording
    {
        public Fingerprint Fingerprint;
        public SKRect VisibleBounds, CurvedClipBounds;
        public SKRectI OpaqueArea;
        public bool IsRedrawnAsWhole, HasShapeOutsideClip;
        public float DrawNanoseconds;
    }

    private readonly Stack<ClipArea> savedClips = new();
    private Recording recording;

    // The clip that the component's ancestors apply, and the same with the clips that the component itself has added.
    private ClipArea outerClip, clip;

    // A scaled picture with at least this many pixels counts as a ShapeKind.Background.
    private float minBackgroundPixels;

    /// <summary>Prepares the canvas for the next component.</summary>
    /// <param name="transform">Converts positions in the component's box to pixels of the window.</param>
    /// <param name="isStationary">Whether the component has stopped moving.</param>
    /// <param name="list">The display list to which the component will be added.</param>
    /// <param name="clipIndex">The clip that the component's ancestors apply.</param>
    public void Begin(in Matrix3x2 transform, bool isStationary, DisplayList list, int clipIndex)
    {
        DisplayClip displayClip = list.Clips[clipIndex];
        Reset(transform, isStationary, list.IsSoftwareRendering);
        savedClips.Clear();
        outerClip = new(displayClip.Bounds, displayClip.UnclippedArea);
        clip = outerClip;
        minBackgroundPixels = list.SceneBounds.Width * list.SceneBounds.Height / 2;
        recording = default;
        recording.Fingerprint.Add(displayClip.Fingerprint);
        recording.Fingerprint.Add(transform);
    }

    /// <summary>Stores what has been recorded since <see cref="Begin"/> in a display item.</summary>
    public void End(ref DisplayItem item)
    {
        item.Bounds = Rects.RoundOutwards(recording.VisibleBounds);
        item.Fingerprint = recording.Fingerprint.Value;
        item.OpaqueArea = recording.OpaqueArea;
        item.DrawNanoseconds = recording.DrawNanoseconds;
        item.HasShapeOutsideClip = recording.HasShapeOutsideClip;
        if (recording.IsRedrawnAsWhole)
        {
            item.AreaRedrawnAsWhole = Rects.RoundOutwards(Rects.Union(recording.VisibleBounds, recording.CurvedClipBounds));
        }
    }

    // ---- transforms and clips

    private protected override void OnTransformed() => recording.Fingerprint.Add(Matrix);

    private protected override void SaveClip() => savedClips.Push(clip);

    private protected override void RestoreClip() => clip = savedClips.Pop();

    public override void ClipRect(SKRect box) => RecordClip(ShapeKind.Rect, box);

    public override void ClipRoundRect(SKRect box, float radius)
    {
        recording.Fingerprint.Add(radius);
        RecordClip(ShapeKind.RoundRect, box);
    }

    public override void ClipPath(SKPath path, bool antialias = true)
    {
        recording.Fingerprint.Add(path);
        RecordClip(ShapeKind.Path, path.Bounds);
    }

    private void RecordClip(ShapeKind shape, SKRect box)
    {
        recording.Fingerprint.Add(-shape.Id); // negative, so that clipping to a shape gives another fingerprint than drawing the shape
        recording.Fingerprint.Add(box);
        SKRect bounds = Rects.TransformBounds(box, Matrix);
        SKRect clippedBounds = Rects.Overlap(clip.Bounds, bounds);
        if (shape.IsRedrawnAsWhole)
        {
            // The area to redraw includes the whole clip, which can be larger than the shapes drawn in it.
            recording.IsRedrawnAsWhole = true;
            recording.CurvedClipBounds = Rects.Union(recording.CurvedClipBounds, clippedBounds);
        }

        bool hasStraightEdges = !shape.IsRedrawnAsWhole && IsUpright;
        clip = new(clippedBounds, hasStraightEdges ? Rects.Overlap(clip.UnclippedArea, bounds) : SKRect.Empty);
    }

    internal override void LimitVisibleArea(float x, float y, float radius)
    {
        Vector2 centre = Vector2.Transform(new(x, y), Matrix);
        radius *= Math.Max(GetScaleX(Matrix), GetScaleY(Matrix));
        SKRect circleBounds = new(centre.X - radius, centre.Y - radius, centre.X + radius, centre.Y + radius);
        clip = clip with { Bounds = Rects.Overlap(clip.Bounds, circleBounds) };
    }

    // ---- shapes

    public override void DrawRect(SKRect box, in Paint paint)
    {
        RecordShape(ShapeKind.Rect, box, paint);
        if (paint is { Style: SKPaintStyle.Fill, Shader: null } && IsUpright)
        {
            RecordOpaqueArea(Rects.TransformBounds(box, Matrix), paint);
        }
    }

    public override void DrawRoundRect(SKRect box, float radiusX, float radiusY, in Paint paint)
    {
        recording.Fingerprint.Add(radiusX, radiusY);
        RecordShape(ShapeKind.RoundRect, box, paint);
    }

    public override void DrawCircle(float x, float y, float radius, in Paint paint) =>
        RecordShape(ShapeKind.Circle, new(x - radius, y - radius, x + radius, y + radius), paint);

    public override void DrawArc(SKRect oval, float startAngle, float sweepAngle, in Paint paint)
    {
        recording.Fingerprint.Add(startAngle, sweepAngle);
        RecordShape(ShapeKind.Arc, oval, paint);
    }

    public override void DrawPath(SKPath path, in Paint paint)
    {
        recording.Fingerprint.Add(path);
        RecordShape(ShapeKind.Path, path.Bounds, paint);
    }

    public override void DrawText(SKTextBlob text, float x, float y, in Paint paint)
    {
        recording.Fingerprint.Add(text.UniqueId);
        SKRect bounds = text.Bounds;
        bounds.Offset(x, y);
        RecordShape(ShapeKind.Text, bounds, paint);
    }

    private void RecordShape(ShapeKind shape, SKRect box, in Paint paint)
    {
        float margin = paint.StrokeMargin;
        RecordShape(shape, box, Rects.TransformBounds(SKRect.Inflate(box, margin, margin), Matrix), paint);
    }

    private void RecordShape(ShapeKind shape, SKRect box, SKRect pixelBox, in Paint paint)
    {
        recording.Fingerprint.Add(shape.Id);
        recording.Fingerprint.Add(box);
        paint.AddTo(ref recording.Fingerprint);
        SKRect bounds = SKRect.Inflate(pixelBox, 1, 1); // antialiasing can colour the neighbouring pixels
        recording.HasShapeOutsideClip |= Rects.Overlap(outerClip.Bounds, bounds).IsEmpty;
        bounds = Rects.Overlap(clip.Bounds, bounds);
        recording.VisibleBounds = Rects.Union(recording.VisibleBounds, bounds);
        recording.IsRedrawnAsWhole |= shape.IsRedrawnAsWhole;
        recording.DrawNanoseconds +=
            bounds.Width * bounds.Height * (IsRotated ? shape.NanosecondsPerRotatedPixel : shape.NanosecondsPerPixel);
    }

    // Records a box that hides everything behind it, if it is the largest such box so far.
    private void RecordOpaqueArea(SKRect pixelBox, in Paint paint)
    {
        bool isOpaque = paint.Color.Alpha == 255 && paint.ColorFilter == null;
        SKRectI wholePixels = isOpaque ? Rects.RoundInwards(Rects.Overlap(clip.UnclippedArea, pixelBox)) : SKRectI.Empty;
        if (Rects.CountPixels(wholePixels) > Rects.CountPixels(recording.OpaqueArea))
        {
            recording.OpaqueArea = wholePixels;
        }
    }

    // ---- pictures

    private protected override void DrawUnscaledImage(SKImage image, float left, float top, in Paint paint, SKRectI opaqueArea)
    {
        SKRect bounds = SKRect.Create(left, top, image.Width, image.Height);
        RecordUnscaledImage(image, bounds, paint);
        RecordOpaqueArea(SKRect.Create(left + opaqueArea.Left, top + opaqueArea.Top, opaqueArea.Width, opaqueArea.Height), paint);
    }

    private protected override void DrawImageWithUnscaledSides(
        SKImage image, float sidePixels, SKRect pixelBox, in Paint paint, SKRectI opaqueArea)
    {
        recording.Fingerprint.Add(sidePixels);
        RecordUnscaledImage(image, pixelBox, paint);
        bool isCentreOpaque = opaqueArea.Left <= sidePixels && opaqueArea.Right >= image.Width - sidePixels;
        if (isCentreOpaque)
        {
            float right = pixelBox.Right - (image.Width - opaqueArea.Right);
            SKRect opaqueBox = new(pixelBox.Left + opaqueArea.Left, pixelBox.Top + opaqueArea.Top, right, pixelBox.Top + opaqueArea.Bottom);
            RecordOpaqueArea(opaqueBox, paint);
        }
    }

    private void RecordUnscaledImage(SKImage image, SKRect pixelBox, in Paint paint)
    {
        recording.Fingerprint.Add(image.UniqueId);
        RecordShape(ShapeKind.UnscaledImage, pixelBox, pixelBox, paint);
    }

    private protected override void DrawScaledImage(SKImage image, SKRect box, SKSamplingOptions sampling, in Paint paint)
    {
        SKRect pixelBox = Rects.TransformBounds(box, Matrix);
        bool isBackground = pixelBox.Width * pixelBox.Height >= minBackgroundPixels;
        recording.Fingerprint.Add(image.UniqueId);
        recording.Fingerprint.Add((float)sampling.Filter, (float)sampling.Mipmap);
        RecordShape(isBackground ? ShapeKind.Background : ShapeKind.Image, box, pixelBox, paint);
    }

    private protected override void DrawImageWithScaledSides(SKImage image, float sidePixels, SKRect box, in Paint paint)
    {
        recording.Fingerprint.Add(image.UniqueId);
        recording.Fingerprint.Add(sidePixels);
        RecordShape(ShapeKind.Image, box, paint);
    }
}

using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Scrolls its first child, which can be larger than the node, by dragging the child or the scroll bar, by the mouse wheel or from code.
/// </summary>
public sealed class ScrollView : Component, IHitTarget
{
    private const double WheelSeconds = 0.18, WheelSnapSeconds = 0.3, ReleaseSnapSeconds = 0.35;
    private const float BarThickness = 8, MinThumbLength = 40;

    // How far from the scroll bar a press still hits the bar, and how far the thumb grows at each side while the pointer is there.
    private const float BarPressMargin = 6, HoverGrowth = 2;
    private readonly ScrollInertia inertia = new();
    private float offset, lastMaxOffset;
    private (Tween Tween, float Target)? smoothScroll;

    // The offset when the player began to drag the scroll bar; null if they are not dragging it.
    private float? offsetBeforeBarDrag;
    private Raster? trackRaster, thumbRaster;

    public bool IsHorizontal { get; set; }

    /// <summary>Whether the view stays at the end when the content grows, as in a chat.</summary>
    public bool SticksToEnd { get; set; }

    /// <summary>The look of the scroll bar, which is only visible if the content does not fit. Null for no scroll bar.</summary>
    public ScrollBar? Bar { get; set; }

    /// <summary>How far the scroll bar extends beyond the node's edge. Negative values move the bar inwards.</summary>
    public float BarOverhang { get; set; } = 2;

    /// <summary>The space between each end of the scroll bar and the edge of the node, for example because of round corners.</summary>
    public float BarEndMargin { get; set; }

    /// <summary>How far one step of the mouse wheel scrolls.</summary>
    public float WheelStep { get; set; } = 120;

    /// <summary>Returns the allowed offset that is nearest to the given offset. If null, the content can stop anywhere.</summary>
    public Func<float, float>? GetSnappedOffset { get; set; }

    public Action? DragEnded { get; set; }
    public Action<float>? Scrolled { get; set; }

    public Node? Content => Node.Children.Count > 0 ? Node.Children[0] : null;

    /// <summary>The maximum offset; 0 if the content fits.</summary>
    public float MaxOffset
    {
        get
        {
            if (Content is not { } content)
            {
                return 0;
            }

            return Math.Max(0, IsHorizontal ? content.Width - Node.Width : content.Height - Node.Height);
        }
    }

    /// <summary>How far the content is scrolled: the length that is hidden above (or to the left of) the visible part.</summary>
    public float Offset
    {
        get => offset;
        set
        {
            StopScrolling();
            ApplyOffset(value);
        }
    }

    public bool IsAtEnd => offset >= MaxOffset - 1;

    /// <summary>Scrolls to an offset in the given time.</summary>
    public Tween ScrollTo(float to, double seconds)
    {
        StopScrolling();
        return Node.Animate("scroll", () => offset, to, seconds, ApplyOffset);
    }

    /// <summary>Whether the centre of a node in the content is scrolled out of view.</summary>
    internal bool IsOutOfView(Node node)
    {
        Vector2 centre = Node.FromCanvasPoint(node.ToCanvasPoint(node.Size / 2));
        return IsHorizontal ? centre.X < 0 || centre.X > Node.Width : centre.Y < 0 || centre.Y > Node.Height;
    }

    /// <summary>Scrolls immediately, but only as far as necessary to show the whole of a node in the content.</summary>
    internal void ScrollIntoView(Node node)
    {
        Vector2 margin = new(8); // for the focus ring
        Vector2 start = Node.FromCanvasPoint(node.ToCanvasPoint(default)) - margin;
        Vector2 end = start + node.Size + 2 * margin;
        Vector2 distance = Vector2.Min(start, Vector2.Max(end - Node.Size, default)); // negative if the start is hidden
        float newOffset = offset + (IsHorizontal ? distance.X : distance.Y);
        if (newOffset != offset)
        {
            Offset = GetSnappedOffset?.Invoke(newOffset) ?? newOffset;
        }
    }

    private void StopScrolling()
    {
        Node.StopTweens("scroll");
        inertia.Stop();
    }

    private void ApplyOffset(float newOffset)
    {
        if (Content is not { } content)
        {
            return;
        }

        newOffset = Math.Clamp(newOffset, 0, MaxOffset);
        bool moved = newOffset != offset;
        offset = newOffset;
        Box box = content.Box;
        content.Position += IsHorizontal ? new Vector2(-offset - box.X, 0) : new Vector2(0, offset + box.Y);
        if (moved)
        {
            Scrolled?.Invoke(offset);
        }
    }

    protected override void OnUpdate(double seconds)
    {
        float maxOffset = MaxOffset;
        if (maxOffset != lastMaxOffset)
        {
            bool wasAtEnd = offset >= lastMaxOffset - 1;
            lastMaxOffset = maxOffset;
            if (!inertia.IsDragging && (SticksToEnd && wasAtEnd || offset > maxOffset))
            {
                ApplyOffset(maxOffset);
            }
        }

        float distance = inertia.Update(Host.Now, seconds);
        if (distance != 0)
        {
            float newOffset = offset + distance;
            if (newOffset < 0 || newOffset > maxOffset)
            {
                inertia.Stop();
            }

            ApplyOffset(newOffset);
        }
    }

    // ---- scroll bar

    /// <summary>The area along which the thumb moves. The bar can lie next to the content, outside the node.</summary>
    private SKRect BarTrack => IsHorizontal
        ? new(BarEndMargin, Node.Height - BarThickness + BarOverhang, Node.Width - BarEndMargin, Node.Height + BarOverhang)
        : new(Node.Width - BarThickness + BarOverhang, BarEndMargin, Node.Width + BarOverhang, Node.Height - BarEndMargin);

    /// <summary>The length of the thumb, and how far the thumb can move.</summary>
    private (float ThumbLength, float ThumbRange) MeasureThumb()
    {
        float trackLength = IsHorizontal ? BarTrack.Width : BarTrack.Height;
        float thumbLength = Math.Max(MinThumbLength, trackLength * trackLength / (trackLength + MaxOffset));
        return (thumbLength, Math.Max(1, trackLength - thumbLength));
    }

    private bool IsOnBar(Vector2 point)
    {
        SKRect pressArea = SKRect.Inflate(BarTrack, BarPressMargin, BarPressMargin);
        return Bar != null && MaxOffset > 0 && pressArea.Contains(point.X, point.Y);
    }

    float IHitTarget.HitMargin => Bar == null ? 0 : Math.Max(0, BarOverhang + BarPressMargin);

    bool IHitTarget.IsHit(Vector2 point) =>
        point.X >= 0 && point.Y >= 0 && point.X <= Node.Width && point.Y <= Node.Height || IsOnBar(point);

    // ---- pointer

    protected internal override bool Accepts(PointerEvent pointerEvent) => pointerEvent is PointerEvent.DragBegin or PointerEvent.Wheel;

    protected internal override float GetDragDistance(Vector2 movement)
    {
        bool reactsToDrag = MaxOffset > 0 || DragEnded != null;
        return reactsToDrag ? Math.Abs(IsHorizontal ? movement.X : movement.Y) : 0;
    }

    protected internal override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        float distance = IsHorizontal ? -pointer.Delta.X : pointer.Delta.Y;
        switch (pointerEvent)
        {
            case PointerEvent.DragBegin:
                StopScrolling();
                inertia.BeginDrag();
                offsetBeforeBarDrag = IsOnBar(Node.FromCanvasPoint(pointer.PressPosition)) ? offset : null;
                break;
            case PointerEvent.Drag when offsetBeforeBarDrag is { } startOffset:
                Vector2 dragged = Node.FromCanvasPoint(pointer.Position) - Node.FromCanvasPoint(pointer.PressPosition);
                ApplyOffset(startOffset + (IsHorizontal ? dragged.X : dragged.Y) * MaxOffset / MeasureThumb().ThumbRange);
                break;
            case PointerEvent.Drag:
                inertia.Drag(distance);
                ApplyOffset(offset + distance);
                break;
            case PointerEvent.DragEnd:
                offsetBeforeBarDrag = null;
                float speed = inertia.EndDrag(Host.Now);
                if (GetSnappedOffset != null)
                {
                    ScrollSmoothly(offset + 0.3f * speed, ReleaseSnapSeconds); // a fast drag skips several snap positions
                }

                DragEnded?.Invoke();
                break;
            case PointerEvent.Wheel:
                ScrollByWheel(pointer.WheelSteps);
                break;
        }
    }

    /// <summary>Stops the content if it is still moving after a drag. Returns whether it was moving visibly.</summary>
    internal bool StopInertia()
    {
        bool wasMoving = inertia.IsMovingVisibly;
        inertia.Stop();
        return wasMoving;
    }

    /// <summary>The number of wheel steps to the next page. The last lines of the previous page stay visible.</summary>
    internal float WheelStepsPerPage => 0.8f * (IsHorizontal ? Node.Width : Node.Height) / WheelStep;

    /// <summary>Scrolls as if the mouse wheel had been turned. Positive steps scroll towards the start of the content.</summary>
    internal void ScrollByWheel(float steps)
    {
        // Steps in quick succession add up: each starts from the target of the previous one. That target is not snapped, because a
        // touchpad sends many small steps.
        float startOffset = smoothScroll is ({ Done: false }, var target) ? target : offset;
        ScrollSmoothly(startOffset - steps * WheelStep, GetSnappedOffset == null ? WheelSeconds : WheelSnapSeconds);
    }

    private void ScrollSmoothly(float to, double seconds)
    {
        to = Math.Clamp(to, 0, MaxOffset);
        float snappedOffset = Math.Clamp(GetSnappedOffset?.Invoke(to) ?? to, 0, MaxOffset);
        smoothScroll = (ScrollTo(snappedOffset, seconds).With(Ease.CubicOut), to);
    }

    protected override void OnDisable() => inertia.Cancel();

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        float maxOffset = MaxOffset;
        if (Bar == null || maxOffset <= 0)
        {
            return;
        }

        // The bar is drawn by this node, so it can lie next to the content, outside the area to which the children are clipped.
        SKRect track = BarTrack;
        (float thumbLength, float thumbRange) = MeasureThumb();
        float thumbStart = BarEndMargin + thumbRange * offset / maxOffset;
        SKRect thumb = IsHorizontal
            ? new(thumbStart, track.Top, thumbStart + thumbLength, track.Bottom)
            : new(track.Left, thumbStart, track.Right, thumbStart + thumbLength);
        if (offsetBeforeBarDrag != null || IsOnBar(Node.FromCanvasPoint(Host.Input.Mouse.Position)))
        {
            thumb.Inflate(HoverGrowth, HoverGrowth);
        }

        trackRaster = painter.Pictures.Get(trackRaster, Bar.Track, track.Width, track.Height, painter.Scale);
        painter.Draw(trackRaster, track, alpha);
        thumbRaster = painter.Pictures.Get(thumbRaster, Bar.Thumb, thumb.Width, thumb.Height, painter.Scale);
        painter.Draw(thumbRaster, thumb, alpha);
    }
}

/// <summary>The look of a scroll bar.</summary>
public sealed record ScrollBar(Drawing Track, Drawing Thumb);

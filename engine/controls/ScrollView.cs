using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Scrolls its first child, which can be larger than the node, by dragging, by the mouse wheel or from code.
/// </summary>
public sealed class ScrollView : Component, IHitTarget
{
    private const float MinInertiaSpeed = 100;
    private Raster? trackRaster, thumbRaster;
    private float offset, speed;
    private bool dragging;
    private float distanceSinceMeasurement;
    private double lastMeasurementTime;
    private Tween? smoothScrollTween;
    private float smoothScrollTarget;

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
            speed = 0;
            ApplyOffset(Math.Clamp(value, 0, MaxOffset));
        }
    }

    public bool IsAtEnd => offset >= MaxOffset - 1;

    /// <summary>Scrolls to an offset in the given time.</summary>
    public Tween ScrollTo(float to, double seconds) =>
        Node.Animate("scroll", () => offset, to, seconds, value => ApplyOffset(Math.Clamp(value, 0, MaxOffset)));

    private void ApplyOffset(float to)
    {
        if (Content is not { } content)
        {
            return;
        }

        bool moved = to != offset;
        offset = to;
        Box box = content.Box;
        content.Position += IsHorizontal ? new Vector2(-offset - box.X, 0) : new Vector2(0, offset + box.Y);
        if (moved)
        {
            Scrolled?.Invoke(offset);
        }
    }

    private float lastMaxOffset;

    protected override void OnUpdate(double seconds)
    {
        float maxOffset = MaxOffset;
        if (maxOffset != lastMaxOffset)
        {
            bool wasAtEnd = offset >= lastMaxOffset - 1;
            lastMaxOffset = maxOffset;
            if (SticksToEnd && wasAtEnd && !dragging)
            {
                ApplyOffset(maxOffset);
            }
            else if (offset > maxOffset && !dragging)
            {
                ApplyOffset(maxOffset);
            }
        }

        MeasureSpeed();
        if (!dragging && Math.Abs(speed) > 1)
        {
            float speedFactor = MathF.Pow(0.05f, (float)seconds);
            // The speed falls to 5 % within each second. The distance is the speed lost in this frame times 1 / ln 20, about 1 / 3.
            float newOffset = offset + speed * (1 - speedFactor) / 3;
            speed *= speedFactor;
            if (newOffset < 0 || newOffset > maxOffset)
            {
                speed = 0;
            }

            ApplyOffset(Math.Clamp(newOffset, 0, maxOffset));
        }
    }

    // A mouse can report one movement per frame or ten, so the speed is measured as distance per time, once per frame.
    private void MeasureSpeed()
    {
        float seconds = (float)(Host.Now - lastMeasurementTime);
        lastMeasurementTime = Host.Now;
        if (dragging && seconds > 0)
        {
            speed += (distanceSinceMeasurement / seconds - speed) * (1 - MathF.Exp(-seconds / 0.04f));
            distanceSinceMeasurement = 0;
        }
    }

    protected internal override bool Accepts(PointerEvent pointerEvent) => pointerEvent is PointerEvent.DragBegin or PointerEvent.Wheel;

    protected internal override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        float distance = IsHorizontal ? -pointer.Delta.X : pointer.Delta.Y;
        switch (pointerEvent)
        {
            case PointerEvent.DragBegin:
                Node.StopTweens("scroll");
                dragging = true;
                speed = distanceSinceMeasurement = 0;
                break;
            case PointerEvent.Drag:
                distanceSinceMeasurement += distance;
                ApplyOffset(Math.Clamp(offset + distance, 0, MaxOffset));
                break;
            case PointerEvent.DragEnd:
                if (distanceSinceMeasurement != 0)
                {
                    MeasureSpeed();
                }

                dragging = false;
                speed = Math.Abs(speed) < MinInertiaSpeed ? 0 : speed;
                if (GetSnappedOffset != null)
                {
                    ScrollSmoothly(offset + speed * 0.3f, 0.35);
                }

                DragEnded?.Invoke();
                break;
            case PointerEvent.Wheel:
                // Wheel steps in quick succession add up: each starts from the target of the previous one.
                float startOffset = smoothScrollTween is { Done: false } ? smoothScrollTarget : offset;
                ScrollSmoothly(startOffset - pointer.WheelSteps * WheelStep, GetSnappedOffset == null ? 0.18 : 0.3);
                break;
        }
    }

    private void ScrollSmoothly(float to, double seconds)
    {
        speed = 0;
        to = Math.Clamp(to, 0, MaxOffset);
        to = Math.Clamp(GetSnappedOffset?.Invoke(to) ?? to, 0, MaxOffset);
        smoothScrollTarget = to;
        smoothScrollTween = ScrollTo(to, seconds).With(Ease.CubicOut);
    }

    protected override void OnDisable()
    {
        dragging = false;
        speed = 0;
    }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        float maxOffset = MaxOffset;
        if (Bar == null || maxOffset <= 0)
        {
            return;
        }

        // The bar is drawn by this node, so it can lie next to the content, outside the area to which the children are clipped.
        float length = (IsHorizontal ? box.Width : box.Height) - 2 * BarEndMargin;
        float thumbLength = Math.Max(40, length * length / (length + maxOffset));
        float thumbStart = BarEndMargin + (length - thumbLength) * offset / maxOffset;
        SKRect track = IsHorizontal
            ? new(BarEndMargin, box.Bottom - 8 + BarOverhang, BarEndMargin + length, box.Bottom + BarOverhang)
            : new(box.Right - 8 + BarOverhang, BarEndMargin, box.Right + BarOverhang, BarEndMargin + length);
        SKRect thumb = IsHorizontal
            ? new(thumbStart, track.Top, thumbStart + thumbLength, track.Bottom)
            : new(track.Left, thumbStart, track.Right, thumbStart + thumbLength);
        trackRaster = painter.Pictures.Get(trackRaster, Bar.Track, track.Width, track.Height, painter.Scale);
        painter.Draw(trackRaster, track, alpha);
        thumbRaster = painter.Pictures.Get(thumbRaster, Bar.Thumb, thumb.Width, thumb.Height, painter.Scale);
        painter.Draw(thumbRaster, thumb, alpha);
    }
}

/// <summary>The look of a scroll bar.</summary>
public sealed record ScrollBar(Drawing Track, Drawing Thumb);

using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Shows a part of its first child, which may be larger than the node: by dragging, by the wheel, or by code. The
/// offset is how far the content has gone up (or to the left).
/// </summary>
public sealed class ScrollView : Component, IHitTarget
{
    private const float MinInertiaSpeed = 100;
    private Raster? trackRaster, thumbRaster;
    private float offset, speed;
    private bool dragging;
    private float distanceSinceMeasure;
    private double lastMeasureTime;
    private Tween? smoothScroll;
    private float smoothScrollTarget;

    public bool IsHorizontal { get; set; }

    /// <summary>Keep the end in view when the content grows, as in a chat.</summary>
    public bool StickToEnd { get; set; }

    /// <summary>Drawn at the side while there is more than fits.</summary>
    public ScrollBar? Bar { get; set; }
    public float BarInset { get; set; } = 2;

    /// <summary>How far before both ends the bar stops, for round corners.</summary>
    public float BarEndMargin { get; set; }

    /// <summary>How far a step of the wheel goes.</summary>
    public float WheelStep { get; set; } = 120;

    /// <summary>The nearest offset at which the content may come to rest; without it, anywhere.</summary>
    public Func<float, float>? SnapOffset { get; set; }

    public Action? DragEnded { get; set; }
    public Action<float>? Scrolled { get; set; }

    public Node? Content => Node.Children.Count > 0 ? Node.Children[0] : null;

    /// <summary>The farthest offset; 0 when all fits.</summary>
    public float MaxOffset => Content is { } content ? Math.Max(0, IsHorizontal ? content.Width - Node.Width : content.Height - Node.Height) : 0;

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

    /// <summary>Brings the offset somewhere in a while.</summary>
    public Tween ScrollTo(float to, double seconds) => Node.Animate("scroll", () => offset, to, seconds, value => ApplyOffset(Math.Clamp(value, 0, MaxOffset)));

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
        float range = MaxOffset;
        if (range != lastMaxOffset)
        {
            bool wasAtEnd = offset >= lastMaxOffset - 1;
            lastMaxOffset = range;
            if (StickToEnd && wasAtEnd && !dragging)
            {
                ApplyOffset(range);
            }
            else if (offset > range && !dragging)
            {
                ApplyOffset(range);
            }
        }

        MeasureSpeed();
        if (!dragging && Math.Abs(speed) > 1)
        {
            float left = MathF.Pow(0.05f, (float)seconds);
            float next = offset + speed * (1 - left) / 3; // what a speed that falls to a twentieth each second leads to
            speed *= left;
            if (next < 0 || next > range)
            {
                speed = 0;
            }

            ApplyOffset(Math.Clamp(next, 0, range));
        }
    }

    // A mouse reports once in a frame or ten times: only the way over the time tells how fast the finger is.
    private void MeasureSpeed()
    {
        float seconds = (float)(Host.Now - lastMeasureTime);
        lastMeasureTime = Host.Now;
        if (dragging && seconds > 0)
        {
            speed += (distanceSinceMeasure / seconds - speed) * (1 - MathF.Exp(-seconds / 0.04f));
            distanceSinceMeasure = 0;
        }
    }

    protected internal override bool Accepts(PointerEvent step) => step is PointerEvent.DragBegin or PointerEvent.Wheel;

    protected internal override void OnPointer(PointerEvent step, Pointer pointer)
    {
        float way = IsHorizontal ? -pointer.Delta.X : pointer.Delta.Y;
        switch (step)
        {
            case PointerEvent.DragBegin:
                Node.StopTweens("scroll");
                dragging = true;
                speed = distanceSinceMeasure = 0;
                break;
            case PointerEvent.Drag:
                distanceSinceMeasure += way;
                ApplyOffset(Math.Clamp(offset + way, 0, MaxOffset));
                break;
            case PointerEvent.DragEnd:
                if (distanceSinceMeasure != 0)
                {
                    MeasureSpeed();
                }

                dragging = false;
                speed = Math.Abs(speed) < MinInertiaSpeed ? 0 : speed;
                if (SnapOffset != null)
                {
                    ScrollSmoothly(offset + speed * 0.3f, 0.35);
                }

                DragEnded?.Invoke();
                break;
            case PointerEvent.Wheel:
                // Quick steps add up: each starts where the one before leads.
                ScrollSmoothly((smoothScroll is { Done: false } ? smoothScrollTarget : offset) - pointer.WheelSteps * WheelStep, SnapOffset == null ? 0.18 : 0.3);
                break;
        }
    }

    private void ScrollSmoothly(float to, double seconds)
    {
        speed = 0;
        to = Math.Clamp(to, 0, MaxOffset);
        smoothScrollTarget = to = Math.Clamp(SnapOffset?.Invoke(to) ?? to, 0, MaxOffset);
        smoothScroll = ScrollTo(to, seconds).With(Ease.CubicOut);
    }

    protected override void OnDisable() => (dragging, speed) = (false, 0);

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        float range = MaxOffset;
        if (Bar == null || range <= 0)
        {
            return;
        }

        // Drawn beside the content: the clip of the children leaves it room.
        float length = (IsHorizontal ? box.Width : box.Height) - 2 * BarEndMargin;
        float part = Math.Max(40, length * length / (length + range));
        float at = BarEndMargin + (length - part) * offset / range;
        SKRect whole = IsHorizontal
            ? new(BarEndMargin, box.Bottom - 8 + BarInset, BarEndMargin + length, box.Bottom + BarInset)
            : new(box.Right - 8 + BarInset, BarEndMargin, box.Right + BarInset, BarEndMargin + length);
        SKRect knob = IsHorizontal ? new(at, whole.Top, at + part, whole.Bottom) : new(whole.Left, at, whole.Right, at + part);
        trackRaster = painter.Pictures.Get(trackRaster, Bar.Track, whole.Width, whole.Height, painter.Scale);
        painter.Draw(trackRaster, whole, alpha);
        thumbRaster = painter.Pictures.Get(thumbRaster, Bar.Thumb, knob.Width, knob.Height, painter.Scale);
        painter.Draw(thumbRaster, knob, alpha);
    }
}

/// <summary>How the bar beside a scrolled area looks.</summary>
public sealed record ScrollBar(Drawing Track, Drawing Thumb);

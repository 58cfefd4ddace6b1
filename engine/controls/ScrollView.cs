using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Shows a part of its first child, which may be larger than the node: by dragging, by the wheel, or by code. The
/// offset is how far the content has gone up (or to the left).
/// </summary>
public sealed class ScrollView : Component, IHitTarget
{
    private const float SlowestCoast = 100;
    private Raster? trackRaster, thumbRaster;
    private float offset, speed;
    private bool dragging;
    private float dragged;
    private double measured;
    private Tween? glide;
    private float goal;

    public bool Sideways { get; set; }

    /// <summary>Keep the end in view when the content grows, as in a chat.</summary>
    public bool StickToEnd { get; set; }

    /// <summary>Drawn at the side while there is more than fits.</summary>
    public ScrollBar? Bar { get; set; }
    public float BarInset { get; set; } = 2;

    /// <summary>How far before both ends the bar stops, for round corners.</summary>
    public float BarEnds { get; set; }

    /// <summary>How far a step of the wheel goes.</summary>
    public float WheelStep { get; set; } = 120;

    /// <summary>The nearest offset at which the content may come to rest; without it, anywhere.</summary>
    public Func<float, float>? Rest { get; set; }

    public Action? DragEnded { get; set; }
    public Action<float>? Scrolled { get; set; }

    public Node? Content => Node.Children.Count > 0 ? Node.Children[0] : null;

    /// <summary>The farthest offset; 0 when all fits.</summary>
    public float Range => Content is { } content ? Math.Max(0, Sideways ? content.Width - Node.Width : content.Height - Node.Height) : 0;

    public float Offset
    {
        get => offset;
        set
        {
            speed = 0;
            Put(Math.Clamp(value, 0, Range));
        }
    }

    public bool IsAtEnd => offset >= Range - 1;

    /// <summary>Brings the offset somewhere in a while.</summary>
    public Tween ScrollTo(float to, double seconds) => Node.Animate("scroll", () => offset, to, seconds, value => Put(Math.Clamp(value, 0, Range)));

    private void Put(float to)
    {
        if (Content is not { } content)
        {
            return;
        }

        bool moved = to != offset;
        offset = to;
        Box box = content.Box;
        content.Position += Sideways ? new Vector2(-offset - box.X, 0) : new Vector2(0, offset + box.Y);
        if (moved)
        {
            Scrolled?.Invoke(offset);
        }
    }

    private float lastRange;

    protected override void OnUpdate(double seconds)
    {
        float range = Range;
        if (range != lastRange)
        {
            bool wasAtEnd = offset >= lastRange - 1;
            lastRange = range;
            if (StickToEnd && wasAtEnd && !dragging)
            {
                Put(range);
            }
            else if (offset > range && !dragging)
            {
                Put(range);
            }
        }

        Measure();
        if (!dragging && Math.Abs(speed) > 1)
        {
            float left = MathF.Pow(0.05f, (float)seconds);
            float next = offset + speed * (1 - left) / 3; // what a speed that falls to a twentieth each second leads to
            speed *= left;
            if (next < 0 || next > range)
            {
                speed = 0;
            }

            Put(Math.Clamp(next, 0, range));
        }
    }

    // A mouse reports once in a frame or ten times: only the way over the time tells how fast the finger is.
    private void Measure()
    {
        float seconds = (float)(Host.Now - measured);
        measured = Host.Now;
        if (dragging && seconds > 0)
        {
            speed += (dragged / seconds - speed) * (1 - MathF.Exp(-seconds / 0.04f));
            dragged = 0;
        }
    }

    protected internal override bool Takes(PointerStep step) => step is PointerStep.DragBegin or PointerStep.Wheel;

    protected internal override void OnPointer(PointerStep step, Pointer pointer)
    {
        float way = Sideways ? -pointer.Delta.X : pointer.Delta.Y;
        switch (step)
        {
            case PointerStep.DragBegin:
                Node.StopTweens("scroll");
                dragging = true;
                speed = dragged = 0;
                break;
            case PointerStep.Drag:
                dragged += way;
                Put(Math.Clamp(offset + way, 0, Range));
                break;
            case PointerStep.DragEnd:
                if (dragged != 0)
                {
                    Measure();
                }

                dragging = false;
                speed = Math.Abs(speed) < SlowestCoast ? 0 : speed;
                if (Rest != null)
                {
                    Glide(offset + speed * 0.3f, 0.35);
                }

                DragEnded?.Invoke();
                break;
            case PointerStep.Wheel:
                // Quick steps add up: each starts where the one before leads.
                Glide((glide is { Done: false } ? goal : offset) - pointer.Wheel * WheelStep, Rest == null ? 0.18 : 0.3);
                break;
        }
    }

    private void Glide(float to, double seconds)
    {
        speed = 0;
        to = Math.Clamp(to, 0, Range);
        goal = to = Math.Clamp(Rest?.Invoke(to) ?? to, 0, Range);
        glide = ScrollTo(to, seconds).With(Ease.CubicOut);
    }

    protected override void OnDisable() => (dragging, speed) = (false, 0);

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        float range = Range;
        if (Bar == null || range <= 0)
        {
            return;
        }

        // Drawn beside the content: the clip of the children leaves it room.
        float length = (Sideways ? box.Width : box.Height) - 2 * BarEnds;
        float part = Math.Max(40, length * length / (length + range));
        float at = BarEnds + (length - part) * offset / range;
        SKRect whole = Sideways
            ? new(BarEnds, box.Bottom - 8 + BarInset, BarEnds + length, box.Bottom + BarInset)
            : new(box.Right - 8 + BarInset, BarEnds, box.Right + BarInset, BarEnds + length);
        SKRect knob = Sideways ? new(at, whole.Top, at + part, whole.Bottom) : new(whole.Left, at, whole.Right, at + part);
        trackRaster = painter.Pictures.Get(trackRaster, Bar.Track, whole.Width, whole.Height, painter.Scale);
        painter.Draw(trackRaster, whole, alpha);
        thumbRaster = painter.Pictures.Get(thumbRaster, Bar.Thumb, knob.Width, knob.Height, painter.Scale);
        painter.Draw(thumbRaster, knob, alpha);
    }
}

/// <summary>How the bar beside a scrolled area looks.</summary>
public sealed record ScrollBar(Drawing Track, Drawing Thumb);

using SkiaSharp;

namespace Korval.Look;

/// <summary>Shows the remaining time as an arc that becomes shorter, or rotates as a spinner if the duration is unknown.</summary>
public sealed class ProgressRing : Component
{
    private static readonly SKColor darkColour = SKColor.Parse("#D90A0E2E");
    private SKShader? normalShader, urgentShader;
    private float shaderRadius;
    private double endTime, totalSeconds;

    /// <summary>Width of the dark ring behind the arc, in units.</summary>
    public float RingWidth { get; set; } = 11;
    public float ArcWidth { get; set; } = 8;

    /// <summary>Whether a ring is drawn behind the arc.</summary>
    public bool HasTrack { get; set; } = true;

    /// <summary>Whether a dark disc is drawn behind the ring. For a ring that contains a number.</summary>
    public bool HasBackground { get; set; }

    /// <summary>Colours of the arc. During the last quarter of the time, <see cref="UrgentFill"/> is used instead.</summary>
    public TextFill NormalFill { get; init; } = "#9CF7C8 #2CC48F";
    public TextFill UrgentFill { get; init; } = "#FF7A5C #E23A2E";

    /// <summary>Radius of the white dot at the end of the arc. 0 means no dot.</summary>
    public float DotRadius { get; set; }

    /// <summary>Whether the ring rotates as a spinner instead of showing a time.</summary>
    public bool IsSpinner { get; set; }

    /// <summary>The fraction of the time that remains. The ring is full at 1 and empty at 0.</summary>
    public float RemainingFraction { get; set; }

    /// <summary>Starts the countdown.</summary>
    /// <param name="fullRingSeconds">The remaining time at which the ring is full. 0 empties the ring and starts no countdown.</param>
    public void Start(double remainingSeconds, double fullRingSeconds)
    {
        totalSeconds = fullRingSeconds;
        endTime = Host.Now + remainingSeconds;
        RemainingFraction = fullRingSeconds > 0 ? (float)Math.Clamp(remainingSeconds / fullRingSeconds, 0, 1) : 0;
    }

    public void Stop()
    {
        totalSeconds = 0;
        RemainingFraction = 0;
    }

    /// <summary>Stops the countdown without changing the arc.</summary>
    public void Freeze() => totalSeconds = 0;

    public double RemainingSeconds => totalSeconds > 0 ? Math.Max(0, endTime - Host.Now) : 0;

    protected override void OnUpdate(double seconds)
    {
        if (totalSeconds > 0)
        {
            RemainingFraction = (float)Math.Clamp((endTime - Host.Now) / totalSeconds, 0, 1);
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        float radius = Math.Min(box.Width, box.Height) / 2 - RingWidth / 2;
        if (IsSpinner)
        {
            DrawSpinner(painter, box.MidX, box.MidY, radius, alpha, Host.Now);
            return;
        }

        Paint paint = painter.NewPaint;
        paint.Style = SKPaintStyle.Stroke;
        if (HasBackground)
        {
            paint.Style = SKPaintStyle.Fill;
            paint.Color = darkColour.Fade(alpha);
            painter.Canvas.DrawCircle(box.MidX, box.MidY, radius + RingWidth / 2, paint);
            paint.Style = SKPaintStyle.Stroke;
        }

        if (HasTrack)
        {
            paint.StrokeWidth = HasBackground ? ArcWidth : RingWidth;
            paint.Color = HasBackground ? SKColors.White.Fade(0.12f * alpha) : darkColour.Fade(alpha);
            painter.Canvas.DrawCircle(box.MidX, box.MidY, radius, paint);
        }

        if (RemainingFraction > 0)
        {
            paint.StrokeWidth = ArcWidth;
            paint.StrokeCap = SKStrokeCap.Round;
            paint.Shader = GetShader(box.MidY, radius);
            paint.Color = SKColors.White.Fade(alpha);
            SKRect circleBox = new(box.MidX - radius, box.MidY - radius, box.MidX + radius, box.MidY + radius);
            painter.Canvas.DrawArc(circleBox, -90, -360 * RemainingFraction, false, paint);
            if (DotRadius > 0)
            {
                (float sin, float cos) = MathF.SinCos(-RemainingFraction * MathF.Tau);
                Paint dot = painter.NewPaint;
                dot.Color = SKColors.White.Fade(alpha);
                painter.Canvas.DrawCircle(box.MidX + sin * radius, box.MidY - cos * radius, DotRadius, dot);
            }
        }
    }

    private SKShader GetShader(float centreY, float radius)
    {
        if (shaderRadius != radius)
        {
            OnDestroyed();
            shaderRadius = radius;
        }

        return RemainingFraction <= 0.25f
            ? urgentShader ??= UrgentFill.CreateShader(centreY - radius, centreY + radius)!
            : normalShader ??= NormalFill.CreateShader(centreY - radius, centreY + radius)!;
    }

    protected override void OnDestroyed()
    {
        normalShader?.Dispose();
        urgentShader?.Dispose();
        normalShader = null;
        urgentShader = null;
    }

    internal static void DrawSpinner(Painter painter, float x, float y, float radius, float alpha, double now)
    {
        Paint paint = painter.NewPaint;
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = Math.Max(3, radius * 0.22f);
        paint.Color = SKColors.White.Fade(0.16f * alpha);
        painter.Canvas.DrawCircle(x, y, radius, paint);
        paint.StrokeCap = SKStrokeCap.Round;
        paint.Color = Palette.Gold2.Fade(alpha);
        painter.Canvas.DrawArc(new(x - radius, y - radius, x + radius, y + radius), (float)(now * 300 % 360), 100, false, paint);
    }
}

using SkiaSharp;

namespace Korval.Look;

/// <summary>Shows the remaining time as an arc that becomes shorter.</summary>
public sealed class ProgressRing : Component
{
    private const float UrgentFraction = 0.25f;
    private static readonly SKColor darkColour = SKColor.Parse("#D90A0E2E");
    private Countdown? countdown;
    private SKShader? normalShader, urgentShader;
    private float shaderRadius;

    private sealed record Countdown(double EndTime, double FullRingSeconds);

    /// <summary>Width of the dark ring behind the arc.</summary>
    public float RingWidth { get; init; } = 11;
    public float ArcWidth { get; init; } = 8;

    /// <summary>Whether a ring is drawn behind the arc.</summary>
    public bool HasTrack { get; init; } = true;

    /// <summary>Whether a dark disc is drawn behind the ring. For a ring that contains a number.</summary>
    public bool HasBackground { get; init; }

    /// <summary>Colours of the arc. During the last quarter of the time, <see cref="UrgentFill"/> is used instead.</summary>
    public TextFill NormalFill { get; init; } = "#9CF7C8 #2CC48F";
    public TextFill UrgentFill { get; init; } = "#FF7A5C #E23A2E";

    /// <summary>Radius of the white dot at the end of the arc. 0 means no dot.</summary>
    public float DotRadius { get; init; }

    /// <summary>The fraction of the time that remains. The ring is full at 1 and empty at 0.</summary>
    public float RemainingFraction { get; private set; }

    /// <summary>Starts the countdown.</summary>
    /// <param name="fullRingSeconds">The remaining time at which the ring is full. 0 empties the ring and starts no countdown.</param>
    public void Start(double remainingSeconds, double fullRingSeconds)
    {
        countdown = fullRingSeconds > 0 ? new(Host.Now + remainingSeconds, fullRingSeconds) : null;
        RemainingFraction = 0;
        ShowRemainingTime();
    }

    public void Stop()
    {
        countdown = null;
        RemainingFraction = 0;
    }

    /// <summary>Stops the countdown without changing the arc.</summary>
    public void Freeze() => countdown = null;

    public double RemainingSeconds => countdown == null ? 0 : Math.Max(0, countdown.EndTime - Host.Now);

    protected override void OnUpdate(double seconds) => ShowRemainingTime();

    private void ShowRemainingTime()
    {
        if (countdown != null)
        {
            RemainingFraction = (float)Math.Min(1, RemainingSeconds / countdown.FullRingSeconds);
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        float radius = Math.Min(box.Width, box.Height) / 2 - RingWidth / 2;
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
            painter.Canvas.DrawArc(circleBox, -90, -360 * RemainingFraction, paint);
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
            DisposeShaders();
            shaderRadius = radius;
        }

        return RemainingFraction <= UrgentFraction
            ? urgentShader ??= UrgentFill.CreateShader(centreY - radius, centreY + radius)!
            : normalShader ??= NormalFill.CreateShader(centreY - radius, centreY + radius)!;
    }

    private void DisposeShaders()
    {
        normalShader?.Dispose();
        urgentShader?.Dispose();
        normalShader = null;
        urgentShader = null;
    }

    protected override void OnDestroyed() => DisposeShaders();
}

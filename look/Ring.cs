using SkiaSharp;

namespace Korval.Look;

/// <summary>The time that is left, as an arc that ends at twelve o'clock; or, without an end, a ring that turns.</summary>
public sealed class Ring : Component
{
    private static readonly SKColor dark = SKColor.Parse("#D90A0E2E");
    private SKShader? plentyShader, littleShader;
    private float shadedFor;
    private double ends, length;

    /// <summary>Ring and arc in units; the guide's clock has 11 and 8.</summary>
    public float Width { get; set; } = 11;
    public float ArcWidth { get; set; } = 8;

    /// <summary>The dark ring behind the arc.</summary>
    public bool Track { get; set; } = true;

    /// <summary>Stands alone, with a number in it: on a dark plate.</summary>
    public bool Plate { get; set; }

    /// <summary>The arc's colours, from its last quarter on the second one.</summary>
    public Fill Plenty { get; init; } = "#9CF7C8 #2CC48F";
    public Fill Little { get; init; } = "#FF7A5C #E23A2E";

    /// <summary>A white dot at the end of the arc.</summary>
    public float DotRadius { get; set; }

    /// <summary>A ring that turns until its node is hidden.</summary>
    public bool Turning { get; set; }

    /// <summary>From 1 to 0.</summary>
    public float Share { get; set; }

    /// <summary>Runs down from so many seconds of a whole length. A length of 0 empties the ring.</summary>
    public void Start(double left, double whole)
    {
        length = whole;
        ends = Host.Now + left;
        Share = whole > 0 ? (float)Math.Clamp(left / whole, 0, 1) : 0;
    }

    public void Stop() => (length, Share) = (0, 0);

    /// <summary>The arc stays as it is.</summary>
    public void Hold() => length = 0;

    public double Left => length > 0 ? Math.Max(0, ends - Host.Now) : 0;

    protected override void OnUpdate(double seconds)
    {
        if (length > 0)
        {
            Share = (float)Math.Clamp((ends - Host.Now) / length, 0, 1);
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        float radius = Math.Min(box.Width, box.Height) / 2 - Width / 2;
        if (Turning)
        {
            DrawTurning(painter, box.MidX, box.MidY, radius, alpha, Host.Now);
            return;
        }

        Paint paint = painter.Paint;
        paint.Style = SKPaintStyle.Stroke;
        if (Plate)
        {
            paint.Style = SKPaintStyle.Fill;
            paint.Color = dark.Fade(alpha);
            painter.Canvas.DrawCircle(box.MidX, box.MidY, radius + Width / 2, paint);
            paint.Style = SKPaintStyle.Stroke;
        }

        if (Track)
        {
            paint.StrokeWidth = Plate ? ArcWidth : Width;
            paint.Color = Plate ? SKColors.White.Fade(0.12f * alpha) : dark.Fade(alpha);
            painter.Canvas.DrawCircle(box.MidX, box.MidY, radius, paint);
        }

        if (Share > 0)
        {
            paint.StrokeWidth = ArcWidth;
            paint.StrokeCap = SKStrokeCap.Round;
            paint.Shader = Shader(box.MidY, radius);
            paint.Color = SKColors.White.Fade(alpha);
            SKRect around = new(box.MidX - radius, box.MidY - radius, box.MidX + radius, box.MidY + radius);
            painter.Canvas.DrawArc(around, -90, -360 * Share, false, paint);
            if (DotRadius > 0)
            {
                (float sin, float cos) = MathF.SinCos(-Share * MathF.Tau);
                Paint dot = painter.Paint;
                dot.Color = SKColors.White.Fade(alpha);
                painter.Canvas.DrawCircle(box.MidX + sin * radius, box.MidY - cos * radius, DotRadius, dot);
            }
        }
    }

    private SKShader Shader(float middle, float radius)
    {
        if (shadedFor != radius)
        {
            OnDestroyed();
            shadedFor = radius;
        }

        return Share <= 0.25f
            ? littleShader ??= Little.Shader(middle - radius, middle + radius)!
            : plentyShader ??= Plenty.Shader(middle - radius, middle + radius)!;
    }

    protected override void OnDestroyed()
    {
        plentyShader?.Dispose();
        littleShader?.Dispose();
        (plentyShader, littleShader) = (null, null);
    }

    internal static void DrawTurning(Painter painter, float x, float y, float radius, float alpha, double now)
    {
        Paint paint = painter.Paint;
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = Math.Max(3, radius * 0.22f);
        paint.Color = SKColors.White.Fade(0.16f * alpha);
        painter.Canvas.DrawCircle(x, y, radius, paint);
        paint.StrokeCap = SKStrokeCap.Round;
        paint.Color = Palette.Gold2.Fade(alpha);
        painter.Canvas.DrawArc(new(x - radius, y - radius, x + radius, y + radius), (float)(now * 300 % 360), 100, false, paint);
    }
}

using SkiaSharp;

namespace Korval.Look;

/// <summary>A speech bubble with a tail that points to the speaker.</summary>
/// <param name="TailTipX">The x coordinate of the tail's tip, relative to the left edge of the bubble.</param>
/// <param name="TailTipY">The y coordinate of the tail's tip, relative to the upper edge of the bubble. If the tip is inside the bubble,
/// no tail is visible.</param>
public sealed record SpeechBubble(float TailTipX, float TailTipY) : Drawing
{
    public TextFill Fill { get; init; } = "#FFFFFF #F3E9D6";

    public override float Margin => 40;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        canvas.DrawShadow(box, 18, 4, 4, 0.45f);
        using SKPath tail = CreateTailPath(width, height);
        canvas.DrawShape(tail, Fill, 0, height);
        canvas.FillRoundRect(box, 18, Fill);
    }

    // The tail starts at the edge of the bubble that is nearest to the tail's tip. Along this edge, the tail starts closer to the
    // middle than its tip is.
    private SKPath CreateTailPath(float width, float height)
    {
        using SKPathBuilder path = new();
        bool isTailAtSide = TailTipY > 0 && TailTipY < height;
        float nearestSide = TailTipX < 0 ? 3 : width - 3;
        float nearestTopOrBottom = TailTipY < 0 ? 3 : height - 3;
        float edge = isTailAtSide ? nearestSide : nearestTopOrBottom;
        float length = isTailAtSide ? height : width;
        float tip = isTailAtSide ? TailTipY : TailTipX;
        float baseStart = Math.Clamp(tip + (tip < length / 2 ? 8 : -28), 12, Math.Max(12, length - 32));
        AddPoint(edge, baseStart, isFirst: true);
        AddPoint(edge, Math.Min(baseStart + 20, length - 12));
        path.LineTo(TailTipX, TailTipY);
        path.Close();
        return path.Detach();

        void AddPoint(float acrossEdge, float alongEdge, bool isFirst = false)
        {
            SKPoint point = isTailAtSide ? new(acrossEdge, alongEdge) : new(alongEdge, acrossEdge);
            if (isFirst)
            {
                path.MoveTo(point);
            }
            else
            {
                path.LineTo(point);
            }
        }
    }
}

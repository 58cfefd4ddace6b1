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

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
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

/// <summary>The background of a tooltip, with an arrow that points to the explained node.</summary>
public sealed record TooltipShape(bool IsArrowAtTop = false) : Drawing
{
    /// <summary>The x coordinate of the arrow, relative to the left edge of the tooltip. If null, the arrow is in the centre.</summary>
    public float? ArrowX { get; init; }

    public override float Margin => 24;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.DrawShadow(box, 12, 4, 4, 0.45f);
        float edge = IsArrowAtTop ? 0 : height;
        float tip = IsArrowAtTop ? -11 : height + 11;
        float arrowX = Math.Clamp(ArrowX ?? width / 2, 25, Math.Max(25, width - 25));
        using SKPathBuilder path = new();
        path.AddRoundRect(box, 12, 12, SKPathDirection.Clockwise);
        using SKPath body = path.Detach();
        using SKPathBuilder arrowBuilder = new();
        arrowBuilder.MoveTo(arrowX - 11, edge + (IsArrowAtTop ? 2 : -2));
        arrowBuilder.LineTo(arrowX, tip);
        arrowBuilder.LineTo(arrowX + 11, edge + (IsArrowAtTop ? 2 : -2));
        arrowBuilder.Close();
        using SKPath arrow = arrowBuilder.Detach();
        using SKPath outline = body.Op(arrow, SKPathOp.Union);
        canvas.DrawShape(outline, SKColor.Parse("#0A0E2E"), 0, height);
        canvas.DrawShape(outline, Palette.GoldLeaf, 0, height, 1.8f);
    }
}

using SkiaSharp;

namespace Korval.Look;

/// <summary>A speech bubble with a tail towards the one who speaks.</summary>
/// <param name="TipX">Where the tail ends, from the bubble's top left corner.</param>
/// <param name="TipY">Outside the bubble, or there is no tail.</param>
public sealed record SpeechBubble(float TipX, float TipY) : Drawing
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

    // It grows out of the edge that is nearest to its tip and leans towards it.
    private SKPath CreateTailPath(float width, float height)
    {
        using SKPathBuilder path = new();
        bool sideways = TipY > 0 && TipY < height;
        float edge = sideways ? TipX < 0 ? 3 : width - 3 : TipY < 0 ? 3 : height - 3;
        float length = sideways ? height : width, tip = sideways ? TipY : TipX;
        float from = Math.Clamp(tip + (tip < length / 2 ? 8 : -28), 12, Math.Max(12, length - 32));
        AddPoint(edge, from, isFirst: true);
        AddPoint(edge, Math.Min(from + 20, length - 12));
        path.LineTo(TipX, TipY);
        path.Close();
        return path.Detach();

        void AddPoint(float across, float along, bool isFirst = false)
        {
            SKPoint at = sideways ? new(across, along) : new(along, across);
            if (isFirst)
            {
                path.MoveTo(at);
            }
            else
            {
                path.LineTo(at);
            }
        }
    }
}

/// <summary>A note with a point that shows to what it belongs.</summary>
public sealed record TooltipShape(bool IsPointAtTop = false) : Drawing
{
    /// <summary>Where the point is; without it in the middle.</summary>
    public float? PointX { get; init; }

    public override float Margin => 24;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.DrawShadow(box, 12, 4, 4, 0.45f);
        float edge = IsPointAtTop ? 0 : height, tip = IsPointAtTop ? -11 : height + 11, middle = Math.Clamp(PointX ?? width / 2, 25, Math.Max(25, width - 25));
        using SKPathBuilder path = new();
        path.AddRoundRect(box, 12, 12, SKPathDirection.Clockwise);
        using SKPath body = path.Detach();
        using SKPathBuilder point = new();
        point.MoveTo(middle - 11, edge + (IsPointAtTop ? 2 : -2));
        point.LineTo(middle, tip);
        point.LineTo(middle + 11, edge + (IsPointAtTop ? 2 : -2));
        point.Close();
        using SKPath pointer = point.Detach();
        using SKPath whole = body.Op(pointer, SKPathOp.Union);
        canvas.DrawShape(whole, SKColor.Parse("#0A0E2E"), 0, height);
        canvas.DrawShape(whole, Palette.GoldLeaf, 0, height, 1.8f);
    }
}

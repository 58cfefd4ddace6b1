using SkiaSharp;

namespace Korval.Look;

/// <summary>A speech bubble with a tail towards the one who speaks.</summary>
/// <param name="TipX">Where the tail ends, from the bubble's top left corner.</param>
/// <param name="TipY">Outside the bubble, or there is no tail.</param>
public sealed record Bubble(float TipX, float TipY) : Drawing
{
    public Fill Fill { get; init; } = "#FFFFFF #F3E9D6";

    public override float Margin => 40;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Shadow(box, 18, 4, 4, 0.45f);
        using SKPath tail = Tail(width, height);
        canvas.Shape(tail, Fill, 0, height);
        canvas.Round(box, 18, Fill);
    }

    // It grows out of the edge that is nearest to its tip and leans towards it.
    private SKPath Tail(float width, float height)
    {
        using SKPathBuilder path = new();
        bool sideways = TipY > 0 && TipY < height;
        float edge = sideways ? TipX < 0 ? 3 : width - 3 : TipY < 0 ? 3 : height - 3;
        float length = sideways ? height : width, tip = sideways ? TipY : TipX;
        float from = Math.Clamp(tip + (tip < length / 2 ? 8 : -28), 12, Math.Max(12, length - 32));
        Point(edge, from, move: true);
        Point(edge, Math.Min(from + 20, length - 12));
        path.LineTo(TipX, TipY);
        path.Close();
        return path.Detach();

        void Point(float across, float along, bool move = false)
        {
            SKPoint at = sideways ? new(across, along) : new(along, across);
            if (move)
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
public sealed record Tip(bool PointAbove = false) : Drawing
{
    /// <summary>Where the point is; without it in the middle.</summary>
    public float? PointX { get; init; }

    public override float Margin => 24;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Shadow(box, 12, 4, 4, 0.45f);
        float edge = PointAbove ? 0 : height, tip = PointAbove ? -11 : height + 11, middle = Math.Clamp(PointX ?? width / 2, 25, Math.Max(25, width - 25));
        using SKPathBuilder path = new();
        path.AddRoundRect(box, 12, 12, SKPathDirection.Clockwise);
        using SKPath body = path.Detach();
        using SKPathBuilder point = new();
        point.MoveTo(middle - 11, edge + (PointAbove ? 2 : -2));
        point.LineTo(middle, tip);
        point.LineTo(middle + 11, edge + (PointAbove ? 2 : -2));
        point.Close();
        using SKPath pointer = point.Detach();
        using SKPath whole = body.Op(pointer, SKPathOp.Union);
        canvas.Shape(whole, SKColor.Parse("#0A0E2E"), 0, height);
        canvas.Shape(whole, Palette.Leaf, 0, height, 1.8f);
    }
}

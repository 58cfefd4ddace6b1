using SkiaSharp;

namespace Korval.Games.Heroes;

/// <summary>The jagged star on which a sum stands.</summary>
internal sealed record StarburstDrawing : Drawing
{
    private const int PointCount = 22;

    public override float Margin => 4;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        float middle = height / 2, inner = Math.Max(0.8f, 1 - 0.42f * height / width); // long texts need room at their ends, not longer points
        canvas.Scale(width / height, 1);
        foreach ((float inset, string fill) in (ReadOnlySpan<(float, string)>)[(0, "#1A0A40"), (7, "#FFC63D #E8901A"), (12, "#FFFBEA #FFF0B8@55 #FFD25A")])
        {
            using SKPath star = CanvasExtensions.CreateStarPath(middle, middle, middle - inset, PointCount, inner);
            canvas.DrawShape(star, fill, 0, height);
        }
    }
}

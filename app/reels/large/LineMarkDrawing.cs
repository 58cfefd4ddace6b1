using SkiaSharp;

namespace Korval.Reels;

/// <summary>The disc of a line's mark.</summary>
internal sealed record LineMarkDrawing(string Fill, SKColor Line, float RimWidth = 2.5f) : Drawing
{
    public SKColor? Light { get; init; }

    public override float Margin => 30;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        if (Light is { } light)
        {
            canvas.DrawGlow(box.Inset(-3), width, light, 8);
        }

        canvas.DrawShadow(box, width, 3, 2.5f, 0.4f);
        canvas.FillRoundRect(box, width / 2, Fill);
        canvas.StrokeRoundRect(box.Inset(RimWidth / 2), width / 2, Line, RimWidth);
    }
}

using SkiaSharp;

namespace Korval.Games.Heroes;

/// <summary>The jagged star behind the win amount.</summary>
internal sealed record StarburstDrawing : Drawing
{
    private const int PointCount = 22;

    public override float Margin => 4;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        float centre = height / 2;

        // A wide star has shorter points, which leaves more room for a long text.
        float innerRadiusRatio = Math.Max(0.8f, 1 - 0.42f * height / width);
        ReadOnlySpan<(float, string)> layers = [(0, "#1A0A40"), (7, "#FFC63D #E8901A"), (12, "#FFFBEA #FFF0B8@55 #FFD25A")];
        canvas.Scale(width / height, 1);
        foreach ((float inset, string fill) in layers)
        {
            using SKPath star = CanvasExtensions.CreateStarPath(centre, centre, centre - inset, PointCount, innerRadiusRatio);
            canvas.DrawShape(star, fill, 0, height);
        }
    }
}

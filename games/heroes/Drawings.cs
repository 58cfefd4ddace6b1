using SkiaSharp;

namespace Korval.Games.Heroes;

/// <summary>A symbol with the line of the paper that runs along below it.</summary>
/// <param name="Number">From 0.</param>
/// <param name="OnPaper">False for one that has won and stands in front.</param>
internal sealed record Symbol(int Number, bool OnPaper) : Drawing
{
    public const float Size = 153;
    private const float Cell = 178, Reel = 186, Side = 14;

    public static readonly string[] Pictures =
    [
        "heroes/symbol-1-shield", "heroes/symbol-2-wrist-radio", "heroes/symbol-3-rocket-boot", "heroes/symbol-4-energy-cell", "heroes/symbol-5-firefly",
        "heroes/symbol-6-koi", "heroes/symbol-7-buffalo", "heroes/symbol-8-lotus", "heroes/symbol-9-lightning",
    ];

    public override bool IsSlow => true;
    public override float Margin => 20;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        if (OnPaper)
        {
            float scale = width / Size, y = (Size + Cell) / 2 * scale, end = (Reel / 2 - Side) * scale;
            using SKPaint line = new() { IsAntialias = true, Color = SKColor.Parse("#9C88E8").Fade(0.5f), StrokeWidth = 2 * scale };
            canvas.DrawLine(width / 2 - end, y, width / 2 + end, y, line);
        }

        if (Number == Pictures.Length - 1) // rays stand round him
        {
            canvas.Scale(0.95f, 0.95f, width / 2, height / 2);
        }

        new ArtDrawing(Pictures[Number]).Paint(canvas, width, height, tools);
    }
}

/// <summary>The ground of a winning cell: a star as in a comic.</summary>
internal sealed record StarCell : Drawing
{
    public override float Margin => 2;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new SKRect(0, 0, width, height).Inset(4);
        canvas.Round(box, 14, "#FFE07A #FFB428");
        int saved = canvas.Save();
        using SKRoundRect inside = new(box, 14);
        canvas.ClipRoundRect(inside, antialias: true);
        using SKPath star = Brushes.Star(box.MidX, box.MidY, 88, 13, 0.76f);
        canvas.Shape(star, "#FFFFFF #FFF0A8", box.Top, box.Bottom);
        canvas.RestoreToCount(saved);
        canvas.RoundLine(box.Inset(2), 12, Palette.Gold3, 4);
    }
}

/// <summary>The jagged star on which a sum stands.</summary>
internal sealed record Burst : Drawing
{
    private const int Points = 22;

    public override float Margin => 4;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        float middle = height / 2, inner = Math.Max(0.8f, 1 - 0.42f * height / width); // long texts need room at their ends, not longer points
        canvas.Scale(width / height, 1);
        foreach ((float inset, string fill) in (ReadOnlySpan<(float, string)>)[(0, "#1A0A40"), (7, "#FFC63D #E8901A"), (12, "#FFFBEA #FFF0B8@55 #FFD25A")])
        {
            using SKPath star = Brushes.Star(middle, middle, middle - inset, Points, inner);
            canvas.Shape(star, fill, 0, height);
        }
    }
}

/// <summary>The light behind a great win, golden in its middle.</summary>
internal sealed record Glow : Drawing
{
    private static readonly SKColor middle = SKColor.Parse("#FFE9A6"), edge = SKColor.Parse("#B264FF");

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        using SKShader light = SKShader.CreateRadialGradient(new(width / 2, height / 2), width / 2, [middle.Fade(0.75f), edge.Fade(0.45f), edge.Fade(0)], [0, 0.4f, 1], SKShaderTileMode.Clamp);
        using SKPaint paint = new() { Shader = light };
        canvas.DrawRect(0, 0, width, height, paint);
    }
}

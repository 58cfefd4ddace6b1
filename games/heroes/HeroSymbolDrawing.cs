using SkiaSharp;

namespace Korval.Games.Heroes;

/// <summary>A symbol of the slot.</summary>
/// <param name="HasSeparator">Whether there is a thin line below the symbol. Winning symbols in front of the reels have none.</param>
internal sealed record HeroSymbolDrawing(int SymbolIndex, bool HasSeparator) : Drawing
{
    public const float Size = 153;
    private const float CellHeight = 178, ReelWidth = 186, SideMargin = 14;

    public static readonly string[] Pictures =
    [
        "heroes/symbol-1-shield", "heroes/symbol-2-wrist-radio", "heroes/symbol-3-rocket-boot", "heroes/symbol-4-energy-cell",
        "heroes/symbol-5-firefly", "heroes/symbol-6-koi", "heroes/symbol-7-buffalo", "heroes/symbol-8-lotus", "heroes/symbol-9-lightning",
    ];

    public override bool IsSlow => true;
    public override float Margin => 20;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        if (HasSeparator)
        {
            float scale = width / Size;
            float y = (Size + CellHeight) / 2 * scale;
            float halfLength = (ReelWidth / 2 - SideMargin) * scale;
            using SKPaint line = new() { IsAntialias = true, Color = SKColor.Parse("#9C88E8").Fade(0.5f), StrokeWidth = 2 * scale };
            canvas.DrawLine(width / 2 - halfLength, y, width / 2 + halfLength, y, line);
        }

        if (SymbolIndex == Pictures.Length - 1) // smaller, to leave room for the rays around this hero
        {
            canvas.Scale(0.95f, 0.95f, width / 2, height / 2);
        }

        new ArtDrawing(Pictures[SymbolIndex]).Paint(canvas, width, height, pictures);
    }
}

using SkiaSharp;

namespace Korval.Reels;

/// <summary>The board of the jackpot, hanging from the upper edge, with a dark window for the sum.</summary>
/// <param name="Lacquer">In the accent of the game.</param>
public sealed record PotPlate(string Lacquer) : Drawing
{
    private const float Slant = 26, Edge = 6;

    public string Well { get; init; } = "#1A0410 #3A0A18";

    public override float Margin => 26;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        using (SKPath shadow = Shape(width, height + 6, 0))
        {
            canvas.Shadow(shadow, 7, 0.55f);
        }

        using (SKPath frame = Shape(width, height, 0))
        {
            canvas.Shape(frame, "#9A5A1E #E9BC62@50 #FFF0B8", 0, height);
        }

        using (SKPath plate = Shape(width, height, Edge))
        {
            canvas.Shape(plate, Lacquer, 0, height);
        }

        SKRect well = new(width / 2 - 267, 44, width / 2 + 267, 116);
        canvas.Round(well, 16, Well);
        canvas.RoundLine(well.Inset(1), 15, Palette.LeafFrame, 2);
    }

    private static SKPath Shape(float width, float height, float inset) => Brushes.Hanging(width, height, inset, Slant, 26 - inset);
}

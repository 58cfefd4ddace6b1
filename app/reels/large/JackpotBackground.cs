using SkiaSharp;

namespace Korval.Reels;

/// <summary>The board for the jackpot, which hangs from the upper edge of the screen and has a dark area for the amount.</summary>
/// <param name="Colours">The gradient of the board.</param>
public sealed record JackpotBackground(string Colours) : Drawing
{
    private const float SlantWidth = 26, EdgeWidth = 6;

    public string AmountAreaColours { get; init; } = "#1A0410 #3A0A18";

    public override float Margin => 26;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        using (SKPath shadow = MakeBoardPath(width, height + 6, 0))
        {
            canvas.DrawShadow(shadow, 7, 0.55f);
        }

        using (SKPath frame = MakeBoardPath(width, height, 0))
        {
            canvas.DrawShape(frame, "#9A5A1E #E9BC62@50 #FFF0B8", 0, height);
        }

        using (SKPath plate = MakeBoardPath(width, height, EdgeWidth))
        {
            canvas.DrawShape(plate, Colours, 0, height);
        }

        SKRect amountArea = new(width / 2 - 267, 44, width / 2 + 267, 116);
        canvas.FillRoundRect(amountArea, 16, AmountAreaColours);
        canvas.StrokeRoundRect(amountArea.Inset(1), 15, Palette.GoldLeafFrame, 2);
    }

    private static SKPath MakeBoardPath(float width, float height, float inset) =>
        CanvasExtensions.CreateHangingBoardPath(width, height, inset, SlantWidth, 26 - inset);
}

/*
 * Fills a rounded box with gold and outlines it.
 */
using SkiaSharp;

namespace Korval.Games.Heroes;

/// <summary>The background of a winning cell, behind its star.</summary>
internal sealed record WinningCellBackground : Drawing
{
    public override float Margin => 2;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new SKRect(0, 0, width, height).Inset(4);
        canvas.FillRoundRect(box, 14, "#FFE07A #FFB428");
        // The line is 4 wide, so insetting it by 2 puts its outer edge on the box's edge.
        canvas.StrokeRoundRect(box.Inset(2), 12, Palette.Gold3, 4);
    }
}

/*
 * Paints a golden rounded box, a star inside it and a gold outline on top.
 */
using SkiaSharp;

namespace Korval.Games.Heroes;

/// <summary>The ground of a winning cell: a star as in a comic.</summary>
internal sealed record StarCell : Drawing
{
    public override float Margin => 2;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new SKRect(0, 0, width, height).Inset(4);
        canvas.Round(box, 14, "#FFE07A #FFB428");
        // The clip cuts the star off at the rounded corners; restoring the canvas before the
        // outline keeps the clip from touching it.
        int saved = canvas.Save();
        using SKRoundRect inside = new(box, 14);
        canvas.ClipRoundRect(inside, antialias: true);
        using SKPath star = Brushes.Star(box.MidX, box.MidY, 88, 13, 0.76f);
        canvas.Shape(star, "#FFFFFF #FFF0A8", box.Top, box.Bottom);
        canvas.RestoreToCount(saved);
        canvas.RoundLine(box.Inset(2), 12, Palette.Gold3, 4);
    }
}

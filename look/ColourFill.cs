/*
 * Draws straight to the canvas without a raster, so a new Colour or box size needs no further step
 * before the next draw.
 */
using SkiaSharp;

namespace Korval.Look;

/// <summary>Fills the node's box with one colour.</summary>
public sealed class ColourFill : Component
{
    public ColourFill(SKColor colour) => Colour = colour;

    public SKColor Colour { get; set; }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Paint paint = painter.NewPaint;
        paint.Color = Colour.Fade(alpha);
        painter.Canvas.DrawRect(box, paint);
    }
}

/*
 * Fills a star with a gradient and clips it to a rounded box 8 inside the cell, so that points
 * reaching past the box are cut off there.
 */
using SkiaSharp;

namespace Korval.Games.Heroes;

/// <summary>The comic-style star behind a winning symbol.</summary>
internal sealed record ComicStarDrawing : Drawing
{
    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        using SKRoundRect clipArea = new(new SKRect(0, 0, width, height).Inset(8), 10);
        int saved = canvas.Save();
        canvas.ClipRoundRect(clipArea, antialias: true);
        using SKPath star = CanvasExtensions.CreateStarPath(width / 2, height / 2, 88, 13, 0.76f);
        canvas.DrawShape(star, "#FFFFFF #FFF0A8", 4, height - 4);
        // Takes the clip off again, so that it does not limit what is painted on this canvas
        // afterwards.
        canvas.RestoreToCount(saved);
    }
}

using SkiaSharp;

namespace Korval.Games.Pearls;

/// <summary>A darkened picture of a window blind, as the background of the line selection.</summary>
internal sealed record DarkWindowBlindDrawing : Drawing
{
    public override bool IsSlow => true;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        int saved = canvas.Save();
        new ArtDrawing("pearls/blind").Paint(canvas, width, height, pictures);
        canvas.RestoreToCount(saved);
        canvas.FillRoundRect(new(0, 0, width, height), 0, SKColor.Parse("#0C1238").Fade(0.7f));
    }
}

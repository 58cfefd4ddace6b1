using SkiaSharp;

namespace Korval.Games.Pearls;

/// <summary>The background of the reels: five strips of light paper with thin lines between the rows.</summary>
internal sealed record ReelBackground : Drawing
{
    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        canvas.FillRoundRect(new(0, 0, width, height), 16, SKColor.Parse("#04142C"));
        for (int reel = 0; reel < 5; reel++)
        {
            SKRect paper = SKRect.Create(9 + 196 * reel, 7, 186, 534);
            canvas.FillRoundRect(paper, 10, "#6FA8B8 #E6F6F2@14 #FFFFFA@50 #DFF2EE@86 #5E98AC");
            foreach (float y in (ReadOnlySpan<float>)[185, 363])
            {
                canvas.FillRoundRect(new(paper.Left + 16, y - 0.75f, paper.Right - 16, y + 0.75f), 1, SKColor.Parse("#5E98AC").Fade(0.4f));
            }
        }
    }
}

/*
 * Paints a paper lantern in layers from back to front: glow, cord, tassels, paper with its flame,
 * ribs, outline and caps. The order matters, because later layers cover the ends of earlier ones.
 * All coordinates are fixed numbers in design units, which a single scaling step at the start fits
 * to the requested size.
 */
using SkiaSharp;

namespace Korval.Reels;

/// <summary>A glowing paper lantern, designed for a size of 100 x 140 units.</summary>
/// <param name="PaperColours">The gradient of the paper, from top to bottom.</param>
public sealed record LanternDrawing(string PaperColours) : Drawing
{
    public SKColor GlowColour { get; init; } = SKColor.Parse("#FFB070");

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        // Width and height scale separately, so a box that is not 5:7 stretches the lantern. At
        // 200 x 280, both factors are 2.
        canvas.Scale(width / 100, height / 140);
        SKColor[] glowColours = [GlowColour.Fade(0.5f), GlowColour.Fade(0)];
        using (SKShader glowShader = SKShader.CreateRadialGradient(new(50, 70), 56, glowColours, SKShaderTileMode.Clamp))
        using (SKPaint paint = new() { IsAntialias = true, Shader = glowShader })
        {
            canvas.DrawCircle(50, 70, 56, paint);
        }

        canvas.FillRoundRect(new(48.8f, 19, 51.2f, 42), 1.2f, "#C98A2E #E9BC62");
        for (int i = -1; i <= 1; i++)
        {
            canvas.FillRoundRect(new(48.4f + 5 * i, 99, 51.6f + 5 * i, i == 0 ? 122 : 117), 1.6f, SKColor.Parse("#E8402F"));
            canvas.FillRoundRect(new(48.2f + 5 * i, 98, 51.8f + 5 * i, 106), 1.8f, Palette.Gold2);
        }

        SKRect body = new(20, 46, 80, 94);
        using SKPath paper = MakeOvalPath(body);
        canvas.DrawShape(paper, PaperColours, body.Top, body.Bottom);
        // The leading 00 is the alpha, so the flame fades to full transparency at radius 17.
        SKColor[] flameColours = [SKColor.Parse("#FFE9B0"), SKColor.Parse("#00FFC080")];
        using (SKShader flameShader = SKShader.CreateRadialGradient(new(45, 66), 17, flameColours, SKShaderTileMode.Clamp))
        using (SKPaint paint = new() { IsAntialias = true, Shader = flameShader })
        {
            canvas.DrawOval(new SKRect(33, 48, 57, 84), paint);
        }

        // Half-width 0.1 gives an oval so thin that it looks like one vertical line; 19 gives
        // curved ribs that reach x = 31 and 69. Both run from 42 to 98, beyond the paper, and the
        // caps cover their ends.
        foreach (float halfWidth in (ReadOnlySpan<float>)[0.1f, 19])
        {
            using SKPath rib = MakeOvalPath(new(50 - halfWidth, 42, 50 + halfWidth, 98));
            canvas.DrawShape(rib, SKColor.Parse("#E9BC62"), 0, 0, lineWidth: 1.6f);
        }

        canvas.DrawShape(paper, Palette.Outline, 0, 0, lineWidth: 2.2f);
        foreach (float top in (ReadOnlySpan<float>)[40, 93.5f])
        {
            SKRect cap = new(39.5f, top, 60.5f, top + 5.5f);
            canvas.FillRoundRect(cap, 1.6f, "#FFC63D #C07F1E");
            canvas.StrokeRoundRect(cap, 1.6f, Palette.Outline, 1.8f);
        }
    }

    private static SKPath MakeOvalPath(SKRect box)
    {
        using SKPathBuilder path = new();
        path.AddOval(box);
        return path.Detach();
    }
}

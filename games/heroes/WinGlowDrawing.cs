using SkiaSharp;

namespace Korval.Games.Heroes;

/// <summary>The light behind the board for a jackpot or big win, golden in the centre.</summary>
internal sealed record WinGlowDrawing : Drawing
{
    private static readonly SKColor centreColour = SKColor.Parse("#FFE9A6"), edgeColour = SKColor.Parse("#B264FF");

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKColor[] colours = [centreColour.Fade(0.75f), edgeColour.Fade(0.45f), edgeColour.Fade(0)];
        using SKShader light = SKShader.CreateRadialGradient(
            new(width / 2, height / 2), width / 2, colours, [0, 0.4f, 1], SKShaderTileMode.Clamp);
        using SKPaint paint = new() { Shader = light };
        canvas.DrawRect(0, 0, width, height, paint);
    }
}

/*
 * Paints parts of a slot machine's screen as vector shapes. Each record holds the colours and
 * options of one picture, and its Paint receives a canvas and a size and layers shapes from back
 * to front, so the order of the calls decides what stays visible. The plate, the button and the
 * mark override Margin because their shadow or glow reaches past the box. Nothing is remembered
 * between calls, and the paths, shaders and paints are disposed before Paint returns.
 */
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

        // Painted over the frame with an inset of 6, so that the frame stays visible as a rim.
        using (SKPath plate = Shape(width, height, Edge))
        {
            canvas.Shape(plate, Lacquer, 0, height);
        }

        // Centred, but with a fixed size of 534 x 72: at a width of 600 it runs from 33 to 567. A
        // narrower or lower plate does not shrink it.
        SKRect well = new(width / 2 - 267, 44, width / 2 + 267, 116);
        canvas.Round(well, 16, Well);
        canvas.RoundLine(well.Inset(1), 15, Palette.LeafFrame, 2);
    }

    /// <summary>
    /// The last argument shrinks with the inset, from 26 for the frame to 20 for the plate. The
    /// caller disposes the path.
    /// </summary>
    private static SKPath Shape(float width, float height, float inset) => Brushes.Hanging(width, height, inset, Slant, 26 - inset);
}

/// <summary>Light that fades towards the edge.</summary>
/// <param name="Full">So far from the middle it does not fade yet, from 0 to 1.</param>
public sealed record LightDisc(SKColor Colour, float Full = 0) : Drawing
{
    /// <summary>
    /// The radius is half the width, whatever the height. With a width of 200 and Full at 0.5, the
    /// colour weakens to 0.75 at 50 units from the middle and reaches zero at 100.
    /// </summary>
    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        using SKShader shader = SKShader.CreateRadialGradient(new(width / 2, height / 2), width / 2, [Colour, Colour.Fade(0.75f), Colour.Fade(0)], [0, Full, 1], SKShaderTileMode.Clamp);
        using SKPaint paint = new() { IsAntialias = true, Shader = shader };
        canvas.DrawCircle(width / 2, height / 2, width / 2, paint);
    }
}

/// <summary>The round button that turns the reels, without its word.</summary>
internal sealed record SpinFace(bool Off) : Drawing
{
    private const float Ring = 14;

    public override float Margin => 84;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height), face = box.Inset(Ring);
        if (!Off)
        {
            canvas.Glow(box.Inset(-4), 999, Palette.Gold2.Fade(0.5f), 22);
        }

        canvas.Shadow(box, 999, 9, 7, 0.5f);
        // The same disc 7 units lower, in a single colour. The next disc covers all but its lower
        // edge, which makes the button look thick.
        canvas.Round(box.Moved(0, 7), width / 2, Off ? SKColor.Parse("#262B4A") : Palette.Gold4);
        canvas.Round(box, width / 2, Off ? "#8A92BC #5A628C@50 #3E4468" : "#FFF0B8 #FFC63D@45 #E8901A");
        // Leaves a band of 3 units around the face, so 11 of the 14 units of the ring keep the
        // gradient.
        canvas.Round(face.Inset(-3), width / 2, Off ? SKColor.Parse("#262B4A") : Palette.Gold4);
        canvas.Round(face, width / 2, Off ? "#5A628C #464D75 #3E4468" : "#FF5A44 #DC2A26@45 #A3131F");
        canvas.RoundLine(face.Inset(5), width / 2, "#73FFFFFF #12FFFFFF@45 #00FFFFFF", 4, Off ? 0.5f : 1);
    }
}

/// <summary>The disc of a line's mark.</summary>
internal sealed record MarkFace(string Fill, SKColor Line, float LineWidth = 2.5f) : Drawing
{
    public SKColor? Light { get; init; }

    public override float Margin => 30;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        if (Light is { } light)
        {
            canvas.Glow(box.Inset(-3), width, light, 8);
        }

        canvas.Shadow(box, width, 3, 2.5f, 0.4f);
        canvas.Round(box, width / 2, Fill);
        // A stroke is centred on its path, so insetting by half its width keeps its outer edge on
        // the edge of the disc.
        canvas.RoundLine(box.Inset(LineWidth / 2), width / 2, Line, LineWidth);
    }
}

/// <summary>A paper lantern that shines, 100 x 140.</summary>
/// <param name="Paper">From top to bottom.</param>
public sealed record LanternFace(string Paper) : Drawing
{
    public SKColor Light { get; init; } = SKColor.Parse("#FFB070");

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        // Everything below uses coordinates of a 100 x 140 box. Another aspect ratio stretches the
        // lantern.
        canvas.Scale(width / 100, height / 140);
        using (SKShader shine = SKShader.CreateRadialGradient(new(50, 70), 56, [Light.Fade(0.5f), Light.Fade(0)], SKShaderTileMode.Clamp))
        using (SKPaint paint = new() { IsAntialias = true, Shader = shine })
        {
            canvas.DrawCircle(50, 70, 56, paint);
        }

        canvas.Round(new(48.8f, 19, 51.2f, 42), 1.2f, "#C98A2E #E9BC62");
        // Three tassel strands centred at x = 45, 50 and 55, the middle one 5 units longer. The
        // gold pieces go on top of their upper ends.
        for (int i = -1; i <= 1; i++)
        {
            canvas.Round(new(48.4f + 5 * i, 99, 51.6f + 5 * i, i == 0 ? 122 : 117), 1.6f, SKColor.Parse("#E8402F"));
            canvas.Round(new(48.2f + 5 * i, 98, 51.8f + 5 * i, 106), 1.8f, Palette.Gold2);
        }

        SKRect body = new(20, 46, 80, 94);
        using SKPath paper = Oval(body);
        canvas.Shape(paper, Paper, body.Top, body.Bottom);
        // Painted after the paper so that the flame seems to shine through it. The end colour has
        // zero alpha.
        using (SKShader flame = SKShader.CreateRadialGradient(new(45, 66), 17, [SKColor.Parse("#FFE9B0"), SKColor.Parse("#00FFC080")], SKShaderTileMode.Clamp))
        using (SKPaint paint = new() { IsAntialias = true, Shader = flame })
        {
            canvas.DrawOval(new SKRect(33, 48, 57, 84), paint);
        }

        // Half widths of the ribs: 0.1 gives an oval so thin that it looks like a straight line in
        // the middle, and 19 gives a curved rib on each side. The ovals end at 42 and 98, where
        // the caps cover their tips.
        foreach (float half in (ReadOnlySpan<float>)[0.1f, 19])
        {
            using SKPath rib = Oval(new(50 - half, 42, 50 + half, 98));
            canvas.Shape(rib, SKColor.Parse("#E9BC62"), 0, 0, line: 1.6f);
        }

        canvas.Shape(paper, Palette.Outline, 0, 0, line: 2.2f);
        // The caps come last because they hide the ends of the cord, the ribs and the paper.
        foreach (float top in (ReadOnlySpan<float>)[40, 93.5f])
        {
            SKRect cap = new(39.5f, top, 60.5f, top + 5.5f);
            canvas.Round(cap, 1.6f, "#FFC63D #C07F1E");
            canvas.RoundLine(cap, 1.6f, Palette.Outline, 1.8f);
        }
    }

    private static SKPath Oval(SKRect box)
    {
        using SKPathBuilder path = new();
        path.AddOval(box);
        return path.Detach();
    }
}

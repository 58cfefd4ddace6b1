/*
 * Paints the two layers of a tile around its picture: a framed background with rays and a glow,
 * and a dark gradient for the lower part. The background is built from back to front, with the
 * rays and the glow clipped to the area inside the frame. The footer derives its colour from the
 * tile's colour, and its corner radius of 22 matches that inner area.
 */
using SkiaSharp;

namespace Korval.Look;

/// <summary>The bright background behind the picture of a game or an offer.</summary>
public sealed record TileBackground(string Colours, bool IsHighlighted) : Drawing
{
    private const int RayCount = 14;

    /// <summary>
    /// The shadow needs 10 + 3 * 9 + 2 = 39 by the sum used in Surface.Margin, so 40 is enough.
    /// </summary>
    public override float Margin => 40;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        SKRect body = box.Inset(4);
        canvas.DrawShadow(box, 26, 10, 9, 0.5f);
        canvas.FillRoundRect(box, 26, IsHighlighted ? "#FFF0B8 #FFE08A@50 #FFD060" : Palette.GoldLeafFrame);

        int savedState = canvas.Save();
        using (SKRoundRect round = new(body, 22))
        {
            // The clip keeps the rays and the glow off the 4-unit frame. Its radius is the outer
            // radius minus the frame, 26 - 4 = 22, so both curves run parallel.
            canvas.ClipRoundRect(round, antialias: true);
        }

        canvas.FillRoundRect(body, 0, Colours);
        float x = width / 2;
        // The centre of the rays is relatively higher in tall tiles: a height of 300 gives 115.5,
        // and 500 gives 145.
        float y = height > 400 ? height * 0.29f : height * 0.385f;
        PaintRays(canvas, x, y, height);
        PaintGlow(canvas, x, y, width * 0.62f);
        canvas.RestoreToCount(savedState);
        // Drawn after the clip is removed. The inset and the smaller radius allow for half of the
        // line width, so the line's outer edge meets the edge of the body.
        canvas.StrokeRoundRect(body.Inset(1.5f), 20.5f, "#A6FFFFFF #4DFFFFFF@30 #1FFFFFFF", 3);
    }

    private static void PaintRays(SKCanvas canvas, float x, float y, float rayLength)
    {
        using SKPaint paint = new() { IsAntialias = true, Color = SKColors.White.WithAlpha(24) };
        using SKPathBuilder builder = new();
        for (int i = 0; i < RayCount; i++)
        {
            float centreAngle = i * MathF.Tau / RayCount;
            // A ray fills half of its sector: with 14 rays, each is about 12.9 degrees wide and is
            // followed by an equal gap. Ray 0 points straight up.
            float halfAngle = MathF.PI / RayCount / 2;
            builder.MoveTo(x, y);
            builder.LineTo(x + MathF.Sin(centreAngle - halfAngle) * rayLength, y - MathF.Cos(centreAngle - halfAngle) * rayLength);
            builder.LineTo(x + MathF.Sin(centreAngle + halfAngle) * rayLength, y - MathF.Cos(centreAngle + halfAngle) * rayLength);
            builder.Close();
        }

        using SKPath rays = builder.Detach();
        canvas.DrawPath(rays, paint);
    }

    private static void PaintGlow(SKCanvas canvas, float x, float y, float radius)
    {
        SKColor[] colours = [SKColors.White.WithAlpha(64), SKColors.White.WithAlpha(0)];
        using SKShader glow = SKShader.CreateRadialGradient(new(x, y), radius, colours, SKShaderTileMode.Clamp);
        using SKPaint paint = new() { IsAntialias = true, Shader = glow };
        canvas.DrawCircle(x, y, radius, paint);
    }
}

/// <summary>The dark lower part of a tile. It covers the lower end of the picture, so that the name on it is easy to read.</summary>
public sealed record TileFooter(string Colour) : Drawing
{
    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        using SKRoundRect corners = new(new(0, -height, width, height), 22);
        // The rounded rectangle starts one height above the footer, so its upper corners lie
        // outside and just the lower corners look round.
        canvas.ClipRoundRect(corners, antialias: true);
        SKColor tileColour = SKColor.Parse(Colour);
        SKColor ink = Palette.Ink;
        SKColor darkColour = new(
            MixWithInk(tileColour.Red, ink.Red),
            MixWithInk(tileColour.Green, ink.Green),
            MixWithInk(tileColour.Blue, ink.Blue));
        // The transparent end uses the same dark colour, so the gradient changes in opacity but
        // not in hue.
        SKColor[] colours = [darkColour.WithAlpha(0), darkColour.WithAlpha(180), darkColour.WithAlpha(245)];
        using SKShader shader = SKShader.CreateLinearGradient(new(0, 0), new(0, height), colours, [0, 0.45f, 1], SKShaderTileMode.Clamp);
        using SKPaint paint = new() { Shader = shader };
        canvas.DrawRect(0, 0, width, height, paint);
    }

    /// <summary>
    /// The weights add up to 1, so the result stays within a byte. A tile value of 200 and an ink
    /// value of 10 give 40 + 8 = 48.
    /// </summary>
    private static byte MixWithInk(byte tileChannel, byte inkChannel) => (byte)(tileChannel * 0.2f + inkChannel * 0.8f);
}

/*
 * Holds the colours of the card tables and paints the pieces that go with them. FeltColours maps a
 * Felt to its cloth, rim and edge fills, with grey as the fallback. SmallTable, SmallTableLip and
 * ProposalLine paint the table, the slab under it and the line round it; ZoneSign paints a plaque
 * in the same colours. The drawings keep no state beyond their record values and work from the
 * width and height they are given.
 */
using SkiaSharp;

namespace Korval.CardTable.List;

/// <summary>The colours of the tables that a zone leads to; grey for those that are locked.</summary>
internal enum Felt { Jade, Blue, Wine, Grey }

internal static class FeltColours
{
    /// <summary>
    /// Cloth hands out these arrays themselves, so callers must only read them. Three colours are
    /// needed, one for each stop in SmallTable's gradient.
    /// </summary>
    private static readonly SKColor[] jade = Run("#1FA886", "#0C6E5C", "#064440"), blue = Run("#4E86EC", "#2450B4", "#122A70"),
        wine = Run("#D0405E", "#8E1A3C", "#4E0A26"), grey = Run("#56608E", "#3C4474", "#262C54");

    private static SKColor[] Run(params string[] colours) => [.. colours.Select(SKColor.Parse)];

    /// <summary>From the middle outwards.</summary>
    public static SKColor[] Cloth(this Felt felt) => felt switch { Felt.Jade => jade, Felt.Blue => blue, Felt.Wine => wine, _ => grey };

    public static SKColor Darkest(this Felt felt) => felt.Cloth()[^1];

    public static Fill Rim(this Felt felt) => felt switch
    {
        Felt.Jade => "#8E2440 #3A0C22",
        Felt.Blue => "#9A5A2A #4A2410",
        Felt.Wine => "#3D50B8 #18205A",
        _ => "#4A5382 #2A3158",
    };

    /// <summary>
    /// Grey is tested first, so a locked table keeps its grey edge even when lit.
    /// </summary>
    public static Fill Leaf(this Felt felt, bool lit = false) =>
        felt == Felt.Grey ? "#A3ADDE #6F7AAE@30 #4A5382" : lit ? Palette.Gold1 : "#FFF0B8 #E9BC62@38 #9A5A1E";
}

/// <summary>A card table seen from above, with round ends.</summary>
internal sealed record SmallTable(Felt Felt, bool Lit) : Drawing
{
    private const float ClothInset = 15;

    public override float Margin => 2;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        float round = height / 2;
        // Painted from the outside in, each layer covering the middle of the one before. The
        // radius shrinks by as much as the inset, so the ends stay round: at height 120 the radii
        // are 60, 57, 47 and 45.
        canvas.Round(box, round, Felt.Leaf(Lit));
        canvas.Round(box.Inset(3), round - 3, Felt.Rim());
        canvas.RoundLine(box.Inset(4), round - 4, "#66FFFFFF #00FFFFFF@40 #00FFFFFF", 1.5f);
        canvas.Round(box.Inset(ClothInset - 2), round - ClothInset + 2, Felt == Felt.Grey ? "#7681B4 #56608E" : "#9A5A1E #E9BC62");

        SKRect cloth = box.Inset(ClothInset);
        SKColor[] colours = Felt.Cloth();
        // The gradient reaches 0.6 of the width from the middle, beyond the cloth's ends at less
        // than 0.5, so the darkest colour isn't fully reached there.
        using (SKShader light = SKShader.CreateRadialGradient(new(width / 2, height / 2), 0.6f * width, colours, [0, 0.55f, 1], SKShaderTileMode.Clamp))
        using (SKPaint paint = new() { IsAntialias = true, Shader = light })
        {
            canvas.DrawRoundRect(cloth, round - ClothInset, round - ClothInset, paint);
        }

        // The inset of 1.5, half the line's 3, keeps the line inside the cloth.
        canvas.RoundLine(cloth.Inset(1.5f), round - ClothInset - 1.5f, "#7304061A #0004061A@35 #00FFFFFF@75 #30FFFFFF", 3);
        canvas.DrumStar(width / 2, height / 2, 59, SKColors.White, 0.1f);
    }
}

/// <summary>What a small table stands on, with its shadow.</summary>
internal sealed record SmallTableLip : Drawing
{
    public const float Depth = 7;

    public override float Margin => 34;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        // SKRect takes a bottom, not a height: both edges move down by 7, and the size stays the
        // same.
        SKRect box = new(0, Depth, width, height + Depth);
        canvas.Shadow(box, height / 2, 6, 7, 0.5f);
        canvas.Round(box, height / 2, SKColor.Parse("#0E0214"));
    }
}

/// <summary>The line round the table that suits the player best.</summary>
internal sealed record ProposalLine : Drawing
{
    /// <summary>
    /// Leaves room for the glow: 7 outside the box, 3 for half the stroke and about 18 for a blur
    /// of sigma 6 make 28.
    /// </summary>
    public override float Margin => 34;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect around = new SKRect(0, 0, width, height).Inset(-7);
        float round = around.Height / 2;
        using (SKMaskFilter blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 6))
        using (SKPaint glow = new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 6, MaskFilter = blur, Color = Palette.Gold2.Fade(0.45f) })
        {
            canvas.DrawRoundRect(around, round, round, glow);
        }

        canvas.RoundLine(around, round, Palette.Gold2, 5);
    }
}

/// <summary>A zone's sign: cut like a plaque, in the colours of its tables, with a light behind its picture.</summary>
internal sealed record ZoneSign(Felt Felt) : Drawing
{
    public override float Margin => 20;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Shadow(box.Inset(6), 12, 6, 5, 0.5f);
        using (SKPath frame = Brushes.Notched(box, 15))
        {
            canvas.Shape(frame, Felt.Leaf(), 0, height);
        }

        SKColor[] colours = Felt.Cloth();
        using (SKPath cloth = Brushes.Notched(box.Inset(4), 13))
        {
            canvas.Shape(cloth, $"{colours[0]} {colours[1]}@55 {colours[2]}", 4, height - 4);
            int saved = canvas.Save();
            // The light's circle, 74 round a middle at y 66, would reach 8 above the sign; the
            // clip keeps it on the cloth and is undone before the last line is drawn.
            canvas.ClipPath(cloth, antialias: true);
            SKPoint middle = new(width / 2, 66);
            using SKShader light = SKShader.CreateRadialGradient(middle, 74, [SKColors.White.WithAlpha(96), SKColors.White.WithAlpha(0)], SKShaderTileMode.Clamp);
            using SKPaint paint = new() { IsAntialias = true, Shader = light };
            canvas.DrawCircle(middle, 74, paint);
            canvas.RestoreToCount(saved);
        }

        using SKPath line = Brushes.Notched(box.Inset(9), 11);
        canvas.Shape(line, Palette.Leaf, 0, height, 1.5f, 0.55f);
    }
}

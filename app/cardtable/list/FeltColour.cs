/*
 * Paints the small tables that stand for bets, with their base and outline, and the sign of a
 * zone. FeltPalette gives the cloth, rim and edge colours; values without a case of their own get
 * the grey ones. The table and the sign ask the palette anew in Paint and keep nothing between
 * calls, so what they show follows from the record's values and the size. Within Paint the order
 * of calls is the order of the layers, with later ones on top.
 */
using SkiaSharp;

namespace Korval.CardTable.List;

/// <summary>The colours of the small tables that represent the bets. Each group of bets has its own colour. A locked bet is grey.</summary>
internal enum FeltColour { Jade, Blue, Wine, Grey }

internal static class FeltPalette
{
    /// <summary>
    /// Parsed once and returned by GetClothColours without a copy, so a write to the result would
    /// recolour later drawings.
    /// </summary>
    private static readonly SKColor[] jade = ParseColours("#1FA886", "#0C6E5C", "#064440");
    private static readonly SKColor[] blue = ParseColours("#4E86EC", "#2450B4", "#122A70");
    private static readonly SKColor[] wine = ParseColours("#D0405E", "#8E1A3C", "#4E0A26");
    private static readonly SKColor[] grey = ParseColours("#56608E", "#3C4474", "#262C54");

    /// <summary>
    /// SKColor.Parse throws on text it can't read, so a mistyped colour fails the type's
    /// initialization rather than one drawing.
    /// </summary>
    private static SKColor[] ParseColours(params string[] colours) => [.. colours.Select(SKColor.Parse)];

    /// <summary>Returns three colours of the cloth, from the centre outwards.</summary>
    public static SKColor[] GetClothColours(this FeltColour felt) => felt switch
    {
        FeltColour.Jade => jade,
        FeltColour.Blue => blue,
        FeltColour.Wine => wine,
        _ => grey,
    };

    public static SKColor GetDarkestColour(this FeltColour felt) => felt.GetClothColours()[^1];

    public static TextFill GetRimFill(this FeltColour felt) => felt switch
    {
        FeltColour.Jade => "#8E2440 #3A0C22",
        FeltColour.Blue => "#9A5A2A #4A2410",
        FeltColour.Wine => "#3D50B8 #18205A",
        _ => "#4A5382 #2A3158",
    };

    /// <summary>
    /// The grey case stands before the lit one, so a locked bet never gets the lit edge.
    /// </summary>
    public static TextFill GetEdgeFill(this FeltColour felt, bool isLit = false) => felt switch
    {
        FeltColour.Grey => "#A3ADDE #6F7AAE@30 #4A5382",
        _ when isLit => Palette.Gold1,
        _ => "#FFF0B8 #E9BC62@38 #9A5A1E",
    };
}

/// <summary>A card table with round ends, seen from above.</summary>
internal sealed record SmallTableDrawing(FeltColour Felt, bool IsLit) : Drawing
{
    /// <summary>
    /// Made up of 3 for the outer edge, 10 for the rim and 2 for the edge of the cloth.
    /// </summary>
    private const float ClothInset = 15;

    public override float Margin => 2;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        float cornerRadius = height / 2;
        // Radius and inset change by the same amount, which keeps the ends concentric: for a
        // height of 100 the edge has a radius of 50, the rim 47 and the cloth 35.
        canvas.FillRoundRect(box, cornerRadius, Felt.GetEdgeFill(IsLit));
        canvas.FillRoundRect(box.Inset(3), cornerRadius - 3, Felt.GetRimFill());
        canvas.StrokeRoundRect(box.Inset(4), cornerRadius - 4, "#66FFFFFF #00FFFFFF@40 #00FFFFFF", 1.5f);
        TextFill clothEdgeFill = Felt == FeltColour.Grey ? "#7681B4 #56608E" : "#9A5A1E #E9BC62";
        canvas.FillRoundRect(box.Inset(ClothInset - 2), cornerRadius - ClothInset + 2, clothEdgeFill);

        SKRect cloth = box.Inset(ClothInset);
        SKColor[] colours = Felt.GetClothColours();
        SKPoint centre = new(width / 2, height / 2);
        // Colours and stops must be equal in number, or SkiaSharp throws. The middle colour lies
        // at 0.55 of 0.6 of the width, about a third of the width from the centre.
        using (SKShader gradient = SKShader.CreateRadialGradient(centre, 0.6f * width, colours, [0, 0.55f, 1], SKShaderTileMode.Clamp))
        using (SKPaint paint = new() { IsAntialias = true, Shader = gradient })
        {
            canvas.DrawRoundRect(cloth, cornerRadius - ClothInset, cornerRadius - ClothInset, paint);
        }

        canvas.StrokeRoundRect(cloth.Inset(1.5f), cornerRadius - ClothInset - 1.5f, "#7304061A #0004061A@35 #00FFFFFF@75 #30FFFFFF", 3);
        canvas.DrawStarEmblem(width / 2, height / 2, 59, 0.1f);
    }
}

/// <summary>The base of a small table, with its shadow.</summary>
internal sealed record SmallTableBaseDrawing : Drawing
{
    private const float Depth = 7;

    public override float Margin => 34;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        // Top and bottom both move by Depth: a height of 100 gives a base from 7 to 107, so a
        // table drawn over it from 0 to 100 leaves the lower edge in view.
        SKRect box = new(0, Depth, width, height + Depth);
        canvas.DrawShadow(box, height / 2, 6, 7, 0.5f);
        canvas.FillRoundRect(box, height / 2, SKColor.Parse("#0E0214"));
    }
}

/// <summary>The outline around the table of the suggested bet.</summary>
internal sealed record SuggestedBetOutline : Drawing
{
    public override float Margin => 34;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect outlineBox = new SKRect(0, 0, width, height).Inset(-7);
        float cornerRadius = outlineBox.Height / 2;
        using (SKMaskFilter blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 6))
        using (SKPaint glow = new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 6, MaskFilter = blur })
        {
            glow.Color = Palette.Gold2.Fade(0.45f);
            canvas.DrawRoundRect(outlineBox, cornerRadius, cornerRadius, glow);
        }

        // Drawn after the glow, so that the sharp line stays on top of the blur.
        canvas.StrokeRoundRect(outlineBox, cornerRadius, Palette.Gold2, 5);
    }
}

/// <summary>The sign beside a zone (a group of bets): a plaque in the colours of its tables, with a light behind the picture.</summary>
internal sealed record BetZoneSignDrawing(FeltColour Felt) : Drawing
{
    public override float Margin => 20;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        canvas.DrawShadow(box.Inset(6), 12, 6, 5, 0.5f);
        using (SKPath frame = CanvasExtensions.CreateNotchedPath(box, 15))
        {
            canvas.DrawShape(frame, Felt.GetEdgeFill(), 0, height);
        }

        SKColor[] colours = Felt.GetClothColours();
        using (SKPath cloth = CanvasExtensions.CreateNotchedPath(box.Inset(4), 13))
        {
            canvas.DrawShape(cloth, $"{colours[0]} {colours[1]}@55 {colours[2]}", 4, height - 4);
            // The clip has to end with the light, hence the save and restore. It is needed because
            // the light, 74 round a centre at y 66, reaches 8 above the box.
            int saveCount = canvas.Save();
            canvas.ClipPath(cloth, antialias: true);
            SKPoint centre = new(width / 2, 66);
            SKColor[] lightColours = [SKColors.White.WithAlpha(96), SKColors.White.WithAlpha(0)];
            using SKShader gradient = SKShader.CreateRadialGradient(centre, 74, lightColours, SKShaderTileMode.Clamp);
            using SKPaint paint = new() { IsAntialias = true, Shader = gradient };
            canvas.DrawCircle(centre, 74, paint);
            canvas.RestoreToCount(saveCount);
        }

        using SKPath line = CanvasExtensions.CreateNotchedPath(box.Inset(9), 11);
        canvas.DrawShape(line, Palette.GoldLeaf, 0, height, 1.5f, 0.55f);
    }
}

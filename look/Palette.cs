/*
 * Holds the colours and gradients that the drawings share, and Fade, which dims a colour. Plain
 * colours are SKColor values; fills that can have several colours are TextFill values, converted
 * from a string or from one colour. Fade multiplies the opacity that a colour already has, so
 * Scrim with alpha 184 faded by 0.5 gets 92, and factors outside 0 to 1 are clamped.
 */
using SkiaSharp;

namespace Korval.Look;

/// <summary>The colours of the game. Gold marks buttons, selections and amounts of Gold.</summary>
public static class Palette
{
    public static readonly SKColor Ink = SKColor.Parse("#04061A");
    public static readonly SKColor Night = SKColor.Parse("#10163F");
    public static readonly SKColor Cream = SKColor.Parse("#FFF4DC");
    public static readonly SKColor SoftBlue = SKColor.Parse("#B9C4F2");
    public static readonly SKColor Caption = SKColor.Parse("#9FB0EE");
    public static readonly SKColor MutedBlue = SKColor.Parse("#7F93E0");
    public static readonly SKColor Placeholder = SKColor.Parse("#8592CC");
    /// <summary>
    /// The numbered golds run from light to dark, as do the reds and the jades; keep this order
    /// when changing a tone.
    /// </summary>
    public static readonly SKColor Gold1 = SKColor.Parse("#FFF0B8");
    public static readonly SKColor Gold2 = SKColor.Parse("#FFC63D");
    public static readonly SKColor Gold3 = SKColor.Parse("#E8901A");
    public static readonly SKColor Gold4 = SKColor.Parse("#8F4608");
    public static readonly SKColor GoldLeaf = SKColor.Parse("#E9BC62");
    public static readonly SKColor GoldLeafDark = SKColor.Parse("#9A5A1E");
    public static readonly SKColor Brown = SKColor.Parse("#4A1E06");
    public static readonly SKColor Red1 = SKColor.Parse("#FF7A5C");
    public static readonly SKColor Red2 = SKColor.Parse("#E23A2E");
    public static readonly SKColor Red3 = SKColor.Parse("#A3131F");
    public static readonly SKColor Red4 = SKColor.Parse("#5E0A1C");
    public static readonly SKColor Jade1 = SKColor.Parse("#5FE3B4");
    public static readonly SKColor Jade2 = SKColor.Parse("#17A67F");
    public static readonly SKColor Jade3 = SKColor.Parse("#0B6B5A");
    public static readonly SKColor Jade4 = SKColor.Parse("#063F3C");
    public static readonly SKColor Navy = SKColor.Parse("#18205A");

    /// <summary>For secondary text on the red windows of mini games.</summary>
    public static readonly SKColor Rose = SKColor.Parse("#E9BFC9");
    public static readonly SKColor LightGreen = SKColor.Parse("#8FF0C4");
    public static readonly SKColor FieldOutline = SKColor.Parse("#5A6AB8");
    public static readonly SKColor Outline = SKColor.Parse("#2A1233");
    /// <summary>
    /// Must stand below Ink, because static fields are set from top to bottom and Ink would
    /// otherwise still be the default colour. Alpha 184 of 255 is about 72% opacity.
    /// </summary>
    public static readonly SKColor Scrim = Ink.WithAlpha(184);

    /// <summary>A transparent dark blue that covers the background picture behind lists, forms and account screens.</summary>
    public static readonly SKColor Dusk = SKColor.Parse("#0A0F38").WithAlpha(189);

    public static readonly TextFill Panel = "#33429C #222D72@30 #141A4A";
    public static readonly TextFill ScreenBar = "#2A388E #1A2466@45 #0C1238";
    /// <summary>
    /// A single colour instead of a gradient. Alpha 158 of 255 lets about 38% of what is behind it
    /// show through.
    /// </summary>
    public static readonly TextFill SunkenArea = new SKColor(0x06, 0x0A, 0x24, 158);
    /// <summary>
    /// The gradient strings repeat some of the colours above as text, here Gold1 and Gold2 after
    /// white. They do not follow when those fields change.
    /// </summary>
    public static readonly TextFill GoldText = "#FFFFFF #FFF0B8 #FFC63D";
    /// <summary>
    /// The values of Gold1, Gold2 and Gold3.
    /// </summary>
    public static readonly TextFill GoldFace = "#FFF0B8 #FFC63D@42 #E8901A";
    /// <summary>
    /// Starts with the values of Gold1, GoldLeaf and GoldLeafDark; the last tone has no field of
    /// its own.
    /// </summary>
    public static readonly TextFill GoldLeafFrame = "#FFF0B8 #E9BC62@20 #9A5A1E@62 #E0A848";
    public static readonly TextFill Selection = "#5C78E0 #3347AC";
    public static readonly TextFill HighlightedRow = "#8E5A12 #5E3408";
    public static readonly TextFill TitleBackground = "#C9302F #8E1422 #6A0C1E";
    /// <summary>
    /// The values of Jade2, Jade3 and Jade4.
    /// </summary>
    public static readonly TextFill ClockBackground = "#17A67F #0B6B5A #063F3C";
    public static readonly TextFill JackpotBackground = "#2A0A1C #5E0A1C";

    /// <summary>Returns the colour with its opacity multiplied by the fraction.</summary>
    public static SKColor Fade(this SKColor colour, float opacityFactor) =>
        colour.WithAlpha((byte)(colour.Alpha * Math.Clamp(opacityFactor, 0, 1)));
}

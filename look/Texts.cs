/*
 * Holds ready-made text styles in fixed sizes from 16 to 60, to be picked by purpose. Weight marks
 * importance: running text and labels are SemiBold, names are Bold, and titles, amounts, links and
 * badges are ExtraBold.
 */
using SkiaSharp;

namespace Korval.Look;

/// <summary>The text styles, by use.</summary>
public static class Texts
{
    public static readonly TextStyle WindowTitle = new(30, Weight.ExtraBold, Palette.GoldText) { Outline = 5, OutlineColour = Palette.Red4 };
    /// <summary>
    /// Derived from WindowTitle, so a change there can reach this style too. It has to follow
    /// WindowTitle, because static fields are initialised in the order in which they are written.
    /// </summary>
    public static readonly TextStyle ScreenTitle = WindowTitle.Sized(25);
    public static readonly TextStyle Balance = new(29, Weight.ExtraBold, Palette.GoldText);
    public static readonly TextStyle Money = new(22, Weight.ExtraBold, Palette.Gold2);
    public static readonly TextStyle SeatMoney = new(20, Weight.ExtraBold, Palette.Gold2);
    public static readonly TextStyle Body = new(22, Weight.SemiBold, Palette.Cream);
    public static readonly TextStyle Name = new(22, Weight.Bold, Palette.Cream);
    public static readonly TextStyle Secondary = new(19, Weight.SemiBold, Palette.Soft);
    public static readonly TextStyle Label = new(17, Weight.SemiBold, Palette.Soft);
    public static readonly TextStyle Caption = new(16, Weight.SemiBold, Palette.Caption);
    public static readonly TextStyle Error = new(17, Weight.SemiBold, Palette.Red1);
    public static readonly TextStyle Link = new(19, Weight.ExtraBold, Palette.Gold2);
    public static readonly TextStyle Jackpot = new(60, Weight.ExtraBold, "#FFFFFF #FFF0B8 #FFC63D@60 #E8901A");
    public static readonly TextStyle Badge = new(17, Weight.ExtraBold, SKColors.White);
}

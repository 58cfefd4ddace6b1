/*
 * Defines shared text styles by size, weight and colour, so that changing one entry changes the
 * texts that use it, such as the hint and labels of SmsDialog. The styles are static fields
 * without any further logic, but their order matters where one is derived from another.
 */
using SkiaSharp;

namespace Korval.Look;

/// <summary>The text styles of the game, each named after its use.</summary>
public static class TextStyles
{
    public static readonly TextStyle WindowTitle = new(30, FontWeight.ExtraBold, Palette.GoldText)
    {
        OutlineWidth = 5,
        OutlineColour = Palette.Red4,
    };

    /// <summary>
    /// Must stay below WindowTitle: static fields are initialised from top to bottom, so
    /// WindowTitle would not be set yet if this line came first.
    /// </summary>
    public static readonly TextStyle ScreenTitle = WindowTitle.WithSize(25);
    public static readonly TextStyle Balance = new(29, FontWeight.ExtraBold, Palette.GoldText);
    public static readonly TextStyle Money = new(22, FontWeight.ExtraBold, Palette.Gold2);
    public static readonly TextStyle SeatMoney = new(20, FontWeight.ExtraBold, Palette.Gold2);
    public static readonly TextStyle Body = new(22, FontWeight.SemiBold, Palette.Cream);
    public static readonly TextStyle Name = new(22, FontWeight.Bold, Palette.Cream);
    public static readonly TextStyle Secondary = new(19, FontWeight.SemiBold, Palette.SoftBlue);
    public static readonly TextStyle Label = new(17, FontWeight.SemiBold, Palette.SoftBlue);
    public static readonly TextStyle Caption = new(16, FontWeight.SemiBold, Palette.Caption);
    public static readonly TextStyle Error = new(17, FontWeight.SemiBold, Palette.Red1);
    public static readonly TextStyle Link = new(19, FontWeight.ExtraBold, Palette.Gold2);
    public static readonly TextStyle Jackpot = new(60, FontWeight.ExtraBold, "#FFFFFF #FFF0B8 #FFC63D@60 #E8901A");
    public static readonly TextStyle Badge = new(17, FontWeight.ExtraBold, SKColors.White);
}

using SkiaSharp;

namespace Korval.Reels;

/// <summary>The colours of a large slot's twenty lines and of the numbered marks next to the reels.</summary>
public sealed record LineColours(params SKColor[] ColoursByLine)
{
    private static readonly LineMarkDrawing unselectedLineMark = new("#3A2038 #1E0E26", SKColor.Parse("#5A3A52"), 2);

    /// <summary>The fill of a mark whose line is selected.</summary>
    public string MarkFill { get; init; } = "#5F74DC #24318A";
    public SKColor MarkRimColour { get; init; } = Palette.SoftBlue;
    public TextStyle NumberStyle { get; init; } = new(20, FontWeight.ExtraBold, SKColors.White);

    /// <summary>The rim of a mark whose line has won.</summary>
    public SKColor WinningMarkRimColour { get; init; } = Palette.Gold2;

    /// <summary>Returns the colour of a line, made slightly lighter for a dark background.</summary>
    public SKColor GetLighterColour(int line)
    {
        SKColor colour = ColoursByLine[line];
        return new(Lighten(colour.Red), Lighten(colour.Green), Lighten(colour.Blue));

        static byte Lighten(byte component) => (byte)(component + 0.28f * (255 - component));
    }

    internal LineMarkStyle GetMarkStyle(int line, LineMarkState state) => state switch
    {
        LineMarkState.Unselected => new(unselectedLineMark, NumberStyle.WithFill(SKColor.Parse("#A88A9C"))),
        LineMarkState.Selected => new(new LineMarkDrawing(MarkFill, MarkRimColour), NumberStyle),
        _ => new(
            new LineMarkDrawing($"{ColoursByLine[line]}", WinningMarkRimColour, 3) { GlowColour = WinningMarkRimColour.Fade(0.8f) },
            NumberStyle),
    };

    /// <summary>Creates the drawing for a line that has won. It connects the number next to the reels with all cells of the line.</summary>
    internal WinLine MakeWinLine(int line) =>
        new(PayLines.CellsByLine[line], ColoursByLine[line]) { StartPoint = PayLines.GetMarkPosition(line) };
}

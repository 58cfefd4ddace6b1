using SkiaSharp;

namespace Korval.Reels;

/// <summary>The colours of a large slot's twenty lines and of their marks.</summary>
public sealed record LineColours(params SKColor[] Lines)
{
    private static readonly LineMarkDrawing unplayedMark = new("#3A2038 #1E0E26", SKColor.Parse("#5A3A52"), 2);

    /// <summary>Of a mark whose line is played, and its rim.</summary>
    public string MarkFill { get; init; } = "#5F74DC #24318A";
    public SKColor MarkRimColour { get; init; } = Palette.SoftBlue;
    public TextStyle NumberStyle { get; init; } = new(20, FontWeight.ExtraBold, SKColors.White);

    /// <summary>Round the mark of a line that has won.</summary>
    public SKColor WinningMarkRimColour { get; init; } = Palette.Gold2;

    /// <summary>A little lighter, as lines stand on dark boards.</summary>
    public SKColor Light(int line)
    {
        SKColor own = Lines[line];
        return new(Lighten(own.Red), Lighten(own.Green), Lighten(own.Blue));

        static byte Lighten(byte component) => (byte)(component + 0.28f * (255 - component));
    }

    internal LineMarkStyle GetMarkStyle(int line, LineMarkState state) => state switch
    {
        LineMarkState.Off => new(unplayedMark, NumberStyle.WithFill(SKColor.Parse("#A88A9C"))),
        LineMarkState.On => new(new LineMarkDrawing(MarkFill, MarkRimColour), NumberStyle),
        _ => new(new LineMarkDrawing($"{Lines[line]}", WinningMarkRimColour, 3) { Light = WinningMarkRimColour.Fade(0.8f) }, NumberStyle),
    };

    /// <summary>From its mark through all its cells.</summary>
    internal WinLine MakeWinLine(int line) => new(PayLines.Cells[line], Lines[line]) { StartPoint = PayLines.MarkPosition(line) };
}

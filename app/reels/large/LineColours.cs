using SkiaSharp;

namespace Korval.Reels;

/// <summary>The colours of a large slot's twenty lines and of their marks.</summary>
public sealed record LineColours(params SKColor[] Lines)
{
    private static readonly MarkFace off = new("#3A2038 #1E0E26", SKColor.Parse("#5A3A52"), 2);

    /// <summary>Of a mark whose line is played, and its rim.</summary>
    public string Face { get; init; } = "#5F74DC #24318A";
    public SKColor Rim { get; init; } = Palette.Soft;
    public TextStyle Number { get; init; } = new(20, Weight.ExtraBold, SKColors.White);

    /// <summary>Round the mark of a line that has won.</summary>
    public SKColor WonRim { get; init; } = Palette.Gold2;

    /// <summary>A little lighter, as lines stand on dark boards.</summary>
    public SKColor Light(int line)
    {
        SKColor own = Lines[line];
        return new(Lighter(own.Red), Lighter(own.Green), Lighter(own.Blue));

        static byte Lighter(byte part) => (byte)(part + 0.28f * (255 - part));
    }

    internal MarkLook Mark(int line, MarkState state) => state switch
    {
        MarkState.Off => new(off, Number.In(SKColor.Parse("#A88A9C"))),
        MarkState.On => new(new MarkFace(Face, Rim), Number),
        _ => new(new MarkFace($"{Lines[line]}", WonRim, 3) { Light = WonRim.Fade(0.8f) }, Number),
    };

    /// <summary>From its mark through all its cells.</summary>
    internal WinLine Way(int line) => new(PayLines.Cells[line], Lines[line]) { From = PayLines.Mark(line) };
}

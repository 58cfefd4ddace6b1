using System.Numerics;
using Korval.Reels;
using SkiaSharp;

namespace Korval.Games.AutoChess;

/// <summary>The board of 3 × 3 symbols, which are chess pieces, and the 20 lines across it.</summary>
internal static class AutoChessBoard
{
    private const int RowCount = 3;

    // Each text describes a line by the rows that it crosses in the left, middle and right column. Row 1 is at the top.
    private static readonly string[] linePatterns =
    [
        "111", "222", "333", "131", "313", "121", "123", "321", "232", "212",
        "323", "112", "223", "221", "332", "211", "322", "122", "233", "132",
    ];

    /// <summary>The cells of each line, from left to right. Cells are numbered from 0, column by column, from top to bottom.</summary>
    public static readonly IReadOnlyList<int>[] Lines =
    [
        .. linePatterns.Select(static line => line.Select(static (rowDigit, column) => RowCount * column + rowDigit - '1').ToArray()),
    ];

    /// <summary>
    /// The centres of the line numbers at both sides of the board, relative to the window. Each line starts at its number.
    /// </summary>
    public static readonly Vector2[] LineNumberPositions = [.. Enumerable.Range(0, Lines.Length).Select(static line =>
    {
        int linesPerSide = Lines.Length / 2;
        return new Vector2(line < linesPerSide ? 62 : 658, 126 + 45.33f * (line % linesPerSide));
    })];

    // The server numbers the symbols in this order, from the least to the most valuable.
    private static readonly (string Picture, string Name, SKColor LineColour)[] symbols =
    [
        ("soldier", "Tốt", SKColor.Parse("#2F9BFF")),
        ("archer", "Cung thủ", SKColor.Parse("#17B978")),
        ("horseman", "Mã", SKColor.Parse("#FF8A1E")),
        ("elephant", "Tượng", SKColor.Parse("#C83BDC")),
        ("tower", "Xe", SKColor.Parse("#12B8C8")),
        ("queen", "Hậu", SKColor.Parse("#FF4A3A")),
        ("king", "Vua", SKColor.Parse("#F0B000")),
    ];

    public static int SymbolKindCount => symbols.Length;
    public static int KingSymbol => symbols.Length - 1;

    public static bool IsKnownSymbol(int symbol) => symbol >= 0 && symbol < symbols.Length;

    public static Drawing GetSymbolDrawing(int symbol) => new ArtDrawing("chess/" + symbols[symbol].Picture);

    public static string GetSymbolName(int symbol) => symbols[symbol].Name;

    /// <summary>Returns a winning line as it is drawn on the board, starting at its number.</summary>
    /// <param name="line">The line's index, from 0.</param>
    /// <param name="symbol">The winning symbol, which gives the line its colour.</param>
    public static WinLine CreateWinLine(int line, int symbol)
    {
        IEnumerable<int> fromLeft = Lines[line];
        IEnumerable<int> cells = line < Lines.Length / 2 ? fromLeft : fromLeft.Reverse();
        return new([.. cells], symbols[symbol].LineColour) { StartPoint = LineNumberPositions[line] };
    }
}

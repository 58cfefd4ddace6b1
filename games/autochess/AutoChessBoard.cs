using System.Numerics;
using Korval.Reels;
using SkiaSharp;

namespace Korval.Games.AutoChess;

/// <summary>The board of three times three pieces and the twenty lines over it.</summary>
internal static class AutoChessBoard
{
    private const int Rows = 3;

    // The row in each column, from the left; 1 is the upper one.
    private static readonly string[] lineRows =
    [
        "111", "222", "333", "131", "313", "121", "123", "321", "232", "212",
        "323", "112", "223", "221", "332", "211", "322", "122", "233", "132",
    ];

    /// <summary>The cells of each line. They count from 0, down the first column, then down the second.</summary>
    public static readonly IReadOnlyList<int>[] Lines = [.. lineRows.Select(static line => line.Select(static (row, column) => Rows * column + row - '1').ToArray())];

    /// <summary>Where each line begins, in the window.</summary>
    public static readonly Vector2[] MarkPositions = [.. Enumerable.Range(0, Lines.Length).Select(static line => new Vector2(line < Lines.Length / 2 ? 62 : 658, 126 + 45.33f * (line % (Lines.Length / 2))))];

    // From the least to the most precious, as the server numbers them.
    private static readonly (string Picture, string Name, SKColor Line)[] pieces =
    [
        ("soldier", "Tốt", SKColor.Parse("#2F9BFF")), ("archer", "Cung thủ", SKColor.Parse("#17B978")), ("horseman", "Mã", SKColor.Parse("#FF8A1E")),
        ("elephant", "Tượng", SKColor.Parse("#C83BDC")), ("tower", "Xe", SKColor.Parse("#12B8C8")), ("queen", "Hậu", SKColor.Parse("#FF4A3A")), ("king", "Vua", SKColor.Parse("#F0B000")),
    ];

    public static int PieceKindCount => pieces.Length;
    public static int King => pieces.Length - 1;

    public static bool IsKnownPiece(int piece) => piece >= 0 && piece < pieces.Length;

    public static Drawing GetPieceDrawing(int piece) => new ArtDrawing("chess/" + pieces[piece].Picture);

    public static string GetPieceName(int piece) => pieces[piece].Name;

    /// <summary>As it is drawn when a piece has won on it, from its mark on.</summary>
    /// <param name="line">From 0.</param>
    /// <param name="piece">Gives it its colour.</param>
    public static WinLine Draw(int line, int piece)
    {
        IEnumerable<int> fromLeft = Lines[line];
        return new([.. line < Lines.Length / 2 ? fromLeft : fromLeft.Reverse()], pieces[piece].Line) { StartPoint = MarkPositions[line] };
    }
}

using System.Numerics;

namespace Korval.Reels;

/// <summary>The twenty lines of the large slots, which count from 0. Each has a cell on every reel.</summary>
public static class PayLines
{
    public const int Count = 20;
    internal const int ReelCount = 5, RowCount = 3;

    // The row on each reel, from the left; 1 is the upper one.
    private static readonly string[] rowsByLine =
    [
        "22222", "11111", "33333", "22122", "22322", "11211", "33233", "13131", "31313", "21312",
        "32123", "12321", "23212", "21232", "32223", "12221", "23332", "21112", "33211", "11233",
    ];

    /// <summary>The cells of each, from its mark on.</summary>
    public static IReadOnlyList<IReadOnlyList<int>> Cells { get; } = [.. rowsByLine.Select(static (line, number) =>
    {
        IEnumerable<int> fromLeft = line.Select(static (row, reel) => RowCount * reel + row - '1');
        return (int[])[.. StartsAtLeft(number) ? fromLeft : fromLeft.Reverse()];
    })];

    /// <summary>On some line the reels that rest show nothing but this symbol: the next one can make something great of it.</summary>
    /// <param name="cells">Of the reels that rest; it takes two of them.</param>
    /// <param name="symbol">None promises nothing.</param>
    public static bool CanFillLine(IReadOnlyList<int> cells, int? symbol) =>
        cells.Count >= 2 * RowCount && Cells.Any(line => line.Where(cell => cell < cells.Count).All(cell => cells[cell] == symbol));

    /// <summary>Where its mark stands, on the canvas.</summary>
    internal static Vector2 MarkPosition(int line) => new(StartsAtLeft(line) ? 314 : 1392, 213 + 53.33f * (line % 10));

    private static bool StartsAtLeft(int line) => line < Count / 2;
}

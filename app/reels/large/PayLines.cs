using System.Numerics;

namespace Korval.Reels;

/// <summary>The twenty lines of the large slots, numbered from 0. Each line has one cell on every reel.</summary>
public static class PayLines
{
    public const int Count = 20;
    internal const int ReelCount = 5, RowCount = 3;

    // Each text describes a line by its row on each reel, from left to right. Row 1 is at the top.
    private static readonly string[] rowsByLine =
    [
        "22222", "11111", "33333", "22122", "22322", "11211", "33233", "13131", "31313", "21312",
        "32123", "12321", "23212", "21232", "32223", "12221", "23332", "21112", "33211", "11233",
    ];

    /// <summary>
    /// The cells of each line. The first cell is next to the line's number, which is on the left or right side of the reels.
    /// </summary>
    public static IReadOnlyList<IReadOnlyList<int>> CellsByLine { get; } = [.. rowsByLine.Select(static (line, number) =>
    {
        IEnumerable<int> fromLeft = line.Select(static (row, reel) => RowCount * reel + row - '1');
        return (int[])[.. StartsAtLeft(number) ? fromLeft : fromLeft.Reverse()];
    })];

    /// <summary>
    /// Whether the stopped reels show only the given symbol on at least one line, so that the next reel can still complete a big
    /// win. Always false with fewer than two stopped reels.
    /// </summary>
    /// <param name="stoppedSymbols">The symbols on the stopped reels.</param>
    /// <param name="symbol">If null, the result is false.</param>
    public static bool CanCompleteLine(IReadOnlyList<int> stoppedSymbols, int? symbol) =>
        stoppedSymbols.Count >= 2 * RowCount
        && CellsByLine.Any(line => line.Where(cell => cell < stoppedSymbols.Count).All(cell => stoppedSymbols[cell] == symbol));

    /// <summary>Returns the centre of a line's number next to the reels, in canvas coordinates.</summary>
    internal static Vector2 GetMarkPosition(int line) => new(StartsAtLeft(line) ? 314 : 1392, 213 + 53.33f * (line % 10));

    private static bool StartsAtLeft(int line) => line < Count / 2;
}

namespace Korval.Games.Fruits;

/// <summary>The fruits on the reels, and the lines on which three equal fruits win.</summary>
internal static class FruitSymbols
{
    /// <summary>The picture names of the fruits, the most valuable fruit first. Most servers use the same names.</summary>
    public static readonly string[] Names =
        ["watermelon", "durian", "dragon-fruit", "pineapple", "mangosteen", "coconut", "orange", "banana"];

    /// <summary>Three horizontal and two diagonal lines, as cells of the three large reels.</summary>
    public static readonly int[][] Lines = [[0, 3, 6], [1, 4, 7], [2, 5, 8], [0, 4, 8], [2, 4, 6]];

    private const int HighValueFruitCount = 2, CellsOnTwoReels = 6;

    /// <summary>Whether the first two large reels have equal fruits of high value on a line. Called before the reels stop.</summary>
    public static bool IsBigWinPossible(IReadOnlyList<int> fruits) =>
        fruits.Count == CellsOnTwoReels && Lines.Any(line => fruits[line[0]] == fruits[line[1]] && fruits[line[0]] < HighValueFruitCount);

    /// <summary>
    /// Reads a line such as "1-5-9": one cell on each large reel. Cells are numbered from 1, from top to bottom and reel by reel.
    /// Returns null if the text is not a valid line.
    /// </summary>
    public static int[]? ParseLineCells(string text)
    {
        int[] cells = [.. text.Split('-').Take(3).Select(static part => int.TryParse(part, out int number) ? number - 1 : -1)];
        bool isValid = cells.Length == 3 && Enumerable.Range(0, 3).All(reel => cells[reel] >= 3 * reel && cells[reel] < 3 * reel + 3);
        return isValid ? cells : null;
    }
}

/// <summary>The result of a spin, as sent by the server.</summary>
/// <param name="Fruits">The fruits in all cells, as indexes in <see cref="FruitSymbols.Names"/>.</param>
/// <param name="CountUpStartAmount">The amount from which the displayed win amount counts up.</param>
/// <param name="WinningLines">The cells of each winning line.</param>
internal sealed record FruitSpinResult(
    IReadOnlyList<int> Fruits, int CountUpStartAmount, int WinAmount, IReadOnlyList<int[]> WinningLines, bool IsBigWin, bool IsJackpot)
{
    public static FruitSpinResult Read(IncomingMessage reply, FruitPictures pictures) => new(
        reply.ReadList(reply.ReadInt(), row => pictures.GetFruitIndex(row.ReadString())),
        reply.ReadInt(),
        reply.ReadInt(),
        [.. reply.ReadList(reply.ReadInt(), static row => FruitSymbols.ParseLineCells(row.ReadString())).OfType<int[]>()],
        reply.ReadBool(),
        reply.ReadBool());
}

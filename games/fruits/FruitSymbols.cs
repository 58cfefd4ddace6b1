namespace Korval.Games.Fruits;

/// <summary>The fruits that fight here, and the lines on which three of them win.</summary>
internal static class FruitSymbols
{
    /// <summary>Their pictures, the most precious one first. Servers that know no others call them so too.</summary>
    public static readonly string[] Names = ["watermelon", "durian", "dragon-fruit", "pineapple", "mangosteen", "coconut", "orange", "banana"];

    /// <summary>Three across, two aslant: cells of the three large reels.</summary>
    public static readonly int[][] Lines = [[0, 3, 6], [1, 4, 7], [2, 5, 8], [0, 4, 8], [2, 4, 6]];

    private const int HighValueCount = 2, CellsOnTwoReels = 6;

    /// <summary>Two of the most precious fruits lie on a line, and its last cell is still open.</summary>
    public static bool IsBigWinPossible(IReadOnlyList<int> fruits) =>
        fruits.Count == CellsOnTwoReels && Lines.Any(line => fruits[line[0]] == fruits[line[1]] && fruits[line[0]] < HighValueCount);

    /// <summary>Reads "1-5-9": a place on each large reel, down the first, then down the second. None when it is no line.</summary>
    public static int[]? ReadLine(string text)
    {
        int[] cells = [.. text.Split('-').Take(3).Select(static place => int.TryParse(place, out int number) ? number - 1 : -1)];
        return cells.Length == 3 && Enumerable.Range(0, 3).All(reel => cells[reel] >= 3 * reel && cells[reel] < 3 * reel + 3) ? cells : null;
    }
}

/// <summary>A turn as the server has played it.</summary>
/// <param name="Fruits">By their place among the names.</param>
/// <param name="CountUpStart">The sum runs up from here.</param>
/// <param name="WinningLines">The cells of each line that has won.</param>
internal sealed record FruitSpinResult(IReadOnlyList<int> Fruits, int CountUpStart, int WinAmount, IReadOnlyList<int[]> WinningLines, bool IsBigWin, bool IsJackpot)
{
    public static FruitSpinResult Read(IncomingMessage answer, FruitPictures pictures) => new(
        answer.ReadList(answer.ReadInt(), row => pictures.IndexOf(row.ReadString())),
        answer.ReadInt(),
        answer.ReadInt(),
        [.. answer.ReadList(answer.ReadInt(), static row => FruitSymbols.ReadLine(row.ReadString())).OfType<int[]>()],
        answer.ReadBool(),
        answer.ReadBool());
}

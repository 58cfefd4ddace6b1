namespace Korval.Practice;

/// <summary>The kind of prize that a symbol of a large slot wins.</summary>
public enum SlotPrizeType { Gold, FreeSpins, Bonus }

/// <param name="Weight">How often the symbol is drawn, relative to the others.</param>
/// <param name="PrizeType">The kind of prize that the symbol wins.</param>
/// <param name="PrizeForThree">
/// The prize for three on a line: a multiple of the line bet, a number of free spins, or the size of the bonus game.
/// </param>
/// <param name="PrizeForFour">The prize for four on a line.</param>
/// <param name="PrizeForFive">The prize for five on a line. <see cref="JackpotPrize"/> stands for the jackpot.</param>
public sealed record SlotSymbol(int Weight, SlotPrizeType PrizeType, int PrizeForThree, int PrizeForFour, int PrizeForFive)
{
    public const int JackpotPrize = -1;

    /// <summary>The prize for a number of equal symbols on a line; 0 for fewer than three.</summary>
    public int this[int count] => count switch { 3 => PrizeForThree, 4 => PrizeForFour, 5 => PrizeForFive, _ => 0 };
}

/// <summary>A line that has won. Lines and symbols are numbered from 0.</summary>
public readonly record struct WinningLine(int Line, int Symbol, int EqualSymbolCount);

/// <summary>
/// The rules of a large slot with five reels, three rows and up to twenty lines. A line wins if its symbols on the first three reels are
/// equal. More of the same symbol on the last two reels raise the prize.
/// </summary>
/// <param name="symbols">The symbols in the order of their numbers, beginning with 0.</param>
public sealed class SlotRules(params SlotSymbol[] symbols)
{
    private const int Reels = 5, Rows = 3;

    /// <summary>For each line, its row on each reel from left to right; 1 is the top row.</summary>
    public static readonly string[] RowsByLine =
    [
        "22222", "11111", "33333", "22122", "22322", "11211", "33233", "13131", "31313", "21312",
        "32123", "12321", "23212", "21232", "32223", "12221", "23332", "21112", "33211", "11233",
    ];

    public static bool IsValidLine(int line) => line >= 0 && line < RowsByLine.Length;

    private readonly WeightedReel reel = new([.. symbols.Select(static symbol => symbol.Weight)]);

    public IReadOnlyList<SlotSymbol> Symbols => symbols;

    public int[] Draw(Random random) => [.. Enumerable.Range(0, Reels * Rows).Select(_ => reel.Draw(random))];

    /// <param name="cells">The symbols drawn, reel by reel, each reel from the top.</param>
    /// <param name="lines">The lines with a bet, numbered from 0.</param>
    public WinningLine[] FindWinningLines(IReadOnlyList<int> cells, IEnumerable<int> lines) =>
    [
        .. from line in lines
           let crossed = RowsByLine[line].Select((row, reel) => cells[reel * Rows + row - '1']).ToArray()
           where crossed[0] == crossed[1] && crossed[1] == crossed[2]
           select new WinningLine(line, crossed[0], crossed.Count(symbol => symbol == crossed[0])),
    ];

    /// <summary>
    /// Returns the total of all prizes of one type, in the unit of <see cref="SlotSymbol.PrizeForThree"/>. Jackpots are not included.
    /// </summary>
    public int GetTotalPrize(SlotPrizeType prizeType, IEnumerable<WinningLine> winningLines) => winningLines
        .Where(line => symbols[line.Symbol].PrizeType == prizeType)
        .Sum(line => Math.Max(0, symbols[line.Symbol][line.EqualSymbolCount]));

    public bool HasJackpot(IEnumerable<WinningLine> winningLines) =>
        winningLines.Any(line => symbols[line.Symbol][line.EqualSymbolCount] == SlotSymbol.JackpotPrize);
}

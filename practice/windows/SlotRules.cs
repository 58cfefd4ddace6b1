namespace Korval.Practice;

/// <summary>What a symbol of a large slot brings.</summary>
public enum SlotPrizeType { Gold, FreeSpins, Bonus }

/// <param name="Weight">How often it comes among all symbols.</param>
/// <param name="PrizeType">What it brings.</param>
/// <param name="PrizeForThree">For three of it on a line: so many times the bet, or so many spins or plays.</param>
/// <param name="PrizeForFour">For four.</param>
/// <param name="PrizeForFive">For five; <see cref="JackpotPrize"/> takes the jackpot.</param>
public sealed record SlotSymbol(int Weight, SlotPrizeType PrizeType, int PrizeForThree, int PrizeForFour, int PrizeForFive)
{
    public const int JackpotPrize = -1;

    /// <summary>For so many of it on a line.</summary>
    public int this[int count] => count switch { 3 => PrizeForThree, 4 => PrizeForFour, 5 => PrizeForFive, _ => 0 };
}

/// <summary>A line that has won; line and symbol count from 0.</summary>
public readonly record struct WinningLine(int Line, int Symbol, int Count);

/// <summary>
/// The rules of a large slot: five reels with three rows, and up to twenty lines over them. A line wins with three equal
/// symbols on its first three reels, and more of them on the last two make it worth more.
/// </summary>
/// <param name="symbols">From symbol 0 on.</param>
public sealed class SlotRules(params SlotSymbol[] symbols)
{
    public const int Reels = 5, Rows = 3;

    /// <summary>The row of each line on each reel, from the left; 1 is the upper one.</summary>
    public static readonly string[] Lines =
    [
        "22222", "11111", "33333", "22122", "22322", "11211", "33233", "13131", "31313", "21312",
        "32123", "12321", "23212", "21232", "32223", "12221", "23332", "21112", "33211", "11233",
    ];

    private readonly WeightedReel reel = new([.. symbols.Select(static symbol => symbol.Weight)]);

    public IReadOnlyList<SlotSymbol> Symbols => symbols;

    public int[] Draw(Random random) => [.. Enumerable.Range(0, Reels * Rows).Select(_ => reel.Draw(random))];

    /// <param name="cells">Down the first reel, then down the second.</param>
    /// <param name="lines">Those with a bet, from 0.</param>
    public WinningLine[] FindWinningLines(IReadOnlyList<int> cells, IEnumerable<int> lines) =>
    [
        .. from line in lines
           let crossed = Lines[line].Select((row, reel) => cells[reel * Rows + row - '1']).ToArray()
           where crossed[0] == crossed[1] && crossed[1] == crossed[2]
           select new WinningLine(line, crossed[0], crossed.Count(symbol => symbol == crossed[0])),
    ];

    /// <summary>What lines bring of one kind: bets of a line, or a number. The jackpot is not among it.</summary>
    public int GetTotalPrize(SlotPrizeType prizeType, IEnumerable<WinningLine> winningLines) => winningLines.Sum(line => symbols[line.Symbol].PrizeType == prizeType ? Math.Max(0, symbols[line.Symbol][line.Count]) : 0);

    public bool HasJackpot(IEnumerable<WinningLine> winningLines) => winningLines.Any(line => symbols[line.Symbol][line.Count] == SlotSymbol.JackpotPrize);
}

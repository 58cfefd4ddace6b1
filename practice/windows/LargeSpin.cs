namespace Korval.Practice;

/// <summary>The result of a spin on a large slot.</summary>
internal sealed class LargeSpin
{
    private const int BigWinMultiplier = 10;

    /// <summary>Limits how many free spins, and how large a bonus game, a single spin can win.</summary>
    private const int MaxAward = 99;

    /// <param name="lines">The lines with a bet, numbered from 0.</param>
    public LargeSpin(SlotRules rules, IReadOnlyCollection<int> lines, Random random)
    {
        Cells = rules.Draw(random);
        WinningLines = rules.FindWinningLines(Cells, lines);
        Multiplier = rules.GetTotalPrize(SlotPrizeType.Gold, WinningLines);
        IsJackpot = rules.HasJackpot(WinningLines);
        IsBigWin = !IsJackpot && Multiplier >= BigWinMultiplier * lines.Count;
        FreeSpins = Math.Min(MaxAward, rules.GetTotalPrize(SlotPrizeType.FreeSpins, WinningLines));
        BonusSize = Math.Min(MaxAward, rules.GetTotalPrize(SlotPrizeType.Bonus, WinningLines));
    }

    /// <summary>The symbols drawn, reel by reel, each reel from the top.</summary>
    public int[] Cells { get; }
    public WinningLine[] WinningLines { get; }

    /// <summary>The Gold won on all lines, as a multiple of the line bet. The jackpot is not included.</summary>
    public int Multiplier { get; }
    public bool IsBigWin { get; }
    public bool IsJackpot { get; }
    public int FreeSpins { get; }

    /// <summary>The number of plays in the bonus game or, in some bonus games, the factor for all prizes; 0 if it has not been won.</summary>
    public int BonusSize { get; }
}

using Korval.Practice;

namespace Korval.Kit;

/// <summary>A spin of a large slot with a result set by the test. Symbols and lines are numbered from 1, as on the screen.</summary>
public sealed record ScriptedSpin(params int[] Symbols)
{
    public (int Line, int Symbol, int EqualSymbolCount)[] WinningLines { get; init; } = [];
    public int WinAmount { get; init; }
    public int BonusSize { get; init; }
    public bool IsBigWin { get; init; }
    public bool IsJackpot { get; init; }
    public int RemainingFreeSpins { get; init; }

    /// <summary>The free spins won by this spin. <see cref="RemainingFreeSpins"/> includes them.</summary>
    public int FreeSpinsWon { get; init; }
    public bool IsTrial { get; init; }

    /// <summary>Returns this spin with all prizes that its symbols win on the twenty lines.</summary>
    /// <param name="lineBet">The bet on each line.</param>
    /// <param name="jackpotAmount">The amount to pay if the symbols win the jackpot.</param>
    public ScriptedSpin WithPrizes(SlotRules rules, int lineBet, long jackpotAmount)
    {
        WinningLine[] winningLines = rules.FindWinningLines([.. Symbols.Select(static symbol => symbol - 1)], Enumerable.Range(0, SlotRules.RowsByLine.Length));
        int multiplier = rules.GetTotalPrize(SlotPrizeType.Gold, winningLines), freeSpinsWon = rules.GetTotalPrize(SlotPrizeType.FreeSpins, winningLines);
        bool winsJackpot = rules.HasJackpot(winningLines);
        return this with
        {
            WinningLines = [.. winningLines.Select(static line => (line.Line + 1, line.Symbol + 1, line.EqualSymbolCount))],
            WinAmount = (int)(multiplier * lineBet + (winsJackpot ? jackpotAmount : 0)),
            BonusSize = rules.GetTotalPrize(SlotPrizeType.Bonus, winningLines),
            IsBigWin = !winsJackpot && multiplier >= 10 * SlotRules.RowsByLine.Length,
            IsJackpot = winsJackpot,
            RemainingFreeSpins = RemainingFreeSpins + freeSpinsWon,
            FreeSpinsWon = freeSpinsWon,
        };
    }

    /// <summary>Sends this spin as the reply to a request.</summary>
    public void SendReply(Session session, string command) => session.Reply(command, reply => reply
        .WriteList(Symbols, static (cell, symbol) => cell.WriteByte(symbol))
        .WriteList(WinningLines, static (row, line) => row.WriteByte(line.Line - 1).WriteByte(line.Symbol).WriteByte(line.EqualSymbolCount))
        .WriteInt(WinAmount).WriteByte(FreeSpinsWon).WriteByte(BonusSize).WriteBool(IsBigWin).WriteBool(IsJackpot).WriteInt(RemainingFreeSpins).WriteBool(IsTrial));
}

using Korval.Practice;

namespace Korval.Kit;

/// <summary>A spin of a large slot with a result set by the test. Symbols and lines are numbered from 1, as on the screen.</summary>
public sealed record SlotPlay(params int[] Symbols)
{
    public (int Line, int Symbol, int SymbolCount)[] Lines { get; init; } = [];
    public int Won { get; init; }
    public int Bonus { get; init; }
    public bool Big { get; init; }
    public bool Jackpot { get; init; }
    public int Free { get; init; }

    /// <summary>The free spins won by this spin. <see cref="Free"/> includes them.</summary>
    public int FreeWon { get; init; }
    public bool Trial { get; init; }

    /// <summary>Returns this spin with all prizes that its symbols win on the twenty lines.</summary>
    /// <param name="lineBet">The bet on each line.</param>
    /// <param name="jackpotAmount">The amount to pay if the symbols win the jackpot.</param>
    public SlotPlay WithPrizes(SlotRules rules, int lineBet, long jackpotAmount)
    {
        WinningLine[] winningLines = rules.FindWinningLines([.. Symbols.Select(static symbol => symbol - 1)], Enumerable.Range(0, SlotRules.Lines.Length));
        int multiplier = rules.GetTotalPrize(SlotPrizeType.Gold, winningLines), freeSpinsWon = rules.GetTotalPrize(SlotPrizeType.FreeSpins, winningLines);
        bool winsJackpot = rules.HasJackpot(winningLines);
        return this with
        {
            Lines = [.. winningLines.Select(static line => (line.Line + 1, line.Symbol + 1, line.Count))],
            Won = (int)(multiplier * lineBet + (winsJackpot ? jackpotAmount : 0)),
            Bonus = rules.GetTotalPrize(SlotPrizeType.Bonus, winningLines),
            Big = !winsJackpot && multiplier >= 10 * SlotRules.Lines.Length,
            Jackpot = winsJackpot,
            Free = Free + freeSpinsWon,
            FreeWon = freeSpinsWon,
        };
    }

    /// <summary>Sends this spin as the reply to a request.</summary>
    public void Answer(Session session, string command) => session.Reply(command, reply => reply
        .WriteList(Symbols, static (cell, symbol) => cell.WriteByte(symbol))
        .WriteList(Lines, static (row, line) => row.WriteByte(line.Line - 1).WriteByte(line.Symbol).WriteByte(line.SymbolCount))
        .WriteInt(Won).WriteByte(FreeWon).WriteByte(Bonus).WriteBool(Big).WriteBool(Jackpot).WriteInt(Free).WriteBool(Trial));
}

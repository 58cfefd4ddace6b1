using Korval.Practice;

namespace Korval.Kit;

/// <summary>A spin of a large slot as a test wants it. Symbols and lines count from 1, as players read them.</summary>
public sealed record SlotPlay(params int[] Symbols)
{
    public (int Line, int Symbol, int Count)[] Lines { get; init; } = [];
    public int Won { get; init; }
    public int Bonus { get; init; }
    public bool Big { get; init; }
    public bool Jackpot { get; init; }
    public int Free { get; init; }

    /// <summary>Among them, brought by this spin.</summary>
    public int FreeWon { get; init; }
    public bool Trial { get; init; }

    /// <summary>With all that its symbols bring on twenty lines.</summary>
    /// <param name="bet">On each line.</param>
    /// <param name="pot">What the jackpot holds, should they win it.</param>
    public SlotPlay Paid(SlotRules rules, int bet, long pot)
    {
        WinningLine[] won = rules.FindWinningLines([.. Symbols.Select(static symbol => symbol - 1)], Enumerable.Range(0, SlotRules.Lines.Length));
        int times = rules.GetTotalPrize(SlotPrizeType.Gold, won), free = rules.GetTotalPrize(SlotPrizeType.FreeSpins, won);
        bool takesPot = rules.HasJackpot(won);
        return this with
        {
            Lines = [.. won.Select(static line => (line.Line + 1, line.Symbol + 1, line.Count))],
            Won = (int)(times * bet + (takesPot ? pot : 0)),
            Bonus = rules.GetTotalPrize(SlotPrizeType.Bonus, won),
            Big = !takesPot && times >= 10 * SlotRules.Lines.Length,
            Jackpot = takesPot,
            Free = Free + free,
            FreeWon = free,
        };
    }

    /// <param name="command">The one that turns the reels.</param>
    public void Answer(Session player, string command) => player.Reply(command, reply => reply
        .WriteList(Symbols, static (cell, symbol) => cell.WriteByte(symbol))
        .WriteList(Lines, static (row, won) => row.WriteByte(won.Line - 1).WriteByte(won.Symbol).WriteByte(won.Count))
        .WriteInt(Won).WriteByte(FreeWon).WriteByte(Bonus).WriteBool(Big).WriteBool(Jackpot).WriteInt(Free).WriteBool(Trial));
}

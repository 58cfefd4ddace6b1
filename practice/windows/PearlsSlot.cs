namespace Korval.Practice;

/// <summary>Ngọc rồng: turtles bring free spins, boys the red and black eggs, and five dragons the jackpot.</summary>
public sealed class PearlsSlot(PracticeServer server, RedBlackBonus eggs)
    : LargeSlot(server, new(Key, "Ngọc rồng") { Ranking = "slotmachine4", Data = "Bird", JackpotTimes = 8_000 }, "EGYPT", Rules, 100, 1_000, 10_000, 500) // one of its layouts keeps the last for trial play
{
    public const string Key = "vazazaro";

    /// <summary>Nine tenths of the stakes come back.</summary>
    public static readonly SlotRules Rules = new(
        new(18, SlotGain.Gold, 18, 45, 180),
        new(16, SlotGain.Gold, 25, 60, 250),
        new(9, SlotGain.Bonus, 10, 20, 50),
        new(9, SlotGain.FreeSpins, 3, 5, 10),
        new(14, SlotGain.Gold, 30, 90, 400),
        new(12, SlotGain.Gold, 40, 130, 600),
        new(9, SlotGain.Gold, 70, 250, 1_500),
        new(7, SlotGain.Gold, 120, 500, 4_000),
        new(6, SlotGain.Gold, 200, 1_200, SlotSymbol.Jackpot));

    // Its list shows the pearl of the room.
    protected override int InHistory(int bet, int stake) => bet;

    protected override string Bonus(int plays) => $"Đỏ Đen x{plays}";

    protected override void Award(Session player, int bet, int plays, bool trial) => eggs.Give(player, bet, plays, trial);
}

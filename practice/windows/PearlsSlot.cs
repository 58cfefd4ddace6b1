namespace Korval.Practice;

/// <summary>Ngọc rồng: turtles bring free spins, boys the red and black eggs, and five dragons the jackpot.</summary>
public sealed class PearlsSlot(PracticeServer server, RedBlackBonus eggs)
    : LargeSlot(server, new(Code, "Ngọc rồng") { RankingKey = "slotmachine4", DataName = "Bird", JackpotMultiplier = 8_000 }, "EGYPT", Rules, 100, 1_000, 10_000, 500) // one of its layouts keeps the last for trial play
{
    public const string Code = "vazazaro";

    /// <summary>Nine tenths of the stakes come back.</summary>
    public static readonly SlotRules Rules = new(
        new(18, SlotPrizeType.Gold, 18, 45, 180),
        new(16, SlotPrizeType.Gold, 25, 60, 250),
        new(9, SlotPrizeType.Bonus, 10, 20, 50),
        new(9, SlotPrizeType.FreeSpins, 3, 5, 10),
        new(14, SlotPrizeType.Gold, 30, 90, 400),
        new(12, SlotPrizeType.Gold, 40, 130, 600),
        new(9, SlotPrizeType.Gold, 70, 250, 1_500),
        new(7, SlotPrizeType.Gold, 120, 500, 4_000),
        new(6, SlotPrizeType.Gold, 200, 1_200, SlotSymbol.JackpotPrize));

    // Its list shows the pearl of the room.
    protected override int HistoryStake(int bet, int stake) => bet;

    protected override string FormatBonus(int plays) => $"Đỏ Đen x{plays}";

    protected override void AwardBonus(Session player, int bet, int plays, bool isTrial) => eggs.AwardBonus(player, bet, plays, isTrial);
}

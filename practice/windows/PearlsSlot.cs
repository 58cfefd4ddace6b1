namespace Korval.Practice;

/// <summary>The slot Ngọc rồng: turtles win free spins, boys win the bonus game Đỏ Đen, and five dragons win the jackpot.</summary>
public sealed class PearlsSlot(PracticeServer server, RedBlackBonus eggs)
    : LargeSlot(
        server,
        new(Code, "Ngọc rồng") { RankingKey = "slotmachine4", DataBundleName = "Bird", InitialJackpotInBets = 8_000 },
        "EGYPT",
        Rules,
        100, 1_000, 10_000, 500) // clients use the last bet only for trial mode
{
    public const string Code = "vazazaro";

    /// <summary>With these weights and prizes, players get back 90 % of their bets.</summary>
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

    // The client's history of this slot shows a different pearl for each line bet. So it needs the line bet, not the price of the spin.
    protected override int GetHistoryStake(int bet, int stake) => bet;

    protected override string FormatBonus(int bonusSize) => $"Đỏ Đen x{bonusSize}";

    protected override void AwardBonus(Session session, int bet, int bonusSize, bool isTrial) =>
        eggs.AwardBonus(session, bet, bonusSize, isTrial);
}

namespace Korval.Practice;

/// <summary>The slot Siêu anh hùng, with free spins and a bonus game in a gold mine. Five Lightning symbols on a line win the jackpot.</summary>
public sealed class HeroesSlot(PracticeServer server, GoldRushBonus goldRush)
    : LargeSlot(
        server,
        new(Code, "Siêu anh hùng") { RankingKey = "slotmachine", DataBundleName = "Chest", InitialJackpotInBets = 8_000 },
        "RIDERIR",
        Rules,
        100, 1_000, 10_000, 500) // clients use the last bet only for trial mode
{
    public const string Code = "dazederevuz";

    /// <summary>With these weights and prizes, players get back 90 % of their bets.</summary>
    public static readonly SlotRules Rules = new(
        new(18, SlotPrizeType.Gold, 18, 45, 180),
        new(16, SlotPrizeType.Gold, 25, 60, 250),
        new(14, SlotPrizeType.Gold, 30, 90, 400),
        new(9, SlotPrizeType.FreeSpins, 3, 5, 10),
        new(12, SlotPrizeType.Gold, 40, 130, 600),
        new(9, SlotPrizeType.Gold, 70, 250, 1_500),
        new(9, SlotPrizeType.Bonus, 3, 5, 10),
        new(7, SlotPrizeType.Gold, 120, 500, 4_000),
        new(6, SlotPrizeType.Gold, 200, 1_200, SlotSymbol.JackpotPrize));

    protected override string FormatBonus(int bonusSize) => $"Đào vàng x{bonusSize}";

    protected override void AwardBonus(Session session, int bet, int bonusSize, bool isTrial) =>
        goldRush.AwardBonus(session, bet, bonusSize, isTrial);
}

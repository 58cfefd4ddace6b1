namespace Korval.Practice;

/// <summary>Siêu anh hùng: cells of energy bring free spins, Buffalo opens his gold mine, and five times Lightning the jackpot.</summary>
public sealed class HeroesSlot(PracticeServer server, GoldRushBonus mine)
    : LargeSlot(server, new(Code, "Siêu anh hùng") { RankingKey = "slotmachine", DataName = "Chest", JackpotMultiplier = 8_000 }, "RIDERIR", Rules, 100, 1_000, 10_000, 500) // the last is for trial play
{
    public const string Code = "dazederevuz";

    /// <summary>Nine tenths of the stakes come back.</summary>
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

    protected override string FormatBonus(int plays) => $"Đào x{plays}";

    protected override string FormatFreeSpins(int spins) => $"{spins} lượt";

    protected override void AwardBonus(Session player, int bet, int plays, bool isTrial) => mine.AwardBonus(player, bet, plays, isTrial);
}

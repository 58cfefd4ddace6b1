namespace Korval.Practice;

/// <summary>Siêu anh hùng: cells of energy bring free spins, Buffalo opens his gold mine, and five times Lightning the jackpot.</summary>
public sealed class HeroesSlot(PracticeServer server, GoldRushBonus mine)
    : LargeSlot(server, new(Key, "Siêu anh hùng") { Ranking = "slotmachine", Data = "Chest", JackpotTimes = 8_000 }, "RIDERIR", Rules, 100, 1_000, 10_000, 500) // the last is for trial play
{
    public const string Key = "dazederevuz";

    /// <summary>Nine tenths of the stakes come back.</summary>
    public static readonly SlotRules Rules = new(
        new(18, SlotGain.Gold, 18, 45, 180),
        new(16, SlotGain.Gold, 25, 60, 250),
        new(14, SlotGain.Gold, 30, 90, 400),
        new(9, SlotGain.FreeSpins, 3, 5, 10),
        new(12, SlotGain.Gold, 40, 130, 600),
        new(9, SlotGain.Gold, 70, 250, 1_500),
        new(9, SlotGain.Bonus, 3, 5, 10),
        new(7, SlotGain.Gold, 120, 500, 4_000),
        new(6, SlotGain.Gold, 200, 1_200, SlotSymbol.Jackpot));

    protected override string Bonus(int plays) => $"Đào x{plays}";

    protected override string Free(int spins) => $"{spins} lượt";

    protected override void Award(Session player, int bet, int plays, bool trial) => mine.Give(player, bet, plays, trial);
}

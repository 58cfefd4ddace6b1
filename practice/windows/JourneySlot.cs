namespace Korval.Practice;

/// <summary>Tây du ký: horses bring free spins, scrolls bring balls to drop, and five monkey kings the jackpot.</summary>
public sealed class JourneySlot(PracticeServer server, DropBallGame balls)
    : LargeSlot(server, new(Key, "Tây du ký") { Ranking = "slotmachine2", Data = "Fish", JackpotTimes = 8_000 }, "69C", Rules, 100, 500, 1_000, 10_000)
{
    public const string Key = "rozorez";

    /// <summary>Nine tenths of the stakes come back.</summary>
    public static readonly SlotRules Rules = new(
        new(18, SlotGain.Gold, 18, 45, 180),
        new(16, SlotGain.Gold, 25, 60, 250),
        new(14, SlotGain.Gold, 30, 90, 400),
        new(12, SlotGain.Gold, 40, 130, 600),
        new(9, SlotGain.Bonus, 3, 5, 10),
        new(9, SlotGain.FreeSpins, 3, 5, 10),
        new(9, SlotGain.Gold, 70, 250, 1_500),
        new(7, SlotGain.Gold, 120, 500, 4_000),
        new(6, SlotGain.Gold, 200, 1_200, SlotSymbol.Jackpot));

    protected override bool FreeForEachBet => false;

    protected override string Bonus(int plays) => $"{plays} lượt săn";

    protected override void Award(Session player, int bet, int plays, bool trial) => balls.Give(player, bet, plays, trial);
}

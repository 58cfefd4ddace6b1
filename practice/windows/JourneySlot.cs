namespace Korval.Practice;

/// <summary>The slot Tây du ký: horses win free spins, scrolls win balls for the bonus game, and five monkey kings win the jackpot.</summary>
public sealed class JourneySlot(PracticeServer server, DropBallGame balls)
    : LargeSlot(
        server,
        new(Code, "Tây du ký") { RankingKey = "slotmachine2", DataBundleName = "Fish", InitialJackpotInBets = 8_000 },
        "69C",
        Rules,
        100, 500, 1_000, 10_000)
{
    public const string Code = "rozorez";

    /// <summary>With these weights and prizes, players get back 90 % of their bets.</summary>
    public static readonly SlotRules Rules = new(
        new(18, SlotPrizeType.Gold, 18, 45, 180),
        new(16, SlotPrizeType.Gold, 25, 60, 250),
        new(14, SlotPrizeType.Gold, 30, 90, 400),
        new(12, SlotPrizeType.Gold, 40, 130, 600),
        new(9, SlotPrizeType.Bonus, 3, 5, 10),
        new(9, SlotPrizeType.FreeSpins, 3, 5, 10),
        new(9, SlotPrizeType.Gold, 70, 250, 1_500),
        new(7, SlotPrizeType.Gold, 120, 500, 4_000),
        new(6, SlotPrizeType.Gold, 200, 1_200, SlotSymbol.JackpotPrize));

    protected override bool HasFreeSpinsPerBet => false;

    protected override string FormatBonus(int bonusSize) => $"{bonusSize} lượt săn";

    protected override void AwardBonus(Session session, int bet, int bonusSize, bool isTrial) =>
        balls.AwardBalls(session, bet, bonusSize, isTrial);
}

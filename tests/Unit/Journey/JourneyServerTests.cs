/*
 * Checks the slot's rules and the practice server without any user interface. The payout share is
 * first calculated from the rules and then compared with a simulation that draws from the same
 * rules, while the balance test sends commands through a running server and keeps its own account
 * beside the server's. Both random sources have fixed seeds, so the draws repeat from run to run.
 */
using Korval.Net;
using Korval.Practice;
using Korval.Reels;
using Korval.Tests.Practice;

namespace Korval.Tests.Journey;

/// <summary>Tests the slot Tây du ký on the practice server.</summary>
public sealed class JourneyServerTests
{
    [Fact]
    public void Simulated_spins_return_the_calculated_share_of_the_bets()
    {
        SlotRules rules = JourneySlot.Rules;
        int[] lines = [.. Enumerable.Range(0, SlotRules.RowsByLine.Length)];
        Assert.InRange(rules.GetPayoutRate(lines.Length, averageJackpotInBets: 12_000, DropBallGame.AveragePayoutInBets), 0.85, 0.96);

        // Jackpots are too rare for a simulation of this length. So the simulation and the expected value both leave out the jackpot
        // and all prizes that are not paid in Gold.
        const int Spins = 60_000;
        Random random = new(3);
        double payoutSum = 0, payoutSquareSum = 0;
        for (int spin = 0; spin < Spins; spin++)
        {
            // Prizes are counted in bets on one line, and a spin on all lines costs one bet for
            // each of them. Winning 10 bets on 20 lines therefore counts as 0.5.
            double payout = (double)rules.GetTotalPrize(SlotPrizeType.Gold, rules.FindWinningLines(rules.Draw(random), lines)) / lines.Length;
            payoutSum += payout;
            payoutSquareSum += payout * payout;
        }

        double averagePayout = payoutSum / Spins, standardError = Math.Sqrt(payoutSquareSum / Spins - averagePayout * averagePayout) / Math.Sqrt(Spins);
        SlotRules goldOnly = new([.. rules.Symbols.Select(static symbol => symbol.PrizeType == SlotPrizeType.Gold ? symbol : symbol with { PrizeForThree = 0, PrizeForFour = 0, PrizeForFive = 0 })]);
        // Expected values add up across lines, so the rate for one line equals the average per
        // line when all are played. The margin of four standard errors absorbs the scatter of the
        // simulation.
        Assert.InRange(averagePayout, goldOnly.GetPayoutRate(1, averageJackpotInBets: 0, averageBonusInBets: 0) - 4 * standardError, goldOnly.GetPayoutRate(1, averageJackpotInBets: 0, averageBonusInBets: 0) + 4 * standardError);
    }

    [Fact]
    public void Client_and_server_use_the_same_pay_lines()
    {
        for (int line = 0; line < PayLines.Count; line++)
        {
            // Rows are characters starting at '1', and each reel has three cells: reel 2 with row
            // '3' is cell 3 * 2 + 2 = 8.
            Assert.Equal(SlotRules.RowsByLine[line].Select(static (row, reel) => 3 * reel + row - '1'), PayLines.CellsByLine[line].Order());
        }
    }

    [Fact]
    public void The_balance_is_correct_after_many_spins_and_bonus_games()
    {
        using PracticeServer server = new(new() { RandomSeed = 5 });
        TestPlayer player = new(server, "maytrang");
        long gold = player.Account.Gold;
        (int freeSpinCount, int remainingFreeSpins, int bonusCount) = (0, 0, 0);
        for (int i = 0; i < 1_500; i++)
        {
            IncomingMessage reply = player.Request("69C.START", request => request.WriteInt(100).WriteByte(3).WriteByte(0).WriteByte(4).WriteByte(19).WriteByte(0).WriteString("rozorez").WriteByte(1));
            SlotSpinResult spin = SlotSpinResult.Read(reply);
            // Here remainingFreeSpins still holds the count from the previous reply, which decides
            // whether this spin was free or cost 3 * 100 = 300. It must not be updated before this
            // line.
            gold += spin.WinAmount - (remainingFreeSpins > 0 ? 0 : 300);
            freeSpinCount += remainingFreeSpins > 0 ? 1 : 0;
            remainingFreeSpins = spin.RemainingFreeSpins;
            for (int ball = 0; ball < spin.BonusSize; ball++)
            {
                gold += player.Request("DROPBALL.START", static request => request.WriteInt(100).WriteString("dropball").WriteByte(0)).ReadInt();
            }

            bonusCount += spin.BonusSize > 0 ? 1 : 0;
            Assert.Equal(gold, player.Account.Gold);
        }

        Assert.True(freeSpinCount > 0 && bonusCount > 0);
        Assert.NotNull(player.GetRefusal("DROPBALL.START", static request => request.WriteInt(100).WriteString("dropball").WriteByte(0)));
    }
}

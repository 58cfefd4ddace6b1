/*
 * Compares the slot's promised return with simulated play, its lines with those of the client, and
 * its bookkeeping with an independent sum. The first two tests need no server; the third plays
 * 1,500 rounds against one and opens every bonus ball before the next spin.
 */
using Korval.Net;
using Korval.Practice;
using Korval.Reels;
using Korval.Tests.Practice;

namespace Korval.Tests.Journey;

/// <summary>The server's side of the journey slot.</summary>
public sealed class PracticeTests
{
    [Fact]
    public void It_returns_what_its_reels_promise()
    {
        SlotRules rules = JourneySlot.Rules;
        int[] lines = [.. Enumerable.Range(0, SlotRules.Lines.Length)];
        // The average jackpot is given in bets, and the balls of the bonus count with their own
        // average, so this range covers the complete return.
        Assert.InRange(rules.Return(lines.Length, jackpot: 12_000, DropBallGame.AveragePayoutInBets), 0.85, 0.96);

        // The jackpot is too rare for a short evening: it is left out on both sides, and so is what is not Gold.
        const int Spins = 60_000;
        Random random = new(3);
        double sum = 0, squares = 0;
        for (int spin = 0; spin < Spins; spin++)
        {
            double back = (double)rules.GetTotalPrize(SlotPrizeType.Gold, rules.FindWinningLines(rules.Draw(random), lines)) / lines.Length;
            sum += back;
            squares += back * back;
        }

        // The scatter of one spin, divided by the root of the 60,000 spins (about 245), gives the
        // uncertainty of the average.
        double measured = sum / Spins, error = Math.Sqrt(squares / Spins - measured * measured) / Math.Sqrt(Spins);
        SlotRules goldOnly = new([.. rules.Symbols.Select(static symbol => symbol.PrizeType == SlotPrizeType.Gold ? symbol : symbol with { PrizeForThree = 0, PrizeForFour = 0, PrizeForFive = 0 })]);
        Assert.InRange(measured, goldOnly.Return(1, jackpot: 0, bonus: 0) - 4 * error, goldOnly.Return(1, jackpot: 0, bonus: 0) + 4 * error);
    }

    [Fact]
    public void Client_and_server_have_the_same_lines()
    {
        for (int line = 0; line < PayLines.Count; line++)
        {
            // The cells of the client are sorted first because only the set of cells matters. The
            // server's side is already ascending, since each reel adds 3.
            Assert.Equal(SlotRules.Lines[line].Select(static (row, reel) => 3 * reel + row - '1'), PayLines.Cells[line].Order());
        }
    }

    [Fact]
    public void Balances_add_up_over_a_long_evening_and_balls_that_are_left_are_paid()
    {
        using PracticeServer server = new(new() { RandomSeed = 5 });
        WirePlayer player = new(server, "maytrang");
        long gold = player.Account.Gold;
        (int free, int left, int bonuses) = (0, 0, 0);
        for (int i = 0; i < 1_500; i++)
        {
            IncomingMessage answer = player.Ask("69C.START", request => request.WriteInt(100).WriteByte(3).WriteByte(0).WriteByte(4).WriteByte(19).WriteByte(0).WriteString("rozorez").WriteByte(1));
            SlotSpin spin = SlotSpin.Read(answer);
            // The variable left comes from the previous answer: above zero, this spin was free;
            // otherwise three lines at 100 cost 300.
            gold += spin.WinAmount - (left > 0 ? 0 : 300);
            free += left > 0 ? 1 : 0;
            left = spin.RemainingFreeSpins;
            for (int ball = 0; ball < spin.BonusMultiplier; ball++)
            {
                gold += player.Ask("DROPBALL.START", static request => request.WriteInt(100).WriteString("dropball").WriteByte(0)).ReadInt();
            }

            bonuses += spin.BonusMultiplier > 0 ? 1 : 0;
            // Comparing after each round shows the first spin at which the two accounts differ.
            Assert.Equal(gold, player.Account.Gold);
        }

        // Guards against a run in which neither free spins nor bonuses occurred, which would leave
        // those bookings untested.
        Assert.True(free > 0 && bonuses > 0);
        // All balls have been used up by now, so a further request must be refused.
        Assert.NotNull(player.Refused("DROPBALL.START", static request => request.WriteInt(100).WriteString("dropball").WriteByte(0)));
    }
}

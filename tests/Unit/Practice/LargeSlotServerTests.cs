/*
 * Plays the two large slots and their bonus games through the requests a client would send, and
 * checks payout rates, free spins, bonus payments and trial mode. SpinUntil repeats one fixed spin
 * until the reply shows what a test needs, and GetFreeSpins then asks the server what is still
 * waiting. The size of a won bonus must be sent back in XBOX.SHOWUP to be paid. The tests share
 * one account whose balance moves with every real spin, so a balance is read only after the search
 * for a spin has ended.
 */
using Korval.Net;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.Practice;

/// <summary>Free spins and unfinished bonus games of the large slots.</summary>
public sealed class LargeSlotServerTests : ServerFixture
{
    private const string GameCode = "dazederevuz";
    private readonly TestPlayer player;

    public LargeSlotServerTests() : base(3) => player = new(server, "maytrang", gold: 1_000_000_000);

    /// <summary>
    /// The fields have no names on the wire, so the order of the writes is the format: bet, list of
    /// line numbers, trial flag, game code and a closing byte.
    /// </summary>
    private static void WriteSpin(OutgoingRequest request, int bet, int[] lines, bool isTrial = false) =>
        request.WriteInt(bet).WriteList(lines, static (row, line) => row.WriteByte(line)).WriteBool(isTrial).WriteString(GameCode).WriteByte(1);

    /// <summary>
    /// Returns the first spin that satisfies the condition. The spins before it are played in full
    /// as well, so they change the balance and can win things of their own. After 5,000 misses it
    /// throws, which ends the test instead of letting it run on.
    /// </summary>
    private SlotSpinResult SpinUntil(Func<SlotSpinResult, bool> isWanted, bool isTrial = false)
    {
        for (int i = 0; i < 5_000; i++)
        {
            // The var pattern matches whatever Read returns and only gives it a name, so isWanted
            // alone decides.
            if (SlotSpinResult.Read(player.Request("RIDERIR.START", request => WriteSpin(request, 1_000, [0, 7, 19], isTrial))) is var spin && isWanted(spin))
            {
                return spin;
            }
        }

        throw new InvalidOperationException("The expected spin never came.");
    }

    private (int Remaining, string Lines) GetFreeSpins(int bet)
    {
        IncomingMessage detail = player.Request("RIDERIR.GET_INFO_DETAIL", request => request.WriteInt(bet).WriteString(GameCode));
        int remaining = detail.ReadInt();
        // This number is not needed, but it must be read to reach the string behind it.
        detail.ReadInt();
        return (remaining, detail.ReadString());
    }

    [Fact]
    public void Large_slots_pay_back_about_90_percent_of_all_bets()
    {
        const double AverageJackpot = 10_000; // the long-term average, as a multiple of the line bet
        // Each slot is rated together with the average of its own bonus game, because those
        // payments are part of what the bets return.
        Assert.InRange(HeroesSlot.Rules.GetPayoutRate(20, AverageJackpot, new GoldRushBonus(server).AveragePayoutInBets), 0.85, 0.95);
        Assert.InRange(PearlsSlot.Rules.GetPayoutRate(20, AverageJackpot, new RedBlackBonus(server).AveragePayoutInBets), 0.85, 0.95);
    }

    /// <summary>Free spins are played with the bet and the lines of the spin that won them.</summary>
    [Fact]
    public void Free_spins_are_kept_after_a_reconnect()
    {
        int remaining = SpinUntil(static spin => spin.RemainingFreeSpins > 0).RemainingFreeSpins;
        // The reply joins the lines with hyphens, so [0, 7, 19] comes back as "0-7-19". Asking for
        // bet 100 next shows that free spins are kept separately for each bet.
        Assert.Equal((remaining, "0-7-19"), GetFreeSpins(1_000));
        Assert.Equal((0, ""), GetFreeSpins(100));
        player.Session.Disconnect();
        TestPlayer reconnected = new(server, "maytrang", gold: 0);
        reconnected.Request("RIDERIR.START", static request => WriteSpin(request, 1_000, [4]));
        reconnected.Account.Gold = 0; // the spin may have won something
        // Without Gold and without free spins for bet 100, the same request must fail.
        Assert.NotEmpty(reconnected.GetRefusal("RIDERIR.START", static request => WriteSpin(request, 100, [4])));
    }

    [Fact]
    public void An_unfinished_bonus_game_is_paid_when_the_player_leaves()
    {
        // No bonus has been won yet, so there is nothing to show.
        Assert.NotEmpty(player.GetRefusal("XBOX.SHOWUP", static request => request.WriteInt(2).WriteInt(1_000).WriteBool(false)));
        int multiplier = SpinUntil(static spin => spin.BonusSize > 0).BonusSize;
        long previousGold = player.Account.Gold;
        int winAmount = player.Request("XBOX.SHOWUP", request => request.WriteInt(multiplier).WriteInt(1_000).WriteBool(false)).ReadInt();
        Assert.Equal(previousGold + winAmount, player.Account.Gold);
        IncomingMessage history = player.Request("MATCH.HISTORY", static request => request.WriteString(GameCode).WriteByte(1).WriteString("").WriteString(""));
        // The newest row must be the bonus. All six fields are read from left to right, as they
        // arrive, and only the game name and the change are compared.
        Assert.Equal(("Đào vàng", $"{winAmount}"), history.ReadList(static row => (row.ReadLong(), row.ReadString(), Game: row.ReadString(), row.ReadString(), Change: row.ReadString(), row.ReadString())).Select(static row => (row.Game, row.Change)).First());
        // The first request used the bonus up, so repeating it must not pay again.
        Assert.NotEmpty(player.GetRefusal("XBOX.SHOWUP", request => request.WriteInt(multiplier).WriteInt(1_000).WriteBool(false)));

        SpinUntil(static spin => spin.BonusSize > 0);
        previousGold = player.Account.Gold;
        // This bonus is never shown, so the disconnect itself has to pay it.
        player.Session.Disconnect();
        Assert.True(player.Account.Gold > previousGold);
    }

    [Fact]
    public void The_gold_rush_bonus_game_ends_after_at_most_thirty_broken_stones()
    {
        GoldRushBonus goldRush = new(server);
        // A maximum of exactly 30 proves two things: no round goes beyond 30 stones, and at least
        // one of the 3,000 rounds gets that far.
        Assert.Equal(30, Enumerable.Range(0, 3_000).Max(_ =>
        {
            goldRush.AwardBonus(player.Session, 1_000, 2, isTrial: false);
            int opened = 0;
            // Each accepted request counts one stone. The first refusal ends the loop uncounted
            // and means that the bonus is over.
            for (; player.TryRequest("XBOX.START", static request => request.WriteInt(1_000).WriteString("").WriteInt(2).WriteBool(false)); opened++)
            {
            }

            return opened;
        }));
    }

    [Fact]
    public void Spins_in_trial_mode_do_not_change_the_balance()
    {
        long previousGold = player.Account.Gold;
        int multiplier = SpinUntil(static spin => spin.BonusSize > 0, isTrial: true).BonusSize;
        player.Request("XBOX.SHOWUP", request => request.WriteInt(multiplier).WriteInt(1_000).WriteBool(true));
        // At least two must be left. With 5, the next spin may report no fewer than 4, while with
        // 1 the lower limit would be 0 and prove nothing.
        int freeSpins = SpinUntil(static spin => spin.RemainingFreeSpins > 1, isTrial: true).RemainingFreeSpins;
        Assert.InRange(SpinUntil(static _ => true, isTrial: true).RemainingFreeSpins, freeSpins - 1, int.MaxValue); // the free spin can win further free spins
        Assert.Equal(previousGold, player.Account.Gold);
        // Free spins won in trial mode must not turn up among the real ones for the same bet.
        Assert.Equal((0, ""), GetFreeSpins(1_000));
    }
}

/*
 * Checks the large slots from the player's side: what they return on average, how free spins and
 * unplayed bonus games are kept for him, and that trials leave his Gold alone. Most tests let
 * SpinUntil search for a lucky spin, then compare the account or the reply of Waiting with what
 * that spin promised. Bonus games are settled by XBOX.SHOWUP, or by the server when the session
 * disconnects. Since the search itself costs and wins Gold, a balance to compare with is taken
 * after it, except in the trial test, where nothing may change.
 */
using Korval.Net;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.Practice;

/// <summary>What waits for the player at the large slots: free spins, and bonus games that he has not played to their end.</summary>
public sealed class LargeSlotTests : ServerFixture
{
    private const string Key = "dazederevuz";
    private readonly WirePlayer player;

    /// <summary>
    /// The large balance keeps the searches from running out of Gold: 5,000 spins on three lines at
    /// 1,000 a line would take 15,000,000 even if none of them won.
    /// </summary>
    public LargeSlotTests() : base(3) => player = new(server, "maytrang", gold: 1_000_000_000);

    /// <summary>
    /// Write is used for real, free and trial spins alike. Only the trial flag differs, and the
    /// server decides by itself whether a spin is free.
    /// </summary>
    private static void Write(OutgoingRequest request, int bet, int[] lines, bool trial = false) =>
        request.WriteInt(bet).WriteList(lines, static (row, line) => row.WriteByte(line)).WriteBool(trial).WriteString(Key).WriteByte(1);

    private SlotSpin SpinUntil(Func<SlotSpin, bool> found, bool trial = false)
    {
        for (int i = 0; i < 5_000; i++)
        {
            if (SlotSpin.Read(player.Ask("RIDERIR.START", request => Write(request, 1_000, [0, 7, 19], trial))) is var spin && found(spin))
            {
                return spin;
            }
        }

        throw new InvalidOperationException("It never came.");
    }

    /// <summary>
    /// Gives the free spins left for one bet and the lines they are tied to. With none left the
    /// result is (0, ""). The number between the two is read only to get past it.
    /// </summary>
    private (int Left, string Lines) Waiting(int bet)
    {
        IncomingMessage detail = player.Ask("RIDERIR.GET_INFO_DETAIL", request => request.WriteInt(bet).WriteString(Key));
        int left = detail.ReadInt();
        detail.ReadInt();
        return (left, detail.ReadString());
    }

    [Fact]
    public void Heroes_and_pearls_return_nine_tenths()
    {
        const double Jackpot = 10_000; // so many bets of a line, as they come to be in the long run
        // The range allows five hundredths on either side of 0.9. A change to a prize, a reel or a
        // bonus average can push the result out of it.
        Assert.InRange(HeroesSlot.Rules.Return(20, Jackpot, new GoldRushBonus(server).AveragePayoutInBets), 0.85, 0.95);
        Assert.InRange(PearlsSlot.Rules.Return(20, Jackpot, new RedBlackBonus(server).AveragePayoutInBets), 0.85, 0.95);
    }

    /// <summary>They stay with the bet and the lines that won them, also when he goes and comes back.</summary>
    [Fact]
    public void Free_spins_wait_for_the_player()
    {
        int left = SpinUntil(static spin => spin.RemainingFreeSpins > 0).RemainingFreeSpins;
        Assert.Equal((left, "0-7-19"), Waiting(1_000));
        Assert.Equal((0, ""), Waiting(100));
        player.Session.Disconnect();
        // The same name opens the same account again, now without Gold, so an accepted spin shows
        // that the free spins outlived the session.
        WirePlayer again = new(server, "maytrang", gold: 0);
        again.Ask("RIDERIR.START", static request => Write(request, 1_000, [4]));
        again.Account.Gold = 0; // whatever it has won
        // Bet 100 has no free spins and the purse is empty, so the refusal shows that the spin
        // before was accepted for its free spins alone.
        Assert.NotEmpty(again.Refused("RIDERIR.START", static request => Write(request, 100, [4])));
    }

    [Fact]
    public void A_bonus_is_played_once_and_what_the_player_leaves_of_it_is_paid_to_him()
    {
        // A bonus cannot be claimed before a spin has won one.
        Assert.NotEmpty(player.Refused("XBOX.SHOWUP", static request => request.WriteInt(2).WriteInt(1_000).WriteBool(false)));
        int times = SpinUntil(static spin => spin.BonusMultiplier > 0).BonusMultiplier;
        // Read after the search, because the spins before it have moved the balance.
        long before = player.Account.Gold;
        int won = player.Ask("XBOX.SHOWUP", request => request.WriteInt(times).WriteInt(1_000).WriteBool(false)).ReadInt();
        Assert.Equal(before + won, player.Account.Gold);
        IncomingMessage history = player.Ask("MATCH.HISTORY", static request => request.WriteString(Key).WriteByte(1).WriteString("").WriteString(""));
        // The expected change is the plain number, without sign or separators, and the bonus
        // stands first in the history under its own name.
        Assert.Equal(("Đào vàng", $"{won}"), history.ReadList(static row => (row.ReadLong(), row.ReadString(), Game: row.ReadString(), row.ReadString(), Change: row.ReadString(), row.ReadString())).Select(static row => (row.Game, row.Change)).First());
        Assert.NotEmpty(player.Refused("XBOX.SHOWUP", request => request.WriteInt(times).WriteInt(1_000).WriteBool(false)));

        // A second bonus is won and left alone. The balance must rise on the disconnect without
        // any claim.
        SpinUntil(static spin => spin.BonusMultiplier > 0);
        before = player.Account.Gold;
        player.Session.Disconnect();
        Assert.True(player.Account.Gold > before);
    }

    [Fact]
    public void The_thirtieth_stone_ends_the_gold_rush()
    {
        GoldRushBonus mine = new(server);
        Assert.Equal(30, Enumerable.Range(0, 3_000).Max(_ =>
        {
            // Awarding the bonus directly saves the search for a spin. The requests below repeat
            // its bet of 1,000 and its multiplier of 2.
            mine.AwardBonus(player.Session, 1_000, 2, isTrial: false);
            int opened = 0;
            // The body is empty because the condition does the work: it opens a stone and tells
            // whether that was still allowed.
            for (; player.Try("XBOX.START", static request => request.WriteInt(1_000).WriteString("").WriteInt(2).WriteBool(false)); opened++)
            {
            }

            return opened;
        }));
    }

    [Fact]
    public void A_trial_costs_and_pays_nothing()
    {
        long before = player.Account.Gold;
        int times = SpinUntil(static spin => spin.BonusMultiplier > 0, trial: true).BonusMultiplier;
        player.Ask("XBOX.SHOWUP", request => request.WriteInt(times).WriteInt(1_000).WriteBool(true));
        // More than one is needed so that the next trial spin is certainly free and leaves a count
        // worth checking.
        int free = SpinUntil(static spin => spin.RemainingFreeSpins > 1, trial: true).RemainingFreeSpins;
        Assert.InRange(SpinUntil(static _ => true, trial: true).RemainingFreeSpins, free - 1, int.MaxValue); // it can win more
        Assert.Equal(before, player.Account.Gold);
        Assert.Equal((0, ""), Waiting(1_000));
    }
}

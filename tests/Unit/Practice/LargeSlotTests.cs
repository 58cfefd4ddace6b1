using Korval.Net;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.Practice;

/// <summary>The server's side of the large slots and of their bonus games.</summary>
public sealed class LargeSlotTests : IDisposable
{
    private const string Key = "dazederevuz";

    private readonly PracticeServer server = new(new() { Seed = 3 });
    private readonly WirePlayer player;

    public LargeSlotTests() => player = new(server, "maytrang", gold: 1_000_000_000);

    public void Dispose() => server.Dispose();

    private SlotSpin Spin(int bet, int[] lines, bool trial = false) => SlotSpin.Read(player.Ask("RIDERIR.START", request => request
        .WriteInt(bet).WriteList(lines, static (row, line) => row.WriteByte(line)).WriteBool(trial).WriteString(Key).WriteByte(1)));

    private SlotSpin SpinUntil(Func<SlotSpin, bool> found, bool trial = false)
    {
        for (int i = 0; i < 2_000; i++)
        {
            if (Spin(1_000, [0, 7, 19], trial) is var spin && found(spin))
            {
                return spin;
            }
        }

        throw new InvalidOperationException("It never came.");
    }

    private (int Left, string Lines) Waiting(int bet)
    {
        IncomingMessage detail = player.Ask("RIDERIR.GET_INFO_DETAIL", request => request.WriteInt(bet).WriteString(Key));
        int left = detail.ReadInt();
        detail.ReadInt();
        return (left, detail.ReadString());
    }

    /// <summary>What is told to the player and drawn on his reels is what he is paid.</summary>
    [Fact]
    public void It_pays_what_the_lines_on_screen_are_worth()
    {
        Assert.Equal(PayLines.Cells, LargeSpin.Lines);
        Dictionary<(int, int), string> prizes = [];
        IncomingMessage info = player.Ask("RIDERIR.GET_INFO");
        Assert.Equal([100, 1_000, 10_000, 500], info.ReadList(info.ReadByte(), static bet => bet.ReadInt()));
        foreach (SlotPrize prize in info.ReadList(info.ReadByte(), SlotPrize.Read))
        {
            prizes[(prize.Symbol, prize.Count)] = prize.Text;
        }

        for (int i = 0; i < 300; i++)
        {
            long before = player.Account.Gold;
            bool free = Waiting(1_000).Left > 0;
            SlotSpin spin = Spin(1_000, [0, 7, 19]);
            Assert.All(spin.Lines, won => Assert.All(PayLines.Cells[won.Line].Take(won.Count), cell => Assert.Equal(won.Symbol, spin.Symbols[cell])));
            Assert.Equal(1_000 * spin.Lines.Sum(won => int.Parse(prizes[(won.Symbol, won.Count)].Replace("x", "").Replace(",", ""))), spin.Won);
            Assert.Equal(before + spin.Won - (free ? 0 : 3_000), player.Account.Gold);
        }
    }

    [Fact]
    public void The_reels_and_the_bonus_return_what_they_promise()
    {
        const int Spins = 200_000;
        int[] all = [.. Enumerable.Range(0, PayLines.Count)];
        Random random = new(5);
        long won = 0, free = 0, bonus = 0;
        for (int i = 0; i < Spins; i++)
        {
            foreach (LargeWin win in LargeSpin.Draw(random).On(all))
            {
                (won, free, bonus) = (won + win.Times, free + win.Free, bonus + win.Bonus);
            }
        }

        double lines = LargeWin.All.Sum(static win => LargeSpin.Chance(win) * win.Times), freeSpins = LargeWin.All.Sum(static win => LargeSpin.Chance(win) * win.Free), times = LargeWin.All.Sum(static win => LargeSpin.Chance(win) * win.Bonus);
        Assert.Equal(lines, (double)won / Spins / all.Length, 0.03);
        Assert.Equal(freeSpins, (double)free / Spins / all.Length, 0.0005);
        Assert.Equal(times, (double)bonus / Spins / all.Length, 0.0005);
        using PracticeServer other = new();
        double whole = (lines + times * new GoldRushBonus(other).Worth) / (1 - all.Length * freeSpins);
        Assert.InRange(whole, 0.8, 0.95);
    }

    /// <summary>They stay with the bet and the lines that won them, also when he goes and comes back.</summary>
    [Fact]
    public void Free_spins_wait_for_the_player()
    {
        int left = SpinUntil(static spin => spin.Free > 0).Free;
        Assert.Equal((left, "0-7-19"), Waiting(1_000));
        Assert.Equal((0, ""), Waiting(100));
        player.Session.Cut();
        WirePlayer again = new(server, "maytrang", gold: 0);
        again.Ask("RIDERIR.START", static request => request.WriteInt(1_000).WriteList([4], static (row, line) => row.WriteByte(line)).WriteBool(false).WriteString(Key).WriteByte(1));
        Assert.NotEmpty(again.Refused("RIDERIR.START", static request => request.WriteInt(100).WriteList([4], static (row, line) => row.WriteByte(line)).WriteBool(false).WriteString(Key).WriteByte(1)));
    }

    [Fact]
    public void A_bonus_is_played_once_and_what_the_player_leaves_of_it_is_paid_to_him()
    {
        Assert.NotEmpty(player.Refused("XBOX.SHOWUP", static request => request.WriteInt(2).WriteInt(1_000).WriteBool(false)));
        int times = SpinUntil(static spin => spin.Bonus > 0).Bonus;
        long before = player.Account.Gold;
        int won = player.Ask("XBOX.SHOWUP", request => request.WriteInt(times).WriteInt(1_000).WriteBool(false)).ReadInt();
        Assert.Equal(before + won, player.Account.Gold);
        Assert.NotEmpty(player.Refused("XBOX.SHOWUP", request => request.WriteInt(times).WriteInt(1_000).WriteBool(false)));

        SpinUntil(static spin => spin.Bonus > 0);
        before = player.Account.Gold;
        player.Session.Cut();
        Assert.True(player.Account.Gold > before);
    }

    [Fact]
    public void A_trial_costs_and_pays_nothing()
    {
        long before = player.Account.Gold;
        int times = SpinUntil(static spin => spin.Bonus > 0, trial: true).Bonus;
        player.Ask("XBOX.SHOWUP", request => request.WriteInt(times).WriteInt(1_000).WriteBool(true));
        Assert.Equal(before, player.Account.Gold);
        Assert.Equal((0, ""), Waiting(1_000));
    }
}

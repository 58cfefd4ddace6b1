/*
 * Checks how players choose betting lines and how a Stake keeps its bet and lines during free
 * spins. ShowChooser puts a LineChooser with its preset tabs, tiles and total on the test host,
 * over the same Stake that the assertions read. Those tests click nodes by name and compare the
 * stake, whose lines count from 0, with the labels, which count from 1. The free-spin tests need
 * no screen and call the Stake directly.
 */
using Korval.Look;
using Korval.Net;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Tests.Reels;

public sealed class LineTests
{
    /// <summary>
    /// The twenty entries share one pattern, because the tests depend only on how many lines there
    /// are and on their indices.
    /// </summary>
    private static readonly IReadOnlyList<int>[] lines = [.. Enumerable.Range(0, 20).Select(static _ => new[] { 0, 4, 8 })];
    private readonly TestHost host = new();
    private readonly Stake stake = new();

    private LineChooser ShowChooser(bool appliesImmediately)
    {
        LineChooser chooser = new(stake, lines) { AppliesChangesImmediately = appliesImmediately };
        host.Show(new Node("chooser", OnCanvas(0, 0, 556, 700), chooser,
            chooser.MakePresetTabs(InParent(30, 52, 496, 52)),
            new Node("tiles", FillParent, chooser.MakeTiles(new(InParent(30, 122, 118, 84), new(126, 98), 4) { NumberPosition = TextPosition.Centre(25, 50), NumberFontSize = 21, DiagramPosition = new(46, 12) })),
            chooser.MakeTotalArea(InParent(30, 618, 496, 52))));
        return chooser;
    }

    /// <summary>The expected line numbers are those that players see. In the code, lines are numbered from 0.</summary>
    [Theory]
    [InlineData("tab0", "2,4,6,8,10,12,14,16,18,20")]
    [InlineData("tab1", "1,3,5,7,9,11,13,15,17,19")]
    [InlineData("tab2", "1,2,3,4,5,6,7,8,9,10,11,12,13,14,15,16,17,18,19,20")]
    [InlineData("tab3", "")]
    public void A_line_preset_selects_exactly_its_lines(string tab, string numbers)
    {
        // Starting from indices 2 and 3 proves that a preset replaces the selection. If "tab0"
        // only added its lines, number 3 would remain among the even ones.
        stake.SelectLines([2, 3]);
        ShowChooser(appliesImmediately: true);
        host.Click(tab);
        Assert.Equal(numbers, string.Join(',', stake.Lines.Select(static line => line + 1)));
        // The digit in the tab's name is also its expected index: "tab2" gives 2.
        Assert.Equal(int.Parse(tab[3..]), host.Root.Get<Tabs>("quick").SelectedIndex);
        host.Click("line 8");
        // Toggling one tile leaves a selection that matches no preset, so no tab may stay marked.
        Assert.Equal(-1, host.Root.Get<Tabs>("quick").SelectedIndex);
    }

    [Fact]
    public void Applying_the_selection_requires_at_least_one_line()
    {
        LineChooser chooser = ShowChooser(appliesImmediately: false);
        host.Click("tab3");
        Assert.False(chooser.TryApply());
        host.Click("line 5");
        host.Click("line 2");
        // The clicks have changed only the chooser's own selection. The stake keeps its 20 lines
        // until TryApply succeeds.
        Assert.Equal(20, stake.Lines.Count);
        Assert.True(chooser.TryApply());
        // The lines were clicked as 5, then 2, but the stake lists them in ascending order.
        Assert.Equal([1, 4], stake.Lines);
    }

    [Fact]
    public void Free_spins_keep_the_bet_and_lines_that_won_them()
    {
        stake.Bets = [100, 1_000];
        stake.SelectLines([0, 6]);
        stake.SetRemainingFreeSpins(3);
        stake.SelectBet(1_000);
        stake.SelectLines([5]);
        stake.SetRemainingFreeSpins(2);
        Assert.Equal(0, stake.Total);
        Assert.Equal(new OutgoingRequest("PIGS.START").WriteInt(100).WriteByte(2).WriteByte(0).WriteByte(6).ToBytes(CommandTable.Standard), stake.WriteTo(new OutgoingRequest("PIGS.START")).ToBytes(CommandTable.Standard));
        stake.SetRemainingFreeSpins(0);
        // The choices made during the free spins take effect once none remain.
        Assert.Equal(1_000, stake.Total);
    }

    [Fact]
    public void Free_spins_tied_to_a_bet_end_together_with_it()
    {
        Stake tiedStake = new(areFreeSpinsTiedToBet: true) { Bets = [100, 1_000] };
        tiedStake.SetRemainingFreeSpins(3);
        List<(int Bet, FreeSpins?, bool)> changes = [];
        tiedStake.Changed.Listen(stake => changes.Add((stake.Bet, stake.FreeSpins, stake.AreFreeSpinsKnown)));
        tiedStake.SelectBet(1_000);
        tiedStake.SetRemainingFreeSpins(0);
        tiedStake.Bets = [500];
        // Changing the bet drops the free spins and makes their number unknown. Setting 0
        // afterwards reports no change, so only the two bet changes are listed.
        Assert.Equal([(1_000, null, false), (500, null, false)], changes);
    }
}

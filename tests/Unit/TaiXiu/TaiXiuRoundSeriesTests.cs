/*
 * Runs long sessions of Tai Xiu against a full test client, through the same clicks and keys a
 * player would use. The shorter test checks that the manual reveal option outlives an app reset.
 * The longer one places a bet in each of eight rounds and compares the shown balance with the
 * player's Gold after betting has closed and again after the payout.
 */
using Korval.Common;
using Korval.Games.TaiXiu;
using Korval.Practice;

namespace Korval.Tests.TaiXiu;

public sealed class TaiXiuRoundSeriesTests
{
    [Fact]
    public void The_manual_reveal_option_stays_enabled_after_a_new_login()
    {
        using TestClient client = TestClient.CreateFullClient();
        TestHost host = client.Host;
        // The array holds the toggle's expected state at each login: off before it was ever set,
        // on afterwards.
        foreach (bool expected in (bool[])[false, true])
        {
            client.LogIn(keepsGameWindow: true);
            host.Advance(1);
            Toggle manualRevealToggle = host.Find("Windows/taixiu/window/molding").Get<Toggle>();
            Assert.Equal(expected, manualRevealToggle.Checked);
            manualRevealToggle.Checked = true;
            host.Engine.Get<IAppReset>().ResetApp();
            host.RunFrame();
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void The_window_shows_the_correct_balance_over_many_rounds(int seed)
    {
        using TestClient client = TestClient.CreateFullClient();
        // Seed 0 keeps the default server and connection; seeds 1 and 2 change both.
        if (seed > 0)
        {
            client.UseUnusualServer(seed);
            client.UseSlowConnection(seed);
        }

        Account player = client.LogIn(keepsGameWindow: true);
        TestHost host = client.Host;
        TaiXiuRound round = host.Engine.Get<TaiXiuRound>();
        SortedSet<string> outcomes = [];
        for (int i = 0; i < 8; i++)
        {
            host.AdvanceUntil(() => round.Phase == RoundPhase.Bet, maxSeconds: 90);
            // Even rounds bet on tai and odd ones on xiu, four times each.
            host.Click($"Windows/taixiu/window/{(i % 2 == 0 ? "tai" : "xiu")}/enter");
            host.Advance(0.3);
            host.Engine.Input.TypeText("100000");
            host.PressKey(Key.Enter);
            host.AdvanceUntil(() => round.OwnBetTotal == 100_000, conditionDescription: "the bet");
            long goldAfterBet = player.Gold;
            host.AdvanceUntil(() => round.Phase == RoundPhase.BetsClosed, maxSeconds: 90);
            host.Advance(2.6);
            // Gold that differs from the amount after the bet means that part of the stake was
            // refunded.
            outcomes.Add(player.Gold == goldAfterBet ? "all stays" : "some comes back");
            Assert.Equal($"{player.Gold:N0}", GetShownBalance());
            host.AdvanceUntil(() => round.Phase == RoundPhase.Preparation, maxSeconds: 90);
            outcomes.Add(player.Gold > goldAfterBet + 10_000 ? "won" : "lost");
            host.Advance(2.6);
            Assert.Equal($"{player.Gold:N0}", GetShownBalance());
        }

        // A round adds two entries, and together the rounds must produce all four.
        Assert.Equal(["all stays", "lost", "some comes back", "won"], outcomes);

        string GetShownBalance() => host.Find("Windows/taixiu/window/balance/amount").Get<Label>().Text;
    }
}

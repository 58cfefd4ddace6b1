/*
 * Plays Tai Xiu through a complete test client and checks what the player sees. One test resets
 * the app between two logins and expects the bowl setting to survive. The other bets in eight
 * rounds and twice in each compares the balance label with the account's Gold, waiting on the
 * round's phase before it acts.
 */
using Korval.Common;
using Korval.Games.TaiXiu;
using Korval.Practice;

namespace Korval.Tests.TaiXiu;

public sealed class TaiXiuEveningTests
{
    [Fact]
    public void Who_lifts_the_bowl_himself_does_so_after_logging_in_again()
    {
        using TestClient client = TestClient.Whole();
        TestHost host = client.Host;
        // The toggle is off at the first login, gets switched on, and must still be on at the
        // second.
        foreach (bool before in (bool[])[false, true])
        {
            client.LogIn(withWindow: true);
            host.Advance(1);
            Toggle molding = host.Find("Windows/taixiu/window/molding").Get<Toggle>();
            Assert.Equal(before, molding.Checked);
            molding.Checked = true;
            host.Engine.Get<IAppReset>().ResetApp();
            host.Frame();
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void A_player_bets_for_an_evening_and_the_window_always_shows_his_true_balance(int seed)
    {
        using TestClient client = TestClient.Whole();
        if (seed > 0)
        {
            client.MeetAnUnkindServer(seed);
            client.MoveAway(seed);
        }

        Account player = client.LogIn(withWindow: true);
        TestHost host = client.Host;
        TaiXiuRound round = host.Engine.Get<TaiXiuRound>();
        SortedSet<string> seen = [];
        for (int i = 0; i < 8; i++)
        {
            host.Until(() => round.Phase == RoundPhase.Bet, limit: 90);
            host.Click($"Windows/taixiu/window/{(i % 2 == 0 ? "tai" : "xiu")}/enter");
            host.Advance(0.3);
            host.Engine.Input.Type("100000");
            host.PressKey(Key.Enter);
            host.Until(() => round.OwnBetTotal == 100_000, what: "the bet");
            // Taken once the bet is counted, so that the stake itself does not look like a change.
            long staked = player.Gold;
            host.Until(() => round.Phase == RoundPhase.BetsClosed, limit: 90);
            host.Advance(2.6);
            seen.Add(player.Gold == staked ? "all stays" : "some comes back");
            Assert.Equal($"{player.Gold:N0}", Balance());
            host.Until(() => round.Phase == RoundPhase.Prepare, limit: 90);
            // A rise of 10,000 or less still counts as lost.
            seen.Add(player.Gold > staked + 10_000 ? "won" : "lost");
            host.Advance(2.6);
            Assert.Equal($"{player.Gold:N0}", Balance());
        }

        // The set is sorted, so this also requires each of the four outcomes to occur at least
        // once in the eight rounds, for every seed.
        Assert.Equal(["all stays", "lost", "some comes back", "won"], seen);

        string Balance() => host.Find("Windows/taixiu/window/balance/amount").Get<Label>().Text;
    }
}

/*
 * Plays eight rounds of the game against a practice server with unusual behaviour and a slow
 * connection, both set up from the same seed. Each pass bets on gourd and deer, waits for the
 * phases of FeastRound in turn, and compares the prizes, the sound and the shown money with the
 * dice and the player's balance.
 */
using Korval.Common;
using Korval.Games.Feast;
using Korval.Practice;

namespace Korval.Tests.Feast;

public sealed class FeastRoundSeriesTests
{
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Each_round_shows_the_right_result_over_a_slow_connection(int seed)
    {
        using TestClient client = TestClient.CreateFullClient();
        client.UseUnusualServer(seed);
        client.UseSlowConnection(seed);
        Account player = client.LogIn();
        TestHost host = client.Host;
        List<string> playedSounds = [];
        host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        client.Games.OpenWindow(FeastGame.Info.Id);
        host.Advance(3);
        FeastRound round = host.Engine.Get<FeastRound>();
        // The set is sorted, so the last check does not depend on which outcome came first. It
        // requires at least one win and one loss for the seed.
        SortedSet<string> outcomes = [];
        for (int i = 0; i < 8; i++)
        {
            host.AdvanceUntil(() => round.Phase == RoundPhase.Bet, maxSeconds: 90);
            host.Advance(0.5);
            host.Click("Windows/baucua/window/gourd");
            host.Click("Windows/baucua/window/deer");
            host.Click("Windows/baucua/window/accept");
            host.AdvanceUntil(() => round.Bets.HasConfirmedBets, conditionDescription: "the bet");
            long goldAfterBet = player.Gold;
            // Sounds from betting are dropped, so only those from the result onwards are counted.
            playedSounds.Clear();
            host.AdvanceUntil(() => round.Phase == RoundPhase.Result, maxSeconds: 90);
            host.Advance(7);
            // Faces count from 0 here, so 0 is the gourd and 5 the deer, the two that were bet on.
            // The dice 0, 0, 3 must show a prize on the gourd alone.
            Assert.Equal(round.Dice!.Where(static face => face is 0 or 5).Distinct().Order(), Enumerable.Range(0, DieFace.Count).Where(face => host.Find($"Windows/baucua/window/{DieFace.All[face].PictureName}/prize").Active));
            host.AdvanceUntil(() => round.Phase == RoundPhase.Preparation, maxSeconds: 90);
            string outcome = Assert.Single(playedSounds, static name => name is "win" or "lost");
            Assert.Equal(player.Gold > goldAfterBet ? "win" : "lost", outcome);
            outcomes.Add(outcome);
            host.Advance(2.6);
            Assert.Equal($"{player.Gold:N0}", host.Engine.Get<MoneyManager>().FakeCoin);
        }

        Assert.Equal(["lost", "win"], outcomes);
    }
}

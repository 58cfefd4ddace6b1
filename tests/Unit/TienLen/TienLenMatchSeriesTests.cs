/*
 * Plays whole matches with simulated players against the practice server and checks that the
 * client agrees with the server. In the first test MatchSeries drives one player and uses
 * AssertShowsBoard to compare the server's board reply with the screen. The second test steps two
 * clients of one server by hand and compares their balances at the end. The seeds are fixed so
 * that a failing case can be repeated.
 */
using Korval.CardTable;
using Korval.Net;
using Korval.Tests.SharedTable;

namespace Korval.Tests.TienLen;

/// <summary>Many matches against the practice server.</summary>
public sealed class TienLenMatchSeriesTests : IDisposable
{
    private readonly TestClient client = new(options: new() { RandomSeed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 10, false)]
    [InlineData(2, 10, true)]
    [InlineData(3, 5, false, true)]
    public void Random_clicks_do_not_interrupt_the_matches(int seed, int matchCount, bool hasFaults, bool usesSecondBoard = false)
    {
        client.UseUnusualServer(seed);
        client.UseSlowConnection(seed);
        TienLenPlayer player = new(client, "maytrang", usesSecondBoard);
        new MatchSeries(client, player) { IsTableIdle = _ => !player.Hand.IsDragging, CompareBoard = (snapshot, reply) => AssertShowsBoard(player, snapshot, reply) }.Play(seed, matchCount, hasFaults);
    }

    /// <summary>
    /// The own cards are sorted on both sides, because the player may have rearranged the hand.
    /// Other players show only a count, in the pile at their place relative to the local player:
    /// seen from slot 3, slot 0 is pile (0 - 3 + 4) % 4 = 1. Negative slots, such as the cards on
    /// the table, are skipped.
    /// </summary>
    private void AssertShowsBoard(TienLenPlayer player, TableSnapshot snapshot, IncomingMessage reply)
    {
        foreach (CardGroup group in CardGroup.ReadBoard(reply))
        {
            if (group.Slot == snapshot.MySlot)
            {
                Assert.Equal(group.Cards!.Order(), player.Hand.Cards.Select(card => card.Code).Order());
            }
            else if (group.Slot >= 0)
            {
                Assert.Equal(group.Count, Host.Find("pile" + (group.Slot - snapshot.MySlot + 4) % 4).Get<HandPile>().Count);
            }
        }
    }

    [Fact]
    public void Two_clients_show_the_same_balance_for_every_player()
    {
        using TestClient second = new(client.Server);
        // Runs the second client's frame inside the first one's, so that one loop moves both
        // clients on together.
        Host.FrameStarting += _ => second.Host.RunFrame();
        client.UseUnusualServer(1);
        client.UseSlowConnection(1);
        second.UseUnusualServer(2);
        TienLenPlayer[] players = [new(client, "maytrang"), new(second, "haiau")];
        players[0].SitDown();
        players[1].SitDown(client.Connection!.Session!.LocationPath);

        // Each step yields the number of seconds to wait before the next one.
        IEnumerator<double>[] playerSteps = [.. players.Select(player => player.Play().GetEnumerator())];
        double[] nextStepTimes = new double[2];
        bool isMatchRunning = false;
        for (int finishedMatches = 0; finishedMatches < 5;)
        {
            Host.RunFrame();
            for (int i = 0; i < playerSteps.Length; i++)
            {
                if (Host.Now >= nextStepTimes[i] && playerSteps[i].MoveNext())
                {
                    nextStepTimes[i] = Host.Now + playerSteps[i].Current;
                }
            }

            // A match counts as finished when isPlaying goes from true back to false.
            if (players[0].Table!.isPlaying != isMatchRunning)
            {
                isMatchRunning = !isMatchRunning;
                finishedMatches += isMatchRunning ? 0 : 1;
                Assert.True(Host.Now < 3600, "The matches do not end.");
            }
        }

        Host.Advance(3);
        Assert.Equal(client.Account!.Gold, client.Session.chipBalance);
        Assert.Equal(second.Account!.Gold, second.Session.chipBalance);
        Assert.Equal(GetBalances(players[0]), GetBalances(players[1]));
        Assert.Equal(4, GetBalances(players[0]).Count);
    }

    /// <summary>
    /// Keyed by name, because each client counts the seats from its own player and the same person
    /// has a different index in each.
    /// </summary>
    private static SortedDictionary<string, long> GetBalances(TienLenPlayer player) =>
        new(player.Table!.Seats.Where(seat => seat.Player != null).ToDictionary(seat => seat.Player!.userName, seat => seat.Gold));
}

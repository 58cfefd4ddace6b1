/*
 * Plays seeded matches with random clicks and, through the callback CompareWithScreen, checks the
 * displayed bets and balance against a table message of the server. The client, its server and the
 * simulated player share one TestClient, which has to be set up before the player and the series
 * are created.
 */
using Korval.CardTable;
using Korval.Games.XocDia;
using Korval.Look;
using Korval.Net;
using Korval.Tests.SharedTable;

namespace Korval.Tests.XocDia;

/// <summary>Plays many matches against the practice server with random clicks.</summary>
public sealed class XocDiaMatchSeriesTests : IDisposable
{
    private readonly TestClient client = new(options: new() { RandomSeed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 4, false)]
    [InlineData(2, 4, true)]
    public void Random_clicks_do_not_interrupt_the_matches(int seed, int matchCount, bool hasFaults)
    {
        client.UseUnusualServer(seed);
        client.UseSlowConnection(seed);
        TablePlayer player = new(client, "maytrang", XocDiaGame.Info, XocDiaGame.Add);
        new MatchSeries(client, player)
        {
            SettleSeconds = 1.5,
            IsTableIdle = static table => table.CurrentState?.name is "bet" or "sellGate" or "buyGate",
            CompareBoard = CompareWithScreen,
        }.Play(seed, matchCount, hasFaults);
    }

    private void CompareWithScreen(TableSnapshot snapshot, IncomingMessage reply)
    {
        // The index is the gate. A player's text such as "10000-0;5000-3" adds 10,000 to gate 0
        // and 5,000 to gate 3; an empty text would fail at bet[1].
        long[] totalBets = new long[6];
        for (int remainingPlayers = reply.ReadByte(); remainingPlayers > 0; remainingPlayers--)
        {
            reply.ReadByte();
            foreach (string[] bet in reply.ReadString().Split(';').Select(bet => bet.Split('-')))
            {
                totalBets[int.Parse(bet[1])] += long.Parse(bet[0]);
            }

            // Read just to reach the next player's entry.
            reply.ReadByte();
        }

        Assert.Equal(totalBets, Enumerable.Range(0, 6).Select(gate => Host.Find($"gate{gate}/sum").Get<CountUp>().Amount));
        if (snapshot.Players.FirstOrDefault(player => player.slotId == snapshot.MySlot) is { } localPlayer)
        {
            Assert.Equal(localPlayer.chips, Host.Find("purse/amount").Get<CountUp>().Amount);
        }
    }
}

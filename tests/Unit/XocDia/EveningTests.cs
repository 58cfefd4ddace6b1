/*
 * Plays whole matches of the xóc đĩa table against the practice server, the first run without
 * faults and the second with them. The Evening drives the visitor and is given Compare as a
 * callback, which holds the sums on the gates and the player's own purse against what the server
 * replies. The seeds are fixed, for the client as well as for the two runs.
 */
using Korval.CardTable;
using Korval.Games.XocDia;
using Korval.Look;
using Korval.Net;
using Korval.Tests.SharedTable;

namespace Korval.Tests.XocDia;

/// <summary>Match after match against the practice server.</summary>
public sealed class EveningTests : IDisposable
{
    private readonly TestClient client = new(options: new() { RandomSeed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 4, false)]
    [InlineData(2, 4, true)]
    public void Whatever_a_player_presses_the_evening_goes_on(int seed, int matches, bool faults)
    {
        client.MeetAnUnkindServer(seed);
        client.MoveAway(seed);
        TableVisitor visitor = new(client, "maytrang", XocDiaGame.Info, XocDiaGame.Add);
        new Evening(client, visitor)
        {
            Settles = 1.5,
            IsQuiet = static table => table.CurrentState?.name is "bet" or "sellGate" or "buyGate",
            CompareBoard = Compare,
        }.Play(seed, matches, faults);
    }

    private void Compare(TableSnapshot told, IncomingMessage reply)
    {
        // The rest of the reply is a count, then for each player a slot byte, a text of bets and
        // one more byte. The text "50000-0;10000-1" adds 50,000 to gate 0 and 10,000 to gate 1.
        long[] sums = new long[6];
        for (int players = reply.ReadByte(); players > 0; players--)
        {
            reply.ReadByte();
            foreach (string[] bet in reply.ReadString().Split(';').Select(bet => bet.Split('-')))
            {
                sums[int.Parse(bet[1])] += long.Parse(bet[0]);
            }

            reply.ReadByte();
        }

        Assert.Equal(sums, Enumerable.Range(0, 6).Select(gate => Host.Find($"gate{gate}/sum").Get<CountUp>().Amount));
        if (told.Players.FirstOrDefault(player => player.slotId == told.MySlot) is { } own)
        {
            Assert.Equal(own.chips, Host.Find("purse/amount").Get<CountUp>().Amount);
        }
    }
}

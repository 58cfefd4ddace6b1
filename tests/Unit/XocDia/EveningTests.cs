using Korval.CardTable;
using Korval.Look;
using Korval.Games.XocDia;
using Korval.Tests.SharedTable;

namespace Korval.Tests.XocDia;

/// <summary>Match after match against the practice server.</summary>
public sealed class EveningTests : IDisposable
{
    private readonly TestClient client = new(options: new() { Seed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 4, false)]
    [InlineData(2, 4, true)]
    public void Whatever_a_player_presses_the_evening_goes_on(int seed, int matches, bool faults)
    {
        client.MeetAnUnkindServer(seed);
        TableVisitor visitor = new(client, "maytrang", XocDiaGame.Info, XocDiaGame.Add);
        new Evening(client, visitor) { Looks = (1.5, () => CompareWithServer(visitor)) }.Play(seed, matches, faults);
    }

    // What is seen at a quiet moment is what the server would tell somebody who comes in now.
    private void CompareWithServer(TableVisitor visitor)
    {
        if (visitor.Table is not { isPlaying: true, CurrentState.name: "bet" or "sellGate" or "buyGate" } table)
        {
            return;
        }

        visitor.Ask("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""), reply =>
        {
            TableSnapshot told = TableSnapshot.Read(reply);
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
            foreach (SeatPlayer seated in told.Players)
            {
                Seat seat = table.Seats.Single(seat => seat.Player?.userName == seated.userName);
                Assert.Equal(seated.chips, seat.Gold);
                if (seated.slotId == told.MySlot)
                {
                    Assert.Equal(seated.chips, Host.Find("purse/amount").Get<CountUp>().Amount);
                }
            }
        });
    }
}

/*
 * Lets a scripted visitor play several matches of Xì Dách against a practice server that may also
 * cause faults, and checks that the client keeps showing the truth. Evening drives the play and is
 * given CompareWithServer as its look at the table. That method asks for a fresh snapshot and
 * compares hands, names and chips with what the client displays.
 */
using Korval.CardTable;
using Korval.Games.XiDach;
using Korval.Net;
using Korval.Tests.SharedTable;

namespace Korval.Tests.XiDach;

/// <summary>Match after match against the practice server.</summary>
public sealed class EveningTests : IDisposable
{
    private readonly TestClient client = new(options: new() { Seed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 5, false)]
    [InlineData(2, 5, true)]
    public void Whatever_a_player_presses_the_evening_goes_on(int seed, int matches, bool faults)
    {
        client.MeetAnUnkindServer(seed);
        TableVisitor visitor = new(client, "maytrang", XiDachGame.Info, XiDachGame.Add);
        new Evening(client, visitor) { Looks = (1.5, () => CompareWithServer(visitor)) }.Play(seed, matches, faults);
    }

    // What is seen at a quiet moment is what the server would tell somebody who comes in now.
    private void CompareWithServer(TableVisitor visitor)
    {
        // Cards still waiting in the queue are known to the server but not yet in their row, so a
        // comparison now would fail without cause.
        if (visitor.Table is not { isPlaying: true } table || table.Node.Get<CardQueue>().IsBusy)
        {
            return;
        }

        visitor.Ask("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""), reply =>
        {
            TableSnapshot told = TableSnapshot.Read(reply);
            if (told.Playing)
            {
                foreach ((int slot, List<int> cards) in reply.ReadList(reply.ReadByte(), ReadHand))
                {
                    Assert.Equal(cards, Host.Find("cards" + SeatOf(slot)).Get<CardRow>().Codes);
                }
            }

            foreach (SeatPlayer seated in told.Players)
            {
                Seat seat = table.Seats[SeatOf(seated.slotId)];
                Assert.Equal((seated.userName, seated.chips), (seat.Player?.userName, seat.Gold));
            }

            // Turns a slot of the server into a seat as seen by this client, whose own seat is 0.
            // With MySlot 4, slot 1 becomes (1 - 4 + 6) % 6 = 3.
            int SeatOf(int slot) => (slot - told.MySlot + 6) % 6;
        });
    }

    private static (int Slot, List<int> Cards) ReadHand(IncomingMessage row)
    {
        (int, List<int>) hand = (row.ReadByte(), row.ReadByteList());
        // The three texts are not compared, but must be read to reach the next hand.
        row.ReadAsciiString();
        row.ReadAsciiString();
        row.ReadAsciiString();
        return hand;
    }
}

/*
 * Seats a spectator at a practice table and, while matches run, repeatedly requests the full table
 * state to compare it with the cards on screen. The test loop advances the time, and the reply
 * callback reads the message front to back: first the snapshot, then the card groups of each seat.
 * A reply counts towards the 60 comparisons only if its snapshot reports a running match.
 */
using Korval.CardTable;
using Korval.Games.Chan;
using Korval.Net;
using Korval.Tests.SharedTable;

namespace Korval.Tests.Chan;

/// <summary>Compares the table on screen with the practice server during many matches.</summary>
public sealed class ChanMatchSeriesTests : IDisposable
{
    private readonly TestClient client = new(options: new() { RandomSeed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Fact]
    public void The_table_on_screen_matches_the_state_on_the_server()
    {
        client.UseUnusualServer(1);
        client.UseSlowConnection(1);
        TablePlayer spectator = new(client, "maytrang", ChanGame.Info, ChanGame.Add);
        spectator.SitDown();
        int comparisonCount = 0;
        while (comparisonCount < 60)
        {
            Host.Advance(1.3);
            if (spectator.Table is { isPlaying: true })
            {
                spectator.SendUntilGranted("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""), reply => comparisonCount += CompareWithScreen(reply) ? 1 : 0);
            }
        }
    }

    private bool CompareWithScreen(IncomingMessage reply)
    {
        TableSnapshot snapshot = TableSnapshot.Read(reply);
        for (int remainingSeats = reply.ReadByte(); remainingSeats > 0; remainingSeats--)
        {
            // Seats are counted from the spectator's own slot: with MySlot 3, slot 0 is seat (0 -
            // 3 + 4) % 4 = 1. Adding 4 keeps the remainder from becoming negative.
            int slot = reply.ReadByte(), seat = (slot - snapshot.MySlot + 4) % 4;
            List<CardGroup> cardGroups = CardGroup.ReadGroups(reply, slot);
            // Hands are compared by size, but the other two groups by their codes and order.
            Assert.Equal(cardGroups[0].Count, Host.Find("stack" + seat).Get<HandStack>().Count);
            Assert.Equal(cardGroups[1].Cards, Host.Find("pairs" + seat).Get<CardRow>().Codes);
            Assert.Equal(cardGroups[2].Cards, Host.Find("free" + seat).Get<CardRow>().Codes);
        }

        return snapshot.IsPlaying;
    }
}

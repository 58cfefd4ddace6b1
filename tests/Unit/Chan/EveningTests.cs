/*
 * Compares what the client's table shows with the server's own account of it while hands go on. A
 * visitor sits down and, after each 1.3 seconds of play, asks for the table's data; the reply is
 * read in the order of its fields and held against the hands, pairs and free cards on screen. The
 * test ends after sixty comparisons whose snapshot says that a hand is on.
 */
using Korval.CardTable;
using Korval.Games.Chan;
using Korval.Net;
using Korval.Tests.SharedTable;

namespace Korval.Tests.Chan;

/// <summary>Hand after hand against the practice server.</summary>
public sealed class EveningTests : IDisposable
{
    private readonly TestClient client = new(options: new() { RandomSeed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Fact]
    public void What_is_seen_at_any_quiet_moment_is_what_the_server_would_tell_somebody_who_comes_in_now()
    {
        client.MeetAnUnkindServer(1);
        client.MoveAway(1);
        TableVisitor visitor = new(client, "maytrang", ChanGame.Info, ChanGame.Add);
        visitor.SitDown();
        int compared = 0;
        while (compared < 60)
        {
            Host.Advance(1.3);
            if (visitor.Table is { isPlaying: true })
            {
                visitor.Ask("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""), reply => compared += Compare(reply) ? 1 : 0);
            }
        }
    }

    private bool Compare(IncomingMessage reply)
    {
        TableSnapshot told = TableSnapshot.Read(reply);
        for (int seats = reply.ReadByte(); seats > 0; seats--)
        {
            // Seats are counted from the player's own slot: with slot 2 his, slot 1 lies at seat
            // (1 - 2 + 4) % 4 = 3.
            int slot = reply.ReadByte(), seat = (slot - told.MySlot + 4) % 4;
            List<CardGroup> lines = CardGroup.ReadGroups(reply, slot);
            Assert.Equal(lines[0].Count, Host.Find("stack" + seat).Get<HandStack>().Count);
            Assert.Equal(lines[1].Cards, Host.Find("pairs" + seat).Get<CardRow>().Codes);
            Assert.Equal(lines[2].Cards, Host.Find("free" + seat).Get<CardRow>().Codes);
        }

        return told.IsPlaying;
    }
}

/*
 * Plays seeded series of matches between the client and the practice server with random clicks,
 * with and without faults. During a series, AssertShowsBoard reads the hands from a server reply
 * and compares them with the card rows on the screen.
 */
using Korval.CardTable;
using Korval.Games.XiDach;
using Korval.Net;
using Korval.Tests.SharedTable;

namespace Korval.Tests.XiDach;

/// <summary>Many matches against the practice server.</summary>
public sealed class XiDachMatchSeriesTests : IDisposable
{
    private readonly TestClient client = new(options: new() { RandomSeed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 5, false)]
    [InlineData(2, 5, true)]
    public void Random_clicks_do_not_interrupt_the_matches(int seed, int matchCount, bool hasFaults)
    {
        client.UseUnusualServer(seed);
        client.UseSlowConnection(seed);
        TablePlayer player = new(client, "maytrang", XiDachGame.Info, XiDachGame.Add);
        new MatchSeries(client, player)
        {
            SettleSeconds = 1.5,
            IsTableIdle = static table => !table.Node.Get<CardActionQueue>().IsBusy,
            CompareBoard = AssertShowsBoard,
        }.Play(seed, matchCount, hasFaults);
    }

    private void AssertShowsBoard(TableSnapshot snapshot, IncomingMessage reply)
    {
        // Replies number the seats by server slot, while the card rows count from the player's own
        // seat. With MySlot 4, slot 1 becomes (1 - 4 + 6) % 6 = 3; adding 6 avoids a negative
        // remainder.
        foreach ((int slot, List<int> cards) in reply.ReadList(ReadHand))
        {
            Assert.Equal(cards, Host.Find("cards" + (slot - snapshot.MySlot + 6) % 6).Get<CardRow>().Codes);
        }
    }

    private static (int Slot, List<int> Cards) ReadHand(IncomingMessage row)
    {
        (int, List<int>) hand = (row.ReadByte(), row.ReadByteList());
        // These strings are not compared, but must be read to reach the start of the next row.
        row.ReadAsciiString();
        row.ReadAsciiString();
        row.ReadAsciiString();
        return hand;
    }
}

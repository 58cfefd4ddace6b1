/*
 * Plays series of random matches at a simulated table with a slow connection and compares what the
 * player sees with the server's board. MatchSeries drives the clicks and passes a snapshot and its
 * reply to AssertShowsBoard, which turns server slots into seats and checks the cards group by
 * group.
 */
using Korval.CardTable;
using Korval.Games.Phom;
using Korval.Net;
using Korval.Tests.SharedTable;

namespace Korval.Tests.Phom;

/// <summary>Many matches against the practice server.</summary>
public sealed class PhomMatchSeriesTests : IDisposable
{
    private readonly TestClient client = new(options: new() { RandomSeed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 3, false)]
    [InlineData(2, 3, true)]
    public void Random_clicks_do_not_interrupt_the_matches(int seed, int matchCount, bool hasFaults)
    {
        client.UseUnusualServer(seed);
        client.UseSlowConnection(seed);
        TablePlayer player = new(client, "maytrang", PhomGame.Info, PhomGame.Add);
        new MatchSeries(client, player) { IsTableIdle = _ => !player.Hand.IsDragging, CompareBoard = (snapshot, reply) => AssertShowsBoard(player, snapshot, reply) }.Play(seed, matchCount, hasFaults);
    }

    private void AssertShowsBoard(TablePlayer player, TableSnapshot snapshot, IncomingMessage reply)
    {
        foreach (CardGroup group in CardGroup.ReadBoard(reply))
        {
            // Seats count from the player's own slot: with MySlot 2, slot 1 gives (1 - 2 + 4) % 4
            // = 3. Adding 4 keeps the remainder from being negative.
            int seat = (group.Slot - snapshot.MySlot + 4) % 4;
            if (group.Cards == null)
            {
                Assert.InRange(Host.Find("pile" + seat).Get<HandPile>().Count, group.Count - 1, group.Count); // the player who begins has one more card, which the client may not know
                continue;
            }

            IEnumerable<int> shownCards = group.Kind == 1
                ? player.Hand.Cards.Select(card => card.Code)
                : Host.Find($"player{seat}/{(group.Kind == 2 ? "melds" : "discards")}").Get<CardRow>().Codes;
            // Both sides are sorted, so only the set of cards matters here, not their order on
            // screen.
            Assert.Equal(group.Cards.Order(), shownCards.Order());
        }
    }
}

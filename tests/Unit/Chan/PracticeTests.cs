using Korval.Net;
using Korval.Practice;
using Korval.Practice.Chan;
using Korval.Tests.Practice;

namespace Korval.Tests.Chan;

/// <summary>The practice server's table, in bare frames.</summary>
public sealed class PracticeTests
{
    [Fact]
    public void Every_hand_that_is_shown_follows_the_rules_and_costs_the_watcher_nothing()
    {
        List<string> errors = [];
        Log log = new();
        log.Written += (level, text) => errors.AddRange(level == LogLevel.Error ? [text] : []);
        using PracticeServer server = new(new() { Seed = 3, Log = log });
        ChanTable table = (ChanTable)server.Places.Open(ChanTable.Info, 0);
        WirePlayer player = new(server, "maytrang");
        player.Ask("ENTER_PLACE", request => request.WriteAsciiString(table.Order.Path).WriteString(""));
        player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));

        int wins = 0;
        for (int match = 0; match < 30; match++)
        {
            player.Forget();
            for (double waited = 0; player.Heard("GAMEOVER").Length == 0; waited += 0.5)
            {
                Assert.True(waited < 300, "It does not end.");
                server.Advance(0.5);
            }

            IncomingMessage over = player.Heard("GAMEOVER").Single();
            var results = over.ReadList(over.ReadByte(), static row => (Slot: row.ReadByte(), row.ReadByte(), Money: row.ReadLong()));
            Assert.Equal(0, results.Sum(static result => result.Money));
            Assert.DoesNotContain(table.SeatOf(player.Account)!.Slot, results.Select(static result => result.Slot));
            if (player.Heard("SHOW_PLAYER_CARD").SingleOrDefault() is { } shown)
            {
                wins++;
                int winner = shown.ReadByte();
                LongCard[] cards = [.. EatenBy(player, winner).Concat(shown.ReadByteList()).Select(static code => new LongCard(code))];
                Assert.True(new Hand(cards).IsComplete);
                Assert.Equal(20, cards.Length);
            }
        }

        Assert.InRange(wins, 25, 30);
        Assert.Equal(Accounts.FirstGold, player.Account.Gold);
        Assert.Empty(errors);
    }

    private static IEnumerable<int> EatenBy(WirePlayer player, int slot)
    {
        const int Eaten = 2;
        foreach (IncomingMessage move in player.Heard("MOVE"))
        {
            List<int> cards = move.ReadByteList();
            move.ReadShort();
            if (move.ReadByte() == slot && move.ReadByte() == Eaten)
            {
                foreach (int card in cards)
                {
                    yield return card;
                }
            }
        }
    }
}

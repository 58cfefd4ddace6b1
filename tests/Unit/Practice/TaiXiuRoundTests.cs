/*
 * Checks the money and the records of Tai Xiu rounds on simulated time that the tests advance
 * themselves. The first test plays through a full client and adds up the announced results, while
 * the others exchange frames with a server of their own through TestPlayer. Messages are read from
 * front to back, so fields that a test does not need must still be read to reach the later ones.
 */
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

public sealed class TaiXiuRoundTests
{
    [Fact]
    public void The_balance_changes_by_exactly_the_announced_Tai_Xiu_results()
    {
        using TestClient client = new();
        Account player = client.LogIn();
        RequestSender sender = client.Util.requestSender!;
        long expectedGold = player.Gold;
        int resultCount = 0;
        Screen screen = new();
        client.Host.Show(new("screen", Box.FillParent, screen));
        // Betting on both sides at each start makes rounds produce results without the test having
        // to know which side wins.
        screen.Listen("TAIXIU.START", _ =>
        {
            Bet(20_000, 0);
            Bet(50_000, 1);
        });
        screen.Listen("TAIXIU.DIVIDE_CHIP", message =>
        {
            message.ReadByte();
            // The stakes are not subtracted anywhere in this test, so the announced amount must
            // already be the net change of the balance.
            expectedGold += message.ReadInt();
            resultCount++;
        });
        screen.Send(new("TAIXIU.ENTER"));
        client.Host.Advance(3600);

        Assert.InRange(resultCount, 40, 50);
        // Time may have stopped in the middle of a round, with stakes taken but no result
        // announced. Advancing further lets that round finish, and the handler above keeps
        // updating expectedGold meanwhile.
        client.Host.AdvanceUntil(() => player.Gold == expectedGold, maxSeconds: 100, conditionDescription: "the balance after the last round");

        void Bet(long gold, int side) => sender.Send(new OutgoingRequest("TAIXIU.BET").WriteLong(gold).WriteByte(side));
    }

    /// <summary>The large bet is placed first. So the test fails if the server simply refunds the latest bets.</summary>
    [Fact]
    public void Equalising_the_bets_on_both_sides_refunds_the_largest_bet_first()
    {
        using PracticeServer server = new(new() { RandomSeed = 5 });
        TestPlayer richPlayer = new(server, "maytrang", gold: 1_000_000_000), player = new(server, "trangtron");
        server.Advance(10);
        // Both players stake their whole balance on the same side, the rich one first, so the
        // order of betting and the order of size differ from a refund of the latest bet.
        Array.ForEach([richPlayer, player], static bettor => bettor.Request("TAIXIU.BET", request => request.WriteLong(bettor.Account.Gold).WriteByte(0)));
        server.Advance(47);
        Assert.InRange(richPlayer.Account.Gold, 800_000_000, 999_999_999);
        Assert.Equal(Accounts.InitialGold / 10, player.Account.Gold);
    }

    [Fact]
    public void The_bet_history_lists_the_whole_bet_next_to_its_refund()
    {
        using PracticeServer server = new(new() { RandomSeed = 5 });
        TestPlayer player = new(server, "maytrang", gold: 1_000_000_000);
        server.Advance(10);
        player.Request("TAIXIU.BET", static request => request.WriteLong(1_000_000_000).WriteByte(0));
        server.Advance(80);
        IncomingMessage history = player.Request("TAIXIU.GET_INFO");
        Assert.Equal(1, history.ReadByte());
        string[] row = [.. Enumerable.Range(0, 8).Select(_ => history.ReadString())];
        // The stake is listed in full although part of it came back, which row[7] shows by being
        // something other than "0".
        Assert.Equal("1,000,000,000", row[2]);
        Assert.NotEqual("0", row[7]);
    }

    [Fact]
    public void Reports_and_histories_list_a_round_only_after_its_end()
    {
        using PracticeServer server = new(new() { RandomSeed = 5 });
        TestPlayer player = new(server, "maytrang");
        player.Request("TAIXIU.ENTER");
        AdvanceUntil("TAIXIU.START");
        player.Request("TAIXIU.BET", static request => request.WriteLong(20_000).WriteByte(0));
        IncomingMessage start = player.GetReceived("TAIXIU.START")[^1];
        // Tuple elements are evaluated from left to right, so the two bytes are consumed before
        // the integer that holds the round number.
        int roundNumber = (start.ReadByte(), start.ReadByte(), start.ReadInt()).Item3;
        AdvanceUntil("TAIXIU.SHOW_RESULT");
        // The result is already shown here, but the newest reported round is still the previous
        // one and both histories are empty.
        Assert.Equal((roundNumber - 1, 0, 0), GetListedRounds());
        AdvanceUntil("TAIXIU.GAMEOVER");
        Assert.Equal((roundNumber, 1, 1), GetListedRounds());

        (int LastReported, int BetCount, int PlayCount) GetListedRounds()
        {
            IncomingMessage report = player.Request("TAIXIU.REPORT");
            int lastReported = report.ReadList(report.ReadInt(), static row => (row.ReadInt(), row.ReadInt(), row.ReadInt(), row.ReadInt(), row.ReadInt()).Item1)[^1];
            return (lastReported, player.Request("TAIXIU.GET_INFO").ReadByte(),
                player.Request("MATCH.HISTORY", static request => request.WriteString("taixiu").WriteByte(1).WriteString("").WriteString("")).ReadByte());
        }

        void AdvanceUntil(string command)
        {
            // Frames from earlier rounds would end the loop at once, so they are dropped first.
            // Callers that need a frame must therefore fetch it before the next call.
            player.ClearReceived();
            while (!player.ReceivedCommands.Contains(command))
            {
                // The small step stops time just after the awaited frame, before a later phase of
                // the round can change the reports.
                server.Advance(0.01);
            }
        }
    }

    private sealed class Screen : Component;
}

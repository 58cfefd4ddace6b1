using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

public sealed class TaiXiuRoundTests
{
    [Fact]
    public void An_hour_of_bets_adds_up_to_the_balance()
    {
        using TestClient client = new();
        Account player = client.LogIn();
        RequestSender sender = client.Util.requestSender!;
        long expected = player.Gold;
        int results = 0;
        Screen screen = new();
        client.Host.Show(new("screen", Box.FillParent, screen));
        screen.Listen("TAIXIU.START", _ =>
        {
            Bet(20_000, 0);
            Bet(50_000, 1);
        });
        screen.Listen("TAIXIU.DIVIDE_CHIP", note =>
        {
            note.ReadByte();
            expected += note.ReadInt();
            results++;
        });
        screen.Send(new("TAIXIU.ENTER"));
        client.Host.Advance(3600);

        Assert.InRange(results, 40, 50);
        client.Host.Until(() => player.Gold == expected, limit: 100, what: "the balance after the last round");

        void Bet(long gold, int side) => sender.Send(new OutgoingRequest("TAIXIU.BET").WriteLong(gold).WriteByte(side));
    }

    /// <summary>It comes before the other one, since the latest bets go back first.</summary>
    [Fact]
    public void One_stake_that_is_much_too_large_goes_back_and_not_those_of_the_others()
    {
        using PracticeServer server = new(new() { RandomSeed = 5 });
        WirePlayer spoiler = new(server, "maytrang", gold: 1_000_000_000), player = new(server, "trangtron");
        server.Advance(10);
        Array.ForEach([spoiler, player], static one => one.Ask("TAIXIU.BET", request => request.WriteLong(one.Account.Gold).WriteByte(0)));
        server.Advance(47);
        Assert.InRange(spoiler.Account.Gold, 800_000_000, 999_999_999);
        Assert.Equal(Accounts.InitialGold / 10, player.Account.Gold);
    }

    [Fact]
    public void Report_and_histories_tell_of_a_round_when_it_is_over_and_not_while_somebody_holds_the_bowl()
    {
        using PracticeServer server = new(new() { RandomSeed = 5 });
        WirePlayer player = new(server, "maytrang");
        player.Ask("TAIXIU.ENTER");
        Until("TAIXIU.START");
        player.Ask("TAIXIU.BET", static request => request.WriteLong(20_000).WriteByte(0));
        IncomingMessage start = player.Heard("TAIXIU.START")[^1];
        int session = (start.ReadByte(), start.ReadByte(), start.ReadInt()).Item3;
        Until("TAIXIU.SHOW_RESULT");
        Assert.Equal((session - 1, 0, 0), Told());
        Until("TAIXIU.GAMEOVER");
        Assert.Equal((session, 1, 1), Told());

        (int LastReported, int OwnBets, int Plays) Told()
        {
            IncomingMessage report = player.Ask("TAIXIU.REPORT");
            int last = report.ReadList(report.ReadInt(), static row => (row.ReadInt(), row.ReadInt(), row.ReadInt(), row.ReadInt(), row.ReadInt()).Item1)[^1];
            return (last, player.Ask("TAIXIU.GET_INFO").ReadByte(),
                player.Ask("MATCH.HISTORY", static request => request.WriteString("taixiu").WriteByte(1).WriteString("").WriteString("")).ReadByte());
        }

        void Until(string command)
        {
            player.Forget();
            while (!player.Names.Contains(command))
            {
                server.Advance(0.01);
            }
        }
    }

    private sealed class Screen : Component;
}

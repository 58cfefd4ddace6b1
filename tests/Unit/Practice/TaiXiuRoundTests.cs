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
        client.Host.Show(new("screen", Box.All, screen));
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

    [Fact]
    public void The_report_tells_of_a_round_when_it_is_over_and_not_while_somebody_holds_the_bowl()
    {
        using TestClient client = new();
        client.LogIn();
        Screen screen = new();
        client.Host.Show(new("screen", Box.All, screen));
        int session = 0;
        List<int> behind = [];
        screen.Listen("TAIXIU.START", note => session = (note.ReadByte(), note.ReadByte(), note.ReadInt()).Item3);
        screen.Listen("TAIXIU.SHOW_RESULT", _ => AskReport());
        screen.Listen("TAIXIU.GAMEOVER", _ => AskReport());
        screen.Send(new("TAIXIU.ENTER"));
        client.Host.Until(() => behind.Count == 2, limit: 200, what: "a whole round");
        Assert.Equal([1, 0], behind);

        void AskReport() => screen.Send(new("TAIXIU.REPORT"), report =>
        {
            int last = 0;
            for (int left = report.ReadInt(); left > 0; left--)
            {
                last = report.ReadInt();
                _ = (report.ReadInt(), report.ReadInt(), report.ReadInt(), report.ReadInt());
            }

            behind.Add(session - last);
        });
    }

    private sealed class Screen : Component;
}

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

    private sealed class Screen : Component;
}

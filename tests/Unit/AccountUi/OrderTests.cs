using Korval.AccountUi.FreeChips;
using Korval.Boot.Login;
using Korval.Common;
using Korval.Look;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.AccountUi;

public sealed class OrderTests : AccountFixture
{
    [Theory]
    [InlineData(Door.Transfer, "TRANSFER", "Bạn đã chuyển thành công 50,000 Gold cho tài khoản havy")]
    [InlineData(Door.GiftCode, "RECHARGE_BY_GIFT_CODE", "Mã quà tặng KORVAL2026 được nạp thành công. Tài khoản của bạn được tặng 7 Gold")]
    [InlineData(Door.Exchange, "CASH_OUT.EXCHANGE_ITEM", "xong", "xong")]
    [InlineData(Door.Exchange, "CASH_OUT.EXCHANGE_ITEM", "Yêu cầu của bạn đã được ghi nhận.")]
    public void Who_has_left_the_screen_is_told_of_his_order_all_the_same(Door door, string command, string told, string words = "")
    {
        Join();
        List<(Session Session, IncomingMessage)> orders = Hold(command);
        Open(door);
        switch (door)
        {
            case Door.Transfer:
                Transfer();
                break;
            case Door.GiftCode:
                Host.Type("GIFT/code", "KORVAL2026");
                Host.Click("GIFT/send");
                break;
            default:
                Host.Click("rewards/reward");
                Client.Panels.Act!();
                break;
        }

        Wait(0.1);
        Host.PressKey(Key.Escape);
        Wait(1);
        Assert.Empty(Screens(Client));
        orders.Single().Session.Reply(command, reply => _ = door == Door.Exchange ? reply.WriteString(words) : reply.WriteLong(7));
        Wait(0.1);
        Assert.Equal(told, Said[^1]);
    }

    private void Transfer()
    {
        Host.Type("form page/recipient", "havy");
        Host.Type("form page/amount", "50000");
        Host.Click("form page/send");
        Client.Panels.Act!();
    }

    [Fact]
    public void Who_transfers_again_because_nothing_has_been_said_does_not_pay_twice()
    {
        Join();
        List<(Session Session, IncomingMessage)> orders = Hold("TRANSFER");
        Open(Door.Transfer);
        Transfer();
        Wait(10);
        Host.PressKey(Key.Escape);
        Wait(1);
        Open(Door.Transfer);
        Transfer();
        Wait(1);
        string told = Said[^1];
        orders[0].Session.Reply("TRANSFER");
        Wait(1);
        Assert.Single(orders);
        Assert.Contains("chưa có kết quả", told, StringComparison.Ordinal);
        Transfer(); // now he knows, and wants it
        Wait(1);
        Assert.Equal(2, orders.Count);
    }

    /// <summary>His Gold may have gone all the same.</summary>
    [Theory]
    [InlineData("TRANSFER", "link", "maytrang", true)]
    [InlineData("TRANSFER", "link", "tomcua", false)]
    [InlineData("TRANSFER", "link, and again on his way in", "maytrang", true)]
    [InlineData("TRANSFER", "link, and again before he has read it", "maytrang", true)]
    [InlineData("TRANSFER", "link, and again after he has read it", "maytrang", false)]
    [InlineData("TRANSFER", "link, and somebody else has played since", "maytrang", true)]
    [InlineData("TRANSFER", "server, for maintenance", "maytrang", true)]
    [InlineData("BUY_ITEM", "link", "maytrang", true)]
    [InlineData("RECHARGE_BY_SC_EX", "link", "maytrang", true)]
    [InlineData("RECHARGE_BY_SC_EX", "link, long after", "maytrang", false)] // such a card need not be answered
    public void Who_loses_the_server_before_the_answer_reads_that_when_he_is_back(string order, string lost, string next, bool isTold)
    {
        using TestClient client = TestClient.Whole();
        TestHost host = client.Host;
        client.Server.OnPlayerCommand(order, static (_, _) => { });
        client.LogIn("maytrang");
        Order(host, order);
        host.Advance(lost.EndsWith("after", StringComparison.Ordinal) ? 100 : 0.2);
        if (lost.StartsWith("server", StringComparison.Ordinal))
        {
            host.Engine.Get<IAppReset>().ResetApp(); // the link is still there
        }
        else
        {
            CutAndReconnect(client);
        }

        if (lost.EndsWith("in", StringComparison.Ordinal))
        {
            host.Until(() => host.Root.Find("Panels/login") is { Active: true }, what: "the gate");
            host.Engine.Get<PlayerLogin>().DoLogin(next, "matkhau1", remember: false);
            host.Until(() => client.Session.nickname == next, what: "the profile");
            CutAndReconnect(client);
        }

        bool isOther = lost.EndsWith("since", StringComparison.Ordinal);
        if (isOther || lost.EndsWith("read it", StringComparison.Ordinal))
        {
            host.Advance(1);
            client.LogIn(isOther ? "tomcua" : next);
            host.Advance(1);
            if (lost.Contains("after", StringComparison.Ordinal))
            {
                host.Click("Panels/message/act");
                host.Advance(0.5);
            }

            CutAndReconnect(client);
        }

        host.Advance(1);
        client.Server.Options.ShouldRefuse = static command => command == "HONOUR"; // as the lobby soon tells him
        client.LogIn(next);
        host.Advance(0.5);
        Assert.Equal(isTold, TextOf(host.Find("Panels/message"), "text").Contains("Hãy kiểm tra trước khi gửi lại"));
    }

    private static void Order(TestHost host, string order)
    {
        if (order == "BUY_ITEM")
        {
            host.Engine.Get<GameRegistry>().OpenWindow("vongquay");
            host.Advance(0.5);
            host.Click("package0/buy");
            host.Advance(0.5);
            host.PressKey(Key.Enter);
            return;
        }

        host.Engine.Get<ScreenOpener>().Open(order == "TRANSFER" ? Door.Transfer : Door.Recharge);
        host.Advance(1);
        if (order == "TRANSFER")
        {
            host.Type("form page/recipient", "havyxinh");
            host.Type("form page/amount", "50000");
            host.Click("form page/send");
            host.Advance(0.5);
            host.Click("confirm dialog/act");
        }
        else
        {
            host.Find("card form/value").Get<Dropdown>().Select(1);
            host.Type("card form/serial", "10004783120");
            host.Type("card form/code", "9132098412345");
            host.Click("card form/send");
        }
    }

    private static void CutAndReconnect(TestClient client)
    {
        client.Cut();
        client.Host.Advance(0.4);
        client.Host.Click("disconnected/act");
        client.Host.Frame();
    }

    private sealed class Network : ISocialNetwork
    {
        public string? UserId { get; private set; }
        public Action<ShareResult>? Answer { get; private set; }

        public void LogIn(Action answered)
        {
            UserId = "u7";
            answered();
        }

        public void Share(SharedLink link, Action<ShareResult> answered) => Answer = answered;
    }

    [Fact]
    public void A_link_that_has_been_shared_counts_also_when_the_screen_has_been_left()
    {
        Join();
        Network network = new();
        Host.Engine.Add<ISocialNetwork>(network);
        List<(Session Session, IncomingMessage Request)> told = Hold("SOCIAL.COMPLETE_FB_SHARING");
        Open(Door.FreeChips);
        Host.Click("share/act");
        Wait(0.2);
        Host.PressKey(Key.Escape);
        Wait(1);
        network.Answer!(new(IsShared: true));
        Wait(0.1);
        Assert.Equal("u7", told.Single().Request.ReadString());
    }
}

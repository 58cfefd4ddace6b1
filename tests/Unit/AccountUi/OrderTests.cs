/*
 * Checks what the player learns about an order whose outcome arrives late or is lost with the
 * connection. The tests that hold a reply back intercept the command before the order is sent, let
 * the player leave the screen, and then answer through the recorded session. The disconnection
 * test instead builds its own full client, sends an order with SendOrder, ends the connection or
 * restarts the app, and looks for a report in the message panel after the next login. The last
 * test does the same for a shared link, with FakeSocialNetwork holding the result until the test
 * releases it.
 */
using Korval.AccountUi.FreeChips;
using Korval.Boot.Login;
using Korval.Common;
using Korval.Look;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.AccountUi;

public sealed class OrderTests : AccountFixture
{
    /// <summary>
    /// The Exchange rows differ in the reply: the first sends a text that must be shown as it is,
    /// the second omits it and expects the client's own wording.
    /// </summary>
    [Theory]
    [InlineData(Door.Transfer, "TRANSFER", "Bạn đã chuyển thành công 50,000 Gold cho tài khoản havy")]
    [InlineData(Door.GiftCode, "RECHARGE_BY_GIFT_CODE", "Mã quà tặng KORVAL2026 được nạp thành công. Tài khoản của bạn được tặng 7 Gold")]
    [InlineData(Door.Exchange, "CASH_OUT.EXCHANGE_ITEM", "xong", "xong")]
    [InlineData(Door.Exchange, "CASH_OUT.EXCHANGE_ITEM", "Yêu cầu của bạn đã được ghi nhận.")]
    public void The_result_of_an_order_is_shown_even_if_the_player_has_left_the_screen(Door door, string command, string expectedMessage, string replyText = "")
    {
        LogInPlayer();
        // Has to come before the order is sent, because the list collects the sessions through
        // which the test replies later.
        List<(Session Session, IncomingMessage)> orders = InterceptRequests(command);
        Open(door);
        switch (door)
        {
            case Door.Transfer:
                Transfer();
                break;
            case Door.GiftCode:
                Host.EnterText("GIFT/code", "KORVAL2026");
                Host.Click("GIFT/send");
                break;
            default:
                Host.Click("rewards/reward");
                Client.Panels.ConfirmLastQuestion!();
                break;
        }

        Wait(0.1);
        // The screen must be gone before the reply is sent, which the empty list below proves;
        // otherwise the message could still come from the screen itself.
        Host.PressKey(Key.Escape);
        Wait(1);
        Assert.Empty(GetScreens(Client));
        // Single also proves that one request was sent. The number 7 appears in the gift code
        // message, while the transfer message takes its 50,000 from the amount typed by the
        // player.
        orders.Single().Session.Reply(command, reply => _ = door == Door.Exchange ? reply.WriteString(replyText) : reply.WriteLong(7));
        Wait(0.1);
        Assert.Equal(expectedMessage, Messages[^1]);
    }

    /// <summary>
    /// Needs an open transfer screen. It confirms the question directly and returns without
    /// waiting, so the caller decides how much time passes before the reply.
    /// </summary>
    private void Transfer()
    {
        Host.EnterText("form page/recipient", "havy");
        Host.EnterText("form page/amount", "50000");
        Host.Click("form page/send");
        Client.Panels.ConfirmLastQuestion!();
    }

    [Fact]
    public void A_transfer_is_refused_while_another_transfer_is_pending()
    {
        LogInPlayer();
        List<(Session Session, IncomingMessage)> orders = InterceptRequests("TRANSFER");
        Open(Door.Transfer);
        Transfer();
        // The first transfer stays unanswered for ten seconds while the screen is closed and
        // reopened, so the refusal has to rest on something that outlives the screen.
        Wait(10);
        Host.PressKey(Key.Escape);
        Wait(1);
        Open(Door.Transfer);
        Transfer();
        Wait(1);
        // Read before the reply is sent, because the reply may add a message of its own and the
        // refusal would no longer be the last one.
        string message = Messages[^1];
        orders[0].Session.Reply("TRANSFER");
        Wait(1);
        Assert.Single(orders);
        Assert.Contains("chưa có kết quả", message, StringComparison.Ordinal);
        Transfer(); // after the reply, the player can transfer Gold again
        Wait(1);
        Assert.Equal(2, orders.Count);
    }

    /// <summary>The server may have carried out the order before the connection was lost, so the player has to check.</summary>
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
    [InlineData("RECHARGE_BY_SC_EX", "link, long after", "maytrang", false)] // the server does not always reply to a phone card order, so a disconnection long afterwards is not reported
    public void An_order_interrupted_by_a_disconnection_is_reported_at_the_next_login(string command, string interruption, string nextPlayer, bool isReported)
    {
        using TestClient client = TestClient.CreateFullClient();
        // The interruption text also steers the test through its first and last words. For
        // example, "link, and again after he has read it" ends with "read it" and contains
        // "after", so the player logs in, dismisses the report and is disconnected a second time.
        TestHost host = client.Host;
        // The handler never replies, so the order is still open when the connection ends.
        client.Server.OnPlayerCommand(command, static (_, _) => { });
        client.LogIn("maytrang");
        SendOrder(host, command);
        // The wait is 100 seconds just for "link, long after"; a text that has "after" in the
        // middle waits 0.2 seconds.
        host.Advance(interruption.EndsWith("after", StringComparison.Ordinal) ? 100 : 0.2);
        if (interruption.StartsWith("server", StringComparison.Ordinal))
        {
            host.Engine.Get<IAppReset>().ResetApp(); // the client restarts without having lost the connection
        }
        else
        {
            DisconnectAndRestart(client);
        }

        // Breaks the second login as soon as the nickname is known, which is why it calls DoLogin
        // itself instead of the LogIn helper. A report used up this early would be missing at the
        // final login.
        if (interruption.EndsWith("in", StringComparison.Ordinal))
        {
            host.AdvanceUntil(() => host.Root.Find("Panels/login") is { Active: true }, conditionDescription: "the login panel");
            host.Engine.Get<PlayerLogin>().DoLogin(nextPlayer, "matkhau1", remember: false);
            host.AdvanceUntil(() => client.Session.nickname == nextPlayer, conditionDescription: "the profile");
            DisconnectAndRestart(client);
        }

        // In the "since" row tomcua plays in between, and the report for maytrang must survive
        // that login.
        bool isOtherPlayer = interruption.EndsWith("since", StringComparison.Ordinal);
        if (isOtherPlayer || interruption.EndsWith("read it", StringComparison.Ordinal))
        {
            host.Advance(1);
            client.LogIn(isOtherPlayer ? "tomcua" : nextPlayer);
            host.Advance(1);
            // Clicking the button counts as having read the report, so it must not return. The
            // "before" row skips the click and expects the report again.
            if (interruption.Contains("after", StringComparison.Ordinal))
            {
                host.Click("Panels/message/act");
                host.Advance(0.5);
            }

            DisconnectAndRestart(client);
        }

        host.Advance(1);
        client.Server.Options.ShouldRefuseCommand = static command => command == "HONOUR"; // causes an error message in the lobby, which must not replace the report
        client.LogIn(nextPlayer);
        host.Advance(0.5);
        // Comparing with isReported checks absence too: after maytrang's transfer, tomcua must not
        // see the sentence.
        Assert.Equal(isReported, GetText(host.Find("Panels/message"), "text").Contains("Hãy kiểm tra trước khi gửi lại"));
    }

    /// <summary>
    /// Needs a logged-in player and leaves the order sent but unanswered. A command other than
    /// BUY_ITEM and TRANSFER takes the phone card route.
    /// </summary>
    private static void SendOrder(TestHost host, string command)
    {
        if (command == "BUY_ITEM")
        {
            host.Engine.Get<GameRegistry>().OpenWindow("vongquay");
            host.Advance(0.5);
            host.Click("package0/buy");
            host.Advance(0.5);
            host.PressKey(Key.Enter);
            return;
        }

        host.Engine.Get<ScreenOpener>().Open(command == "TRANSFER" ? Door.Transfer : Door.Recharge);
        host.Advance(1);
        if (command == "TRANSFER")
        {
            host.EnterText("form page/recipient", "havyxinh");
            host.EnterText("form page/amount", "50000");
            host.Click("form page/send");
            host.Advance(0.5);
            host.Click("confirm dialog/act");
        }
        else
        {
            // Entry 0 is not a value, and the form refuses to send without one. The serial has 11
            // digits and the code 13, which the form accepts.
            host.Find("card form/value").Get<Dropdown>().Select(1);
            host.EnterText("card form/serial", "10004783120");
            host.EnterText("card form/code", "9132098412345");
            host.Click("card form/send");
        }
    }

    /// <summary>
    /// Leaves the client restarting, so the caller has to log in again. The 0.4 seconds give the
    /// disconnection panel time to appear before its button is clicked.
    /// </summary>
    private static void DisconnectAndRestart(TestClient client)
    {
        client.BreakConnection();
        client.Host.Advance(0.4);
        client.Host.Click("disconnected/act");
        client.Host.RunFrame();
    }

    /// <summary>
    /// Logs in at once as u7 but only stores the callback of ShareLink, so the test can deliver the
    /// result after the screen has closed.
    /// </summary>
    private sealed class FakeSocialNetwork : ISocialNetwork
    {
        public string? UserId { get; private set; }
        public Action<LinkSharingResult>? ShareResultReceived { get; private set; }

        public void LogIn(Action onFinished)
        {
            UserId = "u7";
            onFinished();
        }

        public void ShareLink(SharedLink link, Action<LinkSharingResult> onResult) => ShareResultReceived = onResult;
    }

    [Fact]
    public void A_shared_link_is_reported_to_the_server_even_if_the_player_has_left_the_screen()
    {
        LogInPlayer();
        FakeSocialNetwork network = new();
        Host.Engine.Add<ISocialNetwork>(network);
        List<(Session Session, IncomingMessage Request)> requests = InterceptRequests("SOCIAL.COMPLETE_FB_SHARING");
        Open(Door.FreeChips);
        Host.Click("share/act");
        Wait(0.2);
        Host.PressKey(Key.Escape);
        Wait(1);
        network.ShareResultReceived!(new(IsShared: true));
        Wait(0.1);
        Assert.Equal("u7", requests.Single().Request.ReadString());
    }
}

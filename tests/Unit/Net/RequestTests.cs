using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Net;

public sealed class RequestTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly List<string> results = [];
    private readonly Screen screen = new();
    private readonly Button button = new();

    private sealed class Screen : Component;

    public RequestTests()
    {
        client.LogIn();
        client.Host.Show(new("screen", Box.FillParent, screen, new Node("button", Box.OnCanvas(800, 400, 100, 60), button)));
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    /// <summary>Lets the server reply to each request after half a second.</summary>
    private void DelayReplies() => client.Server.OnPlayerCommand("MATCH.HISTORY", (session, request) =>
    {
        string game = request.ReadString();
        client.Server.Clock.After(0.5, () => session.Reply("MATCH.HISTORY", reply => reply.WriteString(game)));
    });

    private void RequestHistory(string game, Control? pressedControl = null) => screen.SendAndWait(
        new OutgoingRequest("MATCH.HISTORY").WriteString(game), reply => results.Add(reply.ReadString()), () => results.Add("no " + game), pressedControl);

    [Fact]
    public void A_second_request_with_the_same_command_waits_for_the_first_reply()
    {
        DelayReplies();
        RequestHistory("war");
        RequestHistory("caothap");
        Host.Advance(0.6);
        Assert.Equal(["war"], results);
        Host.Advance(0.6);
        Assert.Equal(["war", "caothap"], results);
    }

    [Fact]
    public void A_reopened_screen_ignores_replies_to_earlier_requests()
    {
        DelayReplies();
        RequestHistory("old", button);
        Host.Advance(0.2);
        screen.Node.Active = false;
        screen.Node.Active = true;
        Assert.False(button.Waiting);
        RequestHistory("new");
        Host.Advance(1.2);
        Assert.Equal(["new"], results);
    }

    [Fact]
    public void An_obsolete_queued_request_is_never_sent()
    {
        DelayReplies();
        RequestHistory("war");
        screen.SendAndWait(new OutgoingRequest("MATCH.HISTORY").WriteString("stake"), _ => results.Add("stake"), () => results.Add("too late"), button, isStillWanted: static () => false);
        Host.Advance(2);
        Assert.Equal(["war", "too late"], results);
        Assert.False(button.Waiting);
    }

    [Fact]
    public void An_unreadable_reply_is_reported_as_a_missing_reply()
    {
        Host.AllowsInvalidFrames = true;
        client.Server.OnPlayerCommand("MATCH.HISTORY", static (session, _) => session.Reply("MATCH.HISTORY"));
        RequestHistory("war", button);
        Host.Advance(0.1);
        Assert.False(button.Waiting);
        Assert.Equal(["no war"], results);
        Assert.Equal(["Máy chủ chưa trả lời. Vui lòng thử lại."], client.Panels.ShownTexts);
    }

    [Fact]
    public void A_button_can_be_pressed_again_after_a_reply_timeout()
    {
        client.Server.OnPlayerCommand("MATCH.HISTORY", (session, _) => client.Server.Clock.After(GameSocket.ReplyTimeoutSeconds + 5, () => session.Reply("MATCH.HISTORY", static reply => reply.WriteString("late"))));
        RequestHistory("war", button);
        Host.Advance(GameSocket.ReplyTimeoutSeconds - 1);
        Assert.True(button.Waiting);
        Host.Advance(2);
        Assert.False(button.Waiting);
        Assert.Equal(["Máy chủ chưa trả lời. Vui lòng thử lại."], client.Panels.ShownTexts);
        Host.Advance(10);
        Assert.Equal(["no war"], results);
        Assert.Null(client.Util.requestSender!.Socket.SilenceSeconds); // the late reply has stopped the timeout of the connection
    }

    [Fact]
    public void Only_a_refusal_is_reported_if_the_reply_is_optional()
    {
        client.Server.OnPlayerCommand("CHAT.SEND", (session, _) => client.Server.Clock.After(GameSocket.ReplyTimeoutSeconds + 5, () => session.Refuse("CHAT.SEND", "Bạn nhắn nhanh quá")));
        screen.Send(new OutgoingRequest("CHAT.SEND").WriteString("chào").WriteByte(1).WriteLong(0), onFailed: () => results.Add("refused"), waitMode: 0);
        Host.Advance(GameSocket.ReplyTimeoutSeconds + 3);
        Assert.Empty(client.Panels.ShownTexts);
        Assert.Empty(results);
        Host.Advance(3);
        Assert.Equal(["Bạn nhắn nhanh quá"], client.Panels.ShownTexts);
        Assert.Equal(["refused"], results);
    }

    [Fact]
    public void An_automatically_repeated_request_shows_only_the_first_refusal()
    {
        int requestCount = 0;
        client.Server.OnPlayerCommand("MATCH.HISTORY", (session, _) =>
        {
            if (++requestCount < 5)
            {
                throw new RefusedException("Trò chơi đang đóng");
            }

            session.Reply("MATCH.HISTORY", static reply => reply.WriteString("open"));
        });
        screen.SendWithRetry(new OutgoingRequest("MATCH.HISTORY").WriteString("war"), reply => results.Add(reply.ReadString()));
        Host.Advance(100);
        Assert.Equal(["open"], results);
        Assert.Equal(["Trò chơi đang đóng"], client.Panels.ShownTexts);
    }

    /// <summary>
    /// The player did not start these requests and cannot repeat them, so a missing reply shows no message. A refusal can contain useful
    /// information, for example that a game is closing.
    /// </summary>
    [Theory]
    [InlineData("Trò chơi đang đóng", 1)]
    [InlineData(null, 0)]
    public void Background_requests_show_only_the_first_refusal_and_no_timeout(string? refusal, int expectedMessages)
    {
        client.Server.OnPlayerCommand("HONOUR", (_, _) =>
        {
            if (refusal != null)
            {
                throw new RefusedException(refusal);
            }
        });
        for (int visit = 1; visit <= 2; visit++)
        {
            screen.SendInBackground(new("HONOUR"), static _ => { }, () => results.Add("none"));
            Host.Advance(GameSocket.ReplyTimeoutSeconds + 2);
            Assert.Equal((visit, expectedMessages), (results.Count, client.Panels.ShownTexts.Count));
        }
    }

    [Fact]
    public void A_double_click_sends_only_one_request_even_after_a_failed_request()
    {
        Host.AllowsInvalidFrames = true;
        int requestCount = 0;
        client.Server.OnPlayerCommand("MATCH.HISTORY", (session, _) => client.Server.Clock.After(0.5, () =>
        {
            if (++requestCount == 1)
            {
                session.Refuse("MATCH.HISTORY", "Đang bận.");
            }
            else
            {
                session.Reply("MATCH.HISTORY"); // without the text that the client reads
            }
        }));
        button.Clicked = () => RequestHistory("war", button);
        for (int attempt = 1; attempt <= 2; attempt++)
        {
            Host.Click(button.Node);
            Host.ClickAt(TestHost.GetCentre(button.Node));
            Host.Advance(1.5);
            Assert.Equal((attempt, attempt, false), (requestCount, results.Count, button.Waiting));
        }

        Assert.All(results, static result => Assert.Equal("no war", result));
    }

    [Fact]
    public void A_lost_connection_fails_all_pending_requests_but_shows_one_message()
    {
        DelayReplies();
        RequestHistory("war", button);
        RequestHistory("caothap");
        client.BreakConnection();
        Host.Advance(0.2);
        Assert.Equal(["no war", "no caothap"], results);
        Assert.False(button.Waiting);
        Assert.Single(client.Panels.ShownTexts, "disconnected");
    }
}

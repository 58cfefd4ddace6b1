/*
 * Checks what becomes of a request sent from a screen: answered, refused, unreadable, late,
 * unwanted or cut off. Each test gives the server a handler, sends through the screen and moves
 * time on. The callbacks write into steps, so that list shows which of them ran and in what order,
 * while Panels.Said holds the messages shown to the player. Where a button is passed along, it
 * must wait while the request is open and be free afterwards, however the request ends.
 */
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Net;

public sealed class AskTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly List<string> steps = [];
    private readonly Screen screen = new();
    private readonly Button button = new();

    private sealed class Screen : Component;

    public AskTests()
    {
        client.LogIn();
        client.Host.Show(new("screen", Box.FillParent, screen, new Node("button", Box.On(800, 400, 100, 60), button)));
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    /// <summary>The server answers each question after half a second, in the order in which they come.</summary>
    private void AnswerSlowly() => client.Server.OnPlayerCommand("MATCH.HISTORY", (session, request) =>
    {
        // Read at once and sent back later, so the answer names its question and a test can see
        // which one it belongs to.
        string game = request.ReadString();
        client.Server.Clock.After(0.5, () => session.Reply("MATCH.HISTORY", reply => reply.WriteString(game)));
    });

    /// <summary>
    /// A success adds the text of the answer, a failure adds "no " and the game; "war" thus leaves
    /// either "war" or "no war".
    /// </summary>
    private void Ask(string game, Control? pressed = null) => screen.SendAndWait(
        new OutgoingRequest("MATCH.HISTORY").WriteString(game), answer => steps.Add(answer.ReadString()), () => steps.Add("no " + game), pressed);

    [Fact]
    public void Two_questions_of_one_command_each_get_their_own_answer()
    {
        AnswerSlowly();
        Ask("war");
        Ask("caothap");
        // The server takes 0.5 seconds per request. Had both been sent at once, both answers would
        // be here after 0.6 seconds; only "war" is, because the second request waits for the first
        // answer and needs another half second.
        Host.Advance(0.6);
        Assert.Equal(["war"], steps);
        Host.Advance(0.6);
        Assert.Equal(["war", "caothap"], steps);
    }

    [Fact]
    public void A_late_answer_reaches_neither_the_hidden_screen_nor_its_next_opening()
    {
        AnswerSlowly();
        Ask("old", button);
        Host.Advance(0.2);
        // Hiding the screen drops its open question without calling either callback, so neither
        // "old" nor "no old" is in steps, and it frees the button at once.
        screen.Node.Active = false;
        screen.Node.Active = true;
        Assert.False(button.Waiting);
        Ask("new");
        Host.Advance(1.2);
        Assert.Equal(["new"], steps);
    }

    [Fact]
    public void What_is_not_wanted_any_more_when_its_turn_comes_is_never_sent()
    {
        AnswerSlowly();
        Ask("war");
        // The condition is asked when the queue reaches this request, after the answer to "war".
        // As it is false, the failure callback runs in place of sending; a sent request would have
        // added "stake" within the two seconds.
        screen.SendAndWait(new OutgoingRequest("MATCH.HISTORY").WriteString("stake"), _ => steps.Add("stake"), () => steps.Add("too late"), button, isStillWanted: static () => false);
        Host.Advance(2);
        Assert.Equal(["war", "too late"], steps);
        Assert.False(button.Waiting);
    }

    [Fact]
    public void An_answer_that_cannot_be_read_is_told_like_one_that_never_came()
    {
        Host.OddFrames = true;
        // The reply has no fields, so ReadString fails inside the success callback. That must end
        // in the failure callback and the same message as a timeout.
        client.Server.OnPlayerCommand("MATCH.HISTORY", static (session, _) => session.Reply("MATCH.HISTORY"));
        Ask("war", button);
        Host.Advance(0.1);
        Assert.False(button.Waiting);
        Assert.Equal(["no war"], steps);
        Assert.Equal(["Máy chủ chưa trả lời. Vui lòng thử lại."], client.Panels.Said);
    }

    [Fact]
    public void Who_is_never_answered_can_press_again_though_the_link_is_alive()
    {
        // The answer comes five seconds after the client has given up. The checks lie one second
        // before the limit, one second after it and beyond the late answer, which must not add a
        // second step.
        client.Server.OnPlayerCommand("MATCH.HISTORY", (session, _) => client.Server.Clock.After(GameSocket.ReplyTimeoutSeconds + 5, () => session.Reply("MATCH.HISTORY", static reply => reply.WriteString("late"))));
        Ask("war", button);
        Host.Advance(GameSocket.ReplyTimeoutSeconds - 1);
        Assert.True(button.Waiting);
        Host.Advance(2);
        Assert.False(button.Waiting);
        Assert.Equal(["Máy chủ chưa trả lời. Vui lòng thử lại."], client.Panels.Said);
        Host.Advance(10);
        Assert.Equal(["no war"], steps);
        Assert.True(client.Util.requestSender!.Socket.CurrMessTime < 0); // the late answer has ended the silence
    }

    [Fact]
    public void What_may_stay_unanswered_ends_without_a_word_but_a_refusal_is_always_told()
    {
        client.Server.OnPlayerCommand("CHAT.SEND", (session, _) => client.Server.Clock.After(GameSocket.ReplyTimeoutSeconds + 5, () => session.Refuse("CHAT.SEND", "Bạn nhắn nhanh quá")));
        // With waitMode 0 the time limit passes without message or callback. The refusal arrives
        // five seconds after that limit, between the two checks, and must still reach both.
        screen.Send(new OutgoingRequest("CHAT.SEND").WriteString("chào").WriteByte(1).WriteLong(0), onFailed: () => steps.Add("refused"), waitMode: 0);
        Host.Advance(GameSocket.ReplyTimeoutSeconds + 3);
        Assert.Empty(client.Panels.Said);
        Assert.Empty(steps);
        Host.Advance(3);
        Assert.Equal(["Bạn nhắn nhanh quá"], client.Panels.Said);
        Assert.Equal(["refused"], steps);
    }

    [Fact]
    public void What_is_asked_for_until_it_is_told_complains_once()
    {
        int asked = 0;
        client.Server.OnPlayerCommand("MATCH.HISTORY", (session, _) =>
        {
            // Requests 1 to 4 are refused and the fifth is answered. The four refusals together
            // may show only one message.
            if (++asked < 5)
            {
                throw new RefusedException("Trò chơi đang đóng");
            }

            session.Reply("MATCH.HISTORY", static reply => reply.WriteString("open"));
        });
        screen.SendWithRetry(new OutgoingRequest("MATCH.HISTORY").WriteString("war"), answer => steps.Add(answer.ReadString()));
        Host.Advance(100);
        Assert.Equal(["open"], steps);
        Assert.Equal(["Trò chơi đang đóng"], client.Panels.Said);
    }

    /// <summary>He has not asked, and could not try again; a refusal may say that the house closes.</summary>
    [Theory]
    [InlineData("Trò chơi đang đóng", 1)]
    [InlineData(null, 0)]
    public void What_a_screen_asks_by_itself_complains_once_and_never_of_a_missing_answer(string? refusal, int complaints)
    {
        client.Server.OnPlayerCommand("HONOUR", (_, _) =>
        {
            if (refusal != null)
            {
                throw new RefusedException(refusal);
            }
        });
        // The failure callback runs on each visit, so steps grows to 2, while the number of
        // messages stays at what the first visit left: 1 for a refusal, 0 for silence.
        for (int visit = 1; visit <= 2; visit++)
        {
            screen.SendInBackground(new("HONOUR"), static _ => { }, () => steps.Add("none"));
            Host.Advance(GameSocket.ReplyTimeoutSeconds + 2);
            Assert.Equal((visit, complaints), (steps.Count, client.Panels.Said.Count));
        }
    }

    [Fact]
    public void A_pressed_button_sends_once_and_can_be_pressed_again_whatever_the_answer()
    {
        Host.OddFrames = true;
        int asked = 0;
        // Counted when the answer is due, half a second after the request. The second click of
        // each round falls in that time and must send nothing, so asked equals the number of
        // rounds.
        client.Server.OnPlayerCommand("MATCH.HISTORY", (session, _) => client.Server.Clock.After(0.5, () =>
        {
            if (++asked == 1)
            {
                session.Refuse("MATCH.HISTORY", "Đang bận.");
            }
            else
            {
                session.Reply("MATCH.HISTORY"); // ends before the text that is read
            }
        }));
        button.Clicked = () => Ask("war", button);
        for (int answers = 1; answers <= 2; answers++)
        {
            Host.Click(button.Node);
            Host.ClickAt(TestHost.MiddleOf(button.Node));
            Host.Advance(1.5);
            Assert.Equal((answers, answers, false), (asked, steps.Count, button.Waiting));
        }

        Assert.All(steps, static step => Assert.Equal("no war", step));
    }

    [Fact]
    public void A_cut_link_frees_all_who_wait_and_is_told_once()
    {
        AnswerSlowly();
        Ask("war", button);
        Ask("caothap");
        // One request is under way and one is still queued. Both must fail, in the order asked,
        // without waiting for the time limit.
        client.Cut();
        Host.Advance(0.2);
        Assert.Equal(["no war", "no caothap"], steps);
        Assert.False(button.Waiting);
        Assert.Single(client.Panels.Said, "disconnected");
    }
}

/*
 * Checks the player card and the report panel that opens from it, with PlayerInfoMode deciding
 * which buttons the card offers. Each test shows a player, clicks through to a request and
 * compares what RecordRequests or its own server handler received. Both panels are reused for the
 * next player, so much of this is about state: the name to kick, the text in the field and the
 * reply to an earlier request must not leak into a later opening.
 */
using Korval.Common;

namespace Korval.Tests.Overlays;

public sealed class PlayerInfoPanelTests : OverlayTest
{
    /// <summary>
    /// Half a second lets the card finish opening before a test clicks on it. The id 7 is what a
    /// report of this player must contain.
    /// </summary>
    private void Show(string name, PlayerInfoMode mode = PlayerInfoMode.Other, long id = 7)
    {
        Host.Engine.Get<IPlayerInfoPanel>().showPlayerInfo(new(name, 2_150_000, 86_300, id, Mode: mode));
        Host.Advance(0.5);
    }

    [Fact]
    public void The_kick_button_removes_the_player_who_is_shown_in_the_panel()
    {
        List<string> kicked = RecordRequests("KICK_PLAYER", static request => request.ReadAsciiString());
        Show("maytrang", PlayerInfoMode.Own);
        // A player's own card offers neither kicking nor reporting.
        Assert.False(Host.Find("player card/kick").Active || Host.Find("player card/report").Active);

        Show("haiau", PlayerInfoMode.Removable);
        Host.Click("player card/kick");
        Host.Advance(0.5);
        // Kicking closes the card without a further click.
        Assert.False(Host.Find("player card").Active);

        // The default mode, Other, hides the kick button again although the card before had it.
        Show("havy");
        Assert.False(Host.Find("player card/kick").Active);
        Show("giomua", PlayerInfoMode.Removable);
        Host.Click("player card/kick");
        Host.Advance(0.5);
        // Two kicks in a row must name two different players, in the order of the clicks.
        Assert.Equal(["haiau", "giomua"], kicked);
    }

    [Fact]
    public void Markup_in_player_names_is_shown_as_text()
    {
        // The tags must appear as typed, not colour the name.
        Show("<color=red>gio</color>", id: -3);
        Assert.Equal("<color=red>gio</color>", GetText("player card/plaque/title"));
        Assert.Equal("2,150,000", GetText("player card/gold/amount"));
        Host.Click("player card/report");
        Host.Advance(0.5);
        // The full name has 22 characters; the first 15 remain and three dots replace the rest.
        Assert.Equal("<color=red>gio<...", GetText("report panel/recipient"));
    }

    [Fact]
    public void A_refused_report_can_be_sent_again()
    {
        // Writes id, name and reason into one string in the order in which the request holds them,
        // so that one comparison covers all three.
        List<string> reports = RecordRequests("REPORT_ABUSE", static request => $"{request.ReadLong()} {request.ReadAsciiString()} {request.ReadString()}", refusal: "Thử lại sau.");
        Show("havy");
        Host.Click("player card/report");
        Host.Advance(0.5);
        Host.Click("report panel/send");
        // An empty field leads to this message and to no request, or reports would have two
        // entries at the end.
        Assert.Equal(["Vui lòng nhập lý do"], Messages);

        Host.EnterText("report panel/text", "Cố tình bỏ lượt");
        Host.Click("report panel/send");
        Host.Advance(0.5);
        Assert.Equal("Thử lại sau.", Messages[^1]);
        Assert.Equal("Cố tình bỏ lượt", Host.Find("report panel/text").Get<TextField>().Text);

        // Replaces the refusing handler with one that grants the report. It fills a list of its
        // own, so reports keeps only the first attempt.
        RecordRequests("REPORT_ABUSE", static request => "");
        Host.Click("report panel/send");
        Host.Advance(0.5);
        Assert.False(Host.Find("report panel").Active);
        Assert.Equal(["7 havy Cố tình bỏ lượt"], reports);
    }

    /// <summary>
    /// The first row sends the report and opens the panel again for the same player, so the sent
    /// text must not return as a draft. The second closes it unsent, and the draft must not pass to
    /// another player.
    /// </summary>
    [Theory]
    [InlineData("report panel/send", "havy", 7)]
    [InlineData("report panel/close", "haiau", 8)]
    public void The_report_field_is_empty_after_sending_and_for_another_player(string button, string nextName, long nextId)
    {
        RecordRequests("REPORT_ABUSE", static request => "");
        Show("havy");
        Host.Click("player card/report");
        Host.Advance(0.5);
        Host.EnterText("report panel/text", "Cố tình bỏ lượt");
        Host.Click(button);
        Host.Advance(0.5);
        Show(nextName, id: nextId);
        Host.Click("player card/report");
        // Read straight after the click: the field must be empty as soon as the panel opens, not
        // only after its animation.
        Assert.Equal("", Host.Find("report panel/text").Get<TextField>().Text);
    }

    [Theory]
    [InlineData(true, "FEEDBACK", "Góp ý của bạn đã được gửi đến BQT. Cảm ơn bạn rất nhiều, chúc bạn có những phút giây vui vẻ!")]
    [InlineData(false, "PM.CREATE", null)]
    public void The_report_panel_also_sends_feedback_and_private_messages(bool isFeedback, string command, string? expectedMessage)
    {
        // Private messages have the name in front of the text, which the handler must read first.
        // Feedback has no name, although openReportPanel is given one.
        List<string> sent = RecordRequests(command, request => (isFeedback ? "" : request.ReadAsciiString() + ": ") + request.ReadString());
        Host.Engine.Get<IReports>().openReportPanel(7, reportsPlayer: false, isFeedback, "havy");
        Host.Advance(0.5);
        Host.EnterText("report panel/text", "Chào");
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Host.Engine.Get<IReports>().openReportPanel(7, reportsPlayer: false, isFeedback, "havy");
        Host.Advance(0.5);
        // Reopened for the same recipient, a private message still has its draft, but feedback
        // starts empty.
        Assert.Equal(isFeedback ? "" : "Chào", Host.Find("report panel/text").Get<TextField>().Text);
        Host.EnterText("report panel/text", "Chào bạn");
        Host.Click("report panel/send");
        Host.Advance(0.5);
        Assert.Equal([isFeedback ? "Chào bạn" : "havy: Chào bạn"], sent);
        // Null means that no message was shown; two messages would make SingleOrDefault throw.
        Assert.Equal(expectedMessage, Messages.SingleOrDefault());
    }

    [Fact]
    public void A_late_reply_does_not_close_a_report_panel_that_was_opened_again()
    {
        Action? sendReply = null;
        // Stores the reply instead of sending it, which leaves the request open until the test
        // calls sendReply.
        Client.Server.OnPlayerCommand("FEEDBACK", (session, _) => sendReply = () => session.Reply("FEEDBACK"));
        Host.Engine.Get<IReports>().openReportPanel(0, reportsPlayer: false, isFeedback: true);
        Host.Advance(0.5);
        Host.EnterText("report panel/text", "Chào bạn");
        Host.Click("report panel/send");
        Host.Advance(0.1);
        // Escape closes the panel while the feedback is unanswered, and the same node then serves
        // a report about "havy".
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Show("havy");
        Host.Click("player card/report");
        Host.Advance(0.5);
        sendReply!();
        Host.Advance(0.5);
        // The reply belongs to the earlier opening, so it may show its message but not close the
        // panel.
        Assert.True(Host.Find("report panel").Active);
        Assert.StartsWith("Góp ý của bạn đã được gửi", Messages.Single());
    }
}

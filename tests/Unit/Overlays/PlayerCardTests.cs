/*
 * Opens the player card through IPlayerInfoPanel and follows its buttons to the server and to the
 * report panel. The mode given with the player decides whether the kick and report buttons are
 * active. The report panel is one shared node that also sends feedback and private messages, so
 * several tests check what it keeps or drops between two openings. Requests are collected in lists
 * and compared after the clicks.
 */
using Korval.Common;

namespace Korval.Tests.Overlays;

public sealed class PlayerCardTests : OverlayTest
{
    /// <summary>
    /// The id matters only for reports, where the default 7 turns up again in the request.
    /// </summary>
    private void Show(string name, string mode, long id = 7)
    {
        Host.Engine.Get<IPlayerInfoPanel>().showPlayerInfo(new(name, 2_150_000, 86_300, id, Mode: mode));
        Host.Advance(0.5);
    }

    [Fact]
    public void Only_who_is_on_the_card_is_sent_away_and_only_where_it_is_allowed()
    {
        // Compared only at the end, so that an extra or missing request anywhere in the test is
        // noticed.
        List<string> kicked = Watch("KICK_PLAYER", static request => request.ReadAsciiString());
        Show("maytrang", "me");
        // Players can neither kick nor report themselves.
        Assert.False(Host.Find("player card/kick").Active || Host.Find("player card/report").Active);

        Show("haiau", "kick");
        Host.Click("player card/kick");
        Host.Advance(0.5);
        Assert.False(Host.Find("player card").Active);

        Show("havy", "");
        Assert.False(Host.Find("player card/kick").Active);
        // A second kick from the same card must send the new name and not "haiau" again.
        Show("giomua", "kick");
        Host.Click("player card/kick");
        Host.Advance(0.5);
        Assert.Equal(["haiau", "giomua"], kicked);
    }

    [Fact]
    public void A_name_is_shown_as_it_is_and_cut_in_a_report()
    {
        Show("<color=red>gio</color>", "", id: -3);
        Assert.Equal("<color=red>gio</color>", Text("player card/plaque/title"));
        Assert.Equal("2,150,000", Text("player card/gold/amount"));
        Host.Click("player card/report");
        Host.Advance(0.5);
        // The recipient is cut after 15 characters, even in the middle of a tag, and three dots
        // follow.
        Assert.Equal("<color=red>gio<...", Text("report panel/recipient"));
    }

    [Fact]
    public void A_report_waits_for_its_answer_and_survives_a_refusal()
    {
        List<string> reports = Watch("REPORT_ABUSE", static request => $"{request.ReadLong()} {request.ReadAsciiString()} {request.ReadString()}", refusal: "Thử lại sau.");
        Show("havy", "");
        Host.Click("player card/report");
        Host.Advance(0.5);
        // Without a reason only a message appears. That no request goes out is shown by the single
        // entry in reports at the end.
        Host.Click("report panel/send");
        Assert.Equal(["Vui lòng nhập lý do"], Said);

        Host.Type("report panel/text", "Cố tình bỏ lượt");
        Host.Click("report panel/send");
        Host.Advance(0.5);
        Assert.Equal("Thử lại sau.", Said[^1]);
        // The text survives a refusal, so the player need not type it again.
        Assert.Equal("Cố tình bỏ lượt", Host.Find("report panel/text").Get<TextField>().Text);

        // From here on reports are granted. The new list is ignored, so the old one must still
        // hold just the refused attempt.
        Watch("REPORT_ABUSE", static request => "");
        Host.Click("report panel/send");
        Host.Advance(0.5);
        Assert.False(Host.Find("report panel").Active);
        Assert.Equal(["7 havy Cố tình bỏ lượt"], reports);

        Show("haiau", "", id: 8);
        Host.Click("player card/report");
        Assert.Equal("", Host.Find("report panel/text").Get<TextField>().Text);
    }

    /// <summary>
    /// Private messages carry the recipient's name before the text; feedback carries only the text
    /// and is answered with thanks.
    /// </summary>
    [Theory]
    [InlineData(true, "FEEDBACK", "Góp ý của bạn đã được gửi đến BQT. Cảm ơn bạn rất nhiều, chúc bạn có những phút giây vui vẻ!")]
    [InlineData(false, "PM.CREATE", null)]
    public void The_same_panel_writes_to_the_portal_and_to_a_player(bool feedback, string command, string? answer)
    {
        List<string> sent = Watch(command, request => (feedback ? "" : request.ReadAsciiString() + ": ") + request.ReadString());
        Host.Engine.Get<IReports>().openReportPanel(7, report: false, feedback, "havy");
        Host.Advance(0.5);
        Host.Type("report panel/text", "Chào");
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Host.Engine.Get<IReports>().openReportPanel(7, report: false, feedback, "havy");
        Host.Advance(0.5);
        // An unsent private message to the same player is kept as a draft, while unsent feedback
        // is dropped.
        Assert.Equal(feedback ? "" : "Chào", Host.Find("report panel/text").Get<TextField>().Text);
        Host.Type("report panel/text", "Chào bạn");
        Host.Click("report panel/send");
        Host.Advance(0.5);
        Assert.Equal([feedback ? "Chào bạn" : "havy: Chào bạn"], sent);
        // SingleOrDefault gives null for no message, as expected for private messages, and throws
        // if there is more than one.
        Assert.Equal(answer, Said.SingleOrDefault());
    }

    [Fact]
    public void A_late_answer_takes_no_other_sheet_away()
    {
        Action? answer = null;
        // Keeps the reply back as an action, so that the test decides when it arrives.
        Client.Server.OnPlayerCommand("FEEDBACK", (session, _) => answer = () => session.Reply("FEEDBACK"));
        Host.Engine.Get<IReports>().openReportPanel(0, report: false, feedback: true);
        Host.Advance(0.5);
        Host.Type("report panel/text", "Chào bạn");
        Host.Click("report panel/send");
        Host.Advance(0.1);
        // The panel is closed with its request still open and then opened again for a report. The
        // late answer may show its thanks but must leave the new report open.
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Show("havy", "");
        Host.Click("player card/report");
        Host.Advance(0.5);
        answer!();
        Host.Advance(0.5);
        Assert.True(Host.Find("report panel").Active);
        Assert.StartsWith("Góp ý của bạn đã được gửi", Said.Single());
    }
}

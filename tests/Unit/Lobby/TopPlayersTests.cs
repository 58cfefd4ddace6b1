/*
 * Tests the ranking of top players, above all when replies come late. Open replaces the server's
 * handler with one that just records each request, and Reply answers a recorded request by its
 * index, so a test decides when an answer arrives and what happens before it. Rows reads the
 * visible lines of the ranking.
 */
using Korval.Common;
using Korval.Practice;

namespace Korval.Tests.Lobby;

public sealed class TopPlayersTests : LobbyFixture
{
    /// <summary>
    /// Keeps the session for the later answer and the two request fields, the game's key and the
    /// number of the tab, as one text.
    /// </summary>
    private readonly List<(Session Session, string Fields)> requests = [];

    /// <summary>
    /// The first three places have no number in their label, so Trim removes the space left in
    /// front of the name.
    /// </summary>
    private string[] Rows => [.. Host.Find("chart/list/content").Children.Where(static row => row.Active)
        .Select(static row => $"{row.Get<Label>("place").Text} {row.Get<Label>("name").Text} {row.Get<Label>("score").Text}".Trim())];

    /// <summary>Opens the ranking. The server replies only when the test calls <see cref="Reply"/>.</summary>
    private void Open()
    {
        Client.Server.OnPlayerCommand("UTIL.TOP_GAME_PLAYER", (session, request) => requests.Add((session, $"{request.ReadString()} {request.ReadByte()}")));
        LogIn();
        Host.Click("entries/TopPlayers");
        Host.Advance(1);
    }

    private void Reply(int requestIndex, params string[] names)
    {
        // The names are the variable part, and each row has the same score. With no names the list
        // is empty.
        requests[requestIndex].Session.Reply("UTIL.TOP_GAME_PLAYER", reply => reply.WriteList(names, static (row, name) => row.WriteLong(7).WriteString(name).WriteString("").WriteLong(7)));
        Host.Advance(0.5);
    }

    [Fact]
    public void Only_the_ranking_selected_last_is_shown()
    {
        Open();
        Assert.Equal("minipoker 2", requests.Single().Fields);
        Host.Click("chart/diduv");
        Host.Click("chart/caothap");
        Host.Click("chart/tab0");
        Assert.Single(requests); // the client sends the next request only after the reply to the first one
        // Answers the request for "minipoker 2", which is no longer selected. Its row must not
        // appear, and the one request that follows is for the final choice, skipping "diduv" and
        // the tab in between.
        Reply(0, "Cáo Lửa");
        Assert.Empty(Rows);
        Assert.Equal("caothap 0", requests[1].Fields);
        Reply(1, "Hải Âu", "<b>Gió</b>", "Sóc Nâu", "Cú Đêm");
        // The tags in the second name appear as typed, so a player's name is not treated as
        // markup.
        Assert.Equal(["Hải Âu 07", "<b>Gió</b> 07", "Sóc Nâu 07", "4 Cú Đêm 07"], Rows);
    }

    [Fact]
    public void A_long_name_can_use_the_free_space_before_the_score()
    {
        Open();
        Reply(0, "Người chơi có tên rất dài");
        Label name = Host.Find("chart/list/content").Children.First(static row => row.Active).Get<Label>("name");
        float shownWidth = name.PreferredWidth;
        // Measures the name again with the limit set to 0. Equal widths mean that the row had not
        // shortened it.
        name.MaxWidth = 0;
        Assert.Equal(name.PreferredWidth, shownWidth);
    }

    [Fact]
    public void The_ranking_can_be_closed_and_reopened()
    {
        Open();
        Host.Click("chart/top/back"); // before the reply arrives
        Host.Advance(1);
        Assert.False(Host.Find("chart").Active);
        // This answers the request of the closed ranking. Reopening must send a new one, otherwise
        // requests[1] would not exist.
        Reply(0, "Cáo Lửa");
        Host.Click("entries/TopPlayers");
        Host.Advance(1);
        Reply(1);
        Assert.True(Host.Find("chart/empty").ActiveInTree);

        Host.Click("chart/top/back");
        Host.Advance(0.1);
        Host.Engine.Get<ScreenOpener>().Open(Door.TopPlayers); // reopens the ranking while it closes
        Host.Advance(1);
        Host.Click("chart/top/back");
        Host.Advance(1);
        Host.Click("entries/TopPlayers");
        // Leaves the scene while the ranking is still opening. Nothing is asserted after this, so
        // the step passes if it does not throw.
        GoTo("Elsewhere");
    }

    [Fact]
    public void Closing_the_ranking_returns_the_focus_to_its_menu_entry()
    {
        LogIn();
        Button entry = Host.Find("entries/TopPlayers").Get<Button>();
        Host.Engine.Input.SetFocus(entry, isFocusVisible: true);
        Host.PressKey(Key.Enter);
        Host.Advance(1);
        Host.PressKey(Key.Escape);
        Host.Advance(1);
        // Opened by keyboard, the ranking must give back both the focus and its visible mark, so
        // that a keyboard player can carry on from the same entry.
        Assert.True(entry.IsFocused && Host.Engine.Input.IsFocusVisible);
    }

    [Fact]
    public void A_reply_received_while_the_ranking_closes_is_ignored()
    {
        Open();
        Node players = Host.Find("chart/players");
        float hiddenX = players.X;
        Host.Click("chart/top/back");
        // Sent directly, because Reply would let half a second pass and this check needs the
        // ranking while it is still closing. If the reply were used, the players' panel would move
        // from its waiting position.
        requests[0].Session.Reply("UTIL.TOP_GAME_PLAYER", static reply => reply.WriteByte(0));
        Host.Advance(0.2);
        Assert.True(players.ActiveInTree);
        Assert.Equal(hiddenX, players.X);
    }
}

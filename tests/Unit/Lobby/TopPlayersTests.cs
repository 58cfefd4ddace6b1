using Korval.Common;
using Korval.Practice;

namespace Korval.Tests.Lobby;

public sealed class TopPlayersTests : LobbyFixture
{
    private readonly List<(Session Session, string Asked)> questions = [];

    private string[] Rows => [.. Host.Find("chart/list/content").Children.Where(static row => row.Active)
        .Select(static row => $"{row.Get<Label>("place").Text} {row.Get<Label>("name").Text} {row.Get<Label>("score").Text}".Trim())];

    /// <summary>The server waits until it is told to answer.</summary>
    private void Open()
    {
        Client.Server.OnPlayerCommand("UTIL.TOP_GAME_PLAYER", (session, request) => questions.Add((session, $"{request.ReadString()} {request.ReadByte()}")));
        LogIn();
        Host.Click("entries/TopPlayers");
        Host.Advance(1);
    }

    private void Answer(int question, params string[] names)
    {
        questions[question].Session.Reply("UTIL.TOP_GAME_PLAYER", reply => reply.WriteList(names, static (row, name) => row.WriteLong(7).WriteString(name).WriteString("").WriteLong(7)));
        Host.Advance(0.5);
    }

    [Fact]
    public void Quick_choices_end_with_the_players_of_the_last_one()
    {
        Open();
        Assert.Equal("minipoker 2", questions.Single().Asked);
        Host.Click("chart/diduv");
        Host.Click("chart/caothap");
        Host.Click("chart/tab0");
        Assert.Single(questions); // one at a time
        Answer(0, "Cáo Lửa");
        Assert.Empty(Rows);
        Assert.Equal("caothap 0", questions[1].Asked);
        Answer(1, "Hải Âu", "<b>Gió</b>", "Sóc Nâu", "Cú Đêm");
        Assert.Equal(["Hải Âu 07", "<b>Gió</b> 07", "Sóc Nâu 07", "4 Cú Đêm 07"], Rows);
    }

    [Fact]
    public void A_long_name_takes_the_room_that_its_score_leaves()
    {
        Open();
        Answer(0, "Người chơi có tên rất dài");
        Label name = Host.Find("chart/list/content").Children.First(static row => row.Active).Get<Label>("name");
        float shown = name.PreferredWidth;
        name.MaxWidth = 0;
        Assert.Equal(name.PreferredWidth, shown);
    }

    [Fact]
    public void It_closes_back_into_the_lobby_and_can_be_opened_again()
    {
        Open();
        Host.Click("chart/top/back"); // the answer is still on its way
        Host.Advance(1);
        Assert.False(Host.Find("chart").Active);
        Answer(0, "Cáo Lửa");
        Host.Click("entries/TopPlayers");
        Host.Advance(1);
        Answer(1);
        Assert.True(Host.Find("chart/empty").ActiveInTree);

        Host.Click("chart/top/back");
        Host.Advance(0.1);
        Host.Engine.Get<ScreenOpener>().Open(Door.TopPlayers); // on its way out it turns round
        Host.Advance(1);
        Host.Click("chart/top/back");
        Host.Advance(1);
        Host.Click("entries/TopPlayers");
        GoTo("Elsewhere");
    }

    [Fact]
    public void Players_who_are_told_on_the_way_out_do_not_come_in()
    {
        Open();
        Node players = Host.Find("chart/players");
        float away = players.X;
        Host.Click("chart/top/back");
        questions[0].Session.Reply("UTIL.TOP_GAME_PLAYER", static reply => reply.WriteByte(0));
        Host.Advance(0.2);
        Assert.True(players.ActiveInTree);
        Assert.Equal(away, players.X);
    }
}

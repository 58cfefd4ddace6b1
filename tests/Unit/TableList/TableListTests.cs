/*
 * Covers everything at the table list except the search for a seat: entering the game and its
 * room, loading the bets, choosing a bet for the balance, messages, invitations and going back.
 * Each test changes the server's answers or the session first, opens the list through the fixture,
 * and then checks button states, shown texts and counted requests. Tests with their own handlers
 * reply field by field, so the order of the writes must match what the client reads.
 */
namespace Korval.Tests.TableList;

/// <summary>Tests of the table list: loading the bets, messages, invitations and leaving.</summary>
public sealed class TableListTests : TableListFixture
{
    /// <summary>
    /// The place on the server decides, not the count the client remembers. With a count of 1 the
    /// client enters "1" and "0" from the lobby, only "0" from the game, and nothing if it is
    /// already in room 2.
    /// </summary>
    [Theory]
    [InlineData("1", 2, "Lobby", "1 0")]
    [InlineData("xito", 2, "Lobby", "xito 0")]
    [InlineData("1", 1, "Lobby.1", "0")]
    [InlineData("1", 1, "Lobby.1.2", "")] // the server has removed the player from the table, but not from its room
    [InlineData("1", 1, "Lobby", "1 0")]
    [InlineData("1", 0, "Lobby.1.0", "")]
    public void The_client_enters_the_game_and_its_room_before_loading_the_bets(string zone, int placesToEnter, string path, string expectedPlaces)
    {
        List<string> enteredPlaces = [];
        Client.Server.OnPlayerCommand("ENTER_CHILD_PLACE", (session, request) =>
        {
            enteredPlaces.Add(request.ReadAsciiString());
            session.Reply("ENTER_CHILD_PLACE");
        });
        OpenTableList(zone, placesToEnter: placesToEnter, path: path);
        Assert.Equal(expectedPlaces, string.Join(' ', enteredPlaces));
        // The bets are requested once, and the remaining count is back at 0, however many places
        // had to be entered.
        Assert.Equal((1, 0), (CountRequests("LIST_BET_AMT"), Session.table!.ServerPlacesToEnter));
    }

    /// <summary>
    /// The count equals the places below the lobby: game, room and table make 3. With a running
    /// match the player must stay, or the match would be lost. If it belongs to the game being
    /// opened, the list can be used; if it belongs to xito, a message sends the player there.
    /// </summary>
    [Theory]
    [InlineData("Lobby", false, 0)]
    [InlineData("Lobby Thang7 Cho", false, 0)] // a place that is unknown to the client
    [InlineData("Lobby xito 0", false, 2)]
    [InlineData("Lobby xito 0 17", false, 3)]
    [InlineData("Lobby xito 0 17", true, 0)]
    [InlineData("Lobby 1 0 17", true, 0)]
    [InlineData("", false, 0)] // the server does not reply
    public void The_client_leaves_the_previous_game_only_if_no_match_is_running(string path, bool isPlaying, int leaveCount)
    {
        Client.Server.OnPlayerCommand("GET_CURRENT_PATH", (session, _) =>
        {
            if (path.Length > 0)
            {
                session.Reply("GET_CURRENT_PATH", reply => reply.WriteList(path.Split(' '), static (row, place) => row.WriteAsciiString("").WriteAsciiString(place).WriteString("")));
            }
        });
        Client.Server.OnPlayerCommand("GET_TABLE_DATA_EX", (session, _) => Client.Server.Clock.After(3, () => session.Reply("GET_TABLE_DATA_EX", reply => // the reply takes three seconds
            reply.WriteByte(0).WriteByte(0).WriteByte(1).WriteBool(isPlaying).WriteByte(0).WriteByte(0).WriteShort(0).WriteShort(0).WriteByte(0).WriteByte(0))));
        OpenTableList(placesToEnter: 2);
        // Together with the half second in OpenTableList this outlasts the reply after three
        // seconds, and also the time the client waits for a path that never comes.
        Client.Host.Advance(4);
        Assert.Equal(leaveCount, CountRequests("ENTER_PARENT_PLACE"));
        bool isPlayingElsewhere = isPlaying && path.Contains("xito", StringComparison.Ordinal);
        Assert.Equal(!isPlayingElsewhere, Client.Host.Find("quick").Get<Button>().Usable);
        Assert.Equal(isPlayingElsewhere ? ["Ván Xì Tố của bạn chưa kết thúc. Hãy vào lại game đó để chơi tiếp."] : [], Client.Panels.ShownTexts);
    }

    [Fact]
    public void Loading_the_bets_can_be_retried_after_a_refusal()
    {
        RefuseCommand("LIST_BET_AMT");
        OpenTableList(placesToEnter: 2);
        Assert.False(Client.Host.Find("quick").Get<Button>().Usable);
        Assert.False(Client.Host.Find("bottom/create").Get<Button>().Usable);

        ClickAndWait("again");
        // Still 2, one for the game and one for the room: the retry repeats only the request for
        // the bets while the player is in the right place.
        Assert.Equal(2, CountRequests("ENTER_CHILD_PLACE"));
        Client.Connection!.Session!.LocationPath = "Lobby"; // as if the server had refused the request because the player is in the lobby
        AcceptAllCommands();
        ClickAndWait("again");
        // After the player's place was reset to the lobby, the same button has to enter the game
        // and room again before it can load the bets.
        Assert.Equal("Lobby.1.0", Client.Connection.Session.LocationPath);
        ClickAndWait("quick");
        Assert.Equal("TLMN", Scene);
    }

    [Fact]
    public void The_table_list_accepts_bet_lists_of_unexpected_length()
    {
        Client.Host.AllowsInvalidFrames = true;
        // The handler reads these variables at each request, so changing them below alters the
        // next reply. The first reply has 14 amounts from 100 to 1,400, followed by 14 ones that
        // mark the bets as open.
        int count = 14, sentCount = 28;
        Client.Server.OnPlayerCommand("LIST_BET_AMT", (session, _) => session.Reply("LIST_BET_AMT", reply =>
        {
            reply.WriteByte(count);
            for (int i = 0; i < sentCount; i++)
            {
                reply.WriteInt(i < count ? 100 * (i + 1) : 1);
            }
        }));
        OpenTableList(gold: 100_000_000);
        ClickAndWait("bottom/create", seconds: 1);
        Assert.Equal("1,400", GetText("window/amount"));
        ClickAndWait("window/create");
        Assert.Equal("Không tìm thấy phòng chơi này.", Client.Panels.ShownTexts.Single()); // the bet belongs to a fourth zone, which the server does not have

        // A list that has amounts but no open marks, and an empty list, both leave no usable bets.
        // The screen must then offer the retry button.
        foreach ((int Count, int Sent) counts in ((int, int)[])[(12, 12), (0, 0)])
        {
            (count, sentCount) = counts;
            OpenTableList();
            Assert.True(Client.Host.Find("again").Get<Button>().AcceptsInput);
        }
    }

    /// <summary>
    /// The margin differs between games. In game "1", 8,000 is not yet enough for a bet of 1,000
    /// but 8,008 is, while in maubinh 9,500 still gives 500. Poker goes up to 1,000,000 with
    /// 1,234,567, and chan stays at 100 even with 900,000,000.
    /// </summary>
    [Theory]
    [InlineData("1", 8_000, "500")]
    [InlineData("1", 8_008, "1,000")]
    [InlineData("xocdia", 1_400, "100")]
    [InlineData("1", 1_400, "100")]
    [InlineData("chan", 900_000_000, "100")]
    [InlineData("poker", 1_234_567, "1,000,000")]
    [InlineData("maubinh", 9_500, "500")] // the server opens a bet to players who have ten times as much
    public void The_create_table_panel_preselects_a_bet_suitable_for_the_balance(string zone, long gold, string expectedBet)
    {
        OpenTableList(zone, gold);
        ClickAndWait("bottom/create", seconds: 1);
        Assert.Equal(expectedBet, GetText("window/amount"));
        ClickAndWait("window/close", seconds: 1);
        Assert.False(Client.Host.Find("create panel").Active);
    }

    /// <summary>
    /// Quick play wants 200 times the bet: 2,000,000 allows 10,000, and one less gives 5,000. With
    /// 600 no bet meets this, so the lowest one is taken.
    /// </summary>
    [Theory]
    [InlineData(2_000_000, 10_000)]
    [InlineData(1_999_999, 5_000)]
    [InlineData(600, 100)]
    public void Quick_play_selects_a_bet_suitable_for_the_balance(long gold, long expectedBet)
    {
        OpenTableList(gold: gold);
        ClickAndWait("quick");
        Assert.Equal(expectedBet, Session.table!.Bet);
    }

    [Fact]
    public void A_click_on_a_locked_bet_shows_why_the_bet_is_locked()
    {
        // Five amounts are followed by five marks, of which only the last two are open. The
        // 200,000 gold is far below 900,000, so 2,000 is the only bet left for quick play.
        Client.Server.OnPlayerCommand("LIST_BET_AMT", static (session, _) => session.Reply("LIST_BET_AMT", static reply =>
            reply.WriteByte(5).WriteInt(100).WriteInt(500).WriteInt(1_500).WriteInt(2_000).WriteInt(900_000).WriteInt(0).WriteInt(0).WriteInt(0).WriteInt(1).WriteInt(1)));
        OpenTableList(gold: 200_000);
        ClickAndWait("bet2");
        Assert.Equal("Mức cược này đang tạm đóng.", Client.Panels.ShownTexts.Single());
        Assert.Equal(["1,500", "2,000"], ((string[])["bet2", "bet3"]).Select(bet => GetText(bet + "/amount")));
        ClickAndWait("quick");
        Assert.Equal(2_000, Session.table!.Bet);
    }

    [Fact]
    public void A_higher_balance_unlocks_higher_bets()
    {
        // A negative balance is shown as 0. Locked buttons look disabled but still take clicks, so
        // that they can give the reason.
        OpenTableList(gold: -5);
        Assert.Equal("0", GetText("gold/amount"));
        Assert.True(Client.Host.Find("bet5").Get<Button>().LooksDisabled);
        foreach (string button in (string[])["bet5", "bottom/create", "quick"])
        {
            Client.Host.Click(button);
        }

        Assert.Equal(["not enough: ", "not enough: ", "not enough: "], Client.Panels.ShownTexts); // no bet is open, and each button shows why

        Client.Account!.Gold = 3_000_000_000;
        // The amount is above 2,147,483,647, so a balance that passed through an int anywhere on
        // the way would show up wrong.
        Session.UpdateBalance("chip", 3_000_000_000);
        Client.Host.Advance(0.3);
        // The shown amount moves to the new balance gradually: it is not there after 0.3 seconds,
        // but is after two more.
        Assert.NotEqual("3,000,000,000", GetText("gold/amount"));
        Client.Host.Advance(2);
        Assert.Equal("3,000,000,000", GetText("gold/amount"));
        Assert.False(Client.Host.Find("bet5").Get<Button>().LooksDisabled);
    }

    [Fact]
    public void The_reason_for_leaving_a_table_is_shown_once()
    {
        OpenTableList();
        // Both reasons are set at once, so the question about gold and the message must appear
        // next to each other.
        Session.table = Session.table! with { HasLeftForLackOfGold = true, LeavingMessage = "Bạn bị mời ra khỏi bàn." };
        ReloadScreen();
        Assert.Equal(["? Bạn không đủ Gold để chơi. Vui lòng nạp thêm để chơi tiếp", "Bạn bị mời ra khỏi bàn."], Client.Panels.ShownTexts);
        Client.Panels.ConfirmLastQuestion!();
        Assert.Equal("recharge", Client.Panels.ShownTexts[^1]);

        ReloadScreen();
        // Two texts from the first load and "recharge" make 3. A higher count would mean that the
        // second load has shown the reason again.
        Assert.Equal(3, Client.Panels.ShownTexts.Count);

        // Loads the scene directly, because OpenTableList would replace Session.table and so
        // remove the reason that is being tested.
        void ReloadScreen()
        {
            Client.Host.Engine.Scenes.Load(Scene);
            Client.Host.Advance(0.5);
        }
    }

    /// <summary>
    /// Tables is empty, so the seat must come from the invitation itself and not from a search. The
    /// room, table, password and bet are those of Invite's default arguments.
    /// </summary>
    [Fact]
    public void Accepting_an_invitation_enters_the_table_with_its_password()
    {
        OpenTableList();
        Invite();
        Assert.Contains("10,000 Gold", Client.Panels.ShownTexts.Single(), StringComparison.Ordinal);
        Client.Panels.ConfirmLastQuestion!();
        Client.Host.Advance(0.5);
        Assert.Equal(["Lobby.1.1.17 'lua' 1"], EnteredTables);
        Assert.Equal(("TLMN", 10_000), (Scene, Session.table!.Bet));
    }

    [Fact]
    public void Invitations_are_ignored_while_the_player_is_busy()
    {
        OpenTableList();
        // Levels 12 and -1 must be ignored even while nothing else is open.
        Invite(level: 12);
        Invite(level: -1);
        ClickAndWait("bottom/create", seconds: 1);
        Invite();
        Assert.Empty(Client.Panels.ShownTexts);
        ClickAndWait("window/close", seconds: 1);
        RefuseCommand("ENTER_SIBLING_PLACE");
        ClickAndWait("bet0", seconds: 0.2);
        // Removes the message about the refusal, so that the next check sees only whether the
        // invitation was shown.
        Client.Panels.ShownTexts.Clear();
        Invite();
        Assert.Empty(Client.Panels.ShownTexts);

        Client.Host.Advance(2);
        Invite();
        // The answer is kept and used only after the player has left. It must then neither open a
        // table nor ask the server about one.
        Action accept = Client.Panels.ConfirmLastQuestion!;
        ClickAndWait("top/back");
        accept();
        Client.Host.Advance(0.5);
        Assert.Equal("Lobby", Scene);
        Assert.Empty(RequestedTables);
    }

    [Fact]
    public void The_back_button_returns_to_the_lobby()
    {
        OpenTableList(placesToEnter: 2);
        Client.Host.Click("top/back");
        Client.Host.Advance(0.5);
        Assert.Equal(("Lobby", "Lobby", 2), (Scene, Client.Connection!.Session!.LocationPath, CountRequests("ENTER_PARENT_PLACE")));
    }

    /// <summary>
    /// Without a reply the client cannot know whether it is in the game, so it leaves once to be
    /// sure. The room was not requested yet, so there is no second request.
    /// </summary>
    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 1)] // the server may still grant the request
    public void The_back_button_sends_no_leave_request_if_entering_the_game_was_refused(bool isRefused, int leaveCount)
    {
        Client.Server.OnPlayerCommand("ENTER_CHILD_PLACE", (session, _) =>
        {
            if (isRefused)
            {
                throw new Korval.Practice.RefusedException("Không được.");
            }
        });
        OpenTableList(placesToEnter: 2);
        ClickAndWait("top/back");
        Assert.Equal(("Lobby", leaveCount), (Scene, CountRequests("ENTER_PARENT_PLACE")));
    }

    /// <summary>
    /// An empty nickname stands for a missing login. The back button must still work, as it is the
    /// only way out of the screen.
    /// </summary>
    [Fact]
    public void The_table_list_sends_no_requests_without_a_login()
    {
        Session.nickname = "";
        OpenTableList();
        Assert.Empty(SentCommands);
        ClickAndWait("top/back");
        Assert.Equal("Lobby", Scene);
    }
}

/*
 * Checks what the table list does around the search for a seat: how it reaches the bets, which bet
 * it proposes, what it tells the player and how it leaves. A test replaces answers of the practice
 * server, calls Open with the game, the gold, the path or the places still ahead, and presses
 * buttons. Messages and questions collect in Client.Panels.Said, and Act holds what accepting a
 * question would do. Times counts how often a command reached the server, which shows steps too
 * many or too few that the screen itself would hide.
 */
namespace Korval.Tests.TableList;

/// <summary>What the table list shows, asks and tells.</summary>
public sealed class ScreenTests : TableListFixture
{
    /// <summary>
    /// The path on the server wins over what the client believes: in the fifth row one place is
    /// said to be ahead, but he stands in the lobby, so both are entered. In the fourth, room 2
    /// serves as well as room 0, and nothing is entered.
    /// </summary>
    [Theory]
    [InlineData("1", 2, "Lobby", "1 0")]
    [InlineData("xito", 2, "Lobby", "xito 0")]
    [InlineData("1", 1, "Lobby.1", "0")]
    [InlineData("1", 1, "Lobby.1.2", "")] // he was sent away from his table, but not out of its room
    [InlineData("1", 1, "Lobby", "1 0")]
    [InlineData("1", 0, "Lobby.1.0", "")]
    public void The_way_to_the_bets_depends_on_where_the_player_is(string zone, int ahead, string path, string places)
    {
        List<string> entered = [];
        Client.Server.OnPlayerCommand("ENTER_CHILD_PLACE", (session, request) =>
        {
            entered.Add(request.ReadAsciiString());
            session.Reply("ENTER_CHILD_PLACE");
        });
        Open(zone, ahead: ahead, path: path);
        Assert.Equal(places, string.Join(' ', entered));
        Assert.Equal((1, 0), (Times("LIST_BET_AMT"), Session.table!.PlacesToEnter));
    }

    /// <summary>
    /// Left counts the steps up: from table 17 of xito it takes three, for table, room and game. A
    /// running match is never left, and if it belongs to the game being opened it does not hinder
    /// either.
    /// </summary>
    [Theory]
    [InlineData("Lobby", false, 0)]
    [InlineData("Lobby Thang7 Cho", false, 0)] // nobody here knows what that is
    [InlineData("Lobby xito 0", false, 2)]
    [InlineData("Lobby xito 0 17", false, 3)]
    [InlineData("Lobby xito 0 17", true, 0)]
    [InlineData("Lobby 1 0 17", true, 0)]
    [InlineData("", false, 0)] // never told
    public void Only_a_game_that_is_known_is_left_and_no_match_that_runs(string path, bool plays, int left)
    {
        Client.Server.OnPlayerCommand("GET_CURRENT_PATH", (session, _) =>
        {
            if (path.Length > 0)
            {
                // For the empty path no answer is sent at all. Otherwise each place is one row,
                // with its name as the second of three texts.
                session.Reply("GET_CURRENT_PATH", reply => reply.WriteList(path.Split(' '), static (row, place) => row.WriteAsciiString("").WriteAsciiString(place).WriteString("")));
            }
        });
        Client.Server.OnPlayerCommand("GET_TABLE_DATA_EX", (session, _) => Client.Server.Clock.After(3, () => session.Reply("GET_TABLE_DATA_EX", reply => // over a slow link
            reply.WriteByte(0).WriteByte(0).WriteByte(1).WriteBool(plays).WriteByte(0).WriteByte(0).WriteShort(0).WriteShort(0).WriteByte(0).WriteByte(0))));
        Open(ahead: 2);
        // One second more than the answer about the table needs, so that the decision has been
        // made.
        Client.Host.Advance(4);
        Assert.Equal(left, Times("ENTER_PARENT_PLACE"));
        // The list is barred only by a match that runs in another game than the one opened here.
        bool elsewhere = plays && path.Contains("xito", StringComparison.Ordinal);
        Assert.Equal(!elsewhere, Client.Host.Find("quick").Get<Button>().Usable);
        Assert.Equal(elsewhere ? ["Ván Xì Tố của bạn chưa kết thúc. Hãy vào lại game đó để chơi tiếp."] : [], Client.Panels.Said);
    }

    [Fact]
    public void A_refusal_on_the_way_to_the_bets_can_be_tried_again_from_there()
    {
        Refuse("LIST_BET_AMT");
        Open(ahead: 2);
        Assert.False(Client.Host.Find("quick").Get<Button>().Usable);
        Assert.False(Client.Host.Find("bottom/create").Get<Button>().Usable);

        Press("again");
        // One request for each of the two places, and none more on the second try: what has been
        // entered is not entered again.
        Assert.Equal(2, Times("ENTER_CHILD_PLACE"));
        // Puts him back in the lobby behind the client's back, so the next try has to look at the
        // real path and enter both places anew.
        Client.Link!.Session!.Path = "Lobby"; // that was why
        Grant();
        Press("again");
        Assert.Equal("Lobby.1.0", Client.Link.Session.Path);
        Press("quick");
        Assert.Equal("TLMN", Scene);
    }

    [Fact]
    public void More_bets_than_tables_a_short_list_and_no_bets_harm_nothing()
    {
        Client.Host.OddFrames = true;
        // The answer is a count, the amounts, and then as many marks, where 1 means open: 14
        // amounts and 14 marks make 28 numbers.
        int count = 14, sent = 28;
        Client.Server.OnPlayerCommand("LIST_BET_AMT", (session, _) => session.Reply("LIST_BET_AMT", reply =>
        {
            reply.WriteByte(count);
            for (int i = 0; i < sent; i++)
            {
                reply.WriteInt(i < count ? 100 * (i + 1) : 1);
            }
        }));
        Open(gold: 100_000_000);
        Press("bottom/create", wait: 1);
        // The gold pays for any bet, so the panel starts with the highest, 14 × 100. Its index 13
        // lies in room 13 / 4 = 3, counted from 0.
        Assert.Equal("1,400", TextOf("window/amount"));
        Press("window/create");
        Assert.Equal("Không tìm thấy phòng chơi này.", Client.Panels.Said.Single()); // the fourth, which this house does not have

        // The handler reads count and sent when it answers, so setting them changes the next
        // answer. Twelve amounts without marks are a list cut short, and zero means no bets; both
        // leave the button for another try.
        foreach ((int Count, int Sent) answer in ((int, int)[])[(12, 12), (0, 0)])
        {
            (count, sent) = answer;
            Open();
            Assert.True(Client.Host.Find("again").Get<Button>().AcceptsInput);
        }
    }

    /// <summary>
    /// The edge for 1,000 lies just above eight times the bet: 8,000 Gold still gives 500, and
    /// 8,008 gives 1,000. Chan starts at 100 however rich the player is.
    /// </summary>
    [Theory]
    [InlineData("1", 8_000, "500")]
    [InlineData("1", 8_008, "1,000")]
    [InlineData("xocdia", 1_400, "100")]
    [InlineData("1", 1_400, "100")]
    [InlineData("chan", 900_000_000, "100")]
    [InlineData("poker", 1_234_567, "1,000,000")]
    public void The_panel_starts_with_the_bet_that_suits_the_players_gold(string zone, long gold, string bet)
    {
        Open(zone, gold);
        Press("bottom/create", wait: 1);
        Assert.Equal(bet, TextOf("window/amount"));
        Press("window/close", wait: 1);
        Assert.False(Client.Host.Find("create panel").Active);
    }

    /// <summary>
    /// The quick way is more careful than the panel and wants 200 times the bet: 2,000,000 / 200 =
    /// 10,000, and one Gold less drops to 5,000. With 600 nothing meets that, and the lowest bet is
    /// proposed.
    /// </summary>
    [Theory]
    [InlineData(2_000_000, 10_000)]
    [InlineData(1_999_999, 5_000)]
    [InlineData(600, 100)]
    public void The_bet_that_is_proposed_lasts_for_an_evening(long gold, long bet)
    {
        Open(gold: gold);
        Press("quick");
        Assert.Equal(bet, Session.table!.Bet);
    }

    [Fact]
    public void Bets_that_the_house_has_closed_are_no_sign_of_poverty()
    {
        // Five amounts, then five marks: the first three bets are closed, 2,000 and 900,000 are
        // open.
        Client.Server.OnPlayerCommand("LIST_BET_AMT", static (session, _) => session.Reply("LIST_BET_AMT", static reply =>
            reply.WriteByte(5).WriteInt(100).WriteInt(500).WriteInt(1_500).WriteInt(2_000).WriteInt(900_000).WriteInt(0).WriteInt(0).WriteInt(0).WriteInt(1).WriteInt(1)));
        Open(gold: 200_000);
        Press("bet2");
        Assert.Equal("Mức cược này đang tạm đóng.", Client.Panels.Said.Single());
        Assert.Equal(["1,500", "2,000"], ((string[])["bet2", "bet3"]).Select(bet => TextOf(bet + "/amount")));
        Press("quick");
        // 200,000 Gold is just 100 times this bet, but it is the lowest that is open, so it is
        // proposed instead of a complaint about too little gold.
        Assert.Equal(2_000, Session.table!.Bet);
    }

    [Fact]
    public void Gold_counts_up_and_opens_bets()
    {
        Open(gold: -5);
        Assert.Equal("0", TextOf("gold/amount"));
        // The button looks disabled but still takes the click, because the click is what tells him
        // the reason.
        Assert.True(Client.Host.Find("bet5").Get<Button>().LooksDisabled);
        foreach (string way in (string[])["bet5", "bottom/create", "quick"])
        {
            Client.Host.Click(way);
        }

        Assert.Equal(["not enough: ", "not enough: ", "not enough: "], Client.Panels.Said); // there is no table that he can pay, and he hears why

        // More than an int can hold (2,147,483,647), so the amount has to stay a long all the way
        // to the label. Both the account on the server and the client's session get it.
        Client.Account!.Gold = 3_000_000_000;
        Session.UpdateBalance("chip", 3_000_000_000);
        Client.Host.Advance(0.3);
        // After 0.3 seconds the number is still on its way up; two seconds later it has arrived.
        Assert.NotEqual("3,000,000,000", TextOf("gold/amount"));
        Client.Host.Advance(2);
        Assert.Equal("3,000,000,000", TextOf("gold/amount"));
        Assert.False(Client.Host.Find("bet5").Get<Button>().LooksDisabled);
    }

    [Fact]
    public void Why_he_has_left_his_table_is_told_once()
    {
        Open();
        Session.table = Session.table! with { LeftForLackOfGold = true, LeavingMessage = "Bạn bị mời ra khỏi bàn." };
        ComeBack();
        // The lack of gold comes first, as a question, and accepting it leads to the recharge; the
        // server's words follow as a plain message.
        Assert.Equal(["? Bạn không đủ Gold để chơi. Vui lòng nạp thêm để chơi tiếp", "Bạn bị mời ra khỏi bàn."], Client.Panels.Said);
        Client.Panels.Act!();
        Assert.Equal("recharge", Client.Panels.Said[^1]);

        ComeBack();
        // Still three entries, the two messages and the recharge: the reasons are used up by the
        // first showing.
        Assert.Equal(3, Client.Panels.Said.Count);

        void ComeBack()
        {
            Client.Host.Engine.Scenes.Load(Scene);
            Client.Host.Advance(0.5);
        }
    }

    [Fact]
    public void An_invitation_leads_to_its_table_with_its_password()
    {
        Open();
        Invite();
        Assert.Contains("10,000 Gold", Client.Panels.Said.Single(), StringComparison.Ordinal);
        Client.Panels.Act!();
        Client.Host.Advance(0.5);
        // The invitation is for bet 4, thus room 4 / 4 = 1 and 10,000 Gold, and its password goes
        // along with the request for the seat.
        Assert.Equal(["Lobby.1.1.17 'lua' 1"], Entered);
        Assert.Equal(("TLMN", 10_000), (Scene, Session.table!.Bet));
    }

    [Fact]
    public void Invitations_at_a_bad_moment_are_dropped_and_one_left_open_leads_nowhere_from_the_lobby()
    {
        Open();
        Invite(level: 12);
        Invite(level: -1);
        Press("bottom/create", wait: 1);
        Invite();
        Press("window/close", wait: 1);
        Refuse("ENTER_SIBLING_PLACE");
        // After 0.2 seconds the search is still on, so the invitation that follows must add
        // nothing to the emptied list.
        Press("bet0", wait: 0.2);
        Client.Panels.Said.Clear();
        Invite();
        Assert.Empty(Client.Panels.Said);

        Client.Host.Advance(2);
        Invite();
        // Kept so that it can be accepted after he has left the list; by then it must not even
        // look at the table.
        Action accept = Client.Panels.Act!;
        Press("top/back");
        accept();
        Client.Host.Advance(0.5);
        Assert.Equal("Lobby", Scene);
        Assert.Empty(Looked);
    }

    [Fact]
    public void Back_climbs_to_the_lobby_once()
    {
        Open(ahead: 2);
        Client.Host.Click("top/back");
        Client.Host.Advance(0.5);
        Assert.Equal(("Lobby", "Lobby", 2), (Scene, Client.Link!.Session!.Path, Times("ENTER_PARENT_PLACE")));
    }

    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 1)] // it may still be granted
    public void Back_leaves_only_what_has_been_entered(bool refused, int steps)
    {
        // The handler either refuses or stays silent. Two places are ahead, but the second is not
        // asked for before the first is granted, so at most one has to be left.
        Client.Server.OnPlayerCommand("ENTER_CHILD_PLACE", (session, _) =>
        {
            if (refused)
            {
                throw new Korval.Practice.RefusedException("Không được.");
            }
        });
        Open(ahead: 2);
        Press("top/back");
        Assert.Equal(("Lobby", steps), (Scene, Times("ENTER_PARENT_PLACE")));
    }

    [Fact]
    public void Nobody_logged_in_finds_a_bare_screen_with_a_way_back()
    {
        // Set before Open, because the list sends its first commands on opening; without a name it
        // must send none.
        Session.nickname = "";
        Open();
        Assert.Empty(Asked);
        Press("top/back");
        Assert.Equal("Lobby", Scene);
    }
}

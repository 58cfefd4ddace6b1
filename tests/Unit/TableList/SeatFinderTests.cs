/*
 * Checks how a click on a bet, on quick play or in the create panel leads to a table, against a
 * practice server whose answers each test sets through the fixture. A search sends
 * ENTER_SIBLING_PLACE and then LIST_ZONE_TABLE. For a listed table it goes on with GET_TABLE_DATA
 * and ENTER_PLACE, and if no table can be entered it sends CREATE_RULE. The tests refuse, delay or
 * drop one of these requests and then check the scene, Session.table and the fixture's request
 * lists. A handler has to be in place before the click that triggers its request.
 */
using Korval.Practice;

namespace Korval.Tests.TableList;

/// <summary>Tests of finding a seat: the player selects a bet, then joins a table or creates one.</summary>
public sealed class SeatFinderTests : TableListFixture
{
    /// <summary>
    /// Only tables 17 and 20 qualify: 11 has 4 players on 4 seats, 12 is closed, and 13 and 18 have
    /// bets 4 and 6. Both must turn up within 12 searches, so picking the same table each time
    /// would fail too.
    /// </summary>
    [Fact]
    public void Selecting_a_bet_joins_a_table_with_a_free_seat()
    {
        Tables.AddRange([new(11, 5, 4), new(12, 5, 1, IsClosed: true), new(13, 4, 1), new(17, 5, 3), new(18, 6, 0), new(20, 5, 0)]);
        HashSet<string> enteredTables = [];
        for (int i = 0; i < 12; i++)
        {
            OpenTableList();
            ClickAndWait("bet5");
            Assert.Equal("TLMN", Scene);
            enteredTables.Add(EnteredTables[^1]);
        }

        // The set guarantees no order, so the paths are sorted before the comparison. Bet 5 is in
        // room 1, in line with the level / 4 that the invitation test in TableListNavigationTests
        // uses.
        Assert.Equal(["Lobby.1.1.17 '' 1", "Lobby.1.1.20 '' 1"], enteredTables.Order());
        // Number is taken from the actual table because either of the two may be the last one
        // entered. The multiplier 50 is the fixture's RaiseLimit, sent in the reply to
        // GET_TABLE_DATA.
        Assert.Equal(new(PlaceholderGames.GetCardGame("1")) { ServerPlacesToEnter = 0, Room = 1, Number = Session.table!.Number, Bet = 20_000, BetIndex = 5, MaxBetMultiplier = 50, ClientMode = 1 }, Session.table);
        Assert.Empty(CreatedTables);
    }

    /// <summary>
    /// The first string is the request sent after a click on a bet, the second the one sent from
    /// the create panel. The number before the colon is the bet index, followed by one more byte
    /// and the name=value pairs. For chan the panel sends nothing after the bet, hence the bare
    /// "2:".
    /// </summary>
    [Theory]
    [InlineData("0", "2: 3 formattedName= password= maxNumberOfSlot=4", "2: 3 formattedName= password= maxNumberOfSlot=4")]
    [InlineData("1", "2: 3 formattedName= password= maxNumberOfSlot=4", "2: 3 formattedName= password= maxNumberOfSlot=2")]
    [InlineData("xocdia", "2: 1 = =", "2: 1 = =")]
    [InlineData("maubinh", "2: 3 formattedName= password= maxNumberOfSlot=4", "2: 3 formattedName= password= maxNumberOfSlot=4")]
    [InlineData("xito", "2: 3 formattedName= maxBet=10 password=", "2: 3 formattedName= maxBet=500 password=")]
    [InlineData("blackjack", "2: 2 formattedName= password=", "2: 2 formattedName= password=")]
    [InlineData("chan", "2: 4 formattedName= password= pigType=1 restriction=0", "2:")]
    [InlineData("poker", "2: 3 formattedName= maxBet=10 password=", "2: 3 formattedName= maxBet=500 password=")]
    public void A_new_table_is_created_with_the_options_of_its_game(string zone, string defaultOptions, string selectedOptions)
    {
        // The server lists no tables here, so the click on the bet ends in CREATE_RULE with the
        // default options.
        OpenTableList(zone);
        ClickAndWait("bet2");

        OpenTableList(zone);
        ClickAndWait("bottom/create", seconds: 1);
        SelectBet(level: 2);
        if (zone == "1")
        {
            ClickAndWait("seats"); // a click anywhere in the row changes the switch
        }
        else if (zone is "xito" or "poker")
        {
            // One click on "less" takes maxBet from 10 to 500, which is also the MaxBetMultiplier
            // expected below.
            ClickAndWait("maximum/less");
        }

        ClickAndWait("window/create");
        Assert.Equal([defaultOptions, selectedOptions], CreatedTables);
        Assert.Equal(new(PlaceholderGames.GetCardGame(zone)) { ServerPlacesToEnter = 0, Number = "25", Bet = 1_000, BetIndex = 2, MaxBetMultiplier = zone is "xito" or "poker" ? 500 : 0, Seats = zone == "1" ? 2 : PlaceholderGames.GetCardGame(zone).Seats }, Session.table);
        Assert.Equal(PlaceholderGames.GetCardGame(zone).Scene, Scene);
        // The reply to CREATE_RULE is enough to open the table, so no ENTER_PLACE may follow it.
        Assert.Empty(EnteredTables);
    }

    /// <summary>
    /// Clicks towards the level one step at a time. The loop ends only when the slider equals the
    /// level, so the create panel must be open and the level must be one the slider can reach.
    /// </summary>
    private void SelectBet(int level)
    {
        Slider slider = Client.Host.Find("window/slider").Get<Slider>();
        while (slider.Value != level)
        {
            ClickAndWait(slider.Value > level ? "window/less" : "window/more", seconds: 0);
        }
    }

    /// <summary>
    /// Assert.Single fails without a message as well as with two, so the refusal must be reported,
    /// and only by one part of the client.
    /// </summary>
    [Fact]
    public void A_refusal_for_lack_of_chips_shows_only_one_message()
    {
        Client.Server.OnPlayerCommand("ENTER_SIBLING_PLACE", static (_, _) => throw new RefusedException("Bạn không đủ chip để vào bàn."));
        OpenTableList();
        ClickAndWait("bet5");
        Assert.Single(Client.Panels.ShownTexts);
    }

    /// <summary>
    /// With no tables listed, a search consists of exactly these three kinds of request, so each
    /// step of it is refused once.
    /// </summary>
    [Theory]
    [InlineData("ENTER_SIBLING_PLACE")]
    [InlineData("LIST_ZONE_TABLE")]
    [InlineData("CREATE_RULE")]
    public void The_player_can_select_a_bet_again_after_a_refusal(string refusedCommand)
    {
        OpenTableList();
        RefuseCommand(refusedCommand);
        // The wait outlasts the short time after a refusal in which the list is still busy. With a
        // shorter one the second click could come too early.
        ClickAndWait("bet5", seconds: 2.1);
        Assert.Equal(["Hệ thống đang bận, vui lòng thử lại."], Client.Panels.ShownTexts);
        Assert.Equal("TableList", Scene);

        AcceptAllCommands();
        ClickAndWait("bet5");
        Assert.Equal("TLMN", Scene);
    }

    /// <summary>
    /// The panel meets two kinds of failure in a row, a refused request and a reply without a table
    /// number. The third click on the same button must still work, which shows that neither failure
    /// has closed or blocked the panel.
    /// </summary>
    [Fact]
    public void The_create_table_panel_stays_open_after_a_refusal()
    {
        OpenTableList();
        RefuseCommand("CREATE_RULE");
        ClickAndWait("bottom/create", seconds: 1);
        ClickAndWait("window/create", seconds: 2.1);
        AcceptAllCommands();
        NewTableNumber = ""; // an empty table number is treated as a refusal
        ClickAndWait("window/create", seconds: 2.1);
        NewTableNumber = "25";
        ClickAndWait("window/create");
        Assert.Equal("TLMN", Scene);
    }

    /// <summary>
    /// Both tables have free seats, so each is tried once and refused, which gives the count of 2.
    /// The search then creates a table without a message, because the player still gets a seat.
    /// </summary>
    [Theory]
    [InlineData("GET_TABLE_DATA")]
    [InlineData("ENTER_PLACE")]
    public void A_new_table_is_created_if_all_existing_tables_refuse_the_player(string refusedCommand)
    {
        Tables.AddRange([new(17, 5, 1), new(18, 5, 1)]);
        RefuseCommand(refusedCommand);
        OpenTableList();
        ClickAndWait("bet5");
        Assert.Equal((2, 1, "TLMN"), (CountRequests(refusedCommand), CreatedTables.Count, Scene));
        Assert.Empty(Client.Panels.ShownTexts);
    }

    /// <summary>
    /// ENTER_PLACE is refused throughout, so the player can only end up at the created table 25.
    /// With 2,000 gold the server also refuses to create a table for bet 5, so a later attempt has
    /// to turn to another bet instead of repeating the interrupted one.
    /// </summary>
    [Theory]
    [InlineData(true, 1_000_000)] // other players have taken the seat
    [InlineData(true, 2_000)] // the match has cost the player so much that they cannot afford the bet
    [InlineData(false, 2_000)] // the table has been closed because all players have left
    public void A_disconnected_player_gets_another_table_if_rejoining_fails(bool doesTableExist, long gold)
    {
        const int BetIndex = 5;
        Tables.AddRange(doesTableExist ? [new(17, BetIndex, 2, SeatCount: 2)] : []);
        Client.Server.OnPlayerCommand("ENTER_PLACE", static (_, _) => throw new RefusedException("Không vào được."));
        Client.Server.OnPlayerCommand("CREATE_RULE", (session, request) =>
        {
            // The first byte of CREATE_RULE is the bet index. This handler replaces the fixture's,
            // so CreatedTables stays empty in this test.
            if (request.ReadByte() == BetIndex && gold < 1_000_000)
            {
                throw new RefusedException("Không đủ Gold.");
            }

            session.Reply("CREATE_RULE", static reply => reply.WriteAsciiString("25"));
        });
        Session.LastDisconnectedTable = new(Session.nickname, PlaceholderGames.GetCardGame("1").ServerKey, BetIndex, "17", Client.Host.Engine.LocalTime);
        OpenTableList(gold: gold);
        // A failed attempt may leave the player at the list, so quick play is clicked up to three
        // times, as a player would do. The loop stops as soon as the scene changes.
        for (int attempts = 0; attempts < 3 && Scene == "TableList"; attempts++)
        {
            ClickAndWait("bottom/quick", seconds: 3);
        }

        Assert.Equal(("TLMN", "25"), (Scene, Session.table!.Number));
    }

    /// <summary>
    /// After 3 minutes the interrupted bet 5 is still suggested. After 6 minutes the balance
    /// decides again, and the default 1,000,000 gold leads to bet 3. No table 17 exists here, so
    /// only the bet is tested.
    /// </summary>
    [Theory]
    [InlineData(3, 5)]
    [InlineData(6, 3)]
    public void The_table_list_suggests_the_bet_of_a_recently_interrupted_match(int minutesSinceDisconnect, int expectedBetIndex)
    {
        Session.LastDisconnectedTable = new(Session.nickname, PlaceholderGames.GetCardGame("1").ServerKey, 5, "17", Client.Host.Engine.LocalTime.AddMinutes(-minutesSinceDisconnect));
        OpenTableList();
        ClickAndWait("bottom/quick");
        Assert.Equal(expectedBetIndex, Session.table!.BetIndex);
    }

    /// <summary>
    /// The server still counts the disconnected player, so their table appears to be full. Other tables have free seats.
    /// </summary>
    [Theory]
    [InlineData(2)]
    [InlineData(4)]
    public void A_disconnected_player_can_rejoin_a_full_table(int seats)
    {
        const int BetIndex = 5;
        // Creates tables 11 to 18, of which only 17 is full. The seven others would accept the
        // player, so a normal search would end at the wrong table.
        Tables.AddRange([.. Enumerable.Range(11, 8).Select(id => id == 17 ? new ServerTable(id, BetIndex, seats, SeatCount: seats) : new(id, BetIndex, 1))]);
        Session.LastDisconnectedTable = new(Session.nickname, PlaceholderGames.GetCardGame("1").ServerKey, BetIndex, "17", Client.Host.Engine.LocalTime);
        OpenTableList();
        // The first attempt is refused to show that a failure does not make the client forget
        // table 17. The second click must still lead there.
        RefuseCommand("ENTER_PLACE");
        ClickAndWait("bottom/quick", seconds: 3);
        AcceptAllCommands();
        ClickAndWait("bottom/quick");
        Assert.Equal(("TLMN", "17"), (Scene, Session.table!.Number));
    }

    /// <summary>
    /// The table list carries the number of players but not of seats, so table 17 with 2 players
    /// looks like one with room for more. Only GET_TABLE_DATA reveals that it has 2 seats. Five
    /// searches make it likely that 17 is tried first at least once.
    /// </summary>
    [Fact]
    public void The_search_for_a_seat_skips_full_two_player_tables()
    {
        Tables.AddRange([new(17, 5, 2, SeatCount: 2), new(18, 5, 1, SeatCount: 2)]);
        for (int i = 0; i < 5; i++)
        {
            OpenTableList();
            ClickAndWait("bet5");
            Assert.Equal(("18", 2), (Session.table!.Number, Session.table.Seats));
        }
    }

    [Fact]
    public void A_slow_search_for_a_table_is_not_interrupted()
    {
        // The reply takes six seconds.
        Client.Server.OnPlayerCommand("LIST_ZONE_TABLE", (session, _) => Client.Server.Clock.After(6, () => session.Reply("LIST_ZONE_TABLE", static reply => reply.WriteInt(0))));
        OpenTableList();
        ClickAndWait("bet5", seconds: 5);
        // Five seconds into the search the bet buttons are still blocked, which Click reports by
        // throwing. After two more seconds the reply has arrived, and the single
        // ENTER_SIBLING_PLACE proves that the search was not restarted.
        Assert.Throws<InvalidOperationException>(() => Client.Host.Click("bet5"));
        Client.Host.Advance(2);
        Assert.Equal(("TLMN", 1), (Scene, CountRequests("ENTER_SIBLING_PLACE")));
    }

    /// <summary>
    /// Waiting for the list of tables ends within 11 seconds, but not within the 6 seconds of the
    /// test above. Each of the two clicks therefore starts its own search.
    /// </summary>
    [Fact]
    public void The_player_can_select_another_bet_after_a_timeout()
    {
        Client.Server.OnPlayerCommand("LIST_ZONE_TABLE", static (_, _) => { }); // the server never replies
        OpenTableList();
        ClickAndWait("bet5", seconds: 11);
        ClickAndWait("bet6", seconds: 11);
        Assert.Equal(2, CountRequests("ENTER_SIBLING_PLACE"));

        Client.Server.OnPlayerCommand("LIST_ZONE_TABLE", static (session, _) => session.Reply("LIST_ZONE_TABLE", static reply => reply.WriteInt(0)));
        // Waiting for CREATE_RULE is different: even after 30 seconds no other bet can be
        // selected, and only the back button works. The server may have seated the player by then,
        // so three places are left: the table, the room and the game.
        Client.Server.OnPlayerCommand("CREATE_RULE", static (_, _) => { });
        ClickAndWait("quick", seconds: 30);
        Assert.Throws<InvalidOperationException>(() => Client.Host.Click("bet5"));
        ClickAndWait("top/back");
        Assert.Equal(("Lobby", 3), (Scene, CountRequests("ENTER_PARENT_PLACE")));
    }

    [Theory]
    [InlineData("LIST_ZONE_TABLE")]
    [InlineData("ENTER_PLACE")]
    public void A_late_reply_is_ignored_after_the_player_has_selected_another_bet(string lateCommand)
    {
        // The replies are kept as delegates so that the test decides when each one arrives. Until
        // a request comes in, they do nothing.
        Action sendLateReply = static () => { }, sendEnterReply = static () => { };
        Client.Server.OnPlayerCommand(lateCommand, (session, _) => sendLateReply = () => session.Reply(lateCommand, lateCommand == "ENTER_PLACE" ? null : static reply =>
            reply.WriteInt(1).WriteShort(17).WriteString("Bàn").WriteByte(0).WriteByte(4).WriteByte(1).WriteByte(0).WriteBool(false)));
        OpenTableList();
        if (lateCommand == "ENTER_PLACE")
        {
            Invite(level: 4);
            Client.Panels.ConfirmLastQuestion!();
            // Entering a table is given up later than listing tables, so this case waits 61
            // seconds instead of 11.
            Client.Host.Advance(61);
        }
        else
        {
            ClickAndWait("bet4", seconds: 11);
        }

        // The new search is held at its first step, so the late reply arrives while a request is
        // open. The list must not take it for an answer to the new search.
        Client.Server.OnPlayerCommand("ENTER_SIBLING_PLACE", (session, _) => sendEnterReply = () => session.Reply("ENTER_SIBLING_PLACE"));
        ClickAndWait("bet5");
        sendLateReply();
        Client.Host.Advance(1);
        Assert.Equal("TableList", Scene);
        Client.Server.OnPlayerCommand("LIST_ZONE_TABLE", static (session, _) => session.Reply("LIST_ZONE_TABLE", static reply => reply.WriteInt(0)));
        sendEnterReply();
        Client.Host.Advance(1);
        // A bet of 20,000 belongs to bet 5. The abandoned bet 4 would have given 10,000.
        Assert.Equal(("TLMN", 20_000), (Scene, Session.table!.Bet));
        Assert.Empty(EnteredTables);
    }

    /// <summary>
    /// ENTER_PLACE is still unanswered when the player goes back, so the client leaves three places
    /// in case the server has granted the seat. The late reply must not open the table.
    /// </summary>
    [Fact]
    public void A_late_reply_does_not_take_the_player_out_of_the_lobby()
    {
        Action sendLateReply = static () => { };
        Client.Server.OnPlayerCommand("ENTER_PLACE", (session, _) => sendLateReply = () => session.Reply("ENTER_PLACE"));
        Tables.Add(new(17, 5, 1));
        OpenTableList();
        ClickAndWait("bet5");
        ClickAndWait("top/back");
        sendLateReply();
        Client.Host.Advance(1);
        Assert.Equal(("Lobby", 3), (Scene, CountRequests("ENTER_PARENT_PLACE")));
    }

    /// <summary>The table list still receives replies until the end of the frame in which the player leaves it.</summary>
    [Theory]
    [InlineData("GET_TABLE_DATA", 2)]
    [InlineData("ENTER_PLACE", 3)]
    public void A_reply_is_ignored_if_the_player_leaves_in_the_same_frame(string command, int leaveCount)
    {
        Action sendReply = static () => { };
        Client.Server.OnPlayerCommand(command, (session, _) => sendReply = () => session.Reply(command, static reply => reply.WriteAsciiString("").WriteByte(0).WriteByte(0)));
        Tables.Add(new(17, 5, 1));
        OpenTableList();
        ClickAndWait("bet5");
        // No time passes between the reply and the key press, so both are handled in the same
        // frame. ENTER_PARENT_PLACE must remain the last command, as a reply to GET_TABLE_DATA
        // that was still used could send ENTER_PLACE after it.
        sendReply();
        Client.Host.PressKey(Key.Escape);
        Client.Host.Advance(1);
        Assert.Equal(("Lobby", leaveCount), (Scene, CountRequests("ENTER_PARENT_PLACE")));
        Assert.Equal("ENTER_PARENT_PLACE", SentCommands[^1]);
    }

    /// <summary>
    /// CREATE_RULE gets no reply, so the create button can only accept input again because the lost
    /// connection has ended the wait.
    /// </summary>
    [Fact]
    public void A_lost_connection_ends_the_search_for_a_table()
    {
        Client.Server.OnPlayerCommand("CREATE_RULE", static (_, _) => { });
        OpenTableList();
        ClickAndWait("bottom/create", seconds: 1);
        ClickAndWait("window/create");
        Client.BreakConnection();
        Client.Host.Advance(2);
        Assert.True(Client.Panels.IsDisconnectPanelShown);
        Assert.True(Client.Host.Find("window/create").Get<Button>().AcceptsInput);
    }

    /// <summary>
    /// The limit is sent as text and may not be a number. It then counts as 0, and the player still
    /// gets the seat.
    /// </summary>
    [Fact]
    public void An_invalid_raise_limit_is_ignored()
    {
        Tables.Add(new(17, 5, 1));
        RaiseLimit = "nhiều";
        OpenTableList();
        ClickAndWait("bet5");
        Assert.Equal(("TLMN", 0), (Scene, Session.table!.MaxBetMultiplier));
    }
}

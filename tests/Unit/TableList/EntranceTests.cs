/*
 * Presses the buttons of the table list against a practice server and checks at which table, bet
 * and room the player ends. A test prepares the server first, by filling Tables, by Refuse, or by
 * OnPlayerCommand with an answer of its own, and then calls Open, Press and reads Scene,
 * Session.table and what the server was asked. Where the moment of an answer matters, the handler
 * stores the reply in a delegate and the test calls it later, so that it arrives exactly between
 * two steps. With no table in the list, a search ends in CREATE_RULE, and the table number 25
 * marks a new table.
 */
using Korval.Practice;

namespace Korval.Tests.TableList;

/// <summary>From a bet to a seat, at a table that is there or at a new one.</summary>
public sealed class EntranceTests : TableListFixture
{
    [Fact]
    public void A_bet_leads_to_any_table_with_a_free_seat()
    {
        // Just 17 and 20 fit: 11 has its four players, 12 is closed, 13 and 18 lie at bets 4 and
        // 6. An empty table is as good as one with three players.
        Tables.AddRange([new(11, 5, 4), new(12, 5, 1, Closed: true), new(13, 4, 1), new(17, 5, 3), new(18, 6, 0), new(20, 5, 0)]);
        HashSet<string> entered = [];
        // Both tables have to turn up within twelve searches. Were the pick an even toss between
        // the two, one of them would be missed about once in 2,048 runs.
        for (int i = 0; i < 12; i++)
        {
            Open();
            Press("bet5");
            Assert.Equal("TLMN", Scene);
            entered.Add(Entered[^1]);
        }

        // Sorted, because a set keeps no order. An entry is the path, the password in quotes and a
        // last byte; bet 5 lies in room 5 / 4 = 1, hence Lobby.1.1.
        Assert.Equal(["Lobby.1.1.17 '' 1", "Lobby.1.1.20 '' 1"], entered.Order());
        // Number is taken from the actual table, as the last search may have ended at either one;
        // the other values have to match exactly.
        Assert.Equal(new(BlankGames.Of("1")) { PlacesToEnter = 0, Room = 1, Number = Session.table!.Number, Bet = 20_000, BetIndex = 5, BetLimitInBets = 50, ClientMode = 1 }, Session.table);
        Assert.Empty(Created);
    }

    /// <summary>
    /// The first text is what a press on bet2 orders, the second what the panel orders after a
    /// change, both with level 2 before the colon. For chan the panel sends the level alone, while
    /// the quick way adds four pairs.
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
    public void A_new_table_is_ordered_as_each_game_wants_it(string zone, string quick, string chosen)
    {
        Open(zone);
        Press("bet2");

        Open(zone);
        Press("bottom/create", wait: 1);
        Choose(level: 2);
        if (zone == "1")
        {
            Press("seats"); // the whole row switches
        }
        else if (zone is "xito" or "poker")
        {
            // One step down brings the maximum to 500, while the order by bet2 carries 10.
            Press("maximum/less");
        }

        Press("window/create");
        // Opening the list again does not empty Created, so both orders stand here in the order of
        // the presses.
        Assert.Equal([quick, chosen], Created);
        Assert.Equal(new(BlankGames.Of(zone)) { PlacesToEnter = 0, Number = "25", Bet = 1_000, BetIndex = 2, BetLimitInBets = zone is "xito" or "poker" ? 500 : 0, Seats = zone == "1" ? 2 : BlankGames.Of(zone).Seats }, Session.table);
        Assert.Equal(BlankGames.Of(zone).Scene, Scene);
        Assert.Empty(Entered);
    }

    private void Choose(int level)
    {
        // Walks the slider one button press at a time, without letting time pass. The loop has no
        // limit of its own, so the level has to be one that the slider can reach exactly.
        Slider slider = Client.Host.Find("window/slider").Get<Slider>();
        while (slider.Value != level)
        {
            Press(slider.Value > level ? "window/less" : "window/more", wait: 0);
        }
    }

    [Fact]
    public void No_refusal_on_the_way_passes_for_that_of_an_invitation_to_the_table_before()
    {
        // The refusal comes at the step into the room, before any table is asked for, though its
        // words speak of too little chip for a table. What counts below is that one message
        // appears, whatever it says.
        Client.Server.OnPlayerCommand("ENTER_SIBLING_PLACE", static (_, _) => throw new RefusedException("Bạn không đủ chip để vào bàn."));
        Open();
        Press("bet5");
        Assert.Single(Client.Panels.Said);
    }

    /// <summary>
    /// Each row breaks the search off at another depth. Tables stays empty, otherwise the search
    /// would not get as far as CREATE_RULE.
    /// </summary>
    [Theory]
    [InlineData("ENTER_SIBLING_PLACE")]
    [InlineData("LIST_ZONE_TABLE")]
    [InlineData("CREATE_RULE")]
    public void A_refusal_on_the_way_is_told_and_gives_the_screen_back(string step)
    {
        Open();
        Refuse(step);
        Press("bet5", wait: 2.1);
        Assert.Equal(["Hệ thống đang bận, vui lòng thử lại."], Client.Panels.Said);
        Assert.Equal("TableList", Scene);

        // The same button has to work again at once, which shows that the failed search has let go
        // of the screen.
        Grant();
        Press("bet5");
        Assert.Equal("TLMN", Scene);
    }

    [Fact]
    public void A_refused_new_table_leaves_the_panel_open_for_another_try()
    {
        Open();
        Refuse("CREATE_RULE");
        // The panel is opened this one time and its button pressed three times: refused, answered
        // without a number, answered with 25. Had it closed after a failure, the next press would
        // find no button.
        Press("bottom/create", wait: 1);
        Press("window/create", wait: 2.1);
        Grant();
        NewTable = ""; // an answer without a table leads nowhere either
        Press("window/create", wait: 2.1);
        NewTable = "25";
        Press("window/create");
        Assert.Equal("TLMN", Scene);
    }

    [Theory]
    [InlineData("GET_TABLE_DATA")]
    [InlineData("ENTER_PLACE")]
    public void Whose_seat_is_gone_gets_one_at_the_next_table_and_at_last_at_a_new_one(string step)
    {
        Tables.AddRange([new(17, 5, 1), new(18, 5, 1)]);
        Refuse(step);
        Open();
        Press("bet5");
        // The step is asked twice, once for each listed table, and then one new table is ordered.
        // A lost seat is passed over in silence, unlike a refusal that ends the search.
        Assert.Equal((2, 1, "TLMN"), (Times(step), Created.Count, Scene));
        Assert.Empty(Client.Panels.Said);
    }

    [Theory]
    [InlineData(true, 1_000_000)] // others have his seat
    [InlineData(true, 2_000)] // the match has cost him too much for that bet
    [InlineData(false, 2_000)] // and all have left
    public void Whose_link_was_cut_finds_another_table_when_his_own_does_not_take_him_back(bool isThere, long gold)
    {
        const int Cut = 5;
        // His own table is listed with two of two seats taken, or is not listed at all.
        Tables.AddRange(isThere ? [new(17, Cut, 2, Size: 2)] : []);
        Client.Server.OnPlayerCommand("ENTER_PLACE", static (_, _) => throw new RefusedException("Không vào được."));
        Client.Server.OnPlayerCommand("CREATE_RULE", (session, request) =>
        {
            // The first byte of the order is the bet level. With 2,000 Gold the server refuses a
            // new table at level 5, so that the search has to come down to another bet; with
            // 1,000,000 it grants it.
            if (request.ReadByte() == Cut && gold < 1_000_000)
            {
                throw new RefusedException("Không đủ Gold.");
            }

            session.Reply("CREATE_RULE", static reply => reply.WriteAsciiString("25"));
        });
        Session.LastDisconnectedTable = new(Session.nickname, BlankGames.Of("1").ServerKey, Cut, "17", Client.Host.Engine.LocalTime);
        Open(gold: gold);
        // Up to three presses are allowed, since the first may be spent on the table that does not
        // take him back. The loop stops as soon as the scene has changed.
        for (int tries = 0; tries < 3 && Scene == "TableList"; tries++)
        {
            Press("bottom/quick", wait: 3);
        }

        // Number 25 proves a new table; his old one would be 17.
        Assert.Equal(("TLMN", "25"), (Scene, Session.table!.Number));
    }

    /// <summary>
    /// Three minutes after the cut its bet 5 is proposed, after six the 3 that suits his gold. The
    /// limit lies in between, and these rows do not fix it more closely.
    /// </summary>
    [Theory]
    [InlineData(3, 5)]
    [InlineData(6, 3)]
    public void The_bet_at_which_his_link_was_cut_is_proposed_as_long_as_his_cards_can_lie_there(int minutes, int level)
    {
        Session.LastDisconnectedTable = new(Session.nickname, BlankGames.Of("1").ServerKey, 5, "17", Client.Host.Engine.LocalTime.AddMinutes(-minutes));
        Open();
        Press("bottom/quick");
        Assert.Equal(level, Session.table!.BetIndex);
    }

    /// <summary>His own seat is told as taken, and others play for the same bet.</summary>
    [Theory]
    [InlineData(2)]
    [InlineData(4)]
    public void Whose_link_was_cut_at_a_full_table_gets_back_there_at_the_second_try(int seats)
    {
        const int Cut = 5;
        // Numbers 11 to 18, all at the same bet: 17 is full, and the seven others have one player
        // each and would attract an ordinary search.
        Tables.AddRange([.. Enumerable.Range(11, 8).Select(id => id == 17 ? new ServerTable(id, Cut, seats, Size: seats) : new(id, Cut, 1))]);
        Session.LastDisconnectedTable = new(Session.nickname, BlankGames.Of("1").ServerKey, Cut, "17", Client.Host.Engine.LocalTime);
        Open();
        Refuse("ENTER_PLACE");
        Press("bottom/quick", wait: 3);
        // From here the server would let him in anywhere, so reaching 17 shows that the failed
        // first try has not made the client forget his table, nor its being full in the list.
        Grant();
        Press("bottom/quick");
        Assert.Equal(("TLMN", "17"), (Scene, Session.table!.Number));
    }

    [Fact]
    public void A_table_for_two_is_full_with_two()
    {
        // Both tables have two seats: two players fill 17, while 18 has one seat left. Were four
        // seats assumed, 17 would look free.
        Tables.AddRange([new(17, 5, 2, Size: 2), new(18, 5, 1, Size: 2)]);
        // Repeated, because a single search could hit 18 by luck.
        for (int i = 0; i < 5; i++)
        {
            Open();
            Press("bet5");
            Assert.Equal(("18", 2), (Session.table!.Number, Session.table.Seats));
        }
    }

    [Fact]
    public void On_a_slow_link_one_search_goes_on_until_it_arrives()
    {
        // The empty list comes six seconds after the question: at five the search still runs and
        // the button throws, at seven a new table has been found. The single ENTER_SIBLING_PLACE
        // shows that the search was not begun a second time.
        Client.Server.OnPlayerCommand("LIST_ZONE_TABLE", (session, _) => Client.Server.Clock.After(6, () => session.Reply("LIST_ZONE_TABLE", static reply => reply.WriteInt(0))));
        Open();
        Press("bet5", wait: 5);
        Assert.Throws<InvalidOperationException>(() => Client.Host.Click("bet5"));
        Client.Host.Advance(2);
        Assert.Equal(("TLMN", 1), (Scene, Times("ENTER_SIBLING_PLACE")));
    }

    [Fact]
    public void Who_gets_no_answer_may_choose_anew_unless_a_seat_is_on_its_way()
    {
        Client.Server.OnPlayerCommand("LIST_ZONE_TABLE", static (_, _) => { }); // never answers
        Open();
        // Eleven seconds are enough for an unanswered list to be given up, so bet6 can be pressed
        // and starts the second search.
        Press("bet5", wait: 11);
        Press("bet6", wait: 11);
        Assert.Equal(2, Times("ENTER_SIBLING_PLACE"));

        Client.Server.OnPlayerCommand("LIST_ZONE_TABLE", static (session, _) => session.Reply("LIST_ZONE_TABLE", static reply => reply.WriteInt(0)));
        // Now the search gets past the list and waits for a new table. That may still be granted,
        // so even after 30 seconds no other bet can be chosen, and going back is the way out.
        Client.Server.OnPlayerCommand("CREATE_RULE", static (_, _) => { });
        Press("quick", wait: 30);
        Assert.Throws<InvalidOperationException>(() => Client.Host.Click("bet5"));
        Press("top/back");
        // Three steps up, not two: besides room and game, the table that may have been granted is
        // left as well.
        Assert.Equal(("Lobby", 3), (Scene, Times("ENTER_PARENT_PLACE")));
    }

    [Theory]
    [InlineData("LIST_ZONE_TABLE")]
    [InlineData("ENTER_PLACE")]
    public void A_late_answer_seats_nobody_at_a_bet_that_he_has_given_up(string step)
    {
        Action late = static () => { }, enter = static () => { };
        // Keeps the answer back until late is called. For the list it names one table, 17, which
        // would be worth entering if the client still cared.
        Client.Server.OnPlayerCommand(step, (session, _) => late = () => session.Reply(step, step == "ENTER_PLACE" ? null : static reply =>
            reply.WriteInt(1).WriteShort(17).WriteString("Bàn").WriteByte(0).WriteByte(4).WriteByte(1).WriteByte(0).WriteBool(false)));
        Open();
        if (step == "ENTER_PLACE")
        {
            Invite(level: 4);
            Client.Panels.Act!();
            // A seat that has been asked for holds the screen much longer than a list does: 61
            // seconds pass here, against 11 in the other branch.
            Client.Host.Advance(61);
        }
        else
        {
            Press("bet4", wait: 11);
        }

        // The new search is held at its first step, so that the old answer arrives while the
        // client is busy with bet5 and could mistake it for its own.
        Client.Server.OnPlayerCommand("ENTER_SIBLING_PLACE", (session, _) => enter = () => session.Reply("ENTER_SIBLING_PLACE"));
        Press("bet5");
        late();
        Client.Host.Advance(1);
        Assert.Equal("TableList", Scene);
        Client.Server.OnPlayerCommand("LIST_ZONE_TABLE", static (session, _) => session.Reply("LIST_ZONE_TABLE", static reply => reply.WriteInt(0)));
        enter();
        Client.Host.Advance(1);
        // 20,000 is bet 5; a seat from the abandoned search would show the 10,000 of bet 4.
        Assert.Equal(("TLMN", 20_000), (Scene, Session.table!.Bet));
        Assert.Empty(Entered);
    }

    [Fact]
    public void Who_has_gone_back_to_the_lobby_stays_there_though_a_seat_is_given_to_him()
    {
        Action late = static () => { };
        Client.Server.OnPlayerCommand("ENTER_PLACE", (session, _) => late = () => session.Reply("ENTER_PLACE"));
        Tables.Add(new(17, 5, 1));
        Open();
        Press("bet5");
        Press("top/back");
        late();
        Client.Host.Advance(1);
        // The third step gives back the seat that was asked for before he left.
        Assert.Equal(("Lobby", 3), (Scene, Times("ENTER_PARENT_PLACE")));
    }

    /// <summary>The list hears answers until the frame ends.</summary>
    [Theory]
    [InlineData("GET_TABLE_DATA", 2)]
    [InlineData("ENTER_PLACE", 3)]
    public void Whoever_goes_back_takes_no_seat_though_the_answer_comes_in_the_same_frame(string step, int places)
    {
        Action answer = static () => { };
        Client.Server.OnPlayerCommand(step, (session, _) => answer = () => session.Reply(step, static reply => reply.WriteAsciiString("").WriteByte(0).WriteByte(0)));
        Tables.Add(new(17, 5, 1));
        Open();
        Press("bet5");
        // No time is advanced between the answer and the key, so the answer is there when he
        // leaves. After GET_TABLE_DATA no seat has been asked for and two steps are enough; after
        // ENTER_PLACE it takes three.
        answer();
        Client.Host.PressKey(Key.Escape);
        Client.Host.Advance(1);
        Assert.Equal(("Lobby", places), (Scene, Times("ENTER_PARENT_PLACE")));
        // The last command is a step up, so no request for a seat has slipped out after it.
        Assert.Equal("ENTER_PARENT_PLACE", Asked[^1]);
    }

    [Fact]
    public void A_cut_link_ends_the_search()
    {
        Client.Server.OnPlayerCommand("CREATE_RULE", static (_, _) => { });
        Open();
        Press("bottom/create", wait: 1);
        Press("window/create");
        Client.Cut();
        Client.Host.Advance(2);
        Assert.True(Client.Panels.Disconnected);
        // An unanswered order would hold the button for more than 30 seconds; the cut frees it
        // within two.
        Assert.True(Client.Host.Find("window/create").Get<Button>().AcceptsInput);
    }

    [Fact]
    public void A_maximum_that_is_no_number_costs_only_itself()
    {
        Tables.Add(new(17, 5, 1));
        // The text is no number, so the limit becomes 0 instead of 50, and the seat is taken all
        // the same.
        Maximum = "nhiều";
        Open();
        Press("bet5");
        Assert.Equal(("TLMN", 0), (Scene, Session.table!.BetLimitInBets));
    }
}

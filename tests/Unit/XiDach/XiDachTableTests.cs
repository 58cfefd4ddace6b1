/*
 * Checks the client's table while a script plays the server: tests send events and clicks, advance
 * the host's time and read what the nodes show. Open has to come first, because it logs in,
 * creates the script and opens the table; Deal then starts a match with fixed bets. Requests from
 * the buttons end up in sentActions. The helpers find nodes by seat number, where seat 0 is the
 * player's own. With the default arguments, seats and slots have the same numbers, slot 3 is the
 * dealer and slot 5 is empty.
 */
using Korval.CardTable;
using Korval.Games.XiDach;

namespace Korval.Tests.XiDach;

/// <summary>The client's table with scripted server events.</summary>
public sealed class XiDachTableTests : IDisposable
{
    /// <summary>
    /// Real cards have codes below this one.
    /// </summary>
    private const int FaceDownCard = 52;
    private readonly TestClient client = new();
    /// <summary>
    /// One list for three kinds of requests, so that their order can be checked: a bet is stored as
    /// its positive number of units, HIT as -1 and STAY as -2.
    /// </summary>
    private readonly List<int> sentActions = [];
    private TableScript script = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    /// <summary>
    /// Looked up at each use, because opening the table again can replace the scene and its
    /// controller.
    /// </summary>
    private XiDachController Table => Host.Engine.Scenes.Current!.Get<XiDachController>();
    private CardRow GetRow(int seat) => Host.Find("cards" + seat).Get<CardRow>();
    private Bet Bet(int seat) => Host.Find("bet" + seat).Get<Bet>();
    private string GetPointsText(int seat) => Host.Find("points" + seat).Get<HandPoints>().Text;
    private bool IsShown(string node) => Host.Find(node).ActiveInTree;
    /// <summary>
    /// One character per seat, starting with the player's own: "xxx.x." means that clocks run at
    /// seats 0, 1, 2 and 4.
    /// </summary>
    private string RunningClocks => string.Concat(Table.Seats.Select(seat => seat.HasClock ? 'x' : '.'));

    /// <summary>
    /// Seats five players, so one of the six places stays empty. Tests that need different replies
    /// register their own handlers after this call.
    /// </summary>
    private void Open(int mySlot = 0, int owner = 3, long gold = 100_000)
    {
        client.LogIn();
        XiDachGame.Add(Host.Engine);
        script = new(client, mySlot, [.. Enumerable.Range(0, 5).Select(slot => new ScriptedPlayer(slot, slot == mySlot ? "maytrang" : "p" + slot, 5_000, IsTableOwner: slot == owner))])
        {
            States = [("bet", 0), ("prepare", 0), ("wait", 0)],
        };
        foreach (string command in (string[])["BET", "HIT", "STAY"])
        {
            client.Server.OnPlayerCommand(command, (session, request) =>
            {
                // Reading the units here lets a test see the number that was really sent, which
                // can differ from the amount on the panel by the factor of 1,000.
                sentActions.Add(command == "BET" ? request.ReadShort() : command == "HIT" ? -1 : -2);
                session.Reply(command);
            });
        }

        client.Session.chipBalance = gold;
        script.OpenTable("XiDach");
    }

    private void Deal(params int[] ownCards)
    {
        // Slot 0 gets 12 points whatever cards are passed, because the script names the total.
        // Slot 3 bets nothing, as it is the dealer by default.
        script.StartXiDachMatch(new(0, 2_000, "point-3", 12, ownCards), new(1, 1_000), new(2, 1_000), new(3, 0), new(4, 3_000));
        script.SetTurn(-1, 20);
        script.EnterState("prepare");
        // Gives the dealt cards time to reach their places before a test looks at them.
        Host.Advance(1);
    }

    [Fact]
    public void The_deck_is_hidden_during_the_countdown()
    {
        Open();
        Node deck = Host.Find("deck");
        script.SetTurn(-2, 5);
        Host.Advance(2.3);
        Assert.Equal(0, deck.Alpha);
        script.SetTurn(-1, 15); // betting begins before the countdown has ended
        Host.Advance(0.3);
        Assert.Equal((1f, false), (deck.Alpha, Host.Find("countdown").Active));
        // The second countdown is cut short by a deal instead of by betting; the deck must come
        // back in that case too.
        script.SetTurn(-2, 5);
        Host.Advance(2.3);
        Deal(1, 2);
        Assert.Equal(1, deck.Alpha);
    }

    /// <summary>
    /// 100,000 Gold would pay for 100 units, but with a table limit of 0 the maximum is 50. A limit
    /// of 20 gives 20, and 7,900 Gold pays for 7 whole units. The last row ends at the highest
    /// signed 16-bit number.
    /// </summary>
    [Theory]
    [InlineData(100_000, 0, 50)]
    [InlineData(100_000, 20, 20)]
    [InlineData(7_900, 0, 7)]
    [InlineData(900_000_000_000, 1_000_000, 32_767)] // the request cannot hold a higher number
    public void A_bet_is_limited_by_the_balance_and_the_table(long gold, int tableLimit, int maxUnits)
    {
        Open(gold: gold);
        // Changed before the "bet" state, so that the panel opens with the new limit.
        client.Session.table = client.Session.table! with { MaxBetMultiplier = tableLimit };
        script.SetTurn(-1, 15);
        script.EnterState("bet");
        Assert.Equal("xxx.x.", RunningClocks); // everybody except the dealer
        BetPanel panel = Host.Find("bet panel").Get<BetPanel>();
        Assert.Equal(1_000, panel.Amount);
        // Moves the slider to its end, which stands for the highest bet allowed.
        Host.Find("bet panel/slider").Get<Slider>().Value = 1;
        Host.Advance(0.5);
        Assert.Equal(maxUnits * 1_000, panel.Amount);
        Host.Click("bet panel/send");
        Host.Advance(0.5);
        // The panel shows Gold, but the request contains units: 50,000 is sent as 50.
        Assert.Equal((maxUnits, false), (Assert.Single(sentActions), panel.IsOpen));
    }

    [Fact]
    public void A_refused_bet_can_be_repeated_but_an_accepted_bet_cannot()
    {
        Open();
        // Takes the place of the accepting handler from Open.
        client.Server.OnPlayerCommand("BET", (session, _) => session.Refuse("BET", "Nhà cái không nhận."));
        script.SetTurn(-1, 15);
        script.EnterState("bet");
        Host.Advance(0.5);
        Host.Click("bet panel/send");
        Host.Advance(0.5);
        Assert.True(IsShown("bet panel"));
        // The server's bet attribute is what counts as acceptance, so it closes the panel although
        // the request was refused before.
        script.SetTextAttribute(0, "bet", "2000");
        script.SetTextAttribute(1, "bet", "much"); // not a number
        Host.Advance(0.5);
        Assert.Equal((false, 2_000L, 0L), (IsShown("bet panel"), Bet(0).Amount, Bet(1).Amount));
        // A repeated "bet" state must not reopen the panel for a player whose bet is already on
        // the table.
        script.EnterState("bet");
        Assert.False(IsShown("bet panel"));
    }

    [Fact]
    public void Each_draw_waits_until_the_previous_card_has_arrived()
    {
        Open();
        Deal(45, 30);
        Assert.Equal("Non - 12 điểm", GetPointsText(0));
        Host.Click("hit");
        Host.Click("hit");
        script.DrawCard(0, 3, "point0", 16);
        // Sent directly after the player's own card, so both have to find their rows without
        // waiting for each other in the test.
        script.DrawCard(1, FaceDownCard);
        Host.Advance(1);
        Assert.Equal([45, 30, 3], GetRow(0).Codes);
        Assert.Equal([FaceDownCard, FaceDownCard, FaceDownCard], GetRow(1).Codes);
        Assert.Equal(("Đủ - 16 điểm", ""), (GetPointsText(0), GetPointsText(1)));
        Host.Click("hit");
        // A bust hides the draw button, but the other button stays until the server reports
        // "done".
        script.DrawCard(0, 12, "point-2", 26);
        Host.Advance(1);
        Assert.Equal(("Quắc - 26 điểm", false, true), (GetPointsText(0), IsShown("hit"), IsShown("stay")));
        script.SetTextAttribute(0, "done");
        Assert.False(IsShown("stay"));
        // Three clicks have sent two requests, because the second click came while the first card
        // was still awaited.
        Assert.Equal([-1, -1], sentActions);
        // Showing a hand replaces the face-down cards of the row, whereas the MOVE event below
        // adds its two cards to the end.
        script.ShowHand(1, "point5", 20, 14, 28, 3, 17, 18);
        script.SendEvent("MOVE", message => message.WriteByteList([7, 8]).WriteShort(0).WriteByte(2).WriteShort(0));
        script.DrawCard(5, 9); // the first slot is empty, the second does not exist
        script.DrawCard(9, 9);
        Host.Advance(1);
        Assert.Equal([14, 28, 3, 17, 18], GetRow(1).Codes);
        Assert.Equal([FaceDownCard, FaceDownCard, 7, 8], GetRow(2).Codes);
        // The cards for slots without a player were ignored: the player's row still holds the two
        // dealt and two drawn cards.
        Assert.Equal(4, GetRow(0).Count);
    }

    [Fact]
    public void A_click_before_an_automatically_drawn_card_is_visible_draws_no_second_card()
    {
        Open();
        Deal(45, 30);
        script.DrawCard(1, FaceDownCard); // the player's own card waits until this one has landed
        script.DrawCard(0, 3, "point0", 16);
        // Clicks at 0.1 to 0.4 seconds, while the drawn card is known to the client but not yet
        // visible. A player who clicks now has decided without seeing it.
        for (int i = 0; i < 4; i++)
        {
            Host.Advance(0.1);
            Host.Click("hit");
        }

        Host.Advance(1);
        Assert.Empty(sentActions);
        Host.Click("hit");
        Assert.Single(sentActions);
    }

    [Fact]
    public void A_player_reading_the_rules_is_reminded_of_their_turn()
    {
        Open();
        Deal(45, 30);
        // It is the player's turn, but the reminder stays empty as long as the rules do not cover
        // the table.
        Assert.Equal("", GetReminderText());
        Host.Click("help");
        Host.Advance(0.5);
        Assert.Equal("Đến lượt bạn", GetReminderText());
        script.SetTextAttribute(0, "done");
        Host.Advance(0.5);
        Assert.Equal("", GetReminderText()); // although the others can still draw

        string GetReminderText() => Host.Find("turn call/call").Get<TextTag>().Text;
    }

    [Fact]
    public void A_player_who_becomes_the_dealer_sees_a_message()
    {
        Open();
        // The role goes from slot 3 to 2, then to the player, and is then confirmed again. One
        // message is expected, so neither another player's turn as dealer nor the repetition may
        // show it.
        foreach (int owner in (int[])[2, 0, 0])
        {
            script.SendEvent("OWNER_CHANGED", message => message.WriteByte(owner));
        }

        Assert.Equal(["Đến lượt bạn làm cái, đền người thắng bằng Gold của bạn."], client.Panels.ShownTexts);
    }

    [Fact]
    public void The_dealer_draws_after_all_other_players()
    {
        Open(owner: 0);
        script.SetTurn(-1, 15);
        script.EnterState("bet"); // sent to all players, even to the dealer
        Assert.Equal((".xxxx.", false), (RunningClocks, IsShown("bet panel")));
        // Betting and drawing by the others give the same picture for the dealer: four clocks,
        // none of them at seat 0, and no buttons.
        Deal(45, 30);
        Assert.Equal((".xxxx.", false), (RunningClocks, IsShown("hit")));
        script.SetTurn(2, 20); // if the server names any player, the clock runs for the dealer
        Assert.Equal(("x.....", true), (RunningClocks, IsShown("hit")));
        script.DrawCard(0, 3, "point0", 16);
        Host.Advance(2);
        Assert.Equal([45, 30, 3], GetRow(0).Codes);
        script.SetTextAttribute(0, "done");
        Host.Advance(1);
        Assert.Equal(("XONG", false), (Table.Seats[0].StatusTag.Text, IsShown("hit")));
    }

    [Fact]
    public void Losers_pay_the_dealer_before_the_dealer_pays_the_winners()
    {
        Open();
        Deal(45, 30);
        // Slot 4 is listed twice but must be paid once, and the entry for the empty slot 5 must do
        // no harm.
        script.SendPayments(3, (0, 2_000), (1, -1_000), (2, -1_000), (4, 3_000), (4, 3_000), (5, 0));
        Host.Advance(0.7);
        // Halfway, the two lost bets of 1,000 lie with the dealer, and the winners still have
        // their own stakes.
        Assert.Equal([2_000, 0, 0, 2_000, 3_000], Enumerable.Range(0, 5).Select(seat => Bet(seat).Amount));
        Host.Advance(0.7);
        // The winners now have stake and profit, 2,000 + 2,000 and 3,000 + 3,000. The dealer's
        // pile is empty and not negative, although 5,000 was paid from 2,000.
        Assert.Equal([4_000, 0, 0, 0, 6_000], Enumerable.Range(0, 5).Select(seat => Bet(seat).Amount));
    }

    [Fact]
    public void The_points_of_a_departed_player_disappear_in_the_next_match()
    {
        Open();
        Deal(45, 30);
        script.SetTextAttribute(1, "point0", "18");
        Host.Advance(0.5);
        Assert.True(IsShown("points1"));
        script.RemovePlayer(1);
        // The new match does not mention slot 1, so no event of its own would clear the old label
        // there.
        script.StartXiDachMatch(new(0, 2_000, "point-3", 12, 45, 30), new(3, 0));
        Host.Advance(1);
        Assert.False(IsShown("points1"));
    }

    [Fact]
    public void Clearing_the_previous_match_does_not_affect_the_new_match()
    {
        Open();
        Deal(45, 30);
        script.SendPayments(3, (0, 2_000));
        // The entries are slot, grade and money. Slot 2 is left out and therefore gets no status
        // text.
        script.EndMatch((0, 11, 2_000), (1, 10, 0), (3, 1, -2_000));
        Host.Advance(0.2);
        Assert.Equal(["Thắng", "Hòa", "", "Thua"], Table.Seats.Take(4).Select(seat => seat.StatusTag.Text));
        Host.Advance(2);
        Deal(7, 8);
        // Long enough for the clearing that belongs to the first match. If it still ran, it would
        // remove the new cards, bets and status.
        Host.Advance(8);
        Assert.Equal([7, 8], GetRow(0).Codes);
        Assert.Equal((2_000L, ""), (Bet(0).Amount, Table.Seats[0].StatusTag.Text));
        Assert.True(Table.isPlaying);
        // An end without results must clear the table as well.
        script.EndMatch();
        Host.Advance(6);
        Assert.Equal((0, 0L, false), (GetRow(0).Count, Bet(0).Amount, Table.isPlaying));
    }

    [Fact]
    public void Returning_during_a_match_restores_the_table()
    {
        Open();
        // The running match has to be prepared before the table is opened again, because the
        // client learns of it from the table's data and not from events.
        script.PrepareRunningXiDachMatch(new(0, 2_000, "point0", 17, 45, 34), new(3, 0), new(1, 1_000, "point-2", 24, 48, 7, 31) { HasFinishedDrawing = true });
        script.Turn = (-1, 20, 5);
        script.State = "prepare";
        script.OpenTable("XiDach");
        // No time has passed since the table opened, so the cards must lie there at once instead
        // of being dealt again.
        Assert.Equal([45, 34], GetRow(0).Codes);
        Assert.Equal(("Đủ - 17 điểm", "Quắc - 24 điểm", "XONG"), (GetPointsText(0), GetPointsText(1), Table.Seats[1].StatusTag.Text));
        Assert.Equal((2_000L, true, "xx...."), (Bet(0).Amount, IsShown("hit"), RunningClocks));
        // Leaving is only noted during a match; the scene stays the same.
        Host.Click("back");
        Assert.Equal(("XiDach", true), (Host.Engine.Scenes.CurrentName, Table.regQuit));
    }

    [Fact]
    public void Players_can_draw_even_if_the_server_sends_no_clock_event()
    {
        Open();
        // SetTurn is left out on purpose: the "prepare" state alone has to bring the buttons, and
        // the end of the match has to remove them.
        script.StartXiDachMatch(new(0, 2_000, "point-3", 12, 3, 8), new(1, 1_000), new(3, 0));
        script.EnterState("prepare");
        Host.Advance(1);
        Assert.Equal((true, true), (IsShown("hit"), IsShown("stay")));
        script.DrawCard(0, 4, "point0", 17);
        Host.Advance(1);
        Assert.True(IsShown("hit"));
        script.EndMatch((0, 11, 2_000), (3, 1, -2_000));
        Host.Advance(1);
        Assert.Equal((false, false), (IsShown("hit"), IsShown("stay")));
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void Players_and_dealer_cannot_leave_while_bets_are_on_the_table(int owner, bool matchBeginsBeforeBets)
    {
        // The player sits in slot 1. With owner 0 they bet against the dealer, with owner 1 they
        // are the dealer; 1 - owner is then the opponent's slot.
        Open(mySlot: 1, owner);
        if (matchBeginsBeforeBets)
        {
            script.StartXiDachMatch();
        }

        script.SetTurn(-1, 15);
        script.EnterState("bet");
        if (owner == 0)
        {
            // The dealer has no bet of their own, so that case must hold them back because of the
            // others' betting.
            script.SetTextAttribute(1, "bet", "2000");
        }

        Host.Click("back");
        Host.Advance(0.5);
        Assert.Equal(("XiDach", true), (Host.Engine.Scenes.CurrentName, Table.regQuit));
        script.SendPayments(owner, (1 - owner, -2_000));
        script.EndMatch((1 - owner, 1, -2_000), (owner, 11, 2_000));
        // The wish to leave was remembered and is carried out once the match is over, without
        // another click.
        Host.Advance(4);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void A_player_joining_late_gets_cards_only_after_betting()
    {
        Open();
        Deal(45, 30);
        // A different player takes over slot 1 in the middle of the match, in which that slot had
        // cards.
        script.SeatPlayer(new(1, "late", 5_000, Id: 99));
        script.DrawCard(1, 52); // a card of the previous player
        Host.Advance(1);
        Assert.Equal(0, GetRow(1).Count);
        // The bet makes the newcomer a participant. From here on cards and results for the slot
        // are shown.
        script.SetTextAttribute(1, "bet", "2000");
        script.DrawCard(1, 52);
        script.EndMatch((0, 1, -2_000), (1, 11, 2_000));
        Host.Advance(2);
        Assert.Equal((1, "Thắng"), (GetRow(1).Count, Table.Seats[1].StatusTag.Text));
    }

    [Fact]
    public void A_player_can_draw_while_the_clock_runs_for_them()
    {
        Open();
        Deal(45, 30);
        // While the dealer is named, the buttons are hidden; naming the player brings them back in
        // the same match.
        script.SetTurn(3, 20);
        Assert.False(IsShown("hit"));
        script.SetTurn(0, 20);
        Assert.True(IsShown("hit"));
    }

    [Fact]
    public void A_card_arriving_before_the_reply_does_not_lock_the_buttons()
    {
        Open();
        // Leaves requests unanswered, so that the test can send the replies by hand and in an
        // awkward order.
        client.Server.OnPlayerCommand("HIT", static (_, _) => { });
        Deal(3, 8);
        Host.Click("hit");
        script.DrawCard(0, 1, "point-3", 13);
        Host.Advance(1);
        Host.Click("hit");
        client.Connection!.Session!.Reply("HIT"); // the reply to the first request
        // Refuses the second request. The first reply must not have been taken for its answer, or
        // the button would stay locked.
        client.Connection.Session.Refuse("HIT", "Chưa đến lượt.");
        Host.Advance(0.5);
        Assert.Equal("Chưa đến lượt.", client.Panels.ShownTexts[^1]);
        Assert.True(Host.Find("hit").Get<Button>().AcceptsInput);
    }

    [Fact]
    public void A_late_refusal_does_not_affect_the_next_match()
    {
        Open();
        // Without replies, the BET and HIT requests of the first match are still open when the
        // second one begins.
        client.Server.OnPlayerCommand("BET", static (_, _) => { });
        client.Server.OnPlayerCommand("HIT", static (_, _) => { });
        client.Server.OnPlayerCommand("STAY", static (_, _) => { });
        script.EnterState("bet");
        Host.Advance(0.5);
        Host.Click("bet panel/send");
        Deal(3, 8);
        Host.Click("hit");
        script.EnterState("wait");
        script.EndMatch((0, 10, 0));
        Host.Advance(7);

        script.EnterState("bet");
        Host.Advance(0.5);
        Host.Click("bet panel/more");
        client.Connection!.Session!.Refuse("BET", "Hết giờ.");
        Host.Advance(0.1);
        // The refusal belongs to the old bet, so the amount that was just raised from 1,000 to
        // 2,000 must stay.
        Assert.Equal(2_000, Host.Find("bet panel").Get<BetPanel>().Amount);
        Deal(3, 8);
        Host.Click("stay");
        client.Connection.Session.Refuse("HIT", "Hết giờ.");
        Host.Advance(0.1);
        // The old HIT refusal must not unlock the button while the new STAY request waits for its
        // answer.
        Assert.False(Host.Find("stay").Get<Button>().AcceptsInput);
    }

    [Fact]
    public void A_hand_with_an_ace_shows_both_possible_totals()
    {
        Open();
        Deal(0, 4);
        // The server sends both totals as one text, which is shown unchanged. Neither exceeds 21,
        // so drawing stays possible.
        script.SetTextAttribute(0, "point-3", "5/15");
        Host.Advance(1);
        Assert.Equal("Non - 5/15 điểm", GetPointsText(0));
        Assert.True(IsShown("hit"));
    }

    /// <summary>
    /// The best total is the highest one up to 21: "5/15" gives 15, while "16/26" gives 16. If both
    /// are too high, the lower one counts, as 24 in "24/34". An empty text gives 0. A total of 21,
    /// a bust and the special kinds are final.
    /// </summary>
    [Theory]
    [InlineData("point-3", "5/15", 15, false)]
    [InlineData("point0", "16/26", 16, false)]
    [InlineData("point0", "11/21", 21, true)]
    [InlineData("point-2", "24/34", 24, true)]
    [InlineData("point5", "15", 15, true)]
    [InlineData("point20", "", 0, true)]
    public void A_reported_hand_counts_the_best_of_its_totals(string kind, string points, int total, bool isFinal)
    {
        ReportedHand hand = ReportedHand.Parse(kind, points)!;
        Assert.Equal((total, isFinal), (hand.Total, hand.IsFinal));
    }

    [Fact]
    public void A_special_hand_is_announced_by_its_name_even_if_the_cards_arrive_one_by_one()
    {
        Open();
        // Deals a single card, so the special hand comes into being only with the card drawn
        // later. Its name must still appear, without a total.
        script.StartXiDachMatch(new(0, 2_000, "point-3", 11, 0), new(3, 0));
        Host.Advance(1);
        script.DrawCard(0, 9, "point10", 21);
        Host.Advance(1);
        Assert.Equal(("Xì lát", "Xì lát"), (Host.Find("banner/title").Get<Label>().Text, GetPointsText(0)));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void New_bets_can_be_placed_while_the_results_are_shown(double secondsUntilBetting)
    {
        Open();
        Deal(45, 30);
        script.SendPayments(3, (0, 2_000));
        script.EndMatch((0, 11, 2_000), (1, 10, 0), (3, 1, -2_000));
        Host.Advance(secondsUntilBetting);
        script.EnterState("bet");
        script.SetTurn(-1, 15);
        Host.Advance(1);
        // The old result and the new betting panel are visible together; neither may remove the
        // other.
        Assert.Equal(("Thắng", "xxx.x.", true), (Table.Seats[0].StatusTag.Text, RunningClocks, IsShown("bet panel")));
        Host.Advance(5);
        Assert.True(IsShown("bet panel"));
        script.SetTextAttribute(0, "bet", "3000");
        Host.Advance(5);
        // The old cards and the neighbour's old bet have been cleared, but the bet just placed for
        // the next match has not.
        Assert.Equal((0, 3_000L, 0L), (GetRow(0).Count, Bet(0).Amount, Bet(1).Amount));
    }

    [Fact]
    public void A_clock_appears_even_if_the_players_first_card_arrives_late()
    {
        Open();
        // The match starts without hands, so the client first learns from the drawn cards who
        // takes part. Clocks appear at these two seats and not at the others.
        script.StartXiDachMatch();
        script.EnterState("prepare");
        script.DrawCard(0, 3);
        script.DrawCard(1, FaceDownCard);
        script.SetTurn(-1, 20);
        Host.Advance(1);
        Assert.Equal("xx....", RunningClocks);
    }

    [Fact]
    public void Payments_can_arrive_in_separate_events()
    {
        Open();
        Deal(45, 30);
        script.SendPayments(3, (0, 2_000));
        script.SendPayments(3, (1, -1_000));
        script.SendPayments(3, (4, 3_000));
        Host.Advance(1.4);
        // Seat 2 received no payment and keeps its stake of 1,000. The rest ends as if one event
        // had carried the payments.
        Assert.Equal([4_000, 0, 1_000, 0, 6_000], Enumerable.Range(0, 5).Select(seat => Bet(seat).Amount));
    }

    /// <summary>
    /// The grade decides and not the money, as the last row shows. A draw shares its sound with a
    /// loss but has its own text.
    /// </summary>
    [Theory]
    [InlineData(11, 0, "phom_win", "Thắng")]
    [InlineData(10, 0, "lost", "Hòa")]
    [InlineData(1, 500, "lost", "Thua")] // a side bet has won more than the hand has lost
    public void The_status_text_and_the_sound_show_the_same_result(int grade, long money, string sound, string statusText)
    {
        Open();
        Deal(45, 30);
        List<string> playedSounds = [];
        Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        script.EndMatch((0, grade, money));
        Host.Advance(0.5);
        Assert.Equal((sound, statusText), (playedSounds.Single(static name => name is "phom_win" or "lost"), Table.Seats[0].StatusTag.Text));
    }

    [Fact]
    public void A_turn_with_negative_time_pauses_the_clocks()
    {
        Open();
        Deal(45, 30);
        Korval.Look.ProgressRing ring = Table.Seats[1].Node.Get<Korval.Look.ProgressRing>("ring");
        script.SetTurn(3, -1);
        float remainingFraction = ring.RemainingFraction;
        Host.Advance(3);
        // A negative time keeps the clocks visible and stops them where they are; the slot in the
        // event does not move them to the dealer. A time of 0 removes them.
        Assert.Equal(("xxx.x.", remainingFraction), (RunningClocks, ring.RemainingFraction));
        script.SetTurn(3, 0);
        Assert.Equal("......", RunningClocks);
    }

    [Fact]
    public void Repeated_clicks_on_draw_send_one_request_per_card()
    {
        const double CardDelaySeconds = 0.8, ReactionSeconds = 0.5;
        Open();
        Deal(45, 30);
        // The card comes 0.8 seconds after the first click, and the clicks go on for another 0.5
        // seconds. These late ones must not count either, since the player has hardly seen the
        // card.
        client.Server.Clock.After(CardDelaySeconds, () => script.DrawCard(0, 0, "point-3", 13));
        for (double endTime = Host.Engine.Now + CardDelaySeconds + ReactionSeconds; Host.Engine.Now < endTime; Host.Advance(0.1))
        {
            Host.Click("hit");
        }

        Assert.Equal([-1], sentActions);
        // A little later the button works again, so the lock is a short pause and not permanent.
        Host.Advance(0.3);
        Host.Click("hit");
        Assert.Equal([-1, -1], sentActions);
    }

    [Fact]
    public void The_draw_button_works_again_if_the_card_never_arrives()
    {
        Open();
        Deal(45, 30);
        Host.Click("hit");
        Host.Advance(3);
        Host.Click("hit");
        Host.Advance(3);
        Host.Click("hit");
        Host.Advance(0.1);
        // Clicks at 0, 3 and 6 seconds send two requests: a request locks the button for a while,
        // but not until a card arrives.
        Assert.Equal([-1, -1], sentActions);
    }

    [Fact]
    public void A_player_without_a_bet_sees_why_they_have_to_wait()
    {
        Open();
        // The third state has another name here than in Open, so the client cannot rely on the
        // word "wait".
        script.States = [("bet", 0), ("prepare", 0), ("rest", 0)];
        script.OpenTable("XiDach");
        script.EnterState("bet");
        // During betting there is still a choice, so the hint must wait until the match starts
        // without the player.
        Assert.False(IsShown("hint"));
        script.StartXiDachMatch(new(1, 1_000), new(3, 0));
        script.EnterState("rest");
        Assert.Equal((true, "Bạn chưa đặt cược, chờ ván sau để chơi"), (IsShown("hint"), Host.Find("hint").Get<Label>().Text));
        script.SetTextAttribute(0, "bet", "1000"); // the server bets for the player
        Assert.False(IsShown("hint"));
    }
}

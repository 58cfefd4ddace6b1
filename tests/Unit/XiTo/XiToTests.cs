/*
 * Runs the table against a scripted server and compares the amounts, texts, cards and buttons on
 * the screen with expected values; a few tests check only the naming of hands and open no table. A
 * table test calls OpenTable first, which fills script and table, and then usually StartMatch.
 * After that the script sends events, Host.Advance lets time pass for animations and delays, and
 * the helper properties read the nodes. Events address players by slot, but nodes are numbered by
 * seat on the screen, where the player's own seat is 0. xUnit creates a new instance for each
 * test, so these fields are not shared between tests.
 */
using Korval.CardTable;
using Korval.Games.XiTo;
using Korval.Practice;

namespace Korval.Tests.XiTo;

/// <summary>Tests the Xì Tố table, including the behaviour that it shares with all other tables that have betting rounds.</summary>
public sealed class XiToTests : IDisposable
{
    /// <summary>
    /// Real cards have the codes 0 to 51, so 52 is the first code that cannot be one. In a real
    /// code, code % 13 gives the rank and code / 13 the suit: 8, 21 and 34 have the same rank.
    /// </summary>
    private const int FaceDown = 52;
    private readonly TestClient client = new();
    /// <summary>
    /// Null until OpenTable has run, as is table, so a test must call OpenTable before it uses
    /// either of them.
    /// </summary>
    private TableScript script = null!;
    private XiToController table = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private Pot Pot => Host.Find("pot").Get<Pot>();
    /// <summary>
    /// Lists all five seats in order, including the empty one, so each position in an expected
    /// string is a seat number.
    /// </summary>
    private string BetAmounts => string.Join(' ', Enumerable.Range(0, 5).Select(seat => Host.Find("bet" + seat).Get<Bet>().Amount));
    /// <summary>
    /// An empty tag becomes "-", which keeps the position of each seat readable in the joined
    /// string.
    /// </summary>
    private string StatusTexts => string.Join(' ', table.Seats.Select(seat => seat.StatusTag.Text.Length > 0 ? seat.StatusTag.Text : "-"));
    /// <summary>
    /// The names come out in the order of this array, whatever their order on the screen, so
    /// expected strings must use the same order.
    /// </summary>
    private string VisibleButtons => string.Join(' ', ((string[])["fold", "call", "check", "open", "raise"]).Where(action => Host.Find("buttons/" + action).Active));
    private string HandName => Host.Find("name0").Get<TextTag>().Text;
    private IReadOnlyList<int> GetCards(int seat) => Host.Find("cards" + seat).Get<CardRow>().Codes;

    /// <summary>
    /// Seats four players at a table for five, so seat 4 of the screen stays empty. A mySlot of -1
    /// matches no player and makes the client a spectator. The state, the turn and a running match
    /// must be set before script.OpenTable, because the client reads them when it opens the table.
    /// </summary>
    private void OpenTable(int mySlot = 0, BettingPlayer[]? players = null, string state = "wait", int turnSlot = -1)
    {
        client.LogIn();
        XiToGame.Add(Host.Engine);
        script = new(client, mySlot, [.. Enumerable.Range(0, 4).Select(slot => new ScriptedPlayer(slot, slot == mySlot ? "maytrang" : "p" + slot, 9_000))])
        {
            States = [("checkTurn", 0), ("callTurn", 0), ("lastTurn", 0), ("limitedTurn", 0), ("wait", 0)],
            State = state,
            Turn = (turnSlot, turnSlot < 0 ? 0 : 20, 0),
        };
        if (players != null)
        {
            script.PrepareRunningBettingMatch(1_000, players);
        }

        table = script.OpenTable("XiTo").Get<XiToController>();
    }

    /// <summary>
    /// Each player pays 1,000 at the start, which makes a pot of 4,000. The given cards go to slot
    /// 0, even if a test has put the client's player in another slot. The 1.5 seconds let the
    /// dealing finish, so that cards and hand names can be checked at once.
    /// </summary>
    private void StartMatch(params int[] ownCards)
    {
        script.StartMatch(1_000, [new(0, 1_000, 1_000, ownCards) { MaxLoss = 10_000 }, new(1, 1_000, 1_000, FaceDown, 5), new(2, 1_000, 1_000, FaceDown, 6), new(3, 1_000, 1_000, FaceDown, 7)]);
        Host.Advance(1.5);
    }

    /// <summary>
    /// Hands may have fewer than five cards, because a name is also needed while cards are still
    /// being dealt. The second and third cases belong together: 0 to 4 in one suit count only as a
    /// flush, but the same ranks in mixed suits are a straight.
    /// </summary>
    [Theory]
    [InlineData("Thùng phá sảnh", 0, 12, 11, 10, 9)]
    [InlineData("Thùng", 0, 1, 2, 3, 4)]
    [InlineData("Sảnh", 0, 14, 2, 3, 4)]
    [InlineData("Tứ quý", 5, 18, 31, 44, 0)]
    [InlineData("Tứ", 5, 18, 31, 44)]
    [InlineData("Cù lũ", 1, 14, 27, 2, 15)]
    [InlineData("Thú", 1, 14, 2, 15, 3)]
    [InlineData("Đôi", 1, 14, 2, 15)]
    [InlineData("Sám cô", 5, 18, 31, 6)]
    [InlineData("Sám cô", 5, 18, 31)]
    [InlineData("Đôi", 5, 18)]
    [InlineData("Mậu thầu", 5, 6)]
    [InlineData("Mậu thầu")]
    public void Hands_of_up_to_five_cards_get_the_right_name(string name, params int[] cards) => Assert.Equal(name, XiToController.getChiByIds(cards));

    /// <summary>
    /// The card 3 belongs to neither pair and is dropped, while the others keep their order from
    /// the hand. A straight needs all five cards, so nothing is dropped there.
    /// </summary>
    [Fact]
    public void Only_the_cards_of_the_winning_combination_are_highlighted()
    {
        Assert.Equal([1, 14, 2, 15], XiToHand.FindCombinationCards([1, 3, 14, 2, 15]));
        Assert.Equal([0, 14, 2, 3, 4], XiToHand.FindCombinationCards([0, 14, 2, 3, 4]));
    }

    [Fact]
    public void Client_and_server_give_each_hand_the_same_name()
    {
        // The fixed seed makes a failure repeatable. Among 20,000 random hands only about five are
        // four of a kind, and a straight flush will probably not occur at all, so the examples in
        // the theory above are still needed for the rarest hands.
        Random random = new(2);
        for (int i = 0; i < 20_000; i++)
        {
            Card[] hand = Card.CreateShuffledDeck(random)[..5];
            Assert.Equal(HandRank.Of(hand, StraightRules.NoLowStraightFlush).Name, XiToController.getChiByIds([.. hand.Select(card => card.Code)]));
        }
    }

    [Fact]
    public void Each_example_hand_in_the_help_matches_its_name()
    {
        Rule[] rules = [.. HandRules.MakeStrongHandsPage("").Rules, .. HandRules.WeakHandsPage.Rules];
        // Rules without example cards are left out, because there is no hand to compare with their
        // names.
        Assert.All(rules.Where(rule => rule.Cards.Length > 0), rule => Assert.Equal(rule.Name, HandRank.Of([.. rule.Cards.Select(code => new Card(code))]).Name));
    }

    /// <summary>
    /// Without a known turn, the state alone decides which buttons are visible. A spectator gets no
    /// buttons, no hand name and no amount on the call button.
    /// </summary>
    [Theory]
    [InlineData(0, "checkTurn", "check raise")]
    [InlineData(0, "callTurn", "fold call raise")]
    [InlineData(0, "lastTurn", "fold open")]
    [InlineData(0, "limitedTurn", "fold call")]
    [InlineData(0, "callTurn", "", 1)] // the state belongs to an earlier turn of the player
    [InlineData(-1, "viewTable", "")]
    public void A_table_opened_during_a_match_shows_the_current_state(int mySlot, string state, string buttons, int turnSlot = -1)
    {
        // Each player has a slot, the total paid in this match and the part of it that is already
        // in the pot. Seat 0 therefore shows 3,000 - 1,000 = 2,000, and the pot holds 3 x 1,000.
        // Calling costs 4,000 - 3,000 = 1,000, shown as "1K". Slot 2 has no cards in a running
        // match and so counts as folded; the entry for slot -1 must change nothing.
        OpenTable(mySlot, [new(-1, 0, 0, FaceDown), new(0, 3_000, 1_000, 8, 21), new(1, 4_000, 1_000, FaceDown, 5), new(2, 1_000, 1_000)], state, turnSlot);
        Assert.Equal(("2000 3000 0 0 0", 3_000, buttons), (BetAmounts, Pot.Amount, VisibleButtons));
        Assert.Equal([8, 21], GetCards(0));
        Assert.Equal([FaceDown, 5], GetCards(1));
        Assert.Equal("- - ÚP - -", StatusTexts);
        Assert.Equal(mySlot < 0 ? "" : "Đôi", HandName);
        Assert.Equal(mySlot < 0 ? "Theo" : "Theo 1K", Host.Find("buttons/call/label").Get<Label>().Text);
    }

    [Fact]
    public void The_name_of_the_hand_appears_when_its_cards_are_visible()
    {
        OpenTable();
        StartMatch(8, 21);
        script.DealCard(0, 34, potAmount: -1);
        Host.Advance(0.1); // the card is still face-down
        Assert.Equal("Đôi", HandName);
        Host.Advance(0.4);
        Assert.Equal("Sám cô", HandName);
    }

    /// <summary>
    /// The events carry a player's total for the match, from which the 1,000 already in the pot is
    /// subtracted: a total of 4,000 is shown as a bet of 3,000. A returned part lowers the bet but
    /// keeps the status of the raise.
    /// </summary>
    [Fact]
    public void Bets_are_collected_in_the_pot_after_each_betting_round()
    {
        OpenTable();
        StartMatch(8, 21);
        Assert.Equal((4_000, "0 0 0 0 0", "Đôi"), (Pot.Amount, BetAmounts, HandName));
        script.SendRaise(1, 2_000, 1_000);
        script.SendRaise(2, 2_000, 1_000, "open"); // the amount, not the type, decides whether this is a call
        script.SendRaise(3, 4_000, 1_000);
        script.SendFold(0);
        script.SendCall(1, 4_000, 1_000);
        Assert.Equal(("0 3000 1000 3000 0", "ÚP THEO THEO TỐ -"), (BetAmounts, StatusTexts));
        script.SendRaise(3, 3_500, 1_000, "back"); // the part of the bet that nobody has matched is returned
        Assert.Equal(("0 3000 1000 2500 0", "ÚP THEO THEO TỐ -"), (BetAmounts, StatusTexts));

        // The new pot is the sum of all totals: 1,000 + 4,000 + 2,000 + 3,500 = 10,500. The first
        // card of the next round clears the bets and all statuses except the fold.
        script.DealCard(1, 30, potAmount: 10_500);
        script.DealCard(2, 31, potAmount: -1); // -1 means that the pot has not changed
        Assert.Equal(("0 0 0 0 0", "ÚP - - - -", 10_500), (BetAmounts, StatusTexts, Pot.Amount));
        // Pot.Amount changes at once, but the label keeps the old amount until the collected bets
        // have had time to arrive.
        Assert.Equal("4,000", Host.Find("pot/heap").Get<Label>("amount").Text);
        Host.Advance(1.2);
        Assert.Equal("10,500", Host.Find("pot/heap").Get<Label>("amount").Text);
        Assert.Equal([FaceDown, 5, 30], GetCards(1));
        Assert.Empty(GetCards(0));
        Assert.Equal("", HandName);
    }

    /// <summary>
    /// No time passes between the raise and the card. The test checks the node of the tag, because
    /// the text of a status is already empty right after a card is dealt, while the player must
    /// still be able to read the tag for a moment.
    /// </summary>
    [Fact]
    public void The_last_bet_of_a_round_stays_readable_when_the_next_cards_arrive_with_it()
    {
        OpenTable();
        StartMatch(8, 21);
        script.SendRaise(1, 2_000, 1_000);
        script.DealCard(1, 30, potAmount: 5_000);
        Node tag = table.Seats[1].StatusTag.Node;
        Host.Advance(0.7);
        Assert.Equal((true, 1), (tag.Active, tag.Alpha));
        Host.Advance(0.5);
        Assert.False(tag.Active);
    }

    /// <summary>
    /// "granted" is the reply to the player's own request and "told" is the event sent to the
    /// table. They may come in either order, or the reply may be missing, and the fold must be
    /// shown once in each case. Without a new state, the turn of the next player must hide the
    /// buttons.
    /// </summary>
    [Theory]
    [InlineData(0, "told")]
    [InlineData(0, "granted told")]
    [InlineData(2, "told")]
    [InlineData(2, "granted told")]
    [InlineData(2, "told granted")]
    [InlineData(2, "told", false)]
    [InlineData(2, "told granted", false)]
    public void A_fold_is_shown_even_without_a_reply_from_the_server(int mySlot, string serverMessages, bool sendsState = true)
    {
        OpenTable(mySlot);
        StartMatch(8, 21);
        client.Server.OnPlayerCommand("FOLD", (session, _) =>
        {
            foreach (string messageType in serverMessages.Split(' '))
            {
                if (messageType == "granted")
                {
                    session.Reply("FOLD");
                }
                else
                {
                    session.SendEvent("FOLD", message => message.WriteByte(mySlot));
                }
            }
        });
        script.EnterState("callTurn");
        Host.Advance(0.5);
        Host.Click("buttons/fold");
        Host.Advance(0.1);
        Assert.Equal("ÚP - - - -", StatusTexts);
        int nextSlot = mySlot == 0 ? 3 : 0; // in both cases the player at seat 3 of the screen
        if (sendsState)
        {
            script.EnterState("wait");
        }
        else
        {
            script.SetTurn(nextSlot, 20);
        }

        Assert.Equal("", VisibleButtons);
        script.SendFold(nextSlot);
        Assert.Equal("ÚP - - ÚP -", StatusTexts);
    }

    /// <summary>
    /// The player can lose 10,000, has paid 1,000 and needs 1,000 to call, which leaves 8,000 for a
    /// raise. The panel starts at one bet and each click on "more" adds another, so 20 clicks would
    /// go far beyond this limit.
    /// </summary>
    [Fact]
    public void A_raise_cannot_exceed_the_amount_the_player_can_lose()
    {
        OpenTable();
        List<string> sent = [];
        client.Server.OnPlayerCommand("RAISE", (session, request) => sent.Add($"raise {request.ReadInt()}"));
        client.Server.OnPlayerCommand("CALL", (session, _) =>
        {
            sent.Add("call");
            session.Refuse("CALL", "Không được");
        });
        StartMatch(8, 21);
        script.SendRaise(1, 2_000, 1_000);
        script.EnterState("callTurn");
        Host.Advance(0.5);
        Host.Click("buttons/call");
        Host.Advance(0.2);
        Host.Click("buttons/raise"); // the player can still raise, because the call was refused
        Host.Advance(0.5);
        BetPanel panel = Host.Find("raise panel").Get<BetPanel>();
        Assert.Equal(1_000, panel.Amount);
        Host.Click("raise panel/more");
        Host.Click("raise panel/more");
        Host.Click("raise panel/send");
        table.stateBtnAct("call"); // a second action in the same turn is not sent
        Host.Advance(0.5);
        Assert.Equal(["call", "raise 3000"], sent);
        Assert.False(panel.IsOpen);

        script.EnterState("callTurn");
        table.showToPanel(true);
        for (int i = 0; i < 20; i++)
        {
            Host.Find("raise panel/more").Get<Button>().Click();
        }

        Assert.Equal(8_000, panel.Amount);
        // An action of another player closes the open panel, although the player has not sent or
        // cancelled anything.
        script.SendCheck(2);
        Assert.False(panel.IsOpen);
        client.Session.table = client.Session.table! with { Bet = 0 }; // the table's bet is unknown
        table.showToPanel(true);
        Assert.Equal(0, panel.Amount);
    }

    /// <summary>
    /// Here the balance is the tighter limit: 4,000 less the 1,000 needed to call leaves 3,000,
    /// although the limit on losses would allow 8,000.
    /// </summary>
    [Fact]
    public void A_raise_cannot_exceed_the_players_balance()
    {
        OpenTable();
        StartMatch(8, 21);
        script.SendRaise(1, 2_000, 1_000);
        client.Session.chipBalance = 4_000; // the player has lost the rest in a mini game
        script.EnterState("callTurn");
        table.showToPanel(true);
        for (int i = 0; i < 20; i++)
        {
            Host.Find("raise panel/more").Get<Button>().Click();
        }

        Assert.Equal(3_000, Host.Find("raise panel").Get<BetPanel>().Amount);
    }

    [Fact]
    public void A_refusal_from_the_previous_match_does_not_unlock_the_buttons()
    {
        OpenTable();
        List<string> sent = [];
        // The handlers only record the command and send no reply, so the fold is still waiting for
        // its answer when the old refusal arrives.
        foreach (string action in (string[])["CALL", "FOLD", "CHECK"])
        {
            client.Server.OnPlayerCommand(action, (_, _) => sent.Add(action));
        }

        StartMatch(8, 21);
        script.EnterState("callTurn");
        Host.Advance(0.5);
        Host.Click("buttons/call");
        script.EnterState("wait");
        StartMatch(9, 22);
        script.EnterState("callTurn");
        Host.Advance(0.5);
        Host.Click("buttons/fold");
        client.Connection!.Session!.Refuse("CALL", "Hết giờ.");
        Host.Advance(0.1);
        // Called directly, because the check button is not visible in this state. If the late
        // refusal of the call had unlocked the actions, "CHECK" would appear in the list.
        table.stateBtnAct("check");
        Host.Advance(0.1);
        Assert.Equal(["CALL", "FOLD"], sent);
    }

    [Fact]
    public void The_showdown_reveals_all_hands_before_the_results_appear()
    {
        OpenTable();
        StartMatch(8, 21);
        script.SendFold(3);
        script.SendCall(0, 3_000, 1_000);
        ShowHand(0, "Đôi", 8, 21);
        Host.Advance(1);
        // Replaces the two cards shown for this player before. The names are displayed as the
        // server sends them: the cards of slot 2 below are no straight, yet the test expects
        // "Sảnh" there.
        ShowHand(0, "Thú", 8, 21, 1, 14, 3); // wins only what player 2 has not bet
        ShowHand(1, "Đôi", 9, 5, 1, 2, 3);
        ShowHand(2, "Sảnh", 10, 6, 1, 2, 3);
        // The prizes add up to 4,400 + 4,300 = 8,700 of the 9,000 in the pot. Both winners get a
        // heap of their own.
        script.DividePot(9_000, (0, 3_000, 4_400), (1, 1_000, 0), (2, 1_000, 4_300), (3, 1_000, 0)); // the server keeps a part of the pot as a fee
        script.EndMatch((0, 1, 1_500), (2, 1, 3_500), (1, 4, -4_000), (3, 4, -1_000));
        Host.Advance(2);
        Assert.Equal([9, 5, 1, 2, 3], GetCards(1));
        Assert.Equal("Sảnh", Host.Find("name2").Get<TextTag>().Text);
        Assert.Equal("ÚP", table.Seats[3].StatusTag.Text); // the results are not shown yet
        Host.Advance(3);
        Assert.Equal("Sảnh", Host.Find("best hand/title").Get<Label>().Text);
        Assert.Equal("Thắng Thua Thắng Thua -", StatusTexts);
        Assert.Equal(0, Pot.Amount);
        Assert.Equal(["4,400", "4,300"], Pot.Node.Children.Where(child => child.Name == "heap" && child.Active).Select(heap => heap.Get<Label>("amount").Text));

        StartMatch(3, 4); // the next match starts while the results are still shown
        Assert.Equal(("- - - - -", 4_000, "Mậu thầu"), (StatusTexts, Pot.Amount, HandName));
        Assert.Equal([FaceDown, 5], GetCards(1));
        // Long enough for any delayed step of the old showdown to run, which must not replace the
        // cards of the new match.
        Host.Advance(8);
        Assert.Equal([3, 4], GetCards(0));
        script.StartMatch(1_000, [new(0, 1_000, 1_000, 8, 21), new(1, 1_000, 1_000, FaceDown, 5)]);
        Host.Advance(1);
        Assert.NotNull(Host.Find("cards0").Get<CardRow>().Cards[0].Find("closed mark"));
    }

    [Fact]
    public void A_spectator_sees_the_pot_fly_to_the_cards_of_the_bottom_player()
    {
        OpenTable(mySlot: -1);
        StartMatch(FaceDown, 21);
        script.DividePot(4_000, (0, 1_000, 4_000));
        Host.Advance(3);
        Node prize = Pot.Node.Children.Single(static child => child is { Name: "heap", Active: true });
        Node lastCard = Host.Find("cards0").Get<CardRow>().Cards[^1];
        // The prize must land close to the last card without lying on its centre, so the distance
        // has a lower limit as well as an upper one.
        Assert.InRange(System.Numerics.Vector2.Distance(lastCard.CanvasPosition, prize.CanvasPosition), 60, 180);
    }

    private void ShowHand(int slot, string name, params int[] cards) => script.SendEvent("SHOW_PLAYER_CARD", message => message.WriteByte(slot).WriteByteList(cards).WriteString(name));

    /// <summary>
    /// Having no cards means a fold only when the table is opened during a match. At the start of a
    /// match the cards may simply follow later, one by one.
    /// </summary>
    [Fact]
    public void Players_without_cards_at_the_start_are_not_shown_as_folded()
    {
        OpenTable();
        script.StartMatch(1_000, [.. Enumerable.Range(0, 4).Select(slot => new BettingPlayer(slot, 1_000, 1_000))]);
        Assert.Equal("- - - - -", StatusTexts);
        script.DealCard(0, 8, potAmount: 4_000);
        script.DealCard(0, 21, potAmount: 4_000);
        Host.Advance(1);
        Assert.Equal("Đôi", HandName);
    }

    [Fact]
    public void Events_for_seats_that_do_not_exist_are_ignored()
    {
        OpenTable();
        // Sent before any match has started, so it must not leave a fold status behind in the
        // match that follows.
        script.SendFold(2);
        StartMatch(8, 21);
        script.SendFold(9);
        script.SendCheck(-1);
        script.SendRaise(7, 5_000);
        script.DealCard(12, 4, potAmount: 4_000);
        ShowHand(11, "Sảnh", 1, 2, 3, 4, 5);
        // Slot 8 would win everything but has no seat, so the pot must still hold 4,000
        // afterwards.
        script.DividePot(4_000, (0, 1_000, 0), (8, 1_000, 4_000));
        Host.Advance(3);
        Assert.Equal((4_000, "0 0 0 0 0", "- - - - -"), (Pot.Amount, BetAmounts, StatusTexts));
        Assert.DoesNotContain(Host.LogLines, line => line.Level >= LogLevel.Error);
    }

    [Fact]
    public void A_new_turn_unlocks_the_betting_buttons()
    {
        OpenTable();
        int checkCount = 0;
        client.Server.OnPlayerCommand("CHECK", (session, _) =>
        {
            checkCount++;
            session.Reply("CHECK");
        });
        StartMatch(8, 21);
        script.SetTurn(0, 20);
        script.EnterState("checkTurn");
        Host.Advance(0.5);
        Host.Click("buttons/check");
        Host.Advance(0.1);
        script.SendCheck(0);
        Host.Advance(0.5);
        Host.Click("buttons/check"); // this click is ignored, because the next card has not been shown yet
        Host.Advance(0.1);
        Assert.Equal(1, checkCount);
        script.DealCard(0, 9, potAmount: 4_000);
        // The state is still "checkTurn" and is not sent again, so the new turn alone has to
        // unlock the buttons.
        script.SetTurn(0, 20);
        Host.Advance(0.5);
        Host.Click("buttons/check");
        Host.Advance(0.1);
        Assert.Equal(2, checkCount);
    }

    /// <summary>
    /// The first click sends the command and locks the buttons, so the other four do nothing.
    /// Clicks that were meant for the old bet must not accept the new one, which costs 5,000 -
    /// 2,000 = 3,000 more. For this reason the new turn accepts clicks only after a short delay.
    /// </summary>
    [Fact]
    public void A_repeated_click_on_call_does_not_accept_a_new_raise()
    {
        OpenTable();
        int callCount = 0;
        client.Server.OnPlayerCommand("CALL", (_, _) => callCount++);
        StartMatch(8, 21);
        script.SendRaise(1, 2_000, 1_000);
        script.SetTurn(0, 20);
        script.EnterState("callTurn");
        Host.Advance(0.5);
        ClickCall(5);
        script.SendCall(0, 2_000, 1_000); // this event and the next three arrive at the same moment
        script.SendRaise(2, 5_000, 1_000);
        script.SetTurn(0, 20);
        script.EnterState("callTurn");
        ClickCall(3);
        Assert.Equal(1, callCount);
        Host.Advance(0.5);
        ClickCall(1);
        Assert.Equal(2, callCount);

        void ClickCall(int count)
        {
            for (int i = 0; i < count; i++)
            {
                Host.Click("buttons/call");
                Host.Advance(0.03);
            }
        }
    }

    /// <summary>
    /// The 1,000 paid at the start counts towards the limit. In the first case 6,500 is all the
    /// player has left, so it is not rounded. In the second case 6,500 remains until the limit but
    /// the player has more, so it is rounded down to 6,000. In the third case rounding 400 would
    /// give 0, so the whole rest is allowed.
    /// </summary>
    [Theory]
    [InlineData(7_500, 7_500, 6_500)] // the player's whole balance
    [InlineData(9_000, 7_500, 6_000)] // the player has more Gold than they can lose in this match
    [InlineData(9_000, 1_400, 400)] // less than one bet remains until this limit
    public void The_maximum_raise_is_a_multiple_of_the_bet_or_all_that_remains(long gold, int maxLoss, long maxRaise)
    {
        OpenTable();
        table.balanceChanged(0, gold, 0);
        script.StartMatch(1_000, [new(0, 1_000, 1_000, 8, 21) { MaxLoss = maxLoss }, new(1, 1_000, 1_000, FaceDown, 5)]);
        table.showToPanel(true);
        Host.Find("raise panel/slider").Get<Slider>().Value = 1;
        Assert.Equal(maxRaise, Host.Find("raise panel").Get<BetPanel>().Amount);
    }
}

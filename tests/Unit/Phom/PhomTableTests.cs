/*
 * Checks how the client's Phỏm table reacts to server events and what it sends back. Open must run
 * first: it logs in, prepares a scripted server, records the player's commands in the requests
 * list and then opens the table, which sets the script and table fields. A test then pushes events
 * through the script, lets time pass with Host.Advance so that animations and timers run, and
 * inspects the nodes on screen or the recorded requests. Events name players by slot, while the
 * nodes are named by seat, counted from the player.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Common;
using Korval.Games.Phom;

namespace Korval.Tests.Phom;

/// <summary>The client's table with scripted server events. The player has slot 2; slot 3 sits on the right, 0 at the top and 1 on the left.</summary>
public sealed class PhomTableTests : IDisposable
{
    /// <summary>
    /// Hand, Melds and Discards are kinds of card groups; the other values are slots. With the
    /// player in slot 2, Right, Top and Left appear as seats 1, 2 and 3 in names such as
    /// "player3/discards".
    /// </summary>
    private const int Hand = 1, Melds = 2, Discards = 4, Deck = -1, Me = 2, Right = 3, Top = 0, Left = 1;
    /// <summary>
    /// A code is 13 times the suit, in the order ♠ ♣ ♦ ♥, plus the rank, which starts at 0 for the
    /// ace: 33 = 2 * 13 + 7 is the 8♦.
    /// </summary>
    private static readonly int[] dealtCards = [3, 4, 5, 20, 33, 9, 23, 38, 51]; // 4♠ 5♠ 6♠ 8♣ 8♦ 10♠ J♣ K♦ K♥
    private readonly TestClient client = new();
    /// <summary>
    /// An entry holds the length of the command's name, followed by the bytes of its payload: TAKE
    /// becomes 4 and DROP_AVAILABLE_BAND 19. DROP_BAND and SEND_CARD both become 9.
    /// </summary>
    private readonly List<byte[]> requests = [];
    private TableScript script = null!;
    private PhomController table = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private OwnHand OwnHand => Host.Find("hand").Get<OwnHand>();
    private int[] Codes => [.. OwnHand.Cards.Select(card => card.Code)];

    /// <summary>
    /// Without any groups, the board is null and the table opens with no match in progress.
    /// </summary>
    private void Open(params ScriptedCardGroup[] board)
    {
        client.LogIn();
        PhomGame.Add(Host.Engine);
        script = new(client, Me, new(Me, "maytrang", 100), new(Right, "tom", 100), new(Top, "cua", 100), new(Left, "ca", 100))
        {
            States = [("take", 0), ("eat", 0), ("remove", 1), ("drop", 0), ("wait", 0)],
            Board = board.Length > 0 ? board : null,
            State = "wait",
        };
        foreach (string command in (string[])["TAKE", "EAT", "REMOVE", "DROP_AVAILABLE_BAND", "DROP_BAND", "SEND_CARD"])
        {
            client.Server.OnPlayerCommand(command, (session, request) =>
            {
                List<byte> bytes = [(byte)command.Length];
                // Reads the payload to its end, so that a test also notices surplus bytes.
                while (request.RemainingBytes > 0)
                {
                    bytes.Add((byte)request.ReadByte());
                }

                requests.Add([.. bytes]);
                session.Reply(command);
            });
        }

        table = script.OpenTable("Phom").Get<PhomController>();
    }

    /// <summary>
    /// The shared starting position: the player has nine cards, the others are known only by their
    /// number of cards, and the 8♥ on the left can be eaten with 8♣ 8♦.
    /// </summary>
    private void OpenInMatch() => Open(
        new(Me, Hand, dealtCards), new(Right, Hand) { Count = 9 }, new(Top, Hand) { Count = 9 }, new(Left, Hand) { Count = 9 },
        new(Right, Discards, 12), new(Top, Discards, 25), new(Left, Discards, 46)); // K♠ K♣ 8♥

    /// <summary>
    /// Takes a seat, not a slot: 0 is the player and 3 the left neighbour.
    /// </summary>
    private int[] GetCodes(int seat, string rowName) => [.. Host.Find($"player{seat}/{rowName}").Get<CardRow>().Codes];

    private void ClickCards(params int[] codes)
    {
        foreach (int code in codes)
        {
            // The card must be in the hand, or First throws. The click lands left of the card's
            // centre.
            Host.ClickAt(TestHost.GetCentre(OwnHand.Cards.First(card => card.Code == code).Node) - new Vector2(40, 0));
        }
    }

    [Fact]
    public void Joining_during_a_match_shows_all_cards_on_the_table()
    {
        Open(new(Me, Hand, dealtCards), new(Me, Melds, 46), new(Me, Discards, 1, 2), new(Right, Hand) { Count = 3 }, new(Right, Melds, 7, 8, 9, 10), new(Left, Hand) { Count = 0 });
        Assert.Equal(dealtCards.Order(), Codes.Order());
        Assert.Equal([[46], [1, 2], [7, 8, 9, 10]], (int[][])[GetCodes(0, "melds"), GetCodes(0, "discards"), GetCodes(1, "melds")]);
        // Seat 1 is the right neighbour with three cards, and seat 3 the left one, whose hand is
        // known to be empty.
        Assert.Equal([3, 0], [Host.Find("pile1").Get<HandPile>().Count, Host.Find("pile3").Get<HandPile>().Count]);
        Assert.True(Host.Find("deck").Active);
        Assert.Equal(2, Host.Find("melds in hand").Children.Count(tag => tag.Active)); // 4♠ 5♠ 6♠, and 8♣ 8♦ with the eaten 8♥
    }

    [Fact]
    public void Discards_stay_visible_beside_open_windows_until_they_make_room_for_a_revealed_hand()
    {
        Open(new(Me, Hand, dealtCards), new(Top, Hand) { Count = 9 }, new(Left, Discards, 10, 11, 12, 13), new(Right, Discards, 14, 15, 16, 17));
        // At first both side rows reach into the centre area; the revealed hand at the top then
        // has to push them outwards.
        Assert.Equal((true, true), (GetRange("player3/discards").Left > ICardTable.CentreAreaLeft, GetRange("player1/discards").Right < ICardTable.CentreAreaRight));
        script.ShowCards(Top, 36, 19, 18, 42, 41, 0, 1, 2, 3);
        Host.Advance(1);
        (float revealedLeft, float revealedRight) = GetRange("player2/shown");
        Assert.Equal((true, true), (GetRange("player3/discards").Right < revealedLeft, GetRange("player1/discards").Left > revealedRight));

        // A new match removes the revealed hand, so the side rows may move in again.
        script.StartMatch(new ScriptedCardGroup(Me, Hand, dealtCards));
        script.MoveCards([10], Left, Hand, Left, Discards);
        Host.Advance(1);
        Assert.True(GetRange("player3/discards").Left > ICardTable.CentreAreaLeft);

        (float Left, float Right) GetRange(string row)
        {
            // Takes the outer edges over all cards of the row. An empty row would throw, so the
            // rows need cards before the call.
            IReadOnlyList<Node> cards = Host.Find(row).Get<CardRow>().Cards;
            return (cards.Min(static card => card.ToCanvasPoint(default).X), cards.Max(static card => card.ToCanvasPoint(card.Size).X));
        }
    }

    // Each case moves cards from a player's hand, melds or discards to those of another player, and lists the expected cards.
    [Theory]
    [InlineData("own draw", new[] { 7 }, Deck, 0, Me, Hand, 10, "", "", "46")]
    [InlineData("own draw without a card", new int[0], Deck, 0, Me, Hand, 9, "", "", "46")]
    [InlineData("own eat", new[] { 46 }, Left, Discards, Me, Melds, 9, "46", "", "")]
    [InlineData("own discard", new[] { 51 }, Me, Hand, Me, Discards, 8, "", "51", "46")]
    [InlineData("a card that is not in the hand", new[] { 50 }, Me, Hand, Me, Discards, 9, "", "", "46")]
    [InlineData("own lay-down", new[] { 3, 4, 5 }, Me, Hand, Me, Melds, 6, "3 4 5", "", "46")]
    [InlineData("another's discard", new[] { 0 }, Left, Hand, Left, Discards, 9, "", "", "46 0")]
    [InlineData("a card that somebody sends", new[] { 0 }, Left, Hand, Me, Melds, 9, "0", "", "46")]
    [InlineData("from pile to pile", new[] { 46 }, Left, Discards, Me, Discards, 9, "", "46", "")]
    [InlineData("a slot that is not there", new[] { 51 }, 9, Hand, 9, Discards, 9, "", "", "46")]
    public void The_server_moves_cards_between_hands_melds_and_discards(string caseName, int[] cards, int fromSlot, int fromCardGroup, int toSlot, int toCardGroup, int handSize, string melds, string discards, string leftDiscards)
    {
        // The table starts with nine cards in the hand and the 8♥ on the left. An eaten card goes
        // to the melds and leaves the hand at nine, and a move with an unknown slot or card must
        // change nothing.
        OpenInMatch();
        script.MoveCards(cards, fromSlot, fromCardGroup, toSlot, toCardGroup);
        Host.Advance(0.6);
        // The case name is on both sides only so that a failure shows which case it was.
        Assert.Equal((caseName, handSize, melds, discards, leftDiscards), (caseName, Codes.Length, string.Join(' ', GetCodes(0, "melds")), string.Join(' ', GetCodes(0, "discards")), string.Join(' ', GetCodes(3, "discards"))));
    }

    [Fact]
    public void Cards_of_a_meld_are_grouped_in_the_players_hand()
    {
        OpenInMatch();
        script.MoveCards([46], Left, Discards, Me, Melds); // in their first turn, the player eats a card instead of drawing
        script.MoveCards([51], Me, Hand, Me, Discards); // and then discards another one
        script.MoveCards([6], Deck, 0, Me, Hand, 8); // 7♠, at the end of the hand
        Host.Advance(1);
        // The 7♠ arrives at the end of the hand but must move next to 4♠ 5♠ 6♠, whose run it
        // extends.
        Assert.Equal([3, 4, 5, 6], Codes[..4]);
        // The list includes the 8♥, which was already among the melds since it was eaten; it must
        // not appear there twice.
        script.MoveCards([3, 4, 5, 6, 20, 33, 46], Me, Hand, Me, Melds);
        script.MoveCards([9], Me, Hand, Me, Discards);
        Host.Advance(1);
        Assert.Equal([23, 38], Codes);
        Assert.Equal([3, 4, 5, 6, 20, 33, 46], GetCodes(0, "melds"));
        Assert.Equal([51, 9], GetCodes(0, "discards"));
    }

    /// <summary>
    /// After the command's length, DROP_BAND and SEND_CARD carry the number of cards in two bytes
    /// and then the codes: 0, 3, 3, 4, 5 means three cards, 3, 4 and 5. The cards are clicked as 5,
    /// 3, 4 but sent in ascending order. Laying all available melds sends no cards, even with one
    /// selected.
    /// </summary>
    [Theory]
    [InlineData("take", "take", new byte[] { 4 })]
    [InlineData("eat", "eat", new byte[] { 3 })]
    [InlineData("eat", "take instead", new byte[] { 4 })]
    [InlineData("remove", "remove", new byte[] { 6, 51 }, 51)]
    [InlineData("drop", "drop", new byte[] { 19 }, 51)]
    [InlineData("drop", "drop2", new byte[] { 9, 0, 3, 3, 4, 5 }, 5, 3, 4)]
    [InlineData("drop", "send", new byte[] { 9, 0, 1, 23 }, 23)]
    public void A_double_click_on_an_action_button_sends_one_request(string state, string button, byte[] expected, params int[] selectedCards)
    {
        OpenInMatch();
        script.EnterState(state);
        Host.Advance(0.4);
        ClickCards(selectedCards);
        Vector2 buttonCentre = TestHost.GetCentre(Host.Find(button));
        // No time passes between the two clicks, so the second one arrives before the server's
        // reply or the next state could hide the button.
        for (int i = 0; i < 2; i++)
        {
            Host.Engine.Input.Press(buttonCentre);
            Host.Engine.Input.Release(buttonCentre);
        }

        Host.Advance(0.2);
        Assert.Equal(expected, Assert.Single(requests));
    }

    [Fact]
    public void An_invalid_selection_shows_a_message_and_sends_nothing()
    {
        OpenInMatch();
        script.EnterState("remove");
        Host.Advance(0.5);
        // Nothing is selected at the first click, and two cards are at the second; a discard needs
        // exactly one.
        Host.Click("remove");
        ClickCards(51, 38);
        Host.Click("remove");
        Assert.Equal(["Bạn chưa chọn bài", "Bạn không được chọn quá 2 quân bài"], client.Panels.ShownTexts);
        Assert.Empty(requests);
    }

    [Theory]
    [InlineData(Me, "take", 1)]
    [InlineData(Me, "remove", 0)]
    [InlineData(Left, "take", 0)]
    public void A_card_is_drawn_automatically_in_the_last_second_of_the_turn(int slot, string state, int requestCount)
    {
        OpenInMatch();
        // Of the 10 seconds, 2 have already passed, which leaves 8. The last second therefore
        // begins after 7: nothing may be sent at 6.9, but a draw must follow soon after.
        script.SetTurn(slot, 10, 2);
        script.EnterState(state);
        script.SetTurn(Right, 0); // a turn without time is ignored
        Host.Advance(6.9);
        Assert.Empty(requests);
        Host.Advance(5);
        Assert.Equal(requestCount, requests.Count);
    }

    [Fact]
    public void A_discard_that_the_player_can_take_is_raised_with_the_matching_cards()
    {
        OpenInMatch();
        script.EnterState("eat");
        Host.Advance(0.6);
        Node edibleCard = Host.Find("player3/discards").Get<CardRow>().Cards[^1];
        Assert.Equal(1.2f, edibleCard.Scale.X, 0.01);
        // Only 8♣ and 8♦ form a meld with the 8♥, so just these two cards rise in the hand.
        Assert.Equal([20, 33], OwnHand.Cards.Where(card => card.Node.Get<CardView>().OffsetY > 5).Select(card => card.Code));
        script.EnterState("wait");
        Host.Advance(0.4);
        Assert.Equal(0.8f, edibleCard.Scale.X, 0.01);
        Assert.DoesNotContain(OwnHand.Cards, card => card.Node.Get<CardView>().OffsetY > 5);
    }

    // The button for the next action, such as discarding a card, lies in the same place as the draw button.
    [Theory]
    [InlineData("remove", true, new byte[] { 6, 51 })]
    [InlineData("remove", false, new byte[] { 6, 51 })]
    [InlineData("drop", true, new byte[] { 19 })]
    [InlineData("drop", false, new byte[] { 19 })]
    public void A_late_click_on_draw_does_not_trigger_the_next_button(string nextState, bool drawsManually, byte[] expectedRequest)
    {
        OpenInMatch();
        script.SetTurn(Me, 10, 2);
        script.EnterState("take");
        // Selects a card in advance, so that a click that wrongly reached the discard button would
        // send a request and be noticed.
        ClickCards(51);
        Host.Advance(0.3);
        Vector2 buttonCentre = TestHost.GetCentre(Host.Find("take"));
        if (drawsManually)
        {
            Host.ClickAt(buttonCentre);
        }

        // With 8 seconds left in the turn, waiting 0.3 + 7 seconds passes the point where the
        // client draws by itself.
        Host.Advance(drawsManually ? 1 : 7);
        Assert.Equal([4], Assert.Single(requests));
        script.MoveCards([7], Deck, 0, Me, Hand);
        script.EnterState(nextState);
        // These clicks come within the first 0.2 seconds of the new state and must be ignored. The
        // one after the loop comes at about 0.6 seconds and must work again.
        for (int i = 0; i < 3; i++)
        {
            Host.ClickAt(buttonCentre);
            Host.Advance(0.1);
        }

        Host.Advance(0.3);
        Assert.Single(requests);
        Host.ClickAt(buttonCentre);
        Assert.Equal(expectedRequest, requests[^1]);
    }

    [Fact]
    public void A_player_can_discard_immediately_after_laying_melds()
    {
        OpenInMatch();
        script.SetTurn(Me, 20);
        script.EnterState("drop");
        Host.Advance(0.5);
        Host.Click("buttons/drop");
        // No time passes after the new state, so the pause that protects against late clicks on
        // the draw button must not apply here.
        script.EnterState("remove");
        ClickCards(51);
        Host.Click("buttons/remove");
        Assert.Equal([6, 51], requests[^1]);
    }

    [Fact]
    public void A_taken_discard_stays_reserved_for_its_meld()
    {
        OpenInMatch();
        script.MoveCards([7], Left, Hand, Left, Discards); // 8♠
        script.MoveCards([7], Left, Discards, Me, Melds); // forms a meld with 8♣ 8♦
        script.MoveCards([6], Deck, 0, Me, Hand);
        script.EnterState("drop");
        Host.Advance(0.5);
        // The run is laid without the 8♠, which was eaten for the eights. The button to lay melds
        // must therefore stay, because 8♠ 8♣ 8♦ is still to come.
        script.MoveCards([4, 5, 6], Me, Hand, Me, Melds); // 5♠ 6♠ 7♠ without the eaten 8♠
        script.EnterState("drop");
        Host.Advance(0.5);
        Assert.True(Host.Find("buttons/drop").Active);
        script.MoveCards([7, 20, 33], Me, Hand, Me, Melds);
        script.EnterState("drop");
        Host.Advance(0.5);
        // Of the cards left in the hand, only the 4♠ continues a laid meld, 5♠ 6♠ 7♠, so the table
        // offers to send it.
        Assert.True(Host.Find("send now").Active);
    }

    [Fact]
    public void Cards_that_fit_other_players_melds_are_preselected()
    {
        OpenInMatch();
        script.MoveCards([8, 7, 6], Right, Hand, Right, Melds);
        script.MoveCards([3, 4, 5], Me, Hand, Me, Melds);
        script.EnterState("drop");
        Host.Advance(0.5);
        Assert.Equal([9], OwnHand.SelectedCodes); // 10♠ on 7♠ 8♠ 9♠
        Host.Click("send now");
        Assert.Equal([9, 0, 1, 9], Assert.Single(requests));
        script.MoveCards([9], Me, Hand, Right, Melds);
        Host.Advance(0.5);
        Assert.Equal([6, 7, 8, 9], GetCodes(1, "melds").Order());
    }

    [Fact]
    public void A_match_that_ends_during_a_drag_does_not_affect_the_next_match()
    {
        OpenInMatch();
        // The mouse button stays down, so the drag is still going on when the match ends.
        Host.Drag(TestHost.GetCentre(OwnHand.Cards[0].Node), TestHost.GetCentre(OwnHand.Cards[4].Node), release: false);
        script.ShowCards(Me, dealtCards);
        // 2♠ 3♠ 4♠ are worth 2 + 3 + 4 = 9 points, the text expected below.
        script.ShowCards(Right, 1, 2, 3);
        // Each entry is a slot, a place and a change of the balance. Place 0 gives "MÓM", and a
        // place without a title, such as 9, gives an empty text.
        script.EndMatch((Right, 1, 6_000), (Top, 2, -1_000), (Left, 9, -1_000), (Me, 0, -4_000));
        Host.Advance(0.5);
        Assert.Equal("9 điểm", Host.Find("player1/points").Get<TextTag>().Text);
        Host.Advance(3);
        Assert.Equal(["MÓM", "NHẤT", "NHÌ", ""], table.Seats.Select(seat => seat.StatusTag.Text));
        Assert.Equal(3, client.Panels.ShownTexts.Count(text => text == "10 coins line"));

        // The new match begins while the old result is still on screen. After six seconds, no
        // delayed step of the old match may have cleared the new cards or left a status text
        // behind.
        script.StartMatch(new ScriptedCardGroup(Me, Hand, 7, 8), new ScriptedCardGroup(Right, Hand) { Count = 9 });
        Host.Advance(6);
        Assert.Equal([7, 8], Codes);
        Assert.Equal(["", "", "", ""], table.Seats.Select(seat => seat.StatusTag.Text));
        Assert.Equal((0, 9), (GetCodes(1, "shown").Length, Host.Find("pile1").Get<HandPile>().Count));
        // A click selects a card again only if the interrupted drag has been given up.
        ClickCards(7);
        Assert.Equal([7], OwnHand.SelectedCodes);
    }

    [Fact]
    public void A_player_leaving_after_the_match_can_read_the_result_first()
    {
        OpenInMatch();
        // Leaving is only requested here; the scene must not change until the result has been
        // visible for about four seconds.
        Host.Click("back");
        script.ShowCards(Right, 1, 2, 3);
        script.EndMatch((Right, 1, 6_000), (Top, 2, -1_000), (Left, 3, -1_000), (Me, 0, -4_000));
        Host.Advance(3.8);
        Assert.Equal(("Phom", "MÓM"), (Host.Engine.Scenes.CurrentName, table.Seats[0].StatusTag.Text));
        Host.Advance(0.5);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void The_result_stays_hidden_until_the_winning_cards_arrive()
    {
        OpenInMatch();
        // Announces the full hand before its cards are known. The cards of another player must not
        // start the display, and the new balance has to wait as well.
        script.SetAttribute(Top, "full_band");
        script.ShowCards(Right, 1, 2, 3);
        table.balanceChanged(Top, 5_100, 0);
        script.EndMatch((Top, 5, 5_000), (Left, -1, -5_000));
        Host.Advance(0.5);
        Assert.Equal((false, "100"), (Host.Find("full hand/letter").Active, table.Seats[2].Node.Get<Label>("plate/money/amount").Text));
        script.ShowCards(Top, 13, 14, 15, 17, 30, 43, 22, 35, 48);
        Host.Advance(0.5);
        Assert.Equal(9, Host.Find("full hand").FindAll<CardView>().Count());
        Host.Advance(2.7);
        // Compares two positions half a second apart, because an amount that jumped to its place
        // would be hard to read.
        float loss = table.Seats[3].Node.Find("change")!.Y;
        Host.Advance(0.5);
        Assert.True(table.Seats[3].Node.Find("change")!.Y > loss + 1); // the amount moves slowly
        Host.Advance(1.5);
        Assert.Equal("5,100", table.Seats[2].Node.Get<Label>("plate/money/amount").Text);
    }

    [Theory]
    [InlineData(Me)]
    [InlineData(Top)]
    public void A_full_hand_is_shown_alone_and_then_laid_on_the_table(int winner)
    {
        OpenInMatch();
        // A♣ 2♣ 3♣, three fives and three tens: nine cards, all in melds.
        int[] fullHand = [13, 14, 15, 17, 30, 43, 22, 35, 48];
        // The player's own hand must match the cards that are revealed, so it is replaced only if
        // the player wins.
        script.SendEvent("SET_CARDS", message => message.WriteShort(0).WriteByte(-1).WriteByteList(winner == Me ? fullHand : dealtCards));
        script.SetAttribute(winner, "full_band");
        script.ShowCards(winner, fullHand);
        script.EndMatch((winner, 5, 5_000), (Left, -1, -5_000));
        Host.Advance(1.2);
        Assert.Equal((true, 9), (Host.Find("full hand/letter").Active, Host.Find("full hand").FindAll<CardView>().Count()));
        // The other seats fade out completely while the full hand is displayed, and return once it
        // lies on the table.
        Assert.Equal(0, Host.Find("player1").Alpha);
        Host.Advance(2);
        Assert.Equal(fullHand.Order(), GetCodes(winner == Me ? 0 : 2, "melds").Order());
        Assert.Equal((false, 1f), (Host.Find("full hand/letter").Active, Host.Find("player1").Alpha));
        // All cards of the winner are in melds, so no points are shown.
        Assert.False(Host.Find(winner == Me ? "own points" : "player2/points").Active);
        Host.Advance(3);
        Assert.Empty(Codes);
    }

    [Fact]
    public void A_player_without_cards_is_shown_with_0_points()
    {
        // All nine cards of the player are already laid and the hand group is missing, which must
        // count as an empty hand.
        Open(new(Me, Melds, dealtCards), new(Right, Hand) { Count = 1 }, new(Top, Hand) { Count = 1 }, new(Left, Hand) { Count = 1 });
        script.EnterState("wait");
        script.ShowCards(Right, 4);
        script.ShowCards(Top);
        script.EndMatch((Top, 1, 6_000), (Me, 2, -1_000), (Right, 3, -2_000), (Left, 4, -3_000));
        Host.Advance(1);
        // Left never shows any cards, so that label stays hidden and gives an empty text, unlike
        // Top, who shows an empty hand and gets 0 points.
        Assert.Equal(["0 điểm", "5 điểm", "0 điểm", ""], new[] { "player0/points", "player1/points", "player2/points", "player3/points" }
            .Select(path => Host.Find(path) is { Active: true } points ? points.Get<TextTag>().Text : ""));
        Assert.False(Host.Find("own points").Active); // this label belongs to a hand with cards
    }

    [Fact]
    public void A_match_starts_even_if_the_server_sends_only_the_players_hand()
    {
        Open();
        script.EnterState("remove");
        script.EndMatch((Right, 1, 6_000), (Me, 0, -6_000)); // ends the previous match
        Host.Advance(8);
        script.StartMatch(new ScriptedCardGroup(Me, Hand, [.. dealtCards, 0]));
        Host.Advance(1.5);
        // The event has no groups for the other players, so the client has to assume nine cards
        // for each of them.
        Assert.Equal([9, 9, 9], Enumerable.Range(1, 3).Select(seat => Host.Find("pile" + seat).Get<HandPile>().Count));
        // The state from before the match still allows a discard, but the button waits until the
        // turn is known to be the player's. It then appears at once, without any time passing.
        Assert.False(Host.Find("buttons/remove").Active);
        script.SetTurn(Me, 20);
        Assert.True(Host.Find("buttons/remove").Active);
    }

    [Fact]
    public void Cards_can_be_added_to_other_players_melds_after_all_melds_are_laid()
    {
        OpenInMatch();
        script.MoveCards([8, 7, 6], Right, Hand, Right, Melds);
        // The state comes before the player's own melds are laid and is not sent again, so the
        // table must offer the 10♠ for 7♠ 8♠ 9♠ after the later events alone.
        script.EnterState("drop");
        script.MoveCards([3, 4, 5], Me, Hand, Me, Melds);
        script.SetTurn(Me, 20);
        Host.Advance(0.5);
        Assert.Equal((true, 9), (Host.Find("send now").Active, Assert.Single(OwnHand.SelectedCodes)));
    }
}

/*
 * Tests a match as the client shows it: seats, turns, played cards, announcements and results.
 * Open logs in, registers the game and opens a scripted table; Deal starts a match for a local
 * player in slot 0 and waits for the cards. The script then sends server events, and the tests
 * read the hand, piles, seats, table and banner. Some events are shown with a delay or queued
 * behind others, so several tests check one moment before a change and one after it. Slots are
 * places on the server, while seats and piles are counted from the bottom of the screen.
 */
using Korval.CardTable;
using Korval.Games.TienLen;

namespace Korval.Tests.TienLen;

/// <summary>A match from the countdown to the results.</summary>
public sealed partial class TienLenMatchTests : IDisposable
{
    private readonly TestClient client = new();
    private TableScript script = null!;
    private TLMNControler table = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private OwnHand Hand => Host.Find("hand").Get<OwnHand>();
    /// <summary>
    /// Starts at the bottom seat. The local player's own pile is 0, because those cards are shown
    /// in the hand.
    /// </summary>
    private int[] PileCounts => [.. Enumerable.Range(0, 4).Select(seat => Host.Find("pile" + seat).Get<HandPile>().Count)];
    private string Scene => Host.Engine.Scenes.CurrentName;

    /// <summary>
    /// Must run before Deal, as it sets script and table. With a board the client joins a running
    /// match, in state "wait" with the turn at slot 1; without one the table waits for a match to
    /// start. With mySlot -1 the client is a spectator.
    /// </summary>
    private void Open(int mySlot = 0, params ScriptedCardGroup[] board)
    {
        client.LogIn();
        TienLenGame.Add(Host.Engine);
        script = new(client, mySlot, new(0, mySlot == 0 ? "maytrang" : "oc", 100), new(1, "tom", 100), new(2, "cua", 100))
        {
            Board = board.Length > 0 ? board : null,
            Turn = board.Length > 0 ? (1, 20, 5) : (-1, 0, 0),
            State = board.Length > 0 ? "wait" : "waitStart",
        };
        table = script.OpenTable("TLMN").Get<TLMNControler>();
    }

    /// <summary>
    /// Gives the open cards to slot 0, so it suits a local player in that slot. The 1.5 seconds let
    /// the deal finish before the test goes on.
    /// </summary>
    private void Deal(params int[] ownCards)
    {
        script.StartMatch(new ScriptedCardGroup(0, 1, ownCards), new ScriptedCardGroup(1, 1) { Count = 13 }, new ScriptedCardGroup(2, 1) { Count = 13 });
        Host.Advance(1.5);
    }

    [Fact]
    public void Joining_during_a_match_shows_all_cards_on_the_table()
    {
        // Slot -1 holds the cards on the table, here 12 and 25.
        Open(0, new ScriptedCardGroup(0, 1, 3, 4, 5), new ScriptedCardGroup(0, 2), new ScriptedCardGroup(1, 1) { Count = 7 }, new ScriptedCardGroup(2, 1) { Count = 2 }, new ScriptedCardGroup(-1, 1, 12, 25));
        Assert.Equal([3, 4, 5], Hand.Cards.Select(card => card.Code));
        Assert.Equal([0, 7, 2, 0], PileCounts);
        Assert.Equal(2, Host.Find("plays").Get<PlayArea>().CardCount);
        script.PlayCards(1, 7, 20, 33);
        // Slot 1 has played three of its seven cards, so four are left. The count changes without
        // any wait.
        Assert.Equal([0, 4, 2, 0], PileCounts);
        script.SendEvent("CLEAR_CARDS");
        Assert.Equal(0, Host.Find("plays").Get<PlayArea>().CardCount);
    }

    [Fact]
    public void A_spectator_sees_the_player_at_the_bottom_seat_play_cards()
    {
        Open(-1, new ScriptedCardGroup(0, 1) { Count = 5 }, new ScriptedCardGroup(1, 1) { Count = 7 });
        script.PlayCards(0, 7, 20);
        script.EnterState("turn");
        Assert.Equal([3, 7, 0, 0], PileCounts);
        // Even in the state "turn" a spectator gets no play button.
        Assert.False(Host.Find("fire").Active);
        script.EndMatch((0, 1, 10), (1, 4, -10));
        Assert.DoesNotContain(Host.LogLines, line => line.Level >= LogLevel.Error);
    }

    [Fact]
    public void A_player_who_loses_their_seat_can_leave_during_the_match()
    {
        Open();
        Deal(1, 2, 3);
        script.EnterState("turn");
        script.RemovePlayer(0);
        Assert.Equal((false, 0), (Host.Find("fire").Active, Hand.Cards.Count));
        // Without a seat the player has no match to finish, so the click leaves at once instead of
        // registering.
        Host.Click("back");
        Host.Advance(0.1);
        Assert.Equal("TableList", Scene);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_player_moved_to_another_seat_keeps_their_cards(bool leavesOldSeatFirst)
    {
        Open();
        Deal(1, 2, 3);
        // The script changes first, because the events may make the client ask for the table
        // again, and the answer must then already show slot 3.
        ScriptedPlayer movedPlayer = script.Players[0] with { Slot = 3 };
        (script.MySlot, script.Players[0], script.State) = (3, movedPlayer, "wait");
        script.Board = [new(3, 1, 1, 2, 3), new(1, 1) { Count = 13 }, new(2, 1) { Count = 13 }];
        foreach (Action sendEvent in (Action[])(leavesOldSeatFirst ? [() => script.RemovePlayer(0), () => script.SeatPlayer(movedPlayer)] : [() => script.SeatPlayer(movedPlayer), () => script.RemovePlayer(0)]))
        {
            sendEvent();
        }

        Host.Advance(0.2);
        Assert.Equal([1, 2, 3], Hand.Cards.Select(card => card.Code));
        // Seen from slot 3, slot 1 is pile (1 - 3 + 4) % 4 = 2 and slot 2 is pile 3.
        Assert.Equal([0, 0, 13, 13], PileCounts);
        Assert.False(Host.Find("watching").Active);
    }

    /// <summary>
    /// The view turns when the local player loses slot 1. Slot 2 is seat 1 as long as the seats are
    /// counted from slot 1; for a spectator they are counted from slot 0, so slot 2 becomes seat 2.
    /// Its tag has to follow, and the turn tag has to go.
    /// </summary>
    [Fact]
    public void Status_tags_move_with_their_players_to_new_seats()
    {
        Open(1);
        script.StartMatch(new ScriptedCardGroup(1, 1, 1, 2, 3), new ScriptedCardGroup(0, 1) { Count = 13 }, new ScriptedCardGroup(2, 1) { Count = 13 });
        script.SetTurn(1, 20);
        script.EnterState("turn");
        script.SetAttribute(2, "freeze");
        Assert.Equal(["Đến lượt bạn", "CÓNG", "", ""], GetStatusTexts());
        script.RemovePlayer(1);
        Assert.Equal(["", "", "CÓNG", ""], GetStatusTexts());

        string[] GetStatusTexts() => [.. table.Seats.Select(static seat => seat.StatusTag.Text)];
    }

    /// <summary>
    /// Passing needs cards on the table to pass on. The button therefore looks disabled at first,
    /// is released when slot 1 plays, and looks disabled again as soon as the table is cleared.
    /// </summary>
    [Fact]
    public void The_player_who_starts_a_round_cannot_pass()
    {
        Open();
        Deal(1, 2, 3);
        Button passButton = Host.Find("pass").Get<Button>();
        script.EnterState("turn");
        Assert.Equal(("Đến lượt bạn", true), (table.Seats[0].StatusTag.Text, passButton.LooksDisabled));
        script.EnterState("wait");
        Assert.Equal("", table.Seats[0].StatusTag.Text);
        script.EnterState("turn");
        script.SetTurn(1, 20);
        script.PlayCards(1, 7);
        Host.Advance(0.5);
        // The state is still "turn", but the turn event for slot 1 has removed the tag.
        Assert.Equal(("", false), (table.Seats[0].StatusTag.Text, passButton.LooksDisabled));
        script.SendEvent("CLEAR_CARDS");
        Assert.True(passButton.LooksDisabled);
    }

    /// <summary>
    /// The client marks a pass by itself when the turn moves on without cards, but only after a
    /// pause. Cards that arrive within the pause, such as the 8 of slot 2, prevent the mark; after
    /// 0.4 seconds it is visible. An explicit pass_turn shows at once.
    /// </summary>
    [Fact]
    public void A_turn_that_ends_without_played_cards_is_shown_as_a_pass()
    {
        Open();
        Deal(1, 2, 3);
        script.SetTurn(1, 20);
        script.PlayCards(1, 7);
        script.SetTurn(2, 20);
        script.SetTurn(1, 20);
        script.PlayCards(2, 8); // arrives after the next turn has begun
        Host.Advance(0.5);
        Assert.All(table.Seats, seat => Assert.Equal("", seat.StatusTag.Text));
        script.SetAttribute(1, "pass_turn");
        Assert.Equal("Bỏ lượt", table.Seats[1].StatusTag.Text);
        script.SetTurn(2, 20);
        Host.Advance(2);
        Assert.Equal("", table.Seats[1].StatusTag.Text);
        script.SetTurn(0, 20);
        Host.Advance(0.4);
        Assert.Equal(["", "", "Bỏ lượt", ""], table.Seats.Select(seat => seat.StatusTag.Text));
        script.SetTurn(1, 20); // several events arrive together after a pause
        script.PlayCards(1, 9);
        script.EnterState("turn");
        script.SetTurn(0, 20);
        // The last turn of slot 0 ended without cards, so a pass mark could be due, but the turn
        // has already come back. The tag for the current turn must win.
        Host.Advance(0.5);
        Assert.Equal("Đến lượt bạn", table.Seats[0].StatusTag.Text);
        script.EndMatch((1, 1, 10), (0, 4, -5), (2, 4, -5));
        Host.Advance(2);
        Assert.Equal(["BÉT", "NHẤT", "BÉT", ""], table.Seats.Select(seat => seat.StatusTag.Text));
    }

    [Fact]
    public void A_turn_event_without_a_time_limit_does_not_stop_the_clock()
    {
        Open();
        Deal(1, 2, 3);
        script.SetTurn(1, 20);
        // A time limit of zero leaves the clock with slot 1 and does not mark a pass, even after
        // the pause in which one would appear.
        script.SetTurn(2, 0);
        Host.Advance(0.5);
        Assert.Equal((true, ""), (table.Seats[1].HasClock, table.Seats[1].StatusTag.Text));
        script.PlayCards(1, 7);
        Assert.False(table.Seats[1].HasClock); // the player has acted, so the clock stops
        script.SetTurn(1, 20);
        // Slot -1 is no player, so no clock may keep running.
        script.SetTurn(-1, 20);
        Assert.DoesNotContain(table.Seats, seat => seat.HasClock);
    }

    [Fact]
    public void Results_are_shown_only_after_the_last_played_cards_have_landed()
    {
        Open();
        Deal(1, 2, 3);
        for (int play = 0; play < 5; play++)
        {
            script.PlayCards(1 + play % 2, 10 + play, 23 + play);
            Host.Advance(0.5);
        }

        Assert.Equal(10, Host.Find("plays").Get<PlayArea>().CardCount);
        script.PlayCards(0, 1, 2, 3);
        script.EndMatch((0, 1, 50), (1, 4, -50));
        // The result waits for the last cards: there is no tag at 0.2 seconds, and it is there by
        // 0.4.
        Host.Advance(0.2);
        Assert.Equal("", table.Seats[0].StatusTag.Text);
        Host.Advance(0.2);
        Assert.Equal("NHẤT", table.Seats[0].StatusTag.Text);

        // Sends 180 more cards without a clear. The count must stay below 70, so older cards have
        // to be removed along the way.
        for (int i = 0; i < 60; i++)
        {
            script.PlayCards(1, 10, 11, 12);
            Host.Advance(0.4);
        }

        Assert.True(Host.Find("plays").Get<PlayArea>().CardCount < 70);
    }

    /// <summary>
    /// Seen from slot 1, slot 0 is seat (0 - 1 + 4) % 4 = 3, so seats 0 and 3 are offered. When
    /// slot 2 is taken instead, its player appears in seat 1, and seat 3 disappears because both
    /// places are filled.
    /// </summary>
    [Fact]
    public void A_table_for_two_offers_only_two_seats()
    {
        client.LogIn();
        TienLenGame.Add(Host.Engine);
        script = new(client, 1, new ScriptedPlayer(1, "maytrang", 100));
        // Has to be set before the table opens, so that the table is built for two.
        client.Session.table = client.Session.table! with { Seats = 2 };
        table = script.OpenTable("TLMN").Get<TLMNControler>();
        Assert.Equal([true, false, false, true], table.Seats.Select(seat => seat.Node.Active));
        script.SeatPlayer(new(0, "tom", 100));
        Assert.Equal([true, false, false, true], table.Seats.Select(seat => seat.Node.Active));
        script.RemovePlayer(0);
        script.SeatPlayer(new(2, "cua", 100)); // a player is shown wherever the server seats them
        Assert.Equal([true, true, false, false], table.Seats.Select(seat => seat.Node.Active));
    }

    [Fact]
    public void Clearing_the_previous_match_does_not_affect_the_new_match()
    {
        Open();
        Deal(1, 2, 3);
        script.SetAttribute(1, "freeze");
        script.EndMatch((0, 1, 1_000), (1, 4, -600), (2, 2, -400));
        Host.Advance(0.5);
        Assert.False(Host.Find("pile1/count").Active);
        // Slot 1 finished with place 4, which otherwise gives "BÉT", but the tag set by freeze
        // stays.
        Assert.Equal(["NHẤT", "CÓNG", "HÒA", ""], table.Seats.Select(seat => seat.StatusTag.Text));
        Assert.Equal("-600", Host.Find("seat1/change").Get<Label>().Text);
        Assert.Equal(2, client.Panels.ShownTexts.Count(text => text == "10 coins line"));

        Host.Advance(2.5);
        // A delayed clearing of the old match could still be due here. The five seconds below give
        // it time to run, and it must not take the new cards or end the new match.
        Deal(4, 5, 6, 7);
        Assert.All(table.Seats, seat => Assert.Equal("", seat.StatusTag.Text));
        Host.Advance(5);
        Assert.Equal([4, 5, 6, 7], Hand.Cards.Select(card => card.Code));
        Assert.True(table.isPlaying);
    }

    /// <summary>
    /// Deal itself takes 1.5 seconds, so the change of Gold is checked 1.5, 3 and 5.5 seconds after
    /// the end. It is still visible at 3 seconds, across the new deal, and gone at 5.5.
    /// </summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(1.5, true)]
    [InlineData(4, false)] // the player has already read the result
    public void Results_stay_readable_when_the_next_match_begins_immediately(double secondsUntilNextMatch, bool isShown)
    {
        Open();
        Deal(3, 4);
        script.EnterState("turn");
        script.EndMatch((0, 1, 3_000), (1, 4, -3_000));
        Host.Advance(secondsUntilNextMatch);
        Deal(5, 6);
        Assert.Equal("", table.Seats[0].StatusTag.Text); // the tag belonged to the previous match
        Node change = Host.Find("seat0/change");
        Assert.Equal((isShown, 2), (change.Active, Hand.Cards.Count));
        Host.Advance(2);
        Assert.False(change.Active);
    }

    /// <summary>
    /// Looks for the card views and not at CardCount, which drops to 0 as soon as the clear
    /// arrives. The card is still opaque after 0.35 seconds and removed by 0.85.
    /// </summary>
    [Fact]
    public void The_last_cards_played_in_a_round_stay_visible_briefly()
    {
        Open();
        Deal(3, 4);
        script.PlayCards(1, 7);
        script.SendEvent("CLEAR_CARDS");
        Host.Advance(0.35);
        Assert.Equal(1, Host.Find("plays").FindAll<CardView>().Single().Node.Alpha);
        Host.Advance(0.5);
        Assert.Empty(Host.Find("plays").FindAll<CardView>());
    }

    /// <summary>
    /// The second move waits until the first has been visible for a while, and the banner waits
    /// with the cards it belongs to.
    /// </summary>
    [Fact]
    public void Moves_that_arrive_together_are_shown_one_after_another()
    {
        Open();
        Deal(1, 2, 3);
        script.PlayCards(1, 7);
        script.PlayCards(2, 8, 21, 34, 47);
        script.SetAttribute(2, "quad_pair");
        Host.Advance(0.3);
        Assert.Equal(("7", false), (GetCardsOnTable(), Host.Find("banner").Active));
        Host.Advance(0.4);
        Assert.Equal(("7 8 21 34 47", true), (GetCardsOnTable(), Host.Find("banner").Active));

        string GetCardsOnTable() => string.Join(' ', Host.Find("plays").FindAll<CardView>().Select(static card => card.Code));
    }

    /// <summary>
    /// In the test above the second move is still waiting after 0.3 seconds. At that pace twelve
    /// moves, with eleven pauses, would take more than 3.3 seconds, so a long queue has to run
    /// faster.
    /// </summary>
    [Fact]
    public void Many_moves_that_arrive_together_are_shown_within_two_seconds()
    {
        Open();
        Deal(1, 2, 3);
        for (int card = 10; card < 22; card++)
        {
            script.PlayCards(1 + card % 2, card);
        }

        Host.Advance(2);
        Assert.Equal(12, Host.Find("plays").Get<PlayArea>().CardCount);
    }

    /// <summary>
    /// The pass is the latest news about slot 1. Its play of 8 is shown late because of the queue
    /// and must not lift the shade from pile 1.
    /// </summary>
    [Fact]
    public void A_pass_that_arrives_together_with_earlier_moves_stays_marked()
    {
        Open();
        Deal(1, 2, 3);
        script.PlayCards(2, 7);
        script.PlayCards(1, 8);
        script.PlayCards(2, 9);
        script.SetAttribute(1, "pass_turn");
        Host.Advance(2);
        Assert.Equal([0, 1, 0], new[] { 0, 1, 2 }.Select(seat => Host.Find($"pile{seat}").FindAll<CardView>(includeHidden: true).First().ShadeStrength));
    }

    /// <summary>
    /// Follows one banner through time. The white win is still shown at 1.5 and 2.2 seconds, after
    /// "bet" and quad_pair; the finish sent at 2.2 has replaced it by 2.9. The empty key then hides
    /// the banner early, and the last white win is still up after 2.9 seconds.
    /// </summary>
    [Fact]
    public void A_special_hand_is_announced_for_three_seconds()
    {
        Open();
        Deal(1, 2, 3);
        List<string> announcements = [];
        foreach ((string key, int kind, double waitSeconds) in ((string, int, double)[])[("white_win", 0, 1.4), ("bet", 0, 0.1), ("quad_pair", 1, 0.7), ("finish_by_3_of_spade_success", 2, 0.7), ("", 0, 0.4), ("white_win", 0, 2.9)])
        {
            script.SetAttribute(1, key, kind);
            Host.Advance(waitSeconds);
            announcements.Add(Host.Find("banner").Active ? Host.Find("banner").Get<Label>("title").Text : "");
        }

        Assert.Equal(["THẮNG TRẮNG", "THẮNG TRẮNG", "THẮNG TRẮNG", "Kết 3 bích", "", "THẮNG TRẮNG"], announcements);
    }

    /// <summary>
    /// Codes with the same remainder by 13 share a rank: 1, 14, 27 and 40 are the four 2s. A hand
    /// can fit two names, and the more special one is expected: the codes 3 to 7, each with its
    /// partner 13 higher, plus 1 and 14 make six pairs, yet the name is that of five consecutive
    /// pairs.
    /// </summary>
    [Theory]
    [InlineData("Sảnh rồng", 2, 16, 30, 44, 6, 7, 8, 9, 10, 11, 12, 13, 14)]
    [InlineData("Tứ quý 2", 1, 14, 27, 40, 6, 7, 8, 9, 10, 11, 12, 2, 4)]
    [InlineData("Sáu đôi", 1, 14, 2, 15, 5, 18, 7, 20, 9, 22, 11, 24, 0)]
    [InlineData("Năm đôi thông", 3, 16, 4, 17, 5, 18, 6, 19, 7, 20, 1, 14, 0)]
    [InlineData("Ba đôi thông có 3 bích", 2, 15, 3, 16, 4, 17, 6, 7, 8, 9, 10, 12, 1)]
    [InlineData("", -12, -1)] // face-down cards
    public void A_hand_that_wins_when_it_is_dealt_is_announced_by_name(string name, params int[] cards)
    {
        Open();
        Deal(1, 2, 3);
        script.SetAttribute(1, "white_win");
        // Slot 0 reveals its cards first, but the name must come from slot 1, which has the
        // attribute.
        script.ShowCards(0, 1, 2, 3);
        script.ShowCards(1, cards);
        Assert.Equal(name, Host.Find("banner/detail").Get<TextTag>().Text);
        Assert.True(Host.Find("felt light").Active);
    }

    [Fact]
    public void Revealed_cards_never_hide_the_rank_of_another_card()
    {
        Open(-1);
        script.SeatPlayer(new(3, "oc", 100));
        script.StartMatch([.. Enumerable.Range(0, 4).Select(slot => new ScriptedCardGroup(slot, 1) { Count = 13 })]);
        Host.Advance(1.5);
        for (int slot = 0; slot < 4; slot++)
        {
            // The four slots get the codes 0 to 51, each once.
            script.ShowCards(slot, [.. Enumerable.Range(13 * slot, 13)]);
        }

        Host.Advance(1.5);
        Node[] cards = [.. Host.Find("revealed").Children, .. Host.Find("revealed0").Children]; // from back to front
        Assert.Equal(52, cards.Length);
        for (int i = 0; i < cards.Length; i++)
        {
            foreach (float rankY in (float[])[8, 32]) // the top and the bottom of a "10"
            {
                // The point is given in the card's own coordinates and converted, so it stays on
                // the rank wherever the card lies. Later cards in the list are in front, so only
                // those can hide it.
                System.Numerics.Vector2 rankPoint = cards[i].ToCanvasPoint(new(34, rankY));
                Assert.DoesNotContain(cards[(i + 1)..], cardInFront => cardInFront.Contains(rankPoint));
            }
        }
    }

    /// <summary>
    /// The match must end with no seated winner and also with two who share a place. The results
    /// name slot 3, which is empty, and slot 11, which is beyond the four seats; neither may stop
    /// the end of the match.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void A_match_can_end_with_any_number_of_winners(int winnerCount)
    {
        Open();
        Deal(1, 2);
        script.EndMatch([.. Enumerable.Range(0, 3).Select(slot => (slot, 2, slot < winnerCount ? 5L : 0L)), (3, 4, -5L), (11, 1, 5L)]);
        Host.Advance(1.2);
        Assert.False(table.isPlaying);
        Host.Advance(5);
        // The hand is emptied some time after the match has ended, so this check needs the longer
        // wait.
        Assert.Empty(Hand.Cards);
    }
}

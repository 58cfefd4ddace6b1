/*
 * Checks the shared card table against a scripted server: a test sends messages through the
 * script, lets time pass with Host.Advance, and then reads seats, hands, labels and node states.
 * OpenTable prepares the usual table and has to run before a test uses the script or the table. A
 * seat is a place on the screen and a slot a place on the server; the two numbers are equal until
 * the local player's slot or a fixed dealer seat rearranges the players. Results, cards and
 * balances appear with a delay, so the amounts of time between the steps are part of what is
 * tested. Two tests work without OpenTable's script: one checks the seat arithmetic alone, the
 * other plays whole games through TablePlayer.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Common;
using Korval.Games.MauBinh;
using Korval.Games.Phom;
using Korval.Look;
using Korval.Practice;

namespace Korval.Tests.SharedTable;

/// <summary>
/// Tests of the base class of all card tables. They use a simple sample game with a dealer, and with turns in which all players
/// act at once.
/// </summary>
public sealed class SharedTableTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so no client, scene or script
    /// is carried over from one test to the next.
    /// </summary>
    private readonly TestClient client = new();
    /// <summary>
    /// Null until OpenTable or the test itself assigns it.
    /// </summary>
    private TableScript script = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    /// <summary>
    /// Looked up again on each access, because reopening the table or leaving it changes the scene.
    /// Once the table list is shown there is no SampleTable to find, so tests that end there check
    /// only the scene name.
    /// </summary>
    private SampleTable Table => Host.Engine.Scenes.Current!.Get<SampleTable>();
    // One character for each seat: x if its clock is running.
    private string SeatsWithClock => string.Concat(Table.Seats.Select(seat => seat.HasClock ? 'x' : '.'));

    /// <summary>
    /// Fills slots 0 to 4 and leaves slot 5 free for players who come later. With mySlot -1 no slot
    /// matches, so all five players are strangers and the local player is a spectator.
    /// </summary>
    private void OpenTable(int mySlot = 0, bool hasDealerSeat = false, int ownerSlot = 3)
    {
        client.LogIn();
        SampleTable.Add(Host.Engine, hasDealerSeat);
        script = new(client, mySlot, [.. Enumerable.Range(0, 5).Select(slot => new ScriptedPlayer(slot, slot == mySlot ? "maytrang" : "p" + slot, 100, IsTableOwner: slot == ownerSlot))])
        {
            States = [("bet", 0), ("prepare", 0)],
        };
        // The script must already hold the players and states here, because this call loads the
        // scene that asks for them.
        script.OpenTable(SampleTable.Scene);
    }

    [Fact]
    public void Clocks_run_for_all_players_who_can_act()
    {
        // The players are in slots 0 to 4 and slot 3 is the dealer, so a turn for all (slot -1)
        // gives clocks to 0, 1, 2 and 4.
        OpenTable();
        script.SetTurn(-1, 20);
        Assert.Equal("xxx.x.", SeatsWithClock); // the dealer has no clock
        script.SeatPlayer(new(5, "late", 1));
        Assert.Equal("xxx.xx", SeatsWithClock);
        script.SendEvent("OWNER_CHANGED", message => message.WriteByte(1));
        Assert.Equal("x.xxxx", SeatsWithClock);
        // The dealer is left out only when all act at once. A turn given to slot 1 alone starts
        // its clock although it is the dealer now.
        script.SetTurn(1, 20);
        Assert.Equal(".x....", SeatsWithClock);
        // A turn of zero seconds stops the clocks, even for the player it names.
        script.SetTurn(0, 0);
        Assert.Equal("......", SeatsWithClock);
        script.SetTurn(-1, 20);
        script.StartMatch(); // the first turn can arrive before the match
        Assert.Equal("x.xxxx", SeatsWithClock);
    }

    [Fact]
    public void A_running_clock_continues_when_a_spectator_takes_a_seat()
    {
        // When the local player takes slot 2, the seats rotate so that slot 2 comes to seat 0:
        // slots 2, 3, 4, 5, 0, 1 fill seats 0 to 5. The dealer in slot 3 is then at seat 1 and the
        // empty slot 5 at seat 3, which gives "x.x.xx".
        OpenTable(-1);
        script.SetTurn(-1, 20, 5);
        Host.Advance(6);
        script.RemovePlayer(2);
        script.SeatPlayer(new(2, "maytrang", 1));
        Assert.Equal("x.x.xx", SeatsWithClock);
        // 5 of the 20 seconds had passed when the turn arrived and 6 more passed before the seat
        // change, so 9 remain. A clock restarted by the move would show more. The last argument is
        // a tolerance.
        Assert.Equal(9, Table.Seats[0].Node.Get<ProgressRing>("ring").RemainingSeconds, 0.1);
    }

    /// <summary>
    /// The button needs the state "bet", a local player who is not the dealer, and no bet placed
    /// yet. Entering "bet" again after "prepare" shows it once more, although a bet of 3 was set in
    /// the round before.
    /// </summary>
    [Fact]
    public void The_bet_button_is_shown_only_when_the_player_can_bet()
    {
        OpenTable();
        List<bool> shown = [];
        foreach (Action step in (Action[])
        [
            () => script.EnterState("bet"),
            () => script.SendEvent("OWNER_CHANGED", message => message.WriteByte(0)),
            () => script.SendEvent("OWNER_CHANGED", message => message.WriteByte(2)),
            () => script.SetAttribute(0, "bet", 3),
            () => script.EnterState("prepare"),
            () => script.EnterState("bet"),
        ])
        {
            step();
            // Recorded after each step, so an entry in the expected list belongs to the step at
            // the same position.
            shown.Add(Host.Find("buttons/bet").Active);
        }

        Assert.Equal([true, false, true, false, false, true], shown);
    }

    [Fact]
    public void A_player_with_an_invalid_seat_number_is_a_spectator()
    {
        // Four seats have the slots 0 to 3, so slot 5 does not exist. The seating must then stay
        // unrotated, with slot 2 at seat 2.
        Seating seating = new(4);
        seating.SeatLocalPlayer(5);
        Assert.Equal((true, 2), (seating.IsWatching, seating.SlotAt(2)));
    }

    [Fact]
    public void Players_fade_in_and_out_when_they_come_and_leave()
    {
        OpenTable();
        Node seat = Table.Seats[5].Node;
        script.SeatPlayer(new(5, "late", 1, Id: 3));
        // The picture is set at once, while the seat is still transparent; only the opacity takes
        // time.
        Assert.Equal("avatars/cat", seat.Get<Picture>("avatar/face").Name);
        AssertFades(from: 0, to: 1);
        script.RemovePlayer(5);
        AssertFades(from: 1, to: 0);

        void AssertFades(float from, float to)
        {
            // The tolerance allows for a fade that has just begun. After 0.3 seconds the values
            // must be exact.
            Assert.Equal(from, seat.Find("avatar/face")!.EffectiveOpacity, 0.1f);
            Assert.Equal(from, seat.Find("plate")!.EffectiveOpacity, 0.1f);
            Host.Advance(0.3);
            Assert.Equal(to, seat.Find("avatar/face")!.EffectiveOpacity);
            Assert.Equal(to, seat.Find("plate")!.EffectiveOpacity);
            // The marker of a free seat is the opposite of the player: fully visible when the
            // player has gone, and invisible when one is there.
            Assert.Equal(1 - to, seat.Find("avatar/free")!.EffectiveOpacity);
        }
    }

    [Fact]
    public void A_new_player_in_the_dealers_seat_is_not_the_dealer()
    {
        OpenTable(hasDealerSeat: true);
        // The same name with another balance is still the same player and stays the dealer. A
        // different name in the slot clears the mark, and no seat has it until the server names a
        // new dealer.
        script.SeatPlayer(new(3, "p3", 90));
        Assert.Equal(3, FindDealerSeat());
        script.SeatPlayer(new(3, "late", 90));
        Assert.Equal(-1, FindDealerSeat());

        int FindDealerSeat() => Table.Seats.ToList().FindIndex(static seat => seat.Node.Find("owner")!.Active);
    }

    [Fact]
    public void The_player_can_leave_a_table_that_fails_to_load()
    {
        client.LogIn();
        SampleTable.Add(Host.Engine);
        script = new(client);
        // Both loading the table and leaving it are refused. The message must appear only once in
        // 20 seconds, and the back button must lead to the list even though the server does not
        // let the player out.
        client.Server.OnPlayerCommand("GET_TABLE_DATA_EX", static (_, _) => throw new RefusedException("Bận"));
        client.Server.OnPlayerCommand("ENTER_PARENT_PLACE", static (_, _) => throw new RefusedException("Bận"));
        script.OpenTable(SampleTable.Scene);
        Host.Advance(20);
        Assert.Equal(["Bận"], client.Panels.ShownTexts);
        Host.Click("back");
        Host.Advance(1);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void A_player_registered_to_leave_still_leaves_after_losing_the_seat()
    {
        OpenTable();
        script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2), new ScriptedCardGroup(1, 1, 3, 4));
        Host.Advance(1);
        // During a match the back button only registers the wish to leave; the player goes after
        // the result.
        Host.Click("back");
        script.EndMatch((0, 1, -60), (1, 11, 60));
        Host.Advance(0.2);
        // The seat is lost within the short time between the result and leaving. The registration
        // must survive this, or the player would stay as a spectator.
        script.MySlot = -1;
        script.RemovePlayer(0);
        Host.Advance(2);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Theory]
    [InlineData(0, 3, "maytrang p1 p2 p3 p4 -")]
    [InlineData(0, 1, "maytrang p3 p2 p1 p4 -")] // the dealer swaps seats with the player who would sit there
    [InlineData(0, 0, "maytrang p1 p2 p3 p4 -")] // the local player keeps their seat, even as the dealer
    [InlineData(-1, 0, "p3 p1 p2 p0 p4 -")]
    public void The_dealer_appears_at_a_fixed_seat(int mySlot, int ownerSlot, string expectedPlayers)
    {
        // The table opens with another dealer, slot 4, who is swapped to seat 3. The event must
        // undo that swap before it makes the new one; otherwise p3 and p4 would stay exchanged.
        OpenTable(mySlot, hasDealerSeat: true, ownerSlot: 4);
        script.SendEvent("OWNER_CHANGED", message => message.WriteByte(ownerSlot));
        Assert.Equal(expectedPlayers, string.Join(' ', Table.Seats.Select(seat => seat.Player?.userName ?? "-")));
        // The mark follows the dealer: seat 0 if that is the local player, otherwise the fixed
        // seat 3.
        Assert.Equal(ownerSlot == mySlot ? 0 : 3, Table.Seats.ToList().FindIndex(seat => seat.Node.Find("owner")!.Active));
    }

    [Fact]
    public void Match_results_are_shown_after_the_last_cards_have_been_dealt()
    {
        // The messages arrive without any time between them, so the played cards and the result
        // have to wait in order behind the deal.
        OpenTable();
        script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2), new ScriptedCardGroup(1, 1, 3, 4), new ScriptedCardGroup(1, 2) { Count = 5 });
        script.PlayCards(1, 5);
        script.PlayCards(0, 6);
        script.EndMatch((0, 11, 500), (1, 1, -500));
        // OtherHands leaves out the local player's seat, so index 0 is seat 1.
        Assert.Equal([3, 4], Table.OtherHands[0].Codes); // the next cards are still being dealt
        Host.Advance(1);
        Assert.Equal([3, 4, 5], Table.OtherHands[0].Codes);
        Assert.Equal([1, 2, 6], Table.Hand.Cards.Select(card => card.Code));
        // In EndMatch a player is given as slot, result and change of Gold. Here result 11 is
        // shown as "Thắng" and 1 as "Thua".
        Assert.Equal(("Thắng", "Thua"), (Table.Seats[0].StatusTag.Text, Table.Seats[1].StatusTag.Text));
        // After the reading time the cards, bets and tags are cleared, even though no new match
        // has begun.
        Host.Advance(6);
        Assert.Equal((0, 0, 0L, ""), (Table.Hand.Cards.Count, Table.OtherHands[0].Count, Table.Bets[1].Amount, Table.Seats[0].StatusTag.Text));
    }

    /// <summary>After the match a spectator gets a seat, or a player gets another one.</summary>
    [Theory]
    [InlineData(-1, false)]
    [InlineData(-1, true)]
    [InlineData(0, false)]
    [InlineData(0, true)]
    public void Seats_change_only_after_the_results_have_been_read(int mySlot, bool isConnectionSlow)
    {
        const double MinReadingSeconds = 1;
        if (isConnectionSlow)
        {
            client.UseSlowConnection(seed: 1);
        }

        OpenTable(mySlot);
        // On a slow connection the table data arrive later, and the match must not start before
        // the players are seated.
        Host.AdvanceUntil(() => Table.Seats[1].Player != null);
        script.StartMatch(new ScriptedCardGroup(1, 1, 3, 4), new ScriptedCardGroup(2, 1, 5, 6));
        Host.Advance(3);
        script.EndMatch((1, 11, 500), (2, 1, -500));
        // A spectator has no seat to give up, so slot 5, which is empty, is named instead.
        script.RemovePlayer(mySlot < 0 ? 5 : mySlot);
        // Slot 5 moves to seat 0, so p1 in slot 1 goes from seat 1 to seat 2. The table has to
        // delay this move while the results are shown at the old seats.
        script.MySlot = 5;
        script.SeatPlayer(new(5, "maytrang", 100));
        double readableSeconds = 0;
        for (int i = 0; i < 40; i++)
        {
            Host.Advance(0.1);
            // Searched again in each step, because the winner changes seats at some point during
            // these four seconds.
            int winnerSeat = Table.Seats.ToList().FindIndex(static seat => seat.Player?.userName == "p1");
            // A step counts only if the change of Gold, the tag and both cards are visible at the
            // winner's seat at the same time.
            readableSeconds += Table.Seats[winnerSeat].Node.Find("change")!.Active && Table.Seats[winnerSeat].StatusTag.Text == "Thắng" && Table.OtherHands[winnerSeat - 1].Codes is [3, 4] ? 0.1 : 0;
        }

        Assert.True(readableSeconds > MinReadingSeconds, $"The results were visible for {readableSeconds:0.0} s.");
        Assert.Equal(("p1", 0), (Table.Seats[2].Player!.userName, Table.OtherHands.Sum(static row => row.Count))); // the cards are removed because they would lie at the seats of other players
    }

    [Fact]
    public void Balance_updates_reach_the_right_player_after_a_delayed_seat_change()
    {
        OpenTable();
        script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2), new ScriptedCardGroup(1, 1, 3, 4));
        Host.Advance(1);
        script.EndMatch((0, 11, 500), (1, 1, -500));
        // The move to slot 5 is delayed, so seat 0 still shows the local player when the balances
        // arrive. Slot 0 already means "late" by then, while -1 means the local player in any
        // slot. Afterwards slot 5 is at seat 0 and slot 0 at seat 1.
        script.SeatPlayer(new(5, "maytrang", 100));
        script.SeatPlayer(new(0, "late", 70));
        Table.balanceChanged(-1, 600, 0);
        Table.balanceChanged(0, 40, 0);
        Host.Advance(5);
        Assert.Equal(("maytrang", 600L, "late", 40L), (Table.Seats[0].Player!.userName, Table.Seats[0].Gold, Table.Seats[1].Player!.userName, Table.Seats[1].Gold));
    }

    [Fact]
    public void Delayed_results_appear_at_the_players_new_seats()
    {
        OpenTable();
        script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2), new ScriptedCardGroup(1, 1, 3, 4));
        Host.Advance(1);
        // This result names slot 0, but the player is in slot 5 before it is shown. It must follow
        // the player to the new slot and not go to whoever has slot 0.
        script.EndMatch((0, 11, 500), (1, 1, -500));
        (script.MySlot, script.Players[0]) = (5, new(5, "maytrang", 100));
        script.SeatPlayer(script.Players[0]);
        script.RemovePlayer(0);
        script.StartMatch(new ScriptedCardGroup(5, 1, 5, 6), new ScriptedCardGroup(1, 1, 7, 8));
        Host.Advance(1);
        Assert.Equal("maytrang +500, p1 -500", GetShownGoldChanges());
        script.EndMatch((5, 1, -60), (1, 11, 60));
        Host.Advance(0.4);
        Assert.Equal("", GetShownGoldChanges()); // the old results would look like those of the new match

        string GetShownGoldChanges() => string.Join(", ", Table.Seats
            .Where(static seat => seat.Node.Find("change")!.Active).Select(static seat => $"{seat.Player!.userName} {seat.Node.Get<Label>("change").Text}"));
    }

    [Fact]
    public void Player_balances_do_not_reveal_the_winner_early()
    {
        OpenTable();
        script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2), new ScriptedCardGroup(1, 1, 3, 4));
        // The new balances arrive before the result and even before the cards are dealt. Showing
        // 600 and 40 now would give away who wins.
        Table.balanceChanged(1, 600, 0);
        Table.balanceChanged(0, 40, 0);
        // A player who sits down updates the seats, which must not bring out the balances that are
        // held back.
        script.SeatPlayer(new(5, "late", 1));
        script.EndMatch((0, 1, -60), (1, 11, 500));
        Host.Advance(0.3);
        Assert.Equal(["100", "100"], GetShownBalances()); // the cards are still being dealt
        Host.Advance(2.5);
        Assert.Equal(["40", "600"], GetShownBalances());

        Table.balanceChanged(1, 700, 0);
        script.EndMatch((1, 11, 100)); // the result arrives just after the new balance
        Host.Advance(0.3);
        Assert.Equal("600", GetShownBalances()[1]);
        // A new match also ends the wait: the 700 must appear even though the old result had
        // little time to be read.
        script.StartMatch();
        Host.Advance(1.5);
        Assert.Equal("700", GetShownBalances()[1]);

        string[] GetShownBalances() => [.. Table.Seats.Take(2).Select(static seat => seat.Node.Get<Label>("plate/money/amount").Text)];
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // the balance and the result can arrive in any order
    public void The_balance_shows_a_match_prize_while_other_games_are_still_running(bool isResultFirst)
    {
        OpenTable();
        UpdateBalance(100);
        Host.Advance(3);
        // Holds back balance changes while a mini game is running, until the routine is stopped.
        // The 70 won there (100 to 170) must stay hidden, but the match prize of 500 must not: 600
        // is shown first, and 670 after the stop.
        Routine balanceDelay = Table.Hand.DelayBalance();
        UpdateBalance(170);
        Host.Advance(1);
        script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2), new ScriptedCardGroup(1, 1, 3, 4));
        Host.Advance(2);
        if (!isResultFirst)
        {
            UpdateBalance(670);
        }

        script.EndMatch((0, 11, 500), (1, 1, -500));
        if (isResultFirst)
        {
            UpdateBalance(670);
        }

        Host.Advance(0.5);
        Assert.Equal((100, 100), ShownGold);
        Host.Advance(3);
        Assert.Equal((600, 600), ShownGold);
        balanceDelay.Stop();
        Host.Advance(3);
        Assert.Equal((670, 670), ShownGold);

        // Does the lobby's part, which is missing in this test: it updates the session and then
        // tells the table, with -1 for the local player.
        void UpdateBalance(long gold)
        {
            client.Session.UpdateBalance("chip", gold);
            Table.balanceChanged(-1, gold, 0);
        }
    }

    [Theory]
    [InlineData(500, true)] // the Gold can arrive before the result
    [InlineData(450, false)] // the Gold can be less than the result says
    public void A_mini_game_prize_is_not_mistaken_for_the_match_prize(int prize, bool isEarly)
    {
        OpenTable();
        client.Session.UpdateBalance("chip", 100);
        Host.Advance(3);
        // In the early case the delay already runs when the match prize arrives; in the other case
        // it starts only after the prize.
        Routine? balanceDelay = isEarly ? Table.Hand.DelayBalance() : null;
        script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2), new ScriptedCardGroup(1, 1, 3, 4));
        Host.Advance(2);
        if (isEarly)
        {
            client.Session.UpdateBalance("chip", 100 + prize);
            Host.Advance(0.5);
        }

        script.EndMatch((0, 11, 500), (1, 1, -500));
        client.Session.UpdateBalance("chip", 100 + prize);
        Host.Advance(1);
        balanceDelay ??= Table.Hand.DelayBalance();
        client.Session.UpdateBalance("chip", 7_000);
        Host.Advance(4);
        // The match prize may be shown or still be waiting, but nothing of the 7,000 may be
        // visible while the delay lasts. The plate is not checked, because only the session is
        // told about the balance here.
        Assert.InRange(ShownGold.Balance, 100, 100 + prize);
        balanceDelay.Stop();
        Host.Advance(3);
        Assert.Equal(7_000, ShownGold.Balance);
    }

    private (long Plate, long Balance) ShownGold => (Table.Seats[0].Node.Get<CountUp>("plate/money/amount").Amount, Host.Engine.Get<MoneyManager>().ShownBalance);

    [Fact]
    public void Invalid_messages_cannot_add_unlimited_cards()
    {
        // Has to be set before the oversized messages below are sent.
        Host.AllowsInvalidFrames = true;
        OpenTable();
        script.StartMatch([.. Enumerable.Range(0, 100).Select(static _ => new ScriptedCardGroup(1, 1, [.. Enumerable.Range(0, 52)]))]);
        script.StartMatch([.. Enumerable.Range(0, 100).Select(static _ => new ScriptedCardGroup(1, 1) { Count = 100 })]); // face-down cards
        // Neither of the two oversized deals may start a match. The valid one after them must
        // still work, or the last check would pass with empty hands.
        Assert.False(Table.isPlaying);
        script.StartMatch(new ScriptedCardGroup(0, 1, 1), new ScriptedCardGroup(1, 1, 3));
        Host.Advance(1);
        for (int i = 0; i < 100; i++)
        {
            // Each of the two players gets 50 times three cards, 150 in all, which is well above
            // the limit checked below.
            script.PlayCards(i % 2, 5, 6, 7);
        }

        Assert.True(Table.OtherHands[0].Count < 70 && Table.Hand.Cards.Count < 70);
    }

    [Fact]
    public void A_player_without_cards_can_still_cancel_leaving()
    {
        OpenTable();
        script.StartMatch(new ScriptedCardGroup(0, 1, 1), new ScriptedCardGroup(1, 1, 3));
        Host.Advance(1);
        Host.Click("back");
        // Takes the only card, so the hand is empty when the result arrives. The second click on
        // the back button must still cancel leaving.
        Table.Hand.RemoveCards([1]);
        script.EndMatch((0, 11, 500), (1, 1, -500));
        Host.Advance(1);
        Host.Click("back");
        Host.Advance(3);
        Assert.Equal((SampleTable.Scene, false), (Host.Engine.Scenes.CurrentName, Table.regQuit));
    }

    [Theory]
    [InlineData(10, 1.5)]
    [InlineData(3, 0.9)]
    public void A_player_registered_to_leave_sees_the_result_before_leaving(int countdownSeconds, double readingSeconds)
    {
        OpenTable();
        script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2), new ScriptedCardGroup(1, 1, 3, 4));
        Host.Advance(1);
        Host.Click("back");
        script.EndMatch((0, 1, -60), (1, 11, 60));
        script.SetTurn(-2, countdownSeconds);
        Host.Advance(readingSeconds);
        Assert.Equal((SampleTable.Scene, true), (Host.Engine.Scenes.CurrentName, Table.Seats[0].Node.Find("change")!.Active));
        // With 10 seconds the player leaves after 8, and this check comes after 8.3. With 3
        // seconds the player leaves after 1, so the check at 0.9 still finds the table and the one
        // at 1.3 finds the list.
        Host.Advance(countdownSeconds - 1.7 - readingSeconds); // the player leaves two seconds before the next match begins
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Theory]
    [InlineData(4)]
    [InlineData(0)] // no match begins without opponents
    public void A_hidden_countdown_appears_when_the_player_cancels_leaving(int opponentCount)
    {
        OpenTable();
        script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2), new ScriptedCardGroup(1, 1, 3, 4));
        Host.Advance(1);
        Host.Click("back");
        script.EndMatch((0, 1, -60), (1, 11, 60));
        script.SetTurn(-2, 6);
        // Removes the slots from 4 down to the given count: none for 4, and all opponents for 0.
        for (int slot = 4; slot > opponentCount; slot--)
        {
            script.RemovePlayer(slot);
        }

        Host.Advance(1);
        // Hidden because the player is registered to leave and would not be there for the next
        // match.
        Assert.False(Host.Find("countdown").Active);
        Host.Click("back");
        Host.Advance(1.2);
        // 2.2 of the 6 seconds have passed, and the remaining 3.8 are shown as the whole number 3.
        // A hidden countdown counts as empty text, so an old number in its label cannot matter.
        Assert.Equal((SampleTable.Scene, opponentCount > 0 ? "3" : ""), (Host.Engine.Scenes.CurrentName, Host.Find("countdown") is { Active: true } countdown ? countdown.Get<Label>().Text : ""));
    }

    [Fact]
    public void The_countdown_continues_when_a_player_cancels_leaving()
    {
        OpenTable();
        script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2), new ScriptedCardGroup(1, 1, 3, 4));
        Host.Advance(1);
        script.EndMatch((0, 1, -60), (1, 11, 60));
        script.SetTurn(-2, 10);
        Host.Advance(0.4);
        Host.Click("back");
        Host.Advance(0.7);
        Host.Click("back");
        Host.Advance(0.1);
        // 1.2 of the 10 seconds have passed, so 8.8 remain and 8 is shown. Cancelling must not
        // start the countdown again from 10.
        Assert.Equal("8", Host.Find("countdown").Get<Label>().Text);
    }

    [Fact]
    public void Action_buttons_return_on_the_players_next_turn()
    {
        OpenTable();
        script.EnterState("bet");
        // The match starts and ends without a new state, so the table is still in "bet"
        // throughout. The button must stay hidden until the turn comes back to the local player,
        // whatever else causes it to be evaluated.
        script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2), new ScriptedCardGroup(1, 1, 3, 4));
        script.EndMatch((0, 1, -60), (1, 11, 60));
        List<bool> shown = [];
        foreach (Action step in (Action[])
        [
            () => Host.Advance(0.2),
            () => script.SendEvent("OWNER_CHANGED", message => message.WriteByte(2)), // the conditions of the buttons are evaluated again
            () => script.StartMatch(new ScriptedCardGroup(0, 1, 5, 6), new ScriptedCardGroup(1, 1, 7, 8)),
            () => script.SetTurn(1, 20),
            () => script.SetTurn(0, 20), // the server sends a state only when it changes, so it does not repeat "bet" here
        ])
        {
            step();
            shown.Add(Host.Find("buttons/bet").Active);
        }

        Assert.Equal([false, false, false, false, true], shown);
    }

    [Fact]
    public void Chat_bubbles_do_not_cover_status_tags()
    {
        OpenTable();
        foreach (CardTable.Seat seat in Table.Seats.Where(static seat => seat.Player != null))
        {
            seat.ShowChatMessage("Ván nữa nha!");
            Host.Advance(0.5);
            seat.StatusTag.Show("NHẤT", TagColour.Gold);
        }

        Host.Advance(0.5);
        // A bubble that has been hidden passes as well as one that has moved away from the tag.
        Assert.DoesNotContain(Table.Seats, static seat => seat.Node.Find("bubble") is { Active: true } bubble && AreOverlapping(bubble, seat.StatusTag.Node));
    }

    [Fact]
    public void Status_tags_do_not_cover_running_clocks()
    {
        OpenTable();
        script.SetTurn(-1, 20);
        CardTable.Seat[] seatsWithClock = [.. Table.Seats.Where(static seat => seat.HasClock)];
        Array.ForEach(seatsWithClock, static seat => seat.StatusTag.Show("THEO", TagColour.Jade));
        Host.Advance(0.5);
        // Makes sure that there are clocks to compare; the next check would also pass for an empty
        // list.
        Assert.Equal(4, seatsWithClock.Length);
        Assert.DoesNotContain(seatsWithClock, static seat => AreOverlapping(seat.Node.Find("ring")!, seat.StatusTag.Node));
        float raisedY = seatsWithClock[1].StatusTag.Node.Y;
        script.SetTurn(0, 0);
        Host.Advance(0.5);
        // The tag gives way only while the clock runs. Without a clock it returns to a smaller Y.
        Assert.True(seatsWithClock[1].StatusTag.Node.Y < raisedY);
    }

    [Fact]
    public void Chat_bubbles_are_not_covered_by_name_plates()
    {
        OpenTable();
        foreach (CardTable.Seat seat in Table.Seats.Where(static seat => seat.Player != null))
        {
            seat.ShowChatMessage("Bài đẹp quá, ván này mình nhất chắc rồi nhé!");
            // Only plates drawn in front of the bubble's seat can cover it, so overlaps with seats
            // behind it are allowed.
            Assert.DoesNotContain(Table.Seats, other => seat.Node.IsBehind(other.Node) && AreOverlapping(seat.Node.Find("bubble")!, other.Node.Find("plate")!));
        }
    }

    /// <summary>
    /// Two boxes overlap if their centres are closer than half the sum of their sizes on both axes.
    /// Widths of 40 and 20 need a distance of 30; at exactly 30 they only touch, which does not
    /// count.
    /// </summary>
    private static bool AreOverlapping(Node first, Node second)
    {
        (Vector2 distance, Vector2 minDistance) = (Vector2.Abs(TestHost.GetCentre(first) - TestHost.GetCentre(second)), (first.Size + second.Size) / 2);
        return distance.X < minDistance.X && distance.Y < minDistance.Y;
    }

    [Fact]
    public void Only_a_server_event_starts_the_countdown_to_a_match()
    {
        OpenTable();
        // Opens the table again while a countdown, slot -2, is already running on the server. The
        // table data alone must not show it; only the turn event does.
        script.Turn = (-2, 10, 5);
        script.OpenTable(SampleTable.Scene);
        Assert.False(Host.Find("countdown").Active);
        script.SetTurn(-2, 5);
        Host.Advance(0.1);
        Assert.True(Host.Find("countdown").Active);
    }

    [Fact]
    public void A_player_seated_during_a_match_sees_a_waiting_notice()
    {
        OpenTable();
        // The match on the board has no cards for slot 0, so the local player is seated but gets
        // no clock and is not in the match. The next deal includes them and removes the notice.
        script.Board = [new(1, 1, 3, 4), new(2, 1, 5, 6)];
        script.Turn = (-1, 20, 5);
        script.OpenTable(SampleTable.Scene);
        Assert.Equal((true, false, ".xx.x."), (Host.Find("watching").Active, Table.IsInMatch, SeatsWithClock));
        script.EndMatch((1, 11, 60), (2, 1, -60));
        Host.Advance(6);
        script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2), new ScriptedCardGroup(1, 1, 3, 4));
        script.SetTurn(-1, 20);
        Assert.Equal((false, true, "xxx.x."), (Host.Find("watching").Active, Table.IsInMatch, SeatsWithClock));

        script.SeatPlayer(new(0, "late", 1)); // another player takes the local player's seat
        Assert.Equal((-1, true), (Table.MySlot, Host.Find("watching").Active));
    }

    /// <summary>
    /// The clients of both games send something automatically at the end of a turn. This must not count as activity.
    /// </summary>
    [Theory]
    [InlineData("phom")]
    [InlineData("maubinh")]
    public void A_player_idle_for_three_matches_is_removed_from_the_table(string game)
    {
        client.UseSlowConnection(seed: 1);
        // TablePlayer logs in and adds the real game itself, so neither OpenTable nor the script
        // is used. After sitting down it does nothing more.
        TablePlayer idlePlayer = game == "phom" ? new(client, "maytrang", PhomGame.Info, PhomGame.Add) : new(client, "maytrang", MauBinhGame.Info, MauBinhGame.Add);
        idlePlayer.SitDown();
        // Table becomes null when the scene no longer has a table, which is how the removal is
        // noticed. The session keeps its table entry, so the reason can still be read from it.
        Host.AdvanceUntil(() => idlePlayer.Table == null, maxSeconds: 900);
        Assert.Equal("Bạn để hết giờ suốt ba ván liền nên bị mời ra khỏi bàn.", client.Session.table!.LeavingMessage);
    }
}

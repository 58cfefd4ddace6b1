/*
 * Runs the poker table of the client against a scripted server and checks what the player sees and
 * hears. OpenTable logs in, seats three players and opens the scene, and StartMatch deals a hand
 * with the blinds posted. A test then sends server events through the script, moves the clock with
 * Host.Advance and reads the nodes of the scene. Time passes only through the host, so an
 * assertion before an Advance sees the state right after the event, and one after it sees the
 * state once animations have run.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Common;
using Korval.Games.Poker;

namespace Korval.Tests.Poker;

public sealed class PokerTests : IDisposable
{
    /// <summary>
    /// Dealt to the other two players, whose cards the client does not know until the showdown.
    /// </summary>
    private const int FaceDown = 52;
    private readonly TestClient client = new();
    /// <summary>
    /// Both are set by OpenTable, which a test has to call before it touches the table.
    /// </summary>
    private TableScript script = null!;
    private PokerController table = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private Pot Pot => Host.Find("pot").Get<Pot>();
    private IReadOnlyList<int> BoardCards => Host.Find("board").Get<CardRow>().Codes;
    /// <summary>
    /// Takes the seat on the screen, not the slot on the server. The own player always sits at seat
    /// 0, so with the usual slot 6 the slots 0 and 3 appear at seats 3 and 6. The same numbers
    /// apply to table.Seats and to node names such as bet6.
    /// </summary>
    private IReadOnlyList<int> GetCards(int seat) => Host.Find("cards" + seat).Get<CardRow>().Codes;

    private void OpenTable(int mySlot = 6, params BettingPlayer[] players)
    {
        client.LogIn();
        PokerGame.Add(Host.Engine);
        // The player in mySlot gets the name of the account itself, the others are called after
        // their slots.
        script = new(client, mySlot, [.. ((int[])[0, 3, 6]).Select(slot => new ScriptedPlayer(slot, slot == mySlot ? "maytrang" : "p" + slot, 9_000))])
        {
            States = [("checkTurn", 0), ("callTurn", 0), ("lastTurn", 0), ("limitedTurn", 0), ("wait", 0)],
        };
        // A running match must be prepared before the scene opens, because the table receives it
        // as part of its first state. Without players the table opens idle.
        if (players.Length > 0)
        {
            script.PrepareRunningBettingMatch(1_000, players, 0, 3, 6);
        }

        table = script.OpenTable("Poker").Get<PokerController>();
        client.Session.chipBalance = 9_000;
    }

    private void StartMatch()
    {
        // Slot 0 is the dealer and has paid nothing, slot 3 has the small blind of 500, and slot
        // 6, the own player, the big blind of 1,000. Many amounts below build on this.
        script.StartMatch(1_000, [new(0, 0, 0, FaceDown, FaceDown), new(3, 500, 0, FaceDown, FaceDown), new(6, 1_000, 0, 12, 37)], 0, 3, 6);
        Host.Advance(1.2);
    }

    private void OpenWithFourBoardCards()
    {
        OpenTable();
        StartMatch();
        script.DealSharedCards(5, 6, 7);
        // Each deal gets time to land before the next one begins.
        Host.Advance(2);
        script.DealSharedCards(8);
        Host.Advance(2);
    }

    [Fact]
    public void A_table_opened_during_a_match_shows_the_current_state()
    {
        // The first number is the slot, the second the whole bet and the third the part from
        // earlier rounds. Slot -1 carries the board cards. The pot is therefore 3 × 3,000 = 9,000,
        // and 4,000 - 3,000 = 1,000 still lies before the own player. Slot 3 has bet but holds no
        // cards, so it is shown as folded.
        OpenTable(6, new(0, 3_000, 3_000, FaceDown, FaceDown), new(3, 3_000, 3_000), new(-1, 0, 0, 5, 6, 7, 8), new(6, 4_000, 3_000, 12, 37));
        Assert.Equal([5, 6, 7, 8], BoardCards);
        Assert.Equal([12, 37], GetCards(0));
        Assert.Equal((9_000, 1_000L, "ÚP"), (Pot.Amount, Host.Find("bet0").Get<Bet>().Amount, table.Seats[6].StatusTag.Text));
        Assert.Equal(["badges/big-blind", "badges/dealer", "badges/small-blind"], table.Seats.Select(seat => seat.Node.Find("mark")!).Where(mark => mark.Active).Select(mark => mark.Get<Picture>().Name));
    }

    [Fact]
    public void An_opened_table_marks_players_who_folded_before_their_first_bet()
    {
        // Neither has bet or holds cards. Only the MaxLoss of 0 tells the newcomer, who is not in
        // this match, from the one who folded.
        BettingPlayer folded = new(0, 0, 0), newcomer = new(3, 0, 0) { MaxLoss = 0 };
        OpenTable(6, folded, newcomer, new(6, 1_000, 0, 12, 37));
        Assert.Equal(("ÚP", ""), (table.Seats[3].StatusTag.Text, table.Seats[6].StatusTag.Text));
    }

    [Fact]
    public void The_timer_ring_is_hidden_in_the_last_second_of_a_turn()
    {
        OpenTable();
        StartMatch();
        // Ten of the fifteen seconds are already over. After 3.9 more 1.1 remain and the ring is
        // visible, and after another 0.3 only 0.8 remain. The clock itself goes on.
        script.SetTurn(3, 15, 10);
        Host.Advance(3.9);
        Assert.Equal(1, GetRingAlpha());
        Host.Advance(0.3);
        Assert.Equal((0, true), (GetRingAlpha(), table.Seats[6].HasClock));

        float GetRingAlpha() => table.Seats[6].Node.Find("ring")!.Alpha;
    }

    [Fact]
    public void Chat_bubbles_and_open_windows_do_not_cover_the_board_cards()
    {
        OpenWithFourBoardCards();
        // The fifth card gives the row its full width.
        script.DealSharedCards(9);
        Host.Advance(2.5);
        IReadOnlyList<Node> board = Host.Find("board").Get<CardRow>().Cards;
        (float boardLeft, float boardRight) = (board.Min(card => card.ToCanvasPoint(default).X), board.Max(card => card.ToCanvasPoint(card.Size).X));
        Assert.Equal((true, true), (boardLeft > ICardTable.CentreAreaLeft - 1, boardRight < ICardTable.CentreAreaRight + 1));
        // Y grows upwards on the canvas, so the smallest value is the lower edge of the row, and a
        // bubble with a smaller top lies below it.
        float boardBottom = board.Min(card => card.ToCanvasPoint(card.Size).Y);
        foreach (Seat seat in (Seat[])[table.Seats[1], table.Seats[2], table.Seats[7], table.Seats[8]])
        {
            seat.Node.Active = true; // as if a player sat there
            seat.StatusTag.Show("THEO", TagColour.Soft);
            seat.ShowChatMessage("Bài của bạn đẹp quá, ván này mình lại thua chắc rồi nhé các bạn ơi, chán thật!");
            Host.Advance(0.5);
            Node bubble = seat.Node.Find("bubble")!;
            (Vector2 topLeft, Vector2 bottomRight) = (bubble.ToCanvasPoint(default), bubble.ToCanvasPoint(bubble.Size));
            // A bubble may lie to the left, to the right or below the row. It is enough that one
            // of these holds.
            Assert.True(bottomRight.X < boardLeft || topLeft.X > boardRight || topLeft.Y < boardBottom, $"{seat.Node.Name}: {topLeft} {bottomRight}, {boardLeft} {boardRight} {boardBottom}");
        }
    }

    [Fact]
    public void Each_bet_is_added_to_the_pot_only_once()
    {
        OpenTable();
        StartMatch();
        script.SendCall(0, 1_000);
        script.SendCall(3, 1_000);
        script.DealSharedCards(5, 6, 7);
        // Nothing has advanced since the cards were dealt, so the bets must count at once and not
        // only when their chips arrive.
        Assert.Equal(3_000, Pot.Amount);
        Host.Advance(2);
        Assert.Equal([5, 6, 7], BoardCards);
        script.SendCheck(3);
        // Amounts are totals for the match, and the last one is the part paid in earlier rounds.
        // The raise adds only 2,000 to the pot. In the end it holds 3,000 + 3,000 and the 1,000 of
        // the player who folded, or 7,000.
        script.SendRaise(6, 3_000, 1_000);
        script.SendFold(0);
        script.SendCall(3, 3_000, 1_000);
        script.DealSharedCards(8);
        Host.Advance(2);
        script.DealSharedCards(9);
        Host.Advance(2.5);
        Assert.Equal([5, 6, 7, 8, 9], BoardCards);
        Assert.Equal("7,000", Host.Find("pot/heap").Get<Label>("amount").Text);
    }

    [Fact]
    public void All_bets_except_blinds_show_a_status_text()
    {
        OpenTable();
        StartMatch();
        script.SendRaise(3, 1_000, type: "blind");
        Assert.Equal("", table.Seats[6].StatusTag.Text);
        script.SendCheck(3);
        script.SendRaise(3, 3_000, type: "open");
        Assert.Equal("TỐ", table.Seats[6].StatusTag.Text);
        script.DealSharedCards(5, 6, 7);
        // New board cards begin a new round and clear the texts of the old one.
        Assert.Equal("", table.Seats[6].StatusTag.Text);
        script.SendRaise(3, 5_000, type: "bet");
        Assert.Equal("TỐ", table.Seats[6].StatusTag.Text); // after a player's first action, every bet shows a status text
    }

    [Fact]
    public void A_bet_received_while_cards_are_dealt_belongs_to_the_new_round()
    {
        OpenTable();
        script.StartMatch(1_000, [new(0, 0, 0, FaceDown, FaceDown), new(3, 500, 0, FaceDown, FaceDown), new(6, 1_000, 0, 12, 37)], 0, 3, 6);
        script.SendCall(0, 1_000);
        script.SendCall(3, 1_000);
        script.DealSharedCards(5, 6, 7); // all events arrive at the same moment, as they do after the computer was suspended
        script.SendRaise(3, 3_000, 1_000);
        Host.Advance(5);
        // The pot holds only the three bets of 1,000 from the first round. The raise to 3,000
        // includes 1,000 of these, so 2,000 lie before seat 6 and are not yet collected.
        Assert.Equal((3_000, 2_000L), (Pot.Amount, Host.Find("bet6").Get<Bet>().Amount));
    }

    [Theory]
    [InlineData(5, 3_500, 0, 3_500)] // the player's whole balance
    [InlineData(5, 90_000, 0, 5_000)] // the limit of the table
    [InlineData(0, 90_000, 0, 10_000)]
    [InlineData(0, 5_000, 3_000, 2_000)] // the player has to call first
    [InlineData(0, 600, 3_000, 0)]
    public void The_maximum_raise_depends_on_the_table_limit_and_the_balance(int betLimit, long gold, int amountToCall, long maxRaise)
    {
        OpenTable();
        StartMatch();
        (client.Session.table, client.Session.chipBalance) = (client.Session.table! with { MaxBetMultiplier = betLimit }, gold);
        // The own player has already paid 1,000 as big blind, so a bet of 1,000 + amountToCall
        // leaves exactly amountToCall to pay.
        if (amountToCall > 0)
        {
            script.SendRaise(0, 1_000 + amountToCall);
        }

        table.showToPanel(true);
        BetPanel panel = Host.Find("raise panel").Get<BetPanel>();
        // Clicks after the maximum has been reached must leave the amount as it is.
        for (int i = 0; i < 12; i++)
        {
            Host.Find("raise panel/more").Get<Button>().Click();
        }

        Assert.Equal(maxRaise, panel.Amount);
    }

    [Fact]
    public void The_proposed_raise_is_the_previous_raise_but_at_most_the_balance()
    {
        OpenTable();
        StartMatch();
        script.EnterState("callTurn");
        table.showToPanel(true);
        BetPanel panel = Host.Find("raise panel").Get<BetPanel>();
        for (int i = 0; i < 4; i++)
        {
            Host.Find("raise panel/more").Get<Button>().Click();
        }

        Host.Find("raise panel/send").Get<Button>().Click();
        client.Session.chipBalance = 3_500;
        table.showToPanel(true);
        // The proposal is a whole multiple of the 1,000 stake, and so stays below the balance of
        // 3,500.
        Assert.Equal(3_000, panel.Amount);
    }

    [Fact]
    public void The_last_board_card_is_revealed_with_an_effect_if_nobody_can_bet()
    {
        OpenWithFourBoardCards();
        // With both opponents at zero nobody is left to bet against, which is what turns the last
        // card into a slow reveal.
        table.balanceChanged(0, 0, 0);
        table.balanceChanged(3, 0, 0);
        script.DealSharedCards(9);
        Host.Advance(1.5);
        Assert.Equal((4, true), (BoardCards.Count, Host.Find("moment light").Active));
        // The hands arrive while the last card is still on its way and have to wait for it.
        script.ShowHands(0, "Đôi", (0, [1, 14], [1, 14, 5, 6, 7], "Đôi"), (6, [12, 37], [12, 5, 6, 7, 8], "Mậu thầu"));
        Host.Advance(1.8);
        Assert.Contains(Host.LogLines, static line => line.Text.Contains("2 bích, 2 tép"));
        Assert.Equal([5, 6, 7, 8, 9], BoardCards);
        Host.Advance(0.8);
        Assert.Equal([1, 14], GetCards(3)); // the hands are revealed only after the last board card has landed
        Assert.Equal("Mậu thầu", Host.Find("own hand").Get<TextTag>().Text);

        StartMatch(); // the next match starts during the showdown
        Assert.Equal((0, false, false), (BoardCards.Count, Host.Find("moment light").Active, Host.Find("best hand").Active));
        // Steps of the old showdown that were still pending would have run by now and shown the
        // best hand again.
        Host.Advance(5);
        Assert.False(Host.Find("best hand").Active);
    }

    [Fact]
    public void Losing_the_seat_after_the_result_opens_the_table_list_immediately()
    {
        OpenTable();
        StartMatch();
        script.EndMatch((0, 1, 500), (6, 4, -500));
        // The result has been on show for four seconds, so nothing holds the player at the table
        // and 0.2 seconds are enough below.
        Host.Advance(4);
        script.RemovePlayer(6);
        Host.Advance(0.2);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void Losing_the_seat_during_a_match_opens_the_table_list_after_the_match()
    {
        OpenTable();
        StartMatch();
        script.RemovePlayer(3);
        // Only the loss of the own seat may make the player leave. The seat that became empty had
        // the small blind, and its badge must go too.
        Assert.False(table.regQuit);
        Assert.DoesNotContain(table.Seats, seat => seat is { Player: null } && seat.Node.Find("mark")!.Active);
        // The script has to know that the player has no slot any more before it sends the removal
        // and the result.
        script.MySlot = -1;
        script.RemovePlayer(6);
        script.EndMatch((0, 1, 500));
        Host.Advance(3);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void Moving_to_another_seat_keeps_the_player_at_the_table()
    {
        OpenTable();
        script.RemovePlayer(6);
        // The same name comes back in another slot, by which the table knows that the player has
        // moved and not left.
        script.SeatPlayer(new(2, "maytrang", 9_000));
        Host.Advance(1);
        Assert.Equal(("Poker", 2, false), (Host.Engine.Scenes.CurrentName, table.MySlot, table.regQuit));
    }

    /// <summary>
    /// A row without a sound name passes an empty array, so no sound at all may be played.
    /// </summary>
    [Theory]
    [InlineData(1, 500, "phom_win")]
    [InlineData(10, 500)] // two players share the pot
    [InlineData(10, 0)]
    [InlineData(4, -500, "lost")]
    public void Wins_and_losses_have_a_sound_but_ties_have_none(int grade, long money, params string[] expected)
    {
        OpenTable();
        StartMatch();
        List<string> playedSounds = [];
        // Listening begins after the deal, whose own sounds would otherwise be counted.
        Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        script.EndMatch((0, 1, -money), (6, grade, money));
        Host.Advance(0.2);
        Assert.Equal(expected, playedSounds);
    }

    [Fact]
    public void A_new_player_does_not_inherit_the_previous_players_cards_or_losses()
    {
        OpenTable();
        StartMatch();
        script.RemovePlayer(3);
        script.SeatPlayer(new(3, "moi", 5_000));
        Host.Advance(1);
        Assert.Empty(GetCards(6));
        // The loss in slot 3 belongs to the player who left, so the newcomer at seat 6 must show
        // neither a text nor a change of balance.
        script.EndMatch((6, 1, 500), (3, 4, -500));
        Host.Advance(1.5);
        Assert.Equal(("", false), (table.Seats[6].StatusTag.Text, Host.Find("seat6/change").Active));
        Assert.Equal("Thắng", table.Seats[0].StatusTag.Text);
    }

    [Fact]
    public void Pots_won_by_the_same_player_are_shown_as_one_amount()
    {
        OpenTable();
        StartMatch();
        table.balanceChanged(3, 0, 0);
        // The last number of each entry is what the player wins: 5,000 from the first pot and
        // 2,500 from the second, shown as one label of 7,500.
        script.DividePot(5_000, (3, 3_000, 5_000), (6, 1_000, 0));
        script.DividePot(2_500, (3, 3_000, 2_500));
        script.ShowHands(3, "Đôi", (3, [14, 27], [14, 27], "Đôi"));
        Host.Advance(0.1);
        // The new balance arrives before the chips do. The seat must stay marked as all in while
        // the pot is still on the table.
        table.balanceChanged(3, 7_500, 0);
        Host.Advance(0.5);
        Assert.Equal([14, 27], GetCards(6));
        Assert.True(Pot.Amount > 0 && table.Seats[6].IsAllIn);
        Host.Advance(3);
        Assert.False(table.Seats[6].IsAllIn);
        Assert.Equal(["7,500"], Host.Find("pot").FindAll<Label>().Select(static label => label.Text));
    }

    [Fact]
    public void A_losing_players_seat_is_darkened_only_until_the_match_ends()
    {
        OpenTable();
        StartMatch();
        script.ShowHands(6, "Đôi", (6, [14, 27], [14, 27], "Đôi"), (3, [1, 5], [1, 5], "Mậu thầu"));
        Host.Advance(1);
        Node shade = Host.Find("seat6/shadow");
        Assert.Equal(1, shade.Alpha);
        // The loser leaves while his seat is dark, and the end of the match must still lighten it.
        script.RemovePlayer(3);
        script.EndMatch((6, 1, 500), (3, 4, -500));
        Host.Advance(5);
        Assert.Equal(0, shade.Alpha);
    }

    [Fact]
    public void A_player_can_leave_during_the_countdown_to_the_next_match()
    {
        OpenTable();
        StartMatch();
        script.ShowHands(0, "Đôi", (0, [1, 14], [1, 14], "Đôi"), (3, [2, 16], [2, 16], "Mậu thầu"), (6, [12, 37], [12, 37], "Mậu thầu"));
        script.DividePot(1_500, (0, 0, 1_500));
        script.EndMatch((0, 1, 1_500), (3, 4, -500), (6, 4, -1_000));
        // No slot has the turn now, and the five seconds run towards the next match. The list must
        // be open after 2.5 + 2 = 4.5 seconds, before they are over.
        script.SetTurn(-2, 5);
        Host.Advance(2.5);
        Host.Click("back");
        Host.Advance(2);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void The_betting_buttons_disappear_when_the_match_ends()
    {
        OpenTable();
        StartMatch();
        script.EnterState("callTurn");
        // The raise panel is open when the result arrives, so it has to close together with the
        // buttons.
        Host.Click("raise");
        script.EndMatch((0, 1, 1_000), (6, 4, -1_000));
        Host.Advance(0.5);
        Assert.Equal((false, false), (Host.Find("raise panel").Active, Host.Find("buttons/call").Active));
    }

    /// <summary>
    /// The price is the highest bet less the 1,000 of the big blind, so 1,996,000 gives 1.995M. An
    /// amount that a short form would round, such as 1,234,567, is written out. In the last row the
    /// 2,000 to pay exceed the balance, so the button shows the 1,200 that are left.
    /// </summary>
    [Theory]
    [InlineData(3_000, "Mở 2K")]
    [InlineData(1_996_000, "Mở 1.995M")]
    [InlineData(2_005_000, "Mở 2.004M")]
    [InlineData(1_235_567, "Mở 1,234,567")]
    [InlineData(3_000, "Mở 1,200", 1_200)] // the player has only 1,200 Gold left
    public void The_button_for_a_call_shows_the_exact_amount_to_pay(int highestBet, string text, long gold = 5_000_000)
    {
        OpenTable();
        table.balanceChanged(6, gold, 0);
        StartMatch();
        script.EnterState("lastTurn");
        script.SendRaise(3, highestBet); // the raise arrives after the player's turn has begun
        // The price must still follow the 3,000 or more of slot 3 and not this later, lower bet.
        script.SendCall(0, 1_500); // all in with less than the highest bet
        Label label = Host.Find("buttons/open/label").Get<Label>();
        Assert.Equal(text, label.Text);
        Host.RunFrame();
        Assert.True(label.Node.Width <= Host.Find("buttons/open").Width, "The text does not fit on the button.");
    }
}

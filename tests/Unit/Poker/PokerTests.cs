using System.Numerics;
using Korval.CardTable;
using Korval.Games.Poker;

namespace Korval.Tests.Poker;

public sealed class PokerTests : IDisposable
{
    private const int Closed = 52;
    private readonly TestClient client = new();
    private TableScript script = null!;
    private PokerController table = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private Pot Pot => Host.Find("pot").Get<Pot>();
    private IReadOnlyList<int> Board => Host.Find("board").Get<CardRow>().Codes;
    private IReadOnlyList<int> Cards(int seat) => Host.Find("cards" + seat).Get<CardRow>().Codes;

    private void Open(int mySlot = 6, params Staked[] players)
    {
        client.LogIn();
        PokerGame.Add(Host.Engine);
        script = new(client, mySlot, [.. ((int[])[0, 3, 6]).Select(slot => new Guest(slot, slot == mySlot ? "maytrang" : "p" + slot, 9_000))])
        {
            States = [("checkTurn", 0), ("callTurn", 0), ("lastTurn", 0), ("limitedTurn", 0), ("wait", 0)],
        };
        if (players.Length > 0)
        {
            script.InMatch(1_000, players, 0, 3, 6);
        }

        table = script.Open("Poker").Get<PokerController>();
        client.Session.chipBalance = 9_000;
    }

    private void Start()
    {
        script.Start(1_000, [new(0, 0, 0, Closed, Closed), new(3, 500, 0, Closed, Closed), new(6, 1_000, 0, 12, 37)], 0, 3, 6);
        Host.Advance(1.2);
    }

    private void OpenWithFourCards()
    {
        Open();
        Start();
        script.DealBoard(5, 6, 7);
        Host.Advance(2);
        script.DealBoard(8);
        Host.Advance(2);
    }

    [Fact]
    public void Who_comes_in_mid_match_finds_board_marks_and_money()
    {
        Open(6, new(0, 3_000, 3_000, Closed, Closed), new(3, 3_000, 3_000), new(-1, 0, 0, 5, 6, 7, 8), new(6, 4_000, 3_000, 12, 37));
        Assert.Equal([5, 6, 7, 8], Board);
        Assert.Equal([12, 37], Cards(0));
        Assert.Equal((9_000, 1_000L, "ÚP"), (Pot.Amount, Host.Find("bet0").Get<Bet>().Amount, table.Seats[6].StatusTag.Text));
        Assert.Equal(["badges/big-blind", "badges/dealer", "badges/small-blind"], table.Seats.Select(seat => seat.Node.Find("mark")!).Where(mark => mark.Active).Select(mark => mark.Get<Picture>().Name));
    }

    [Fact]
    public void The_ring_goes_before_the_last_second_and_the_turn_goes_on()
    {
        Open();
        Start();
        script.SetTurn(3, 15, 10);
        Host.Advance(3.9);
        Assert.Equal(1, Ring());
        Host.Advance(0.3);
        Assert.Equal((0, true), (Ring(), table.Seats[6].HasClock));

        float Ring() => table.Seats[6].Node.Find("ring")!.Alpha;
    }

    [Fact]
    public void What_is_said_round_the_board_ends_before_it()
    {
        OpenWithFourCards();
        script.DealBoard(9);
        Host.Advance(2.5);
        IReadOnlyList<Node> board = Host.Find("board").Get<CardRow>().Cards;
        (float left, float right) = (board.Min(card => card.ToCanvasPoint(default).X), board.Max(card => card.ToCanvasPoint(card.Size).X));
        float below = board.Min(card => card.ToCanvasPoint(card.Size).Y);
        foreach (Seat seat in (Seat[])[table.Seats[1], table.Seats[2], table.Seats[7], table.Seats[8]])
        {
            seat.Node.Active = true; // as if somebody sat there
            seat.StatusTag.Show("THEO", TagColour.Soft);
            seat.ShowChatMessage("Bài của bạn đẹp quá, ván này mình lại thua chắc rồi nhé các bạn ơi, chán thật!");
            Host.Advance(0.5);
            Node bubble = seat.Node.Find("bubble")!;
            (Vector2 start, Vector2 end) = (bubble.ToCanvasPoint(default), bubble.ToCanvasPoint(bubble.Size));
            Assert.True(end.X < left || start.X > right || start.Y < below, $"{seat.Node.Name}: {start} {end}, {left} {right} {below}");
        }
    }

    [Fact]
    public void Each_bet_counts_once_however_often_they_are_gathered()
    {
        Open();
        Start();
        script.Call(0, 1_000);
        script.Call(3, 1_000);
        script.DealBoard(5, 6, 7);
        Assert.Equal(3_000, Pot.Amount);
        Host.Advance(2);
        Assert.Equal([5, 6, 7], Board);
        script.Check(3);
        script.Raise(6, 3_000, 1_000);
        script.Fold(0);
        script.Call(3, 3_000, 1_000);
        script.DealBoard(8);
        Host.Advance(2);
        script.DealBoard(9);
        Host.Advance(2.5);
        Assert.Equal([5, 6, 7, 8, 9], Board);
        Assert.Equal("7,000", Host.Find("pot/heap").Get<Label>("amount").Text);
    }

    [Fact]
    public void A_blind_is_no_word_but_any_bet_ends_the_word_before()
    {
        Open();
        Start();
        script.Raise(3, 1_000, type: "blind");
        Assert.Equal("", table.Seats[6].StatusTag.Text);
        script.Check(3);
        script.Raise(3, 3_000, type: "open");
        Assert.Equal("TỐ", table.Seats[6].StatusTag.Text);
        script.DealBoard(5, 6, 7);
        Assert.Equal("", table.Seats[6].StatusTag.Text);
        script.Raise(3, 5_000, type: "bet");
        Assert.Equal("TỐ", table.Seats[6].StatusTag.Text); // once he has said something, all that he does is a word
    }

    [Fact]
    public void A_bet_that_is_told_while_cards_still_fly_belongs_to_its_own_round()
    {
        Open();
        script.Start(1_000, [new(0, 0, 0, Closed, Closed), new(3, 500, 0, Closed, Closed), new(6, 1_000, 0, 12, 37)], 0, 3, 6);
        script.Call(0, 1_000);
        script.Call(3, 1_000);
        script.DealBoard(5, 6, 7); // the window has stood still, and all comes at once
        script.Raise(3, 3_000, 1_000);
        Host.Advance(5);
        Assert.Equal((3_000, 2_000L), (Pot.Amount, Host.Find("bet6").Get<Bet>().Amount));
    }

    [Theory]
    [InlineData(5, 3_500, 0, 3_500)] // all that he has
    [InlineData(5, 90_000, 0, 5_000)] // the table's rule
    [InlineData(0, 90_000, 0, 10_000)]
    [InlineData(0, 5_000, 3_000, 2_000)] // he has to match the others first
    [InlineData(0, 600, 3_000, 0)]
    public void The_panel_offers_no_more_than_the_player_can_raise(int rule, long gold, int called, long most)
    {
        Open();
        Start();
        (client.Session.table, client.Session.chipBalance) = (client.Session.table! with { BetLimitInBets = rule }, gold);
        if (called > 0)
        {
            script.Raise(0, 1_000 + called);
        }

        table.showToPanel(true);
        BetPanel panel = Host.Find("raise panel").Get<BetPanel>();
        for (int i = 0; i < 12; i++)
        {
            Host.Find("raise panel/more").Get<Button>().Click();
        }

        Assert.Equal(most, panel.Amount);
    }

    [Fact]
    public void The_last_raise_is_proposed_as_far_as_whole_steps_go()
    {
        Open();
        Start();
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
        Assert.Equal(3_000, panel.Amount);
    }

    [Fact]
    public void The_last_card_makes_all_hold_their_breath_when_nobody_can_bet_any_more()
    {
        OpenWithFourCards();
        table.balanceChanged(0, 0, 0);
        table.balanceChanged(3, 0, 0);
        script.DealBoard(9);
        Host.Advance(1.5);
        Assert.Equal((4, true), (Board.Count, Host.Find("moment light").Active));
        script.ShowHands(0, "Đôi", (0, [1, 14], [1, 14, 5, 6, 7], "Đôi"), (6, [12, 37], [12, 5, 6, 7, 8], "Mậu thầu"));
        Host.Advance(1.8);
        Assert.Contains(Host.Lines, static line => line.Text.Contains("2 bích, 2 tép"));
        Assert.Equal([5, 6, 7, 8, 9], Board);
        Host.Advance(0.8);
        Assert.Equal([1, 14], Cards(3)); // not before the card lies there
        Assert.Equal("Mậu thầu", Host.Find("own hand").Get<TextTag>().Text);

        Start(); // in the middle of it all
        Assert.Equal((0, false, false), (Board.Count, Host.Find("moment light").Active, Host.Find("best hand").Active));
        Host.Advance(5);
        Assert.False(Host.Find("best hand").Active);
    }

    [Fact]
    public void Who_loses_his_seat_when_the_result_has_been_read_goes_at_once()
    {
        Open();
        Start();
        script.GameOver((0, 1, 500), (6, 4, -500));
        Host.Advance(4);
        script.Leave(6);
        Host.Advance(0.2);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void Who_loses_his_seat_goes_when_the_match_ends()
    {
        Open();
        Start();
        script.Leave(3);
        Assert.False(table.regQuit);
        Assert.DoesNotContain(table.Seats, seat => seat is { Player: null } && seat.Node.Find("mark")!.Active);
        script.MySlot = -1;
        script.Leave(6);
        script.GameOver((0, 1, 500));
        Host.Advance(3);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void Who_is_only_moved_to_another_seat_stays()
    {
        Open();
        script.Leave(6);
        script.SitDown(new(2, "maytrang", 9_000));
        Host.Advance(1);
        Assert.Equal(("Poker", 2, false), (Host.Engine.Scenes.CurrentName, table.MySlot, table.regQuit));
    }

    [Theory]
    [InlineData(1, 500, "phom_win")]
    [InlineData(10, 500)] // half a pot
    [InlineData(10, 0)]
    [InlineData(4, -500, "lost")]
    public void A_result_sounds_like_what_it_is(int grade, long money, params string[] expected)
    {
        Open();
        Start();
        List<string> heard = [];
        Host.Engine.Sounds.Played += (name, _) => heard.Add(name);
        script.GameOver((0, 1, -money), (6, grade, money));
        Host.Advance(0.2);
        Assert.Equal(expected, heard);
    }

    [Fact]
    public void A_newcomer_has_neither_the_cards_nor_the_loss_of_who_sat_there()
    {
        Open();
        Start();
        script.Leave(3);
        script.SitDown(new(3, "moi", 5_000));
        Host.Advance(1);
        Assert.Empty(Cards(6));
        script.GameOver((6, 1, 500), (3, 4, -500));
        Host.Advance(1.5);
        Assert.Equal(("", false), (table.Seats[6].StatusTag.Text, Host.Find("seat6/change").Active));
        Assert.Equal("Thắng", table.Seats[0].StatusTag.Text);
    }

    [Fact]
    public void All_that_one_wins_is_one_heap_and_waits_for_the_hands()
    {
        Open();
        Start();
        table.balanceChanged(3, 0, 0);
        script.Divide(5_000, (3, 3_000, 5_000), (6, 1_000, 0));
        script.Divide(2_500, (3, 3_000, 2_500));
        script.ShowHands(3, "Đôi", (3, [14, 27], [14, 27], "Đôi"));
        Host.Advance(0.1);
        table.balanceChanged(3, 7_500, 0);
        Host.Advance(0.5);
        Assert.Equal([14, 27], Cards(6));
        Assert.True(Pot.Amount > 0 && table.Seats[6].IsAllIn);
        Host.Advance(3);
        Assert.False(table.Seats[6].IsAllIn);
        Assert.Equal(["7,500"], Host.Find("pot").FindAll<Label>().Select(static label => label.Text));
    }

    [Fact]
    public void Who_leaves_a_lost_match_leaves_no_shadow_on_his_seat()
    {
        Open();
        Start();
        script.ShowHands(6, "Đôi", (6, [14, 27], [14, 27], "Đôi"), (3, [1, 5], [1, 5], "Mậu thầu"));
        Host.Advance(1);
        Node shadow = Host.Find("seat6/shadow");
        Assert.Equal(1, shadow.Alpha);
        script.Leave(3);
        script.GameOver((6, 1, 500), (3, 4, -500));
        Host.Advance(5);
        Assert.Equal(0, shadow.Alpha);
    }

    [Fact]
    public void Who_signs_up_to_leave_when_the_seconds_to_the_next_match_already_run_is_not_in_that()
    {
        Open();
        Start();
        script.ShowHands(0, "Đôi", (0, [1, 14], [1, 14], "Đôi"), (3, [2, 16], [2, 16], "Mậu thầu"), (6, [12, 37], [12, 37], "Mậu thầu"));
        script.Divide(1_500, (0, 0, 1_500));
        script.GameOver((0, 1, 1_500), (3, 4, -500), (6, 4, -1_000));
        script.SetTurn(-2, 5);
        Host.Advance(2.5);
        Host.Click("back");
        Host.Advance(2);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void When_the_match_is_over_nobody_is_asked_to_bet()
    {
        Open();
        Start();
        script.EnterState("callTurn");
        Host.Click("raise");
        script.GameOver((0, 1, 1_000), (6, 4, -1_000));
        Host.Advance(0.5);
        Assert.Equal((false, false), (Host.Find("raise panel").Active, Host.Find("buttons/call").Active));
    }

    [Theory]
    [InlineData(3_000, "Mở 2K")]
    [InlineData(1_996_000, "Mở 1.995M")]
    [InlineData(2_005_000, "Mở 2.004M")]
    [InlineData(1_235_567, "Mở 1,234,567")]
    [InlineData(3_000, "Mở 1,200", 1_200)] // he has no more
    public void What_it_costs_stands_on_the_button_to_the_last_coin(int highest, string text, long gold = 5_000_000)
    {
        Open();
        table.balanceChanged(6, gold, 0);
        Start();
        script.EnterState("lastTurn");
        script.Raise(3, highest); // told late
        script.Call(0, 1_500); // all that he has
        Label label = Host.Find("buttons/open/label").Get<Label>();
        Assert.Equal(text, label.Text);
        Host.Frame();
        Assert.True(label.Node.Width <= Host.Find("buttons/open").Width, "It does not fit.");
    }
}

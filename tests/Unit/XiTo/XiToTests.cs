using Korval.CardTable;
using Korval.Games.XiTo;
using Korval.Practice;

namespace Korval.Tests.XiTo;

/// <summary>The Xì Tố table, and with it what all tables with rounds of bets share.</summary>
public sealed class XiToTests : IDisposable
{
    private const int Closed = 52;
    private readonly TestClient client = new();
    private TableScript script = null!;
    private XiToController table = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private Pot Pot => Host.Find("pot").Get<Pot>();
    private string Bets => string.Join(' ', Enumerable.Range(0, 5).Select(seat => Host.Find("bet" + seat).Get<Bet>().Amount));
    private string Words => string.Join(' ', table.Seats.Select(seat => seat.StatusTag.Text.Length > 0 ? seat.StatusTag.Text : "-"));
    private string Buttons => string.Join(' ', ((string[])["fold", "call", "check", "open", "raise"]).Where(act => Host.Find("buttons/" + act).Active));
    private string HandName => Host.Find("name0").Get<TextTag>().Text;
    private IReadOnlyList<int> Cards(int seat) => Host.Find("cards" + seat).Get<CardRow>().Codes;

    private void Open(int mySlot = 0, Staked[]? players = null, string state = "wait", int turn = -1)
    {
        client.LogIn();
        XiToGame.Add(Host.Engine);
        script = new(client, mySlot, [.. Enumerable.Range(0, 4).Select(slot => new Guest(slot, slot == mySlot ? "maytrang" : "p" + slot, 9_000))])
        {
            States = [("checkTurn", 0), ("callTurn", 0), ("lastTurn", 0), ("limitedTurn", 0), ("wait", 0)],
            State = state,
            Turn = (turn, turn < 0 ? 0 : 20, 0),
        };
        if (players != null)
        {
            script.InMatch(1_000, players);
        }

        table = script.Open("XiTo").Get<XiToController>();
    }

    private void Start(params int[] own)
    {
        script.Start(1_000, [new(0, 1_000, 1_000, own) { Available = 10_000 }, new(1, 1_000, 1_000, Closed, 5), new(2, 1_000, 1_000, Closed, 6), new(3, 1_000, 1_000, Closed, 7)]);
        Host.Advance(1.5);
    }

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
    public void Hands_have_names_from_the_first_card_on(string name, params int[] cards) => Assert.Equal(name, XiToController.getChiByIds(cards));

    [Fact]
    public void The_winner_shows_the_cards_that_his_hand_is_named_after()
    {
        Assert.Equal([1, 14, 2, 15], XiToController.FindHandNameCards([1, 3, 14, 2, 15]));
        Assert.Equal([0, 14, 2, 3, 4], XiToController.FindHandNameCards([0, 14, 2, 3, 4]));
    }

    [Fact]
    public void The_player_reads_the_same_name_as_the_server_tells_the_others()
    {
        Random random = new(2);
        for (int i = 0; i < 20_000; i++)
        {
            Card[] hand = Card.CreateShuffledDeck(random)[..5];
            Assert.Equal(HandRank.Of(hand, countsLowStraightFlush: false).Name, XiToController.getChiByIds([.. hand.Select(card => card.Code)]));
        }
    }

    [Theory]
    [InlineData(0, "checkTurn", "check raise")]
    [InlineData(0, "callTurn", "fold call raise")]
    [InlineData(0, "lastTurn", "fold open")]
    [InlineData(0, "limitedTurn", "fold call")]
    [InlineData(0, "callTurn", "", 1)] // of his last turn
    [InlineData(-1, "viewTable", "")]
    public void Who_comes_in_mid_match_sees_all_of_it(int mySlot, string state, string buttons, int turn = -1)
    {
        Open(mySlot, [new(-1, 0, 0, Closed), new(0, 3_000, 1_000, 8, 21), new(1, 4_000, 1_000, Closed, 5), new(2, 1_000, 1_000)], state, turn);
        Assert.Equal(("2000 3000 0 0 0", 3_000, buttons), (Bets, Pot.Amount, Buttons));
        Assert.Equal([8, 21], Cards(0));
        Assert.Equal([Closed, 5], Cards(1));
        Assert.Equal("- - ÚP - -", Words);
        Assert.Equal(mySlot < 0 ? "" : "Đôi", HandName);
        Assert.Equal(mySlot < 0 ? "Theo" : "Theo 1K", Host.Find("buttons/call/label").Get<Label>().Text);
    }

    [Fact]
    public void Bets_are_named_and_slide_into_the_pot_together()
    {
        Open();
        Start(8, 21);
        Assert.Equal((4_000, "0 0 0 0 0", "Đôi"), (Pot.Amount, Bets, HandName));
        script.Raise(1, 2_000, 1_000);
        script.Raise(2, 2_000, 1_000, "open"); // whatever it is called, the sum tells what he does
        script.Raise(3, 4_000, 1_000);
        script.Fold(0);
        script.Call(1, 4_000, 1_000);
        Assert.Equal(("0 3000 1000 3000 0", "ÚP THEO THEO TỐ -"), (Bets, Words));
        script.Raise(3, 3_500, 1_000, "back"); // he gets back what nobody has matched
        Assert.Equal(("0 3000 1000 2500 0", "ÚP THEO THEO TỐ -"), (Bets, Words));

        script.DealOne(1, 30, pot: 10_500);
        script.DealOne(2, 31, pot: -1); // as told before
        Assert.Equal(("0 0 0 0 0", "ÚP - - - -", 10_500), (Bets, Words, Pot.Amount));
        Assert.Equal("4,000", Host.Find("pot/heap").Get<Label>("amount").Text);
        Host.Advance(1.2);
        Assert.Equal("10,500", Host.Find("pot/heap").Get<Label>("amount").Text);
        Assert.Equal([Closed, 5, 30], Cards(1));
        Assert.Empty(Cards(0));
        Assert.Equal("", HandName);
    }

    [Theory]
    [InlineData(0, "told")]
    [InlineData(0, "granted told")]
    [InlineData(2, "told")]
    [InlineData(2, "granted told")]
    [InlineData(2, "told granted")]
    [InlineData(2, "told", false)]
    [InlineData(2, "told granted", false)]
    public void A_fold_is_seen_whether_and_whenever_it_is_answered(int mySlot, string server, bool tellsState = true)
    {
        Open(mySlot);
        Start(8, 21);
        client.Server.OnPlayerCommand("FOLD", (session, _) =>
        {
            foreach (string word in server.Split(' '))
            {
                if (word == "granted")
                {
                    session.Reply("FOLD");
                }
                else
                {
                    session.Push("FOLD", note => note.WriteByte(mySlot));
                }
            }
        });
        script.EnterState("callTurn");
        Host.Advance(0.5);
        Host.Click("buttons/fold");
        Host.Advance(0.1);
        Assert.Equal("ÚP - - - -", Words);
        int next = mySlot == 0 ? 3 : 0; // both sit three places on
        if (tellsState)
        {
            script.EnterState("wait");
        }
        else
        {
            script.SetTurn(next, 20);
        }

        Assert.Equal("", Buttons);
        script.Fold(next);
        Assert.Equal("ÚP - - ÚP -", Words);
    }

    [Fact]
    public void A_raise_goes_in_bets_up_to_all_that_the_player_may_lose()
    {
        Open();
        List<string> sent = [];
        client.Server.OnPlayerCommand("RAISE", (session, request) => sent.Add($"raise {request.ReadInt()}"));
        client.Server.OnPlayerCommand("CALL", (session, _) =>
        {
            sent.Add("call");
            session.Refuse("CALL", "Không được");
        });
        Start(8, 21);
        script.Raise(1, 2_000, 1_000);
        script.EnterState("callTurn");
        Host.Advance(0.5);
        Host.Click("buttons/call");
        Host.Advance(0.2);
        Host.Click("buttons/raise"); // refused: he may try something else
        Host.Advance(0.5);
        BetPanel panel = Host.Find("raise panel").Get<BetPanel>();
        Assert.Equal(1_000, panel.Amount);
        Host.Click("raise panel/more");
        Host.Click("raise panel/more");
        Host.Click("raise panel/send");
        table.stateBtnAct("call"); // pressed again, sent once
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
        script.Check(2);
        Assert.False(panel.IsOpen);
        client.Session.table = client.Session.table! with { Bet = 0 }; // nobody knows it
        table.showToPanel(true);
        Assert.Equal(0, panel.Amount);
    }

    [Fact]
    public void One_turn_has_one_act_though_that_of_the_last_match_is_refused_in_it()
    {
        Open();
        List<string> sent = [];
        foreach (string act in (string[])["CALL", "FOLD", "CHECK"])
        {
            client.Server.OnPlayerCommand(act, (_, _) => sent.Add(act));
        }

        Start(8, 21);
        script.EnterState("callTurn");
        Host.Advance(0.5);
        Host.Click("buttons/call");
        script.EnterState("wait");
        Start(9, 22);
        script.EnterState("callTurn");
        Host.Advance(0.5);
        Host.Click("buttons/fold");
        client.Link!.Session!.Refuse("CALL", "Hết giờ.");
        Host.Advance(0.1);
        table.stateBtnAct("check");
        Host.Advance(0.1);
        Assert.Equal(["CALL", "FOLD"], sent);
    }

    [Fact]
    public void The_closed_cards_open_the_pot_is_shared_and_then_the_results_come()
    {
        Open();
        Start(8, 21);
        script.Fold(3);
        script.Call(0, 3_000, 1_000);
        ShowHand(0, "Đôi", 8, 21);
        Host.Advance(1);
        ShowHand(0, "Sảnh", 8, 21, 1, 2, 3);
        ShowHand(1, "Đôi", 9, 5, 1, 2, 3);
        ShowHand(2, "Sảnh", 10, 6, 1, 2, 3);
        script.Divide(9_000, (0, 3_000, 4_400), (1, 1_000, 0), (2, 1_000, 4_300), (3, 1_000, 0)); // the house keeps something
        script.GameOver((0, 1, 1_500), (2, 1, 3_500), (1, 4, -4_000), (3, 4, -1_000));
        Host.Advance(2);
        Assert.Equal([9, 5, 1, 2, 3], Cards(1));
        Assert.Equal("Sảnh", Host.Find("name2").Get<TextTag>().Text);
        Assert.Equal("ÚP", table.Seats[3].StatusTag.Text); // the results wait
        Host.Advance(3);
        Assert.Equal("Sảnh", Host.Find("best hand/title").Get<Label>().Text);
        Assert.Equal("Thắng Thua Thắng Thua -", Words);
        Assert.Equal(0, Pot.Amount);
        Assert.Equal(["4,400", "4,300"], Pot.Node.Children.Where(child => child.Name == "heap" && child.Active).Select(heap => heap.Get<Label>("amount").Text));

        Start(3, 4); // the next match does not wait
        Assert.Equal(("- - - - -", 4_000, "Mậu thầu"), (Words, Pot.Amount, HandName));
        Assert.Equal([Closed, 5], Cards(1));
        Host.Advance(8);
        Assert.Equal([3, 4], Cards(0));
        script.Start(1_000, [new(0, 1_000, 1_000, 8, 21), new(1, 1_000, 1_000, Closed, 5)]);
        Host.Advance(1);
        Assert.NotNull(Host.Find("cards0").Get<CardRow>().Cards[0].Find("closed mark"));
    }

    private void ShowHand(int slot, string name, params int[] cards) => script.Push("SHOW_PLAYER_CARD", note => note.WriteByte(slot).WriteByteList(cards).WriteString(name));

    [Fact]
    public void Nobody_has_folded_who_gets_his_first_cards_after_the_start()
    {
        Open();
        script.Start(1_000, [.. Enumerable.Range(0, 4).Select(slot => new Staked(slot, 1_000, 1_000))]);
        Assert.Equal("- - - - -", Words);
        script.DealOne(0, 8, pot: 4_000);
        script.DealOne(0, 21, pot: 4_000);
        Host.Advance(1);
        Assert.Equal("Đôi", HandName);
    }

    [Fact]
    public void Odd_news_cost_nothing_but_themselves()
    {
        Open();
        script.Fold(2);
        Start(8, 21);
        script.Fold(9);
        script.Check(-1);
        script.Raise(7, 5_000);
        script.DealOne(12, 4, pot: 4_000);
        ShowHand(11, "Sảnh", 1, 2, 3, 4, 5);
        script.Divide(4_000, (0, 1_000, 0), (8, 1_000, 4_000));
        Host.Advance(3);
        Assert.Equal((4_000, "0 0 0 0 0", "- - - - -"), (Pot.Amount, Bets, Words));
        Assert.DoesNotContain(Host.Lines, line => line.Level >= LogLevel.Error);
    }

    [Fact]
    public void Whoever_has_the_turn_again_can_act_again_though_no_state_is_told()
    {
        Open();
        int asked = 0;
        client.Server.OnPlayerCommand("CHECK", (session, _) =>
        {
            asked++;
            session.Reply("CHECK");
        });
        Start(8, 21);
        script.SetTurn(0, 20);
        script.EnterState("checkTurn");
        Host.Advance(0.5);
        Host.Click("buttons/check");
        Host.Advance(0.1);
        script.Check(0);
        Host.Advance(0.5);
        Host.Click("buttons/check"); // it would answer cards that he has not seen
        Host.Advance(0.1);
        Assert.Equal(1, asked);
        script.DealOne(0, 9, pot: 4_000);
        script.SetTurn(0, 20);
        Host.Advance(0.5);
        Host.Click("buttons/check");
        Host.Advance(0.1);
        Assert.Equal(2, asked);
    }

    [Fact]
    public void Who_presses_on_while_nothing_comes_pays_no_price_that_he_has_not_seen()
    {
        Open();
        int called = 0;
        client.Server.OnPlayerCommand("CALL", (_, _) => called++);
        Start(8, 21);
        script.Raise(1, 2_000, 1_000);
        script.SetTurn(0, 20);
        script.EnterState("callTurn");
        Host.Advance(0.5);
        Press(5);
        script.Call(0, 2_000, 1_000); // and then all at once
        script.Raise(2, 5_000, 1_000);
        script.SetTurn(0, 20);
        script.EnterState("callTurn");
        Press(3);
        Assert.Equal(1, called);
        Host.Advance(0.5);
        Press(1);
        Assert.Equal(2, called);

        void Press(int times)
        {
            for (int i = 0; i < times; i++)
            {
                Host.Click("buttons/call");
                Host.Advance(0.03);
            }
        }
    }

    [Theory]
    [InlineData(7_500, 7_500, 6_500)] // all that he has
    [InlineData(9_000, 7_500, 6_000)] // who is rich may lose only a part of it here
    public void A_raise_goes_in_whole_steps_unless_it_is_all_that_he_has(long gold, int available, long most)
    {
        Open();
        table.balanceChanged(0, gold, 0);
        script.Start(1_000, [new(0, 1_000, 1_000, 8, 21) { Available = available }, new(1, 1_000, 1_000, Closed, 5)]);
        table.showToPanel(true);
        Host.Find("raise panel/slider").Get<Slider>().Value = 1;
        Assert.Equal(most, Host.Find("raise panel").Get<BetPanel>().Amount);
    }
}

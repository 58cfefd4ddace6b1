/*
 * Drives the xóc đĩa table with a scripted server and checks what is shown, what is sent and who
 * may leave. The constructor handles five commands: a request is written to sent as text, then
 * refused if Refuses names its command, or else answered a tenth of a second later. Bet opens a
 * table in its bet phase, and Text, Sum, Own and Shown read the screen. Sent lets time pass,
 * returns the requests in their order and empties the list for the next check.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Games.XocDia;
using Korval.Look;
using Korval.Net;

namespace Korval.Tests.XocDia;

/// <summary>The table against a server that says what the test wants. The player has slot 0, the dealer slot 4.</summary>
public sealed class TableTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly List<string> sent = [];

    public TableTests()
    {
        foreach (string command in (string[])["BET", "UNBET", "SELL_GATE", "BUY_GATE", "SIDE_BET"])
        {
            client.Server.OnPlayerCommand(command, (session, request) =>
            {
                // The fields are read before the refusal is decided, so a refused request stands
                // in sent as well, for example as "BET 5 0" for 5 units on gate 0.
                int[] fields = [.. Fields(command, request)];
                sent.Add(string.Join(' ', [command, .. fields]));
                if (Refuses == command)
                {
                    throw new Korval.Practice.RefusedException("Không được.");
                }

                client.Server.Clock.After(0.1, () =>
                {
                    if (command == "BET") // which is not answered, but told to all
                    {
                        // One unit is worth 10,000 here: "BET 5 0" comes back as "50000-0", and
                        // for slot 0 whatever slot the test has given the player.
                        session.Push("SET_PLAYER_ATTR", note => note.WriteByte(0).WriteAsciiString("bet").WriteAsciiString($"{fields[0] * 10_000}-{fields[1]}").WriteByte(0));
                    }
                    else
                    {
                        session.Reply(command);
                    }
                });
            });
        }
    }

    public void Dispose() => client.Dispose();

    private string Refuses { get; set; } = "";
    private TestHost Host => client.Host;

    /// <summary>
    /// The order of the reads is that of the frame: units before the gate for BET, and type, slot,
    /// units and gate for SIDE_BET. SELL_GATE and BUY_GATE fall to the last case and carry one
    /// byte, the gate.
    /// </summary>
    private static IEnumerable<int> Fields(string command, IncomingMessage request) => command switch
    {
        "BET" => [request.ReadShort(), request.ReadByte()],
        "UNBET" => [],
        "SIDE_BET" => [request.ReadByte(), request.ReadByte(), request.ReadShort(), request.ReadByte()],
        _ => [request.ReadByte()],
    };

    private XocDiaScript Bet(bool asDealer = false, int mySlot = 0)
    {
        // The owner mark is set anew for each guest, so exactly one of them deals: slot 0, the
        // player, or slot 4.
        XocDiaScript table = new(client, mySlot, guests: [.. XocDiaScript.Seven.Select(guest => guest with { Owner = guest.Slot == (asDealer ? 0 : 4) })]);
        table.Start();
        table.Enter("bet", 20);
        return table;
    }

    private string Text(string path) => Host.Find(path).Get<Label>().PlainText;
    private long Sum(int gate) => Host.Find($"gate{gate}/sum").Get<CountUp>().Amount;
    private string Own(int gate) => Host.Find($"gate{gate}/own") is { Active: true } own ? own.Get<Label>("gold").Text : "";
    private bool Shown(string path) => Host.Find(path).ActiveInTree;

    private string Sent()
    {
        // Leaves 1.5 seconds for requests to go out before the list is read. As it is cleared
        // afterwards, the next call gives only what has come since.
        Host.Advance(1.5);
        string all = string.Join(", ", sent);
        sent.Clear();
        return all;
    }

    // ---- who sees what

    [Theory]
    [InlineData(4, "maytrang Tuan Kiet Hoang Phuong Hai Au Ngoc Anh Ha Vy Cao Do")]
    [InlineData(3, "maytrang Tuan Kiet Hoang Phuong Ngoc Anh Hai Au Ha Vy Cao Do")]
    [InlineData(0, "maytrang Tuan Kiet Hoang Phuong Ngoc Anh Hai Au Ha Vy Cao Do")]
    public void The_dealer_sits_at_the_top_unless_it_is_the_player(int dealer, string expected)
    {
        XocDiaScript table = new(client);
        // Slot 4 deals at first and sits fourth, before slot 3. If slot 3 or the player's own slot
        // 0 deals instead, the seats follow the order of the slots.
        table.Script.Push("OWNER_CHANGED", note => note.WriteByte(dealer));
        Assert.Equal(expected, string.Join(' ', table.Table.Seats.Select(seat => seat.Player!.userName)));
    }

    [Theory]
    [InlineData("shake", false, "Nhà cái xóc đĩa", "")]
    [InlineData("bet", false, "Hãy chọn cửa để đặt", "chip0 rebet gate0 ask1")]
    [InlineData("sellGate", false, "Thời gian cân cửa", "scale")]
    [InlineData("buyGate", false, "Nhà cái bán lẻ", "buyGate")]
    [InlineData("shake", true, "Nhà cái xóc đĩa", "(sellOdd)")]
    [InlineData("bet", true, "Chờ người chơi đặt cửa", "(sellOdd)")]
    [InlineData("sellGate", true, "Nhà cái bắt đầu cân cửa", "sellOdd scale")]
    [InlineData("buyGate", true, "Nhà cái bán lẻ", "(sellOdd)")]
    [InlineData("start", false, "Hãy chọn cửa để đặt", "")]
    public void Each_phase_offers_what_can_be_done(string state, bool asDealer, string status, string offered)
    {
        XocDiaScript table = Bet(asDealer);
        table.Enter("bet");
        if (state == "buyGate")
        {
            table.Tell(4, "sell_gate", "1");
        }

        table.Enter(state);
        Host.Advance(0.5);
        string[] all = ["chip0", "rebet", "gate0", "ask1", "sellOdd", "buyGate", "scale"];
        // A visible gate0 counts only while it takes presses. A sell button that is seen but takes
        // none is put in brackets, so "(sellOdd)" means shown and locked.
        Assert.Equal(offered, string.Join(' ', all.Where(name => Shown(name) && !(name == "gate0" && !Host.Find(name).Get<Button>().AcceptsInput))
            .Select(name => name.StartsWith("sell", StringComparison.Ordinal) && !Host.Find(name).Get<Button>().AcceptsInput ? $"({name})" : name)));
        Assert.Equal(status, Text("status/text"));
    }

    /// <summary>Even pays 15 times what lies on one of its small gates, odd three times.</summary>
    [Theory]
    [InlineData("50000-0;10000-1", 1)]
    [InlineData("50000-0;10000-1;20000-4", -1)]
    [InlineData("80000-0;10000-1;20000-4;10000-5", 1)] // only one of them can win
    [InlineData("10000-3;90000-1;20000-5", 0)]
    public void The_balance_tips_to_the_side_that_can_cost_the_dealer_more(string bets, int expected)
    {
        XocDiaScript table = new(client);
        table.Start();
        table.Enter("bet");
        // In the second case even can cost 50,000 and odd 10,000 + 3 × 20,000 = 70,000, so the
        // beam tips to odd, -1. In the last one both sides come to 150,000: 15 × 10,000 against
        // 90,000 + 3 × 20,000.
        table.Bets([.. bets.Split(';').Select(static bet => (1, bet))]);
        table.Enter("sellGate");
        Host.Advance(2);
        Assert.Equal(expected, Math.Sign(Host.Find("scale/beam").Rotation));
    }

    [Fact]
    public void Who_watches_is_nobody_else_and_can_do_nothing()
    {
        XocDiaScript table = Bet(mySlot: -1);
        Assert.Equal("Chờ người chơi đặt cửa", Text("status/text"));
        Assert.False(Shown("chip0") || Host.Find("gate0").Get<Button>().AcceptsInput);
        table.Bets((0, "10000-0"));
        Assert.Equal("", Own(0));
    }

    [Fact]
    public void Who_has_come_in_the_middle_of_a_match_watches_no_longer_when_he_deals_the_next()
    {
        XocDiaScript table = new(client);
        Assert.True(Shown("watching"));

        table.End();
        table.Script.Push("OWNER_CHANGED", static note => note.WriteByte(0));
        // Turn -2 counts the seconds to the next match. With it the player, who now deals, stops
        // being a watcher before that match has begun.
        table.Script.SetTurn(-2, 6);
        Host.Advance(0.5);
        Assert.Equal((false, true), (Shown("watching"), Shown("prepare")));
    }

    [Fact]
    public void Who_comes_back_finds_his_bets_and_can_go_on()
    {
        // Whose seat is empty has bet, too; a ninth one is none of this table.
        _ = new XocDiaScript(client, state: "bet", board: ["0 50000-1;10000-1", "5 200000-0", "9 30000-0", "0 x-1;;10000-9;7"], guests: XocDiaScript.Seven[..5]);
        // The two entries of slot 0 add up to 60,000. Slot 5 has no guest, yet its 200,000 count
        // on gate 0, while slot 9 and the entries that cannot be read are passed over. Doubling
        // then sends the 60,000 as one bet of 6 units.
        Assert.Equal(("60,000", 60_000L, 200_000L), (Own(1), Sum(1), Sum(0)));
        Host.Click("betx2");
        Assert.Equal("BET 6 1", Sent());
    }

    /// <summary>
    /// Betting is over in "waitStart", so only a bet of slot 0 puts the player in the match; that
    /// of slot 5 does not.
    /// </summary>
    [Theory]
    [InlineData("0 50000-1", true)]
    [InlineData("5 50000-1", false)]
    public void Who_comes_back_when_nobody_bets_any_more_is_in_the_match_if_he_has_bet(string bets, bool isIn) =>
        Assert.Equal(isIn, new XocDiaScript(client, state: "waitStart", board: [bets]).Table.IsInMatch);

    [Fact]
    public void Who_is_given_another_seat_goes_on_betting()
    {
        Guest me = XocDiaScript.Seven[0], moved = me with { Slot = 2 };
        XocDiaScript table = new(client, state: "bet", guests: [me, XocDiaScript.Seven[4]]);
        (table.Script.MySlot, table.Script.Guests[0]) = (2, moved);
        // The new seat is told before the old one is left, so for a moment the same player stands
        // in both slots. The news that slot 0 is left must not make him a watcher.
        table.Script.SitDown(moved);
        table.Script.Leave(0);
        Host.Advance(0.2);
        Assert.Equal((false, true), (Shown("watching"), Host.Find("gate0").Get<Button>().AcceptsInput));
    }

    [Fact]
    public void Only_what_he_has_staked_keeps_a_player_in_the_match()
    {
        XocDiaScript table = Bet();
        Assert.False(table.Table.IsInMatch);
        table.Bets((0, "10000-0"));
        Assert.True(table.Table.IsInMatch);
        table.Tell(0, "unbet", "10000-0");
        Assert.False(table.Table.IsInMatch);
        // Type 2 tells that slot 1 has accepted, which stakes 5 units of the player without any
        // bet on a gate. The next match begins with nothing staked.
        table.SideBet(2, 1, 5, 0); // somebody has accepted his offer
        Assert.True(table.Table.IsInMatch);
        table.End();
        table.Start();
        table.Enter("bet", 20);
        Assert.False(table.Table.IsInMatch);
    }

    [Fact]
    public void Who_comes_back_while_a_gate_is_for_sale_can_buy_it()
    {
        XocDiaScript table = new(client, state: "buyGate", board: ["5 200000-1"]);
        table.Tell(4, "sell_gate", "1"); // told after the table itself
        Assert.True(Shown("buyGate"));
        table.Tell(5, "buy_gate");
        Assert.Equal((false, "MUA LẺ"), (Shown("buyGate"), Host.Find("bought5").Get<TextTag>().Text));
        table.Script.Leave(5);
        Assert.Equal((false, ""), (Shown("buyer5"), Host.Find("bought5").Get<TextTag>().Text));
    }

    [Fact]
    public void Who_comes_while_the_dish_is_shaken_sees_how_long_he_can_bet()
    {
        XocDiaScript table = new(client, state: "shake");
        Host.Advance(2);
        table.Script.SetTurn(-1, 20); // comes just before the state to which it belongs
        Assert.False(Shown("clock"));
        table.Script.EnterState("bet");
        Assert.Equal((true, "20"), (Shown("clock"), Text("clock/seconds")));
    }

    [Fact]
    public void A_match_begins_in_the_state_that_the_server_has_named_for_it()
    {
        XocDiaScript table = new(client, firstState: "shake");
        table.Start();
        Assert.Equal("Nhà cái xóc đĩa", Text("status/text"));
    }

    // ---- bets

    [Fact]
    public void Bets_are_sent_in_the_order_and_as_often_as_allowed()
    {
        XocDiaScript table = Bet();
        Host.Click("chip1");
        Host.Click("gate0");
        Host.Click("chip3");
        Host.Click("gate2");
        Host.Click("betx2");
        Host.Click("betx2");
        // chip1 is worth 5 units and chip3 is worth 20. The first "betx2" repeats both bets in the
        // order in which they were laid; the second adds no request.
        Assert.Equal("BET 5 0, BET 20 2, BET 5 0, BET 20 2", Sent());

        table.End(); // what would have gone beyond twenty is not remembered
        table.Start();
        table.Enter("bet");
        Host.Click("chip0");
        Host.Click("gate4");
        Host.Advance(0.5); // it lies there
        Host.Click("rebet");
        Host.Click("rebet");
        // "rebet" first takes back what lies there and then lays the bets of the last match, one
        // for each gate: the two fives on gate 0 become one bet of 10. Pressed again, it adds no
        // request.
        Assert.Equal("BET 1 4, UNBET, BET 10 0, BET 20 2", Sent());
        for (int i = 0; i < 5; i++)
        {
            Host.Click("unbet");
            Host.Advance(0.5);
            Host.Click("gate4");
        }

        // "rebet" has already used one UNBET in this match, and three more go out. The last two
        // presses of "unbet" send nothing, while the bets after them still do.
        Assert.Equal("UNBET, BET 1 4, UNBET, BET 1 4, UNBET, BET 1 4, BET 1 4, BET 1 4", Sent());
    }

    [Fact]
    public void What_is_refused_is_as_if_it_had_not_been_pressed()
    {
        XocDiaScript table = Bet();
        Refuses = "BET";
        Host.Click("gate0");
        Host.Advance(1);
        Assert.False(Host.Find("betx2").Get<Button>().Usable);

        Refuses = "";
        Host.Click("gate0");
        Host.Advance(1);
        Refuses = "UNBET";
        Host.Click("unbet");
        Host.Advance(1);
        Assert.Equal("10,000", Own(0));
        Refuses = "BET";
        Host.Click("betx2");
        Host.Advance(1);
        Refuses = "";
        sent.Clear();
        Host.Click("betx2");
        // The refused doubling must not count as laid. If it did, this press would repeat more
        // than the one unit that lies there.
        Assert.Equal("BET 1 0", Sent());
    }

    [Fact]
    public void A_chip_lies_where_it_was_let_go_and_only_its_owner_takes_it_back()
    {
        XocDiaScript table = Bet();
        Vector2 aim = TestHost.MiddleOf(Host.Find("gate1")) + new Vector2(-170, 20);
        Host.ClickAt(aim);
        table.Bets((5, "160000-1"));
        Host.Advance(1);
        Node[] chips = [.. Host.Find("gate1/chips").Children];
        // One chip of the player and three for the 160,000 of slot 5. The purse falls by his own
        // 10,000 only, from 12,345,678 to 12,335,678.
        Assert.Equal(4, chips.Length);
        Assert.Contains(chips, chip => Vector2.Distance(chip.CanvasPosition, aim) < 1);
        Assert.Equal((170_000L, "10,000", 12_335_678L), (Sum(1), Own(1), Host.Find("purse/amount").Get<CountUp>().Amount));

        // The entry of 0 on gate 3 has no chips to move. Three chips leave gate 1, and the
        // player's one has to stay until his own bet is taken back.
        table.Tell(5, "unbet", "160000-1;0-3");
        Host.Advance(2);
        Assert.Equal((10_000L, 1), (Sum(1), Host.Find("gate1/chips").Children.Count));
        table.Tell(0, "unbet", "10000-1");
        Host.Advance(2);
        Assert.Equal((0L, 0, 12_345_678L), (Sum(1), Host.Find("gate1/chips").Children.Count, Host.Find("purse/amount").Get<CountUp>().Amount));
    }

    [Fact]
    public void Odd_news_costs_only_itself()
    {
        Host.OddFrames = true;
        XocDiaScript table = Bet();
        // The list holds an amount below one unit, a text without numbers, a gate beyond 5, a slot
        // beyond the table and a huge amount. What follows must still work, and gate 0 ends with
        // just the 10,000 that slot 1 bets later.
        table.Bets((0, "5000"), (0, "x-y"), (0, "10000-6"), (9, "10000-0"), (1, "2147483647000000-5"));
        table.Tell(4, "sell_gate", "-1");
        table.Tell(4, "sell_gate", "?");
        table.Tell(4, "buy_gate");
        table.Tell(4, "dance");
        table.Script.Push("ENTER_STATE", note => note.WriteByte(99));
        table.SideBet(1, 9, 1, 1);
        table.Script.Push("DIVIDE_CHIP", note => note.WriteByte(2));
        table.Bets((1, "10000-0"));
        Host.Advance(1);
        Assert.Equal((10_000L, false, "Hãy chọn cửa để đặt"), (Sum(0), Shown("offer"), Text("status/text")));

        table.Bets([.. Enumerable.Repeat((1, "6000000-1"), 10)]); // thirty chips each
        Host.Advance(1);
        // Ten bets of thirty chips would make 300. The gate stops at 200 chips, while its sum
        // still counts the full 60,000,000.
        Assert.Equal((60_000_000L, 200), (Sum(1), Host.Find("gate1/chips").Children.Count));
    }

    // ---- side bets

    [Fact]
    public void A_side_bet_offers_what_its_panel_shows()
    {
        XocDiaScript table = Bet();
        Host.Click("ask2");
        Host.Advance(0.5);
        Host.Find("side bet/slider").Get<Slider>().Value = 7;
        Host.Click("ask1"); // and thinks better of it
        Host.Advance(0.5);
        // Asking another player resets the slider, so the 7 set for slot 2 is not carried over:
        // the stake is back at one unit.
        Assert.Equal("10,000", Text("side bet/stake"));
        Host.Find("side bet/slider").Get<Slider>().Value = 20;
        Host.Click("side bet/odd");
        table.SideBet(1, 6, 5, 0); // while the answer is still under way
        Assert.Equal("CHẴN 50,000 Gold", Text("offer/bet"));
        Assert.Equal("SIDE_BET 1 1 20 1", Sent());
        Assert.Equal(("Đã gửi yêu cầu.", false, true), (Text("note1/text"), Shown("ask1"), Shown("ask2")));

        table.SideBet(1, 5, 2, 1); // a second offer takes the place of the first
        // Pressed just as the offer changes, this would accept terms that the player has not read,
        // so nothing is sent. Half a second later the same press counts.
        Host.Click("accept"); // which he has meant
        Assert.Equal(("", true), (Sent(), Shown("offer")));
        Host.Advance(0.5);
        Host.Click("accept");
        Assert.Equal("SIDE_BET 2 5 2 1", Sent());
        Assert.Equal(("Cược LẺ\n20,000 Gold", false, false), (Text("note5/text"), Shown("ask2"), Shown("offer")));
        table.Table.Node.Get<SideBets>().ReplyToOffer(true);
        Assert.Equal("", Sent());
    }

    // ---- the result

    [Theory]
    [InlineData(null, null, 2)]
    [InlineData(0, null, 2)]
    [InlineData(0, 5, 2)]
    [InlineData(0, 5, 1)]
    [InlineData(1, 0, 3)]
    public void Every_chip_finds_its_way_once(int? sold, int? buyer, int reds)
    {
        XocDiaScript table = Bet();
        table.Bets((0, "160000-0"), (1, "50000-0"), (2, "10000-1"), (3, "10000-2"), (5, "200000-5"), (6, "10000-4"));
        Host.Advance(1);
        if (sold != null)
        {
            table.Tell(4, "sell_gate", $"{sold}");
        }

        if (buyer is { } slot)
        {
            table.Tell(slot, "buy_gate");
        }

        Host.Advance(2);
        table.Divide(reds, (0, 160_000), (4, -10_000), (1, 0));
        table.End(); // it may be told too early
        HashSet<Node> seen = [];
        Dictionary<Node, int> flights = [];
        HashSet<Node> flying = [];
        for (int i = 0; i < 9 * 60; i++)
        {
            Host.Frame();
            Node[] now = [.. Host.Find("flying chips").Children];
            // Add is true only for a chip that was not in the air in the frame before, so one
            // flight counts once. IntersectWith then drops the chips that have landed, and a later
            // flight of the same chip counts again.
            foreach (Node chip in now.Where(chip => flying.Add(chip)))
            {
                flights[chip] = flights.GetValueOrDefault(chip) + 1;
            }

            flying.IntersectWith(now);
            seen.UnionWith(now);
        }

        Assert.True(seen.Count >= 6);
        Assert.All(seen, static chip => Assert.True(chip.Destroyed));
        Assert.All(flights.Values, static count => Assert.InRange(count, 1, 2)); // a prize comes and goes
        Assert.All(Enumerable.Range(0, 6), gate => Assert.Empty(Host.Find($"gate{gate}/chips").Children));
        // Earned takes the seat and not the slot: the dealer in slot 4 sits at seat 3. A change of
        // 0 is not shown.
        Assert.Equal(("+160,000", "-10,000", ""), (Earned(0), Earned(3), Earned(1)));
        Assert.Equal(("Tổng kết", true), (Text("status/text"), Shown("bowl")));
        table.Script.Leave(4);
        Assert.Equal("", Earned(3));
    }

    private string Earned(int seat) => Host.Find("earned" + seat) is { Active: true } text ? text.Get<Label>().Text : "";

    [Theory]
    [InlineData(0.5)]
    [InlineData(4.2)]
    public void A_new_match_ends_what_is_left_of_the_last_one(double after)
    {
        XocDiaScript table = Bet();
        table.Bets((0, "160000-0"));
        table.Divide(2, (0, 160_000));
        Host.Advance(after);
        // The new match begins while the result of the old one is still running, at one of two
        // moments. Its chips, sums and open bowl have to be cleared away, so that only the 10,000
        // of slot 1 is left.
        table.Start();
        table.Enter("bet");
        table.Bets((1, "10000-0"));
        Host.Advance(5);
        Assert.Equal((1, 0, 10_000L, ""), (Host.Find("gate0/chips").Children.Count, Host.Find("flying chips").Children.Count, Sum(0), Earned(0)));
        Assert.Equal((true, 0f, 0f), (Shown("bowl"), Host.Find("dish/bowl").Rotation, Host.Find("dish/bowl/inside").Alpha));
    }

    [Fact]
    public void The_sums_stay_until_they_have_been_read_also_when_the_dealer_leaves()
    {
        XocDiaScript table = Bet();
        table.Bets((0, "160000-0"), (3, "10000-1"));
        table.Divide(2, (0, 160_000), (3, -10_000));
        table.End();
        Host.Advance(5.2);
        table.Script.Leave(4);
        table.Script.Push("OWNER_CHANGED", static note => note.WriteByte(3));
        Host.Advance(1);
        // The old seating holds while the sums are shown: slot 3 is still at seat 4 with its
        // -10,000, although it deals now. A second later the text is gone and that player has
        // moved to seat 3.
        Assert.Equal(("+160,000", "-10,000"), (Earned(0), Earned(4)));
        Host.Advance(1);
        Assert.Equal(("Ngoc Anh", ""), (table.Table.Seats[3].Player!.userName, Earned(4)));
    }

    // ---- going

    [Fact]
    public void Who_leaves_has_read_when()
    {
        const string AtOnce = "? Bạn muốn rời bàn?", Later = AtOnce + "\nBạn sẽ rời bàn khi ván này kết thúc.";
        XocDiaScript table = new(client);
        Host.Click("back");
        table.Start();
        // The question was put before the match began, so agreeing to it now does not register the
        // leave but puts the changed question, the second one in Said. With all others gone, the
        // first wording holds again.
        client.Panels.Act!();
        Assert.False(table.Table.regQuit); // what he had read no longer holds
        foreach (Guest other in XocDiaScript.Seven[1..])
        {
            table.Script.Leave(other.Slot);
        }

        Host.Click("back");
        Assert.Equal([AtOnce, Later, AtOnce], client.Panels.Said);
        client.Panels.Act!();
        Host.Advance(1);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    /// <summary>He sits down when all bet, or sits there from the beginning and then sleeps or gets his seat anew.</summary>
    [Theory]
    [InlineData("", false)]
    [InlineData("new seat", false)]
    [InlineData("bet", true)]
    [InlineData("side bet", true)]
    [InlineData("buy_gate", true)]
    [InlineData("slept", true)]
    public void Only_who_has_part_in_a_match_stays_until_its_end(string part, bool stays)
    {
        // These two cases begin with the player in slot 0. In the others he watches first, and
        // SitDown seats him in the middle of the phase.
        XocDiaScript table = Bet(mySlot: part is "slept" or "new seat" ? 0 : -1);
        switch (part)
        {
            case "new seat":
                SitDown();
                break;
            case "slept":
                Host.Engine.Resumed.Raise(60);
                Host.Advance(1);
                break;
            case "side bet":
                SitDown();
                table.SideBet(2, 5, 2, 1);
                break;
            default:
                SitDown();
                if (part.Length > 0)
                {
                    table.Tell(0, part, "10000-1");
                }

                break;
        }

        Host.Click("back");
        client.Panels.Act!();
        Host.Advance(1);
        Assert.Equal(stays ? "XocDia" : "TableList", Host.Engine.Scenes.CurrentName);

        void SitDown()
        {
            (table.Script.MySlot, table.Script.State) = (0, "bet");
            // Slot 0 is emptied first. In the case "new seat" it is the player's own, and since he
            // has staked nothing he may go at once.
            table.Script.Leave(0);
            table.Script.SitDown(XocDiaScript.Seven[0]);
            Host.Advance(0.5);
            table.Enter("bet", 15);
            table.Tell(4, "sell_gate", "1");
        }
    }

    [Fact]
    public void Who_sits_down_in_a_match_and_bets_in_it_reads_what_that_has_brought()
    {
        XocDiaScript table = Bet();
        table.Script.SitDown(new(1, "late", 50_000, Id: 98));
        table.Script.SitDown(new(2, "later", 50_000, Id: 99));
        table.Bets((1, "10000-0"));
        table.Divide(2, (1, 10_000), (2, -30_000)); // that was who sat there before
        Host.Advance(6);
        // Both newcomers sat down after the match had begun. The bet that slot 1 has laid since is
        // what makes the change told for that slot his own.
        Assert.Equal(("+10,000", ""), (Earned(1), Earned(2)));
    }

    [Fact]
    public void A_registered_leave_waits_for_the_next_preparation()
    {
        XocDiaScript table = Bet();
        Host.Click("back");
        Assert.False(table.Table.regQuit); // he is asked first
        client.Panels.Act!();
        Assert.True(table.Table.regQuit);
        table.End();
        Host.Advance(3);
        Assert.Equal("XocDia", Host.Engine.Scenes.CurrentName);
        // The end of the match is not enough for him to go; the countdown to the next one is what
        // lets him leave.
        table.Script.SetTurn(-2, 5);
        Host.Advance(1);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // he thinks better of it
    public void Seconds_to_the_next_match_that_come_with_the_result_are_seen_behind_it(bool hasSignedUp)
    {
        XocDiaScript table = Bet();
        table.Bets((0, "10000-0"));
        if (hasSignedUp)
        {
            Host.Click("back");
            client.Panels.Act!();
        }

        table.Divide(2, (0, 10_000));
        table.End();
        table.Script.SetTurn(-2, 12);
        Host.Advance(2);
        if (hasSignedUp)
        {
            Assert.Equal("Mở bát", Text("status/text"));
            // Pressing again takes the registered leave back, so he is still at the table when the
            // countdown is seen.
            Host.Click("back");
        }

        Host.Advance(6);
        // 2 + 6 of the 12 seconds have passed, which leaves 4: the countdown has run on behind the
        // result.
        Assert.Equal(("XocDia", true, "4"), (Host.Engine.Scenes.CurrentName, Shown("status/clock"), Text("status/clock/seconds")));
    }

    [Fact]
    public void The_dealer_can_send_others_away()
    {
        client.Server.OnPlayerCommand("PLAYER_PROFILE", static (session, _) => session.Reply("PLAYER_PROFILE", static reply =>
            reply.WriteAsciiString("").WriteString("").WriteAsciiString("").WriteByte(0).WriteAsciiString("").WriteString("").WriteLong(0).WriteLong(0)
                .WriteAsciiString("").WriteAsciiString("").WriteAsciiString("").WriteAsciiString("").WriteByte(0).WriteAsciiString("").WriteString("")
                .WriteAsciiString("").WriteString("").WriteLong(0).WriteByte(0).WriteByte(0).WriteByte(0).WriteByte(0)));
        XocDiaScript table = Bet(asDealer: true);
        table.Table.showPlayerInfo(2);
        Host.Advance(0.5);
        table.Table.showPlayerInfo(0);
        // A player who deals gets "kick" on the card of somebody else and "me" on his own.
        Assert.Equal(["card: Hoang Phuong kick", "card: maytrang me"], client.Panels.Said.Where(said => said.StartsWith("card", StringComparison.Ordinal)));
    }
}

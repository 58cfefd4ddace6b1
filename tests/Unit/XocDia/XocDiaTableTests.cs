/*
 * Drives the table screen through clicks and scripted server events and checks what it shows and
 * sends. The constructor registers handlers that record each betting request in sentRequests and
 * then refuse it or answer it after a short delay. Most tests start with OpenInBetting, send
 * events through XocDiaScript, advance the host's clock and read the nodes by name.
 * TakeSentRequests returns the recorded requests and empties the list, so each call covers only
 * the time since the previous one. Amounts in events are in Gold, those in requests in units of
 * 10,000 Gold.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Common;
using Korval.Games.XocDia;
using Korval.Look;
using Korval.Net;

namespace Korval.Tests.XocDia;

/// <summary>Tests the Xóc Đĩa table with a scripted server. The player has slot 0, the dealer has slot 4.</summary>
public sealed class XocDiaTableTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly List<string> sentRequests = [];

    public XocDiaTableTests()
    {
        foreach (string command in (string[])["BET", "UNBET", "SELL_GATE", "BUY_GATE", "SIDE_BET"])
        {
            client.Server.OnPlayerCommand(command, (session, request) =>
            {
                int[] fields = [.. ReadFields(command, request)];
                // Recorded before the refusal is decided, so refused requests appear in the list
                // too. Five units on gate 0 become "BET 5 0".
                sentRequests.Add(string.Join(' ', [command, .. fields]));
                if (RefusedCommand == command)
                {
                    // Leaves the handler before a reply is scheduled, so a refused bet is never
                    // announced.
                    throw new Korval.Practice.RefusedException("Không được.");
                }

                // The delay leaves a short time in which a request is pending, as with a real
                // connection.
                client.Server.Clock.After(0.1, () =>
                {
                    if (command == "BET") // the server announces a bet to all players instead of replying
                    {
                        // Converts units to Gold: "BET 5 1" is announced as "50000-1" for slot 0.
                        session.SendEvent("SET_PLAYER_ATTR", message => message.WriteByte(0).WriteAsciiString("bet").WriteAsciiString($"{fields[0] * 10_000}-{fields[1]}").WriteByte(0));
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

    private string RefusedCommand { get; set; } = "";
    private TestHost Host => client.Host;

    /// <summary>
    /// The fields must be read in the order in which the client writes them. For a side bet, these
    /// are type, slot, units and gate.
    /// </summary>
    private static IEnumerable<int> ReadFields(string command, IncomingMessage request) => command switch
    {
        "BET" => [request.ReadShort(), request.ReadByte()],
        "UNBET" => [],
        "SIDE_BET" => [request.ReadByte(), request.ReadByte(), request.ReadShort(), request.ReadByte()],
        _ => [request.ReadByte()],
    };

    /// <summary>
    /// Makes slot 0 or slot 4 the dealer and stops at the beginning of a betting phase of 20
    /// seconds. With slot -1, the local player only watches.
    /// </summary>
    private XocDiaScript OpenInBetting(bool isDealer = false, int mySlot = 0)
    {
        XocDiaScript table = new(client, mySlot, players: [.. XocDiaScript.SevenPlayers.Select(player => player with { IsTableOwner = player.Slot == (isDealer ? 0 : 4) })]);
        table.StartMatch();
        table.EnterState("bet", 20);
        return table;
    }

    private string GetText(string path) => Host.Find(path).Get<Label>().PlainText;
    private long GetTotalBet(int gate) => Host.Find($"gate{gate}/sum").Get<CountUp>().Amount;
    /// <summary>
    /// A hidden plate counts as no bet, whatever text its label still contains.
    /// </summary>
    private string GetOwnBet(int gate) => Host.Find($"gate{gate}/own") is { Active: true } ownBetPlate ? ownBetPlate.Get<Label>("gold").Text : "";
    private bool IsShown(string path) => Host.Find(path).ActiveInTree;

    /// <summary>
    /// Waits first, so that delayed requests are sent and their replies arrive before the list is
    /// read.
    /// </summary>
    private string TakeSentRequests()
    {
        Host.Advance(1.5);
        string requests = string.Join(", ", sentRequests);
        sentRequests.Clear();
        return requests;
    }

    // ---- seats and phases

    [Theory]
    [InlineData(4, "maytrang Tuan Kiet Hoang Phuong Hai Au Ngoc Anh Ha Vy Cao Do")]
    [InlineData(3, "maytrang Tuan Kiet Hoang Phuong Ngoc Anh Hai Au Ha Vy Cao Do")]
    [InlineData(0, "maytrang Tuan Kiet Hoang Phuong Ngoc Anh Hai Au Ha Vy Cao Do")]
    public void The_dealer_sits_at_the_top_unless_the_local_player_is_the_dealer(int dealer, string expected)
    {
        XocDiaScript table = new(client);
        table.Script.SendEvent("OWNER_CHANGED", message => message.WriteByte(dealer));
        // Seat 3 is at the top. Dealer 4 changes places with slot 3, and dealer 3 is already
        // there. If slot 0 is the dealer, the local player stays in seat 0 and nobody moves.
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
    public void Each_phase_shows_only_its_own_controls(string state, bool isDealer, string status, string expectedControls)
    {
        XocDiaScript table = OpenInBetting(isDealer);
        table.EnterState("bet");
        // The button for buying needs a gate that has been sold, so the sale must be announced
        // before the phase begins.
        if (state == "buyGate")
        {
            table.SetTextAttribute(4, "sell_gate", "1");
        }

        table.EnterState(state);
        Host.Advance(0.5);
        string[] controls = ["chip0", "rebet", "gate0", "ask1", "sellOdd", "buyGate", "scale"];
        // The gates stay visible in all phases, so "gate0" counts only while it accepts clicks. A
        // sell button that is visible but disabled appears in brackets.
        Assert.Equal(expectedControls, string.Join(' ', controls.Where(name => IsShown(name) && !(name == "gate0" && !Host.Find(name).Get<Button>().AcceptsInput))
            .Select(name => name.StartsWith("sell", StringComparison.Ordinal) && !Host.Find(name).Get<Button>().AcceptsInput ? $"({name})" : name)));
        Assert.Equal(status, GetText("status/text"));
    }

    /// <summary>A side gate of even can cost the dealer 15 times the bet, a side gate of odd three times.</summary>
    [Theory]
    [InlineData("50000-0;10000-1", 1)]
    [InlineData("50000-0;10000-1;20000-4", -1)]
    [InlineData("80000-0;10000-1;20000-4;10000-5", 1)] // only one of the two side gates of odd can win
    [InlineData("10000-3;90000-1;20000-5", 0)]
    public void The_scale_tips_to_the_side_with_the_higher_payout(string bets, int expected)
    {
        XocDiaScript table = new(client);
        table.StartMatch();
        table.EnterState("bet");
        // In the second case, even costs 50,000 and odd 10,000 + 3 x 20,000 = 70,000, so the scale
        // tips to odd. In the last case, both sides cost 150,000 and the beam stays level.
        table.PlaceBets([.. bets.Split(';').Select(static bet => (1, bet))]);
        table.EnterState("sellGate");
        Host.Advance(2);
        // Only the direction matters: positive stands for even, negative for odd.
        Assert.Equal(expected, Math.Sign(Host.Find("scale/beam").Rotation));
    }

    [Fact]
    public void A_spectator_sees_the_betting_phase_but_cannot_bet()
    {
        XocDiaScript table = OpenInBetting(mySlot: -1);
        Assert.Equal("Chờ người chơi đặt cửa", GetText("status/text"));
        Assert.False(IsShown("chip0") || Host.Find("gate0").Get<Button>().AcceptsInput);
        // A bet of slot 0 belongs to somebody else here, because a spectator has no slot of their
        // own.
        table.PlaceBets((0, "10000-0"));
        Assert.Equal("", GetOwnBet(0));
    }

    [Fact]
    public void A_player_joining_during_a_match_can_be_the_next_dealer()
    {
        XocDiaScript table = new(client);
        Assert.True(IsShown("watching"));

        table.EndMatch();
        table.Script.SendEvent("OWNER_CHANGED", static message => message.WriteByte(0));
        // Turn -2 starts the countdown to the next match, which is when the new dealer gets the
        // controls for preparing it.
        table.Script.SetTurn(-2, 6);
        Host.Advance(0.5);
        Assert.Equal((false, true), (IsShown("watching"), IsShown("prepare")));
    }

    [Fact]
    public void A_returning_player_sees_the_earlier_bets_and_can_double_them()
    {
        // The table data also contain a bet of a player who has left, a slot that does not exist, and malformed text.
        _ = new XocDiaScript(client, state: "bet", placedBets: ["0 50000-1;10000-1", "5 200000-0", "9 30000-0", "0 x-1;;10000-9;7"], players: XocDiaScript.SevenPlayers[..5]);
        // Both own bets on gate 1 are added. The 200,000 of the departed player still count for
        // gate 0, while the 30,000 of slot 9 do not.
        Assert.Equal(("60,000", 60_000L, 200_000L), (GetOwnBet(1), GetTotalBet(1), GetTotalBet(0)));
        Host.Click("betx2");
        // Doubling sends the current bet once more as one request: 60,000 Gold are 6 units.
        Assert.Equal("BET 6 1", TakeSentRequests());
    }

    [Theory]
    [InlineData("0 50000-1", true)]
    [InlineData("5 50000-1", false)]
    public void A_returning_player_takes_part_in_the_match_only_with_a_bet(string bets, bool isInMatch) =>
        Assert.Equal(isInMatch, new XocDiaScript(client, state: "waitStart", placedBets: [bets]).Table.IsInMatch);

    [Fact]
    public void A_player_can_continue_betting_after_a_seat_change()
    {
        ScriptedPlayer player = XocDiaScript.SevenPlayers[0], movedPlayer = player with { Slot = 2 };
        XocDiaScript table = new(client, state: "bet", players: [player, XocDiaScript.SevenPlayers[4]]);
        (table.Script.MySlot, table.Script.Players[0]) = (2, movedPlayer);
        // The new seat is announced before the old one is cleared, so the player is briefly
        // present in two slots. The removal of slot 0 must not turn them into a spectator.
        table.Script.SeatPlayer(movedPlayer);
        table.Script.RemovePlayer(0);
        Host.Advance(0.2);
        Assert.Equal((false, true), (IsShown("watching"), Host.Find("gate0").Get<Button>().AcceptsInput));
    }

    [Fact]
    public void A_seated_player_takes_part_in_the_match_only_by_betting()
    {
        XocDiaScript table = OpenInBetting();
        // Having a seat is not enough to take part.
        Assert.False(table.Table.IsInMatch);
        table.PlaceBets((0, "10000-0"));
        Assert.True(table.Table.IsInMatch);
        table.SetTextAttribute(0, "unbet", "10000-0");
        // Withdrawing the only bet ends the participation again.
        Assert.False(table.Table.IsInMatch);
        table.SendSideBet(2, 1, 5, 0); // another player has accepted a side bet
        Assert.True(table.Table.IsInMatch);
        // A new match must not inherit the participation from the side bet of the previous one.
        table.EndMatch();
        table.StartMatch();
        table.EnterState("bet", 20);
        Assert.False(table.Table.IsInMatch);
    }

    [Fact]
    public void A_returning_player_can_buy_the_gate_that_the_dealer_sells()
    {
        XocDiaScript table = new(client, state: "buyGate", placedBets: ["5 200000-1"]);
        table.SetTextAttribute(4, "sell_gate", "1"); // the server announces the sale after the state of the table
        Assert.True(IsShown("buyGate"));
        table.SetTextAttribute(5, "buy_gate");
        // A gate can be bought only once, so the button disappears as soon as another player has
        // bought it.
        Assert.Equal((false, "MUA LẺ"), (IsShown("buyGate"), Host.Find("bought5").Get<TextTag>().Text));
        table.Script.RemovePlayer(5);
        // The marks of the buyer must leave with them, or the next player in this seat would seem
        // to have bought the gate.
        Assert.Equal((false, ""), (IsShown("buyer5"), Host.Find("bought5").Get<TextTag>().Text));
    }

    [Fact]
    public void A_dealer_can_sell_a_gate_after_a_refused_request()
    {
        OpenInBetting(isDealer: true).EnterState("sellGate");
        Host.Advance(0.5);
        RefusedCommand = "SELL_GATE";
        Host.Click("sellNone");
        // -1 means that no gate is sold. The wait in TakeSentRequests also lets the refusal
        // arrive, which allows the dealer to decide again.
        Assert.Equal("SELL_GATE -1", TakeSentRequests());
        RefusedCommand = "";
        Host.Click("sellOdd");
        Host.Click("sellEven"); // the dealer has already decided
        Assert.Equal("SELL_GATE 1", TakeSentRequests());
    }

    [Fact]
    public void The_clock_shows_the_betting_time_after_the_dish_is_shaken()
    {
        XocDiaScript table = new(client, state: "shake");
        Host.Advance(2);
        table.Script.SetTurn(-1, 20); // the betting time arrives just before the betting state
        // The time belongs to the next phase, so it must be kept but not yet shown.
        Assert.False(IsShown("clock"));
        table.Script.EnterState("bet");
        // The state arrives without a time of its own, so the 20 seconds received earlier are
        // used.
        Assert.Equal((true, "20"), (IsShown("clock"), GetText("clock/seconds")));
    }

    [Fact]
    public void A_match_begins_with_the_phase_selected_by_the_server()
    {
        // The state is known before the match begins, and the start of the match must not replace
        // it with a default phase.
        XocDiaScript table = new(client, initialState: "shake");
        table.StartMatch();
        Assert.Equal("Nhà cái xóc đĩa", GetText("status/text"));
    }

    // ---- bets

    [Fact]
    public void Bets_are_sent_in_click_order_and_within_the_limits()
    {
        XocDiaScript table = OpenInBetting();
        // The selected chip determines the units of the following clicks: chip 1 stands for 5
        // units and chip 3 for 20.
        Host.Click("chip1");
        Host.Click("gate0");
        Host.Click("chip3");
        Host.Click("gate2");
        Host.Click("betx2");
        Host.Click("betx2");
        // The first doubling repeats both bets, while the second click sends nothing more.
        Assert.Equal("BET 5 0, BET 20 2, BET 5 0, BET 20 2", TakeSentRequests());

        table.EndMatch(); // the part of a doubled bet above 20 units is not repeated in the next match
        table.StartMatch();
        table.EnterState("bet");
        Host.Click("chip0");
        Host.Click("gate4");
        Host.Advance(0.5); // waits until the server has confirmed the bet
        Host.Click("rebet");
        Host.Click("rebet");
        // Repeating first withdraws the new bet on gate 4 and then places 10 units on gate 0 and
        // 20 on gate 2. The second click adds nothing.
        Assert.Equal("BET 1 4, UNBET, BET 10 0, BET 20 2", TakeSentRequests());
        for (int i = 0; i < 5; i++)
        {
            Host.Click("unbet");
            Host.Advance(0.5);
            Host.Click("gate4");
        }

        // The last two clicks on "unbet" send nothing, but bets are still possible. With the one
        // sent by "rebet", this match has had four withdrawals.
        Assert.Equal("UNBET, BET 1 4, UNBET, BET 1 4, UNBET, BET 1 4, BET 1 4, BET 1 4", TakeSentRequests());
    }

    [Fact]
    public void Refused_bets_and_withdrawals_have_no_effect()
    {
        XocDiaScript table = OpenInBetting();
        RefusedCommand = "BET";
        Host.Click("gate0");
        Host.Advance(1);
        // The refused bet must not remain as a bet that could be doubled.
        Assert.False(Host.Find("betx2").Get<Button>().Usable);

        RefusedCommand = "";
        Host.Click("gate0");
        Host.Advance(1);
        RefusedCommand = "UNBET";
        Host.Click("unbet");
        Host.Advance(1);
        // The bet is still valid on the server, so it must stay on the screen.
        Assert.Equal("10,000", GetOwnBet(0));
        RefusedCommand = "BET";
        Host.Click("betx2");
        Host.Advance(1);
        RefusedCommand = "";
        // Forgets the refused requests, so that only the next doubling is compared.
        sentRequests.Clear();
        Host.Click("betx2");
        // One unit and not two: the refused doubling has not raised the bet that is doubled now.
        Assert.Equal("BET 1 0", TakeSentRequests());
    }

    [Fact]
    public void A_chip_lies_at_the_clicked_point_until_its_owner_withdraws_it()
    {
        XocDiaScript table = OpenInBetting();
        // A point away from the centre, so that a chip placed at a default position would be
        // noticed.
        Vector2 clickedPoint = TestHost.GetCentre(Host.Find("gate1")) + new Vector2(-170, 20);
        Host.ClickAt(clickedPoint);
        table.PlaceBets((5, "160000-1"));
        Host.Advance(1);
        Node[] chips = [.. Host.Find("gate1/chips").Children];
        // One chip for the player's 10,000 and three for the 160,000 of slot 5.
        Assert.Equal(4, chips.Length);
        Assert.Contains(chips, chip => Vector2.Distance(chip.CanvasPosition, clickedPoint) < 1);
        // The total includes both players, but the purse falls only by the player's own 10,000,
        // from 12,345,678.
        Assert.Equal((170_000L, "10,000", 12_335_678L), (GetTotalBet(1), GetOwnBet(1), Host.Find("purse/amount").Get<CountUp>().Amount));

        // The withdrawal also names gate 3 with an amount of 0, which must do no harm.
        table.SetTextAttribute(5, "unbet", "160000-1;0-3");
        Host.Advance(2);
        // Only the chips of slot 5 leave the gate, and the player's chip remains.
        Assert.Equal((10_000L, 1), (GetTotalBet(1), Host.Find("gate1/chips").Children.Count));
        table.SetTextAttribute(0, "unbet", "10000-1");
        Host.Advance(2);
        Assert.Equal((0L, 0, 12_345_678L), (GetTotalBet(1), Host.Find("gate1/chips").Children.Count, Host.Find("purse/amount").Get<CountUp>().Amount));
    }

    [Fact]
    public void Malformed_events_do_not_affect_the_table()
    {
        // The host would otherwise not accept the invalid messages that this test sends on
        // purpose.
        Host.AllowsInvalidFrames = true;
        XocDiaScript table = OpenInBetting();
        // In turn: no gate, no numbers, a gate above 5, a slot that does not exist, and an
        // enormous amount.
        table.PlaceBets((0, "5000"), (0, "x-y"), (0, "10000-6"), (9, "10000-0"), (1, "2147483647000000-5"));
        table.SetTextAttribute(4, "sell_gate", "-1");
        table.SetTextAttribute(4, "sell_gate", "?");
        table.SetTextAttribute(4, "buy_gate");
        table.SetTextAttribute(4, "dance");
        table.Script.SendEvent("ENTER_STATE", message => message.WriteByte(99));
        table.SendSideBet(1, 9, 1, 1);
        // The message ends after the number of red coins, so the rest of the result is missing.
        table.Script.SendEvent("DIVIDE_CHIP", message => message.WriteByte(2));
        // A valid bet after the malformed events shows that the table still works. Gate 0 then
        // holds only these 10,000.
        table.PlaceBets((1, "10000-0"));
        Host.Advance(1);
        Assert.Equal((10_000L, false, "Hãy chọn cửa để đặt"), (GetTotalBet(0), IsShown("offer"), GetText("status/text")));

        table.PlaceBets([.. Enumerable.Repeat((1, "6000000-1"), 10)]); // each bet consists of thirty chips
        Host.Advance(1);
        // Ten bets would need 300 chips, but a gate shows at most 200. The total still counts the
        // full 60,000,000.
        Assert.Equal((60_000_000L, 200), (GetTotalBet(1), Host.Find("gate1/chips").Children.Count));
    }

    // ---- side bets

    [Fact]
    public void The_panel_for_a_side_bet_opens_in_front_of_mini_games()
    {
        OpenInBetting();
        // The blocker covers part of the window layer and would catch the clicks if the panel
        // opened behind it.
        Host.Engine.Get<Layers>()[Layer.Windows].Add(new Node("mini game", Box.OnCanvas(1000, 80, 500, 380), new InputBlocker()));
        Host.Click("ask2");
        Host.Advance(0.5);
        Host.Click("side bet/odd");
        // An offer to slot 2 of one unit on gate 1, which is odd.
        Assert.Equal("SIDE_BET 1 2 1 1", TakeSentRequests());
    }

    [Fact]
    public void A_side_bet_is_sent_exactly_as_displayed()
    {
        XocDiaScript table = OpenInBetting();
        Host.Click("ask2");
        Host.Advance(0.5);
        Host.Find("side bet/slider").Get<Slider>().Value = 7;
        Host.Click("ask1"); // opens the panel for another player instead
        Host.Advance(0.5);
        // The 7 units chosen for slot 2 must not carry over, so the panel starts again with one
        // unit.
        Assert.Equal("10,000", GetText("side bet/stake"));
        Host.Find("side bet/slider").Get<Slider>().Value = 20;
        Host.Click("side bet/odd");
        table.SendSideBet(1, 6, 5, 0); // another player's offer arrives before the reply to the player's own offer
        Assert.Equal(("CHẴN 50,000 Gold", "Cược LẺ"), (GetText("offer/bet"), GetText("offer/accept/label"))); // the player bets against the offer
        // The offer goes to slot 1, for which the panel was opened last, with the 20 units set
        // there.
        Assert.Equal("SIDE_BET 1 1 20 1", TakeSentRequests());
        // The player who has been asked cannot be asked again, but the others still can.
        Assert.Equal(("Đã gửi yêu cầu.", false, true), (GetText("note1/text"), IsShown("ask1"), IsShown("ask2")));

        table.SendSideBet(1, 5, 2, 1); // this offer replaces the first one
        Host.Click("accept"); // this click is ignored, because it was meant for the first offer
        Assert.Equal(("", true, "Cược CHẴN"), (TakeSentRequests(), IsShown("offer"), GetText("offer/accept/label")));
        // After this pause, a click can be meant for the new offer and is accepted.
        Host.Advance(0.5);
        Host.Click("accept");
        // The reply repeats the gate of the offer, odd, although the player who accepts it bets on
        // even.
        Assert.Equal("SIDE_BET 2 5 2 1", TakeSentRequests());
        // The note shows the bet from the other player's side. Once the side bet is agreed, "ask2"
        // disappears too.
        Assert.Equal(("Cược LẺ\n20,000 Gold", false, false), (GetText("note5/text"), IsShown("ask2"), IsShown("offer")));
        // No offer is open any more, so a second answer must not send a request.
        table.Table.Node.Get<SideBets>().ReplyToOffer(true);
        Assert.Equal("", TakeSentRequests());
    }

    // ---- the result

    [Theory]
    [InlineData(0, "Bạn được trả lại 30,000 Gold cược ở cửa nhỏ.")]
    [InlineData(1)] // the player has no bet on the small gates of odd
    public void A_player_is_told_which_bets_a_gate_sale_returns(int soldGate, params string[] expectedMessages)
    {
        XocDiaScript table = OpenInBetting();
        // Selling even returns the player's 10,000 on gate 2 and 20,000 on gate 3. Their 50,000 on
        // even itself and the bets of slot 1 do not belong in the message.
        table.PlaceBets((0, "50000-0"), (0, "10000-2"), (0, "20000-3"), (1, "40000-3"), (1, "40000-4"));
        table.SetTextAttribute(4, "sell_gate", $"{soldGate}");
        Assert.Equal(expectedMessages, client.Panels.ShownTexts);
    }

    [Theory]
    [InlineData(null, null, true)]
    [InlineData(0, null, false)] // nobody has bought the gate, so the bet is returned
    [InlineData(0, 5, true)]
    [InlineData(0, 0, false)] // the player has bought the gate and would pay their own bet
    [InlineData(1, null, true)]
    public void A_win_sound_is_played_only_if_a_bet_is_paid(int? soldGate, int? buyer, bool isPlayed)
    {
        XocDiaScript table = OpenInBetting();
        // The later result has two red coins, so the player's bet on even wins and the bet of slot
        // 1 on odd loses.
        table.PlaceBets((0, "50000-0"), (1, "50000-1"));
        if (soldGate != null)
        {
            table.SetTextAttribute(4, "sell_gate", $"{soldGate}");
        }

        if (buyer is { } slot)
        {
            // A purchase carries no gate, because the sale before it has already named the gate.
            table.SetTextAttribute(slot, "buy_gate");
        }

        List<string> playedSounds = [];
        Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        table.SendResult(2);
        Host.Advance(3);
        Assert.Equal(isPlayed, playedSounds.Contains("win_line_1"));
    }

    [Theory]
    [InlineData(null, null, 2)]
    [InlineData(0, null, 2)]
    [InlineData(0, 5, 2)]
    [InlineData(0, 5, 1)]
    [InlineData(1, 0, 3)]
    public void Every_chip_is_paid_out_or_collected_exactly_once(int? soldGate, int? buyer, int redCount)
    {
        XocDiaScript table = OpenInBetting();
        // The bets cover five of the six gates, so that each case includes chips to pay out, to
        // collect or to return.
        table.PlaceBets((0, "160000-0"), (1, "50000-0"), (2, "10000-1"), (3, "10000-2"), (5, "200000-5"), (6, "10000-4"));
        Host.Advance(1);
        if (soldGate != null)
        {
            table.SetTextAttribute(4, "sell_gate", $"{soldGate}");
        }

        if (buyer is { } slot)
        {
            table.SetTextAttribute(slot, "buy_gate");
        }

        Host.Advance(2);
        // Slot 1 is listed with a change of 0, which must not appear as a result.
        table.SendResult(redCount, (0, 160_000), (4, -10_000), (1, 0));
        table.EndMatch(); // the server may end the match before the chips are paid
        HashSet<Node> seenChips = [];
        Dictionary<Node, int> flightCounts = [];
        HashSet<Node> flyingChips = [];
        for (int i = 0; i < 9 * 60; i++)
        {
            Host.RunFrame();
            Node[] currentChips = [.. Host.Find("flying chips").Children];
            // Add succeeds only for a chip that was not in the air in the previous frame, so each
            // flight is counted once, at its start.
            foreach (Node chip in currentChips.Where(chip => flyingChips.Add(chip)))
            {
                flightCounts[chip] = flightCounts.GetValueOrDefault(chip) + 1;
            }

            // Removes the chips that have landed. If one of them takes off again, it counts as a
            // new flight.
            flyingChips.IntersectWith(currentChips);
            seenChips.UnionWith(currentChips);
        }

        // Six bets need at least six chips. Without this check, the following ones would also pass
        // if no chip had moved.
        Assert.True(seenChips.Count >= 6);
        Assert.All(seenChips, static chip => Assert.True(chip.Destroyed));
        Assert.All(flightCounts.Values, static count => Assert.InRange(count, 1, 2)); // prizes fly to the gate and then to the winner
        // No chip may be left behind on a gate, even if the match ended early.
        Assert.All(Enumerable.Range(0, 6), gate => Assert.Empty(Host.Find($"gate{gate}/chips").Children));
        // The dealer in slot 4 sits at the top, so their result belongs to seat 3.
        Assert.Equal(("+160,000", "-10,000", ""), (GetResult(0), GetResult(3), GetResult(1)));
        Assert.Equal(("Tổng kết", true), (GetText("status/text"), IsShown("bowl")));
        table.Script.RemovePlayer(4);
        Assert.Equal("", GetResult(3));
    }

    /// <summary>
    /// The number is that of the seat on the screen, which can differ from the slot on the server.
    /// </summary>
    private string GetResult(int seat) => Host.Find("earned" + seat) is { Active: true } text ? text.Get<Label>().Text : "";

    [Theory]
    [InlineData(0.5)]
    [InlineData(4.2)]
    public void A_new_match_stops_the_result_animation_of_the_previous_match(double secondsAfterResult)
    {
        XocDiaScript table = OpenInBetting();
        table.PlaceBets((0, "160000-0"));
        table.SendResult(2, (0, 160_000));
        // The two cases interrupt the animation shortly after its start and at a later stage.
        Host.Advance(secondsAfterResult);
        table.StartMatch();
        table.EnterState("bet");
        table.PlaceBets((1, "10000-0"));
        Host.Advance(5);
        // The gate holds only the chip of the new match. Old chips that are still flying, an old
        // total or an old result would show that the animation has continued.
        Assert.Equal((1, 0, 10_000L, ""), (Host.Find("gate0/chips").Children.Count, Host.Find("flying chips").Children.Count, GetTotalBet(0), GetResult(0)));
        // The bowl must cover the dish again, without a leftover rotation or visible contents.
        Assert.Equal((true, 0f, 0f), (IsShown("bowl"), Host.Find("dish/bowl").Rotation, Host.Find("dish/bowl/inside").Alpha));
    }

    [Fact]
    public void Results_stay_visible_when_the_dealer_leaves()
    {
        XocDiaScript table = OpenInBetting();
        table.PlaceBets((0, "160000-0"), (3, "10000-1"));
        table.SendResult(2, (0, 160_000), (3, -10_000));
        table.EndMatch();
        Host.Advance(5.2);
        table.Script.RemovePlayer(4);
        // The new dealer belongs in seat 3, but moving them now would separate the result from its
        // player.
        table.Script.SendEvent("OWNER_CHANGED", static message => message.WriteByte(3));
        Host.Advance(1);
        // Slot 3 still sits in seat 4, where its result is shown.
        Assert.Equal(("+160,000", "-10,000"), (GetResult(0), GetResult(4)));
        Host.Advance(1);
        // The seats change only after the results have disappeared, and the new dealer is then at
        // the top.
        Assert.Equal(("Ngoc Anh", ""), (table.Table.Seats[3].Player!.userName, GetResult(4)));
    }

    // ---- leaving

    [Fact]
    public void The_leave_dialog_says_if_the_player_must_stay_until_the_match_ends()
    {
        const string ImmediateQuestion = "? Bạn muốn rời bàn?", DelayedQuestion = ImmediateQuestion + "\nBạn sẽ rời bàn khi ván này kết thúc.";
        XocDiaScript table = new(client);
        Host.Click("back");
        // The match begins while the first question is still open, so its text is no longer true.
        table.StartMatch();
        // Instead of registering the player, this answer leads to the second question with the
        // additional sentence.
        client.Panels.ConfirmLastQuestion!();
        Assert.False(table.Table.regQuit); // a match has begun since the question was shown
        // Without other players, the match no longer holds the player back, so the short question
        // returns and the answer takes effect immediately.
        foreach (ScriptedPlayer other in XocDiaScript.SevenPlayers[1..])
        {
            table.Script.RemovePlayer(other.Slot);
        }

        Host.Click("back");
        Assert.Equal([ImmediateQuestion, DelayedQuestion, ImmediateQuestion], client.Panels.ShownTexts);
        client.Panels.ConfirmLastQuestion!();
        Host.Advance(1);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    /// <summary>
    /// In the cases "slept" and "new seat", the player is seated when the match begins. In the other cases, the player sits down during the
    /// betting phase.
    /// </summary>
    [Theory]
    [InlineData("", false)]
    [InlineData("new seat", false)]
    [InlineData("bet", true)]
    [InlineData("side bet", true)]
    [InlineData("buy_gate", true)]
    [InlineData("slept", true)]
    public void Only_players_taking_part_must_stay_until_the_match_ends(string participation, bool mustStay)
    {
        XocDiaScript table = OpenInBetting(mySlot: participation is "slept" or "new seat" ? 0 : -1);
        switch (participation)
        {
            case "new seat":
                // The player loses slot 0 and gets it back during the betting phase, without
                // having bet.
                SitDown();
                break;
            case "slept":
                // Reports that the app continues after 60 seconds in the background.
                Host.Engine.Resumed.Raise(60);
                Host.Advance(1);
                break;
            case "side bet":
                SitDown();
                // Slot 5 accepts a side bet, which binds the player without a bet on a gate.
                table.SendSideBet(2, 5, 2, 1);
                break;
            default:
                SitDown();
                if (participation.Length > 0)
                {
                    // The name of the case is also the name of the attribute, "bet" or "buy_gate".
                    // The empty case sends nothing.
                    table.SetTextAttribute(0, participation, "10000-1");
                }

                break;
        }

        Host.Click("back");
        client.Panels.ConfirmLastQuestion!();
        Host.Advance(1);
        // A player who must stay is still at the table after a second, and any other is back in
        // the list of tables.
        Assert.Equal(mustStay ? "XocDia" : "TableList", Host.Engine.Scenes.CurrentName);

        // Slot and state must be set in the script before the player is seated, so that the table
        // data sent from then on match the new seat.
        void SitDown()
        {
            (table.Script.MySlot, table.Script.State) = (0, "bet");
            table.Script.RemovePlayer(0);
            table.Script.SeatPlayer(XocDiaScript.SevenPlayers[0]);
            Host.Advance(0.5);
            table.EnterState("bet", 15);
            // Announces a sold gate, so that the case "buy_gate" has something to buy.
            table.SetTextAttribute(4, "sell_gate", "1");
        }
    }

    [Fact]
    public void Players_joining_during_a_match_get_a_result_only_after_betting()
    {
        XocDiaScript table = OpenInBetting();
        table.Script.SeatPlayer(new(1, "late", 50_000, Id: 98));
        table.Script.SeatPlayer(new(2, "later", 50_000, Id: 99));
        table.PlaceBets((1, "10000-0"));
        table.SendResult(2, (1, 10_000), (2, -30_000)); // the result of slot 2 belongs to the player who sat there before
        Host.Advance(6);
        // Slot 1 has bet and gets a result. Slot 2 has not, so the change listed for it is not
        // shown.
        Assert.Equal(("+10,000", ""), (GetResult(1), GetResult(2)));
    }

    [Fact]
    public void The_registration_to_leave_takes_effect_before_the_next_match()
    {
        XocDiaScript table = OpenInBetting();
        Host.Click("back");
        Assert.False(table.Table.regQuit); // the player has to confirm first
        client.Panels.ConfirmLastQuestion!();
        Assert.True(table.Table.regQuit);
        table.EndMatch();
        Host.Advance(3);
        // The end of the match alone does not remove the player, who can still see the result.
        Assert.Equal("XocDia", Host.Engine.Scenes.CurrentName);
        // The countdown to the next match is the moment at which the registration is carried out.
        table.Script.SetTurn(-2, 5);
        Host.Advance(1);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // the player cancels the registration again
    public void The_countdown_to_the_next_match_appears_after_the_result(bool isRegisteredToLeave)
    {
        XocDiaScript table = OpenInBetting();
        table.PlaceBets((0, "10000-0"));
        if (isRegisteredToLeave)
        {
            Host.Click("back");
            client.Panels.ConfirmLastQuestion!();
        }

        table.SendResult(2, (0, 10_000));
        table.EndMatch();
        // The countdown arrives while the result is still being shown, so it has to run unseen at
        // first.
        table.Script.SetTurn(-2, 12);
        Host.Advance(2);
        if (isRegisteredToLeave)
        {
            Assert.Equal("Mở bát", GetText("status/text"));
            // A second click on "back" cancels the registration without a question. Otherwise, the
            // player would leave the table after the result.
            Host.Click("back");
        }

        Host.Advance(6);
        // 2 + 6 seconds have passed since the countdown began, so 4 of its 12 seconds remain.
        Assert.Equal(("XocDia", true, "4"), (Host.Engine.Scenes.CurrentName, IsShown("status/clock"), GetText("status/clock/seconds")));
    }

    [Fact]
    public void The_dealer_can_remove_players_through_their_profile()
    {
        // The reply must contain all fields in this order, even if they are empty, because the
        // client reads them one after another.
        client.Server.OnPlayerCommand("PLAYER_PROFILE", static (session, _) => session.Reply("PLAYER_PROFILE", static reply =>
            reply.WriteAsciiString("").WriteString("").WriteAsciiString("").WriteByte(0).WriteAsciiString("").WriteString("").WriteLong(0).WriteLong(0)
                .WriteAsciiString("").WriteAsciiString("").WriteAsciiString("").WriteAsciiString("").WriteByte(0).WriteAsciiString("").WriteString("")
                .WriteAsciiString("").WriteString("").WriteLong(0).WriteByte(0).WriteByte(0).WriteByte(0).WriteByte(0)));
        XocDiaScript table = OpenInBetting(isDealer: true);
        table.Table.showPlayerInfo(2);
        Host.Advance(0.5);
        table.Table.showPlayerInfo(0);
        // The dealer can remove slot 2 but not themselves, so their own profile opens without this
        // option.
        Assert.Equal(["card: Hoang Phuong Removable", "card: maytrang Own"], client.Panels.ShownTexts.Where(message => message.StartsWith("card", StringComparison.Ordinal)));
    }
}

/*
 * Plays rounds of Bầu Cua in the real game window while a test server answers BAUCUA.ENTER and
 * BAUCUA.BET. The handlers from the constructor read the fields of the class when a request
 * arrives, so a test sets the phase, own bets, refusal or delay before the action that sends it.
 * SendEvent and its helpers deliver what the server announces, usually START, COMPLETED,
 * SHOW_RESULT, DIVIDE_CHIP and PREPARE in this order, and several tests change that order. Click
 * moves the game on in time, and the results are read from the window's nodes and from
 * betRequests.
 */
using Korval.Common;
using Korval.Games.Feast;
using Korval.MiniGames;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Feast;

/// <summary>Tests the window of Bầu Cua with prepared replies and events of the server.</summary>
public sealed class FeastTests : IDisposable
{
    private readonly TestClient client = new();
    /// <summary>
    /// An entry is the total and then the amounts of the six faces, for example "5000:
    /// 0-5000-0-0-0-0" for 5,000 on the shrimp. Refused requests are recorded too.
    /// </summary>
    private readonly List<string> betRequests = [];
    private string phase = "bet";
    /// <summary>
    /// The bets the server already knows, in the order gourd, shrimp, crab, fish, rooster, deer.
    /// Index 2 is therefore the crab, which events call face 3.
    /// </summary>
    private long[] ownBets = new long[6];
    private bool refusesBets;
    private int enterRequestCount;
    /// <summary>
    /// Applies to requests that arrive after it has been set, since the delay is read when the
    /// reply is scheduled.
    /// </summary>
    private double replyDelaySeconds = 0.3;

    public FeastTests()
    {
        client.LogIn();
        client.Server.OnPlayerCommand("BAUCUA.ENTER", (session, _) =>
        {
            enterRequestCount++;
            session.Reply("BAUCUA.ENTER", reply =>
            {
                // The order of the writes is the message format: phase, a byte, pots, own bets,
                // earlier results and the round number. Changing it here without the client would
                // shift the values that follow.
                reply.WriteString(phase).WriteByte(20);
                WritePots(reply);
                Array.ForEach(ownBets, gold => reply.WriteLong(gold));
                reply.WriteList(["Bầu-Cua-Gà", "Tôm-Rồng-Cá"], static (row, result) => row.WriteString(result)).WriteInt(48_213);
            });
        });
        client.Server.OnPlayerCommand("BAUCUA.BET", (session, request) =>
        {
            betRequests.Add($"{request.ReadInt()}: {request.ReadString()}");
            if (refusesBets)
            {
                // The exception leaves the handler before a reply is scheduled, so a refused bet
                // gets no confirmation later.
                throw new RefusedException("Hệ thống đang bận.");
            }

            client.Server.Clock.After(replyDelaySeconds, () => session.Reply("BAUCUA.BET"));
        });
        Host.Engine.Add(new SoundManager(Host.Engine));
        MiniGameScreens.Add(Host.Engine);
        FeastGame.Add(Host.Engine);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private Node Window => Host.Find("Windows/baucua/window");
    /// <summary>
    /// A missing node ends the test with an exception here and in IsShown. Tests that expect a node
    /// to be absent call Window.Find themselves.
    /// </summary>
    private string GetText(string path) => Window.Find(path)!.Get<Label>().PlainText;
    private bool IsShown(string path) => Window.Find(path)!.ActiveInTree;
    /// <summary>
    /// The label is read only while the bet is visible, so a hidden label with an old amount counts
    /// as no bet.
    /// </summary>
    private string GetOwnBet(string face) => IsShown(face + "/own") ? GetText(face + "/own/gold") : "";

    /// <summary>
    /// The six ints precede the six longs, which is why there are two loops. The pots run from
    /// 10,000 to 60,000, so a pot shown on the wrong face is noticed.
    /// </summary>
    private static void WritePots(OutgoingRequest message)
    {
        for (int face = 1; face <= 6; face++)
        {
            message.WriteInt(3);
        }

        for (int face = 1; face <= 6; face++)
        {
            message.WriteLong(face * 10_000);
        }
    }

    /// <summary>
    /// The pause leaves time for the window to open and for the reply to BAUCUA.ENTER, so that
    /// tests can click at once.
    /// </summary>
    private void OpenWindow()
    {
        client.Games.OpenWindow(FeastGame.Info.Id);
        Host.Advance(0.8);
    }

    private void Click(string path, double waitSeconds = 0)
    {
        Host.Click("Windows/baucua/window/" + path);
        Host.Advance(waitSeconds);
    }

    /// <summary>
    /// Events start with a byte 0 before their own content. The frame afterwards lets the client
    /// handle the event before the next line of the test, but animations need a further Advance.
    /// </summary>
    private void SendEvent(string command, Action<OutgoingRequest> write)
    {
        client.Connection!.Session!.SendEvent("BAUCUA." + command, message => write(message.WriteByte(0)));
        Host.RunFrame();
    }

    private void OpenBetting(int roundNumber) => SendEvent("START", message => message.WriteByte(30).WriteInt(roundNumber));

    private void ShowResult(string result) => SendEvent("SHOW_RESULT", message => message.WriteByte(1).WriteByte(1).WriteByte(1).WriteString(result));

    /// <summary>
    /// The first request sends 5,000. The two chips of 1,000 placed during the wait raise the
    /// shrimp to 6K on the screen, yet the second request holds only these 2,000. The refused 1,000
    /// on the crab stays unconfirmed and is sent again, and the last click on accept finds nothing
    /// new, so there is no fifth request.
    /// </summary>
    [Fact]
    public void Each_bet_request_contains_only_new_chips()
    {
        OpenWindow();
        Click("chip1");
        Click("shrimp");
        Click("accept", 0.1);
        Click("chip0");
        Click("deer"); // the reply to the first request is still pending
        Click("shrimp", 0.5);
        Assert.Equal(("6K", "1K"), (GetOwnBet("shrimp"), GetOwnBet("deer")));
        Click("accept", 0.5);
        refusesBets = true;
        Click("crab");
        Click("accept", 0.5);
        refusesBets = false;
        Click("accept", 0.5);
        Click("accept", 0.5);
        Assert.Equal(["5000: 0-5000-0-0-0-0", "2000: 0-1000-0-0-0-1000", "1000: 0-0-1000-0-0-0", "1000: 0-0-1000-0-0-0"], betRequests);
    }

    /// <summary>
    /// Goes through the six faces in one window, with a new round for each. The number in the
    /// events, the position in the bet request and the name of the field must agree: for i = 1
    /// these are "2-2-2", the second amount and "shrimp".
    /// </summary>
    [Fact]
    public void Bets_and_results_appear_on_the_field_of_the_right_die_face()
    {
        OpenWindow();
        (string Field, string Pot, string Bet)[] faces =
        [
            ("gourd", "10K", "1-0-0-0-0-0"), ("shrimp", "20K", "0-1-0-0-0-0"), ("crab", "30K", "0-0-1-0-0-0"),
            ("fish", "40K", "0-0-0-1-0-0"), ("rooster", "50K", "0-0-0-0-1-0"), ("deer", "60K", "0-0-0-0-0-1"),
        ];
        for (int i = 0; i < faces.Length; i++)
        {
            OpenBetting(i + 1);
            SendEvent("UPDATE_POT", WritePots);
            Click(faces[i].Field);
            Click("accept", 1);
            Assert.Equal(faces[i].Pot, GetText(faces[i].Field + "/pot"));
            // The table marks the bet with a 1, and the replacement turns it into one chip of
            // 1,000, so "0-1-0-0-0-0" becomes "0-1000-0-0-0-0".
            Assert.Equal(faces[i].Bet.Replace("1", "1000"), betRequests[^1].Split(": ")[1]);
            SendEvent("COMPLETED", static message => message.WriteByte(6));
            ShowResult($"{i + 1}-{i + 1}-{i + 1}");
            SendEvent("DIVIDE_CHIP", message => message.WriteString($"{i + 1}-3000;"));
            Host.Advance(2);
            Assert.Equal("feast/die-" + faces[i].Field, Window.Get<Picture>("die2").Name);
            Assert.Equal("+3K", GetText(faces[i].Field + "/prize"));
            // Comparing the whole list of lit faces also catches a face that stayed lit from the
            // round before.
            Assert.Equal([faces[i].Field], faces.Select(face => face.Field).Where(face => IsShown(face + "/lit")));
            // The newest result is the last child of the cells, and the three dice are equal, so
            // its first picture is enough.
            Assert.Equal("feast/icon-" + faces[i].Field, Window.Find("cells")!.Children[^1].FindAll<Picture>().First().Name);
        }
    }

    /// <summary>
    /// The server sends an empty list both times. The text must differ because the client knows
    /// that a bet was confirmed in the running round.
    /// </summary>
    [Fact]
    public void An_empty_bet_history_explains_that_the_current_round_is_still_running()
    {
        client.Server.OnPlayerCommand("BAUCUA.GET_INFO", static (session, _) => session.Reply("BAUCUA.GET_INFO", static reply => reply.WriteByte(0)));
        OpenWindow();
        Click("history button", 0.5);
        Assert.Equal("Bạn chưa đặt cược phiên nào.", GetText("history/empty/text"));
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Click("crab");
        Click("accept", 0.5);
        Click("history button", 0.5);
        Assert.Equal("Phiên bạn đặt cược chưa kết thúc.", GetText("history/empty/text"));
    }

    /// <summary>
    /// The server lists the running round #48213 from the start, which would give the result away.
    /// The row stays hidden directly after the result event and may appear only once the dice have
    /// had time to be seen.
    /// </summary>
    [Fact]
    public void The_bet_history_opens_before_the_dice_but_does_not_reveal_them()
    {
        client.Server.OnPlayerCommand("BAUCUA.GET_INFO", static (session, _) => session.Reply("BAUCUA.GET_INFO", static reply => reply.WriteList(
            ["#48213", "#48212"], static (row, round) => row.WriteString(round).WriteString("").WriteString("").WriteString("").WriteString("0"))));
        OpenWindow();
        Click("crab");
        Click("accept", 0.5);
        SendEvent("COMPLETED", static message => message.WriteByte(6));
        Assert.Equal(["#48212"], ReadRounds());
        ShowResult("3-3-6");
        Assert.Equal(["#48212"], ReadRounds());
        Host.Advance(1);
        Assert.Equal(["#48213", "#48212"], ReadRounds());
        SendEvent("PREPARE", static message => message.WriteByte(5));
        Assert.Equal(["#48213", "#48212"], ReadRounds());

        // Opens the history, reads the rows and closes it again with Escape, so the next click
        // reaches the window. A call takes half a second of game time, which counts towards the
        // display of the dice.
        string[] ReadRounds()
        {
            Click("history button", 0.3);
            string[] rounds = [.. Window.Find("history/rows/content")!.Children.Select(static row => row.Get<Label>("text").Text)];
            Host.PressKey(Key.Escape);
            Host.Advance(0.2);
            return rounds;
        }
    }

    /// <summary>
    /// After the computer has been suspended, the client requests the state of the round again. That reply arrives before the
    /// reply to the bet.
    /// </summary>
    /// <param name="isBetIncluded">Whether the state of the round already includes the bet.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_pending_bet_is_counted_once_when_the_round_state_is_reloaded(bool isBetIncluded)
    {
        // The reply to the bet must still be under way when the state of the round is loaded
        // again.
        replyDelaySeconds = 10;
        OpenWindow();
        Click("crab");
        Click("accept", 0.5);
        ownBets[2] = isBetIncluded ? 1_000 : 0;
        Host.Engine.Resumed.Raise(10);
        Host.Advance(1);
        // Two requests prove that the state was loaded again. If it includes the bet, adding the
        // pending chips would show 2K, and if it does not, dropping them would show nothing.
        Assert.Equal((2, "1K"), (enterRequestCount, GetOwnBet("crab")));
        // By now the delayed reply has arrived. Closing the betting removes unconfirmed chips, so
        // the 1K that remains was confirmed exactly once.
        Host.Advance(12);
        SendEvent("COMPLETED", static message => message.WriteByte(6));
        Host.Advance(0.5);
        Assert.Equal("1K", GetOwnBet("crab"));
    }

    /// <summary>
    /// The crab shows 21K, of which 20,000 are confirmed and 1,000 are a new chip. After closing,
    /// only the confirmed part may remain, even though the event comes a second time while the
    /// chips are being removed.
    /// </summary>
    [Fact]
    public void Unconfirmed_chips_are_removed_when_betting_closes()
    {
        ownBets = [0, 0, 20_000, 0, 0, 0];
        OpenWindow();
        Click("crab");
        Click("fish");
        Assert.Equal(("21K", "1K"), (GetOwnBet("crab"), GetOwnBet("fish")));
        SendEvent("COMPLETED", static message => message.WriteByte(6));
        Host.Advance(0.1);
        SendEvent("COMPLETED", static message => message.WriteByte(6));
        Host.Advance(0.4);
        Assert.Equal(("20K", ""), (GetOwnBet("crab"), GetOwnBet("fish")));
        // Betting is closed, so this click must not place a chip.
        Click("gourd", 0.3);
        Assert.Equal("", GetOwnBet("gourd"));
    }

    [Fact]
    public void The_last_bet_can_be_repeated_or_doubled()
    {
        OpenWindow();
        Click("crab");
        Click("crab");
        Click("accept", 0.5);
        // This third chip is not confirmed, so delete removes it and leaves the confirmed 2K.
        Click("crab");
        Click("delete");
        Assert.Equal("2K", GetOwnBet("crab"));
        Click("doublerebet"); // the click has no effect, because the server has already confirmed a bet in this round
        Assert.Equal("2K", GetOwnBet("crab"));

        // The new round starts without bets, but the 2K of the last one are remembered. Two clicks
        // on the doubling button give 4K, twice the last bet, and not 8K.
        OpenBetting(2);
        Assert.Equal("", GetOwnBet("crab"));
        Click("doublerebet");
        Assert.Equal("Bấm Xác nhận để hoàn tất đặt cược", GetText("toast/text"));
        Click("doublerebet");
        Assert.Equal("4K", GetOwnBet("crab"));
        // The wait lets the first reminder disappear. Otherwise the check for a missing toast
        // below would find the old one.
        Click("delete", 4);
        Assert.Equal("", GetOwnBet("crab"));
        Click("rebet");
        Assert.Null(Window.Find("toast")); // the reminder appears once in each round
        Click("accept", 0.5);
        Assert.Equal(["2000: 0-0-2000-0-0-0", "2000: 0-0-2000-0-0-0"], betRequests);
    }

    /// <summary>
    /// The gourd is clicked twice, so the expected bet is twice the chip. The field keeps only
    /// digits and stops at 2,147,483,647, and two such chips stay at this value instead of
    /// overflowing. Without a digit the chip of 1,000 remains selected, which gives 2,000.
    /// </summary>
    [Theory]
    [InlineData("250000", "250,000", 500_000, "500K")]
    [InlineData("1234567", "1,234,567", 2_469_134, "2,469,134")]
    [InlineData("750000000", "750,000,000", 1_500_000_000, "1,500,000,000")]
    [InlineData("99999999999", "2,147,483,647", int.MaxValue, "2,147,483,647")]
    [InlineData("-12ab", "12", 24, "24")]
    [InlineData("abc", "", 2_000, "2K")]
    public void A_custom_chip_can_have_any_value(string typed, string shown, int expectedBet, string expectedText)
    {
        // The balance lies above the largest possible bet, so it does not limit the result.
        client.Session.chipBalance = 5_000_000_000;
        OpenWindow();
        Click("own chip", 0.1);
        Host.Engine.Input.TypeText(typed);
        Host.RunFrame();
        Assert.Equal(shown, Window.Get<TextField>("own value/value").Text);
        Click("take", 0.1);
        Assert.False(IsShown("own value"));
        Click("gourd");
        Click("gourd");
        Assert.Equal(expectedText, GetOwnBet("gourd"));
        Click("accept", 0.5);
        Assert.Equal([$"{expectedBet}: {expectedBet}-0-0-0-0-0"], betRequests);
    }

    /// <summary>
    /// The 777 was typed but not taken, so choosing a fixed chip must clear it. The next value then
    /// starts in an empty field and becomes 1500000, not 7771500000.
    /// </summary>
    [Fact]
    public void Selecting_a_fixed_chip_discards_the_typed_custom_value()
    {
        OpenWindow();
        Click("own chip", 0.1);
        Host.Engine.Input.TypeText("777");
        Host.RunFrame();
        Click("chip1", 0.1);
        Click("own chip", 0.1);
        Assert.Equal("", Window.Get<TextField>("own value/value").Text);
        Host.Engine.Input.TypeText("1500000");
        Host.RunFrame();
        Click("take", 0.1);
        Assert.Equal("1.5M", GetText("own chip/gold"));
    }

    /// <summary>
    /// While the panel is open and its value cleared, a click on the gourd must place nothing.
    /// Escape brings back the chip from before: the 250K chip with its text if it was still
    /// selected, otherwise the fixed chip of 5,000.
    /// </summary>
    [Theory]
    [InlineData("", "chip1", "5K", "")]
    [InlineData("250000", "own chip", "250K", "250K")]
    [InlineData("250000", "chip1", "5K", "")] // selecting a fixed chip has discarded the custom value
    public void Closing_the_custom_chip_panel_restores_the_previous_chip(string customValue, string previousChip, string expectedBet, string expectedChipText)
    {
        OpenWindow();
        if (customValue.Length > 0)
        {
            Click("own chip", 0.1);
            Host.Engine.Input.TypeText(customValue);
            Click("take", 0.1);
        }

        if (previousChip != "own chip")
        {
            Click(previousChip);
        }

        Click("own chip", 0.1);
        Click("own value/clear");
        Click("own chip", 0.1);
        Click("gourd");
        Assert.Equal("", GetOwnBet("gourd"));
        Host.PressKey(Key.Escape);
        Host.Advance(0.1);
        Click("gourd");
        Assert.Equal((expectedBet, expectedChipText, previousChip == "own chip"), (GetOwnBet("gourd"), GetText("own chip/gold"), IsShown("own chip/chosen")));
    }

    /// <summary>
    /// The round survives closing the window, but an open panel must not, or the player would
    /// return to a window in which no chip is selected.
    /// </summary>
    [Fact]
    public void Closing_the_window_closes_the_custom_chip_panel()
    {
        OpenWindow();
        Click("own chip", 0.1);
        Click("close", 0.5);
        OpenWindow();
        Assert.False(IsShown("own value"));
    }

    /// <summary>
    /// The two amounts for face 2 come in one message and are added up to +150K. They arrive after
    /// PREPARE, so neither that event nor the wait may hide them, and only START clears them.
    /// </summary>
    [Fact]
    public void Late_prizes_stay_visible_until_betting_opens_again()
    {
        ownBets = [0, 5_000, 0, 0, 0, 0];
        OpenWindow();
        SendEvent("COMPLETED", static message => message.WriteByte(6));
        ShowResult("2-2-4");
        SendEvent("PREPARE", static message => message.WriteByte(5));
        SendEvent("DIVIDE_CHIP", static message => message.WriteString("2-100000;2-50000;"));
        Host.Advance(3);
        Assert.Equal((true, "+150K"), (IsShown("shrimp/prize"), GetText("shrimp/prize")));
        OpenBetting(9);
        Assert.False(IsShown("shrimp/prize"));
    }

    [Fact]
    public void The_value_of_a_custom_chip_is_readable_over_a_card_table()
    {
        Host.Show(new("table", Box.FillParent, new RecordingCardTable())).SendToBack();
        OpenWindow();
        Click("own chip");
        Node value = Window.Find("own value/value")!;
        // The distance between two points 100 units apart gives the scale of the node on the
        // canvas, including the scaling of its parents. The font size times this scale is the size
        // the player sees.
        float scale = (value.ToCanvasPoint(new(100, 0)) - value.ToCanvasPoint(default)).X / 100;
        Assert.InRange(value.Get<TextField>().Style.Size * scale, 14.5f, 20);
        Click("own value/take");
        Assert.False(IsShown("own value"));
    }

    /// <summary>
    /// A lid that has faded out covers nothing and passes. Otherwise its right edge must stay left
    /// of the centre area of the table.
    /// </summary>
    [Fact]
    public void The_open_lid_of_the_bowl_covers_no_cards_of_a_card_table()
    {
        Host.Show(new("table", Box.FillParent, new RecordingCardTable())).SendToBack();
        OpenWindow();
        ShowResult("1-2-2");
        Host.Advance(2);
        Node lid = Window.Find("bowl/lid")!;
        // The offset and half of the width are in units of the window, so they are scaled before
        // they are added to the position on the canvas.
        float rightEdge = lid.CanvasPosition.X + (lid.DrawOffset.X + lid.Width / 2) * Window.Scale.X;
        Assert.True(lid.EffectiveOpacity == 0 || rightEdge <= ICardTable.CentreAreaLeft);
    }

    /// <summary>
    /// Amounts within one message are added, but a repeated message must not count again. The gourd
    /// therefore stays at +1K with five coins, while the later prize for the shrimp still appears.
    /// </summary>
    [Fact]
    public void Prizes_sent_one_after_another_are_all_shown()
    {
        ownBets = [1_000, 5_000, 0, 0, 0, 0];
        OpenWindow();
        SendEvent("COMPLETED", static message => message.WriteByte(6));
        ShowResult("1-2-2");
        SendEvent("DIVIDE_CHIP", static message => message.WriteString("1-1000;"));
        Host.Advance(3);
        SendEvent("DIVIDE_CHIP", static message => message.WriteString("2-10000;"));
        SendEvent("DIVIDE_CHIP", static message => message.WriteString("1-1000;")); // the server repeats the first prize
        Host.Advance(1);
        Assert.Equal((true, "+1K", true, "+10K"), (IsShown("gourd/prize"), GetText("gourd/prize"), IsShown("shrimp/prize"), GetText("shrimp/prize")));
        Assert.Equal(5, Window.Find("gourd/coins")!.Children.Count);
    }

    /// <summary>
    /// The first round leaves a prize and a lit gourd behind, and the second takes place while the
    /// window is closed. Opening it again must show the shrimp from the second result without
    /// remains of the first.
    /// </summary>
    [Fact]
    public void Opening_the_window_shows_only_the_latest_result()
    {
        ownBets = [1_000, 5_000, 0, 0, 0, 0];
        OpenWindow();
        ShowResult("1-3-3");
        SendEvent("DIVIDE_CHIP", static message => message.WriteString("1-1000;"));
        Host.Advance(3);
        Click("close", 1);
        OpenBetting(48_214);
        ShowResult("2-4-4");
        OpenWindow();
        Assert.Equal((false, false, true), (IsShown("gourd/prize"), IsShown("gourd/lit"), IsShown("shrimp/lit")));
    }

    /// <summary>
    /// After an interrupted connection all events arrive at once, or the prize arrives only after betting has opened again.
    /// </summary>
    [Theory]
    [InlineData(0, false, "Phiên trước: +3,000 Gold")]
    [InlineData(0, true, "Phiên trước: +3,000 Gold")]
    [InlineData(4, false, null)]
    public void A_win_that_was_never_shown_is_reported_in_the_next_round(double secondsAfterDice, bool isPaidLast, string? expectedMessage)
    {
        ownBets[0] = 1_000;
        OpenWindow();
        SendEvent("COMPLETED", static message => message.WriteByte(5));
        ShowResult("1-1-3");
        SendPrizeIf(!isPaidLast);
        // With 0 seconds the next round begins before the prize could be shown, so the toast has
        // to report it. After 4 seconds the player has seen the prize, and a message would repeat
        // it.
        Host.Advance(secondsAfterDice);
        SendEvent("GAMEOVER", static message => message.WriteByte(0));
        SendEvent("PREPARE", static message => message.WriteByte(5));
        OpenBetting(48_214);
        SendPrizeIf(isPaidLast);
        // A toast that is missing and one that is hidden both count as no message.
        Assert.Equal(expectedMessage, Window.Find("toast/text") is { ActiveInTree: true } toast ? toast.Get<Label>().PlainText : null);

        void SendPrizeIf(bool condition)
        {
            if (condition)
            {
                SendEvent("DIVIDE_CHIP", static message => message.WriteString("1-3000;"));
            }
        }
    }

    /// <summary>
    /// The 3,000 belong to the round before and arrive after START. They must not turn up on the
    /// gourd when the next dice are shown, but ignoring them must not block the real prize of that
    /// round, 500 on the shrimp.
    /// </summary>
    [Fact]
    public void Late_prizes_are_not_shown_with_the_result_of_the_next_round()
    {
        ownBets[0] = 1_000;
        OpenWindow();
        SendEvent("COMPLETED", static message => message.WriteByte(5));
        ShowResult("1-1-3");
        SendEvent("PREPARE", static message => message.WriteByte(5));
        OpenBetting(48_214);
        SendEvent("DIVIDE_CHIP", static message => message.WriteString("1-3000;"));
        SendEvent("COMPLETED", static message => message.WriteByte(5));
        ShowResult("2-2-4");
        Host.Advance(3);
        Assert.False(IsShown("gourd/prize"));
        SendEvent("DIVIDE_CHIP", static message => message.WriteString("2-500;"));
        Assert.True(IsShown("shrimp/prize"));
    }

    /// <summary>
    /// The crab holds the bet. A prize of 0, an empty list and no message at all must sound like a
    /// loss, so the game cannot wait for DIVIDE_CHIP to decide.
    /// </summary>
    [Theory]
    [InlineData("3-3-6", "3-2000;", "win")]
    [InlineData("3-3-6", "3-0;", "lost")]
    [InlineData("1-1-6", "", "lost")]
    [InlineData("1-1-6", null, "lost")] // the server may send nothing after a loss
    public void The_win_or_loss_sound_plays_once_per_round(string result, string? prizes, string expected)
    {
        ownBets = [0, 0, 1_000, 0, 0, 0];
        OpenWindow();
        // The list is attached after the window has opened, so it holds only sounds from the
        // result onwards.
        List<string> playedSounds = [];
        Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        ShowResult(result);
        if (prizes != null)
        {
            SendEvent("DIVIDE_CHIP", message => message.WriteString(prizes));
        }

        SendEvent("PREPARE", static message => message.WriteByte(5)); // this event can arrive before the player has seen the dice
        Host.Advance(3);
        Assert.Equal([expected], playedSounds.Where(static name => name is "win" or "lost"));
    }

    /// <summary>
    /// Three chips of 10,000 exceed the balance of 25,000, so the client shows a message and sends
    /// nothing. The chips stay on the field, and with a larger balance the same 30,000 go out. A
    /// single entry in betRequests proves that the first click sent no request.
    /// </summary>
    [Fact]
    public void A_bet_cannot_exceed_the_balance()
    {
        client.Session.chipBalance = 25_000;
        OpenWindow();
        Click("chip2");
        Click("gourd");
        Click("gourd");
        Click("gourd");
        Click("accept", 0.5);
        Assert.Equal("Không đủ tiền cược.", client.Panels.ShownTexts[^1]);
        client.Session.chipBalance = 5_000_000_000;
        Click("accept", 0.5);
        Assert.Equal(["30000: 30000-0-0-0-0-0"], betRequests);
    }

    /// <summary>
    /// While a bet is open, a new balance is held back, because it would reveal the result before
    /// the dice. The wait has to end by itself: after 10 seconds the old balance still shows, and
    /// after 20 the new one.
    /// </summary>
    [Fact]
    public void The_balance_is_updated_even_if_the_server_never_sends_the_dice()
    {
        ownBets[0] = 1_000;
        OpenWindow();
        SendEvent("COMPLETED", static message => message.WriteByte(5));
        client.Session.UpdateBalance("chip", 3_000_000);
        Host.Advance(10);
        Assert.NotEqual(3_000_000, Host.Engine.Get<MoneyManager>().ShownBalance); // the dice may just be late
        Host.Advance(10);
        Assert.Equal(3_000_000, Host.Engine.Get<MoneyManager>().ShownBalance);
    }

    /// <summary>
    /// The confirmation, the result and the prize all arrive while the window is closed. Opening it
    /// again sends no second BAUCUA.ENTER, so what it shows must come from events handled in the
    /// meantime.
    /// </summary>
    [Fact]
    public void The_round_is_updated_while_the_game_window_is_closed()
    {
        OpenWindow();
        Click("crab");
        Click("accept", 0.05);
        Click("close", 1); // the reply to the bet has not arrived yet
        SendEvent("COMPLETED", static message => message.WriteByte(6));
        ShowResult("3-3-6");
        SendEvent("DIVIDE_CHIP", static message => message.WriteString("3-2000;"));
        OpenWindow();
        Assert.Equal((1, "1K", "+2K", "feast/die-crab"), (enterRequestCount, GetOwnBet("crab"), GetText("crab/prize"), Window.Get<Picture>("die1").Name));
        OpenBetting(9);
        Assert.False(IsShown("bowl") || IsShown("crab/prize") || IsShown("crab/own"));
    }

    /// <summary>
    /// Both replies take 10 seconds, and the second bet follows about half a second after the
    /// first. After 9.7 more seconds only the reply to the crab has come, and it must neither add a
    /// bet nor end the waiting for the fish.
    /// </summary>
    [Fact]
    public void A_late_reply_to_a_bet_does_not_affect_the_next_round()
    {
        OpenWindow();
        replyDelaySeconds = 10;
        Click("crab");
        Click("accept", 0.5);
        SendEvent("PREPARE", static message => message.WriteByte(5));
        OpenBetting(48_214);
        Click("fish");
        Click("accept", 9.7);
        Assert.Equal(("", 2, true), (GetOwnBet("crab"), betRequests.Count, Window.Get<Button>("accept").Waiting)); // only the reply to the old bet has arrived
        Host.Advance(1);
        // Delete removes only unconfirmed chips, so the 1K left on the fish shows that the second
        // reply confirmed it.
        Click("delete");
        Assert.Equal(("1K", false), (GetOwnBet("fish"), Window.Get<Button>("accept").Waiting));
    }

    [Fact]
    public void New_bets_are_kept_when_the_state_of_the_previous_round_arrives_late()
    {
        // Answers five seconds late with the state of round 48213, when START has already opened
        // round 48214 and bets have been placed.
        client.Server.OnPlayerCommand("BAUCUA.ENTER", (session, _) => client.Server.Clock.After(5, () => session.Reply("BAUCUA.ENTER", reply =>
        {
            reply.WriteString("prepare").WriteByte(2);
            WritePots(reply);
            Array.ForEach(ownBets, gold => reply.WriteLong(gold));
            reply.WriteList(["Bầu-Cua-Gà"], static (row, result) => row.WriteString(result)).WriteInt(48_213);
        })));
        OpenWindow();
        OpenBetting(48_214);
        Click("crab");
        Click("accept", 1);
        Click("fish", 6);
        // The late reply must change neither the round number nor the bets, whether confirmed, as
        // on the crab, or new, as on the fish.
        Assert.Equal(("#48214", "1K", "1K"), (GetText("number"), GetOwnBet("crab"), GetOwnBet("fish")));
        // The earlier result in the late reply is still of use, so its three dice must appear
        // among the cells.
        Assert.Equal(3, Window.Find("cells")!.FindAll<Picture>().Count());
        Click("accept", 1);
        Assert.Equal(["1000: 0-0-1000-0-0-0", "1000: 0-0-0-1000-0-0"], betRequests);
    }

    /// <summary>
    /// An unknown phase does not allow betting, so the gourd stays empty. The reply lists two
    /// results with six names, but "Rồng" is no face of this game, which leaves five pictures.
    /// </summary>
    [Fact]
    public void Malformed_events_do_not_stop_the_game()
    {
        Host.AllowsInvalidFrames = true;
        phase = "elsewhere";
        OpenWindow();
        Click("gourd", 0.2);
        Assert.Equal(("", 5), (GetOwnBet("gourd"), Window.Find("cells")!.FindAll<Picture>().Count()));
        // The first die is valid and is shown. The 7 is no face and the third value is empty, so
        // these dice stay hidden.
        ShowResult("2-7-");
        // Usable entries must survive next to broken ones: 500 for face 1 and "800.0" as 800 for
        // face 5. An unknown face, an entry without an amount, a number too large for a long, a
        // prize of 0 and the last entry without its semicolon show nothing.
        SendEvent("DIVIDE_CHIP", static message => message.WriteString("1-500;9-5;x;2-9999999999999999999999;5-800.0;4-0;3-1"));
        SendEvent("START", static message => message.WriteByte(30)); // this message ends before the round number
        Host.Advance(2);
        Assert.Equal(("+500", "+800"), (GetText("gourd/prize"), GetText("rooster/prize")));
        Assert.False(IsShown("crab/prize") || IsShown("shrimp/prize") || IsShown("fish/prize") || IsShown("die1") || !IsShown("die0"));
    }
}

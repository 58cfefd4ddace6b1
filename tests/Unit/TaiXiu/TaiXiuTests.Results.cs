/*
 * Checks when results, wins and balances become visible, and that nothing gives the dice away
 * earlier. A typical test opens the window, may click "molding" to lift the bowl by hand, then
 * sends the result and the win or loss as separate events and advances the clock between
 * assertions. Setting phase and roundNumber changes the state that the server reports at the next
 * load, which happens on login, on opening the window or on resuming. Round 128,405 is the current
 * one until a START event or a new roundNumber replaces it.
 */
using Korval.Common;
using Korval.Games.TaiXiu;

namespace Korval.Tests.TaiXiu;

/// <summary>The results of rounds. The client must not reveal the dice before the player has seen them.</summary>
public sealed partial class TaiXiuTests
{
    [Theory]
    [InlineData("hand")]
    [InlineData("quick flick")]
    [InlineData("time")]
    [InlineData("game over")]
    public void The_win_appears_only_after_the_dice_are_revealed(string revealedBy)
    {
        OpenWindow();
        Host.Click("molding");
        SendEvent("SELL_GATE", static message => message.WriteByte(5));
        Host.Advance(5);
        // The first argument is the winning side, the others are the dice: 6 + 3 + 5 = 14 is a big
        // result, side 0.
        ShowResult(0, 6, 3, 5);
        SendEvent("DIVIDE_CHIP", static message => message.WriteInt(280_000));
        Host.Advance(4);
        // Four seconds after the result the bowl still covers the dice, so neither the total, the
        // winning side nor the player's own win may show.
        Assert.Equal(("?", false, false), (GetText("sign/number"), IsShown("wins"), IsShown("told/won")));

        System.Numerics.Vector2 bowl = TestHost.GetCentre(Window.Find("bowl")!);
        switch (revealedBy)
        {
            case "hand":
                // A drag of 40 is too short to reveal anything. The second drag picks the bowl up
                // where the first one left it.
                Host.Drag(bowl, bowl + new System.Numerics.Vector2(40, 0), steps: 20);
                Assert.False(IsShown("wins"));
                Host.Drag(bowl + new System.Numerics.Vector2(40, 0), bowl + new System.Numerics.Vector2(250, 0), steps: 20);
                break;
            case "quick flick": // within one frame
                // No frame runs between press and release, so the lift must be recognised from the
                // pointer events alone.
                Host.Engine.Input.Press(bowl);
                Host.Engine.Input.Move(bowl + new System.Numerics.Vector2(250, 0));
                Host.Engine.Input.Release(bowl + new System.Numerics.Vector2(250, 0));
                break;
            case "time":
                // With the four seconds above this makes 10.5 seconds, by which time the bowl must
                // have opened by itself.
                Host.Advance(6.5);
                break;
            default:
                SendEvent("GAMEOVER", static message => message.WriteByte(1).WriteByte(0));
                break;
        }

        Host.Advance(2);
        Assert.Equal(("14", true, "+ 280,000"), (GetText("sign/number"), IsShown("wins"), GetText("told/won/gold")));
        Assert.Equal("taixiu/big-wins", Window.Get<Picture>("wins").Name);
        SendEvent("PREPARE", static message => message.WriteByte(5));
        // No time is advanced here: the event itself has to clear the result.
        Assert.False(IsShown("wins") || IsShown("bowl") || IsShown("dice"));
    }

    [Fact]
    public void A_touch_cancelled_by_the_system_does_not_lift_the_bowl()
    {
        OpenWindow();
        Host.Click("molding");
        ShowResult(0, 6, 3, 5);
        Host.Advance(4);
        Host.Engine.Input.Press(TestHost.GetCentre(Window.Find("bowl")!), pointerId: 1);
        // A release outside stands for the cancelled touch. The six seconds in total end before
        // the bowl would open by itself, so an open bowl could only come from the touch.
        Host.Engine.Input.Release(Pointer.Outside, pointerId: 1);
        Host.Advance(2);
        Assert.Equal((true, "?"), (IsShown("bowl"), GetText("sign/number")));
    }

    /// <summary>The strip shows three results: big, small, small. In the text that describes the report, b is a big result and s a small one.</summary>
    [Theory]
    [InlineData("sssssssbss", 0, 8)]
    [InlineData("bss", 2, 3)]
    [InlineData("ss", 0, 0)]
    [InlineData("bssb", 0, 1)] // the report already contains a newer round than the strip
    [InlineData("bssb", 2, 3)]
    [InlineData("ssbs", 0, 3)] // the strip already contains a newer round than the report
    [InlineData("ssbs", 2, 0)]
    public void Clicking_a_result_in_the_strip_shows_the_dice_of_that_round(string reportedResults, int cell, int expectedRound)
    {
        int requestedRound = 0;
        client.Server.OnPlayerCommand("TAIXIU.REPORT", (session, _) => session.Reply("TAIXIU.REPORT", reply =>
        {
            reply.WriteInt(reportedResults.Length);
            for (int i = 0; i < reportedResults.Length; i++)
            {
                // Rounds are numbered from 1, so the expected number is a position in the text.
                // The dice are the same in every row, and only the total, 11 or 6, tells big from
                // small.
                reply.WriteInt(i + 1).WriteInt(1).WriteInt(2).WriteInt(3).WriteInt(reportedResults[i] == 'b' ? 11 : 6);
            }
        }));
        client.Server.OnPlayerCommand("TAIXIU.MATCH_INFO", (session, request) =>
        {
            requestedRound = request.ReadInt();
            session.Reply("TAIXIU.MATCH_INFO", static reply => reply.WriteByte(1).WriteByte(2).WriteByte(3).WriteByte(1));
        });
        OpenWindow();
        SlowDownConnection();
        Host.Click("cell" + cell);
        Host.Advance(3);
        // The client has to line up strip and report by their patterns. In "sssssssbss" the strip
        // matches the last three rounds, so cell 0 is round 8. In "ssbs" the strip's first two
        // results match rounds 3 and 4, and cell 2 has no match. Zero means that no details were
        // requested or shown.
        Assert.Equal((expectedRound, expectedRound > 0), (requestedRound, IsShown("detail")));
    }

    [Theory]
    [InlineData(98_000, "won/gold", "+ 98,000")]
    [InlineData(-50_000, "note/text", "- 50,000")]
    public void The_win_or_loss_is_shown_even_if_the_dice_are_unknown(int change, string path, string expected)
    {
        // Set before the window opens, so the client joins when the result is already out and
        // never receives the dice. A gain goes to the "won" part and a loss to the "note" part.
        phase = "showResult";
        SlowDownConnection();
        OpenWindow();
        SendEvent("DIVIDE_CHIP", message => message.WriteInt(change)); // this event arrives right after the state of the round
        Host.Advance(2.4);
        Assert.Equal((true, expected), (IsShown("told/" + path), GetText("told/" + path)));
    }

    [Fact]
    public void A_second_win_or_loss_event_replaces_the_first_message()
    {
        ownBets = (50_000, 20_000);
        OpenWindow();
        ShowResult(0, 6, 3, 5);
        SendEvent("DIVIDE_CHIP", static message => message.WriteInt(49_000));
        Host.Advance(4);
        Assert.Equal((true, "+ 49,000"), (IsShown("told/won"), GetText("told/won/gold")));
        SendEvent("DIVIDE_CHIP", static message => message.WriteInt(-20_000));
        Host.Advance(0.5);
        // The messages are not added up: the loss reads 20,000 and the earlier gain is gone.
        Assert.Equal((false, true, "- 20,000"), (IsShown("told/won"), IsShown("told/note"), GetText("told/note/text")));
    }

    [Fact]
    public void The_balance_is_updated_even_if_a_loss_is_never_reported()
    {
        ownBets = (50_000, 0);
        OpenWindow();
        ShowResult(1, 1, 2, 3);
        // The lost stake would normally be followed by a loss event. After nine seconds without
        // one the client must stop holding balances back.
        Host.Advance(9);
        client.Session.UpdateBalance("chip", 3_000_000);
        Host.Advance(2.2);
        Assert.Equal("3,000,000", GetText("balance/amount"));
    }

    /// <summary>After an interrupted connection all events arrive at once.</summary>
    [Theory]
    [InlineData(0, "Phiên trước: +98,000 Gold")]
    [InlineData(6, null)]
    public void A_win_that_was_never_shown_is_reported_in_the_next_round(double secondsAfterDice, string? expectedMessage)
    {
        ownBets = (50_000, 0);
        OpenWindow();
        ShowResult(0, 6, 3, 5);
        SendEvent("DIVIDE_CHIP", static message => message.WriteInt(98_000));
        Host.Advance(secondsAfterDice);
        SendEvent("PREPARE", static message => message.WriteByte(5));
        SendEvent("START", static message => message.WriteByte(50).WriteInt(128_406));
        // With no time between the events the win was never on screen, so the toast makes up for
        // it. After six seconds it had been shown, and a toast would repeat it.
        Assert.Equal(expectedMessage, Window.Find("toast/text") is { ActiveInTree: true } toast ? toast.Get<Label>().PlainText : null);
    }

    [Fact]
    public void A_late_win_is_not_shown_with_the_result_of_the_next_round()
    {
        ownBets = (50_000, 0);
        OpenWindow();
        ShowResult(0, 6, 3, 5);
        SendEvent("PREPARE", static message => message.WriteByte(5));
        // The win arrives after its round has ended, so it is reported in the toast at once. It
        // must not be kept and shown beside the next dice.
        SendEvent("DIVIDE_CHIP", static message => message.WriteInt(98_000));
        Assert.Equal("Phiên trước: +98,000 Gold", GetText("toast/text"));
        SendEvent("START", static message => message.WriteByte(50).WriteInt(128_406));
        SendEvent("SELL_GATE", static message => message.WriteByte(5));
        ShowResult(1, 1, 1, 1);
        Host.Advance(4);
        // "wins" marks the winning side and appears even when the player has won nothing;
        // "told/won" is the player's own gain.
        Assert.Equal((true, false), (IsShown("wins"), IsShown("told/won")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_early_end_event_does_not_reveal_the_result(bool isManualReveal)
    {
        OpenWindow();
        if (isManualReveal)
        {
            Host.Click("molding");
        }

        SendEvent("SELL_GATE", static message => message.WriteByte(5));
        Host.Advance(5);
        ShowResult(0, 6, 3, 5);
        // The first byte is the number of results and the rest are the results, where 0 is big.
        // The fourth belongs to the hidden dice, so cell3 must stay away until they are seen. An
        // end event that comes four seconds after the result does reveal it, but this one comes
        // together with it.
        SendEvent("GAMEOVER", static message => message.WriteByte(4).WriteByte(0).WriteByte(1).WriteByte(1).WriteByte(0));
        Host.Advance(1);
        Assert.Equal((false, false), (IsShown("wins"), IsShown("cell3")));
        // Under the bowl the dice are seen only when it opens by itself, hence the longer wait.
        Host.Advance(isManualReveal ? 10 : 2);
        Assert.Equal(("14", true, true, "taixiu/die-6"), (GetText("sign/number"), IsShown("wins"), IsShown("cell3"), Window.Get<Picture>("dice/die0").Name));
        Assert.True(IsShown("dice"));
    }

    [Fact]
    public void History_and_trend_chart_do_not_reveal_hidden_dice()
    {
        // From the start both replies include round 128,405, whose dice are still covered. The
        // client has to leave it out itself, and must show it once the round is over.
        client.Server.OnPlayerCommand("TAIXIU.GET_INFO", static (session, _) => session.Reply("TAIXIU.GET_INFO", static reply => reply.WriteList([5, 4], static (row, last) =>
            row.WriteString($"#12840{last}").WriteString("").WriteString("1,000").WriteString("Tài").WriteString("6-3-5").WriteString("14").WriteString("2,000").WriteString(""))));
        client.Server.OnPlayerCommand("TAIXIU.REPORT", static (session, _) => session.Reply("TAIXIU.REPORT", static reply =>
            reply.WriteInt(2).WriteInt(128_404).WriteInt(1).WriteInt(1).WriteInt(1).WriteInt(3).WriteInt(128_405).WriteInt(6).WriteInt(3).WriteInt(5).WriteInt(14)));
        OpenWindow();
        Host.Click("molding");
        ShowResult(0, 6, 3, 5);
        Host.Advance(4);
        Assert.Equal((1, "Phiên gần nhất (#128404)"), ReadHistoryAndTrendChart());
        SendEvent("GAMEOVER", static message => message.WriteByte(1).WriteByte(0));
        Host.Advance(1);
        Assert.Equal((2, "Phiên gần nhất (#128405)"), ReadHistoryAndTrendChart());

        (int BetCount, string LatestRound) ReadHistoryAndTrendChart()
        {
            Host.Click("Windows/taixiu/window/history button");
            Host.Advance(0.5);
            int bets = Window.Find("history")!.FindAll<Label>().Count(static label => label.PlainText.StartsWith("#1284", StringComparison.Ordinal));
            // Each view is closed again, so that the next click reaches the window and the
            // function can be called twice.
            Host.PressKey(Key.Escape);
            Host.Advance(0.5);
            Host.Click("trend");
            Host.Advance(0.5);
            string latest = GetText("trend board/panel/latest");
            Host.PressKey(Key.Escape);
            Host.Advance(0.5);
            return (bets, latest);
        }
    }

    [Fact]
    public void The_result_strip_does_not_reveal_hidden_dice()
    {
        phase = "showResult"; // in this phase, the server's list already contains the new result
        Host.Engine.Get<ILogin>().LoggedIn.Raise(1);
        Host.Advance(1.5);
        // This end event precedes the dice, so it must not count as having revealed them.
        SendEvent("GAMEOVER", static message => message.WriteByte(1).WriteByte(0));
        ShowResult(1, 1, 2, 3);
        client.Games.OpenWindow(TaiXiuGame.Info.Id);
        Host.Click("molding");
        Host.Advance(0.6);
        // The last of the three listed results is the new one, and cell2 would show it while the
        // bowl is still down.
        Assert.False(IsShown("cell2"));
    }

    [Fact]
    public void The_dice_and_the_win_disappear_if_the_client_returns_during_a_later_result()
    {
        OpenWindow();
        ShowResult(0, 6, 3, 5);
        SendEvent("DIVIDE_CHIP", static message => message.WriteInt(98_000));
        Host.Advance(4);
        Assert.Equal((true, true), (IsShown("dice"), IsShown("told/won")));
        (phase, roundNumber) = ("showResult", 128_406);
        // The phase is the same as before, so only the round number tells the client that its dice
        // and win are out of date.
        Host.Engine.Resumed.Raise(90);
        Host.Advance(1);
        Assert.Equal(("Phiên 128406", false, false), (GetText("session"), IsShown("dice"), IsShown("told/won")));
        Assert.Null(Host.Engine.Get<TaiXiuRound>().NetWin);
    }

    [Fact]
    public void A_repeated_result_event_does_not_cover_the_dice_again()
    {
        OpenWindow();
        SendEvent("SELL_GATE", static message => message.WriteByte(5));
        Host.Advance(5);
        ShowResult(0, 6, 3, 5);
        Host.Advance(4);
        // The dice are already open, so the repeated event must not start the reveal again.
        ShowResult(0, 6, 3, 5);
        Host.Advance(2);
        Assert.Equal((true, false, "14"), (IsShown("wins"), IsShown("bowl"), GetText("sign/number")));
    }

    [Theory]
    [InlineData("showResult", 128_405, true)]
    [InlineData("sellGate", 128_406, false)]
    public void A_reopened_window_asks_to_lift_the_bowl_only_if_that_is_possible(string newPhase, int newRoundNumber, bool isAsked)
    {
        OpenWindow();
        Host.Click("molding");
        ShowResult(0, 6, 3, 5);
        Host.Advance(2);
        Assert.True(IsShown("told/note"));
        (phase, seconds, roundNumber) = (newPhase, 12, newRoundNumber);
        // Closing and opening again makes the client load the state set just above. The request to
        // lift the bowl belongs to round 128,405, so it returns only if that round is still
        // showing its result.
        Host.Click("Windows/taixiu/window/close");
        Host.Advance(0.5);
        OpenWindow();
        Assert.Equal(isAsked, IsShown("told/note"));
    }
}

/*
 * Checks a slot game from both ends. The first tests drive the client window through SlotWindow,
 * which answers a spin with the reply prepared by CreateReply, records the bets and lines sent,
 * and advances time after a click. The later tests leave the window aside: they compute the
 * expected return from the chances of the pieces and send requests to a practice server. Lines and
 * pieces are counted from different starts: lines are sent from 0 but labelled from 1, while the
 * prepared replies number the pieces from 1 and the client from 0.
 */
using Korval.Games.AutoChess;
using Korval.Net;
using Korval.Practice;
using Korval.Tests.Practice;
using Korval.Tests.Reels;

namespace Korval.Tests.AutoChess;

/// <summary>Tests the window of Auto Chess with prepared replies, and the game on the practice server.</summary>
public sealed class AutoChessTests : IDisposable
{
    // The pieces as the server numbers them, column by column from top to bottom. The three queens, number 6, form the sixth line.
    private static readonly int[] threeQueens = [6, 1, 5, 2, 6, 3, 6, 7, 4];

    private readonly SlotWindow slot = new("autochess", "PIGS.START", CreateReply(50_000, [(5, 6)]), sendsLines: true);

    /// <summary>
    /// Builds a writer for one spin reply. The fields have no names in the message, so their order
    /// and widths are the contract with the reader: the pieces, the winning lines with three bytes
    /// each, the amount, one byte and two flags. Without pieces the board is threeQueens. Nothing
    /// checks that the lines fit the board, which lets a test send contradictory replies.
    /// </summary>
    private static Action<OutgoingRequest> CreateReply(int winAmount, (int Line, int Piece)[] lines, bool isBigWin = false, bool isJackpot = false, int[]? pieces = null) => reply => reply
        .WriteList(pieces ?? threeQueens, static (row, piece) => row.WriteByte(piece))
        .WriteList(lines, static (row, line) => row.WriteByte(line.Line).WriteByte(line.Piece).WriteByte(3))
        .WriteInt(winAmount).WriteByte(0).WriteBool(isBigWin).WriteBool(isJackpot);

    private int[] HighlightedLineNumbers => [.. Enumerable.Range(1, 20).Where(line => slot["marks/mark " + line].Scale.X > 1)];

    public void Dispose() => slot.Dispose();

    [Fact]
    public void A_winning_line_highlights_its_pieces_and_number()
    {
        slot.Click("bets/tab1");
        slot.Click("spin", 0.3);
        Assert.Empty(slot.Bets); // the request follows a little later
        slot.Host.Advance(2.2);
        Assert.Equal((1_000, 20), (slot.Bets[0], slot.Lines.Count));
        // The client numbers the pieces from 0, one less than the reply, so the queen is symbol 5
        // here.
        Assert.Equal(threeQueens, slot.Reels.Symbols.Select(static piece => piece + 1));
        // The value 6 stands at indexes 0, 4 and 6 of threeQueens: top of the first column, middle
        // of the second, top of the third.
        Assert.Equal([0, 4, 6], slot.WinningCells);
        Assert.Equal([6], HighlightedLineNumbers);
        Assert.Equal(("Ba Hậu", "+50,000"), (slot.GetText("result/text"), slot.GetText("result/gold")));
        slot.Click("spin", 0.1);
        Assert.Empty(slot.WinningCells);
        Assert.Empty(HighlightedLineNumbers);
    }

    [Fact]
    public void A_line_preview_is_not_interrupted_by_the_lines_of_the_last_win()
    {
        // Two winning lines give the window something to show in turn, which could disturb the
        // preview.
        slot.WriteReply = CreateReply(50_000, [(5, 6), (0, 1)]);
        slot.Click("spin");
        slot.Host.AdvanceUntil(() => slot.WinningCells.Length > 0 && !slot.IsSpinPending);
        slot.Click("marks/mark 3");
        // The checks cover the first 1.7 seconds of the preview. After 2.2 seconds in total the
        // winning cells must be back, so the preview has to end between the two.
        for (int i = 0; i < 18; i++)
        {
            Assert.Empty(slot.WinningCells); // the previewed line has not won
            slot.Host.Advance(0.1);
        }

        slot.Host.Advance(0.4);
        Assert.NotEmpty(slot.WinningCells);
    }

    [Fact]
    public void Autoplay_requires_selected_lines_and_ends_when_the_selection_changes()
    {
        slot.Click("lines button", 0.4);
        // This quick choice clears the selection, as the refused closing of the panel shows.
        slot.Click("lines/quick/tab3");
        slot.Click("lines/close", 0.4);
        Assert.True(slot["lines"].Active); // the panel cannot close while no line is selected
        slot.Click("automatic", 1);
        Assert.Empty(slot.Bets);
        Assert.False(slot.IsAutoplayOn);

        // The lines are clicked as 12 and 3 but sent as 2 and 11: counted from 0 and in ascending
        // order, not in the order of the clicks. Two lines at 100 make the total of 200.
        slot.Click("lines/line 12");
        slot.Click("lines/line 3");
        slot.Click("lines/close", 0.4);
        Assert.False(slot["lines"].Active);
        Assert.Equal("Tổng cược 200", slot.GetText("result/text"));
        slot.Click("automatic", 1);
        Assert.Equal([2, 11], slot.Lines);
        slot.Click("lines button", 0.4);
        // Five seconds would be enough for another automatic spin, so a single bet proves that
        // changing the selection has ended autoplay.
        slot.Click("lines/line 3", 5);
        Assert.Single(slot.Bets);
        Assert.False(slot.IsAutoplayOn);
    }

    [Fact]
    public void Lines_selected_during_a_spin_apply_to_the_next_spin()
    {
        slot.WriteReply = CreateReply(0, []);
        // The panel is opened before the spin so that a line can be switched off while the reels
        // turn.
        slot.Click("lines button", 0.4);
        slot.Click("spin", 0.3);
        slot.Click("lines/line 7", 0.2);
        // The running spin keeps its 20 lines, so the total stays at 20 x 100 = 2,000 and a toast
        // announces the delay. Only after the spin does it fall to 19 x 100 = 1,900.
        Assert.Equal(("Tổng cược 2,000", "Tính từ lượt quay sau"), (slot.GetText("result/text"), slot.GetText("toast/text")));
        slot.Host.AdvanceUntil(() => !slot.IsSpinPending);
        Assert.Equal((20, "Tổng cược 1,900"), (slot.Lines.Count, slot.GetText("result/text")));
    }

    /// <param name="windowOffsetX">How far the player has dragged the window.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(-300)]
    [InlineData(60)]
    [InlineData(300)]
    public void A_double_click_on_the_lines_button_only_opens_the_line_panel(float windowOffsetX)
    {
        System.Numerics.Vector2 titleBar = slot["close"].Parent!.ToCanvasPoint(new(12, 300));
        slot.Host.Drag(titleBar, titleBar + new System.Numerics.Vector2(windowOffsetX, 0));
        // The position is taken once and reused. ClickAt hits whatever lies at that point, which
        // may be part of the opened panel and not the button. The second click after 0.3 seconds
        // must have no effect, while the third, much later, closes the panel.
        System.Numerics.Vector2 button = TestHost.GetCentre(slot["lines button"]);
        slot.Host.ClickAt(button);
        slot.Host.Advance(0.3);
        slot.Host.ClickAt(button);
        slot.Host.Advance(2);
        Assert.Equal((0, true), (slot.Bets.Count, slot["lines"].Active));
        slot.Host.ClickAt(button);
        slot.Host.Advance(2);
        Assert.Equal((0, false), (slot.Bets.Count, slot["lines"].Active));
    }

    /// <summary>
    /// A jackpot takes precedence over a big win when both flags are set: it decides the title,
    /// adds the gold and stops autoplay.
    /// </summary>
    [Theory]
    [InlineData(true, false, "THẮNG LỚN", true)]
    [InlineData(true, true, "NỔ HŨ", false)]
    public void Autoplay_continues_after_a_big_win_and_ends_after_a_jackpot(bool isBigWin, bool isJackpot, string title, bool isAutoplayOn)
    {
        slot.WriteReply = CreateReply(1_000_000, [(5, 6)], isBigWin, isJackpot);
        slot.Click("automatic", 3);
        Assert.Equal((true, title, isJackpot), (slot["win"].Active, slot.GetText("win/title"), slot["gold"].Active));
        slot.Host.Advance(5);
        // Eight seconds have passed since the start, enough for a second automatic bet after a big
        // win.
        Assert.Equal((isAutoplayOn, isAutoplayOn ? 2 : 1), (slot.IsAutoplayOn, slot.Bets.Count));
        Assert.Equal(isJackpot ? 2 : 0, slot.Host.Root.FindAll<ScrollingBackground>().Count()); // the second column of coins starts later than the first
        slot.Host.Advance(10);
        Assert.Empty(slot.Host.Root.FindAll<ScrollingBackground>()); // all coins have fallen
    }

    [Fact]
    public void Changing_the_speed_affects_only_the_next_spin()
    {
        slot.Click("spin", 0.2);
        slot.Click("speed", 0.9);
        Assert.False(slot.Reels.IsStopped);
        slot.Host.Advance(2);
        // The same 0.9 seconds that were too short for the running spin are enough for this one.
        slot.Click("spin", 0.9);
        Assert.True(slot.Reels.IsStopped);
    }

    [Fact]
    public void The_guide_always_opens_scrolled_to_the_top()
    {
        slot.Click("guide button", 0.5);
        ScrollView text = slot["guide/text"].Get<ScrollView>();
        text.Offset = 100;
        // Confirms that the text is long enough to scroll. If the offset were limited to 0, the
        // last check would prove nothing.
        Assert.Equal(100, text.Offset);
        slot.Host.PressKey(Key.Escape);
        slot.Host.Advance(0.5);
        slot.Click("guide button", 0.5);
        Assert.Equal(0, text.Offset);
    }

    [Theory]
    [InlineData("refused")]
    [InlineData("short")]
    [InlineData("odd")]
    public void The_window_can_be_closed_after_a_refused_or_malformed_reply(string fault)
    {
        slot.RefusesSpins = fault == "refused";
        slot.Host.AllowsInvalidFrames = fault == "short";
        slot.WriteReply = fault == "short"
            ? static reply => reply.WriteList(threeQueens, static (row, piece) => row.WriteByte(piece))
            : CreateReply(300, [(25, 6), (-1, 2), (3, 99), (3, 0), (5, 6), (5, 6)], pieces: [0, 99, 5, 2, 6, 3, 6, 7, 4, 1, 1, 1]);
        slot.Click("automatic", 2.2);
        Assert.Equal((true, false), (slot.Reels.IsStopped, slot.IsSpinPending));
        Assert.Equal(fault == "odd" ? [6] : [], HighlightedLineNumbers);
        Assert.Equal(fault == "odd", slot.IsAutoplayOn);
        slot.Host.PressKey(Key.Escape); // closes the message box
        slot.Host.Advance(0.3);
        if (slot.IsAutoplayOn)
        {
            // Switches autoplay off and lets the current spin end, because the window does not
            // close while the reels turn.
            slot.Click("automatic", 5);
        }

        slot["close"].Get<Button>().Click();
        slot.Host.Advance(0.5);
        Assert.False(slot.IsOpen);
    }

    [Fact]
    public void Leaving_during_a_spin_keeps_the_selected_bet_and_lines()
    {
        slot.Click("bets/tab1");
        slot.Click("lines button", 0.4);
        slot.Click("lines/quick/tab0");
        // The request stays unanswered, so the reels keep turning and the window cannot close yet.
        slot.IgnoresSpins = true;
        slot.Click("automatic", 1);
        slot.Click("close", 0.5);
        Assert.True(slot.IsOpen); // the reels are still spinning
        // The server ends the game on its side. The missing reply no longer holds the window open,
        // but playing is blocked until it is opened again.
        slot.Client.Connection!.Session!.SendEvent("GAME.EXIT", static message => message.WriteByte(0).WriteLong(0).WriteString("autochess"));
        slot.Host.Advance(0.1);
        Assert.False(slot["automatic"].Get<Button>().Usable);
        slot.Click("close", 0.5);
        Assert.False(slot.IsOpen);

        slot.IgnoresSpins = false;
        slot.Open();
        Assert.True(slot.Reels.IsStopped && slot["automatic"].Get<Button>().Usable);
        slot.Click("spin", 1);
        // The bet of 1,000 and the 10 lines of the quick choice have survived the closing.
        Assert.Equal((1_000, 10), (slot.Bets[^1], slot.Lines.Count));
    }

    /// <summary>The rows have the format of the server: time, account, bet, win amount, jackpot, big win.</summary>
    [Theory]
    [InlineData("t|havy|100|5|True|false", "tab0")]
    [InlineData("t|havy|100|5|false| TRUE ", "tab1")]
    [InlineData("t|havy|100|5|true|true", "tab1")]
    [InlineData("t|havy|100|5|no|0", "")]
    [InlineData("t|havy|100", "")]
    public void Each_win_appears_on_only_one_tab_of_the_ranking(string row, string tab)
    {
        // The flags are read without regard to case or surrounding spaces. A row with both flags
        // belongs to the big wins on tab1 only, and a row with neither or with too few fields
        // appears nowhere.
        slot.Client.Server.OnPlayerCommand("PIGS.GLORY_BOARD", (player, _) => player.Reply("PIGS.GLORY_BOARD", reply => reply.WriteList([row], static (list, text) => list.WriteString(text))));
        slot.Click("best wins button", 0.5);
        foreach (string currentTab in (string[])["tab0", "tab1"])
        {
            slot.Click("best wins/tabs/" + currentTab, 0.2);
            Assert.Equal(currentTab == tab ? 1 : 0, slot["best wins/rows/content"].Children.Count(static child => child.Name == "row"));
        }
    }

    // ---- practice server

    [Fact]
    public void The_slot_returns_between_85_and_99_percent_of_the_bets()
    {
        // A line pays when its three cells show the same piece, which has the chance p cubed. The
        // sum of multiplier x p³ is the return per Gold bet on a line, whatever the number of
        // lines.
        double expectedReturn = ChessSpin.Multipliers.Select(static (multiplier, piece) => multiplier * Math.Pow(ChessSpin.Reel.GetChance(piece), 3)).Sum();
        // The jackpot is an amount of Gold, so it is divided by the bet of 100 to make it
        // comparable with the multipliers.
        double jackpot = Math.Pow(ChessSpin.Reel.GetChance(ChessSpin.KingPiece), 3) * slot.Client.Server.Jackpots["autochess", 100] / 100;
        Assert.InRange(expectedReturn + jackpot, 0.85, 0.99);
        Random random = new(5);
        // Draws real spins to confirm the formula. The fixed seed makes the result repeatable, and
        // the jackpot is left out on both sides.
        Assert.Equal(expectedReturn, Enumerable.Range(0, 100_000).Average(_ =>
        {
            ChessSpin spin = ChessSpin.Draw(random);
            return Enumerable.Range(0, ChessSpin.LineCount).Average(line => spin.GetWinningPiece(line) is { } piece ? ChessSpin.Multipliers[piece] : 0);
        }), 0.05);
    }

    [Fact]
    public void The_server_pays_for_equal_pieces_on_the_selected_lines()
    {
        using PracticeServer server = new(new() { RandomSeed = 7 });
        TestPlayer player = new(server, "maytrang", gold: 1_000_000);
        long gold = player.Account.Gold;
        int winCount = 0;
        for (int i = 0; i < 200; i++)
        {
            int[] lines = [.. Enumerable.Range(0, 20).Where(line => (line + i) % 3 > 0)];
            AutoChessSpinResult spin = AutoChessSpinResult.Read(player.Request("PIGS.START", request => request.WriteInt(100).WriteList(lines, static (row, line) => row.WriteByte(line)).WriteString("autochess")));
            int[] expected = [.. lines.Where(line => AutoChessBoard.Lines[line].Select(cell => spin.Symbols[cell]).Distinct().Count() == 1)];
            Assert.Equal(expected, spin.WinningLines.Select(static line => line.Line));
            // Appending the reported symbol before Distinct makes Assert.Single fail if it differs
            // from the pieces on the line.
            int expectedWin = spin.WinningLines.Sum(line => 100 * ChessSpin.Multipliers[Assert.Single(AutoChessBoard.Lines[line.Line].Select(cell => spin.Symbols[cell]).Append(line.Symbol).Distinct())]);
            // The variable gold carries the expected balance from spin to spin, so a wrong payment
            // is noticed in the spin where it happens.
            Assert.Equal((expectedWin, gold += expectedWin - 100 * lines.Length), (spin.WinAmount, player.Account.Gold));
            winCount += expectedWin > 0 ? 1 : 0;
        }

        // Guards against a server that hardly ever or nearly always pays, for which the checks
        // above could still pass.
        Assert.InRange(winCount, 30, 120);
    }

    /// <summary>
    /// Each case breaks one rule: a bet that is not offered, no line, a line given twice, and a
    /// line beyond the last number, 19.
    /// </summary>
    [Theory]
    [InlineData(7, "0", "Mức cược không hợp lệ.")]
    [InlineData(100, "", "Dòng cược không hợp lệ.")]
    [InlineData(100, "3 3", "Dòng cược không hợp lệ.")]
    [InlineData(100, "20", "Dòng cược không hợp lệ.")]
    public void The_server_refuses_an_invalid_bet_or_line(int bet, string lines, string reason)
    {
        using PracticeServer server = new(new() { RandomSeed = 7 });
        TestPlayer player = new(server, "maytrang", gold: 1_000_000);
        // Without RemoveEmptyEntries the empty text would yield one empty part, and int.Parse
        // would throw before the server is asked.
        int[] numbers = [.. lines.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];
        Assert.Equal(reason, player.GetRefusal("PIGS.START", request => request.WriteInt(bet).WriteList(numbers, static (row, line) => row.WriteByte(line)).WriteString("autochess")));
    }
}

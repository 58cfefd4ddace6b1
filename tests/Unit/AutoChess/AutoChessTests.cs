using Korval.Games.AutoChess;
using Korval.Net;
using Korval.Practice;
using Korval.Tests.Practice;
using Korval.Tests.Reels;

namespace Korval.Tests.AutoChess;

/// <summary>Auto Chess: a bet on each chosen line, and what the window makes of every answer.</summary>
public sealed class AutoChessTests : IDisposable
{
    // Down the first column, then down the second: queens on line 6, and a king in the middle of the last one.
    private static readonly int[] queens = [6, 1, 5, 2, 6, 3, 6, 7, 4];

    private readonly SlotWindow slot = new("autochess", "PIGS.START", Board(50_000, [(5, 6)]), withLines: true);

    private static Action<OutgoingRequest> Board(int won, (int Line, int Piece)[] lines, bool big = false, bool jackpot = false, int[]? pieces = null) => reply => reply
        .WriteList(pieces ?? queens, static (row, piece) => row.WriteByte(piece))
        .WriteList(lines, static (row, line) => row.WriteByte(line.Line).WriteByte(line.Piece).WriteByte(3))
        .WriteInt(won).WriteByte(0).WriteBool(big).WriteBool(jackpot);

    private int[] ShiningMarks => [.. Enumerable.Range(1, 20).Where(line => slot["marks/mark " + line].Scale.X > 1)];

    public void Dispose() => slot.Dispose();

    [Fact]
    public void A_won_line_lights_its_pieces_and_its_mark_and_names_them()
    {
        slot.Click("bets/tab1");
        slot.Click("spin", 0.3);
        Assert.Empty(slot.Bets); // the columns run first
        slot.Host.Advance(2.2);
        Assert.Equal((1_000, 20), (slot.Bets[0], slot.Lines.Count));
        Assert.Equal(queens, slot.Reels.Symbols.Select(static piece => piece + 1));
        Assert.Equal([0, 4, 6], slot.Lit);
        Assert.Equal([6], ShiningMarks);
        Assert.Equal(("Ba Hậu", "+50,000"), (slot.Text("result/text"), slot.Text("result/gold")));
        slot.Click("spin", 0.1);
        Assert.Empty(slot.Lit);
        Assert.Empty(ShiningMarks);
    }

    [Fact]
    public void A_line_that_he_points_at_stays_for_its_time_also_after_a_win()
    {
        slot.Answer = Board(50_000, [(5, 6), (0, 1)]);
        slot.Click("spin");
        slot.Host.Until(() => slot.Lit.Length > 0 && !slot.IsWaiting);
        slot.Click("marks/mark 3");
        for (int i = 0; i < 18; i++)
        {
            Assert.Empty(slot.Lit); // none has won on it
            slot.Host.Advance(0.1);
        }

        slot.Host.Advance(0.4);
        Assert.NotEmpty(slot.Lit);
    }

    [Fact]
    public void Nothing_is_played_without_a_line_and_a_change_ends_the_automatic_play()
    {
        slot.Click("lines button", 0.4);
        slot.Click("lines/quick/tab3");
        slot.Click("lines/close", 0.4);
        Assert.True(slot["lines"].Active); // it wants a line first
        slot.Click("automatic", 1);
        Assert.Empty(slot.Bets);
        Assert.False(slot.IsAutomatic);

        slot.Click("lines/line 12");
        slot.Click("lines/line 3");
        slot.Click("lines/close", 0.4);
        Assert.False(slot["lines"].Active);
        Assert.Equal("Tổng cược 200", slot.Text("result/text"));
        slot.Click("automatic", 1);
        Assert.Equal([2, 11], slot.Lines);
        slot.Click("lines button", 0.4);
        slot.Click("lines/line 3", 5);
        Assert.Single(slot.Bets);
        Assert.False(slot.IsAutomatic);
    }

    [Fact]
    public void Lines_that_are_chosen_while_the_columns_run_count_from_the_next_turn_on_and_say_so()
    {
        slot.Answer = Board(0, []);
        slot.Click("lines button", 0.4);
        slot.Click("spin", 0.3);
        slot.Click("lines/line 7", 0.2);
        Assert.Equal(("Tổng cược 2,000", "Tính từ lượt quay sau"), (slot.Text("result/text"), slot.Text("toast/text")));
        slot.Host.Until(() => !slot.IsWaiting);
        Assert.Equal((20, "Tổng cược 1,900"), (slot.Lines.Count, slot.Text("result/text")));
    }

    /// <param name="aside">Where the player has dragged the window.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(-300)]
    [InlineData(60)]
    [InlineData(300)]
    public void A_double_press_on_the_lines_opens_them_and_stakes_nothing_and_the_next_one_there_closes_them(float aside)
    {
        System.Numerics.Vector2 free = slot["close"].Parent!.ToCanvasPoint(new(12, 300));
        slot.Host.Drag(free, free + new System.Numerics.Vector2(aside, 0));
        System.Numerics.Vector2 button = TestHost.MiddleOf(slot["lines button"]);
        slot.Host.ClickAt(button);
        slot.Host.Advance(0.3);
        slot.Host.ClickAt(button);
        slot.Host.Advance(2);
        Assert.Equal((0, true), (slot.Bets.Count, slot["lines"].Active));
        slot.Host.ClickAt(button);
        slot.Host.Advance(2);
        Assert.Equal((0, false), (slot.Bets.Count, slot["lines"].Active));
    }

    [Theory]
    [InlineData(true, false, "THẮNG LỚN", true)]
    [InlineData(true, true, "NỔ HŨ", false)]
    public void A_big_win_lets_the_automatic_play_go_on_and_a_jackpot_ends_it(bool big, bool jackpot, string title, bool goesOn)
    {
        slot.Answer = Board(1_000_000, [(5, 6)], big, jackpot);
        slot.Click("automatic", 3);
        Assert.Equal((true, title, jackpot), (slot["win"].Active, slot.Text("win/title"), slot["gold"].Active));
        slot.Host.Advance(5);
        Assert.Equal((goesOn, goesOn ? 2 : 1), (slot.IsAutomatic, slot.Bets.Count));
        Assert.Equal(jackpot ? 2 : 0, slot.Host.Root.FindAll<ScrollingBackground>().Count()); // the second shower has begun after the first
        slot.Host.Advance(10);
        Assert.Empty(slot.Host.Root.FindAll<ScrollingBackground>()); // it has all come down
    }

    [Fact]
    public void Another_speed_counts_from_the_next_turn_on()
    {
        slot.Click("spin", 0.2);
        slot.Click("speed", 0.9);
        Assert.False(slot.Reels.IsStopped);
        slot.Host.Advance(2);
        slot.Click("spin", 0.9);
        Assert.True(slot.Reels.IsStopped);
    }

    [Fact]
    public void The_guide_begins_at_its_top_each_time()
    {
        slot.Click("guide button", 0.5);
        ScrollView text = slot["guide/text"].Get<ScrollView>();
        text.Offset = 100;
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
    public void Whatever_the_answer_is_the_columns_rest_and_the_window_can_be_closed(string fault)
    {
        slot.Refuses = fault == "refused";
        slot.Host.OddFrames = fault == "short";
        slot.Answer = fault == "short"
            ? static reply => reply.WriteList(queens, static (row, piece) => row.WriteByte(piece))
            : Board(300, [(25, 6), (-1, 2), (3, 99), (3, 0), (5, 6), (5, 6)], pieces: [0, 99, 5, 2, 6, 3, 6, 7, 4, 1, 1, 1]);
        slot.Click("automatic", 2.2);
        Assert.Equal((true, false), (slot.Reels.IsStopped, slot.IsWaiting));
        Assert.Equal(fault == "odd" ? [6] : [], ShiningMarks);
        Assert.Equal(fault == "odd", slot.IsAutomatic);
        slot.Host.PressKey(Key.Escape); // the message box
        slot.Host.Advance(0.3);
        if (slot.IsAutomatic)
        {
            slot.Click("automatic", 5);
        }

        slot["close"].Get<Button>().Click();
        slot.Host.Advance(0.5);
        Assert.False(slot.IsOpen);
    }

    [Fact]
    public void Released_in_mid_turn_the_player_can_go_and_finds_his_stake_when_he_comes_back()
    {
        slot.Click("bets/tab1");
        slot.Click("lines button", 0.4);
        slot.Click("lines/quick/tab0");
        slot.Silent = true;
        slot.Click("automatic", 1);
        slot.Click("close", 0.5);
        Assert.True(slot.IsOpen); // the columns are running
        slot.Client.Link!.Session!.Push("GAME.EXIT", static note => note.WriteByte(0).WriteLong(0).WriteString("autochess"));
        slot.Host.Advance(0.1);
        Assert.False(slot["automatic"].Get<Button>().Usable);
        slot.Click("close", 0.5);
        Assert.False(slot.IsOpen);

        slot.Silent = false;
        slot.Open();
        Assert.True(slot.Reels.IsStopped && slot["automatic"].Get<Button>().Usable);
        slot.Click("spin", 1);
        Assert.Equal((1_000, 10), (slot.Bets[^1], slot.Lines.Count));
    }

    /// <summary>As the server writes them: time, account, bet, win, jackpot, big win.</summary>
    [Theory]
    [InlineData("t|havy|100|5|True|false", "tab0")]
    [InlineData("t|havy|100|5|false| TRUE ", "tab1")]
    [InlineData("t|havy|100|5|true|true", "tab1")]
    [InlineData("t|havy|100|5|no|0", "")]
    [InlineData("t|havy|100", "")]
    public void A_win_stands_on_one_tab_of_the_board(string row, string tab)
    {
        slot.Client.Server.OnPlayerCommand("PIGS.GLORY_BOARD", (player, _) => player.Reply("PIGS.GLORY_BOARD", reply => reply.WriteList([row], static (one, text) => one.WriteString(text))));
        slot.Click("best wins button", 0.5);
        foreach (string other in (string[])["tab0", "tab1"])
        {
            slot.Click("best wins/tabs/" + other, 0.2);
            Assert.Equal(other == tab ? 1 : 0, slot["best wins/rows/content"].Children.Count(static child => child.Name == "row"));
        }
    }

    // ---- its server

    [Fact]
    public void Less_than_the_stakes_comes_back_and_as_much_as_the_reels_promise()
    {
        double promised = ChessSpin.Multipliers.Select(static (times, piece) => times * Math.Pow(ChessSpin.Reel.Chance(piece), 3)).Sum();
        double jackpot = Math.Pow(ChessSpin.Reel.Chance(ChessSpin.King), 3) * slot.Client.Server.Jackpots["autochess", 100] / 100;
        Assert.InRange(promised + jackpot, 0.85, 0.99);
        Random random = new(5);
        Assert.Equal(promised, Enumerable.Range(0, 100_000).Average(_ =>
        {
            ChessSpin spin = ChessSpin.Draw(random);
            return Enumerable.Range(0, ChessSpin.LineCount).Average(line => spin.On(line) is { } piece ? ChessSpin.Multipliers[piece] : 0);
        }), 0.05);
    }

    [Fact]
    public void What_the_server_pays_is_what_lies_on_the_chosen_lines()
    {
        using PracticeServer server = new(new() { RandomSeed = 7 });
        WirePlayer player = new(server, "maytrang", gold: 1_000_000);
        long gold = player.Account.Gold;
        int wins = 0;
        for (int i = 0; i < 200; i++)
        {
            int[] lines = [.. Enumerable.Range(0, 20).Where(line => (line + i) % 3 > 0)];
            AutoChessSpin spin = AutoChessSpin.Read(player.Ask("PIGS.START", request => request.WriteInt(100).WriteList(lines, static (row, line) => row.WriteByte(line)).WriteString("autochess")));
            int[] expected = [.. lines.Where(line => AutoChessBoard.Lines[line].Select(cell => spin.Pieces[cell]).Distinct().Count() == 1)];
            Assert.Equal(expected, spin.WinningLines.Select(static line => line.Line));
            int paid = spin.WinningLines.Sum(line => 100 * ChessSpin.Multipliers[Assert.Single(AutoChessBoard.Lines[line.Line].Select(cell => spin.Pieces[cell]).Append(line.Symbol).Distinct())]);
            Assert.Equal((paid, gold += paid - 100 * lines.Length), (spin.WinAmount, player.Account.Gold));
            wins += paid > 0 ? 1 : 0;
        }

        Assert.InRange(wins, 30, 120);
    }

    [Theory]
    [InlineData(7, "0", "Mức cược không hợp lệ.")]
    [InlineData(100, "", "Dòng cược không hợp lệ.")]
    [InlineData(100, "3 3", "Dòng cược không hợp lệ.")]
    [InlineData(100, "20", "Dòng cược không hợp lệ.")]
    public void The_server_refuses_what_cannot_be_staked(int bet, string lines, string reason)
    {
        using PracticeServer server = new(new() { RandomSeed = 7 });
        WirePlayer player = new(server, "maytrang", gold: 1_000_000);
        int[] numbers = [.. lines.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];
        Assert.Equal(reason, player.Refused("PIGS.START", request => request.WriteInt(bet).WriteList(numbers, static (row, line) => row.WriteByte(line)).WriteString("autochess")));
    }
}

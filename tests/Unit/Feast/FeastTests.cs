using Korval.Common;
using Korval.Games.Feast;
using Korval.MiniGames;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Feast;

/// <summary>The window against a server that says what the test wants.</summary>
public sealed class FeastTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly List<string> bets = [];
    private string stage = "bet";
    private long[] own = new long[6];
    private bool refuses;
    private int entered;
    private double answersAfter = 0.3;

    public FeastTests()
    {
        client.LogIn();
        client.Server.OnPlayerCommand("BAUCUA.ENTER", (session, _) =>
        {
            entered++;
            session.Reply("BAUCUA.ENTER", reply =>
            {
                reply.WriteString(stage).WriteByte(20);
                WritePots(reply);
                Array.ForEach(own, gold => reply.WriteLong(gold));
                reply.WriteList(["Bầu-Cua-Gà", "Tôm-Rồng-Cá"], static (row, result) => row.WriteString(result)).WriteInt(48_213);
            });
        });
        client.Server.OnPlayerCommand("BAUCUA.BET", (session, request) =>
        {
            bets.Add($"{request.ReadInt()}: {request.ReadString()}");
            if (refuses)
            {
                throw new RefusedException("Hệ thống đang bận.");
            }

            client.Server.Clock.After(answersAfter, () => session.Reply("BAUCUA.BET"));
        });
        Host.Engine.Add(new SoundManager(Host.Engine));
        MiniGameScreens.Add(Host.Engine);
        FeastGame.Add(Host.Engine);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private Node Window => Host.Find("Windows/baucua/window");
    private string Text(string path) => Window.Find(path)!.Get<Label>().PlainText;
    private bool Shown(string path) => Window.Find(path)!.ActiveInTree;
    private string Own(string face) => Shown(face + "/own") ? Text(face + "/own/gold") : "";

    private static void WritePots(OutgoingRequest note)
    {
        for (int face = 1; face <= 6; face++)
        {
            note.WriteInt(3);
        }

        for (int face = 1; face <= 6; face++)
        {
            note.WriteLong(face * 10_000);
        }
    }

    private void Open()
    {
        client.Games.OpenWindow(FeastGame.Info.Id);
        Host.Advance(0.8);
    }

    private void Press(string path, double wait = 0)
    {
        Host.Click("Windows/baucua/window/" + path);
        Host.Advance(wait);
    }

    private void Push(string command, Action<OutgoingRequest> write)
    {
        client.Link!.Session!.Push("BAUCUA." + command, note => write(note.WriteByte(0)));
        Host.Frame();
    }

    private void Start(int number) => Push("START", note => note.WriteByte(30).WriteInt(number));

    private void ShowResult(string result) => Push("SHOW_RESULT", note => note.WriteByte(1).WriteByte(1).WriteByte(1).WriteString(result));

    [Fact]
    public void Only_what_is_new_is_sent_and_only_what_was_sent_is_confirmed()
    {
        Open();
        Press("chip1");
        Press("shrimp");
        Press("accept", 0.1);
        Press("chip0");
        Press("deer"); // while the answer is under way
        Press("shrimp", 0.5);
        Assert.Equal(("6K", "1K"), (Own("shrimp"), Own("deer")));
        Press("accept", 0.5);
        refuses = true;
        Press("crab");
        Press("accept", 0.5);
        refuses = false;
        Press("accept", 0.5);
        Press("accept", 0.5);
        Assert.Equal(["5000: 0-5000-0-0-0-0", "2000: 0-1000-0-0-0-1000", "1000: 0-0-1000-0-0-0", "1000: 0-0-1000-0-0-0"], bets);
    }

    [Fact]
    public void Each_face_has_its_own_field_pot_and_die()
    {
        Open();
        (string Field, string Pot, string Bet)[] faces =
        [
            ("gourd", "10K", "1-0-0-0-0-0"), ("shrimp", "20K", "0-1-0-0-0-0"), ("crab", "30K", "0-0-1-0-0-0"),
            ("fish", "40K", "0-0-0-1-0-0"), ("rooster", "50K", "0-0-0-0-1-0"), ("deer", "60K", "0-0-0-0-0-1"),
        ];
        for (int i = 0; i < faces.Length; i++)
        {
            Start(i + 1);
            Push("UPDATE_POT", WritePots);
            Press(faces[i].Field);
            Press("accept", 1);
            Assert.Equal(faces[i].Pot, Text(faces[i].Field + "/pot"));
            Assert.Equal(faces[i].Bet.Replace("1", "1000"), bets[^1].Split(": ")[1]);
            Push("COMPLETED", static note => note.WriteByte(6));
            ShowResult($"{i + 1}-{i + 1}-{i + 1}");
            Push("DIVIDE_CHIP", note => note.WriteString($"{i + 1}-3000;"));
            Host.Advance(2);
            Assert.Equal("feast/die-" + faces[i].Field, Window.Get<Picture>("die2").Name);
            Assert.Equal("+3K", Text(faces[i].Field + "/prize"));
            Assert.Equal([faces[i].Field], faces.Select(face => face.Field).Where(face => Shown(face + "/lit")));
            Assert.Equal("feast/icon-" + faces[i].Field, Window.Find("cells")!.Children[^1].FindAll<Picture>().First().Name);
        }
    }

    [Fact]
    public void An_empty_list_of_bets_does_not_deny_the_one_that_is_running()
    {
        client.Server.OnPlayerCommand("BAUCUA.GET_INFO", static (session, _) => session.Reply("BAUCUA.GET_INFO", static reply => reply.WriteByte(0)));
        Open();
        Press("history button", 0.5);
        Assert.Equal("Bạn chưa đặt cược phiên nào.", Text("history/empty/text"));
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Press("crab");
        Press("accept", 0.5);
        Press("history button", 0.5);
        Assert.Equal("Phiên bạn đặt cược chưa kết thúc.", Text("history/empty/text"));
    }

    /// <summary>The state of the round is asked for again after a sleep, and is told before the bet is answered.</summary>
    /// <param name="told">The server has taken the bet by then.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_bet_that_is_under_way_when_the_round_is_told_counts_once(bool told)
    {
        answersAfter = 10;
        Open();
        Press("crab");
        Press("accept", 0.5);
        own[2] = told ? 1_000 : 0;
        Host.Engine.Resumed.Raise(10);
        Host.Advance(1);
        Assert.Equal("1K", Own("crab"));
        Host.Advance(12);
        Push("COMPLETED", static note => note.WriteByte(6));
        Host.Advance(0.5);
        Assert.Equal("1K", Own("crab"));
    }

    [Fact]
    public void Chips_that_were_never_confirmed_vanish_when_the_bets_close()
    {
        own = [0, 0, 20_000, 0, 0, 0];
        Open();
        Press("crab");
        Press("fish");
        Assert.Equal(("21K", "1K"), (Own("crab"), Own("fish")));
        Push("COMPLETED", static note => note.WriteByte(6));
        Host.Advance(0.1);
        Push("COMPLETED", static note => note.WriteByte(6));
        Host.Advance(0.4);
        Assert.Equal(("20K", ""), (Own("crab"), Own("fish")));
        Press("gourd", 0.3);
        Assert.Equal("", Own("gourd"));
    }

    [Fact]
    public void The_last_bet_can_be_laid_again_doubled_and_taken_back()
    {
        Open();
        Press("crab");
        Press("crab");
        Press("accept", 0.5);
        Press("crab");
        Press("delete");
        Assert.Equal("2K", Own("crab"));
        Press("doublerebet"); // one of this round has been taken already
        Assert.Equal("2K", Own("crab"));

        Start(2);
        Assert.Equal("", Own("crab"));
        Press("doublerebet");
        Press("doublerebet");
        Assert.Equal("4K", Own("crab"));
        Press("delete");
        Assert.Equal("", Own("crab"));
        Press("rebet");
        Press("accept", 0.5);
        Assert.Equal(["2000: 0-0-2000-0-0-0", "2000: 0-0-2000-0-0-0"], bets);
    }

    [Theory]
    [InlineData("250000", "250,000", 500_000, "500K")]
    [InlineData("1234567", "1,234,567", 2_469_134, "2,469,134")]
    [InlineData("750000000", "750,000,000", 1_500_000_000, "1,500,000,000")]
    [InlineData("99999999999", "2,147,483,647", int.MaxValue, "2,147,483,647")]
    [InlineData("-12ab", "12", 24, "24")]
    [InlineData("abc", "", 2_000, "2K")]
    public void A_chip_can_have_any_value(string typed, string shown, int laidTwice, string lies)
    {
        client.Session.chipBalance = 5_000_000_000;
        Open();
        Press("own chip", 0.1);
        Host.Engine.Input.Type(typed);
        Host.Frame();
        Assert.Equal(shown, Window.Get<TextField>("own value/value").Text);
        Press("take", 0.1);
        Assert.False(Shown("own value"));
        Press("gourd");
        Press("gourd");
        Assert.Equal(lies, Own("gourd"));
        Press("accept", 0.5);
        Assert.Equal([$"{laidTwice}: {laidTwice}-0-0-0-0-0"], bets);
    }

    [Fact]
    public void Another_chip_empties_the_value_that_was_typed_and_millions_keep_their_half()
    {
        Open();
        Press("own chip", 0.1);
        Host.Engine.Input.Type("777");
        Host.Frame();
        Press("chip1", 0.1);
        Press("own chip", 0.1);
        Assert.Equal("", Window.Get<TextField>("own value/value").Text);
        Host.Engine.Input.Type("1500000");
        Host.Frame();
        Press("take", 0.1);
        Assert.Equal("1.5M", Text("own chip/gold"));
    }

    [Theory]
    [InlineData("", "chip1", "5K", "")]
    [InlineData("250000", "own chip", "250K", "250K")]
    [InlineData("250000", "chip1", "5K", "")] // his own is worth nothing any more
    public void Who_has_emptied_the_field_for_his_chip_goes_on_with_the_one_from_before(string own, string before, string laid, string worth)
    {
        Open();
        if (own.Length > 0)
        {
            Press("own chip", 0.1);
            Host.Engine.Input.Type(own);
            Press("take", 0.1);
        }

        if (before != "own chip")
        {
            Press(before);
        }

        Press("own chip", 0.1);
        Press("own value/clear");
        Press("own chip", 0.1);
        Press("gourd");
        Assert.Equal("", Own("gourd"));
        Host.PressKey(Key.Escape);
        Host.Advance(0.1);
        Press("gourd");
        Assert.Equal((laid, worth, before == "own chip"), (Own("gourd"), Text("own chip/gold"), Shown("own chip/chosen")));
    }

    [Fact]
    public void Prizes_that_come_late_are_seen_until_the_next_bets_and_two_on_one_face_are_one_sum()
    {
        own = [0, 5_000, 0, 0, 0, 0];
        Open();
        Push("COMPLETED", static note => note.WriteByte(6));
        ShowResult("2-2-4");
        Push("PREPARE", static note => note.WriteByte(5));
        Push("DIVIDE_CHIP", static note => note.WriteString("2-100000;2-50000;"));
        Host.Advance(3);
        Assert.Equal((true, "+150K"), (Shown("shrimp/prize"), Text("shrimp/prize")));
        Start(9);
        Assert.False(Shown("shrimp/prize"));
    }

    [Fact]
    public void Prizes_that_come_face_by_face_all_float_over_their_faces()
    {
        own = [1_000, 5_000, 0, 0, 0, 0];
        Open();
        Push("COMPLETED", static note => note.WriteByte(6));
        ShowResult("1-2-2");
        Push("DIVIDE_CHIP", static note => note.WriteString("1-1000;"));
        Host.Advance(3);
        Push("DIVIDE_CHIP", static note => note.WriteString("2-10000;"));
        Push("DIVIDE_CHIP", static note => note.WriteString("1-1000;")); // once more
        Host.Advance(1);
        Assert.Equal((true, "+1K", true, "+10K"), (Shown("gourd/prize"), Text("gourd/prize"), Shown("shrimp/prize"), Text("shrimp/prize")));
        Assert.Equal(5, Window.Find("gourd/coins")!.Children.Count);
    }

    [Fact]
    public void Who_opens_the_window_to_new_dice_finds_nothing_of_those_that_he_saw_last()
    {
        own = [1_000, 5_000, 0, 0, 0, 0];
        Open();
        ShowResult("1-3-3");
        Push("DIVIDE_CHIP", static note => note.WriteString("1-1000;"));
        Host.Advance(3);
        Press("close", 1);
        Start(48_214);
        ShowResult("2-4-4");
        Open();
        Assert.Equal((false, false, true), (Shown("gourd/prize"), Shown("gourd/lit"), Shown("shrimp/lit")));
    }

    /// <summary>The link has stood still, and all comes at once; or only the prizes come after the next bets have begun.</summary>
    [Theory]
    [InlineData(0, false, "Phiên trước: +3,000 Gold")]
    [InlineData(0, true, "Phiên trước: +3,000 Gold")]
    [InlineData(4, false, null)]
    public void Whose_next_round_begins_before_he_has_seen_the_dice_reads_what_they_have_brought(double seen, bool isPaidLast, string? told)
    {
        own[0] = 1_000;
        Open();
        Push("COMPLETED", static note => note.WriteByte(5));
        ShowResult("1-1-3");
        Pay(!isPaidLast);
        Host.Advance(seen);
        Push("GAMEOVER", static note => note.WriteByte(0));
        Push("PREPARE", static note => note.WriteByte(5));
        Start(48_214);
        Pay(isPaidLast);
        Assert.Equal(told, Window.Find("toast/text") is { ActiveInTree: true } toast ? toast.Get<Label>().PlainText : null);

        void Pay(bool now)
        {
            if (now)
            {
                Push("DIVIDE_CHIP", static note => note.WriteString("1-3000;"));
            }
        }
    }

    [Fact]
    public void Prizes_that_come_after_the_next_bets_have_begun_are_not_those_of_their_dice()
    {
        own[0] = 1_000;
        Open();
        Push("COMPLETED", static note => note.WriteByte(5));
        ShowResult("1-1-3");
        Push("PREPARE", static note => note.WriteByte(5));
        Start(48_214);
        Push("DIVIDE_CHIP", static note => note.WriteString("1-3000;"));
        Push("COMPLETED", static note => note.WriteByte(5));
        ShowResult("2-2-4");
        Host.Advance(3);
        Assert.False(Shown("gourd/prize"));
        Push("DIVIDE_CHIP", static note => note.WriteString("2-500;"));
        Assert.True(Shown("shrimp/prize"));
    }

    [Theory]
    [InlineData("3-3-6", "3-2000;", "win")]
    [InlineData("3-3-6", "3-0;", "lost")]
    [InlineData("1-1-6", "", "lost")]
    [InlineData("1-1-6", null, "lost")] // the server need not tell
    public void Who_has_bet_hears_once_how_it_has_ended(string result, string? prizes, string expected)
    {
        own = [0, 0, 1_000, 0, 0, 0];
        Open();
        List<string> heard = [];
        Host.Engine.Sounds.Played += (name, _) => heard.Add(name);
        ShowResult(result);
        if (prizes != null)
        {
            Push("DIVIDE_CHIP", note => note.WriteString(prizes));
        }

        Push("PREPARE", static note => note.WriteByte(5)); // it can come before the dice have been seen
        Host.Advance(3);
        Assert.Equal([expected], heard.Where(static name => name is "win" or "lost"));
    }

    [Fact]
    public void Nobody_bets_more_than_he_has_and_a_rich_player_all_he_wants()
    {
        client.Session.chipBalance = 25_000;
        Open();
        Press("chip2");
        Press("gourd");
        Press("gourd");
        Press("gourd");
        Press("accept", 0.5);
        Assert.Equal("Không đủ tiền cược.", client.Panels.Said[^1]);
        client.Session.chipBalance = 5_000_000_000;
        Press("accept", 0.5);
        Assert.Equal(["30000: 30000-0-0-0-0-0"], bets);
    }

    [Fact]
    public void Bets_that_are_closed_and_never_decided_hide_no_Gold_for_ever()
    {
        own[0] = 1_000;
        Open();
        Push("COMPLETED", static note => note.WriteByte(5));
        client.Session.UpdateBalance("chip", 3_000_000);
        Host.Advance(10);
        Assert.NotEqual(3_000_000, Host.Engine.Get<MoneyManager>().ShownBalance); // the dice can be late
        Host.Advance(10);
        Assert.Equal(3_000_000, Host.Engine.Get<MoneyManager>().ShownBalance);
    }

    [Fact]
    public void Closing_keeps_the_game_and_asks_for_nothing()
    {
        Open();
        Press("crab");
        Press("accept", 0.05);
        Press("close", 1); // before the answer
        Push("COMPLETED", static note => note.WriteByte(6));
        ShowResult("3-3-6");
        Push("DIVIDE_CHIP", static note => note.WriteString("3-2000;"));
        Open();
        Assert.Equal((1, "1K", "+2K", "feast/die-crab"), (entered, Own("crab"), Text("crab/prize"), Window.Get<Picture>("die1").Name));
        Start(9);
        Assert.False(Shown("bowl") || Shown("crab/prize") || Shown("crab/own"));
    }

    [Fact]
    public void A_bet_that_is_answered_in_the_next_round_is_none_of_that_round()
    {
        Open();
        answersAfter = 10;
        Press("crab");
        Press("accept", 0.5);
        Push("PREPARE", static note => note.WriteByte(5));
        Start(48_214);
        Press("fish");
        Press("accept", 9.7);
        Assert.Equal(("", 2, true), (Own("crab"), bets.Count, Window.Get<Button>("accept").Waiting)); // only the old answer has come
        Host.Advance(1);
        Press("delete");
        Assert.Equal(("1K", false), (Own("fish"), Window.Get<Button>("accept").Waiting));
    }

    [Fact]
    public void How_the_last_round_stood_does_not_undo_the_bets_of_the_next()
    {
        client.Server.OnPlayerCommand("BAUCUA.ENTER", (session, _) => client.Server.Clock.After(5, () => session.Reply("BAUCUA.ENTER", reply =>
        {
            reply.WriteString("prepare").WriteByte(2);
            WritePots(reply);
            Array.ForEach(own, gold => reply.WriteLong(gold));
            reply.WriteList(["Bầu-Cua-Gà"], static (row, result) => row.WriteString(result)).WriteInt(48_213);
        })));
        Open();
        Start(48_214);
        Press("crab");
        Press("accept", 1);
        Press("fish", 6);
        Assert.Equal(("#48214", "1K", "1K"), (Text("number"), Own("crab"), Own("fish")));
        Assert.Equal(3, Window.Find("cells")!.FindAll<Picture>().Count());
        Press("accept", 1);
        Assert.Equal(["1000: 0-0-1000-0-0-0", "1000: 0-0-0-1000-0-0"], bets);
    }

    [Fact]
    public void Odd_news_cost_only_themselves()
    {
        Host.OddFrames = true;
        stage = "elsewhere";
        Open();
        Press("gourd", 0.2);
        Assert.Equal(("", 5), (Own("gourd"), Window.Find("cells")!.FindAll<Picture>().Count()));
        ShowResult("2-7-");
        Push("DIVIDE_CHIP", static note => note.WriteString("1-500;9-5;x;2-9999999999999999999999;5-800.0;4-0;3-1"));
        Push("START", static note => note.WriteByte(30)); // ends before its number
        Host.Advance(2);
        Assert.Equal(("+500", "+800"), (Text("gourd/prize"), Text("rooster/prize")));
        Assert.False(Shown("crab/prize") || Shown("shrimp/prize") || Shown("fish/prize") || Shown("die1") || !Shown("die0"));
    }
}

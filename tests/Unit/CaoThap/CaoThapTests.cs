using Korval.Common;
using Korval.Look;
using Korval.MiniGames;
using Korval.Net;
using Korval.Practice;
using CaoThapGame = Korval.Games.CaoThap.CaoThapGame;

namespace Korval.Tests.CaoThap;

/// <summary>The window against a server that says what the test wants.</summary>
public sealed class CaoThapTests : IDisposable
{
    private const int NineOfHearts = 8, KingOfDiamonds = 25, AceOfSpades = 39;

    private readonly TestClient client = new();
    private readonly List<string> asked = [];
    private Action<OutgoingRequest> info = static reply => WriteBets(reply).WriteBool(false);
    private Action<OutgoingRequest> turn = static reply => WriteTurn(reply, NineOfHearts, 1_000);
    private Func<string, bool> refuses = static _ => false;
    private double answersAfter = 0.3;

    public CaoThapTests()
    {
        client.LogIn();
        Serve("GET_INFO", static request => $"info {request.ReadInt()}", reply => info(reply));
        Serve("START", static request => $"start {request.ReadInt()} {request.ReadByte()}", reply => turn(reply));
        Serve("END_GAME", static _ => "collect", static reply => reply.WriteInt(36_450).WriteByte(0).WriteLong(128_405).WriteByte(0));
        Host.Engine.Add(new SoundManager(Host.Engine));
        Host.Root.Add(Host.Engine.Add(new Korval.Common.Jackpots()));
        MiniGameScreens.Add(Host.Engine);
        CaoThapGame.Add(Host.Engine);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private Node Window => Host.Find("Windows/caothap/window");
    private string Text(string path) => Window.Find(path)!.Get<Label>().PlainText;
    private bool CanPress(string path) => Window.Find(path) is { ActiveInTree: true } node && node.Get<Button>() is { AcceptsInput: true, LooksDisabled: false };
    private string Row => string.Join(' ', Window.Get<CardTable.CardRow>("row").Codes.Select(code => new Card(code)));

    private void Serve(string command, Func<IncomingMessage, string> note, Action<OutgoingRequest> write) =>
        client.Server.OnPlayerCommand("CAOTHAP." + command, (session, request) =>
        {
            string question = note(request);
            asked.Add(question);
            if (refuses(question))
            {
                throw new RefusedException("Hệ thống đang bận.");
            }

            client.Server.Clock.After(answersAfter, () => session.Reply("CAOTHAP." + command, write));
        });

    private static OutgoingRequest WriteBets(OutgoingRequest reply) =>
        reply.WriteList([1_000, 10_000, 50_000], static (row, bet) => row.WriteInt(bet)).WriteInt(98_206_844);

    private static void WriteTurn(OutgoingRequest reply, int card, int prize, bool lost = false, int seconds = 120, int[]? aces = null, int[]? shuffled = null) => reply
        .WriteByte(card).WriteInt(prize).WriteInt(prize * 2).WriteInt(prize * 3)
        .WriteList(aces ?? [], static (row, ace) => row.WriteInt(ace)).WriteByteList(shuffled ?? [3, 4, 5]).WriteBool(lost).WriteInt(seconds);

    private void Open()
    {
        client.Games.OpenWindow(CaoThapGame.Info.Id);
        Host.Advance(1);
    }

    private void Press(string button, double wait = 1.8)
    {
        Host.Click("Windows/caothap/window/" + button);
        Host.Advance(wait);
    }

    private void PushEnd(int won, int jackpot = 0, int first = 0)
    {
        client.Link!.Session!.Push("CAOTHAP.END_GAME", note => note.WriteByte(first).WriteInt(won).WriteByte(jackpot).WriteLong(77).WriteByte(0));
        Host.Advance(0.5);
    }

    [Fact]
    public void A_round_from_the_first_card_to_the_prize()
    {
        Open();
        Assert.Equal(("98,206,844", "0:00", true, false), (Text("pot/amount"), Text("time/left"), CanPress("start"), CanPress("higher/arrow")));
        Press("bets/tab1", 0.5);
        Press("start");
        Assert.Equal(("9♥", "02:00", false), (Row, Text("time/left"), CanPress("collect")));
        Assert.Equal(("2,000", "3,000", "Không thể đóng khi chưa kết thúc phiên"), (Text("higher/pays/gold"), Text("lower/pays/gold"), Window.FindUpwards<GameWindow>()!.Game.CannotLeaveReason));

        turn = static reply => WriteTurn(reply, AceOfSpades, 24_300, aces: [AceOfSpades]);
        Press("higher/arrow", 3.5);
        Assert.Equal(("9♥ A♠", "24,300", 1), (Row, Text("prize/gold"), Window.Get<CardTable.CardRow>("aces/cards").Count));

        Press("collect", 2.2);
        Assert.Equal(("+36,450", "#128405", "0"), (Text("won/sum/gold"), Text("number"), Text("prize/gold")));
        Assert.Equal(["info 1000", "info 10000", "start 10000 2", "start 10000 0", "collect"], asked);
        Press("start", 0.2); // the next round ends the show
        Assert.False(Window.Find("won")!.Active);
    }

    [Fact]
    public void A_wrong_guess_ends_the_round()
    {
        Open();
        Press("start");
        turn = static reply => WriteTurn(reply, KingOfDiamonds, 0, lost: true, seconds: 0);
        Press("lower/arrow", 1.8);
        Assert.Equal(("Bạn đã thua. Chúc bạn may mắn lần sau.", "9♥ K♦"), (Text("toast/text"), Row));
        Host.Advance(0.5);
        turn = static reply => WriteTurn(reply, NineOfHearts, 1_000);
        Press("start"); // the quick player does not wait until it has gone
        Assert.Equal(("9♥", true), (Row, CanPress("higher/arrow")));

        turn = static reply => WriteTurn(reply, KingOfDiamonds, 0, lost: true, seconds: 0);
        Press("lower/arrow", 4);
        Assert.Equal(("", true, "0:00"), (Row, CanPress("start"), Text("time/left")));
        Press("close", 0.5);
        Assert.False(Window.ActiveInTree);
    }

    [Fact]
    public void Who_looks_away_still_finds_the_card_that_has_decided_his_round()
    {
        Open();
        Press("start");
        turn = static reply => WriteTurn(reply, KingOfDiamonds, 0, lost: true, seconds: 0);
        Press("lower/arrow", wait: 0.5);
        Host.Engine.Panes.IsWindowMinimised = true;
        Host.Advance(20);
        Assert.Equal("9♥ K♦", Row);
        Host.Engine.Panes.IsWindowMinimised = false;
        Host.Advance(2);
        Assert.Equal("", Row);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(5_000, true)]
    [InlineData(5_000, true, 1)]
    public void A_round_that_the_server_ends_asks_for_nothing_more(int won, bool celebrated, int first = 0)
    {
        turn = static reply => WriteTurn(reply, NineOfHearts, 1_000, seconds: 5);
        Open();
        Press("start");
        client.Link!.Session!.Refuse("CAOTHAP.END_GAME", "Không có phiên nào đang chơi."); // that of an earlier one, late
        Host.Advance(0.5);
        Assert.True(CanPress("higher/arrow"));
        PushEnd(won, first: first);
        Assert.Equal((celebrated, true, "#77"), (Window.Find("won")!.Active, CanPress("start"), Text("number")));
        Host.Advance(10);
        Assert.Equal(["info 1000", "start 1000 2"], asked);
    }

    [Fact]
    public void An_end_that_comes_with_the_last_card_waits_until_that_has_been_seen()
    {
        Open();
        turn = static reply => WriteTurn(reply, AceOfSpades, 1_000, seconds: 0);
        Press("start", 0.5);
        PushEnd(90_000, jackpot: 1);
        Assert.False(Window.Find("won")!.Active);
        Host.Advance(1);
        Assert.Equal((true, "NỔ HŨ"), (Window.Find("won")!.Active, Text("won/ribbon/title")));
    }

    [Fact]
    public void An_end_that_crosses_the_start_of_the_next_round_leaves_that_alone()
    {
        Open();
        Press("start", 0.1);
        PushEnd(0);
        Host.Advance(2);
        Assert.True(CanPress("higher/arrow"));
        Assert.NotEmpty(Window.FindUpwards<GameWindow>()!.Game.CannotLeaveReason);
    }

    [Fact]
    public void The_end_of_a_lost_round_leaves_the_next_one_alone()
    {
        Open();
        Press("start");
        turn = static reply => WriteTurn(reply, KingOfDiamonds, 0, lost: true, seconds: 0);
        Press("lower/arrow", 0.5);
        PushEnd(0);
        Host.Until(() => CanPress("start"), what: "the next round");
        turn = static reply => WriteTurn(reply, NineOfHearts, 1_000);
        Press("start", 0.8);
        Assert.False(CanPress("start"));
        Host.Advance(1);
        Assert.Equal(("9♥", true, "#77"), (Row, CanPress("higher/arrow"), Text("number")));
    }

    [Fact]
    public void A_prize_that_is_told_twice_ends_one_round()
    {
        Open();
        Press("start");
        Press("higher/arrow");
        Press("collect", 1);
        Press("start");
        client.Link!.Session!.Push("CAOTHAP.END_GAME", static note => note.WriteByte(0).WriteInt(36_450).WriteByte(0).WriteLong(128_405).WriteByte(0));
        Host.Advance(0.5);
        Assert.Equal((false, true), (Window.Find("won")!.Active, CanPress("higher/arrow")));
    }

    [Fact]
    public void A_last_card_without_an_end_leaves_nobody_stuck()
    {
        Open();
        turn = static reply => WriteTurn(reply, AceOfSpades, 1_000, seconds: 0);
        Press("start");
        Assert.False(CanPress("higher/arrow") || CanPress("collect") || CanPress("start"));
        Host.Advance(6);
        Assert.Equal(("", true, "info 1000"), (Row, CanPress("start"), asked[^1]));
    }

    [Fact]
    public void Who_takes_too_long_is_helped_once_and_then_gets_his_prize()
    {
        turn = static reply => WriteTurn(reply, NineOfHearts, 1_000, seconds: 5);
        Open();
        Press("start", 4);
        Press("bets/tab2", 0.1); // a word about the bet does not stop the time
        Assert.Equal("Không thể đổi mức cược khi phiên chưa kết thúc", Text("toast/text"));
        Host.Advance(6);
        Assert.Equal(3, asked.Count);
        Assert.Matches("^start 1000 [01]$", asked[2]);
        Host.Advance(6);
        Assert.Equal("collect", asked[3]);
        Host.Advance(20);
        Assert.Equal(4, asked.Count);
    }

    [Fact]
    public void Who_takes_his_prize_as_the_clock_runs_out_gets_it()
    {
        turn = static reply => WriteTurn(reply, NineOfHearts, 1_000, seconds: 5);
        Open();
        Press("start");
        Press("higher/arrow");
        Host.Until(() => Text("time/left") == "00:00");
        Press("collect", 1);
        Assert.Equal("collect", asked[^1]);
    }

    [Fact]
    public void A_double_press_sends_once_and_a_refusal_gives_the_controls_back()
    {
        Open();
        refuses = static question => question.StartsWith("start", StringComparison.Ordinal);
        Press("start", 1);
        Assert.Equal(["info 1000", "start 1000 2", "info 1000"], asked);
        refuses = static _ => false;
        Press("start", 0.02);
        Host.ClickAt(TestHost.MiddleOf(Window.Find("start")!));
        Host.Advance(1.9);
        Host.ClickAt(TestHost.MiddleOf(Window.Find("higher/arrow")!));
        Host.ClickAt(TestHost.MiddleOf(Window.Find("lower/arrow")!));
        Host.Advance(2);
        Assert.Equal(["info 1000", "start 1000 2", "info 1000", "start 1000 2", "start 1000 0"], asked);
    }

    [Theory]
    [InlineData(0.3, 0.15, 4)]
    [InlineData(1, 0.15, 4)]
    [InlineData(0.1, 0.4, 1)]
    [InlineData(0.7, 0.4, 1)]
    public void Who_cannot_wait_for_his_prize_starts_no_round(double far, double pause, int presses)
    {
        answersAfter = far;
        Open();
        Press("start", 1.5 + far);
        Press("higher/arrow", 1.5 + far);
        System.Numerics.Vector2 button = TestHost.MiddleOf(Window.Find("collect")!);
        Host.ClickAt(button);
        Host.Until(() => CanPress("start"), what: "the prize"); // which comes with the button for the next round
        for (int i = 0; i < presses; i++)
        {
            Host.Advance(pause);
            Host.ClickAt(button);
        }

        Host.Advance(1);
        Assert.Equal("collect", asked[^1]);
        Host.ClickAt(button);
        Host.Advance(1);
        Assert.Equal("start 1000 2", asked[^1]);
    }

    [Fact]
    public void Who_cannot_wait_for_the_next_card_makes_no_guess_before_he_has_seen_it()
    {
        Open();
        Press("start");
        System.Numerics.Vector2 arrow = TestHost.MiddleOf(Window.Find("higher/arrow")!);
        for (int i = 0; i < 40 && (i == 0 || !CanPress("higher/arrow")); i++)
        {
            Host.ClickAt(arrow);
            Host.Advance(0.13);
        }

        Host.ClickAt(arrow);
        Host.Advance(0.4);
        Assert.Equal(["info 1000", "start 1000 2", "start 1000 0"], asked);
        Host.ClickAt(arrow);
        Host.Advance(0.1);
        Assert.Equal("start 1000 0", asked[^1]);
        Assert.Equal(4, asked.Count);
    }

    [Fact]
    public void Where_the_bets_could_not_be_told_he_can_ask_for_them()
    {
        refuses = static _ => true;
        Open();
        Assert.False(CanPress("start"));
        refuses = static _ => false;
        Press("bets/waiting/again");
        Press("start");
        Assert.Equal(["info 1000", "info 1000", "start 1000 2"], asked);
    }

    [Fact]
    public void Switched_off_by_the_house_it_says_so_once_and_comes_back_by_itself()
    {
        refuses = static _ => true;
        Open();
        Host.Advance(20);
        Assert.Equal(["Hệ thống đang bận."], client.Panels.Said);
        refuses = static _ => false;
        Host.Until(() => CanPress("start"), what: "the bets");
    }

    [Fact]
    public void Each_bet_keeps_its_own_jackpot_though_another_is_chosen_before_it_is_told()
    {
        Open();
        Press("close", 0.5);
        client.Server.OnPlayerCommand("CAOTHAP.GET_INFO", (session, request) =>
        {
            int bet = request.ReadInt();
            client.Server.Clock.After(0.3, () => session.Reply("CAOTHAP.GET_INFO", reply =>
            {
                reply.WriteList([1_000, 10_000, 50_000], static (row, level) => row.WriteInt(level)).WriteInt(bet * 7);
                if (bet == 1_000)
                {
                    reply.WriteBool(false); // for the others the answer may end before that
                }
            }));
        });
        client.Games.OpenWindow(CaoThapGame.Info.Id);
        Host.Advance(0.1);
        Host.Click(Window.Find("bets/tab1")!);
        Korval.Common.Jackpots jackpots = Host.Engine.Get<Korval.Common.Jackpots>();
        Host.Until(() => jackpots.Find(CaoThapGame.Info.ServerKey, 1_000) == 7_000, limit: 1);
        Assert.NotEqual(7_000, jackpots.Find(CaoThapGame.Info.ServerKey, 10_000));
        Host.Until(() => jackpots.Find(CaoThapGame.Info.ServerKey, 10_000) == 70_000, limit: 1);
    }

    /// <param name="isTaken">The server has begun the round, and only its word is missing.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_start_that_is_never_answered_holds_nobody_up_and_stakes_nothing_unasked(bool isTaken)
    {
        Open();
        answersAfter = 500;
        Press("start", 1);
        answersAfter = 0.3;
        if (isTaken)
        {
            info = static reply => WriteRound(reply, KingOfDiamonds, 25);
        }

        Host.Advance(10);
        Assert.Equal((isTaken ? "K♦" : "", !isTaken), (Row, CanPress("start")));
        if (!isTaken)
        {
            Press("start");
            Assert.Equal("9♥", Row);
        }

        Host.Advance(60);
        Assert.Equal(isTaken ? 1 : 2, asked.Count(static question => question == "start 1000 2"));
        Assert.Empty(client.Panels.Said);
    }

    private static void WriteRound(OutgoingRequest reply, int card, int seconds) =>
        WriteBets(reply).WriteBool(true).WriteByte(card).WriteInt(24_300).WriteInt(36_450).WriteInt(61_200).WriteByte(0).WriteInt(50_000).WriteInt(seconds);

    [Fact]
    public void Who_comes_back_when_his_time_is_up_reads_so()
    {
        info = static reply => WriteRound(reply, KingOfDiamonds, 0);
        Open();
        Assert.Equal(("0:00", true), (Text("time/left"), CanPress("higher/arrow")));
    }

    [Fact]
    public void Who_comes_back_finds_his_round()
    {
        info = static reply => WriteRound(reply, KingOfDiamonds, 25);
        Open();
        Assert.Equal(("K♦", "24,300", "61,200", 2), (Row, Text("prize/gold"), Text("lower/pays/gold"), Window.Get<Tabs>("bets").SelectedIndex));
        Assert.StartsWith("00:2", Text("time/left"));
        Assert.True(CanPress("higher/arrow") && CanPress("lower/arrow") && CanPress("collect") && !CanPress("start"));
    }

    [Fact]
    public void Coming_back_to_his_first_card_he_is_not_invited_to_hand_it_back()
    {
        info = static reply => WriteBets(reply).WriteBool(true).WriteByte(NineOfHearts).WriteInt(1_000).WriteInt(2_000).WriteInt(3_000).WriteByte(0).WriteInt(1_000).WriteInt(25);
        Open();
        Assert.False(CanPress("collect"));
        Press("collect", 0.5);
        Assert.Equal("collect", asked[^1]); // the server decides
    }

    [Theory]
    [InlineData(3)]
    [InlineData(180)]
    public void Nobody_guesses_for_a_player_who_does_not_see_the_game_and_back_there_he_has_time(int away)
    {
        info = static reply => WriteBets(reply).WriteBool(true).WriteByte(NineOfHearts).WriteInt(1_000).WriteInt(2_000).WriteInt(3_000).WriteByte(0).WriteInt(1_000).WriteInt(5);
        Open();
        Host.Engine.Panes.IsWindowMinimised = true;
        Host.Advance(away);
        Host.Engine.Panes.IsWindowMinimised = false;
        Host.Advance(1.1);
        Assert.Contains(Text("time/left"), (string[])["00:10", "00:09"]);
        Host.Advance(8);
        Assert.Equal(["info 1000"], asked);
        Host.Advance(2);
        Assert.StartsWith("start 1000", asked[^1]);
    }

    [Theory]
    [InlineData("card")]
    [InlineData("aces")]
    [InlineData("shuffle")]
    [InlineData("short")]
    public void Odd_answers_cost_only_themselves(string fault)
    {
        Host.OddFrames = fault == "short";
        turn = reply =>
        {
            if (fault == "short")
            {
                reply.WriteByte(3).WriteInt(5);
                return;
            }

            WriteTurn(reply, fault == "card" ? 60 : NineOfHearts, 1_000, aces: fault == "aces" ? [0, 77, 13, 26, 39, -4] : null, shuffled: fault == "shuffle" ? [] : [90, 4]);
        };
        info = static reply => reply.WriteList([1_000, 10_000, 50_000, 100_000], static (row, bet) => row.WriteInt(bet)).WriteInt(5).WriteBool(false);
        Open();
        Press("start", 2.5);
        Assert.Equal(fault == "short" ? "" : fault == "card" ? "" : "9♥", Row);
        Assert.Equal(fault != "short", CanPress("higher/arrow"));
        Assert.InRange(Window.Get<CardTable.CardRow>("aces/cards").Count, 0, 3);
    }
}

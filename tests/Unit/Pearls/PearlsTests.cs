using Korval.Games.Pearls;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.Pearls;

/// <summary>The pearls slot in both of its layouts; the server draws what a test wants.</summary>
public sealed class PearlsTests : IDisposable
{
    private const string End = "0008" + "00760061007A0061007A00610072006F" + "01";
    private static readonly SlotPlay loss = new(5, 8, 3, 2, 1, 6, 7, 4, 9, 3, 9, 8, 6, 2, 5), win = new(4, 7, 2, 6, 4, 5, 1, 3, 4, 8, 4, 9, 4, 2, 6) { Won = 500, Lines = [(12, 4, 5)] };

    private readonly TestClient client = TestClient.Whole();
    private readonly List<string> asked = [];
    private readonly List<int> seated = [];
    private SlotPlay? play = loss;
    private (int Left, string Lines) waiting = (0, "");

    public PearlsTests()
    {
        client.LogIn();
        Host.Engine.Preferences.Set("needGuide", 2);
        client.Server.OnPlayerCommand("EGYPT.GET_INFO_DETAIL", (player, request) =>
        {
            int bet = request.ReadInt();
            seated.Add(bet);
            player.Reply("EGYPT.GET_INFO_DETAIL", reply => reply.WriteInt(waiting.Left).WriteInt(0).WriteString(waiting.Lines).WriteInt(bet));
        });
        client.Server.OnPlayerCommand("EGYPT.START", (player, request) =>
        {
            asked.Add(string.Concat(Enumerable.Range(0, request.RemainingBytes).Select(_ => $"{(byte)request.ReadByte():X2}")));
            (play ?? throw new RefusedException("Hệ thống đang bận.")).Answer(player, "EGYPT.START");
        });
    }

    private TestHost Host => client.Host;
    private BirdControl Game => Host.Find("bird").Get<BirdControl>();
    private string Text(string path) => Host.Find("bird/strip/" + path).Get<Label>().Text;

    public void Dispose() => client.Dispose();

    private void Enter(bool behindBlind, int bet = 1_000)
    {
        PearlsGame.Add(Host.Engine, behindBlind);
        Host.Engine.Scenes.Load("Bird");
        Host.Until(() => Host.Root.Find($"tiles/bet {bet}") != null, what: "the stakes");
        Host.Advance(0.3);
        Host.Click("enter game");
        Host.Click($"tiles/bet {bet}");
        Host.Advance(0.6);
    }

    private void SpinAndWait(double limit = 10)
    {
        Host.Click("strip/spin");
        Host.Until(() => !Game.Turns.IsBusy, limit);
    }

    private static string Lines(params int[] lines) => $"{lines.Length:X2}" + string.Concat(lines.Select(static line => $"{line:X2}"));

    /// <summary>One link, two layouts: the server cannot tell them apart.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_spin_takes_stake_and_lines_and_waiting_free_spins_come_first(bool behindBlind)
    {
        Enter(behindBlind, 100);
        Game.Stake.SelectLines([0, 2, 4]);
        SpinAndWait();
        Assert.Equal("00000064" + Lines(0, 2, 4) + "00" + End, Assert.Single(asked));

        waiting = (2, "7-3-x-99");
        play = loss with { Free = 1 };
        Host.Click(behindBlind ? "bird/back" : "strip/bet/open");
        Host.Advance(0.4);
        Host.Click("tiles/bet 1000");
        Host.Advance(1);
        Assert.Equal("Miễn phí", Text("total"));
        Assert.Equal("2", Host.Find("free spins/badge/number").Get<Label>().Text);
        SpinAndWait();
        play = loss;
        SpinAndWait();
        Host.Click("strip/spin"); // who taps through them does not mean to pay
        Host.Advance(1);
        SpinAndWait();
        Assert.Equal(["000003E8" + Lines(7, 3) + "00" + End, "000003E8" + Lines(7, 3) + "00" + End, "000003E8" + Lines(0, 2, 4) + "00" + End], asked[1..]);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void More_gold_is_offered_only_where_a_store_allows_it(bool isReviewed)
    {
        client.Session.storeReviewMode = isReviewed;
        Enter(behindBlind: false);
        Assert.Equal(!isReviewed, Host.Find("bird/top/corner/recharge").Active);
    }

    /// <summary>The machine sways in the water that comes with them.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.3)]
    public void Free_spins_that_are_told_while_the_machine_comes_up_do_not_throw_it_about(double late)
    {
        client.Server.OnPlayerCommand("EGYPT.GET_INFO_DETAIL", (player, _) => client.Server.Clock.After(late, () =>
            player.Reply("EGYPT.GET_INFO_DETAIL", static reply => reply.WriteInt(2).WriteInt(0).WriteString("7-3").WriteInt(1_000))));
        Enter(behindBlind: true);
        (float least, float most) = (0, 0);
        for (int i = 0; i < 40; i++)
        {
            float lift = Host.Find("bird/machine").DrawOffset.Y;
            (least, most) = (Math.Min(least, lift), Math.Max(most, lift));
            Host.Advance(0.1);
        }

        Assert.Equal((0, 3), (least, MathF.Round(most)));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_refused_spin_shows_the_old_symbols_again(bool behindBlind)
    {
        Enter(behindBlind);
        IReadOnlyList<int> before = Game.Reels.Symbols;
        play = null;
        Host.Click("strip/automatic");
        Host.Advance(3);
        Assert.Equal((1, false, false, true), (asked.Count, Game.Turns.IsBusy, Game.Turns.IsAutoplayOn, Game.Reels.IsStopped));
        Assert.Equal(before, Game.Reels.Symbols);
        if (behindBlind)
        {
            Assert.Equal(548, Host.Find("window/blind").DrawOffset.Y, 1f);
        }

        Host.PressKey(Key.Escape); // the message box
        Host.Advance(0.3);
        play = win;
        SpinAndWait();
        Assert.Equal(2, asked.Count);
    }

    /// <summary>After a loss the pause is that of the last win.</summary>
    [Fact]
    public void The_blind_falls_for_a_second_and_each_result_has_its_pause()
    {
        Enter(behindBlind: true);
        foreach ((SlotPlay result, double pause) in new[] { (loss, 1.1), (win, 2.4), (loss, 2.1), (win with { Big = true }, 5.4), (win with { Jackpot = true }, 5.4) })
        {
            play = result;
            int before = asked.Count;
            double pressed = Host.Now;
            Host.Click("strip/spin");
            Host.Until(() => asked.Count > before);
            Assert.InRange(Host.Now - pressed, 0.95, 1.1);
            double answered = Host.Now;
            Host.Until(() => !Game.Turns.IsBusy);
            Assert.InRange(Host.Now - answered, pause - 0.05, pause + 0.1);
        }
    }

    [Fact]
    public void In_the_rooms_each_line_that_has_won_is_heard()
    {
        Enter(behindBlind: true);
        List<string> heard = [];
        Host.Engine.Sounds.HasDevice = true;
        Host.Engine.Sounds.Played += (name, _) => heard.Add(name);
        play = win with { Lines = [(12, 4, 5), (3, 4, 3)] };
        Host.Click("strip/spin");
        Host.Advance(4);
        Assert.Equal(2, heard.Count(static name => name.StartsWith("win_line_")));
    }

    [Fact]
    public void Rooms_lead_into_the_game_and_back_and_from_there_to_the_lobby()
    {
        Enter(behindBlind: true);
        Host.Click("strip/spin");
        Host.Click("bird/back"); // not under the blind
        Host.Advance(0.2);
        Assert.True(Host.Find("bird/machine").Active);
        Host.Until(() => !Game.Turns.IsBusy);
        Host.Advance(0.4);
        Assert.False(Host.Find("bird/machine").Active);
        Host.Click("bets/trial");
        Host.Advance(1);
        Assert.Equal(("10,000", "Chơi thử"), (Text("bet/number"), Text("total")));
        play = loss with { Trial = true };
        SpinAndWait();
        Assert.StartsWith("00002710" + Lines([.. Enumerable.Range(0, 20)]) + "01", asked[^1]);
        Host.Click("bird/back");
        Host.Advance(0.4);
        Host.Click("tiles/bet 1000"); // the same as before: what waits there is asked for again
        Host.Advance(1);
        Assert.Equal([1_000, 1_000], seated);
        Host.Click("bird/back");
        Host.Advance(0.4);
        Host.Click("bird/back");
        Host.Advance(0.4);
        Assert.Equal("Lobby", Host.Engine.Scenes.CurrentName);
    }

    [Theory]
    [InlineData(0.05)]
    [InlineData(0.3)]
    [InlineData(0.6)]
    public void Who_turns_back_on_his_way_into_a_room_chooses_again(double seconds)
    {
        Enter(behindBlind: true);
        Host.Click("bird/back");
        Host.Advance(0.4);
        Host.Click("tiles/bet 500");
        Host.Advance(seconds);
        Host.PressKey(Key.Escape);
        Host.Advance(1);
        Assert.Equal(("Bird", false, true), (Host.Engine.Scenes.CurrentName, Host.Find("bird/machine").Active, Host.Find("bird/bets").Active));
        waiting = (2, "0-1");
        Host.Click("tiles/bet 1000");
        Host.Advance(1);
        Assert.Equal((true, "Miễn phí"), (Host.Find("bird/machine").Active, Text("total")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void In_the_rooms_a_big_win_gives_its_lines_free_and_a_jackpot_stays(bool isJackpot)
    {
        Enter(behindBlind: true);
        play = win with { Big = !isJackpot, Jackpot = isJackpot };
        Host.Click("strip/spin");
        Host.Until(() => Host.Root.FindAll<WinBoard>().Any(), limit: 3);
        Host.Engine.Panes.IsWindowMinimised = true;
        Host.Advance(10);
        Host.Engine.Panes.IsWindowMinimised = false;
        Host.Advance(4.9);
        Assert.Single(Host.Root.FindAll<WinBoard>());
        Host.Advance(0.5);
        Assert.Equal(isJackpot ? 1 : 0, Host.Root.FindAll<WinBoard>().Count());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Refused_stakes_can_be_asked_for_again(bool behindBlind)
    {
        PearlsGame.Add(Host.Engine, behindBlind);
        Host.Engine.Preferences.Set("needGuide", 0); // a newcomer's guide leaves the button free
        client.Server.Options.ShouldRefuse = static command => command == "EGYPT.GET_INFO";
        Host.Engine.Scenes.Load("Bird");
        Host.Advance(1);
        Host.Click("enter game");
        Host.PressKey(Key.Escape); // the message box
        Host.Advance(0.5);
        Assert.Equal(0, Host.Find("bird/bets/waiting/ring").Visibility);
        client.Server.Options.ShouldRefuse = null;
        Host.Click("bird/bets/waiting/again");
        Host.Until(() => Host.Root.Find("tiles/bet 1000") != null, what: "the stakes");
        Host.Frame();
        Assert.False(Host.Find("bird/bets/waiting/again").Active);
    }

    [Fact]
    public void In_the_rooms_he_can_play_for_nothing_before_the_stakes_are_known()
    {
        client.Server.OnPlayerCommand("EGYPT.GET_INFO", static (_, _) => { });
        PearlsGame.Add(Host.Engine, usesBlindLayout: true);
        Host.Engine.Scenes.Load("Bird");
        Host.Advance(1);
        Host.Click("enter game");
        Host.Click("bets/trial");
        Host.Advance(1);
        SpinAndWait();
        Assert.StartsWith("00002710", Assert.Single(asked));
    }

    [Fact]
    public void Lines_count_when_they_are_saved()
    {
        Enter(behindBlind: true);
        Choose("none", "line 3", "cancel");
        Assert.Equal(20, Game.Stake.Lines.Count);
        Choose("odd", "save");
        Assert.Equal([0, 2, 4, 6, 8, 10, 12, 14, 16, 18], Game.Stake.Lines);
        Choose("none", "save");
        Host.Click("strip/spin");
        Host.Advance(2);
        Assert.Equal(("0", 0), (Text("total"), asked.Count));

        void Choose(params string[] presses)
        {
            Host.Click("strip/lines/choose");
            Host.Advance(0.3);
            foreach (string press in presses)
            {
                Host.Click("machine/lines/" + press);
            }

            Host.Advance(0.3);
        }
    }

    [Theory]
    [InlineData(9_999, 0)]
    [InlineData(10_000, 1)]
    [InlineData(3_000_000_000, 1)]
    [InlineData(0, 1, 2)]
    public void Who_cannot_pay_is_told_before_the_blind_falls(long gold, int spins, int free = 0)
    {
        waiting = (free, "0-1");
        Enter(behindBlind: true, 500);
        client.Session.UpdateBalance("chip", gold);
        Host.Click("strip/automatic");
        Host.Advance(1.5);
        Assert.Equal((spins, spins > 0), (asked.Count, Game.Turns.IsAutoplayOn));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_eggs_open_each_time_and_automatic_play_goes_on_after_them(bool behindBlind)
    {
        client.Server.OnPlayerCommand("REDBLACK.START", static (player, _) => player.Reply("REDBLACK.START", static reply => reply.WriteInt(0).WriteString("BLACK").WriteBool(false)));
        Enter(behindBlind);
        play = win with { Bonus = 5 };
        Host.Click("strip/automatic");
        for (int round = 1; round <= 2; round++)
        {
            Host.Until(() => Host.Root.Find("egg1/egg") != null, what: "the eggs");
            Assert.Equal(round, asked.Count);
            Host.Advance(0.5);
            Host.Click("egg1/egg");
            Host.Until(() => Host.Root.Find("egg1/egg") == null, what: "the machine");
        }

        Host.Advance(3.5);
        Assert.Equal(3, asked.Count);
    }

    /// <summary>In the rooms the eggs come without a line too.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Only_a_line_leads_to_the_eggs(bool behindBlind)
    {
        Enter(behindBlind);
        play = loss with { Bonus = 5 };
        Host.Click("strip/spin");
        Host.Advance(7);
        Assert.Equal(behindBlind, Host.Root.Find("egg1/egg") != null);
    }

    [Fact]
    public void The_guide_leads_to_the_eggs_and_the_dragon_is_glad()
    {
        Enter(behindBlind: false);
        Host.Click("guide button");
        Host.Advance(0.5);
        Host.Click("guide/window/eggs");
        Host.Advance(0.5);
        Assert.Equal((false, true, 3), (Host.Find("bird/guide").Active, Host.Find("bird/eggs").Active, Host.Find("eggs/window/brings").Children.Count));
        Assert.Equal("pearls/dragon-head-glad", Host.Find("dragon/head").Get<Picture>().Name);
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Assert.False(Host.Find("bird/eggs").Active);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_eggs_are_explained_though_the_server_does_not_say_what_brings_them(bool tellsOfStakesAlone)
    {
        client.Server.OnPlayerCommand("EGYPT.GET_INFO", (player, _) => player.Reply("EGYPT.GET_INFO", reply =>
        {
            reply.WriteByte(1).WriteInt(1_000);
            if (!tellsOfStakesAlone)
            {
                reply.WriteByte(1).WriteByte(12).WriteByte(3).WriteString("Đỏ Đen x10");
            }
        }));
        Enter(behindBlind: false);
        Host.Click("guide button");
        Host.Advance(0.5);
        Host.Click("guide/window/eggs");
        Host.Advance(0.5);
        Assert.Equal(3, Host.Find("eggs/window").FindAll<Picture>().Count(static picture => picture.Node.Name == "egg"));
    }

    [Fact]
    public void Reels_that_stop_stir_the_water_and_the_dragon_leans_over_to_the_last_one()
    {
        Enter(behindBlind: false);
        Host.Click("strip/spin");
        Host.Until(() => Host.Find("rings/ring").Zoom > 1.1f, limit: 3, what: "the rings on the water");
        Host.Until(() => Host.Find("dragon/head").Rotation > 3, limit: 3, what: "the dragon's look");
        Host.Until(() => !Game.Turns.IsBusy);
        Host.Advance(0.5);
        Assert.Equal(0, Host.Find("dragon/head").Rotation, 0.1f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void The_dragon_dives_for_a_jackpot_and_comes_back_with_the_next_spin(int free)
    {
        Enter(behindBlind: false);
        play = win with { Jackpot = true, Won = 35_208_400, Free = free };
        Host.Click("strip/automatic");
        Host.Advance(6);
        Assert.True(Host.Find("bird/dragon").DrawOffset.Y < -100);
        Assert.Equal("35,208,400", Host.Root.FindAll<WinBoard>().Single().Node.Get<Label>("sum").Text);
        Host.Until(() => !Game.Turns.IsBusy);
        Host.Advance(3);
        Assert.Equal((1, false), (asked.Count, Game.Turns.IsAutoplayOn));
        play = loss;
        SpinAndWait();
        Assert.Empty(Host.Root.FindAll<WinBoard>());
        Assert.Equal(0, Host.Find("bird/dragon").DrawOffset.Y, 0.1f);
    }
}

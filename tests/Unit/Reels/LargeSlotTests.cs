using Korval.Common;
using Korval.Games.Pearls;
using Korval.Reels;

namespace Korval.Tests.Reels;

/// <summary>What all large slots do alike; the server draws what a test wants.</summary>
public sealed class LargeSlotTests : IDisposable
{
    private static readonly SlotPlay win = new(5, 8, 3, 2, 1, 8, 7, 4, 8, 3, 9, 8, 6, 2, 5) { Won = 500, Lines = [(17, 8, 4)] };

    private readonly TestClient client = TestClient.Whole();
    private SlotPlay play = win;
    private int spins;
    private string id = "";

    private TestHost Host => client.Host;
    private SlotGame Game => Host.Find(id).Get<SlotGame>();

    public void Dispose() => client.Dispose();

    /// <param name="slot">"fish", "chest", "bird", or "blind" for the other layout of the last.</param>
    private void Enter(string slot)
    {
        (id, string command) = slot switch { "fish" => (slot, "69C"), "chest" => (slot, "RIDERIR"), _ => ("bird", "EGYPT") };
        client.LogIn();
        Host.Engine.Preferences.Set("needGuide", 2);
        client.Server.OnPlayerCommand(command + ".START", (player, _) =>
        {
            spins++;
            play.Answer(player, command + ".START");
        });
        PearlsGame.Add(Host.Engine, slot == "blind");
        Host.Engine.Scenes.Load(char.ToUpperInvariant(id[0]) + id[1..]);
        Host.Until(() => Host.Root.Find($"{id}/bets/bet 100") != null, what: "the stakes");
        Host.Advance(0.3);
        Host.Click("enter game");
        Host.Click($"{id}/bets/bet 100");
        Host.Advance(1);
    }

    private void Spin(SlotPlay drawn)
    {
        play = drawn;
        Host.Click(id + "/strip/spin");
        Host.Until(() => !Game.Turns.IsBusy, limit: 30);
    }

    private bool IsOut => Host.Engine.Scenes.CurrentName == "Lobby" || Host.Root.Find("bird/bets") is { Active: true };

    [Theory]
    [InlineData("fish")]
    [InlineData("chest")]
    [InlineData("bird")]
    [InlineData("blind")]
    public void Automatic_play_keeps_nobody(string slot)
    {
        Enter(slot);
        Host.Click(id + "/strip/automatic");
        Host.Until(() => spins == 2, limit: 12, what: "the second spin");
        Host.PressKey(Key.Escape);
        Host.Until(() => IsOut, limit: 6, what: "the way out");
        Host.Advance(4);
        Assert.Equal(2, spins);
    }

    [Theory]
    [InlineData("fish", "back")]
    [InlineData("fish", "back", false)]
    [InlineData("chest", "back")]
    [InlineData("bird", "recharge")]
    [InlineData("blind", "back")]
    public void A_bonus_is_played_before_he_goes(string slot, string pressed, bool hasSeenIt = true)
    {
        Enter(slot);
        play = win with { Bonus = 2, Free = 1 };
        Host.Click(id + "/strip/spin");
        if (hasSeenIt)
        {
            Host.Until(() => spins == 1 && Game.Reels.IsStopped);
            Host.Advance(1);
        }

        Host.Click($"{id}/top/corner/{pressed}");
        Node? bonus = null;
        Host.Until(() => (bonus = Host.Root.Find(id)?.Children.LastOrDefault(static part => part.Name is "balls" or "xbox" or "redblack")) != null, limit: 8, what: "the bonus");
        Host.Advance(0.5);
        bonus!.Active = false; // it is over
        bool isToldAgain = false; // he has read in the bonus what it was
        Host.Until(() =>
        {
            isToldAgain |= Host.Root.Find(id + "/bonus total") is { Active: true };
            return pressed == "back" ? IsOut : !Host.Engine.Panes.IsVisible(Host.Find(id));
        }, limit: 3, what: "the way out");
        Assert.False(isToldAgain);
    }

    /// <summary>A great win has its board, and a bonus covers the machine: the news come when they can be read.</summary>
    [Theory]
    [InlineData("a win", "machine/sum/title")]
    [InlineData("a big win", "big win/board/besides")]
    [InlineData("a jackpot", "big win/board/besides")]
    [InlineData("a bonus", "bonus total/besides")]
    [InlineData("a big win with a bonus", "bonus total/besides")]
    public void Free_spins_and_their_worth_are_always_told(string what, string place)
    {
        Enter("chest");
        SlotPlay great = win with { Big = what.Contains("big"), Jackpot = what == "a jackpot", Bonus = what.Contains("bonus") ? 2 : 0 };
        client.Server.OnPlayerCommand("XBOX.START", static (player, _) => player.Reply("XBOX.START", static reply => reply.WriteInt(40)));
        play = great with { Free = 1 };
        Assert.Equal("+1 lượt miễn phí", Read());
        play = great;
        Assert.Equal(what.Contains("bonus") ? "Tổng thưởng +540" : "Tổng thưởng +500", Read());

        string Read()
        {
            Host.Until(() => !Game.Turns.IsBusy);
            Host.Advance(great.Bonus > 0 ? 2.5 : 0); // the last sum counts up
            Host.Click("chest/strip/spin");
            Host.Advance(0.2); // the last news fade
            if (great.Bonus > 0)
            {
                Host.Until(() => Host.Root.Find("stone4/closed") != null, what: "the mine");
                Host.Advance(0.5);
                Host.Click("stone4/closed");
            }

            string? read = null;
            Host.Until(() => (read = Host.Root.FindAll<Label>().FirstOrDefault(label => label.Node.Path.EndsWith(place) && label.Text.Contains(' '))?.Text) != null, limit: 12, what: "the news");
            Host.Frame();
            Assert.True(what != "a win" || Host.Find("machine/sum").DrawOffset == default, "The news have dropped behind the strip.");
            return read!;
        }
    }

    /// <summary>What the byte for new free spins counts differs from server to server.</summary>
    [Fact]
    public void New_free_spins_are_reckoned_from_what_is_left_and_the_unknown_is_not_guessed()
    {
        Enter("fish");
        List<string> told = [];
        foreach (int left in new[] { 3, 2, 4 })
        {
            Spin(win with { Won = 0, Free = left, FreeWon = 7 });
            told.Add(Host.Find("machine/sum") is { Active: true } sum ? sum.Get<Label>("title").Text : "");
            Host.Advance(2);
        }

        Assert.Equal(["", "", "+3 lượt miễn phí"], told);
    }

    [Theory]
    [InlineData("bird", 0, 300)]
    [InlineData("bird", 2, 0)]
    [InlineData("chest", 2, 0)]
    public void With_free_spins_left_he_can_go_on_though_a_great_win_is_celebrated(string slot, int free, int frames)
    {
        Enter(slot);
        play = win with { Big = true, Won = 900_000, Free = free };
        Host.Click(slot + "/strip/spin");
        Host.Until(() => Host.Root.FindAll<WinBoard>().Any(), what: "the great win");
        int waited = 0;
        while (Game.Turns.IsBusy)
        {
            Host.Frame();
            waited++;
        }

        Assert.InRange(waited, frames - 2, frames + 2);
    }

    [Theory]
    [InlineData(0.08)]
    [InlineData(0.2)]
    [InlineData(0.3)]
    public void The_second_half_of_a_double_press_pays_for_no_spin(double apart)
    {
        Enter("fish");
        for (int tenths = 1; tenths < 40; tenths++)
        {
            Host.Click("fish/strip/spin");
            Host.Advance(tenths / 10.0);
            Host.Click("fish/strip/spin"); // ends the spin or its count, or begins the next
            Host.Advance(apart);
            int before = spins;
            Host.Click("fish/strip/spin");
            Host.Advance(0.1);
            Assert.Equal((tenths, before), (tenths, spins));
            Host.Until(() => !Game.Turns.IsBusy);
            Host.Advance(1.2);
        }
    }

    [Theory]
    [InlineData(0.2)]
    [InlineData(0.3)]
    [InlineData(0.4)]
    [InlineData(0.5)]
    public void Who_taps_along_gets_on(double pause)
    {
        Enter("fish");
        play = win with { Lines = [], Won = 0 };
        System.Numerics.Vector2 at = TestHost.MiddleOf(Host.Find("fish/strip/spin"));
        for (double end = Host.Now + 30; Host.Now < end;)
        {
            Host.ClickAt(at);
            Host.Advance(pause - 2 * TestHost.FrameTime);
        }

        Assert.InRange(spins, 18, 30);
    }

    [Theory]
    [InlineData("fish")]
    [InlineData("chest")]
    public void A_press_that_outlasts_a_spin_pays_for_no_other_one_nor_does_its_second_half(string slot)
    {
        Enter(slot);
        Host.Click(slot + "/strip/spin");
        Host.Advance(0.7);
        System.Numerics.Vector2 at = Host.Engine.Input.Mouse.Position;
        Host.Engine.Input.Press(at);
        Host.Until(() => !Game.Turns.IsBusy);
        Host.Advance(0.1);
        Host.Engine.Input.Release(at);
        Host.Advance(0.2);
        Host.ClickAt(at);
        Host.Advance(0.8);
        Assert.Equal(1, spins);
        Host.ClickAt(at);
        Host.Advance(0.8);
        Assert.Equal(2, spins);
    }

    [Theory]
    [InlineData("fish", "spin")]
    [InlineData("fish", "automatic")]
    [InlineData("bird", "spin")]
    [InlineData("chest", "spin")]
    [InlineData("blind", "spin")]
    public void Nobody_spins_his_jackpot_away_before_he_has_read_it(string slot, string pressed)
    {
        Enter(slot);
        play = win with { Jackpot = true, Won = 35_208_400 };
        Host.Click(id + "/strip/spin");
        Host.Until(() => Host.Root.FindAll<WinBoard>().Any(), what: "the jackpot");
        Host.Advance(0.6);
        for (int i = 0; i < 2; i++)
        {
            Host.Click($"{id}/strip/{pressed}"); // a quick hand presses twice
            Host.Advance(0.1);
        }

        Assert.Equal((1, "35,208,400"), (spins, Host.Root.FindAll<WinBoard>().Single().Node.Get<Label>("sum").Text));
        Host.Advance(0.3);
        Host.Click($"{id}/strip/{pressed}");
        Host.Until(() => spins == 2, limit: 1.5, what: "the next spin");
    }

    [Theory]
    [InlineData("fish", "strip/bet/open")]
    [InlineData("fish", "strip/bet/more")]
    [InlineData("fish", "strip/lines/open")]
    [InlineData("bird", "strip/bet/open")]
    [InlineData("chest", "trial/switch")]
    [InlineData("chest", "marks/mark 1")]
    public void A_press_elsewhere_ends_the_count_of_a_jackpot_and_does_not_swallow_it(string slot, string pressed)
    {
        Enter(slot);
        play = win with { Jackpot = true, Won = 35_208_400, Free = slot == "fish" ? 0 : 1 };
        Host.Click(id + "/strip/spin");
        Host.Until(() => Host.Root.FindAll<WinBoard>().Any() && !Game.Turns.IsBusy, what: "the jackpot");
        Host.Advance(0.3);
        Host.Click(pressed);
        Host.Advance(0.6);
        Assert.Equal("35,208,400", Host.Find(id + "/strip/won/amount").Get<Label>().Text);
        Host.Click(pressed); // he knows it now
        Host.Until(() => !Host.Root.FindAll<WinBoard>().Any() || Host.Root.Find(id + "/bets") is { Active: true }, limit: 1, what: "what he has pressed");
    }

    [Theory]
    [InlineData("fish")]
    [InlineData("bird")]
    [InlineData("chest")]
    [InlineData("blind")]
    [InlineData("fish", true)]
    public void Who_has_asked_to_go_reads_his_jackpot_first(string slot, bool whileItCounts = false)
    {
        Enter(slot);
        play = win with { Jackpot = true, Won = 35_208_400 };
        Host.Click(id + "/strip/spin");
        Host.Until(() => whileItCounts ? Host.Root.FindAll<WinBoard>().Any() : spins == 1);
        Host.PressKey(Key.Escape);
        double read = 0;
        Host.Until(() =>
        {
            read += Host.Root.FindAll<WinBoard>().SingleOrDefault()?.Node.Get<Label>("sum").Text == "35,208,400" ? TestHost.FrameTime : 0;
            return IsOut;
        }, limit: 12, what: "the way out");
        Assert.InRange(read, 0.9, 6);
    }

    [Theory]
    [InlineData("bet")]
    [InlineData("lines")]
    public void Who_has_asked_to_go_and_then_chooses_a_stake_stays(string chosen)
    {
        Enter("fish");
        play = win with { Jackpot = true, Won = 35_208_400 };
        Host.Click(id + "/strip/spin");
        Host.Until(() => spins == 1);
        Host.PressKey(Key.Escape);
        Host.Until(() => !Game.Turns.IsBusy);
        Host.Advance(0.1);
        Host.Click($"{id}/strip/{chosen}/open");
        Host.Advance(8);
        Assert.False(IsOut);
    }

    [Theory]
    [InlineData("fish")]
    [InlineData("bird")]
    public void A_bonus_lets_him_read_a_great_win_first(string slot)
    {
        Enter(slot);
        play = win with { Big = true, Won = 900_000, Bonus = 2 };
        Host.Click(id + "/strip/spin");
        double read = 0;
        Host.Until(() =>
        {
            read += Host.Root.FindAll<WinBoard>().SingleOrDefault()?.Node.Get<Label>("sum").Text == "900,000" ? TestHost.FrameTime : 0;
            return Host.Find(id).Children[^1].Name is "balls" or "redblack";
        }, limit: 12, what: "the bonus");
        Assert.InRange(read, 0.9, 1.5);
    }

    [Fact]
    public void What_a_slot_asks_aside_is_refused_aloud_once()
    {
        client.Server.Options.ShouldRefuse = static command => command is "HONOUR" or "MINIGAME.GET_POT_ALL";
        client.LogIn();
        Host.Advance(1);
        Host.PressKey(Key.Escape); // the message box in the lobby
        Host.Advance(1);
        Enter("chest");
        Spin(win);
        Assert.Equal(1, spins);
    }

    [Fact]
    public void A_press_on_the_board_of_a_great_win_does_not_reach_the_marks_below_it()
    {
        Enter("chest");
        Spin(win with { Big = true });
        Node board = Host.Find("chest/big win/board");
        Host.Click(board);
        Assert.True(board.Visibility > 0);
        Host.Click("chest/history button"); // beside it all can be used
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_guide_that_was_put_off_comes_in_no_other_slot(bool isCutOff)
    {
        client.LogIn();
        Host.Engine.Scenes.Load("Fish");
        Host.Until(() => Host.Root.Find("fish/bets/bet 100") != null);
        Host.Advance(0.3);
        Host.Click("enter game");
        Host.Until(() => Host.Root.Find("first guide/later") is { ActiveInTree: true });
        Host.Click("first guide/later");
        if (isCutOff)
        {
            Host.Engine.Get<IAppReset>().ResetApp();
            Host.Advance(2);
            client.LogIn();
        }

        Host.Engine.Scenes.Load("Chest");
        Host.Until(() => Host.Root.Find("chest/bets/bet 100") != null);
        Host.Advance(0.3);
        Host.Click("enter game");
        Host.Advance(1);
        Assert.Null(Host.Root.Find("first guide"));
    }

    [Fact]
    public void The_stakes_are_those_that_the_server_offers_now()
    {
        Enter("fish");
        HearOfOtherStakes("69C");
        ChooseStake("bet 800");
        Assert.Equal(800, Game.Stake.Bet);
    }

    [Theory]
    [InlineData("fish", "69C")]
    [InlineData("chest", "RIDERIR")]
    public void With_other_stakes_nothing_plays_on_by_itself_and_free_spins_keep_theirs(string slot, string command)
    {
        Enter(slot);
        play = win with { Free = 5 };
        Host.Click(slot + "/strip/automatic");
        Host.Until(() => spins == 1);
        HearOfOtherStakes(command);
        Host.Advance(8);
        Assert.Equal((1, 200), (spins, Game.Stake.Bet));
        Assert.NotEqual(200, Game.Stake.FreeSpins?.Bet);
    }

    // The guide asks for them.
    private void HearOfOtherStakes(string command)
    {
        client.Server.OnPlayerCommand(command + ".GET_INFO", (player, _) => player.Reply(command + ".GET_INFO", static reply => reply.WriteList([200, 400, 800, 1_600], static (row, bet) => row.WriteInt(bet)).WriteByte(0)));
        Host.Click(id + "/guide button");
        Host.Advance(0.5);
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
    }

    private void ChooseStake(string tile)
    {
        Host.Click(id + "/strip/bet/open");
        Host.Advance(0.3);
        Host.Click($"{id}/bets/{tile}");
        Host.Advance(0.3);
    }

    [Theory]
    [InlineData("fish")]
    [InlineData("chest")]
    [InlineData("bird")]
    public void Another_stake_forgets_the_last_win_and_trial_play_keeps_the_lines(string slot)
    {
        Enter(slot);
        Game.Stake.SelectLines([3, 7]);
        Spin(win);
        Host.Advance(1);
        Label won = Host.Find(slot + "/strip/won/amount").Get<Label>();
        Assert.Equal("500", won.Text);
        ChooseStake("trial");
        Assert.Equal("0", won.Text);
        ChooseStake("bet 1000");
        Assert.Equal([3, 7], Game.Stake.Lines);

        Game.Stake.SelectLines([]);
        ChooseStake("trial"); // where none can be chosen
        Spin(win with { Trial = true });
        Assert.Equal(2, spins);
    }

    [Theory]
    [InlineData("fish")]
    [InlineData("chest")]
    [InlineData("bird")]
    public void Free_spins_won_in_trial_play_are_shown_and_end_with_it(string slot)
    {
        Enter(slot);
        Spin(win with { Free = 5 });
        ChooseStake("trial");
        Assert.Null(Game.Stake.FreeSpins);
        Spin(win with { Trial = true, Free = 3 });
        Assert.Contains(Host.Find(slot).FindAll<Label>(), static label => label.Node.Name == "number" && label.Text == "3" && label.Node.FindUpwards<LineMarks>() == null);
        Spin(win with { Trial = true, Free = 2 });
        Assert.Equal((2, "Chơi thử"), (Game.Stake.FreeSpins!.Remaining, Host.Find(slot + "/strip/total").Get<Label>().Text));
        client.Server.OnPlayerCommand((slot == "chest" ? "RIDERIR" : "EGYPT") + ".GET_INFO_DETAIL", (player, _) => player.Reply((slot == "chest" ? "RIDERIR" : "EGYPT") + ".GET_INFO_DETAIL", static reply => reply.WriteInt(5).WriteInt(0).WriteString("0-1").WriteInt(100)));
        ChooseStake("bet 100");
        Assert.Equal(5, Game.Stake.FreeSpins!.Remaining);
    }

    [Theory]
    [InlineData("chest")]
    [InlineData("bird")]
    public void With_the_stakes_their_jackpots_run_in(string slot)
    {
        Enter(slot);
        Host.Click(slot + "/strip/bet/open");
        Host.Advance(0.3);
        long pot = Host.Engine.Get<Jackpots>().GetAmount(Game.Key, 100);
        Assert.InRange(Shown(), 1, pot * 3 / 4);
        Host.Advance(1);
        Assert.InRange(Shown(), pot, pot + pot / 10);

        long Shown() => long.Parse(Host.Find("bets/bet 100/pot/amount").Get<Label>().Text.Replace(",", ""));
    }

    [Theory]
    [InlineData("back")]
    [InlineData("strip/bet/choose")]
    public void The_next_room_has_seen_nothing_of_a_win(string pressed)
    {
        Enter("blind");
        Spin(win with { Jackpot = true });
        Host.Click("bird/" + pressed);
        Host.Advance(0.4);
        Host.Click("tiles/bet 1000");
        Host.Advance(1.5);
        Assert.Empty(Host.Root.FindAll<WinBoard>());
        Assert.Equal("0", Host.Find("bird/strip/won/amount").Get<Label>().Text);
        Assert.Equal(0, Host.Find("bird/dragon").DrawOffset.Y, 0.1f);
    }

    [Theory]
    [InlineData("fish")]
    [InlineData("chest")]
    [InlineData("bird")]
    [InlineData("blind")]
    public void A_free_spin_that_is_never_answered_is_not_promised_once_more(string slot)
    {
        Enter(slot);
        Spin(win with { Free = 2 });
        Assert.Equal("Miễn phí", Total());
        client.Server.OnPlayerCommand(slot switch { "fish" => "69C.START", "chest" => "RIDERIR.START", _ => "EGYPT.START" }, (_, _) => spins++);
        foreach (string next in (string[])["Miễn phí", "2,000"])
        {
            int before = spins;
            Host.Advance(1);
            Host.Click(id + "/strip/spin");
            Host.Until(() => spins > before && !Game.Turns.IsBusy, limit: 70);
            Assert.Equal(next, Total());
            Host.Advance(1);
            Host.PressKey(Key.Escape); // he has read that no answer came
        }

        string Total() => Host.Find(id + "/strip/total").Get<Label>().Text;
    }
}

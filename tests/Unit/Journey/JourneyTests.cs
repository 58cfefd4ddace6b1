using Korval.Common;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.Journey;

/// <summary>The screen of the journey slot; the server answers with what a test wants.</summary>
public sealed class JourneyTests : IDisposable
{
    private static readonly SlotPlay loss = new(5, 8, 3, 2, 1, 8, 7, 4, 8, 3, 9, 8, 6, 2, 5), win = loss with { Won = 500_000, Lines = [(17, 8, 4)] };

    private readonly TestClient client = TestClient.Whole();
    private readonly List<byte[]> asked = [];
    private SlotPlay? answer = loss;
    private bool isSlow;

    public JourneyTests()
    {
        client.LogIn();
        Host.Engine.Preferences.Set("needGuide", 2);
        client.Server.OnPlayerCommand("69C.START", (player, request) =>
        {
            asked.Add(Enumerable.Range(0, request.RemainingBytes).Select(_ => (byte)request.ReadByte()).ToArray());
            SlotPlay drawn = answer ?? throw new RefusedException("Hệ thống đang bận.");
            if (isSlow)
            {
                client.Server.Clock.After(0.5, () => drawn.Answer(player, "69C.START"));
            }
            else
            {
                drawn.Answer(player, "69C.START");
            }
        });
        Enter();
    }

    private void Enter(int bet = 100)
    {
        Host.Engine.Scenes.Load("Fish");
        Host.Until(() => Host.Root.Find($"fish/bets/bet {bet}") != null, what: "the stakes");
        Host.Advance(0.3);
        if (Host.Find("enter game").Active) // the first time
        {
            Host.Click("enter game");
        }

        Host.Click($"fish/bets/bet {bet}");
        Host.Advance(0.3);
    }

    private TestHost Host => client.Host;
    private SlotGame Game => Host.Find("fish").Get<SlotGame>();
    private Button Button(string path) => Host.Find("fish/strip/" + path).Get<Button>();
    private string Text(string path) => Host.Find("fish/strip/" + path).Get<Label>().Text;
    private bool CanSpin => !Game.Turns.IsBusy && !Button("spin").LooksDisabled;

    public void Dispose() => client.Dispose();

    /// <summary>Whatever the order of its prizes, and however many there are.</summary>
    [Fact]
    public void The_guide_says_what_brings_the_jackpot_and_every_prize()
    {
        (int Symbol, int Count, string Text)[] prizes = [(9, 2, "x 10"), (9, 3, "x 50"), (9, 4, "x 500"), (9, 5, "Nổ hũ"), (8, 2, "x 2"), (8, 3, "x 5"), (8, 4, "x 20"), (8, 5, "x 100")];
        client.Server.OnPlayerCommand("69C.GET_INFO", (player, _) => player.Reply("69C.GET_INFO", reply => reply
            .WriteByte(1).WriteInt(100).WriteList(prizes, static (row, prize) => row.WriteByte(prize.Symbol).WriteByte(prize.Count).WriteString(prize.Text))));
        Host.Click("fish/guide button");
        Host.Advance(0.5);
        Node guide = Host.Find("fish/guide/window");
        Assert.Equal("5 = Nổ hũ", guide.Get<Label>("jackpot/first").PlainText);
        Assert.Equal("2 = x 10\n3 = x 50\n4 = x 500", guide.Get<Label>("jackpot/further").PlainText);
        Assert.Equal("2 = x 2\n3 = x 5\n4 = x 20\n5 = x 100", guide.Get<Label>("symbols/row/symbol/prizes").PlainText);
    }

    // ---- what is asked

    [Fact]
    public void A_spin_sends_the_stake_and_the_lines_and_trial_play_says_so()
    {
        const string Key = "\0\x7\0r\0o\0z\0o\0r\0e\0z\x1";
        Host.Click("fish/strip/spin");
        Host.Click("fish/strip/spin"); // a second press sends nothing
        Host.Advance(4);
        Assert.Equal([.. new byte[] { 0, 0, 0, 100, 20 }, .. Enumerable.Range(0, 20).Select(static line => (byte)line), 0, .. Key.Select(static letter => (byte)letter)], Assert.Single(asked));

        Host.Click("fish/strip/lines/open");
        Host.Advance(0.3);
        Host.Click("machine/lines/none");
        Host.Click("machine/lines/line 3");
        Host.Click("machine/lines/done");
        Host.Advance(0.5);
        Assert.Equal("100", Text("total"));
        Host.Click("fish/strip/spin");
        Host.Advance(4);
        Assert.Equal([0, 0, 0, 100, 1, 2, 0], asked[^1][..7]);

        Host.Click("fish/strip/bet/open");
        Host.Advance(0.3);
        Host.Click("fish/bets/trial");
        Host.Advance(0.3);
        Assert.Equal(("Chơi thử", false), (Text("total"), Button("automatic").Usable));
        answer = loss with { Trial = true };
        Host.Click("fish/strip/spin");
        Host.Advance(4);
        Assert.Equal([0, 0, 0x27, 0x10, 1, 2, 1], asked[^1][..7]);
    }

    [Fact]
    public void Without_a_line_nothing_is_played()
    {
        Game.Stake.SelectLines([]);
        Host.Click("fish/strip/spin");
        Host.Click("fish/strip/automatic");
        Host.Advance(3);
        Assert.Equal((0, false), (asked.Count, Game.Turns.IsAutoplayOn));
    }

    [Fact]
    public void Refused_stakes_can_be_asked_for_again_and_nothing_is_played_without_them()
    {
        client.Server.Options.ShouldRefuse = static command => command == "69C.GET_INFO";
        Host.Engine.Scenes.Load("Fish");
        Host.Advance(1);
        Host.PressKey(Key.Escape); // the message box
        Host.Advance(0.5);
        Host.ClickAt(new(10, 10)); // beside the stakes
        Host.Advance(0.5);
        client.Server.Options.ShouldRefuse = null;
        Host.Click("fish/strip/spin");
        Host.Until(() => Host.Root.Find("fish/bets/bet 500") != null);
        Assert.Empty(asked);
    }

    // ---- what is shown

    [Theory]
    [InlineData("loss", 0.0)]
    [InlineData("win", 1.05)]
    [InlineData("big win", 0.5)]
    [InlineData("jackpot", 0.5)]
    [InlineData("free spins", 0.0)]
    [InlineData("a big win with free spins", 0.0)]
    public void The_controls_come_back_in_time(string what, double after)
    {
        answer = what switch
        {
            "loss" => loss,
            "win" => win,
            "big win" => win with { Big = true },
            "jackpot" => win with { Big = true, Jackpot = true },
            _ => win with { Free = 5, Big = what.Contains("big") },
        };
        Host.Click("fish/strip/spin");
        Host.Until(() => Game.Reels.IsStopped);
        double rested = Host.Now;
        Host.Until(() => CanSpin);
        Assert.InRange(Host.Now - rested, after, after + 0.1);
    }

    [Fact]
    public void A_press_stops_the_reels_and_another_one_ends_the_show()
    {
        answer = win;
        Host.Click("fish/strip/spin");
        Host.Advance(0.3);
        for (int press = 0; press < 3; press++)
        {
            Host.Click("fish/strip/spin");
        }

        Host.Until(() => Host.Find("machine/sum").Active, limit: 0.7, what: "the sum");
        Host.Click("fish/strip/spin");
        Host.Frame();
        Assert.False(Game.Turns.IsBusy);
        Assert.Single(asked);
    }

    [Fact]
    public void A_line_lights_its_winning_symbols_and_odd_entries_cost_only_themselves()
    {
        answer = win with { Lines = [(17, 1, 3), (17, 8, 4), (90, 3, 3)], Symbols = [.. loss.Symbols[..13], 77] };
        Host.Click("fish/strip/spin");
        Host.Until(() => CanSpin);
        Assert.Equal([1, 5, 8, 11], Enumerable.Range(0, 15).Where(cell => Game.Reels.FindWinningSymbol(cell) != null));
        Host.Advance(0.5);
        Assert.Equal("500,000", Text("won/amount"));
        Host.Click("fish/strip/spin");
        Assert.Equal("0", Text("won/amount"));
    }

    [Fact]
    public void A_refused_spin_gives_everything_back_and_ends_the_automatic_play()
    {
        IReadOnlyList<int> before = Game.Reels.Symbols;
        answer = null;
        Host.Click("fish/strip/automatic");
        Host.Advance(3);
        Assert.Equal((1, true, false), (asked.Count, CanSpin, Game.Turns.IsAutoplayOn));
        Assert.Equal(before, Game.Reels.Symbols);
        Host.PressKey(Key.Escape); // the message box
        Host.Advance(0.3);
        Host.PressKey(Key.Escape);
        Host.Until(() => Host.Engine.Scenes.CurrentName == "Lobby");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Free_spins_keep_their_stake_also_when_he_comes_back(bool leavesBeforeTheAnswer)
    {
        answer = win with { Free = 3 };
        Host.Click("fish/strip/spin");
        Host.Until(() => CanSpin);
        Assert.Equal(("Miễn phí", false, false), (Text("total"), Button("bet/more").Usable, Button("lines/open").Usable));
        Host.Click("fish/strip/bet/open");
        Host.Advance(0.3);
        Host.Click("fish/bets/trial");
        Host.Advance(0.3);
        Assert.Equal(("Chơi thử", false), (Text("total"), Host.Root.FindAll<Label>().Any(static label => label.Text.Contains("miễn phí ở mức"))));
        Host.Click("fish/strip/bet/open"); // there is one number of them, whatever he chooses
        Host.Advance(0.3);
        Host.Click("fish/bets/bet 500");
        Host.Advance(0.3);
        Assert.Equal(("100", "Miễn phí"), (Text("bet/number"), Text("total")));
        answer = null; // a refused one has not been played
        Host.Click("fish/strip/spin");
        Host.Advance(1);
        Host.PressKey(Key.Escape);
        Host.Advance(0.3);

        (answer, isSlow) = (win with { Free = 2 }, leavesBeforeTheAnswer);
        Host.Click("fish/strip/spin"); // and away in the middle of it
        Host.Advance(0.2);
        isSlow = false;
        Host.Engine.Scenes.Load("Lobby");
        Host.Advance(3);
        Enter(1000);
        Assert.Equal(("Miễn phí", 2), (Text("total"), Game.Stake.FreeSpins!.Remaining));
        answer = loss;
        Host.Click("fish/strip/spin");
        Host.Until(() => CanSpin);
        Assert.Equal([0, 0, 0, 100], asked[^1][..4]);
        Assert.Equal("20,000", Text("total"));
    }

    [Fact]
    public void Free_spins_last_through_a_cut_link_and_the_one_under_way_may_have_been_played()
    {
        answer = win with { Free = 3 };
        Host.Click("fish/strip/spin");
        Host.Until(() => CanSpin);
        isSlow = true;
        Host.Click("fish/strip/spin");
        Host.Until(() => asked.Count == 2);
        client.Cut();
        Host.Advance(2);
        Host.Engine.Get<IAppReset>().ResetApp();
        Host.Advance(1);
        client.LogIn();
        Enter(1000);
        Assert.Equal(("Miễn phí", 2), (Text("total"), Game.Stake.FreeSpins?.Remaining));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_the_news_of_a_season_the_next_choice_of_a_stake_begins_anew_and_a_bonus_is_played_first(bool hasBonus)
    {
        SlotGame before = Game;
        client.Link!.Session!.Push("GAME.EXIT", static note => note.WriteByte(0).WriteLong(0).WriteString("season"));
        Host.Advance(0.1);
        if (hasBonus)
        {
            answer = loss with { Bonus = 2 };
            Host.Click("fish/strip/spin");
            Host.Advance(0.5);
        }

        Host.Click("fish/strip/bet/open");
        if (hasBonus)
        {
            Host.Until(() => Balls != null, limit: 8, what: "the bonus");
            Balls!.Active = false; // it is over
        }

        Host.Advance(0.2);
        Assert.NotSame(before, Game);
    }

    // ---- the hunt for treasures

    private Node? Balls => Host.Root.Find("fish/balls");

    private void ServeBalls(Func<int, int> prize) => client.Server.OnPlayerCommand("DROPBALL.START", (player, _) => player.Reply("DROPBALL.START", reply => reply.WriteInt(prize(++drops)).WriteInt(0).WriteByte(0)));

    private int drops;

    [Fact]
    public void Balls_are_dropped_one_by_one_and_automatic_play_goes_on_after_them()
    {
        ServeBalls(static _ => 5_000);
        answer = loss with { Bonus = 2 };
        Host.Click("fish/strip/automatic");
        Host.Until(() => Balls != null);
        answer = win with { Jackpot = true };
        Host.Advance(1);
        for (int ball = 1; ball <= 2; ball++)
        {
            Host.Click("balls/drop");
            Host.Advance(1);
            Host.Click("balls/drop"); // he does not wait for it to roll
            Host.Until(() => Host.Find("balls/plate").Active);
            Host.Advance(1.5);
            Assert.Equal($"{5_000 * ball:N0}", Host.Find("balls/won/amount").Get<Label>().Text);
        }

        Host.Until(() => Balls == null, limit: 8);
        Host.Until(() => asked.Count == 2, what: "the next automatic spin");
        Assert.Equal(2, drops);
    }

    [Fact]
    public void Who_does_not_want_to_see_the_ball_roll_can_say_so_before_a_slow_answer()
    {
        client.Server.OnPlayerCommand("DROPBALL.START", (player, _) => client.Server.Clock.After(2, () => player.Reply("DROPBALL.START", static reply => reply.WriteInt(5_000).WriteInt(0).WriteByte(0))));
        answer = loss with { Bonus = 1 };
        Host.Click("fish/strip/spin");
        Host.Until(() => Balls != null);
        Host.Advance(1);
        Host.Click("balls/drop");
        Host.Advance(1.5);
        Host.Click("balls/ring");
        Host.Until(() => Host.Find("balls/plate").Active, limit: 2);
    }

    [Fact]
    public void No_ball_is_dropped_before_the_cells_have_their_values()
    {
        client.Server.OnPlayerCommand("DROPBALL.GET_INFO", (player, _) => client.Server.Clock.After(1, () => player.Reply("DROPBALL.GET_INFO", static reply => reply.WriteByte(2).WriteInt(10).WriteInt(50))));
        ServeBalls(static _ => 5_000);
        answer = loss with { Bonus = 1 };
        Host.Click("fish/strip/spin");
        Host.Until(() => Balls != null);
        Host.Advance(0.5);
        Host.Click("balls/drop");
        Host.Advance(1);
        Assert.Equal(0, drops);
        Host.Click("balls/drop");
        Host.Until(() => Host.Find("balls/total").Active, limit: 40);
        Host.Advance(1);
        Assert.Equal("5,000", Host.Find("balls/total/gold").Get<Label>().Text);
    }

    [Fact]
    public void Who_does_nothing_has_his_balls_dropped_and_a_prize_that_no_cell_has_shows_nothing()
    {
        ServeBalls(static drop => drop == 1 ? 77 : 1_000);
        answer = loss with { Bonus = 2 };
        Host.Click("fish/strip/spin");
        Host.Until(() => Balls != null);
        double began = Host.Now;
        Host.Until(() => drops == 1, limit: 20);
        Assert.InRange(Host.Now - began, 17, 17.2);
        Host.Until(() => drops == 2, limit: 40);
        Host.Until(() => Host.Find("balls/total").Active, limit: 40);
        Host.Advance(1);
        Assert.Equal("1,000", Host.Find("balls/total/gold").Get<Label>().Text);
        Host.Until(() => CanSpin, limit: 7);
    }

    [Fact]
    public void Open_all_settles_it_and_a_server_that_only_refuses_keeps_nobody_there()
    {
        client.Server.OnPlayerCommand("DROPBALL.SHOWUP", static (player, _) => player.Reply("DROPBALL.SHOWUP", static reply => reply.WriteInt(12_345)));
        ServeBalls(static _ => throw new RefusedException("Hệ thống đang bận."));
        answer = loss with { Bonus = 3 };
        Host.Click("fish/strip/spin");
        Host.Until(() => Balls != null);
        Host.Advance(1);
        Host.Click("balls/open all");
        Host.Find("balls/drop").Get<Button>().Click(); // nothing is left to be dropped
        Host.Advance(2.5);
        Host.Click("balls/total"); // he has seen it
        Host.Until(() => CanSpin, limit: 1);
        Assert.Equal(0, drops);
        Host.Advance(0.5);

        Host.Click("fish/strip/spin"); // this one ends the count of what the balls have brought
        Host.Advance(0.8);
        Host.Click("fish/strip/spin");
        Host.Until(() => Balls != null);
        Host.Until(() =>
        {
            if (Host.Find("message").Active)
            {
                Host.PressKey(Key.Escape); // no ball falls behind it
            }

            return CanSpin;
        }, limit: 60);
        Assert.Equal(3, drops);
    }
}

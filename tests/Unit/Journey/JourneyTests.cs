/*
 * Drives the slot's user interface through simulated clicks and keys, with a test server that
 * answers from prepared data. The constructor logs in, installs the handler for spins and enters
 * the game with a bet of 100, so each test starts at a slot that is ready to spin. A test sets
 * nextSpin before it clicks, the handler records the request and answers with that spin, and the
 * test then moves the simulated time forward and looks at the screen or at the recorded bytes. The
 * bonus game has its own handler, which SetBallPrizes installs.
 */
using Korval.Common;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.Journey;

/// <summary>Tests the slot Tây du ký with prepared replies of the server.</summary>
public sealed class JourneyTests : IDisposable
{
    private static readonly ScriptedSpin losingSpin = new(5, 8, 3, 2, 1, 8, 7, 4, 8, 3, 9, 8, 6, 2, 5), winningSpin = losingSpin with { WinAmount = 500_000, WinningLines = [(17, 8, 4)] };

    private readonly TestClient client = TestClient.CreateFullClient();
    /// <summary>
    /// Holds the raw bytes of each spin request in order of arrival, including requests that are
    /// then refused.
    /// </summary>
    private readonly List<byte[]> requests = [];
    /// <summary>
    /// The handler reads this when a request arrives, so a test can replace it between two spins.
    /// Null makes the server refuse the spin.
    /// </summary>
    private ScriptedSpin? nextSpin = losingSpin;
    private bool repliesLate;

    /// <summary>
    /// xUnit creates a new instance for each test, so this setup runs every time. The handler has
    /// to be in place before a test clicks the spin button.
    /// </summary>
    public JourneyTests()
    {
        client.LogIn();
        Host.Engine.Preferences.Set("needGuide", 2);
        client.Server.OnPlayerCommand("69C.START", (player, request) =>
        {
            // The range takes the number of remaining bytes once, before the first read reduces
            // it, and ToArray performs the reads at once, while the request is being handled.
            requests.Add(Enumerable.Range(0, request.RemainingBytes).Select(_ => (byte)request.ReadByte()).ToArray());
            ScriptedSpin spin = nextSpin ?? throw new RefusedException("Hệ thống đang bận.");
            // Both the spin and the delay are settled when the request arrives. Changing nextSpin
            // or repliesLate afterwards does not affect a reply that is already scheduled.
            if (repliesLate)
            {
                client.Server.Clock.After(0.5, () => spin.SendReply(player, "69C.START"));
            }
            else
            {
                spin.SendReply(player, "69C.START");
            }
        });
        EnterGame();
    }

    /// <summary>
    /// Waits until the button of the wanted bet exists, because the list of bets is filled only
    /// after the server's reply. The short pauses let the windows settle before the next click.
    /// </summary>
    private void EnterGame(int bet = 100)
    {
        Host.Engine.Scenes.Load("Fish");
        Host.AdvanceUntil(() => Host.Root.Find($"fish/bets/bet {bet}") != null, conditionDescription: "the stakes");
        Host.Advance(0.3);
        if (Host.Find("enter game").Active) // this button is visible only at the first visit
        {
            Host.Click("enter game");
        }

        Host.Click($"fish/bets/bet {bet}");
        Host.Advance(0.3);
    }

    private TestHost Host => client.Host;
    /// <summary>
    /// Searches the scene on each access, so after a reload it returns the new game and not the one
    /// from the previous scene.
    /// </summary>
    private SlotGame Game => Host.Find("fish").Get<SlotGame>();
    private Button GetButton(string path) => Host.Find("fish/strip/" + path).Get<Button>();
    private string GetText(string path) => Host.Find("fish/strip/" + path).Get<Label>().Text;
    /// <summary>
    /// Requires both that the turn is over and that the button looks ready, so a test waiting for
    /// this also notices a button that stays greyed out.
    /// </summary>
    private bool CanSpin => !Game.Turns.IsBusy && !GetButton("spin").LooksDisabled;

    public void Dispose() => client.Dispose();

    /// <summary>The server can send any number of prizes, in any order.</summary>
    [Fact]
    public void The_guide_lists_all_prizes_sent_by_the_server()
    {
        (int Symbol, int Count, string Text)[] prizes = [(9, 2, "x 10"), (9, 3, "x 50"), (9, 4, "x 500"), (9, 5, "Nổ hũ"), (8, 2, "x 2"), (8, 3, "x 5"), (8, 4, "x 20"), (8, 5, "x 100")];
        // Symbol 9 fills the jackpot part of the guide, with its prize for five apart from the
        // smaller ones, and symbol 8 fills an ordinary row. The game has already been entered, so
        // this handler serves only requests sent from now on.
        client.Server.OnPlayerCommand("69C.GET_INFO", (player, _) => player.Reply("69C.GET_INFO", reply => reply
            .WriteByte(1).WriteInt(100).WriteList(prizes, static (row, prize) => row.WriteByte(prize.Symbol).WriteByte(prize.Count).WriteString(prize.Text))));
        Host.Click("fish/guide button");
        Host.Advance(0.5);
        Node guide = Host.Find("fish/guide/window");
        Assert.Equal("5 = Nổ hũ", guide.Get<Label>("jackpot/first").PlainText);
        Assert.Equal("2 = x 10\n3 = x 50\n4 = x 500", guide.Get<Label>("jackpot/further").PlainText);
        Assert.Equal("2 = x 2\n3 = x 5\n4 = x 20\n5 = x 100", guide.Get<Label>("symbols/row/symbol/prizes").PlainText);
    }

    // ---- requests

    [Fact]
    public void A_spin_request_contains_the_bet_and_the_selected_lines()
    {
        // The text is sent as a two-byte length of 7 and then two bytes for each letter, high byte
        // first. A single byte 1 ends the request.
        const string EncodedKey = "\0\x7\0r\0o\0z\0o\0r\0e\0z\x1";
        Host.Click("fish/strip/spin");
        Host.Click("fish/strip/spin"); // a second click sends nothing
        Host.Advance(4);
        // The layout is the bet as four bytes with the highest first, the number of lines, the
        // index of each line, the trial flag and the text. Assert.Single also proves that the
        // second click sent nothing.
        Assert.Equal([.. new byte[] { 0, 0, 0, 100, 20 }, .. Enumerable.Range(0, 20).Select(static line => (byte)line), 0, .. EncodedKey.Select(static character => (byte)character)], Assert.Single(requests));

        Host.Click("fish/strip/lines/open");
        Host.Advance(0.3);
        Host.Click("machine/lines/none");
        Host.Click("machine/lines/line 3");
        Host.Click("machine/lines/done");
        Host.Advance(0.5);
        Assert.Equal("100", GetText("total"));
        Host.Click("fish/strip/spin");
        Host.Advance(4);
        Assert.Equal([0, 0, 0, 100, 1, 2, 0], requests[^1][..7]);

        Host.Click("fish/strip/bet/open");
        Host.Advance(0.3);
        Host.Click("fish/bets/trial");
        Host.Advance(0.3);
        Assert.Equal(("Chơi thử", false), (GetText("total"), GetButton("automatic").Usable));
        nextSpin = losingSpin with { IsTrial = true };
        Host.Click("fish/strip/spin");
        Host.Advance(4);
        Assert.Equal([0, 0, 0x27, 0x10, 1, 2, 1], requests[^1][..7]);
    }

    [Fact]
    public void No_spin_starts_without_a_selected_line()
    {
        // The selection is emptied directly on the stake, without going through the window for
        // choosing lines.
        Game.Stake.SelectLines([]);
        Host.Click("fish/strip/spin");
        Host.Click("fish/strip/automatic");
        Host.Advance(3);
        Assert.Equal((0, false), (requests.Count, Game.Turns.IsAutoplayOn));
    }

    [Fact]
    public void The_spin_button_requests_the_bets_again_after_a_refusal()
    {
        // Without this reply the game has no bets to offer. The scene is loaded again because the
        // constructor has already entered the game with a valid list.
        client.Server.Options.ShouldRefuseCommand = static command => command == "69C.GET_INFO";
        Host.Engine.Scenes.Load("Fish");
        Host.Advance(1);
        Host.PressKey(Key.Escape); // closes the message box
        Host.Advance(0.5);
        Host.ClickAt(new(10, 10)); // a click outside the list of bets closes the list
        Host.Advance(0.5);
        client.Server.Options.ShouldRefuseCommand = null;
        Host.Click("fish/strip/spin");
        Host.AdvanceUntil(() => Host.Root.Find("fish/bets/bet 500") != null);
        // The click fetched the bets and did not count as a spin.
        Assert.Empty(requests);
    }

    // ---- results

    [Theory]
    [InlineData("loss", 0.0)]
    [InlineData("win", 1.05)]
    [InlineData("big win", 0.5)]
    [InlineData("jackpot", 0.5)]
    [InlineData("free spins", 0.0)]
    [InlineData("a big win with free spins", 0.0)]
    public void The_player_can_spin_again_soon_after_each_result(string outcome, double expectedSeconds)
    {
        // The last arm serves both cases with free spins. Only "a big win with free spins"
        // contains "big", so only that one gets a big win.
        nextSpin = outcome switch
        {
            "loss" => losingSpin,
            "win" => winningSpin,
            "big win" => winningSpin with { IsBigWin = true },
            "jackpot" => winningSpin with { IsBigWin = true, IsJackpot = true },
            _ => winningSpin with { RemainingFreeSpins = 5, IsBigWin = outcome.Contains("big") },
        };
        Host.Click("fish/strip/spin");
        Host.AdvanceUntil(() => Game.Reels.IsStopped);
        // The clock starts when the reels have stopped, so the length of their rotation does not
        // count towards the expected time.
        double stopTime = Host.Now;
        Host.AdvanceUntil(() => CanSpin);
        // The lower limit matters as well: after an ordinary win, the next spin must be possible
        // neither before 1.05 seconds nor later than 1.15 seconds.
        Assert.InRange(Host.Now - stopTime, expectedSeconds, expectedSeconds + 0.1);
    }

    [Fact]
    public void Clicks_on_the_spin_button_skip_the_animations()
    {
        nextSpin = winningSpin;
        Host.Click("fish/strip/spin");
        Host.Advance(0.3);
        // These clicks arrive while the turn is still running, so they hurry it along and send no
        // further request.
        for (int click = 0; click < 3; click++)
        {
            Host.Click("fish/strip/spin");
        }

        Host.AdvanceUntil(() => Host.Find("machine/sum").Active, maxSeconds: 0.7, conditionDescription: "the win amount");
        // One more click ends the display of the win within a single frame. It does not start a
        // spin, as the count of requests below confirms.
        Host.Click("fish/strip/spin");
        Host.RunFrame();
        Assert.False(Game.Turns.IsBusy);
        Assert.Single(requests);
    }

    [Fact]
    public void Only_valid_winning_lines_highlight_their_symbols()
    {
        nextSpin = winningSpin with { WinningLines = [(17, 1, 3), (17, 8, 4), (90, 3, 3)], Symbols = [.. losingSpin.Symbols[..13], 77] };
        Host.Click("fish/strip/spin");
        Host.AdvanceUntil(() => CanSpin);
        Assert.Equal([1, 5, 8, 11], Enumerable.Range(0, 15).Where(cell => Game.Reels.FindWinningSymbol(cell) != null));
        Host.Advance(0.5);
        Assert.Equal("500,000", GetText("won/amount"));
        // No time passes between this click and the check, so the amount of the old win must
        // disappear as soon as the new spin starts.
        Host.Click("fish/strip/spin");
        Assert.Equal("0", GetText("won/amount"));
    }

    [Fact]
    public void A_refused_spin_restores_the_symbols_and_ends_autoplay()
    {
        IReadOnlyList<int> previousSymbols = Game.Reels.Symbols;
        nextSpin = null;
        Host.Click("fish/strip/automatic");
        // Three seconds leave room for another automatic spin, so a single request shows that the
        // refusal really ended autoplay.
        Host.Advance(3);
        Assert.Equal((1, true, false), (requests.Count, CanSpin, Game.Turns.IsAutoplayOn));
        Assert.Equal(previousSymbols, Game.Reels.Symbols);
        Host.PressKey(Key.Escape); // closes the message box
        Host.Advance(0.3);
        Host.PressKey(Key.Escape);
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == "Lobby");
    }

    /// <summary>
    /// Free spins belong to the bet that won them, here 100 on all lines. The test tries to detach
    /// them by a trial game, another bet, a refusal, and leaving the scene during a spin.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Free_spins_keep_their_bet_when_the_player_returns(bool leavesBeforeReply)
    {
        nextSpin = winningSpin with { RemainingFreeSpins = 3 };
        Host.Click("fish/strip/spin");
        Host.AdvanceUntil(() => CanSpin);
        Assert.Equal(("Miễn phí", false, false), (GetText("total"), GetButton("bet/more").Usable, GetButton("lines/open").Usable));
        Host.Click("fish/strip/bet/open");
        Host.Advance(0.3);
        Host.Click("fish/bets/trial");
        Host.Advance(0.3);
        // The trial game sets the free spins aside without losing them: neither the total nor a
        // label mentions them until a real bet is chosen again.
        Assert.Equal(("Chơi thử", false), (GetText("total"), Host.Root.FindAll<Label>().Any(static label => label.Text.Contains("miễn phí ở mức"))));
        Host.Click("fish/strip/bet/open"); // selecting another bet does not change the bet of the free spins
        Host.Advance(0.3);
        Host.Click("fish/bets/bet 500");
        Host.Advance(0.3);
        Assert.Equal(("100", "Miễn phí"), (GetText("bet/number"), GetText("total")));
        nextSpin = null; // a refused spin does not use up a free spin
        Host.Click("fish/strip/spin");
        Host.Advance(1);
        Host.PressKey(Key.Escape);
        Host.Advance(0.3);

        (nextSpin, repliesLate) = (winningSpin with { RemainingFreeSpins = 2 }, leavesBeforeReply);
        Host.Click("fish/strip/spin"); // in one of the two test cases, the player leaves during this spin
        Host.Advance(0.2);
        // The reply on its way keeps its delay. Only the last spin of the test is meant to be
        // answered at once.
        repliesLate = false;
        Host.Engine.Scenes.Load("Lobby");
        Host.Advance(3);
        EnterGame(1000);
        Assert.Equal(("Miễn phí", 2), (GetText("total"), Game.Stake.FreeSpins!.Remaining));
        nextSpin = losingSpin;
        Host.Click("fish/strip/spin");
        Host.AdvanceUntil(() => CanSpin);
        Assert.Equal([0, 0, 0, 100], requests[^1][..4]);
        // The last free spin was still sent with 100. With none left, the bet chosen on entering
        // applies again: 1,000 on 20 lines makes 20,000.
        Assert.Equal("20,000", GetText("total"));
    }

    [Fact]
    public void Free_spins_are_kept_after_a_lost_connection()
    {
        nextSpin = winningSpin with { RemainingFreeSpins = 3 };
        Host.Click("fish/strip/spin");
        Host.AdvanceUntil(() => CanSpin);
        repliesLate = true;
        Host.Click("fish/strip/spin");
        // The connection has to break after the server has received the request but before its
        // reply, which is due half a second later.
        Host.AdvanceUntil(() => requests.Count == 2);
        client.BreakConnection();
        Host.Advance(2);
        Host.Engine.Get<IAppReset>().ResetApp();
        Host.Advance(1);
        client.LogIn();
        EnterGame(1000);
        // The prepared reply would report 3 free spins, so a count of 2 shows that the interrupted
        // spin has been deducted without it.
        Assert.Equal(("Miễn phí", 2), (GetText("total"), Game.Stake.FreeSpins?.Remaining));
    }

    /// <summary>
    /// The event alone does not reload the game; opening the list of bets does. With a bonus
    /// pending, the reload has to wait until the bonus game is over.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Changing_the_bet_after_the_start_of_a_new_season_reloads_the_game(bool hasBonus)
    {
        SlotGame previousGame = Game;
        client.Connection!.Session!.SendEvent("GAME.EXIT", static message => message.WriteByte(0).WriteLong(0).WriteString("season"));
        Host.Advance(0.1);
        if (hasBonus)
        {
            nextSpin = losingSpin with { BonusSize = 2 };
            Host.Click("fish/strip/spin");
            // The list of bets is requested while the spin is still running, before its bonus has
            // appeared.
            Host.Advance(0.5);
        }

        Host.Click("fish/strip/bet/open");
        if (hasBonus)
        {
            Host.AdvanceUntil(() => TreasureHunt != null, maxSeconds: 8, conditionDescription: "the bonus");
            TreasureHunt!.Active = false; // ends the bonus game
        }

        Host.Advance(0.2);
        // Game is looked up anew here, so a different instance proves that the scene was reloaded.
        Assert.NotSame(previousGame, Game);
    }

    // ---- treasure hunt

    private Node? TreasureHunt => Host.Root.Find("fish/balls");

    /// <summary>
    /// The count rises before getPrize is called. The first ball therefore gets number 1, and a
    /// request is counted even when getPrize throws a refusal.
    /// </summary>
    private void SetBallPrizes(Func<int, int> getPrize) => client.Server.OnPlayerCommand("DROPBALL.START", (player, _) => player.Reply("DROPBALL.START", reply => reply.WriteInt(getPrize(++dropCount)).WriteInt(0).WriteByte(0)));

    private int dropCount;

    [Fact]
    public void Autoplay_continues_after_the_treasure_hunt()
    {
        SetBallPrizes(static _ => 5_000);
        nextSpin = losingSpin with { BonusSize = 2 };
        Host.Click("fish/strip/automatic");
        Host.AdvanceUntil(() => TreasureHunt != null);
        // Must be set while the hunt is open: the first reply is already out, and the next
        // automatic spin must not bring another bonus.
        nextSpin = winningSpin with { IsJackpot = true };
        Host.Advance(1);
        for (int ball = 1; ball <= 2; ball++)
        {
            Host.Click("balls/drop");
            Host.Advance(1);
            Host.Click("balls/drop"); // this click lets the rolling ball fall immediately
            Host.AdvanceUntil(() => Host.Find("balls/plate").Active);
            Host.Advance(1.5);
            // The amount shown is the sum so far: 5,000 after the first ball and 10,000 after the
            // second.
            Assert.Equal($"{5_000 * ball:N0}", Host.Find("balls/won/amount").Get<Label>().Text);
        }

        Host.AdvanceUntil(() => TreasureHunt == null, maxSeconds: 8);
        Host.AdvanceUntil(() => requests.Count == 2, conditionDescription: "the next automatic spin");
        Assert.Equal(2, dropCount);
    }

    [Fact]
    public void The_keyboard_focus_returns_to_the_spin_button_after_the_treasure_hunt()
    {
        SetBallPrizes(static _ => 5_000);
        nextSpin = losingSpin with { BonusSize = 1 };
        TabTo(GetButton("spin"));
        Host.PressKey(Key.Enter);
        Host.AdvanceUntil(() => TreasureHunt != null);
        Host.Advance(1);
        TabTo(Host.Find("balls/drop").Get<Button>());
        Host.PressKey(Key.Enter);
        Host.AdvanceUntil(() => TreasureHunt == null, maxSeconds: 30);
        Assert.True(GetButton("spin").IsFocused);

        // Gives up after 20 presses, so a control that the Tab key cannot reach fails the
        // assertion and does not hang the test.
        void TabTo(Control control)
        {
            for (int i = 0; i < 20 && !control.IsFocused; i++)
            {
                Host.PressKey(Key.Tab);
            }

            Assert.True(control.IsFocused);
        }
    }

    [Fact]
    public void The_player_can_stop_a_rolling_ball_before_the_reply_arrives()
    {
        client.Server.OnPlayerCommand("DROPBALL.START", (player, _) => client.Server.Clock.After(2, () => player.Reply("DROPBALL.START", static reply => reply.WriteInt(5_000).WriteInt(0).WriteByte(0))));
        nextSpin = losingSpin with { BonusSize = 1 };
        Host.Click("fish/strip/spin");
        Host.AdvanceUntil(() => TreasureHunt != null);
        Host.Advance(1);
        Host.Click("balls/drop");
        Host.Advance(1.5);
        // The ball has been rolling for 1.5 seconds and the reply comes after 2, so this click has
        // to be remembered until the prize is known.
        Host.Click("balls/ring");
        Host.AdvanceUntil(() => Host.Find("balls/plate").Active, maxSeconds: 2);
    }

    [Fact]
    public void No_ball_can_be_dropped_before_the_cells_show_their_prizes()
    {
        // Delays the prizes of the cells by a second, so the first click on the drop button comes
        // too early and the second one after they have arrived.
        client.Server.OnPlayerCommand("DROPBALL.GET_INFO", (player, _) => client.Server.Clock.After(1, () => player.Reply("DROPBALL.GET_INFO", static reply => reply.WriteByte(2).WriteInt(10).WriteInt(50))));
        SetBallPrizes(static _ => 5_000);
        nextSpin = losingSpin with { BonusSize = 1 };
        Host.Click("fish/strip/spin");
        Host.AdvanceUntil(() => TreasureHunt != null);
        Host.Advance(0.5);
        Host.Click("balls/drop");
        Host.Advance(1);
        Assert.Equal(0, dropCount);
        Host.Click("balls/drop");
        Host.AdvanceUntil(() => Host.Find("balls/total").Active, maxSeconds: 40);
        Host.Advance(1);
        Assert.Equal("5,000", Host.Find("balls/total/gold").Get<Label>().Text);
    }

    [Fact]
    public void Balls_are_dropped_automatically_for_an_idle_player()
    {
        // The two balls get different prizes so that the total reveals which of them it includes:
        // it shows 1,000, without the 77 of the first.
        SetBallPrizes(static drop => drop == 1 ? 77 : 1_000);
        nextSpin = losingSpin with { BonusSize = 2 };
        Host.Click("fish/strip/spin");
        Host.AdvanceUntil(() => TreasureHunt != null);
        double startTime = Host.Now;
        Host.AdvanceUntil(() => dropCount == 1, maxSeconds: 20);
        // An idle player has about 17 seconds before the first ball drops by itself.
        Assert.InRange(Host.Now - startTime, 17, 17.2);
        Host.AdvanceUntil(() => dropCount == 2, maxSeconds: 40);
        Host.AdvanceUntil(() => Host.Find("balls/total").Active, maxSeconds: 40);
        Host.Advance(1);
        Assert.Equal("1,000", Host.Find("balls/total/gold").Get<Label>().Text);
        // Nobody clicks the total away, so it also has to close by itself.
        Host.AdvanceUntil(() => CanSpin, maxSeconds: 7);
    }

    [Fact]
    public void The_treasure_hunt_ends_after_opening_all_balls_or_repeated_refusals()
    {
        client.Server.OnPlayerCommand("DROPBALL.SHOWUP", static (player, _) => player.Reply("DROPBALL.SHOWUP", static reply => reply.WriteInt(12_345)));
        // Every single drop is refused here, whereas opening all balls uses another command and
        // succeeds. The first hunt therefore ends without a drop request, and the second can end
        // only through refusals.
        SetBallPrizes(static _ => throw new RefusedException("Hệ thống đang bận."));
        nextSpin = losingSpin with { BonusSize = 3 };
        Host.Click("fish/strip/spin");
        Host.AdvanceUntil(() => TreasureHunt != null);
        Host.Advance(1);
        Host.Click("balls/open all");
        Host.Find("balls/drop").Get<Button>().Click(); // the click has no effect, because no ball is left
        Host.Advance(2.5);
        Host.Click("balls/total"); // the player has seen the total and continues
        Host.AdvanceUntil(() => CanSpin, maxSeconds: 1);
        Assert.Equal(0, dropCount);
        Host.Advance(0.5);

        Host.Click("fish/strip/spin"); // this click only skips the counting of the bonus win
        Host.Advance(0.8);
        Host.Click("fish/strip/spin");
        Host.AdvanceUntil(() => TreasureHunt != null);
        // The condition runs repeatedly while time advances, which lets it close each message box
        // as it appears. Nobody clicks the drop button, so the balls are dropped automatically.
        Host.AdvanceUntil(() =>
        {
            if (Host.Find("message").Active)
            {
                Host.PressKey(Key.Escape); // the hunt continues only after the message box has closed
            }

            return CanSpin;
        }, maxSeconds: 60);
        // All three requests of the second hunt were refused but still counted. The first hunt
        // added none.
        Assert.Equal(3, dropCount);
    }
}

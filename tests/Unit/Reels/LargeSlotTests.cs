/*
 * Drives the large slots through a simulated client and checks what the player sees, how often the
 * server is asked to spin and when the game can be left. A test normally calls OpenGame first,
 * which sets the slot's name for later lookups, installs the server's spin handler and enters the
 * game with the 100 bet. Each click on the spin button then reaches that handler, which counts the
 * request and sends whatever result is stored at that moment. Tests therefore change the stored
 * result before they click, and use the count to prove that a spin did or did not start. Time
 * passes only when a test advances the host. xUnit creates a new instance for each test case, so
 * client, count and result start fresh.
 */
using Korval.Common;
using Korval.Games.Pearls;
using Korval.Reels;

namespace Korval.Tests.Reels;

/// <summary>Tests for behaviour that all large slots have in common. Each test determines the results of the spins.</summary>
public sealed class LargeSlotTests : IDisposable
{
    /// <summary>
    /// The number 8 occurs once in each of the first four groups of three, which matches the 8 and
    /// the 4 of the winning line. Tests vary this spin using "with", so a change here affects the
    /// expected amounts, such as 500 and 540.
    /// </summary>
    private static readonly ScriptedSpin winningSpin = new(5, 8, 3, 2, 1, 8, 7, 4, 8, 3, 9, 8, 6, 2, 5) { WinAmount = 500, WinningLines = [(17, 8, 4)] };

    private readonly TestClient client = TestClient.CreateFullClient();
    private ScriptedSpin nextResult = winningSpin;
    private int spinCount;
    private string slotName = "";

    private TestHost Host => client.Host;
    /// <summary>
    /// Looked up again at each use, so it follows scene changes, but it works only after OpenGame
    /// has set the name.
    /// </summary>
    private SlotGame Game => Host.Find(slotName).Get<SlotGame>();

    public void Dispose() => client.Dispose();

    /// <param name="slot">"fish", "chest", "bird", or "blind" for the second layout of "bird".</param>
    private void OpenGame(string slot)
    {
        (slotName, string command) = slot switch { "fish" => (slot, "69C"), "chest" => (slot, "RIDERIR"), _ => ("bird", "EGYPT") };
        client.LogIn();
        Host.Engine.Preferences.Set("needGuide", 2);
        // The handler reads the result when a request arrives, not when it is installed, so a test
        // can choose a new result between two spins.
        client.Server.OnPlayerCommand(command + ".START", (player, _) =>
        {
            spinCount++;
            nextResult.SendReply(player, command + ".START");
        });
        PearlsGame.Add(Host.Engine, slot == "blind");
        // Scene names start with a capital letter, node names do not: "fish" loads "Fish".
        Host.Engine.Scenes.Load(char.ToUpperInvariant(slotName[0]) + slotName[1..]);
        Host.AdvanceUntil(() => Host.Root.Find($"{slotName}/bets/bet 100") != null, conditionDescription: "the stakes");
        Host.Advance(0.3);
        Host.Click("enter game");
        Host.Click($"{slotName}/bets/bet 100");
        Host.Advance(1);
    }

    /// <summary>
    /// Returns when the turn is over. Animations may still run then, which is why callers often
    /// advance the clock a little before they look at the screen.
    /// </summary>
    private void SpinAndWait(ScriptedSpin result)
    {
        nextResult = result;
        Host.Click(slotName + "/strip/spin");
        Host.AdvanceUntil(() => !Game.Turns.IsBusy, maxSeconds: 30);
    }

    /// <summary>
    /// Leaving means reaching the lobby or, in "bird", returning to its choice of bets, which is
    /// part of the same scene.
    /// </summary>
    private bool HasLeftGame => Host.Engine.Scenes.CurrentName == "Lobby" || Host.Root.Find("bird/bets") is { Active: true };

    [Theory]
    [InlineData("fish")]
    [InlineData("chest")]
    [InlineData("bird")]
    [InlineData("blind")]
    public void The_player_can_leave_during_autoplay(string slot)
    {
        OpenGame(slot);
        Host.Click(slotName + "/strip/automatic");
        Host.AdvanceUntil(() => spinCount == 2, maxSeconds: 12, conditionDescription: "the second spin");
        Host.PressKey(Key.Escape);
        Host.AdvanceUntil(() => HasLeftGame, maxSeconds: 6, conditionDescription: "the player to leave the game");
        // Gives autoplay time to send a third request, which would show up in the count below.
        Host.Advance(4);
        Assert.Equal(2, spinCount);
    }

    [Theory]
    [InlineData("fish", "back")]
    [InlineData("fish", "back", false)]
    [InlineData("chest", "back")]
    [InlineData("bird", "recharge")]
    [InlineData("blind", "back")]
    public void A_pending_bonus_game_is_played_before_the_player_leaves(string slot, string buttonName, bool leavesAfterReelsStop = true)
    {
        OpenGame(slot);
        nextResult = winningSpin with { BonusSize = 2, RemainingFreeSpins = 1 };
        Host.Click(slotName + "/strip/spin");
        // When this is false, the button is pressed straight after the spin button, while the
        // result is still outstanding.
        if (leavesAfterReelsStop)
        {
            Host.AdvanceUntil(() => spinCount == 1 && Game.Reels.IsStopped);
            Host.Advance(1);
        }

        Host.Click($"{slotName}/top/corner/{buttonName}");
        Node? bonus = null;
        // The bonus game is recognised as the last child of the slot's node, under one of three
        // names. The search yields null as long as another node is last.
        Host.AdvanceUntil(() => (bonus = Host.Root.Find(slotName)?.Children.LastOrDefault(static part => part.Name is "balls" or "xbox" or "redblack")) != null, maxSeconds: 8, conditionDescription: "the bonus");
        Host.Advance(0.5);
        bonus!.Active = false; // ends the bonus game
        bool isTotalShown = false; // must stay false, because the bonus game has already shown the total
        Host.AdvanceUntil(() =>
        {
            // Collected over the whole wait, so even a total that is visible for a single frame
            // makes the test fail.
            isTotalShown |= Host.Root.Find(slotName + "/bonus total") is { Active: true };
            // "back" leaves the game, whereas "recharge" keeps the scene and covers the slot with
            // another pane, so the slot's visibility is checked instead.
            return buttonName == "back" ? HasLeftGame : !Host.Engine.Panes.IsVisible(Host.Find(slotName));
        }, maxSeconds: 3, conditionDescription: "the player to leave the game");
        Assert.False(isTotalShown);
    }

    /// <summary>Each kind of win shows the message in a different place.</summary>
    [Theory]
    [InlineData("a win", "machine/sum/title")]
    [InlineData("a big win", "big win/board/besides")]
    [InlineData("a jackpot", "big win/board/besides")]
    [InlineData("a bonus", "bonus total/besides")]
    [InlineData("a big win with a bonus", "bonus total/besides")]
    public void Free_spin_messages_appear_after_every_kind_of_win(string resultName, string labelPath)
    {
        OpenGame("chest");
        // The name of the case selects the flags: "a big win with a bonus" contains both "big" and
        // "bonus", so it gets a big win and a bonus size of 2, while "a win" gets neither.
        ScriptedSpin result = winningSpin with { IsBigWin = resultName.Contains("big"), IsJackpot = resultName == "a jackpot", BonusSize = resultName.Contains("bonus") ? 2 : 0 };
        client.Server.OnPlayerCommand("XBOX.START", static (player, _) => player.Reply("XBOX.START", static reply => reply.WriteInt(40)));
        // The first spin wins one free spin, and the second uses it up and leaves none. So the
        // first message announces the new free spin and the second one the total of the free
        // spins.
        nextResult = result with { RemainingFreeSpins = 1 };
        Assert.Equal("+1 lượt miễn phí", SpinAndReadMessage());
        nextResult = result;
        // The total covers just the free spin: 500, or 500 + 40 from the bonus game. The 500 of
        // the paid spin before it is not included, otherwise the sum would be at least 1,000.
        Assert.Equal(resultName.Contains("bonus") ? "Tổng thưởng +540" : "Tổng thưởng +500", SpinAndReadMessage());

        string SpinAndReadMessage()
        {
            Host.AdvanceUntil(() => !Game.Turns.IsBusy);
            Host.Advance(result.BonusSize > 0 ? 2.5 : 0); // the total of the bonus game is still counting up
            Host.Click("chest/strip/spin");
            Host.Advance(0.2); // the previous message fades out
            if (result.BonusSize > 0)
            {
                Host.AdvanceUntil(() => Host.Root.Find("stone4/closed") != null, conditionDescription: "the bonus game");
                Host.Advance(0.5);
                Host.Click("stone4/closed");
            }

            string? message = null;
            // The same label can hold a plain amount such as "500", so only a text with a space
            // counts as the message.
            Host.AdvanceUntil(() => (message = Host.Root.FindAll<Label>().FirstOrDefault(label => label.Node.Path.EndsWith(labelPath) && label.Text.Contains(' '))?.Text) != null, maxSeconds: 12, conditionDescription: "the message about the win");
            Host.RunFrame();
            // Only a plain win shows its message in the sum panel itself, so the panel's position
            // matters in that case alone.
            Assert.True(resultName != "a win" || Host.Find("machine/sum").DrawOffset == default, "The message covers the win amount.");
            return message!;
        }
    }

    /// <summary>The server's own number of new free spins is ignored, because servers count it in different ways.</summary>
    [Fact]
    public void The_client_calculates_how_many_free_spins_are_new()
    {
        OpenGame("fish");
        List<string> messages = [];
        // Each free spin uses up one. After 3, a remainder of 2 means none are new. After 2, a
        // remainder of 4 means 4 - (2 - 1) = 3 new ones, and not the 7 that the server claims.
        foreach (int remaining in new[] { 3, 2, 4 })
        {
            SpinAndWait(winningSpin with { WinAmount = 0, RemainingFreeSpins = remaining, FreeSpinsWon = 7 });
            // A hidden panel counts as no message, whatever text its label still holds.
            messages.Add(Host.Find("machine/sum") is { Active: true } sum ? sum.Get<Label>("title").Text : "");
            Host.Advance(2);
        }

        Assert.Equal(["", "", "+3 lượt miễn phí"], messages);
    }

    [Theory]
    [InlineData("bird", 0, 300)]
    [InlineData("bird", 2, 0)]
    [InlineData("chest", 2, 0)]
    public void Free_spins_can_continue_while_a_big_win_is_shown(string slot, int freeSpins, int expectedFrames)
    {
        OpenGame(slot);
        nextResult = winningSpin with { IsBigWin = true, WinAmount = 900_000, RemainingFreeSpins = freeSpins };
        Host.Click(slot + "/strip/spin");
        Host.AdvanceUntil(() => Host.Root.FindAll<WinBoard>().Any(), conditionDescription: "the big win");
        // Counts the frames from the appearance of the board to the end of the turn. Without free
        // spins the board holds up the next spin for about 300 frames; with free spins left the
        // turn is over almost at once.
        int frames = 0;
        while (Game.Turns.IsBusy)
        {
            Host.RunFrame();
            frames++;
        }

        Assert.InRange(frames, expectedFrames - 2, expectedFrames + 2);
    }

    [Theory]
    [InlineData(0.08)]
    [InlineData(0.2)]
    [InlineData(0.3)]
    public void The_second_press_of_a_double_click_starts_no_spin(double secondsBetweenPresses)
    {
        OpenGame("fish");
        // Tries delays from 0.1 to 3.9 seconds, so the second press falls into different phases of
        // the spin and its count-up.
        for (int tenths = 1; tenths < 40; tenths++)
        {
            Host.Click("fish/strip/spin");
            Host.Advance(tenths / 10.0);
            Host.Click("fish/strip/spin"); // ends the spin or its count-up, or starts the next spin
            Host.Advance(secondsBetweenPresses);
            // Read after the second press, because that press may rightly have started a spin.
            // Only the third one, which completes the double click, must not add another.
            int spinsBefore = spinCount;
            Host.Click("fish/strip/spin");
            Host.Advance(0.1);
            // The delay is part of both tuples, so a failure message shows which round went wrong.
            Assert.Equal((tenths, spinsBefore), (tenths, spinCount));
            Host.AdvanceUntil(() => !Game.Turns.IsBusy);
            // Separates the rounds, so that the next first press does not count as part of this
            // double click.
            Host.Advance(1.2);
        }
    }

    [Theory]
    [InlineData(0.2)]
    [InlineData(0.3)]
    [InlineData(0.4)]
    [InlineData(0.5)]
    public void Repeated_presses_start_one_spin_after_another(double pressInterval)
    {
        OpenGame("fish");
        // Without a win there is no amount to count up, so presses act on the spin alone.
        nextResult = winningSpin with { WinningLines = [], WinAmount = 0 };
        System.Numerics.Vector2 buttonCentre = TestHost.GetCentre(Host.Find("fish/strip/spin"));
        for (double endTime = Host.Now + 30; Host.Now < endTime;)
        {
            Host.ClickAt(buttonCentre);
            // Two frames are deducted for the click itself, which keeps the time between presses
            // close to the interval.
            Host.Advance(pressInterval - 2 * TestHost.FrameSeconds);
        }

        // In 30 seconds this allows one spin per 1 to 1.7 seconds at any press rate. At 0.2
        // seconds there are about 150 presses, so most of them must not start a spin of their own.
        Assert.InRange(spinCount, 18, 30);
    }

    [Theory]
    [InlineData("fish")]
    [InlineData("chest")]
    public void Holding_the_spin_button_until_the_spin_ends_starts_no_new_spin(string slot)
    {
        OpenGame(slot);
        Host.Click(slot + "/strip/spin");
        Host.Advance(0.7);
        System.Numerics.Vector2 buttonCentre = Host.Engine.Input.Mouse.Position;
        // Pressed during the spin and released only after its end, so the release happens when the
        // button could already start a new spin.
        Host.Engine.Input.Press(buttonCentre);
        Host.AdvanceUntil(() => !Game.Turns.IsBusy);
        Host.Advance(0.1);
        Host.Engine.Input.Release(buttonCentre);
        Host.Advance(0.2);
        Host.ClickAt(buttonCentre);
        Host.Advance(0.8);
        // Still one spin: neither the release nor the click 0.2 seconds after it may start
        // another. The next click comes 0.8 seconds later and has its normal effect.
        Assert.Equal(1, spinCount);
        Host.ClickAt(buttonCentre);
        Host.Advance(0.8);
        Assert.Equal(2, spinCount);
    }

    [Theory]
    [InlineData("fish", "spin")]
    [InlineData("fish", "automatic")]
    [InlineData("bird", "spin")]
    [InlineData("chest", "spin")]
    [InlineData("blind", "spin")]
    public void A_jackpot_cannot_be_skipped_before_its_amount_is_visible(string slot, string buttonName)
    {
        OpenGame(slot);
        nextResult = winningSpin with { IsJackpot = true, WinAmount = 35_208_400 };
        Host.Click(slotName + "/strip/spin");
        Host.AdvanceUntil(() => Host.Root.FindAll<WinBoard>().Any(), conditionDescription: "the jackpot");
        // Lets the count-up get going, so that the first press below has something to end.
        Host.Advance(0.6);
        for (int i = 0; i < 2; i++)
        {
            Host.Click($"{slotName}/strip/{buttonName}"); // the first press ends the count-up, the second must have no effect
            Host.Advance(0.1);
        }

        // Had the second press been accepted, the count would be 2 or the board would be gone.
        Assert.Equal((1, "35,208,400"), (spinCount, Host.Root.FindAll<WinBoard>().Single().Node.Get<Label>("sum").Text));
        Host.Advance(0.3);
        Host.Click($"{slotName}/strip/{buttonName}");
        Host.AdvanceUntil(() => spinCount == 2, maxSeconds: 1.5, conditionDescription: "the next spin");
    }

    [Fact]
    public void The_plus_and_minus_buttons_are_disabled_at_the_end_of_the_choice()
    {
        OpenGame("fish");
        AssertUsableButtons("bet/more", "lines/less"); // the lowest bet on all lines
        // Each round raises the bet by one step and removes a line. At the end the bet is the
        // highest on offer, and the number of lines lies between its limits, so both line buttons
        // are usable.
        while (Host.Find("strip/bet/more").Get<Button>().Usable)
        {
            Host.Click("strip/bet/more");
            Host.Click("strip/lines/less");
        }

        AssertUsableButtons("bet/less", "lines/more", "lines/less");
        Assert.Equal(Game.Stake.Bets[^1], Game.Stake.Bet);
        // With no line selected, "less" has nothing to remove and must be disabled. The frame that
        // follows lets the buttons take on the new state.
        Game.Stake.SelectLines([]);
        Host.RunFrame();
        AssertUsableButtons("bet/less", "lines/more");

        // Both sides are sorted, so the order of the arguments does not matter. A usable button
        // that is not listed makes the check fail as well.
        void AssertUsableButtons(params string[] expected) => Assert.Equal(
            expected.Order(), new[] { "bet/less", "bet/more", "lines/less", "lines/more" }.Where(name => Host.Find("strip/" + name).Get<Button>().Usable).Order());
    }

    [Theory]
    [InlineData("fish", "strip/bet/open")]
    [InlineData("fish", "strip/bet/more")]
    [InlineData("fish", "strip/lines/open")]
    [InlineData("bird", "strip/bet/open")]
    [InlineData("chest", "trial/switch")]
    [InlineData("chest", "marks/mark 1")]
    public void The_first_press_during_a_jackpot_only_ends_the_count_up(string slot, string buttonPath)
    {
        OpenGame(slot);
        // In "bird" and "chest", a remaining free spin ends the turn while the board is still
        // visible, and the wait below needs both conditions at once.
        nextResult = winningSpin with { IsJackpot = true, WinAmount = 35_208_400, RemainingFreeSpins = slot == "fish" ? 0 : 1 };
        Host.Click(slotName + "/strip/spin");
        Host.AdvanceUntil(() => Host.Root.FindAll<WinBoard>().Any() && !Game.Turns.IsBusy, conditionDescription: "the jackpot");
        Host.Advance(0.3);
        Host.Click(buttonPath);
        Host.Advance(0.6);
        // The full amount in the strip proves that the first press ended the count-up.
        Assert.Equal("35,208,400", Host.Find(slotName + "/strip/won/amount").Get<Label>().Text);
        Host.Click(buttonPath); // the amount is known now, so this press has its normal effect
        Host.AdvanceUntil(() => !Host.Root.FindAll<WinBoard>().Any() || Host.Root.Find(slotName + "/bets") is { Active: true }, maxSeconds: 1, conditionDescription: "a visible reaction to the click");
    }

    [Theory]
    [InlineData("fish")]
    [InlineData("bird")]
    [InlineData("chest")]
    [InlineData("blind")]
    [InlineData("fish", true)]
    public void Leaving_the_game_waits_until_the_jackpot_has_been_shown(string slot, bool leavesDuringCountUp = false)
    {
        OpenGame(slot);
        nextResult = winningSpin with { IsJackpot = true, WinAmount = 35_208_400 };
        Host.Click(slotName + "/strip/spin");
        // Escape is pressed either when the board appears or, earlier, as soon as the server has
        // received the spin and the reels have yet to show its result.
        Host.AdvanceUntil(() => leavesDuringCountUp ? Host.Root.FindAll<WinBoard>().Any() : spinCount == 1);
        Host.PressKey(Key.Escape);
        double readableSeconds = 0;
        Host.AdvanceUntil(() =>
        {
            // Adds one frame for each check in which the board shows the final amount. A missing
            // board or an amount that is still counting adds nothing.
            readableSeconds += Host.Root.FindAll<WinBoard>().SingleOrDefault()?.Node.Get<Label>("sum").Text == "35,208,400" ? TestHost.FrameSeconds : 0;
            return HasLeftGame;
        }, maxSeconds: 12, conditionDescription: "the player to leave the game");
        Assert.InRange(readableSeconds, 0.9, 6);
    }

    [Theory]
    [InlineData("bet")]
    [InlineData("lines")]
    public void Opening_the_bet_or_line_selection_cancels_leaving_after_the_spin(string selection)
    {
        OpenGame("fish");
        nextResult = winningSpin with { IsJackpot = true, WinAmount = 35_208_400 };
        Host.Click(slotName + "/strip/spin");
        Host.AdvanceUntil(() => spinCount == 1);
        // Pressed during the spin, so the game remembers the wish to leave and acts on it later.
        // Opening a selection afterwards must withdraw that wish.
        Host.PressKey(Key.Escape);
        Host.AdvanceUntil(() => !Game.Turns.IsBusy);
        Host.Advance(0.1);
        Host.Click($"{slotName}/strip/{selection}/open");
        Host.Advance(8);
        Assert.False(HasLeftGame);
    }

    [Theory]
    [InlineData("fish")]
    [InlineData("bird")]
    public void The_bonus_game_waits_until_a_big_win_has_been_shown(string slot)
    {
        OpenGame(slot);
        nextResult = winningSpin with { IsBigWin = true, WinAmount = 900_000, BonusSize = 2 };
        Host.Click(slotName + "/strip/spin");
        double readableSeconds = 0;
        Host.AdvanceUntil(() =>
        {
            readableSeconds += Host.Root.FindAll<WinBoard>().SingleOrDefault()?.Node.Get<Label>("sum").Text == "900,000" ? TestHost.FrameSeconds : 0;
            return Host.Find(slotName).Children[^1].Name is "balls" or "redblack";
        }, maxSeconds: 12, conditionDescription: "the bonus");
        // The lower limit leaves the player time to read the amount, the upper one keeps the bonus
        // game from starting late.
        Assert.InRange(readableSeconds, 0.9, 1.5);
    }

    [Fact]
    public void A_refused_background_request_is_reported_only_once()
    {
        // Set before the login, so that requests sent during the login are refused too.
        client.Server.Options.ShouldRefuseCommand = static command => command is "HONOUR" or "MINIGAME.GET_POT_ALL";
        client.LogIn();
        Host.Advance(1);
        Host.PressKey(Key.Escape); // closes the message box in the lobby
        Host.Advance(1);
        OpenGame("chest");
        SpinAndWait(winningSpin);
        // A second message box would get in the way of the clicks in the slot, so a completed spin
        // shows that none appeared.
        Assert.Equal(1, spinCount);
    }

    [Fact]
    public void The_big_win_board_blocks_clicks_on_the_line_numbers_behind_the_board()
    {
        OpenGame("chest");
        SpinAndWait(winningSpin with { IsBigWin = true });
        Node board = Host.Find("chest/big win/board");
        Host.Click(board);
        // A click that got through to a line number would dismiss the board, so a board that is
        // still visible must have caught the click.
        Assert.True(board.EffectiveOpacity > 0);
        Host.Click("chest/history button"); // buttons next to the board still work
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_postponed_guide_does_not_appear_in_other_slots(bool restartsApp)
    {
        client.LogIn();
        // The scene is loaded here without OpenGame, because OpenGame sets "needGuide" beforehand
        // and the guide has to appear in this test.
        Host.Engine.Scenes.Load("Fish");
        Host.AdvanceUntil(() => Host.Root.Find("fish/bets/bet 100") != null);
        Host.Advance(0.3);
        Host.Click("enter game");
        Host.AdvanceUntil(() => Host.Root.Find("first guide/later") is { ActiveInTree: true });
        Host.Click("first guide/later");
        if (restartsApp)
        {
            // The postponement must also survive a restart, after which the player has to log in
            // again.
            Host.Engine.Get<IAppReset>().ResetApp();
            Host.Advance(2);
            client.LogIn();
        }

        Host.Engine.Scenes.Load("Chest");
        Host.AdvanceUntil(() => Host.Root.Find("chest/bets/bet 100") != null);
        Host.Advance(0.3);
        Host.Click("enter game");
        Host.Advance(1);
        Assert.Null(Host.Root.Find("first guide"));
    }

    [Fact]
    public void The_bet_picker_offers_new_bets_from_the_server()
    {
        OpenGame("fish");
        ChangeOfferedBets("69C");
        SelectBet("bet 800");
        Assert.Equal(800, Game.Stake.Bet);
    }

    [Theory]
    [InlineData("fish", "69C", 100)]
    [InlineData("chest", "RIDERIR", null)] // the server keeps these free spins until the player selects their bet again
    public void New_bets_from_the_server_end_autoplay_but_keep_free_spins(string slot, string command, int? expectedFreeSpinBet)
    {
        OpenGame(slot);
        nextResult = winningSpin with { RemainingFreeSpins = 5 };
        Host.Click(slot + "/strip/automatic");
        Host.AdvanceUntil(() => spinCount == 1);
        ChangeOfferedBets(command);
        Host.Advance(8);
        // Autoplay would have spun again within the 8 seconds. The bet of 100 is no longer
        // offered, so the lowest new one, 200, is selected.
        Assert.Equal((1, 200), (spinCount, Game.Stake.Bet));
        // In "fish" the free spins stay in the client with their old bet of 100, although the
        // selected bet is now 200. In "chest" the client holds none.
        Assert.Equal(expectedFreeSpinBet, Game.Stake.FreeSpins?.Bet);
    }

    // The help window requests the bets again when it opens.
    private void ChangeOfferedBets(string command)
    {
        // Replaces the offered bets for later requests. The client does not learn of them until
        // the help window opens below.
        client.Server.OnPlayerCommand(command + ".GET_INFO", (player, _) => player.Reply(command + ".GET_INFO", static reply => reply.WriteList([200, 400, 800, 1_600], static (row, bet) => row.WriteInt(bet)).WriteByte(0)));
        Host.Click(slotName + "/guide button");
        Host.Advance(0.5);
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
    }

    /// <summary>
    /// Also selects trial mode, whose tile "trial" is in the same picker.
    /// </summary>
    private void SelectBet(string tile)
    {
        Host.Click(slotName + "/strip/bet/open");
        Host.Advance(0.3);
        Host.Click($"{slotName}/bets/{tile}");
        Host.Advance(0.3);
    }

    [Theory]
    [InlineData("fish")]
    [InlineData("chest")]
    [InlineData("bird")]
    public void Selecting_another_bet_clears_the_win_amount_but_keeps_the_lines(string slot)
    {
        OpenGame(slot);
        Game.Stake.SelectLines([3, 7]);
        SpinAndWait(winningSpin);
        Host.Advance(1);
        Label winAmount = Host.Find(slot + "/strip/won/amount").Get<Label>();
        Assert.Equal("500", winAmount.Text);
        SelectBet("trial");
        Assert.Equal("0", winAmount.Text);
        SelectBet("bet 1000");
        // The lines must come through a change to trial mode and back, not just a change between
        // two bets.
        Assert.Equal([3, 7], Game.Stake.Lines);

        Game.Stake.SelectLines([]);
        SelectBet("trial"); // must select all lines, because the player cannot select any in trial mode
        SpinAndWait(winningSpin with { IsTrial = true });
        // The count proves that the trial spin was sent although no line had been selected before.
        Assert.Equal(2, spinCount);
    }

    [Theory]
    [InlineData("chest")]
    [InlineData("bird")]
    [InlineData("blind")]
    public void A_player_who_leaves_free_spins_behind_learns_which_bet_keeps_them(string slot)
    {
        OpenGame(slot);
        SpinAndWait(winningSpin with { RemainingFreeSpins = 3 });
        SelectBet("bet 1000");
        // The message says that 3 free spins are kept at the 100 level, the bet that OpenGame
        // selected.
        Assert.Equal("3 lượt miễn phí vẫn giữ ở mức 100.", Host.Find("toast/text").Get<Label>().Text);
        SelectBet("trial");
        Host.Advance(1);
        SpinAndWait(winningSpin with { IsTrial = true, RemainingFreeSpins = 2 });
        SelectBet("bet 1000");
        Assert.Null(Host.Root.Find("toast")); // nothing keeps the free spins of trial mode
    }

    [Theory]
    [InlineData("fish")]
    [InlineData("chest")]
    [InlineData("bird")]
    public void Free_spins_from_trial_mode_are_lost_when_trial_mode_ends(string slot)
    {
        OpenGame(slot);
        SpinAndWait(winningSpin with { RemainingFreeSpins = 5 });
        SelectBet("trial");
        Assert.Null(Game.Stake.FreeSpins);
        SpinAndWait(winningSpin with { IsTrial = true, RemainingFreeSpins = 3 });
        // The marks of the lines carry numbers too, so a "3" found there does not count as the
        // number of free spins.
        Assert.Contains(Host.Find(slot).FindAll<Label>(), static label => label.Node.Name == "number" && label.Text == "3" && label.Node.FindUpwards<LineMarks>() == null);
        SpinAndWait(winningSpin with { IsTrial = true, RemainingFreeSpins = 2 });
        // In trial mode the price field says "Chơi thử" (trial) even while free spins remain, and
        // not "Miễn phí" (free).
        Assert.Equal((2, "Chơi thử"), (Game.Stake.FreeSpins!.Remaining, Host.Find(slot + "/strip/total").Get<Label>().Text));
        // Answers the request for details in "chest" and "bird" with the same 5 as the first spin.
        // The commands of "fish" start with 69C, so this handler does not serve it.
        client.Server.OnPlayerCommand((slot == "chest" ? "RIDERIR" : "EGYPT") + ".GET_INFO_DETAIL", (player, _) => player.Reply((slot == "chest" ? "RIDERIR" : "EGYPT") + ".GET_INFO_DETAIL", static reply => reply.WriteInt(5).WriteInt(0).WriteString("0-1").WriteInt(100)));
        SelectBet("bet 100");
        Assert.Equal(5, Game.Stake.FreeSpins!.Remaining);
    }

    [Theory]
    [InlineData("chest")]
    [InlineData("bird")]
    public void Jackpots_count_up_when_the_bet_picker_opens(string slot)
    {
        OpenGame(slot);
        Host.Click(slot + "/strip/bet/open");
        Host.Advance(0.3);
        long jackpot = Host.Engine.Get<Jackpots>().GetAmount(Game.Key, 100);
        // With a jackpot of 1,000,000, the picker must show at most 750,000 after 0.3 seconds and
        // between 1,000,000 and 1,100,000 a second later. The margin at the top allows for a
        // jackpot that keeps growing.
        Assert.InRange(GetShownJackpot(), 1, jackpot * 3 / 4);
        Host.Advance(1);
        Assert.InRange(GetShownJackpot(), jackpot, jackpot + jackpot / 10);

        long GetShownJackpot() => long.Parse(Host.Find("bets/bet 100/pot/amount").Get<Label>().Text.Replace(",", ""));
    }

    [Theory]
    [InlineData("back")]
    [InlineData("strip/bet/choose")]
    public void Entering_another_room_clears_the_last_win(string buttonPath)
    {
        OpenGame("blind");
        SpinAndWait(winningSpin with { IsJackpot = true });
        // Both buttons lead back to the choice of rooms, where the tile for another bet is
        // clicked.
        Host.Click("bird/" + buttonPath);
        Host.Advance(0.4);
        Host.Click("tiles/bet 1000");
        Host.Advance(1.5);
        Assert.Empty(Host.Root.FindAll<WinBoard>());
        Assert.Equal("0", Host.Find("bird/strip/won/amount").Get<Label>().Text);
        // The dragon must be back in its normal position too, not just the board and the amount.
        Assert.Equal(0, Host.Find("bird/dragon").DrawOffset.Y, 0.1f);
    }

    [Theory]
    [InlineData("fish")]
    [InlineData("chest")]
    [InlineData("bird")]
    [InlineData("blind")]
    public void A_free_spin_without_a_reply_is_not_offered_again(string slot)
    {
        OpenGame(slot);
        SpinAndWait(winningSpin with { RemainingFreeSpins = 2 });
        Assert.Equal("Miễn phí", GetPriceText());
        // Takes the place of the handler from OpenGame: it counts the request but sends no reply,
        // so the client has to give up by itself.
        client.Server.OnPlayerCommand(slot switch { "fish" => "69C.START", "chest" => "RIDERIR.START", _ => "EGYPT.START" }, (_, _) => spinCount++);
        // Two free spins remain. The first unanswered spin uses one, so the next is still free.
        // The second uses the last one, so the normal price of 2,000 returns.
        foreach (string expectedPrice in (string[])["Miễn phí", "2,000"])
        {
            int spinsBefore = spinCount;
            Host.Advance(1);
            Host.Click(slotName + "/strip/spin");
            // Waiting for the request first keeps the idle state before the spin from ending the
            // wait. The long limit leaves room for the client's own timeout.
            Host.AdvanceUntil(() => spinCount > spinsBefore && !Game.Turns.IsBusy, maxSeconds: 70);
            Assert.Equal(expectedPrice, GetPriceText());
            Host.Advance(1);
            Host.PressKey(Key.Escape); // closes the message box about the missing reply
        }

        string GetPriceText() => Host.Find(slotName + "/strip/total").Get<Label>().Text;
    }
}

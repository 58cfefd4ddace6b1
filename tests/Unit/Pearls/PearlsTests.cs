/*
 * Plays the pearls slot from start to finish against a scripted server, in the layout with the
 * window blind and in the one without it. The constructor logs in and registers the server's
 * answers for free spins and spins; these read nextResult and storedFreeSpins at the moment of a
 * request, so a test sets them before the click that causes it. OpenGame then goes from the scene
 * through the room selection into a room, and SpinAndWait plays one turn. Tests look at the nodes
 * on the screen and at the requests recorded in spinRequests and requestedBets.
 */
using Korval.Games.Pearls;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.Pearls;

/// <summary>Tests for both layouts of the slot with the dragon and its pearls. Each test determines the results of the spins.</summary>
public sealed class PearlsTests : IDisposable
{
    /// <summary>
    /// The tail that a spin request has after its bet, lines and trial flag, in the same hex
    /// notation in which spinRequests records the bytes.
    /// </summary>
    private const string RequestEnd = "0008" + "00760061007A0061007A00610072006F" + "01";
    /// <summary>
    /// The symbol 4 stands at indexes 0, 4, 8, 10 and 12 of the winning list, once in each group of
    /// three, which agrees with the 4 and the 5 of its winning line. Tests vary these shared
    /// results using "with", which makes a changed copy and leaves the static ones as they are.
    /// </summary>
    private static readonly ScriptedSpin losingSpin = new(5, 8, 3, 2, 1, 6, 7, 4, 9, 3, 9, 8, 6, 2, 5), winningSpin = new(4, 7, 2, 6, 4, 5, 1, 3, 4, 8, 4, 9, 4, 2, 6) { WinAmount = 500, WinningLines = [(12, 4, 5)] };

    private readonly TestClient client = TestClient.CreateFullClient();
    /// <summary>
    /// Holds one hex string per spin request, in order of arrival, refused ones included.
    /// </summary>
    private readonly List<string> spinRequests = [];
    private readonly List<int> requestedBets = [];
    /// <summary>
    /// Answers all spins until a test replaces it; null makes the server refuse.
    /// </summary>
    private ScriptedSpin? nextResult = losingSpin;
    /// <summary>
    /// The lines are numbers joined by hyphens, as in "7-3".
    /// </summary>
    private (int Count, string Lines) storedFreeSpins = (0, "");

    public PearlsTests()
    {
        client.LogIn();
        Host.Engine.Preferences.Set("needGuide", 2);
        // The request carries only the bet that is read here, and the reply repeats it after the
        // free spins and their lines.
        client.Server.OnPlayerCommand("EGYPT.GET_INFO_DETAIL", (player, request) =>
        {
            int bet = request.ReadInt();
            requestedBets.Add(bet);
            player.Reply("EGYPT.GET_INFO_DETAIL", reply => reply.WriteInt(storedFreeSpins.Count).WriteInt(0).WriteString(storedFreeSpins.Lines).WriteInt(bet));
        });
        client.Server.OnPlayerCommand("EGYPT.START", (player, request) =>
        {
            // The range takes the number of remaining bytes once, before the first read, so the
            // count does not shrink while the bytes are consumed. Recording comes before the
            // possible refusal, so that tests can count refused spins as well.
            spinRequests.Add(string.Concat(Enumerable.Range(0, request.RemainingBytes).Select(_ => $"{(byte)request.ReadByte():X2}")));
            (nextResult ?? throw new RefusedException("Hệ thống đang bận.")).SendReply(player, "EGYPT.START");
        });
    }

    private TestHost Host => client.Host;
    /// <summary>
    /// Looked up anew on each use, and so only available once OpenGame or the test itself has
    /// loaded the scene.
    /// </summary>
    private BirdControl Game => Host.Find("bird").Get<BirdControl>();
    private string GetText(string path) => Host.Find("bird/strip/" + path).Get<Label>().Text;

    public void Dispose() => client.Dispose();

    /// <summary>
    /// Leaves the client inside the room for the given bet, ready to spin. The game must be added
    /// to the engine before its scene is loaded.
    /// </summary>
    private void OpenGame(bool usesWindowBlind, int bet = 1_000)
    {
        PearlsGame.Add(Host.Engine, usesWindowBlind);
        Host.Engine.Scenes.Load("Bird");
        // The tiles depend on the server's reply with the bets, so the wait is for the tile itself
        // and not for a fixed time.
        Host.AdvanceUntil(() => Host.Root.Find($"tiles/bet {bet}") != null, conditionDescription: "the stakes");
        Host.Advance(0.3);
        Host.Click("enter game");
        Host.Click($"tiles/bet {bet}");
        Host.Advance(0.6);
    }

    /// <summary>
    /// Returns when the turn is over, including the pause after the result, so the next call can
    /// press the button at once.
    /// </summary>
    private void SpinAndWait(double maxSeconds = 10)
    {
        Host.Click("strip/spin");
        Host.AdvanceUntil(() => !Game.Turns.IsBusy, maxSeconds);
    }

    private static string FormatLines(params int[] lines) => $"{lines.Length:X2}" + string.Concat(lines.Select(static line => $"{line:X2}"));

    /// <summary>Both layouts send the same requests.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Stored_free_spins_are_played_before_paid_spins(bool usesWindowBlind)
    {
        OpenGame(usesWindowBlind, 100);
        // This selection must survive the free spins, which bring their own lines: the last
        // request of the test uses 0, 2 and 4 again.
        Game.Stake.SelectLines([0, 2, 4]);
        SpinAndWait();
        // The bet comes first as four bytes, and 100 is 00000064. The "00" after the lines marks a
        // spin for real gold; trial spins have "01" there.
        Assert.Equal("00000064" + FormatLines(0, 2, 4) + "00" + RequestEnd, Assert.Single(spinRequests));

        // Entries that are no number or no existing line are dropped, so "7-3-x-99" leaves 7 and 3
        // in the order sent.
        storedFreeSpins = (2, "7-3-x-99");
        nextResult = losingSpin with { RemainingFreeSpins = 1 };
        // The layouts have different buttons for the way back to the room selection.
        Host.Click(usesWindowBlind ? "bird/back" : "strip/bet/open");
        Host.Advance(0.4);
        Host.Click("tiles/bet 1000");
        Host.Advance(1);
        Assert.Equal("Miễn phí", GetText("total"));
        Assert.Equal("2", Host.Find("free spins/badge/number").Get<Label>().Text);
        SpinAndWait();
        nextResult = losingSpin;
        SpinAndWait();
        Host.Click("strip/spin"); // a press just after the last free spin must not start a paid spin
        Host.Advance(1);
        // One paid and two free spins so far: the press above was ignored.
        Assert.Equal(3, spinRequests.Count);
        SpinAndWait();
        Assert.Equal(["000003E8" + FormatLines(7, 3) + "00" + RequestEnd, "000003E8" + FormatLines(7, 3) + "00" + RequestEnd, "000003E8" + FormatLines(0, 2, 4) + "00" + RequestEnd], spinRequests[1..]);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_recharge_button_is_hidden_during_a_store_review(bool isStoreReview)
    {
        client.Session.storeReviewMode = isStoreReview;
        OpenGame(usesWindowBlind: false);
        Assert.Equal(!isStoreReview, Host.Find("bird/top/corner/recharge").Active);
    }

    /// <summary>During free spins the machine sways, but only after it has risen out of the lake.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.3)]
    public void The_slot_machine_rises_completely_before_it_starts_to_sway(double replyDelaySeconds)
    {
        // Takes the place of the constructor's handler, which would report no free spins. A delay
        // of 0.3 seconds lets the reply arrive within the 0.6 seconds that OpenGame waits, while
        // the room is still opening.
        client.Server.OnPlayerCommand("EGYPT.GET_INFO_DETAIL", (player, _) => client.Server.Clock.After(replyDelaySeconds, () =>
            player.Reply("EGYPT.GET_INFO_DETAIL", static reply => reply.WriteInt(2).WriteInt(0).WriteString("7-3").WriteInt(1_000))));
        OpenGame(usesWindowBlind: true);
        (float minOffset, float maxOffset) = (0, 0);
        // Samples four seconds in steps of 0.1. A sway that began before the machine was fully up
        // would show as a negative offset, so the minimum has to stay exactly 0 while the maximum
        // reaches about 3.
        for (int i = 0; i < 40; i++)
        {
            float offset = Host.Find("bird/machine").DrawOffset.Y;
            (minOffset, maxOffset) = (Math.Min(minOffset, offset), Math.Max(maxOffset, offset));
            Host.Advance(0.1);
        }

        Assert.Equal((0, 3), (minOffset, MathF.Round(maxOffset)));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_refused_spin_restores_the_previous_symbols(bool usesWindowBlind)
    {
        OpenGame(usesWindowBlind);
        IReadOnlyList<int> previousSymbols = Game.Reels.Symbols;
        // Makes the server refuse the spin. Autoplay is used for the press because a refusal must
        // also end it: after three seconds there is still only one request.
        nextResult = null;
        Host.Click("strip/automatic");
        Host.Advance(3);
        Assert.Equal((1, false, false, true), (spinRequests.Count, Game.Turns.IsBusy, Game.Turns.IsAutoplayOn, Game.Reels.IsStopped));
        Assert.Equal(previousSymbols, Game.Reels.Symbols);
        if (usesWindowBlind)
        {
            // The blind has gone up again, to within 1 of its raised position.
            Assert.Equal(548, Host.Find("window/blind").DrawOffset.Y, 1f);
        }

        Host.PressKey(Key.Escape); // closes the message box
        Host.Advance(0.3);
        // The refusal must not block the game, so an ordinary spin has to reach the server
        // afterwards.
        nextResult = winningSpin;
        SpinAndWait();
        Assert.Equal(2, spinRequests.Count);
    }

    /// <summary>After a loss, the pause is as long as after the last win.</summary>
    [Fact]
    public void The_pause_after_a_spin_depends_on_its_result()
    {
        OpenGame(usesWindowBlind: true);
        // The order matters, since the pause after a loss depends on what came before: 1.1 seconds
        // for the first spin, but 2.1 for the same result after a win. Moving an entry changes the
        // expected numbers.
        foreach ((ScriptedSpin result, double pauseSeconds) in new[] { (losingSpin, 1.1), (winningSpin, 2.4), (losingSpin, 2.1), (winningSpin with { IsBigWin = true }, 5.4), (winningSpin with { IsJackpot = true }, 5.4) })
        {
            nextResult = result;
            int requestsBefore = spinRequests.Count;
            double pressTime = Host.Now;
            Host.Click("strip/spin");
            Host.AdvanceUntil(() => spinRequests.Count > requestsBefore);
            // From the press to the request, about a second passes in this layout. The pause is
            // therefore measured from the request and not from the press; for 2.4 seconds, the
            // range is 2.35 to 2.5.
            Assert.InRange(Host.Now - pressTime, 0.95, 1.1);
            double requestTime = Host.Now;
            Host.AdvanceUntil(() => !Game.Turns.IsBusy);
            Assert.InRange(Host.Now - requestTime, pauseSeconds - 0.05, pauseSeconds + 0.1);
        }
    }

    [Fact]
    public void Each_winning_line_plays_a_sound()
    {
        OpenGame(usesWindowBlind: true);
        List<string> playedSounds = [];
        Host.Engine.Sounds.HasDevice = true;
        Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        nextResult = winningSpin with { WinningLines = [(12, 4, 5), (3, 4, 3)] };
        Host.Click("strip/spin");
        Host.Advance(4);
        // Exactly two, so no line repeats its sound within the four seconds.
        Assert.Equal(2, playedSounds.Count(static name => name.StartsWith("win_line_")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_single_winning_line_is_drawn_only_once(bool usesWindowBlind)
    {
        OpenGame(usesWindowBlind);
        nextResult = winningSpin;
        Host.Click("strip/spin");
        Host.AdvanceUntil(() => Host.Root.FindAll<PearlWinLine>().Any(), conditionDescription: "the winning line");
        PearlWinLine line = Host.Root.FindAll<PearlWinLine>().Single();
        Host.Advance(3);
        // Compares the object and not just the number, because a line that was removed and drawn
        // again would also be found once.
        Assert.Same(line, Host.Root.FindAll<PearlWinLine>().Single());
    }

    [Fact]
    public void The_back_button_leads_through_the_room_selection_to_the_lobby()
    {
        OpenGame(usesWindowBlind: true);
        Host.Click("strip/spin");
        Host.Click("bird/back"); // leaving is not possible while the blind is down
        Host.Advance(0.2);
        Assert.True(Host.Find("bird/machine").Active);
        // The early press is not lost: the game leaves the room by itself when the turn has ended.
        Host.AdvanceUntil(() => !Game.Turns.IsBusy);
        Host.Advance(0.4);
        Assert.False(Host.Find("bird/machine").Active);
        Host.Click("bets/trial");
        Host.Advance(1);
        // Trial mode has a fixed bet of 10,000, which is 00002710 in the request below, and plays
        // all 20 lines with the flag "01".
        Assert.Equal(("10,000", "Chơi thử"), (GetText("bet/number"), GetText("total")));
        nextResult = losingSpin with { IsTrial = true };
        SpinAndWait();
        Assert.StartsWith("00002710" + FormatLines([.. Enumerable.Range(0, 20)]) + "01", spinRequests[^1]);
        Host.Click("bird/back");
        Host.Advance(0.4);
        Host.Click("tiles/bet 1000"); // the same room as before: its free spins are requested again
        Host.Advance(1);
        // One request for each visit to the paid room; the trial in between asks for no free
        // spins.
        Assert.Equal([1_000, 1_000], requestedBets);
        Host.Click("bird/back");
        Host.Advance(0.4);
        Host.Click("bird/back");
        Host.Advance(0.4);
        Assert.Equal("Lobby", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void A_double_click_on_the_back_button_leads_only_to_the_room_selection()
    {
        OpenGame(usesWindowBlind: true);
        Host.Click("bird/back");
        Host.Advance(0.15);
        // Presses the place of the button 0.15 seconds later, while the change to the room
        // selection is still under way. A second step back would end in the lobby.
        Host.ClickAt(TestHost.GetCentre(Host.Find("bird/back")));
        Host.Advance(0.4);
        Assert.Equal("Bird", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void The_dragons_head_does_not_jump_when_the_window_blind_begins_to_fall()
    {
        OpenGame(usesWindowBlind: true);
        // Lets the head come to rest, so that the first frame after the press can be compared with
        // a steady value.
        Host.Advance(1);
        Node head = Host.Find("dragon/head");
        float rotationAtRest = head.Rotation;
        Host.Click("strip/spin");
        Host.RunFrame();
        Assert.Equal(rotationAtRest, head.Rotation, 1f);
        Host.Advance(0.9);
        Assert.Equal(4, head.Rotation, 0.5f); // the head has followed the blind
    }

    /// <summary>
    /// The three moments fall within the time that OpenGame allows for the opening of a room, from
    /// just after the click to its end.
    /// </summary>
    [Theory]
    [InlineData(0.05)]
    [InlineData(0.3)]
    [InlineData(0.6)]
    public void The_Escape_key_returns_to_the_room_selection_while_a_room_opens(double seconds)
    {
        OpenGame(usesWindowBlind: true);
        Host.Click("bird/back");
        Host.Advance(0.4);
        Host.Click("tiles/bet 500");
        Host.Advance(seconds);
        Host.PressKey(Key.Escape);
        Host.Advance(1);
        Assert.Equal(("Bird", false, true), (Host.Engine.Scenes.CurrentName, Host.Find("bird/machine").Active, Host.Find("bird/bets").Active));
        // The interrupted opening must leave nothing behind: another room opens normally and shows
        // its own free spins.
        storedFreeSpins = (2, "0-1");
        Host.Click("tiles/bet 1000");
        Host.Advance(1);
        Assert.Equal((true, "Miễn phí"), (Host.Find("bird/machine").Active, GetText("total")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Big_wins_disappear_after_five_seconds_but_jackpots_stay(bool isJackpot)
    {
        OpenGame(usesWindowBlind: true);
        nextResult = winningSpin with { IsBigWin = !isJackpot, IsJackpot = isJackpot };
        Host.Click("strip/spin");
        Host.AdvanceUntil(() => Host.Root.FindAll<WinBoard>().Any(), maxSeconds: 3);
        // Time in a minimised window does not count towards the five seconds. After ten hidden
        // seconds the board must still be there at 4.9 visible ones and, unless it is a jackpot,
        // be gone at 5.4.
        Host.Engine.IsWindowMinimised = true;
        Host.Advance(10);
        Host.Engine.IsWindowMinimised = false;
        Host.Advance(4.9);
        Assert.Single(Host.Root.FindAll<WinBoard>());
        Host.Advance(0.5);
        Assert.Equal(isJackpot ? 1 : 0, Host.Root.FindAll<WinBoard>().Count());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_refused_request_for_bets_can_be_repeated(bool usesWindowBlind)
    {
        // OpenGame cannot be used here, as it would wait for stakes that the refusal holds back.
        PearlsGame.Add(Host.Engine, usesWindowBlind);
        Host.Engine.Preferences.Set("needGuide", 0); // the guide for new players must not cover the retry button
        client.Server.Options.ShouldRefuseCommand = static command => command == "EGYPT.GET_INFO";
        Host.Engine.Scenes.Load("Bird");
        Host.Advance(1);
        Host.Click("enter game");
        Host.PressKey(Key.Escape); // closes the message box
        Host.Advance(0.5);
        // The waiting ring must vanish with the refusal, or the player would seem to be waiting
        // still.
        Assert.Equal(0, Host.Find("bird/bets/waiting/ring").EffectiveOpacity);
        client.Server.Options.ShouldRefuseCommand = null;
        Host.Click("bird/bets/waiting/again");
        Host.AdvanceUntil(() => Host.Root.Find("tiles/bet 1000") != null, conditionDescription: "the stakes");
        // The retry button is checked one frame after the tiles appear, to give it time to hide.
        Host.RunFrame();
        Assert.False(Host.Find("bird/bets/waiting/again").Active);
    }

    [Fact]
    public void Trial_mode_is_available_before_the_bets_are_loaded()
    {
        // Receives the request and never answers, so the bets stay unknown for the whole test.
        client.Server.OnPlayerCommand("EGYPT.GET_INFO", static (_, _) => { });
        PearlsGame.Add(Host.Engine, usesWindowBlind: true);
        Host.Engine.Scenes.Load("Bird");
        Host.Advance(1);
        Host.Click("enter game");
        Host.Click("bets/trial");
        Host.Advance(1);
        SpinAndWait();
        Assert.StartsWith("00002710", Assert.Single(spinRequests));
    }

    [Fact]
    public void Selected_lines_apply_only_after_saving()
    {
        OpenGame(usesWindowBlind: true);
        ClickInLineSelection("none", "line 3", "cancel");
        Assert.Equal(20, Game.Stake.Lines.Count);
        ClickInLineSelection("odd", "save");
        // The buttons count lines from 1 and the stake from 0, so "odd" selects the even indexes.
        Assert.Equal([0, 2, 4, 6, 8, 10, 12, 14, 16, 18], Game.Stake.Lines);
        ClickInLineSelection("none", "save");
        Host.Click("strip/spin");
        Host.Advance(2);
        // Without lines the total is 0 and the press sends nothing.
        Assert.Equal(("0", 0), (GetText("total"), spinRequests.Count));

        // Opens the line selection, presses the buttons in turn and waits for it to close. The
        // last button must be "save" or "cancel", because the next call needs the button behind
        // it.
        void ClickInLineSelection(params string[] buttons)
        {
            Host.Click("strip/lines/choose");
            Host.Advance(0.3);
            foreach (string button in buttons)
            {
                Host.Click("machine/lines/" + button);
            }

            Host.Advance(0.3);
        }
    }

    /// <summary>
    /// A spin costs 500 on each of 20 lines, 10,000 in all, so 9,999 is one short. Three billion
    /// does not fit into an int and must not turn negative. With no gold, two stored free spins
    /// still allow a start.
    /// </summary>
    [Theory]
    [InlineData(9_999, 0)]
    [InlineData(10_000, 1)]
    [InlineData(3_000_000_000, 1)]
    [InlineData(0, 1, 2)]
    public void A_player_without_enough_gold_cannot_start_a_paid_spin(long gold, int expectedSpinCount, int freeSpins = 0)
    {
        storedFreeSpins = (freeSpins, "0-1");
        OpenGame(usesWindowBlind: true, 500);
        client.Session.UpdateBalance("chip", gold);
        Host.Click("strip/automatic");
        // Long enough for the first request, which leaves about a second after the press, but too
        // short for a second one.
        Host.Advance(1.5);
        Assert.Equal((expectedSpinCount, expectedSpinCount > 0), (spinRequests.Count, Game.Turns.IsAutoplayOn));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Autoplay_continues_after_the_bonus_game(bool usesWindowBlind)
    {
        client.Server.OnPlayerCommand("REDBLACK.START", static (player, _) => player.Reply("REDBLACK.START", static reply => reply.WriteInt(0).WriteString("BLACK").WriteBool(false)));
        OpenGame(usesWindowBlind);
        // Stays in force for all spins, so each round leads to another bonus game.
        nextResult = winningSpin with { BonusSize = 5 };
        Host.Click("strip/automatic");
        for (int round = 1; round <= 2; round++)
        {
            Host.AdvanceUntil(() => Host.Root.Find("egg1/egg") != null, conditionDescription: "the eggs");
            // The count equals the round, so autoplay sends nothing while the eggs are shown.
            Assert.Equal(round, spinRequests.Count);
            Host.Advance(0.5);
            Host.Click("egg1/egg");
            Host.AdvanceUntil(() => Host.Root.Find("egg1/egg") == null, conditionDescription: "the return to the slot");
        }

        // After the second bonus game, autoplay must go on by itself with a third spin.
        Host.Advance(3.5);
        Assert.Equal(3, spinRequests.Count);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Only_the_second_layout_starts_a_bonus_game_without_a_winning_line(bool usesWindowBlind)
    {
        OpenGame(usesWindowBlind);
        nextResult = losingSpin with { BonusSize = 5 };
        Host.Click("strip/spin");
        Host.Advance(7);
        // With the blind, the bonus size alone is enough; the other layout shows no eggs without a
        // winning line, even after seven seconds.
        Assert.Equal(usesWindowBlind, Host.Root.Find("egg1/egg") != null);
    }

    [Fact]
    public void The_help_window_has_a_link_to_the_egg_guide()
    {
        OpenGame(usesWindowBlind: false);
        Host.Click("guide button");
        Host.Advance(0.5);
        Host.Click("guide/window/eggs");
        Host.Advance(0.5);
        // The link replaces the help window by the egg guide, so the two are never open together
        // here.
        Assert.Equal((false, true, 3), (Host.Find("bird/guide").Active, Host.Find("bird/eggs").Active, Host.Find("eggs/window/brings").Children.Count));
        Assert.Equal("pearls/dragon-head-glad", Host.Find("dragon/head").Get<Picture>().Name);
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Assert.False(Host.Find("bird/eggs").Active);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_egg_guide_opens_even_if_the_server_sends_no_prizes(bool sendsOnlyBets)
    {
        client.Server.OnPlayerCommand("EGYPT.GET_INFO", (player, _) => player.Reply("EGYPT.GET_INFO", reply =>
        {
            // One bet of 1,000. In the first case the reply ends here, and reading it must cope
            // with the missing list of prizes; in the second a single prize follows, and the guide
            // must show its three eggs all the same.
            reply.WriteByte(1).WriteInt(1_000);
            if (!sendsOnlyBets)
            {
                reply.WriteByte(1).WriteByte(12).WriteByte(3).WriteString("Đỏ Đen x10");
            }
        }));
        OpenGame(usesWindowBlind: false);
        Host.Click("guide button");
        Host.Advance(0.5);
        Host.Click("guide/window/eggs");
        Host.Advance(0.5);
        Assert.Equal(3, Host.Find("eggs/window").FindAll<Picture>().Count(static picture => picture.Node.Name == "egg"));
    }

    [Theory]
    [InlineData("guide/window/symbols")]
    [InlineData("eggs/window/brings")]
    public void Prizes_that_arrive_late_appear_in_the_open_guide(string prizeList)
    {
        // The reply takes two seconds, so the guide is already open, and still without the prize,
        // when it arrives.
        client.Server.OnPlayerCommand("EGYPT.GET_INFO", (player, _) => client.Server.Clock.After(2, () => player.Reply("EGYPT.GET_INFO", static reply =>
            reply.WriteByte(1).WriteInt(1_000).WriteByte(1).WriteByte(3).WriteByte(5).WriteString("Đỏ Đen x10"))));
        PearlsGame.Add(Host.Engine);
        Host.Engine.Scenes.Load("Bird");
        Host.Advance(1);
        Host.Click("enter game");
        Host.PressKey(Key.Escape); // closes the bet picker
        Host.Advance(0.3);
        Host.Click("guide button");
        Host.Advance(0.3);
        if (prizeList.StartsWith("eggs"))
        {
            Host.Click("guide/window/eggs");
            Host.Advance(0.3);
        }

        Assert.False(ShowsPrize());
        Host.Advance(6); // each window sends a request of its own
        Assert.True(ShowsPrize());

        bool ShowsPrize() => Host.Find(prizeList).FindAll<Label>().Any(static label => label.Text.Contains("Đỏ Đen x10"));
    }

    [Fact]
    public void Reels_cause_ripples_and_turn_the_dragons_head_when_they_stop()
    {
        OpenGame(usesWindowBlind: false);
        Host.Click("strip/spin");
        // The waits follow each other in time: first the ring on the water grows, then the head
        // turns past 3, and after the turn it comes back to 0.
        Host.AdvanceUntil(() => Host.Find("rings/ring").Zoom > 1.1f, maxSeconds: 3, conditionDescription: "the rings on the water");
        Host.AdvanceUntil(() => Host.Find("dragon/head").Rotation > 3, maxSeconds: 3, conditionDescription: "the dragon to turn its head");
        Host.AdvanceUntil(() => !Game.Turns.IsBusy);
        Host.Advance(0.5);
        Assert.Equal(0, Host.Find("dragon/head").Rotation, 0.1f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void The_dragon_dives_for_a_jackpot_and_returns_with_the_next_spin(int freeSpins)
    {
        OpenGame(usesWindowBlind: false);
        // The remaining free spin in the second case must not keep autoplay going: a jackpot stops
        // it either way, which the count of one request shows later.
        nextResult = winningSpin with { IsJackpot = true, WinAmount = 35_208_400, RemainingFreeSpins = freeSpins };
        Host.Click("strip/automatic");
        Host.Advance(6);
        // A negative offset is downwards, so the dragon is under water.
        Assert.True(Host.Find("bird/dragon").DrawOffset.Y < -100);
        Assert.Equal("35,208,400", Host.Root.FindAll<WinBoard>().Single().Node.Get<Label>("sum").Text);
        Host.AdvanceUntil(() => !Game.Turns.IsBusy);
        Host.Advance(3);
        Assert.Equal((1, false), (spinRequests.Count, Game.Turns.IsAutoplayOn));
        nextResult = losingSpin;
        // This spin clears the jackpot board and brings the dragon back up.
        SpinAndWait();
        Assert.Empty(Host.Root.FindAll<WinBoard>());
        Assert.Equal(0, Host.Find("bird/dragon").DrawOffset.Y, 0.1f);
    }
}

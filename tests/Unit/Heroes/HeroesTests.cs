/*
 * Drives the superhero slot in a full client against a practice server whose spin replies are
 * scripted. The constructor logs in and replaces the handler for spins, which records each request
 * as hex text and answers with the current result. A test sets that result, opens the game at a
 * stake, presses controls and advances the clock, then checks labels, requests and the state of
 * the turns and the stake. Tests that need special history or free spin replies register their own
 * handlers, before the step that triggers the request.
 */
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.Heroes;

/// <summary>Tests for the slot with the superheroes. Each test determines the results of the spins.</summary>
public sealed class HeroesTests : IDisposable
{
    /// <summary>
    /// Shared by all tests, which change it only through with expressions; these make a copy and
    /// leave this value as it is.
    /// </summary>
    private static readonly ScriptedSpin buffaloWin = new(7, 1, 2, 7, 3, 4, 7, 5, 6, 1, 2, 3, 4, 5, 6) { WinAmount = 700, WinningLines = [(2, 7, 3)] };

    private readonly TestClient client = TestClient.CreateFullClient();
    private readonly List<string> spinRequests = [];
    /// <summary>
    /// Stays in force for every following spin until a test replaces it. Null makes the server
    /// refuse the spin.
    /// </summary>
    private ScriptedSpin? nextResult = buffaloWin;

    public HeroesTests()
    {
        client.LogIn();
        Host.Engine.Preferences.Set("needGuide", 2);
        client.Server.OnPlayerCommand("RIDERIR.START", (player, request) =>
        {
            // Recorded before the result is looked up, so refused spins count as requests too. The
            // number of bytes is read once, before the first ReadByte shortens the rest, and the
            // cast keeps each value to two hex digits.
            spinRequests.Add(string.Concat(Enumerable.Range(0, request.RemainingBytes).Select(_ => $"{(byte)request.ReadByte():X2}")));
            (nextResult ?? throw new RefusedException("Hệ thống đang bận.")).SendReply(player, "RIDERIR.START");
        });
        // 50 gold is below the limit of bet times bonus size, so the first stone opened ends the
        // bonus game.
        client.Server.OnPlayerCommand("XBOX.START", static (player, _) => player.Reply("XBOX.START", static reply => reply.WriteInt(50)));
    }

    private TestHost Host => client.Host;
    /// <summary>
    /// Looked up on each use, because the node exists only while the scene is loaded.
    /// </summary>
    private SlotGame Game => Host.Find("chest").Get<SlotGame>();

    public void Dispose() => client.Dispose();

    /// <summary>
    /// The stake tiles appear some time after the scene is loaded, so their arrival is awaited
    /// before anything is clicked. The stake must be one that has a tile.
    /// </summary>
    private void OpenGame(int bet = 100)
    {
        Host.Engine.Scenes.Load("Chest");
        Host.AdvanceUntil(() => Host.Root.Find($"chest/bets/bet {bet}") != null, conditionDescription: "the stakes");
        Host.Advance(0.3);
        Host.Click("enter game");
        Host.Click($"chest/bets/bet {bet}");
        Host.Advance(0.3);
    }

    /// <summary>
    /// Builds the expected hex text: the bet in 8 digits, the lines with their count in front, the
    /// trial flag, a text with its length of 11 (000B) and two bytes per letter, and a final 01.
    /// The letter d, for example, becomes 0064.
    /// </summary>
    private static string FormatSpinRequest(string bet, string lines, string trial) => bet + lines + trial + "000B" + string.Concat("dazederevuz".Select(static letter => $"00{(int)letter:X2}")) + "01";

    /// <summary>
    /// The second case has both a bonus game and free spins and expects only the bonus game to be
    /// announced. The third expects no announcement at all.
    /// </summary>
    [Theory]
    [InlineData(0, 3, "+3 lượt miễn phí")]
    [InlineData(2, 3, "Đào vàng!")]
    [InlineData(0, 0, "")]
    public void Free_spins_and_bonus_games_are_announced_after_a_spin(int bonus, int freeSpins, string message)
    {
        nextResult = buffaloWin with { WinAmount = 0, BonusSize = bonus, RemainingFreeSpins = freeSpins };
        OpenGame();
        Host.Click("strip/spin");
        // Both conditions are needed: reels at rest do not show by themselves that the spin was
        // sent.
        Host.AdvanceUntil(() => spinRequests.Count > 0 && Game.Reels.IsStopped);
        Host.Advance(0.8);
        Node winTotal = Host.Find("machine/sum");
        Assert.Equal(message, winTotal.Active ? winTotal.Get<Label>("title").Text : "");
        Host.Advance(2);
        Assert.False(winTotal.Active);
    }

    [Fact]
    public void Reached_achievements_remain_when_their_spins_leave_the_history()
    {
        // Five spins with three wins in a row between two losses, which gives 5 / 50 and 3 / 10
        // below.
        foreach (int goldChange in (int[])[-2_000, 4_000, 4_000, 26_000, -2_000])
        {
            AddSpinToHistory(goldChange);
        }

        client.Server.History.AddEntry(client.Account!, "xbox", "Đào vàng", 0, 5_000); // a bonus game, which does not count as a spin
        OpenGame();
        Assert.Equal(["Đã đạt", "5 / 50", "3 / 10", "Đã đạt", "2,000 / 20,000", "Đã đạt"], ReadAchievements(expectedHistoryRows: 6));
        AddSpinToHistory(-2_000);
        // One more loss raises the number of spins but leaves 3 / 10, so the best series counts
        // and not the current one.
        Assert.Equal(["Đã đạt", "6 / 50", "3 / 10", "Đã đạt", "2,000 / 20,000", "Đã đạt"], ReadAchievements(expectedHistoryRows: 7));
        for (int i = 0; i < 60; i++)
        {
            AddSpinToHistory(-2_000);
        }

        // The sixty losses have pushed the wins out of the loaded history, so the unfinished
        // series falls to 0 / 10, while achievements already reached stay reached. The window
        // shows 20 rows at first, however many spins there are.
        Assert.Equal(["Đã đạt", "Đã đạt", "0 / 10", "Đã đạt", "2,000 / 20,000", "Đã đạt"], ReadAchievements(expectedHistoryRows: 20));

        void AddSpinToHistory(int goldChange) => client.Server.History.AddEntry(client.Account!, Korval.Games.Heroes.HeroesGame.Info.ServerKey, "Siêu anh hùng", 2_000, goldChange);

        // The history window always opens with the list of spins.
        string[] ReadAchievements(int expectedHistoryRows)
        {
            Host.Click("chest/history button");
            Host.Advance(1);
            Assert.Equal(expectedHistoryRows, Host.Find("plays/rows/content").Children.Count);
            Host.Click("history/pages/tab1");
            Host.Advance(1);
            string[] progressTexts = [.. Host.Find("achievements").Children.Select(static row => row.Get<Label>("count").Text)];
            Host.PressKey(Key.Escape);
            Host.Advance(1);
            return progressTexts;
        }
    }

    [Fact]
    public void An_achievement_is_stored_immediately_after_the_spin()
    {
        OpenGame();
        nextResult = buffaloWin with { WinAmount = 400_000 };
        Host.Click("strip/spin");
        Host.AdvanceUntil(() => !Game.Turns.IsBusy, maxSeconds: 30);
        client.Server.OnPlayerCommand("MATCH.HISTORY", static (player, _) => player.Reply("MATCH.HISTORY", static reply => reply.WriteByte(0))); // the history no longer contains the spin
        Host.Click("chest/history button");
        Host.Advance(1);
        Host.Click("history/pages/tab1");
        Host.Advance(1);
        // With an empty history the counters are 0, so the two reached achievements can only come
        // from what was stored when the spin ended.
        Assert.Equal(["Đã đạt", "0 / 50", "0 / 10", "0 / 3", "0 / 20,000", "Đã đạt"], Host.Find("achievements").Children.Select(static row => row.Get<Label>("count").Text));
    }

    [Fact]
    public void The_history_does_not_reveal_the_result_while_the_reels_spin()
    {
        int historyRequestCount = 0;
        // Only counts the requests and sends no reply, which is enough to see when the client
        // asks.
        client.Server.OnPlayerCommand("MATCH.HISTORY", (_, _) => historyRequestCount++);
        OpenGame();
        Host.Click("strip/spin");
        Host.AdvanceUntil(() => spinRequests.Count > 0);
        Host.Click("chest/history button");
        Host.Advance(0.3);
        Host.Click("history/pages/tab1");
        Host.Advance(0.2);
        // Neither opening the window nor changing the tab has sent a request yet. It follows once
        // the reels have stopped.
        Assert.Equal((0, false), (historyRequestCount, Game.Reels.IsStopped));
        Host.AdvanceUntil(() => historyRequestCount > 0);
        Assert.True(Game.Reels.IsStopped);
    }

    [Fact]
    public void Loading_the_history_stops_when_a_page_contains_nothing_new()
    {
        List<int> pages = [];
        client.Server.OnPlayerCommand("MATCH.HISTORY", (player, request) =>
        {
            // The text in front of the page number must be read first to reach it.
            request.ReadString();
            pages.Add(request.ReadByte());
            // Each page returns the same entry with the id 7. Page 1 is new, page 2 repeats it,
            // and so page 3 is not requested.
            player.Reply("MATCH.HISTORY", static reply => reply.WriteByte(1).WriteLong(7).WriteString("21:04 15/08").WriteString("").WriteString("100").WriteString("-100").WriteString("9900"));
        });
        OpenGame();
        Host.Click("chest/history button");
        Host.Advance(2);
        Assert.Equal([1, 2], pages);
        Host.Click("history/pages/tab1");
        Host.Advance(2);
        // The tab with the achievements loads the history from page 1 again and stops at the same
        // point.
        Assert.Equal([1, 2, 1, 2], pages);
    }

    [Fact]
    public void The_last_free_spin_shows_the_total_won_in_all_free_spins()
    {
        OpenGame();
        // The first spin is paid for and wins the free spins. Only the two after it are free, so
        // the total is 2 x 700 = 1,400.
        foreach (int remaining in new[] { 2, 1, 0 })
        {
            nextResult = buffaloWin with { RemainingFreeSpins = remaining };
            Host.Click("strip/spin");
            Host.AdvanceUntil(() => !Game.Turns.IsBusy);
            Host.Advance(1.5);
        }

        Assert.Equal("Tổng thưởng +1,400", Host.Find("machine/sum").Get<Label>("title").Text);
    }

    [Fact]
    public void Autoplay_waits_until_the_free_spin_total_has_been_shown()
    {
        OpenGame();
        foreach (int remaining in new[] { 2, 1 })
        {
            nextResult = buffaloWin with { RemainingFreeSpins = remaining };
            Host.Click("strip/spin");
            Host.AdvanceUntil(() => !Game.Turns.IsBusy);
            Host.Advance(1.5);
        }

        // This result ends the free spins without a win, so the total is the 700 of the one free
        // spin before it.
        nextResult = buffaloWin with { WinAmount = 0, WinningLines = [] };
        Game.Turns.IsAutoplayOn = true;
        Host.AdvanceUntil(() => !Game.Turns.IsBusy);
        // The total is still shown and no spin has begun after 1.9 seconds; half a second later
        // autoplay has started the next one.
        Host.Advance(1.9);
        Assert.Equal((false, "Tổng thưởng +700"), (Game.Turns.IsBusy, Host.Find("machine/sum").Get<Label>("title").Text));
        Host.Advance(0.5);
        Assert.True(Game.Turns.IsBusy);
    }

    [Fact]
    public void Trial_mode_has_its_own_bet()
    {
        // The count of 20 lines (hex 14), followed by the line numbers 00 to 13 in hex.
        string allLines = "14" + string.Concat(Enumerable.Range(0, 20).Select(static line => $"{line:X2}"));
        OpenGame();
        Host.Click("strip/spin");
        Host.Advance(0.4);
        // The request is not sent at the moment of the press: 0.4 seconds later there is still
        // none.
        Assert.Empty(spinRequests);
        Host.Advance(6);
        Assert.Equal(FormatSpinRequest("00000064", allLines, "00"), Assert.Single(spinRequests));

        Host.Click("strip/bet/open");
        Host.Advance(0.3);
        Assert.Equal(["bet 100", "bet 1000", "bet 10000"], Host.Find("bets/tiles").Children.Select(static tile => tile.Name));
        Host.Click("bets/trial");
        Host.Advance(0.3);
        nextResult = buffaloWin with { IsBigWin = true, IsTrial = true };
        for (int i = 0; i < 2; i++)
        {
            Host.Click("strip/spin"); // also works while a big win is shown
            Host.Advance(4);
            Host.Click("strip/spin"); // ends the count-up, so that the next press starts a spin
            Host.Advance(0.3);
        }

        // The trial bet is 500 (hex 1F4) and its flag is 01. The first request is skipped because
        // it was made with the normal bet of 100.
        Assert.Equal([FormatSpinRequest("000001F4", allLines, "01"), FormatSpinRequest("000001F4", allLines, "01")], spinRequests[1..]);
        Host.Click("trial/text"); // a click on the text next to the switch counts, too
        Host.Advance(0.1);
        Assert.Equal((100, false), (Game.Stake.Bet, Game.Stake.IsTrial));
    }

    [Fact]
    public void Free_spins_from_an_earlier_visit_keep_their_lines()
    {
        client.Server.OnPlayerCommand("RIDERIR.GET_INFO_DETAIL", static (player, request) =>
        {
            int bet = request.ReadInt();
            player.Reply("RIDERIR.GET_INFO_DETAIL", reply => reply.WriteInt(bet == 1_000 ? 3 : 0).WriteInt(0).WriteString(bet == 1_000 ? "2-5-x-99-7" : "").WriteInt(bet));
        });
        OpenGame(1_000);
        Assert.Equal("3", Host.Find("chest/free spins/number").Get<Label>().Text);
        Assert.True(Host.Find("chest/storm").Active);
        Host.Click("strip/spin");
        Host.Advance(6);
        Assert.Equal(FormatSpinRequest("000003E8", "03020507", "00"), Assert.Single(spinRequests));
        Host.Advance(1);
        // The result of the spin reports no remaining free spins, which replaces the 3 from the
        // server's first reply and ends the storm.
        Assert.False(Host.Find("chest/storm").Active);
    }

    /// <summary>The free spins were won with three lines, but all twenty lines are selected now.</summary>
    [Fact]
    public void Autoplay_stops_if_the_price_rises_after_the_free_spins()
    {
        client.Server.OnPlayerCommand("RIDERIR.GET_INFO_DETAIL", static (player, _) => player.Reply("RIDERIR.GET_INFO_DETAIL", static reply => reply.WriteInt(2).WriteInt(0).WriteString("2-5-7").WriteInt(1_000)));
        OpenGame(1_000);
        Host.Click("strip/automatic");
        foreach (int remaining in new[] { 1, 0 })
        {
            nextResult = buffaloWin with { WinAmount = 0, WinningLines = [], RemainingFreeSpins = remaining };
            // Waits for the number to leave its old value: first from 2 to 1, then from 1 to 0. A
            // missing FreeSpins object also ends the wait, so it does not matter whether the last
            // spin leaves 0 or null.
            Host.AdvanceUntil(() => Game.Stake.FreeSpins?.Remaining != remaining + 1);
        }

        Assert.True(Game.Turns.IsAutoplayOn); // a press on the autoplay button now is meant to stop autoplay
        Host.AdvanceUntil(() => !Game.Turns.IsAutoplayOn);
        Host.Advance(0.3);
        Host.ClickAt(TestHost.GetCentre(Host.Find("strip/automatic"))); // this press comes just after autoplay has ended and must not switch it on again
        Host.Advance(10);
        // Only the two free spins were sent. The next one would have cost the price of twenty
        // lines instead of three.
        Assert.Equal((2, false), (spinRequests.Count, Game.Turns.IsAutoplayOn));
        Host.Click("strip/automatic"); // enough time has passed: this press switches autoplay on
        Host.AdvanceUntil(() => spinRequests.Count == 4, maxSeconds: 20);
    }

    /// <summary>
    /// The reply with the stored free spins can arrive after a spin that has already used one of them. The player must not pay for a
    /// spin that is shown as free.
    /// </summary>
    [Theory]
    [InlineData(1, 0, null)]
    [InlineData(3, 2, "0002")]
    public void A_late_reply_does_not_overwrite_the_number_of_free_spins(int reportedFreeSpins, int remaining, string? expectedLines)
    {
        // The delay on the server's clock lets the spin result arrive before this reply.
        client.Server.OnPlayerCommand("RIDERIR.GET_INFO_DETAIL", (player, _) => client.Server.Clock.After(4, () =>
            player.Reply("RIDERIR.GET_INFO_DETAIL", reply => reply.WriteInt(reportedFreeSpins).WriteInt(0).WriteString("0-2").WriteInt(1_000))));
        nextResult = buffaloWin with { RemainingFreeSpins = remaining };
        OpenGame(1_000);
        Host.Click("strip/spin");
        Host.AdvanceUntil(() => Game.Stake.AreFreeSpinsKnown, conditionDescription: "the spin");
        // Long enough for the delayed reply to arrive, as it is the one that could overwrite the
        // number.
        Host.Advance(8);
        Assert.Equal((remaining, expectedLines), (Game.Stake.FreeSpins?.Remaining ?? 0, Game.Stake.FreeSpins is { } free ? string.Concat(free.Lines.Select(static line => $"{line:X2}")) : null));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_bonus_game_does_not_switch_autoplay_on_or_off(bool usesAutoplay)
    {
        nextResult = buffaloWin with { BonusSize = 5 };
        OpenGame();
        for (int round = 1; round <= 2; round++)
        {
            if (round == 2 && !usesAutoplay)
            {
                Host.AdvanceUntil(() => !Game.Turns.IsBusy);
                Host.Click("strip/spin"); // this press only ends the count-up of the bonus total
                Host.Advance(0.8);
            }

            // With autoplay the button is pressed only in round 1, and the second spin must start
            // by itself. Without it, each round needs its own press.
            if (round == 1 || !usesAutoplay)
            {
                Host.Click(usesAutoplay ? "strip/automatic" : "strip/spin");
            }

            Host.AdvanceUntil(() => Host.Root.Find("chest/xbox") != null, maxSeconds: 12, conditionDescription: "the bonus game");
            Assert.Equal(round, spinRequests.Count);
            Host.Advance(0.5);
            Host.Click("stone4/closed");
            Host.AdvanceUntil(() => Host.Root.Find("chest/xbox") == null, maxSeconds: 9, conditionDescription: "the return to the slot");
        }

        Host.Advance(5); // the bonus total is shown for a while
        // Autoplay goes on to a third spin after the second bonus game. Without autoplay the
        // number stays at the two spins started by hand.
        Assert.Equal(usesAutoplay ? 3 : 2, spinRequests.Count);
    }

    [Fact]
    public void A_refused_spin_ends_autoplay()
    {
        OpenGame();
        // Makes the server refuse the spin that autoplay is about to start.
        nextResult = null;
        Host.Click("strip/automatic");
        Host.Advance(2.2);
        Assert.Equal(("Chest", false, false), (Host.Engine.Scenes.CurrentName, Game.Turns.IsBusy, Game.Turns.IsAutoplayOn));
        Assert.True(Game.Reels.IsStopped);
        Host.PressKey(Key.Escape); // closes the message box
        Host.Advance(0.5);
        Host.Click("chest/back");
        Host.Advance(1);
        Assert.Equal("Lobby", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void Scrolling_to_the_end_of_the_history_loads_older_spins()
    {
        List<int> pages = [];
        client.Server.OnPlayerCommand("MATCH.HISTORY", (player, request) =>
        {
            request.ReadString();
            int page = request.ReadByte();
            pages.Add(page);
            // The ids fall without overlap, from 980 to 961 on page 1 and from 960 to 941 on page
            // 2, so each row is new. Page 3 is empty.
            player.Reply("MATCH.HISTORY", reply => reply.WriteList([.. Enumerable.Range(0, page < 3 ? 20 : 0)], (row, i) => row
                .WriteLong(1_000 - 20 * page - i).WriteString("21:04 15/08").WriteString("").WriteString("100").WriteString("-100").WriteString("9900")));
        });
        OpenGame();
        Host.Click("chest/history button");
        Host.Advance(0.5);
        ScrollView rows = Host.Find("chest/history/rows").Get<ScrollView>();
        Assert.Equal([1], pages);
        for (int i = 0; i < 4; i++)
        {
            // Read again in each pass, because the end of the list moves down when older rows are
            // added.
            rows.Offset = rows.MaxOffset;
            Host.Advance(0.3);
        }

        // Four scrolls cause only two further requests: the empty page 3 marks the end of the
        // history.
        Assert.Equal([1, 2, 3], pages);
        Assert.Equal(40, Host.Find("chest/history/rows").FindAll<DrawingView>().Count(static view => view.Node.Name == "row"));
    }

    [Fact]
    public void The_list_of_best_wins_always_opens_on_the_jackpot_tab()
    {
        client.Server.OnPlayerCommand("RIDERIR.GLORY_BOARD", static (player, _) => player.Reply("RIDERIR.GLORY_BOARD", static reply => reply
            .WriteList(["t|havy|100|5|true|false", "t|hovan|100|5|false|true", "t|mimi|100|5|false|false"], static (row, text) => row.WriteString(text))));
        OpenGame();
        // Starting with tab1 matters: the window is closed while that tab is selected, so the
        // second opening shows whether it returns to the jackpot tab.
        foreach (string tab in (string[])["tab1", "tab0"])
        {
            Host.Click("chest/best wins button");
            Host.Advance(0.5);
            Assert.Equal("havy", GetOnlyRow().Get<Label>("text").Text);
            Host.Click("chest/best wins/tabs/" + tab);
            Assert.Equal(tab == "tab0" ? "havy" : "hovan", GetOnlyRow().Get<Label>("text").Text);
            Host.PressKey(Key.Escape);
            Host.Advance(0.5);
        }

        // Fails unless exactly one row is shown, which also proves that the entries of the other
        // tab are hidden.
        Node GetOnlyRow() => Assert.Single(Host.Find("chest/best wins/rows/content").Children, static child => child.Name == "row");
    }
}

using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.Heroes;

/// <summary>The screen of the heroes' slot; the server draws what a test wants.</summary>
public sealed class HeroesTests : IDisposable
{
    private static readonly SlotPlay buffaloes = new(7, 1, 2, 7, 3, 4, 7, 5, 6, 1, 2, 3, 4, 5, 6) { Won = 700, Lines = [(2, 7, 3)] };

    private readonly TestClient client = TestClient.Whole();
    private readonly List<string> asked = [];
    private SlotPlay? play = buffaloes;

    public HeroesTests()
    {
        client.LogIn();
        Host.Engine.Preferences.Set("needGuide", 2);
        client.Server.OnPlayerCommand("RIDERIR.START", (player, request) =>
        {
            asked.Add(string.Concat(Enumerable.Range(0, request.RemainingBytes).Select(_ => $"{(byte)request.ReadByte():X2}")));
            (play ?? throw new RefusedException("Hệ thống đang bận.")).Answer(player, "RIDERIR.START");
        });
        client.Server.OnPlayerCommand("XBOX.START", static (player, _) => player.Reply("XBOX.START", static reply => reply.WriteInt(50)));
    }

    private TestHost Host => client.Host;
    private SlotGame Game => Host.Find("chest").Get<SlotGame>();

    public void Dispose() => client.Dispose();

    private void Enter(int bet = 100)
    {
        Host.Engine.Scenes.Load("Chest");
        Host.Until(() => Host.Root.Find($"chest/bets/bet {bet}") != null, what: "the stakes");
        Host.Advance(0.3);
        Host.Click("enter game");
        Host.Click($"chest/bets/bet {bet}");
        Host.Advance(0.3);
    }

    private static string Request(string bet, string lines, string trial) => bet + lines + trial + "000B" + string.Concat("dazederevuz".Select(static letter => $"00{(int)letter:X2}")) + "01";

    [Theory]
    [InlineData(0, 3, "+3 lượt miễn phí")]
    [InlineData(2, 3, "Đào vàng!")]
    [InlineData(0, 0, "")]
    public void What_a_spin_brings_besides_gold_is_said(int bonus, int left, string said)
    {
        play = buffaloes with { Won = 0, Bonus = bonus, Free = left };
        Enter();
        Host.Click("strip/spin");
        Host.Until(() => asked.Count > 0 && Game.Reels.IsStopped);
        Host.Advance(0.8);
        Node sum = Host.Find("machine/sum");
        Assert.Equal(said, sum.Active ? sum.Get<Label>("title").Text : "");
        Host.Advance(2);
        Assert.False(sum.Active);
    }

    [Fact]
    public void What_he_has_reached_is_counted_from_his_turns_and_never_lost()
    {
        foreach (int change in (int[])[-2_000, 4_000, 4_000, 26_000, -2_000])
        {
            Play(change);
        }

        client.Server.History.AddPlay(client.Account!, "xbox", "Đào vàng", 0, 5_000); // no turn
        Enter();
        Assert.Equal(["Đã đạt", "5 / 50", "3 / 10", "Đã đạt", "2,000 / 20,000", "Đã đạt"], Reached(rows: 6));
        Play(-2_000);
        Assert.Equal(["Đã đạt", "6 / 50", "3 / 10", "Đã đạt", "2,000 / 20,000", "Đã đạt"], Reached(rows: 7));
        for (int i = 0; i < 60; i++)
        {
            Play(-2_000);
        }

        Assert.Equal(["Đã đạt", "Đã đạt", "0 / 10", "Đã đạt", "2,000 / 20,000", "Đã đạt"], Reached(rows: 20));

        void Play(int change) => client.Server.History.AddPlay(client.Account!, Korval.Games.Heroes.HeroesGame.Info.ServerKey, "Siêu anh hùng", 2_000, change);

        // Each visit begins with the turns.
        string[] Reached(int rows)
        {
            Host.Click("chest/history button");
            Host.Advance(1);
            Assert.Equal(rows, Host.Find("plays/rows/content").Children.Count);
            Host.Click("history/pages/tab1");
            Host.Advance(1);
            string[] reached = [.. Host.Find("achievements").Children.Select(static row => row.Get<Label>("count").Text)];
            Host.PressKey(Key.Escape);
            Host.Advance(1);
            return reached;
        }
    }

    [Fact]
    public void What_he_reaches_counts_at_once_though_he_never_looks()
    {
        Enter();
        play = buffaloes with { Won = 400_000 };
        Host.Click("strip/spin");
        Host.Until(() => !Game.Turns.IsBusy, limit: 30);
        client.Server.OnPlayerCommand("MATCH.HISTORY", static (player, _) => player.Reply("MATCH.HISTORY", static reply => reply.WriteByte(0))); // long forgotten
        Host.Click("chest/history button");
        Host.Advance(1);
        Host.Click("history/pages/tab1");
        Host.Advance(1);
        Assert.Equal(["Đã đạt", "0 / 50", "0 / 10", "0 / 3", "0 / 20,000", "Đã đạt"], Host.Find("achievements").Children.Select(static row => row.Get<Label>("count").Text));
    }

    [Fact]
    public void What_he_has_reached_does_not_tell_the_spin_that_the_reels_have_yet_to_show()
    {
        int told = 0;
        client.Server.OnPlayerCommand("MATCH.HISTORY", (_, _) => told++);
        Enter();
        Host.Click("strip/spin");
        Host.Until(() => asked.Count > 0);
        Host.Click("chest/history button");
        Host.Advance(0.3);
        Host.Click("history/pages/tab1");
        Host.Advance(0.2);
        Assert.Equal((0, false), (told, Game.Reels.IsStopped));
        Host.Until(() => told > 0);
        Assert.True(Game.Reels.IsStopped);
    }

    [Fact]
    public void A_server_that_knows_no_pages_is_not_asked_for_ever()
    {
        List<int> pages = [];
        client.Server.OnPlayerCommand("MATCH.HISTORY", (player, request) =>
        {
            request.ReadString();
            pages.Add(request.ReadByte());
            player.Reply("MATCH.HISTORY", static reply => reply.WriteByte(1).WriteLong(7).WriteString("21:04 15/08").WriteString("").WriteString("100").WriteString("-100").WriteString("9900"));
        });
        Enter();
        Host.Click("chest/history button");
        Host.Advance(2);
        Assert.Equal([1, 2], pages);
        Host.Click("history/pages/tab1");
        Host.Advance(2);
        Assert.Equal([1, 2, 1, 2], pages);
    }

    [Fact]
    public void After_the_last_free_spin_he_reads_what_all_of_them_have_won()
    {
        Enter();
        foreach (int left in new[] { 2, 1, 0 })
        {
            play = buffaloes with { Free = left };
            Host.Click("strip/spin");
            Host.Until(() => !Game.Turns.IsBusy);
            Host.Advance(1.5);
        }

        Assert.Equal("Tổng thưởng +1,400", Host.Find("machine/sum").Get<Label>("title").Text);
    }

    [Fact]
    public void Automatic_play_goes_on_when_the_worth_of_the_free_spins_has_been_read()
    {
        Enter();
        foreach (int left in new[] { 2, 1 })
        {
            play = buffaloes with { Free = left };
            Host.Click("strip/spin");
            Host.Until(() => !Game.Turns.IsBusy);
            Host.Advance(1.5);
        }

        play = buffaloes with { Won = 0, Lines = [] };
        Game.Turns.IsAutoplayOn = true;
        Host.Until(() => !Game.Turns.IsBusy);
        Host.Advance(0.9);
        Assert.Equal((false, "Tổng thưởng +700"), (Game.Turns.IsBusy, Host.Find("machine/sum").Get<Label>("title").Text));
        Host.Advance(0.5);
        Assert.True(Game.Turns.IsBusy);
    }

    [Fact]
    public void A_spin_is_sent_half_a_second_after_the_press_and_trial_play_has_a_stake_of_its_own()
    {
        string all = "14" + string.Concat(Enumerable.Range(0, 20).Select(static line => $"{line:X2}"));
        Enter();
        Host.Click("strip/spin");
        Host.Advance(0.4);
        Assert.Empty(asked);
        Host.Advance(6);
        Assert.Equal(Request("00000064", all, "00"), Assert.Single(asked));

        Host.Click("strip/bet/open");
        Host.Advance(0.3);
        Assert.Equal(["bet 100", "bet 1000", "bet 10000"], Host.Find("bets/tiles").Children.Select(static tile => tile.Name));
        Host.Click("bets/trial");
        Host.Advance(0.3);
        play = buffaloes with { Big = true, Trial = true };
        for (int i = 0; i < 2; i++)
        {
            Host.Click("strip/spin"); // also in the middle of a great win
            Host.Advance(4);
            Host.Click("strip/spin"); // he has seen its sum
            Host.Advance(0.3);
        }

        Assert.Equal([Request("000001F4", all, "01"), Request("000001F4", all, "01")], asked[1..]);
        Host.Click("trial/switch");
        Host.Advance(0.1);
        Assert.Equal((100, false), (Game.Stake.Bet, Game.Stake.IsTrial));
    }

    [Fact]
    public void Free_spins_that_have_waited_are_played_with_their_lines_in_a_storm()
    {
        client.Server.OnPlayerCommand("RIDERIR.GET_INFO_DETAIL", static (player, request) =>
        {
            int bet = request.ReadInt();
            player.Reply("RIDERIR.GET_INFO_DETAIL", reply => reply.WriteInt(bet == 1_000 ? 3 : 0).WriteInt(0).WriteString(bet == 1_000 ? "2-5-x-99-7" : "").WriteInt(bet));
        });
        Enter(1_000);
        Assert.Equal("3", Host.Find("chest/free spins/number").Get<Label>().Text);
        Assert.True(Host.Find("chest/storm").Active);
        Host.Click("strip/spin");
        Host.Advance(6);
        Assert.Equal(Request("000003E8", "03020507", "00"), Assert.Single(asked));
        Host.Advance(1);
        Assert.False(Host.Find("chest/storm").Active);
    }

    /// <summary>They were won with three lines; twenty are chosen.</summary>
    [Fact]
    public void Automatic_play_ends_where_free_spins_would_lead_to_a_dearer_one()
    {
        client.Server.OnPlayerCommand("RIDERIR.GET_INFO_DETAIL", static (player, _) => player.Reply("RIDERIR.GET_INFO_DETAIL", static reply => reply.WriteInt(2).WriteInt(0).WriteString("2-5-7").WriteInt(1_000)));
        Enter(1_000);
        Host.Click("strip/automatic");
        foreach (int left in new[] { 1, 0 })
        {
            play = buffaloes with { Won = 0, Lines = [], Free = left };
            Host.Until(() => Game.Stake.FreeSpins?.Remaining != left + 1);
        }

        Assert.True(Game.Turns.IsAutoplayOn); // whoever presses now wants to stop it
        Host.Until(() => !Game.Turns.IsAutoplayOn);
        Host.Advance(0.3);
        Host.ClickAt(TestHost.MiddleOf(Host.Find("strip/automatic"))); // and so does he
        Host.Advance(10);
        Assert.Equal((2, false), (asked.Count, Game.Turns.IsAutoplayOn));
        Host.Click("strip/automatic"); // now he sees what it costs
        Host.Until(() => asked.Count == 4, limit: 20);
    }

    /// <summary>The word of those that have waited can come after a spin that has played one: nobody pays for what is called free.</summary>
    [Theory]
    [InlineData(1, 0, null)]
    [InlineData(3, 2, "0002")]
    public void Free_spins_are_those_that_the_latest_spin_has_left(int waited, int left, string? lines)
    {
        client.Server.OnPlayerCommand("RIDERIR.GET_INFO_DETAIL", (player, _) => client.Server.Clock.After(4, () =>
            player.Reply("RIDERIR.GET_INFO_DETAIL", reply => reply.WriteInt(waited).WriteInt(0).WriteString("0-2").WriteInt(1_000))));
        play = buffaloes with { Free = left };
        Enter(1_000);
        Host.Click("strip/spin");
        Host.Until(() => Game.Stake.AreFreeSpinsKnown, what: "the spin");
        Host.Advance(8);
        Assert.Equal((left, lines), (Game.Stake.FreeSpins?.Remaining ?? 0, Game.Stake.FreeSpins is { } free ? string.Concat(free.Lines.Select(static line => $"{line:X2}")) : null));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_gold_rush_opens_each_time_and_automatic_play_goes_on_after_it_only_if_it_was_on(bool automatic)
    {
        play = buffaloes with { Bonus = 5 };
        Enter();
        for (int round = 1; round <= 2; round++)
        {
            if (round == 2 && !automatic)
            {
                Host.Until(() => !Game.Turns.IsBusy);
                Host.Click("strip/spin"); // this one ends the count of what the mine has brought
                Host.Advance(0.8);
            }

            if (round == 1 || !automatic)
            {
                Host.Click(automatic ? "strip/automatic" : "strip/spin");
            }

            Host.Until(() => Host.Root.Find("chest/xbox") != null, limit: 12, what: "the mine");
            Assert.Equal(round, asked.Count);
            Host.Advance(0.5);
            Host.Click("stone4/closed");
            Host.Until(() => Host.Root.Find("chest/xbox") == null, limit: 9, what: "the machine");
        }

        Host.Advance(5); // he reads what it has brought
        Assert.Equal(automatic ? 3 : 2, asked.Count);
    }

    [Fact]
    public void A_refused_spin_ends_the_automatic_play()
    {
        Enter();
        play = null;
        Host.Click("strip/automatic");
        Host.Advance(2.2);
        Assert.Equal(("Chest", false, false), (Host.Engine.Scenes.CurrentName, Game.Turns.IsBusy, Game.Turns.IsAutoplayOn));
        Assert.True(Game.Reels.IsStopped);
        Host.PressKey(Key.Escape); // the message box
        Host.Advance(0.5);
        Host.Click("chest/back");
        Host.Advance(1);
        Assert.Equal("Lobby", Host.Engine.Scenes.CurrentName);
    }

    [Fact]
    public void The_end_of_the_history_asks_for_older_spins()
    {
        List<int> pages = [];
        client.Server.OnPlayerCommand("MATCH.HISTORY", (player, request) =>
        {
            request.ReadString();
            int page = request.ReadByte();
            pages.Add(page);
            player.Reply("MATCH.HISTORY", reply => reply.WriteList([.. Enumerable.Range(0, page < 3 ? 20 : 0)], (row, i) => row
                .WriteLong(1_000 - 20 * page - i).WriteString("21:04 15/08").WriteString("").WriteString("100").WriteString("-100").WriteString("9900")));
        });
        Enter();
        Host.Click("chest/history button");
        Host.Advance(0.5);
        ScrollView rows = Host.Find("chest/history/rows").Get<ScrollView>();
        Assert.Equal([1], pages);
        for (int i = 0; i < 4; i++)
        {
            rows.Offset = rows.MaxOffset;
            Host.Advance(0.3);
        }

        Assert.Equal([1, 2, 3], pages);
        Assert.Equal(40, Host.Find("chest/history/rows").FindAll<DrawingView>().Count(static skin => skin.Node.Name == "row"));
    }

    [Fact]
    public void The_board_of_great_wins_always_opens_with_the_jackpots()
    {
        client.Server.OnPlayerCommand("RIDERIR.GLORY_BOARD", static (player, _) => player.Reply("RIDERIR.GLORY_BOARD", static reply => reply
            .WriteList(["t|havy|100|5|true|false", "t|hovan|100|5|false|true", "t|mimi|100|5|false|false"], static (row, text) => row.WriteString(text))));
        Enter();
        foreach (string tab in (string[])["tab1", "tab0"])
        {
            Host.Click("chest/best wins button");
            Host.Advance(0.5);
            Assert.Equal("havy", Row().Get<Label>("text").Text);
            Host.Click("chest/best wins/tabs/" + tab);
            Assert.Equal(tab == "tab0" ? "havy" : "hovan", Row().Get<Label>("text").Text);
            Host.PressKey(Key.Escape);
            Host.Advance(0.5);
        }

        Node Row() => Assert.Single(Host.Find("chest/best wins/rows/content").Children, static child => child.Name == "row");
    }
}

using Korval.Common;
using Korval.Look;
using Korval.MiniGames;
using Korval.Practice;

namespace Korval.Tests.MiniGames;

/// <summary>Turns of the sample game, which draws the numbers that a test wants.</summary>
public sealed class TurnsTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly Account player;
    private int asked;
    private Func<int, int> draw = static _ => 5;

    public TurnsTests()
    {
        player = client.LogIn();
        SampleGame.Serve(client.Server, turn => draw(asked = turn));
        Host.Engine.Add(new SoundManager(Host.Engine));
        Host.Root.Add(Host.Engine.Add(new Korval.Common.Jackpots()));
        MiniGameScreens.Add(Host.Engine);
        Host.Engine.AddGame(SampleGame.Info, SampleGame.Make);
        client.Games.OpenWindow(SampleGame.Code);
        Host.Advance(0.5);
    }

    private TestHost Host => client.Host;
    private Button Spin => Host.Find("war/spin").Get<Button>();
    private bool Automatic => Host.Find("war/automatic").Get<ButtonLook>().Colour == ButtonColour.Jade;

    public void Dispose() => client.Dispose();

    [Fact]
    public void A_double_press_plays_once_and_the_controls_come_back()
    {
        Host.Click("war/spin");
        Host.ClickAt(TestHost.MiddleOf(Spin.Node));
        Assert.True(Spin.Waiting);
        Host.Advance(3);
        Assert.Equal((1, false, "005"), (asked, Spin.Waiting, Host.Find("war/number").Get<Label>().Text));
        Assert.Equal(Accounts.InitialGold - 100, player.Gold);
    }

    [Theory]
    [InlineData("refused")]
    [InlineData("cut")]
    [InlineData("short")]
    public void A_turn_without_an_answer_frees_the_window_and_ends_the_automatic_play(string fault)
    {
        draw = _ => fault == "refused" ? -1 : 5;
        Host.OddFrames = fault == "short";
        if (fault == "short")
        {
            client.Server.OnPlayerCommand("GUMMY.START", static (session, _) => session.Reply("GUMMY.START"));
        }

        Host.Click("war/automatic");
        if (fault == "cut")
        {
            client.Cut();
        }

        Host.Advance(5);
        Assert.False(Spin.Waiting || Automatic);
        Host.Click("war/close");
        Host.Advance(0.5);
        Assert.False(Host.Find("Windows/war").Active);
        Assert.InRange(asked, 0, 1);
    }

    [Fact]
    public void Before_the_server_has_named_the_bets_nothing_is_played()
    {
        client.Server.OnPlayerCommand("GUMMY.GET_INFO", static (_, _) => { });
        using TestClient late = new(client.Server);
        late.LogIn("haiau");
        late.Host.Engine.Add(new SoundManager(late.Host.Engine));
        late.Host.Root.Add(late.Host.Engine.Add(new Korval.Common.Jackpots()));
        MiniGameScreens.Add(late.Host.Engine);
        late.Host.Engine.AddGame(SampleGame.Info, SampleGame.Make);
        late.Games.OpenWindow(SampleGame.Code);
        late.Host.Advance(0.5);
        late.Host.Click("war/spin");
        late.Host.Click("war/automatic");
        late.Host.Advance(3);
        Assert.Equal(0, asked);
    }

    [Fact]
    public void Automatic_play_goes_on_until_it_is_switched_off_even_in_the_last_pause()
    {
        Host.Click("war/automatic");
        Host.Until(() => asked == 2, what: "the second turn");
        Host.Until(() => !Spin.Waiting, what: "its end");
        Host.Click("war/automatic");
        Host.Advance(10);
        Assert.Equal(2, asked);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Nothing_is_played_by_itself_while_the_player_does_not_see_it(bool isMinimised)
    {
        Node page = Ui.Dialog("page", Ui.Window("window", Box.On(500, 300, 600, 300), "Trang", null));
        Host.Engine.Get<Layers>()[Layer.Panels].Add(page);
        Host.Click("war/automatic");
        Host.Until(() => asked == 1, what: "the first turn");
        Host.Engine.Panes.IsWindowMinimised = isMinimised;
        page.Active = !isMinimised;
        Host.Advance(20);
        Assert.Equal((1, true), (asked, Automatic));

        Host.Engine.Panes.IsWindowMinimised = page.Active = false;
        Host.Until(() => asked == 2, what: "the next one");
    }

    [Theory]
    [InlineData(777, 2)]
    [InlineData(901, 3)]
    public void A_jackpot_ends_the_automatic_play_and_a_big_win_does_not(int number, int turns)
    {
        draw = turn => turn == 2 ? number : turn == 3 ? 777 : 5;
        Host.Click("war/automatic");
        Host.Advance(40);
        Assert.Equal((turns, false), (asked, Automatic));
    }

    [Fact]
    public void Another_bet_ends_the_automatic_play()
    {
        Host.Click("war/automatic");
        Host.Until(() => asked == 1 && !Spin.Waiting, what: "a pause");
        Host.Click("war/bets/tab2");
        Host.Advance(10);
        Assert.Equal((1, false), (asked, Automatic));
    }

    [Fact]
    public void No_turn_begins_by_itself_in_a_window_that_closes()
    {
        Host.Click("war/automatic");
        Host.Until(() => asked == 1 && !Spin.Waiting, what: "a pause");
        Host.Advance(0.92);
        Host.Click("war/close");
        Host.Advance(3);
        Assert.Equal(1, asked);
    }

    [Fact]
    public void The_jackpot_of_one_bet_never_stands_beside_another()
    {
        Korval.Common.Jackpots jackpots = Host.Engine.Get<Korval.Common.Jackpots>();
        jackpots.Update("war", 100, 98_206_844);
        Host.Advance(1);
        Assert.Equal("98,206,844", Host.Find("war/pot/amount").Get<Label>().Text);
        jackpots.Update("war", 100, 98_500_000);
        Host.Click("war/bets/tab2");
        Host.Advance(0.5); // it was still running up
        Assert.Equal("", Host.Find("war/pot/amount").Get<Label>().Text);
        jackpots.Update("war", 10_000, 5_000);
        Host.Advance(1);
        Assert.Equal("5,000", Host.Find("war/pot/amount").Get<Label>().Text);
    }

    [Fact]
    public void A_window_that_ends_in_the_middle_of_a_turn_finds_its_controls_free_the_next_time()
    {
        Host.Click("war/automatic");
        Host.Advance(0.8);
        Host.Find("Windows/war").Active = false;
        client.Games.OpenWindow(SampleGame.Code);
        Host.Advance(5);
        Assert.Equal((1, false, false), (asked, Spin.Waiting, Automatic));
    }
}

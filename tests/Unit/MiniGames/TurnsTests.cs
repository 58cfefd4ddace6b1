/*
 * Plays the sample game through a test client and its server to check when a turn may start, when
 * the controls unlock and what ends autoplay. The constructor logs a player in, registers the
 * game's commands and opens the window, so a test begins with the window already loaded. Tests
 * click nodes under "war", move time on with Advance, then compare turnCount with the state of the
 * buttons. The server's draw sets turnCount, so it shows which turns reached the server, not how
 * often something was clicked.
 */
using Korval.Common;
using Korval.Look;
using Korval.MiniGames;
using Korval.Practice;

namespace Korval.Tests.MiniGames;

/// <summary>Tests <see cref="TurnRunner{T}"/> with the sample game. Each test decides which numbers the game draws.</summary>
public sealed class TurnsTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly Account player;
    private int turnCount;
    private Func<int, int> drawNumber = static _ => 5;

    public TurnsTests()
    {
        player = client.LogIn();
        // The lambda looks drawNumber up at each draw, so a test can replace it after the window
        // is open. The turn number is stored before the draw, so a turn counts whatever number it
        // gets.
        SampleGame.RegisterCommands(client.Server, turn => drawNumber(turnCount = turn));
        Host.Engine.Add(new SoundManager(Host.Engine));
        Host.Root.Add(Host.Engine.Add(new Korval.Common.Jackpots()));
        MiniGameScreens.Add(Host.Engine);
        Host.Engine.AddGame(SampleGame.Info, SampleGame.MakeNode);
        client.Games.OpenWindow(SampleGame.ServerKey);
        Host.Advance(0.5);
    }

    private TestHost Host => client.Host;
    private Button Spin => Host.Find("war/spin").Get<Button>();
    private bool IsAutoplayOn => Host.Find("war/automatic").Get<ButtonLook>().Colour == ButtonColour.Jade;

    public void Dispose() => client.Dispose();

    [Fact]
    public void A_double_click_plays_one_turn()
    {
        Host.Click("war/spin");
        Host.ClickAt(TestHost.GetCentre(Spin.Node));
        Assert.True(Spin.Waiting);
        Host.Advance(3);
        Assert.Equal((1, false, "005"), (turnCount, Spin.Waiting, Host.Find("war/number").Get<Label>().Text));
        Assert.Equal(Accounts.InitialGold - 100, player.Gold);
    }

    [Theory]
    [InlineData("refused")]
    [InlineData("cut")]
    [InlineData("short")]
    public void A_failed_turn_unlocks_the_window_and_stops_autoplay(string fault)
    {
        drawNumber = _ => fault == "refused" ? -1 : 5;
        Host.AllowsInvalidFrames = fault == "short";
        if (fault == "short")
        {
            client.Server.OnPlayerCommand("GUMMY.START", static (session, _) => session.Reply("GUMMY.START"));
        }

        Host.Click("war/automatic");
        if (fault == "cut")
        {
            client.BreakConnection();
        }

        Host.Advance(5);
        Assert.False(Spin.Waiting || IsAutoplayOn);
        Host.Click("war/close");
        Host.Advance(0.5);
        Assert.False(Host.Find("Windows/war").Active);
        // Stays 0 for the short reply, whose handler draws nothing, and is 1 when the request
        // reached the draw. A 2 would mean that autoplay went on after the fault.
        Assert.InRange(turnCount, 0, 1);
    }

    [Fact]
    public void No_turn_starts_before_the_bets_are_known()
    {
        // The first client already asked for its bets in the constructor, so a second client on
        // the same server is needed to meet the silence. Its turns would raise the same turnCount.
        client.Server.OnPlayerCommand("GUMMY.GET_INFO", static (_, _) => { });
        using TestClient otherClient = new(client.Server);
        otherClient.LogIn("haiau");
        otherClient.Host.Engine.Add(new SoundManager(otherClient.Host.Engine));
        otherClient.Host.Root.Add(otherClient.Host.Engine.Add(new Korval.Common.Jackpots()));
        MiniGameScreens.Add(otherClient.Host.Engine);
        otherClient.Host.Engine.AddGame(SampleGame.Info, SampleGame.MakeNode);
        otherClient.Games.OpenWindow(SampleGame.ServerKey);
        otherClient.Host.Advance(0.5);
        otherClient.Host.Click("war/spin");
        otherClient.Host.Click("war/automatic");
        otherClient.Host.Advance(3);
        Assert.Equal(0, turnCount);
    }

    [Fact]
    public void Autoplay_can_be_stopped_between_two_turns()
    {
        Host.Click("war/automatic");
        Host.AdvanceUntil(() => turnCount == 2, conditionDescription: "the second turn");
        Host.AdvanceUntil(() => !Spin.Waiting, conditionDescription: "the end of the spin");
        Host.Click("war/automatic");
        Host.Advance(10);
        Assert.Equal(2, turnCount);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Autoplay_pauses_while_the_game_is_not_visible(bool isMinimised)
    {
        Node page = Ui.Dialog("page", Ui.Window("window", Box.OnCanvas(500, 300, 600, 300), "Trang", null));
        Host.Engine.Get<Layers>()[Layer.Panels].Add(page);
        Host.Click("war/automatic");
        Host.AdvanceUntil(() => turnCount == 1, conditionDescription: "the first turn");
        // Exactly one cause applies in each case: true minimises the window and switches the page
        // off, false keeps the window up with the page over the game.
        Host.Engine.IsWindowMinimised = isMinimised;
        page.Active = !isMinimised;
        Host.Advance(20);
        Assert.Equal((1, true), (turnCount, IsAutoplayOn));

        Host.Engine.IsWindowMinimised = page.Active = false;
        Host.AdvanceUntil(() => turnCount == 2, conditionDescription: "the second spin");
    }

    [Theory]
    [InlineData(777, 2)]
    [InlineData(901, 3)]
    public void A_jackpot_stops_autoplay_but_a_big_win_does_not(int number, int expectedTurns)
    {
        // With 777, turn 2 is the jackpot and autoplay ends there. With 901, turn 2 is only a big
        // win, so turn 3 follows and its 777 ends autoplay.
        drawNumber = turn => turn == 2 ? number : turn == 3 ? 777 : 5;
        Host.Click("war/automatic");
        Host.Advance(40);
        Assert.Equal((expectedTurns, false), (turnCount, IsAutoplayOn));
    }

    [Fact]
    public void Changing_the_bet_stops_autoplay()
    {
        Host.Click("war/automatic");
        Host.AdvanceUntil(() => turnCount == 1 && !Spin.Waiting, conditionDescription: "the end of the first spin");
        Host.Click("war/bets/tab2");
        Host.Advance(10);
        Assert.Equal((1, false), (turnCount, IsAutoplayOn));
    }

    [Fact]
    public void Closing_the_window_prevents_the_next_automatic_turn()
    {
        Host.Click("war/automatic");
        Host.AdvanceUntil(() => turnCount == 1 && !Spin.Waiting, conditionDescription: "the end of the first spin");
        // Uses up nearly the whole pause between two turns, so that its end falls within the
        // closing of the window. This number depends on both durations and must follow them if
        // either changes.
        Host.Advance(0.92);
        Host.Click("war/close");

        // The pause between two turns ends while the window is closing.
        Host.AdvanceUntil(() => Spin.Waiting || !Host.Find("Windows/war").Active);
        Assert.False(Spin.Waiting);
        Host.Advance(3);
        Assert.Equal(1, turnCount);
    }

    [Fact]
    public void The_jackpot_label_never_shows_the_amount_of_another_bet()
    {
        Korval.Common.Jackpots jackpots = Host.Engine.Get<Korval.Common.Jackpots>();
        jackpots.Update("war", 100, 98_206_844);
        Host.Advance(1);
        Assert.Equal("98,206,844", Host.Find("war/pot/amount").Get<Label>().Text);
        // Starts the label counting from 98,206,844 towards 98,500,000. Choosing another bet must
        // break that off and leave the label empty until an amount for the bet of 10,000 is known.
        jackpots.Update("war", 100, 98_500_000);
        Host.Click("war/bets/tab2");
        Host.Advance(0.5); // the label was still counting up
        Assert.Equal("", Host.Find("war/pot/amount").Get<Label>().Text);
        jackpots.Update("war", 10_000, 5_000);
        Host.Advance(1);
        Assert.Equal("5,000", Host.Find("war/pot/amount").Get<Label>().Text);
    }

    [Fact]
    public void A_window_closed_during_a_turn_reopens_with_unlocked_controls()
    {
        Host.Click("war/automatic");
        Host.Advance(0.8);
        // Hides the node directly, without the close button, while the turn is still open;
        // reopening must not bring back the lock or autoplay.
        Host.Find("Windows/war").Active = false;
        client.Games.OpenWindow(SampleGame.ServerKey);
        Host.Advance(5);
        Assert.Equal((1, false, false), (turnCount, Spin.Waiting, IsAutoplayOn));
    }
}

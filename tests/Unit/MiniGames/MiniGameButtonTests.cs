/*
 * Drives a simulated client by clicks, drags, keys and scene changes, and checks where the
 * floating button comes to rest, what it opens and how the wheel of games and the game windows
 * behave around it. Most tests share one arrangement: the constructor adds a second scene, logs in
 * and advances the simulated clock, and the helpers then change scene or drag and advance it again
 * before anything is read. Time passes only through the host, so the waits between steps decide
 * which stage of an animation a check sees. Tests that need a guest or another layout build their
 * own client beside the common one.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Common;
using Korval.MiniGames;

namespace Korval.Tests.MiniGames;

/// <summary>Tests the floating button of the mini games in the complete client.</summary>
public sealed class MiniGameButtonTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so positions, windows and
    /// sounds of one case cannot reach the next.
    /// </summary>
    private readonly TestClient client = TestClient.CreateFullClient();

    public MiniGameButtonTests()
    {
        // A scene with nothing but a picture gives the tests a screen other than the lobby without
        // starting a game.
        Host.Engine.Scenes.Add("Elsewhere", static () => new("elsewhere", Box.FillParent, new Picture("places/table-jade")));
        client.LogIn();
        Host.Advance(1);
    }

    private TestHost Host => client.Host;
    /// <summary>
    /// Looked up anew at each use. In expressions the name means this node, while in
    /// Get&lt;Button&gt;() it means the component type.
    /// </summary>
    private Node Button => Host.Find("mini games/floating");

    public void Dispose() => client.Dispose();

    private void GoTo(string scene)
    {
        Host.Engine.Scenes.Load(scene);
        Host.Advance(1);
    }

    /// <summary>
    /// Drags from the button's present centre to a canvas point, then allows half a second, because
    /// the button may slide on from where it was dropped. Callers therefore compare the resting
    /// position, not the drop point.
    /// </summary>
    private void DragTo(float x, float y)
    {
        Host.Drag(TestHost.GetCentre(Button), new(x, y));
        Host.Advance(0.5);
    }

    [Fact]
    public void The_button_remembers_a_separate_position_for_each_screen()
    {
        // Kept from before any drag, as the lobby must still have this position after the button
        // has been moved on the other screen.
        Vector2 lobbyPosition = Button.CanvasPosition;
        GoTo("Elsewhere");
        Assert.Equal(Host.Engine.Root.Width - 42, Button.CanvasPosition.X, 0.1);
        float previousY = Button.CanvasPosition.Y;
        // A drag straight down by 40 keeps the button at its side, so only the height changes.
        DragTo(Button.CanvasPosition.X, previousY + 40);
        Assert.Equal(previousY + 40, Button.CanvasPosition.Y, 0.1);

        // The button rests only at the sides: dropped at x 300 it ends at 42, with its height kept
        // to within 10 units. Dropped at (900, -50) it goes to the other side, at 1664, and the
        // height outside the canvas becomes 60.
        DragTo(300, 700);
        Assert.Equal(42, Button.CanvasPosition.X, 0.1);
        Assert.InRange(Button.CanvasPosition.Y, 690, 710);
        DragTo(900, -50);
        Assert.Equal(new(1664, 60), Button.CanvasPosition, static (a, b) => Vector2.Distance(a, b) < 1);
        Assert.False(Host.Find("mini games/panel").Active); // dragging does not open the wheel

        GoTo("Lobby");
        Assert.Equal(lobbyPosition, Button.CanvasPosition, static (a, b) => Vector2.Distance(a, b) < 1);
        // Moves the button away first, so that the next drop has to bring it back. That drop
        // misses the lobby position by 30 and 20, about 36 units, yet the button must end within 1
        // unit of it.
        DragTo(300, 300);
        DragTo(lobbyPosition.X - 30, lobbyPosition.Y + 20); // back to the button's position in the lobby
        Assert.Equal(lobbyPosition, Button.CanvasPosition, static (a, b) => Vector2.Distance(a, b) < 1);
        // The drags in the lobby must not have changed what is remembered for this screen.
        GoTo("Elsewhere");
        Assert.Equal(new(1664, 60), Button.CanvasPosition, static (a, b) => Vector2.Distance(a, b) < 1);
    }

    [Theory]
    [InlineData("tlmn")]
    [InlineData("phom")]
    [InlineData("maubinh")]
    [InlineData("xito")]
    [InlineData("poker")]
    [InlineData("xidach")]
    [InlineData("chan")]
    [InlineData("xocdia")]
    public void The_button_covers_no_player_at_a_card_table(string game)
    {
        Host.Click("shelf/" + game);
        // The quick button may be missing at first or present but not yet usable, so the wait
        // covers both.
        Host.AdvanceUntil(() => Host.Root.Find("TableList/quick") is { } quickButton && quickButton.Get<Button>().Usable, conditionDescription: "the bets");
        Host.Click("TableList/quick");
        Host.AdvanceUntil(() => client.Games.Table != null, conditionDescription: "the table");
        Host.Advance(1);
        (float x, float y, float radius) = (Button.CanvasPosition.X, Host.Root.Height - Button.CanvasPosition.Y, Button.Width / 2);
        // Seats measure height in the opposite direction to CanvasPosition, hence the subtraction
        // from the root height above. A seat counts as covered only if both axes overlap: with a
        // name plate 120 wide and a button radius of 40, the centres must be less than 100 apart
        // horizontally, and the vertical span must also meet the seat's circle or its name plate.
        Assert.All(Host.Root.FindAll<Seat>().Select(static seat => seat.Layout), layout => Assert.False(
            MathF.Abs(layout.X - x) < layout.NamePlateWidth / 2 + radius && y + radius > layout.Y - layout.Radius && y - radius < layout.Y + layout.Radius + layout.NamePlateHeight));
    }

    [Fact]
    public void Clicking_the_button_as_a_guest_opens_the_login()
    {
        using TestClient guest = TestClient.CreateFullClient();
        // This client never logs in, so the login appears by itself, and the floating button must
        // stay hidden until it is closed and the lobby is reached.
        guest.Host.AdvanceUntil(() => guest.Host.Find("login").Active);
        Assert.False(guest.Host.Find("mini games/floating").Active);
        guest.Host.Click("login/close");
        guest.Host.AdvanceUntil(() => guest.Host.Engine.Scenes.CurrentName == "Lobby");
        guest.Host.Advance(1);
        guest.Host.Click("mini games/button");
        Assert.True(guest.Host.Find("login").Active);
    }

    [Fact]
    public void Dragging_the_button_closes_the_open_wheel()
    {
        Host.Click("mini games/button");
        Host.Advance(0.6);
        // The drag begins while the wheel is open. It must both close the wheel and move the
        // button, which then rests at the left side as after any other drag.
        DragTo(100, 300);
        Assert.False(Host.Find("mini games/panel").Active);
        Assert.Equal(42, Button.CanvasPosition.X, 0.1);
    }

    [Fact]
    public void The_button_cannot_be_dragged_while_the_compact_game_panel_is_open()
    {
        using TestClient compactClient = new();
        // Puts the client together by hand instead of using the full one, so that the compact
        // launcher can be requested directly.
        compactClient.LogIn();
        PlaceholderGames.AddAll(compactClient.Host.Engine);
        compactClient.Host.Engine.Add(new SoundManager(compactClient.Host.Engine));
        MiniGameScreens.Add(compactClient.Host.Engine, compactLauncher: true);
        compactClient.Host.Advance(1);
        Node button = compactClient.Host.Find("mini games/floating");
        Vector2 dockedPosition = button.CanvasPosition;
        // The same drag is made twice. With the panel open the button must not move at all, so
        // exact equality is right; with the panel closed it must move, which proves that the drag
        // itself works.
        foreach (bool isOpen in (bool[])[true, false])
        {
            compactClient.Host.Click("mini games/button"); // the second click closes the panel
            compactClient.Host.Advance(0.6);
            compactClient.Host.Drag(TestHost.GetCentre(button), new(100, 300));
            compactClient.Host.Advance(0.5);
            Assert.Equal((isOpen, isOpen), (compactClient.Host.Find("mini games/panel").Active, button.CanvasPosition == dockedPosition));
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_double_click_on_the_button_leaves_the_mini_games_open(bool isCompact)
    {
        using TestClient otherClient = TestClient.CreateFullClient(usesAlternativeLayouts: isCompact);
        otherClient.LogIn();
        otherClient.Host.Advance(1);
        // The point is taken once, so the second click lands on the same spot 0.15 seconds later,
        // whatever the opening wheel or panel has put there by then.
        Vector2 position = TestHost.GetCentre(otherClient.Host.Find("mini games/button"));
        otherClient.Host.ClickAt(position);
        otherClient.Host.Advance(0.15);
        otherClient.Host.ClickAt(position);
        otherClient.Host.Advance(0.5);
        Assert.True(otherClient.Host.Find("mini games/panel").Active);
    }

    [Fact]
    public void The_wheel_of_games_hides_the_dice_result_while_the_dice_game_is_open()
    {
        DiceRound round = Host.Engine.Get<DiceRound>();
        Host.Click("mini games/button");
        // Ends the round directly, so the test needs no wait for the dice. The label is read after
        // one more frame, in which the screen can take up the result.
        round.End(DiceSide.Xiu);
        Host.RunFrame();
        Assert.Equal("XỈU", Host.Find("mini games/games/time/number").Get<Label>().PlainText);
        // Sets only the state that the wheel looks at; no dice window is opened here.
        round.IsWindowOpen = true;
        Host.RunFrame();
        Assert.False(Host.Find("mini games/games/time").Active);
    }

    [Theory]
    [InlineData("the lobby", 5)]
    [InlineData("the lobby, the link lost", 0)]
    [InlineData("the lobby, minimised", 0)]
    [InlineData("another screen", 0)]
    [InlineData("minipoker", 0)]
    [InlineData("taixiu", 5)]
    [InlineData("taixiu, the link lost", 0)]
    public void The_dice_countdown_ticks_only_in_the_lobby_and_the_dice_window(string situation, int expectedTicks)
    {
        DiceRound round = Host.Engine.Get<DiceRound>();
        // The text before the comma chooses the screen and its ending chooses the disturbance.
        // "taixiu, the link lost" opens the window "taixiu" here and loses the connection further
        // down, while the lobby cases need no step because the client is already there.
        if (situation == "another screen")
        {
            GoTo("Elsewhere");
        }
        else if (!situation.StartsWith("the lobby", StringComparison.Ordinal))
        {
            client.Games.OpenWindow(situation.Split(',')[0]);
        }

        // Waits for six seconds before the end of betting and only then starts to count, so
        // earlier sounds are left out. The 6.5 seconds advanced below run past the end of the
        // countdown.
        Host.AdvanceUntil(() => round.IsBettingOpen && round.GetRemainingSeconds(Host.Now) == 6, maxSeconds: 70);
        int tickCount = 0;
        Host.Engine.Sounds.Played += (name, _) => tickCount += name == "sl7_click" ? 1 : 0;
        // Disturbances come after the wait, so each case reaches the same moment of the round
        // first.
        if (situation.EndsWith("lost", StringComparison.Ordinal))
        {
            client.BreakConnection();
        }

        Host.Engine.IsWindowMinimised = situation.EndsWith("minimised", StringComparison.Ordinal);
        Host.Advance(6.5);
        Assert.Equal(expectedTicks, tickCount);
    }

    [Fact]
    public void The_light_around_the_button_still_rotates_after_many_hours()
    {
        Node light = Host.Find("mini games/button/light");
        Host.AdvanceUntil(() => light.Active, maxSeconds: 70);
        // Near a billion, neighbouring float values are 64 apart, so a small step added per frame
        // would be rounded away and the light would stand still. The first frame lets the code
        // deal with the huge value; the comparison is between the two frames after it.
        light.Rotation = -1e9f;
        Host.RunFrame();
        float previousRotation = light.Rotation;
        Host.RunFrame();
        Assert.NotEqual(previousRotation, light.Rotation);
    }

    [Fact]
    public void The_wheel_of_games_can_be_reopened_while_closing()
    {
        Host.Click("mini games/button");
        Host.Advance(0.6);
        Host.PressKey(Key.Escape);
        Host.Advance(0.15); // while the wheel is closing
        // Proves that the click below comes while the panel is still closing, as otherwise the
        // test would only repeat an ordinary opening.
        Assert.True(Host.Find("mini games/panel").Active);
        Host.Click("mini games/button");
        Host.Advance(1);
        Host.Click("mini games/minipoker");
    }

    [Fact]
    public void The_button_stays_visible_while_the_wheel_closes_over_a_side_panel()
    {
        client.Games.OpenWindow("minipoker");
        Host.Advance(1);
        GameWindow window = Host.Root.FindAll<GameWindow>().First(static window => window.IsOpen);
        // A side panel made by hand is enough here, as the test is about the button's visibility
        // and not about what the panel holds.
        Node sidePanel = new("keypad", Box.InParent(-160, 0, 150, 200));
        window.Window.Add(sidePanel);
        window.ShowSidePanel(sidePanel);
        Host.Click(Button.Find("button")!);
        Host.Advance(1);
        Host.Click(Button.Find("button")!);
        // Checks each frame of the closing, since a button that vanished for a single frame would
        // escape one check at the end.
        for (int frame = 0; frame < 30; frame++)
        {
            Host.RunFrame();
            Assert.True(Button.Active);
        }
    }

    [Fact]
    public void Closing_a_mini_game_returns_the_focus_to_the_button_that_opened_the_wheel_of_games()
    {
        // The first pass opens the wheel by keyboard and the second starts a game from it. The
        // game's entry on the wheel had the focus last, yet the focus must return to the floating
        // button, and visibly.
        foreach (string button in (string[])["mini games/button", "mini games/minipoker"])
        {
            Host.Engine.Input.SetFocus(Host.Find(button).Get<Button>(), isFocusVisible: true);
            Host.PressKey(Key.Enter);
            Host.Advance(1);
        }

        Host.PressKey(Key.Escape);
        Host.Advance(1);
        Assert.Equal((Host.Find("mini games/button"), true), (Host.Engine.Input.Focus?.Node, Host.Engine.Input.IsFocusVisible));
    }

    [Fact]
    public void A_press_on_the_name_below_a_round_button_reaches_the_button()
    {
        AssertReachableAtLowerEdge("settings/text", "inbox/text", "floating/wheel/plate", "floating/chat/plate", "mini games/floating/name");
        Host.Click("mini games/button");
        Host.Advance(1);
        AssertReachableAtLowerEdge([.. client.Games.WindowGames.Select(static game => $"mini games/{game.Id}/plate")]);

        // Tests a point at half the width and 95% of the height: (50, 19) on a plate of 100 by 20.
        // The plate itself must be hit, and a Button must be found from it upwards, or the press
        // would lead nowhere.
        void AssertReachableAtLowerEdge(params string[] names) => Assert.All(names, name =>
        {
            Node plate = Host.Find(name);
            Node? hitNode = Host.Engine.Input.FindNodeAt(plate.ToCanvasPoint(plate.Size * new Vector2(0.5f, 0.95f)));
            Assert.Equal(plate, hitNode);
            Assert.NotNull(plate.FindUpwards<Button>());
        });
    }

    [Theory]
    [InlineData("taixiu", "chatTX")]
    [InlineData("baucua", "chatFeast")]
    public void The_chat_of_a_mini_game_opens_next_to_the_game_window(string key, string name)
    {
        client.Games.OpenWindow(key);
        Host.Advance(0.5);
        Host.Click($"Windows/{key}/window/chat");
        Node chat = Host.Find("Windows/" + name), window = Host.Find($"Windows/{key}/window");
        // Read directly after the click, before the animation has brought the zoom to 1.
        Assert.InRange(chat.Zoom, 0.9f, 0.95f); // opens with the animation of other windows
        Host.Advance(0.5);
        Assert.Equal(1, chat.Zoom);
        // Compares the window's left edge with the chat's right edge, so they may overlap or lie
        // apart by at most 30 units. The next two checks keep the outer edges of the pair on the
        // canvas.
        Assert.Equal(window.ToCanvasPoint(default).X, chat.ToCanvasPoint(chat.Size).X, 30f);
        Assert.InRange(chat.ToCanvasPoint(default).X, 0, 20);
        Assert.InRange(window.ToCanvasPoint(window.Size).X, 0, Korval.Engine.Host.CanvasWidth);
    }

    [Fact]
    public void No_window_covers_the_centre_of_a_card_table()
    {
        GoTo("Elsewhere");
        Host.Engine.Scenes.Current!.Add(new Node("table", Box.FillParent, new RecordingCardTable()));
        foreach (string key in client.Games.WindowGames.Select(static game => game.Id))
        {
            client.Games.OpenWindow(key);
            Host.Advance(0.5);
            // Single also fails if the window of the previous pass is still there, which is why
            // each pass closes its window and waits.
            GameWindow window = Assert.Single(Host.Root.FindAll<GameWindow>());
            // The window's right edge may reach the centre area but not enter it; 0.1 allows for
            // rounding.
            Assert.InRange(window.Window.ToCanvasPoint(window.Window.Size).X, 100, ICardTable.CentreAreaLeft + 0.1f);
            window.Close();
            Host.Advance(0.5);
        }
    }

    [Fact]
    public void Every_mini_game_opens_over_any_screen()
    {
        GoTo("Elsewhere");
        foreach (string key in client.Games.WindowGames.Select(static game => game.Id))
        {
            Host.Click("mini games/button");
            Host.Advance(0.6);
            Host.Click("mini games/" + key);
            Host.Advance(0.5);
            // Choosing a game must also close the wheel, or the next pass would begin with it open
            // and its click would not open it.
            Assert.False(Host.Find("mini games/panel").Active);
            GameWindow window = Assert.Single(Host.Root.FindAll<GameWindow>());
            Assert.Equal(key, window.Game.Key);
            window.Close();
            Host.Advance(0.5);
        }
    }
}

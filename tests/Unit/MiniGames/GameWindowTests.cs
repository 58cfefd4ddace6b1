/*
 * Opens windows of a stub game in a test host and checks how they open, close, move, scale and
 * show panels. The constructor logs in and registers four stub games that differ in key and width,
 * and each test then works with the node tree through Host, Open and Window. The stub counts the
 * calls it receives and can refuse to be closed, so tests can see what the shared window asks of
 * its game. Most steps are followed by a short advance of time, because windows and panels move
 * over several frames.
 */
using System.Numerics;
using Korval.Common;
using Korval.Look;
using Korval.MiniGames;

namespace Korval.Tests.MiniGames;

/// <summary>Tests the window that all mini games share, with a game that does nothing.</summary>
public sealed class GameWindowTests : IDisposable
{
    private readonly TestClient client = new();
    /// <summary>
    /// Two windows have the default width of 760; the other two are wide, for the tests in which
    /// space beside a card table is scarce.
    /// </summary>
    private readonly Game war = new("war"), poker = new("minipoker"), dice = new("taixiu", 1100), feast = new("baucua", 1180);

    private sealed class Game(string key, float width = 760) : MiniGame
    {
        public int JoinCount { get; private set; }
        public int ExitAllowedCount { get; private set; }
        /// <summary>
        /// While this is empty the window may close; any other text blocks closing and is shown to
        /// the player.
        /// </summary>
        public string Reason { get; set; } = "";

        public GameInfo Info { get; } = new(key, key, "launcher/game-war", "#B8A0FF #604ED2 #28186C");
        public override string Key => key;
        public override string CannotLeaveReason => Reason;
        protected override void JoinGame() => JoinCount++;
        protected override void OnExitAllowed() => ExitAllowedCount++;

        /// <summary>
        /// Centres the window on x = 853, so the default width reaches from 473 to 1233. The hidden
        /// pad starts at 776, which is 16 units beyond the right edge of a 760 wide window, and
        /// serves as the side panel.
        /// </summary>
        public Node MakeNode() => GameWindow.MakeNode(this, new()
        {
            Title = key,
            Box = Box.OnCanvas(853 - width / 2, 245, width, 470),
            Picture = "war/window",
            Content = [Ui.Text("small", TextPosition.Left(60, 100).InParent, "nhỏ", TextStyles.Caption), new Node("pad", Box.InParent(776, 100, 500, 300), new InputBlocker()).Hidden()],
            Panels = [GamePanels.History(key), GamePanels.Guide("# Luật", "Quay là thắng.")],
        });
    }

    public GameWindowTests()
    {
        client.LogIn();
        Host.Engine.Add(new SoundManager(Host.Engine));
        MiniGameScreens.Add(Host.Engine);
        Host.Engine.AddGame(war.Info, war.MakeNode);
        Host.Engine.AddGame(poker.Info, poker.MakeNode);
        Host.Engine.AddGame(dice.Info, dice.MakeNode);
        Host.Engine.AddGame(feast.Info, feast.MakeNode);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    /// <summary>
    /// Returns the inner node that moves and scales. Whether a window is open is told by the Active
    /// flag of its parent, "Windows/" plus the key.
    /// </summary>
    private Node Window(string key) => Host.Find($"Windows/{key}/window");

    /// <summary>
    /// Half a second lets the opening movement finish, so that positions are final and clicks hit
    /// their targets.
    /// </summary>
    private void Open(string key)
    {
        client.Games.OpenWindow(key);
        Host.Advance(0.5);
    }

    [Fact]
    public void Further_history_pages_load_without_scrolling_while_there_is_free_space()
    {
        int pageCount = 0;
        client.Server.OnPlayerCommand("MATCH.HISTORY", (session, request) =>
        {
            // Skips the first field of the request to reach the page number.
            request.ReadString();
            int page = request.ReadByte();
            // Counting up while comparing proves that pages are requested in order and none of
            // them twice.
            Assert.Equal(++pageCount, page);
            session.Reply("MATCH.HISTORY", reply => reply.WriteList(page < 4 ? [1, 2] : (int[])[], (row, number) => row
                .WriteLong(10 * page + number).WriteString("").WriteString("").WriteString("100").WriteString("-100").WriteString("900")));
        });
        Host.Show(GamePanels.HistoryTable("war", hasMorePages: true).MakeNode());
        Host.Advance(1);
        // Three pages of two rows give 6 rows, and the empty fourth page stops the loading, hence
        // 4 requests.
        Assert.Equal((4, 6), (pageCount, Host.Find("rows/content").Children.Count));
    }

    [Fact]
    public void Reopening_a_closed_window_joins_the_game_again()
    {
        Open("war");
        Host.Click("war/close");
        Host.Advance(0.5);
        // Counted after the first open and close, because a closed window stays in the tree as an
        // inactive node. A second round must end with the same count, or each reopening would
        // leave something behind.
        int itemCount = Host.OwnedObjectAndTweenCount;
        Open("war");
        Assert.Equal(2, war.JoinCount);
        // An event for another game must not reach this one, so only the second call counts.
        client.Session.GameExitAllowed.Raise("minipoker");
        client.Session.GameExitAllowed.Raise("war");
        Assert.Equal(1, war.ExitAllowedCount);
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Assert.False(Host.Find("Windows/war").Active);
        Assert.Equal(itemCount, Host.OwnedObjectAndTweenCount);
        Assert.False(Host.Find("game windows/scrim").Active);
    }

    [Fact]
    public void Reopening_a_closing_window_keeps_the_screen_dimmed()
    {
        Open("war");
        Host.Click("war/close");
        // Interrupts the closing after 0.05 seconds. The window has not fully closed yet, so
        // reopening must not join the game again.
        Host.Advance(0.05);
        Open("war");
        Assert.True(Host.Find("game windows/scrim") is { Active: true, EffectiveOpacity: 1 });
        Assert.Equal(1, war.JoinCount);
    }

    [Fact]
    public void The_Escape_key_closes_an_open_panel_before_its_window()
    {
        Open("war");
        Host.Click("war/history button");
        Host.Advance(0.5);
        // Opening a window that is already open must leave its panel open and keep Escape directed
        // at the panel first.
        Open("war");
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Assert.Equal((false, true), (Window("war").Find("history")!.Active, Host.Find("Windows/war").Active));
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Assert.False(Host.Find("Windows/war").Active);
    }

    [Fact]
    public void A_busy_game_cannot_be_closed_and_shows_the_reason()
    {
        Open("war");
        war.Reason = "Vui lòng chờ vòng quay dừng lại.";
        Host.Click("war/close");
        Host.Advance(0.5);
        Assert.Equal(war.Reason, Window("war").Get<Label>("toast/text").Text);
        war.Reason = "";
        Host.Click("war/close");
        Host.Advance(0.5);
        Assert.False(Host.Find("Windows/war").Active);
    }

    [Fact]
    public void A_clicked_window_comes_to_the_front_and_can_be_dragged()
    {
        Open("war");
        Open("minipoker");
        Assert.True(Host.Engine.Input.IsReachable(Window("war").Find("close")!)); // two windows stand side by side, so that both stay visible
        // A point close to the left edge of the window, away from its buttons, so the click does
        // nothing but bring the window forward.
        Vector2 corner = Window("war").ToCanvasPoint(new(3, 300));
        Host.ClickAt(corner);
        Assert.Same(Host.Find("Windows/war"), Host.Find("Windows").Children[^1]);

        Vector2 size = Window("war").Size;
        // For a window of 760 by 470 these are points in the title area and near both lower
        // corners. Start points are computed anew for each drag, because the previous one has
        // moved the window.
        foreach (Vector2 freePoint in (Vector2[])[new(250, 30), new(12, size.Y - 12), size - new Vector2(12)])
        {
            Vector2 previousPosition = Window("war").CanvasPosition, from = Window("war").ToCanvasPoint(freePoint);
            Host.Drag(from, from + new Vector2(-100, 40));
            Assert.Equal(previousPosition + new Vector2(-100, 40), Window("war").CanvasPosition, static (a, b) => Vector2.Distance(a, b) < 1);
        }
    }

    [Fact]
    public void Reopening_moves_a_window_only_if_it_is_partly_off_the_canvas()
    {
        Open("war");
        Vector2 basePosition = Window("war").CanvasPosition;
        Drag(new(50, 20));
        Open("war");
        Assert.Equal(basePosition + new Vector2(50, 20), Window("war").CanvasPosition, static (a, b) => Vector2.Distance(a, b) < 1);
        // Moves the box from (523, 265) to (1423, -235), so its top is above the canvas and
        // reopening has to restore the first position.
        Drag(new(900, -500));
        Open("war");
        Assert.Equal(basePosition, Window("war").CanvasPosition, static (a, b) => Vector2.Distance(a, b) < 1);

        void Drag(Vector2 distance)
        {
            Vector2 from = Window("war").ToCanvasPoint(new(12, 448));
            Host.Drag(from, from + distance);
        }
    }

    [Fact]
    public void Game_windows_shrink_while_a_card_table_is_open()
    {
        Open("war");
        // One window is open before the table appears and the other is opened afterwards, so both
        // ways of becoming small are covered.
        Node table = Host.Show(new("table", Box.FillParent, new Button(), new RecordingCardTable()));
        table.SendToBack();
        Host.Advance(0.5);
        Open("minipoker");
        Assert.Equal(new(0.625f), Window("war").Scale);
        Assert.Equal((12f, 1509f), (Window("war").ToCanvasPoint(default).X, Window("minipoker").ToCanvasPoint(new(760, 0)).X), AreNear);
        // The font grows to make up for the scale: 24 * 0.625 = 15 canvas units.
        Assert.Equal(24, Window("war").Get<Label>("small").FontSize);
        Assert.True(Host.Engine.Input.FindNodeAt(new(800, 700)) == table); // no scrim and no window covers the table

        // Removing the table must restore both the full scale and the normal font size.
        table.Destroy();
        Host.Advance(0.5);
        Assert.Equal((Vector2.One, TextStyles.Caption.Size), (Window("war").Scale, Window("war").Get<Label>("small").FontSize));
    }

    [Fact]
    public void The_ranks_of_all_cards_on_a_table_stay_visible_between_two_wide_windows()
    {
        Host.Show(new("table", Box.FillParent, new RecordingCardTable())).SendToBack();
        Open("taixiu");
        Open("baucua");
        Assert.InRange(Window("baucua").ToCanvasPoint(new(1180, 0)).X, 300, ICardTable.CentreAreaLeft + 1);
        const float LastCardLeft = ICardTable.CentreAreaRight - 120, RankWidth = 35;
        // The last card starts 120 units left of the area's right edge and its rank takes 35, so
        // the window may cover at most the remaining 85.
        Assert.InRange(Window("taixiu").ToCanvasPoint(default).X, LastCardLeft + RankWidth, ICardTable.CentreAreaRight);
    }

    [Fact]
    public void A_panel_of_a_window_at_the_edge_of_the_canvas_can_be_closed()
    {
        Open("war");
        Vector2 freePoint = Window("war").ToCanvasPoint(new(12, 450));
        // Pushes the bottom edge from 245 + 470 = 715 towards 1115. The panel must still open
        // where its close button can be clicked.
        Host.Drag(freePoint, freePoint + new Vector2(0, 400));
        Host.Click("war/history button");
        Host.Advance(0.5);
        Host.Click("war/window/history/panel/close");
        Host.Advance(0.5);
        Assert.False(Window("war").Find("history")!.Active);
    }

    [Fact]
    public void Short_messages_in_wide_windows_are_readable_over_a_card_table()
    {
        Host.Show(new("table", Box.FillParent, new RecordingCardTable())).SendToBack();
        Open("baucua");
        feast.ShowToast("Hết giờ.");
        Host.Advance(0.5);
        Node text = Window("baucua").Find("toast/text")!;
        // Measures how long 100 local units are on the canvas, which includes the scale of each
        // parent, not just that of the window.
        float scale = Vector2.Distance(text.ToCanvasPoint(new(100, 0)), text.ToCanvasPoint(default)) / 100;
        // The lower limit leaves room for rounding around 15, the size that 24 gives at a scale of
        // 0.625.
        Assert.InRange(text.Get<Label>().FontSize * scale, 14.9f, 20);
    }

    /// <summary>
    /// Allows a difference of less than 1 in each value, as scaled positions are not exact.
    /// </summary>
    private static bool AreNear((float, float) a, (float, float) b) => Math.Abs(a.Item1 - b.Item1) < 1 && Math.Abs(a.Item2 - b.Item2) < 1;

    [Fact]
    public void A_side_panel_moves_the_window_only_as_far_as_necessary()
    {
        Open("war");
        GameWindow gameWindow = Host.Find("Windows/war").Get<GameWindow>();
        Node pad = Window("war").Find("pad")!;
        Vector2 basePosition = Window("war").CanvasPosition;
        gameWindow.ShowSidePanel(pad);
        Host.Advance(0.5);
        // The pad's right edge would be at 473 + 776 + 500 = 1749; moving by 55 brings it to 1694.
        Assert.Equal(basePosition.X - 55, Window("war").CanvasPosition.X, 1f); // 55 units of the panel would be outside the canvas
        Assert.True(Host.Engine.Input.IsReachable(pad));
        gameWindow.HideSidePanel();
        Host.Advance(0.5);
        Assert.Equal((basePosition, false), (Window("war").CanvasPosition, pad.Active));

        gameWindow.ShowSidePanel(pad);
        Host.Advance(0.1);
        gameWindow.HideSidePanel(); // while the window is still moving
        Host.Advance(0.5);
        // The window must return to where it stood before the panel was shown, not to the point it
        // had reached when hiding began.
        Assert.Equal(basePosition, Window("war").CanvasPosition);

        gameWindow.ShowSidePanel(pad);
        Host.Advance(0.5);
        gameWindow.HideSidePanel();
        Host.RunFrame();
        Host.Find("Windows/war").Active = false; // closes the window while the panel slides away
        Host.Find("Windows/war").Active = true;
        // Deactivating the window cuts the slide short, yet the pad must not reappear with the
        // reopened window.
        Assert.False(pad.Active);

        Vector2 freePoint = Window("war").ToCanvasPoint(new(12, 300)), draggedPosition = basePosition + new Vector2(100, 0);
        Host.Drag(freePoint, freePoint + new Vector2(100, 0));
        gameWindow.ShowSidePanel(pad);
        Host.Advance(0.5);
        // After the drag there is even less room on the right, so the panel has to go to the left
        // and the window stays put.
        Assert.Equal(draggedPosition, Window("war").CanvasPosition, static (a, b) => Vector2.Distance(a, b) < 1);
        // The pad is 500 wide, so a right edge of at least 500 keeps its left edge on the canvas,
        // and the upper limit keeps it clear of the window.
        Assert.InRange(pad.ToCanvasPoint(pad.Size).X, 500, Window("war").ToCanvasPoint(default).X);
    }

    [Fact]
    public void Texts_in_the_history_do_not_overlap()
    {
        client.Server.OnPlayerCommand("MATCH.HISTORY", static (session, _) => session.Reply("MATCH.HISTORY", static reply => reply.WriteByte(1)
            .WriteLong(204_815_337).WriteString("10:15:00 24/12/2019").WriteString("").WriteString("1234567890123").WriteString("-1234567890123").WriteString("9234567890123")));
        Host.Show(new("table", Box.FillParent, new RecordingCardTable())).SendToBack(); // the texts are larger in small windows
        Open("baucua");
        Host.Click("baucua/history button");
        Host.Advance(0.5);
        Node table = Window("baucua").Find("history/table")!;
        IEnumerable<Label> headings = table.Children.Where(static node => node.Name == "head").Select(static node => node.Get<Label>());
        // Headings and values are separate lines with their own widths, so each is checked on its
        // own.
        foreach (IEnumerable<Label> line in (IEnumerable<Label>[])[headings, table.Find("rows/row")!.FindAll<Label>()])
        {
            (float Left, float Right)[] texts = [.. line.Select(static label => (label.Node.Box.X, label.Node.Box.X + label.PreferredWidth))];
            // Zipping the list with itself shifted by one yields neighbouring pairs. At least 8
            // units must stay free between them, measured with the preferred width of each text.
            Assert.All(texts.Zip(texts.Skip(1)), static pair => Assert.True(pair.First.Right + 8 < pair.Second.Left, $"{pair}"));
        }
    }

    [Fact]
    public void A_refused_history_request_offers_a_retry()
    {
        // Sends the string from the request back in the third field. That field gets no label, so
        // the row has five texts.
        client.Server.OnPlayerCommand("MATCH.HISTORY", (session, request) => session.Reply("MATCH.HISTORY", reply => reply.WriteByte(1)
            .WriteLong(204_815).WriteString("15-08 21:04").WriteString(request.ReadString()).WriteString("10000").WriteString("-10000").WriteString("nhiều")));
        Open("war");
        Host.Click("war/history button");
        Host.Advance(0.5);
        // Amounts that are numbers get separators, while a text such as "nhiều" is shown
        // unchanged.
        Assert.Equal(["#204815", "15-08 21:04", "10,000", "-10,000", "nhiều"], Window("war").Find("history/rows/row")!.FindAll<Label>().Select(static label => label.Text));

        Host.PressKey(Key.Escape); // closes only the panel
        Host.Advance(0.5);
        // Refuses first and then answers with an empty list, so the second pass also checks that
        // the retry button disappears again. Opening the panel anew sends a new request, which the
        // handler registered last answers.
        foreach (bool isRefused in (bool[])[true, false])
        {
            client.Server.OnPlayerCommand("MATCH.HISTORY", (session, _) =>
            {
                if (isRefused)
                {
                    session.Refuse("MATCH.HISTORY", "Đang bận.");
                }
                else
                {
                    session.Reply("MATCH.HISTORY", static reply => reply.WriteByte(0));
                }
            });
            Host.Click("war/history button");
            Host.Advance(0.5);
            Assert.Equal((!isRefused, isRefused), (Window("war").Find("history/rows/empty")!.Active, Window("war").Find("history/waiting/again")!.Active));
            Host.PressKey(Key.Escape);
            Host.Advance(0.5);
        }
    }
}

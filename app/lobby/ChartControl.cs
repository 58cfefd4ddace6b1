using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Lobby;

/// <summary>The ranking: the games at the left, the top players of the selected game at the right, by day, week or month.</summary>
/// <param name="initialGame">The <see cref="GameInfo.RankingKey"/> of the game that is selected when the ranking opens.</param>
/// <param name="closed">Called when the ranking has closed.</param>
internal sealed class ChartControl(string initialGame, Action closed) : Pane
{
    private const double SlideSeconds = 0.35;

    /// <summary>The period in which the players have won. The values are those of the server and of the tabs.</summary>
    private enum Period { Day, Week, Month }

    /// <summary>A part of the screen that slides in when the ranking opens, and out when it closes.</summary>
    private sealed class SlidingPart(Node node, Vector2 hiddenOffset)
    {
        private Vector2? shownPosition;

        /// <summary>Moves the part out of the canvas without an animation. Must be called before the part slides in for the first time.</summary>
        public void Hide()
        {
            shownPosition ??= node.Position;
            node.Position = shownPosition.Value + hiddenOffset;
        }

        public void SlideIn() => node.MoveTo(shownPosition!.Value, SlideSeconds);
        public Tween SlideOut() => node.MoveTo(shownPosition!.Value + hiddenOffset, SlideSeconds);
    }

    private Node scrim = null!;
    private SlidingPart gamesPart = null!, playersPart = null!, topBarPart = null!;
    private TopPlayerList players = null!;
    private Tabs periodTabs = null!;
    private LoadingIndicator loadingIndicator = null!;
    private string currentGame = "";
    private Period chartType;
    private bool isClosing;

    public static Node MakeNode(GameRegistry registry, Action closed)
    {
        GameInfo[] rankedGames = [.. registry.Games
            .Where(static game => game.RankingKey.Length > 0)
            .OrderBy(static game => game.RankingMenuPosition)];
        ChartControl chart = new(Array.Find(rankedGames, static game => game.IsDefaultRanking)?.RankingKey ?? "", closed);
        Node emptyMessage = Ui.Group("empty", FillParent,
            SoftLight.CreateOnCanvas(1002, 480, 136),
            Ui.Picture("picture", AroundPointOnCanvas(1002, 480, 80), "menu/ranking"),
            Ui.Text("text", Centre(1002, 600), "Chưa có cao thủ nào", TextStyles.Secondary));
        Node games = Ui.Window("games", OnCanvas(12, 104, 360, 837), "", null, [.. rankedGames.Select(chart.MakeGameEntry)]);
        Node players = Ui.Window("players", OnCanvas(396, 104, 1213, 837), "", null, // leaves room at the right for the button of the mini games
            TopPlayerList.MakeNode(emptyMessage, out chart.players),
            emptyMessage.Hidden());
        Node topBar = Ui.Surface("top", OnCanvas(0, 0, 1706, 88), new ScreenBar(),
            Ui.TitleBoard("title board", "Xếp hạng"),
            Ui.RoundButton("back", AroundPointOnCanvas(48, 43, 30), "back", clicked: chart.Close, shortcut: Key.Escape),
            Ui.Tabs("kind", OnCanvas(1099, 18, 510, 50), chart.ChangeChartType, "Ngày", "Tuần", "Tháng").AssignTo(out chart.periodTabs));
        chart.gamesPart = new(games, new(-512, 0));
        chart.playersPart = new(players, new(1310, 0));
        chart.topBarPart = new(topBar, new(0, 160));
        return new("chart", FillParent, chart,
            Ui.Picture("sky", FillParent, "places/river-night", null, new InputBlocker()),
            new Node("dim", FillParent, new ColourFill(SKColor.Parse("#0A0F38").Fade(0.74f))).AssignTo(out chart.scrim),
            games,
            players,
            LoadingIndicator.MakeNode(AroundPointOnCanvas(1002, 480, 26)).AssignTo(out chart.loadingIndicator),
            topBar);
    }

    private Node MakeGameEntry(GameInfo game, int index) => new(game.RankingKey, OnCanvas(36, 138 + 78 * index, 312, 66),
        new Button { Clicked = () => LoadData(game.RankingKey) },
        new MenuEntryLook { IsTransparentWhenIdle = true },
        new Node("picture", AroundPointInParent(42, 33, 26), new DrawingView(new GamePicture(game))),
        Ui.Text("text", Left(84, 41, 216).InParent, game.Name, new(22, FontWeight.Bold, Palette.SoftBlue)));

    // ---- opening and closing

    protected override void OnEnable()
    {
        base.OnEnable();
        Host.Get<IBanners>().Suppress(UntilDisabled); // a banner would cover the tabs
        scrim.Alpha = 0;
        playersPart.Hide();
        gamesPart.Hide();
        topBarPart.Hide();
        SlideIn();
        chartType = Period.Month; // set before the tab is selected, so that the selection sends no request
        periodTabs.SelectedIndex = (int)Period.Month;
        LoadData(initialGame);
    }

    // The list of players slides in when its content has arrived.
    private void SlideIn()
    {
        isClosing = Node.InputLocked = false;
        scrim.FadeTo(1, SlideSeconds);
        gamesPart.SlideIn();
        topBarPart.SlideIn(); // replaces the movement that Close has started, which would hide the ranking at its end
    }

    /// <summary>Called when the player opens the ranking again. It may still be closing.</summary>
    public void Reopen()
    {
        if (isClosing)
        {
            SlideIn();
            LoadData(currentGame);
        }
    }

    public void Close()
    {
        isClosing = Node.InputLocked = true;
        loadingIndicator.CurrentRequest = null; // ignores a reply that arrives while the ranking closes
        loadingIndicator.Show(false);
        scrim.FadeTo(0, SlideSeconds);
        gamesPart.SlideOut();
        playersPart.SlideOut();
        topBarPart.SlideOut().Then(() =>
        {
            Node.Active = false;
            closed();
        });
    }

    // ---- list of players

    /// <summary>Called when the player selects the day, the week or the month.</summary>
    public void ChangeChartType(int type)
    {
        if ((Period)type != chartType)
        {
            chartType = (Period)type;
            LoadData(currentGame);
        }
    }

    public void LoadData(string game)
    {
        currentGame = game;
        foreach (MenuEntryLook entry in Node.FindAll<MenuEntryLook>())
        {
            entry.IsPageOpen = entry.Node.Name == game;
        }

        players.Clear();
        this.LoadList(
            loadingIndicator, new OutgoingRequest("UTIL.TOP_GAME_PLAYER").WriteString(game).WriteByte((int)chartType), OnTopGamePlayer);
    }

    private void OnTopGamePlayer(IncomingMessage reply)
    {
        players.Show(TopPlayer.ReadList(reply));
        playersPart.SlideIn();
    }
}

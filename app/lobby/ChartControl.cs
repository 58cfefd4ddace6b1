using System.Numerics;

namespace Korval.Lobby;

internal sealed record TopPlayer(int Rank, long Id, string Name, long Score);

/// <summary>The ranking: shows the top players of each game by day, week or month.</summary>
internal sealed class ChartControl : Pane
{
    private const double SlideSeconds = 0.35;
    private const int MonthTabIndex = 2;

    // Set by ChartLook.
    internal Node scrim = null!, gamesWindow = null!, playersWindow = null!, topBar = null!, emptyMessage = null!;
    internal ScrollView scroll = null!;
    internal Tabs periodTabs = null!;
    internal LoadingIndicator loadingIndicator = null!;

    private (Node Part, Vector2 BasePosition, Vector2 HiddenOffset) gamesPart, playersPart, topBarPart;
    private string currentGame = "";
    // 0: day, 1: week, 2: month
    private int chartType;

    public RowList<TopPlayer> PlayerRows { get; set; } = null!;

    /// <summary>The <see cref="GameInfo.RankingKey"/> of the game that is selected when the ranking opens.</summary>
    public required string InitialRankingKey { get; init; }
    public Action? Closed { get; init; }

    // ---- opening and closing

    protected override void OnEnable()
    {
        base.OnEnable();
        if (topBarPart.Part == null)
        {
            gamesPart = CreateSlidingPart(gamesWindow, new(-512, 0));
            playersPart = CreateSlidingPart(playersWindow, new(1310, 0));
            topBarPart = CreateSlidingPart(topBar, new(0, 160));
        }

        scrim.Alpha = 0;
        playersPart.Part.Position = playersPart.BasePosition + playersPart.HiddenOffset;
        gamesPart.Part.Position = gamesPart.BasePosition + gamesPart.HiddenOffset;
        topBarPart.Part.Position = topBarPart.BasePosition + topBarPart.HiddenOffset;
        SlideIn();
        currentGame = InitialRankingKey;
        chartType = MonthTabIndex; // set before the tab is selected, so that the selection sends no request
        periodTabs.SelectedIndex = MonthTabIndex;
        LoadData(currentGame);
    }

    private void SlideIn()
    {
        Node.InputLocked = false;
        scrim.FadeTo(1, SlideSeconds);
        gamesPart.Part.MoveTo(gamesPart.BasePosition, SlideSeconds);
        // This replaces the movement that Close has started, which would hide the ranking at its end.
        topBarPart.Part.MoveTo(topBarPart.BasePosition, SlideSeconds);
    }

    /// <summary>Called when the player opens the ranking while it is still closing.</summary>
    public void Reopen()
    {
        if (Node.InputLocked)
        {
            SlideIn();
            LoadData(currentGame);
        }
    }

    private (Node, Vector2, Vector2) CreateSlidingPart(Node part, Vector2 hiddenOffset) => (part, part.Position, hiddenOffset);

    public void Close()
    {
        Node.InputLocked = true;
        loadingIndicator.CurrentRequest = null; // ignores a reply that arrives while the ranking closes
        loadingIndicator.Show(false);
        scrim.FadeTo(0, SlideSeconds);
        gamesPart.Part.MoveTo(gamesPart.BasePosition + gamesPart.HiddenOffset, SlideSeconds);
        playersPart.Part.MoveTo(playersPart.BasePosition + playersPart.HiddenOffset, SlideSeconds);
        topBarPart.Part.MoveTo(topBarPart.BasePosition + topBarPart.HiddenOffset, SlideSeconds).Then(() =>
        {
            Node.Active = false;
            Closed?.Invoke();
        });
    }

    // ---- list of players

    /// <summary>Called when the player selects the day, the week or the month.</summary>
    public void ChangeChartType(int type)
    {
        if (type != chartType)
        {
            chartType = type;
            LoadData(currentGame);
        }
    }

    public void LoadData(string game)
    {
        currentGame = game;
        foreach (MenuEntryLook entry in gamesPart.Part.FindAll<MenuEntryLook>())
        {
            entry.IsPageOpen = entry.Node.Name == game;
        }

        PlayerRows.Clear();
        emptyMessage.Active = false;
        this.LoadList(loadingIndicator, new OutgoingRequest("UTIL.TOP_GAME_PLAYER").WriteString(game).WriteByte(chartType), OnTopGamePlayer);
    }

    private void OnTopGamePlayer(IncomingMessage reply)
    {
        int rank = 0;
        List<TopPlayer> topPlayers = reply.ReadList(message =>
        {
            (long id, string name, _, long score) = (message.ReadLong(), message.ReadString(), message.ReadString(), message.ReadLong());
            rank++;
            return new TopPlayer(rank, id, name, score);
        });
        emptyMessage.Active = topPlayers.Count == 0;
        scroll.Offset = 0;
        PlayerRows.Show(topPlayers, static player => player.Rank, FillRow);
        playersPart.Part.MoveTo(playersPart.BasePosition, SlideSeconds);
    }

    private void FillRow(Node row, TopPlayer player)
    {
        bool isOwn = player.Id == Host.Get<SessionData>().userId;
        bool hasMedal = player.Rank <= 3;
        row.Get<DrawingView>().Drawing = isOwn ? RowSurface.Highlighted : RowSurface.ForRow(player.Rank - 1);
        row.Find("medal")!.Active = hasMedal;
        row.Get<Picture>("medal").Name = $"badges/place-{Math.Min(3, player.Rank)}";
        row.Get<Label>("place").Text = hasMedal ? "" : player.Rank.ToString();
        row.Get<Picture>("face/face").Name = Host.Get<SessionData>().GetAvatar(player.Id);
        Label name = row.Get<Label>("name");
        Label score = row.Get<Label>("score");
        score.Text = AppUtil.FormatGrouped(player.Score, plainBelowTen: false);
        name.MaxWidth = score.Node.X - score.PreferredWidth - 16 - name.Node.X; // the name gets the space that the score leaves
        name.UsesMarkup = false;
        name.Text = player.Name;
        row.Shake(0.06f, 0.2, shakesScale: true);
    }
}

using System.Numerics;

namespace Korval.Lobby;

internal sealed record TopPlayer(int Rank, long Id, string Name, long Score);

/// <summary>The best players of a game, by day, week or month.</summary>
internal sealed class ChartControl : Pane
{
    private const double SlideSeconds = 0.35;
    private const int MonthTabIndex = 2;

    // Its parts, filled in by the look.
    internal Node scrim = null!, gamesWindow = null!, playersWindow = null!, topBar = null!, emptyMessage = null!;
    internal ScrollView scroll = null!;
    internal Tabs kind = null!;
    internal LoadingIndicator loadingIndicator = null!;

    private (Node Part, Vector2 BasePosition, Vector2 HiddenOffset) games, players, top;
    private string currentGame = "";
    private int chartType;

    public RowList<TopPlayer> PlayerRows { get; set; } = null!;

    /// <summary>The game with which it opens.</summary>
    public required string FirstGame { get; init; }
    public Action? Closed { get; init; }

    // ---- in and out

    protected override void OnEnable()
    {
        base.OnEnable();
        if (top.Part == null)
        {
            games = CreateSlidingPart(gamesWindow, new(-512, 0));
            players = CreateSlidingPart(playersWindow, new(1310, 0));
            top = CreateSlidingPart(topBar, new(0, 160));
        }

        scrim.Alpha = 0;
        players.Part.Position = players.BasePosition + players.HiddenOffset;
        games.Part.Position = games.BasePosition + games.HiddenOffset;
        top.Part.Position = top.BasePosition + top.HiddenOffset;
        SlideIn();
        currentGame = FirstGame;
        chartType = MonthTabIndex; // first, so that the tab asks for nothing
        kind.SelectedIndex = MonthTabIndex;
        LoadData(currentGame);
    }

    private void SlideIn()
    {
        Node.InputLocked = false;
        scrim.FadeTo(1, SlideSeconds);
        games.Part.MoveTo(games.BasePosition, SlideSeconds);
        top.Part.MoveTo(top.BasePosition, SlideSeconds); // in place of the way out, at whose end it closes
    }

    /// <summary>Opened once more: on its way out it turns round.</summary>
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
        loadingIndicator.CurrentRequest = null; // on its way out nothing comes in any more
        loadingIndicator.Show(false);
        scrim.FadeTo(0, SlideSeconds);
        games.Part.MoveTo(games.BasePosition + games.HiddenOffset, SlideSeconds);
        players.Part.MoveTo(players.BasePosition + players.HiddenOffset, SlideSeconds);
        top.Part.MoveTo(top.BasePosition + top.HiddenOffset, SlideSeconds).Then(() =>
        {
            Node.Active = false;
            Closed?.Invoke();
        });
    }

    // ---- the list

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
        foreach (MenuEntryLook look in games.Part.FindAll<MenuEntryLook>())
        {
            look.IsOpen = look.Node.Name == game;
        }

        PlayerRows.Clear();
        emptyMessage.Active = false;
        this.LoadList(loadingIndicator, new OutgoingRequest("UTIL.TOP_GAME_PLAYER").WriteString(game).WriteByte(chartType), OnTopGamePlayer);
    }

    private void OnTopGamePlayer(IncomingMessage reply)
    {
        int place = 0;
        List<TopPlayer> best = reply.ReadList(message =>
        {
            (long id, string name, _, long score) = (message.ReadLong(), message.ReadString(), message.ReadString(), message.ReadLong());
            return new TopPlayer(++place, id, name, score);
        });
        emptyMessage.Active = best.Count == 0;
        scroll.Offset = 0;
        PlayerRows.Show(best, static player => player.Rank, Fill);
        players.Part.MoveTo(players.BasePosition, SlideSeconds);
    }

    private void Fill(Node row, TopPlayer player)
    {
        bool own = player.Id == Host.Get<SessionData>().userId, medal = player.Rank <= 3;
        row.Get<DrawingView>().Drawing = own ? RowSurface.Highlighted : RowSurface.ForRow(player.Rank - 1);
        row.Find("medal")!.Active = medal;
        row.Get<Picture>("medal").Name = $"badges/place-{Math.Min(3, player.Rank)}";
        row.Get<Label>("place").Text = medal ? "" : player.Rank.ToString();
        row.Get<Picture>("face/face").Name = Host.Get<SessionData>().GetAvatar(player.Id);
        Label name = row.Get<Label>("name"), score = row.Get<Label>("score");
        score.Text = AppUtil.FormatGrouped(player.Score, plainBelowTen: false);
        name.MaxWidth = score.Node.X - score.PreferredWidth - 16 - name.Node.X; // all that the score leaves
        (name.UsesMarkup, name.Text) = (false, player.Name);
        row.Shake(0.06f, 0.2, scale: true);
    }
}

using System.Numerics;

namespace Korval.Lobby;

internal sealed record TopPlayer(int Place, long Id, string Name, long Score);

/// <summary>The best players of a game, by day, week or month.</summary>
internal sealed class ChartControl : Pane
{
    private const double SlideSeconds = 0.35;
    private const int Month = 2;

    // Its parts, filled in by the look.
    internal Node dim = null!, menu = null!, board = null!, strip = null!, empty = null!;
    internal ScrollView scroll = null!;
    internal Tabs kind = null!;
    internal Waiting waiting = null!;

    private (Node Part, Vector2 Home, Vector2 Way) games, players, top;
    private string currentGame = "";
    private int chartType;

    public RowList<TopPlayer> List { get; set; } = null!;

    /// <summary>The game with which it opens.</summary>
    public required string First { get; init; }
    public Action? Closed { get; init; }

    // ---- in and out

    protected override void OnEnable()
    {
        base.OnEnable();
        if (top.Part == null)
        {
            games = Part(menu, new(-512, 0));
            players = Part(board, new(1310, 0));
            top = Part(strip, new(0, 160));
        }

        dim.Alpha = 0;
        players.Part.Position = players.Home + players.Way;
        games.Part.Position = games.Home + games.Way;
        top.Part.Position = top.Home + top.Way;
        ComeIn();
        currentGame = First;
        chartType = Month; // first, so that the tab asks for nothing
        kind.Chosen = Month;
        LoadData(currentGame);
    }

    private void ComeIn()
    {
        Node.Locked = false;
        dim.FadeTo(1, SlideSeconds);
        games.Part.MoveTo(games.Home, SlideSeconds);
        top.Part.MoveTo(top.Home, SlideSeconds); // in place of the way out, at whose end it closes
    }

    /// <summary>Opened once more: on its way out it turns round.</summary>
    public void Stay()
    {
        if (Node.Locked)
        {
            ComeIn();
            LoadData(currentGame);
        }
    }

    private (Node, Vector2, Vector2) Part(Node part, Vector2 way) => (part, part.Position, way);

    public void Close()
    {
        Node.Locked = true;
        waiting.Question = null; // on its way out nothing comes in any more
        waiting.Show(false);
        dim.FadeTo(0, SlideSeconds);
        games.Part.MoveTo(games.Home + games.Way, SlideSeconds);
        players.Part.MoveTo(players.Home + players.Way, SlideSeconds);
        top.Part.MoveTo(top.Home + top.Way, SlideSeconds).Then(() =>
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
        foreach (MenuEntryLook look in games.Part.All<MenuEntryLook>())
        {
            look.Open = look.Node.Name == game;
        }

        List.Clear();
        empty.Active = false;
        this.Load(waiting, new OutgoingRequest("UTIL.TOP_GAME_PLAYER").WriteString(game).WriteByte(chartType), OnTopGamePlayer);
    }

    private void OnTopGamePlayer(IncomingMessage reply)
    {
        int place = 0;
        List<TopPlayer> best = reply.ReadList(message =>
        {
            (long id, string name, _, long score) = (message.ReadLong(), message.ReadString(), message.ReadString(), message.ReadLong());
            return new TopPlayer(++place, id, name, score);
        });
        empty.Active = best.Count == 0;
        scroll.Offset = 0;
        List.Show(best, static player => player.Place, Fill);
        players.Part.MoveTo(players.Home, SlideSeconds);
    }

    private void Fill(Node row, TopPlayer player)
    {
        bool own = player.Id == Host.Get<SessionData>().userId, medal = player.Place <= 3;
        row.Get<Skin>().Drawing = own ? RowSurface.Own : RowSurface.Of(player.Place - 1);
        row.Find("medal")!.Active = medal;
        row.Get<Picture>("medal").Name = $"badges/place-{Math.Min(3, player.Place)}";
        row.Get<Label>("place").Text = medal ? "" : player.Place.ToString();
        row.Get<Picture>("face/face").Name = Host.Get<SessionData>().FaceOf(player.Id);
        Label name = row.Get<Label>("name"), score = row.Get<Label>("score");
        score.Text = AppUtil.FormatGrouped(player.Score, plainBelowTen: false);
        name.Maximum = score.Node.X - score.PreferredWidth - 16 - name.Node.X; // all that the score leaves
        (name.Tags, name.Text) = (false, player.Name);
        row.Shake(0.06f, 0.2, scale: true);
    }
}

namespace Korval.Lobby;

/// <summary>The tiles of all games. There are more than fit: the rest lies to the right, and comes by dragging or by the wheel.</summary>
internal sealed class GameTileGrid : Component
{
    private const float FirstColumnX = 362, ColumnSpacing = 246, RightEdgeX = 1592, HiddenX = 1740, TopMargin = 28;

    /// <summary>The games from left to right, by columns: an upper tile, then the one below it. What is not named comes last.</summary>
    private static readonly string[] gameOrder =
    [
        "fish", "tlmn", "xito", "phom", "xidach", "maubinh", "chan", "poker", "xocdia", "bird", "chest", "slotmachine",
        "taixiu", "baucua", "minipoker", "caothap", "vongquay", "daptrung", "hoaqua", "war", "autochess",
    ];

    private readonly List<GameTile> tiles = [];
    private ScrollView scroll = null!;
    private Node mark = null!;

    public IReadOnlyList<GameTile> Tiles => tiles;

    public GameTile? FindTile(string id) => tiles.Find(tile => tile.Game.Id == id);

    /// <summary>Makes the area below the notices, with the mark that shows how far it has been moved.</summary>
    public static Node Make(GameRegistry games, Action<GameInfo> open)
    {
        GameTileGrid shelf = new();
        GameInfo[] all = [.. games.OrderByIds(gameOrder)];
        GameInfo? large = Array.Find(all, static game => game.TallPicture.Length > 0);
        GameInfo[] small = [.. all.Where(game => game != large)];
        int columns = (small.Length + 1) / 2;
        int hidden = columns - 5; // so many fit beside the large tile
        Node content = new("content") { Pivot = new(0, 1), Box = Box.InParent(0, 0, RightEdgeX + FirstColumnX - 40 + (hidden - 1) * ColumnSpacing, 744) };
        if (large != null)
        {
            Add(large, Box.InParent(40, TopMargin, 300, 674));
        }

        for (int i = 0; i < small.Length; i++)
        {
            Add(small[i], Box.InParent(FirstColumnX + i / 2 * ColumnSpacing, TopMargin + i % 2 * 348, 224, 326));
        }

        shelf.scroll = new() { IsHorizontal = true, WheelStep = ColumnSpacing, SnapOffset = SnapToColumn, Scrolled = shelf.UpdateTileVisibility };
        return new("tiles", Box.On(0, 128, 1706, 744), shelf,
            new Node("shelf", Box.InParent(0, 0, RightEdgeX, 744), shelf.scroll, content),
            Ui.SunkenArea("mark", Box.InParent(745, 717, 160, 6), 3, 0.62f,
                Ui.Surface("at", Box.InParent(0, 0, 92, 6), new Surface("#FFF0B8 #FFC63D #E8901A", 3)).AssignTo(out shelf.mark)));

        void Add(GameInfo game, Box box)
        {
            Node tile = GameTile.Make(game, box, open);
            shelf.tiles.Add(tile.Get<GameTile>());
            content.Add(tile);
        }
    }

    // The large tile or a column stands at the left end.
    private static float SnapToColumn(float offset) => offset < (FirstColumnX - 40) / 2 ? 0 : FirstColumnX - 40 + MathF.Round((offset - FirstColumnX + 40) / ColumnSpacing) * ColumnSpacing;

    protected override void OnCreated() => UpdateTileVisibility(0);

    private void UpdateTileVisibility(float offset)
    {
        foreach (GameTile tile in tiles)
        {
            // Tiles come out of nothing at the right, beside the floating buttons, and go at the left.
            float right = tile.Node.Box.X + tile.Node.Width - offset;
            tile.Node.Alpha = Math.Clamp(Math.Min((HiddenX - right) / (HiddenX - RightEdgeX), (right - 18) / 90), 0, 1);
            tile.Node.AcceptsPointer = tile.Node.Alpha > 0.5f;
        }

        mark.X = 46 + (scroll.MaxOffset > 0 ? 68 * offset / scroll.MaxOffset : 0);
    }
}

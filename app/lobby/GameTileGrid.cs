namespace Korval.Lobby;

/// <summary>
/// The tiles of all games. Not all of them fit on the screen, so the player scrolls to the right by dragging or with the mouse wheel.
/// </summary>
internal sealed class GameTileGrid : Component
{
    private const float FirstColumnX = 362, ColumnSpacing = 246, RightEdgeX = 1592, FadeEndX = 1740, TopMargin = 28;

    /// <summary>The ids of the games, column by column: the upper tile, then the lower one. Games that are missing here come last.</summary>
    private static readonly string[] gameOrder =
    [
        "fish", "tlmn", "xito", "phom", "xidach", "maubinh", "chan", "poker", "xocdia", "bird", "chest", "slotmachine",
        "taixiu", "baucua", "minipoker", "caothap", "vongquay", "daptrung", "hoaqua", "war", "autochess",
    ];

    private readonly List<GameTile> tiles = [];
    private ScrollView scroll = null!;
    private Node scrollIndicator = null!;

    public IReadOnlyList<GameTile> Tiles => tiles;

    public GameTile GetTile(GameInfo game) => tiles.First(tile => tile.Game.Id == game.Id);

    /// <summary>Creates the tiles below the notice bar, and the scroll indicator under the tiles.</summary>
    public static Node MakeNode(GameRegistry games, Action<GameInfo> open)
    {
        GameTileGrid grid = new();
        GameInfo[] sortedGames = [.. games.OrderByIds(gameOrder)];
        GameInfo? largeGame = Array.Find(sortedGames, static game => game.LargeTilePicture.Length > 0);
        GameInfo[] smallGames = [.. sortedGames.Where(game => game != largeGame)];
        int columns = (smallGames.Length + 1) / 2;
        int hiddenColumns = columns - 5; // five columns fit next to the large tile
        float contentWidth = RightEdgeX + FirstColumnX - 40 + (hiddenColumns - 1) * ColumnSpacing;
        Node content = new("content") { Pivot = new(0, 1), Box = Box.InParent(0, 0, contentWidth, 744) };
        if (largeGame != null)
        {
            Add(GameTile.MakeLargeNode(largeGame, Box.InParent(40, TopMargin, 300, 674), open));
        }

        for (int i = 0; i < smallGames.Length; i++)
        {
            Box box = Box.InParent(FirstColumnX + i / 2 * ColumnSpacing, TopMargin + i % 2 * 348, 224, 326);
            Add(GameTile.MakeSmallNode(smallGames[i], box, open));
        }

        grid.scroll = new()
        {
            IsHorizontal = true,
            WheelStep = ColumnSpacing,
            GetSnappedOffset = SnapToColumn,
            Scrolled = grid.UpdateTileVisibility,
        };
        return new("tiles", Box.OnCanvas(0, 128, 1706, 744), grid,
            new Node("shelf", Box.InParent(0, 0, RightEdgeX, 744), grid.scroll, content),
            Ui.SunkenArea("mark", Box.InParent(745, 717, 160, 6), 3, 0.62f,
                Ui.Surface("at", Box.InParent(0, 0, 92, 6), new Surface("#FFF0B8 #FFC63D #E8901A", 3)).AssignTo(out grid.scrollIndicator)));

        void Add(Node tile)
        {
            grid.tiles.Add(tile.Get<GameTile>());
            content.Add(tile);
        }
    }

    // Scrolling stops where the large tile or a column is aligned with the left edge.
    private static float SnapToColumn(float offset) => offset < (FirstColumnX - 40) / 2
        ? 0
        : FirstColumnX - 40 + MathF.Round((offset - FirstColumnX + 40) / ColumnSpacing) * ColumnSpacing;

    protected override void OnCreated() => UpdateTileVisibility(0);

    private void UpdateTileVisibility(float offset)
    {
        foreach (GameTile tile in tiles)
        {
            // Tiles fade out near both edges. On the right they must not lie under the floating buttons.
            float visibleRight = tile.Node.Box.X + tile.Node.Width - offset;
            tile.Node.Alpha = Math.Clamp(Math.Min((FadeEndX - visibleRight) / (FadeEndX - RightEdgeX), (visibleRight - 18) / 90), 0, 1);
            tile.Node.AcceptsPointer = tile.Node.Alpha > 0.5f;
        }

        scrollIndicator.X = 46 + (scroll.MaxOffset > 0 ? 68 * offset / scroll.MaxOffset : 0);
    }
}

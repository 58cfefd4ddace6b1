namespace Korval.Lobby;

/// <summary>The tiles of all games. There are more than fit: the rest lies to the right, and comes by dragging or by the wheel.</summary>
internal sealed class TileShelf : Component
{
    private const float First = 362, Step = 246, RightEdge = 1592, Gone = 1740, Top = 28;

    /// <summary>The games from left to right, by columns: an upper tile, then the one below it. What is not named comes last.</summary>
    private static readonly string[] order =
    [
        "fish", "tlmn", "xito", "phom", "xidach", "maubinh", "chan", "poker", "xocdia", "bird", "chest", "slotmachine",
        "taixiu", "baucua", "minipoker", "caothap", "vongquay", "daptrung", "hoaqua", "war", "autochess",
    ];

    private readonly List<Tile> tiles = [];
    private ScrollView scroll = null!;
    private Node mark = null!;

    public IReadOnlyList<Tile> Tiles => tiles;

    public Tile? Of(string id) => tiles.Find(tile => tile.Game.Id == id);

    /// <summary>Makes the area below the notices, with the mark that shows how far it has been moved.</summary>
    public static Node Make(GameRegistry games, Action<GameInfo> open)
    {
        TileShelf shelf = new();
        GameInfo[] all = [.. games.InOrder(order)];
        GameInfo? large = Array.Find(all, static game => game.TallPicture.Length > 0);
        GameInfo[] small = [.. all.Where(game => game != large)];
        int columns = (small.Length + 1) / 2;
        int hidden = columns - 5; // so many fit beside the large tile
        Node content = new("content") { Pivot = new(0, 1), Box = Box.In(0, 0, RightEdge + First - 40 + (hidden - 1) * Step, 744) };
        if (large != null)
        {
            Add(large, Box.In(40, Top, 300, 674));
        }

        for (int i = 0; i < small.Length; i++)
        {
            Add(small[i], Box.In(First + i / 2 * Step, Top + i % 2 * 348, 224, 326));
        }

        shelf.scroll = new() { Sideways = true, WheelStep = Step, Rest = Rest, Scrolled = shelf.Arrange };
        return new("tiles", Box.On(0, 128, 1706, 744), shelf,
            new Node("shelf", Box.In(0, 0, RightEdge, 744), shelf.scroll, content),
            Ui.Well("mark", Box.In(745, 717, 160, 6), 3, 0.62f,
                Ui.Surface("at", Box.In(0, 0, 92, 6), new Surface("#FFF0B8 #FFC63D #E8901A", 3)).As(out shelf.mark)));

        void Add(GameInfo game, Box box)
        {
            Node tile = Tile.Make(game, box, open);
            shelf.tiles.Add(tile.Get<Tile>());
            content.Add(tile);
        }
    }

    // The large tile or a column stands at the left end.
    private static float Rest(float offset) => offset < (First - 40) / 2 ? 0 : First - 40 + MathF.Round((offset - First + 40) / Step) * Step;

    protected override void OnCreated() => Arrange(0);

    private void Arrange(float offset)
    {
        foreach (Tile tile in tiles)
        {
            // Tiles come out of nothing at the right, beside the floating buttons, and go at the left.
            float right = tile.Node.Box.X + tile.Node.Width - offset;
            tile.Node.Alpha = Math.Clamp(Math.Min((Gone - right) / (Gone - RightEdge), (right - 18) / 90), 0, 1);
            tile.Node.TakesHits = tile.Node.Alpha > 0.5f;
        }

        mark.X = 46 + (scroll.Range > 0 ? 68 * offset / scroll.Range : 0);
    }
}

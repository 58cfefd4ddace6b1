/*
 * Builds the node of one game in the lobby and keeps hold of the parts that change later. Make
 * creates the Tile, assembles picture, foot, name, jackpot capsule and progress bar around it, and
 * stores the changing nodes in the Tile's fields. After that KnowsJackpot and Progress may be set;
 * both setters go through ShowCapsule. The control state swaps the body between two drawings that
 * the constructor has prepared.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Lobby;

/// <summary>The tile of one game: opens it, shows its jackpot, and how far its data has come.</summary>
internal sealed class Tile : ControlLook
{
    private readonly GameInfo game;
    private readonly TileBody resting, hovered;
    private readonly Skin body;
    private JackpotText? jackpot;
    /// <summary>
    /// Null until Make has built the node, so KnowsJackpot and Progress can be set only after that.
    /// </summary>
    private Node capsule = null!, progress = null!;
    private ProgressBar bar = null!;

    private Tile(GameInfo game)
    {
        this.game = game;
        resting = new(game.Colours, false);
        hovered = new(game.Colours, true);
        body = new(resting);
    }

    public GameInfo Game => game;

    /// <summary>None for a game without one.</summary>
    public JackpotText? Jackpot => jackpot;

    /// <summary>The jackpot is that of the server, or one for guests: there is something to show.</summary>
    public bool KnowsJackpot
    {
        // The initial true goes straight to the backing field and not through the setter, which
        // would use the capsule before it exists.
        private get;
        set
        {
            field = value;
            ShowCapsule();
        }
    } = true;

    /// <summary>
    /// The progress bar lies at the height of the capsule, so the capsule gives way while the bar
    /// is shown.
    /// </summary>
    private void ShowCapsule() => capsule.Active = jackpot != null && KnowsJackpot && !progress.Active;

    /// <summary>While its data is fetched: from 0 to 1, or below 0 when the length is not known.</summary>
    public float? Progress
    {
        get => progress.Active ? bar.Value : null;
        set
        {
            // Must come before ShowCapsule, which reads progress.Active. The percentage is cut
            // off, not rounded: 0.456 gives "45 %". Null and negative values give no text.
            progress.Active = value != null;
            ShowCapsule();
            bar.Value = value ?? 0;
            progress.SetText(value is >= 0 ? $"{(int)(value * 100)} %" : "");
        }
    }

    public static Node Make(GameInfo game, Box box, Action<GameInfo> open)
    {
        Tile tile = new(game);
        bool tall = box.Height > 400;
        (float width, float height) = (box.Width, box.Height);
        // The common centre line of capsule and progress bar. A tile 326 high gets 256: the
        // capsule reaches from 237 to 275, the bar from 242 to 270.
        float money = height - (tall ? 86 : 70);
        // Takes the last colour: "#FFF0B8 #E8901A" gives "#E8901A". Without a space LastIndexOf
        // returns -1, and the whole text is taken. SKColor.Parse below throws if this is not a
        // plain colour.
        string dark = game.Colours[(game.Colours.LastIndexOf(' ') + 1)..];
        Node node = new(game.Id, box,
            new Button { Clicked = () => open(game) },
            tile,
            tile.body,
            new PressLook { Rise = 4, Radius = 26 },
            PictureOf(game, width, tall),
            new Node("foot", In(4, height - (tall ? 110 : 72), width - 8, tall ? 106 : 68), new Skin(new TileFoot(dark))),
            Capsule(In((width - (tall ? 250 : 188)) / 2, money - (tall ? 25 : 19), tall ? 250 : 188, tall ? 50 : 38), tall ? 32 : 23).As(out tile.capsule),
            Ui.Group("progress", In(18, money - 14, width - 36, 28), new ProgressBar().Out(out tile.bar),
                new Node("text", All, new Label("", Texts.Badge.Outlined(4, Palette.Jade4)))).Hidden().As(out tile.progress),
            Ui.Text("name", Mid(width / 2, height - 22, width - 22).Inside, game.Name, new(tall ? 36 : 27, Weight.ExtraBold, SKColors.White) { Outline = tall ? 8 : 6, OutlineColour = SKColor.Parse(dark) }));
        if (game.Flag.Length > 0)
        {
            node.Add(Flag(game.Flag == "hot"));
        }

        // Without a guest jackpot the field stays null, and ShowCapsule then keeps the capsule
        // hidden whatever KnowsJackpot says.
        tile.capsule.Active = game.GuestJackpot > 0;
        tile.jackpot = game.GuestJackpot > 0 ? tile.capsule.Get<JackpotText>("amount") : null;
        return node;
    }

    private static Node PictureOf(GameInfo game, float width, bool tall)
    {
        if (tall)
        {
            return new("picture", All, new Picture(game.TallPicture));
        }

        return game.Picture.StartsWith("launcher/", StringComparison.Ordinal)
            ? new("picture", InDisc(width / 2, 128, 102), new Picture(game.Picture))
            : new("picture", In(0, 4, width, 250), new Picture(game.Picture));
    }

    /// <summary>The sum of a jackpot in its red capsule.</summary>
    public static Node Capsule(Box box, float size) => Ui.Surface("jackpot", box,
        new Surface(Palette.JackpotWell, 99) { Line = "#FFF0B8 #FFC63D@45 #E8901A", LineWidth = 2.5f, Shadow = (3, 3, 0.45f) },
        Ui.Text("amount", Mid(box.Width / 2, box.Height / 2 + 0.36f * size, (box.Width - 16) / JackpotText.Grows).Inside, "0", new(size, Weight.ExtraBold, Palette.GoldText)).With(new JackpotText()));

    private static Node Flag(bool hot) => Ui.Picture("flag", In(-12, 14, 96, 51), hot ? "badges/flag-hot" : "badges/flag-new", null, false,
        Ui.Text("text", Left(17, 28).Inside, hot ? "HOT" : "MỚI", new TextStyle(19, Weight.ExtraBold, SKColors.White).Outlined(4, hot ? Palette.Red4 : Palette.Jade4)));

    protected override void OnState(ControlState state, bool atOnce) =>
        body.Drawing = state is ControlState.Hover or ControlState.Pressed ? hovered : resting;
}

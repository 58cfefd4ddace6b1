using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Lobby;

/// <summary>A game's tile in the lobby. It opens the game, and shows its jackpot and the progress of a download.</summary>
internal sealed class GameTile : ControlLook
{
    private readonly GameInfo game;
    private readonly TileBackground normalBackground, hoveredBackground;
    private readonly DrawingView body;
    private JackpotText? jackpot;
    private Node jackpotCapsule = null!, progress = null!;
    private ProgressBar progressBar = null!;

    private GameTile(GameInfo game)
    {
        this.game = game;
        normalBackground = new(game.TileColours, false);
        hoveredBackground = new(game.TileColours, true);
        body = new(normalBackground);
    }

    public GameInfo Game => game;

    /// <summary>Null if the game has no jackpot.</summary>
    public JackpotText? Jackpot => jackpot;

    /// <summary>Whether there is a jackpot to show, either from the server or simulated for guests.</summary>
    public bool IsJackpotKnown
    {
        private get;
        set
        {
            field = value;
            UpdateJackpotCapsule();
        }
    } = true;

    private void UpdateJackpotCapsule() => jackpotCapsule.Active = jackpot != null && IsJackpotKnown && !progress.Active;

    /// <summary>The progress of the download, from 0 to 1. Negative while the length is unknown, null if nothing is being downloaded.</summary>
    public float? DownloadProgress
    {
        get => progress.Active ? progressBar.Value : null;
        set
        {
            progress.Active = value != null;
            UpdateJackpotCapsule();
            progressBar.Value = value ?? 0;
            progress.SetText(value is >= 0 ? $"{(int)(value * 100)} %" : "");
        }
    }

    public static Node MakeNode(GameInfo game, Box box, Action<GameInfo> open)
    {
        GameTile tile = new(game);
        bool isTall = box.Height > 400;
        (float width, float height) = (box.Width, box.Height);
        float jackpotY = height - (isTall ? 86 : 70);
        Box jackpotBox = isTall
            ? InParent((width - 250) / 2, jackpotY - 25, 250, 50)
            : InParent((width - 188) / 2, jackpotY - 19, 188, 38);
        string darkColour = game.TileColours[(game.TileColours.LastIndexOf(' ') + 1)..];
        TextStyle nameStyle = new(isTall ? 36 : 27, FontWeight.ExtraBold, SKColors.White)
        {
            OutlineWidth = isTall ? 8 : 6,
            OutlineColour = SKColor.Parse(darkColour),
        };
        Node node = new(game.Id, box,
            new Button { Clicked = () => open(game) },
            tile,
            tile.body,
            new PressableLook { HoverRise = 4, Radius = 26 },
            MakePicture(game, width, isTall),
            new Node("foot", InParent(4, height - (isTall ? 110 : 72), width - 8, isTall ? 106 : 68),
                new DrawingView(new TileFooter(darkColour))),
            MakeJackpotCapsule(jackpotBox, isTall ? 32 : 23).AssignTo(out tile.jackpotCapsule),
            Ui.Group("progress", InParent(18, jackpotY - 14, width - 36, 28),
                new ProgressBar().AssignTo(out tile.progressBar),
                new Node("text", FillParent, new Label("", TextStyles.Badge.WithOutline(4, Palette.Jade4))))
                .Hidden().AssignTo(out tile.progress),
            Ui.Text("name", Centre(width / 2, height - 22, width - 22).InParent, game.Name, nameStyle));
        if (game.TileBadge.Length > 0)
        {
            node.Add(MakeBadge(game.TileBadge == "hot"));
        }

        tile.jackpotCapsule.Active = game.GuestJackpot > 0;
        tile.jackpot = game.GuestJackpot > 0 ? tile.jackpotCapsule.Get<JackpotText>("amount") : null;
        return node;
    }

    private static Node MakePicture(GameInfo game, float width, bool isTall)
    {
        if (isTall)
        {
            return new("picture", FillParent, new Picture(game.LargeTilePicture));
        }

        return game.Picture.StartsWith("launcher/", StringComparison.Ordinal)
            ? new("picture", AroundPointInParent(width / 2, 128, 102), new Picture(game.Picture))
            : new("picture", InParent(0, 4, width, 250), new Picture(game.Picture));
    }

    /// <summary>Creates the red capsule that shows the amount of a jackpot.</summary>
    public static Node MakeJackpotCapsule(Box box, float fontSize)
    {
        Surface background = new(Palette.JackpotBackground, 99)
        {
            Line = "#FFF0B8 #FFC63D@45 #E8901A",
            LineWidth = 2.5f,
            Shadow = (3, 3, 0.45f),
        };
        float maxTextWidth = (box.Width - 16) / JackpotText.CountUpScale;
        TextPosition textPosition = Centre(box.Width / 2, box.Height / 2 + 0.36f * fontSize, maxTextWidth).InParent;
        TextStyle textStyle = new(fontSize, FontWeight.ExtraBold, Palette.GoldText);
        return Ui.Surface("jackpot", box, background, Ui.Text("amount", textPosition, "0", textStyle).With(new JackpotText()));
    }

    private static Node MakeBadge(bool isHot)
    {
        TextStyle textStyle = new TextStyle(19, FontWeight.ExtraBold, SKColors.White).WithOutline(4, isHot ? Palette.Red4 : Palette.Jade4);
        return Ui.Picture("flag", InParent(-12, 14, 96, 51), isHot ? "badges/flag-hot" : "badges/flag-new", null, false,
            Ui.Text("text", Left(17, 28).InParent, isHot ? "HOT" : "MỚI", textStyle));
    }

    protected override void OnStateChanged(ControlState state, bool immediately) =>
        body.Drawing = state is ControlState.Hover or ControlState.Pressed ? hoveredBackground : normalBackground;
}

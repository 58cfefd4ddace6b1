/*
 * Builds the node of one game's tile and keeps its background, jackpot capsule and progress bar in
 * step with later changes. MakeSmallNode and MakeLargeNode choose a layout and a picture and pass
 * them to MakeNode, which creates the tile and fills its remaining fields while it builds the
 * child nodes. The capsule and the progress bar share one spot, so UpdateJackpotCapsule must run
 * after each change to Jackpot, IsJackpotKnown or the active state of the progress node.
 * GameLauncher calls ShowDownload repeatedly during a download and HideDownload at its end.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Lobby;

/// <summary>A game's tile in the lobby. It opens the game, and shows its jackpot and the progress of a download.</summary>
internal sealed class GameTile : ControlLook
{
    /// <param name="JackpotY">How far the centre of the jackpot lies above the lower edge of the tile.</param>
    private sealed record TileLayout(
        float NameFontSize, float NameOutlineWidth, float FooterHeight,
        float JackpotY, float JackpotWidth, float JackpotHeight, float JackpotFontSize);

    private static readonly TileLayout smallLayout = new(27, 6, 68, 70, 188, 38, 23);
    private static readonly TileLayout largeLayout = new(36, 8, 106, 86, 250, 50, 32);

    /// <summary>
    /// Both backgrounds are created once per tile, so a change of state only swaps the drawing of
    /// the body.
    /// </summary>
    private readonly TileBackground normalBackground, hoveredBackground;
    private readonly DrawingView body;
    /// <summary>
    /// These stay null until MakeNode has built the child nodes, so UpdateJackpotCapsule must not
    /// run before that.
    /// </summary>
    private Node jackpotCapsule = null!, progress = null!;
    private ProgressBar progressBar = null!;

    private GameTile(GameInfo game)
    {
        Game = game;
        normalBackground = new(game.TileColours, false);
        hoveredBackground = new(game.TileColours, true);
        body = new(normalBackground);
    }

    public GameInfo Game { get; }

    /// <summary>Null if the game has no jackpot.</summary>
    public JackpotText? Jackpot { get; private set; }

    /// <summary>Whether there is a jackpot to show, either from the server or simulated for guests.</summary>
    public bool IsJackpotKnown
    {
        private get;
        // The initial value goes straight to the backing field, so this setter does not run during
        // construction, when jackpotCapsule is still null.
        set
        {
            field = value;
            UpdateJackpotCapsule();
        }
    } = true;

    public static Node MakeSmallNode(GameInfo game, Box box, Action<GameInfo> open)
    {
        // Pictures under "launcher/" are centred on a point, at (112, 128) in a tile 224 wide.
        // Other pictures span the tile's width.
        Node picture = game.Picture.StartsWith("launcher/", StringComparison.Ordinal)
            ? new("picture", AroundPointInParent(box.Width / 2, 128, 102), new Picture(game.Picture))
            : new("picture", InParent(0, 4, box.Width, 250), new Picture(game.Picture));
        return MakeNode(game, box, smallLayout, picture, open);
    }

    public static Node MakeLargeNode(GameInfo game, Box box, Action<GameInfo> open) =>
        MakeNode(game, box, largeLayout, new Node("picture", FillParent, new Picture(game.LargeTilePicture)), open);

    private static Node MakeNode(GameInfo game, Box box, TileLayout layout, Node picture, Action<GameInfo> open)
    {
        GameTile tile = new(game);
        (float width, float height) = (box.Width, box.Height);
        // Without a space, LastIndexOf returns -1 and the slice starts at 0, so a single colour is
        // taken whole. SKColor.Parse throws if this last entry is not a plain colour.
        string darkColour = game.TileColours[(game.TileColours.LastIndexOf(' ') + 1)..]; // the gradient ends with its darkest colour
        // Measured from the top: a small tile 326 high gives 326 - 70 = 256. The capsule then
        // spans 237 to 275 and the progress bar 242 to 270, around the same centre.
        float jackpotY = height - layout.JackpotY;
        Box jackpotBox = InParent(
            (width - layout.JackpotWidth) / 2, jackpotY - layout.JackpotHeight / 2, layout.JackpotWidth, layout.JackpotHeight);
        TextStyle nameStyle = new(layout.NameFontSize, FontWeight.ExtraBold, SKColors.White)
        {
            OutlineWidth = layout.NameOutlineWidth,
            OutlineColour = SKColor.Parse(darkColour),
        };
        Node node = new(game.Id, box,
            new Button { Clicked = () => open(game) },
            tile,
            tile.body,
            new PressableLook { HoverRise = 4, Radius = 26 },
            picture,
            new Node("foot", InParent(4, height - layout.FooterHeight - 4, width - 8, layout.FooterHeight),
                new DrawingView(new TileFooter(darkColour))),
            JackpotText.MakeCapsule(jackpotBox, layout.JackpotFontSize).AssignTo(out tile.jackpotCapsule),
            Ui.Group("progress", InParent(18, jackpotY - 14, width - 36, 28),
                new ProgressBar().AssignTo(out tile.progressBar),
                new Node("text", FillParent, new Label("", TextStyles.Badge.WithOutline(4, Palette.Jade4))))
                .Hidden().AssignTo(out tile.progress),
            Ui.Text("name", Centre(width / 2, height - 22, width - 22).InParent, game.Name, nameStyle));
        // A badge text other than "hot" gives the "MỚI" flag, and an empty one gives no flag.
        if (game.TileBadge.Length > 0)
        {
            node.Add(MakeBadge(isHot: game.TileBadge == "hot"));
        }

        // The capsule is built even for a game without a jackpot. Jackpot then stays null, which
        // keeps the capsule hidden, so it must be set before the update below.
        tile.Jackpot = game.GuestJackpot > 0 ? tile.jackpotCapsule.Get<JackpotText>("amount") : null;
        tile.UpdateJackpotCapsule();
        return node;
    }

    private static Node MakeBadge(bool isHot)
    {
        TextStyle textStyle = new TextStyle(19, FontWeight.ExtraBold, SKColors.White).WithOutline(4, isHot ? Palette.Red4 : Palette.Jade4);
        return Ui.Picture("flag", InParent(-12, 14, 96, 51), isHot ? "badges/flag-hot" : "badges/flag-new", null,
            Ui.Text("text", Left(17, 28).InParent, isHot ? "HOT" : "MỚI", textStyle));
    }

    /// <summary>Shows the progress of a download in place of the jackpot.</summary>
    /// <param name="fraction">The progress from 0 to 1, or null if the length of the download is unknown.</param>
    public void ShowDownload(float? fraction)
    {
        // The progress node must be active first, because UpdateJackpotCapsule reads that state to
        // hide the capsule.
        progress.Active = true;
        UpdateJackpotCapsule();
        // An unknown length reaches the bar as -1 and leaves the text empty. The percentage is
        // cut, not rounded: 0.456 shows "45 %", and "100 %" appears only at 1.
        progressBar.Value = fraction ?? -1;
        progress.SetText(fraction != null ? $"{(int)(fraction * 100)} %" : "");
    }

    public void HideDownload()
    {
        progress.Active = false;
        UpdateJackpotCapsule();
    }

    private void UpdateJackpotCapsule() => jackpotCapsule.SetVisible(Jackpot != null && IsJackpotKnown && !progress.Active);

    /// <summary>
    /// A pressed tile keeps the hover background; other states return to the normal one.
    /// </summary>
    protected override void OnStateChanged(ControlState state, bool immediately) =>
        body.Drawing = state is ControlState.Hover or ControlState.Pressed ? hoveredBackground : normalBackground;
}

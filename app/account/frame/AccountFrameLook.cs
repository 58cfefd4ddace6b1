using System.Numerics;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Frame;

internal static class AccountFrameLook
{
    /// <summary>The area for pages, inside the frame of the panel.</summary>
    private static readonly Box pageArea = OnCanvas(149, 118, 1408, 768);

    private static readonly Vector2 topBarHiddenOffset = new(0, 160);

    /// <summary>Builds a screen with a top bar and one panel. The positions of the parts are canvas positions.</summary>
    public static Node MakeNode(string name, string title, params ReadOnlySpan<NodeOrComponent> parts)
    {
        Node panel = Ui.Window("panel", OnCanvas(143, 112, 1420, 780), "", null, parts);
        return MakeNode(name, title, panel, [panel], []);
    }

    /// <summary>Builds a screen with a top bar and several panels, which slide in from the edges.</summary>
    public static Node MakeNode(string name, string title, params ReadOnlySpan<(Node Panel, Vector2 HiddenOffset)> panels)
    {
        (Node Panel, Vector2 HiddenOffset)[] slidingPanels = [.. panels];
        return MakeNode(name, title, null, [.. slidingPanels.Select(static entry => entry.Panel)], slidingPanels);
    }

    private static Node MakeNode(
        string name, string title, Node? growingPanel, Node[] panels, (Node Panel, Vector2 HiddenOffset)[] slidingPanels)
    {
        AccountFrame frame = null!;
        Node background = Ui.Group("sky", FillParent,
            new Picture("places/river-night"),
            new InputBlocker(),
            Ui.Group("dusk", FillParent, new ColourFill(Palette.Dusk)));
        Node topBar = Ui.Surface("top", OnCanvas(0, 0, 1706, 88), new ScreenBar(),
            Ui.RoundButton("back", AroundPointOnCanvas(48, 41, 29), "back", clicked: () => frame.GoBack(), shortcut: Key.Escape),
            Ui.Balance("gold", OnCanvas(98, 17, 300, 50)).ShowOwnBalance(),
            MakeTitleBoard(title),
            Ui.Text("name", Right(1606, 50, 400), "", new(23, FontWeight.Bold, Palette.Cream)).AssignTo(out Label playerName),
            Ui.Avatar("face", AroundPointOnCanvas(1652, 42, 33)).AssignTo(out Picture avatar));
        frame = new(background, playerName, avatar, growingPanel, [(topBar, topBarHiddenOffset), .. slidingPanels]);
        return new(name, FillParent, [background, .. panels, topBar, frame]);
    }

    /// <summary>A button that shows the player's avatar.</summary>
    public static Node MakeAvatarButton(float x, float y, Action clicked) => Ui.Pressable(
        "avatar", AroundPointInParent(x, y, 88), clicked, new PressableLook { Radius = 88, PressedScale = 0.96f, HoverScale = 1.03f },
        new Node("face", FillParent, new Picture("avatars/unknown", isRound: true)),
        new Node("frame", InParent(-10, -10, 196, 196), new Picture("avatars/frame-own")),
        new Node("focus", AroundPointInParent(88, 88, 93), new FocusRingOverlay(93)));

    private static Node MakeTitleBoard(string title) => new("title board", OnCanvas(703, 0, 300, 85),
        new DrawingView(new TitleBoard(HasStars: false)),
        new TitleAutoWidth { ExtraWidth = 120, MinWidth = 300 },
        new Node("title", FillParent, new Label(title, TextStyles.ScreenTitle.WithSize(34).WithOutline(6, Palette.Red4)) { MaxWidth = 500 })
        {
            Position = new(0, 2),
        });

    /// <summary>Builds the container in which pages slide past each other. Pages are visible only within the panel.</summary>
    public static Node MakePageSlider(params ReadOnlySpan<NodeOrComponent> pages) =>
        new Node("pages", pageArea, new ClipMask(22), new PageSlider()).With(pages);

    /// <summary>Builds the background of a page's content. If there is a column at the left, the background takes the remaining width.</summary>
    public static Node MakeContentArea(bool hasLeftColumn = true, bool hasTabs = false, params ReadOnlySpan<NodeOrComponent> parts)
    {
        float x = hasLeftColumn ? 457 : 177;
        float y = hasTabs ? 222 : 146;
        return Ui.SunkenArea("content", OnCanvas(x, y, 1529 - x, 858 - y), 20, 0.62f, parts);
    }
}

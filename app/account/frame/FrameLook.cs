using System.Numerics;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Frame;

internal static class FrameLook
{
    /// <summary>Where the pages of a screen lie: inside the panel's frame.</summary>
    private static readonly Box inside = On(149, 118, 1408, 768);

    private static readonly Vector2 above = new(0, 160);

    /// <summary>A screen with its strip and its panel, where the parts lie on canvas places.</summary>
    public static Node Make(string name, string title, params ReadOnlySpan<Part> parts)
    {
        AccountFrame frame = new() { panel = Ui.Window("panel", On(143, 112, 1420, 780), "", null, parts) };
        Node top = Top(title, frame);
        frame.sliding = [(top, above)];
        return new(name, All, Sky().As(out frame.sky), frame.panel, top, frame);
    }

    /// <summary>A screen whose panels come from the edges.</summary>
    public static Node Make(string name, string title, params ReadOnlySpan<(Node Panel, Vector2 From)> panels)
    {
        AccountFrame frame = new();
        Node top = Top(title, frame), screen = new(name, All, Sky().As(out frame.sky));
        frame.sliding = [(top, above), .. panels];
        foreach ((Node panel, _) in panels)
        {
            screen.Add(panel);
        }

        return screen.With(top, frame);
    }

    private static Node Sky() => Ui.Group("sky", All, new Picture("places/river-night"), new Cover(), Ui.Group("dusk", All, new Shade(Palette.Dusk)));

    private static Node Top(string title, AccountFrame frame) => Ui.Surface("top", On(0, 0, 1706, 88), new Strip(),
        Ui.RoundButton("back", OnDisc(48, 41, 29), "back", clicked: frame.GoBack, shortcut: Key.Escape),
        Ui.Balance("gold", On(98, 17, 300, 50)).WithOwnGold(),
        TitleBoard(title),
        Ui.Text("name", Right(1606, 50, 400), "", new(23, Weight.Bold, Palette.Cream)).As(out frame.name),
        Ui.Face("face", OnDisc(1652, 42, 33)).As(out frame.face));

    /// <summary>The player's own face, to be pressed.</summary>
    public static Node OwnFace(float x, float y, Action clicked) => Ui.Pressable("avatar", InDisc(x, y, 88), clicked, new PressLook { Radius = 88, PressedScale = 0.96f },
        new Node("face", All, new Picture("avatars/unknown", round: true)),
        new Node("frame", In(-10, -10, 196, 196), new Picture("avatars/frame-own")));

    private static Node TitleBoard(string title) => new("title board", On(703, 0, 300, 85),
        new Skin(new TitleBoard(Stars: false)),
        new PlaqueWidth { More = 120, Least = 300 },
        new Node("title", All, new Label(title, Texts.ScreenTitle.Sized(34).Outlined(6, Palette.Red4)) { Maximum = 500 }) { Position = new(0, 2) });

    /// <summary>Pages that slide past each other are cut off at the panel.</summary>
    public static Node Pages(params ReadOnlySpan<Part> pages) => new Node("pages", inside, new Clip(22), new Pages()).With(pages);

    /// <summary>The sunken area for what a page shows: beside a left column, or all of the panel.</summary>
    public static Node Content(bool column = true, bool tabs = false, params ReadOnlySpan<Part> parts)
    {
        (float x, float y) = (column ? 457 : 177, tabs ? 222 : 146);
        return Ui.Well("content", On(x, y, 1529 - x, 858 - y), 20, 0.62f, parts);
    }
}

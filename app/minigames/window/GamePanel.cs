using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>A panel over the middle of a game, with the icon of the button that opens it.</summary>
/// <param name="Name">Of its node.</param>
/// <param name="Icon">On its round button; without one there is none, and the game opens the panel itself.</param>
/// <param name="Title">On its plaque.</param>
/// <param name="Content">Made for a panel of <see cref="Width"/> and <see cref="Height"/>.</param>
public sealed record GamePanel(string Name, string Icon, string Title, params Node[] Content)
{
    private Popup popup = null!;

    public float Width { get; init; } = 788;
    public float Height { get; init; } = 620;

    /// <summary>Its node, closed at first, for a play field of some size: the last child there.</summary>
    public Node Make(float width, float height)
    {
        const float Frame = GameWindow.FrameWidth, Narrow = 100;
        bool covers = width - Width < Narrow && height - Height < Narrow; // else a narrow rim of the game would peep out
        (float wide, float high) = covers ? (Math.Max(Width, width), Math.Max(Height, height)) : (Width, Height);
        Node panel = Ui.Window("panel", InParent((width - wide) / 2 - Frame, (height - high) / 2 - Frame, wide, high), Title, () => popup.Close(),
            Ui.Group("content", InParent((wide - Width) / 2, 0, Width, Height), Content));
        foreach (ScrollView list in panel.FindAll<ScrollView>(includeHidden: true))
        {
            list.Node.Box = list.Node.Box with { Height = list.Node.Height + high - Height }; // a higher panel shows more of it
        }

        Node dim = Ui.Surface("dim", FillParent, new Surface(Palette.Ink.Fade(0.66f), GameWindow.InnerCornerRadius), new InputBlocker { Clicked = () => popup.Close() });
        return new Node(Name, InParent(Frame, Frame, width - 2 * Frame, height - 2 * Frame), dim, panel, popup = new Popup { Scrim = dim, Window = panel }).Hidden();
    }

    /// <summary>It begins at its top, however far it was scrolled before.</summary>
    public void Open()
    {
        foreach (ScrollView view in popup.Node.FindAll<ScrollView>(includeHidden: true))
        {
            view.Offset = 0;
        }

        popup.Open();
    }

    public void Close() => popup.Close();
}

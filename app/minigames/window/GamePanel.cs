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
    public Node Make(float width, float height, float radius = 29)
    {
        Node panel = Ui.Window("panel", In((width - Width) / 2, (height - Height) / 2, Width, Height), Title, () => popup.Close(), Content);
        Node dim = Ui.Surface("dim", All, new Surface(Palette.Ink.Fade(0.66f), radius), new Cover { Clicked = () => popup.Close() });
        return new Node(Name, In(5, 5, width - 10, height - 10), dim, panel, popup = new Popup { Scrim = dim, Window = panel }).Hidden();
    }

    public void Open() => popup.Open();
    public void Close() => popup.Close();
}

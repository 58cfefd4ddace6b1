using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>A panel that opens over a game, such as its guide or history.</summary>
/// <param name="Name">The name of the panel's node.</param>
/// <param name="Icon">The icon of the round button that opens the panel. If empty, there is no button, and the
/// game opens the panel itself.</param>
/// <param name="Title">The title of the panel.</param>
/// <param name="Content">The content, laid out for a panel of <see cref="Width"/> and <see cref="Height"/>.</param>
public sealed record GamePanel(string Name, string Icon, string Title, params Node[] Content)
{
    private Popup popup = null!;
    private Box panelBox;

    public float Width { get; init; } = 788;
    public float Height { get; init; } = 620;

    /// <summary>Creates the panel's hidden node for a game window of the given size. The node must be the last child of the window.</summary>
    public Node MakeNode(float windowWidth, float windowHeight)
    {
        const float Frame = GameWindow.FrameWidth, MinVisibleMargin = 100, MinFrameDistance = 24;
        // If only a thin strip of the game would be visible around the panel, the panel covers the whole game.
        bool coversGame = windowWidth - Width < MinVisibleMargin && windowHeight - Height < MinVisibleMargin;
        float panelWidth = coversGame ? Math.Max(Width, windowWidth) : Width;
        float panelHeight = coversGame ? Math.Max(Height, windowHeight) : Math.Min(Height, windowHeight - 2 * MinFrameDistance);
        panelBox = InParent((windowWidth - panelWidth) / 2 - Frame, (windowHeight - panelHeight) / 2 - Frame, panelWidth, panelHeight);
        Node panel = Ui.Window("panel", panelBox, Title, () => popup.Close(),
            Ui.Group("content", InParent((panelWidth - Width) / 2, 0, Width, Height), Content));
        foreach (ScrollView list in panel.FindAll<ScrollView>(includeHidden: true))
        {
            list.Node.Box = list.Node.Box with { Height = list.Node.Height + panelHeight - Height }; // the list gets the additional height
        }

        Surface scrimSurface = new(Palette.Ink.Fade(0.66f), GameWindow.InnerCornerRadius);
        Node scrim = Ui.Surface("dim", FillParent, scrimSurface, new InputBlocker { Clicked = () => popup.Close() });
        popup = new Popup { Scrim = scrim, Window = panel };
        return new Node(Name, InParent(Frame, Frame, windowWidth - 2 * Frame, windowHeight - 2 * Frame), scrim, panel, popup).Hidden();
    }

    /// <summary>Opens the panel and scrolls its content to the top.</summary>
    public void Open()
    {
        foreach (ScrollView view in popup.Node.FindAll<ScrollView>(includeHidden: true))
        {
            view.Offset = 0;
        }

        MoveOntoCanvas();
        popup.Open();
    }

    // The player can drag the game to the edge of the canvas. The panel's close button must not lie beyond the edge.
    private void MoveOntoCanvas()
    {
        const float Margin = 12, TopMargin = 30; // the title stands out at the top
        Node panel = popup.Window;
        panel.Box = panelBox;
        Vector2 topLeft = panel.ToCanvasPoint(default);
        Vector2 bottomRight = panel.ToCanvasPoint(panel.Size);
        panel.CanvasPosition += new Vector2(
            Math.Clamp(0, Margin - topLeft.X, Host.CanvasWidth - Margin - bottomRight.X),
            Math.Clamp(0, Margin - bottomRight.Y, Host.CanvasHeight - TopMargin - topLeft.Y));
    }

    public void Close() => popup.Close();
}

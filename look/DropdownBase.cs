using System.Numerics;

namespace Korval.Look;

/// <summary>
/// The base class of controls that open a panel below them, such as a list or a calendar. The panel is in front of everything
/// else. Escape or a click outside the panel closes it.
/// </summary>
public abstract class DropdownBase : Component
{
    internal static readonly Surface Background = new(SkiaSharp.SKColor.Parse("#121A52"), 14)
    {
        Line = Palette.GoldLeaf,
        Shadow = (10, 9, 0.5f),
    };

    private Node? openPanel;

    public bool IsOpen => openPanel is { Destroyed: false };

    /// <param name="content">The panel. It keeps its size, and its position is calculated.</param>
    /// <param name="horizontalAlign">0 aligns the panel with the control's left edge, 0.5 with its centre.</param>
    protected void Open(Node content, float horizontalAlign = 0)
    {
        Close();
        Vector2 corner = Node.ToCanvasPoint(new((Node.Width - content.Width) * horizontalAlign, Node.Height));
        content.Box = Box.InParent(
            Math.Clamp(corner.X, 8, Host.CanvasWidth - content.Width - 8),
            Math.Min(Host.CanvasHeight - corner.Y + 6, Host.CanvasHeight - content.Height - 8),
            content.Width, content.Height);
        openPanel = new("drop", Box.FillParent,
            new Button { Clicked = Close, Shortcut = Key.Escape, ClickSound = "" },
            new Pane { ClosesWhenOthersOpen = true, CloseRequested = Close },
            content);
        Host.Root.Add(openPanel);
        content.Transparency = 1;
        content.AnimateTransparency(0, 0.12);
    }

    public void Close()
    {
        openPanel?.Destroy();
        openPanel = null;
    }

    protected override void OnDisable() => Close();
}

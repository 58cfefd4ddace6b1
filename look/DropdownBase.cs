using System.Numerics;

namespace Korval.Look;

/// <summary>Opens a panel below its control, in front of everything else. Escape or a click outside the panel closes it.</summary>
public abstract class DropdownBase : Component
{
    internal static readonly Surface Background = new(SkiaSharp.SKColor.Parse("#121A52"), 14) { Line = Palette.GoldLeaf, Shadow = (10, 9, 0.5f) };
    private Node? openPanel;

    public bool IsOpen => openPanel is { Destroyed: false };

    /// <param name="content">The panel. Its box gives the size; the position is calculated.</param>
    /// <param name="align">0 aligns the panel with the control's left edge, 0.5 with its centre.</param>
    protected void Open(Node content, float align = 0)
    {
        Close();
        Vector2 corner = Node.ToCanvasPoint(new((Node.Width - content.Width) * align, Node.Height));
        content.Box = Box.InParent(
            Math.Clamp(corner.X, 8, Host.CanvasWidth - content.Width - 8),
            Math.Min(Host.CanvasHeight - corner.Y + 6, Host.CanvasHeight - content.Height - 8),
            content.Width, content.Height);
        openPanel = new("drop", Box.FillParent, new Button { Clicked = Close, Shortcut = Key.Escape, ClickSound = "" }, new Pane { ClosesWhenOthersOpen = true, CloseRequested = Close }, content);
        Host.Root.Add(openPanel);
        content.Transparency = 1;
        content.TransparencyTo(0, 0.12);
    }

    public void Close()
    {
        openPanel?.Destroy();
        openPanel = null;
    }

    protected override void OnDisable() => Close();
}

using System.Numerics;

namespace Korval.MiniGames;

/// <summary>
/// Shows a panel, such as a keypad, next to a game window. If the panel does not fit on the screen, the window moves just far enough,
/// and returns when the panel closes.
/// </summary>
internal sealed class SidePanelDock(Node window)
{
    private const float Margin = 12, SlideDistance = 300;
    private const double SlideSeconds = 0.22;

    private OpenPanel? openPanel;
    private Node? closingPanel;
    private (Tween Tween, Vector2 Destination)? windowMovement;

    /// <param name="WindowPosition">The position of the window next to the panel.</param>
    /// <param name="ReturnPosition">The position to which the window returns when the panel closes.</param>
    private sealed record OpenPanel(Node Node, Vector2 WindowPosition, Vector2 ReturnPosition);

    public bool IsOpen => openPanel != null;

    /// <summary>Whether the panel is open and the given point lies on the panel or on the window.</summary>
    public bool Covers(Vector2 point, float margin) =>
        openPanel != null && (openPanel.Node.Contains(point, margin) || window.Contains(point, margin));

    public void Open(Node panel)
    {
        if (openPanel?.Node == panel)
        {
            return;
        }

        Close(immediately: true);
        closingPanel = null;
        panel.StopTweens("leaving");
        panel.Active = false; // ends the animations of a panel that was still closing
        panel.InputLocked = false;
        panel.Active = true;
        Vector2 returnPosition = windowMovement is { Tween.Done: false } movement ? movement.Destination : window.CanvasPosition;
        Vector2 windowPosition = PlacePanel(panel, returnPosition, window.Scale.X);
        openPanel = new(panel, windowPosition, returnPosition);
        panel.Transparency = 1;
        panel.DrawOffset = GetHiddenOffset(panel);
        panel.AnimateTransparency(0, SlideSeconds);
        panel.AnimateDrawOffset(default, SlideSeconds).With(Ease.CubicOut);
        MoveWindow(windowPosition, SlideSeconds);
    }

    /// <summary>
    /// Called when the window gets another position and scale. Returns the position at which an open panel fits on the screen, too.
    /// </summary>
    public Vector2 AdaptWindowPosition(Vector2 position, float windowScale)
    {
        if (openPanel == null)
        {
            return position;
        }

        openPanel = new(openPanel.Node, PlacePanel(openPanel.Node, position, windowScale), ReturnPosition: position);
        return openPanel.WindowPosition;
    }

    // Places the panel on the side with more space. Returns the window position at which the whole panel is on the canvas.
    private Vector2 PlacePanel(Node panel, Vector2 windowPosition, float windowScale)
    {
        bool isOverWindow = panel.Box.Centre.X > 0 && panel.Box.Centre.X < window.Width;
        bool opensAtLeft = windowPosition.X > Host.CanvasWidth / 2;
        if (!isOverWindow && opensAtLeft != panel.Box.X < 0)
        {
            panel.Box = panel.Box with { X = window.Width - panel.Box.X - panel.Width };
        }

        float panelX = windowPosition.X + (panel.Box.Centre.X - window.Width / 2) * windowScale;
        float halfWidth = panel.Width * panel.Scale.X * windowScale / 2 + Margin;
        return windowPosition with { X = windowPosition.X + Math.Clamp(0, halfWidth - panelX, Host.CanvasWidth - halfWidth - panelX) };
    }

    private static Vector2 GetHiddenOffset(Node panel) => new(panel.Box.Centre.X < 0 ? -SlideDistance : SlideDistance, 0);

    public void Close(bool immediately = false)
    {
        if (openPanel is not { Node: { } panel } closedPanel)
        {
            return;
        }

        openPanel = null;
        if (immediately)
        {
            panel.Active = false;
        }
        else
        {
            closingPanel = panel;
            panel.InputLocked = true;
            panel.AnimateTransparency(1, SlideSeconds);
            panel.AnimateDrawOffset(GetHiddenOffset(panel), SlideSeconds).With(Ease.CubicIn);
            panel.Animate("leaving", 0, 1, SlideSeconds, static _ => { }).Then(() => panel.Active = false);
        }

        // If the window is neither moving nor next to the panel, the player has dragged it.
        bool isMoving = windowMovement is { Tween.Done: false };
        if (isMoving || Vector2.Distance(window.CanvasPosition, closedPanel.WindowPosition) < 1)
        {
            MoveWindow(closedPanel.ReturnPosition, immediately ? 0 : SlideSeconds);
        }
    }

    private void MoveWindow(Vector2 destination, double seconds) =>
        windowMovement = (window.MoveOnCanvasTo(destination, seconds).With(Ease.CubicOut), destination);

    /// <summary>Called when the window has closed: hides the panel, even if it was still sliding away.</summary>
    public void OnWindowClosed()
    {
        Close(immediately: true);
        closingPanel?.Active = false; // the tween that would hide the panel has stopped
    }
}

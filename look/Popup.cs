using System.Numerics;

namespace Korval.Look;

/// <summary>
/// A window with a scrim, a dark layer over the rest of the screen. The popup can be opened again while its closing animation is
/// still running.
/// </summary>
public sealed class Popup : Pane
{
    private bool isClosing;

    public Node Scrim { get; init; } = null!;
    public Node Window { get; init; } = null!;

    /// <summary>Called after the closing animation.</summary>
    public Action? Closed { get; set; }

    /// <summary>Where the window starts to slide in, relative to its final position. If null, the window zooms in instead.</summary>
    public Vector2? SlideOffset { get; init; }

    /// <summary>The duration of sliding in. Sliding out takes the same time.</summary>
    public double SlideSeconds { get; set; } = 0.25;

    /// <summary>Whether the popup appears in front of the mini games, too.</summary>
    public bool IsInFrontOfMiniGames { get; init; }

    public override bool IsOpen => Node.Active && !isClosing;

    public void Open()
    {
        Node.BringToFront();
        if (IsActive)
        {
            Host.Panes.OnOpened(this);
        }

        if (Node.Active && isClosing)
        {
            Show();
        }

        Node.Active = true;
    }

    protected override void OnEnable()
    {
        if (IsInFrontOfMiniGames && Host.Panes.PanelLayer is { } panelLayer && Node.IsBehind(panelLayer))
        {
            Node.DisplayParent = panelLayer;
        }

        base.OnEnable();
        Scrim.Transparency = 1;
        Window.Transparency = 0;
        Window.DrawOffset = SlideOffset ?? default;
        Window.Zoom = SlideOffset == null ? 0.9f : 1;
        Show();
    }

    private void Show()
    {
        isClosing = Node.InputLocked = false;
        Node.StopTweens("closing");
        UpdateScrim();
        Window.AnimateTransparency(0, AnimationSeconds.FadeScrim);
        Window.AnimateDrawOffset(default, SlideSeconds).With(Ease.CubicOut);
        Window.ZoomTo(1, AnimationSeconds.OpenWindow).With(Ease.PopOut);
    }

    // If another popup has already darkened the screen, this scrim darkens it only a little more.
    private void UpdateScrim()
    {
        Popup? firstDarkPopup = OpenPopups.FirstOrDefault(static popup => popup.HasVisibleScrim);
        bool isAlreadyDark = firstDarkPopup != null && firstDarkPopup != this;
        Scrim.AnimateTransparency(isAlreadyDark ? 0.7f : 0, AnimationSeconds.FadeScrim);
    }

    private bool HasVisibleScrim => Scrim.TryGet<ColourFill>() is { Colour.Alpha: > 0 };
    private IEnumerable<Popup> OpenPopups => Host.Panes.OpenPanes.OfType<Popup>();

    public void Close()
    {
        if (isClosing || !IsActive)
        {
            return;
        }

        isClosing = Node.InputLocked = true;
        Host.Panes.OnClosed(this);
        Scrim.AnimateTransparency(1, AnimationSeconds.CloseWindow).With(Ease.QuadIn); // otherwise the screen flashes if another popup opens
        foreach (Popup other in OpenPopups)
        {
            other.UpdateScrim();
        }

        if (SlideOffset is { } slideOffset)
        {
            Window.AnimateDrawOffset(slideOffset, SlideSeconds).With(Ease.CubicIn);
        }
        else
        {
            Window.ZoomTo(0.95f, AnimationSeconds.CloseWindow).With(Ease.QuadIn);
            Window.AnimateTransparency(1, AnimationSeconds.CloseWindow).With(Ease.QuadIn);
        }

        Node.Animate("closing", 0, 1, SlideOffset == null ? AnimationSeconds.CloseWindow : SlideSeconds, static _ => { }).Then(() =>
        {
            isClosing = Node.Active = false;
            Closed?.Invoke();
        });
    }
}

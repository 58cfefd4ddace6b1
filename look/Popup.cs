using System.Numerics;

namespace Korval.Look;

/// <summary>A window over its scrim: opens with a small jump and closes quickly. Opened while it closes, it comes back.</summary>
public sealed class Popup : Pane
{
    private bool isClosing;

    public Node Scrim { get; init; } = null!;
    public Node Window { get; init; } = null!;

    /// <summary>Told when it has gone.</summary>
    public Action? Closed { get; set; }

    /// <summary>Where the window comes from, on the way to its place; without it, it grows.</summary>
    public Vector2? SlideOffset { get; set; }

    /// <summary>How long it takes that way, in and out.</summary>
    public double SlideSeconds { get; set; } = 0.25;

    /// <summary>It fills the canvas, and lies over all that is open.</summary>
    public bool CoversAll { get; init; }

    public override bool IsOpen => Node.Active && !isClosing;

    public void Open()
    {
        Node.BringToFront();
        if (IsActive)
        {
            Host.Panes.Open(this);
        }

        if (Node.Active && isClosing)
        {
            Show();
        }

        Node.Active = true;
    }

    protected override void OnEnable()
    {
        if (CoversAll && Host.Panes.PanelLayer is { } front && Node.IsBehind(front))
        {
            Node.DisplayParent = front;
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
        Window.TransparencyTo(0, AnimationSeconds.Scrim);
        Window.OffsetTo(default, SlideSeconds).With(Ease.CubicOut);
        Window.ZoomTo(1, AnimationSeconds.WindowOpens).With(Ease.PopOut);
    }

    // Over a screen that is dark already, another scrim adds only a little.
    private void UpdateScrim() => Scrim.TransparencyTo(OpenPopups.FirstOrDefault(static popup => popup.HasVisibleScrim) is { } first && first != this ? 0.7f : 0, AnimationSeconds.Scrim);

    private bool HasVisibleScrim => Scrim.TryGet<ColourFill>() is { Colour.Alpha: > 0 };
    private IEnumerable<Popup> OpenPopups => Host.Panes.OpenPanes.OfType<Popup>();

    public void Close()
    {
        if (isClosing || !IsActive)
        {
            return;
        }

        isClosing = Node.InputLocked = true;
        Host.Panes.Close(this);
        Scrim.TransparencyTo(1, AnimationSeconds.WindowCloses);
        foreach (Popup other in OpenPopups)
        {
            other.UpdateScrim();
        }

        if (SlideOffset is { } from)
        {
            Window.OffsetTo(from, SlideSeconds).With(Ease.CubicIn);
        }
        else
        {
            Window.ZoomTo(0.95f, AnimationSeconds.WindowCloses).With(Ease.QuadIn);
            Window.TransparencyTo(1, AnimationSeconds.WindowCloses).With(Ease.QuadIn);
        }

        Node.Animate("closing", 0, 1, SlideOffset == null ? AnimationSeconds.WindowCloses : SlideSeconds, static _ => { }).Then(() =>
        {
            isClosing = Node.Active = false;
            Closed?.Invoke();
        });
    }
}

using System.Numerics;

namespace Korval.Look;

/// <summary>A window over its scrim: opens with a small jump and closes quickly. Opened while it closes, it comes back.</summary>
public sealed class Popup : Pane
{
    private bool closing;

    public Node Scrim { get; init; } = null!;
    public Node Window { get; init; } = null!;

    /// <summary>Told when it has gone.</summary>
    public Action? Closed { get; set; }

    /// <summary>Where the window comes from, on the way to its place; without it, it grows.</summary>
    public Vector2? From { get; set; }

    /// <summary>How long it takes that way, in and out.</summary>
    public double SlideSeconds { get; set; } = 0.25;

    /// <summary>It fills the canvas, and lies over all that is open.</summary>
    public bool CoversAll { get; init; }

    public override bool IsOpen => Node.Active && !closing;

    public void Open()
    {
        Node.ToFront();
        if (IsOn)
        {
            Host.Panes.Open(this);
        }

        if (Node.Active && closing)
        {
            Show();
        }

        Node.Active = true;
    }

    protected override void OnEnable()
    {
        if (CoversAll && Host.Panes.Front is { } front && Node.IsBehind(front))
        {
            Node.ShownOver = front;
        }

        base.OnEnable();
        Scrim.Veil = 1;
        Window.Veil = 0;
        Window.Lift = From ?? default;
        Window.Zoom = From == null ? 0.9f : 1;
        Show();
    }

    private void Show()
    {
        closing = Node.Locked = false;
        Node.StopTweens("closing");
        Dim();
        Window.VeilTo(0, Motion.Scrim);
        Window.LiftTo(default, SlideSeconds).With(Ease.CubicOut);
        Window.ZoomTo(1, Motion.WindowOpens).With(Ease.PopOut);
    }

    // Over a screen that is dark already, another scrim adds only a little.
    private void Dim() => Scrim.VeilTo(OpenOnes.FirstOrDefault(static popup => popup.IsDimming) is { } first && first != this ? 0.7f : 0, Motion.Scrim);

    private bool IsDimming => Scrim.TryGet<Shade>() is { Colour.Alpha: > 0 };
    private IEnumerable<Popup> OpenOnes => Host.Panes.All.OfType<Popup>();

    public void Close()
    {
        if (closing || !IsOn)
        {
            return;
        }

        closing = Node.Locked = true;
        Host.Panes.Close(this);
        Scrim.VeilTo(1, Motion.WindowCloses);
        foreach (Popup other in OpenOnes)
        {
            other.Dim();
        }

        if (From is { } from)
        {
            Window.LiftTo(from, SlideSeconds).With(Ease.CubicIn);
        }
        else
        {
            Window.ZoomTo(0.95f, Motion.WindowCloses).With(Ease.QuadIn);
            Window.VeilTo(1, Motion.WindowCloses).With(Ease.QuadIn);
        }

        Node.Animate("closing", 0, 1, From == null ? Motion.WindowCloses : SlideSeconds, static _ => { }).Then(() =>
        {
            closing = Node.Active = false;
            Closed?.Invoke();
        });
    }
}

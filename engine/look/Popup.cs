using System.Numerics;

namespace Korval.Engine.Look;

/// <summary>A window over its scrim: opens with a small jump, closes quickly, then is hidden or destroyed.</summary>
public sealed class Popup : Component
{
    private bool closing;

    public Node Scrim { get; init; } = null!;
    public Node Window { get; init; } = null!;

    /// <summary>Otherwise it is hidden and can be opened again.</summary>
    public bool DestroyWhenClosed { get; set; }
    public Action? Closed { get; set; }

    /// <summary>Where the window comes from, on the way to its place; without it, it grows.</summary>
    public Vector2? From { get; set; }

    /// <summary>So long it takes that way, in and out.</summary>
    public double SlideSeconds { get; set; } = 0.25;

    private Vector2? home;
    private Tween? way;

    public bool IsOpen => Node.Active && !closing;

    protected override void OnEnable()
    {
        closing = false;
        Node.Locked = false;
        Scrim.Alpha = 0;
        Dim();
        if (From is { } from)
        {
            home ??= Window.Position;
            Window.Position = home.Value + from;
            way = Window.MoveTo(home.Value, SlideSeconds).With(Ease.CubicOut);
            return;
        }

        Window.Alpha = 1;
        Window.Scale = new(0.9f);
        Window.ScaleTo(1, Motion.WindowOpens).With(Ease.PopOut);
    }

    // Over a screen that is dark already, another scrim adds only a little.
    private void Dim() => Scrim.FadeTo(OpenOnes.FirstOrDefault(static popup => popup.IsDimming) is { } first && first != this ? 0.3f : 1, Motion.Scrim);

    private bool IsDimming => Scrim.TryGet<Shade>() is { Colour.Alpha: > 0 };
    private IEnumerable<Popup> OpenOnes => Host.Root.All<Popup>().Where(static popup => popup.IsOpen);

    public void Open()
    {
        Node.ToFront();
        if (Node.Active && closing)
        {
            Node.StopTweens();
            OnEnable();
        }

        Node.Active = true;
    }

    public void Close()
    {
        if (closing || !IsOn)
        {
            return;
        }

        closing = true;
        Node.Locked = true;
        Scrim.FadeTo(0, Motion.WindowCloses);
        foreach (Popup other in OpenOnes)
        {
            other.Dim();
        }

        if (From is { } from)
        {
            home = way is { Done: false } ? home : Window.Position; // it may have been dragged
            way = Window.MoveTo(home!.Value + from, SlideSeconds).With(Ease.CubicIn);
        }
        else
        {
            Window.ScaleTo(0.95f, Motion.WindowCloses).With(Ease.QuadIn);
            Window.FadeTo(0, Motion.WindowCloses).With(Ease.QuadIn);
        }

        Node.Animate("closing", 0, 1, From == null ? Motion.WindowCloses : SlideSeconds, static _ => { }).Then(End);
    }

    private void End()
    {
        Action? closed = Closed;
        closing = false;
        if (DestroyWhenClosed)
        {
            Node.DestroyLater();
        }

        Node.Active = false;
        Window.Alpha = 1;
        closed?.Invoke();
    }
}

using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// All that is open over the screen, in the order of opening. Keys belong to what was touched last, be it the screen
/// itself; Escape closes what opened last; and what covers a game holds it.
/// </summary>
public sealed class Panes(Host host)
{
    private static readonly Vector2[] places = [new(0.5f), new(0.1f), new(0.9f), new(0.1f, 0.9f), new(0.9f, 0.1f)];

    /// <summary>How soon after a letter Enter is still meant for the text.</summary>
    private const double EndsText = 1;

    private readonly List<Pane> open = [];
    private long touches, screenTouched;

    /// <summary>The latest is the last one.</summary>
    public IEnumerable<Pane> All => open.Where(static pane => pane.IsOpen);

    /// <summary>Over it the windows of a screen are shown; they live and end in the screen all the same.</summary>
    public Node? Front { get; set; }

    /// <summary>What opens now comes by itself: whoever types goes on.</summary>
    public bool IsUnasked { get; set; }

    /// <summary>What this call opens comes by itself.</summary>
    public void OpenUnasked(Action open)
    {
        bool before = IsUnasked;
        IsUnasked = true;
        try
        {
            open();
        }
        finally
        {
            IsUnasked = before;
        }
    }

    /// <summary>The window that a node belongs to; none is the screen.</summary>
    public static Pane? Of(Node? node) => node?.Above<Pane>();

    /// <summary>What the player has touched last; none is the screen.</summary>
    public Pane? Touched => All.MaxBy(static pane => pane.Touched) is { } last && last.Touched > screenTouched ? last : null;

    /// <summary>What is opened once more is the latest, but for what is open in it.</summary>
    public void Open(Pane pane)
    {
        foreach (Pane other in All.Where(other => other.IsPassing && other != pane).ToArray())
        {
            other.Closes?.Invoke();
        }

        List<Pane> within = open.FindAll(other => other != pane && other.Node.IsIn(pane.Node));
        open.RemoveAll(other => other == pane || within.Contains(other));
        open.AddRange([pane, .. within]);
        pane.Touched = 0;
        if (IsUnasked)
        {
            host.Input.HoldOff(pane.Node);
        }

        if (!IsUnasked && !host.Input.IsTyping)
        {
            Touch(pane);
            if (host.Input.Focus?.Node.IsIn(pane.Node) == false)
            {
                host.Input.SetFocus(null);
            }
        }
    }

    /// <summary>The player goes on where he was before.</summary>
    public void Close(Pane pane)
    {
        open.Remove(pane);
        host.Sounds.End(pane.Node, 0.03);
        if (pane.KeysBefore is var (control, visible) && control.IsUsable && host.Input.Focus is not { IsUsable: true } && Of(control.Node) == Touched)
        {
            host.Input.SetFocus(control, visible);
        }

        pane.KeysBefore = null;
    }

    internal void Touch(Node? node)
    {
        if (Of(node) is { } pane)
        {
            Touch(pane);
        }
        else if (node == null || host.Scenes.Current is not { IsLive: true } screen || node.IsIn(screen))
        {
            screenTouched = ++touches;
        }
    }

    private void Touch(Pane pane)
    {
        if (Of(pane.Node.Parent) is { } outer)
        {
            Touch(outer); // there he goes on when this one closes
        }

        if (host.Input.Focus is { } focus && !focus.Node.IsIn(pane.Node))
        {
            pane.KeysBefore = (focus, host.Input.FocusVisible);
        }

        pane.Touched = ++touches;
        pane.ComesToFront?.ToFront();
    }

    // ---- keys

    internal void PressEnter()
    {
        IEnumerable<Pane> onlyWays = host.Now < host.Input.LastLetter + EndsText ? [] : All.Where(static pane => pane.IsOnlyWay);
        if ((onlyWays.Select(pane => ButtonOf(pane, Key.Enter)).LastOrDefault(static button => button != null) ?? ButtonOf(Touched, Key.Enter)) is { } button
            && host.Input.MayEnter(button))
        {
            Press(button);
        }
    }

    private void Press(Button? button)
    {
        if (button != null)
        {
            host.Input.Taken?.Invoke(button);
            if (!host.Input.IsStrange(button))
            {
                button.Click();
            }
        }
    }

    /// <summary>Closes what opened last, as far as it can be reached; with nothing open it leads back from the screen.</summary>
    internal void PressEscape()
    {
        Pane? latest = Closable;
        if (latest == null)
        {
            Press(ButtonOf(null, Key.Escape));
        }
        else if (ButtonsOf(latest, Key.Escape).LastOrDefault() is { } button)
        {
            Press(button);
        }
        else
        {
            latest.Closes!();
        }
    }

    /// <summary>What Escape would close.</summary>
    internal Pane? Closable => All.Reverse().FirstOrDefault(pane => (pane.Closes != null || ButtonsOf(pane, Key.Escape).Any()) && IsInReach(pane));

    // Windows beside each other can hide most of one, and one can be dragged almost off the canvas.
    private bool IsInReach(Pane pane) => pane.Node.All<IHitTarget>().Select(static target => ((Component)target).Node)
        .Any(node => PartOnCanvas(node) is var (from, to) && places.Any(share => host.Input.CanReach(node, Vector2.Lerp(from, to, share))));

    /// <summary>In shares of the node, from its upper left corner.</summary>
    private static (Vector2 From, Vector2 To) PartOnCanvas(Node node)
    {
        Vector2 corner = node.ToCanvasPoint(default), size = node.ToCanvasPoint(node.Size) - corner;
        Vector2 from = (new Vector2(0, Host.CanvasHeight) - corner) / size, to = (new Vector2(Host.CanvasWidth, 0) - corner) / size;
        return size.X * size.Y == 0 ? (default, Vector2.One) : (Vector2.Clamp(from, default, Vector2.One), Vector2.Clamp(to, default, Vector2.One));
    }

    private Button? ButtonOf(Pane? pane, Key key) => ButtonsOf(pane, key).LastOrDefault(button => host.Input.CanReach(button.Node));

    private IEnumerable<Button> ButtonsOf(Pane? pane, Key key) =>
        (pane?.Node ?? host.Root).All<Button>().Where(button => button.Shortcut == key && Of(button.Node) == pane);

    // ---- who is seen

    /// <summary>The whole program: nothing of it is seen, and its music waits.</summary>
    public bool Minimised
    {
        get;
        set
        {
            if (field != value)
            {
                field = host.Sounds.MusicPauses = value; // in between others can let it wait, too
            }
        }
    }

    /// <summary>The player has the middle of a node before him: no other window lies there.</summary>
    public bool IsSeen(Node node)
    {
        if (Minimised || !node.ActiveInTree)
        {
            return false;
        }

        Pane? own = Of(node);
        return host.Input.NodeAt(node.ToCanvasPoint(node.Size / 2)) is not { } hit
            || Of(hit) == own && hit.IsIn(own?.Node ?? host.Scenes.Current ?? host.Root);
    }

    // ---- what ends with a screen

    /// <summary>Something is open that ends with the screen.</summary>
    public bool HoldScreen => All.Any(static pane => pane.Stays != Stays.Always);

    /// <param name="isSentBack">He has not gone by himself.</param>
    public void LeaveScreen(bool isSentBack)
    {
        foreach (Pane pane in All.Where(pane => pane.Stays == Stays.WithScreen || pane.Stays == Stays.WithPlayer && !isSentBack).Reverse().ToArray())
        {
            pane.Closes?.Invoke();
        }
    }
}

using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// All that is open over the screen, in the order of opening. Keys belong to what was touched last, be it the screen
/// itself; Escape closes what opened last; and what covers a game holds it.
/// </summary>
public sealed class PaneManager(Host host)
{
    private static readonly Vector2[] samplePoints = [new(0.5f), new(0.1f), new(0.9f), new(0.1f, 0.9f), new(0.9f, 0.1f)];

    /// <summary>How soon after a letter Enter is still meant for the text.</summary>
    private const double EnterAfterTypingSeconds = 1;

    private readonly List<Pane> open = [];
    private long touchCount, screenTouchOrder;

    /// <summary>The latest is the last one.</summary>
    public IEnumerable<Pane> OpenPanes => open.Where(static pane => pane.IsOpen);

    /// <summary>Over it the windows of a screen are shown; they live and end in the screen all the same.</summary>
    public Node? PanelLayer { get; set; }

    /// <summary>What opens now comes by itself: whoever types goes on.</summary>
    public bool OpensWithoutFocus { get; set; }

    /// <summary>What this call opens comes by itself.</summary>
    public void OpenWithoutFocus(Action open)
    {
        bool before = OpensWithoutFocus;
        OpensWithoutFocus = true;
        try
        {
            open();
        }
        finally
        {
            OpensWithoutFocus = before;
        }
    }

    /// <summary>The window that a node belongs to; none is the screen.</summary>
    public static Pane? GetPane(Node? node) => node?.FindUpwards<Pane>();

    /// <summary>What the player has touched last; none is the screen.</summary>
    public Pane? LastTouched => OpenPanes.MaxBy(static pane => pane.TouchOrder) is { } last && last.TouchOrder > screenTouchOrder ? last : null;

    /// <summary>What is opened once more is the latest, but for what is open in it.</summary>
    public void Open(Pane pane)
    {
        foreach (Pane other in OpenPanes.Where(other => other.ClosesWhenOthersOpen && other != pane).ToArray())
        {
            other.CloseRequested?.Invoke();
        }

        List<Pane> within = open.FindAll(other => other != pane && other.Node.IsIn(pane.Node));
        open.RemoveAll(other => other == pane || within.Contains(other));
        open.AddRange([pane, .. within]);
        pane.TouchOrder = 0;
        if (OpensWithoutFocus)
        {
            host.Input.BlockPresses(pane.Node);
        }

        if (!OpensWithoutFocus && !host.Input.IsTyping)
        {
            RecordTouch(pane);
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
        host.Sounds.StopAllIn(pane.Node, 0.03);
        if (pane.PreviousFocus is var (control, visible) && control.AcceptsInput && host.Input.Focus is not { AcceptsInput: true } && GetPane(control.Node) == LastTouched)
        {
            host.Input.SetFocus(control, visible);
        }

        pane.PreviousFocus = null;
    }

    internal void RecordTouch(Node? node)
    {
        if (GetPane(node) is { } pane)
        {
            RecordTouch(pane);
        }
        else if (node == null || host.Scenes.Current is not { IsLive: true } screen || node.IsIn(screen))
        {
            screenTouchOrder = ++touchCount;
        }
    }

    private void RecordTouch(Pane pane)
    {
        if (GetPane(pane.Node.Parent) is { } outer)
        {
            RecordTouch(outer); // there he goes on when this one closes
        }

        if (host.Input.Focus is { } focus && !focus.Node.IsIn(pane.Node))
        {
            pane.PreviousFocus = (focus, host.Input.FocusVisible);
        }

        pane.TouchOrder = ++touchCount;
        pane.NodeToBringToFront?.BringToFront();
    }

    // ---- keys

    internal void PressEnter()
    {
        IEnumerable<Pane> onlyWays = host.Now < host.Input.LastTypingTime + EnterAfterTypingSeconds ? [] : OpenPanes.Where(static pane => pane.HasEnterPriority);
        if ((onlyWays.Select(pane => FindButton(pane, Key.Enter)).LastOrDefault(static button => button != null) ?? FindButton(LastTouched, Key.Enter)) is { } button
            && host.Input.TryAcceptEnter(button))
        {
            Press(button);
        }
    }

    private void Press(Button? button)
    {
        if (button != null)
        {
            host.Input.InputReceived?.Invoke(button);
            if (!host.Input.IsBlocked(button))
            {
                button.Click();
            }
        }
    }

    /// <summary>Closes what opened last, as far as it can be reached; with nothing open it leads back from the screen.</summary>
    internal void PressEscape()
    {
        Pane? latest = LatestClosablePane;
        if (latest == null)
        {
            Press(FindButton(null, Key.Escape));
        }
        else if (FindButtons(latest, Key.Escape).LastOrDefault() is { } button)
        {
            Press(button);
        }
        else
        {
            latest.CloseRequested!();
        }
    }

    /// <summary>What Escape would close.</summary>
    internal Pane? LatestClosablePane => OpenPanes.Reverse().FirstOrDefault(pane => (pane.CloseRequested != null || FindButtons(pane, Key.Escape).Any()) && IsInReach(pane));

    // Windows beside each other can hide most of one, and one can be dragged almost off the canvas.
    private bool IsInReach(Pane pane) => pane.Node.FindAll<IHitTarget>().Select(static target => ((Component)target).Node)
        .Any(node => GetPartOnCanvas(node) is var (from, to) && samplePoints.Any(share => host.Input.CanReach(node, Vector2.Lerp(from, to, share))));

    /// <summary>In shares of the node, from its upper left corner.</summary>
    private static (Vector2 From, Vector2 To) GetPartOnCanvas(Node node)
    {
        Vector2 corner = node.ToCanvasPoint(default), size = node.ToCanvasPoint(node.Size) - corner;
        Vector2 from = (new Vector2(0, Host.CanvasHeight) - corner) / size, to = (new Vector2(Host.CanvasWidth, 0) - corner) / size;
        return size.X * size.Y == 0 ? (default, Vector2.One) : (Vector2.Clamp(from, default, Vector2.One), Vector2.Clamp(to, default, Vector2.One));
    }

    private Button? FindButton(Pane? pane, Key key) => FindButtons(pane, key).LastOrDefault(button => host.Input.CanReach(button.Node));

    private IEnumerable<Button> FindButtons(Pane? pane, Key key) =>
        (pane?.Node ?? host.Root).FindAll<Button>().Where(button => button.Shortcut == key && GetPane(button.Node) == pane);

    // ---- who is seen

    /// <summary>The whole program: nothing of it is seen, and its music waits.</summary>
    public bool IsWindowMinimised
    {
        get;
        set
        {
            if (field != value)
            {
                field = host.Sounds.IsMusicPaused = value; // in between others can let it wait, too
            }
        }
    }

    /// <summary>The player has the middle of a node before him: no other window lies there.</summary>
    public bool IsVisible(Node node)
    {
        if (IsWindowMinimised || !node.ActiveInTree)
        {
            return false;
        }

        Pane? own = GetPane(node);
        return host.Input.NodeAt(node.ToCanvasPoint(node.Size / 2)) is not { } hit
            || GetPane(hit) == own && hit.IsIn(own?.Node ?? host.Scenes.Current ?? host.Root);
    }

    // ---- what ends with a screen

    /// <summary>Something is open that ends with the screen.</summary>
    public bool HasScreenPanes => OpenPanes.Any(static pane => pane.AutoClose != AutoClose.Never);

    /// <param name="isPlayerSentBack">He has not gone by himself.</param>
    public void CloseScreenPanes(bool isPlayerSentBack)
    {
        foreach (Pane pane in OpenPanes.Where(pane => pane.AutoClose == AutoClose.OnScreenChange || pane.AutoClose == AutoClose.WhenPlayerLeaves && !isPlayerSentBack).Reverse().ToArray())
        {
            pane.CloseRequested?.Invoke();
        }
    }
}

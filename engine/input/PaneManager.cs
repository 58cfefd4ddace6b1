using System.Numerics;

namespace Korval.Engine;

/// <summary>Manages the panes that are open over the screen, in the order of opening.</summary>
public sealed class PaneManager
{
    // The points of a node at which the program tests whether a press would reach it: the centre and points near the corners. They are
    // fractions of the part of the node that lies on the canvas.
    private static readonly Vector2[] reachabilityTestPoints = [new(0.5f), new(0.1f), new(0.9f), new(0.1f, 0.9f), new(0.9f, 0.1f)];

    private readonly Host host;
    private readonly KeyboardFocus focus;
    private readonly PressFilter presses;
    private readonly KeyHistory keyHistory;
    private readonly List<Pane> panes = [];

    internal PaneManager(Host host, KeyboardFocus focus, PressFilter presses, KeyHistory keyHistory)
    {
        this.host = host;
        this.focus = focus;
        this.presses = presses;
        this.keyHistory = keyHistory;
    }

    /// <summary>The open panes, the one that was opened last at the end.</summary>
    public IEnumerable<Pane> OpenPanes => panes.Where(static pane => pane.IsOpen);

    /// <summary>
    /// The node in which the windows of a screen are drawn: in front of mini games, but behind the node's own panels. The windows still
    /// belong to the screen and are destroyed with it.
    /// </summary>
    public Node? PanelLayer { get; set; }

    /// <summary>Whether panes that open now leave the focus where it is, because the player has not opened them.</summary>
    public bool OpensWithoutFocus { get; set; }

    /// <summary>Opens panes that the player has not asked for. They do not take the focus, and ignore presses for a moment.</summary>
    public void OpenWithoutFocus(Action openPane)
    {
        bool previousValue = OpensWithoutFocus;
        OpensWithoutFocus = true;
        try
        {
            openPane();
        }
        finally
        {
            OpensWithoutFocus = previousValue;
        }
    }

    /// <summary>Returns the pane that contains a node; null if the node belongs to the screen itself.</summary>
    public static Pane? GetPane(Node? node) => node?.FindUpwards<Pane>();

    /// <summary>
    /// Called when a pane has opened or returned to the front. Open panes inside it are moved after it in the list, so that Escape
    /// closes them first.
    /// </summary>
    public void OnOpened(Pane pane)
    {
        foreach (Pane other in OpenPanes.Where(other => other.ClosesWhenOthersOpen && other != pane).ToArray())
        {
            other.CloseRequested?.Invoke();
        }

        List<Pane> innerPanes = panes.FindAll(other => other != pane && other.Node.IsInSubtreeOf(pane.Node));
        panes.RemoveAll(other => other == pane || innerPanes.Contains(other));
        panes.AddRange([pane, .. innerPanes]);
        if (OpensWithoutFocus)
        {
            presses.Block(pane.Node);
        }

        focus.OnPaneOpened(pane, isTouched: !OpensWithoutFocus && !keyHistory.IsTyping);
    }

    public void OnClosed(Pane pane)
    {
        panes.Remove(pane);
        host.Sounds.StopAllIn(pane.Node, 0.03);
        focus.OnPaneClosed(pane);
    }

    // ---- buttons and reachable panes

    /// <summary>The pane that Escape would close; null if there is none.</summary>
    internal Pane? LatestClosablePane => OpenPanes.Reverse().FirstOrDefault(pane =>
        (pane.CloseRequested != null || FindButtons(pane, Key.Escape).Any()) && IsReachable(pane));

    // Other windows can cover most of a pane, and it can be dragged almost off the canvas, so several points are tested.
    private bool IsReachable(Pane pane)
    {
        return pane.Node.FindAll<IHitTarget>().Any(target => IsAnyPointReachable(((Component)target).Node));

        bool IsAnyPointReachable(Node node)
        {
            (Vector2 from, Vector2 to) = GetPartOnCanvas(node);
            return reachabilityTestPoints.Any(fraction => HitTest.IsReachable(node, Vector2.Lerp(from, to, fraction)));
        }
    }

    /// <summary>Returns the part of a node that lies on the canvas, as fractions of the node's size from its top left corner.</summary>
    private static (Vector2 From, Vector2 To) GetPartOnCanvas(Node node)
    {
        Vector2 topLeft = node.ToCanvasPoint(default);
        Vector2 size = node.ToCanvasPoint(node.Size) - topLeft;
        if (size.X * size.Y == 0)
        {
            return (default, Vector2.One);
        }

        Vector2 from = (new Vector2(0, Host.CanvasHeight) - topLeft) / size;
        Vector2 to = (new Vector2(Host.CanvasWidth, 0) - topLeft) / size;
        return (Vector2.Clamp(from, default, Vector2.One), Vector2.Clamp(to, default, Vector2.One));
    }

    /// <summary>Returns a reachable button with this shortcut in a pane, or on the screen itself if the pane is null.</summary>
    internal Button? FindButton(Pane? pane, Key key) =>
        FindButtons(pane, key).LastOrDefault(static button => HitTest.IsReachable(button.Node));

    internal IEnumerable<Button> FindButtons(Pane? pane, Key key) =>
        (pane?.Node ?? host.Root).FindAll<Button>().Where(button => button.Shortcut == key && GetPane(button.Node) == pane);

    /// <summary>Returns the last reachable list or text in a pane that does not fit, or on the screen itself if the pane is null.</summary>
    internal ScrollView? FindScrollView(Pane? pane) => (pane?.Node ?? host.Root).FindAll<ScrollView>()
        .LastOrDefault(view => view.MaxOffset > 0 && GetPane(view.Node) == pane && HitTest.IsReachable(view.Node));

    // ---- visibility

    /// <summary>Whether the player can see the centre of a node: no other pane covers it, and the program is not minimised.</summary>
    public bool IsVisible(Node node)
    {
        if (host.IsWindowMinimised || !node.ActiveInTree)
        {
            return false;
        }

        Pane? ownPane = GetPane(node);
        return HitTest.FindNodeAt(host.Root, node.ToCanvasPoint(node.Size / 2)) is not { } hit
            || GetPane(hit) == ownPane && hit.IsInSubtreeOf(ownPane?.Node ?? host.Scenes.Current ?? host.Root);
    }

    // ---- screen changes

    /// <summary>Whether any pane is open that can close when the screen changes.</summary>
    public bool HasPanesClosingWithScreen => OpenPanes.Any(static pane => pane.AutoClose != AutoClose.Never);

    /// <summary>Closes the panes that must not stay open when the screen changes.</summary>
    /// <param name="isAutomaticChange">Whether the program changes the screen by itself, without a request by the player.</param>
    public void ClosePanesForScreenChange(bool isAutomaticChange)
    {
        IEnumerable<Pane> panesToClose = OpenPanes.Where(pane =>
            pane.AutoClose == AutoClose.OnScreenChange || pane.AutoClose == AutoClose.WhenPlayerChangesScreen && !isAutomaticChange);
        foreach (Pane pane in panesToClose.Reverse().ToArray())
        {
            pane.CloseRequested?.Invoke();
        }
    }
}

namespace Korval.Engine;

/// <summary>
/// Knows which control has the keyboard focus, and which pane the player has touched last. The player touches a pane by opening it, by
/// pressing anything in it, or by moving the focus into it.
/// </summary>
internal sealed class KeyboardFocus(Host host)
{
    // The controls that the player has pressed, or that have lost the focus to the chat, the latest at the end. If no control has the
    // focus, Tab continues from the latest one.
    private readonly List<Control> recentControls = [];

    // The chat fields that have had the focus, the latest at the end.
    private readonly List<TextField> chatFields = [];

    // The panes in the order in which the player has touched them, the latest at the end. Null stands for the screen behind all panes.
    private readonly List<Pane?> touchedPanes = [];

    // The control that gets the focus back when a pane closes: the one that had the focus when the player touched the pane, or what had
    // opened that control's own pane if this pane has closed meanwhile.
    private readonly Dictionary<Pane, (Control Control, bool IsVisible)> previousFocusByPane = [];

    /// <summary>The control with the focus; null if there is none.</summary>
    public Control? Control { get; private set; }

    /// <summary>Whether the focus is shown, because it was moved with the keyboard.</summary>
    public bool IsVisible { get; private set; }

    /// <summary>The control that receives keys. A control that is waiting or locked keeps the focus but receives no keys.</summary>
    public Control? KeyReceiver => Control is { AcceptsInput: true } ? Control : null;

    /// <summary>The control that would receive text typed now; null if there is none.</summary>
    public Control? TextReceiver => Control switch
    {
        null => ActiveChatField,
        { AcceptsText: true } => Control,
        _ => null,
    };

    /// <summary>
    /// The chat field that had the focus last. Null if other windows cover both its ends, or if no chat field accepts input.
    /// </summary>
    public TextField? ActiveChatField
    {
        get
        {
            TextField? chatField = chatFields.FindLast(static entry => entry.AcceptsInput);
            bool isReachable = chatField != null
                && (HitTest.IsReachable(chatField.Node, new(0.05f, 0.5f)) || HitTest.IsReachable(chatField.Node, new(0.95f, 0.5f)));
            return isReachable ? chatField : null;
        }
    }

    public void Set(Control? control, bool isVisible = false)
    {
        Control? previousControl = Control;
        if (previousControl == control)
        {
            IsVisible |= isVisible;
            return;
        }

        if (control != null)
        {
            Touch(control.Node);
        }

        Control = control;
        IsVisible = isVisible;
        if (control is TextField { GetsFocusWhenWindowPressed: true } field)
        {
            MoveToEnd(chatFields, field);
        }

        if (previousControl is { IsInScene: true })
        {
            previousControl.CommitComposition();
            previousControl.OnFocusChanged(false);
        }

        control?.OnFocusChanged(true);
    }

    /// <summary>Takes the focus away from a control. Tab continues from this control.</summary>
    public void Leave(Control control)
    {
        MoveToEnd(recentControls, control);
        Set(null);
    }

    /// <summary>
    /// Must be called when the player presses a node. Unless the node has the focus, the focus moves to the control of its window that has
    /// <see cref="Control.GetsFocusWhenWindowPressed"/>, or to none.
    /// </summary>
    /// <param name="node">The pressed node; null if the press has hit nothing.</param>
    /// <param name="receiver">The component that a click would reach.</param>
    public void OnPressed(Node? node, Component? receiver)
    {
        if (receiver is Control { AcceptsFocus: true } control)
        {
            MoveToEnd(recentControls, control);
        }

        Touch(node);
        if (Control?.Node != node)
        {
            Set(node?.FindUpwards<Pane>()?.Node.FindAll<Control>()
                .LastOrDefault(static control => control is { GetsFocusWhenWindowPressed: true, AcceptsInput: true }));
        }
    }

    private static void MoveToEnd<T>(List<T> controls, T control) where T : Control
    {
        controls.RemoveAll(entry => entry == control || !entry.IsInScene);
        controls.Add(control);
    }

    /// <summary>Moves the focus to the next control, or to the previous one. Called for the Tab key.</summary>
    public void MoveToNext(bool backwards)
    {
        // If the control with the focus has become disabled, Tab still continues from it.
        List<Control> tabStops =
        [
            .. host.Root.FindAll<Control>()
                .Where(control => control.AcceptsFocus && (control.AcceptsInput || control == Control) && IsReachableByTab(control.Node))
                .OrderBy(static control => control.IsLastTabStop),
        ];
        if (tabStops.Count == 0)
        {
            return;
        }

        Control? startControl = Control ?? recentControls.FindLast(control => tabStops.Contains(control) && IsInLastTouchedPane(control));
        int index = startControl == null ? -1 : tabStops.IndexOf(startControl);
        if (index < 0)
        {
            int firstIndex = Math.Max(0, tabStops.FindIndex(IsInLastTouchedPane));
            index = backwards ? firstIndex : firstIndex - 1;
        }

        Control nextControl = tabStops[(index + (backwards ? -1 : 1) + tabStops.Count) % tabStops.Count];
        nextControl.Node.FindUpwards<ScrollView>()?.ScrollIntoView(nextControl.Node);
        Set(nextControl, isVisible: true);
    }

    // The part of a list that is scrolled out of view is reachable too: the list scrolls when the focus moves there.
    private static bool IsReachableByTab(Node node) => HitTest.IsReachable(node)
        || node.FindUpwards<ScrollView>() is { } list && list.IsOutOfView(node) && HitTest.IsReachable(list.Node);

    private bool IsInLastTouchedPane(Control control) => control.Node.FindUpwards<Pane>() == LastTouchedPane;

    // ---- panes

    /// <summary>The open pane that the player has touched last; null if they have touched the screen after it.</summary>
    public Pane? LastTouchedPane => touchedPanes.FindLast(static pane => pane is null or { IsOpen: true });

    /// <summary>Returns the open panes that the player has touched after they last touched the pane with the given control.</summary>
    public IEnumerable<Pane> GetPanesTouchedAfter(Control control) =>
        touchedPanes.Skip(touchedPanes.IndexOf(control.Node.FindUpwards<Pane>()) + 1).OfType<Pane>().Where(static pane => pane.IsOpen);

    /// <summary>Must be called when a pane opens.</summary>
    /// <param name="isTouched">Whether the player has opened the pane, so that it takes the focus.</param>
    public void OnPaneOpened(Pane pane, bool isTouched)
    {
        touchedPanes.Remove(pane);
        if (isTouched)
        {
            Touch(pane);
            if (Control?.Node.IsInSubtreeOf(pane.Node) == false)
            {
                Set(null);
            }
        }
    }

    /// <summary>
    /// Must be called when a pane closes. If no control has the focus now, it returns to the control that had it before. This control can
    /// still be locked, for example while its screen slides back.
    /// </summary>
    public void OnPaneClosed(Pane pane)
    {
        touchedPanes.Remove(pane);
        if (!previousFocusByPane.Remove(pane, out (Control Control, bool IsVisible) previousFocus))
        {
            return;
        }

        // The focus cannot return to this pane any more. Panes that were opened from it will return the focus to what had opened it.
        foreach ((Pane other, (Control control, _)) in previousFocusByPane.ToArray())
        {
            if (control.Node.IsInSubtreeOf(pane.Node))
            {
                previousFocusByPane[other] = previousFocus;
            }
        }

        if (previousFocus.Control.IsActive && KeyReceiver == null && IsInLastTouchedPane(previousFocus.Control))
        {
            Set(previousFocus.Control, previousFocus.IsVisible);
        }
    }

    private void Touch(Node? node)
    {
        if (node?.FindUpwards<Pane>() is { } pane)
        {
            Touch(pane);
        }
        else if (node == null || host.Scenes.Current is not { IsInScene: true } screen || node.IsInSubtreeOf(screen))
        {
            touchedPanes.Remove(null);
            touchedPanes.Add(null);
        }
    }

    private void Touch(Pane pane)
    {
        if (pane.Node.Parent?.FindUpwards<Pane>() is { } outerPane)
        {
            Touch(outerPane); // when this pane closes, the pane around it becomes the last touched one
        }

        if (Control is { } control && !control.Node.IsInSubtreeOf(pane.Node))
        {
            previousFocusByPane[pane] = (control, IsVisible);
        }

        touchedPanes.Remove(pane);
        touchedPanes.Add(pane);
        pane.NodeToBringToFront?.BringToFront();
    }
}

using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// Passes the player's input to the nodes at the start of each frame. Positions are in canvas units, with y pointing up.
/// </summary>
public sealed partial class Input(Host host)
{
    /// <summary>How far a pressed pointer must move to start a drag, on a screen of ordinary pixel density.</summary>
    public const float DefaultDragThreshold = 10;

    /// <summary>
    /// How far a pressed pointer must move to start a drag on this screen. The distance grows with the display scale, because a
    /// finger moves over more pixels on a dense screen.
    /// </summary>
    public float DragThreshold { get; set => field = Math.Max(DefaultDragThreshold, value); } = DefaultDragThreshold;

    private readonly Queue<Action> queuedInputs = [];
    private readonly Dictionary<int, Pointer> pointers = [];
    private readonly List<Component> hoverReceivers = [], foundReceivers = [];

    /// <summary>
    /// The controls that the player has pressed, or that have lost the focus to the chat, the latest at the end. If no control has the
    /// focus, Tab continues from the latest one.
    /// </summary>
    private readonly List<Control> recentControls = [];

    /// <summary>The component that the player has pressed last, its node's path, the pointer's position and the time.</summary>
    private (Component? Receiver, string NodePath, Vector2 PointerPosition, double Time) lastPress =
        (null, "", default, double.NegativeInfinity);

    /// <summary>When a pointer was last released.</summary>
    private double lastReleaseTime = double.NegativeInfinity;

    /// <summary>When the player last pressed a pointer or a key.</summary>
    public double LastPressOrKeyTime { get; private set; }

    /// <summary>Whether the player is typing. A pane that opens meanwhile was not opened by them and must not take the focus.</summary>
    internal bool IsTyping { get; private set; }

    /// <summary>When a control last received typed or composed text.</summary>
    internal double LastTypingTime { get; private set; } = double.NegativeInfinity;

    /// <summary>Called with each component that receives a press, key or text. Tests use this to observe the input.</summary>
    public Action<Component>? InputReceived { get; set; }

    public Pointer Mouse => GetPointer(Pointer.MouseId);

    /// <summary>The control with the keyboard focus; null if there is none.</summary>
    public Control? Focus { get; private set; }

    /// <summary>Whether the focus is shown, because it was moved with the keyboard.</summary>
    public bool IsFocusVisible { get; private set; }

    // A control that is waiting or locked keeps the focus but receives no keys.
    private Control? KeyReceiver => Focus is { AcceptsInput: true } ? Focus : null;

    public IClipboard Clipboard { get; set; } = new MemoryClipboard();

    // ---- input from the window and from tests

    public void Press(Vector2 position, int pointerId = Pointer.MouseId) => QueuePressOrKey(() =>
    {
        IsTyping = false;
        wasLastActionPressOrTab = true;
        lastEnterOrStrayKeyTime = double.NegativeInfinity;
        HandlePress(GetPointer(pointerId), position);
    });

    public void Move(Vector2 position, int pointerId = Pointer.MouseId) =>
        queuedInputs.Enqueue(() => HandleMove(GetPointer(pointerId), position));

    public void Release(Vector2 position, int pointerId = Pointer.MouseId) =>
        queuedInputs.Enqueue(() => HandleRelease(GetPointer(pointerId), position));

    public void TurnWheel(Vector2 position, float steps) => queuedInputs.Enqueue(() => HandleWheel(Mouse, position, steps));

    public void TypeText(string text) => QueuePressOrKey(() =>
    {
        ReturnFocusToChat(text);
        if (KeyReceiver is { } receiver)
        {
            IsTyping = true;
            LastTypingTime = host.Now;
            lastEnterOrStrayKeyTime = double.NegativeInfinity;
            InputReceived?.Invoke(receiver);
            receiver.OnTextTyped(text);
        }
    });

    /// <summary>Shows text that an input method is still composing. The text is empty when the composition has ended.</summary>
    public void SetComposition(string text) => queuedInputs.Enqueue(() =>
    {
        ReturnFocusToChat(text);
        if (KeyReceiver is { } receiver)
        {
            if (text.Length > 0)
            {
                IsTyping = true;
                LastTypingTime = host.Now;
            }

            receiver.OnCompositionChanged(text);
        }
    });

    /// <summary>Turns the text that is being composed into typed text. Called when the player switches to another program.</summary>
    public void CommitComposition() => queuedInputs.Enqueue(() => Focus?.CommitComposition());

    public void PressKey(Key key, KeyModifiers modifiers = KeyModifiers.None) => QueuePressOrKey(() => HandleKey(key, modifiers));

    private void QueuePressOrKey(Action action) => queuedInputs.Enqueue(() =>
    {
        LastPressOrKeyTime = host.Now;
        action();
    });

    internal void ProcessQueuedInputs()
    {
        UpdateTargetUnderPointer();
        while (queuedInputs.TryDequeue(out Action? input))
        {
            host.RunSafely(host.Root, input);
        }

        // The component under an idle mouse can change by itself.
        if (pointers.TryGetValue(Pointer.MouseId, out Pointer? mouse))
        {
            UpdateHover(mouse);
        }
    }

    private Pointer GetPointer(int id)
    {
        if (!pointers.TryGetValue(id, out Pointer? pointer))
        {
            pointer = new(id);
            pointers[id] = pointer;
        }

        return pointer;
    }

    // ---- pointers

    private void HandlePress(Pointer pointer, Vector2 position)
    {
        Focus?.CommitComposition();
        MovePointer(pointer, position);
        RecordPointerMove(pointer);
        pointer.PressPosition = position;
        pointer.IsDown = true;
        pointer.IsDragging = false;
        FindReceivers(pointer.HoveredNode, PointerEvent.Press, pointer.PressReceivers);
        FindReceivers(pointer.HoveredNode, PointerEvent.Click, pointer.ClickReceivers);
        FindReceivers(pointer.HoveredNode, PointerEvent.DragBegin, pointer.DragReceivers);
        Component? receiver = pointer.ClickReceivers.FirstOrDefault();
        if (receiver != null && IsAccidentalPress(receiver))
        {
            pointer.ClickReceivers.Clear();
            lastReleaseTime = host.Now; // counts like a release, so that the next press is still treated as rapid
        }
        else
        {
            lastPress = receiver == null ? lastPress : (receiver, receiver.Node.Path, pointerPosition, host.Now);
            if (receiver is Control { AcceptsFocus: true } control)
            {
                MoveToEnd(recentControls, control);
            }

            host.Panes.RecordTouch(pointer.HoveredNode);
            if (Focus?.Node != pointer.HoveredNode)
            {
                Control? newFocus = PaneManager.GetPane(pointer.HoveredNode)?.Node.FindAll<Control>()
                    .LastOrDefault(static control => control is { GetsFocusWhenWindowPressed: true, AcceptsInput: true });
                SetFocus(newFocus);
            }
        }

        // Only checked now, because committing the composed text above can have enabled the button.
        pointer.WasTargetDisabled = pointer.ClickReceivers.Exists(IsDisabled);
        Send(pointer.PressReceivers, PointerEvent.Press, pointer);
    }

    private void HandleMove(Pointer pointer, Vector2 position)
    {
        MovePointer(pointer, position);
        if (pointer.Id == Pointer.MouseId)
        {
            RecordPointerMove(pointer);
        }

        if (!pointer.IsDown || !pointer.DragReceivers.Exists(static component => component.IsInScene))
        {
            return;
        }

        if (!pointer.IsDragging && Vector2.Distance(position, pointer.PressPosition) >= DragThreshold)
        {
            pointer.IsDragging = true;
            pointer.ClickReceivers.Clear();
            Send(pointer.DragReceivers, PointerEvent.DragBegin, pointer);
        }

        if (pointer.IsDragging)
        {
            Send(pointer.DragReceivers, PointerEvent.Drag, pointer);
        }
    }

    private void HandleRelease(Pointer pointer, Vector2 position)
    {
        if (!pointer.IsDown)
        {
            return;
        }

        MovePointer(pointer, position);
        pointer.IsDown = false;
        bool wasDragging = pointer.IsDragging;
        pointer.IsDragging = false;

        // A component that has received the press also receives the release, even if it has been hidden meanwhile.
        Send(pointer.PressReceivers, PointerEvent.Release, pointer);
        FindReceivers(pointer.HoveredNode, PointerEvent.Click, foundReceivers);
        pointer.ClickReceivers.RemoveAll(component => !foundReceivers.Contains(component));
        if (pointer.WasTargetDisabled && !pointer.ClickReceivers.Exists(IsDisabled))
        {
            pointer.ClickReceivers.Clear(); // the control was disabled when the press began, so the press was not meant for it
        }

        lastReleaseTime = host.Now;
        Send(pointer.ClickReceivers, PointerEvent.Click, pointer);
        if (wasDragging)
        {
            Send(pointer.DragReceivers, PointerEvent.DragEnd, pointer);
        }

        pointer.PressReceivers.Clear();
        pointer.ClickReceivers.Clear();
        pointer.DragReceivers.Clear();
        if (pointer.Id != Pointer.MouseId)
        {
            pointer.HoveredNode = null;
            SetHoverReceivers(pointer, []);
            pointers.Remove(pointer.Id);
        }

        UpdateTargetUnderPointer();
    }

    private static bool IsDisabled(Component component) =>
        component is ClickableControl control && (control.LooksDisabled || !control.AcceptsInput);

    private void HandleWheel(Pointer pointer, Vector2 position, float steps)
    {
        MovePointer(pointer, position);
        lastWheelTime = host.Now;
        pointer.WheelSteps = steps;
        FindReceivers(pointer.HoveredNode, PointerEvent.Wheel, foundReceivers);
        Send(foundReceivers, PointerEvent.Wheel, pointer);
        pointer.WheelSteps = 0;
    }

    private void MovePointer(Pointer pointer, Vector2 position)
    {
        pointer.Delta = position - pointer.Position;
        pointer.Position = position;
        UpdateHover(pointer);
    }

    private void UpdateHover(Pointer pointer)
    {
        pointer.HoveredNode = FindNodeAt(pointer.Position);
        hoverReceivers.Clear();
        for (Node? node = pointer.HoveredNode; node != null; node = node.Parent)
        {
            for (int i = 0; i < node.Components.Count; i++)
            {
                if (node.Components[i] is { IsActive: true } component && component.Accepts(PointerEvent.Enter))
                {
                    hoverReceivers.Add(component);
                }
            }
        }

        SetHoverReceivers(pointer, hoverReceivers);
    }

    private void SetHoverReceivers(Pointer pointer, List<Component> newReceivers)
    {
        for (int i = pointer.HoverReceivers.Count - 1; i >= 0; i--)
        {
            Component component = pointer.HoverReceivers[i];
            if (!newReceivers.Contains(component))
            {
                pointer.HoverReceivers.RemoveAt(i);
                Send(component, PointerEvent.Leave, pointer);
            }
        }

        for (int i = 0; i < newReceivers.Count; i++)
        {
            if (!pointer.HoverReceivers.Contains(newReceivers[i]))
            {
                pointer.HoverReceivers.Add(newReceivers[i]);
                Send(newReceivers[i], PointerEvent.Enter, pointer);
            }
        }
    }

    private void Send(List<Component> receivers, PointerEvent pointerEvent, Pointer pointer)
    {
        for (int i = 0; i < receivers.Count; i++)
        {
            // A click can hide or destroy the node. Its other components then do not receive the click.
            if (pointerEvent != PointerEvent.Click || receivers[i].IsActive)
            {
                if (pointerEvent is PointerEvent.Press or PointerEvent.Click)
                {
                    InputReceived?.Invoke(receivers[i]);
                }

                Send(receivers[i], pointerEvent, pointer);
            }
        }
    }

    private void Send(Component receiver, PointerEvent pointerEvent, Pointer pointer)
    {
        if (receiver.IsInScene)
        {
            try
            {
                receiver.OnPointer(pointerEvent, pointer);
            }
            catch (Exception fault)
            {
                host.ReportError(receiver.IsInScene ? receiver.Node : host.Root, fault);
            }
        }
    }

    /// <summary>
    /// Finds the components that receive an event: all components of the given node that accept it or, if there are none, all such
    /// components of its nearest ancestor that has some. A listener on the node of a button therefore also receives the button's presses.
    /// </summary>
    private static void FindReceivers(Node? startNode, PointerEvent pointerEvent, List<Component> foundReceivers)
    {
        foundReceivers.Clear();
        for (Node? node = startNode; node != null && foundReceivers.Count == 0; node = node.Parent)
        {
            for (int i = 0; i < node.Components.Count; i++)
            {
                if (node.Components[i] is { IsActive: true } component && component.Accepts(pointerEvent))
                {
                    foundReceivers.Add(component);
                }
            }
        }
    }

    // ---- keyboard

    public void SetFocus(Control? control, bool isFocusVisible = false)
    {
        Control? previousFocus = Focus;
        if (previousFocus == control)
        {
            IsFocusVisible |= isFocusVisible;
            return;
        }

        if (control != null)
        {
            host.Panes.RecordTouch(control.Node);
        }

        Focus = control;
        if (control is TextField { GetsFocusWhenWindowPressed: true } field)
        {
            MoveToEnd(chatFields, field);
        }

        IsFocusVisible = isFocusVisible;
        if (previousFocus is { IsInScene: true })
        {
            previousFocus.CommitComposition();
            previousFocus.OnFocusChanged(false);
        }

        control?.OnFocusChanged(true);
    }

    private void HandleKey(Key key, KeyModifiers modifiers)
    {
        IsTyping &= key is not (Key.Enter or Key.Escape or Key.Tab);
        wasLastActionPressOrTab = key == Key.Tab || (wasLastActionPressOrTab && key == Key.Enter);
        if (key is Key.Tab or Key.Escape)
        {
            lastEnterOrStrayKeyTime = double.NegativeInfinity;
        }
        else if (key >= Key.Letter && !modifiers.HasFlag(KeyModifiers.Control) && KeyReceiver is not { AcceptsText: true })
        {
            lastEnterKeyControlPath = "";
            lastEnterOrStrayKeyTime = host.Now;
            if (Focus is { AcceptsText: false } button && ActiveChatField != null)
            {
                MoveToEnd(recentControls, button);
                SetFocus(null); // the player is writing a message: Space must not click the button
            }
        }

        if (key == Key.Enter)
        {
            FocusUnsentMessage();
        }

        if (KeyReceiver is { } receiver && CanReceiveKey(receiver, key) && receiver.OnKey(key, modifiers))
        {
            if (key == Key.Enter)
            {
                RecordEnterKey(receiver);
            }
            else if (receiver.AcceptsText)
            {
                lastEnterOrStrayKeyTime = double.NegativeInfinity; // the key has edited the text, as when pasting
            }

            InputReceived?.Invoke(receiver);
            return;
        }

        switch (key)
        {
            case Key.Tab:
                MoveFocus(backwards: modifiers.HasFlag(KeyModifiers.Shift));
                break;
            case Key.Enter:
                host.Panes.HandleEnterKey();
                wasLastActionPressOrTab = false;
                break;
            case Key.Escape:
                host.Panes.HandleEscapeKey();
                break;
        }
    }

    // The player can continue to type in a covered text field, but Enter has no effect there.
    private bool CanReceiveKey(Control control, Key key)
    {
        if (key == Key.Enter)
        {
            return IsReachable(control.Node) && !IsAccidentalEnterKey(control);
        }

        return control.AcceptsText || IsReachable(control.Node);
    }

    private static void MoveToEnd<T>(List<T> controls, T control) where T : Control
    {
        controls.RemoveAll(entry => entry == control || !entry.IsInScene);
        controls.Add(control);
    }

    private void MoveFocus(bool backwards)
    {
        List<Control> tabStops =
        [
            .. host.Root.FindAll<Control>()
                .Where(control => control.AcceptsFocus && control.AcceptsInput && IsReachable(control.Node))
                .OrderBy(static control => control.IsLastTabStop),
        ];
        if (tabStops.Count == 0)
        {
            return;
        }

        Pane? lastTouchedPane = host.Panes.LastTouchedPane;
        Control? startControl = Focus
            ?? recentControls.FindLast(control => tabStops.Contains(control) && PaneManager.GetPane(control.Node) == lastTouchedPane);
        int index = startControl == null ? -1 : tabStops.IndexOf(startControl);
        if (index < 0)
        {
            int firstIndex = Math.Max(0, tabStops.FindIndex(tabStop => PaneManager.GetPane(tabStop.Node) == lastTouchedPane));
            index = backwards ? firstIndex : firstIndex - 1;
        }

        SetFocus(tabStops[(index + (backwards ? -1 : 1) + tabStops.Count) % tabStops.Count], isFocusVisible: true);
    }
}

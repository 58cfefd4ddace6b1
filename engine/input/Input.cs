using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// What the player does, handed to the nodes at the start of each frame. Positions are canvas units, y upward.
/// </summary>
public sealed partial class Input(Host host)
{
    /// <summary>How far a pressed pointer moves before it drags, on a screen of ordinary density.</summary>
    public const float MinDragDistance = 10;

    /// <summary>How far it moves on this one: on a dense screen a finger that means to press slips farther.</summary>
    public float DragThreshold { get; set => field = Math.Max(MinDragDistance, value); } = MinDragDistance;

    private readonly Queue<Action> queuedInputs = [];
    private readonly Dictionary<int, Pointer> pointers = [];
    private readonly List<Component> hoverReceivers = [], receivers = [];

    /// <summary>What he has pressed, and what writing has taken the keys from, the latest last: Tab goes on from there.</summary>
    private readonly List<Control> recentControls = [];

    /// <summary>What was pressed last, its path, where the hand was, and when.</summary>
    private (Component? Receiver, string Path, Vector2 PointerPosition, double Time) pressed = (null, "", default, double.NegativeInfinity);

    /// <summary>When a pointer was let go last.</summary>
    private double lastReleaseTime = double.NegativeInfinity;

    /// <summary>When the player has last pressed or typed anything.</summary>
    public double LastPressOrKeyTime { get; private set; }

    /// <summary>He is in the midst of a text: whatever opens now has come by itself.</summary>
    internal bool IsTyping { get; private set; }

    /// <summary>When the last letter went into a text.</summary>
    internal double LastTypingTime { get; private set; } = double.NegativeInfinity;

    /// <summary>Told of whatever takes a press, a key or a letter, for those who watch over the player.</summary>
    public Action<Component>? InputReceived { get; set; }

    public Pointer Mouse => GetPointer(Pointer.MouseId);

    /// <summary>The control that the keyboard talks to.</summary>
    public Control? Focus { get; private set; }

    /// <summary>The focus came from the keyboard, so that it is shown.</summary>
    public bool FocusVisible { get; private set; }

    // A control that waits or is locked keeps the focus, but takes no keys.
    private Control? KeyReceiver => Focus is { AcceptsInput: true } ? Focus : null;

    public IClipboard Clipboard { get; set; } = new MemoryClipboard();

    // ---- from the window, the tests and the random player

    public void Press(Vector2 position, int id = Pointer.MouseId) => QueuePressOrKey(() =>
    {
        (IsTyping, hasJustPressedOrTabbed, lastEnterOrStrayKeyTime) = (false, true, double.NegativeInfinity);
        DoPress(GetPointer(id), position);
    });
    public void Move(Vector2 position, int id = Pointer.MouseId) => queuedInputs.Enqueue(() => DoMove(GetPointer(id), position));
    public void Release(Vector2 position, int id = Pointer.MouseId) => queuedInputs.Enqueue(() => DoRelease(GetPointer(id), position));
    public void Wheel(Vector2 position, float steps) => queuedInputs.Enqueue(() => DoWheel(Mouse, position, steps));
    public void Type(string text) => QueuePressOrKey(() =>
    {
        ReturnToChat(text);
        if (KeyReceiver is { } typist)
        {
            (IsTyping, LastTypingTime, lastEnterOrStrayKeyTime) = (true, host.Now, double.NegativeInfinity);
            InputReceived?.Invoke(typist);
            typist.OnText(text);
        }
    });

    /// <summary>Letters that are still being composed; empty when done.</summary>
    public void Compose(string text) => queuedInputs.Enqueue(() =>
    {
        ReturnToChat(text);
        if (KeyReceiver is { } typist)
        {
            (IsTyping, LastTypingTime) = text.Length > 0 ? (true, host.Now) : (IsTyping, LastTypingTime);
            typist.OnCompose(text);
        }
    });

    /// <summary>He goes to another program.</summary>
    public void CommitComposition() => queuedInputs.Enqueue(() => Focus?.CommitComposition());

    public void PressKey(Key key, KeyModifiers modifiers = KeyModifiers.None) => QueuePressOrKey(() => DoKey(key, modifiers));

    private void QueuePressOrKey(Action action) => queuedInputs.Enqueue(() =>
    {
        LastPressOrKeyTime = host.Now;
        action();
    });

    internal void Flush()
    {
        UpdateTargetUnderPointer();
        while (queuedInputs.TryDequeue(out Action? step))
        {
            host.RunSafely(host.Root, step);
        }

        // What lies under a resting mouse can change by itself.
        if (pointers.TryGetValue(Pointer.MouseId, out Pointer? mouse))
        {
            UpdateHover(mouse);
        }
    }

    private Pointer GetPointer(int id) => pointers.TryGetValue(id, out Pointer? pointer) ? pointer : pointers[id] = new(id);

    // ---- pointers

    private void DoPress(Pointer pointer, Vector2 position)
    {
        Focus?.CommitComposition();
        MovePointer(pointer, position);
        TrackPointer(pointer);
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
            lastReleaseTime = host.Now; // he goes on pressing, also while he holds it
        }
        else
        {
            pressed = receiver == null ? pressed : (receiver, receiver.Node.Path, pointerPosition, host.Now);
            if (receiver is Control { AcceptsFocus: true } control)
            {
                MoveToEnd(recentControls, control);
            }

            host.Panes.RecordTouch(pointer.HoveredNode);
            if (Focus?.Node != pointer.HoveredNode)
            {
                SetFocus(PaneManager.GetPane(pointer.HoveredNode)?.Node.FindAll<Control>().LastOrDefault(static control => control is { CapturesTyping: true, AcceptsInput: true }));
            }
        }

        pointer.WasTargetDisabled = pointer.ClickReceivers.Exists(IsDisabled); // by now: an unfinished word that the press has ended can have made it ready
        Send(pointer.PressReceivers, PointerEvent.Press, pointer);
    }

    private void DoMove(Pointer pointer, Vector2 position)
    {
        MovePointer(pointer, position);
        if (pointer.Id == Pointer.MouseId)
        {
            TrackPointer(pointer);
        }

        if (!pointer.IsDown || !pointer.DragReceivers.Exists(static component => component.IsLive))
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

    private void DoRelease(Pointer pointer, Vector2 position)
    {
        if (!pointer.IsDown)
        {
            return;
        }

        MovePointer(pointer, position);
        pointer.IsDown = false;
        bool wasDragging = pointer.IsDragging;
        pointer.IsDragging = false;

        // What took the press also gets the release, even if it was hidden meanwhile.
        Send(pointer.PressReceivers, PointerEvent.Release, pointer);
        FindReceivers(pointer.HoveredNode, PointerEvent.Click, receivers);
        pointer.ClickReceivers.RemoveAll(component => !receivers.Contains(component));
        if (pointer.WasTargetDisabled && !pointer.ClickReceivers.Exists(IsDisabled))
        {
            pointer.ClickReceivers.Clear(); // it has come back meanwhile: he cannot have meant that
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
            SetHovered(pointer, []);
            pointers.Remove(pointer.Id);
        }

        UpdateTargetUnderPointer();
    }

    private static bool IsDisabled(Component component) => component is ClickableControl control && (control.LooksDisabled || !control.AcceptsInput);

    private void DoWheel(Pointer pointer, Vector2 position, float steps)
    {
        MovePointer(pointer, position);
        lastWheelTime = host.Now;
        pointer.WheelSteps = steps;
        FindReceivers(pointer.HoveredNode, PointerEvent.Wheel, receivers);
        Send(receivers, PointerEvent.Wheel, pointer);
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
        pointer.HoveredNode = NodeAt(pointer.Position);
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

        SetHovered(pointer, hoverReceivers);
    }

    private void SetHovered(Pointer pointer, List<Component> newReceivers)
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

    private void Send(List<Component> to, PointerEvent step, Pointer pointer)
    {
        for (int i = 0; i < to.Count; i++)
        {
            // A click can hide or end the node: its other components hear no more of it.
            if (step != PointerEvent.Click || to[i].IsActive)
            {
                if (step is PointerEvent.Press or PointerEvent.Click)
                {
                    InputReceived?.Invoke(to[i]);
                }

                Send(to[i], step, pointer);
            }
        }
    }

    private void Send(Component to, PointerEvent step, Pointer pointer)
    {
        if (to.IsLive)
        {
            try
            {
                to.OnPointer(step, pointer);
            }
            catch (Exception fault)
            {
                host.Report(to.IsLive ? to.Node : host.Root, fault);
            }
        }
    }

    /// <summary>All on the nearest node at which anything takes the step: what lies beside a button hears of the press as well.</summary>
    private static void FindReceivers(Node? from, PointerEvent step, List<Component> foundReceivers)
    {
        foundReceivers.Clear();
        for (Node? node = from; node != null && foundReceivers.Count == 0; node = node.Parent)
        {
            for (int i = 0; i < node.Components.Count; i++)
            {
                if (node.Components[i] is { IsActive: true } component && component.Accepts(step))
                {
                    foundReceivers.Add(component);
                }
            }
        }
    }

    // ---- keyboard

    public void SetFocus(Control? control, bool visible = false)
    {
        Control? before = Focus;
        if (before == control)
        {
            FocusVisible |= visible;
            return;
        }

        if (control != null)
        {
            host.Panes.RecordTouch(control.Node);
        }

        Focus = control;
        if (control is TextField { CapturesTyping: true } field)
        {
            MoveToEnd(chatFields, field);
        }

        FocusVisible = visible;
        if (before is { IsLive: true })
        {
            before.CommitComposition();
            before.OnFocusChanged(false);
        }

        control?.OnFocusChanged(true);
    }

    private void DoKey(Key key, KeyModifiers modifiers)
    {
        IsTyping &= key is not (Key.Enter or Key.Escape or Key.Tab);
        hasJustPressedOrTabbed = key == Key.Tab || (hasJustPressedOrTabbed && key == Key.Enter);
        if (key is Key.Tab or Key.Escape)
        {
            lastEnterOrStrayKeyTime = double.NegativeInfinity;
        }
        else if (key >= Key.Letter && !modifiers.HasFlag(KeyModifiers.Control) && KeyReceiver is not { AcceptsText: true })
        {
            (lastEnterControlPath, lastEnterOrStrayKeyTime) = ("", host.Now);
            if (Focus is { AcceptsText: false } button && ActiveChatField != null)
            {
                MoveToEnd(recentControls, button);
                SetFocus(null); // who writes means no button: what follows is for the chat, and Space is no press
            }
        }

        if (key == Key.Enter)
        {
            ReturnToUnsentMessage();
        }

        if (KeyReceiver is { } typist && CanReceiveKey(typist, key) && typist.OnKey(key, modifiers))
        {
            if (key == Key.Enter)
            {
                RecordEnter(typist);
            }
            else if (typist.AcceptsText)
            {
                lastEnterOrStrayKeyTime = double.NegativeInfinity; // he writes there, be it with what he has copied
            }

            InputReceived?.Invoke(typist);
            return;
        }

        switch (key)
        {
            case Key.Tab:
                FocusNext(back: modifiers.HasFlag(KeyModifiers.Shift));
                break;
            case Key.Enter:
                host.Panes.PressEnter();
                hasJustPressedOrTabbed = false;
                break;
            case Key.Escape:
                host.Panes.PressEscape();
                break;
        }
    }

    // Into a field that something has covered he can type on, but nothing there acts.
    private bool CanReceiveKey(Control control, Key key) =>
        control.AcceptsText && key != Key.Enter || CanReach(control.Node) && (key != Key.Enter || !IsAccidentalEnter(control));

    private static void MoveToEnd<T>(List<T> controls, T control) where T : Control
    {
        controls.RemoveAll(before => before == control || !before.IsLive);
        controls.Add(control);
    }

    private void FocusNext(bool back)
    {
        List<Control> stops = [.. host.Root.FindAll<Control>().Where(control => control.AcceptsFocus && control.AcceptsInput && CanReach(control.Node)).OrderBy(static control => control.IsLastTabStop)];
        if (stops.Count == 0)
        {
            return;
        }

        Control? from = Focus ?? recentControls.FindLast(control => stops.Contains(control) && PaneManager.GetPane(control.Node) == host.Panes.LastTouched);
        int at = from == null ? -1 : stops.IndexOf(from);
        if (at < 0)
        {
            int first = Math.Max(0, stops.FindIndex(stop => PaneManager.GetPane(stop.Node) == host.Panes.LastTouched));
            at = back ? first : first - 1;
        }

        SetFocus(stops[(at + (back ? -1 : 1) + stops.Count) % stops.Count], visible: true);
    }
}

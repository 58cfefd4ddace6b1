using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// The player's input. It is queued, and passed to the nodes at the start of each frame. Positions are in canvas units, with y pointing up.
/// </summary>
public sealed class Input
{
    /// <summary>How far a pressed pointer must move to start a drag, on a screen of ordinary pixel density.</summary>
    public const float DefaultDragThreshold = 10;

    private readonly Host host;
    private readonly Queue<Action> queuedInputs = [];
    private readonly PressFilter presses;
    private readonly KeyHistory keyHistory;
    private readonly KeyboardFocus focus;
    private readonly PointerInput pointers;
    private readonly KeyboardInput keyboard;

    internal Input(Host host)
    {
        this.host = host;
        presses = new(host);
        keyHistory = new(host);
        focus = new(host);
        Panes = new(host, focus, presses, keyHistory);
        pointers = new(host, focus, presses, ReportReceiver);
        keyboard = new(Panes, focus, keyHistory, ReportReceiver);

        void ReportReceiver(Component component) => InputReceived?.Invoke(component);
    }

    internal PaneManager Panes { get; }

    /// <summary>Called with each component that receives a press, key or text. Tests use this to observe the input.</summary>
    public Action<Component>? InputReceived { get; set; }

    public IClipboard Clipboard { get; set; } = new MemoryClipboard();

    /// <summary>When the player last pressed a pointer or a key.</summary>
    public double LastPressOrKeyTime { get; private set; }

    // ---- input from the window and from tests

    public void Press(Vector2 position, int pointerId = Pointer.MouseId) => QueuePressOrKey(() =>
    {
        keyHistory.RecordPointerPress();
        pointers.Press(pointerId, position);
    });

    public void Move(Vector2 position, int pointerId = Pointer.MouseId) => queuedInputs.Enqueue(() => pointers.Move(pointerId, position));

    public void Release(Vector2 position, int pointerId = Pointer.MouseId) =>
        queuedInputs.Enqueue(() => pointers.Release(pointerId, position));

    public void TurnWheel(Vector2 position, float steps) => queuedInputs.Enqueue(() => pointers.TurnWheel(position, steps));

    public void TypeText(string text) => QueuePressOrKey(() => keyboard.TypeText(text));

    public void PressKey(Key key, KeyModifiers modifiers = KeyModifiers.None) => QueuePressOrKey(() => keyboard.PressKey(key, modifiers));

    /// <summary>Shows text that an input method is still composing. The text is empty when the composition has ended.</summary>
    public void SetComposition(string text) => queuedInputs.Enqueue(() => keyboard.SetComposition(text));

    /// <summary>Turns the text that is being composed into typed text, before the input method discards it.</summary>
    public void CommitComposition() => queuedInputs.Enqueue(() => Focus?.CommitComposition());

    private void QueuePressOrKey(Action action) => queuedInputs.Enqueue(() =>
    {
        LastPressOrKeyTime = host.Now;
        action();
    });

    internal void ProcessQueuedInputs()
    {
        presses.Update();
        while (queuedInputs.TryDequeue(out Action? input))
        {
            host.RunSafely(host.Root, input);
        }

        Mouse.UpdateHover();
    }

    // ---- pointers

    public Pointer Mouse => pointers.Mouse;

    /// <summary>
    /// How far a pressed pointer must move to start a drag on this screen. The distance grows with the display scale, because a
    /// finger moves over more pixels on a dense screen.
    /// </summary>
    public float DragThreshold
    {
        get => presses.DragThreshold;
        set => presses.DragThreshold = value;
    }

    /// <summary>Returns the topmost node that can be hit at a point on the canvas; null if there is none.</summary>
    public Node? FindNodeAt(Vector2 point) => HitTest.FindNodeAt(host.Root, point);

    /// <summary>Whether a press in the centre of a node would reach the node or one of its descendants.</summary>
    public bool IsReachable(Node node) => HitTest.IsReachable(node);

    /// <summary>
    /// Makes a node and its descendants ignore clicks for a moment, by pointer and by key. Called when something has appeared or
    /// changed by itself: the player may be pressing what was there before, or be about to. Controls on the node itself look disabled
    /// meanwhile.
    /// </summary>
    /// <param name="node">The node that has appeared or changed.</param>
    /// <param name="seconds">How long presses are ignored.</param>
    /// <param name="looksDisabled">False for a toggle, which must show its new state immediately.</param>
    public void BlockPresses(Node node, double seconds = PressFilter.PlayerReactionSeconds, bool looksDisabled = true)
    {
        pointers.CancelClicksIn(node);
        presses.Block(node, seconds, looksDisabled);
    }

    internal bool IsBlocked(Component receiver) => presses.IsBlocked(receiver);

    /// <summary>Whether the pointer is still where the player last pressed this control, or the control has the focus.</summary>
    public bool IsLastPressedOrFocused(Control control) => presses.IsLastPressed(control) || control.IsFocused;

    // ---- keyboard

    /// <summary>The control with the keyboard focus; null if there is none.</summary>
    public Control? Focus => focus.Control;

    /// <summary>Whether the focus is shown, because it was moved with the keyboard.</summary>
    public bool IsFocusVisible => focus.IsVisible;

    public void SetFocus(Control? control, bool isFocusVisible = false) => focus.Set(control, isFocusVisible);

    /// <summary>The control that would receive text typed now; null if there is none.</summary>
    internal Control? TextReceiver => focus.TextReceiver;

    internal bool IsTyping => keyHistory.IsTyping;
}

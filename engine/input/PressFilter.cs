using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// Recognises accidental presses. Nobody reacts within a quarter of a second. If a control has just appeared under a still pointer,
/// a press was therefore meant for the control that was there before. If the player has moved the pointer onto the control, the
/// press counts, unless the control is blocked by <see cref="Block"/>.
/// </summary>
internal sealed class PressFilter(Host host)
{
    public const double PlayerReactionSeconds = 0.25;

    /// <summary>
    /// If a control appears under the pointer between the minimum and the maximum time after a press, the server has probably replied
    /// slowly, and the player may press again out of impatience. The control therefore ignores presses for longer than usual. A control
    /// that appears sooner was opened by the press itself. If it appears later, the player's next turn has probably begun.
    /// </summary>
    private const double MinSlowReplySeconds = 0.3, MaxSlowReplySeconds = 2.5, SlowReplyBlockSeconds = 0.5;

    /// <summary>
    /// Presses at the same position, with less than this time between them, count as rapid: the player has not looked at the
    /// screen in between.
    /// </summary>
    private const double MaxRapidPressGapSeconds = 0.4;

    /// <summary>How long a control that has just appeared or changed ignores rapid presses.</summary>
    private const double RapidPressBlockSeconds = 1;

    /// <summary>
    /// How long a list keeps scrolling after a wheel event. Controls that come under the pointer during this time were brought
    /// there by the player.
    /// </summary>
    private const double WheelScrollSeconds = 0.3;

    private sealed record AcceptedPress(Component Receiver, string NodePath, Vector2 Position, double Time);

    /// <summary>What a click would reach, and where the pointer was when it last moved or this component came under it.</summary>
    /// <param name="Receiver">The component; null if there is none or if it accepts no input.</param>
    /// <param name="AppearTime">When the component appeared under the still pointer; null if the player brought them together.</param>
    private sealed record Target(Component? Receiver, Vector2 PointerPosition, double? AppearTime);

    private sealed record BlockedNode(Node Node, double StartTime, double Seconds, bool LooksDisabled);

    private readonly List<BlockedNode> blockedNodes = [];
    private readonly List<Component> clickReceivers = [];

    // The position of the mouse, or of the last finger that has pressed.
    private Vector2 pointerPosition = Pointer.Outside;
    private Target target = new(null, default, null);
    private AcceptedPress? lastPress;
    private double? lastPressEndTime; // an ignored press ends immediately
    private double? lastWheelTime;

    /// <summary>How far a pointer must move to start a drag. A pointer that has moved less counts as still.</summary>
    public float DragThreshold { get; set => field = Math.Max(Input.DefaultDragThreshold, value); } = Input.DefaultDragThreshold;

    // ---- blocked nodes

    /// <inheritdoc cref="Input.BlockPresses"/>
    public void Block(Node node, double seconds = PlayerReactionSeconds, bool looksDisabled = true)
    {
        blockedNodes.Add(new(node, host.Now, seconds, looksDisabled));
        UpdateBlockedNodes();
    }

    public bool IsBlocked(Component receiver) =>
        blockedNodes.Exists(blocked => IsStillBlocked(blocked) && receiver.Node.IsInSubtreeOf(blocked.Node));

    private bool IsStillBlocked(BlockedNode blocked) => IsWithinBlockTime(blocked.StartTime, blocked.Seconds);

    private void UpdateBlockedNodes()
    {
        foreach (BlockedNode blocked in blockedNodes)
        {
            foreach (Control control in blocked.Node.Components.OfType<Control>())
            {
                control.LooksTemporarilyDisabled =
                    blockedNodes.Exists(other => other.LooksDisabled && other.Node == blocked.Node && IsStillBlocked(other));
            }
        }

        // Expired entries are removed, because a later series of rapid presses would make them valid again.
        blockedNodes.RemoveAll(blocked => !IsStillBlocked(blocked));
    }

    // ---- what the player does

    /// <summary>Must be called when the mouse has moved, and when a finger presses.</summary>
    public void RecordMove(Pointer pointer)
    {
        bool isMouse = pointer.Id == Pointer.MouseId;
        if (!isMouse && Vector2.Distance(pointer.Position, pointerPosition) < DragThreshold)
        {
            return; // the finger has pressed almost the same position again, so the pointer has not moved
        }

        pointerPosition = pointer.Position;
        Component? receiver = FindClickReceiver(pointer.HoveredNode);
        if (receiver != target.Receiver || Vector2.Distance(pointerPosition, target.PointerPosition) >= DragThreshold)
        {
            target = new(receiver, pointerPosition, AppearTime: null);
        }
    }

    /// <summary>Returns whether a press was meant for this component, and if so, records the press.</summary>
    public bool TryAccept(Component receiver)
    {
        bool hasJustAppeared = receiver == target.Receiver && IsWithinBlockTime(target.AppearTime, TargetBlockSeconds);
        if (IsBlocked(receiver) || hasJustAppeared && !IsRepeatedPress(receiver))
        {
            lastPressEndTime = host.Now; // the next press is then still treated as rapid
            return false;
        }

        lastPress = new(receiver, receiver.Node.Path, pointerPosition, host.Now);
        return true;
    }

    public void RecordRelease() => lastPressEndTime = host.Now;

    public void RecordWheel() => lastWheelTime = host.Now;

    /// <summary>Must be called in each frame and after each release: the component under a still pointer can change.</summary>
    public void Update()
    {
        if (blockedNodes.Count > 0)
        {
            UpdateBlockedNodes();
        }

        Component? receiver = FindClickReceiver(HitTest.FindNodeAt(host.Root, pointerPosition));
        if (receiver != target.Receiver)
        {
            bool isScrolling = host.Now < lastWheelTime + WheelScrollSeconds;
            target = new(receiver, pointerPosition, isScrolling ? null : host.Now);
        }
    }

    private Component? FindClickReceiver(Node? node)
    {
        HitTest.FindReceivers(node, PointerEvent.Click, clickReceivers);
        return clickReceivers is [var first, ..] && first is not Control { AcceptsInput: false } ? first : null;
    }

    // ---- rules

    /// <summary>Whether the player has pressed this control last and the pointer is still there.</summary>
    public bool IsLastPressed(Control control) => control == lastPress?.Receiver && IsPointerAtLastPress;

    private bool IsPointerAtLastPress => lastPress != null && Vector2.Distance(pointerPosition, lastPress.Position) < DragThreshold;

    // The player pressed the same control before. If it has been created again since then, it is recognised by its path.
    private bool IsRepeatedPress(Component receiver) =>
        receiver == lastPress?.Receiver || lastPress is { Receiver.IsInScene: false } && receiver.Node.Path == lastPress.NodePath;

    // How long the component under the pointer ignores presses after it has appeared.
    private double TargetBlockSeconds
    {
        get
        {
            bool isSlowReply = target.AppearTime - lastPress?.Time is >= MinSlowReplySeconds and <= MaxSlowReplySeconds;
            bool isRepeatedBackPress =
                lastPress?.Receiver is Control { IsBackButton: true } && target.Receiver is Control { IsBackButton: true };
            return isSlowReply && IsPointerAtLastPress && !isRepeatedBackPress ? SlowReplyBlockSeconds : PlayerReactionSeconds;
        }
    }

    private bool IsWithinBlockTime(double? startTime, double seconds)
    {
        bool isPressingRapidly = host.Now < lastPressEndTime + MaxRapidPressGapSeconds && IsPointerAtLastPress;
        return host.Now < startTime + (isPressingRapidly ? RapidPressBlockSeconds : seconds);
    }
}

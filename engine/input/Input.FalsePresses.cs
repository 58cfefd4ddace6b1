using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// Ignores accidental presses. Nobody reacts within a quarter of a second. If a control has just appeared under a still pointer,
/// a press was therefore meant for the control that was there before. If the player has moved the pointer onto the control, the
/// press counts, unless the control is blocked by <see cref="BlockPresses"/>.
/// </summary>
public sealed partial class Input
{
    private const double PlayerReactionSeconds = 0.25;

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

    /// <summary>How long a control that has just appeared ignores rapid presses.</summary>
    private const double RapidPressBlockSeconds = 1;

    /// <summary>
    /// How long Enter is ignored after another Enter, or after typing that no control has received. The player is probably not
    /// looking at the screen.
    /// </summary>
    private const double EnterKeyBlockSeconds = 0.7;

    /// <summary>
    /// How long a list keeps scrolling after a wheel event. Controls that come under the pointer during this time were brought
    /// there by the player.
    /// </summary>
    private const double WheelScrollSeconds = 0.3;

    /// <summary>The position of the mouse, or of the last finger that has pressed.</summary>
    private Vector2 pointerPosition = new(-1000);

    /// <summary>
    /// The component that a click would reach now, with the pointer's position and the time at which the component came under the pointer.
    /// The time is negative infinity if the player moved the pointer onto the component, or scrolled the component under the pointer.
    /// </summary>
    private (Component? Receiver, Vector2 PointerPosition, double AppearTime) targetUnderPointer = (null, default, double.NegativeInfinity);

    /// <summary>Nodes on which presses are ignored for a moment, and whether their controls look disabled meanwhile.</summary>
    private readonly List<(Node Node, double BlockStartTime, double Seconds, bool LooksDisabled)> blockedNodes = [];

    private double lastWheelTime = double.NegativeInfinity;

    /// <summary>
    /// Whether the player's last action was a press or the Tab key. Enter then works even on a control that has just appeared.
    /// </summary>
    private bool wasLastActionPressOrTab;

    /// <summary>
    /// The path of the control that received the last Enter. Empty if the player has since typed a character that no control received.
    /// </summary>
    private string lastEnterKeyControlPath = "";

    /// <summary>
    /// When the player last pressed Enter on a control or typed a character that no control received. Negative infinity after a press,
    /// Tab or Escape, which show that the player is looking at the screen.
    /// </summary>
    private double lastEnterOrStrayKeyTime = double.NegativeInfinity;

    /// <summary>
    /// Makes a node and its descendants ignore clicks for a moment, by pointer and by key. Called when something has appeared or
    /// changed by itself: the player may be about to press what was there before. Controls on the node itself look disabled meanwhile.
    /// </summary>
    /// <param name="node">The node that has appeared or changed.</param>
    /// <param name="seconds">How long presses are ignored.</param>
    /// <param name="looksDisabled">False for a toggle, which must show its new state immediately.</param>
    public void BlockPresses(Node node, double seconds = PlayerReactionSeconds, bool looksDisabled = true)
    {
        blockedNodes.Add((node, host.Now, seconds, looksDisabled));
        UpdateBlockedControls();
    }

    private void UpdateBlockedControls()
    {
        foreach ((Node node, _, _, _) in blockedNodes)
        {
            foreach (Component component in node.Components)
            {
                if (component is Control control)
                {
                    control.LooksTemporarilyDisabled = blockedNodes.Exists(entry =>
                        entry.LooksDisabled && entry.Node == node && IsWithinBlockTime(entry.BlockStartTime, entry.Seconds));
                }
            }
        }

        // Expired entries are removed, because a later series of rapid presses would make them valid again.
        blockedNodes.RemoveAll(entry => !IsWithinBlockTime(entry.BlockStartTime, entry.Seconds));
    }

    /// <summary>
    /// Whether the player has pressed this control last and the pointer is still there, or the control has the keyboard focus.
    /// </summary>
    public bool IsLastPressedOrFocused(Control control) => control == lastPress.Receiver && IsPointerAtLastPress || control.IsFocused;

    internal bool IsBlocked(Component receiver) => blockedNodes.Exists(entry =>
        IsWithinBlockTime(entry.BlockStartTime, entry.Seconds) && receiver.Node.IsInSubtreeOf(entry.Node));

    // How long the component under the pointer ignores presses after it has appeared.
    private double TargetBlockSeconds
    {
        get
        {
            double replySeconds = targetUnderPointer.AppearTime - lastPress.Time;
            bool isSlowReply = replySeconds is >= MinSlowReplySeconds and <= MaxSlowReplySeconds;
            return isSlowReply && IsPointerAtLastPress && !IsRepeatedBackPress ? SlowReplyBlockSeconds : PlayerReactionSeconds;
        }
    }

    private bool IsRepeatedBackPress =>
        lastPress.Receiver is Control { IsBackButton: true } && targetUnderPointer.Receiver is Control { IsBackButton: true };

    private bool IsWithinBlockTime(double startTime, double seconds = PlayerReactionSeconds) =>
        host.Now < startTime + (IsPressingRapidly ? RapidPressBlockSeconds : seconds);

    private bool IsPressingRapidly => host.Now < lastReleaseTime + MaxRapidPressGapSeconds && IsPointerAtLastPress;

    private bool IsPointerAtLastPress => Vector2.Distance(pointerPosition, lastPress.PointerPosition) < DragThreshold;

    // Called in each frame and after each release: the component under an idle pointer can change.
    private void UpdateTargetUnderPointer()
    {
        if (blockedNodes.Count > 0)
        {
            UpdateBlockedControls();
        }

        Component? receiver = FindClickReceiver(FindNodeAt(pointerPosition));
        if (receiver != targetUnderPointer.Receiver)
        {
            bool isScrolling = host.Now < lastWheelTime + WheelScrollSeconds;
            targetUnderPointer = (receiver, pointerPosition, isScrolling ? double.NegativeInfinity : host.Now);
        }
    }

    private void RecordPointerMove(Pointer pointer)
    {
        bool isMouse = pointer.Id == Pointer.MouseId;
        if (!isMouse && Vector2.Distance(pointer.Position, pointerPosition) < DragThreshold)
        {
            return; // the finger has pressed almost the same position again, so the pointer has not moved
        }

        pointerPosition = pointer.Position;
        Component? receiver = FindClickReceiver(pointer.HoveredNode);
        bool hasMoved = Vector2.Distance(pointerPosition, targetUnderPointer.PointerPosition) >= DragThreshold;
        if (receiver != targetUnderPointer.Receiver || hasMoved)
        {
            targetUnderPointer = (receiver, pointerPosition, double.NegativeInfinity);
        }
    }

    private Component? FindClickReceiver(Node? node)
    {
        FindReceivers(node, PointerEvent.Click, foundReceivers);
        return foundReceivers is [var first, ..] && first is not Control { AcceptsInput: false } ? first : null;
    }

    private bool IsAccidentalPress(Component receiver)
    {
        if (IsBlocked(receiver))
        {
            return true;
        }

        return receiver == targetUnderPointer.Receiver
            && IsWithinBlockTime(targetUnderPointer.AppearTime, TargetBlockSeconds)
            && !IsRepeatedPress(receiver);
    }

    // Pressing the same control again is intended. A control that has been created anew since the last press is recognised by its path.
    private bool IsRepeatedPress(Component receiver) =>
        receiver == lastPress.Receiver || lastPress.Receiver is not { IsInScene: true } && receiver.Node.Path == lastPress.NodePath;

    /// <summary>
    /// Returns whether Enter can click this button now, and if so, records the key press. Enter is refused shortly after the button has
    /// become usable, because the player cannot have noticed the change yet. Enter is accepted anyway if it has clicked the same button
    /// before, if the player has just pressed something or used Tab, or if the player's typing has made the button usable.
    /// </summary>
    internal bool TryAcceptEnterKey(Button button)
    {
        bool hasJustBecomeUsable = host.Now < button.LastEnabledTime + PlayerReactionSeconds;
        bool wasEnabledByTyping = button.LastEnabledTime <= LastTypingTime;
        bool isExpected = wasLastActionPressOrTab || wasEnabledByTyping || button.Node.Path == lastEnterKeyControlPath;
        if (IsAccidentalEnterKey(button) || hasJustBecomeUsable && !isExpected)
        {
            return false;
        }

        RecordEnterKey(button);
        return true;
    }

    // Whether Enter comes too soon after an Enter for another control or after a typed character that no control received. Message boxes
    // with priority for Enter are exempt, because the player is allowed to close them without reading them.
    private bool IsAccidentalEnterKey(Control control) =>
        host.Now < lastEnterOrStrayKeyTime + EnterKeyBlockSeconds
        && control.Node.Path != lastEnterKeyControlPath
        && PaneManager.GetPane(control.Node) is not { HasEnterKeyPriority: true };

    private void RecordEnterKey(Control control)
    {
        lastEnterKeyControlPath = control.Node.Path;
        lastEnterOrStrayKeyTime = host.Now;
    }
}

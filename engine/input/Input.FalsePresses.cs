using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// What comes under a hand that rests. Nobody reacts within a quarter of a second: a press then is meant for what was
/// there before, and does nothing. Who has moved onto something means it, unless it has opened by itself.
/// </summary>
public sealed partial class Input
{
    private const double ReactionSeconds = 0.25;

    /// <summary>
    /// Who has pressed something and waits so long for its answer presses once more: he needs longer to see what that has brought
    /// there. Sooner comes what the press itself opens, later what belongs to another turn.
    /// </summary>
    private const double MinSlowReplySeconds = 0.3, MaxSlowReplySeconds = 2.5, SlowReplyReactionSeconds = 0.5;

    /// <summary>Who presses on sooner, where he has pressed something else, has not looked yet.</summary>
    private const double MaxPressGapSeconds = 0.4;

    /// <summary>After so long he means it all the same.</summary>
    private const double RapidPressReactionSeconds = 1;

    /// <summary>Who types on, or presses Enter once more, does not look at the screen for so long.</summary>
    private const double TypingReactionSeconds = 0.7;

    /// <summary>How long after a turn of the wheel he himself has moved what comes: it glides to its place.</summary>
    private const double WheelScrollSeconds = 0.3;

    /// <summary>The place of the mouse, or where a finger has pressed last.</summary>
    private Vector2 pointerPosition = new(-1000);

    /// <summary>What takes a press there, where the hand was when it came, and when that was.</summary>
    private (Component? Receiver, Vector2 PointerPosition, double AppearTime) targetUnderPointer = (null, default, double.NegativeInfinity);

    /// <summary>What has come by itself, when, and how long it takes to see it.</summary>
    private readonly List<(Node Node, double BlockTime, double Seconds, bool LooksDisabled)> blockedNodes = [];

    private double lastWheelTime = double.NegativeInfinity;

    /// <summary>The last deed was to choose something, with a press or with Tab: Enter is for that, however new it is.</summary>
    private bool hasJustPressedOrTabbed;

    /// <summary>The path of the button that Enter has pressed last.</summary>
    private string lastEnterControlPath = "";

    /// <summary>When Enter was for something, or a letter for nothing.</summary>
    private double lastEnterOrStrayKeyTime = double.NegativeInfinity;

    /// <summary>
    /// Something has come by itself, where a hand may be on its way to what was there: until it can have been seen, no press
    /// counts for anything in it, and no key that presses a button there. A control of the node itself is pale as long.
    /// </summary>
    /// <param name="looksDisabled">Not for a switch, which shows at once what the press before has made of it.</param>
    public void BlockPresses(Node node, double seconds = ReactionSeconds, bool looksDisabled = true)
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
                (component as Control)?.LooksBlocked = blockedNodes.Exists(entry => entry.LooksDisabled && entry.Node == node && IsTooNew(entry.BlockTime, entry.Seconds));
            }
        }

        blockedNodes.RemoveAll(entry => !IsTooNew(entry.BlockTime, entry.Seconds)); // for good: who presses on by then has seen it
    }

    /// <summary>He has pressed this last, and his hand is still there; or his keys are on it.</summary>
    public bool IsLastPressedOrFocused(Control control) => control == pressed.Receiver && IsPointerAtLastPress || control.IsFocused;

    internal bool IsBlocked(Component receiver) => blockedNodes.Exists(entry => IsTooNew(entry.BlockTime, entry.Seconds) && receiver.Node.IsIn(entry.Node));

    private double RequiredReactionSeconds => targetUnderPointer.AppearTime - pressed.Time is >= MinSlowReplySeconds and <= MaxSlowReplySeconds && IsPointerAtLastPress && !IsRepeatedBackPress ? SlowReplyReactionSeconds : ReactionSeconds;

    private bool IsRepeatedBackPress => (pressed.Receiver, targetUnderPointer.Receiver) is (Control { IsBackButton: true }, Control { IsBackButton: true });

    private bool IsTooNew(double appearTime, double seconds = ReactionSeconds) => host.Now < appearTime + (IsPressingRapidly ? RapidPressReactionSeconds : seconds);

    private bool IsPressingRapidly => host.Now < lastReleaseTime + MaxPressGapSeconds && IsPointerAtLastPress;

    private bool IsPointerAtLastPress => Vector2.Distance(pointerPosition, pressed.PointerPosition) < DragThreshold;

    // In each frame, and after each click: what lies there can change by itself.
    private void UpdateTargetUnderPointer()
    {
        if (blockedNodes.Count > 0)
        {
            UpdateBlockedControls();
        }

        Component? receiver = FindClickReceiver(NodeAt(pointerPosition));
        if (receiver != targetUnderPointer.Receiver)
        {
            targetUnderPointer = (receiver, pointerPosition, host.Now < lastWheelTime + WheelScrollSeconds ? double.NegativeInfinity : host.Now);
        }
    }

    private void TrackPointer(Pointer pointer)
    {
        bool isMouse = pointer.Id == Pointer.MouseId;
        if (!isMouse && Vector2.Distance(pointer.Position, pointerPosition) < DragThreshold)
        {
            return; // it presses the same place again
        }

        pointerPosition = pointer.Position;
        Component? receiver = FindClickReceiver(pointer.HoveredNode);
        if (receiver != targetUnderPointer.Receiver || Vector2.Distance(pointerPosition, targetUnderPointer.PointerPosition) >= DragThreshold)
        {
            targetUnderPointer = (receiver, pointerPosition, double.NegativeInfinity);
        }
    }

    private Component? FindClickReceiver(Node? node)
    {
        FindReceivers(node, PointerEvent.Click, receivers);
        return receivers is [var first, ..] && first is not Control { AcceptsInput: false } ? first : null;
    }

    private bool IsAccidentalPress(Component receiver) => IsBlocked(receiver) || (receiver == targetUnderPointer.Receiver && IsTooNew(targetUnderPointer.AppearTime, RequiredReactionSeconds) && !IsRepeatedPress(receiver));

    // Who presses the same thing once more means it, also where it has been made anew.
    private bool IsRepeatedPress(Component receiver) =>
        receiver == pressed.Receiver || pressed.Receiver is not { IsLive: true } && receiver.Node.Path == pressed.Path;

    /// <summary>
    /// Enter is held back from a button that has only just come, unless it was pressed last, or he has just chosen something or
    /// typed what makes it ready.
    /// </summary>
    internal bool TryAcceptEnter(Button button)
    {
        if (IsAccidentalEnter(button) || !hasJustPressedOrTabbed && button.Node.Path != lastEnterControlPath && button.ReadySince > LastTypingTime && host.Now < button.ReadySince + ReactionSeconds)
        {
            return false;
        }

        RecordEnter(button);
        return true;
    }

    // A box that only tells something can be sent away unread.
    private bool IsAccidentalEnter(Control control) =>
        host.Now < lastEnterOrStrayKeyTime + TypingReactionSeconds && control.Node.Path != lastEnterControlPath && PaneManager.GetPane(control.Node) is not { HasEnterPriority: true };

    private void RecordEnter(Control control) => (lastEnterControlPath, lastEnterOrStrayKeyTime) = (control.Node.Path, host.Now);
}

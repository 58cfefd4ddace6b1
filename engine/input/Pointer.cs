using System.Numerics;

namespace Korval.Engine;

public enum PointerEvent { Press, Release, Click, Enter, Leave, DragBegin, Drag, DragEnd, Wheel }

/// <summary>The mouse, or a finger on a touch screen. Sends its events to the components under it.</summary>
public sealed class Pointer
{
    public const int MouseId = 0;

    /// <summary>
    /// The position of a pointer that has left the window, and of a touch that the system has cancelled. No component is there.
    /// </summary>
    public static readonly Vector2 Outside = new(-1000);

    private readonly Host host;
    private readonly Action<Component> onInputReceived;
    private readonly List<Component> pressReceivers = [], clickReceivers = [], dragReceivers = [], hoverReceivers = [], foundReceivers = [];

    // Whether the pressed control was disabled, or looked so, when the press began.
    private bool wasTargetDisabled;

    internal Pointer(int id, Host host, Action<Component> onInputReceived)
    {
        Id = id;
        this.host = host;
        this.onInputReceived = onInputReceived;
    }

    public int Id { get; }

    /// <summary>The position on the canvas, from its lower left corner, with y pointing up.</summary>
    public Vector2 Position { get; private set; } = Outside;

    /// <summary>The movement since the previous event.</summary>
    public Vector2 Delta { get; private set; }

    public Vector2 PressPosition { get; private set; }
    public bool IsDown { get; private set; }
    public bool IsDragging { get; private set; }

    /// <summary>The number of steps by which the wheel was turned. Positive values are upwards.</summary>
    public float WheelSteps { get; private set; }

    /// <summary>The topmost node under the pointer that can be hit.</summary>
    public Node? HoveredNode { get; private set; }

    internal void MoveTo(Vector2 position)
    {
        Delta = position - Position;
        Position = position;
        UpdateHover();
    }

    /// <summary>Must be called in each frame for the mouse, because the components under it can change by themselves.</summary>
    internal void UpdateHover()
    {
        HoveredNode = HitTest.FindNodeAt(host.Root, Position);
        HitTest.FindReceivers(HoveredNode, PointerEvent.Enter, foundReceivers);
        SetHoverReceivers(foundReceivers);
    }

    private void SetHoverReceivers(List<Component> newReceivers)
    {
        for (int i = hoverReceivers.Count - 1; i >= 0; i--)
        {
            Component component = hoverReceivers[i];
            if (!newReceivers.Contains(component))
            {
                hoverReceivers.RemoveAt(i);
                Send(component, PointerEvent.Leave);
            }
        }

        for (int i = 0; i < newReceivers.Count; i++)
        {
            if (!hoverReceivers.Contains(newReceivers[i]))
            {
                hoverReceivers.Add(newReceivers[i]);
                Send(newReceivers[i], PointerEvent.Enter);
            }
        }
    }

    /// <summary>Begins a press at the current position and returns the component that a click would reach.</summary>
    internal Component? BeginPress()
    {
        PressPosition = Position;
        IsDown = true;
        IsDragging = false;
        HitTest.FindReceivers(HoveredNode, PointerEvent.Press, pressReceivers);
        HitTest.FindReceivers(HoveredNode, PointerEvent.Click, clickReceivers);
        HitTest.FindReceivers(HoveredNode, PointerEvent.DragBegin, dragReceivers);
        if (dragReceivers.Exists(static component => component is ScrollView view && view.StopInertia()))
        {
            CancelClick(); // the player has pressed to stop the list, not to click what was just passing
        }

        return clickReceivers.FirstOrDefault();
    }

    /// <summary>Makes the current press click nothing.</summary>
    internal void CancelClick() => clickReceivers.Clear();

    /// <summary>Makes the current press click nothing if it began in the given node.</summary>
    internal void CancelClickIn(Node node)
    {
        // If the pointer is up, the click is just being sent, and the other components of the same button still need it.
        if (IsDown && clickReceivers.Exists(receiver => receiver.IsInScene && receiver.Node.IsInSubtreeOf(node)))
        {
            CancelClick();
        }
    }

    internal void SendPress()
    {
        wasTargetDisabled = clickReceivers.Exists(IsDisabled); // only checked now, because moving the focus can have enabled the control
        Send(pressReceivers, PointerEvent.Press);
    }

    private static bool IsDisabled(Component component) =>
        component is ClickableControl control && (control.LooksDisabled || !control.AcceptsInput);

    /// <summary>Must be called after the pressed pointer has moved.</summary>
    /// <param name="threshold">How far the pointer must have moved since the press to start a drag.</param>
    internal void UpdateDrag(float threshold)
    {
        if (!IsDown || !dragReceivers.Exists(static component => component.IsInScene))
        {
            return;
        }

        if (!IsDragging && dragReceivers.Exists(component => component.GetDragDistance(Position - PressPosition) >= threshold))
        {
            IsDragging = true;
            CancelClick();
            Send(dragReceivers, PointerEvent.DragBegin);
        }

        if (IsDragging)
        {
            Send(dragReceivers, PointerEvent.Drag);
        }
    }

    internal void Release()
    {
        IsDown = false;
        bool wasDragging = IsDragging;
        IsDragging = false;

        // A component that has received the press also receives the release, even if it has been hidden meanwhile.
        Send(pressReceivers, PointerEvent.Release);
        HitTest.FindReceivers(HoveredNode, PointerEvent.Click, foundReceivers);
        clickReceivers.RemoveAll(component => !foundReceivers.Contains(component));
        if (wasTargetDisabled && !clickReceivers.Exists(IsDisabled))
        {
            CancelClick(); // the control was disabled when the press began, so the press was not meant for it
        }

        Send(clickReceivers, PointerEvent.Click);
        if (wasDragging)
        {
            Send(dragReceivers, PointerEvent.DragEnd);
        }

        pressReceivers.Clear();
        clickReceivers.Clear();
        dragReceivers.Clear();
        if (Id != MouseId)
        {
            HoveredNode = null; // the finger has left the screen
            SetHoverReceivers([]);
        }
    }

    internal void TurnWheel(float steps)
    {
        WheelSteps = steps;
        HitTest.FindReceivers(HoveredNode, PointerEvent.Wheel, foundReceivers);
        Send(foundReceivers, PointerEvent.Wheel);
        WheelSteps = 0;
    }

    private void Send(List<Component> receivers, PointerEvent pointerEvent)
    {
        for (int i = 0; i < receivers.Count; i++)
        {
            // A click can hide or destroy the node. Its other components then do not receive the click.
            if (pointerEvent != PointerEvent.Click || receivers[i].IsActive)
            {
                if (pointerEvent is PointerEvent.Press or PointerEvent.Click)
                {
                    onInputReceived(receivers[i]);
                }

                Send(receivers[i], pointerEvent);
            }
        }
    }

    private void Send(Component receiver, PointerEvent pointerEvent)
    {
        if (receiver.IsInScene)
        {
            try
            {
                receiver.OnPointer(pointerEvent, this);
            }
            catch (Exception fault)
            {
                host.ReportError(receiver.IsInScene ? receiver.Node : host.Root, fault);
            }
        }
    }
}

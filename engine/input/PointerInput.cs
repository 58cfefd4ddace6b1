/*
 * Routes mouse and finger input to one Pointer per id, and puts the press filter and the keyboard
 * focus between a press and its click. A press passes the filter before it moves the focus, and
 * reaches the components last. A move can start a drag, and a release sends the click. The mouse's
 * pointer is permanent, while a finger's is kept only until its release.
 */
using System.Numerics;

namespace Korval.Engine;

/// <summary>Moves the pointers. A press also moves the keyboard focus, and accidental presses click nothing.</summary>
internal sealed class PointerInput(Host host, KeyboardFocus focus, PressFilter presses, Action<Component> onInputReceived)
{
    private readonly Dictionary<int, Pointer> fingers = [];

    public Pointer Mouse { get; } = new(Pointer.MouseId, host, onInputReceived);

    private Pointer GetPointer(int id)
    {
        if (id == Pointer.MouseId)
        {
            return Mouse;
        }

        if (!fingers.TryGetValue(id, out Pointer? finger))
        {
            finger = new(id, host, onInputReceived);
            fingers[id] = finger;
        }

        return finger;
    }

    public void Press(int pointerId, Vector2 position)
    {
        focus.Control?.CommitComposition(); // first, because the complete text can enable the pressed button
        Pointer pointer = GetPointer(pointerId);
        pointer.MoveTo(position);
        presses.RecordMove(pointer);
        Component? clickReceiver = pointer.BeginPress();
        // Without a click receiver the filter is not asked, so a press on empty space still
        // reaches the focus, with null. A refused press leaves the focus alone.
        if (clickReceiver != null && !presses.TryAccept(clickReceiver))
        {
            pointer.CancelClick();
        }
        else
        {
            focus.OnPressed(pointer.HoveredNode, clickReceiver);
        }

        // A refused press is sent too; only its click has been removed.
        pointer.SendPress();
    }

    public void Move(int pointerId, Vector2 position)
    {
        Pointer pointer = GetPointer(pointerId);
        pointer.MoveTo(position);
        // The filter follows a finger only by its presses, so dragging one does not shift the
        // position that the filter compares.
        if (pointer == Mouse)
        {
            presses.RecordMove(pointer);
        }

        pointer.UpdateDrag(presses.DragThreshold);
    }

    public void Release(int pointerId, Vector2 position)
    {
        Pointer pointer = GetPointer(pointerId);
        if (!pointer.IsDown)
        {
            return;
        }

        pointer.MoveTo(position);
        presses.RecordRelease();
        pointer.Release();
        fingers.Remove(pointerId);
        presses.Update();
    }

    /// <summary>Makes current presses in a node click nothing, however long they last.</summary>
    public void CancelClicksIn(Node node)
    {
        foreach (Pointer pointer in fingers.Values.Append(Mouse))
        {
            pointer.CancelClickIn(node);
        }
    }

    public void TurnWheel(Vector2 position, float steps)
    {
        Mouse.MoveTo(position);
        presses.RecordWheel();
        Mouse.TurnWheel(steps);
    }
}

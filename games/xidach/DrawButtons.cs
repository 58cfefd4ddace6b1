using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XiDach;

/// <summary>
/// The buttons with which the player draws a card or stops. Both are locked from a click until the server has reacted, and while a drawn
/// card is on its way.
/// </summary>
internal sealed class DrawButtons : Component
{
    private Button hit = null!, stay = null!;
    private OutgoingRequest? pendingRequest;

    public static Node[] MakeNodes(XiDachController table)
    {
        DrawButtons buttons = table.drawButtons;
        return
        [
            Ui.Button("stay", OnCanvas(1250, 578, 190, 66), "Dừng", ButtonColour.Blue, () => table.stateBtnAct("stay"), fontSize: 27)
                .With(new VisibleInStates("prepare") { Condition = table.CanStopDrawing })
                .Hidden()
                .AssignTo(out buttons.stay),
            Ui.Button("hit", OnCanvas(1456, 578, 220, 66), "Rút bài", clicked: () => table.stateBtnAct("hit"), fontSize: 27)
                .With(new VisibleInStates("prepare") { Condition = table.CanDraw })
                .Hidden()
                .AssignTo(out buttons.hit),
        ];
    }

    /// <summary>Sends "hit" or "stay".</summary>
    /// <param name="queue">The queue in which the drawn card waits until it is shown.</param>
    /// <param name="onFailed">Called if the player can try again, because the action was refused or the card has not arrived.</param>
    public void Send(string action, CardActionQueue queue, Action onFailed)
    {
        const double MaxWaitSeconds = 5;
        OutgoingRequest request = new(action.ToUpperInvariant());
        Button pressed = action == "hit" ? hit : stay;
        pendingRequest = request;
        pressed.Waiting = true;
        Lock();
        this.Send(request, onFailed: FailIfPending, waitMode: 0);
        if (pressed == hit)
        {
            UntilDestroyed.After(MaxWaitSeconds, () => queue.Add(FailIfPending));
        }

        void FailIfPending()
        {
            if (pendingRequest == request) // otherwise the server has reacted, and the player may have sent a newer request
            {
                onFailed();
            }
        }
    }

    /// <summary>Ignores clicks until <see cref="Unlock"/> is called.</summary>
    public void Lock() => Node.InputLocked = true;

    /// <param name="canStay">Whether the player has enough points to stop. Otherwise that button is greyed out.</param>
    public void Unlock(bool canStay)
    {
        pendingRequest = null;
        hit.Waiting = false;
        stay.Waiting = false;
        stay.LooksDisabled = !canStay;
        Node.InputLocked = false;
    }

    /// <summary>Called when a drawn card is visible. A player who has kept clicking until then does not want another card.</summary>
    public void PreventAccidentalHit() => Host.Input.BlockPresses(hit.Node, seconds: 0.4);
}

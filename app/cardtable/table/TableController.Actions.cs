namespace Korval.CardTable;

/// <summary>Sends the player's actions and blocks their buttons meanwhile.</summary>
public abstract partial class TableController
{
    private readonly HashSet<Button> waitingButtons = [];

    /// <summary>
    /// Sends an action that all players will see as an event. The server may not reply, so the buttons wait for the reply,
    /// <see cref="ReleaseButtons"/> or the next state, whichever comes first.
    /// </summary>
    /// <param name="request">These buttons must not send any other request.</param>
    /// <param name="onRefused">Not called if the next match has begun meanwhile.</param>
    /// <param name="pressed">All buttons that trigger this action.</param>
    protected void SendAction(OutgoingRequest request, Action? onRefused, params Button[] pressed)
    {
        int matchNumber = matchCount;
        waitingButtons.UnionWith(pressed);
        SetWaiting(true);
        this.Send(request, _ => SetWaiting(false), onFailed: () =>
        {
            SetWaiting(false);
            if (matchNumber == matchCount)
            {
                onRefused?.Invoke();
            }
        }, waitMode: 0);

        void SetWaiting(bool isWaiting) => Array.ForEach(pressed, button => button.Waiting = isWaiting);
    }

    /// <summary>Enables the buttons again, because the result of the player's action is visible.</summary>
    protected void ReleaseButtons()
    {
        foreach (Button button in waitingButtons)
        {
            button.Waiting = false;
        }

        waitingButtons.Clear();
    }
}

namespace Korval.CardTable;

/// <summary>Sends the player's actions. The buttons for an action are disabled until the server has reacted.</summary>
public sealed class ActionSender(Match match) : Component
{
    private readonly HashSet<Button> waitingButtons = [];

    /// <summary>Sends an action and disables its buttons until the server replies, the action is shown or the next state begins.</summary>
    /// <param name="onRefused">Called if the action is refused, unless the next match has begun meanwhile.</param>
    /// <param name="buttons">All buttons that send this action. None of them may send a different action.</param>
    public void SendAction(OutgoingRequest request, Action? onRefused, params Button[] buttons)
    {
        int matchNumber = match.Number;
        waitingButtons.UnionWith(buttons);
        SetWaiting(true);
        this.Send(request, _ => SetWaiting(false), onFailed: () =>
        {
            SetWaiting(false);
            if (matchNumber == match.Number)
            {
                onRefused?.Invoke();
            }
        }, waitMode: 0);

        void SetWaiting(bool isWaiting) => Array.ForEach(buttons, button => button.Waiting = isWaiting);
    }

    /// <summary>Enables the buttons that wait for a reply. Called when the action is shown or the next state begins.</summary>
    public void EnableButtons()
    {
        foreach (Button button in waitingButtons)
        {
            button.Waiting = false;
        }

        waitingButtons.Clear();
    }
}

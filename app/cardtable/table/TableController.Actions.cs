namespace Korval.CardTable;

/// <summary>What the player does on his turn.</summary>
public abstract partial class TableController
{
    private readonly HashSet<Button> waitingButtons = [];

    /// <summary>
    /// Asks for what all will see when it happens. The server may leave out its answer: the buttons wait for that, for
    /// <see cref="ReleaseButtons"/> or for the next state, whichever comes first. An answer that comes later ends no other act.
    /// </summary>
    /// <param name="request">The only one that these buttons send.</param>
    /// <param name="onRefused">Not called any more when the next match has begun.</param>
    /// <param name="pressed">All buttons that stand for the act.</param>
    protected void SendAction(OutgoingRequest request, Action? onRefused, params Button[] pressed)
    {
        int match = matchCount;
        waitingButtons.UnionWith(pressed);
        SetWaiting(true);
        this.Send(request, _ => SetWaiting(false), onFailed: () =>
        {
            SetWaiting(false);
            if (match == matchCount)
            {
                onRefused?.Invoke();
            }
        }, waitMode: 0);

        void SetWaiting(bool isWaiting) => Array.ForEach(pressed, button => button.Waiting = isWaiting);
    }

    /// <summary>What the player has asked for is seen: he can press again.</summary>
    protected void ReleaseButtons()
    {
        foreach (Button button in waitingButtons)
        {
            button.Waiting = false;
        }

        waitingButtons.Clear();
    }
}

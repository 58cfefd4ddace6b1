namespace Korval.CardTable;

/// <summary>What the player does on his turn.</summary>
public abstract partial class TableController
{
    private readonly HashSet<Button> acting = [];

    /// <summary>
    /// Asks for what all will see when it happens. The server may leave out its answer: the buttons wait for that, for
    /// <see cref="EndActs"/> or for the next state, whichever comes first. An answer that comes later ends no other act.
    /// </summary>
    /// <param name="request">The only one that these buttons send.</param>
    /// <param name="refused">Not called any more when the next match has begun.</param>
    /// <param name="pressed">All buttons that stand for the act.</param>
    protected void Act(OutgoingRequest request, Action? refused, params Button[] pressed)
    {
        int match = matches;
        acting.UnionWith(pressed);
        SetWaiting(true);
        this.Send(request, _ => SetWaiting(false), lost: () =>
        {
            SetWaiting(false);
            if (match == matches)
            {
                refused?.Invoke();
            }
        }, waitMode: 0);

        void SetWaiting(bool waits) => Array.ForEach(pressed, button => button.Waiting = waits);
    }

    /// <summary>What the player has asked for is seen: he can press again.</summary>
    protected void EndActs()
    {
        foreach (Button button in acting)
        {
            button.Waiting = false;
        }

        acting.Clear();
    }
}

namespace Korval.CardTable;

/// <summary>What the player does on his turn.</summary>
public abstract partial class TableController
{
    private readonly HashSet<Button> acting = [];

    /// <summary>
    /// Asks for what all will see when it happens. The server may leave out its answer: the buttons wait for that, for
    /// <see cref="EndActs"/> or for the next state, whichever comes first.
    /// </summary>
    protected void Act(OutgoingRequest request, Action? refused, params IEnumerable<Button> pressed)
    {
        acting.UnionWith(pressed);
        foreach (Button button in acting)
        {
            button.Waiting = true;
        }

        this.Send(request, _ => EndActs(), lost: () =>
        {
            EndActs();
            refused?.Invoke();
        }, waitMode: 0);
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

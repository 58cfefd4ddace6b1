namespace Korval.CardTable;

/// <summary>Shows a button or panel only in certain states of the table. If no states are given, the node is shown in all states.</summary>
public sealed class VisibleInStates(params string[] states) : Component
{
    /// <summary>
    /// An additional condition of the game. It is evaluated when the state, the seats or the owner change, and when the game calls
    /// <see cref="TableController.ShowActions"/>.
    /// </summary>
    public Func<bool>? Condition { get; init; }

    /// <summary>Whether the node is restricted to certain states, and this is one of them.</summary>
    public bool IsForState(string state) => states.Contains(state);

    /// <summary>Shows or hides the node for a state. For a spectator, the state is empty and the node is hidden.</summary>
    public void ApplyState(string state)
    {
        bool isVisible = state.Length > 0 && (states.Length == 0 || IsForState(state)) && Condition?.Invoke() != false;
        if (isVisible && !Node.Active)
        {
            Node.Scale = new(0.85f);
            Node.ScaleTo(1, 0.18).With(Ease.BackOut);
        }

        Node.Active = isVisible;
    }
}

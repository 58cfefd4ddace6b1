namespace Korval.CardTable;

/// <summary>A button or a panel that is there in some states of the table; without any named, in all of them.</summary>
public sealed class VisibleInStates(params string[] states) : Component
{
    /// <summary>What the game demands besides. The table asks again when state, seats or owner change, or the game says so.</summary>
    public Func<bool>? Condition { get; init; }

    /// <summary>It belongs to this state among others, not to all.</summary>
    public bool ListsState(string state) => states.Contains(state);

    /// <summary>An empty state is that of a watcher, to whom nothing is offered.</summary>
    public void ApplyState(string state)
    {
        bool shown = state.Length > 0 && (states.Length == 0 || ListsState(state)) && Condition?.Invoke() != false;
        if (shown && !Node.Active)
        {
            Node.Scale = new(0.85f);
            Node.ScaleTo(1, 0.18).With(Ease.BackOut);
        }

        Node.Active = shown;
    }
}

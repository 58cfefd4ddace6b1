namespace Korval.CardTable;

/// <summary>What the player may do. The server tells a state when he enters it, and it holds until another one is told.</summary>
public abstract partial class TableController
{
    private Dictionary<int, TableState> states = [];
    private TableState? receivedState;
    private bool isOver; // what he could do: the told state waits for his next turn
    private bool isStateEarly; // it was told before the turn to which it belongs

    public TableState? CurrentState => isOver ? states.GetValueOrDefault(0) : receivedState;

    /// <summary>The state with which the server lets a match begin.</summary>
    protected int FirstStateId { get; private set; }

    private void onEnterState(IncomingMessage message) => EnterState(message.ReadByte());

    /// <summary>The server tells it, or the game knows it: 0 waits for the next match.</summary>
    protected void EnterState(int id)
    {
        if (states.TryGetValue(id, out TableState? state))
        {
            (receivedState, isOver, isStateEarly) = (state, false, !HasOwnClock);
            if (HasActions(state) && newcomerSlots.Remove(MySlot))
            {
                ShowSeats(); // he may play in this match after all
            }

            ShowCurrentState();
        }
    }

    // The player can do nothing any more until his next turn, whether the server says so or not.
    private void EndState()
    {
        (isOver, isStateEarly) = (true, false);
        ShowCurrentState();
    }

    // Where one acts after the other his time is over when somebody else's runs.
    private void EndStateOfPastTurn()
    {
        if (kind.HasOneActionPerTurn && SlotOnTurn >= 0 && SlotOnTurn != MySlot && CurrentState is { } state && HasActions(state))
        {
            EndState();
        }
    }

    // The player's clock begins. What he could do on his last turn he can do again: it need not be told twice.
    private void ResumeState()
    {
        isOver = false;
        if (!isStateEarly && receivedState != null && HasActions(receivedState))
        {
            ShowCurrentState();
        }

        isStateEarly = false;
    }

    private void ShowCurrentState()
    {
        if (CurrentState is not { } state)
        {
            return;
        }

        ReleaseButtons();
        ShowActions();
        ShowState(state);
        if (!Seating.IsWatching)
        {
            OnStateEntered(state);
        }
    }

    /// <summary>The player has something to do in it.</summary>
    protected virtual bool HasActions(TableState state) => Node.FindAll<VisibleInStates>(includeHidden: true).Any(part => part.ListsState(state.name));

    /// <summary>
    /// Offers what the player may do now; for a game that calls it when its own conditions (<see cref="VisibleInStates.Condition"/>) have
    /// changed. Who only watches has nothing to do.
    /// </summary>
    protected void ShowActions()
    {
        UpdateWatchingNotice(); // never beside what he may press
        string state = Seating.IsWatching ? "" : CurrentState?.name ?? "";
        foreach (VisibleInStates part in Node.FindAll<VisibleInStates>(includeHidden: true).ToArray())
        {
            part.ApplyState(state);
        }
    }

    /// <summary>What is to be seen of a state, by watchers too.</summary>
    protected virtual void ShowState(TableState state) { }

    /// <summary>The player finds himself in a state of the table.</summary>
    protected virtual void OnStateEntered(TableState state) { }
}

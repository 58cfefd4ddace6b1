namespace Korval.CardTable;

/// <summary>What the player may do. The server tells a state when he enters it, and it holds until another one is told.</summary>
public abstract partial class TableController
{
    private Dictionary<int, TableState> states = [];
    private TableState? toldState;
    private bool isOver; // what he could do: the told state waits for his next turn
    private bool isEarly; // it was told before the turn to which it belongs

    public TableState? CurrentState => isOver ? states.GetValueOrDefault(0) : toldState;

    /// <summary>The state with which the server lets a match begin.</summary>
    protected int FirstState { get; private set; }

    private void onEnterState(IncomingMessage message) => EnterState(message.ReadByte());

    /// <summary>The server tells it, or the game knows it: 0 waits for the next match.</summary>
    protected void EnterState(int id)
    {
        if (states.TryGetValue(id, out TableState? state))
        {
            (toldState, isOver, isEarly) = (state, false, !HasOwnClock);
            if (HasActs(state) && newcomers.Remove(MySlot))
            {
                ShowSeats(); // he may play in this match after all
            }

            ShowCurrentState();
        }
    }

    // The player can do nothing any more until his next turn, whether the server says so or not.
    private void EndState()
    {
        (isOver, isEarly) = (true, false);
        ShowCurrentState();
    }

    // Where one acts after the other his time is over when somebody else's runs.
    private void EndOldState()
    {
        if (kind.HasOneActATurn && SlotOnTurn >= 0 && SlotOnTurn != MySlot && CurrentState is { } state && HasActs(state))
        {
            EndState();
        }
    }

    // The player's clock begins. What he could do on his last turn he can do again: it need not be told twice.
    private void ResumeState()
    {
        isOver = false;
        if (!isEarly && toldState != null && HasActs(toldState))
        {
            ShowCurrentState();
        }

        isEarly = false;
    }

    private void ShowCurrentState()
    {
        if (CurrentState is not { } state)
        {
            return;
        }

        EndActs();
        ShowActs();
        ShowState(state);
        if (!Seating.Watching)
        {
            StateEntered(state);
        }
    }

    /// <summary>The player has something to do in it.</summary>
    protected virtual bool HasActs(TableState state) => Node.All<ShownIn>(hiddenToo: true).Any(part => part.Names(state.name));

    /// <summary>
    /// Offers what the player may do now; for a game that calls it when its own conditions (<see cref="ShownIn.When"/>) have
    /// changed. Who only watches has nothing to do.
    /// </summary>
    protected void ShowActs()
    {
        ShowWatching(); // never beside what he may press
        string state = Seating.Watching ? "" : CurrentState?.name ?? "";
        foreach (ShownIn part in Node.All<ShownIn>(hiddenToo: true).ToArray())
        {
            part.Enter(state);
        }
    }

    /// <summary>What is to be seen of a state, by watchers too.</summary>
    protected virtual void ShowState(TableState state) { }

    /// <summary>The player finds himself in a state of the table.</summary>
    protected virtual void StateEntered(TableState state) { }
}

namespace Korval.CardTable;

/// <summary>
/// The states of the table. They define what the player can do. Each state applies until the server sends the next one.
/// </summary>
public abstract partial class TableController
{
    private Dictionary<int, TableState> states = [];
    private TableState? receivedState;
    private bool isStateOver; // true after the player has acted: the state that the server has sent applies again on their next turn
    private bool hasStateArrivedBeforeTurn;

    public TableState? CurrentState => isStateOver ? states.GetValueOrDefault(0) : receivedState;

    /// <summary>The id of the state in which the server starts each match.</summary>
    protected int FirstStateId { get; private set; }

    private void onEnterState(IncomingMessage message) => EnterState(message.ReadByte());

    /// <summary>
    /// Enters a state that the server has sent, or that follows from another event. In state 0, the player waits for the next
    /// match.
    /// </summary>
    protected void EnterState(int id)
    {
        if (states.TryGetValue(id, out TableState? state))
        {
            receivedState = state;
            isStateOver = false;
            hasStateArrivedBeforeTurn = !HasOwnClock;
            if (HasActions(state) && newcomerSlots.Remove(MySlot))
            {
                ShowSeats(); // the server lets the player join this match after all
            }

            ShowCurrentState();
        }
    }

    // The player cannot act until their next turn, even if the server does not send a new state.
    private void EndState()
    {
        isStateOver = true;
        hasStateArrivedBeforeTurn = false;
        ShowCurrentState();
    }

    // In games with one action per turn, the player can no longer act once another player's clock is running.
    private void EndStateAfterOwnTurn()
    {
        bool isOtherPlayersTurn = CurrentTurnSlot >= 0 && CurrentTurnSlot != MySlot;
        if (kind.HasOneActionPerTurn && isOtherPlayersTurn && CurrentState is { } state && HasActions(state))
        {
            EndState();
        }
    }

    // Called when the player's clock starts. The server does not repeat a state, so the last one applies again.
    private void ResumeState()
    {
        isStateOver = false;
        if (!hasStateArrivedBeforeTurn && receivedState != null && HasActions(receivedState))
        {
            ShowCurrentState();
        }

        hasStateArrivedBeforeTurn = false;
    }

    private void ShowCurrentState()
    {
        if (CurrentState is not { } state)
        {
            return;
        }

        EnableWaitingButtons();
        ShowActions();
        ShowState(state);
        if (!Seating.IsWatching)
        {
            OnStateEntered(state);
        }
    }

    /// <summary>Whether the player has something to do in a state.</summary>
    protected virtual bool HasActions(TableState state) =>
        Node.FindAll<VisibleInStates>(includeHidden: true).Any(part => part.IsForState(state.name));

    /// <summary>
    /// Shows the buttons and panels for the player's current actions. A spectator sees none of them. A game calls this method when
    /// one of its own conditions (<see cref="VisibleInStates.Condition"/>) has changed.
    /// </summary>
    protected void ShowActions()
    {
        UpdateWatchingNotice(); // the notice must not appear together with the buttons
        string state = Seating.IsWatching ? "" : CurrentState?.name ?? "";
        foreach (VisibleInStates part in Node.FindAll<VisibleInStates>(includeHidden: true).ToArray())
        {
            part.ApplyState(state);
        }
    }

    /// <summary>Shows a new state at the table. Also called for spectators.</summary>
    protected virtual void ShowState(TableState state) { }

    /// <summary>Called when a seated player has entered a state.</summary>
    protected virtual void OnStateEntered(TableState state) { }
}

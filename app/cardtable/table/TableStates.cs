namespace Korval.CardTable;

/// <summary>
/// The states of a table, which define what the player can do. A state applies until the server sends the next one, but the server does
/// not repeat it: a player who has acted has nothing to do until their next turn, and then the same state applies again.
/// </summary>
internal sealed class TableStates
{
    private enum Validity
    {
        Valid,
        ReceivedBeforeTurn, // the server can send the state shortly before the turn to which it belongs
        Over, // the player has acted
    }

    private IReadOnlyDictionary<int, TableState> statesById = new Dictionary<int, TableState>();
    private TableState? receivedState;
    private Validity validity;

    public bool AreLoaded => statesById.Count > 0;

    /// <summary>The id of the state in which the server starts each match.</summary>
    public int FirstId { get; private set; }

    /// <summary>The current state; null until the server has sent one.</summary>
    public TableState? Current => validity == Validity.Over ? statesById.GetValueOrDefault(0) : receivedState;

    public void Load(TableSnapshot table)
    {
        statesById = table.States;
        FirstId = table.FirstStateId;
    }

    /// <summary>Enters a state that the server has sent. Returns false if the table has no such state.</summary>
    /// <param name="isOwnTurn">Whether the player's clock is running.</param>
    public bool Enter(int id, bool isOwnTurn)
    {
        if (!statesById.TryGetValue(id, out TableState? state))
        {
            return false;
        }

        receivedState = state;
        validity = isOwnTurn ? Validity.Valid : Validity.ReceivedBeforeTurn;
        return true;
    }

    /// <summary>Called when the player cannot act until their next turn.</summary>
    public void End() => validity = Validity.Over;

    /// <summary>Called when the player's turn begins. Returns whether the last state applies again and has to be shown once more.</summary>
    public bool Resume()
    {
        bool isRepeated = validity != Validity.ReceivedBeforeTurn;
        validity = Validity.Valid;
        return isRepeated && receivedState != null;
    }
}

namespace Korval.Practice;

/// <summary>A player's seat at a card table.</summary>
public sealed class Seat(int slot, Account player, bool isBot)
{
    private TableState state = TableState.Waiting;

    public int Slot { get; } = slot;
    public Account Player { get; } = player;
    public bool IsBot { get; } = isBot;

    // ---- connection

    /// <summary>The player's connection; null for a bot and for a player who has left or lost the connection.</summary>
    public Session? Session { get; private set; }

    /// <summary>Whether the player lost the connection instead of leaving. They may come back to the match.</summary>
    internal bool IsDisconnected { get; private set; }

    /// <summary>Whether a person has left or lost the connection during a match.</summary>
    public bool IsAbsent => !IsBot && Session == null;

    internal void Connect(Session session)
    {
        Session = session;
        IsDisconnected = false;
    }

    internal void Disconnect(bool isConnectionLost)
    {
        Session = null;
        IsDisconnected = isConnectionLost;
    }

    // ---- the match

    internal PlayerActivity Activity { get; } = new();

    /// <summary>
    /// Whether the server plays this hand as a bot would. True for bots, absent players and idle players. For a player who only missed
    /// this turn, the server makes the simplest move.
    /// </summary>
    public bool IsPlayedByBot => Session == null || Activity.IsIdle;

    /// <summary>Whether the player takes part in the running match. If they leave, the server plays their hand to the end.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>The name of the client's current <see cref="TableState"/>, which decides what the player can do.</summary>
    public string State => state.Name;
    internal int StateId => state.Id;

    /// <summary>The time limit of the player's turn; null if the match does not wait for this player.</summary>
    internal TurnClock? Turn { get; private set; }

    /// <summary>Whether the match waits for this player. Several players can have a turn at once, each with their own time limit.</summary>
    public bool HasTurn => Turn != null;

    internal void JoinMatch(TableState firstState)
    {
        IsPlaying = true;
        state = firstState;
    }

    /// <summary>Called if the player takes no further part in the running match.</summary>
    internal void SitOut() => IsPlaying = false;

    internal void EndMatch()
    {
        SitOut();
        EndTurn();
        state = TableState.Waiting;
    }

    internal void EnterState(TableState newState)
    {
        state = newState;
        Session?.SendEvent("ENTER_STATE", message => message.WriteByte(newState.Id));
    }

    internal void StartTurn(TurnClock clock)
    {
        EndTurn();
        Turn = clock;
    }

    internal void EndTurn()
    {
        Turn?.Stop();
        Turn = null;
    }

    // ---- Gold

    /// <summary>Gold from the latest match that is already in the player's balance but not yet shown at the table.</summary>
    internal long PendingGold { get; private set; }

    /// <summary>The player's balance as the table shows it.</summary>
    public long Gold => Player.Gold - PendingGold;

    /// <summary>Hides a payment until <see cref="ShowBalance"/> is called.</summary>
    internal void HidePayment(long gold) => PendingGold = gold;

    internal void ShowBalance() => PendingGold = 0;
}

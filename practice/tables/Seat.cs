namespace Korval.Practice;

/// <summary>A player's seat at a card table.</summary>
public sealed class Seat(int slot, Account player, bool isBot)
{
    public int Slot { get; } = slot;
    public Account Player { get; } = player;
    public bool IsBot { get; } = isBot;

    /// <summary>Gold from the latest match that is already in the player's balance but not yet shown at the table.</summary>
    internal long PendingGold { get; set; }

    /// <summary>The player's balance as the table shows it.</summary>
    public long Gold => Player.Gold - PendingGold;

    /// <summary>The player's connection; null for a bot and for a player who has left or lost the connection.</summary>
    public Session? Session { get; internal set; }

    /// <summary>Whether the player takes part in the running match. If they leave, the server plays their hand to the end.</summary>
    public bool IsPlaying { get; set; }

    /// <summary>The name of the client's current <see cref="TableState"/>, which decides what the player can do.</summary>
    public string State { get; internal set; } = TableState.Waiting.Name;

    /// <summary>Whether the match waits for this player. Several players can have a turn at once, each with their own time limit.</summary>
    public bool HasTurn { get; internal set; }

    /// <summary>When the time for the current turn is up.</summary>
    internal double TurnEndTime { get; set; }

    /// <summary>
    /// When the server stops waiting for the player's move. Earlier than <see cref="TurnEndTime"/> if the player is idle or
    /// has left.
    /// </summary>
    internal double WaitEndTime { get; set; }
    internal Clock.Timer? MoveTimer { get; set; }

    /// <summary>Whether a person has left or lost the connection during a match.</summary>
    public bool IsAbsent => !IsBot && Session == null;

    /// <summary>Whether the player lost the connection instead of leaving. They may come back to the match.</summary>
    internal bool IsDisconnected { get; set; }

    /// <summary>Whether the player made a move in the latest match. Also true for a player who has just created the table.</summary>
    internal bool HasActed { get; set; }

    /// <summary>Whether the player let the latest turn run out. Also true if the client made a move by itself just before the end.</summary>
    internal bool HasTimedOut { get; set; }

    /// <summary>How many turns in a row the player has missed. Updated when the player's next turn begins.</summary>
    internal int MissedTurns { get; set; }

    /// <summary>Whether the player missed a turn in the latest match while they could still lose Gold.</summary>
    internal bool HasTimedOutWithGoldAtRisk { get; set; }

    /// <summary>The number of matches in a row in which the player missed turns and made no move.</summary>
    internal int IdleMatches { get; set; }
}

/// <summary>A state of a player at the table. The client uses its name to decide which buttons are shown.</summary>
/// <param name="Id">Each game numbers its own states from 2 on; 0 and 1 are the states below, which all clients know.</param>
/// <param name="SingleCardFlag">1 if the player's action in this state takes one card instead of a list.</param>
public sealed record TableState(int Id, string Name, int SingleCardFlag = 0)
{
    public static TableState Waiting { get; } = new(0, "waitStart", 1);
    public static TableState Watching { get; } = new(1, "viewTable", 1);
}

namespace Korval.Practice;

/// <summary>
/// Records whether a player acts or lets the time run out. An idle player gets less time, and after several idle matches they lose their
/// seat.
/// </summary>
internal sealed class PlayerActivity
{
    private const int MissedTurnsUntilIdle = 2, MaxIdleMatches = 3;

    private int missedTurns; // in a row; updated when the player's next turn begins
    private int idleMatches; // in a row
    private bool hasTimedOutWithGoldAtRisk; // in the latest match

    /// <summary>Whether the player made a move in the latest match. Also true for a player who has just created the table.</summary>
    public bool HasActed { get; private set; }

    /// <summary>Whether the player let the latest turn run out. Also true if the client made a move by itself just before the end.</summary>
    public bool HasTimedOut { get; private set; }

    public bool IsIdle => missedTurns >= MissedTurnsUntilIdle;

    /// <summary>Whether the player missed turns and made no move in several matches in a row.</summary>
    public bool HasIdledTooLong => idleMatches >= MaxIdleMatches;

    public void BeginMatch()
    {
        HasActed = false;
        hasTimedOutWithGoldAtRisk = false;
    }

    /// <summary>Called when a new turn begins. The previous turn counts as missed if its last step timed out.</summary>
    public void BeginTurn()
    {
        missedTurns += HasTimedOut ? 1 : 0;
        HasTimedOut = false;
    }

    /// <summary>Whether the player must be told that their turn is shorter. Players without Gold at risk are told only once.</summary>
    public bool NeedsWarning(bool isGoldAtRisk) => IsIdle && (isGoldAtRisk || missedTurns == MissedTurnsUntilIdle);

    public void RecordMove() => HasActed |= !HasTimedOut;

    /// <summary>Records that the player is present. Turns that they missed before no longer count.</summary>
    public void RecordPresence()
    {
        missedTurns = 0;
        idleMatches = 0;
        HasTimedOut = false;
    }

    /// <summary>Called when a turn or a step of it runs out. Only players who are connected have missed it.</summary>
    public void RecordTimeout(bool isConnected, bool isGoldAtRisk)
    {
        HasTimedOut = isConnected;
        hasTimedOutWithGoldAtRisk |= isConnected && isGoldAtRisk;
    }

    public void EndMatch() => idleMatches += hasTimedOutWithGoldAtRisk && !HasActed ? 1 : 0;
}

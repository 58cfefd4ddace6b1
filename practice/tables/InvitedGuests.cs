namespace Korval.Practice;

/// <summary>The people who have been invited to a table. The next match waits for them, but not for long.</summary>
/// <param name="onWaitOver">Called when the table stops waiting. Players who decline send no message, so the time is limited.</param>
internal sealed class InvitedGuests(Timers timers, Action onWaitOver)
{
    private readonly HashSet<Account> guests = [];

    /// <summary>
    /// Players who have been invited before. No match waits for them again; otherwise, repeated invitations could delay every match.
    /// </summary>
    private readonly HashSet<Account> previousGuests = [];

    /// <summary>Runs since the first invitation. Further invitations do not extend the time.</summary>
    private Clock.Timer? waitTimer;

    public bool AreExpected => waitTimer is { IsDone: false } && guests.Count > 0;

    /// <summary>Returns false if this player has been invited before.</summary>
    public bool TryAdd(Account guest)
    {
        const double MaxWaitSeconds = 20;
        if (!previousGuests.Add(guest))
        {
            return false;
        }

        guests.Add(guest);
        waitTimer ??= timers.After(MaxWaitSeconds, onWaitOver);
        return true;
    }

    public void Remove(Account guest) => guests.Remove(guest);

    /// <summary>Called when a match begins.</summary>
    public void Clear()
    {
        guests.Clear();
        waitTimer = null;
    }
}

namespace Korval.Practice;

/// <summary>Finds players for free seats: bots, and invited people for whom the next match waits a little.</summary>
public abstract partial class CardTable
{
    private Clock.Timer? nextBotTimer;

    /// <summary>
    /// Runs for a few seconds after a player has created the table. Meanwhile, bots leave the last seat free, so that the creator can
    /// invite a friend.
    /// </summary>
    private readonly Clock.Timer? inviteTimer;
    private const double InviteSeconds = 8;

    private bool IsLastSeatReserved => inviteTimer is { IsDone: false } && Seats.Count() == SeatCount - 1;

    /// <summary>Bots that left recently. They do not return soon, because each bot gets new Gold when it sits down.</summary>
    private readonly List<Account> recentBots = [];
    private const int MaxRecentBots = 20;

    /// <summary>What a player typically risks in a match. Decides how much Gold a bot brings to the table.</summary>
    protected virtual int UsualStake => Settings.Bet;

    private void SeatBot() => JoinRunningMatch(TakeSeat(Server.Bots.Acquire(UsualStake, excluded: recentBots), isBot: true));

    /// <summary>Seats bots at a new table before its first player arrives.</summary>
    internal void SeatInitialBots()
    {
        for (int count = Random.Next(1, SeatCount); count > 0; count--)
        {
            SeatBot();
        }
    }

    private bool CanSeatBot => HasFreeSeat && !IsWaitingForGuests && !IsLastSeatReserved;

    /// <summary>If a seat is free, lets a bot sit down after a few seconds, unless a match has begun by then.</summary>
    private void ScheduleBot()
    {
        if (nextBotTimer is not { IsDone: false } && HasFreeSeat)
        {
            nextBotTimer = tableTimers.After(1 + 4 * Random.NextDouble(), () =>
            {
                if (phase != Phase.Match && CanSeatBot)
                {
                    SeatBot();
                    PrepareNextMatch();
                }
            });
        }
    }

    /// <summary>Called when a player invites a bot. Bots can then take the last seat, too.</summary>
    internal void InviteBot()
    {
        inviteTimer?.Stop();
        ScheduleBot();
    }

    // Replaces one bot by another if the table is full.
    private void ReplaceBot()
    {
        if (!HasFreeSeat && Seats.LastOrDefault(seat => seat.IsBot && (phase != Phase.Match || seat != Owner)) is { } bot)
        {
            Vacate(bot, isAnnounced: false);
            SeatBot();
        }
    }

    /// <summary>Seats a bot just after a match has begun. Only happens in tests.</summary>
    protected void SeatLateBot()
    {
        if (Server.Options.UsesUnusualTableBehaviour)
        {
            Action sitDown = CanSeatBot ? SeatBot : ReplaceBot;
            sitDown();
        }
    }

    // ---- invited people

    private readonly HashSet<Account> invitedPlayers = [];

    /// <summary>
    /// Players for whom a match has already waited. No match waits for them again; otherwise, repeated invitations could delay every
    /// match.
    /// </summary>
    private readonly HashSet<Account> alreadyAwaitedGuests = [];

    /// <summary>Started by the first invitation after the start of a match. Further invitations do not extend the time.</summary>
    private Clock.Timer? guestTimeout;

    private bool IsWaitingForGuests => guestTimeout is { IsDone: false } && invitedPlayers.Count > 0 && CanSeatPlayer;

    /// <summary>Delays the next match for an invited player. Players who decline send no message, so a timer limits the delay.</summary>
    internal void WaitForGuest(Account guest, Account host)
    {
        const double MaxWaitSeconds = 20;
        kickedPlayers.Remove((host, guest));
        if (alreadyAwaitedGuests.Add(guest))
        {
            invitedPlayers.Add(guest);
            guestTimeout ??= tableTimers.After(MaxWaitSeconds, PrepareNextMatch);
            PrepareNextMatch();
        }
    }

    private void ForgetGuests()
    {
        invitedPlayers.Clear();
        guestTimeout = null;
    }
}

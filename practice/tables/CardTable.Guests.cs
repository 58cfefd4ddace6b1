namespace Korval.Practice;

/// <summary>Fills free seats with bots, and delays the next match for invited players.</summary>
public abstract partial class CardTable
{
    private Clock.Timer? botArrivalTimer;

    /// <summary>
    /// Runs for a few seconds after a player has created the table. Meanwhile, bots leave the last seat free, so that the creator can
    /// invite a friend.
    /// </summary>
    private readonly Clock.Timer? lastSeatReservationTimer;
    private const double ReserveLastSeatSeconds = 8;

    private bool IsLastSeatReserved => lastSeatReservationTimer is { IsDone: false } && Seats.Count() == SeatCount - 1;

    /// <summary>Bots that left recently. They must not return soon: a bot that has lost all its Gold would come back with new Gold.</summary>
    private readonly List<Account> recentlyLeftBots = [];
    private const int MaxRecentlyLeftBots = 20;

    /// <summary>The Gold that a player typically risks in a match. Bots bring Gold in proportion to this amount.</summary>
    protected virtual int UsualStake => Settings.Bet;

    private void AddBot() => JoinRunningMatch(TakeSeat(Server.Bots.Acquire(UsualStake, excludedBots: recentlyLeftBots), isBot: true));

    /// <summary>Seats bots at a new table before its first player arrives.</summary>
    internal void AddInitialBots()
    {
        for (int count = Random.Next(1, SeatCount); count > 0; count--)
        {
            AddBot();
        }
    }

    private bool CanAddBot => HasFreeSeat && !IsWaitingForGuests && !IsLastSeatReserved;

    /// <summary>If a seat is free, lets a bot sit down after a few seconds, unless a match has begun by then.</summary>
    private void ScheduleBotArrival()
    {
        if (botArrivalTimer is not { IsDone: false } && HasFreeSeat)
        {
            botArrivalTimer = tableTimers.After(1 + 4 * Random.NextDouble(), () =>
            {
                if (phase != Phase.Match && CanAddBot)
                {
                    AddBot();
                    PrepareNextMatch();
                }
            });
        }
    }

    /// <summary>
    /// Called when a player invites a bot. Bots can then also take the last free seat, which a new table first keeps for a friend.
    /// </summary>
    internal void OnBotInvited()
    {
        lastSeatReservationTimer?.Stop();
        ScheduleBotArrival();
    }

    // Replaces one bot by another if the table is full.
    private void ReplaceBot()
    {
        if (!HasFreeSeat && Seats.LastOrDefault(seat => seat.IsBot && (phase != Phase.Match || seat != Owner)) is { } bot)
        {
            Vacate(bot, isAnnounced: false);
            AddBot();
        }
    }

    /// <summary>Seats a bot just after a match has begun. Only happens in tests.</summary>
    protected void AddBotDuringMatch()
    {
        if (Server.Options.UsesUnusualTableBehaviour)
        {
            Action sitDown = CanAddBot ? AddBot : ReplaceBot;
            sitDown();
        }
    }

    // ---- invited people

    private readonly HashSet<Account> invitedPlayers = [];

    /// <summary>
    /// Players for whom a match has already waited. No match waits for them again; otherwise, repeated invitations could delay every
    /// match.
    /// </summary>
    private readonly HashSet<Account> previouslyAwaitedGuests = [];

    /// <summary>Limits how long the next match waits for invited players. Further invitations do not extend the time.</summary>
    private Clock.Timer? guestWaitTimer;

    private bool IsWaitingForGuests => guestWaitTimer is { IsDone: false } && invitedPlayers.Count > 0 && HasSeatForPlayer;

    /// <summary>Delays the next match for an invited player. Players who decline send no message, so a timer limits the delay.</summary>
    internal void WaitForGuest(Account guest, Account host)
    {
        const double MaxWaitSeconds = 20;
        kickedPlayers.Remove((host, guest));
        if (previouslyAwaitedGuests.Add(guest))
        {
            invitedPlayers.Add(guest);
            guestWaitTimer ??= tableTimers.After(MaxWaitSeconds, PrepareNextMatch);
            PrepareNextMatch();
        }
    }

    private void ClearInvitedPlayers()
    {
        invitedPlayers.Clear();
        guestWaitTimer = null;
    }
}

namespace Korval.Practice;

/// <summary>Who is on his way to the table: bots for its free seats, and people who have been asked, for whom the next match waits a little.</summary>
public abstract partial class CardTable
{
    private Clock.Timer? nextBotTimer;

    /// <summary>Who founds a table may want a friend there: until he can have asked him, bots leave the last seat free.</summary>
    private readonly Clock.Timer? inviteTimer;
    private const double InviteSeconds = 8;

    private bool IsLastSeatReserved => inviteTimer is { IsDone: false } && Seats.Count() == SeatCount - 1;

    /// <summary>Bots who have left lately: nobody loses all here and is back at once with millions.</summary>
    private readonly List<Account> recentBots = [];
    private const int MaxRecentBots = 20;

    /// <summary>What a player puts at risk in a match; bots come with a purse that suits it.</summary>
    protected virtual int UsualStake => Settings.Bet;

    private void SeatBot() => JoinRunningMatch(TakeSeat(Server.Bots.Acquire(UsualStake, excluded: recentBots), isBot: true));

    /// <summary>Seats bots at a table that waits for its first player.</summary>
    internal void SeatInitialBots()
    {
        for (int count = Random.Next(1, SeatCount); count > 0; count--)
        {
            SeatBot();
        }
    }

    private bool CanSeatBot => HasFreeSeat && !IsWaitingForGuests && !IsLastSeatReserved;

    /// <summary>While a seat is free somebody is on his way; he sits down unless a match has begun meanwhile.</summary>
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

    /// <summary>Bots have been asked to come.</summary>
    internal void InviteBot()
    {
        inviteTimer?.Stop();
        ScheduleBot();
    }

    // At a full table a bot gives his seat to another one.
    private void ReplaceBot()
    {
        if (!HasFreeSeat && Seats.LastOrDefault(seat => seat.IsBot && (phase != Phase.Match || seat != Owner)) is { } bot)
        {
            Vacate(bot, isAnnounced: false);
            SeatBot();
        }
    }

    /// <summary>Where tests want it somebody sits down when the match has just begun.</summary>
    protected void SeatLateBot()
    {
        if (Server.Options.UsesUnusualTableBehaviour)
        {
            Action sitDown = CanSeatBot ? SeatBot : ReplaceBot;
            sitDown();
        }
    }

    // ---- people who have been invited

    private readonly HashSet<Account> invitedPlayers = [];

    /// <summary>Everybody is waited for once: else somebody who never comes could be invited before each match.</summary>
    private readonly HashSet<Account> alreadyAwaitedGuests = [];

    /// <summary>Runs from the first invitation after a match has begun; further ones prolong it by nothing.</summary>
    private Clock.Timer? guestTimeout;

    private bool IsWaitingForGuests => guestTimeout is { IsDone: false } && invitedPlayers.Count > 0 && CanSeatPlayer;

    /// <summary>Somebody here has invited him. Whether he declines nobody will hear.</summary>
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

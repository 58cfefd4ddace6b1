namespace Korval.Practice;

/// <summary>Who is on his way to the table: bots for its free seats, and people who have been asked, for whom the next match waits a little.</summary>
public abstract partial class CardTable
{
    private Clock.Alarm? nextBot;

    /// <summary>Who founds a table may want a friend there: until he can have asked him, bots leave the last seat free.</summary>
    private readonly Clock.Alarm? welcome;
    private const double TimeToAsk = 8;

    private bool IsLastSeatKept => welcome is { Done: false } && Seats.Count() == SeatCount - 1;

    /// <summary>Bots who have left lately: nobody loses all here and is back at once with millions.</summary>
    private readonly List<Account> gone = [];
    private const int MostGone = 20;

    /// <summary>What a player puts at risk in a match; bots come with a purse that suits it.</summary>
    protected virtual int UsualStake => Order.Bet;

    private void SeatBot() => Admit(Take(Server.Bots.Hire(UsualStake, except: gone), isBot: true));

    /// <summary>Seats bots at a table that waits for its first player.</summary>
    internal void Furnish()
    {
        for (int count = Random.Next(1, SeatCount); count > 0; count--)
        {
            SeatBot();
        }
    }

    private bool HasPlaceForBot => HasFreeSeat && !AwaitsGuests && !IsLastSeatKept;

    /// <summary>While a seat is free somebody is on his way; he sits down unless a match has begun meanwhile.</summary>
    private void ExpectBot()
    {
        if (nextBot is not { Done: false } && HasFreeSeat)
        {
            nextBot = untilClosed.After(1 + 4 * Random.NextDouble(), () =>
            {
                if (phase != Phase.Match && HasPlaceForBot)
                {
                    SeatBot();
                    Arrange();
                }
            });
        }
    }

    /// <summary>Bots have been asked to come.</summary>
    internal void CallBot()
    {
        welcome?.Stop();
        ExpectBot();
    }

    // At a full table a bot gives his seat to another one.
    private void ChangeBots()
    {
        if (!HasFreeSeat && Seats.LastOrDefault(seat => seat.IsBot && (phase != Phase.Match || seat != Owner)) is { } polite)
        {
            Vacate(polite, isTold: false);
            SeatBot();
        }
    }

    /// <summary>Where tests want it somebody sits down when the match has just begun.</summary>
    protected void SeatLate()
    {
        if (Server.Options.IsCurt)
        {
            Action sitDown = HasPlaceForBot ? SeatBot : ChangeBots;
            sitDown();
        }
    }

    // ---- people who have been invited

    private readonly HashSet<Account> invited = [];

    /// <summary>Everybody is waited for once: else somebody who never comes could be invited before each match.</summary>
    private readonly HashSet<Account> awaited = [];

    /// <summary>Runs from the first invitation after a match has begun; further ones prolong it by nothing.</summary>
    private Clock.Alarm? patience;

    private bool AwaitsGuests => patience is { Done: false } && invited.Count > 0 && HasRoom;

    /// <summary>Somebody here has invited him. Whether he declines nobody will hear.</summary>
    internal void Expect(Account guest, Account host)
    {
        const double Patience = 20;
        sentAway.Remove((host, guest));
        if (awaited.Add(guest))
        {
            invited.Add(guest);
            patience ??= untilClosed.After(Patience, Arrange);
            Arrange();
        }
    }

    private void ForgetGuests()
    {
        invited.Clear();
        patience = null;
    }
}

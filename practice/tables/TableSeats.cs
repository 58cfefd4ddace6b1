using System.Collections;
using Korval.Net;

namespace Korval.Practice;

/// <summary>The people and bots at a card table: those with a seat, in playing order, and spectators. Clients are notified of each change.</summary>
public sealed class TableSeats : IEnumerable<Seat>
{
    private readonly PracticeServer server;
    private readonly int usualStake;
    private readonly Func<Seat, Seat?> findNextOwner;
    private readonly Seat?[] seats;
    private readonly List<Session> spectators = [];

    /// <summary>Bots that left recently. They must not return soon: a bot that has lost all its Gold would come back with new Gold.</summary>
    private readonly List<Account> recentlyLeftBots = [];

    /// <param name="findNextOwner">Returns who becomes the owner when the previous one leaves.</param>
    internal TableSeats(TableSettings settings, int capacity, Func<Seat, Seat?> findNextOwner)
    {
        server = settings.Server;
        usualStake = settings.Game.UsualStakeInBets * settings.Bet;
        this.findNextOwner = findNextOwner;
        seats = new Seat?[capacity];
    }

    /// <summary>Called when somebody has sat down.</summary>
    internal event Action<Seat>? SeatTaken;

    /// <summary>The number of seats, free ones included.</summary>
    public int Capacity => seats.Length;

    public bool HasFreeSeat => seats.Contains(null);

    /// <summary>Whether another person can play here. Bots do not count, because they give up their seats for people.</summary>
    public bool HasSeatForPlayer => this.Count(seat => !seat.IsBot) + spectators.Count < Capacity;

    /// <summary>
    /// The player who can remove others from the table; in some games also the dealer. At first, this is the player who sat down first.
    /// Null if the table is empty.
    /// </summary>
    public Seat? Owner { get; private set; }

    public IReadOnlyList<Session> Spectators => spectators;

    /// <summary>The connections of all players and spectators at the table.</summary>
    public IEnumerable<Session> Sessions => this.Select(seat => seat.Session).OfType<Session>().Concat(spectators);

    public IEnumerator<Seat> GetEnumerator() => seats.OfType<Seat>().GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public Seat? Find(Account player) => this.FirstOrDefault(seat => seat.Player == player);
    public Seat? Find(Session session) => this.FirstOrDefault(seat => seat.Session == session);

    // ---- changes

    internal void AddSpectator(Session session) => spectators.Add(session);
    internal void RemoveSpectator(Session session) => spectators.Remove(session);

    /// <summary>Gives seats to spectators, as long as there are any.</summary>
    internal void SeatSpectators()
    {
        foreach (Session spectator in spectators.ToArray())
        {
            if (TrySitDown(spectator))
            {
                spectators.Remove(spectator);
            }
        }
    }

    /// <summary>Gives a player a free seat or that of a bot. Returns false if people have taken all seats.</summary>
    internal bool TrySitDown(Session session)
    {
        if (!HasFreeSeat && this.LastOrDefault(static seat => seat.IsBot) is { } bot)
        {
            Vacate(bot, isAnnounced: !server.Options.UsesUnusualTableBehaviour);
        }

        if (!HasFreeSeat)
        {
            return false;
        }

        TakeSeat(session.Player, session);
        return true;
    }

    internal void AddBot() => TakeSeat(server.Bots.Acquire(usualStake, excludedBots: recentlyLeftBots), session: null);

    private void TakeSeat(Account player, Session? session)
    {
        Seat seat = new(Array.IndexOf(seats, null), player, isBot: session == null);
        seats[seat.Slot] = seat;
        if (Owner == null)
        {
            Owner = seat;
            seat.Activity.RecordMove(); // so that the player who creates a table can be the dealer in its first match
        }

        BroadcastSeat(seat.Slot); // a player who has just joined loads the whole table instead
        if (session != null)
        {
            seat.Connect(session);
        }

        SeatTaken?.Invoke(seat);
    }

    internal void Vacate(Seat seat, bool isAnnounced = true)
    {
        const int MaxRecentlyLeftBots = 20;
        if (seats[seat.Slot] != seat)
        {
            return; // the seat was already emptied when the table closed
        }

        seats[seat.Slot] = null;
        if (seat.IsBot)
        {
            server.Bots.Release(seat.Player);
            recentlyLeftBots.AddLast(seat.Player, MaxRecentlyLeftBots);
        }

        if (isAnnounced)
        {
            BroadcastSeat(seat.Slot);
        }

        if (Owner == seat)
        {
            SetOwner(findNextOwner(seat));
        }
    }

    internal void SetOwner(Seat? seat)
    {
        Owner = seat;
        if (seat != null)
        {
            Broadcast("OWNER_CHANGED", message => message.WriteByte(seat.Slot));
        }
    }

    // ---- messages

    /// <summary>Sends an event to all players and spectators at the table.</summary>
    public void Broadcast(string command, Action<OutgoingRequest>? write)
    {
        foreach (Session session in Sessions.ToArray())
        {
            session.SendEvent(command, write);
        }
    }

    /// <summary>Sends each client its own version of an event. The seat is null for spectators.</summary>
    internal void BroadcastToEach(string command, Action<OutgoingRequest, Seat?> write)
    {
        foreach (Session session in Sessions.ToArray())
        {
            session.SendEvent(command, message => write(message, Find(session)));
        }
    }

    private void BroadcastSeat(int slot) => Broadcast("SLOT_IN_TABLE_CHANGED", message => message.WriteSeat(slot, seats[slot], Owner));

    /// <summary>Sends a player's balance to all others at the table, if the player sits here.</summary>
    internal void BroadcastBalance(Account player)
    {
        if (Find(player) is { } seat)
        {
            foreach (Session session in Sessions.Where(session => session != seat.Session))
            {
                Cashier.SendBalance(session, player, seat.Gold, seat.Slot);
            }
        }
    }
}

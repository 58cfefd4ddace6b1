using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// The base class of all card tables. It manages seats, turns, time limits and Gold; the class of each game deals the cards,
/// requests moves and decides who has won how much. This file contains joining, leaving and the players' requests.
/// </summary>
public abstract partial class CardTable
{
    private readonly Seat?[] seats;
    private readonly List<Session> spectators = [];
    private readonly Dictionary<string, Action<Seat, IncomingMessage>> commandHandlers = [];
    private readonly Timers tableTimers;

    protected CardTable(TableSettings settings, int seatCount)
    {
        Settings = settings;
        seats = new Seat?[seatCount];
        tableTimers = new(Server.Clock);
        MatchTimers = new(Server.Clock, RunSafely);
        ledger = new(Server);
        lastSeatReservationTimer = settings.Creator == null ? null : tableTimers.After(ReserveLastSeatSeconds, PrepareNextMatch);
    }

    public TableSettings Settings { get; }
    public PracticeServer Server => Settings.Server;
    public Random Random => Server.Random;
    public int SeatCount => seats.Length;

    /// <summary>The occupied seats in playing order.</summary>
    public IEnumerable<Seat> Seats => seats.OfType<Seat>();

    /// <summary>The seats that take part in the running match.</summary>
    protected IEnumerable<Seat> PlayingSeats => Seats.Where(seat => seat.IsPlaying);

    /// <summary>
    /// The player who can remove others from the table; in some games also the dealer. At first, this is the player who sat down first.
    /// Null if the table is empty.
    /// </summary>
    protected Seat? Owner { get; private set; }

    /// <summary>The connections of all players and spectators at the table.</summary>
    public IEnumerable<Session> Sessions => Seats.Select(seat => seat.Session).OfType<Session>().Concat(spectators);

    /// <summary>Whether another person can play here. Bots do not count, because they give up their seats for people.</summary>
    public bool HasSeatForPlayer => Seats.Count(seat => !seat.IsBot) + spectators.Count < SeatCount;

    /// <summary>Throws a <see cref="RefusedException"/> if the table has no seat for another player.</summary>
    /// <param name="guest">The player who wants to join. Null for a bot, which needs a free seat: bots leave only for people.</param>
    internal void RefuseIfFull(Session? guest)
    {
        if (guest == null ? !HasSeatForPlayer || !HasFreeSeat : !HasSeatForPlayer && !Sessions.Contains(guest))
        {
            throw new RefusedException("Bàn đã đủ người.");
        }
    }

    public Seat? SeatOf(Account player) => Seats.FirstOrDefault(seat => seat.Player == player);
    private Seat? SeatOf(Session session) => Seats.FirstOrDefault(seat => seat.Session == session);

    /// <summary>Whether the player was disconnected during the running match and can still lose Gold in it.</summary>
    internal bool HasUnfinishedMatch(Account player) =>
        SeatOf(player) is { IsPlaying: true, IsDisconnected: true } seat && ledger.GetMaxLoss(player) > 0 && !HasFolded(seat);

    /// <summary>Whether the player has folded and can therefore lose nothing more in this match.</summary>
    protected virtual bool HasFolded(Seat seat) => false;

    /// <summary>Returns the player's cards in the running match, or in the last one while its results are shown.</summary>
    internal Card[] HandOf(Session session) => SeatOf(session) is { } seat ? HandOf(seat) : [];

    /// <summary>Returns the player's cards. Empty in games in which players hold no cards.</summary>
    protected virtual Card[] HandOf(Seat seat) => [];

    // ---- joining

    /// <summary>
    /// Lets a player join the table. They return to their own seat if they left it during a match, or take a new seat. While a
    /// match is running, new players watch.
    /// </summary>
    internal void Join(Session session)
    {
        if (Sessions.Contains(session))
        {
            return;
        }

        invitedPlayers.Remove(session.Player);
        if (SeatOf(session.Account!) is { } ownSeat)
        {
            ownSeat.Session = session;
            ownSeat.IsDisconnected = false;
            MarkActive(ownSeat);
            RestoreTurnTime(ownSeat);
        }
        else if ((phase == Phase.Match && !(Server.Options.UsesUnusualTableBehaviour && HasFreeSeat)) || !TrySitDown(session))
        {
            spectators.Add(session);
        }
    }

    private bool HasFreeSeat => Array.IndexOf(seats, null) >= 0;

    private bool TrySitDown(Session session)
    {
        if (!HasFreeSeat && Seats.LastOrDefault(seat => seat.IsBot) is { } bot)
        {
            Vacate(bot, isAnnounced: !Server.Options.UsesUnusualTableBehaviour);
        }

        if (!HasFreeSeat)
        {
            return false;
        }

        Seat seat = TakeSeat(session.Account!, isBot: false);
        seat.Session = session;
        JoinRunningMatch(seat);
        return true;
    }

    private Seat TakeSeat(Account player, bool isBot)
    {
        Seat seat = new(Array.IndexOf(seats, null), player, isBot);
        seats[seat.Slot] = seat;
        seat.HasActed = Owner == null; // so that the player who creates a table can be the dealer in its first match
        Owner ??= seat;
        BroadcastSeat(seat.Slot);
        return seat;
    }

    private void JoinRunningMatch(Seat seat)
    {
        if (phase == Phase.Match)
        {
            OnSeatTakenDuringMatch(seat);
        }
    }

    /// <summary>
    /// Called when a player sits down during a match, which only happens in tests. The game lets them play if that is still
    /// possible.
    /// </summary>
    protected virtual void OnSeatTakenDuringMatch(Seat seat) { }

    // ---- leaving

    /// <summary>Removes a player who leaves or loses the connection. During a match, the server plays their hand to the end.</summary>
    /// <param name="isReplacedByBot">Whether a bot immediately takes the seat if the countdown would be cancelled otherwise.</param>
    internal void Leave(Session session, bool isDisconnected = false, bool isReplacedByBot = true)
    {
        spectators.Remove(session);
        if (SeatOf(session) is { } seat)
        {
            seat.Session = null;
            seat.IsDisconnected = isDisconnected;
            if (!seat.IsPlaying)
            {
                Vacate(seat);
            }
            else
            {
                ShortenTurn(seat);
            }
        }

        if (Seats.All(other => other.IsBot) && spectators.Count == 0)
        {
            Close();
        }
        else
        {
            if (isReplacedByBot && phase == Phase.Countdown && Seats.Count() < MinPlayers)
            {
                AddBot();
            }

            PrepareNextMatch();
        }
    }

    private void Vacate(Seat seat, bool isAnnounced = true)
    {
        if (seats[seat.Slot] != seat)
        {
            return; // the seat was already emptied when the table closed
        }

        seats[seat.Slot] = null;
        if (seat.IsBot)
        {
            Server.Bots.Release(seat.Player);
            recentlyLeftBots.AddLast(seat.Player, MaxRecentlyLeftBots);
        }

        if (isAnnounced)
        {
            BroadcastSeat(seat.Slot);
        }

        if (Owner == seat)
        {
            SetOwner(NextOwner);
        }
    }

    /// <summary>The player who becomes the next owner; null if nobody is left.</summary>
    protected virtual Seat? NextOwner => Seats.FirstOrDefault(static seat => !seat.IsBot) ?? Seats.FirstOrDefault();

    /// <summary>Changes the owner and notifies everybody at the table.</summary>
    protected void SetOwner(Seat? seat)
    {
        Owner = seat;
        if (seat != null)
        {
            Broadcast("OWNER_CHANGED", message => message.WriteByte(seat.Slot));
        }
    }

    private void Close()
    {
        tableTimers.Stop();
        MatchTimers.Stop();
        ledger.Close();
        foreach (Seat seat in Seats.ToArray())
        {
            Vacate(seat);
        }

        Server.TableManager.Close(this);
    }

    /// <summary>Removes a player from the table and from its room, and shows them the reason.</summary>
    private void RemovePlayer(Session session, string text)
    {
        SendRemoval(session, text);
        session.LocationPath = Settings.GamePath;
        Leave(session, isReplacedByBot: false);
    }

    private readonly HashSet<(Account Owner, Account Player)> kickedPlayers = [];

    /// <summary>Whether the current owner has removed this player and has not invited them again.</summary>
    internal bool WasKicked(Account player) => Owner != null && kickedPlayers.Contains((Owner.Player, player));

    private void Kick(Session session, IncomingMessage request)
    {
        string name = request.ReadAsciiString();
        if (Owner == null || Owner.Session != session)
        {
            throw new RefusedException("Chỉ chủ bàn mới được mời người khác ra khỏi bàn.");
        }

        Seat? seat = Seats.FirstOrDefault(seat => seat.Player.Name == name && seat != Owner);
        Session? target = seat?.Session ?? spectators.Find(spectator => spectator.Account!.Name == name);
        if (seat is { IsPlaying: true })
        {
            throw new RefusedException("Ván đang diễn ra, chưa thể mời ai ra khỏi bàn.");
        }

        session.Reply("KICK_PLAYER");
        if (target != null)
        {
            kickedPlayers.Add((session.Player, target.Player));
            RemovePlayer(target, "Bạn đã bị chủ bàn mời ra khỏi bàn.");
        }
        else if (seat != null)
        {
            Vacate(seat);
            PrepareNextMatch();
        }
    }

    // ---- requests

    /// <summary>
    /// Registers the handler of a command that players can send during a match. The handler sends the reply, or throws a
    /// <see cref="RefusedException"/>.
    /// </summary>
    protected void OnCommand(string command, Action<Seat, IncomingMessage> action) => commandHandlers[command] = action;

    internal IEnumerable<string> Commands => commandHandlers.Keys;

    internal void HandleRequest(string command, Session session, IncomingMessage request)
    {
        switch (command)
        {
            case "KICK_PLAYER":
                Kick(session, request);
                break;
            case var _ when !commandHandlers.ContainsKey(command):
                throw new RefusedException("Bàn này không có lệnh đó.");
            default:
                if (SeatOf(session) is not { IsPlaying: true } seat)
                {
                    throw new RefusedException("Bạn chưa tham gia ván này.");
                }

                RunCommandHandler(command, seat, request);
                break;
        }
    }

    private void RunCommandHandler(string command, Seat seat, IncomingMessage request)
    {
        Session session = seat.Session!;
        RecordActivity(seat, command);
        try
        {
            commandHandlers[command](seat, request);
            seat.HasActed |= !seat.HasTimedOut;
        }
        catch (Exception exception) when (exception is not (RefusedException or InvalidFrameException))
        {
            CancelMatch(exception);
            if (!session.HasReplied)
            {
                session.Refuse(command, PracticeServer.ServerErrorText);
            }
        }
        finally
        {
            // After a timeout, or if the player has no choice, the server soon makes a move. Further requests must not delay it.
            if (!seat.HasTimedOut && HasChoice(seat))
            {
                RestoreTurnTime(seat);
            }
        }
    }
}

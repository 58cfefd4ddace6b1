using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// What all card tables share. This part: who sits and watches, who comes and goes. A game's table deals, asks for moves
/// and tells who owes what; time, seats, turns and money are done here.
/// </summary>
public abstract partial class CardTable
{
    private readonly Seat?[] seats;
    private readonly List<Session> watchers = [];
    private readonly Dictionary<string, Action<Seat, IncomingMessage>> actions = [];
    private readonly Timers tableTimers;

    protected CardTable(TableSettings settings, int seatCount)
    {
        Settings = settings;
        seats = new Seat?[seatCount];
        tableTimers = new(Server.Clock);
        MatchTimers = new(Server.Clock, RunSafely);
        ledger = new(Server);
        inviteTimer = settings.Creator == null ? null : tableTimers.After(InviteSeconds, PrepareNextMatch);
    }

    public TableSettings Settings { get; }
    public PracticeServer Server => Settings.Server;
    public Random Random => Server.Random;
    public int SeatCount => seats.Length;

    /// <summary>The taken seats, in the order in which they play.</summary>
    public IEnumerable<Seat> Seats => seats.OfType<Seat>();

    /// <summary>Those who are in the match that runs.</summary>
    protected IEnumerable<Seat> PlayingSeats => Seats.Where(seat => seat.IsPlaying);

    /// <summary>Who founded the table or has sat there longest; in some games he deals. None at an empty table.</summary>
    protected Seat? Owner { get; private set; }

    /// <summary>The clients at the table, of players and watchers.</summary>
    public IEnumerable<Session> Sessions => Seats.Select(seat => seat.Session).OfType<Session>().Concat(watchers);

    /// <summary>People count, bots do not: they make room.</summary>
    public bool CanSeatPlayer => Seats.Count(seat => !seat.IsBot) + watchers.Count < SeatCount;

    /// <summary>Refuses who would find no seat here.</summary>
    /// <param name="guest">None for a bot, for whom no other one stands up.</param>
    internal void CheckSeatFor(Session? guest)
    {
        if (guest == null ? !CanSeatPlayer || !HasFreeSeat : !CanSeatPlayer && !Sessions.Contains(guest))
        {
            throw new RefusedException("Bàn đã đủ người.");
        }
    }

    public Seat? SeatOf(Account player) => Seats.FirstOrDefault(seat => seat.Player == player);
    private Seat? SeatOf(Session session) => Seats.FirstOrDefault(seat => seat.Session == session);

    /// <summary>His link was cut, and the match that is played without him can still cost him Gold.</summary>
    internal bool HasUnfinishedMatch(Account player) => SeatOf(player) is { IsPlaying: true, IsDisconnected: true } seat && ledger.GetMaxLoss(player) > 0 && !HasFolded(seat);

    /// <summary>What he has staked is lost already.</summary>
    protected virtual bool HasFolded(Seat seat) => false;

    /// <summary>The cards that a client's player holds, or has held in the match whose results are shown.</summary>
    internal Card[] HandOf(Session session) => SeatOf(session) is { } seat ? HandOf(seat) : [];

    /// <summary>None at a table where nobody holds such cards.</summary>
    protected virtual Card[] HandOf(Seat seat) => [];

    // ---- coming

    /// <summary>Brings a player to the table: to his seat, to the one that he left in the middle of a match, or to the rail until the match ends.</summary>
    internal void Enter(Session session)
    {
        if (Sessions.Contains(session))
        {
            return;
        }

        invitedPlayers.Remove(session.Player);
        if (SeatOf(session.Account!) is { } ownSeat)
        {
            (ownSeat.Session, ownSeat.IsDisconnected) = (session, false);
            MarkActive(ownSeat);
            RestoreTurnTime(ownSeat);
        }
        else if ((phase == Phase.Match && !(Server.Options.UsesUnusualTableBehaviour && HasFreeSeat)) || !TrySitDown(session))
        {
            watchers.Add(session);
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
        seat.HasActed = Owner == null; // he founds the table
        Owner ??= seat;
        BroadcastSeat(seat.Slot);
        return seat;
    }

    private void JoinRunningMatch(Seat seat)
    {
        if (phase == Phase.Match)
        {
            OnJoinedLate(seat);
        }
    }

    /// <summary>Somebody has sat down in the middle of a match, which only tests allow: he plays in it if the game can still take him.</summary>
    protected virtual void OnJoinedLate(Seat seat) { }

    // ---- going

    /// <summary>A player goes, or his link is cut. In the middle of a match his hand is played out for him.</summary>
    /// <param name="isReplacedByBot">Where the next match would not begin without him a bot takes his place at once.</param>
    internal void Leave(Session session, bool isDisconnected = false, bool isReplacedByBot = true)
    {
        watchers.Remove(session);
        if (SeatOf(session) is { } seat)
        {
            (seat.Session, seat.IsDisconnected) = (null, isDisconnected);
            if (!seat.IsPlaying)
            {
                Vacate(seat);
            }
            else
            {
                ShortenWait(seat);
            }
        }

        if (Seats.All(other => other.IsBot) && watchers.Count == 0)
        {
            Close();
        }
        else
        {
            if (isReplacedByBot && phase == Phase.Countdown && Seats.Count() < MinPlayers)
            {
                SeatBot();
            }

            PrepareNextMatch();
        }
    }

    private void Vacate(Seat seat, bool isAnnounced = true)
    {
        if (seats[seat.Slot] != seat)
        {
            return; // the table closed under him
        }

        seats[seat.Slot] = null;
        if (seat.IsBot)
        {
            Server.Bots.Release(seat.Player);
            recentBots.AddLast(seat.Player, MaxRecentBots);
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

    /// <summary>Who has the table after its owner; nobody when all have left.</summary>
    protected virtual Seat? NextOwner => Seats.FirstOrDefault(static seat => !seat.IsBot) ?? Seats.FirstOrDefault();

    /// <summary>Hands the table over, for games whose dealer changes.</summary>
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

    /// <summary>Puts a player out, with a word for him: of the room too, back to where he chose the game.</summary>
    private void RemovePlayer(Session session, string text)
    {
        SendRemoval(session, text);
        session.Path = Settings.GamePath;
        Leave(session, isReplacedByBot: false);
    }

    private readonly HashSet<(Account Owner, Account Player)> kickedPlayers = [];

    /// <summary>Who has the table now has sent him away, and has not invited him since.</summary>
    internal bool HasKicked(Account player) => Owner != null && kickedPlayers.Contains((Owner.Player, player));

    private void Kick(Session session, IncomingMessage request)
    {
        string name = request.ReadAsciiString();
        if (Owner == null || Owner.Session != session)
        {
            throw new RefusedException("Chỉ chủ bàn mới được mời người khác ra khỏi bàn.");
        }

        Seat? seat = Seats.FirstOrDefault(seat => seat.Player.Name == name && seat != Owner);
        Session? target = seat?.Session ?? watchers.Find(watcher => watcher.Account!.Name == name);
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

    /// <summary>What a seated player may ask for. The act answers him itself, or refuses.</summary>
    protected void OnCommand(string command, Action<Seat, IncomingMessage> action) => actions[command] = action;

    internal IEnumerable<string> Commands => actions.Keys;

    internal void HandleRequest(string command, Session session, IncomingMessage request)
    {
        switch (command)
        {
            case "KICK_PLAYER":
                Kick(session, request);
                break;
            case var _ when !actions.ContainsKey(command):
                throw new RefusedException("Bàn này không có lệnh đó.");
            default:
                RunAction(command, SeatOf(session) is { IsPlaying: true } seat ? seat : throw new RefusedException("Bạn chưa tham gia ván này."), request);
                break;
        }
    }

    private void RunAction(string command, Seat seat, IncomingMessage request)
    {
        Session session = seat.Session!;
        RecordActivity(seat, command);
        try
        {
            actions[command](seat, request);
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
            if (!seat.HasTimedOut && HasChoice(seat)) // else the house moves soon, however often he presses
            {
                RestoreTurnTime(seat);
            }
        }
    }
}

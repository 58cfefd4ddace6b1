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
    private readonly Alarms untilClosed;

    protected CardTable(TableOrder order, int seatCount)
    {
        Order = order;
        seats = new Seat?[seatCount];
        untilClosed = new(Server.Clock);
        UntilMatchEnds = new(Server.Clock, Guard);
        ledger = new(Server);
        welcome = order.Founder == null ? null : untilClosed.After(TimeToAsk, Arrange);
    }

    public TableOrder Order { get; }
    public PracticeServer Server => Order.Server;
    public Random Random => Server.Random;
    public int SeatCount => seats.Length;

    /// <summary>The taken seats, in the order in which they play.</summary>
    public IEnumerable<Seat> Seats => seats.OfType<Seat>();

    /// <summary>Those who are in the match that runs.</summary>
    protected IEnumerable<Seat> Playing => Seats.Where(seat => seat.Plays);

    /// <summary>Who founded the table or has sat there longest; in some games he deals. None at an empty table.</summary>
    protected Seat? Owner { get; private set; }

    /// <summary>The clients at the table, of players and watchers.</summary>
    public IEnumerable<Session> Sessions => Seats.Select(seat => seat.Session).OfType<Session>().Concat(watchers);

    /// <summary>People count, bots do not: they make room.</summary>
    public bool HasRoom => Seats.Count(seat => !seat.IsBot) + watchers.Count < SeatCount;

    /// <summary>Refuses who would find no seat here.</summary>
    /// <param name="guest">None for a bot, for whom no other one stands up.</param>
    internal void CheckRoom(Session? guest)
    {
        if (guest == null ? !HasRoom || !HasFreeSeat : !HasRoom && !Sessions.Contains(guest))
        {
            throw new RefusedException("Bàn đã đủ người.");
        }
    }

    public Seat? SeatOf(Account player) => Seats.FirstOrDefault(seat => seat.Player == player);
    private Seat? SeatOf(Session session) => Seats.FirstOrDefault(seat => seat.Session == session);

    /// <summary>His link was cut, and the match that is played without him can still cost him Gold.</summary>
    internal bool PlaysWithout(Account player) => SeatOf(player) is { Plays: true, IsCut: true } seat && ledger.Risk(player) > 0 && !HasFolded(seat);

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

        invited.Remove(session.Player);
        if (SeatOf(session.Account!) is { } own)
        {
            (own.Session, own.IsCut) = (session, false);
            WakeUp(own);
            GiveWholeTime(own);
        }
        else if ((phase == Phase.Match && !(Server.Options.IsCurt && HasFreeSeat)) || !SitDown(session))
        {
            watchers.Add(session);
        }
    }

    private bool HasFreeSeat => Array.IndexOf(seats, null) >= 0;

    private bool SitDown(Session session)
    {
        if (!HasFreeSeat && Seats.LastOrDefault(seat => seat.IsBot) is { } polite)
        {
            Vacate(polite, isTold: !Server.Options.IsCurt);
        }

        if (!HasFreeSeat)
        {
            return false;
        }

        Seat seat = Take(session.Account!, isBot: false);
        seat.Session = session;
        Admit(seat);
        return true;
    }

    private Seat Take(Account player, bool isBot)
    {
        Seat seat = new(Array.IndexOf(seats, null), player, isBot);
        seats[seat.Slot] = seat;
        seat.HasActed = Owner == null; // he founds the table
        Owner ??= seat;
        TellSeat(seat.Slot);
        return seat;
    }

    private void Admit(Seat seat)
    {
        if (phase == Phase.Match)
        {
            LetIn(seat);
        }
    }

    /// <summary>Somebody has sat down in the middle of a match, which only tests allow: he plays in it if the game can still take him.</summary>
    protected virtual void LetIn(Seat late) { }

    // ---- going

    /// <summary>A player goes, or his link is cut. In the middle of a match his hand is played out for him.</summary>
    /// <param name="isReplaced">Where the next match would not begin without him a bot takes his place at once.</param>
    internal void Leave(Session session, bool isCut = false, bool isReplaced = true)
    {
        watchers.Remove(session);
        if (SeatOf(session) is { } seat)
        {
            (seat.Session, seat.IsCut) = (null, isCut);
            if (!seat.Plays)
            {
                Vacate(seat);
            }
            else
            {
                WaitFor(seat);
            }
        }

        if (Seats.All(other => other.IsBot) && watchers.Count == 0)
        {
            Close();
        }
        else
        {
            if (isReplaced && phase == Phase.Countdown && Seats.Count() < LeastPlayers)
            {
                SeatBot();
            }

            Arrange();
        }
    }

    private void Vacate(Seat seat, bool isTold = true)
    {
        if (seats[seat.Slot] != seat)
        {
            return; // the table closed under him
        }

        seats[seat.Slot] = null;
        if (seat.IsBot)
        {
            Server.Bots.Dismiss(seat.Player);
            gone.AddLast(seat.Player, MostGone);
        }

        if (isTold)
        {
            TellSeat(seat.Slot);
        }

        if (Owner == seat)
        {
            MakeOwner(NextOwner);
        }
    }

    /// <summary>Who has the table after its owner; nobody when all have left.</summary>
    protected virtual Seat? NextOwner => Seats.FirstOrDefault(static seat => !seat.IsBot) ?? Seats.FirstOrDefault();

    /// <summary>Hands the table over, for games whose dealer changes.</summary>
    protected void MakeOwner(Seat? seat)
    {
        Owner = seat;
        if (seat != null)
        {
            Everyone("OWNER_CHANGED", note => note.WriteByte(seat.Slot));
        }
    }

    private void Close()
    {
        untilClosed.Stop();
        UntilMatchEnds.Stop();
        ledger.Close();
        foreach (Seat seat in Seats.ToArray())
        {
            Vacate(seat);
        }

        Server.Places.Close(this);
    }

    /// <summary>Puts a player out, with a word for him: of the room too, back to where he chose the game.</summary>
    private void SendAway(Session session, string text)
    {
        TellAway(session, text);
        session.Path = Order.GamePath;
        Leave(session, isReplaced: false);
    }

    private readonly HashSet<(Account Owner, Account Player)> sentAway = [];

    /// <summary>Who has the table now has sent him away, and has not invited him since.</summary>
    internal bool IsClosedTo(Account player) => Owner != null && sentAway.Contains((Owner.Player, player));

    private void Kick(Session session, IncomingMessage request)
    {
        string name = request.ReadAsciiString();
        if (Owner == null || Owner.Session != session)
        {
            throw new RefusedException("Chỉ chủ bàn mới được mời người khác ra khỏi bàn.");
        }

        Seat? seat = Seats.FirstOrDefault(seat => seat.Player.Name == name && seat != Owner);
        Session? other = seat?.Session ?? watchers.Find(watcher => watcher.Account!.Name == name);
        if (seat is { Plays: true })
        {
            throw new RefusedException("Ván đang diễn ra, chưa thể mời ai ra khỏi bàn.");
        }

        session.Reply("KICK_PLAYER");
        if (other != null)
        {
            sentAway.Add((session.Player, other.Player));
            SendAway(other, "Bạn đã bị chủ bàn mời ra khỏi bàn.");
        }
        else if (seat != null)
        {
            Vacate(seat);
            Arrange();
        }
    }

    // ---- requests

    /// <summary>What a seated player may ask for. The act answers him itself, or refuses.</summary>
    protected void On(string command, Action<Seat, IncomingMessage> act) => actions[command] = act;

    internal IEnumerable<string> Commands => actions.Keys;

    internal void Receive(string command, Session session, IncomingMessage request)
    {
        switch (command)
        {
            case "KICK_PLAYER":
                Kick(session, request);
                break;
            case var _ when !actions.ContainsKey(command):
                throw new RefusedException("Bàn này không có lệnh đó.");
            default:
                Act(command, SeatOf(session) is { Plays: true } seat ? seat : throw new RefusedException("Bạn chưa tham gia ván này."), request);
                break;
        }
    }

    private void Act(string command, Seat seat, IncomingMessage request)
    {
        Session session = seat.Session!;
        NoteSign(seat, command);
        try
        {
            actions[command](seat, request);
            seat.HasActed |= !seat.HasSlept;
        }
        catch (Exception fault) when (fault is not (RefusedException or ShortFrameException))
        {
            CallOff(fault);
            if (!session.HasAnswer)
            {
                session.Refuse(command, PracticeServer.Sorry);
            }
        }
        finally
        {
            if (!seat.HasSlept && HasChoice(seat)) // else the house moves soon, however often he presses
            {
                GiveWholeTime(seat);
            }
        }
    }
}

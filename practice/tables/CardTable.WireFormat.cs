using Korval.Net;

namespace Korval.Practice;

/// <summary>The messages that a table sends. All card games use the same messages; only the part with the cards differs.</summary>
public abstract partial class CardTable
{
    /// <summary>The states that only this game has. Their ids begin at 2; ids 0 and 1 are the same in all games.</summary>
    protected abstract IReadOnlyList<TableState> States { get; }

    /// <summary>
    /// Writes what one client can see: all bets, the cards of the client's own player, and the number of cards in the other hands.
    /// </summary>
    /// <param name="message">The event that starts a match, or the reply with the data of the whole table.</param>
    /// <param name="viewer">The player who receives the message; null for a spectator.</param>
    protected abstract void WriteBoard(OutgoingRequest message, Seat? viewer);

    /// <summary>Writes what the table shows between two matches.</summary>
    protected virtual void WriteBoardBetweenMatches(OutgoingRequest message, Seat? viewer) => message.WriteByte(0);

    /// <summary>The state in which a match begins. Only the clients of some games use it.</summary>
    protected virtual TableState FirstState => TableState.Waiting;

    /// <summary>
    /// Whether turn messages contain only the remaining time. Otherwise they contain the full length of the turn and the elapsed
    /// time.
    /// </summary>
    protected virtual bool SendsRemainingTime => false;

    private TableState StateOf(Seat? seat) => seat == null
        ? TableState.Watching
        : States.FirstOrDefault(state => state.Name == seat.State) ?? TableState.Waiting;

    /// <summary>Sends an event to all players and spectators at the table.</summary>
    public void Broadcast(string command, Action<OutgoingRequest>? write = null)
    {
        foreach (Session session in Sessions.ToArray())
        {
            session.SendEvent(command, write);
        }
    }

    /// <summary>Announces the start of a match. Each player receives their own cards.</summary>
    protected void BroadcastMatchStart()
    {
        foreach (Session session in Sessions.ToArray())
        {
            session.SendEvent("START_MATCH", message =>
            {
                message.WriteByte(0);
                WriteBoard(message, SeatOf(session));
            });
        }
    }

    /// <summary>If the player is a bot, sometimes sends one of these chat messages.</summary>
    protected void ChatAsBot(Seat seat, params string[] messages)
    {
        if (seat.IsBot && Random.Next(3) == 0)
        {
            string message = messages[Random.Next(messages.Length)];
            tableTimers.After(0.6 + Random.NextDouble(), () => Server.Chat.SayAtTable(Settings.TablePath, seat.Player, message));
        }
    }

    private void BroadcastTurn()
    {
        foreach (Session session in Sessions.ToArray())
        {
            session.SendEvent("SET_TURN", message => WriteTurn(message, SeatOf(session)));
        }
    }

    // Writes the time limit of the player whose turn it is. If all players act at the same time (slot -1), writes that of the viewer.
    private void WriteTurn(OutgoingRequest message, Seat? viewer)
    {
        Seat? seat = turn.Slot < 0 ? viewer : seats[turn.Slot];
        double endTime = seat is { HasTurn: true } ? seat.WaitEndTime : turn.StartTime + turn.Seconds;
        int remainingSeconds = SecondsUntil(endTime);
        int totalSeconds = SendsRemainingTime ? remainingSeconds : Math.Max(turn.Seconds, remainingSeconds);
        WriteTurn(message, turn.Slot, totalSeconds, totalSeconds - remainingSeconds);
    }

    // The countdown to the next match is sent as a turn with seat number -2.
    private void WriteCountdown(OutgoingRequest message)
    {
        int seconds = phase == Phase.Countdown ? Math.Max(1, SecondsUntil(nextMatchTime)) : 0;
        WriteTurn(message, -2, seconds, 0);
    }

    private static void WriteTurn(OutgoingRequest message, int slot, int seconds, int elapsedSeconds) =>
        message.WriteByte(slot).WriteShort(seconds).WriteShort(elapsedSeconds);

    private int SecondsUntil(double time) => (int)Math.Max(0, Math.Round(time - Server.Clock.Now));

    /// <summary>Announces which player has this seat. The name is empty if the seat is free.</summary>
    private void BroadcastSeat(int slot)
    {
        Seat? seat = seats[slot];
        Broadcast("SLOT_IN_TABLE_CHANGED", message => message
            .WriteAsciiString(seat?.Player.Name ?? "").WriteByte(slot).WriteLong(seat?.Gold ?? 0).WriteLong(0).WriteByte(0)
            .WriteShort(seat?.Player.Avatar ?? 0).WriteAsciiString("").WriteBool(false).WriteBool(seat != null && seat == Owner)
            .WriteLong(seat?.Player.Id ?? 0).WriteLong(seat?.Player.Man ?? 0));
    }

    /// <summary>Sends information about a player that exists only in this game, such as their bet on a gate.</summary>
    /// <param name="recipients">The clients that receive the information; null for everybody at the table.</param>
    protected void BroadcastPlayerAttribute(Seat seat, string name, string content = "", int number = 0, IEnumerable<Session>? recipients = null)
    {
        foreach (Session session in (recipients ?? Sessions).ToArray())
        {
            session.SendEvent("SET_PLAYER_ATTR", message => message
                .WriteByte(seat.Slot).WriteAsciiString(name).WriteAsciiString(content).WriteByte(number));
        }
    }

    /// <summary>
    /// Writes that cards move from one card group to another. A player's hand and their discards, for example, are card groups. Each game
    /// numbers its own.
    /// </summary>
    /// <param name="index">The position of the cards in the new group.</param>
    protected static OutgoingRequest WriteMove(
        OutgoingRequest message, int[] cards, int fromSlot, int fromCardGroup = 0, int toSlot = 0, int toCardGroup = 0, int index = 0)
    {
        return message
            .WriteByteList(cards).WriteByte(fromSlot).WriteByte(fromCardGroup).WriteByte(toSlot).WriteByte(toCardGroup).WriteByte(index);
    }

    /// <summary>Announces the end of the match and its results.</summary>
    protected void BroadcastMatchEnd(IReadOnlyCollection<(Result Result, long Change)> results, string text = "") =>
        Broadcast("GAMEOVER", message => message
            .WriteList(results, static (row, result) => row
                .WriteByte(result.Result.Seat.Slot).WriteByte(result.Result.Grade).WriteLong(result.Change))
            .WriteString(text));

    /// <summary>Notifies a client that its player has been removed from the table.</summary>
    internal static void SendRemoval(Session session, string text) =>
        session.SendEvent("KICK_PLAYER", message => message.WriteByte(2).WriteString(text));

    /// <summary>Sends a player who arrives during a match the information that <see cref="SendTableData"/> does not contain.</summary>
    protected virtual void SendMatchDetails(Session session) { }

    /// <summary>Replies with the data of the whole table. Clients request them when they open the table.</summary>
    internal void SendTableData(Session session)
    {
        Seat? viewer = SeatOf(session);
        session.Reply("GET_TABLE_DATA_EX", reply =>
        {
            reply.WriteList(States, (row, state) => row
                .WriteByte(state.Id).WriteAsciiString(state.Name).WriteByte(state.SingleCardFlag).WriteByte(0));
            reply.WriteByte(FirstState.Id);

            reply.WriteByte(viewer?.Slot ?? -1).WriteBool(phase == Phase.Match);
            reply.WriteList([.. Seats], (row, seat) => row
                .WriteByte(seat.Slot).WriteLong(seat.Player.Id).WriteAsciiString(seat.Player.Name).WriteShort(seat.Player.Avatar)
                .WriteAsciiString("").WriteBool(false).WriteLong(seat.Gold).WriteLong(seat.Player.Man).WriteLong(0)
                .WriteByte(0).WriteBool(seat == Owner));
            WriteTurn(reply, viewer);
            reply.WriteByte(StateOf(viewer).Id);

            reply.WriteByte(0);
            if (phase == Phase.Match)
            {
                WriteBoard(reply, viewer);
            }
            else
            {
                WriteBoardBetweenMatches(reply, viewer);
            }
        });

        SendMatchDetails(session);
        isShownByAnyClient = true;
        if (phase == Phase.Countdown)
        {
            session.SendEvent("SET_TURN", WriteCountdown);
        }

        PrepareNextMatch();
    }

    protected static int[] GetCodes(IEnumerable<Card> cards) => [.. cards.Select(static card => card.Code)];
}

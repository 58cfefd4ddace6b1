using Korval.Net;

namespace Korval.Practice;

/// <summary>What a table tells its clients. All card games share the frames; only the cards are each game's own.</summary>
public abstract partial class CardTable
{
    /// <summary>The states of this game, from id 2 up.</summary>
    protected abstract IReadOnlyList<TableState> States { get; }

    /// <summary>The cards and bets as one client may see them: his own open, those of the others as a count.</summary>
    /// <param name="message">Where they are written: the start of a match, or the whole table.</param>
    /// <param name="viewer">None for a watcher.</param>
    protected abstract void WriteBoard(OutgoingRequest message, Seat? viewer);

    /// <summary>The same between two matches, for games that have something to show then.</summary>
    protected virtual void WriteIdleBoard(OutgoingRequest message, Seat? viewer) => message.WriteByte(0);

    /// <summary>The state with which a match begins, where clients ask for it.</summary>
    protected virtual TableState FirstState => TableState.Waiting;

    /// <summary>Whoever comes in the middle of a turn hears how much of it is left, in place of its length and what is over.</summary>
    protected virtual bool SendsRemainingTime => false;

    private TableState StateOf(Seat? seat) => seat == null
        ? TableState.Watching
        : States.FirstOrDefault(state => state.Name == seat.State) ?? TableState.Waiting;

    /// <summary>Tells an event to all who are at the table.</summary>
    public void Broadcast(string command, Action<OutgoingRequest>? write = null)
    {
        foreach (Session session in Sessions.ToArray())
        {
            session.Push(command, write);
        }
    }

    /// <summary>The match begins; each sees his own cards.</summary>
    protected void BroadcastMatchStart()
    {
        foreach (Session session in Sessions.ToArray())
        {
            session.Push("START_MATCH", message =>
            {
                message.WriteByte(0);
                WriteBoard(message, SeatOf(session));
            });
        }
    }

    /// <summary>A bot has something to say about it, now and then.</summary>
    protected void ChatAsBot(Seat seat, params string[] messages)
    {
        if (seat.IsBot && Random.Next(3) == 0)
        {
            string message = messages[Random.Next(messages.Length)];
            tableTimers.After(0.6 + Random.NextDouble(), () => Server.Chat.SayAtTable(Settings.Path, seat.Player, message));
        }
    }

    private void BroadcastTurn()
    {
        foreach (Session session in Sessions.ToArray())
        {
            session.Push("SET_TURN", message => WriteTurn(message, SeatOf(session)));
        }
    }

    // The clock as it runs: that of the seat on turn or, where all act at once (-1), the viewer's own.
    private void WriteTurn(OutgoingRequest message, Seat? viewer)
    {
        Seat? seat = turn.Slot < 0 ? viewer : seats[turn.Slot];
        double endTime = seat is { HasTurn: true } ? seat.WaitEndTime : turn.StartTime + turn.Seconds;
        int remainingSeconds = SecondsUntil(endTime), totalSeconds = SendsRemainingTime ? remainingSeconds : Math.Max(turn.Seconds, remainingSeconds);
        WriteTurn(message, turn.Slot, totalSeconds, totalSeconds - remainingSeconds);
    }

    // The time until a match is told as a turn of nobody.
    private void WriteCountdown(OutgoingRequest message) => WriteTurn(message, -2, phase == Phase.Countdown ? Math.Max(1, SecondsUntil(nextMatchTime)) : 0, 0);

    private static void WriteTurn(OutgoingRequest message, int slot, int seconds, int elapsedSeconds) => message.WriteByte(slot).WriteShort(seconds).WriteShort(elapsedSeconds);

    private int SecondsUntil(double time) => (int)Math.Max(0, Math.Round(time - Server.Clock.Now));

    /// <summary>Who sits there now; for a free seat the name is empty.</summary>
    private void BroadcastSeat(int slot)
    {
        Seat? seat = seats[slot];
        Broadcast("SLOT_IN_TABLE_CHANGED", message => message
            .WriteAsciiString(seat?.Player.Name ?? "").WriteByte(slot).WriteLong(seat?.Gold ?? 0).WriteLong(0).WriteByte(0)
            .WriteShort(seat?.Player.Avatar ?? 0).WriteAsciiString("").WriteBool(false).WriteBool(seat != null && seat == Owner)
            .WriteLong(seat?.Player.Id ?? 0).WriteLong(seat?.Player.Man ?? 0));
    }

    /// <summary>Tells something of a player that only this game knows.</summary>
    /// <param name="recipients">Those who may hear it; without them all at the table do.</param>
    protected void BroadcastAttribute(Seat seat, string name, string content = "", int number = 0, IEnumerable<Session>? recipients = null)
    {
        foreach (Session session in (recipients ?? Sessions).ToArray())
        {
            session.Push("SET_PLAYER_ATTR", message => message.WriteByte(seat.Slot).WriteAsciiString(name).WriteAsciiString(content).WriteByte(number));
        }
    }

    /// <summary>Cards go from one line of a seat, or of the table, to another.</summary>
    /// <param name="index">In the new line.</param>
    protected static OutgoingRequest WriteMove(OutgoingRequest message, int[] cards, int fromSlot, int fromLine = 0, int toSlot = 0, int toLine = 0, int index = 0) =>
        message.WriteByteList(cards).WriteByte(fromSlot).WriteByte(fromLine).WriteByte(toSlot).WriteByte(toLine).WriteByte(index);

    /// <summary>The match is over for all clients.</summary>
    protected void BroadcastMatchEnd(IReadOnlyCollection<(Result Result, long Change)> results, string text = "") => Broadcast("GAMEOVER", message => message
        .WriteList(results, static (row, result) => row.WriteByte(result.Result.Seat.Slot).WriteByte(result.Result.Grade).WriteLong(result.Change))
        .WriteString(text));

    /// <summary>Whoever still shows a table hears that he is no longer there.</summary>
    internal static void SendRemoval(Session session, string text) => session.Push("KICK_PLAYER", message => message.WriteByte(2).WriteString(text));

    /// <summary>Tells who comes in the middle of a match what the table's data have no place for.</summary>
    protected virtual void SendMatchDetails(Session session) { }

    /// <summary>Answers with the whole table; the client opens it now.</summary>
    internal void SendTableData(Session session)
    {
        Seat? viewer = SeatOf(session);
        session.Reply("GET_TABLE_DATA_EX", reply =>
        {
            reply.WriteList(States, (row, state) => row.WriteByte(state.Id).WriteAsciiString(state.Name).WriteByte(state.Mode).WriteByte(0));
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
                WriteIdleBoard(reply, viewer);
            }
        });

        SendMatchDetails(session);
        isWatched = true;
        if (phase == Phase.Countdown)
        {
            session.Push("SET_TURN", WriteCountdown);
        }

        PrepareNextMatch();
    }

    /// <summary>As the wire names them.</summary>
    protected static int[] GetCodes(IEnumerable<Card> cards) => [.. cards.Select(static card => card.Code)];
}

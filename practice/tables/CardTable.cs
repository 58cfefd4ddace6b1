using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// The base class of all card tables. It plays the matches: the class of each game deals the cards, requests moves and decides who has won
/// how much. <see cref="TableHost"/> seats the players and decides when a match begins.
/// </summary>
public abstract class CardTable
{
    private const string WaitState = "wait"; // of players who do not have the turn

    private readonly Dictionary<string, Action<Seat, IncomingMessage>> commandHandlers = [];
    private readonly Timers chatTimers; // bots finish their chat messages even if the match has ended

    /// <summary>The countdown that clients show: for one player, or for all if the seat is null.</summary>
    private (Seat? Seat, int Seconds, double EndTime) shownTurn;

    protected CardTable(TableSettings settings, int seatCount)
    {
        Settings = settings;
        Gold = new(settings);
        MatchTimers = new(Server.Clock, CancelMatchOnError);
        chatTimers = new(Server.Clock);
        Seats = new(settings, seatCount, FindNextOwner);
        Seats.SeatTaken += seat =>
        {
            if (IsMatchRunning)
            {
                OnSeatTakenDuringMatch(seat);
            }
        };
    }

    public TableSettings Settings { get; }
    public PracticeServer Server => Settings.Server;
    protected Random Random => Server.Random;
    public TableSeats Seats { get; }

    /// <summary>The seats that take part in the running match.</summary>
    protected IEnumerable<Seat> PlayingSeats => Seats.Where(seat => seat.IsPlaying);

    private bool IsMatchRunning => PlayingSeats.Any();

    /// <summary>The Gold of the running match, or of the last one.</summary>
    protected MatchGold Gold { get; private set; }

    /// <summary>Timers that are stopped when the match ends.</summary>
    protected Timers MatchTimers { get; }

    public Seat? SeatOf(Account player) => Seats.Find(player);

    /// <summary>Whether the player was disconnected during the running match and can still lose Gold in it.</summary>
    internal bool HasUnfinishedMatch(Account player) =>
        SeatOf(player) is { IsPlaying: true, IsDisconnected: true } seat && Gold.IsAtRisk(seat) && !HasFolded(seat);

    /// <summary>Whether the player has folded and can therefore lose nothing more in this match.</summary>
    protected virtual bool HasFolded(Seat seat) => false;

    /// <summary>Returns the cards that the player can use in the running match, or in the last one until the next begins.</summary>
    internal Card[] HandOf(Session session) => Seats.Find(session) is { } seat ? HandOf(seat) : [];

    /// <summary>Returns the cards that the player can use. Empty in games that have no part in <see cref="BestHands"/>.</summary>
    protected virtual Card[] HandOf(Seat seat) => [];

    // ---- the match

    /// <summary>Called when a match has ended. Clients show its results for a while.</summary>
    internal event Action? MatchEnded;

    /// <summary>Called between two matches. Games in which the owner changes select the new owner here.</summary>
    protected internal virtual void SelectOwner() { }

    /// <summary>Returns who becomes the owner when the previous one leaves; null if nobody remains.</summary>
    protected virtual Seat? FindNextOwner(Seat previousOwner) => Seats.FirstOrDefault(static seat => !seat.IsBot) ?? Seats.FirstOrDefault();

    /// <summary>
    /// The most that a player can lose in a match. This Gold is reserved when the match begins, so it cannot be spent elsewhere.
    /// Games that take each bet immediately keep the value 0.
    /// </summary>
    protected virtual long InitialReservedGold => 0;

    internal void BeginMatch()
    {
        Gold = new(Settings);
        foreach (Seat seat in Seats)
        {
            seat.JoinMatch(TableState.Waiting);
            seat.Activity.BeginMatch();
        }

        foreach (Seat seat in Seats)
        {
            Gold.Reserve(seat, InitialReservedGold);
        }

        Deal();
    }

    /// <summary>Deals the cards, calls <see cref="BroadcastMatchStart"/> and plays the match until <see cref="EndMatch(string)"/>.</summary>
    protected abstract void Deal();

    /// <summary>Must be called with each shuffled deck before it is dealt, so that tests can change the order of the cards.</summary>
    protected T[] ArrangeDeckForTests<T>(T[] deck)
    {
        Server.Options.ArrangeDeck?.Invoke(deck);
        return deck;
    }

    /// <summary>Pays the results, announces them and ends the match.</summary>
    /// <param name="text">A final message, which some tables show.</param>
    protected void EndMatch(IReadOnlyList<SeatResult> results, string text = "")
    {
        Gold.PayResults(results);
        EndMatch(text);
    }

    /// <summary>Announces the results that <see cref="MatchGold.PayResults"/> has paid, and ends the match.</summary>
    protected void EndMatch(string text = "")
    {
        BroadcastResults(Gold.PaidResults, text);
        Gold.ShowBalances();
        ReleasePlayers();
    }

    /// <summary>Ends a match whose results the game has already announced, with its own message, and whose new balances are shown.</summary>
    protected void EndMatchAfterResults()
    {
        BroadcastResults([], "");
        ReleasePlayers();
    }

    private void ReleasePlayers()
    {
        Gold.Close();
        MatchTimers.Stop();
        shownTurn = default;
        foreach (Seat seat in Seats)
        {
            seat.EndMatch();
            if (seat.IsDisconnected)
            {
                // Makes the client reload the list of bets: during the match, the player could select only the bet of this table.
                Server.Cashier.SendBalance(seat.Player);
            }
        }

        MatchEnded?.Invoke();
    }

    /// <summary>Called when everybody has left. If bots are playing, their match stops without a result.</summary>
    internal void Close()
    {
        Gold.Close();
        MatchTimers.Stop();
        chatTimers.Stop();
    }

    /// <summary>Runs a step of the game. After an error in it, the open bets are refunded, and the next match begins as usual.</summary>
    internal void CancelMatchOnError(Action step)
    {
        try
        {
            step();
        }
        catch (Exception exception)
        {
            CancelMatch(exception);
        }
    }

    private void CancelMatch(Exception exception)
    {
        Server.Log.Error($"An error occurred at table {Settings.TablePath}.", exception);
        if (IsMatchRunning)
        {
            Gold.RefundAll();
            Gold.ShowBalances(); // results that were paid before the error stay paid, so the new balances can be shown
            foreach (Seat seat in PlayingSeats)
            {
                EndTurn(seat, TableState.Waiting.Name);
            }

            BroadcastResults([], "");
            Broadcast("ALERT", static message => message.WriteString("Ván này bị hủy do lỗi hệ thống. Gold đang cược được trả lại đủ."));
        }

        ReleasePlayers();
    }

    // ---- turns

    /// <summary>
    /// Gives a player the turn, or starts the next step of their turn. If the player does not act in time,
    /// <see cref="MakeMoveFor"/> is called.
    /// </summary>
    protected void GiveTurn(Seat seat, string state, int seconds = 20)
    {
        if (shownTurn.Seat != seat)
        {
            BeginTurn(seat);
        }

        SetTurn(seat, seconds, [seat], state);
    }

    /// <summary>
    /// Gives several players a turn at the same time. The game calls <see cref="EndTurn"/> when a player has finished, and goes on
    /// when <see cref="Seat.HasTurn"/> is false for all of them.
    /// </summary>
    protected void GiveTurns(IEnumerable<Seat> seats, string state, int seconds = 20)
    {
        Seat[] actingSeats = [.. seats];
        Array.ForEach(actingSeats, BeginTurn);
        SetTurn(null, seconds, actingSeats, state);
    }

    /// <summary>Ends all turns: the match does not wait for any player.</summary>
    protected void EndTurns() => SetTurn(null, 0, [], WaitState);

    /// <summary>Ends all turns, shows a countdown for one seat or for all players, and sends all players the same state.</summary>
    protected void ShowCountdown(Seat? seat, int seconds, string state) => SetTurn(seat, seconds, [], state, state);

    private void SetTurn(Seat? turnSeat, int seconds, Seat[] actingSeats, string state, string otherState = WaitState)
    {
        shownTurn = (turnSeat, seconds, Server.Clock.Now + seconds);
        foreach (Seat seat in PlayingSeats)
        {
            seat.EndTurn();
        }

        Array.ForEach(actingSeats, seat => StartTurnClock(seat, seconds));
        BroadcastTurn();
        foreach (Seat seat in PlayingSeats)
        {
            seat.EnterState(FindState(actingSeats.Contains(seat) ? state : otherState));
        }
    }

    private void BeginTurn(Seat seat)
    {
        seat.Activity.BeginTurn();
        if (seat.Activity.NeedsWarning(Gold.IsAtRisk(seat)))
        {
            seat.Session?.SendEvent("ALERT", message =>
                message.WriteString($"Bạn để hết giờ liên tiếp nên lượt này chỉ có {Settings.Game.IdleTurnSeconds} giây."));
        }
    }

    /// <summary>Gives a player a turn with its own time limit. When the time is up, <see cref="MakeMoveFor"/> is called.</summary>
    protected void StartTurnClock(Seat seat, double seconds)
    {
        bool isShortened = seat.IsAbsent || seat.Activity.IsIdle;
        seat.StartTurn(new(Server.Clock, seconds, isShortened ? Math.Min(seconds, Settings.Game.IdleTurnSeconds) : seconds));
        RestartMoveTimer(seat);
    }

    /// <summary>Ends the turn of one player. Turns of other players continue.</summary>
    protected void EndTurn(Seat seat, string state = WaitState)
    {
        seat.EndTurn();
        seat.EnterState(FindState(state));
    }

    /// <summary>Restarts the timer that makes a move for the player if they do not act in time.</summary>
    protected void RestartMoveTimer(Seat seat)
    {
        if (seat.Turn is not { } clock)
        {
            return;
        }

        bool isWaitingForPlayer = (seat.Session != null || seat.IsDisconnected) && HasChoice(seat);
        double secondsUntilMove = clock.SecondsUntilTimeout;
        if (!isWaitingForPlayer)
        {
            double thinkSeconds = GetThinkSeconds(seat);
            secondsUntilMove = seat.IsBot ? thinkSeconds : Math.Min(secondsUntilMove, thinkSeconds);
        }

        clock.SetMoveTimer(MatchTimers.After(secondsUntilMove, () =>
        {
            if (isWaitingForPlayer)
            {
                RecordTimeout(seat);
            }

            clock.ExtendToNow();
            MakeMoveFor(seat);
        }));
    }

    private void RecordTimeout(Seat seat) => seat.Activity.RecordTimeout(isConnected: seat.Session != null, Gold.IsAtRisk(seat));

    /// <summary>Makes a move for a bot, for a player who has left or has no choice, or for a player whose time is up.</summary>
    protected abstract void MakeMoveFor(Seat seat);

    /// <summary>Returns after how many seconds the server makes a move if it does not wait for the player.</summary>
    protected virtual double GetThinkSeconds(Seat seat) => 0.9 + 2.4 * Math.Pow(Random.NextDouble(), 2);

    /// <summary>
    /// Whether the player can still decide anything in this turn. If not, the server soon moves for them, and the turn does not count
    /// as missed.
    /// </summary>
    protected virtual bool HasChoice(Seat seat) => true;

    // ---- players who arrive or leave during a match

    /// <summary>
    /// Called when a player leaves during a match. The server soon moves for them. A disconnected player has the rest of the turn to come
    /// back, at most 30 seconds.
    /// </summary>
    internal void OnPlayerLeft(Seat seat)
    {
        const double MaxWaitSeconds = 30;
        seat.Turn?.LimitWait(MaxWaitSeconds);
        RestartMoveTimer(seat);
    }

    internal void OnPlayerReturned(Seat seat)
    {
        seat.Activity.RecordPresence();
        RestoreTurnTime(seat);
    }

    // A player who is present gets the full time for the current turn.
    private void RestoreTurnTime(Seat seat)
    {
        if (seat.Turn?.TryRestore() == true)
        {
            BroadcastTurn();
        }

        RestartMoveTimer(seat);
    }

    /// <summary>
    /// Called when a player sits down during a match, which only happens in tests. If they can still play, the game calls
    /// <see cref="JoinMatch"/>.
    /// </summary>
    protected virtual void OnSeatTakenDuringMatch(Seat seat) { }

    protected void JoinMatch(Seat seat, string state) => seat.JoinMatch(FindState(state));

    /// <summary>Called when a bot should sit down although the match has begun. Only happens in tests.</summary>
    internal event Action? BotWantedDuringMatch;

    protected void AddBotDuringMatch()
    {
        if (Server.Options.UsesUnusualTableBehaviour)
        {
            BotWantedDuringMatch?.Invoke();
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
        if (!commandHandlers.TryGetValue(command, out Action<Seat, IncomingMessage>? handler))
        {
            throw new RefusedException("Bàn này không có lệnh đó.");
        }

        if (Seats.Find(session) is not { IsPlaying: true } seat)
        {
            throw new RefusedException("Bạn chưa tham gia ván này.");
        }

        RecordActivity(seat, command);
        try
        {
            handler(seat, request);
            seat.Activity.RecordMove();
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
            if (!seat.Activity.HasTimedOut && HasChoice(seat))
            {
                RestoreTurnTime(seat);
            }
        }
    }

    // A player who sends a request during their turn is present, even if the request is refused.
    private void RecordActivity(Seat seat, string command)
    {
        if (seat.Turn is { } clock && IsSentAutomatically(command, clock.RemainingSeconds))
        {
            RecordTimeout(seat);
        }
        else if (seat.HasTurn)
        {
            seat.Activity.RecordPresence();
        }
    }

    /// <summary>
    /// Returns whether the client, not the player, has sent this command because the time is nearly up. The turn then counts as missed.
    /// </summary>
    protected virtual bool IsSentAutomatically(string command, double remainingSeconds) => false;

    /// <summary>Returns the reason why a player who does not have the turn cannot act.</summary>
    protected static string GetTurnError(Seat seat) => seat.Activity.HasTimedOut ? "Hết giờ." : "Chưa đến lượt của bạn.";

    // ---- messages

    /// <summary>
    /// Writes what one client can see: all bets, the cards of the client's own player, and the number of cards in the other hands.
    /// </summary>
    /// <param name="message">The event that starts a match, or the reply with the data of the whole table.</param>
    /// <param name="viewer">The player who receives the message; null for a spectator.</param>
    protected abstract void WriteBoard(OutgoingRequest message, Seat? viewer);

    /// <summary>Writes what the table shows between two matches.</summary>
    protected virtual void WriteBoardBetweenMatches(OutgoingRequest message, Seat? viewer) => message.WriteByte(0);

    /// <summary>Sends a player who opens the table what the data of the whole table does not contain.</summary>
    protected virtual void SendAdditionalTableData(Session session) { }

    /// <summary>Replies with the data of the whole table.</summary>
    internal void SendTableData(Session session)
    {
        Seat? viewer = Seats.Find(session);
        session.Reply("GET_TABLE_DATA_EX", reply =>
        {
            reply.WriteList(Settings.Game.States, static (row, state) => row
                .WriteByte(state.Id).WriteAsciiString(state.Name).WriteByte(state.SingleCardFlag).WriteByte(0));
            reply.WriteByte(Settings.Game.FirstState.Id).WriteByte(viewer?.Slot ?? -1).WriteBool(IsMatchRunning);
            reply.WriteList([.. Seats], (row, seat) => row.WritePlayer(seat, Seats.Owner));
            WriteTurn(reply, viewer);
            reply.WriteByte(viewer?.StateId ?? TableState.Watching.Id).WriteNoPoints();
            Action<OutgoingRequest, Seat?> writeBoard = IsMatchRunning ? WriteBoard : WriteBoardBetweenMatches;
            writeBoard(reply, viewer);
        });
        SendAdditionalTableData(session);
    }

    /// <summary>Sends an event to all players and spectators at the table.</summary>
    protected void Broadcast(string command, Action<OutgoingRequest>? write = null) => Seats.Broadcast(command, write);

    /// <summary>Announces the start of a match. Each player receives their own cards.</summary>
    protected void BroadcastMatchStart() =>
        Seats.BroadcastToEach("START_MATCH", (message, viewer) => WriteBoard(message.WriteNoPoints(), viewer));

    private void BroadcastTurn() => Seats.BroadcastToEach("SET_TURN", WriteTurn);

    // Writes the time limit of the player whose turn it is. If all players act at the same time, writes that of the viewer.
    private void WriteTurn(OutgoingRequest message, Seat? viewer)
    {
        double exactSeconds = (shownTurn.Seat ?? viewer)?.Turn?.RemainingSeconds ?? shownTurn.EndTime - Server.Clock.Now;
        int remainingSeconds = (int)Math.Max(0, Math.Round(exactSeconds));
        int totalSeconds = Settings.Game.SendsRemainingTime ? remainingSeconds : Math.Max(shownTurn.Seconds, remainingSeconds);
        message.WriteTurn(shownTurn.Seat?.Slot ?? TableMessages.AllPlayersSlot, totalSeconds, totalSeconds - remainingSeconds);
    }

    private void BroadcastResults(IReadOnlyCollection<(SeatResult Result, long Change)> results, string text) =>
        Broadcast("GAMEOVER", message => message
            .WriteList(results, static (row, result) => row
                .WriteByte(result.Result.Seat.Slot).WriteByte(result.Result.Grade).WriteLong(result.Change))
            .WriteString(text));

    /// <summary>Sends information about a player that exists only in this game, such as their bet on a gate.</summary>
    /// <param name="recipients">The clients that receive the information; null for everybody at the table.</param>
    protected void BroadcastPlayerAttribute(Seat seat, string name, string content = "", int number = 0, IEnumerable<Session>? recipients = null)
    {
        foreach (Session session in (recipients ?? Seats.Sessions).ToArray())
        {
            session.SendEvent("SET_PLAYER_ATTR", message => message
                .WriteByte(seat.Slot).WriteAsciiString(name).WriteAsciiString(content).WriteByte(number));
        }
    }

    /// <summary>If the player is a bot, sometimes sends one of these chat messages.</summary>
    protected void ChatAsBot(Seat seat, params string[] messages)
    {
        if (seat.IsBot && Random.Next(3) == 0)
        {
            string message = messages[Random.Next(messages.Length)];
            chatTimers.After(0.6 + Random.NextDouble(), () => Server.Chat.SayAtTable(Settings.TablePath, seat.Player, message));
        }
    }

    private TableState FindState(string name) => Settings.Game.States.FirstOrDefault(state => state.Name == name) ?? TableState.Waiting;

    protected static int[] GetCodes(IEnumerable<Card> cards) => [.. cards.Select(static card => card.Code)];
}

namespace Korval.Practice;

/// <summary>Turns and their time limits, and what happens if a player does not act in time.</summary>
public abstract partial class CardTable
{
    /// <summary>
    /// Shows a countdown for one seat, or for all players if <paramref name="slot"/> is -1, and sends each player their new state. Ends
    /// all turns: the match does not wait for any player.
    /// </summary>
    protected void SetTurn(int slot, int seconds, Func<Seat, string> getState) => SetTurn(slot, seconds, getState, []);

    private void SetTurn(int slot, int seconds, Func<Seat, string> getState, Seat[] actingSeats)
    {
        turn = (slot, seconds, Server.Clock.Now);
        foreach (Seat seat in PlayingSeats)
        {
            StopTurnClock(seat);
        }

        Array.ForEach(actingSeats, seat => StartTurnClock(seat, seconds));
        BroadcastTurn();
        foreach (Seat seat in PlayingSeats)
        {
            EnterState(seat, getState(seat));
        }
    }

    /// <summary>
    /// Gives a player the turn, or starts the next step of their turn. If the player does not act in time,
    /// <see cref="MakeMoveFor"/> is called.
    /// </summary>
    protected void GiveTurn(Seat seat, string state, int seconds = 20)
    {
        if (turn.Slot != seat.Slot)
        {
            UpdateMissedTurns(seat);
        }

        SetTurn(seat.Slot, seconds, other => other == seat ? state : "wait", [seat]);
    }

    /// <summary>
    /// Gives several players a turn at the same time. The game calls <see cref="EndTurn"/> when a player has finished, and goes on
    /// when <see cref="Seat.HasTurn"/> is false for all of them.
    /// </summary>
    protected void GiveTurns(IEnumerable<Seat> seats, string state, int seconds = 20)
    {
        Seat[] actingSeats = [.. seats];
        Array.ForEach(actingSeats, UpdateMissedTurns);
        SetTurn(-1, seconds, seat => actingSeats.Contains(seat) ? state : "wait", actingSeats);
    }

    /// <summary>Gives a player a turn with its own time limit. When the time is up, <see cref="MakeMoveFor"/> is called.</summary>
    protected void StartTurnClock(Seat seat, double seconds)
    {
        seat.HasTurn = true;
        seat.TurnEndTime = Server.Clock.Now + seconds;
        seat.WaitEndTime = Server.Clock.Now + (seat.IsAbsent || IsIdle(seat) ? Math.Min(seconds, IdleTurnSeconds) : seconds);
        RestartMoveTimer(seat);
    }

    /// <summary>Ends the turn of one player. Turns of other players continue.</summary>
    protected void EndTurn(Seat seat, string state = "wait")
    {
        StopTurnClock(seat);
        EnterState(seat, state);
    }

    private static void StopTurnClock(Seat seat)
    {
        seat.MoveTimer?.Stop();
        seat.HasTurn = false;
    }

    /// <summary>Restarts the timer that makes a move for the player if they do not act in time.</summary>
    protected void RestartMoveTimer(Seat seat)
    {
        const double GraceSeconds = 0.7; // a move sent at the last moment needs time to arrive
        seat.MoveTimer?.Stop();
        if (seat.HasTurn)
        {
            bool isWaitingForPlayer = (seat.Session != null || seat.IsDisconnected) && HasChoice(seat);
            // Calculated from the end time, so that players gain no time by sending requests or reconnecting.
            double remainingSeconds = Math.Max(0, seat.WaitEndTime + GraceSeconds - Server.Clock.Now);
            double secondsUntilMove = remainingSeconds;
            if (!isWaitingForPlayer)
            {
                double thinkSeconds = GetThinkSeconds(seat);
                secondsUntilMove = seat.IsBot ? thinkSeconds : Math.Min(remainingSeconds, thinkSeconds);
            }

            seat.MoveTimer = MatchTimers.After(secondsUntilMove, () =>
            {
                if (isWaitingForPlayer)
                {
                    RecordTimeout(seat);
                }

                MakeMoveFor(seat);
            });
        }
    }

    /// <summary>
    /// Whether the player can still decide anything in this turn. If not, the server soon moves for them, and the turn does not count
    /// as missed.
    /// </summary>
    protected virtual bool HasChoice(Seat seat) => true;

    // ---- idle players

    private const int MissedTurnsUntilIdle = 2, MaxIdleMatches = 3;

    /// <summary>The length of an idle player's turn.</summary>
    protected virtual double IdleTurnSeconds => 5;

    /// <summary>
    /// Returns whether the client, not the player, has sent this command because the time is nearly up. The turn then counts as missed.
    /// </summary>
    protected virtual bool IsSentAutomatically(string command, double remainingSeconds) => false;

    private static bool IsIdle(Seat seat) => seat.MissedTurns >= MissedTurnsUntilIdle;

    /// <summary>
    /// Whether the server plays this hand as a bot would. True for bots, absent players and idle players. For a player who only missed
    /// this turn, the server makes the simplest move.
    /// </summary>
    protected static bool IsPlayedByBot(Seat seat) => seat.Session == null || IsIdle(seat);

    /// <summary>Returns the reason why a player who does not have the turn cannot act.</summary>
    protected static string GetTurnError(Seat seat) => seat.HasTimedOut ? "Hết giờ." : "Chưa đến lượt của bạn.";

    // A player who sends a request during their turn is present, even if the request is refused.
    private void RecordActivity(Seat seat, string command)
    {
        if (seat.HasTurn && IsSentAutomatically(command, seat.WaitEndTime - Server.Clock.Now))
        {
            RecordTimeout(seat);
        }
        else if (seat.HasTurn)
        {
            MarkActive(seat);
        }
    }

    // Called when a player's turn begins. Their previous turn counts as missed if the last step of it timed out.
    private void UpdateMissedTurns(Seat seat)
    {
        seat.MissedTurns += seat.HasTimedOut ? 1 : 0;
        seat.HasTimedOut = false;

        // Players without Gold at risk are warned only once.
        if (seat.MissedTurns == MissedTurnsUntilIdle || (IsIdle(seat) && ledger.GetMaxLoss(seat.Player) > 0))
        {
            seat.Session?.SendEvent("ALERT", message =>
                message.WriteString($"Bạn để hết giờ liên tiếp nên lượt này chỉ có {IdleTurnSeconds} giây."));
        }
    }

    private void RecordTimeout(Seat seat)
    {
        seat.HasTimedOut = seat.Session != null;
        seat.HasTimedOutWithGoldAtRisk |= seat.HasTimedOut && ledger.GetMaxLoss(seat.Player) > 0;
    }

    /// <summary>Records that the player is present. Turns that they missed before no longer count.</summary>
    protected static void MarkActive(Seat seat)
    {
        seat.MissedTurns = 0;
        seat.HasTimedOut = false;
        seat.IdleMatches = 0;
    }

    // A player who is present gets the full time for the current turn.
    private void RestoreTurnTime(Seat seat)
    {
        if (seat.HasTurn && seat.WaitEndTime < seat.TurnEndTime)
        {
            seat.WaitEndTime = seat.TurnEndTime;
            BroadcastTurn();
        }

        RestartMoveTimer(seat);
    }

    // The server soon moves for a player who has left. A disconnected player has the rest of the turn to come back, at most 30 seconds.
    private void ShortenTurn(Seat seat)
    {
        const double MaxWaitSeconds = 30;
        seat.WaitEndTime = Math.Min(seat.WaitEndTime, Server.Clock.Now + MaxWaitSeconds);
        RestartMoveTimer(seat);
    }

    // Removes players who have made no move for several matches in a row, even if their clients are still connected.
    private void RemoveIdlePlayers()
    {
        foreach (Seat seat in Seats.Where(static seat => seat.HasTimedOutWithGoldAtRisk && !seat.HasActed).ToArray())
        {
            seat.IdleMatches++;
            if (seat.IdleMatches >= MaxIdleMatches)
            {
                RemovePlayer(seat.Session!, "Bạn để hết giờ suốt ba ván liền nên bị mời ra khỏi bàn.");
            }
        }
    }

    /// <summary>Returns after how many seconds the server makes a move for a bot or an absent player.</summary>
    protected virtual double GetThinkSeconds(Seat seat) => 0.9 + 2.4 * Math.Pow(Random.NextDouble(), 2);

    /// <summary>Makes a move for a bot, for a player who has left, or for a player whose time is up.</summary>
    protected abstract void MakeMoveFor(Seat seat);

    protected void EnterState(Seat seat, string state)
    {
        seat.State = state;
        seat.Session?.SendEvent("ENTER_STATE", message => message.WriteByte(StateOf(seat).Id));
    }
}

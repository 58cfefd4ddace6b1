namespace Korval.Practice;

/// <summary>Whose turn it is, how long he has, and what becomes of it when he sleeps.</summary>
public abstract partial class CardTable
{
    /// <summary>Starts the clock of a seat, or of all players (-1), and tells who may do what. Nobody is waited for.</summary>
    protected void SetTurn(int slot, int seconds, Func<Seat, string> getState) => SetTurn(slot, seconds, getState, []);

    private void SetTurn(int slot, int seconds, Func<Seat, string> getState, Seat[] actingSeats)
    {
        turn = (slot, seconds, Server.Clock.Now);
        foreach (Seat seat in PlayingSeats)
        {
            StopTurn(seat);
        }

        Array.ForEach(actingSeats, seat => StartTurnClock(seat, seconds));
        BroadcastTurn();
        foreach (Seat seat in PlayingSeats)
        {
            EnterState(seat, getState(seat));
        }
    }

    /// <summary>
    /// Gives one seat the turn, or the next step of the turn that it has. If nothing comes from there in time,
    /// <see cref="MakeMoveFor"/> is asked for a move.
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
    /// Lets several seats act at once, in any order. Each ends its part with <see cref="EndTurn"/>; when nobody is left who
    /// <see cref="Seat.HasTurn"/>, the game goes on.
    /// </summary>
    protected void GiveTurns(IEnumerable<Seat> seats, string state, int seconds = 20)
    {
        Seat[] actingSeats = [.. seats];
        Array.ForEach(actingSeats, UpdateMissedTurns);
        SetTurn(-1, seconds, seat => actingSeats.Contains(seat) ? state : "wait", actingSeats);
    }

    /// <summary>Gives a seat time of its own, from now on. <see cref="MakeMoveFor"/> is asked when it is over.</summary>
    protected void StartTurnClock(Seat seat, double seconds)
    {
        seat.HasTurn = true;
        seat.TurnEndTime = Server.Clock.Now + seconds;
        seat.WaitEndTime = Server.Clock.Now + (seat.IsAbsent || IsIdle(seat) ? Math.Min(seconds, IdleTurnSeconds) : seconds);
        WaitForMove(seat);
    }

    /// <summary>A seat has done its part; the others go on.</summary>
    protected void EndTurn(Seat seat, string state = "wait")
    {
        StopTurn(seat);
        EnterState(seat, state);
    }

    private static void StopTurn(Seat seat)
    {
        seat.MoveTimer?.Stop();
        seat.HasTurn = false;
    }

    /// <summary>Waits for what a seat does next in the turn that it has.</summary>
    protected void WaitForMove(Seat seat)
    {
        const double GraceSeconds = 0.7; // a move sent in the last moment is still under way
        seat.MoveTimer?.Stop();
        if (seat.HasTurn)
        {
            bool isWaitingForPlayer = (seat.Session != null || seat.IsDisconnected) && HasChoice(seat);
            double remainingSeconds = Math.Max(0, seat.WaitEndTime + GraceSeconds - Server.Clock.Now); // however often he presses, or comes and goes
            seat.MoveTimer = MatchTimers.After(isWaitingForPlayer ? remainingSeconds : seat.IsBot ? ThinkSeconds(seat) : Math.Min(remainingSeconds, ThinkSeconds(seat)), () =>
            {
                if (isWaitingForPlayer)
                {
                    RecordTimeout(seat);
                }

                MakeMoveFor(seat);
            });
        }
    }

    /// <summary>For who has the turn but nothing left to decide the house moves soon, and he has missed nothing.</summary>
    protected virtual bool HasChoice(Seat seat) => true;

    // ---- who sleeps, and who wakes up

    private const int MissedTurnsUntilIdle = 2, MaxIdleMatches = 3;

    /// <summary>How long the others wait for who sleeps.</summary>
    protected virtual double IdleTurnSeconds => 5;

    /// <summary>Clients send this by themselves, so shortly before the end of a turn, for who has forgotten it.</summary>
    protected virtual bool IsSentAutomatically(string command, double remainingSeconds) => false;

    private static bool IsIdle(Seat seat) => seat.MissedTurns >= MissedTurnsUntilIdle;

    /// <summary>
    /// His cards are played as a bot would: he is one, has gone or sleeps. Who is there and lets a single turn run out loses
    /// only that.
    /// </summary>
    protected static bool IsPlayedByBot(Seat seat) => seat.Session == null || IsIdle(seat);

    /// <summary>Why a seat that has not the turn may not act.</summary>
    protected static string GetTurnError(Seat seat) => seat.HasTimedOut ? "Hết giờ." : "Chưa đến lượt của bạn.";

    // Whoever presses something on his turn is there, also if it is refused.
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

    // A turn of several steps counts once, and not at all if he has done the last of them himself.
    private void UpdateMissedTurns(Seat seat)
    {
        (seat.MissedTurns, seat.HasTimedOut) = (seat.MissedTurns + (seat.HasTimedOut ? 1 : 0), false);
        if (seat.MissedTurns == MissedTurnsUntilIdle || (IsIdle(seat) && ledger.GetMaxLoss(seat.Player) > 0)) // who only looks on reads it once
        {
            seat.Session?.Push("ALERT", message => message.WriteString($"Bạn để hết giờ liên tiếp nên lượt này chỉ có {IdleTurnSeconds} giây."));
        }
    }

    private void RecordTimeout(Seat seat)
    {
        seat.HasTimedOut = seat.Session != null;
        seat.HasTimedOutAtRisk |= seat.HasTimedOut && ledger.GetMaxLoss(seat.Player) > 0;
    }

    /// <summary>He is there: what he has missed before is forgotten.</summary>
    protected static void MarkActive(Seat seat) => (seat.MissedTurns, seat.HasTimedOut, seat.IdleMatches) = (0, false, 0);

    // Who is there and awake has all the time of the turn that runs.
    private void RestoreTurnTime(Seat seat)
    {
        if (seat.HasTurn && seat.WaitEndTime < seat.TurnEndTime)
        {
            seat.WaitEndTime = seat.TurnEndTime;
            BroadcastTurn();
        }

        WaitForMove(seat);
    }

    // Who has gone is played for at once. Who was cut off has the rest of his turn to come back, and then little time.
    private void ShortenWait(Seat seat)
    {
        const double MaxWaitSeconds = 30;
        seat.WaitEndTime = Math.Min(seat.WaitEndTime, Server.Clock.Now + MaxWaitSeconds);
        WaitForMove(seat);
    }

    // Who has done nothing in some matches but let time run out is not there any more, whatever his client says.
    private void RemoveIdlePlayers()
    {
        foreach (Seat seat in Seats.Where(static seat => seat.HasTimedOutAtRisk && !seat.HasActed).ToArray())
        {
            if (++seat.IdleMatches >= MaxIdleMatches)
            {
                RemovePlayer(seat.Session!, "Bạn để hết giờ suốt ba ván liền nên bị mời ra khỏi bàn.");
            }
        }
    }

    /// <summary>How long a bot takes for its move.</summary>
    protected virtual double ThinkSeconds(Seat seat) => 0.9 + 2.4 * Math.Pow(Random.NextDouble(), 2);

    /// <summary>Moves for a bot, for a player who has gone or for one whose time is up.</summary>
    protected abstract void MakeMoveFor(Seat seat);

    protected void EnterState(Seat seat, string state)
    {
        seat.State = state;
        seat.Session?.Push("ENTER_STATE", message => message.WriteByte(StateOf(seat).Id));
    }
}

namespace Korval.Practice;

/// <summary>Whose turn it is, how long he has, and what becomes of it when he sleeps.</summary>
public abstract partial class CardTable
{
    /// <summary>Starts the clock of a seat, or of all players (-1), and tells who may do what. Nobody is waited for.</summary>
    protected void SetTurn(int slot, int seconds, Func<Seat, string> stateOf) => SetTurn(slot, seconds, stateOf, []);

    private void SetTurn(int slot, int seconds, Func<Seat, string> stateOf, Seat[] acting)
    {
        turn = (slot, seconds, Server.Clock.Now);
        foreach (Seat seat in Playing)
        {
            StopTurn(seat);
        }

        Array.ForEach(acting, seat => GiveTime(seat, seconds));
        TellTurn();
        foreach (Seat seat in Playing)
        {
            EnterState(seat, stateOf(seat));
        }
    }

    /// <summary>
    /// Gives one seat the turn, or the next step of the turn that it has. If nothing comes from there in time,
    /// <see cref="MoveFor"/> is asked for a move.
    /// </summary>
    protected void GiveTurn(Seat seat, string state, int seconds = 20)
    {
        if (turn.Slot != seat.Slot)
        {
            CountMissed(seat);
        }

        SetTurn(seat.Slot, seconds, other => other == seat ? state : "wait", [seat]);
    }

    /// <summary>
    /// Lets several seats act at once, in any order. Each ends its part with <see cref="EndTurn"/>; when nobody is left who
    /// <see cref="Seat.HasTurn"/>, the game goes on.
    /// </summary>
    protected void GiveTurns(IEnumerable<Seat> seats, string state, int seconds = 20)
    {
        Seat[] acting = [.. seats];
        Array.ForEach(acting, CountMissed);
        SetTurn(-1, seconds, seat => acting.Contains(seat) ? state : "wait", acting);
    }

    /// <summary>Gives a seat time of its own, from now on. <see cref="MoveFor"/> is asked when it is over.</summary>
    protected void GiveTime(Seat seat, double seconds)
    {
        seat.HasTurn = true;
        seat.TurnEnd = Server.Clock.Now + seconds;
        seat.WaitEnd = Server.Clock.Now + (seat.IsAbsent || IsAsleep(seat) ? Math.Min(seconds, SleeperSeconds) : seconds);
        AwaitMove(seat);
    }

    /// <summary>A seat has done its part; the others go on.</summary>
    protected void EndTurn(Seat seat, string state = "wait")
    {
        StopTurn(seat);
        EnterState(seat, state);
    }

    private static void StopTurn(Seat seat)
    {
        seat.Move?.Stop();
        seat.HasTurn = false;
    }

    /// <summary>Waits for what a seat does next in the turn that it has.</summary>
    protected void AwaitMove(Seat seat)
    {
        const double Grace = 0.7; // a move sent in the last moment is still under way
        seat.Move?.Stop();
        if (seat.HasTurn)
        {
            bool isAwaited = (seat.Session != null || seat.IsCut) && HasChoice(seat);
            double left = Math.Max(0, seat.WaitEnd + Grace - Server.Clock.Now); // however often he presses, or comes and goes
            seat.Move = UntilMatchEnds.After(isAwaited ? left : seat.IsBot ? ThinkSeconds(seat) : Math.Min(left, ThinkSeconds(seat)), () =>
            {
                if (isAwaited)
                {
                    Oversleep(seat);
                }

                MoveFor(seat);
            });
        }
    }

    /// <summary>For who has the turn but nothing left to decide the house moves soon, and he has missed nothing.</summary>
    protected virtual bool HasChoice(Seat seat) => true;

    // ---- who sleeps, and who wakes up

    private const int MostMissed = 2, MostMatchesSlept = 3;

    /// <summary>How long the others wait for who sleeps.</summary>
    protected virtual double SleeperSeconds => 5;

    /// <summary>Clients send this by themselves, so shortly before the end of a turn, for who has forgotten it.</summary>
    protected virtual bool SendsItself(string command, double secondsLeft) => false;

    private static bool IsAsleep(Seat seat) => seat.Missed >= MostMissed;

    /// <summary>
    /// His cards are played as a bot would: he is one, has gone or sleeps. Who is there and lets a single turn run out loses
    /// only that.
    /// </summary>
    protected static bool IsPlayedFor(Seat seat) => seat.Session == null || IsAsleep(seat);

    /// <summary>Why a seat that has not the turn may not act.</summary>
    protected static string TooLateOrEarly(Seat seat) => seat.HasSlept ? "Hết giờ." : "Chưa đến lượt của bạn.";

    // Whoever presses something on his turn is there, also if it is refused.
    private void NoteSign(Seat seat, string command)
    {
        if (seat.HasTurn && SendsItself(command, seat.WaitEnd - Server.Clock.Now))
        {
            Oversleep(seat);
        }
        else if (seat.HasTurn)
        {
            WakeUp(seat);
        }
    }

    // A turn of several steps counts once, and not at all if he has done the last of them himself.
    private void CountMissed(Seat seat)
    {
        (seat.Missed, seat.HasSlept) = (seat.Missed + (seat.HasSlept ? 1 : 0), false);
        if (seat.Missed == MostMissed || (IsAsleep(seat) && ledger.Risk(seat.Player) > 0)) // who only looks on reads it once
        {
            seat.Session?.Push("ALERT", note => note.WriteString($"Bạn để hết giờ liên tiếp nên lượt này chỉ có {SleeperSeconds} giây."));
        }
    }

    private void Oversleep(Seat seat)
    {
        seat.HasSlept = seat.Session != null;
        seat.HasSleptAtStake |= seat.HasSlept && ledger.Risk(seat.Player) > 0;
    }

    /// <summary>He is there: what he has missed before is forgotten.</summary>
    protected static void WakeUp(Seat seat) => (seat.Missed, seat.HasSlept, seat.MatchesSlept) = (0, false, 0);

    // Who is there and awake has all the time of the turn that runs.
    private void GiveWholeTime(Seat seat)
    {
        if (seat.HasTurn && seat.WaitEnd < seat.TurnEnd)
        {
            seat.WaitEnd = seat.TurnEnd;
            TellTurn();
        }

        AwaitMove(seat);
    }

    // Who has gone is played for at once. Who was cut off has the rest of his turn to come back, and then little time.
    private void WaitFor(Seat gone)
    {
        const double LongestWait = 30;
        gone.WaitEnd = Math.Min(gone.WaitEnd, Server.Clock.Now + LongestWait);
        AwaitMove(gone);
    }

    // Who has done nothing in some matches but let time run out is not there any more, whatever his client says.
    private void SendSleepersAway()
    {
        foreach (Seat seat in Seats.Where(static seat => seat.HasSleptAtStake && !seat.HasActed).ToArray())
        {
            if (++seat.MatchesSlept >= MostMatchesSlept)
            {
                SendAway(seat.Session!, "Bạn để hết giờ suốt ba ván liền nên bị mời ra khỏi bàn.");
            }
        }
    }

    /// <summary>How long a bot takes for its move.</summary>
    protected virtual double ThinkSeconds(Seat seat) => 0.9 + 2.4 * Math.Pow(Random.NextDouble(), 2);

    /// <summary>Moves for a bot, for a player who has gone or for one whose time is up.</summary>
    protected abstract void MoveFor(Seat seat);

    protected void EnterState(Seat seat, string state)
    {
        seat.State = state;
        seat.Session?.Push("ENTER_STATE", note => note.WriteByte(StateOf(seat).Id));
    }
}

namespace Korval.Practice;

/// <summary>Whose turn it is, how long he has, and what becomes of it when he sleeps.</summary>
public abstract partial class CardTable
{
    /// <summary>Starts the clock of a seat, or of all players (-1), and tells who may do what. Nobody is waited for yet.</summary>
    protected void SetTurn(int slot, int seconds, Func<Seat, string> stateOf)
    {
        turn = (slot, seconds, Server.Clock.Now);
        TellTurn();
        foreach (Seat seat in Playing)
        {
            EndTurn(seat, stateOf(seat));
        }
    }

    /// <summary>Gives one seat the turn. If nothing comes from there in time, <see cref="MoveFor"/> is asked for a move.</summary>
    protected void GiveTurn(Seat seat, string state, int seconds = 20)
    {
        SetTurn(seat.Slot, (int)TimeOf(seat, seconds), other => other == seat ? state : "wait");
        GiveTime(seat, seconds);
    }

    /// <summary>
    /// Lets several seats act at once, in any order. Each ends its part with <see cref="EndTurn"/>; when nobody is left who
    /// <see cref="Seat.HasTurn"/>, the game goes on.
    /// </summary>
    protected void GiveTurns(IEnumerable<Seat> seats, string state, int seconds = 20)
    {
        Seat[] acting = [.. seats];
        SetTurn(-1, seconds, seat => acting.Contains(seat) ? state : "wait");
        foreach (Seat seat in acting)
        {
            GiveTime(seat, seconds);
            if (TimeOf(seat, seconds) is var left && left < seconds)
            {
                seat.Session?.Push("SET_TURN", note => WriteTurn(note, -1, seconds, (int)(seconds - left))); // as if he came late
            }
        }
    }

    /// <summary>Gives a seat time of its own, from now on. <see cref="MoveFor"/> is asked when it is over.</summary>
    protected void GiveTime(Seat seat, double seconds)
    {
        seat.HasTurn = true;
        seat.TurnEnd = Server.Clock.Now + TimeOf(seat, seconds);
        AwaitMove(seat);
    }

    /// <summary>A seat has done its part; the others go on.</summary>
    protected void EndTurn(Seat seat, string state = "wait")
    {
        seat.Move?.Stop();
        seat.HasTurn = false;
        EnterState(seat, state);
    }

    private void AwaitMove(Seat seat)
    {
        const double Grace = 0.7; // a move sent in the last moment is still under way
        seat.Move?.Stop();
        if (seat.HasTurn)
        {
            bool hasOwnTime = seat.Session != null || seat.IsCut;
            seat.Move = UntilMatchEnds.After(hasOwnTime ? seat.TurnEnd + Grace - Server.Clock.Now : ThinkSeconds(seat), () =>
            {
                seat.Missed += seat.IsBot ? 0 : 1;
                MoveFor(seat);
            });
        }
    }

    // ---- who sleeps

    private const int MostMissed = 2;

    /// <summary>How long the others wait for who sleeps.</summary>
    protected virtual double SleeperSeconds => 5;

    /// <summary>The last seconds of a turn, in which clients act by themselves for who has forgotten it.</summary>
    protected virtual double LastSeconds => 1.5;

    private double TimeOf(Seat seat, double seconds) => seat.Missed < MostMissed ? seconds : Math.Min(seconds, SleeperSeconds);

    private bool IsNearlyOver(Seat seat) => seat.HasTurn && seat.TurnEnd - Server.Clock.Now < LastSeconds;

    private static void NoteAct(Seat seat, bool isLate) => (seat.HasActed, seat.Missed) = isLate ? (seat.HasActed, seat.Missed + 1) : (true, 0);

    // Who has gone is played for at once. Who was cut off has the rest of his turn to come back, and then little time.
    private void FallAsleep(Seat seat)
    {
        const double LongestWait = 30;
        seat.Missed = MostMissed;
        seat.TurnEnd = Math.Min(seat.TurnEnd, Server.Clock.Now + LongestWait);
        AwaitMove(seat);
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

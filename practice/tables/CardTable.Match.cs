namespace Korval.Practice;

/// <summary>The way of a match: countdown, deal, turns, pay-out, and a rest before the next one.</summary>
public abstract partial class CardTable
{
    private enum Phase
    {
        /// <summary>For players, or for somebody who looks.</summary>
        Waiting,
        Countdown,
        Match,

        /// <summary>The results are shown.</summary>
        Rest,
    }

    private Phase phase;
    private bool isWatched;
    private (int Slot, int Seconds, double Since) turn = (-1, 0, 0);
    private Clock.Alarm? move;

    protected virtual int LeastPlayers => 2;

    /// <summary>Short when nobody is missing.</summary>
    protected virtual int CountdownSeconds => Seats.Count() == SeatCount ? 4 : 6;

    /// <summary>Clients clear the table five seconds after the results.</summary>
    protected virtual double RestSeconds => 5.5;

    /// <summary>Calls that end with the match.</summary>
    protected Alarms UntilMatchEnds { get; }

    // ---- before a match

    /// <summary>Between two matches: watchers sit down, bots come, and when there are enough the countdown runs.</summary>
    private void Arrange()
    {
        if (phase is Phase.Match or Phase.Rest)
        {
            return;
        }

        foreach (Session watcher in watchers.ToArray())
        {
            if (SitDown(watcher))
            {
                watchers.Remove(watcher);
            }
        }

        ExpectBot();
        bool enough = isWatched && Seats.Count() >= LeastPlayers;
        if (enough && phase == Phase.Waiting)
        {
            phase = Phase.Countdown;
            turn = (-2, CountdownSeconds, Server.Clock.Now);
            TellTurn();
            UntilMatchEnds.After(turn.Seconds, Begin);
        }
        else if (!enough && phase == Phase.Countdown)
        {
            phase = Phase.Waiting;
            UntilMatchEnds.Stop();
            turn = (-2, 0, 0);
            TellTurn();
        }
    }

    private void Begin()
    {
        phase = Phase.Match;
        turn = (-1, 0, 0);
        foreach (Seat seat in Seats)
        {
            seat.Plays = true;
        }

        Deal();
    }

    /// <summary>Deals, tells it with <see cref="TellStart"/> and goes on from there until <see cref="EndMatch"/>.</summary>
    protected abstract void Deal();

    // ---- turns

    /// <summary>Starts the clock of a seat, or of all players (-1), and tells who may do what.</summary>
    protected void SetTurn(int slot, int seconds, Func<Seat, string> stateOf)
    {
        move?.Stop();
        turn = (slot, seconds, Server.Clock.Now);
        TellTurn();
        foreach (Seat seat in Playing)
        {
            EnterState(seat, stateOf(seat));
        }
    }

    /// <summary>Gives one seat the turn. If nothing comes from there in time, <see cref="MoveFor"/> is asked for a move.</summary>
    protected void GiveTurn(Seat seat, string state, string others = "wait", int seconds = 20)
    {
        SetTurn(seat.Slot, seconds, other => other == seat ? state : others);
        AwaitMove(seat);
    }

    private void AwaitMove(Seat seat)
    {
        const double Grace = 0.7; // a move sent in the last moment is still under way
        double left = turn.Since + turn.Seconds + Grace - Server.Clock.Now;
        move?.Stop();
        move = UntilMatchEnds.After(seat.Session != null ? left : ThinkSeconds(seat), () => MoveFor(seat));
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

    // ---- after a match

    /// <summary>A player's result. The client has words for the places 1 and 4, whatever the number of players.</summary>
    protected sealed record Result(Seat Seat, int Place, long Owed);

    /// <summary>Pays out, tells the results and rests.</summary>
    /// <param name="results">What each has won or lost, adding up to zero.</param>
    /// <param name="text">A last word that some tables show.</param>
    protected void EndMatch(IReadOnlyList<Result> results, string text = "")
    {
        UntilMatchEnds.Stop();
        phase = Phase.Rest;
        turn = (-1, 0, 0);
        long[] changes = Settlement.Pay([.. results.Select(result => result.Owed)], [.. results.Select(result => result.Seat.Player.Gold)]);
        Everyone("GAMEOVER", note =>
        {
            note.WriteByte(results.Count);
            for (int i = 0; i < results.Count; i++)
            {
                note.WriteByte(results[i].Seat.Slot).WriteByte(results[i].Place).WriteLong(changes[i]);
            }

            note.WriteString(text);
        });
        for (int i = 0; i < results.Count; i++)
        {
            Pay(results[i].Seat, changes[i]);
        }

        foreach (Seat seat in Seats)
        {
            seat.Plays = false;
            seat.State = TableState.Waiting.Name;
        }

        UntilMatchEnds.After(RestSeconds, Rise);
    }

    /// <summary>Changes a player's Gold and shows it to the whole table.</summary>
    protected void Pay(Seat seat, long gold)
    {
        if (seat.IsBot)
        {
            seat.Player.Gold += gold;
        }
        else
        {
            Server.Pay(seat.Player, gold); // tells the player himself
        }

        foreach (Session session in Sessions.Where(session => session != seat.Session))
        {
            session.Push("BALANCE_CHANGED", note => note.WriteByte(seat.Slot).WriteLong(seat.Player.Gold).WriteLong(seat.Player.Man));
        }
    }

    // The results have been seen: who has gone or cannot pay any more leaves his seat, and now and then a bot has had enough.
    private void Rise()
    {
        foreach (Seat seat in Seats.ToArray())
        {
            bool isPoor = seat.Player.Gold < Order.Bet;
            if (seat.IsAbsent || (seat.IsBot && (isPoor || Random.Next(9) == 0)))
            {
                Vacate(seat);
            }
            else if (isPoor)
            {
                SendAway(seat.Session!, "Bạn không đủ Gold để chơi tiếp ở bàn này.");
            }
        }

        phase = Phase.Waiting;
        if (Sessions.Any())
        {
            Arrange();
        }
        else
        {
            Close();
        }
    }
}

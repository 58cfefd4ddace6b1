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

    /// <summary>What the match has moved up to now: stakes and prizes.</summary>
    private readonly Ledger ledger;

    protected virtual int LeastPlayers => 2;

    /// <summary>Short when nobody is missing.</summary>
    private int CountdownSeconds => Seats.Count() == SeatCount ? 4 : 6;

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
        RemovePoor(); // a window can have cost somebody his Gold meanwhile
        if (Seats.Count() < LeastPlayers)
        {
            Reopen();
            return;
        }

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
        SetTurn(seat.Slot, seconds, other => other == seat ? state : "wait");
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
        Array.ForEach(acting, seat => GiveTime(seat, seconds));
    }

    /// <summary>Gives a seat time of its own, from now on. <see cref="MoveFor"/> is asked when it is over.</summary>
    protected void GiveTime(Seat seat, double seconds)
    {
        seat.HasTurn = true;
        seat.TurnEnd = Server.Clock.Now + seconds;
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
            seat.Move = UntilMatchEnds.After(seat.Session != null ? seat.TurnEnd + Grace - Server.Clock.Now : ThinkSeconds(seat), () => MoveFor(seat));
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

    // ---- after a match

    /// <summary>A player's result. The client has words for the places 1 and 4, whatever the number of players.</summary>
    /// <param name="Owed">What the whole match has brought him, with all that he has staked in it.</param>
    protected sealed record Result(Seat Seat, int Place, long Owed);

    /// <summary>Pays out, tells the results and rests.</summary>
    /// <param name="results">Everybody who has staked something, adding up to zero.</param>
    /// <param name="text">A last word that some tables show.</param>
    protected void EndMatch(IReadOnlyList<Result> results, string text = "")
    {
        long[] changes = Settle(results);
        Everyone("GAMEOVER", note =>
        {
            note.WriteByte(results.Count);
            for (int i = 0; i < results.Count; i++)
            {
                note.WriteByte(results[i].Seat.Slot).WriteByte(results[i].Place).WriteLong(changes[i]);
            }

            note.WriteString(text);
        });
        PayOut(results, changes);
        Rest();
    }

    /// <summary>What the results come to when nobody pays more than he has. For games that tell them before the match ends.</summary>
    protected long[] Settle(IReadOnlyList<Result> results) => Settlement.Pay(
        [.. results.Select(result => result.Owed)], [.. results.Select(result => result.Seat.Player.Gold - ledger[result.Seat.Player])]);

    /// <summary>Moves what has not moved during the match.</summary>
    /// <param name="results">Everybody who has staked something.</param>
    /// <param name="changes">What they have been settled to.</param>
    /// <param name="tellAfter">Seconds until the table sees the new balances.</param>
    protected void PayOut(IReadOnlyList<Result> results, long[] changes, double tellAfter = 0)
    {
        for (int i = 0; i < results.Count; i++)
        {
            Seat seat = results[i].Seat;
            Pay(seat, changes[i] - ledger[seat.Player], tellAfter);
            if (!seat.IsBot)
            {
                Server.History.Add(seat.Player, Order.Game.Code, Order.Game.Name, Order.Bet, changes[i]);
            }
        }
    }

    /// <summary>The match is over; its results are seen for a while.</summary>
    protected void Rest()
    {
        ledger.Close();
        UntilMatchEnds.Stop();
        phase = Phase.Rest;
        turn = (-1, 0, 0);
        foreach (Seat seat in Seats)
        {
            seat.Plays = seat.HasTurn = false;
            seat.State = TableState.Waiting.Name;
        }

        UntilMatchEnds.After(RestSeconds, Rise);
    }

    /// <summary>Takes a stake, shows it to the whole table, and refuses what the player cannot pay.</summary>
    protected void Take(Seat seat, long gold)
    {
        ledger.Take(seat.Player, gold);
        TellGold(seat);
    }

    /// <summary>Changes a player's Gold and shows it to the whole table.</summary>
    protected void Pay(Seat seat, long gold, double tellAfter = 0)
    {
        ledger.Pay(seat.Player, gold, tellAfter);
        if (tellAfter > 0)
        {
            UntilMatchEnds.After(tellAfter, () => TellGold(seat));
        }
        else
        {
            TellGold(seat);
        }
    }

    // The player himself has been told already.
    private void TellGold(Seat seat)
    {
        foreach (Session session in Sessions.Where(session => session != seat.Session).ToArray())
        {
            session.Push("BALANCE_CHANGED", note => note.WriteByte(seat.Slot).WriteLong(seat.Player.Gold).WriteLong(seat.Player.Man));
        }
    }

    // ---- faults

    private void Guard(Action step)
    {
        try
        {
            step();
        }
        catch (Exception fault)
        {
            CallOff(fault);
        }
    }

    /// <summary>A fault in the game's own code costs this match: all stakes go back, and the next one begins.</summary>
    private void CallOff(Exception fault)
    {
        Server.Log.Error($"Table {Order.Path} has stumbled.", fault);
        if (phase == Phase.Match)
        {
            ledger.GiveBack();
            foreach (Seat seat in Playing)
            {
                TellGold(seat);
                EndTurn(seat, TableState.Waiting.Name);
            }

            Everyone("GAMEOVER", static note => note.WriteByte(0).WriteString(""));
            Everyone("ALERT", static note => note.WriteString("Ván này bị hủy do lỗi hệ thống. Gold của bạn được trả lại đủ."));
        }

        Rest();
    }

    // The results have been seen: who has gone or cannot pay any more leaves his seat, and now and then a bot has had enough.
    private void Rise()
    {
        foreach (Seat seat in Seats.Where(seat => seat.IsAbsent || (seat.IsBot && Random.Next(9) == 0)).ToArray())
        {
            Vacate(seat);
        }

        RemovePoor();
        Reopen();
    }

    private void Reopen()
    {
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

    private void RemovePoor()
    {
        phase = Phase.Rest; // nothing begins while they go
        foreach (Seat seat in Seats.Where(seat => seat.Player.Gold < Order.Bet).ToArray())
        {
            if (seat.Session != null)
            {
                SendAway(seat.Session, "Bạn không đủ Gold để chơi tiếp ở bàn này.");
            }
            else
            {
                Vacate(seat);
            }
        }
    }
}

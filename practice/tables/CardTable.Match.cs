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
    private double begins; // the next match, while they count down to it
    private (int Slot, int Seconds, double Since) turn = (-1, 0, 0);

    /// <summary>What the match has moved up to now, stakes and prizes, and what it can still cost.</summary>
    private readonly Ledger ledger;

    private (Result Result, long Change)[] decided = [];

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
        bool enough = isWatched && Seats.Count() >= LeastPlayers && !AwaitsGuests;
        if (enough && phase == Phase.Waiting)
        {
            phase = Phase.Countdown;
            begins = Server.Clock.Now + CountdownSeconds;
            Everyone("SET_TURN", WriteCountdown);
            UntilMatchEnds.After(CountdownSeconds, Begin);
        }
        else if (!enough && phase == Phase.Countdown)
        {
            phase = Phase.Waiting;
            UntilMatchEnds.Stop();
            Everyone("SET_TURN", WriteCountdown);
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

        ChooseOwner();
        ForgetGuests();
        phase = Phase.Match;
        foreach (Seat seat in Seats)
        {
            (seat.Plays, seat.HasActed, seat.HasSleptAtStake) = (true, false, false);
        }

        foreach (Seat seat in Playing)
        {
            Hold(seat, MostLoss);
        }

        Deal();
    }

    /// <summary>Between two matches, for games whose owner changes.</summary>
    protected virtual void ChooseOwner() { }

    /// <summary>
    /// The most that a match can cost a seat. Games that settle at the end name it: nobody loses more, and as long as they play
    /// it can be staked nowhere else. Those that take each stake at once need not.
    /// </summary>
    protected virtual long MostLoss => 0;

    /// <summary>Holds so much of a purse for this match, in the place of what has been held.</summary>
    protected void Hold(Seat seat, long gold) => ledger.Hold(seat.Player, gold);

    /// <summary>What a seat can pay here: all that is free, and what is held for this match.</summary>
    protected long PurseOf(Seat seat) => Server.Free(seat.Player) + ledger.Held(seat.Player);

    /// <summary>Deals, tells it with <see cref="TellStart"/> and goes on from there until <see cref="EndMatch(string)"/>.</summary>
    protected abstract void Deal();

    /// <summary>Each shuffled deck passes through here before it is dealt.</summary>
    protected T[] Cut<T>(T[] deck)
    {
        Server.Options.Stacks?.Invoke(deck);
        return deck;
    }

    // ---- after a match

    /// <summary>A player's result. The client has words for the places 1 and 4, whatever the number of players.</summary>
    /// <param name="Owed">What the whole match has brought him, with all that he has staked in it.</param>
    protected sealed record Result(Seat Seat, int Place, long Owed);

    /// <summary>
    /// What one wins from another, or loses to him: no more than either risks in this match, so that nobody plays for much with
    /// little.
    /// </summary>
    protected long Between(Seat one, Seat other, long gold)
    {
        long most = Math.Min(ledger.Risk(one.Player), ledger.Risk(other.Player));
        return Math.Clamp(gold, -most, most);
    }

    /// <summary>
    /// The sums of a game in which each settles with each: nobody wins more than he risks. He would lose that much to all
    /// together, but could win it from every one.
    /// </summary>
    protected IEnumerable<(Seat Seat, long Gold)> WithinRisk(IReadOnlyList<(Seat Seat, long Gold)> sums) => sums
        .Zip(Settlement.Pay([.. sums.Select(static sum => -sum.Gold)], [.. sums.Select(sum => ledger.Risk(sum.Seat.Player))]), static (sum, lost) => (sum.Seat, -lost));

    /// <summary>
    /// Pays out, as soon as nothing can change any more: from now on the match cannot be called off. The table hears of the
    /// Gold with <see cref="TellResults"/>, when it has seen why.
    /// </summary>
    /// <param name="results">Everybody who has staked something, adding up to zero.</param>
    /// <returns>What they come to when nobody pays more than he risks.</returns>
    protected long[] Decide(IReadOnlyList<Result> results)
    {
        long[] changes = Settlement.Pay([.. results.Select(static result => result.Owed)], [.. results.Select(result => ledger.Risk(result.Seat.Player))]);
        decided = [.. results.Zip(changes)];
        foreach ((Result result, long change) in decided)
        {
            Account player = result.Seat.Player;
            result.Seat.Untold = change - ledger[player];
            ledger.Pay(player, result.Seat.Untold, tell: false);
            if (!result.Seat.IsBot)
            {
                Server.History.Add(player, Order.Game.Code, Order.Game.Name, Order.Bet, change);
            }
        }

        ledger.Close();
        return changes;
    }

    protected void TellResults()
    {
        foreach ((Result result, _) in decided)
        {
            result.Seat.Untold = 0;
            Server.TellBalance(result.Seat.Player);
        }
    }

    /// <summary>Tells what has been decided, and rests.</summary>
    /// <param name="text">A last word that some tables show.</param>
    protected void EndMatch(string text = "")
    {
        TellEnd(decided, text);
        TellResults();
        Rest();
    }

    /// <summary>The same, for a match that is decided only now.</summary>
    protected void EndMatch(IReadOnlyList<Result> results, string text = "")
    {
        Decide(results);
        EndMatch(text);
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
            if (seat.IsCut)
            {
                Server.TellBalance(seat.Player); // he can choose among all bets again
            }
        }

        if (Server.Options.IsCurt)
        {
            Everyone("SET_TURN", note => WriteTurn(note, -2, (int)RestSeconds + CountdownSeconds, 0));
            UntilMatchEnds.After(RestSeconds * Random.NextDouble(), ChangeBots);
        }

        UntilMatchEnds.After(RestSeconds, Rise);
    }

    /// <summary>Takes a stake, and refuses what the player cannot pay.</summary>
    protected void Take(Seat seat, long gold) => ledger.Take(seat.Player, gold);

    protected void Pay(Seat seat, long gold) => ledger.Pay(seat.Player, gold);

    /// <summary>Shows all others at the table what a player has, if he sits here.</summary>
    internal void TellGold(Account player)
    {
        if (SeatOf(player) is { } seat)
        {
            foreach (Session session in Sessions.Where(session => session != seat.Session))
            {
                PracticeServer.TellBalance(session, player, seat.Gold, seat.Slot);
            }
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
            TellResults(); // if it had been decided they stand
            foreach (Seat seat in Playing)
            {
                EndTurn(seat, TableState.Waiting.Name);
            }

            TellEnd([]);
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

        SendSleepersAway();
        RemovePoor();
        if (Owner != null)
        {
            ChooseOwner();
        }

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
        foreach (Seat seat in Seats.Where(seat => Server.Free(seat.Player) < Order.Bet && (seat.IsBot || Order.Game.LeastBets > 0)).ToArray())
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

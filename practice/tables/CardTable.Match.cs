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
        Pause,
    }

    private Phase phase;
    private bool isWatched;
    private double nextMatchTime; // the next match, while they count down to it
    private (int Slot, int Seconds, double StartTime) turn = (-1, 0, 0);

    /// <summary>What the match has moved up to now, stakes and prizes, and what it can still cost.</summary>
    private readonly Ledger ledger;

    private (Result Result, long Change)[] decidedResults = [];

    protected virtual int MinPlayers => 2;

    /// <summary>Short when nobody is missing.</summary>
    private int CountdownSeconds => Seats.Count() == SeatCount ? 4 : 6;

    /// <summary>Clients clear the table five seconds after the results.</summary>
    protected virtual double PauseSeconds => 5.5;

    /// <summary>Calls that end with the match.</summary>
    protected Timers MatchTimers { get; }

    // ---- before a match

    /// <summary>Between two matches: watchers sit down, bots come, and when there are enough the countdown runs.</summary>
    private void PrepareNextMatch()
    {
        if (phase is Phase.Match or Phase.Pause)
        {
            return;
        }

        foreach (Session watcher in watchers.ToArray())
        {
            if (TrySitDown(watcher))
            {
                watchers.Remove(watcher);
            }
        }

        ScheduleBot();
        bool canBegin = isWatched && Seats.Count() >= MinPlayers && !IsWaitingForGuests;
        if (canBegin && phase == Phase.Waiting)
        {
            phase = Phase.Countdown;
            nextMatchTime = Server.Clock.Now + CountdownSeconds;
            Broadcast("SET_TURN", WriteCountdown);
            MatchTimers.After(CountdownSeconds, BeginMatch);
        }
        else if (!canBegin && phase == Phase.Countdown)
        {
            phase = Phase.Waiting;
            MatchTimers.Stop();
            Broadcast("SET_TURN", WriteCountdown);
        }
    }

    private void BeginMatch()
    {
        RemovePlayersShortOfGold(); // a window can have cost somebody his Gold meanwhile
        if (Seats.Count() < MinPlayers)
        {
            WaitForNextMatch();
            return;
        }

        SelectOwner();
        ForgetGuests();
        phase = Phase.Match;
        foreach (Seat seat in Seats)
        {
            (seat.IsPlaying, seat.HasActed, seat.HasTimedOutAtRisk) = (true, false, false);
        }

        foreach (Seat seat in PlayingSeats)
        {
            SetReserved(seat, InitialReserve);
        }

        Deal();
    }

    /// <summary>Between two matches, for games whose owner changes.</summary>
    protected virtual void SelectOwner() { }

    /// <summary>
    /// The most that a match can cost a seat. Games that settle at the end name it: nobody loses more, and as long as they play
    /// it can be staked nowhere else. Those that take each stake at once need not.
    /// </summary>
    protected virtual long InitialReserve => 0;

    /// <summary>Holds so much of a purse for this match, in the place of what has been held.</summary>
    protected void SetReserved(Seat seat, long gold) => ledger.SetReserved(seat.Player, gold);

    /// <summary>What a seat can pay here: all that is free, and what is held for this match.</summary>
    protected long GetAvailableGold(Seat seat) => Server.GetFreeGold(seat.Player) + ledger.GetReserved(seat.Player);

    /// <summary>Deals, tells it with <see cref="BroadcastMatchStart"/> and goes on from there until <see cref="EndMatch(string)"/>.</summary>
    protected abstract void Deal();

    /// <summary>Each shuffled deck passes through here before it is dealt.</summary>
    protected T[] ArrangeDeckForTests<T>(T[] deck)
    {
        Server.Options.ArrangeDeck?.Invoke(deck);
        return deck;
    }

    // ---- after a match

    /// <summary>A player's result. The client has words for the places 1 and 4, whatever the number of players.</summary>
    /// <param name="NetWin">What the whole match has brought him, with all that he has staked in it.</param>
    protected sealed record Result(Seat Seat, int Grade, long NetWin);

    /// <summary>
    /// What one wins from another, or loses to him: no more than either risks in this match, so that nobody plays for much with
    /// little.
    /// </summary>
    protected long LimitToRisk(Seat seat, Seat other, long gold)
    {
        long limit = Math.Min(ledger.GetMaxLoss(seat.Player), ledger.GetMaxLoss(other.Player));
        return Math.Clamp(gold, -limit, limit);
    }

    /// <summary>
    /// The sums of a game in which each settles with each: nobody wins more than he risks. He would lose that much to all
    /// together, but could win it from every one.
    /// </summary>
    protected IEnumerable<(Seat Seat, long Gold)> LimitWins(IReadOnlyList<(Seat Seat, long Gold)> netWins) => netWins
        .Zip(Settlement.CalculateChanges([.. netWins.Select(static netWin => -netWin.Gold)], [.. netWins.Select(netWin => ledger.GetMaxLoss(netWin.Seat.Player))]), static (netWin, negatedChange) => (netWin.Seat, -negatedChange));

    /// <summary>
    /// Pays out, as soon as nothing can change any more: from now on the match cannot be called off. The table hears of the
    /// Gold with <see cref="ShowPendingGold"/>, when it has seen why.
    /// </summary>
    /// <param name="results">Everybody who has staked something, adding up to zero.</param>
    /// <returns>What they come to when nobody pays more than he risks.</returns>
    protected long[] SettleResults(IReadOnlyList<Result> results)
    {
        long[] changes = Settlement.CalculateChanges([.. results.Select(static result => result.NetWin)], [.. results.Select(result => ledger.GetMaxLoss(result.Seat.Player))]);
        decidedResults = [.. results.Zip(changes)];
        foreach ((Result result, long change) in decidedResults)
        {
            Account player = result.Seat.Player;
            result.Seat.PendingGold = change - ledger[player];
            ledger.Pay(player, result.Seat.PendingGold, notify: false);
            if (!result.Seat.IsBot)
            {
                Server.History.AddPlay(player, Settings.Game.Code, Settings.Game.Name, Settings.Bet, change);
            }
        }

        ledger.Close();
        return changes;
    }

    protected void ShowPendingGold()
    {
        foreach ((Result result, _) in decidedResults)
        {
            result.Seat.PendingGold = 0;
            Server.SendBalance(result.Seat.Player);
        }
    }

    /// <summary>Tells what has been decided, and rests.</summary>
    /// <param name="text">A last word that some tables show.</param>
    protected void EndMatch(string text = "")
    {
        BroadcastMatchEnd(decidedResults, text);
        ShowPendingGold();
        PauseAfterMatch();
    }

    /// <summary>The same, for a match that is decided only now.</summary>
    protected void EndMatch(IReadOnlyList<Result> results, string text = "")
    {
        SettleResults(results);
        EndMatch(text);
    }

    /// <summary>The match is over; its results are seen for a while.</summary>
    protected void PauseAfterMatch()
    {
        ledger.Close();
        MatchTimers.Stop();
        phase = Phase.Pause;
        turn = (-1, 0, 0);
        foreach (Seat seat in Seats)
        {
            seat.IsPlaying = seat.HasTurn = false;
            seat.State = TableState.Waiting.Name;
            if (seat.IsDisconnected)
            {
                Server.SendBalance(seat.Player); // he can choose among all bets again
            }
        }

        if (Server.Options.UsesUnusualTableBehaviour)
        {
            Broadcast("SET_TURN", message => WriteTurn(message, -2, (int)PauseSeconds + CountdownSeconds, 0));
            MatchTimers.After(PauseSeconds * Random.NextDouble(), ReplaceBot);
        }

        MatchTimers.After(PauseSeconds, EndPause);
    }

    /// <summary>Takes a stake, and refuses what the player cannot pay.</summary>
    protected void Take(Seat seat, long gold) => ledger.Take(seat.Player, gold);

    protected void Pay(Seat seat, long gold) => ledger.Pay(seat.Player, gold);

    /// <summary>Shows all others at the table what a player has, if he sits here.</summary>
    internal void BroadcastBalance(Account player)
    {
        if (SeatOf(player) is { } seat)
        {
            foreach (Session session in Sessions.Where(session => session != seat.Session))
            {
                PracticeServer.SendBalance(session, player, seat.Gold, seat.Slot);
            }
        }
    }

    // ---- faults

    private void RunSafely(Action step)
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

    /// <summary>A fault in the game's own code costs this match: all stakes go back, and the next one begins.</summary>
    private void CancelMatch(Exception exception)
    {
        Server.Log.Error($"Table {Settings.Path} has stumbled.", exception);
        if (phase == Phase.Match)
        {
            ledger.RefundAll();
            ShowPendingGold(); // if it had been decided they stand
            foreach (Seat seat in PlayingSeats)
            {
                EndTurn(seat, TableState.Waiting.Name);
            }

            BroadcastMatchEnd([]);
            Broadcast("ALERT", static message => message.WriteString("Ván này bị hủy do lỗi hệ thống. Gold của bạn được trả lại đủ."));
        }

        PauseAfterMatch();
    }

    // The results have been seen: who has gone or cannot pay any more leaves his seat, and now and then a bot has had enough.
    private void EndPause()
    {
        foreach (Seat seat in Seats.Where(seat => seat.IsAbsent || (seat.IsBot && Random.Next(9) == 0)).ToArray())
        {
            Vacate(seat);
        }

        RemoveIdlePlayers();
        RemovePlayersShortOfGold();
        if (Owner != null)
        {
            SelectOwner();
        }

        WaitForNextMatch();
    }

    private void WaitForNextMatch()
    {
        phase = Phase.Waiting;
        if (Sessions.Any())
        {
            PrepareNextMatch();
        }
        else
        {
            Close();
        }
    }

    private void RemovePlayersShortOfGold()
    {
        phase = Phase.Pause; // nothing begins while they go
        foreach (Seat seat in Seats.Where(seat => Server.GetFreeGold(seat.Player) < Settings.Bet && (seat.IsBot || Settings.Game.MinBalanceInBets > 0)).ToArray())
        {
            if (seat.Session != null)
            {
                RemovePlayer(seat.Session, "Bạn không đủ Gold để chơi tiếp ở bàn này.");
            }
            else
            {
                Vacate(seat);
            }
        }
    }
}

namespace Korval.Practice;

/// <summary>The phases of a match: countdown, deal, payment of the results, and the pause before the next match.</summary>
public abstract partial class CardTable
{
    private enum Phase
    {
        /// <summary>The table waits for more players, or for a client that shows the table.</summary>
        Waiting,
        Countdown,
        Match,

        /// <summary>Clients show the results.</summary>
        Pause,
    }

    private Phase phase;
    private bool isShownByAnyClient;
    private double nextMatchTime; // only valid during the countdown
    private (int Slot, int Seconds, double StartTime) turn = (-1, 0, 0);

    /// <summary>The Gold that players have bet and won in the running match, and what each of them can still lose.</summary>
    private readonly Ledger ledger;

    private (Result Result, long Change)[] settledResults = [];

    protected virtual int MinPlayers => 2;

    /// <summary>The countdown is shorter if all seats are taken.</summary>
    private int CountdownSeconds => Seats.Count() == SeatCount ? 4 : 6;

    /// <summary>The time between the results and the next countdown. Clients clear the table five seconds after the results.</summary>
    protected virtual double PauseSeconds => 5.5;

    /// <summary>Timers that are stopped when the match ends.</summary>
    protected Timers MatchTimers { get; }

    // ---- before a match

    /// <summary>
    /// Gives seats to spectators and bots, and starts or cancels the countdown. Does nothing while a match or its results are shown.
    /// </summary>
    private void PrepareNextMatch()
    {
        if (phase is Phase.Match or Phase.Pause)
        {
            return;
        }

        foreach (Session spectator in spectators.ToArray())
        {
            if (TrySitDown(spectator))
            {
                spectators.Remove(spectator);
            }
        }

        ScheduleBotArrival();
        bool canBegin = isShownByAnyClient && Seats.Count() >= MinPlayers && !IsWaitingForGuests;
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
        RemovePlayersShortOfGold(); // a player can have lost Gold in a game window during the countdown
        if (Seats.Count() < MinPlayers)
        {
            WaitForNextMatch();
            return;
        }

        SelectOwner();
        ClearInvitedPlayers();
        phase = Phase.Match;
        foreach (Seat seat in Seats)
        {
            seat.IsPlaying = true;
            seat.HasActed = false;
            seat.HasTimedOutWithGoldAtRisk = false;
        }

        foreach (Seat seat in PlayingSeats)
        {
            SetReserved(seat, InitialReservedGold);
        }

        Deal();
    }

    /// <summary>Called between two matches. Games in which the owner changes select the new owner here.</summary>
    protected virtual void SelectOwner() { }

    /// <summary>
    /// The most that a player can lose in a match. This Gold is reserved when the match begins, so it cannot be spent elsewhere.
    /// Games that take each bet immediately keep the value 0.
    /// </summary>
    protected virtual long InitialReservedGold => 0;

    /// <summary>Reserves this amount of the player's Gold for the match, instead of the amount reserved before.</summary>
    protected void SetReserved(Seat seat, long gold) => ledger.SetReserved(seat.Player, gold);

    /// <summary>Returns how much the player can pay in this match: their unreserved Gold, and the Gold reserved for this match.</summary>
    protected long GetAvailableGold(Seat seat) => Server.Cashier.GetFreeGold(seat.Player) + ledger.GetReserved(seat.Player);

    /// <summary>Deals the cards, calls <see cref="BroadcastMatchStart"/> and plays the match until <see cref="EndMatch(string)"/>.</summary>
    protected abstract void Deal();

    /// <summary>Must be called with each shuffled deck before it is dealt, so that tests can change the order of the cards.</summary>
    protected T[] ArrangeDeckForTests<T>(T[] deck)
    {
        Server.Options.ArrangeDeck?.Invoke(deck);
        return deck;
    }

    // ---- after a match

    /// <summary>A player's result in a match.</summary>
    /// <param name="Grade">The number that tells the client whether to show a win or a loss. Games use different numbers.</param>
    /// <param name="NetWin">The Gold won or lost in the whole match, including all bets.</param>
    protected sealed record Result(Seat Seat, int Grade, long NetWin);

    /// <summary>
    /// Limits how much Gold one player wins from another or loses to them. The limit is the smaller of the two amounts that these players
    /// risk in this match.
    /// </summary>
    /// <param name="gold">The Gold that the first player wins from the other one; negative for a loss.</param>
    protected long LimitToGoldAtRisk(Seat seat, Seat other, long gold)
    {
        long limit = Math.Min(ledger.GetMaxLoss(seat.Player), ledger.GetMaxLoss(other.Player));
        return Math.Clamp(gold, -limit, limit);
    }

    /// <summary>
    /// Limits the total win of each player to the amount that they risk in this match. Used by games in which all players pay or are paid by
    /// each other: without this limit, a player could win that amount from every opponent.
    /// </summary>
    protected IEnumerable<(Seat Seat, long Gold)> LimitWins(IReadOnlyList<(Seat Seat, long Gold)> netWins)
    {
        // The settlement limits losses. With all signs reversed, it limits wins.
        long[] negatedNetWins = [.. netWins.Select(static netWin => -netWin.Gold)];
        long[] maxWins = [.. netWins.Select(netWin => ledger.GetMaxLoss(netWin.Seat.Player))];
        long[] negatedChanges = Settlement.CalculateBalanceChanges(negatedNetWins, maxWins);
        return netWins.Zip(negatedChanges, static (netWin, negatedChange) => (netWin.Seat, -negatedChange));
    }

    /// <summary>
    /// Pays the final results. From then on, the match cannot be cancelled. The new balances are not sent until
    /// <see cref="ShowPendingGold"/> is called, so that clients can first show why the balances change.
    /// </summary>
    /// <param name="results">The results of all players who have bet something. Their net wins add up to zero.</param>
    /// <returns>The amounts that the players really win or lose. Nobody loses more than they risk in this match.</returns>
    protected long[] SettleResults(IReadOnlyList<Result> results)
    {
        long[] netWins = [.. results.Select(static result => result.NetWin)];
        long[] maxLosses = [.. results.Select(result => ledger.GetMaxLoss(result.Seat.Player))];
        long[] changes = Settlement.CalculateBalanceChanges(netWins, maxLosses);
        settledResults = [.. results.Zip(changes)];
        foreach ((Result result, long change) in settledResults)
        {
            Account player = result.Seat.Player;
            result.Seat.PendingGold = change - ledger[player];
            ledger.Pay(player, result.Seat.PendingGold, notify: false);
            if (!result.Seat.IsBot)
            {
                Server.History.AddEntry(player, Settings.Game.Code, Settings.Game.Name, Settings.Bet, change);
            }
        }

        ledger.Close();
        return changes;
    }

    protected void ShowPendingGold()
    {
        foreach ((Result result, _) in settledResults)
        {
            result.Seat.PendingGold = 0;
            Server.Cashier.SendBalance(result.Seat.Player);
        }
    }

    /// <summary>Announces the results that <see cref="SettleResults"/> has paid, and starts the pause.</summary>
    /// <param name="text">A final message, which some tables show.</param>
    protected void EndMatch(string text = "")
    {
        BroadcastMatchEnd(settledResults, text);
        ShowPendingGold();
        PauseAfterMatch();
    }

    /// <summary>Pays the results, announces them and starts the pause.</summary>
    protected void EndMatch(IReadOnlyList<Result> results, string text = "")
    {
        SettleResults(results);
        EndMatch(text);
    }

    /// <summary>Ends the match and leaves its results visible for a while.</summary>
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
                // Makes the client reload the list of bets: during the match, the player could select only the bet of this table.
                Server.Cashier.SendBalance(seat.Player);
            }
        }

        if (Server.Options.UsesUnusualTableBehaviour)
        {
            Broadcast("SET_TURN", message => WriteTurn(message, -2, (int)PauseSeconds + CountdownSeconds, 0));
            MatchTimers.After(PauseSeconds * Random.NextDouble(), ReplaceBot);
        }

        MatchTimers.After(PauseSeconds, EndPause);
    }

    /// <summary>Takes a bet from the player's balance. Refuses the request if the player cannot pay.</summary>
    protected void TakeGold(Seat seat, long gold) => ledger.Take(seat.Player, gold);

    protected void PayGold(Seat seat, long gold) => ledger.Pay(seat.Player, gold);

    /// <summary>Sends a player's balance to all others at the table, if the player sits here.</summary>
    internal void BroadcastBalance(Account player)
    {
        if (SeatOf(player) is { } seat)
        {
            foreach (Session session in Sessions.Where(session => session != seat.Session))
            {
                Cashier.SendBalance(session, player, seat.Gold, seat.Slot);
            }
        }
    }

    // ---- errors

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

    /// <summary>Cancels the match after an error in the game's code. All bets are refunded, and the next match begins as usual.</summary>
    private void CancelMatch(Exception exception)
    {
        Server.Log.Error($"An error occurred at table {Settings.TablePath}.", exception);
        if (phase == Phase.Match)
        {
            ledger.RefundAll();
            ShowPendingGold(); // results that were paid before the error stay paid, so the new balances can be shown
            foreach (Seat seat in PlayingSeats)
            {
                EndTurn(seat, TableState.Waiting.Name);
            }

            BroadcastMatchEnd([]);
            Broadcast("ALERT", static message => message.WriteString("Ván này bị hủy do lỗi hệ thống. Gold của bạn được trả lại đủ."));
        }

        PauseAfterMatch();
    }

    // Removes absent players, idle players and players without enough Gold. Some bots leave at random.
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
        phase = Phase.Pause; // prevents a new countdown while players are removed
        Seat[] seatsShortOfGold = Seats
            .Where(seat => Server.Cashier.GetFreeGold(seat.Player) < Settings.Bet)
            .Where(seat => seat.IsBot || Settings.Game.MinBalanceInBets > 0)
            .ToArray();
        foreach (Seat seat in seatsShortOfGold)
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

namespace Korval.CardTable;

/// <summary>
/// Ends a match after its results have arrived: shows who has won and how the Gold moves from the losers to the winners, and lets a player
/// leave who has registered to.
/// </summary>
/// <param name="coinLayer">The node in which the coins fly.</param>
internal sealed class MatchEnd(TableKind kind, Match match, TableExit exit, Node coinLayer) : Component
{
    private Routine? waitRoutine, showRoutine, missedResultsRoutine, balanceDelayRoutine;

    /// <summary>Called when the results have been visible long enough and have to be removed.</summary>
    public required Action ResultsExpired { get; init; }

    /// <summary>Delays all balances, which would reveal the winner, and waits a moment for the last events of the match.</summary>
    public void Prepare(IEnumerable<Seat> seats, Action onLateEventsReceived)
    {
        const double LateEventSeconds = 0.1, MaxDelaySeconds = 5;
        bool areMissedResultsShown = missedResultsRoutine is { Done: false };
        missedResultsRoutine?.Stop();
        foreach (Seat seat in seats)
        {
            seat.DelayBalance(MaxDelaySeconds);
            if (areMissedResultsShown)
            {
                seat.HideGoldChange(); // it would look like a result of this match
            }
        }

        balanceDelayRoutine?.Stop();
        balanceDelayRoutine = this.DelayBalance(isMatchResult: true);
        waitRoutine?.Stop();
        waitRoutine = UntilDestroyed.After(LateEventSeconds, onLateEventsReceived);
    }

    /// <summary>Shows what each player has won or lost.</summary>
    /// <param name="handComparisonSeconds">How long the game shows the players' hands before the results.</param>
    public void Show(IReadOnlyList<SeatResult> results, double handComparisonSeconds)
    {
        showRoutine?.Stop();
        showRoutine = UntilDestroyed.Run(ShowResults(results, handComparisonSeconds));
    }

    /// <summary>Shows for a moment the results of the previous match that players have not had time to read.</summary>
    public void ShowMissedResults(IEnumerable<(string? Name, long Money)> results, TablePlayers players)
    {
        missedResultsRoutine = UntilDestroyed.Run(ShowAndHide());

        IEnumerator<Wait> ShowAndHide()
        {
            const double ReadingSeconds = 2.5;
            List<Seat> shownSeats = [];
            foreach ((string? name, long money) in results)
            {
                if (name != null && players.SeatOf(name) is { } seat)
                {
                    seat.ShowGoldChange(money);
                    shownSeats.Add(seat);
                }
            }

            yield return ReadingSeconds;
            shownSeats.ForEach(static seat => seat.HideGoldChange());
        }
    }

    public void Stop()
    {
        showRoutine?.Stop();
        waitRoutine?.Stop();
        missedResultsRoutine?.Stop();
        balanceDelayRoutine?.Stop();
    }

    private IEnumerator<Wait> ShowResults(IReadOnlyList<SeatResult> results, double handComparisonSeconds)
    {
        const double StatusReadingSeconds = 0.4, CoinFlySeconds = 0.5, GainDisplaySeconds = 0.1;
        const double LeaveDelaySeconds = 1, HandReadingSeconds = 2.4, ClearTableSeconds = 5;

        bool showsStatusFirst = handComparisonSeconds == 0;
        double secondsToPayment = handComparisonSeconds;
        if (showsStatusFirst)
        {
            secondsToPayment = StatusReadingSeconds;
        }
        else if (exit.IsRegistered)
        {
            secondsToPayment = Math.Min(1, handComparisonSeconds);
        }

        foreach (SeatResult result in results)
        {
            if (result.IsOwn)
            {
                PlaySound(result.Look.Sound);
            }

            result.Seat.DelayBalance(result.Money > 0 ? secondsToPayment + CoinFlySeconds : secondsToPayment);
            if (showsStatusFirst)
            {
                ShowStatus(result);
            }
        }

        yield return secondsToPayment;
        ShowGoldChanges(results.Where(static result => result.Money <= 0), withStatus: !showsStatusFirst);
        if (!exit.IsRegistered)
        {
            ShowPayments(results);
        }

        yield return CoinFlySeconds;
        balanceDelayRoutine?.Stop();
        ShowGoldChanges(results.Where(static result => result.Money > 0), withStatus: !showsStatusFirst);
        yield return GainDisplaySeconds;
        if (!exit.IsRegistered)
        {
            match.End();
        }

        // A player who has registered to leave can still cancel. They get more time if the hands were shown only briefly.
        double secondsToLeave = secondsToPayment < handComparisonSeconds ? HandReadingSeconds : LeaveDelaySeconds;
        yield return secondsToLeave;
        match.End();
        if (exit.IsRegistered)
        {
            exit.Leave();
        }

        match.MarkResultsAsRead(); // this can move players to other seats, which clears the table and stops this routine
        yield return ClearTableSeconds - secondsToPayment - CoinFlySeconds - GainDisplaySeconds - secondsToLeave;
        match.OnResultsShown();
        if (!kind.KeepsResultsVisible || match.AreResultsOutdated)
        {
            ResultsExpired();
        }
    }

    private static void ShowStatus(SeatResult result)
    {
        if (result.Look.Status.Length > 0)
        {
            result.Seat.StatusTag.Show(result.Look.Status, result.Look.Colour);
            result.Seat.StatusTag.Pulse();
        }

        if (result.Money > 0)
        {
            result.Seat.ShowWinEffects();
        }
    }

    private void ShowGoldChanges(IEnumerable<SeatResult> results, bool withStatus)
    {
        foreach (SeatResult result in results)
        {
            bool isPulsing = kind.KeepsResultsVisible && result.Result.Grade == 1;
            result.Seat.ShowGoldChange(result.Money, isPulsing, result.Look.RiseSeconds);
            if (withStatus)
            {
                ShowStatus(result);
            }
        }
    }

    private void ShowPayments(IReadOnlyList<SeatResult> results)
    {
        IEnumerable<SeatResult> winners = results.Where(static result => result.Money > 0).Take(kind.CoinsFlyToFirstWinner ? 1 : int.MaxValue);
        if (winners.Any())
        {
            PlaySound("bet", SoundChannel.Interface);
        }

        foreach (SeatResult loser in results.Where(static result => result.Money < 0))
        {
            foreach (SeatResult winner in winners)
            {
                LightTrail.AddBehindCoins(Node, loser.Seat.Centre, winner.Seat.Centre);
                Host.Get<ICoins>().flyCoins("line", 10, loser.Seat.Centre, winner.Seat.Centre, holder: coinLayer);
            }
        }
    }
}

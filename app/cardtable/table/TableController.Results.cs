namespace Korval.CardTable;

/// <summary>The end of a match: results, payments and coins, then clearing the table or leaving it.</summary>
public abstract partial class TableController
{
    private Routine? matchEndRoutine, queueResultsRoutine, missedResultsRoutine, balanceDelayRoutine;
    private bool havePlayersChanged; // whether players have come or left since the end of the match

    /// <summary>Whether the table shows the results of a match, or is about to show them.</summary>
    protected bool HasResults { get; private set; }

    /// <summary>
    /// The results that players have not had time to read yet. If the next match begins too early, they are shown again for a moment.
    /// </summary>
    protected IReadOnlyList<MatchResult> UnreadResults { get; set; } = [];

    /// <summary>The volume of sounds for wins of other players, from 0 to 1.</summary>
    protected const float OtherPlayersVolume = 0.5f;

    /// <summary>Returns the sound for the local player's result; empty for none.</summary>
    protected virtual string GetResultSound(MatchResult result) => result.Money > 0 ? kind.WinSound : "lost";

    /// <summary>Returns for how many seconds the Gold won or lost rises, until it reaches its place over the avatar.</summary>
    protected virtual double GetGoldChangeSeconds(MatchResult result) => 0.5;

    /// <summary>Returns the text for the status tag at the player's seat. If it is empty, the tag does not change.</summary>
    protected virtual (string Text, TagColour Colour) GetResultStatus(MatchResult result) => result.Money switch
    {
        > 0 => ("Thắng", TagColour.Gold),
        < 0 => ("Thua", TagColour.Red),
        _ => ("Hòa", TagColour.Soft),
    };

    /// <summary>
    /// Records the results of a match and queues the action that shows them. The action starts a moment later, because the
    /// server may send the last events of the match just after the results.
    /// </summary>
    protected void AddResults(IReadOnlyList<MatchResult> results, Action show)
    {
        const double LateEventSeconds = 0.1, MaxDelaySeconds = 5;
        HasResults = true;
        havePlayersChanged = false;
        UnreadResults = results;
        missedResultsRoutine?.Stop();
        StopTurn(); // the clock of the next match can start before these results are shown, so the clock of this match must stop now
        HideOwnTurn();
        EndState();
        foreach (Seat seat in Seats)
        {
            seat.DelayBalance(MaxDelaySeconds); // a changed balance would reveal the winner
        }

        balanceDelayRoutine?.Stop();
        balanceDelayRoutine = this.DelayBalance(isMatchResult: true);
        ExpectPrize(results);
        queueResultsRoutine?.Stop();
        queueResultsRoutine = UntilDestroyed.After(LateEventSeconds, () => Queue.Add(show));
    }

    /// <summary>
    /// Announces the local player's prize to the balance display, which then shows this Gold without waiting for other games to show
    /// their results.
    /// </summary>
    protected void ExpectPrize(IReadOnlyList<MatchResult> results)
    {
        if (results.FirstOrDefault(result => result.Slot == MySlot) is { Money: > 0 } ownResult)
        {
            Host.Get<MoneyManager>().ExpectPrize(ownResult.Money);
        }
    }

    /// <summary>
    /// Announces a returned bet to the balance display, which then shows this Gold without waiting for other games to show their results.
    /// </summary>
    protected void ExpectStakeReturn(int slot, long gold)
    {
        if (slot == MySlot && gold > 0)
        {
            Host.Get<MoneyManager>().ExpectPrize(gold, isReturnedStake: true);
        }
    }

    /// <summary>
    /// Shows what each player has won or lost. Afterwards the local player leaves if they have registered to. Otherwise the table is
    /// cleared after five seconds, unless the next match begins before.
    /// </summary>
    /// <param name="results">The results of all players of the match.</param>
    /// <param name="handComparisonSeconds">How long the game shows the players' hands before the results.</param>
    protected void EndMatch(IReadOnlyList<MatchResult> results, double handComparisonSeconds = 0)
    {
        matchEndRoutine?.Stop();
        MatchResult[] participantResults = [.. results.Where(result => TakesPartInMatch(result.Slot))];
        matchEndRoutine = UntilDestroyed.Run(ShowMatchEnd(participantResults, handComparisonSeconds));
    }

    private IEnumerator<Wait> ShowMatchEnd(IReadOnlyList<MatchResult> results, double handComparisonSeconds)
    {
        const double StatusReadingSeconds = 0.4, CoinFlySeconds = 0.5, GainDisplaySeconds = 0.1;
        const double LeaveDelaySeconds = 1, HandReadingSeconds = 2.4, ClearTableSeconds = 5;

        bool showsStatusFirst = handComparisonSeconds == 0;
        double secondsToPayment = handComparisonSeconds;
        if (showsStatusFirst)
        {
            secondsToPayment = StatusReadingSeconds;
        }
        else if (regQuit)
        {
            secondsToPayment = Math.Min(1, handComparisonSeconds);
        }

        foreach (MatchResult result in results)
        {
            PlayResultSound(result);
            SeatOf(result.Slot)?.DelayBalance(result.Money > 0 ? secondsToPayment + CoinFlySeconds : secondsToPayment);
            if (showsStatusFirst)
            {
                ShowResult(result);
            }
        }

        yield return secondsToPayment;
        ShowGoldChanges(results.Where(result => result.Money <= 0));
        if (!regQuit)
        {
            ShowPayments(results);
        }

        yield return CoinFlySeconds;
        balanceDelayRoutine?.Stop();
        ShowGoldChanges(results.Where(result => result.Money > 0));
        yield return GainDisplaySeconds;
        if (!regQuit)
        {
            isPlaying = false;
        }

        // A player who has registered to leave can still cancel. They get more time if the hands were shown only briefly.
        double secondsToLeave = secondsToPayment < handComparisonSeconds ? HandReadingSeconds : LeaveDelaySeconds;
        yield return secondsToLeave;
        isPlaying = false;
        if (regQuit)
        {
            backToTableList();
        }

        MarkResultsAsRead();

        yield return ClearTableSeconds - secondsToPayment - CoinFlySeconds - GainDisplaySeconds - secondsToLeave;
        matchEndRoutine = null;
        if (!kind.KeepsResultsVisible || havePlayersChanged)
        {
            ClearTable();
        }

        void ShowGoldChanges(IEnumerable<MatchResult> shownResults)
        {
            foreach (MatchResult result in shownResults)
            {
                bool isPulsing = kind.KeepsResultsVisible && result.Grade == 1;
                SeatOf(result.Slot)?.ShowGoldChange(result.Money, isPulsing, GetGoldChangeSeconds(result));
                if (!showsStatusFirst)
                {
                    ShowResult(result);
                }
            }
        }
    }

    // Called at the start of a match, to show the results of the previous match that players have not had time to read.
    private IEnumerator<Wait> ShowMissedResults((string? Name, long Money)[] results)
    {
        const double ReadingSeconds = 2.5;
        List<Seat> shownSeats = [];
        foreach ((string? name, long money) in results)
        {
            if (name != null && Seating.FindByName(name) is { } player)
            {
                shownSeats.Add(SeatOf(player.slotId)!);
                shownSeats[^1].ShowGoldChange(money);
            }
        }

        yield return ReadingSeconds;
        shownSeats.ForEach(static seat => seat.HideGoldChange());
    }

    private void PlayResultSound(MatchResult result)
    {
        if (result.Slot == MySlot)
        {
            PlaySound(GetResultSound(result));
        }
    }

    private void ShowResult(MatchResult result)
    {
        if (SeatOf(result.Slot) is { } seat)
        {
            (string text, TagColour colour) = GetResultStatus(result);
            if (text.Length > 0)
            {
                seat.StatusTag.Show(text, colour);
                seat.StatusTag.Pulse();
            }

            if (result.Money > 0)
            {
                seat.ShowWinEffects();
            }
        }
    }

    private void ShowPayments(IReadOnlyList<MatchResult> results)
    {
        Seat[] winners = FindSeats(result => result.Money > 0);
        Seat[] losers = FindSeats(result => result.Money < 0);
        winners = kind.CoinsFlyToFirstWinner ? winners[..Math.Min(1, winners.Length)] : winners;
        if (winners.Length > 0)
        {
            PlaySound("bet", SoundChannel.Interface);
        }

        foreach (Seat loser in losers)
        {
            foreach (Seat winner in winners)
            {
                LightTrail.AddBehindCoins(paymentLayer, loser.Centre, winner.Centre);
                Host.Get<ICoins>().flyCoins("line", 10, loser.Centre, winner.Centre, holder: coinLayer);
            }
        }

        Seat[] FindSeats(Predicate<MatchResult> condition) =>
            [.. results.Where(result => condition(result)).Select(result => SeatOf(result.Slot)).OfType<Seat>()];
    }
}

namespace Korval.CardTable;

/// <summary>The end of a match: words, money, coins, and then a clear table or the way out.</summary>
public abstract partial class TableController
{
    private Routine? endRoutine, last, missedResultsRoutine, balanceDelayRoutine;
    private bool havePlayersChanged; // than when the match ended

    /// <summary>A match is over whose results are still to be seen, or lie on the table.</summary>
    protected bool HasResults { get; private set; }

    /// <summary>Results that nobody can have read yet. Should the next match begin, they are shown in it.</summary>
    protected IReadOnlyList<MatchResult> UnreadResults { get; set; } = [];

    /// <summary>How loud he hears what others have won.</summary>
    protected const float OtherPlayersVolume = 0.5f;

    /// <summary>What he hears of his own result; empty for nothing.</summary>
    protected virtual string GetResultSound(MatchResult result) => result.Money > 0 ? kind.WinSound : "lost";

    /// <summary>How many seconds it takes until what he has won or lost is in its place.</summary>
    protected virtual double GetGoldChangeSeconds(MatchResult result) => 0.5;

    /// <summary>The word at a player's seat; empty leaves the one that is there.</summary>
    protected virtual (string Text, TagColour Colour) GetResultStatus(MatchResult result) =>
        result.Money > 0 ? ("Thắng", TagColour.Gold) : result.Money < 0 ? ("Thua", TagColour.Red) : ("Hòa", TagColour.Soft);

    /// <summary>The results are shown behind all that is still to be seen. The server can tell them just before the last of it.</summary>
    protected void AddResults(IReadOnlyList<MatchResult> results, Action show)
    {
        const double Together = 0.1, Longest = 5;
        (HasResults, havePlayersChanged) = (true, false);
        UnreadResults = results;
        missedResultsRoutine?.Stop();
        StopTurn(); // the next clock can run before they are seen
        HideOwnTurn();
        EndState();
        foreach (Seat seat in Seats)
        {
            seat.DelayBalance(Longest); // a plate would tell who has won
        }

        balanceDelayRoutine?.Stop();
        balanceDelayRoutine = this.DelayBalance(isMatchResult: true);
        ExpectPrize(results);
        last?.Stop();
        last = UntilDestroyed.After(Together, () => Queue.Add(show));
    }

    /// <summary>The match has been decided, and its Gold is on its way or has just come.</summary>
    protected void ExpectPrize(IReadOnlyList<MatchResult> results)
    {
        if (results.FirstOrDefault(result => result.Slot == MySlot) is { Money: > 0 } own)
        {
            Host.Get<MoneyManager>().ExpectPrize(own.Money);
        }
    }

    /// <summary>What a player has laid at the table goes back to him.</summary>
    protected void ExpectStakeReturn(int slot, long gold)
    {
        if (slot == MySlot && gold > 0)
        {
            Host.Get<MoneyManager>().ExpectPrize(gold, isReturnedStake: true);
        }
    }

    /// <summary>
    /// Shows what everybody has won or lost. Who has signed up to leave goes then; for the others the table is cleared five
    /// seconds after the beginning, unless the next match has done so.
    /// </summary>
    /// <param name="results">Of all who have played.</param>
    /// <param name="handComparisonSeconds">Where hands are compared first: so many seconds later come the words, together with the money.</param>
    protected void EndMatch(IReadOnlyList<MatchResult> results, double handComparisonSeconds = 0)
    {
        endRoutine?.Stop();
        endRoutine = UntilDestroyed.Run(ShowMatchEnd([.. results.Where(result => TakesPartInMatch(result.Slot))], handComparisonSeconds));
    }

    private IEnumerator<Wait> ShowMatchEnd(IReadOnlyList<MatchResult> results, double handComparisonSeconds)
    {
        const double WordsAreRead = 0.4, CoinsFly = 0.5, GainIsSeen = 0.1, MindIsMadeUp = 1, HandsAreRead = 2.4, TableIsCleared = 5;

        bool wordsComeFirst = handComparisonSeconds == 0;
        double moneyComes = wordsComeFirst ? WordsAreRead : regQuit ? Math.Min(1, handComparisonSeconds) : handComparisonSeconds;
        foreach (MatchResult result in results)
        {
            PlayResultSound(result);
            SeatOf(result.Slot)?.DelayBalance(result.Money > 0 ? moneyComes + CoinsFly : moneyComes);
            if (wordsComeFirst)
            {
                ShowResult(result);
            }
        }

        yield return moneyComes;
        ShowGoldChanges(results.Where(result => result.Money <= 0));
        if (!regQuit)
        {
            PayOut(results);
        }

        yield return CoinsFly;
        balanceDelayRoutine?.Stop();
        ShowGoldChanges(results.Where(result => result.Money > 0));
        yield return GainIsSeen;
        if (!regQuit)
        {
            isPlaying = false;
        }

        // Who has signed up to leave can still think better of it. If the money came early for him, he has seen little of the hands.
        double mindIsMadeUp = moneyComes < handComparisonSeconds ? HandsAreRead : MindIsMadeUp;
        yield return mindIsMadeUp;
        isPlaying = false;
        if (regQuit)
        {
            backToTableList();
        }

        EndResultReading();

        yield return TableIsCleared - moneyComes - CoinsFly - GainIsSeen - mindIsMadeUp;
        endRoutine = null;
        if (!kind.KeepsResults || havePlayersChanged)
        {
            ClearTable();
        }

        void ShowGoldChanges(IEnumerable<MatchResult> shownResults)
        {
            foreach (MatchResult result in shownResults)
            {
                SeatOf(result.Slot)?.ShowGoldChange(result.Money, isPulsing: kind.KeepsResults && result.Grade == 1, GetGoldChangeSeconds(result));
                if (!wordsComeFirst)
                {
                    ShowResult(result);
                }
            }
        }
    }

    // The next match has begun at once: what the last one has brought is read meanwhile.
    private IEnumerator<Wait> ShowMissedResults((string? Name, long Money)[] results)
    {
        const double AreRead = 2.5;
        List<Seat> told = [];
        foreach ((string? name, long money) in results)
        {
            if (name != null && Seating.FindByName(name) is { } player)
            {
                told.Add(SeatOf(player.slotId)!);
                told[^1].ShowGoldChange(money);
            }
        }

        yield return AreRead;
        told.ForEach(static seat => seat.HideGoldChange());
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
                seat.Celebrate();
            }
        }
    }

    private void PayOut(IReadOnlyList<MatchResult> results)
    {
        Seat[] winners = FindSeats(result => result.Money > 0), losers = FindSeats(result => result.Money < 0);
        winners = kind.CoinsFlyToFirstWinner ? winners[..Math.Min(1, winners.Length)] : winners;
        if (winners.Length > 0)
        {
            PlaySound("bet", SoundChannel.Interface);
        }

        foreach (Seat loser in losers)
        {
            foreach (Seat winner in winners)
            {
                LightTrail.FollowCoins(paymentLayer, loser.Centre, winner.Centre);
                Host.Get<ICoins>().flyCoins("line", 10, loser.Centre, winner.Centre, holder: coinLayer);
            }
        }

        Seat[] FindSeats(Predicate<MatchResult> condition) => [.. results.Where(result => condition(result)).Select(result => SeatOf(result.Slot)).OfType<Seat>()];
    }
}

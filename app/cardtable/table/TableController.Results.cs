namespace Korval.CardTable;

/// <summary>The end of a match: words, money, coins, and then a clear table or the way out.</summary>
public abstract partial class TableController
{
    private Routine? ending;

    /// <summary>The word at a player's seat; empty leaves the one that is there.</summary>
    protected virtual (string Text, TagColour Colour) WordFor(MatchResult result) =>
        result.Money > 0 ? ("Thắng", TagColour.Gold) : result.Money < 0 ? ("Thua", TagColour.Red) : ("Hòa", TagColour.Soft);

    /// <summary>
    /// Shows what everybody has won or lost. Who has signed up to leave goes then; for the others the table is cleared five
    /// seconds after the beginning, unless the next match has done so.
    /// </summary>
    protected void EndMatch(IReadOnlyList<MatchResult> results)
    {
        ending?.Stop();
        ending = UntilDestroyed.Run(ShowEnd(results));
    }

    private IEnumerator<Wait> ShowEnd(IReadOnlyList<MatchResult> results)
    {
        const double HandsAreSeen = 0.4, CoinsFly = 0.5, GainIsSeen = 0.1, MindIsMadeUp = 1, TableIsCleared = 3;

        StopTurn();
        foreach (MatchResult result in results)
        {
            ShowResult(result);
            SeatOf(result.Slot)?.AwaitCoins(result.Money > 0 ? HandsAreSeen + CoinsFly : HandsAreSeen);
        }

        yield return HandsAreSeen;
        ShowChanges(results.Where(result => result.Money <= 0));
        if (!regQuit)
        {
            PayOut(results);
        }

        yield return CoinsFly;
        ShowChanges(results.Where(result => result.Money > 0));
        yield return GainIsSeen;
        if (!regQuit)
        {
            isPlaying = false;
        }

        yield return MindIsMadeUp; // who has signed up to leave can still think better of it
        isPlaying = false;
        if (regQuit)
        {
            backToTableList();
        }

        yield return TableIsCleared;
        ending = null;
        ClearTable();
    }

    private void ShowResult(MatchResult result)
    {
        if (result.Slot == MySlot)
        {
            Host.Sounds.Play(result.Money > 0 ? "phom_win" : "lost");
        }

        if (SeatOf(result.Slot) is { } seat)
        {
            (string text, TagColour colour) = WordFor(result);
            if (text.Length > 0)
            {
                seat.Word.Show(text, colour);
            }

            if (result.Money > 0)
            {
                seat.Celebrate();
            }
        }
    }

    private void ShowChanges(IEnumerable<MatchResult> results)
    {
        foreach (MatchResult result in results)
        {
            SeatOf(result.Slot)?.ShowChange(result.Money);
        }
    }

    private void PayOut(IReadOnlyList<MatchResult> results)
    {
        Seat[] winners = SeatsOf(result => result.Money > 0), losers = SeatsOf(result => result.Money < 0);
        if (winners.Length > 0)
        {
            Host.Sounds.Play("bet", SoundChannel.Interface);
        }

        foreach (Seat loser in losers)
        {
            foreach (Seat winner in winners)
            {
                Host.Get<ICoins>().flyCoins("line", 10, loser.Middle, winner.Middle, holder: Node.Find("coins"));
            }
        }

        Seat[] SeatsOf(Predicate<MatchResult> which) => [.. results.Where(result => which(result)).Select(result => SeatOf(result.Slot)).OfType<Seat>()];
    }
}

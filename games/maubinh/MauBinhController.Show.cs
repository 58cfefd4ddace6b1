using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>Shows how the hands are compared, row by row.</summary>
internal sealed partial class MauBinhController
{
    private Routine? showRoutine;

    private void onDrop(IncomingMessage message)
    {
        DropEntry[] sides = DropEntry.ReadAll(message);
        Queue.Add(() =>
        {
            showRoutine?.Stop();
            LayDownOwnHand();
            if (sides.Length > 0)
            {
                MoveSpecialHandBackToSeat();
                specialHandEffect.Clear();
                showRoutine = UntilDestroyed.Run(BandShow(sides));
            }
        });
    }

    // Delays later events until the current step of the comparison is over. Returns the duration of the step.
    private Wait DelayLaterEvents(double seconds)
    {
        const double MarginSeconds = 0.05;
        Queue.Delay(seconds + MarginSeconds);
        return seconds;
    }

    /// <summary>
    /// Compares one player's hand with all others, from the back row to the front. This player is the local one or, for
    /// spectators, the first in the server's list. If the results arrive meanwhile, the remaining rows are skipped.
    /// </summary>
    private IEnumerator<Wait> BandShow(DropEntry[] sides)
    {
        const double AnnounceSeconds = 0.5, RevealSeconds = 0.125, ReadingSeconds = 0.5, AllRevealedSeconds = 1, SweepSeconds = 1;
        int focusSlot = HasOwnCards && sides.Any(side => side.slotId == MySlot) ? MySlot : sides[0].slotId;
        (DropEntry Own, DropEntry Other)[] comparisons =
        [
            .. sides.Chunk(2)
                .Where(pair => pair.Any(side => side.slotId == focusSlot))
                .Select(pair => pair[0].slotId == focusSlot ? (pair[0], pair[1]) : (pair[1], pair[0])),
        ];

        for (int row = 0; row < HandRows.Count && comparisons.Length > 0 && !isMatchDecided; row++)
        {
            HideTags();
            foreach (SeatHand seatHand in hands)
            {
                seatHand.ShadeCards();
            }

            ShowComparisonTitle($"SO CHI {row + 1}");
            yield return DelayLaterEvents(AnnounceSeconds);

            HandOf(focusSlot)?.RevealRow(row, GetShownCards(focusSlot));
            TagsOf(focusSlot)?.ShowHandName(row, comparisons[0].Own.bands[row].bandName);
            yield return DelayLaterEvents(RevealSeconds);

            int points = 0;
            foreach ((_, DropEntry other) in comparisons.TakeWhile(_ => !isMatchDecided))
            {
                PlaySound("card_drop", SoundChannel.Interface);
                HandOf(other.slotId)?.RevealRow(row, GetShownCards(other.slotId));
                yield return DelayLaterEvents(RevealSeconds);

                BandResult result = other.bands[row];
                points -= result.bandPoint;
                TagsOf(other.slotId)?.ShowPoints(result.bandPoint);
                TagsOf(other.slotId)?.ShowHandName(row, result.bandName);
                yield return DelayLaterEvents(ReadingSeconds);
            }

            TagsOf(focusSlot)?.ShowPoints(points);
            PlayPointsSound(row, points);
            yield return DelayLaterEvents(ReadingSeconds);
        }

        HideTags();
        foreach (SeatPlayer player in Seating.Players)
        {
            HandOf(player.slotId)?.RevealAll(GetShownCards(player.slotId));
        }

        yield return DelayLaterEvents(isMatchDecided ? ReadingSeconds : AllRevealedSeconds);
        DropEntry? sweep = isMatchDecided ? null : FindPlayerWithSweep(sides);
        SeatHand? sweepHand = sweep == null ? null : HandOf(sweep.slotId);
        if (sweepHand != null)
        {
            titleRibbon.Active = false;
            sweepEffect.Show(sweepHand, [.. hands.Where(other => other != sweepHand && !other.IsEmpty)], sweep!.HasWonAllRows);
        }

        // The sweep effect is shown for one player who has won or lost all rows against everybody. In comparisons without this player, a
        // player who has won or lost all rows gets a tag.
        DropEntry[] otherSweeps = isMatchDecided ? [] :
        [
            .. comparisons
                .Where(pair => sweepHand == null || (pair.Own.slotId != sweep!.slotId && pair.Other.slotId != sweep.slotId))
                .Select(pair => pair.Other)
                .Where(other => other.HasWonAllRows || other.HasLostAllRows),
        ];
        foreach (DropEntry other in otherSweeps)
        {
            TagsOf(other.slotId)?.ShowSweep(other.HasWonAllRows);
        }

        if (sweepHand != null || otherSweeps.Length > 0)
        {
            yield return DelayLaterEvents(sweepHand != null ? SweepEffect.TotalSeconds : SweepSeconds);
            HideTags();
        }

        ShowComparisonTitle("TỔNG KẾT");
        yield return DelayLaterEvents(AnnounceSeconds);
        foreach (IGrouping<int, DropEntry> player in sides.GroupBy(side => side.slotId))
        {
            TagsOf(player.Key)?.ShowTotal(player.Sum(side => side.totalPoint));
        }
    }

    /// <summary>
    /// Returns a player who has lost all rows to everybody, otherwise one who has won all rows against everybody, or null.
    /// </summary>
    private static DropEntry? FindPlayerWithSweep(DropEntry[] sides)
    {
        ILookup<int, DropEntry> players = sides.ToLookup(side => side.slotId);
        return players.FirstOrDefault(entries => entries.All(side => side.HasLostAllRows))?.First()
            ?? players.FirstOrDefault(entries => entries.All(side => side.HasWonAllRows))?.First();
    }

    // Later rows have more dramatic sounds.
    private void PlayPointsSound(int row, int points)
    {
        if (points > 0)
        {
            PlaySound($"win_line_{2 * row + 1}");
        }
        else if (points < 0)
        {
            PlaySound(row < 2 ? "sl7_miss" : "missed");
        }
    }

    private void ShowComparisonTitle(string title)
    {
        comparisonTitle.Text = title;
        titleRibbon.Active = true;
        titleRibbon.Scale = new(0.5f);
        titleRibbon.ScaleTo(1, 0.3).With(Ease.BackOut);
    }
}

using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>The hands are compared row by row, and the last row is the loudest.</summary>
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
                ReturnSpecialHand();
                specialHandEffect.Clear();
                showRoutine = UntilDestroyed.Run(BandShow(sides));
            }
        });
    }

    // What comes after it waits for the show.
    private Wait DelayQueue(double seconds)
    {
        const double Margin = 0.05;
        Queue.Delay(seconds + Margin);
        return seconds;
    }

    /// <summary>
    /// Compares the hands from the back row to the front, as one player sees it: the player himself or, for those who watch,
    /// the first whom the server names. When the match is decided meanwhile, the rows that are left make way for the results.
    /// </summary>
    private IEnumerator<Wait> BandShow(DropEntry[] sides)
    {
        const double Announces = 0.5, Opens = 0.125, IsRead = 0.5, AllOpen = 1, Sweeps = 1;
        int focus = HoldsCards && sides.Any(side => side.slotId == MySlot) ? MySlot : sides[0].slotId;
        (DropEntry Own, DropEntry Other)[] duels =
        [
            .. sides.Chunk(2).Where(pair => pair.Any(side => side.slotId == focus)).Select(pair => pair[0].slotId == focus ? (pair[0], pair[1]) : (pair[1], pair[0])),
        ];

        for (int band = 0; band < HandBands.Count && duels.Length > 0 && !isMatchDecided; band++)
        {
            HideTags();
            foreach (SeatHand all in hands)
            {
                all.ShadeCards();
            }

            ShowRound($"SO CHI {band + 1}");
            yield return DelayQueue(Announces);

            HandOf(focus)?.RevealBand(band, GetShownCards(focus));
            TagsOf(focus)?.ShowHandName(band, duels[0].Own.bands[band].bandName);
            yield return DelayQueue(Opens);

            int points = 0;
            foreach ((_, DropEntry other) in duels.TakeWhile(_ => !isMatchDecided))
            {
                PlaySound("card_drop", SoundChannel.Interface);
                HandOf(other.slotId)?.RevealBand(band, GetShownCards(other.slotId));
                yield return DelayQueue(Opens);

                BandResult result = other.bands[band];
                points -= result.bandPoint;
                TagsOf(other.slotId)?.ShowPoints(result.bandPoint);
                TagsOf(other.slotId)?.ShowHandName(band, result.bandName);
                yield return DelayQueue(IsRead);
            }

            TagsOf(focus)?.ShowPoints(points);
            PlayPointsSound(band, points);
            yield return DelayQueue(IsRead);
        }

        HideTags();
        foreach (SeatPlayer player in Seating.Players)
        {
            HandOf(player.slotId)?.RevealAll(GetShownCards(player.slotId));
        }

        yield return DelayQueue(isMatchDecided ? IsRead : AllOpen);
        DropEntry? sweep = isMatchDecided ? null : FindSweep(sides);
        SeatHand? swept = sweep == null ? null : HandOf(sweep.slotId);
        if (swept != null)
        {
            roundRibbon.Active = false;
            sweepEffect.Show(swept, [.. hands.Where(other => other != swept && !other.IsEmpty)], sweep!.WonAllBands);
        }

        // The seal speaks for all comparisons of the player on whose hand it lies.
        DropEntry[] others = isMatchDecided ? [] :
        [
            .. duels.Where(duel => swept == null || (duel.Own.slotId != sweep!.slotId && duel.Other.slotId != sweep.slotId))
                .Select(duel => duel.Other).Where(other => other.WonAllBands || other.LostAllBands),
        ];
        foreach (DropEntry other in others)
        {
            TagsOf(other.slotId)?.ShowSweep(other.WonAllBands);
        }

        if (swept != null || others.Length > 0)
        {
            yield return DelayQueue(swept != null ? SweepEffect.TotalSeconds : Sweeps);
            HideTags();
        }

        ShowRound("TỔNG KẾT");
        yield return DelayQueue(Announces);
        foreach (IGrouping<int, DropEntry> player in sides.GroupBy(side => side.slotId))
        {
            TagsOf(player.Key)?.ShowTotal(player.Sum(side => side.totalPoint));
        }
    }

    /// <summary>Somebody who has lost all rows to everybody or, if there is none, who has won them all.</summary>
    private static DropEntry? FindSweep(DropEntry[] sides)
    {
        ILookup<int, DropEntry> players = sides.ToLookup(side => side.slotId);
        return players.FirstOrDefault(own => own.All(side => side.LostAllBands))?.First()
            ?? players.FirstOrDefault(own => own.All(side => side.WonAllBands))?.First();
    }

    // Each row is told a little louder than the one before.
    private void PlayPointsSound(int band, int points)
    {
        if (points != 0)
        {
            PlaySound(points > 0 ? $"win_line_{2 * band + 1}" : band < 2 ? "sl7_miss" : "missed");
        }
    }

    private void ShowRound(string title)
    {
        roundName.Text = title;
        roundRibbon.Active = true;
        roundRibbon.Scale = new(0.5f);
        roundRibbon.ScaleTo(1, 0.3).With(Ease.BackOut);
    }
}

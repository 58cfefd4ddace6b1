using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>The hands are compared row by row, and the last row is the loudest.</summary>
internal sealed partial class MauBinhController
{
    private Routine? showing;

    private void onDrop(IncomingMessage message)
    {
        DropEntry[] sides = DropEntry.ReadAll(message);
        Queue.Add(() =>
        {
            showing?.Stop();
            LayDown();
            if (sides.Length > 0)
            {
                PutBackSpecial();
                special.Clear();
                showing = UntilDestroyed.Run(BandShow(sides));
            }
        });
    }

    // What comes after it waits for the show.
    private Wait Hold(double seconds)
    {
        const double Margin = 0.05;
        Queue.Hold(seconds + Margin);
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

        for (int band = 0; band < Bands.Count && duels.Length > 0 && !isDecided; band++)
        {
            HideTags();
            foreach (SeatHand all in hands)
            {
                all.Shade();
            }

            ShowRound($"SO CHI {band + 1}");
            yield return Hold(Announces);

            HandOf(focus)?.Open(band, ShownCards(focus));
            TagsOf(focus)?.ShowHand(band, duels[0].Own.bands[band].bandName);
            yield return Hold(Opens);

            int points = 0;
            foreach ((_, DropEntry other) in duels.TakeWhile(_ => !isDecided))
            {
                PlaySound("card_drop", SoundChannel.Interface);
                HandOf(other.slotId)?.Open(band, ShownCards(other.slotId));
                yield return Hold(Opens);

                BandResult result = other.bands[band];
                points -= result.bandPoint;
                TagsOf(other.slotId)?.ShowPoints(result.bandPoint);
                TagsOf(other.slotId)?.ShowHand(band, result.bandName);
                yield return Hold(IsRead);
            }

            TagsOf(focus)?.ShowPoints(points);
            PlayPoints(band, points);
            yield return Hold(IsRead);
        }

        HideTags();
        foreach (SeatPlayer player in Seating.Players)
        {
            HandOf(player.slotId)?.OpenAll(ShownCards(player.slotId));
        }

        yield return Hold(isDecided ? IsRead : AllOpen);
        DropEntry? sweep = isDecided ? null : FindSweep(sides);
        SeatHand? swept = sweep == null ? null : HandOf(sweep.slotId);
        if (swept != null)
        {
            round.Active = false;
            collapse.Show(swept, [.. hands.Where(other => other != swept && !other.IsEmpty)], sweep!.WonAll);
        }

        // The seal speaks for all comparisons of the player on whose hand it lies.
        DropEntry[] others = isDecided ? [] :
        [
            .. duels.Where(duel => swept == null || (duel.Own.slotId != sweep!.slotId && duel.Other.slotId != sweep.slotId))
                .Select(duel => duel.Other).Where(other => other.WonAll || other.LostAll),
        ];
        foreach (DropEntry other in others)
        {
            TagsOf(other.slotId)?.ShowSweep(other.WonAll);
        }

        if (swept != null || others.Length > 0)
        {
            yield return Hold(swept != null ? Collapse.Seconds : Sweeps);
            HideTags();
        }

        ShowRound("TỔNG KẾT");
        yield return Hold(Announces);
        foreach (IGrouping<int, DropEntry> player in sides.GroupBy(side => side.slotId))
        {
            TagsOf(player.Key)?.ShowTotal(player.Sum(side => side.totalPoint));
        }
    }

    /// <summary>Somebody who has lost all rows to everybody or, if there is none, who has won them all.</summary>
    private static DropEntry? FindSweep(DropEntry[] sides)
    {
        ILookup<int, DropEntry> players = sides.ToLookup(side => side.slotId);
        return players.FirstOrDefault(own => own.All(side => side.LostAll))?.First()
            ?? players.FirstOrDefault(own => own.All(side => side.WonAll))?.First();
    }

    // Each row is told a little louder than the one before.
    private void PlayPoints(int band, int points)
    {
        if (points != 0)
        {
            PlaySound(points > 0 ? $"win_line_{2 * band + 1}" : band < 2 ? "sl7_miss" : "missed");
        }
    }

    private void ShowRound(string title)
    {
        roundName.Text = title;
        round.Active = true;
        round.Scale = new(0.5f);
        round.ScaleTo(1, 0.3).With(Ease.BackOut);
    }
}

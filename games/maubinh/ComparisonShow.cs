using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>
/// Compares one player's hand with all others, row by row from the back to the front. If the results of the match arrive meanwhile, the
/// remaining rows are skipped.
/// </summary>
internal sealed class ComparisonShow(TableHands hands, CardActionQueue queue, Match match) : Component
{
    private const double AnnounceSeconds = 0.5, RevealSeconds = 0.125, ReadingSeconds = 0.5;
    private readonly SweepEffect sweepEffect = new();
    private Node ribbon = null!;
    private Label title = null!;

    /// <summary>Creates the cracks and the dust on the table, which lie under all cards.</summary>
    public Node MakeTableCracks() => sweepEffect.MakeTableCracks();

    public Node[] MakeNodes() =>
    [
        sweepEffect.MakeNode(),
        new Node("round", OnCanvas(718, 540, 270, 63), this,
            new Picture("effects/ribbon"),
            Ui.Text("title", TextPosition.Centre(135, 37, 190).InParent, "", TextStyles.WindowTitle.WithSize(26)).AssignTo(out title))
            .Hidden()
            .AssignTo(out ribbon),
    ];

    public void Clear()
    {
        ribbon.Active = false;
        sweepEffect.Stop();
    }

    /// <param name="focusSlot">The seat number of the player whose hand is compared with all others.</param>
    public IEnumerator<Wait> Play(MatchComparison comparison, int focusSlot)
    {
        const double AllRevealedSeconds = 1;
        (DropEntry Own, DropEntry Other)[] pairs = comparison.GetPairsOf(focusSlot);
        for (int row = 0; row < HandRows.Count && !match.HasResults; row++)
        {
            foreach (Wait wait in CompareRow(row, pairs))
            {
                yield return wait;
            }
        }

        hands.HideTags();
        hands.RevealAll();
        yield return DelayLaterEvents(match.HasResults ? ReadingSeconds : AllRevealedSeconds);
        foreach (Wait wait in match.HasResults ? [] : ShowSweeps(comparison.FindSweep(), pairs))
        {
            yield return wait;
        }

        ShowTitle("TỔNG KẾT");
        yield return DelayLaterEvents(AnnounceSeconds);
        foreach ((int slot, int points) in comparison.Totals)
        {
            hands.Of(slot)?.Tags.ShowTotal(points);
        }
    }

    private IEnumerable<Wait> CompareRow(int row, (DropEntry Own, DropEntry Other)[] pairs)
    {
        hands.HideTags();
        foreach (SeatHand hand in hands.All)
        {
            hand.ShadeCards();
        }

        ShowTitle($"SO CHI {row + 1}");
        yield return DelayLaterEvents(AnnounceSeconds);

        DropEntry own = pairs[0].Own;
        RevealRow(own, row);
        hands.Of(own.slotId)?.Tags.ShowHandName(row, own.bands[row].bandName);
        yield return DelayLaterEvents(RevealSeconds);

        int points = 0;
        foreach ((_, DropEntry other) in pairs.TakeWhile(_ => !match.HasResults))
        {
            PlaySound("card_drop", SoundChannel.Interface);
            RevealRow(other, row);
            yield return DelayLaterEvents(RevealSeconds);

            BandResult result = other.bands[row];
            points -= result.bandPoint;
            HandTags? tags = hands.Of(other.slotId)?.Tags;
            tags?.ShowPoints(result.bandPoint);
            tags?.ShowHandName(row, result.bandName);
            yield return DelayLaterEvents(ReadingSeconds);
        }

        hands.Of(own.slotId)?.Tags.ShowPoints(points);
        PlayPointsSound(row, points);
        yield return DelayLaterEvents(ReadingSeconds);
    }

    private void RevealRow(DropEntry side, int row) => hands.Of(side.slotId)?.RevealRow(row, hands.CardsOf(side.slotId));

    // The sweep effect is shown for one player who has won or lost all rows against everybody. In comparisons without this player, a player
    // who has won or lost all rows gets a tag.
    private IEnumerable<Wait> ShowSweeps(DropEntry? sweep, (DropEntry Own, DropEntry Other)[] pairs)
    {
        const double TagSeconds = 1;
        SeatHand? sweepHand = sweep == null ? null : hands.Of(sweep.slotId);
        if (sweepHand != null)
        {
            ribbon.Active = false;
            sweepEffect.Show(sweepHand, [.. hands.All.Where(other => other != sweepHand && !other.IsEmpty)], sweep!.HasWonAllRows);
        }

        DropEntry[] otherSweeps =
        [
            .. pairs.Where(pair => sweepHand == null || (pair.Own.slotId != sweep!.slotId && pair.Other.slotId != sweep.slotId))
                .Select(static pair => pair.Other)
                .Where(static other => other.HasWonAllRows || other.HasLostAllRows),
        ];
        foreach (DropEntry other in otherSweeps)
        {
            hands.Of(other.slotId)?.Tags.ShowSweep(other.HasWonAllRows);
        }

        if (sweepHand != null || otherSweeps.Length > 0)
        {
            yield return DelayLaterEvents(sweepHand != null ? SweepEffect.TotalSeconds : TagSeconds);
            hands.HideTags();
        }
    }

    // Delays later events until the current step of the comparison is over. Returns the duration of the step.
    private Wait DelayLaterEvents(double seconds)
    {
        const double MarginSeconds = 0.05;
        queue.Delay(seconds + MarginSeconds);
        return seconds;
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

    private void ShowTitle(string text)
    {
        title.Text = text;
        ribbon.Active = true;
        ribbon.Scale = new(0.5f);
        ribbon.ScaleTo(1, 0.3).With(Ease.BackOut);
    }
}

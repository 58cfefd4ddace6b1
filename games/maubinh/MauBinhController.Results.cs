using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>All hands on the table: special ones, the comparison row by row, and what it brings.</summary>
public sealed partial class MauBinhController
{
    private SpecialHand special = null!;
    private Collapse collapse = null!;
    private Routine? showing;

    private static string specialHandName(string code) => code switch
    {
        "FullStraight" => "SẢNH RỒNG",
        "FullStraightFlush" => "SẢNH RỒNG ĐỒNG HOA",
        "SixPair" => "LỤC PHÉ BÔN",
        "FivePairAndATriple" => "5 ĐÔI & 1 SÁM CÔ",
        "AllFlush" => "3 CÁI THÙNG",
        "AllStraight" => "3 CÁI SẢNH",
        _ => "THẮNG TRẮNG",
    };

    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        int[] cards = Bands.FromServer(message.ReadByteList());
        string code = message.ReadAsciiString();
        message.ReadShort();
        Queue.Add(() =>
        {
            shownCardsBySlot[slot] = cards;
            foreach (HandTags other in tags)
            {
                other.HideStatus();
            }

            if (slot == MySlot)
            {
                LayDown(cards);
            }

            if (code.Length > 0)
            {
                ShowSpecial(slot, code);
            }
        });
    }

    // The first one has the whole table for itself; should there be another, it is named when the hands are back.
    private void ShowSpecial(int slot, string code)
    {
        if (special.Node.Active || HandOf(slot) is not { } winner)
        {
            TagsOf(slot)?.ShowSpecial(specialHandName(code));
            return;
        }

        LayDown(OwnCards);
        Host.Sounds.Play(slot == MySlot ? "win" : "lost");
        SeatOf(slot)!.Celebrate();
        special.Show(winner, ShownCards(slot), code.StartsWith("FullStraight", StringComparison.Ordinal), specialHandName(code));
        foreach (SeatHand other in hands.Where(other => other != winner))
        {
            other.Node.FadeTo(0, 0.2);
        }
    }

    // The own cards leave the player's hand and lie on the table like those of the others.
    private void LayDown(IReadOnlyList<int> cards)
    {
        if (hand.Cards.Count > 0)
        {
            Step = ArrangeStep.None;
            HideRows();
            CardPlace?[] from = hand.Take(cards);
            hand.Clear();
            hands[0].Receive(cards, card => from[card] ?? hands[0].Place[card]);
            ShowActs();
        }
    }

    private int[] ShownCards(int slot) => shownCardsBySlot.GetValueOrDefault(slot, SeatHand.Closed);

    // ---- the comparison

    private void onDrop(IncomingMessage message)
    {
        List<(DropEntry, DropEntry)> comparisons = DropEntry.ReadAll(message);
        Queue.Add(() =>
        {
            showing?.Stop();
            LayDown(OwnCards);
            if (comparisons.Count > 0)
            {
                showing = UntilDestroyed.Run(BandShow(comparisons));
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
    /// the first whom the server names.
    /// </summary>
    private IEnumerator<Wait> BandShow(List<(DropEntry One, DropEntry Other)> comparisons)
    {
        const double Announces = 0.5, Opens = 0.125, IsRead = 0.5, AllOpen = 1, Sweeps = 1;
        int focus = HoldsCards ? MySlot : comparisons[0].One.slotId;
        (DropEntry Own, DropEntry Other)[] duels =
        [
            .. comparisons.Where(pair => pair.One.slotId == focus || pair.Other.slotId == focus)
                .Select(pair => pair.Other.slotId == focus ? (pair.Other, pair.One) : pair),
        ];

        for (int band = 0; band < Bands.Count && duels.Length > 0; band++)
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
            foreach ((_, DropEntry other) in duels)
            {
                Host.Sounds.Play("card_drop", SoundChannel.Interface);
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

        yield return Hold(AllOpen);
        if (FindSweep(comparisons) is { } sweep && HandOf(sweep.slotId) is { } swept)
        {
            Node.Find("round")!.Active = false;
            collapse.Show(swept, [.. hands.Where(other => other != swept && !other.IsEmpty)], sweep.WonAll);
            yield return Hold(Collapse.Seconds);
        }
        else if (duels.Any(duel => duel.Other.WonAll || duel.Other.LostAll))
        {
            foreach ((_, DropEntry other) in duels.Where(duel => duel.Other.WonAll || duel.Other.LostAll))
            {
                TagsOf(other.slotId)?.ShowSweep(other.WonAll);
            }

            yield return Hold(Sweeps);
            HideTags();
        }

        ShowRound("TỔNG KẾT");
        yield return Hold(Announces);
        foreach (IGrouping<int, DropEntry> player in comparisons.SelectMany(pair => (DropEntry[])[pair.One, pair.Other]).GroupBy(side => side.slotId))
        {
            TagsOf(player.Key)?.ShowTotal(player.Sum(side => side.totalPoint));
        }
    }

    /// <summary>Somebody who has lost all rows to everybody or, if there is none, who has won them all.</summary>
    private static DropEntry? FindSweep(List<(DropEntry One, DropEntry Other)> comparisons)
    {
        ILookup<int, DropEntry> players = comparisons.SelectMany(pair => (DropEntry[])[pair.One, pair.Other]).ToLookup(side => side.slotId);
        return players.FirstOrDefault(sides => sides.All(side => side.LostAll))?.First()
            ?? players.FirstOrDefault(sides => sides.All(side => side.WonAll))?.First();
    }

    // Each row is told a little louder than the one before.
    private void PlayPoints(int band, int points)
    {
        if (points != 0)
        {
            Host.Sounds.Play(points > 0 ? $"win_line_{2 * band + 1}" : band < 2 ? "sl7_miss" : "missed");
        }
    }

    private void ShowRound(string title)
    {
        Node round = Node.Find("round")!;
        round.Get<Label>("title").Text = title;
        round.Active = true;
        round.Scale = new(0.5f);
        round.ScaleTo(1, 0.3).With(Ease.BackOut);
    }

    // ---- the end

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        Queue.Add(() =>
        {
            LayDown(OwnCards);
            EndMatch(results);
            showing?.Stop();
            showing = UntilDestroyed.Run(MakeRoom());
        });
    }

    private IEnumerator<Wait> MakeRoom()
    {
        const double PointsStay = 1;
        special.MakeRoom();
        foreach (SeatPlayer player in Seating.Players.Where(player => shownCardsBySlot.ContainsKey(player.slotId)))
        {
            SeatHand open = HandOf(player.slotId)!;
            open.OpenAll(ShownCards(player.slotId));
            if (open != hands[0])
            {
                open.Node.FadeTo(1, 0.2); // the nearest place is taken by the special hand
            }
        }

        yield return PointsStay;
        HideTags();
    }

    protected override (string, TagColour) WordFor(MatchResult result) => result.Money == 0
        ? ("HÒA", TagColour.Soft)
        : (result.Grade switch { 1 => "NHẤT", 2 => "NHÌ", 3 => "BA", 4 => "BÉT", _ => "" }, result.Money > 0 ? TagColour.Gold : TagColour.Red);
}

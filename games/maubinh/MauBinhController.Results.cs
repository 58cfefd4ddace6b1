using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>All hands lie on the table: special ones, and what the match has brought.</summary>
internal sealed partial class MauBinhController
{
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

    private int specialSlot = -1; // whose hand has the table for itself
    private bool isDecided;

    // The cards are known at once: the comparison can have begun before they are told.
    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        int[] cards = Bands.FromServer(message.ReadByteList());
        string code = message.ReadAsciiString();
        message.ReadShort();
        shownCardsBySlot[slot] = cards;
        if (slot == MySlot)
        {
            hands[0].Correct(cards);
        }

        Queue.Add(() =>
        {
            foreach (HandTags other in tags)
            {
                other.HideStatus();
            }

            if (slot == MySlot)
            {
                LayDown();
            }

            if (slot != specialSlot && HandOf(slot) is { IsEmpty: true } empty)
            {
                empty.Lay(cards); // the player has come too late for the deal
            }

            if (code.Length > 0)
            {
                ShowSpecial(slot, code);
            }
            else if (isDecided)
            {
                HandOf(slot)?.OpenAll(cards); // all others lie open by now, or are about to
            }
        });
    }

    /// <summary>It has the whole table for itself for a while, whatever comes after it.</summary>
    private void ShowSpecial(int slot, string code)
    {
        const double Stands = 3;
        if (HandOf(slot) is not { } winner)
        {
            return;
        }

        LayDown();
        PutBackSpecial();
        specialSlot = slot;
        PlaySound(slot == MySlot ? "win" : "lost");
        SeatOf(slot)!.Word.Show(specialHandName(code), TagColour.Gold);
        SeatOf(slot)!.Celebrate();
        special.Show(winner, ShownCards(slot), code, specialHandName(code));
        foreach (SeatHand other in hands.Where(other => other != winner))
        {
            other.Node.FadeTo(0, 0.2);
        }

        Queue.Hold(Stands);
    }

    // Its cards lie at their player's seat again, among those of the others.
    private void PutBackSpecial()
    {
        if (specialSlot < 0)
        {
            return;
        }

        special.Leave(HandOf(specialSlot), ShownCards(specialSlot));
        TagsOf(specialSlot)?.ShowSpecial(special.Title);
        specialSlot = -1;
        foreach (SeatHand any in hands)
        {
            any.Node.FadeTo(1, 0.2);
        }
    }

    // The own cards leave the player's hand and lie on the table like those of the others.
    private void LayDown()
    {
        if (hand.Cards.Count > 0)
        {
            int[] cards = shownCardsBySlot.GetValueOrDefault(MySlot, OwnCards);
            Step = ArrangeStep.None;
            send.Waiting = false; // whatever the server still says to it comes too late
            HideRows();
            CardPlace?[] from = hand.Take(cards);
            hand.Clear();
            shownCardsBySlot.TryAdd(MySlot, [.. cards]);
            hands[0].Receive(cards, card => from[card] ?? hands[0].Place[card]);
            ShowActs();
        }
    }

    private int[] ShownCards(int slot) => shownCardsBySlot.GetValueOrDefault(slot, SeatHand.Closed);

    // ---- the end

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        finishing?.Stop();
        isDecided = true;
        AddResults(results, () =>
        {
            LayDown();
            EndMatch([.. results.Where(result => Seating.InSlot(result.Slot) != null)]);
            showing?.Stop();
            showing = UntilDestroyed.Run(MakeRoom());
        });
    }

    private IEnumerator<Wait> MakeRoom()
    {
        const double PointsStay = 1;
        special.MakeRoom();
        bool hasSpecial = specialSlot >= 0;
        if (hasSpecial && HandOf(specialSlot) != hands[0]) // the own hand lies where it belongs
        {
            PutBackSpecial();
        }

        foreach (int slot in shownCardsBySlot.Keys.Where(IsSeen))
        {
            SeatHand open = HandOf(slot)!;
            open.OpenAll(ShownCards(slot));
            open.Node.FadeTo(1, 0.2);
        }

        if (!hasSpecial)
        {
            yield return PointsStay;
            HideTags();
        }
    }

    protected override (string, TagColour) WordFor(MatchResult result) => result.Money == 0
        ? ("HÒA", TagColour.Soft)
        : (result.Grade switch { 1 => "NHẤT", 2 => "NHÌ", 3 => "BA", 4 => "BÉT", _ => "" }, result.Money > 0 ? TagColour.Gold : TagColour.Red);
}

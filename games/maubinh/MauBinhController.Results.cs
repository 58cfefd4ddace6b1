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

    private int specialHandSlot = -1; // whose hand has the table for itself
    private bool isMatchDecided;

    // The cards are known at once: the comparison can have begun before they are told.
    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        int[] cards = HandBands.FromServerOrder(message.ReadByteList());
        string code = message.ReadAsciiString();
        message.ReadShort();
        shownCardsBySlot[slot] = cards;
        if (slot == MySlot)
        {
            hands[0].UpdateCodes(cards);
        }

        Queue.Add(() =>
        {
            foreach (HandTags other in tags)
            {
                other.HideStatus();
            }

            if (slot == MySlot)
            {
                LayDownOwnHand();
            }

            if (slot != specialHandSlot && HandOf(slot) is { IsEmpty: true } empty)
            {
                empty.PlaceCards(cards); // the player has come too late for the deal
            }

            if (code.Length > 0)
            {
                ShowSpecialHand(slot, code);
            }
            else if (isMatchDecided)
            {
                HandOf(slot)?.RevealAll(cards); // all others lie open by now, or are about to
            }
        });
    }

    /// <summary>It has the whole table for itself for a while, whatever comes after it.</summary>
    private void ShowSpecialHand(int slot, string code)
    {
        const double Stands = 3;
        if (HandOf(slot) is not { } winner)
        {
            return;
        }

        LayDownOwnHand();
        ReturnSpecialHand();
        specialHandSlot = slot;
        PlaySound(slot == MySlot ? "win" : "lost");
        SeatOf(slot)!.StatusTag.Show(specialHandName(code), TagColour.Gold);
        SeatOf(slot)!.Celebrate();
        specialHandEffect.Show(winner, GetShownCards(slot), code, specialHandName(code));
        foreach (SeatHand other in hands.Where(other => other != winner))
        {
            other.Node.FadeTo(0, 0.2);
        }

        Queue.Delay(Stands);
    }

    // Its cards lie at their player's seat again, among those of the others.
    private void ReturnSpecialHand()
    {
        if (specialHandSlot < 0)
        {
            return;
        }

        specialHandEffect.ReturnCards(HandOf(specialHandSlot), GetShownCards(specialHandSlot));
        TagsOf(specialHandSlot)?.ShowSpecialHand(specialHandEffect.Title);
        specialHandSlot = -1;
        foreach (SeatHand any in hands)
        {
            any.Node.FadeTo(1, 0.2);
        }
    }

    // The own cards leave the player's hand and lie on the table like those of the others.
    private void LayDownOwnHand()
    {
        if (hand.Cards.Count > 0)
        {
            int[] cards = shownCardsBySlot.GetValueOrDefault(MySlot, OwnCards);
            Step = ArrangeStep.None;
            send.Waiting = false; // whatever the server still says to it comes too late
            HideBandLabels();
            CardPosition?[] from = hand.Take(cards);
            hand.Clear();
            shownCardsBySlot.TryAdd(MySlot, [.. cards]);
            hands[0].ReceiveCards(cards, card => from[card] ?? hands[0].Layout[card]);
            ShowActions();
        }
    }

    private int[] GetShownCards(int slot) => shownCardsBySlot.GetValueOrDefault(slot, SeatHand.FaceDownCards);

    // ---- the end

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        autoSendRoutine?.Stop();
        isMatchDecided = true;
        AddResults(results, () =>
        {
            LayDownOwnHand();
            EndMatch([.. results.Where(result => Seating.FindBySlot(result.Slot) != null)]);
            showRoutine?.Stop();
            showRoutine = UntilDestroyed.Run(ShowFinalHands());
        });
    }

    private IEnumerator<Wait> ShowFinalHands()
    {
        const double PointsStay = 1;
        specialHandEffect.HideTitle();
        bool hasSpecial = specialHandSlot >= 0;
        if (hasSpecial && HandOf(specialHandSlot) != hands[0]) // the own hand lies where it belongs
        {
            ReturnSpecialHand();
        }

        foreach (int slot in shownCardsBySlot.Keys.Where(IsActiveSlot))
        {
            SeatHand open = HandOf(slot)!;
            open.RevealAll(GetShownCards(slot));
            open.Node.FadeTo(1, 0.2);
        }

        if (!hasSpecial)
        {
            yield return PointsStay;
            HideTags();
        }
    }

    protected override (string, TagColour) GetResultStatus(MatchResult result) => result.Money == 0
        ? ("HÒA", TagColour.Soft)
        : (result.Grade switch { 1 => "NHẤT", 2 => "NHÌ", 3 => "BA", 4 => "BÉT", _ => "" }, result.Money > 0 ? TagColour.Gold : TagColour.Red);
}

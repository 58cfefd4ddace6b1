using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>Revealed hands, special hands and the results.</summary>
internal sealed partial class MauBinhController
{
    private static string specialHandName(string handCode) => handCode switch
    {
        "FullStraight" => "SẢNH RỒNG",
        "FullStraightFlush" => "SẢNH RỒNG ĐỒNG HOA",
        "SixPair" => "LỤC PHÉ BÔN",
        "FivePairAndATriple" => "5 ĐÔI & 1 SÁM CÔ",
        "AllFlush" => "3 CÁI THÙNG",
        "AllStraight" => "3 CÁI SẢNH",
        _ => "THẮNG TRẮNG",
    };

    private int specialHandSlot = -1; // the player whose special hand is shown alone; -1 for none
    private bool isMatchDecided;

    // The cards are stored immediately, because the comparison that shows them may have begun already.
    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        int[] cards = HandRows.ConvertFromServerOrder(message.ReadByteList());
        string handCode = message.ReadAsciiString();
        message.ReadShort();
        shownCardsBySlot[slot] = cards;
        if (slot == MySlot)
        {
            hands[0].UpdateCodes(cards);
        }

        Queue.Add(() =>
        {
            foreach (HandTags handTags in tags)
            {
                handTags.HideArrangingStatus();
            }

            if (slot == MySlot)
            {
                LayDownOwnHand();
            }

            if (slot != specialHandSlot && HandOf(slot) is { IsEmpty: true } emptyHand)
            {
                emptyHand.PlaceCards(cards); // the hands were dealt before this client opened the table
            }

            if (handCode.Length > 0)
            {
                ShowSpecialHand(slot, handCode);
            }
            else if (isMatchDecided)
            {
                HandOf(slot)?.RevealAll(cards); // the comparison, which normally reveals the hands, is already over
            }
        });
    }

    /// <summary>
    /// Shows a hand that wins without a comparison, while all other hands are hidden. Later events wait for three seconds.
    /// </summary>
    private void ShowSpecialHand(int slot, string handCode)
    {
        const double ShowSeconds = 3;
        if (HandOf(slot) is not { } winner)
        {
            return;
        }

        LayDownOwnHand();
        MoveSpecialHandBackToSeat();
        specialHandSlot = slot;
        PlaySound(slot == MySlot ? "win" : "lost");
        SeatOf(slot)!.StatusTag.Show(specialHandName(handCode), TagColour.Gold);
        SeatOf(slot)!.ShowWinEffects();
        specialHandEffect.Show(winner, GetShownCards(slot), handCode, specialHandName(handCode));
        foreach (SeatHand other in hands.Where(other => other != winner))
        {
            other.Node.FadeTo(0, 0.2);
        }

        Queue.Delay(ShowSeconds);
    }

    // Moves the cards of the special hand back to the winner's seat and shows the other hands again.
    private void MoveSpecialHandBackToSeat()
    {
        if (specialHandSlot < 0)
        {
            return;
        }

        specialHandEffect.MoveCardsBackToSeat(HandOf(specialHandSlot), GetShownCards(specialHandSlot));
        TagsOf(specialHandSlot)?.ShowSpecialHand(specialHandEffect.Title);
        specialHandSlot = -1;
        foreach (SeatHand seatHand in hands)
        {
            seatHand.Node.FadeTo(1, 0.2);
        }
    }

    // Moves the player's cards from their hand to the table, where the other players' cards lie.
    private void LayDownOwnHand()
    {
        if (hand.Cards.Count > 0)
        {
            int[] cards = shownCardsBySlot.GetValueOrDefault(MySlot, OwnCards);
            Step = ArrangeStep.None;
            send.Waiting = false; // a reply that arrives later is ignored
            HideRowLabels();
            CardPosition?[] startPositions = hand.RemoveCards(cards);
            hand.Clear();
            shownCardsBySlot.TryAdd(MySlot, [.. cards]);
            hands[0].ReceiveCards(cards, card => startPositions[card] ?? hands[0].Layout[card]);
            ShowActions();
        }
    }

    private int[] GetShownCards(int slot) => shownCardsBySlot.GetValueOrDefault(slot, SeatHand.FaceDownCards);

    // ---- results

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
        const double PointsSeconds = 1;
        specialHandEffect.HideTitle();
        bool hasSpecialHand = specialHandSlot >= 0;
        if (hasSpecialHand && HandOf(specialHandSlot) != hands[0]) // the player's own special hand can stay where it is
        {
            MoveSpecialHandBackToSeat();
        }

        foreach (int slot in shownCardsBySlot.Keys.Where(HasPlayerInMatch))
        {
            SeatHand revealedHand = HandOf(slot)!;
            revealedHand.RevealAll(GetShownCards(slot));
            revealedHand.Node.FadeTo(1, 0.2);
        }

        if (!hasSpecialHand)
        {
            yield return PointsSeconds;
            HideTags();
        }
    }

    protected override ResultLook GetResultLook(MatchResult result)
    {
        string rank = result.Grade switch { 1 => "NHẤT", 2 => "NHÌ", 3 => "BA", 4 => "BÉT", _ => "" };
        return base.GetResultLook(result) with { Status = result.Money == 0 ? "HÒA" : rank };
    }
}

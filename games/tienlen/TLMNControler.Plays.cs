using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>Lets the player play cards or pass, and shows the moves of all players that the server reports.</summary>
internal partial class TLMNControler
{
    // Slots of the player on turn who has not acted yet, and of the player whose pass has not been shown yet; -1 for none.
    private int slotYetToAct = -1, slotWithPendingPass = -1;
    private Routine? passRoutine;

    /// <summary>Handles the buttons: "fire" plays the selected cards, "pass" passes, "unselect" clears the selection.</summary>
    public void stateBtnsAction(string action)
    {
        switch (action)
        {
            case "unselect":
                hand.ClearSelection();
                break;
            case "pass" or "fire" when passButton.Waiting || playButton.Waiting:
                break; // the server has not replied to the previous action yet
            case "pass":
                Actions.SendAction(new("PASS_TURN"), null, passButton);
                break;
            case "fire" when hand.SelectedCodes is not { Count: > 0 }:
                Host.Get<AppUtil>().ShowMessage("Bạn chưa chọn bài");
                break;
            case "fire":
                OutgoingRequest request = new("FIRE_CARD");
                if (CurrentState?.flag == 1)
                {
                    request.WriteByte(hand.SelectedCodes[0]);
                }
                else
                {
                    request.WriteByteList(hand.SelectedCodes);
                }

                Actions.SendAction(request, hand.ShakeSelected, playButton);
                break;
        }
    }

    private void OnSelectionChanged()
    {
        bool hasNoSelection = hand.SelectedCodes.Count == 0;
        playButton.LooksDisabled = hasNoSelection;
        unselectButton.Usable = !hasNoSelection;
    }

    // If no cards are on the table, the player starts a new round and cannot pass.
    private void UpdatePassButton() => passButton.LooksDisabled = playArea.CardCount == 0;

    protected override void OnStateEntered(TableState state)
    {
        UpdatePassButton();
        if (state.name == "turn")
        {
            CancelPendingPass(MySlot);
            Turns.AnnounceOwnTurn();
        }
        else
        {
            Turns.HideOwnTurn();
        }
    }

    // Some servers do not report a pass: the turn simply moves on. Played cards can also arrive shortly after the next turn has
    // begun, so a player counts as having passed only if no cards arrive within LatePlaySeconds.
    protected override void ShowTurn(Turn newTurn)
    {
        const double LatePlaySeconds = 0.3;
        base.ShowTurn(newTurn);
        if (slotYetToAct >= 0 && slotYetToAct != Turns.Slot)
        {
            ShowPendingPass();
            slotWithPendingPass = slotYetToAct;
            passRoutine = UntilDestroyed.After(LatePlaySeconds, ShowPendingPass);
        }

        slotYetToAct = Turns.Slot;
        CancelPendingPass(Turns.Slot);
    }

    // No pass is shown for a player who has acted after all or is on turn again.
    private void CancelPendingPass(int slot) => slotWithPendingPass = slot == slotWithPendingPass ? -1 : slotWithPendingPass;

    private void ShowPendingPass()
    {
        passRoutine?.Stop();
        if (slotWithPendingPass >= 0 && SeatOf(slotWithPendingPass) is { Player: not null } seat)
        {
            seat.StatusTag.Show("Bỏ lượt", TagColour.Soft, showSeconds: 1.4);
            PileOf(slotWithPendingPass)?.HasPassed = playArea.CardCount > 0;
        }

        slotWithPendingPass = -1;
    }

    private void OnPlayerActed(int slot)
    {
        slotYetToAct = slot == slotYetToAct ? -1 : slotYetToAct;
        CancelPendingPass(slot);
    }

    private void onClearCards(IncomingMessage message) => Queue.Add(() =>
    {
        playArea.Clear();
        UpdatePassButton();
        foreach (HandPile pile in piles)
        {
            pile.HasPassed = false;
        }
    });

    private void onMove(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        int slot = message.ReadByte();
        PlaySound("card_drop", SoundChannel.Interface, gain: 0.4f); // the cards leave the hand; the same sound is louder when they land
        OnPlayerActed(slot);
        if (slot == Turns.Slot)
        {
            Turns.Stop(); // the server may announce the next turn much later
        }

        Queue.Add(() =>
        {
            if (slot == MySlot && !Seating.IsWatching)
            {
                Actions.EnableButtons();
                playArea.Play(cards, hand.RemoveCards(cards), turnsFaceUp: false);
            }
            else if (PileOf(slot) is { } pile)
            {
                playArea.Play(cards, [.. cards.Select(_ => (CardPosition?)pile.FrontCardPosition)], turnsFaceUp: true);
                pile.HasPassed = false;
                cardCounts[slot] = Math.Max(0, cardCounts[slot] - cards.Count);
                UpdatePile(slot);
            }

            UpdatePassButton();
        });
    }

    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        List<int> cards = message.ReadByteList();
        Queue.Add(() =>
        {
            bool? hasWhiteWin = slotsWithWhiteWin.Count == 0 ? null : slotsWithWhiteWin.Contains(slot);
            if (slot == MySlot && !Seating.IsWatching)
            {
                CardPosition?[] positions = hand.RemoveCards(cards);
                ownRevealedHand.Show(0, cards, i => positions[i], turnsFaceUp: false, hasWhiteWin);
            }
            else if (TakesPartInMatch(slot) && PileOf(slot) is { } pile)
            {
                int seat = Seating.SeatOfSlot(slot);
                RevealedHands hands = seat == 0 ? ownRevealedHand : revealedHands;
                hands.Show(seat, cards, _ => pile.FrontCardPosition, turnsFaceUp: true, hasWhiteWin);
                cardCounts[slot] = 0;
                UpdatePile(slot);
            }

            if (hasWhiteWin == true)
            {
                banner.ShowDetail(WhiteWin.NameOf(cards));
            }
        });
    }
}

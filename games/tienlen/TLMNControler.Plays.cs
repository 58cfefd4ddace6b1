using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>Cards that are played: asked for by this player, and shown when the server says so.</summary>
internal partial class TLMNControler
{
    private int awaitedSlot = -1, passedSlot = -1;
    private Routine? passRoutine;

    /// <summary>"fire" plays the chosen cards, "pass" gives the turn away, "unselect" puts them back.</summary>
    public void stateBtnsAction(string action)
    {
        switch (action)
        {
            case "unselect":
                hand.ClearSelection();
                break;
            case "pass" or "fire" when pass.Waiting || fire.Waiting:
                break; // one turn, one act
            case "pass":
                SendAction(new("PASS_TURN"), null, pass);
                break;
            case "fire" when hand.SelectedCodes is not { Count: > 0 }:
                Host.Get<AppUtil>().ShowMessage("Bạn chưa chọn bài");
                break;
            case "fire":
                OutgoingRequest request = new("FIRE_CARD");
                SendAction(CurrentState?.flag == 1 ? request.WriteByte(hand.SelectedCodes[0]) : request.WriteByteList(hand.SelectedCodes), hand.ShakeSelected, fire);
                break;
        }
    }

    private void OnSelectionChanged()
    {
        bool none = hand.SelectedCodes.Count == 0;
        fire.LooksDisabled = none;
        unselect.Usable = !none;
    }

    // Whoever opens a round has to play.
    private void UpdatePassButton() => pass.LooksDisabled = playArea.CardCount == 0;

    protected override void OnStateEntered(TableState state)
    {
        UpdatePassButton();
        if (state.name == "turn")
        {
            ForgetPass(MySlot);
            AnnounceOwnTurn();
        }
        else
        {
            HideOwnTurn();
        }
    }

    // Some servers do not tell that a player passes: his turn ends, and he has not played. His cards can still be on their way.
    protected override void ShowTurn(Turn next)
    {
        const double Late = 0.3;
        base.ShowTurn(next);
        if (awaitedSlot >= 0 && awaitedSlot != SlotOnTurn)
        {
            ShowPassed();
            passedSlot = awaitedSlot;
            passRoutine = UntilDestroyed.After(Late, ShowPassed);
        }

        awaitedSlot = SlotOnTurn;
        ForgetPass(SlotOnTurn);
    }

    // It is his turn again: that he has passed before is an old story.
    private void ForgetPass(int slot) => passedSlot = slot == passedSlot ? -1 : passedSlot;

    private void ShowPassed()
    {
        passRoutine?.Stop();
        if (passedSlot >= 0 && SeatOf(passedSlot) is { Player: not null } seat)
        {
            seat.StatusTag.Show("Bỏ lượt", TagColour.Soft, showSeconds: 1.4);
            PileOf(passedSlot)?.IsOutOfRound = playArea.CardCount > 0;
        }

        passedSlot = -1;
    }

    private void OnPlayerActed(int slot)
    {
        awaitedSlot = slot == awaitedSlot ? -1 : awaitedSlot;
        ForgetPass(slot);
    }

    private void onClearCards(IncomingMessage message) => Queue.Add(() =>
    {
        playArea.Clear();
        UpdatePassButton();
        foreach (HandPile pile in piles)
        {
            pile.IsOutOfRound = false;
        }
    });

    private void onMove(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        int slot = message.ReadByte();
        PlaySound("card_drop", SoundChannel.Interface, gain: 0.4f); // thrown; it is loud when it lands
        OnPlayerActed(slot);
        if (slot == SlotOnTurn)
        {
            StopTurn(); // the next one's can take a while
        }

        Queue.Add(() =>
        {
            if (slot == MySlot && !Seating.IsWatching)
            {
                ReleaseButtons();
                playArea.Play(cards, hand.Take(cards), turnOver: false);
            }
            else if (PileOf(slot) is { } pile)
            {
                playArea.Play(cards, [.. cards.Select(_ => (CardPosition?)pile.FrontCardPosition)], turnOver: true);
                pile.IsOutOfRound = false;
                cardCounts[slot] = Math.Max(0, cardCounts[slot] - cards.Count);
                ShowPile(slot);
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
            bool? wins = whiteWinners.Count == 0 ? null : whiteWinners.Contains(slot);
            if (slot == MySlot && !Seating.IsWatching)
            {
                CardPosition?[] places = hand.Take(cards);
                ownRevealedHand.Show(0, cards, i => places[i], turnOver: false, wins);
            }
            else if (TakesPartInMatch(slot) && PileOf(slot) is { } pile)
            {
                int seat = Seating.SeatOfSlot(slot);
                (seat == 0 ? ownRevealedHand : revealedHands).Show(seat, cards, _ => pile.FrontCardPosition, turnOver: true, wins);
                cardCounts[slot] = 0;
                ShowPile(slot);
            }

            if (wins == true)
            {
                banner.ShowDetail(WhiteWin.NameOf(cards));
            }
        });
    }
}

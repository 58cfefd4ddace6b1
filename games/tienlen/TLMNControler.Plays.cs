using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>Cards that are played: asked for by this player, and shown when the server says so.</summary>
internal partial class TLMNControler
{
    private int awaited = -1, passing = -1;
    private Routine? telling;

    /// <summary>"fire" plays the chosen cards, "pass" gives the turn away, "unselect" puts them back.</summary>
    public void stateBtnsAction(string action)
    {
        switch (action)
        {
            case "unselect":
                hand.Unselect();
                break;
            case "pass" or "fire" when pass.Waiting || fire.Waiting:
                break; // one turn, one act
            case "pass":
                Act(new("PASS_TURN"), null, pass);
                break;
            case "fire" when hand.Chosen is not { Count: > 0 }:
                Host.Get<AppUtil>().ShowMessage("Bạn chưa chọn bài");
                break;
            case "fire":
                OutgoingRequest request = new("FIRE_CARD");
                Act(CurrentState?.flag == 1 ? request.WriteByte(hand.Chosen[0]) : request.WriteByteList(hand.Chosen), hand.Refuse, fire);
                break;
        }
    }

    private void ShowChoice()
    {
        bool none = hand.Chosen.Count == 0;
        fire.LooksOff = none;
        unselect.Usable = !none;
    }

    // Whoever opens a round has to play.
    private void ShowPass() => pass.LooksOff = plays.Count == 0;

    protected override void StateEntered(TableState state)
    {
        ShowPass();
        if (state.name == "turn")
        {
            ForgetPass(MySlot);
            CallOwnTurn();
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
        if (awaited >= 0 && awaited != SlotOnTurn)
        {
            TellPass();
            passing = awaited;
            telling = UntilDestroyed.After(Late, TellPass);
        }

        awaited = SlotOnTurn;
        ForgetPass(SlotOnTurn);
    }

    // It is his turn again: that he has passed before is an old story.
    private void ForgetPass(int slot) => passing = slot == passing ? -1 : passing;

    private void TellPass()
    {
        telling?.Stop();
        if (passing >= 0 && SeatOf(passing) is { Player: not null } seat)
        {
            seat.Word.Show("Bỏ lượt", TagColour.Soft, stays: 1.4);
            PileOf(passing)?.Resting = plays.Count > 0;
        }

        passing = -1;
    }

    private void HasActed(int slot)
    {
        awaited = slot == awaited ? -1 : awaited;
        ForgetPass(slot);
    }

    private void onClearCards(IncomingMessage message) => Queue.Add(() =>
    {
        plays.Clear();
        ShowPass();
        foreach (HandPile pile in piles)
        {
            pile.Resting = false;
        }
    });

    private void onMove(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        int slot = message.ReadByte();
        PlaySound("card_drop", SoundChannel.Interface, gain: 0.4f); // thrown; it is loud when it lands
        HasActed(slot);
        if (slot == SlotOnTurn)
        {
            StopTurn(); // the next one's can take a while
        }

        Queue.Add(() =>
        {
            if (slot == MySlot && !Seating.Watching)
            {
                EndActs();
                plays.Play(cards, hand.Take(cards), turnOver: false);
            }
            else if (PileOf(slot) is { } pile)
            {
                plays.Play(cards, [.. cards.Select(_ => (CardPlace?)pile.Place)], turnOver: true);
                pile.Resting = false;
                cardCounts[slot] = Math.Max(0, cardCounts[slot] - cards.Count);
                ShowPile(slot);
            }

            ShowPass();
        });
    }

    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        List<int> cards = message.ReadByteList();
        Queue.Add(() =>
        {
            bool? wins = whiteWinners.Count == 0 ? null : whiteWinners.Contains(slot);
            if (slot == MySlot && !Seating.Watching)
            {
                CardPlace?[] places = hand.Take(cards);
                ownRevealed.Show(0, cards, i => places[i], turnOver: false, wins);
            }
            else if (HasBegun(slot) && PileOf(slot) is { } pile)
            {
                int seat = Seating.SeatOfSlot(slot);
                (seat == 0 ? ownRevealed : revealed).Show(seat, cards, _ => pile.Place, turnOver: true, wins);
                cardCounts[slot] = 0;
                ShowPile(slot);
            }

            if (wins == true)
            {
                banner.Explain(WhiteWin.NameOf(cards));
            }
        });
    }
}

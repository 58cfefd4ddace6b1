using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>What the player can do on his turn.</summary>
internal sealed partial class PhomController
{
    private Routine? autoDrawRoutine;
    private bool isDrawLeftToClock;

    /// <summary>
    /// "take" draws, "eat" takes the last discard, "remove" throws a card away, "drop" lays down all melds and "drop2" the
    /// chosen cards, "send" gives the chosen cards to the melds of others.
    /// </summary>
    public void stateBtnActions(string action)
    {
        switch (action)
        {
            case "take":
                isDrawLeftToClock = false;
                SendOnce(new("TAKE"), null, take, takeInstead);
                break;
            case "eat":
                isDrawLeftToClock = false;
                SendOnce(new("EAT"), null, eat);
                break;
            case "drop":
                SendOnce(new("DROP_AVAILABLE_BAND"), null, drop, sendNoMore);
                break;
            case "remove" or "drop2" or "send" when hand.SelectedCodes.Count == 0:
                Host.Get<AppUtil>().ShowMessage("Bạn chưa chọn bài");
                break;
            case "remove" when hand.SelectedCodes.Count > 1:
                Host.Get<AppUtil>().ShowMessage("Bạn không được chọn quá 2 quân bài");
                break;
            case "remove":
                SendSelectedCards(new("REMOVE"), remove);
                break;
            case "drop2":
                SendSelectedCards(new("DROP_BAND"), dropSelected);
                break;
            case "send":
                SendSelectedCards(new("SEND_CARD"), send, sendNow);
                break;
        }
    }

    private void SendSelectedCards(OutgoingRequest request, params Button[] pressed) =>
        SendOnce(CurrentState?.flag == 1 ? request.WriteByte(hand.SelectedCodes[0]) : request.WriteByteList(hand.SelectedCodes), hand.ShakeSelected, pressed);

    // Pressed twice, sent once.
    private void SendOnce(OutgoingRequest request, Action? onRefused, params Button[] pressed)
    {
        if (!pressed[0].Waiting)
        {
            SendAction(request, onRefused, pressed);
        }
    }

    private void OnHandChanged()
    {
        remove.LooksDisabled = dropSelected.LooksDisabled = send.LooksDisabled = sendNow.LooksDisabled = hand.SelectedCodes.Count == 0;
        Queue.Add(ShowMelds);
    }

    // Who lets his time run out draws in the last second.
    protected override void ShowTurn(Turn next)
    {
        const double InTime = 1;
        bool begins = IsOwnSlot(next.Slot) && SlotOnTurn != MySlot;
        base.ShowTurn(next);
        autoDrawRoutine?.Stop();
        if (IsOwnSlot(next.Slot))
        {
            autoDrawRoutine = UntilDestroyed.After(next.Seconds - next.ElapsedSeconds - InTime, () =>
            {
                if (CurrentState?.name == "take")
                {
                    stateBtnActions("take");
                    isDrawLeftToClock = true; // it was not he himself
                }
            });
        }

        if (begins)
        {
            AnnounceOwnTurn();
        }
    }

    protected override void OnStateEntered(TableState state)
    {
        const double ComesTooLate = 0.4;
        if (state.name is not ("take" or "eat" or "remove" or "drop"))
        {
            HideOwnTurn();
        }

        if (state.name is "remove" or "drop" && isDrawLeftToClock)
        {
            Host.Input.BlockPresses(remove.Node.Parent!, ComesTooLate); // the clock has drawn: his press may still be meant for that
        }

        isDrawLeftToClock = state.name is "take" or "eat";
        Queue.Add(() => ShowActionsAndHints(state));
    }

    // The cards that the state is about have landed by then.
    private void ShowActionsAndHints(TableState state)
    {
        eatHint.Hide();
        if (state != CurrentState)
        {
            return;
        }

        ShowActions();
        if (state.name == "eat" && FindPreviousDiscards(0) is { } discards)
        {
            int edible = discards.Codes[^1];
            int[] cards = [.. hand.Cards.Select(card => card.Code)];
            int[] meld = Melds.FindBest([.. cards, .. eatenCards, edible], [.. eatenCards, edible]).FirstOrDefault(meld => meld.Contains(edible)) ?? [];
            if (cards.Any(meld.Contains))
            {
                eatHint.Show(discards, [.. cards.Where(meld.Contains)]);
            }
        }
        else if (state.name == "drop" && HasLaidAllMelds)
        {
            hand.Select([.. hand.Cards.Select(card => card.Code).Where(card => players.Any(player => Melds.FindInsertIndex(card, player.melds.Codes) >= 0))]);
        }
    }

    /// <summary>The last discard before a seat's turn.</summary>
    private CardRow? FindPreviousDiscards(int seat) => Enumerable.Range(1, players.Length - 1)
        .Select(back => (seat - back + players.Length) % players.Length)
        .Where(before => Seating.FindBySeat(before) != null)
        .Select(before => players[before].discards)
        .FirstOrDefault(row => row.Count > 0);
}

using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>Sends the player's actions, such as drawing or discarding a card.</summary>
internal sealed partial class PhomController
{
    private Routine? autoDrawRoutine;
    // True while the player can draw or eat a card and has not pressed a button for that. If the field is still true when the match
    // enters the next state, the card was drawn automatically.
    private bool isAutomaticDraw;

    /// <summary>
    /// Handles the buttons: "take" draws a card, "eat" takes the last discard, "remove" discards the selected card, "drop" lays
    /// all melds, "drop2" lays the selected cards, and "send" adds the selected cards to the melds of other players.
    /// </summary>
    public void stateBtnActions(string action)
    {
        switch (action)
        {
            case "take":
                isAutomaticDraw = false;
                SendUnlessPending(new("TAKE"), null, take, drawInsteadOfEatingButton);
                break;
            case "eat":
                isAutomaticDraw = false;
                SendUnlessPending(new("EAT"), null, eat);
                break;
            case "drop":
                SendUnlessPending(new("DROP_AVAILABLE_BAND"), null, layMeldsButton, stopAddingToMeldsButton);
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
                SendSelectedCards(new("DROP_BAND"), laySelectedCardsButton);
                break;
            case "send":
                SendSelectedCards(new("SEND_CARD"), send, addToOthersMeldsButton);
                break;
        }
    }

    private void SendSelectedCards(OutgoingRequest request, params Button[] buttons)
    {
        if (CurrentState?.flag == 1)
        {
            request.WriteByte(hand.SelectedCodes[0]);
        }
        else
        {
            request.WriteByteList(hand.SelectedCodes);
        }

        SendUnlessPending(request, hand.ShakeSelected, buttons);
    }

    // Sends nothing while an earlier request of the same button is pending.
    private void SendUnlessPending(OutgoingRequest request, Action? onRefused, params Button[] buttons)
    {
        if (!buttons[0].Waiting)
        {
            Actions.SendAction(request, onRefused, buttons);
        }
    }

    private void OnHandChanged()
    {
        bool hasNoSelection = hand.SelectedCodes.Count == 0;
        addToOthersMeldsButton.LooksDisabled = hasNoSelection;
        send.LooksDisabled = hasNoSelection;
        laySelectedCardsButton.LooksDisabled = hasNoSelection;
        remove.LooksDisabled = hasNoSelection;
        Queue.Add(ShowMelds);
    }

    // If the player does not act in time, a card is drawn for them one second before the turn ends.
    protected override void ShowTurn(Turn newTurn)
    {
        const double AutoDrawMarginSeconds = 1;
        bool isOwnTurnStarting = IsOwnSlot(newTurn.Slot) && Turns.Slot != MySlot;
        base.ShowTurn(newTurn);
        autoDrawRoutine?.Stop();
        if (IsOwnSlot(newTurn.Slot))
        {
            autoDrawRoutine = UntilDestroyed.After(newTurn.Seconds - newTurn.ElapsedSeconds - AutoDrawMarginSeconds, () =>
            {
                if (CurrentState?.name == "take")
                {
                    stateBtnActions("take");
                    isAutomaticDraw = true; // stateBtnActions assumes that the player pressed the button
                }
            });
        }

        if (isOwnTurnStarting)
        {
            Turns.AnnounceOwnTurn();
        }
    }

    protected override void OnStateEntered(TableState state)
    {
        const double LatePressSeconds = 0.4;
        if (state.name is not ("take" or "eat" or "remove" or "drop"))
        {
            Turns.HideOwnTurn();
        }

        if (state.name is "remove" or "drop" && isAutomaticDraw)
        {
            // Shortly after an automatic draw, a click was probably meant for the draw button.
            Host.Input.BlockPresses(remove.Node.Parent!, LatePressSeconds);
        }

        isAutomaticDraw = state.name is "take" or "eat";
        Queue.Add(() => ShowActionsAndHints(state));
    }

    // Runs in the queue, so that all cards that were moved earlier have landed.
    private void ShowActionsAndHints(TableState state)
    {
        eatHint.Hide();
        if (state != CurrentState)
        {
            return;
        }

        ShowActions();
        if (state.name == "eat" && FindPreviousPlayerDiscards(0) is { } discards)
        {
            int edibleCard = discards.Codes[^1];
            int[] cards = [.. hand.Cards.Select(card => card.Code)];
            int[] meld = Melds.FindBest([.. cards, .. eatenCards, edibleCard], [.. eatenCards, edibleCard])
                .FirstOrDefault(meld => meld.Contains(edibleCard)) ?? [];
            if (cards.Any(meld.Contains))
            {
                eatHint.Show(discards, [.. cards.Where(meld.Contains)]);
            }
        }
        else if (state.name == "drop" && HasLaidAllMelds)
        {
            IEnumerable<int> fittingCards = hand.Cards.Select(card => card.Code)
                .Where(card => players.Any(player => Melds.FindInsertIndex(card, player.melds.Codes) >= 0));
            hand.Select([.. fittingCards]);
        }
    }

    /// <summary>
    /// Returns the discards from which the player at a seat can eat the last card: those of the nearest previous player who has any.
    /// </summary>
    private CardRow? FindPreviousPlayerDiscards(int seat) => Enumerable.Range(1, players.Length - 1)
        .Select(stepsBack => (seat - stepsBack + players.Length) % players.Length)
        .Where(previousSeat => Seating.FindBySeat(previousSeat) != null)
        .Select(previousSeat => players[previousSeat].discards)
        .FirstOrDefault(row => row.Count > 0);
}

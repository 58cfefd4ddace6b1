namespace Korval.CardTable;

/// <summary>
/// The actions of a turn, such as fold, call and raise. This part sends the local player's actions and shows those of all players.
/// </summary>
public abstract partial class BettingTable
{
    private const string FoldedText = "ÚP", CheckedText = "Xem";
    internal Button fold = null!, call = null!, check = null!, open = null!, raise = null!;
    internal Label callButtonText = null!, openButtonText = null!;
    private readonly HashSet<int> actedSlots = []; // the seat numbers of the players who have acted in this match
    private Button? lastActionButton; // the button of the local player's last action, which may belong to an earlier match

    private void SetUpActions()
    {
        panel.Toggled = OnBetPanelToggled;
        panel.GetSendButtonText = amount => AmountToCall > 0 ? "Tố" + FormatBetCost(AmountToCall + amount) : null;
        panel.Sent = amount =>
        {
            LastRaise = amount;
            SendBettingAction(raise, new OutgoingRequest("RAISE").WriteInt((int)Math.Min(amount, int.MaxValue)));
        };
    }

    /// <summary>Sends "fold", "call", "check" or "open".</summary>
    public void stateBtnAct(string action)
    {
        Button pressed = action switch { "fold" => fold, "call" => call, "check" => check, _ => open };
        SendBettingAction(pressed, new(action.ToUpperInvariant()));
    }

    /// <summary>The amount of the player's last raise at this table.</summary>
    protected long LastRaise { get; private set; }

    /// <summary>The maximum amount by which the player can exceed the highest bet.</summary>
    protected abstract long MaxRaise { get; }

    /// <summary>The raise that is selected when the bet panel opens; 0 for the minimum.</summary>
    protected virtual long DefaultRaise => 0;

    /// <summary>Opens or closes the panel in which the player selects the amount of a raise.</summary>
    public void showToPanel(bool show)
    {
        if (show)
        {
            long unit = Math.Max(1, RaiseUnit);
            long limit = RaiseUnit > 0 ? Math.Max(0, MaxRaise) : 0;
            limit = canLoseAllGold ? limit : RoundDownToUnit(limit);
            panel.Open(Math.Min(unit, limit), limit, unit, RoundDownToUnit(Math.Min(DefaultRaise, limit)));

            long RoundDownToUnit(long amount) => amount - amount % unit;
        }
        else
        {
            panel.Close();
        }
    }

    // Only one button is gold at a time: the send button while the panel is open, otherwise the call, check or open button.
    private void OnBetPanelToggled()
    {
        raise.LooksPressed = panel.IsOpen;
        if (panel.IsOpen)
        {
            Host.Input.BlockPresses(raise.Node, looksDisabled: false); // the second click of a double click would close the panel again
        }

        foreach (Button button in (Button[])[call, check, open])
        {
            Ui.SetButtonColour(button.Node, panel.IsOpen ? ButtonColour.Blue : ButtonColour.Gold);
        }
    }

    // A turn has only one action, so all buttons are blocked until the server has replied or the next state begins.
    private void SendBettingAction(Button pressed, OutgoingRequest request)
    {
        panel.Close();
        if (buttons.InputLocked)
        {
            return;
        }

        lastActionButton = pressed;
        buttons.InputLocked = pressed.Waiting = true;
        this.Send(request, _ => ShowOwnAction(request.Command), onFailed: () =>
        {
            if (pressed.Waiting) // otherwise the failed request belongs to an earlier turn
            {
                UnlockButtons();
            }
        }, waitMode: 0);
    }

    // The server may send only the reply or only the event for all players, so the first of the two already shows the action.
    private void ShowOwnAction(string command)
    {
        switch (command)
        {
            case "FOLD":
                ShowFold(MySlot);
                break;
            case "CHECK":
                ShowCheck(MySlot);
                break;
        }
    }

    private void UnlockButtons()
    {
        buttons.InputLocked = false;
        foreach (Button button in buttons.FindAll<Button>(includeHidden: true))
        {
            button.Waiting = false;
        }
    }

    // The buttons show how much Gold the player needs to stay in the match.
    private void ShowCallAmount()
    {
        string cost = FormatBetCost(AmountToCall);
        callButtonText.Text = "Theo" + cost;
        openButtonText.Text = "Mở" + cost;
    }

    // A player with less Gold than the bet can stay in the match by betting all of it.
    private string FormatBetCost(long bet)
    {
        long cost = Math.Min(bet, Seating.FindBySlot(MySlot)?.chips ?? 0);
        return cost <= 0 ? "" : " " + AppUtil.FormatExactMoney(cost);
    }

    protected override void OnStateEntered(TableState state)
    {
        UnlockButtons();
        ShowCallAmount();
        if (state.name.EndsWith("Turn", StringComparison.Ordinal))
        {
            PlaySound("set_turn", SoundChannel.Interface);
            PreventAccidentalCall();
        }
        else
        {
            panel.Close();
            Array.ForEach((string[])["FOLD", "CHECK"], Host.Get<RequestSender>().PresumeGranted);
        }
    }

    // The call button appears where the check button was. A second click after a check would cost the player Gold by mistake.
    private void PreventAccidentalCall()
    {
        const double ReadingSeconds = 0.8;
        if (lastActionButton == check && Host.Input.IsLastPressedOrFocused(check))
        {
            Host.Input.BlockPresses(call.Node, ReadingSeconds);
            Host.Input.BlockPresses(open.Node, ReadingSeconds);
        }
    }

    // ---- events for all players

    private void onRaise(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string type = message.ReadAsciiString();
        long total = message.ReadInt();
        long amountInPot = message.ReadInt();
        long amountOnTable = total - amountInPot;
        panel.Close();
        if (SeatOf(slot) is not { } seat)
        {
            return;
        }

        Bet bet = BetOf(slot);
        long returnedAmount = totalBets[slot] - total;
        totalBets[slot] = total;
        if (returnedAmount > 0)
        {
            Players.ExpectStakeReturn(slot, returnedAmount);
            Queue.Add(() =>
            {
                bet.ShowFlyingAmount(returnedAmount, bet.Centre, seat.Centre); // no other player has matched this part of the bet
                bet.Show(amountOnTable);
            });
            return;
        }

        // A forced bet, such as a blind, shows no status tag, unless the tag still shows an earlier action of the player.
        if (HasAnte ? total > baseBet : type is "call" or "raise" || actedSlots.Contains(slot))
        {
            actedSlots.Add(slot);
            seat.StatusTag.Show(total > HighestBet ? "TỐ" : "THEO", total > HighestBet ? TagColour.Gold : TagColour.Jade);
        }

        HighestBet = Math.Max(HighestBet, total);
        ShowCallAmount();
        PlaySound("raise", SoundChannel.Interface);

        // The step is queued because the bets of the last round may still have to move to the pot.
        Queue.Add(() => bet.Show(amountOnTable, from: seat.Centre));
    }

    private void onCheck(IncomingMessage message) => ShowCheck(message.ReadByte());

    private void ShowCheck(int slot)
    {
        panel.Close();
        actedSlots.Add(slot);
        if (SeatOf(slot)?.StatusTag is { Text: not CheckedText } statusTag)
        {
            statusTag.Show(CheckedText, TagColour.Soft);
        }
    }

    private void onFold(IncomingMessage message) => ShowFold(message.ReadByte());

    private void ShowFold(int slot)
    {
        panel.Close();
        activeSlots.Remove(slot);
        if (SeatOf(slot) is { StatusTag.Text: not FoldedText } seat)
        {
            seat.StatusTag.Show(FoldedText, TagColour.Red);
            Queue.Add(() => Fold(slot));
        }
    }

    /// <summary>Hides the status tags at the start of a betting round, except those of players who have folded.</summary>
    protected void HideStatusTagsExceptFolded()
    {
        foreach (Seat seat in Seats.Where(static seat => seat.StatusTag.Text != FoldedText))
        {
            seat.StatusTag.Hide();
        }
    }
}

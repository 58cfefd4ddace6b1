namespace Korval.CardTable;

/// <summary>What players do on their turns: asked for by this one, and shown when the server says so.</summary>
public abstract partial class BettingTable
{
    private const string FoldedText = "ÚP", CheckedText = "Xem";
    internal Button fold = null!, call = null!, check = null!, open = null!, raise = null!;
    internal Label callText = null!, openText = null!;
    private readonly HashSet<int> actedSlots = []; // slots whose players have said something in the match
    private Button? lastActionButton; // his own, in whatever match

    private void SetUpActions()
    {
        panel.Toggled = OnPanelToggled;
        panel.ButtonText = amount => AmountToCall > 0 ? "Tố" + FormatBetCost(AmountToCall + amount) : null;
        panel.Sent = amount =>
        {
            LastRaise = amount;
            SendBettingAction(raise, new OutgoingRequest("RAISE").WriteInt((int)Math.Min(amount, int.MaxValue)));
        };
    }

    /// <summary>"fold", "call", "check" or "open".</summary>
    public void stateBtnAct(string action) => SendBettingAction(action switch { "fold" => fold, "call" => call, "check" => check, _ => open }, new(action.ToUpperInvariant()));

    /// <summary>What the player raised by the last time, at this table.</summary>
    protected long LastRaise { get; private set; }

    /// <summary>By so much he can go over the highest bet.</summary>
    protected abstract long MaxRaise { get; }

    /// <summary>Where the panel begins, in whole steps; below one it begins there.</summary>
    protected virtual long ProposedRaise => 0;

    /// <summary>Opens the panel with what the player may raise now, or closes it.</summary>
    public void showToPanel(bool show)
    {
        if (show)
        {
            long unit = Math.Max(1, RaiseUnit), most = RaiseUnit > 0 ? Math.Max(0, MaxRaise) : 0;
            most = canLoseAllGold ? most : RoundDownToUnit(most);
            panel.Open(Math.Min(unit, most), most, unit, RoundDownToUnit(Math.Min(ProposedRaise, most)));

            long RoundDownToUnit(long amount) => amount - amount % unit;
        }
        else
        {
            panel.Close();
        }
    }

    // One gold button at a time: that of the panel while it is open.
    private void OnPanelToggled()
    {
        raise.LooksPressed = panel.IsOpen;
        if (panel.IsOpen)
        {
            Host.Input.BlockPresses(raise.Node, looksDisabled: false); // a double press does not close it again
        }

        foreach (Button answer in (Button[])[call, check, open])
        {
            Ui.Recolour(answer.Node, panel.IsOpen ? ButtonColour.Blue : ButtonColour.Gold);
        }
    }

    // Whatever is pressed meanwhile sends nothing: one turn, one act.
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
            if (pressed.Waiting) // else it was the act of an earlier turn
            {
                UnlockButtons();
            }
        }, waitMode: 0);
    }

    // What the first player at the table does reads like the answer to it, which the server may leave out: whichever comes is shown.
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

    // What it costs to stay in stands on the buttons, whatever the turn is told before.
    private void ShowCallAmount()
    {
        string price = FormatBetCost(AmountToCall);
        callText.Text = "Theo" + price;
        openText.Text = "Mở" + price;
    }

    // Who has less puts in all that he has.
    private string FormatBetCost(long bet)
    {
        long price = Math.Min(bet, Seating.FindBySlot(MySlot)?.chips ?? 0);
        return price <= 0 ? "" : " " + AppUtil.FormatExactMoney(price);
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

    // "Xem" was free. Pressed once more, at the same place, it would be a call.
    private void PreventAccidentalCall()
    {
        const double IsRead = 0.8;
        if (lastActionButton == check && Host.Input.IsLastPressedOrFocused(check))
        {
            Host.Input.BlockPresses(call.Node, IsRead);
            Host.Input.BlockPresses(open.Node, IsRead);
        }
    }

    // ---- what all see

    private void onRaise(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string type = message.ReadAsciiString();
        long total = message.ReadInt(), lies = total - message.ReadInt();
        panel.Close();
        if (SeatOf(slot) is not { } seat)
        {
            return;
        }

        Bet bet = BetOf(slot);
        long back = totalBets[slot] - total;
        totalBets[slot] = total;
        if (back > 0)
        {
            ExpectStakeReturn(slot, back);
            Queue.Add(() =>
            {
                bet.Fly(back, bet.Centre, seat.Centre); // nobody has matched it
                bet.Show(lies);
            });
            return;
        }

        // A blind is no word about the hand, but whoever has said something before takes it back with any bet.
        if (HasAnte ? total > baseBet : type is "call" or "raise" || actedSlots.Contains(slot))
        {
            actedSlots.Add(slot);
            seat.StatusTag.Show(total > HighestBet ? "TỐ" : "THEO", total > HighestBet ? TagColour.Gold : TagColour.Jade);
        }

        HighestBet = Math.Max(HighestBet, total);
        ShowCallAmount();
        PlaySound("raise", SoundChannel.Interface);
        Queue.Add(() => bet.Show(lies, from: seat.Centre)); // the bets of the last round may still have to go to the pot
    }

    private void onCheck(IncomingMessage message) => ShowCheck(message.ReadByte());

    private void ShowCheck(int slot)
    {
        panel.Close();
        actedSlots.Add(slot);
        if (SeatOf(slot)?.StatusTag is { Text: not CheckedText } word)
        {
            word.Show(CheckedText, TagColour.Soft);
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

    /// <summary>A new round: nobody has said anything in it, and who has folded is out.</summary>
    protected void HideTagsExceptFolded()
    {
        foreach (Seat seat in Seats.Where(static seat => seat.StatusTag.Text != FoldedText))
        {
            seat.StatusTag.Hide();
        }
    }
}

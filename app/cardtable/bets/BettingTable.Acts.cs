namespace Korval.CardTable;

/// <summary>What players do on their turns: asked for by this one, and shown when the server says so.</summary>
public abstract partial class BettingTable
{
    private const string Folded = "ÚP", Checked = "Xem";
    internal Button fold = null!, call = null!, check = null!, open = null!, raise = null!;
    internal Label callText = null!, openText = null!;
    private readonly HashSet<int> spoken = []; // slots whose players have said something in the match
    private Button? lastAct; // his own, in whatever match

    private void SetUpActs()
    {
        panel.Toggled = ShowPanelOpen;
        panel.Price = amount => ToCall > 0 ? "Tố" + PriceOf(ToCall + amount) : null;
        panel.Sent = amount =>
        {
            LastRaise = amount;
            Ask(raise, new OutgoingRequest("RAISE").WriteInt((int)Math.Min(amount, int.MaxValue)));
        };
    }

    /// <summary>"fold", "call", "check" or "open".</summary>
    public void stateBtnAct(string act) => Ask(act switch { "fold" => fold, "call" => call, "check" => check, _ => open }, new(act.ToUpperInvariant()));

    /// <summary>What the player raised by the last time, at this table.</summary>
    protected long LastRaise { get; private set; }

    /// <summary>By so much he can go over the highest bet.</summary>
    protected abstract long MostRaise { get; }

    /// <summary>Where the panel begins, in whole steps; below one it begins there.</summary>
    protected virtual long ProposedRaise => 0;

    /// <summary>Opens the panel with what the player may raise now, or closes it.</summary>
    public void showToPanel(bool show)
    {
        if (show)
        {
            long unit = Math.Max(1, RaiseUnit), most = RaiseUnit > 0 ? Math.Max(0, MostRaise) : 0;
            most = risksAll ? most : WholeSteps(most);
            panel.Open(Math.Min(unit, most), most, unit, WholeSteps(Math.Min(ProposedRaise, most)));

            long WholeSteps(long sum) => sum - sum % unit;
        }
        else
        {
            panel.Close();
        }
    }

    // One gold button at a time: that of the panel while it is open.
    private void ShowPanelOpen()
    {
        raise.StaysDown = panel.IsOpen;
        if (panel.IsOpen)
        {
            Host.Input.HoldOff(raise.Node, pale: false); // a double press does not close it again
        }

        foreach (Button answer in (Button[])[call, check, open])
        {
            Ui.Recolour(answer.Node, panel.IsOpen ? ButtonColour.Blue : ButtonColour.Gold);
        }
    }

    // Whatever is pressed meanwhile sends nothing: one turn, one act.
    private void Ask(Button pressed, OutgoingRequest request)
    {
        panel.Close();
        if (buttons.Locked)
        {
            return;
        }

        lastAct = pressed;
        buttons.Locked = pressed.Waiting = true;
        this.Send(request, _ => ShowOwnAct(request.Command), lost: () =>
        {
            if (pressed.Waiting) // else it was the act of an earlier turn
            {
                EndWait();
            }
        }, waitMode: 0);
    }

    // What the first player at the table does reads like the answer to it, which the server may leave out: whichever comes is shown.
    private void ShowOwnAct(string command)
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

    private void EndWait()
    {
        buttons.Locked = false;
        foreach (Button button in buttons.All<Button>(hiddenToo: true))
        {
            button.Waiting = false;
        }
    }

    // What it costs to stay in stands on the buttons, whatever the turn is told before.
    private void ShowPrice()
    {
        string price = PriceOf(ToCall);
        callText.Text = "Theo" + price;
        openText.Text = "Mở" + price;
    }

    // Who has less puts in all that he has.
    private string PriceOf(long bet)
    {
        long price = Math.Min(bet, Seating.InSlot(MySlot)?.chips ?? 0);
        return price <= 0 ? "" : " " + AppUtil.FormatExactMoney(price);
    }

    protected override void StateEntered(TableState state)
    {
        EndWait();
        ShowPrice();
        if (state.name.EndsWith("Turn", StringComparison.Ordinal))
        {
            PlaySound("set_turn", SoundChannel.Interface);
            HoldOffPrice();
        }
        else
        {
            panel.Close();
            Array.ForEach((string[])["FOLD", "CHECK"], Host.Get<RequestSender>().MarkSeen);
        }
    }

    // "Xem" was free. Pressed once more, at the same place, it would be a call.
    private void HoldOffPrice()
    {
        const double IsRead = 0.8;
        if (lastAct == check && Host.Input.RestsOn(check))
        {
            Host.Input.HoldOff(call.Node, IsRead);
            Host.Input.HoldOff(open.Node, IsRead);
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
        long back = paid[slot] - total;
        paid[slot] = total;
        if (back > 0)
        {
            ExpectStake(slot, back);
            Queue.Add(() =>
            {
                bet.Fly(back, bet.Middle, seat.Middle); // nobody has matched it
                bet.Show(lies);
            });
            return;
        }

        // A blind is no word about the hand, but whoever has said something before takes it back with any bet.
        if (HasAnte ? total > baseBet : type is "call" or "raise" || spoken.Contains(slot))
        {
            spoken.Add(slot);
            seat.Word.Show(total > HighestBet ? "TỐ" : "THEO", total > HighestBet ? TagColour.Gold : TagColour.Jade);
        }

        HighestBet = Math.Max(HighestBet, total);
        ShowPrice();
        PlaySound("raise", SoundChannel.Interface);
        Queue.Add(() => bet.Show(lies, from: seat.Middle)); // the bets of the last round may still have to go to the pot
    }

    private void onCheck(IncomingMessage message) => ShowCheck(message.ReadByte());

    private void ShowCheck(int slot)
    {
        panel.Close();
        spoken.Add(slot);
        if (SeatOf(slot)?.Word is { Text: not Checked } word)
        {
            word.Show(Checked, TagColour.Soft);
        }
    }

    private void onFold(IncomingMessage message) => ShowFold(message.ReadByte());

    private void ShowFold(int slot)
    {
        panel.Close();
        stillIn.Remove(slot);
        if (SeatOf(slot) is { Word.Text: not Folded } seat)
        {
            seat.Word.Show(Folded, TagColour.Red);
            Queue.Add(() => Fold(slot));
        }
    }

    /// <summary>A new round: nobody has said anything in it, and who has folded is out.</summary>
    protected void HideWords()
    {
        foreach (Seat seat in Seats.Where(static seat => seat.Word.Text != Folded))
        {
            seat.Word.Hide();
        }
    }
}

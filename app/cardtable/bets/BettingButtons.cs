using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>
/// The buttons for the actions of a turn: fold, call, check, open and raise. A turn has only one action, so all buttons are blocked until
/// the server has replied or the next state begins.
/// </summary>
public sealed class BettingButtons : Component
{
    private Button fold = null!, call = null!, check = null!, open = null!, raise = null!;
    private Label callText = null!, openText = null!;
    private Button? lastPressedButton; // can belong to an earlier match

    /// <summary>Makes the buttons. Those that are never shown together share a position.</summary>
    public static Node[] MakeNodes(BettingTable table, float top, params string[] raiseStates)
    {
        BettingButtons buttons = table.actionButtons;
        return
        [
            MakeActionButton("fold", 1092, "Úp", ButtonColour.Blue, "callTurn", "limitedTurn", "lastTurn").AssignTo(out buttons.fold),
            MakeActionButton("call", 1292, "Theo", ButtonColour.Gold, "callTurn", "limitedTurn")
                .AssignTo(out buttons.call).AssignTo(out buttons.callText),
            MakeActionButton("check", 1292, "Xem", ButtonColour.Gold, "checkTurn").AssignTo(out buttons.check),
            MakeActionButton("open", 1292, "Mở", ButtonColour.Gold, "lastTurn").AssignTo(out buttons.open).AssignTo(out buttons.openText),
            MakeButton("raise", 1492, "Tố", ButtonColour.Blue, () => table.showToPanel(!table.panel.IsOpen), raiseStates)
                .AssignTo(out buttons.raise),
        ];

        Node MakeActionButton(string name, float left, string text, ButtonColour colour, params string[] states) =>
            MakeButton(name, left, text, colour, () => table.stateBtnAct(name), states);

        Node MakeButton(string name, float left, string text, ButtonColour colour, Action clicked, string[] states) =>
            Ui.Button(name, OnCanvas(left, top, 184, 66), text, colour, clicked, fontSize: 27).With(new VisibleInStates(states)).Hidden();
    }

    /// <summary>Sends "fold", "call", "check" or "open".</summary>
    public void Send(string action, Action onGranted)
    {
        Button pressed = action switch { "fold" => fold, "call" => call, "check" => check, _ => open };
        Send(pressed, new(action.ToUpperInvariant()), onGranted);
    }

    public void SendRaise(long amount) => Send(raise, new OutgoingRequest("RAISE").WriteInt((int)Math.Min(amount, int.MaxValue)));

    private void Send(Button pressed, OutgoingRequest request, Action? onGranted = null)
    {
        if (Node.InputLocked)
        {
            return;
        }

        lastPressedButton = pressed;
        Node.InputLocked = true;
        pressed.Waiting = true;
        this.Send(request, _ => onGranted?.Invoke(), onFailed: () =>
        {
            if (pressed.Waiting) // otherwise the failed request belongs to an earlier turn
            {
                Unlock();
            }
        }, waitMode: 0);
    }

    public void Unlock()
    {
        Node.InputLocked = false;
        foreach (Button button in Node.FindAll<Button>(includeHidden: true))
        {
            button.Waiting = false;
        }
    }

    /// <summary>Shows on the buttons how much Gold the player needs to stay in the match.</summary>
    public void ShowCost(string cost)
    {
        callText.Text = "Theo" + cost;
        openText.Text = "Mở" + cost;
    }

    /// <summary>Adapts the buttons to the raise panel, whose send button is the only gold button while it is open.</summary>
    public void OnBetPanelToggled(bool isOpen)
    {
        raise.LooksPressed = isOpen;
        if (isOpen)
        {
            Host.Input.BlockPresses(raise.Node, looksDisabled: false); // the second click of a double click would close the panel again
        }

        foreach (Button button in (Button[])[call, check, open])
        {
            Ui.SetButtonColour(button.Node, isOpen ? ButtonColour.Blue : ButtonColour.Gold);
        }
    }

    /// <summary>Blocks the call button for a moment if the player may still be clicking the check button in its place.</summary>
    public void PreventAccidentalCall()
    {
        const double ReadingSeconds = 0.8;
        if (lastPressedButton == check && Host.Input.IsLastPressedOrFocused(check))
        {
            Host.Input.BlockPresses(call.Node, ReadingSeconds);
            Host.Input.BlockPresses(open.Node, ReadingSeconds);
        }
    }
}

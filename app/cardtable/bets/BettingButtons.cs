using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>What a player can do in their turn. Open means to call for the last time in the match.</summary>
public enum BetAction { Fold, Call, Check, Open, Raise }

/// <summary>Sends the player's one action in a turn. Then all buttons are blocked until a refusal or the next state.</summary>
/// <param name="panel">The panel in which the player selects the amount of a raise.</param>
public sealed class BettingButtons(BetPanel panel) : Component
{
    private Dictionary<BetAction, Button> buttons = [];
    private BetAction? lastAction; // can belong to an earlier match

    /// <summary>Called when the player clicks the button that opens and closes the panel.</summary>
    public required Action RaiseClicked { get; init; }

    /// <summary>Called when the server has accepted the player's action.</summary>
    public required Action<BetAction> Accepted { get; init; }

    /// <summary>The amount of the player's last raise at this table; 0 before the first one.</summary>
    public long LastRaise { get; private set; }

    /// <summary>Makes the buttons. Those that are never shown together share a position.</summary>
    public static Node[] MakeNodes(float top, params string[] raiseStates)
    {
        return
        [
            MakeButton(BetAction.Fold, 1092, "Úp", ButtonColour.Blue, "callTurn", "limitedTurn", "lastTurn"),
            MakeButton(BetAction.Call, 1292, "Theo", ButtonColour.Gold, "callTurn", "limitedTurn"),
            MakeButton(BetAction.Check, 1292, "Xem", ButtonColour.Gold, "checkTurn"),
            MakeButton(BetAction.Open, 1292, "Mở", ButtonColour.Gold, "lastTurn"),
            MakeButton(BetAction.Raise, 1492, "Tố", ButtonColour.Blue, raiseStates),
        ];

        Node MakeButton(BetAction action, float left, string text, ButtonColour colour, params string[] states) =>
            Ui.Button(GetNodeName(action), OnCanvas(left, top, 184, 66), text, colour, fontSize: 27)
                .With(new VisibleInStates(states)).Hidden();
    }

    private static string GetNodeName(BetAction action) => action.ToString().ToLowerInvariant();

    protected override void OnCreated()
    {
        buttons = Enum.GetValues<BetAction>().ToDictionary(action => action, action => Node.Get<Button>(GetNodeName(action)));
        foreach ((BetAction action, Button button) in buttons)
        {
            button.Clicked = action == BetAction.Raise ? RaiseClicked : () => Send(action);
        }

        panel.Toggled = OnPanelToggled;
        panel.Sent = SendRaise;
    }

    /// <summary>Sends an action that needs no amount.</summary>
    public void Send(BetAction action)
    {
        panel.Close();
        Send(action, new(action.ToString().ToUpperInvariant()));
    }

    private void SendRaise(long amount)
    {
        LastRaise = amount;
        Send(BetAction.Raise, new OutgoingRequest("RAISE").WriteInt((int)Math.Min(amount, int.MaxValue)));
    }

    private void Send(BetAction action, OutgoingRequest request)
    {
        if (Node.InputLocked)
        {
            return;
        }

        Button button = buttons[action];
        lastAction = action;
        Node.InputLocked = true;
        button.Waiting = true;
        this.Send(request, _ => Accepted(action), onFailed: () =>
        {
            if (button.Waiting) // otherwise the failed request belongs to an earlier turn
            {
                Unlock();
            }
        }, waitMode: 0);
    }

    public void Unlock()
    {
        Node.InputLocked = false;
        foreach (Button button in buttons.Values)
        {
            button.Waiting = false;
        }
    }

    /// <summary>Called when the player cannot act any more. If the server has not replied to a fold or a check, it has accepted it.</summary>
    public void EndTurn()
    {
        panel.Close();
        Array.ForEach((string[])["FOLD", "CHECK"], Host.Get<RequestSender>().PresumeGranted);
    }

    /// <summary>Shows on the buttons how much Gold the player needs to stay in the match.</summary>
    public void ShowCost(string cost)
    {
        buttons[BetAction.Call].Node.Get<Label>("label").Text = "Theo" + cost;
        buttons[BetAction.Open].Node.Get<Label>("label").Text = "Mở" + cost;
    }

    // While the panel is open, its send button is the only gold button.
    private void OnPanelToggled()
    {
        Button raise = buttons[BetAction.Raise];
        raise.LooksPressed = panel.IsOpen;
        if (panel.IsOpen)
        {
            Host.Input.BlockPresses(raise.Node, looksDisabled: false); // the second click of a double click would close the panel again
        }

        foreach (BetAction action in (BetAction[])[BetAction.Call, BetAction.Check, BetAction.Open])
        {
            Ui.SetButtonColour(buttons[action].Node, panel.IsOpen ? ButtonColour.Blue : ButtonColour.Gold);
        }
    }

    /// <summary>Blocks the call button for a moment if the player may still be clicking the check button in its place.</summary>
    public void PreventAccidentalCall()
    {
        const double ReadingSeconds = 0.8;
        if (lastAction == BetAction.Check && Host.Input.IsLastPressedOrFocused(buttons[BetAction.Check]))
        {
            Host.Input.BlockPresses(buttons[BetAction.Call].Node, ReadingSeconds);
            Host.Input.BlockPresses(buttons[BetAction.Open].Node, ReadingSeconds);
        }
    }
}

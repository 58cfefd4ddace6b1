namespace Korval.Games.TaiXiu;

/// <summary>Betting: the player selects a side, enters an amount or clicks a chip, and confirms the bet.</summary>
internal sealed partial class TXControl
{
    private const long MaxTypedAmount = 999_999_999;

    public Keypad keypad = null!;
    public readonly Picture[] chips = new Picture[TaiXiuLook.Chips.Length];

    private long amount;
    private int? side;

    /// <summary>
    /// The lowest balance since betting closed. If a later balance is higher, it already includes the refund. The balance at the moment
    /// when betting closed cannot be used for this comparison, because the server can deduct the last bet a little later.
    /// </summary>
    private long lowestBalanceSinceBetsClosed;

    /// <summary>The latest balance, how much it differs from the previous balance, and when the client received it.</summary>
    private (long Gold, long Change, double ReceivedTime) latestBalance;

    /// <summary>
    /// The balance without an increase that arrived less than a second ago. Such an increase can belong to the event that is being
    /// handled, because the server may send the new balance before the event.
    /// </summary>
    private long BalanceWithoutRecentIncrease =>
        session.chipBalance - (Host.Now - latestBalance.ReceivedTime < 1 ? Math.Max(0, latestBalance.Change) : 0);

    /// <summary>The chip that the player clicked before selecting a side; its value becomes the first amount.</summary>
    private int? chip;

    /// <summary>Handles the keys of the keypad and also clicks on a side or a chip.</summary>
    /// <param name="key">A digit, one of <see cref="KeypadKey"/>, or an amount.</param>
    public void OpenVirtualKeyBoard(int key)
    {
        if (round.Phase != RoundPhase.Bet)
        {
            return;
        }

        switch (key)
        {
            case KeypadKey.SelectTai or KeypadKey.SelectXiu:
                SelectSide(key == KeypadKey.SelectTai ? TaiXiuRound.TaiSide : TaiXiuRound.XiuSide);
                break;
            case KeypadKey.Close:
                CloseKeypad();
                break;
            case KeypadKey.Confirm when side is { } betSide:
                CloseKeypad();
                round.Bet(amount, betSide);
                break;
            case KeypadKey.Delete:
                SetEnteredAmount(amount / 10);
                break;
            case KeypadKey.Clear:
                SetEnteredAmount(0);
                break;
            case KeypadKey.ThreeZeros:
                SetEnteredAmount(amount * 1000);
                break;
            case >= 0 and <= 9:
                SetEnteredAmount(amount * 10 + key);
                break;
            case >= 1000 when side == null:
                SelectChip(chip == key ? null : key);
                break;
            case >= 1000:
                SetEnteredAmount(key);
                break;
        }
    }

    private void SelectSide(int selectedSide)
    {
        side = sideLighting.SelectedSide = selectedSide;
        SetEnteredAmount(chip ?? 0);
        SelectChip(null);
        UpdateBetInputs();
        if (window.IsSmall || !keypad.IsActive) // an open keypad next to the window keeps its position
        {
            keypad.SetPositionForSide(selectedSide, window.IsSmall);
        }

        window.ShowSidePanel(keypad.Node);
        keypad.TakeFocus();
    }

    // An amount with too many digits is ignored.
    private void SetEnteredAmount(long newAmount)
    {
        if (side is not { } betSide || newAmount > MaxTypedAmount)
        {
            return;
        }

        amount = newAmount;
        sideViews[betSide].EnteredAmount = newAmount;
        keypad.Show(betSide, newAmount);
    }

    private void SelectChip(int? newChip)
    {
        chip = newChip;
        for (int i = 0; i < TaiXiuLook.Chips.Length; i++)
        {
            (int chipGold, string name) = TaiXiuLook.Chips[i];
            chips[i].Name = $"feast/chip-{name}{(chipGold == newChip ? "-selected" : "")}";
        }
    }

    private void CloseKeypad()
    {
        if (side != null)
        {
            side = sideLighting.SelectedSide = null;
            window.HideSidePanel();
            UpdateBetInputs();
        }
    }

    private void UpdateBetInputs()
    {
        for (int i = 0; i < sideViews.Length; i++)
        {
            sideViews[i].UpdateBetInput(
                isBettingOpen: round.Phase == RoundPhase.Bet,
                isSelected: side == i,
                isResultShown: round.Phase == RoundPhase.ShowResult && !resultCovered);
        }
    }

    private void OnBalanceChanged()
    {
        if (session.chipBalance != latestBalance.Gold)
        {
            latestBalance = (session.chipBalance, session.chipBalance - latestBalance.Gold, Host.Now);
            lowestBalanceSinceBetsClosed = Math.Min(lowestBalanceSinceBetsClosed, session.chipBalance);
        }
    }

    private void OnRefund()
    {
        ShowPots(immediately: false);
        if (round.Refund is ( > 0 and var gold, var refundSide))
        {
            // If the balance has risen by less than half of the refund, it does not include the refund yet and is corrected here. The
            // rise is rarely exact, because a match at a card table can have cost or won Gold in the meantime.
            long earlierBalance = round.Phase == RoundPhase.BetsClosed ? lowestBalanceSinceBetsClosed : BalanceWithoutRecentIncrease;
            if (2 * (session.chipBalance - earlierBalance) < gold)
            {
                session.UpdateBalance("chip", session.chipBalance + gold);
                Host.Get<GameRegistry>().Table?.balanceChanged(-1, session.chipBalance, session.manBalance);
            }

            // The delay starts after the refund itself has been shown.
            DelayBalanceUntilResultIsShown(startDelaySeconds: 2 * MoneyManager.MaxResultDelaySeconds);
            string sideName = refundSide == TaiXiuRound.TaiSide ? "TÀI" : "XỈU";
            notice.Show($"Trả lại <color=gold>{AppUtil.FormatGrouped(gold)} Gold</color> cửa {sideName}", seconds: 4);
        }
    }

    /// <summary>
    /// Locks the chips unless betting is open, and also locks the option to lift the bowl by hand if it can no longer be changed.
    /// </summary>
    /// <param name="canEnableManualReveal">Whether the player can still change this option, which is possible until betting closes.</param>
    private void UpdateBetControls(bool canEnableManualReveal)
    {
        chipButtons.InputLocked = round.Phase != RoundPhase.Bet;
        manualRevealOption.InputLocked = !canEnableManualReveal;
        notice.UpdateBetControls();
    }
}

namespace Korval.Games.TaiXiu;

/// <summary>Betting: a side is chosen, an amount typed or taken from a chip, and confirmed.</summary>
internal sealed partial class TXControl
{
    private const long MaxTypedAmount = 999_999_999;

    public Keypad keypad = null!;
    public readonly Picture[] chips = new Picture[TaiXiuLook.Chips.Length];

    private long amount;
    private int? side;

    /// <summary>What the player had when the bets were closed, without what he has paid since: his last bet can be told late.</summary>
    private long lowestBalanceSinceBetsClosed;

    /// <summary>The latest balance, by how much it differs from the one before, and when it was told.</summary>
    private (long Gold, long Change, double ReceivedTime) latestBalance;

    /// <summary>What he has, without what has just come: it can be told before the word that explains it.</summary>
    private long BalanceBeforeGain => session.chipBalance - (Host.Now - latestBalance.ReceivedTime < 1 ? Math.Max(0, latestBalance.Change) : 0);

    /// <summary>A chip that was taken before a side was chosen.</summary>
    private int? chip;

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
            case KeypadKey.Confirm when side is { } chosen:
                CloseKeypad();
                round.Bet(amount, chosen);
                break;
            case KeypadKey.Delete:
                SetAmount(amount / 10);
                break;
            case KeypadKey.Clear:
                SetAmount(0);
                break;
            case KeypadKey.ThreeZeros:
                SetAmount(amount * 1000);
                break;
            case >= 0 and <= 9:
                SetAmount(amount * 10 + key);
                break;
            case >= 1000 when side == null:
                SelectChip(chip == key ? null : key);
                break;
            case >= 1000:
                SetAmount(key);
                break;
        }
    }

    private void SelectSide(int selectedSide)
    {
        side = sideLighting.SelectedSide = selectedSide;
        SetAmount(chip ?? 0);
        SelectChip(null);
        UpdateBetEntries();
        if (window.IsSmall || !keypad.IsActive) // else it stays where it has come
        {
            keypad.PlaceForSide(selectedSide, window.IsSmall);
        }

        window.ShowSidePanel(keypad.Node);
        keypad.TakeFocus();
    }

    // What would be too long to type changes nothing.
    private void SetAmount(long newAmount)
    {
        if (side is not { } chosen || newAmount > MaxTypedAmount)
        {
            return;
        }

        amount = newAmount;
        sides[chosen].EnteredAmount = newAmount;
        keypad.Show(chosen, newAmount);
    }

    private void SelectChip(int? newChip)
    {
        chip = newChip;
        for (int i = 0; i < TaiXiuLook.Chips.Length; i++)
        {
            (int gold, string name) = TaiXiuLook.Chips[i];
            chips[i].Name = $"feast/chip-{name}{(gold == newChip ? "-selected" : "")}";
        }
    }

    private void CloseKeypad()
    {
        if (side != null)
        {
            side = sideLighting.SelectedSide = null;
            window.HideSidePanel();
            UpdateBetEntries();
        }
    }

    private void UpdateBetEntries()
    {
        for (int i = 0; i < sides.Length; i++)
        {
            sides[i].UpdateBetEntry(round.Phase == RoundPhase.Bet, isSelected: side == i, isResultShown: round.Phase == RoundPhase.ShowResult && !resultCovered);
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
        if (round.Refund is ( > 0 and var gold, var on))
        {
            // Else the server has told of it; a match can have cost or brought something since.
            if (2 * (session.chipBalance - (round.Phase == RoundPhase.BetsClosed ? lowestBalanceSinceBetsClosed : BalanceBeforeGain)) < gold)
            {
                session.UpdateBalance("chip", session.chipBalance + gold);
                Host.Get<GameRegistry>().Table?.balanceChanged(-1, session.chipBalance, session.manBalance);
            }

            DelayBalanceUntilDice(secondsToStart: 2 * MoneyManager.ResultDelaySeconds); // not what comes back to him
            notice.Show($"Trả lại <color=gold>{AppUtil.FormatGrouped(gold)} Gold</color> cửa {(on == TaiXiuRound.TaiSide ? "TÀI" : "XỈU")}", seconds: 4);
        }
    }

    /// <param name="open">Else bets are closed, and who lifts the bowl is settled. Chips are of no use before either.</param>
    private void UpdateBetControls(bool open)
    {
        (chipButtons.InputLocked, manualRevealOption.InputLocked) = (round.Phase != RoundPhase.Bet, !open);
        notice.UpdateStakeControls();
    }
}

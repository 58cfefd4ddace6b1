using Korval.MiniGames;

namespace Korval.Games.Feast;

/// <summary>Betting: the player selects a chip, places it on faces and confirms the bet.</summary>
internal sealed partial class FeastControl
{
    private readonly GamePanel statisticsPanel;
    private int chip;

    /// <summary>The chip that was selected before the player began to type the value of the custom chip.</summary>
    private int previousChip;

    /// <summary>The round in which the player was last reminded to confirm the bets.</summary>
    private int lastReminderRoundNumber;

    public readonly Picture[] chips = new Picture[FeastLook.Chips.Length];
    public Button repeatBetButton = null!, doubleBetButton = null!, removeChipsButton = null!, confirmBetButton = null!;

    // The custom chip, and the panel in which the player types its value.
    public Node customChipHighlight = null!, keyboardIcon = null!, customChipBand = null!, customChipPanel = null!;
    public Label customChipLabel = null!;
    public TextField customChipField = null!;
    public AmountField customChipAmount = null!;

    public FeastControl(GamePanel statisticsPanel) => this.statisticsPanel = statisticsPanel;

    // ---- chips

    public void SetBet(int gold)
    {
        chip = gold;
        customChipPanel.Active = false;
        for (int i = 0; i < FeastLook.Chips.Length; i++)
        {
            (int chipGold, string name) = FeastLook.Chips[i];
            chips[i].Name = $"feast/chip-{name}{(chipGold == gold ? "-selected" : "")}";
        }

        customChipHighlight.Active = FeastLook.Chips.All(fixedChip => fixedChip.Gold != gold);
        if (!customChipHighlight.Active && customChipField.Text.Length == 0)
        {
            ShowCustomChipValue("");
        }
    }

    /// <summary>Selects one of the fixed chips. A value that the player was typing for the custom chip is discarded.</summary>
    public void SelectChip(int gold)
    {
        if (customChipPanel.Active)
        {
            customChipField.Text = "";
        }

        SetBet(gold);
    }

    /// <summary>Opens the panel in which the player types the value of the custom chip.</summary>
    public void OpenAnotherBet()
    {
        if (!customChipPanel.Active)
        {
            previousChip = chip;
            SetBet(0);
            chip = previousChip; // the previous chip stays selected until the player has entered a value
            customChipPanel.Active = true;
        }

        Host.Input.SetFocus(customChipField);
    }

    /// <summary>Called when the player closes the panel of the custom chip without entering a value.</summary>
    public void RestorePreviousChip() => SetBet(previousChip);

    /// <param name="clear">
    /// True to empty the text field. After that, clicks on faces place no bet until a chip is selected. False to select the custom chip
    /// with the value in the text field.
    /// </param>
    public void SetAnotherBet(bool clear)
    {
        if (clear)
        {
            customChipField.Text = "";
            chip = 0;
        }
        else if (customChipAmount.Amount is { } gold)
        {
            SetBet((int)gold);
            ShowCustomChipValue(AppUtil.FormatExactMoney(gold));
        }
        else
        {
            RestorePreviousChip();
        }
    }

    private void ShowCustomChipValue(string valueText)
    {
        const int MaxLargeCharacters = 5; // a longer value needs a smaller font
        keyboardIcon.Active = valueText.Length == 0;
        customChipBand.Active = valueText.Length > 0;
        customChipLabel.Text = valueText;
        customChipLabel.FontSize = valueText.Length <= MaxLargeCharacters ? 24 : 17;
    }

    // ---- faces

    public void BetPerElement(int face)
    {
        if (round.Phase != RoundPhase.Bet)
        {
            return;
        }

        if (lastReminderRoundNumber != round.Number)
        {
            lastReminderRoundNumber = round.Number;
            ShowToast("Bấm Xác nhận để hoàn tất đặt cược", ToastKind.Hint);
        }

        round.Bets.PlaceChip(face, chip);
        PlaySound("bet");
        ShowBets();
    }

    /// <summary>
    /// Shows the player's bets: all placed chips while betting is open, afterwards only those that the server has confirmed.
    /// </summary>
    private void ShowBets()
    {
        IReadOnlyList<int> shownBets = round.Phase == RoundPhase.Bet ? round.Bets.CurrentBets : round.Bets.ConfirmedBets;
        for (int face = 0; face < betFields.Length; face++)
        {
            betFields[face].ShowOwnBet(shownBets[face], isConfirmed: shownBets[face] == round.Bets.ConfirmedBets[face]);
        }

        UpdateBetControls();
    }

    // ---- action buttons

    /// <summary>Greys out the buttons that would have no effect now, such as "accept" when there are no new chips.</summary>
    private void UpdateBetControls()
    {
        FeastBets bets = round.Bets;
        bool hasUnsentBets = bets.GetUnsentBets().Any(static gold => gold > 0);
        Show(repeatBetButton, bets.CanRepeatLastBet);
        Show(doubleBetButton, bets.CanDoubleLastBet);
        Show(removeChipsButton, hasUnsentBets);
        Show(confirmBetButton, hasUnsentBets);

        // A new round has no pending bet, even if the reply to an earlier bet is still missing.
        confirmBetButton.Waiting = bets.HasPendingBets;
        Array.ForEach(betFields, field => field.IsBettingOpen = round.Phase == RoundPhase.Bet);

        void Show(Button button, bool hasEffect)
        {
            button.Usable = round.Phase == RoundPhase.Bet;
            button.LooksDisabled = !hasEffect;
        }
    }

    public void DoAction(string action)
    {
        switch (action)
        {
            case "rebet":
                round.Bets.RepeatLastBet();
                break;
            case "doublerebet" when round.Bets.CanDoubleLastBet:
                round.Bets.RepeatLastBet(2);
                break;
            case "delete":
                round.Bets.RemoveUnsentChips();
                break;
            case "accept":
                SendBets();
                break;
        }

        ShowBets();
    }

    private void SendBets()
    {
        int[] unsentBets = round.Bets.GetUnsentBets();
        long total = unsentBets.Sum(static bet => (long)bet);
        if (round.Phase != RoundPhase.Bet || round.Bets.HasPendingBets || total < 1)
        {
            return;
        }

        if (total > Math.Min(Host.Get<SessionData>().chipBalance, int.MaxValue))
        {
            Host.Get<AppUtil>().ShowMessage("Không đủ tiền cược.");
            return;
        }

        round.SendBets(unsentBets);
    }
}

using Korval.MiniGames;

namespace Korval.Games.Feast;

/// <summary>Betting: a chip is chosen, laid on faces, and confirmed.</summary>
internal sealed partial class FeastControl
{
    private readonly GamePanel statisticsPanel;
    private int chip;

    /// <summary>The one from before he opened the field for his own.</summary>
    private int previousChip;

    /// <summary>The round in which the player has been told that bets are to be confirmed.</summary>
    private int hintedRoundNumber;

    public readonly Picture[] chips = new Picture[FeastLook.Chips.Length];
    public Button rebetButton = null!, doubleRebetButton = null!, deleteButton = null!, acceptButton = null!;

    // The chip of the player's own, and where he types its value.
    public Node customChipHighlight = null!, keyboardIcon = null!, customChipBand = null!, customChipPanel = null!;
    public Label customChipLabel = null!;
    public TextField value = null!;
    public AmountField amount = null!;

    public FeastControl(GamePanel statisticsPanel) => this.statisticsPanel = statisticsPanel;

    // ---- the chips

    public void SetBet(int gold)
    {
        chip = gold;
        customChipPanel.Active = false;
        for (int i = 0; i < FeastLook.Chips.Length; i++)
        {
            (int worth, string name) = FeastLook.Chips[i];
            chips[i].Name = $"feast/chip-{name}{(worth == gold ? "-selected" : "")}";
        }

        customChipHighlight.Active = FeastLook.Chips.All(fixedChip => fixedChip.Gold != gold);
        if (!customChipHighlight.Active && value.Text.Length == 0)
        {
            ShowCustomChipValue("");
        }
    }

    /// <summary>The player takes one of the fixed chips; what he was typing for his own is void.</summary>
    public void SelectChip(int gold)
    {
        if (customChipPanel.Active)
        {
            value.Text = "";
        }

        SetBet(gold);
    }

    /// <summary>The player types the value of a chip of his own.</summary>
    public void OpenAnotherBet()
    {
        if (!customChipPanel.Active)
        {
            previousChip = chip;
            SetBet(0);
            chip = previousChip; // until he has given another
            customChipPanel.Active = true;
        }

        Host.Input.SetFocus(value);
    }

    /// <summary>He has thought better of it.</summary>
    public void RestorePreviousChip() => SetBet(previousChip);

    /// <param name="clear">Empties the field, and until he leaves it a press lays nothing; else its value is taken.</param>
    public void SetAnotherBet(bool clear)
    {
        if (clear)
        {
            value.Text = "";
            chip = 0;
        }
        else if (amount.Amount is { } gold)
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
        const int MaxLargeCharacters = 5; // letters that have room in the size of the other chips
        (keyboardIcon.Active, customChipBand.Active) = (valueText.Length == 0, valueText.Length > 0);
        (customChipLabel.Text, customChipLabel.FontSize) = (valueText, valueText.Length <= MaxLargeCharacters ? 24 : 17);
    }

    // ---- the faces

    public void BetPerElement(int face)
    {
        if (round.Stage != RoundStage.Bet)
        {
            return;
        }

        if (hintedRoundNumber != round.Number)
        {
            hintedRoundNumber = round.Number;
            ShowToast("Bấm Xác nhận để hoàn tất đặt cược", ToastKind.Hint);
        }

        round.Bets.PlaceChip(face, chip);
        PlaySound("bet");
        ShowBets();
    }

    /// <summary>While bets are open all that lies there, then only what the server has taken.</summary>
    private void ShowBets()
    {
        IReadOnlyList<int> shown = round.Stage == RoundStage.Bet ? round.Bets.PlacedGold : round.Bets.ConfirmedGold;
        for (int face = 0; face < betFields.Length; face++)
        {
            betFields[face].ShowOwnBet(shown[face], isConfirmed: shown[face] == round.Bets.ConfirmedGold[face]);
        }

        UpdateBetControls();
    }

    // ---- the four actions

    /// <summary>What would do nothing stands pale; the gold one lights up when there is something to confirm.</summary>
    private void UpdateBetControls()
    {
        FeastBets bets = round.Bets;
        bool anyNew = bets.GetUnsentGold().Any(static gold => gold > 0);
        Show(rebetButton, bets.CanRepeat);
        Show(doubleRebetButton, bets.CanDouble);
        Show(deleteButton, anyNew);
        Show(acceptButton, anyNew);
        acceptButton.Waiting = bets.IsPending; // the next round waits for no answer of this one
        Array.ForEach(betFields, field => field.IsBettingOpen = round.Stage == RoundStage.Bet);

        void Show(Button action, bool isUseful) => (action.Usable, action.LooksDisabled) = (round.Stage == RoundStage.Bet, !isUseful);
    }

    public void DoAction(string action)
    {
        switch (action)
        {
            case "rebet":
                round.Bets.RepeatLastBet();
                break;
            case "doublerebet" when round.Bets.CanDouble:
                round.Bets.RepeatLastBet(2);
                break;
            case "delete":
                round.Bets.Delete();
                break;
            case "accept":
                SendBets();
                break;
        }

        ShowBets();
    }

    private void SendBets()
    {
        int[] stakes = round.Bets.GetUnsentGold();
        long total = stakes.Sum(static stake => (long)stake);
        if (round.Stage != RoundStage.Bet || round.Bets.IsPending || total < 1)
        {
            return;
        }

        if (total > Math.Min(Host.Get<SessionData>().chipBalance, int.MaxValue))
        {
            Host.Get<AppUtil>().ShowMessage("Không đủ tiền cược.");
            return;
        }

        round.SendBets(stakes);
    }
}

using Korval.MiniGames;

namespace Korval.Games.Feast;

/// <summary>Betting: a chip is chosen, laid on faces, and confirmed.</summary>
internal sealed partial class FeastControl
{
    private readonly GamePanel report;
    private int chip;

    /// <summary>The one from before he opened the field for his own.</summary>
    private int chipBefore;

    /// <summary>The round in which the player has been told that bets are to be confirmed.</summary>
    private int hinted;

    public readonly Picture[] chips = new Picture[FeastLook.Chips.Length];
    public Button rebet = null!, twice = null!, delete = null!, accept = null!;

    // The chip of the player's own, and where he types its value.
    public Node ownChosen = null!, keyboard = null!, ownBand = null!, ownValue = null!;
    public Label ownWorth = null!;
    public TextField value = null!;
    public AmountField amount = null!;

    public FeastControl(GamePanel report) => this.report = report;

    // ---- the chips

    public void SetBet(int gold)
    {
        chip = gold;
        ownValue.Active = false;
        for (int i = 0; i < FeastLook.Chips.Length; i++)
        {
            (int worth, string name) = FeastLook.Chips[i];
            chips[i].Name = $"feast/chip-{name}{(worth == gold ? "-selected" : "")}";
        }

        ownChosen.Active = FeastLook.Chips.All(fixedChip => fixedChip.Gold != gold);
        if (!ownChosen.Active && value.Text.Length == 0)
        {
            ShowWorth("");
        }
    }

    /// <summary>The player takes one of the fixed chips; what he was typing for his own is void.</summary>
    public void TakeChip(int gold)
    {
        if (ownValue.Active)
        {
            value.Text = "";
        }

        SetBet(gold);
    }

    /// <summary>The player types the value of a chip of his own.</summary>
    public void OpenAnotherBet()
    {
        if (!ownValue.Active)
        {
            chipBefore = chip;
            SetBet(0);
            chip = chipBefore; // until he has given another
            ownValue.Active = true;
        }

        Host.Input.SetFocus(value);
    }

    /// <summary>He has thought better of it.</summary>
    public void KeepBet() => SetBet(chipBefore);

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
            ShowWorth(AppUtil.FormatExactMoney(gold));
        }
        else
        {
            KeepBet();
        }
    }

    private void ShowWorth(string worth)
    {
        const int Few = 5; // letters that have room in the size of the other chips
        (keyboard.Active, ownBand.Active) = (worth.Length == 0, worth.Length > 0);
        (ownWorth.Text, ownWorth.FontSize) = (worth, worth.Length <= Few ? 24 : 17);
    }

    // ---- the faces

    public void BetPerElement(int face)
    {
        if (round.Stage != Stage.Bet)
        {
            return;
        }

        if (hinted != round.Number)
        {
            hinted = round.Number;
            Say("Bấm Xác nhận để hoàn tất đặt cược", Toast.Hint);
        }

        round.Bets.Lay(face, chip);
        PlaySound("bet");
        ShowBets();
    }

    /// <summary>While bets are open all that lies there, then only what the server has taken.</summary>
    private void ShowBets()
    {
        IReadOnlyList<int> shown = round.Stage == Stage.Bet ? round.Bets.Placed : round.Bets.Confirmed;
        for (int face = 0; face < fields.Length; face++)
        {
            fields[face].ShowOwn(shown[face], isSure: shown[face] == round.Bets.Confirmed[face]);
        }

        ShowActions();
    }

    // ---- the four actions

    /// <summary>What would do nothing stands pale; the gold one lights up when there is something to confirm.</summary>
    private void ShowActions()
    {
        FeastBets bets = round.Bets;
        bool anyNew = bets.New().Any(static gold => gold > 0);
        Show(rebet, bets.CanRepeat);
        Show(twice, bets.CanDouble);
        Show(delete, anyNew);
        Show(accept, anyNew);
        accept.Waiting = bets.IsUnderWay; // the next round waits for no answer of this one
        Array.ForEach(fields, field => field.IsOpen = round.Stage == Stage.Bet);

        void Show(Button action, bool isUseful) => (action.Usable, action.LooksOff) = (round.Stage == Stage.Bet, !isUseful);
    }

    public void DoAction(string action)
    {
        switch (action)
        {
            case "rebet":
                round.Bets.Repeat();
                break;
            case "doublerebet" when round.Bets.CanDouble:
                round.Bets.Repeat(2);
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
        int[] stakes = round.Bets.New();
        long total = stakes.Sum(static stake => (long)stake);
        if (round.Stage != Stage.Bet || round.Bets.IsUnderWay || total < 1)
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

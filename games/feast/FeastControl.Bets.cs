using Korval.MiniGames;

namespace Korval.Games.Feast;

/// <summary>Betting: a chip is chosen, laid on faces, and confirmed.</summary>
internal sealed partial class FeastControl
{
    private readonly GamePanel report;
    private Node actions = null!, ownValue = null!, ownChip = null!;
    private AmountField value = null!;
    private Button accept = null!;
    private int chip;

    /// <summary>The round in which the player has been told that bets are to be confirmed.</summary>
    private int hinted;

    public FeastControl(GamePanel report) => this.report = report;

    private void PrepareBets()
    {
        (actions, ownValue, ownChip) = (Node.Find("actions")!, Node.Find("own value")!, Node.Find("own chip")!);
        (value, accept) = (ownValue.Get<AmountField>("value"), actions.Get<Button>("accept"));
        ownValue.Get<TextField>("value").Submitted = _ => SetAnotherBet(clear: false);
        SetBet(1_000);
    }

    // ---- the chips

    public void SetBet(int gold)
    {
        chip = gold;
        ownValue.Active = false;
        for (int i = 0; i < FeastLook.Chips.Length; i++)
        {
            (int worth, string name) = FeastLook.Chips[i];
            Node.Get<Picture>($"chip{i}/chip").Name = $"feast/chip-{name}{(worth == gold ? "-selected" : "")}";
        }

        ownChip.Find("chosen")!.Active = FeastLook.Chips.All(fixedChip => fixedChip.Gold != gold);
    }

    /// <summary>The player types the value of a chip of his own.</summary>
    public void OpenAnotherBet()
    {
        int before = chip;
        SetBet(0);
        chip = before; // until he has given another
        ownValue.Active = true;
        Host.Input.SetFocus(ownValue.Get<TextField>("value"));
    }

    /// <summary>He has thought better of it.</summary>
    public void KeepBet() => SetBet(chip);

    /// <param name="clear">Empties the field; else its value is taken.</param>
    public void SetAnotherBet(bool clear)
    {
        if (clear)
        {
            ownValue.Get<TextField>("value").Text = "";
            chip = 0;
        }
        else if (value.Amount is { } gold)
        {
            SetBet((int)gold);
            ownChip.Get<Label>("gold").Text = gold < 1_000_000 ? Own(gold) : AppUtil.FormatShortMoney(gold);
            ownChip.Find("icon")!.Active = false;
        }
        else
        {
            KeepBet();
        }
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
        Host.Sounds.Play("bet");
        ShowBets();
    }

    /// <summary>While bets are open all that lies there, then only what the server has taken.</summary>
    private void ShowBets()
    {
        IReadOnlyList<int> shown = round.Stage == Stage.Bet ? round.Bets.Placed : round.Bets.Confirmed;
        for (int face = 0; face < fields.Length; face++)
        {
            Node own = fields[face].Find("own")!;
            own.Active = shown[face] > 0;
            own.Get<Label>("gold").Text = Own(shown[face]);
            own.Get<Skin>().Drawing = new OwnBet(IsSure: shown[face] == round.Bets.Confirmed[face]);
        }

        ShowActions();
    }

    // ---- the four actions

    /// <summary>What would do nothing stands pale; the gold one lights up when there is something to confirm.</summary>
    private void ShowActions()
    {
        FeastBets bets = round.Bets;
        bool anyNew = bets.New().Any(static gold => gold > 0);
        Show("rebet", bets.CanRepeat);
        Show("doublerebet", bets.CanDouble);
        Show("delete", anyNew);
        Show("accept", anyNew);
        foreach (Node field in fields)
        {
            field.Get<Button>().Usable = round.Stage == Stage.Bet;
        }

        void Show(string action, bool isUseful)
        {
            Button button = actions.Get<Button>(action);
            (button.Usable, button.LooksOff) = (round.Stage == Stage.Bet, !isUseful);
        }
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

        round.SendBets(stakes, accept);
    }
}

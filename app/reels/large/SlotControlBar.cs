using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Reels;

/// <summary>The bar below the machine: the bet, the lines, the win amount, the autoplay button and the spin button.</summary>
internal sealed class SlotControlBar : Component
{
    private static readonly TextStyle valueStyle = new(27, FontWeight.ExtraBold, Palette.GoldText);

    private readonly SlotGame game;
    private Label bet = null!, lines = null!, totalBet = null!, winAmount = null!;
    private Button autoplayButton = null!, spinButton = null!;
    private readonly List<Button> stakeButtons = [];

    private SlotControlBar(SlotGame game) => this.game = game;

    private Stake Stake => game.Stake;

    // ---- appearance

    public static Node MakeNode(SlotGame game, SlotDesign design)
    {
        SlotControlBar controlBar = new(game);
        game.ControlBar = controlBar;
        Surface winAmountBackground = new(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 2.5f };
        return Ui.Surface("strip", OnCanvas(0, 812, 1706, 148), new Look.ScreenBar(IsAtBottom: true), controlBar,
            controlBar.MakeStakeControl("bet", 60, 290, "Mức cược", design.SelectionButtonIcons?.Bet,
                controlBar.ChangeBet, game.OpenBetPickerOrReload, out controlBar.bet),
            controlBar.MakeStakeControl("lines", 382, 230, "Số dòng", design.SelectionButtonIcons?.Lines,
                controlBar.ChangeLines, game.OpenLineSelection, out controlBar.lines),
            Ui.Text("label", Centre(842, 862), "Thắng", TextStyles.Label),
            Ui.Surface("won", OnCanvas(644, 870, 396, 56), winAmountBackground,
                Ui.Text("amount", Centre(198, 41, 350).InParent, "0", new(36, FontWeight.ExtraBold, Palette.GoldText))
                    .AssignTo(out controlBar.winAmount)),
            Ui.Button("automatic", OnCanvas(1074, 861, 200, 66), "Tự quay", ButtonColour.Blue, game.ToggleAutoplay, "auto", 25)
                .AssignTo(out controlBar.autoplayButton),
            SpinButton.MakeNode("spin", AroundPointOnCanvas(1440, 866, 78), "QUAY", game.Spin).AssignTo(out controlBar.spinButton),
            Ui.Text("label", Centre(1612, 874), "Tổng cược", TextStyles.Label),
            Ui.Text("total", Centre(1612, 907, 150), "", new(26, FontWeight.ExtraBold, Palette.Gold2)).AssignTo(out controlBar.totalBet));
    }

    /// <summary>
    /// Creates the control that shows and changes the bet or the lines. The control has plus and minus buttons, or a single button
    /// with the given icon, which opens a selection.
    /// </summary>
    private Node MakeStakeControl(
        string name, float x, float width, string label, string? selectionIcon, Action<int> changeValue, Action openSelection,
        out Label valueLabel)
    {
        Box selectionButtonBox = AroundPointInParent(width - 28, 27, 24);
        Node selectionButton = selectionIcon == null
            ? Ui.RoundButton("more", selectionButtonBox, "plus", clicked: () => changeValue(1))
            : Ui.RoundButton("choose", selectionButtonBox, selectionIcon, clicked: openSelection);
        Node valueArea = Ui.SunkenArea(name, OnCanvas(x, 870, width, 56), 99, 0.62f,
            Ui.Text("label", Centre(width / 2, -8).InParent, label, TextStyles.Label),
            Ui.Pressable("open", InParent(56, 0, width - 112, 56), openSelection, new PressableLook { DisabledAlpha = 1 },
                Ui.Text("number", Centre((width - 112) / 2, 38, width - 124).InParent, "", valueStyle).AssignTo(out valueLabel)),
            selectionButton);
        if (selectionIcon == null)
        {
            valueArea.Add(Ui.RoundButton("less", AroundPointInParent(28, 27, 24), "minus", clicked: () => changeValue(-1)));
        }

        stakeButtons.AddRange(valueArea.FindAll<Button>());
        return valueArea.WithClickSound("sl7_click");
    }

    // ---- bet and lines

    protected override void OnEnable()
    {
        Stake.Changed.Listen(UntilDisabled, _ => ShowStake());
        ShowStake();
    }

    private void ShowStake()
    {
        bet.Text = $"{Stake.FreeSpins?.Bet ?? Stake.Bet:#,#}"; // empty until the server has sent the bets
        lines.Text = $"{(Stake.FreeSpins?.Lines ?? Stake.Lines).Count}";
        if (Stake.IsTrial)
        {
            totalBet.Text = "Chơi thử";
            totalBet.Colour = Palette.Jade1;
        }
        else if (Stake.FreeSpins != null)
        {
            totalBet.Text = "Miễn phí";
            totalBet.Colour = Palette.Jade1;
        }
        else
        {
            totalBet.Text = Stake.Bet > 0 ? $"{Stake.Total:N0}" : "";
            totalBet.Colour = Palette.Gold2;
        }
    }

    private void ChangeBet(int direction)
    {
        int betIndex = Stake.Bets.ToList().IndexOf(Stake.Bet) + direction;
        if (game.NeedsReload)
        {
            game.OpenBetPickerOrReload();
        }
        else if (betIndex >= 0 && betIndex < Stake.Bets.Count && !game.TrySkipCountUp())
        {
            Stake.Bet = Stake.Bets[betIndex];
        }
    }

    /// <summary>With a negative direction, removes the last selected line. Otherwise adds the first line that is not selected.</summary>
    private void ChangeLines(int direction) => Stake.SelectLines(direction < 0
        ? Stake.Lines.SkipLast(1)
        : Stake.Lines.Concat(Enumerable.Range(0, PayLines.Count).Except(Stake.Lines).Take(1)));

    protected override void OnUpdate(double seconds)
    {
        bool canChangeStake = !game.Turns.IsBusy && !game.Turns.IsAutoplayOn;
        foreach (Button button in stakeButtons)
        {
            button.Usable = button.Clicked == game.OpenBetPickerOrReload
                ? canChangeStake || game.NeedsReload // also in trial mode and with free spins, so that the player can switch to another bet
                : canChangeStake && !Stake.IsTrial && Stake.FreeSpins == null;
        }

        autoplayButton.Usable = !Stake.IsTrial;
        bool hasNoLines = Stake.Bet > 0 && Stake.IsEmpty;

        // The button only looks disabled, because a press still stops the reels early.
        spinButton.LooksDisabled = game.Turns.IsBusy || game.Turns.IsAutoplayOn || game.IgnoresSpinPresses || hasNoLines;
    }

    public bool IsPointerOrFocusOnSpinButton => Host.Input.IsLastPressedOrFocused(spinButton);

    public bool IsSpinButtonPressed => spinButton.IsPressed;

    // ---- win amount

    public void ShowWin(long amount) => winAmount.Text = $"{amount:N0}";

    public void ShowAutoplayState(bool isOn) => autoplayButton.ShowToggleState(isOn);

    public void BlockAutoplayPresses(double seconds) => Host.Input.BlockPresses(autoplayButton.Node, seconds);

    /// <summary>The node to which the large win amount over the reels moves.</summary>
    public Node WinAmountNode => winAmount.Node;
}

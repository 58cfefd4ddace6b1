using System.Numerics;
using Korval.MiniGames;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Reels;

/// <summary>The bar below the machine: the bet, the lines, the win amount, the autoplay button and the spin button.</summary>
internal sealed class SlotControlBar : Component
{
    private static readonly TextStyle valueStyle = new(27, FontWeight.ExtraBold, Palette.GoldText);

    private readonly Stake stake;
    private readonly TurnRunner<SlotSpinResult> turns;
    private readonly Func<bool> needsReload;
    private readonly StakeControl bet, lines;
    private Label totalBet = null!, winAmount = null!;
    private Button autoplayButton = null!, spinButton = null!;
    private double spinPressBlockEndTime;

    private SlotControlBar(SlotGame game, SlotDesign design)
    {
        stake = game.Stake;
        turns = game.Turns;
        needsReload = () => game.NeedsReload;
        (string? betIcon, string? linesIcon) = design.SelectionButtonIcons ?? default;
        bet = MakeStakeControl("bet", 60, 290, "Mức cược", betIcon, game.OpenBetPickerOrReload, game.ChangeBet);
        lines = MakeStakeControl("lines", 382, 230, "Số dòng", linesIcon, game.OpenLineSelection, ChangeLines);
    }

    // ---- appearance

    /// <param name="game">Carries out what the player selects in the bar.</param>
    /// <param name="design">Provides the icons.</param>
    public static Node MakeNode(SlotGame game, SlotDesign design)
    {
        SlotControlBar bar = new(game, design);
        Surface winAmountBackground = new(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 2.5f };
        return Ui.Surface("strip", OnCanvas(0, 812, 1706, 148), new Look.ScreenBar(IsAtBottom: true), bar,
            bar.bet.Node,
            bar.lines.Node,
            Ui.Text("label", Centre(842, 862), "Thắng", TextStyles.Label),
            Ui.Surface("won", OnCanvas(644, 870, 396, 56), winAmountBackground,
                Ui.Text("amount", Centre(198, 41, 350).InParent, "0", new(36, FontWeight.ExtraBold, Palette.GoldText))
                    .AssignTo(out bar.winAmount)),
            Ui.Button("automatic", OnCanvas(1074, 861, 200, 66), "Tự quay", ButtonColour.Blue, game.ToggleAutoplay, "auto", 25)
                .AssignTo(out bar.autoplayButton),
            SpinButton.MakeNode("spin", AroundPointOnCanvas(1440, 866, 78), "QUAY", game.Spin).AssignTo(out bar.spinButton),
            Ui.Text("label", Centre(1612, 874), "Tổng cược", TextStyles.Label),
            Ui.Text("total", Centre(1612, 907, 150), "", new(26, FontWeight.ExtraBold, Palette.Gold2)).AssignTo(out bar.totalBet));
    }

    /// <summary>
    /// Creates the control that shows and changes the bet or the lines. The control has plus and minus buttons, or a single button
    /// with the given icon, which opens a selection.
    /// </summary>
    private static StakeControl MakeStakeControl(
        string name, float x, float width, string label, string? selectionIcon, Action openSelection, Action<int> changeValue)
    {
        Box rightButtonBox = AroundPointInParent(width - 28, 27, 24);
        Node valueButton = Ui.Pressable("open", InParent(56, 0, width - 112, 56), openSelection,
            new PressableLook { DisabledAlpha = 1, Light = 0.08f, Radius = 28 },
            Ui.Text("number", Centre((width - 112) / 2, 38, width - 124).InParent, "", valueStyle).AssignTo(out Label value));
        Node[] openButtons = selectionIcon == null
            ? [valueButton]
            : [valueButton, Ui.RoundButton("choose", rightButtonBox, selectionIcon, clicked: openSelection)];
        Node[] stepButtons = [];
        if (selectionIcon == null)
        {
            Node plusButton = Ui.RoundButton("more", rightButtonBox, "plus", clicked: () => changeValue(1));
            Node minusButton = Ui.RoundButton("less", AroundPointInParent(28, 27, 24), "minus", clicked: () => changeValue(-1));
            stepButtons = [plusButton, minusButton];
        }

        Node area = Ui.SunkenArea(name, OnCanvas(x, 870, width, 56), 99, 0.62f,
            [Ui.Text("label", Centre(width / 2, -8).InParent, label, TextStyles.Label), .. openButtons, .. stepButtons]);
        return new(area.WithClickSound("sl7_click"), value, openButtons, stepButtons);
    }

    /// <param name="OpenButtons">The buttons that open the selection of the bet or the lines.</param>
    /// <param name="StepButtons">The plus and minus buttons, if there are any.</param>
    private sealed record StakeControl(Node Node, Label Value, Node[] OpenButtons, Node[] StepButtons);

    // ---- bet and lines

    protected override void OnEnable()
    {
        stake.Changed.Listen(UntilDisabled, _ => ShowStake());
        ShowStake();
    }

    private void ShowStake()
    {
        bet.Value.Text = $"{stake.FreeSpins?.Bet ?? stake.Bet:#,#}"; // empty until the server has sent the bets
        lines.Value.Text = $"{(stake.FreeSpins?.Lines ?? stake.Lines).Count}";
        if (stake.IsTrial)
        {
            totalBet.Text = "Chơi thử";
            totalBet.Colour = Palette.Jade1;
        }
        else if (stake.FreeSpins != null)
        {
            totalBet.Text = "Miễn phí";
            totalBet.Colour = Palette.Jade1;
        }
        else
        {
            totalBet.Text = stake.Bet > 0 ? $"{stake.Total:N0}" : "";
            totalBet.Colour = Palette.Gold2;
        }
    }

    /// <summary>With a negative direction, removes the last selected line. Otherwise adds the first line that is not selected.</summary>
    private void ChangeLines(int direction) => stake.SelectLines(direction < 0
        ? stake.Lines.SkipLast(1)
        : stake.Lines.Concat(Enumerable.Range(0, PayLines.Count).Except(stake.Lines).Take(1)));

    protected override void OnUpdate(double seconds)
    {
        bool canChangeStake = !turns.IsBusy && !turns.IsAutoplayOn;
        bool isStakePlayed = !stake.IsTrial && stake.FreeSpins == null;

        // The bet picker can be opened in trial mode and with free spins, so that the player can switch to another bet.
        SetUsable(bet.OpenButtons, canChangeStake || needsReload());
        bool canStep = canChangeStake && isStakePlayed;
        SetStepsUsable(bet, canStep && stake.Bet != stake.Bets.LastOrDefault(), canStep && stake.Bet != stake.Bets.FirstOrDefault());
        SetUsable(lines.OpenButtons, canStep);
        SetStepsUsable(lines, canStep && stake.Lines.Count < PayLines.Count, canStep && stake.Lines.Count > 0);

        autoplayButton.Usable = !stake.IsTrial;
        bool hasNoLines = stake.Bet > 0 && stake.IsEmpty;

        // The button only looks disabled, because a press still stops the reels early.
        spinButton.LooksDisabled = turns.IsBusy || turns.IsAutoplayOn || IgnoresSpinPresses || hasNoLines;

        static void SetUsable(Node[] buttons, bool isUsable) => Array.ForEach(buttons, button => button.Get<Button>().Usable = isUsable);

        static void SetStepsUsable(StakeControl control, bool canIncrease, bool canDecrease)
        {
            if (control.StepButtons is [var plusButton, var minusButton])
            {
                plusButton.Get<Button>().Usable = canIncrease;
                minusButton.Get<Button>().Usable = canDecrease;
            }
        }
    }

    // ---- spin and autoplay buttons

    public bool IsPointerOrFocusOnSpinButton => Host.Input.IsLastPressedOrFocused(spinButton);

    public bool IsSpinButtonPressed => spinButton.IsPressed;

    /// <summary>
    /// Whether presses on the spin button are ignored for a moment. The next spin costs Gold, and a press was probably meant for the
    /// previous spin. Ignored presses do not make this moment longer.
    /// </summary>
    public bool IgnoresSpinPresses =>
        !turns.IsBusy && stake.FreeSpins == null && !stake.IsTrial && Host.Now < spinPressBlockEndTime;

    public void IgnoreSpinPresses(double seconds) => spinPressBlockEndTime = Math.Max(spinPressBlockEndTime, Host.Now + seconds);

    public void BlockAutoplayPresses(double seconds) => Host.Input.BlockPresses(autoplayButton.Node, seconds);

    public void ShowAutoplayState(bool isOn) => autoplayButton.ShowToggleState(isOn);

    // ---- buttons that the guide for new players highlights

    public Node BetButtonNode => bet.OpenButtons[0];

    public Node LinesButtonNode => lines.OpenButtons[0];

    public Node SpinButtonNode => spinButton.Node;

    // ---- win amount

    public void ShowWin(long amount) => winAmount.Text = $"{amount:N0}";

    /// <summary>The centre of the win amount on the canvas. The large amount over the reels moves there.</summary>
    public Vector2 WinAmountPosition => winAmount.Node.CanvasPosition;
}

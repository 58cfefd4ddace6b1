using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>Where the player chooses how much he bets: a slider, a step less, a step more, and the button that sends it.</summary>
public sealed class BetPanel : Component
{
    private const double RepeatDelaySeconds = 0.35, RepeatSeconds = 1 / 8.0;
    private Label amountLabel = null!, send = null!;
    private Slider slider = null!;
    private Button decreaseButton = null!, increaseButton = null!;
    private long minAmount, maxAmount, step = 1;
    private Button? heldButton;
    private double nextRepeatTime;
    private bool hasRepeated, ignoresEscape;
    private string sendText = "";

    /// <summary>The point of the panel, as a share of it, out of which it grows: where the button stands that opens it.</summary>
    public Vector2 OpeningPivot { get; init; } = new(0.8f, 1);

    /// <summary>The player has made up his mind; the panel has closed by then.</summary>
    public Action<long>? Sent { get; set; }

    /// <summary>What its button says where the sum is not all that he pays; else its own word.</summary>
    public Func<long, string?>? ButtonText { get; set; }

    /// <summary>It has opened or closed.</summary>
    public Action? Toggled { get; set; }

    public bool IsOpen { get; private set; }

    /// <summary>What would be sent now.</summary>
    public long Amount
    {
        get;
        private set
        {
            field = Math.Clamp(value, minAmount, Math.Max(minAmount, maxAmount));
            amountLabel.Text = AppUtil.FormatThousands(field);
            send.Text = ButtonText?.Invoke(field) ?? sendText;
            decreaseButton.Usable = field > minAmount;
            increaseButton.Usable = field < maxAmount;
        }
    }

    // ---- the look

    /// <summary>Over the lower right corner, with the buttons of the acts above it.</summary>
    /// <param name="name">Of its node.</param>
    /// <param name="send">On its button.</param>
    /// <param name="isPermanent">It is there as long as bets are taken; the player does not close it.</param>
    public static Node Make(string name, string send, bool isPermanent = false) => Make(new() { ignoresEscape = isPermanent }, name, On(1240, 668, 436, 276), send,
        amount: InParent(30, 28, 376, 56), textSize: 30, less: AroundPointInParent(54, 124, 24), more: AroundPointInParent(382, 124, 24), slider: InParent(102, 100, 232, 48), button: InParent(30, 172, 376, 66));

    /// <summary>
    /// A low one over the buttons of the acts. The one that opens it stays free and closes it, and where the player sends his bet
    /// no act lies below.
    /// </summary>
    public static Node MakeCompact(string name, string send) => Make(new() { OpeningPivot = new(1, 0.35f) }, name, On(1020, 766, 464, 180), send,
        amount: InParent(94, 105, 276, 50), textSize: 27, less: AroundPointInParent(54, 130, 24), more: AroundPointInParent(410, 130, 24), slider: InParent(48, 26, 150, 48), button: InParent(234, 22, 200, 56));

    private static Node Make(BetPanel panel, string name, Box box, string send, Box amount, float textSize, Box less, Box more, Box slider, Box button) =>
        Ui.Window(name, box, "", null,
            panel,
            Ui.SunkenArea("amount", amount, 99, 0.62f,
                Ui.Coin(AroundPointInParent(30, amount.Height / 2, 22)),
                Ui.Text("sum", TextPosition.Centre(amount.Width / 2 + 14, amount.Height / 2 + 0.36f * textSize, amount.Width - 84).InParent, "", new(textSize, FontWeight.ExtraBold, Palette.GoldText)).AssignTo(out panel.amountLabel)),
            Ui.RoundButton("less", less, "minus", clicked: () => panel.ChangeAmount(panel.decreaseButton)).AssignTo(out panel.decreaseButton),
            Ui.RoundButton("more", more, "plus", clicked: () => panel.ChangeAmount(panel.increaseButton)).AssignTo(out panel.increaseButton),
            Ui.Slider("slider", slider, 0, 1, 0, changed: panel.OnSliderMoved).AssignTo(out panel.slider),
            Ui.Button("send", button, panel.sendText = send, fontSize: 27, clicked: panel.Send).AssignTo(out panel.send)).With(panel.ignoresEscape ? [] : [new Pane { CloseRequested = panel.Close }]).Hidden();

    protected override void OnCreated() => Node.ChangePivotInPlace(() => Node.Pivot = OpeningPivot);

    // ---- the behaviour

    /// <param name="from">The least that may be bet.</param>
    /// <param name="to">The most.</param>
    /// <param name="stepSize">One step, mostly the table's bet.</param>
    /// <param name="amount">What it proposes; the least without it.</param>
    public void Open(long from, long to, long stepSize, long amount = 0)
    {
        (minAmount, maxAmount, step) = (from, Math.Max(from, to), Math.Max(1, stepSize));
        SetAmount(amount);
        if (!IsOpen)
        {
            IsOpen = Node.Active = true;
            Node.InputLocked = false;
            Node.StopTweens("alpha"); // it may just be closing
            Node.Alpha = 1;
            Node.Scale = new(0.2f);
            Node.ScaleTo(1, AnimationSeconds.WindowOpens).With(Ease.PopOut);
            Toggled?.Invoke();
        }
    }

    /// <summary>The player has had enough of it, or somebody has acted and the sum no longer holds.</summary>
    public void Close()
    {
        if (IsOpen)
        {
            IsOpen = false;
            Node.InputLocked = true;
            Node.ScaleTo(0.2f, AnimationSeconds.WindowCloses).With(Ease.QuadIn);
            Node.FadeTo(0, AnimationSeconds.WindowCloses).With(Ease.QuadIn).Then(() => Node.Active = IsOpen);
            Toggled?.Invoke();
        }
    }

    private void Send()
    {
        if (IsOpen)
        {
            long amount = Amount;
            Close();
            Sent?.Invoke(amount);
        }
    }

    private void SetAmount(long amount)
    {
        Amount = amount;
        Action<float>? told = slider.Changed;
        slider.Changed = null; // a slider is too coarse for large sums: it only shows where this one stands
        slider.Value = maxAmount > minAmount ? (float)((double)(Amount - minAmount) / (maxAmount - minAmount)) : 0;
        slider.Changed = told;
    }

    // The last step may be a shorter one, all that the player has: only the end of the slider takes it.
    private void OnSliderMoved(float fraction)
    {
        long range = maxAmount - minAmount;
        Amount = fraction >= 1 ? maxAmount : minAmount + Math.Min((long)Math.Round((double)fraction * range / step), range / step) * step;
    }

    private void ChangeAmount(Button pressedButton)
    {
        if (!hasRepeated)
        {
            (long steps, long rest) = Math.DivRem(Amount - minAmount, step);
            SetAmount(minAmount + (pressedButton == increaseButton ? steps + 1 : rest > 0 ? steps : steps - 1) * step);
        }

        hasRepeated = false;
    }

    protected override void OnUpdate(double seconds)
    {
        Button? pressed = IsHeld(decreaseButton) ? decreaseButton : IsHeld(increaseButton) ? increaseButton : null;
        if (pressed != heldButton)
        {
            (heldButton, nextRepeatTime) = (pressed, Host.Now + RepeatDelaySeconds);
            hasRepeated = false;
        }
        else if (heldButton is { AcceptsInput: true } && Host.Now >= nextRepeatTime)
        {
            hasRepeated = false;
            ChangeAmount(heldButton);
            (hasRepeated, nextRepeatTime) = (true, Host.Now + RepeatSeconds);
        }
    }

    // The hand may have slid off it.
    private static bool IsHeld(Button button) => button is { IsPressed: true, IsHovered: true };
}

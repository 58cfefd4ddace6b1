using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>The panel in which the player sets the amount of their bet, with a slider and two buttons, and sends it.</summary>
public sealed class BetPanel : Component
{
    private const double RepeatDelaySeconds = 0.35, RepeatIntervalSeconds = 1 / 8.0;
    private Label amountLabel = null!, send = null!;
    private Slider slider = null!;
    private Button decreaseButton = null!, increaseButton = null!;
    private long minAmount, maxAmount, step = 1;
    private Button? heldButton;
    private double nextRepeatTime;
    private bool ignoresNextClick, ignoresEscape;
    private string sendButtonText = "";

    /// <summary>
    /// The point from which the panel grows when it opens, as fractions of the panel's width and height. The point is near the
    /// button that opens the panel.
    /// </summary>
    public Vector2 OpeningPivot { get; init; } = new(0.8f, 1);

    /// <summary>Called with the amount when the player sends the bet. The panel has already closed.</summary>
    public Action<long>? Sent { get; set; }

    /// <summary>Returns the text of the send button for an amount, or null for the usual text.</summary>
    public Func<long, string?>? GetSendButtonText { get; set; }

    /// <summary>Called when the panel has opened or closed.</summary>
    public Action? Toggled { get; set; }

    public bool IsOpen { get; private set; }

    /// <summary>The selected amount.</summary>
    public long Amount
    {
        get;
        private set
        {
            field = Math.Clamp(value, minAmount, Math.Max(minAmount, maxAmount));
            amountLabel.Text = AppUtil.FormatThousands(field);
            send.Text = GetSendButtonText?.Invoke(field) ?? sendButtonText;
            decreaseButton.Usable = field > minAmount;
            increaseButton.Usable = field < maxAmount;
        }
    }

    // ---- look

    /// <summary>Makes a panel for the lower right corner, below the action buttons.</summary>
    /// <param name="name">The name of the panel's node.</param>
    /// <param name="sendButtonText">The text of the send button.</param>
    /// <param name="isPermanent">Whether the panel stays open while bets are accepted, so that Escape does not close it.</param>
    public static Node MakeNode(string name, string sendButtonText, bool isPermanent = false) =>
        MakeNode(new() { ignoresEscape = isPermanent }, name, OnCanvas(1240, 668, 436, 276), sendButtonText,
            amountBox: InParent(30, 28, 376, 56),
            textSize: 30,
            decreaseButtonBox: AroundPointInParent(54, 124, 24),
            increaseButtonBox: AroundPointInParent(382, 124, 24),
            sliderBox: InParent(102, 100, 232, 48),
            sendButtonBox: InParent(30, 172, 376, 66));

    /// <summary>
    /// Makes a flat panel in front of the action buttons. The button that opens and closes the panel stays visible. No action
    /// button lies behind the panel's send button, because the second click of a double click would press that action button.
    /// </summary>
    public static Node MakeCompactNode(string name, string sendButtonText) =>
        MakeNode(new() { OpeningPivot = new(1, 0.35f) }, name, OnCanvas(1020, 766, 464, 180), sendButtonText,
            amountBox: InParent(94, 105, 276, 50),
            textSize: 27,
            decreaseButtonBox: AroundPointInParent(54, 130, 24),
            increaseButtonBox: AroundPointInParent(410, 130, 24),
            sliderBox: InParent(48, 26, 150, 48),
            sendButtonBox: InParent(234, 22, 200, 56));

    private static Node MakeNode(BetPanel panel, string name, Box box, string sendButtonText, Box amountBox, float textSize,
        Box decreaseButtonBox, Box increaseButtonBox, Box sliderBox, Box sendButtonBox)
    {
        panel.sendButtonText = sendButtonText;
        float amountX = amountBox.Width / 2 + 14;
        float amountBaseline = amountBox.Height / 2 + 0.36f * textSize;
        Node node = Ui.Window(name, box, "", null,
            panel,
            Ui.SunkenArea("amount", amountBox, 99, 0.62f,
                Ui.Coin(AroundPointInParent(30, amountBox.Height / 2, 22)),
                Ui.Text("sum", TextPosition.Centre(amountX, amountBaseline, amountBox.Width - 84).InParent, "",
                    new(textSize, FontWeight.ExtraBold, Palette.GoldText)).AssignTo(out panel.amountLabel)),
            Ui.RoundButton("less", decreaseButtonBox, "minus", clicked: () => panel.ChangeAmount(panel.decreaseButton))
                .AssignTo(out panel.decreaseButton),
            Ui.RoundButton("more", increaseButtonBox, "plus", clicked: () => panel.ChangeAmount(panel.increaseButton))
                .AssignTo(out panel.increaseButton),
            Ui.Slider("slider", sliderBox, 0, 1, 0, changed: panel.OnSliderMoved).AssignTo(out panel.slider),
            Ui.Button("send", sendButtonBox, sendButtonText, fontSize: 27, clicked: panel.Send).AssignTo(out panel.send));
        if (!panel.ignoresEscape)
        {
            node.Add(new Pane { CloseRequested = panel.Close });
        }

        return node.Hidden();
    }

    protected override void OnCreated() => Node.ChangePivotInPlace(() => Node.Pivot = OpeningPivot);

    // ---- behaviour

    /// <param name="min">The minimum bet.</param>
    /// <param name="max">The maximum bet.</param>
    /// <param name="stepSize">The amount of one step, usually the table's bet.</param>
    /// <param name="amount">The amount selected at first; the minimum by default.</param>
    public void Open(long min, long max, long stepSize, long amount = 0)
    {
        minAmount = min;
        maxAmount = Math.Max(min, max);
        step = Math.Max(1, stepSize);
        SetAmount(amount);
        if (!IsOpen)
        {
            IsOpen = Node.Active = true;
            Node.InputLocked = false;
            Node.StopTweens("alpha"); // the panel may still be fading out
            Node.Alpha = 1;
            Node.Scale = new(0.2f);
            Node.ScaleTo(1, AnimationSeconds.OpenWindow).With(Ease.PopOut);
            Toggled?.Invoke();
        }
    }

    /// <summary>
    /// Closes the panel, because the player has cancelled or another player's action has made its amounts invalid.
    /// </summary>
    public void Close()
    {
        if (IsOpen)
        {
            IsOpen = false;
            Node.InputLocked = true;
            Node.ScaleTo(0.2f, AnimationSeconds.CloseWindow).With(Ease.QuadIn);
            Node.FadeTo(0, AnimationSeconds.CloseWindow).With(Ease.QuadIn).Then(() => Node.Active = IsOpen);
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
        Action<float>? changedHandler = slider.Changed;
        slider.Changed = null; // the slider is too coarse for large amounts, so its position must not change the exact amount
        slider.Value = maxAmount > minAmount ? (float)((double)(Amount - minAmount) / (maxAmount - minAmount)) : 0;
        slider.Changed = changedHandler;
    }

    // If the player does not have enough Gold for a whole last step, the last step is smaller than the others. Only the end of the
    // slider selects this smaller step.
    private void OnSliderMoved(float fraction)
    {
        long range = maxAmount - minAmount;
        Amount = fraction >= 1 ? maxAmount : minAmount + Math.Min((long)Math.Round((double)fraction * range / step), range / step) * step;
    }

    private void ChangeAmount(Button pressedButton)
    {
        if (!ignoresNextClick)
        {
            (long steps, long remainder) = Math.DivRem(Amount - minAmount, step);
            if (pressedButton == increaseButton)
            {
                steps++;
            }
            else if (remainder == 0) // otherwise the first step down only removes the remainder
            {
                steps--;
            }

            SetAmount(minAmount + steps * step);
        }

        ignoresNextClick = false;
    }

    protected override void OnUpdate(double seconds)
    {
        Button? pressed = null;
        if (IsHeld(decreaseButton))
        {
            pressed = decreaseButton;
        }
        else if (IsHeld(increaseButton))
        {
            pressed = increaseButton;
        }

        if (pressed != heldButton)
        {
            heldButton = pressed;
            nextRepeatTime = Host.Now + RepeatDelaySeconds;
            ignoresNextClick = false;
        }
        else if (heldButton is { AcceptsInput: true } && Host.Now >= nextRepeatTime)
        {
            ignoresNextClick = false;
            ChangeAmount(heldButton);
            ignoresNextClick = true;
            nextRepeatTime = Host.Now + RepeatIntervalSeconds;
        }
    }

    // A pressed button changes the amount only while the pointer is on it.
    private static bool IsHeld(Button button) => button is { IsPressed: true, IsHovered: true };
}

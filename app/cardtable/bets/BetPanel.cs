using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>The panel in which the player sets the amount of their bet, with a slider and two buttons, and sends it.</summary>
public sealed class BetPanel : Component
{
    private Label amountLabel = null!, send = null!;
    private Slider slider = null!;
    private Button decreaseButton = null!, increaseButton = null!;
    private long minAmount, maxAmount, step = 1;
    private string sendButtonText = "";

    /// <summary>The point near the opening button from which the panel grows, as fractions of the panel's width and height.</summary>
    private Vector2 OpeningPivot { get; init; } = new(0.8f, 1);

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
            field = value;
            amountLabel.Text = AppUtil.FormatThousands(field);
            send.Text = GetSendButtonText?.Invoke(field) ?? sendButtonText;
            decreaseButton.Usable = field > minAmount;
            increaseButton.Usable = field < maxAmount;
        }
    }

    // ---- look

    private sealed record Layout(Box Panel)
    {
        public required Box Amount { get; init; }
        public required float TextSize { get; init; }
        public required Box DecreaseButton { get; init; }
        public required Box IncreaseButton { get; init; }
        public required Box Slider { get; init; }
        public required Box SendButton { get; init; }
    }

    private static readonly Layout normalLayout = new(OnCanvas(1240, 668, 436, 276))
    {
        Amount = InParent(30, 28, 376, 56),
        TextSize = 30,
        DecreaseButton = AroundPointInParent(54, 124, 24),
        IncreaseButton = AroundPointInParent(382, 124, 24),
        Slider = InParent(102, 100, 232, 48),
        SendButton = InParent(30, 172, 376, 66),
    };

    private static readonly Layout compactLayout = new(OnCanvas(1020, 766, 464, 180))
    {
        Amount = InParent(94, 105, 276, 50),
        TextSize = 27,
        DecreaseButton = AroundPointInParent(54, 130, 24),
        IncreaseButton = AroundPointInParent(410, 130, 24),
        Slider = InParent(48, 26, 150, 48),
        SendButton = InParent(234, 22, 200, 56),
    };

    /// <summary>Makes a panel for the lower right corner, below the action buttons.</summary>
    /// <param name="isPermanent">Whether the panel stays open while bets are accepted, so that Escape does not close it.</param>
    public static Node MakeNode(string name, string sendButtonText, bool isPermanent = false)
    {
        BetPanel panel = new();
        Node node = panel.MakeNode(name, sendButtonText, normalLayout);
        return isPermanent ? node : node.With(new Pane { CloseRequested = panel.Close });
    }

    /// <summary>
    /// Makes a flat panel in front of the action buttons. The button that opens and closes the panel stays visible. No action
    /// button lies behind the panel's send button, because the second click of a double click would press that action button.
    /// </summary>
    public static Node MakeCompactNode(string name, string sendButtonText)
    {
        BetPanel panel = new() { OpeningPivot = new(1, 0.35f) };
        return panel.MakeNode(name, sendButtonText, compactLayout).With(new Pane { CloseRequested = panel.Close });
    }

    private Node MakeNode(string name, string usualSendButtonText, Layout layout)
    {
        sendButtonText = usualSendButtonText;
        Box amountBox = layout.Amount;
        float amountX = amountBox.Width / 2 + 14;
        float amountBaseline = amountBox.Height / 2 + 0.36f * layout.TextSize;
        return Ui.Window(name, layout.Panel, "", null,
            this,
            Ui.SunkenArea("amount", amountBox, 99, 0.62f,
                Ui.Coin(AroundPointInParent(30, amountBox.Height / 2, 22)),
                Ui.Text("sum", TextPosition.Centre(amountX, amountBaseline, amountBox.Width - 84).InParent, "",
                    new(layout.TextSize, FontWeight.ExtraBold, Palette.GoldText)).AssignTo(out amountLabel)),
            Ui.RoundButton("less", layout.DecreaseButton, "minus").With(new HoldRepeater(Decrease)).AssignTo(out decreaseButton),
            Ui.RoundButton("more", layout.IncreaseButton, "plus").With(new HoldRepeater(Increase)).AssignTo(out increaseButton),
            Ui.Slider("slider", layout.Slider, 0, 1, 0, changed: OnSliderMoved).AssignTo(out slider),
            Ui.Button("send", layout.SendButton, sendButtonText, fontSize: 27, clicked: Send).AssignTo(out send))
            .Hidden();
    }

    protected override void OnCreated() => Node.ChangePivotInPlace(() => Node.Pivot = OpeningPivot);

    // ---- behaviour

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
        long exactAmount = Math.Clamp(amount, minAmount, maxAmount);
        slider.Value = maxAmount > minAmount ? (float)((double)(exactAmount - minAmount) / (maxAmount - minAmount)) : 0;
        Amount = exactAmount; // the slider is too coarse for large amounts, and may have rounded this one
    }

    // If the player does not have enough Gold for a whole last step, the last step is smaller than the others. On the slider, only
    // the end selects this smaller step.
    private void OnSliderMoved(float fraction)
    {
        long range = maxAmount - minAmount;
        Amount = fraction >= 1 ? maxAmount : minAmount + Math.Min((long)Math.Round((double)fraction * range / step), range / step) * step;
    }

    private void Increase() => SetAmount(minAmount + ((Amount - minAmount) / step + 1) * step);

    private void Decrease()
    {
        (long steps, long remainder) = Math.DivRem(Amount - minAmount, step);
        SetAmount(minAmount + (remainder > 0 ? steps : steps - 1) * step); // the first step down only removes the remainder
    }
}

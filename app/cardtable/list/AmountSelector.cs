/*
 * Lets the player pick one amount from a list, with a slider or with two buttons that move it by
 * one step. The slider's value is the only record of the choice: the buttons write to it, and its
 * Changed callback runs sliderChanged, which derives the amount label, the state of the buttons
 * and the bubble from it. Show has to supply the list before the slider is used, because
 * sliderChanged looks up the amount there. ValueBubble draws the bubble.
 */
using SkiaSharp;

namespace Korval.CardTable.List;

/// <summary>A slider that selects one of several amounts. A bubble near its knob shows the selected amount.</summary>
internal sealed class AmountSelector : Component
{
    private const float BubbleOffset = 122;
    private static readonly ValueBubble leftTailBubble = new(HasLeftTail: true), rightTailBubble = new(HasLeftTail: false);
    private IReadOnlyList<long> amounts = [];

    public required Slider Slider { get; init; }
    public required Button DecreaseButton { get; init; }
    public required Button IncreaseButton { get; init; }
    public required Label MinLabel { get; init; }
    public required Label MaxLabel { get; init; }
    public required Label AmountLabel { get; init; }
    public required Node Bubble { get; init; }
    public required DrawingView BubbleView { get; init; }

    /// <summary>The last index at which the bubble is to the right of the knob. For higher indexes it is to the left.</summary>
    public required int LastIndexWithBubbleAtRight { get; init; }

    /// <summary>The text before each amount.</summary>
    public required string AmountPrefix { get; init; }

    /// <summary>
    /// The cast drops any fraction, so a slider value of 2.9 still selects index 2.
    /// </summary>
    public int SelectedIndex => (int)Slider.Value;

    protected override void OnCreated()
    {
        Slider.Changed = _ => sliderChanged();
        DecreaseButton.Clicked = () => changeSliderValue(up: false);
        IncreaseButton.Clicked = () => changeSliderValue(up: true);
    }

    /// <summary>
    /// Needs at least one choice, because the first and the last become the end labels, and a
    /// selectedIndex within the list.
    /// </summary>
    public void Show(IReadOnlyList<long> choices, int selectedIndex)
    {
        amounts = choices;
        Slider.Maximum = choices.Count - 1;
        Slider.Value = selectedIndex;
        MinLabel.Text = AmountPrefix + AppUtil.FormatThousands(choices[0]);
        MaxLabel.Text = AmountPrefix + AppUtil.FormatThousands(choices[^1]);
        // Refreshes the label and bubble for the new list, whether or not the assignments above
        // have raised Changed.
        sliderChanged();
    }

    public void changeSliderValue(bool up) => Slider.Value += up ? 1 : -1;

    private void sliderChanged()
    {
        AmountLabel.Text = AmountPrefix + AppUtil.FormatThousands(amounts[SelectedIndex]);
        DecreaseButton.Usable = SelectedIndex > 0;
        IncreaseButton.Usable = SelectedIndex < amounts.Count - 1;
        bool isBubbleAtLeft = SelectedIndex > LastIndexWithBubbleAtRight;
        BubbleView.Drawing = isBubbleAtLeft ? rightTailBubble : leftTailBubble;
        Box track = Slider.Node.Box;
        // With a track at X 100 that is 400 wide and a fraction of 0.5, the knob is at 300. A
        // bubble to its right is centred at 422, so one that is 200 wide gets X 322.
        float bubbleCentre = track.X + track.Width * Slider.Fraction + (isBubbleAtLeft ? -BubbleOffset : BubbleOffset);
        Bubble.Box = Bubble.Box with { X = bubbleCentre - Bubble.Width / 2 };
    }
}

/// <summary>The dark bubble with the selected amount. A tail at its left or right end points at the knob of the slider.</summary>
internal sealed record ValueBubble(bool HasLeftTail) : Drawing
{
    public override float Margin => 26;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        if (HasLeftTail)
        {
            // The path below has its tail at the right. Mirroring about the middle turns x into
            // width - x, which puts the tail at the left.
            canvas.Scale(-1, 1, width / 2, 0);
        }

        SKRect box = new(0, 0, width, height);
        canvas.DrawShadow(box, 14, 4, 4, 0.45f);
        using SKPathBuilder rectangle = new();
        rectangle.AddRoundRect(box, 14, 14, SKPathDirection.Clockwise);
        using SKPathBuilder tail = new();
        // The tail starts 2 above the lower edge to overlap the rectangle, so that the union has
        // no line between them. Its tip is 19 beyond the side and 17 below the box, which is less
        // than Margin.
        tail.MoveTo(width - 46, height - 2);
        tail.LineTo(width - 18, height - 2);
        tail.LineTo(width + 19, height + 17);
        tail.Close();
        using SKPath rectanglePath = rectangle.Detach();
        using SKPath tailPath = tail.Detach();
        using SKPath outline = rectanglePath.Op(tailPath, SKPathOp.Union);
        canvas.DrawShape(outline, SKColor.Parse("#0A0E2E"), 0, height);
        canvas.DrawShape(outline, Palette.GoldLeaf, 0, height, 1.8f);
    }
}

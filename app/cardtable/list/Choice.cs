/*
 * Lets the player step through a list of amounts with a slider or two buttons, and shows the
 * current one in a bubble beside the knob. Show supplies the list and the first choice; from then
 * on the slider's value is the only record of the choice, read back through Index. Slider changes
 * end in sliderChanged, which updates the text, the buttons and the bubble. ValueBubble paints the
 * bubble in two mirrored forms, picked by the side it stands on.
 */
using SkiaSharp;

namespace Korval.CardTable.List;

/// <summary>One of several amounts, chosen with a slider; a bubble at its knob tells which.</summary>
internal sealed class Choice : Component
{
    private const float ToTheSide = 122;
    private static readonly ValueBubble pointsLeft = new(PointsLeft: true), pointsRight = new(PointsLeft: false);
    private IReadOnlyList<long> amounts = [];

    public required Slider Slider { get; init; }
    public required Button Less { get; init; }
    public required Button More { get; init; }
    public required Label Lowest { get; init; }
    public required Label Highest { get; init; }
    public required Label Amount { get; init; }
    public required Node Bubble { get; init; }
    public required Skin BubbleSkin { get; init; }

    /// <summary>Beyond this place the bubble stands left of the knob.</summary>
    public required int FlipsAfter { get; init; }

    /// <summary>Stands before each amount.</summary>
    public required string Sign { get; init; }

    public int Index => (int)Slider.Value;

    protected override void OnCreated()
    {
        Slider.Changed = _ => sliderChanged();
        Less.Clicked = () => changeSliderValue(up: false);
        More.Clicked = () => changeSliderValue(up: true);
    }

    public void Show(IReadOnlyList<long> choices, int chosen)
    {
        // Set before the slider, as sliderChanged looks the amount up in this list. The list needs
        // at least one entry, and chosen must be an index into it.
        amounts = choices;
        Slider.Maximum = choices.Count - 1;
        Slider.Value = chosen;
        Lowest.Text = Sign + AppUtil.FormatThousands(choices[0]);
        Highest.Text = Sign + AppUtil.FormatThousands(choices[^1]);
        sliderChanged();
    }

    public void changeSliderValue(bool up) => Slider.Value += up ? 1 : -1;

    private void sliderChanged()
    {
        Amount.Text = Sign + AppUtil.FormatThousands(amounts[Index]);
        Less.Usable = Index > 0;
        More.Usable = Index < amounts.Count - 1;
        bool flipped = Index > FlipsAfter;
        BubbleSkin.Drawing = flipped ? pointsRight : pointsLeft;
        Box track = Slider.Node.Box;
        // With a track at 118, 484 wide, and a share of 0.5, the knob is at 360; unflipped, the
        // bubble's middle is 482, so a bubble 180 wide starts at 392.
        float middle = track.X + track.Width * Slider.Share + (flipped ? -ToTheSide : ToTheSide);
        Bubble.Box = Bubble.Box with { X = middle - Bubble.Width / 2 };
    }
}

/// <summary>A dark note whose tail leads down to the knob at its left or right.</summary>
internal sealed record ValueBubble(bool PointsLeft) : Drawing
{
    public override float Margin => 26;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        if (PointsLeft)
        {
            // Mirrors x about the middle, so the tail drawn at the right comes out at the left.
            canvas.Scale(-1, 1, width / 2, 0);
        }

        SKRect box = new(0, 0, width, height);
        canvas.Shadow(box, 14, 4, 4, 0.45f);
        using SKPathBuilder plate = new();
        plate.AddRoundRect(box, 14, 14, SKPathDirection.Clockwise);
        using SKPathBuilder tail = new();
        // Starts 2 above the lower edge to overlap the plate, so that the union has one outline
        // with no line across the tail.
        tail.MoveTo(width - 46, height - 2);
        tail.LineTo(width - 18, height - 2);
        tail.LineTo(width + 19, height + 17);
        tail.Close();
        using SKPath body = plate.Detach();
        using SKPath point = tail.Detach();
        using SKPath whole = body.Op(point, SKPathOp.Union);
        canvas.Shape(whole, SKColor.Parse("#0A0E2E"), 0, height);
        canvas.Shape(whole, Palette.Leaf, 0, height, 1.8f);
    }
}

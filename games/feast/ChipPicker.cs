using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>The chips, one of which is selected. The last one is the custom chip: the player types its value in a panel below it.</summary>
internal sealed class ChipPicker
{
    private static readonly (int Gold, string Name)[] fixedChips =
    [
        (1_000, "1k"), (5_000, "5k"), (10_000, "10k"), (50_000, "50k"), (100_000, "100k"), (1_000_000, "1m"), (10_000_000, "10m"),
    ];

    /// <summary>Where the panel for the value of the custom chip points at the chip, from the panel's left edge.</summary>
    private const float ArrowTipX = 404;

    private readonly Picture[] pictures = new Picture[fixedChips.Length];
    private readonly Node customChipHighlight, keyboardIcon, customChipBand;
    private readonly Label customChipLabel;
    private readonly TextField valueField;
    private readonly AmountField typedAmount;

    /// <summary>The value of the selected chip. It stays selected while the player types the value of the custom chip.</summary>
    private int chip;
    private bool isCustomChipCleared;

    /// <param name="onChipClicked">Called with the value of the chip.</param>
    /// <param name="onValueEntered">Called when the player has typed a value, or with true if they have cleared the field.</param>
    public ChipPicker(Action<int> onChipClicked, Action onCustomChipClicked, Action<bool> onValueEntered)
    {
        ValuePanel = Ui.Surface("own value", InParent(256, 652, 480, 92), new HangingPanelBackground(ArrowTipX),
            new InputBlocker(),
            new Pane { CloseRequested = CloseValuePanel },
            new EnlargedInSmallWindow { Factor = 1.5f },
            Ui.Field("value", InParent(18, 17, 312, 58), "Giá trị chip")
                .With(
                    new AmountField { MaxAmount = int.MaxValue }.AssignTo(out typedAmount),
                    Ui.Coin(AroundPointInParent(284, 29, 15)))
                .AssignTo(out valueField),
            Ui.RoundButton("clear", AroundPointInParent(370, 45, 26), "backspace", clicked: () => onValueEntered(true)),
            Ui.RoundButton("take", AroundPointInParent(434, 45, 26), "check", ButtonColour.Jade, () => onValueEntered(false)))
            .Hidden();
        // The arrow keeps pointing at the chip when the panel is enlarged.
        ValuePanel.ChangePivotInPlace(() => ValuePanel.Pivot = new(ArrowTipX / ValuePanel.Width, 1));
        valueField.Submitted = _ => onValueEntered(false);

        ChipButtons = new("stakes", FillParent);
        for (int i = 0; i < fixedChips.Length; i++)
        {
            int gold = fixedChips[i].Gold;
            Node picture = Ui.Picture("chip", FillParent, "feast/chip-" + fixedChips[i].Name).AssignTo(out pictures[i]);
            ChipButtons.Add(MakeChipButton("chip" + i, 74 + i * 82, 47, () => SelectFixedChip(gold), picture));
        }

        ChipButtons.Add(MakeChipButton("own chip", 660, 44, onCustomChipClicked,
            Ui.Surface("chosen", AroundPointInParent(44, 44, 43),
                new Surface(SKColors.Transparent, 99) { Line = Palette.GoldFace, LineWidth = 5, Glow = (Palette.Gold2.Fade(0.5f), 6) })
                .Hidden().AssignTo(out customChipHighlight),
            Ui.Picture("chip", FillParent, "chips/chip-plain"),
            Ui.Surface("middle", AroundPointInParent(44, 44, 21), new Surface(Palette.Cream, 99),
                Ui.Icon("keyboard", InParent(8, 8, 26, 26), Palette.Red3).AssignTo(out keyboardIcon)),
            Ui.Surface("band", InParent(0, 31, 88, 26), new Surface(Palette.Cream, 99) { Line = Palette.Red3, LineWidth = 2 })
                .Hidden().AssignTo(out customChipBand),
            Ui.Text("gold", TextPosition.Centre(44, 51, 78).InParent, "", new(24, FontWeight.ExtraBold, Palette.Red3))
                .AssignTo(out customChipLabel)));

        void SelectFixedChip(int gold)
        {
            if (ValuePanel.Active)
            {
                valueField.Text = ""; // the player has not confirmed this value
            }

            onChipClicked(gold);
        }
    }

    public Node ChipButtons { get; }

    /// <summary>The panel in which the player types the value of the custom chip. It hangs over the edge of the window.</summary>
    public Node ValuePanel { get; }

    /// <summary>The value of the selected chip; null after the player has cleared the custom chip, until a chip is selected.</summary>
    public int? SelectedValue => isCustomChipCleared ? null : chip;

    private static Node MakeChipButton(string name, float x, float radius, Action clicked, params Node[] parts)
    {
        PressableLook look = new() { HoverRise = 4, Radius = radius };
        Node face = Ui.Group("face", FillParent, parts).With(new SmallWindowZoom { Factor = 1.28f });
        return Ui.Pressable(name, AroundPointInParent(x, 589, radius), clicked, look, face).WithClickSound("sl7_click");
    }

    /// <summary>Selects the chip with this value, or the custom chip if no other one has it, and closes the panel.</summary>
    public void Select(int gold)
    {
        chip = gold;
        isCustomChipCleared = false;
        ValuePanel.Active = false;
        Highlight(gold);
        if (!customChipHighlight.Active && valueField.Text.Length == 0)
        {
            ShowCustomValue("");
        }
    }

    private void Highlight(int? gold)
    {
        for (int i = 0; i < fixedChips.Length; i++)
        {
            (int chipGold, string name) = fixedChips[i];
            pictures[i].Name = $"feast/chip-{name}{(chipGold == gold ? "-selected" : "")}";
        }

        customChipHighlight.Active = fixedChips.All(fixedChip => fixedChip.Gold != gold);
    }

    /// <summary>Selects the custom chip with the typed value. If no number has been typed, the previous chip stays selected.</summary>
    public void SelectCustomChip()
    {
        int? typedValue = (int?)typedAmount.Amount;
        Select(typedValue ?? chip);
        if (typedValue is { } gold)
        {
            ShowCustomValue(AppUtil.FormatExactMoney(gold));
        }
    }

    /// <summary>Removes the typed value. The panel stays open for another one.</summary>
    public void ClearCustomChip()
    {
        valueField.Text = "";
        isCustomChipCleared = true;
    }

    /// <param name="value">The text on the custom chip. If it is empty, the chip shows a keyboard.</param>
    private void ShowCustomValue(string value)
    {
        const int MaxLargeCharacters = 5; // a longer value needs a smaller font
        keyboardIcon.Active = value.Length == 0;
        customChipBand.Active = value.Length > 0;
        customChipLabel.Text = value;
        customChipLabel.FontSize = value.Length <= MaxLargeCharacters ? 24 : 17;
    }

    public void OpenValuePanel()
    {
        if (!ValuePanel.Active)
        {
            Highlight(null);
            ValuePanel.Active = true;
        }

        ValuePanel.Host.Input.SetFocus(valueField);
    }

    /// <summary>Closes the panel without taking the typed value. The previous chip stays selected.</summary>
    public void CloseValuePanel() => Select(chip);

    /// <summary>A dark box with a small triangle at the top, which points at the custom chip.</summary>
    private sealed record HangingPanelBackground(float ArrowTipX) : Drawing
    {
        private static readonly SKColor backgroundColour = SKColor.Parse("#0A0E2E");

        public override float Margin => 60;

        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            SKRect box = new(0, 0, width, height);
            canvas.DrawShadow(box, 20, 8, 10, 0.5f);
            using SKPathBuilder tipBuilder = new();
            tipBuilder.MoveTo(ArrowTipX - 14, 2);
            tipBuilder.LineTo(ArrowTipX, -13);
            tipBuilder.LineTo(ArrowTipX + 14, 2);
            using SKPath tip = tipBuilder.Detach();
            canvas.FillRoundRect(box, 20, backgroundColour);
            canvas.StrokeRoundRect(box.Inset(1), 19, Palette.GoldLeaf, 2);
            canvas.DrawShape(tip, backgroundColour, -13, 2);
            canvas.DrawShape(tip, Palette.GoldLeaf, -13, 2, lineWidth: 2);
            canvas.FillRoundRect(SKRect.Create(ArrowTipX - 12, 1, 24, 4), 0, backgroundColour); // removes the line between triangle and box
        }
    }
}

using SkiaSharp;

namespace Korval.Look;

/// <summary>A row of tabs, one of which is selected. If the selected index is -1, no tab is selected.</summary>
public sealed class Tabs : Component
{
    private static readonly ButtonFace highlight = new(ButtonColour.Gold, 12);
    private readonly List<Button> buttons = [];
    private Raster? highlightRaster;
    private float highlightPosition;
    private int selectedIndex;

    /// <summary>Called when the player or the program selects another tab.</summary>
    public Action<int>? Changed { get; set; }

    /// <summary>
    /// If set, the tabs are locked: a click on a tab calls this action and does not select the tab. The action can explain to the player
    /// why the tabs are locked.
    /// </summary>
    public Action? LockedTabClicked { get; set; }

    /// <summary>The font sizes of normal tabs and of the selected tab. If null, all tabs have the same size.</summary>
    public (float Normal, float Selected)? FontSizes
    {
        get;
        set
        {
            field = value;
            UpdateLabelStyles();
        }
    }

    public int Count => buttons.Count;

    public int SelectedIndex
    {
        get => selectedIndex;
        set
        {
            if (selectedIndex != value && value >= -1 && value < buttons.Count)
            {
                float startPosition = selectedIndex < 0 ? value : highlightPosition;
                selectedIndex = value;
                if (IsInScene)
                {
                    UpdateLabelStyles();
                    Node.Animate("tab", startPosition, value, 0.16, position => highlightPosition = position).With(Ease.CubicOut);
                }

                Changed?.Invoke(value);
            }
        }
    }

    public Button this[int index] => buttons[index];

    /// <summary>The number of visible tabs. They share the width of the row. The tabs after them are hidden.</summary>
    public int VisibleCount
    {
        get;
        set
        {
            field = Math.Clamp(value, 0, buttons.Count);
            for (int i = 0; i < buttons.Count; i++)
            {
                Node entry = buttons[i].Node;
                entry.Active = i < field;
                entry.Box = entry.Box with { X = 4 + i * TabWidth, Width = TabWidth };
                entry.Get<Label>().MaxWidth = TabWidth - 16;
            }
        }
    }

    private float TabWidth => (Node.Width - 8) / Math.Max(1, VisibleCount);

    internal void Add(Button button)
    {
        int index = buttons.Count;
        buttons.Add(button);
        VisibleCount = buttons.Count;
        button.BeforeClicked = () =>
        {
            if (LockedTabClicked != null)
            {
                LockedTabClicked();
            }
            else
            {
                SelectedIndex = index;
            }
        };
    }

    protected override void OnCreated()
    {
        highlightPosition = selectedIndex;
        EqualiseFontSizes();
        UpdateLabelStyles();
    }

    // The longest title determines the font size of all tabs.
    private void EqualiseFontSizes()
    {
        Label[] labels = [.. buttons.Select(static button => button.Node.Get<Label>())];
        float maxTitleWidth = labels
            .Select(static label => new Label(label.Text, label.Style with { Weight = FontWeight.ExtraBold }))
            .Select(boldLabel => boldLabel.GetSingleLineWidth(Host.Pictures.Fonts))
            .DefaultIfEmpty()
            .Max();
        float scale = Math.Clamp((TabWidth - 16) / maxTitleWidth, 0.8f, 1);
        Array.ForEach(labels, label => label.FontSize *= scale);
    }

    private void UpdateLabelStyles()
    {
        for (int i = 0; i < buttons.Count; i++)
        {
            Label label = buttons[i].Node.Get<Label>();
            bool isSelected = i == selectedIndex;
            float fontSize = label.FontSize;
            if (FontSizes is { } sizes)
            {
                fontSize = isSelected ? sizes.Selected : sizes.Normal;
            }

            label.Style = isSelected
                ? new(fontSize, FontWeight.ExtraBold, Palette.Brown)
                : new(fontSize, FontWeight.Bold, Palette.SoftBlue);
        }
    }

    /// <summary>Enables a tab or greys it out.</summary>
    public void SetUsable(int index, bool isUsable) => buttons[index].Usable = isUsable;

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (selectedIndex < 0 || selectedIndex >= VisibleCount)
        {
            return;
        }

        SKRect highlightBox = new(4 + highlightPosition * TabWidth, 4, 4 + (highlightPosition + 1) * TabWidth, box.Height - 4);
        highlightRaster = painter.Pictures.Get(highlightRaster, highlight, highlightBox.Width, highlightBox.Height, painter.Scale);
        painter.Draw(highlightRaster, highlightBox, alpha);
    }
}

using SkiaSharp;

namespace Korval.Look;

/// <summary>Entries in a well, one of which is open; by code, with -1, also none.</summary>
public sealed class Tabs : Component
{
    private static readonly ButtonFace highlight = new(ButtonColour.Gold, 12);
    private readonly List<Button> buttons = [];
    private Raster? highlightRaster;
    private float highlightPosition;
    private int selectedIndex;

    /// <summary>Told of a choice by the player or by code.</summary>
    public Action<int>? Changed { get; set; }

    /// <summary>While it is set, a press chooses nothing: the player is told why.</summary>
    public Action? PressOverride { get; set; }

    /// <summary>The open entry's text is larger than the others'.</summary>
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
                float from = selectedIndex < 0 ? value : highlightPosition;
                selectedIndex = value;
                if (IsLive)
                {
                    UpdateLabelStyles();
                    Node.Animate("tab", from, value, 0.16, at => highlightPosition = at).With(Ease.CubicOut);
                }

                Changed?.Invoke(value);
            }
        }
    }

    public Button this[int index] => buttons[index];

    /// <summary>How many entries, from the first on, share its width; the others are not there.</summary>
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
        button.BuiltInClicked = () =>
        {
            if (PressOverride != null)
            {
                PressOverride();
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

    // The longest entry sets the size of all, so that none is smaller than its neighbours.
    private void EqualiseFontSizes()
    {
        Label[] labels = [.. buttons.Select(static button => button.Node.Get<Label>())];
        float widest = labels.Select(label => new Label(label.Text, label.Style with { Weight = FontWeight.ExtraBold }).GetSingleLineWidth(Host.Pictures.Fonts)).DefaultIfEmpty().Max();
        float share = Math.Clamp((TabWidth - 16) / widest, 0.8f, 1);
        Array.ForEach(labels, label => label.FontSize *= share);
    }

    private void UpdateLabelStyles()
    {
        for (int i = 0; i < buttons.Count; i++)
        {
            Label label = buttons[i].Node.Get<Label>();
            bool open = i == selectedIndex;
            label.Style = new(FontSizes is { } sizes ? open ? sizes.Selected : sizes.Normal : label.FontSize, open ? FontWeight.ExtraBold : FontWeight.Bold, open ? Palette.Brown : Palette.SoftBlue);
        }
    }

    /// <summary>An entry that leads nowhere at present stands pale.</summary>
    public void SetUsable(int index, bool usable) => buttons[index].Usable = usable;

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (selectedIndex < 0 || selectedIndex >= VisibleCount)
        {
            return;
        }

        SKRect at = new(4 + highlightPosition * TabWidth, 4, 4 + (highlightPosition + 1) * TabWidth, box.Height - 4);
        highlightRaster = painter.Pictures.Get(highlightRaster, highlight, at.Width, at.Height, painter.Scale);
        painter.Draw(highlightRaster, at, alpha);
    }
}

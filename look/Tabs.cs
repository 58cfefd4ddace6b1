using SkiaSharp;

namespace Korval.Look;

/// <summary>Entries in a well, one of which is open; by code, with -1, also none.</summary>
public sealed class Tabs : Component
{
    private static readonly ButtonFace face = new(ButtonColour.Gold, 12);
    private readonly List<Button> buttons = [];
    private Raster? raster;
    private float slid;
    private int chosen;

    /// <summary>Told of a choice by the player or by code.</summary>
    public Action<int>? Changed { get; set; }

    /// <summary>While it is set, a press chooses nothing: the player is told why.</summary>
    public Action? Refused { get; set; }

    /// <summary>The open entry's text is larger than the others'.</summary>
    public (float Other, float Open)? Sizes
    {
        get;
        set
        {
            field = value;
            Colour();
        }
    }

    public int Count => buttons.Count;

    public int Chosen
    {
        get => chosen;
        set
        {
            if (chosen != value && value >= -1 && value < buttons.Count)
            {
                float from = chosen < 0 ? value : slid;
                chosen = value;
                if (IsLive)
                {
                    Colour();
                    Node.Animate("tab", from, value, 0.16, at => slid = at).With(Ease.CubicOut);
                }

                Changed?.Invoke(value);
            }
        }
    }

    public Button this[int index] => buttons[index];

    /// <summary>How many entries, from the first on, share its width; the others are not there.</summary>
    public int Shown
    {
        get;
        set
        {
            field = Math.Clamp(value, 0, buttons.Count);
            for (int i = 0; i < buttons.Count; i++)
            {
                Node entry = buttons[i].Node;
                entry.Active = i < field;
                entry.Box = entry.Box with { X = 4 + i * Width, Width = Width };
                entry.Get<Label>().Maximum = Width - 16;
            }
        }
    }

    private float Width => (Node.Width - 8) / Math.Max(1, Shown);

    internal void Add(Button button)
    {
        int index = buttons.Count;
        buttons.Add(button);
        Shown = buttons.Count;
        button.LayoutClicked = () =>
        {
            if (Refused != null)
            {
                Refused();
            }
            else
            {
                Chosen = index;
            }
        };
    }

    protected override void OnCreated()
    {
        slid = chosen;
        ShareSize();
        Colour();
    }

    // The longest entry sets the size of all, so that none is smaller than its neighbours.
    private void ShareSize()
    {
        Label[] labels = [.. buttons.Select(static button => button.Node.Get<Label>())];
        float widest = labels.Select(label => new Label(label.Text, label.Style with { Weight = Weight.ExtraBold }).OneLineWidth(Host.Pictures.Fonts)).DefaultIfEmpty().Max();
        float share = Math.Clamp((Width - 16) / widest, 0.8f, 1);
        Array.ForEach(labels, label => label.FontSize *= share);
    }

    private void Colour()
    {
        for (int i = 0; i < buttons.Count; i++)
        {
            Label label = buttons[i].Node.Get<Label>();
            bool open = i == chosen;
            label.Style = new(Sizes is { } sizes ? open ? sizes.Open : sizes.Other : label.FontSize, open ? Weight.ExtraBold : Weight.Bold, open ? Palette.Brown : Palette.Soft);
        }
    }

    /// <summary>An entry that leads nowhere at present stands pale.</summary>
    public void SetUsable(int index, bool usable) => buttons[index].Usable = usable;

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (chosen < 0 || chosen >= Shown)
        {
            return;
        }

        SKRect at = new(4 + slid * Width, 4, 4 + (slid + 1) * Width, box.Height - 4);
        raster = painter.Pictures.Get(raster, face, at.Width, at.Height, painter.Scale);
        painter.Draw(raster, at, alpha);
    }
}

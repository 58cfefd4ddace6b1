using SkiaSharp;

namespace Korval.Look;

/// <summary>The lacquer box in its gold frame.</summary>
public sealed record Panel : Drawing
{
    public override float Margin => 80;

    public override float PlainFrom(float height) => 28 + 3 * 20; // as far as the shadow of its corner reaches

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Shadow(box, 28, 18, 20, 0.6f);
        canvas.Round(box, 28, Palette.LeafFrame);
        canvas.Round(box.Inset(4), 24, Palette.Panel);
        canvas.RoundLine(box.Inset(5.5f), 22.5f, SKColor.Parse("#0A0E2E"), 3, 0.55f);
        using SKPath line = Brushes.Notched(box.Inset(14), 14);
        canvas.Shape(line, Palette.Leaf, 0, height, 1.5f, 0.4f);
    }
}

/// <summary>The red sign with a window's title.</summary>
public sealed record Plaque : Drawing
{
    public override float Margin => 16;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Shadow(box.Inset(4), 12, 5, 4, 0.45f);
        using (SKPath frame = Brushes.Notched(box, 15))
        {
            canvas.Shape(frame, Palette.LeafFrame, 0, height);
        }

        using (SKPath lacquer = Brushes.Notched(box.Inset(4), 13))
        {
            canvas.Shape(lacquer, Palette.Plaque, 4, height - 4);
        }

        using (SKPath line = Brushes.Notched(box.Inset(9), 11))
        {
            canvas.Shape(line, Palette.Leaf, 0, height, 1.5f, 0.55f);
        }

        foreach (float x in (ReadOnlySpan<float>)[31, width - 31])
        {
            using SKPath star = Brushes.Star(x, height / 2, 8, valley: 0.42f);
            canvas.Shape(star, Palette.Gold2, 0, height);
        }
    }
}

/// <summary>A sign that is so much wider than its title, round the same middle.</summary>
public sealed class PlaqueWidth : Component
{
    private string shown = "";

    public float More { get; set; } = 110;
    public float Least { get; set; } = 260;

    protected override void OnCreated() => Fit();

    protected override void OnUpdate(double seconds)
    {
        if (!ReferenceEquals(shown, Node.Get<Label>("title").Text))
        {
            Fit();
        }
    }

    private void Fit()
    {
        Label title = Node.Get<Label>("title");
        shown = title.Text;
        Node.Width = Math.Max(Least, MathF.Ceiling(title.OneLineWidth(Host.Pictures.Fonts)) + More);
    }
}

/// <summary>The board with a screen's title, hanging from the upper edge: wide above, narrower below.</summary>
public sealed record TitleBoard(bool Stars = true) : Drawing
{
    private const float Slant = 22;

    public override float Margin => 16;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        using (SKPath shadow = Shape(width, height + 4, 0))
        {
            canvas.Shadow(shadow, 5, 0.5f);
        }

        using (SKPath frame = Shape(width, height, 0))
        {
            canvas.Shape(frame, "#9A5A1E #E9BC62@55 #FFF0B8", 0, height); // it hangs from the edge: light catches its foot
        }

        using (SKPath lacquer = Shape(width, height, 4))
        {
            canvas.Shape(lacquer, Palette.Plaque, 0, height);
        }

        using (SKPath line = Shape(width, height, 11))
        {
            canvas.Shape(line, Palette.Gold3, 0, height, 1.5f, 0.55f);
        }

        foreach (float x in Stars ? (ReadOnlySpan<float>)[46, width - 46] : [])
        {
            using SKPath star = Brushes.Star(x, height / 2 - 3, 7, valley: 0.36f);
            canvas.Shape(star, Palette.Gold2, 0, height);
        }
    }

    private static SKPath Shape(float width, float height, float inset) => Brushes.Hanging(width, height, inset, Slant, Math.Max(4, 14 - inset));
}

/// <summary>A strip across the screen with its gold edge below (top strip) or above (bottom strip).</summary>
public sealed record Strip(bool AtBottom = false) : Drawing
{
    public override float Margin => 24;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Shadow(box, 0, AtBottom ? -4 : 6, 6, 0.4f);
        canvas.Round(box, 0, Palette.Strip);
        canvas.Round(new(0, 0, width, 1.5f), 0, SKColors.White, 0.16f);
        float edge = AtBottom ? 0 : height - 3;
        canvas.Round(new(0, edge, width, edge + 3), 0, "#FFF0B8 #E9BC62 #9A5A1E");
    }
}

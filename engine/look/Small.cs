using SkiaSharp;

namespace Korval.Engine.Look;

/// <summary>A plain colour over the node's box.</summary>
public sealed class Shade : Component
{
    public Shade() { }

    public Shade(SKColor colour) => Colour = colour;

    public SKColor Colour { get; set; }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        SKPaint paint = painter.Paint;
        paint.Color = Colour.Fade(alpha);
        painter.Canvas.DrawRect(box, paint);
    }
}

/// <summary>A text that can be pressed: underlined under the mouse and with the keyboard's focus.</summary>
internal sealed class TextButtonLook : ControlLook
{
    private ControlState state;

    protected internal override void OnState(ControlState now, bool atOnce)
    {
        state = now;
        Node.Get<Label>().Muted = now is ControlState.Disabled or ControlState.Waiting ? Palette.Placeholder : null;
    }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        Label label = Node.Get<Label>();
        if (state is ControlState.Hover or ControlState.Pressed || Node.Get<Control>() is { IsFocused: true } && Host.Input.FocusVisible)
        {
            SKPaint paint = painter.Paint;
            paint.Color = label.Style.Fill.First.Fade(alpha);
            painter.Canvas.DrawRect(0, box.MidY + 0.36f * label.Style.Size + 3, box.Width, 2, paint);
        }
    }
}

/// <summary>A badge as wide as its text; none for zero.</summary>
public sealed class Badge : Component
{
    private Label Label => Node.Get<Label>("label");

    public string Text
    {
        get => Label.Text;
        set
        {
            Label.Text = value;
            Fit();
        }
    }

    protected override void OnStart() => Fit();

    private void Fit()
    {
        Label label = Label;
        Node.Alpha = label.Text is "" or "0" ? 0 : 1;
        using TextLayout layout = TextLayout.Make(Host.Pictures.Fonts, label.Text, tags: false, label.Style, 0, wrap: false);
        Node.Width = Math.Max(28, layout.Width + 16);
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
        using TextLayout layout = TextLayout.Make(Host.Pictures.Fonts, title.Text, title.Tags, title.Style, title.Maximum, wrap: false);
        Node.Width = Math.Max(Least, MathF.Ceiling(layout.Width) + More);
    }
}

public static class Parts
{
    /// <summary>Keeps a component for the behaviour, in the middle of a nested look.</summary>
    public static T Out<T>(this T component, out T field) where T : Component => field = component;
}

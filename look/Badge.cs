using SkiaSharp;

namespace Korval.Look;

/// <summary>A badge as wide as its text. It is invisible if the text is empty or "0".</summary>
public sealed class Badge : Component
{
    private Label Label => Node.Get<Label>("label");

    public string Text
    {
        get => Label.Text;
        set
        {
            Label.Text = value;
            FitToText();
        }
    }

    protected override void OnStart() => FitToText();

    private void FitToText()
    {
        Label label = Label;
        Node.Transparency = label.Text is "" or "0" ? 1 : 0;
        Node.Width = Math.Max(28, label.GetSingleLineWidth(Host.Pictures.Fonts) + 16);
    }
}

/// <summary>The red background of a badge.</summary>
public sealed record BadgeShape : Drawing
{
    public override float Margin => 14;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        canvas.DrawShadow(box, height / 2, 4, 4, 0.45f);
        canvas.FillRoundRect(box, height / 2, "#FF7A5C #E23A2E #A3131F");
        canvas.StrokeRoundRect(box, height / 2, SKColors.White, 2.5f);
    }
}

using SkiaSharp;

namespace Korval.CardTable;

public enum TagColour { Gold, Jade, Red, Soft, Cream }

/// <summary>A dark capsule with a short text about a player or their cards. It is as wide as the text.</summary>
public sealed class TextTag : Component
{
    private static readonly SKColor backgroundColour = SKColor.Parse("#EB0A0E2E");
    private readonly DrawingView background = new();
    private TagContent content;
    private bool isShown;
    private double shownTime;

    public float TextSize { get; init; } = 19;

    /// <summary>The minimum width of the tag. A longer text makes it wider.</summary>
    private float MinWidth { get; init; }

    /// <summary>Whether the tag is visible and not already fading out.</summary>
    public bool IsShown => isShown && Node.Active;

    public string Text => IsShown ? Node.Get<Label>("title").Text : "";

    /// <summary>Makes a tag, given its centre on the canvas.</summary>
    public static Node MakeNode(string name, float x, float y, float height, float textSize, float minWidth) =>
        new Node(name, Box.OnCanvas(x - minWidth / 2, y - height / 2, minWidth, height),
            new TextTag { TextSize = textSize, MinWidth = minWidth },
            new Node("title", Box.FillParent, new Label("", TextStyles.Name))).Hidden();

    /// <summary>The content of a tag. When a player changes seats, it is moved to the tag at the new seat.</summary>
    /// <param name="HideTime">When the tag disappears; 0 if it stays.</param>
    public readonly record struct TagContent(string Text, TagColour Colour, double HideTime);

    /// <summary>The current content; empty if the tag is hidden. <see cref="Restore"/> can show it again.</summary>
    public TagContent CurrentContent => IsShown ? content : default;

    public void Restore(TagContent savedContent)
    {
        if (savedContent.Text?.Length > 0)
        {
            Show(savedContent.Text, savedContent.Colour, savedContent.HideTime > 0 ? Math.Max(0.01, savedContent.HideTime - Host.Now) : 0);
        }
    }

    protected override void OnCreated() => Node.Add(background);

    /// <param name="showSeconds">How long the tag is visible; 0 if it stays.</param>
    public void Show(string text, TagColour colour, double showSeconds = 0)
    {
        (SKColor textColour, SKColor lineColour) = colour switch
        {
            TagColour.Gold => (Palette.Gold2, Palette.Gold2),
            TagColour.Jade => (SKColor.Parse("#8FF0C8"), SKColor.Parse("#2CC48F")),
            TagColour.Red => (SKColor.Parse("#FF9C86"), Palette.Red1),
            TagColour.Soft => (SKColor.Parse("#D5DDF8"), SKColor.Parse("#7F93E0")),
            _ => (Palette.Cream, Palette.GoldLeaf),
        };
        content = new(text, colour, showSeconds > 0 ? Host.Now + showSeconds : 0);
        Label label = Node.Get<Label>("title");
        label.Text = text;
        label.Style = new(TextSize, FontWeight.ExtraBold, textColour);
        label.MaxWidth = 300;
        Node.Width = Math.Max(MinWidth, label.PreferredWidth + 34);
        background.Drawing = new Surface(backgroundColour, 999) { Line = lineColour, Shadow = (4, 4, 0.45f) };
        isShown = true;
        shownTime = Host.Now;
        Node.ShowImmediately();
        Node.Scale = new(0.5f);
        Node.ScaleTo(1, 0.22).With(Ease.BackOut);
        Node.StopTweens("stay");
        Node.StopTweens("zoom");
        Node.Zoom = 1;
        if (showSeconds > 0)
        {
            Node.Animate("stay", 0, 1, showSeconds, static _ => { }).Then(() => Hide());
        }
    }

    /// <summary>Makes the tag grow and shrink for some seconds, to emphasise a result.</summary>
    public void Pulse() => Node.ZoomTo(1.2f, 0.5).With(Ease.QuadInOut, loops: 10, backAndForth: true);

    /// <param name="minShownSeconds">The minimum time for which the player can read the text, counted from when it appeared.</param>
    public void Hide(double minShownSeconds = 0)
    {
        if (isShown)
        {
            isShown = false;
            Node.FadeFromTable().With(delay: Math.Max(0, shownTime + minShownSeconds - Host.Now));
        }
    }
}

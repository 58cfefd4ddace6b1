using SkiaSharp;

namespace Korval.CardTable;

public enum TagColour { Gold, Jade, Red, Soft, Cream }

/// <summary>A dark capsule with a word about a player or his cards, as wide as the word. It pops in from half its size.</summary>
public sealed class Tag : Component
{
    private static readonly SKColor ground = SKColor.Parse("#EB0A0E2E");
    private readonly Skin skin = new();
    private Word said;
    private bool shown;

    public float TextSize { get; init; } = 19;

    /// <summary>Short words get this width.</summary>
    public float LeastWidth { get; init; }

    /// <summary>It is there to be read, and not only fading away.</summary>
    public bool IsShown => shown && Node.Active;

    public string Text => IsShown ? Node.Get<Label>("title").Text : "";

    /// <summary>Round a middle on the canvas.</summary>
    public static Node Make(string name, float x, float y, float height, float text, float leastWidth) =>
        new Node(name, Box.On(x - leastWidth / 2, y - height / 2, leastWidth, height), new Tag { TextSize = text, LeastWidth = leastWidth }, new Node("title", Box.All, new Label("", Texts.Name))).Hidden();

    /// <summary>Something that is said at a seat.</summary>
    /// <param name="Until">It goes by itself then; 0 stays.</param>
    public readonly record struct Word(string Text, TagColour Colour, double Until);

    /// <summary>What it says now, so that it can follow the one about whom it is.</summary>
    public Word Said => IsShown ? said : default;

    public void Repeat(Word word)
    {
        if (word.Text?.Length > 0)
        {
            Show(word.Text, word.Colour, word.Until > 0 ? Math.Max(0.01, word.Until - Host.Now) : 0);
        }
    }

    protected override void OnCreated() => Node.Add(skin);

    /// <param name="stays">Goes by itself after so many seconds; 0 stays.</param>
    public void Show(string text, TagColour colour, double stays = 0)
    {
        (SKColor word, SKColor line) = colour switch
        {
            TagColour.Gold => (Palette.Gold2, Palette.Gold2),
            TagColour.Jade => (SKColor.Parse("#8FF0C8"), SKColor.Parse("#2CC48F")),
            TagColour.Red => (SKColor.Parse("#FF9C86"), Palette.Red1),
            TagColour.Soft => (SKColor.Parse("#D5DDF8"), SKColor.Parse("#7F93E0")),
            _ => (Palette.Cream, Palette.Leaf),
        };
        said = new(text, colour, stays > 0 ? Host.Now + stays : 0);
        Label label = Node.Get<Label>("title");
        (label.Text, label.Style, label.Maximum) = (text, new(TextSize, Weight.ExtraBold, word), 300);
        Node.Width = Math.Max(LeastWidth, label.PreferredWidth + 34);
        skin.Drawing = new Surface(ground, 999) { Line = line, Shadow = (4, 4, 0.45f) };
        shown = true;
        Node.Appear();
        Node.Scale = new(0.5f);
        Node.ScaleTo(1, 0.22).With(Ease.BackOut);
        Node.StopTweens("stay");
        Node.StopTweens("zoom");
        Node.Zoom = 1;
        if (stays > 0)
        {
            Node.Animate("stay", 0, 1, stays, static _ => { }).Then(Hide);
        }
    }

    /// <summary>The result: it beats for as long as that is read.</summary>
    public void Beat() => Node.ZoomTo(1.2f, 0.5).With(Ease.QuadInOut, loops: 10, backAndForth: true);

    public void Hide()
    {
        if (shown)
        {
            shown = false;
            Node.FadeFromTable();
        }
    }
}

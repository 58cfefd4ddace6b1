namespace Korval.Look;

/// <summary>
/// Types a text into the label of its node, character by character. A random character flickers after the typed part. The label
/// always has the size of the whole text.
/// </summary>
public sealed class TypewriterEffect : Component
{
    private const double FlickerSeconds = 0.1;
    private Label label = null!;
    private int typedCount;
    private char flickeringCharacter;
    private double lastCharacterTime, lastFlickerTime;

    /// <summary>The whole text, including the part that has not been typed yet.</summary>
    public string Text { get; private set; } = "";

    /// <summary>Whether the effect is typing now. Setting this to false pauses it.</summary>
    public bool On { get; set; }

    public double SecondsPerCharacter { get; init; } = 0.03;

    /// <summary>Duration for the whole text. If set, <see cref="SecondsPerCharacter"/> is ignored.</summary>
    public double? TotalSeconds { get; set; }

    protected override void OnCreated()
    {
        label = Node.Get<Label>();
        label.Align = Align.Left;
    }

    public void TypeText(string text)
    {
        Text = text;
        label.AutoSize = true;
        label.MaxWidth = 0;
        label.Text = text;
        label.AutoSize = false; // keeps the size of the whole text while only a part is visible
        label.MaxWidth = Node.Width + label.FontSize; // the flickering character can be wider than the character that replaces it
        Restart();
    }

    public void Restart()
    {
        typedCount = 0;
        On = true;
        label.Text = "";
    }

    /// <summary>Shows the whole text immediately.</summary>
    public void Skip()
    {
        On = false;
        label.Text = Text;
    }

    protected override void OnUpdate(double seconds)
    {
        if (!On)
        {
            return;
        }

        if (typedCount >= Text.Length)
        {
            Skip();
            return;
        }

        if (Host.Now >= lastFlickerTime + FlickerSeconds)
        {
            flickeringCharacter = (char)Host.Random.Next(')', '~' + 1);
            lastFlickerTime = Host.Now;
        }

        label.Text = Text[..typedCount] + Markup.Escape($"{flickeringCharacter}");
        if (Host.Now >= lastCharacterTime + (TotalSeconds / Text.Length ?? SecondsPerCharacter))
        {
            lastCharacterTime = Host.Now;
            do
            {
                typedCount++;
            }
            while (typedCount + 1 < Text.Length && Text[typedCount] == ' ');
        }
    }
}

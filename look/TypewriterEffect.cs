namespace Korval.Look;

/// <summary>Types a text into the label beside it, letter by letter, with a flickering one ahead. The label keeps the room of the whole text.</summary>
public sealed class TypewriterEffect : Component
{
    private const double FlickerSeconds = 0.1;
    private Label label = null!;
    private int typedCount;
    private char flickeringCharacter;
    private double lastCharacterTime, lastFlickerTime;

    /// <summary>The whole text.</summary>
    public string Text { get; private set; } = "";

    /// <summary>It is being typed; switched off it stops where it is.</summary>
    public bool On { get; set; }

    /// <summary>From a letter to the next.</summary>
    public double SecondsPerCharacter { get; set; } = 0.03;

    /// <summary>The whole text takes so long in place of a time for each letter.</summary>
    public double? TotalSeconds { get; set; }

    protected override void OnCreated()
    {
        label = Node.Get<Label>();
        label.Align = Align.Left;
    }

    /// <summary>Types a text from its first letter on.</summary>
    public void Type(string text)
    {
        Text = text;
        (label.AutoSize, label.MaxWidth, label.Text) = (true, 0, text);
        label.AutoSize = false; // from now on the room stays
        label.MaxWidth = Node.Width + label.FontSize; // the letter ahead can be wider than the one that it stands for
        Restart();
    }

    public void Restart()
    {
        (typedCount, On) = (0, true);
        label.Text = "";
    }

    /// <summary>The whole text at once.</summary>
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
            (flickeringCharacter, lastFlickerTime) = ((char)Host.Random.Next(')', '~' + 1), Host.Now);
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

namespace Korval.Look;

/// <summary>Types a text into the label beside it, letter by letter, with a flickering one ahead. The label keeps the room of the whole text.</summary>
public sealed class TypeOut : Component
{
    private const double Flickers = 0.1;
    private Label label = null!;
    private int typed;
    private char ahead;
    private double letterCame, flickered;

    /// <summary>The whole text.</summary>
    public string Text { get; private set; } = "";

    /// <summary>It is being typed; switched off it stops where it is.</summary>
    public bool On { get; set; }

    /// <summary>From a letter to the next.</summary>
    public double LetterTime { get; set; } = 0.03;

    /// <summary>The whole text takes so long in place of a time for each letter.</summary>
    public double? Seconds { get; set; }

    protected override void OnCreated()
    {
        label = Node.Get<Label>();
        label.Align = Align.Left;
    }

    /// <summary>Types a text from its first letter on.</summary>
    public void Type(string text)
    {
        Text = text;
        (label.Fit, label.Maximum, label.Text) = (true, 0, text);
        label.Fit = false; // from now on the room stays
        label.Maximum = Node.Width + label.FontSize; // the letter ahead can be wider than the one that it stands for
        Again();
    }

    public void Again()
    {
        (typed, On) = (0, true);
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

        if (typed >= Text.Length)
        {
            Skip();
            return;
        }

        if (Host.Now >= flickered + Flickers)
        {
            (ahead, flickered) = ((char)Host.Random.Next(')', '~' + 1), Host.Now);
        }

        label.Text = Text[..typed] + Markup.Literal($"{ahead}");
        if (Host.Now >= letterCame + (Seconds / Text.Length ?? LetterTime))
        {
            letterCame = Host.Now;
            do
            {
                typed++;
            }
            while (typed + 1 < Text.Length && Text[typed] == ' ');
        }
    }
}

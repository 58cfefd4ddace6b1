using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>The ribbon with the name of the winning hand.</summary>
public sealed class HandNameRibbon : Component
{
    /// <summary>After this time, players have been able to read the name of the hand.</summary>
    public const double ReadableAfterSeconds = NameDelaySeconds + 0.5;

    private const double CardIntervalSeconds = 0.25, NameDelaySeconds = 1.2;
    private Routine? showRoutine;
    private Node ribbon = null!;
    private Label title = null!;

    public static Node MakeNode(string name, Box box, float textSize)
    {
        HandNameRibbon component = new();
        return new Node(name, box, component,
            Ui.Picture("ribbon", FillParent, "effects/ribbon").AssignTo(out component.ribbon),
            Ui.Text("title", TextPosition.Centre(box.Width / 2, 0.44f * box.Height + 0.36f * textSize, 0.58f * box.Width).InParent, "",
                TextStyles.WindowTitle.WithSize(textSize)).AssignTo(out component.title))
            .Hidden();
    }

    protected override void OnCreated() => Host.Pictures.Preload(ribbon);

    /// <summary>Highlights the winning cards one after the other, then shows the name of the hand.</summary>
    /// <param name="name">The name of the hand; empty to show none.</param>
    /// <param name="rows">The rows that contain these cards, in the order in which they light up.</param>
    public void ShowHand(string name, IReadOnlyCollection<int> bestCards, ReadOnlySpan<CardRow> rows, float volume)
    {
        int litCount = 0;
        foreach (CardRow row in rows)
        {
            row.Highlight(bestCards, litCount * CardIntervalSeconds, CardIntervalSeconds);
            litCount += row.Codes.Count(bestCards.Contains);
        }

        showRoutine?.Stop();
        showRoutine = UntilDestroyed.Run(PlaySoundsAndShowName(name, litCount, volume));
    }

    private IEnumerator<Wait> PlaySoundsAndShowName(string name, int cardCount, float volume)
    {
        for (int i = 1; i <= Math.Min(5, cardCount); i++)
        {
            PlaySound("win_line_" + i, gain: volume);
            yield return CardIntervalSeconds;
        }

        yield return Math.Max(0, NameDelaySeconds - cardCount * CardIntervalSeconds);
        if (name.Length > 0)
        {
            Drop(name);
        }
    }

    // The ribbon starts larger and shrinks, as if it dropped onto the table.
    private void Drop(string handName)
    {
        title.Text = handName;
        Node.Active = true;
        Node.Scale = new(1.6f);
        Node.Alpha = 0;
        Node.ScaleTo(1, 0.3).With(Ease.BackOut);
        Node.FadeTo(1, 0.12);
    }

    public void Hide()
    {
        showRoutine?.Stop();
        Node.FadeFromTable();
    }
}

using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>
/// Emphasises the hand that wins: the table gets dark around it, its cards light up one after the other, and a ribbon shows its name.
/// </summary>
public sealed class Showdown : Component
{
    /// <summary>After this time, players have been able to read the name of the hand.</summary>
    public const double ReadableAfterSeconds = NameDelaySeconds + 0.5;

    private const double CardIntervalSeconds = 0.25, NameDelaySeconds = 1.2;
    private Spotlight spotlight = null!;
    private Node rays = null!, ribbon = null!;
    private Label title = null!;
    private Routine? showRoutine;

    /// <summary>Makes the spotlight and the rays, which are behind all cards.</summary>
    public Node[] MakeLights() =>
    [
        Spotlight.MakeNode().AssignTo(out spotlight),
        new Node("felt rays", AroundPointOnCanvas(853, 590, 470), LightRays.CreateGolden()).WithAlpha(0).AssignTo(out rays),
    ];

    public Node MakeRibbon(Box box, float textSize) => new Node("best hand", box, this,
        Ui.Picture("ribbon", FillParent, "effects/ribbon").AssignTo(out ribbon),
        Ui.Text("title", TextPosition.Centre(box.Width / 2, 0.44f * box.Height + 0.36f * textSize, 0.58f * box.Width).InParent, "",
            TextStyles.WindowTitle.WithSize(textSize)).AssignTo(out title))
        .Hidden();

    protected override void OnCreated() => Host.Pictures.Preload(ribbon);

    /// <summary>Darkens the table except for a circle. See <see cref="Spotlight.Show"/>.</summary>
    public void ShowSpotlight(float x, float y, float clearRadius, float darkRadius, float darkness) =>
        spotlight.Show(x, y, clearRadius, darkRadius, darkness);

    public void HideSpotlight() => spotlight.Hide();

    /// <summary>Shows turning rays in the centre of the table.</summary>
    public void ShowRays(float alpha)
    {
        rays.FadeTo(alpha, 0.4);
        rays.RotateBy(-360, 60).With(Ease.Linear);
    }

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
            DropRibbon(name);
        }
    }

    // The ribbon starts larger and shrinks, as if it dropped onto the table.
    private void DropRibbon(string handName)
    {
        title.Text = handName;
        Node.Active = true;
        Node.Scale = new(1.6f);
        Node.Alpha = 0;
        Node.ScaleTo(1, 0.3).With(Ease.BackOut);
        Node.FadeTo(1, 0.12);
    }

    /// <summary>Makes the ribbon smaller, so that it does not cover the Gold that flies to the winners.</summary>
    public void ShrinkRibbon() => Node.ScaleTo(0.59f, 0.25);

    public void Hide()
    {
        spotlight.Hide();
        rays.FadeTo(0, AnimationSeconds.ClearTable);
        showRoutine?.Stop();
        Node.FadeFromTable();
    }
}

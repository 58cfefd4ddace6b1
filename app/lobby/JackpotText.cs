using System.Numerics;

namespace Korval.Lobby;

/// <summary>
/// Shows a jackpot. When the jackpot rises, the label grows, counts up to the new amount and shrinks again. The start is delayed by
/// a random time, so that the labels do not all count at once.
/// </summary>
internal sealed class JackpotText : Component
{
    // The label's scale while it counts up.
    private const float CountUpScale = 1.2f;

    private const double CountUpSeconds = 0.5, GrowSeconds = 0.12, ShrinkSeconds = 0.16;

    private long shownAmount;
    private long targetAmount;
    private Routine? countUpRoutine;

    public long Amount => targetAmount;

    /// <summary>Creates a red capsule that shows the amount of a jackpot.</summary>
    public static Node MakeCapsule(Box box, float fontSize)
    {
        Surface background = new(Palette.JackpotBackground, 99)
        {
            Line = "#FFF0B8 #FFC63D@45 #E8901A",
            LineWidth = 2.5f,
            Shadow = (3, 3, 0.45f),
        };
        float maxTextWidth = (box.Width - 16) / CountUpScale;
        TextPosition textPosition = TextPosition.Centre(box.Width / 2, box.Height / 2 + 0.36f * fontSize, maxTextWidth).InParent;
        TextStyle textStyle = new(fontSize, FontWeight.ExtraBold, Palette.GoldText);
        return Ui.Surface("jackpot", box, background, Ui.Text("amount", textPosition, "0", textStyle).With(new JackpotText()));
    }

    /// <summary>Shows an amount immediately, without counting.</summary>
    public void ShowImmediately(long amount)
    {
        targetAmount = amount;
        countUpRoutine?.Stop();
        Node.StopTweens(); // a running count would overwrite the new amount
        Node.Scale = Vector2.One;
        UpdateText(amount);
    }

    /// <summary>Counts up to a higher amount. Shows the first amount and lower ones immediately.</summary>
    /// <param name="startsSoon">If true, the count starts after at most one second, otherwise after at most three.</param>
    public void Show(long amount, bool startsSoon = false)
    {
        if (amount <= shownAmount || shownAmount == 0 || !IsActive)
        {
            ShowImmediately(amount);
            return;
        }

        // If the label is already counting, it counts to this amount afterwards.
        targetAmount = amount;
        if (countUpRoutine is not { Done: false })
        {
            countUpRoutine = UntilDisabled.Run(CountUpToTarget(startsSoon));
        }
    }

    private IEnumerator<Wait> CountUpToTarget(bool startsSoon)
    {
        while (shownAmount != targetAmount)
        {
            yield return startsSoon ? 0.5 + 0.5 * Host.Random.NextDouble() : 3 * Host.Random.NextDouble();
            (long from, long to) = (shownAmount, targetAmount);
            Node.ScaleTo(CountUpScale, GrowSeconds);
            double difference = (double)to - from;
            yield return Node.Animate(
                "climb", 0, 1, CountUpSeconds, progress => UpdateText(progress >= 1 ? to : from + (long)(difference * progress)))
                .With(Ease.Linear);
            Node.ScaleTo(1, ShrinkSeconds);
        }
    }

    protected override void OnDisable()
    {
        if (countUpRoutine is { Done: false })
        {
            ShowImmediately(targetAmount);
        }
    }

    private void UpdateText(long amount)
    {
        shownAmount = amount;
        Node.Get<Label>().Text = amount > 0 ? AppUtil.FormatGrouped(amount, plainBelowTen: false) : "0";
    }
}

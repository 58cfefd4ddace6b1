using System.Numerics;

namespace Korval.Lobby;

/// <summary>
/// Shows a jackpot. When the jackpot rises, the label grows, counts up to the new amount and shrinks again. The start is delayed by
/// a random time, so that the labels do not all count at once.
/// </summary>
internal sealed class JackpotText : Component
{
    /// <summary>The label's scale while it counts up.</summary>
    public const float CountUpScale = 1.2f;

    private const double CountUpSeconds = 0.5, GrowSeconds = 0.12, ShrinkSeconds = 0.16;

    private long shownAmount;
    private long targetAmount;
    private Routine? countUpRoutine;

    public long Amount => targetAmount;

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

namespace Korval.Reels;

/// <summary>A win amount that counts up from 0. The player can press a button to see the final amount early.</summary>
public sealed class SkippableCountUp(Host host)
{
    /// <summary>
    /// The final amount counts as shown after this time, even if nobody has called <see cref="Run"/>: a celebration without a count-up
    /// must not block the player.
    /// </summary>
    private const double MaxSeconds = 10;

    private bool isSkipped;
    private double endTime = host.Now + MaxSeconds;

    /// <summary>Called when the final amount is visible.</summary>
    public Action? Ended { get; init; }

    /// <summary>Whether the final amount has been visible for a number of seconds.</summary>
    public bool HasShownFinalAmountFor(double seconds) => host.Now >= endTime + seconds;

    public void Skip() => isSkipped = true;

    /// <summary>Counts up in the given label. These steps are part of the routine that shows the label.</summary>
    public IEnumerable<Wait> Run(CountUp label, long amount, double seconds)
    {
        label.Show(amount);
        double plannedEndTime = host.Now + seconds;
        yield return Wait.Until(() => isSkipped || host.Now >= plannedEndTime);
        if (isSkipped)
        {
            label.Show(amount, immediately: true);
        }

        endTime = host.Now;
        Ended?.Invoke();
    }
}

using System.Numerics;

namespace Korval.Lobby;

/// <summary>
/// A jackpot that climbs: after a moment that differs from label to label it grows a little, runs to the newest amount
/// and shrinks back.
/// </summary>
internal sealed class JackpotText : Component
{
    /// <summary>How much larger it is while it climbs.</summary>
    public const float ClimbScale = 1.2f;

    private const double ClimbSeconds = 0.5, GrowSeconds = 0.12, ShrinkSeconds = 0.16;

    private long shownAmount;
    private long targetAmount;
    private Routine? climbRoutine;

    public long Amount => targetAmount;

    /// <summary>Writes an amount at once.</summary>
    public void Set(long amount)
    {
        targetAmount = amount;
        climbRoutine?.Stop();
        Node.StopTweens(); // a climb on its way would write its own end
        Node.Scale = Vector2.One;
        ShowAmount(amount);
    }

    /// <summary>Climbs to a higher amount; a lower one, and the first, are written at once.</summary>
    /// <param name="startsSoon">Waits a second at most, not three.</param>
    public void Show(long amount, bool startsSoon = false)
    {
        if (amount <= shownAmount || shownAmount == 0 || !IsActive)
        {
            Set(amount);
            return;
        }

        // What arrives while it waits or climbs is reached in the same climb or in the next.
        targetAmount = amount;
        if (climbRoutine is not { Done: false })
        {
            climbRoutine = UntilDisabled.Run(Climb(startsSoon));
        }
    }

    private IEnumerator<Wait> Climb(bool startsSoon)
    {
        while (shownAmount != targetAmount)
        {
            yield return startsSoon ? 0.5 + 0.5 * Host.Random.NextDouble() : 3 * Host.Random.NextDouble();
            (long from, long to) = (shownAmount, targetAmount);
            Node.ScaleTo(ClimbScale, GrowSeconds);
            double difference = (double)to - from;
            yield return Node.Animate("climb", 0, 1, ClimbSeconds, progress => ShowAmount(progress >= 1 ? to : from + (long)(difference * progress))).With(Ease.Linear);
            Node.ScaleTo(1, ShrinkSeconds);
        }
    }

    protected override void OnDisable()
    {
        if (climbRoutine is { Done: false })
        {
            Set(targetAmount);
        }
    }

    private void ShowAmount(long amount)
    {
        shownAmount = amount;
        Node.Get<Label>().Text = amount > 0 ? AppUtil.FormatGrouped(amount, plainBelowTen: false) : "0";
    }
}

using System.Numerics;

namespace Korval.Lobby;

/// <summary>
/// A jackpot that climbs: after a moment that differs from label to label it grows a little, runs to the newest amount
/// and shrinks back.
/// </summary>
internal sealed class JackpotText : Component
{
    /// <summary>How much larger it is while it climbs.</summary>
    public const float Grows = 1.2f;

    private const double ClimbSeconds = 0.5, EasesIn = 0.12, EasesOut = 0.16;

    private long shown;
    private long wanted;
    private Routine? climb;

    public long Amount => wanted;

    /// <summary>Writes an amount at once.</summary>
    public void Set(long amount)
    {
        wanted = amount;
        climb?.Stop();
        Node.StopTweens(); // a climb on its way would write its own end
        Node.Scale = Vector2.One;
        Write(amount);
    }

    /// <summary>Climbs to a higher amount; a lower one, and the first, are written at once.</summary>
    /// <param name="soon">Waits a second at most, not three.</param>
    public void Show(long amount, bool soon = false)
    {
        if (amount <= shown || shown == 0 || !IsOn)
        {
            Set(amount);
            return;
        }

        // What arrives while it waits or climbs is reached in the same climb or in the next.
        wanted = amount;
        if (climb is not { Done: false })
        {
            climb = UntilDisabled.Run(Climb(soon));
        }
    }

    private IEnumerator<Wait> Climb(bool soon)
    {
        while (shown != wanted)
        {
            yield return soon ? 0.5 + 0.5 * Host.Random.NextDouble() : 3 * Host.Random.NextDouble();
            (long from, long to) = (shown, wanted);
            Node.ScaleTo(Grows, EasesIn);
            double way = (double)to - from;
            yield return Node.Animate("climb", 0, 1, ClimbSeconds, share => Write(share >= 1 ? to : from + (long)(way * share))).With(Ease.Linear);
            Node.ScaleTo(1, EasesOut);
        }
    }

    protected override void OnDisable()
    {
        if (climb is { Done: false })
        {
            Set(wanted);
        }
    }

    private void Write(long amount)
    {
        shown = amount;
        Node.Get<Label>().Text = amount > 0 ? AppUtil.FormatGrouped(amount, plainBelowTen: false) : "0";
    }
}

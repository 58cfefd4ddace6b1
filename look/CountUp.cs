using System.Globalization;

namespace Korval.Look;

/// <summary>An amount that runs to its new value and ends on it exactly.</summary>
public sealed class CountUp : Component
{
    private const double ShrinkSeconds = 0.2;
    private long amount;
    private long shownAmount;
    private bool isBlank;

    /// <summary>How an amount is written; without it 1,234,567.</summary>
    public Func<long, string>? Format { get; set; }
    public double Seconds { get; set; } = AnimationSeconds.CountUp;

    /// <summary>The label grows to so many times its size while it runs.</summary>
    public float ZoomFactor { get; set; } = 1;

    /// <summary>The amount that it shows or runs to.</summary>
    public long Amount => amount;

    /// <param name="immediately">Without running.</param>
    /// <param name="delay">It sets out so many seconds later.</param>
    public void Show(long value, bool immediately = false, double delay = 0)
    {
        immediately |= isBlank;
        isBlank = false;
        if (value == amount && shownAmount == amount && !immediately)
        {
            SetShownAmount(value);
            return;
        }

        long from = shownAmount;
        amount = value;
        if (immediately || !IsActive || Seconds <= 0)
        {
            Node.StopTweens("count");
            if (ZoomFactor != 1)
            {
                Node.StopTweens("zoom");
                Node.Zoom = 1;
            }

            SetShownAmount(value);
            return;
        }

        double way = (double)value - from;
        Node.Animate("count", 0, 1, Seconds, t => SetShownAmount(t >= 1 ? value : from + (long)(way * t))).With(delay: Math.Max(0, delay)).Then(Shrink);
        if (ZoomFactor != 1)
        {
            Node.ZoomTo(ZoomFactor, Seconds).With(delay: Math.Max(0, delay));
        }
    }

    /// <summary>Nothing stands there: the amount is not known yet. The next one comes at once.</summary>
    public void Clear()
    {
        Show(0, immediately: true);
        (isBlank, Node.Get<Label>().Text) = (true, "");
    }

    /// <summary>Stays at what it shows just now.</summary>
    public void Stop()
    {
        Node.StopTweens("count");
        Node.StopTweens("zoom");
        amount = shownAmount;
    }

    private void Shrink()
    {
        if (ZoomFactor != 1)
        {
            Node.ZoomTo(1, ShrinkSeconds);
        }
    }

    private void SetShownAmount(long value)
    {
        shownAmount = value;
        Node.Get<Label>().Text = Format?.Invoke(value) ?? value.ToString("N0", CultureInfo.InvariantCulture);
    }
}

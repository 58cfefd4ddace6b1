using System.Globalization;

namespace Korval.Look;

/// <summary>Shows an amount in the label of its node. When the amount changes, the label counts up or down to the new amount.</summary>
public sealed class CountUp : Component
{
    private const double ResetZoomSeconds = 0.2;
    private long amount;
    private long shownAmount;
    private bool isBlank;

    /// <summary>Formats the amount. If null, the format is 1,234,567.</summary>
    public Func<long, string>? FormatAmount { get; set; }
    public double Seconds { get; set; } = AnimationSeconds.CountUp;

    /// <summary>The scale to which the label grows while it counts. 1 means that it keeps its size.</summary>
    public float ZoomFactor { get; init; } = 1;

    /// <summary>The current amount. While the label counts, this is already the final value.</summary>
    public long Amount => amount;

    /// <param name="immediately">Whether the value appears without counting.</param>
    /// <param name="delay">Seconds until the counting starts.</param>
    public void Show(long value, bool immediately = false, double delay = 0)
    {
        immediately |= isBlank;
        isBlank = false;
        if (value == amount && shownAmount == amount && !immediately)
        {
            SetShownAmount(value);
            return;
        }

        long startAmount = shownAmount;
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

        double difference = (double)value - startAmount;
        Node.Animate("count", 0, 1, Seconds, t => SetShownAmount(t >= 1 ? value : startAmount + (long)(difference * t)))
            .With(delay: Math.Max(0, delay))
            .Then(ResetZoom);
        if (ZoomFactor != 1)
        {
            Node.ZoomTo(ZoomFactor, Seconds).With(delay: Math.Max(0, delay));
        }
    }

    /// <summary>Empties the label because the amount is unknown. The next amount then appears without counting.</summary>
    public void Clear()
    {
        Show(0, immediately: true);
        isBlank = true;
        Node.Get<Label>().Text = "";
    }

    /// <summary>Stops counting and keeps the number that is visible now.</summary>
    public void Stop()
    {
        Node.StopTweens("count");
        Node.StopTweens("zoom");
        amount = shownAmount;
    }

    private void ResetZoom()
    {
        if (ZoomFactor != 1)
        {
            Node.ZoomTo(1, ResetZoomSeconds);
        }
    }

    private void SetShownAmount(long value)
    {
        shownAmount = value;
        Node.Get<Label>().Text = FormatAmount?.Invoke(value) ?? value.ToString("N0", CultureInfo.InvariantCulture);
    }
}

using System.Globalization;

namespace Korval.Look;

/// <summary>An amount that runs to its new value and ends on it exactly.</summary>
public sealed class CountUp : Component
{
    private const double Shrinks = 0.2;
    private long amount;
    private long shown;
    private bool isBlank;

    /// <summary>How an amount is written; without it 1,234,567.</summary>
    public Func<long, string>? Format { get; set; }
    public double Seconds { get; set; } = Motion.CountUp;

    /// <summary>The label grows to so many times its size while it runs.</summary>
    public float Growth { get; set; } = 1;

    /// <summary>The amount that it shows or runs to.</summary>
    public long Amount => amount;

    /// <param name="atOnce">Without running.</param>
    /// <param name="delay">It sets out so many seconds later.</param>
    public void Show(long value, bool atOnce = false, double delay = 0)
    {
        atOnce |= isBlank;
        isBlank = false;
        if (value == amount && shown == amount && !atOnce)
        {
            Write(value);
            return;
        }

        long from = shown;
        amount = value;
        if (atOnce || !IsOn || Seconds <= 0)
        {
            Node.StopTweens("count");
            if (Growth != 1)
            {
                Node.StopTweens("zoom");
                Node.Zoom = 1;
            }

            Write(value);
            return;
        }

        double way = (double)value - from;
        Node.Animate("count", 0, 1, Seconds, t => Write(t >= 1 ? value : from + (long)(way * t))).With(delay: Math.Max(0, delay)).Then(Shrink);
        if (Growth != 1)
        {
            Node.ZoomTo(Growth, Seconds).With(delay: Math.Max(0, delay));
        }
    }

    /// <summary>Nothing stands there: the amount is not known yet. The next one comes at once.</summary>
    public void Blank()
    {
        Show(0, atOnce: true);
        (isBlank, Node.Get<Label>().Text) = (true, "");
    }

    /// <summary>Stays at what it shows just now.</summary>
    public void Stop()
    {
        Node.StopTweens("count");
        Node.StopTweens("zoom");
        amount = shown;
    }

    private void Shrink()
    {
        if (Growth != 1)
        {
            Node.ZoomTo(1, Shrinks);
        }
    }

    private void Write(long value)
    {
        shown = value;
        Node.Get<Label>().Text = Format?.Invoke(value) ?? value.ToString("N0", CultureInfo.InvariantCulture);
    }
}

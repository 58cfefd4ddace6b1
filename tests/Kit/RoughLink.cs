using Korval.Net;
using Korval.Practice;

namespace Korval.Kit;

/// <summary>
/// A link over a poor network and to a moody server: a frame is late and holds up those behind it, an answer comes twice,
/// a request is never answered. Which of it happens is asked for each frame.
/// </summary>
/// <param name="inner">The good link.</param>
/// <param name="clock">Measures the delays.</param>
/// <param name="weather">What it does at present.</param>
public sealed class RoughLink(ILink inner, Clock clock, Weather weather) : TappedLink(inner)
{
    private double lastDue;

    protected override void Arrive(byte[] frame)
    {
        int times = weather.Twice() ? 2 : 1;
        double due = Math.Max(lastDue, clock.Now + weather.Delay());
        for (int i = 0; i < times; i++)
        {
            if (due <= clock.Now)
            {
                Deliver(frame);
            }
            else
            {
                lastDue = due;
                clock.After(due - clock.Now, () => Deliver(frame));
            }
        }
    }

    public override void Send(byte[] frame)
    {
        if (!weather.Swallows())
        {
            base.Send(frame);
        }
    }
}

/// <summary>What a <see cref="RoughLink"/> does to its frames; at first nothing.</summary>
public sealed class Weather
{
    /// <summary>Seconds until a frame from the server arrives.</summary>
    public Func<double> Delay { get; set; } = static () => 0;

    /// <summary>A frame from the server arrives once more.</summary>
    public Func<bool> Twice { get; set; } = static () => false;

    /// <summary>A request gets lost where nobody notices.</summary>
    public Func<bool> Swallows { get; set; } = static () => false;

    public void Clear() => (Delay, Twice, Swallows) = (static () => 0, static () => false, static () => false);
}

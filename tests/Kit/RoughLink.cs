using Korval.Net;
using Korval.Practice;

namespace Korval.Kit;

/// <summary>
/// A link over a poor network and to a moody server: a frame is late on its way there or back and holds up those behind
/// it, an answer comes twice, a request is never answered. Which of it happens is asked for each frame.
/// </summary>
/// <param name="inner">The good link.</param>
/// <param name="clock">Measures the delays.</param>
/// <param name="weather">What it does at present.</param>
public sealed class RoughLink(IConnection inner, Clock clock, Weather weather) : TappedLink(inner)
{
    private readonly Way there = new(clock), back = new(clock);

    protected override void Arrive(byte[] frame)
    {
        double delay = weather.Delay();
        for (int i = weather.Twice() ? 2 : 1; i > 0; i--)
        {
            back.Take(delay, () => Deliver(frame));
        }
    }

    public override void Send(byte[] frame)
    {
        if (!weather.Swallows())
        {
            there.Take(weather.DelayThere(), () => base.Send(frame));
        }
    }

    /// <summary>What is on its way when the link ends gets lost.</summary>
    public override void Dispose()
    {
        there.IsOpen = back.IsOpen = false;
        base.Dispose();
    }

    /// <summary>One direction; no frame overtakes another.</summary>
    private sealed class Way(Clock clock)
    {
        private double lastDue;

        public bool IsOpen { get; set; } = true;

        public void Take(double delay, Action arrive)
        {
            double due = Math.Max(lastDue, clock.Now + delay);
            if (due <= clock.Now)
            {
                arrive();
                return;
            }

            lastDue = due;
            clock.After(due - clock.Now, () =>
            {
                if (IsOpen)
                {
                    arrive();
                }
            });
        }
    }
}

/// <summary>What a <see cref="RoughLink"/> does to its frames; at first nothing.</summary>
public sealed class Weather
{
    /// <summary>Seconds until a frame from the server arrives.</summary>
    public Func<double> Delay { get; set; } = static () => 0;

    /// <summary>Seconds until a request is there.</summary>
    public Func<double> DelayThere { get; set; } = static () => 0;

    /// <summary>A frame from the server arrives once more.</summary>
    public Func<bool> Twice { get; set; } = static () => false;

    /// <summary>A request gets lost where nobody notices.</summary>
    public Func<bool> Swallows { get; set; } = static () => false;

    /// <summary>
    /// The server is as far away as the real one: some 300 ms there and back, now and then a second, and on a phone's
    /// network nothing comes for two seconds and then all at once.
    /// </summary>
    public static Weather Far(int seed)
    {
        Random random = new(seed);
        return new() { Delay = Delay, DelayThere = Delay };

        double Delay() => random.Next(200) switch
        {
            0 => 2,
            < 8 => 0.5,
            _ => 0.1 + 0.1 * random.NextDouble(),
        };
    }

    public void Clear() => (Delay, DelayThere, Twice, Swallows) = (static () => 0, static () => 0, static () => false, static () => false);
}

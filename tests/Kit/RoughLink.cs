using Korval.Net;
using Korval.Practice;

namespace Korval.Kit;

/// <summary>
/// A connection over a poor network. A frame can be late, which also delays the frames behind it. Frames from the server can
/// arrive twice, and requests can get lost.
/// </summary>
/// <param name="inner">The connection that transmits the frames.</param>
/// <param name="clock">Measures the delays.</param>
/// <param name="conditions">Decides what happens to each frame.</param>
public sealed class RoughLink(IConnection inner, Clock clock, Weather conditions) : TappedLink(inner)
{
    private readonly DelayedChannel toServer = new(clock), toClient = new(clock);

    protected override void Arrive(byte[] frame)
    {
        double delaySeconds = conditions.Delay();
        for (int i = conditions.ShouldRepeatFrame() ? 2 : 1; i > 0; i--)
        {
            toClient.Transmit(delaySeconds, () => Deliver(frame));
        }
    }

    public override void Send(byte[] frame)
    {
        if (!conditions.ShouldLoseRequest())
        {
            toServer.Transmit(conditions.DelayThere(), () => base.Send(frame));
        }
    }

    /// <summary>Frames that are still on their way when the connection ends are lost.</summary>
    public override void Dispose()
    {
        toServer.IsOpen = toClient.IsOpen = false;
        base.Dispose();
    }

    /// <summary>One direction of the connection. Frames arrive in the order in which they were sent.</summary>
    private sealed class DelayedChannel(Clock clock)
    {
        private double lastArrivalTime;

        public bool IsOpen { get; set; } = true;

        public void Transmit(double delaySeconds, Action onArrived)
        {
            double arrivalTime = Math.Max(lastArrivalTime, clock.Now + delaySeconds);
            if (arrivalTime <= clock.Now)
            {
                onArrived();
                return;
            }

            lastArrivalTime = arrivalTime;
            clock.After(arrivalTime - clock.Now, () =>
            {
                if (IsOpen)
                {
                    onArrived();
                }
            });
        }
    }
}

/// <summary>What a <see cref="RoughLink"/> does to its frames. By default it passes them on immediately and unchanged.</summary>
public sealed class Weather
{
    /// <summary>Returns the delay of the next frame from the server, in seconds.</summary>
    public Func<double> Delay { get; set; } = static () => 0;

    /// <summary>Returns the delay of the next request to the server, in seconds.</summary>
    public Func<double> DelayThere { get; set; } = static () => 0;

    /// <summary>Whether the next frame from the server arrives twice.</summary>
    public Func<bool> ShouldRepeatFrame { get; set; } = static () => false;

    /// <summary>Whether the next request gets lost without an error.</summary>
    public Func<bool> ShouldLoseRequest { get; set; } = static () => false;

    /// <summary>
    /// Returns the delays of the real server: usually about 300 ms for a request and its reply, sometimes a second. Now and
    /// then nothing arrives for two seconds and then everything at once, as in a mobile network.
    /// </summary>
    public static Weather Far(int seed)
    {
        Random random = new(seed);
        return new() { Delay = GetDelaySeconds, DelayThere = GetDelaySeconds };

        double GetDelaySeconds() => random.Next(200) switch
        {
            0 => 2,
            < 8 => 0.5,
            _ => 0.1 + 0.1 * random.NextDouble(),
        };
    }

    public void Reset() => (Delay, DelayThere, ShouldRepeatFrame, ShouldLoseRequest) = (static () => 0, static () => 0, static () => false, static () => false);
}

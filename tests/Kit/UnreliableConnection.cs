using Korval.Net;
using Korval.Practice;

namespace Korval.Kit;

/// <summary>
/// A connection over a poor network. Frames can be late and then also delay the frames behind them. Frames from the server can
/// arrive twice, and requests can get lost.
/// </summary>
/// <param name="inner">The connection that transmits the frames.</param>
/// <param name="clock">Measures the delays.</param>
/// <param name="conditions">Decides what happens to each frame.</param>
public sealed class UnreliableConnection(IConnection inner, Clock clock, NetworkConditions conditions) : ConnectionWrapper(inner)
{
    private readonly DelayedChannel toServer = new(clock), toClient = new(clock);

    protected override void OnFrameReceived(byte[] frame)
    {
        double delaySeconds = conditions.GetReceiveDelaySeconds();
        for (int i = conditions.ShouldRepeatFrame() ? 2 : 1; i > 0; i--)
        {
            toClient.Transmit(delaySeconds, () => DeliverToClient(frame));
        }
    }

    public override void Send(byte[] frame)
    {
        if (!conditions.ShouldLoseRequest())
        {
            toServer.Transmit(conditions.GetSendDelaySeconds(), () => base.Send(frame));
        }
    }

    /// <summary>Closes the connection. Frames that have not arrived yet are lost.</summary>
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

/// <summary>The delays and losses of a <see cref="UnreliableConnection"/>. By default, all frames arrive immediately and unchanged.</summary>
public sealed class NetworkConditions
{
    /// <summary>Returns the delay of the next frame from the server, in seconds.</summary>
    public Func<double> GetReceiveDelaySeconds { get; set; } = static () => 0;

    /// <summary>Returns the delay of the next request to the server, in seconds.</summary>
    public Func<double> GetSendDelaySeconds { get; set; } = static () => 0;

    /// <summary>Whether the next frame from the server arrives twice.</summary>
    public Func<bool> ShouldRepeatFrame { get; set; } = static () => false;

    /// <summary>Whether the next request gets lost. The client is not informed.</summary>
    public Func<bool> ShouldLoseRequest { get; set; } = static () => false;

    /// <summary>
    /// Returns delays like those of the real server. A request and its reply usually take about 300 ms together, sometimes twice as long.
    /// Rarely, nothing arrives for two seconds and then all delayed frames at once, as in a mobile network.
    /// </summary>
    public static NetworkConditions CreateSlow(int seed)
    {
        Random random = new(seed);
        return new() { GetReceiveDelaySeconds = GetDelaySeconds, GetSendDelaySeconds = GetDelaySeconds };

        double GetDelaySeconds() => random.Next(200) switch
        {
            0 => 2,
            < 8 => 0.5,
            _ => 0.1 + 0.1 * random.NextDouble(),
        };
    }

    public void Reset() => (GetReceiveDelaySeconds, GetSendDelaySeconds, ShouldRepeatFrame, ShouldLoseRequest) = (static () => 0, static () => 0, static () => false, static () => false);
}

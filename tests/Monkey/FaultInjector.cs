using Korval.Kit;
using Korval.Net;

namespace Korval.Monkey;

/// <summary>Simulates a poor network and an unreliable server: requests are refused, connections get lost, and frames are cut off or altered.</summary>
internal sealed class FaultInjector
{
    private const double RefusalProbability = 0.03, CorruptionProbability = 0.02, SecondsBetweenDisconnects = 120, SecondsBetweenOutages = 5, OutageSeconds = 15;
    private readonly Random random;
    private readonly TestClient client;
    private readonly NetworkConditions networkConditions = new();
    private double secondsSinceDisconnect, outageEndTime, invalidFramesEndTime;
    private string unavailableCommand = "";
    private bool isActive;

    /// <param name="client">The client that loses its connection. Refused requests and altered frames affect all clients of the same server.</param>
    public FaultInjector(TestClient client, int seed)
    {
        (this.client, random) = (client, new(seed));
        Func<IConnection, IConnection> previousWrap = client.WrapConnection;
        client.WrapConnection = connection => new UnreliableConnection(previousWrap(connection), client.Server.Clock, networkConditions);
        client.Host.FrameStarting += seconds =>
        {
            client.Host.AllowsInvalidFrames = !KeepsFramesIntact || client.Host.Now < invalidFramesEndTime;
            if (isActive && (secondsSinceDisconnect += seconds) >= SecondsBetweenDisconnects)
            {
                secondsSinceDisconnect = 0;
                client.BreakConnection();
            }
        };
    }

    /// <summary>Whether the client receives all frames unaltered. If false, it can receive a wrong balance.</summary>
    public bool KeepsFramesIntact { get; set; }

    /// <summary>Called with each frame from the server before the frame is altered.</summary>
    public Action<byte[]> FrameSent { get; init; } = static _ => { };

    public void Start()
    {
        isActive = true;
        client.Server.Options.ShouldRefuseCommand = ShouldRefuse;
        client.Server.Options.AlterFrame = frame =>
        {
            FrameSent(frame);
            return !KeepsFramesIntact && HappensWithProbability(CorruptionProbability) ? CorruptFrame(frame) : null;
        };
    }

    /// <summary>Additionally delays and repeats frames and loses some requests.</summary>
    public void StartNetworkFaults()
    {
        networkConditions.GetReceiveDelaySeconds = () => HappensWithProbability(0.1) ? random.NextDouble() * 4 : 0;
        networkConditions.ShouldRepeatFrame = () => HappensWithProbability(0.004) && ExpectInvalidFrames();
        networkConditions.ShouldLoseRequest = () => HappensWithProbability(0.004);
    }

    // The client reads a repeated reply as an event. Most replies are too short for this, so the client reports invalid frames for some seconds.
    private bool ExpectInvalidFrames()
    {
        const double MaxDeliverySeconds = 6;
        invalidFramesEndTime = client.Host.Now + MaxDeliverySeconds;
        client.Host.AllowsInvalidFrames = true; // the repeated frame can arrive before the next frame of the scene begins
        return true;
    }

    public void Stop()
    {
        isActive = false;
        (client.Server.Options.ShouldRefuseCommand, client.Server.Options.AlterFrame) = (null, null);
        networkConditions.Reset();
    }

    // Refuses single requests at random. From time to time, also refuses all requests of one command for several seconds, but not while
    // the player is logged out: that command would always be the login.
    private bool ShouldRefuse(string command)
    {
        if (client.Session.loggedIn && client.Host.Now > outageEndTime + SecondsBetweenOutages)
        {
            (unavailableCommand, outageEndTime) = (command, client.Host.Now + OutageSeconds);
        }

        return HappensWithProbability(RefusalProbability) || (command == unavailableCommand && client.Host.Now < outageEndTime);
    }

    private bool HappensWithProbability(double probability) => random.NextDouble() < probability;

    // Never changes the command number: the client would only ignore a frame with an unknown command.
    private byte[] CorruptFrame(byte[] frame)
    {
        byte[] corrupted = [.. frame];
        if (random.Next(2) == 0)
        {
            return corrupted[..random.Next(2, corrupted.Length + 1)];
        }

        if (random.Next(4) == 0 && corrupted.Length > 3)
        {
            corrupted.AsSpan(3).Clear(); // looks like a successful reply without any data
            return corrupted;
        }

        // Overwrites single bytes or whole numbers with zero, very large, negative or random values.
        for (int i = 0; i < 3 && corrupted.Length > 2; i++)
        {
            int start = random.Next(2, corrupted.Length), count = Math.Min(corrupted.Length - start, 1 << random.Next(4));
            byte value = random.Next(5) switch { 0 => 0, 1 => 0xFF, 2 => 0x7F, 3 => 0x80, _ => (byte)random.Next(256) };
            corrupted.AsSpan(start, count).Fill(value);
        }

        return corrupted;
    }
}

using Korval.Kit;
using Korval.Net;

namespace Korval.Monkey;

/// <summary>What a poor network and a moody server do to a client: refusals, cut links, frames that end early or say odd things.</summary>
internal sealed class Faults
{
    private const double Refused = 0.03, Spoiled = 0.02, SecondsBetweenCuts = 120, SecondsOfPeace = 5, SecondsOfSulking = 15;
    private readonly Random random;
    private readonly TestClient client;
    private readonly Weather weather = new();
    private double sinceCut, sulksUntil, repeatedUntil;
    private string sulksAt = "";

    /// <param name="client">Whose link is poor; the server's moods are felt by all of its clients.</param>
    /// <param name="seed">Of its misfortunes.</param>
    public Faults(TestClient client, int seed)
    {
        (this.client, random) = (client, new(seed));
        Func<IConnection, IConnection> road = client.Road;
        client.Road = link => new RoughLink(road(link), client.Server.Clock, weather);
        client.Host.FrameBegins += seconds =>
        {
            client.Host.OddFrames = !Honest || client.Host.Now < repeatedUntil;
            if (Raging && (sinceCut += seconds) >= SecondsBetweenCuts)
            {
                sinceCut = 0;
                client.Cut();
            }
        };
    }

    public bool Raging { get; private set; }

    /// <summary>Frames arrive as they were sent; else what the client is told of its Gold can be wrong.</summary>
    public bool Honest { get; set; }

    /// <summary>Sees each frame as the server sends it.</summary>
    public Action<byte[]> Sent { get; set; } = static _ => { };

    public void Begin()
    {
        Raging = true;
        client.Server.Options.ShouldRefuse = Refuses;
        client.Server.Options.AlterFrame = frame =>
        {
            Sent(frame);
            return !Honest && Happens(Spoiled) ? Spoil(frame) : null;
        };
    }

    /// <summary>Besides, frames are late or come twice, and some requests are never answered.</summary>
    public void BeginDelays()
    {
        weather.Delay = () => Happens(0.1) ? random.NextDouble() * 4 : 0;
        weather.Twice = () => Happens(0.004) && Repeat();
        weather.Swallows = () => Happens(0.004);
    }

    // An answer that comes once more reads like an event, and is mostly too short for one.
    private bool Repeat()
    {
        const double LongestWay = 6;
        repeatedUntil = client.Host.Now + LongestWay;
        return true;
    }

    public void End()
    {
        Raging = false;
        (client.Server.Options.ShouldRefuse, client.Server.Options.AlterFrame) = (null, null);
        weather.Clear();
    }

    // Now and then one thing does not work at all for a while.
    private bool Refuses(string command)
    {
        if (client.Host.Now > sulksUntil + SecondsOfPeace)
        {
            (sulksAt, sulksUntil) = (command, client.Host.Now + SecondsOfSulking);
        }

        return Happens(Refused) || (command == sulksAt && client.Host.Now < sulksUntil);
    }

    private bool Happens(double chance) => random.NextDouble() < chance;

    // The command stays: a frame for nobody is no test.
    private byte[] Spoil(byte[] frame)
    {
        byte[] odd = [.. frame];
        if (random.Next(2) == 0)
        {
            return odd[..random.Next(2, odd.Length + 1)];
        }

        if (random.Next(4) == 0 && odd.Length > 3)
        {
            odd.AsSpan(3).Clear(); // granted, but there is nothing
            return odd;
        }

        // Single bytes, or whole numbers that are huge, negative or nothing.
        for (int i = 0; i < 3 && odd.Length > 2; i++)
        {
            int at = random.Next(2, odd.Length), count = Math.Min(odd.Length - at, 1 << random.Next(4));
            byte value = random.Next(5) switch { 0 => 0, 1 => 0xFF, 2 => 0x7F, 3 => 0x80, _ => (byte)random.Next(256) };
            odd.AsSpan(at, count).Fill(value);
        }

        return odd;
    }
}

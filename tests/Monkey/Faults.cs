using Korval.Kit;

namespace Korval.Monkey;

/// <summary>What a poor network and a moody server do to a client: refusals, cut links, frames that end early or say odd things.</summary>
internal static class Faults
{
    private const double Refused = 0.03, Spoiled = 0.01, SecondsBetweenCuts = 120;

    public static void Begin(TestClient client, int seed)
    {
        Random random = new(seed);
        client.Server.Options.Refuses = _ => random.NextDouble() < Refused;
        client.Server.Options.Spoils = frame => random.NextDouble() < Spoiled ? Spoil(frame, random) : null;
        client.Server.Clock.Every(SecondsBetweenCuts, client.Cut);
    }

    public static void End(TestClient client) => (client.Server.Options.Refuses, client.Server.Options.Spoils) = (null, null);

    // The command stays: a frame for nobody is no test.
    private static byte[] Spoil(byte[] frame, Random random)
    {
        byte[] odd = [.. frame];
        if (random.Next(2) == 0)
        {
            return odd[..random.Next(2, odd.Length + 1)];
        }

        for (int i = 0; i < 3 && odd.Length > 2; i++)
        {
            odd[random.Next(2, odd.Length)] = (byte)random.Next(256);
        }

        return odd;
    }
}

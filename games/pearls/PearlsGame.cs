using Korval.Games.Pearls.Blind;

namespace Korval.Games.Pearls;

/// <summary>Ngọc rồng: the large slot of the dragon and his pearls.</summary>
public static class PearlsGame
{
    public const string Scene = "Bird", Key = "vazazaro";

    /// <param name="host">Of the client.</param>
    /// <param name="behindBlind">The other of its two layouts.</param>
    public static void Add(Host host, bool behindBlind = false) => host.Scenes.Add(Scene, behindBlind ? BlindLook.Make : PearlsLook.Make);
}

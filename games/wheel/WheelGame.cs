using Korval.MiniGames;

namespace Korval.Games.Wheel;

/// <summary>The lucky wheel: twelve prizes, a few turns a day for nothing.</summary>
public static class WheelGame
{
    public static void Add(Host host) => host.AddGame(MiniGameKeys.LuckyWheel, WheelLook.Make);
}

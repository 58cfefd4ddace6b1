using Korval.MiniGames;

namespace Korval.Games.Eggs;

/// <summary>Egg breaking: five eggs, one stroke of the hammer.</summary>
public static class EggGame
{
    public static void Add(Host host) => host.AddGame(MiniGameKeys.EggBreak, EggLook.Make);
}

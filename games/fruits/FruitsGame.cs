using Korval.MiniGames;

namespace Korval.Games.Fruits;

/// <summary>The fruit slot: fruits in boxing gloves, and a battle on every line.</summary>
public static class FruitsGame
{
    public static void Add(Host host) => host.AddGame(MiniGameKeys.ZombieSlot, FruitsLook.Make);
}

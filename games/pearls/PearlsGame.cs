namespace Korval.Games.Pearls;

/// <summary>Ngọc rồng: the large slot of the dragon and his pearls.</summary>
public static class PearlsGame
{
    public const string Scene = "Bird", Key = "vazazaro";

    public static void Add(Host host) => host.Scenes.Add(Scene, PearlsLook.Make);
}

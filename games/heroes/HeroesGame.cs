namespace Korval.Games.Heroes;

/// <summary>Siêu anh hùng: the large slot over the roofs of a city, with a gold mine below it.</summary>
public static class HeroesGame
{
    public const string Scene = "Chest";

    public static void Add(Host host) => host.Scenes.Add(Scene, HeroesLook.Make);
}

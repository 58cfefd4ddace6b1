namespace Korval.Games.Phom;

/// <summary>Phỏm: four players, nine cards each, and whoever is left with the fewest points wins.</summary>
public static class PhomGame
{
    public static void Add(Host host) => host.Get<GameRegistry>().AddTable("phom", "Phom", PhomLook.Make);
}

namespace Korval.Games.TienLen;

/// <summary>Tiến Lên Miền Nam: four players, thirteen cards each, and whoever is rid of his first wins.</summary>
public static class TienLenGame
{
    public static void Add(Host host) => host.Get<GameRegistry>().AddTable("tlmn", "TLMN", TienLenLook.Make);
}

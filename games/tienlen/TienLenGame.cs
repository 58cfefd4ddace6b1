using Korval.Games.TienLen.Board;

namespace Korval.Games.TienLen;

/// <summary>Tiến Lên Miền Nam: four players, thirteen cards each, and whoever is rid of his first wins.</summary>
public static class TienLenGame
{
    /// <param name="host">Of the client.</param>
    /// <param name="secondBoard">The other of the two boards at which it can be played.</param>
    public static void Add(Host host, bool secondBoard = false) =>
        host.Get<GameRegistry>().AddTable("tlmn", "TLMN", secondBoard ? BoardLook.Make : TienLenLook.Make);
}

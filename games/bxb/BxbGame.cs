using Korval.MiniGames;

namespace Korval.Games.Bxb;

/// <summary>Auto Chess: nine pieces in three columns, and twenty lines over them.</summary>
public static class BxbGame
{
    public static void Add(Host host) => host.AddGame(MiniGameKeys.Game3X3, BxbLook.Make);
}

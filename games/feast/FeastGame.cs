using Korval.MiniGames;

namespace Korval.Games.Feast;

/// <summary>Bầu Cua: three dice with six faces, and a round that the whole house plays together.</summary>
public static class FeastGame
{
    public static void Add(Host host)
    {
        FeastRound round = host.Add(new FeastRound());
        host.Get<Layers>()[Layer.Windows].Add(new Node("feast round", Box.In(0, 0, 0, 0), round));
        host.AddGame(MiniGameKeys.Feast, FeastLook.Make);
    }
}

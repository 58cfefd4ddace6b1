using Korval.MiniGames;

namespace Korval.Games.TaiXiu;

/// <summary>Tài Xỉu: three dice under a bowl, two sides, and a round that the whole house plays together.</summary>
public static class TaiXiuGame
{
    public static void Add(Host host)
    {
        Round round = host.Add(new Round());
        host.Get<Layers>()[Layer.Windows].Add(new Node("taixiu round", Box.In(0, 0, 0, 0), round));
        host.AddGame(MiniGameKeys.TaiXiu, TaiXiuLook.Make);
    }
}

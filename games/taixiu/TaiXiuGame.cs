using Korval.MiniGames;

namespace Korval.Games.TaiXiu;

/// <summary>
/// Tài Xỉu ("big or small"): players bet on whether the sum of three dice will be big or small. All players of the portal
/// share one round.
/// </summary>
public static class TaiXiuGame
{
    public static readonly GameInfo Info = new("taixiu", "Tài Xỉu", "launcher/game-big-small", "#8FB0FF #3A55C8 #1A2368")
    {
        RankingKey = "diduv",
        RankingMenuPosition = 9,
        HistoryFilterPosition = 3,
        OpensAfterLogin = true,
    };

    public static void Add(Host host)
    {
        TaiXiuRound round = host.Add(new TaiXiuRound { IsManualReveal = host.TryGet<TaiXiuRound>()?.IsManualReveal == true });
        host.Get<Layers>()[Layer.Windows].Add(new Node("taixiu round", Box.InParent(0, 0, 0, 0), round));
        host.AddGame(Info, TXControl.MakeNode);
    }
}

using Korval.MiniGames;

namespace Korval.Games.Feast;

/// <summary>Bầu Cua: players bet on which of six faces three dice will show. All players of the portal share one round.</summary>
public static class FeastGame
{
    public static readonly GameInfo Info = new("baucua", "Bầu Cua", "launcher/game-gourd-crab", "#7FE0C0 #1F8A72 #0B4240")
    {
        HistoryFilterPosition = 2,
    };

    public static void Add(Host host)
    {
        FeastRound round = host.Add(new FeastRound());
        host.Get<Layers>()[Layer.Windows].Add(new Node("feast round", Box.InParent(0, 0, 0, 0), round));
        host.AddGame(Info, FeastControl.MakeNode);
    }
}

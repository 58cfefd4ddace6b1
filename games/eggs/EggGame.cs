using Korval.MiniGames;

namespace Korval.Games.Eggs;

/// <summary>Đập trứng ("break the egg"): the player breaks one of five eggs and wins the prize inside.</summary>
public static class EggGame
{
    public static readonly GameInfo Info = new("daptrung", "Đập trứng", "launcher/game-egg", "#FFD87A #DE8A30 #742C16")
    {
        RankingKey = "daptrung",
        RankingMenuPosition = 5,
    };

    public static void Add(Host host) => host.AddGame(Info, EggBreakControl.MakeNode);
}

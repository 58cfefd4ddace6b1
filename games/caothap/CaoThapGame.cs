using Korval.MiniGames;

namespace Korval.Games.CaoThap;

/// <summary>
/// Cao Thấp ("high or low"): the player guesses whether the next card is higher or lower. After a right guess the player can
/// continue or collect the prize.
/// </summary>
public static class CaoThapGame
{
    public static readonly GameInfo Info = new("caothap", "Cao Thấp", "launcher/game-high-low", "#FFA0B8 #C2406E #581244")
    {
        RankingKey = "caothap",
        RankingMenuPosition = 7,
    };

    public static void Add(Host host) => host.AddGame(Info, CaoThapControl.MakeNode);
}

using Korval.MiniGames;

namespace Korval.Games.CaoThap;

/// <summary>Cao Thấp: is the next card higher or lower? Who guesses right can go on, or take his prize.</summary>
public static class CaoThapGame
{
    public static readonly GameInfo Info = new("caothap", "Cao Thấp", "launcher/game-high-low", "#FFA0B8 #C2406E #581244")
    {
        RankingKey = "caothap",
        RankingPosition = 7,
    };

    public static void Add(Host host) => host.AddGame(Info, CaoThapLook.Make);
}

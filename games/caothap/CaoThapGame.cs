using Korval.MiniGames;

namespace Korval.Games.CaoThap;

/// <summary>Cao Thấp: is the next card higher or lower? Who guesses right can go on, or take his prize.</summary>
public static class CaoThapGame
{
    public static void Add(Host host) => host.AddGame(MiniGameKeys.UpDown, CaoThapLook.Make);
}

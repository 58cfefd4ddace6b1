using Korval.MiniGames;

namespace Korval.Games.MiniPoker;

/// <summary>Mini poker: five reels with a card on each.</summary>
public static class MiniPokerGame
{
    public static void Add(Host host) => host.AddGame(MiniGameKeys.MiniPoker, MiniPokerLook.Make);
}

/*
 * Describes the game in Info and registers it with the host, handing over MakeNode as a method so
 * that the window is not built during registration.
 */
using Korval.MiniGames;

namespace Korval.Games.MiniPoker;

/// <summary>Mini Poker: a slot whose five reels show playing cards.</summary>
public static class MiniPokerGame
{
    public static readonly GameInfo Info = new("minipoker", "Mini Poker", "launcher/game-mini-poker", "#D0A0FF #7A42C4 #341668")
    {
        RankingKey = "minipoker",
        RankingMenuPosition = 6,
        IsDefaultRanking = true,
        HistoryFilterPosition = 1,
        GuestJackpot = 75_903_864,
    };

    public static void Add(Host host) => host.AddGame(Info, MiniPockerrControl.MakeNode);
}

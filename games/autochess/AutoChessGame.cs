using Korval.MiniGames;

namespace Korval.Games.AutoChess;

/// <summary>Auto Chess: a slot with nine chess pieces in three columns, and twenty lines to bet on.</summary>
public static class AutoChessGame
{
    public static readonly GameInfo Info = new("autochess", "Auto Chess", "launcher/game-chess", "#FF9A84 #BE3044 #560E2A")
    {
        GuestJackpot = 108_177_596,
    };

    public static void Add(Host host) => host.AddGame(Info, MiniGame3X3.MakeNode);
}

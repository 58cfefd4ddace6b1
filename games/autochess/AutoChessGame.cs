using Korval.MiniGames;

namespace Korval.Games.AutoChess;

/// <summary>Auto Chess: nine pieces in three columns, and twenty lines over them.</summary>
public static class AutoChessGame
{
    public static readonly GameInfo Info = new("autochess", "Auto Chess", "launcher/game-chess", "#FF9A84 #BE3044 #560E2A")
    {
        GuestJackpot = 108_177_596,
    };

    public static void Add(Host host) => host.AddGame(Info, AutoChessLook.Make);
}

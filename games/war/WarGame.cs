using Korval.MiniGames;

namespace Korval.Games.War;

/// <summary>War: a slot with three reels and one line. Most pairs of equal symbols already win.</summary>
public static class WarGame
{
    public static readonly GameInfo Info = new("war", "War", "launcher/game-war", "#B8A0FF #604ED2 #28186C")
    {
        GuestJackpot = 70_763_592,
    };

    public static void Add(Host host) => host.AddGame(Info, MiniGameOneLineSlot.MakeNode);
}

using Korval.MiniGames;

namespace Korval.Games.OneLine;

/// <summary>The campaign: three reels and one line, on which two of a kind already win.</summary>
public static class OneLineGame
{
    public static void Add(Host host) => host.AddGame(MiniGameKeys.SlotOneLine, OneLineLook.Make);
}

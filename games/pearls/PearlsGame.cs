using Korval.Games.Pearls.Blind;

namespace Korval.Games.Pearls;

/// <summary>Ngọc rồng: a large slot with a dragon and its pearls.</summary>
public static class PearlsGame
{
    /// <summary>The first part of the names of the game's server commands.</summary>
    public const string CommandPrefix = "EGYPT";

    public static readonly GameInfo Info = new("bird", "Ngọc rồng", "tiles/slot-pearls", "#6FD8F0 #1F6FC0 #102C70")
    {
        Scene = "Bird",
        HasDownloadableData = true,
        ServerKey = "vazazaro",
        RankingKey = "slotmachine4",
        RankingMenuPosition = 3,
        GuestJackpot = 98_206_844,
        RoundPictureLayout = (2.1f, 0.27f),
    };

    /// <param name="usesWindowBlind">
    /// Whether to use the second layout: each bet has a room, and a window blind hides the symbols during a spin.
    /// </param>
    public static void Add(Host host, bool usesWindowBlind = false) =>
        host.Get<GameRegistry>().AddScreenGame(Info, usesWindowBlind ? WindowBlindLook.MakeNode : PearlsLook.MakeNode);
}

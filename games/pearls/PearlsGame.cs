using Korval.Games.Pearls.Blind;

namespace Korval.Games.Pearls;

/// <summary>Ngọc rồng: the large slot of the dragon and his pearls.</summary>
public static class PearlsGame
{
    /// <summary>Its commands begin with it.</summary>
    public const string CommandPrefix = "EGYPT";

    public static readonly GameInfo Info = new("bird", "Ngọc rồng", "tiles/slot-pearls", "#6FD8F0 #1F6FC0 #102C70")
    {
        Scene = "Bird",
        HasDownloadableData = true,
        ServerKey = "vazazaro",
        RankingKey = "slotmachine4",
        RankingPosition = 3,
        GuestJackpot = 98_206_844,
        RoundPictureLayout = (2.1f, 0.27f),
    };

    /// <param name="usesBlindLayout">The other of its two layouts.</param>
    public static void Add(Host host, bool usesBlindLayout = false) => host.Get<GameRegistry>().AddScreen(Info, usesBlindLayout ? BlindLook.Make : PearlsLook.Make);
}

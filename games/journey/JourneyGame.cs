using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>Tây du ký: a large slot about a monkey king. Its bonus game is a treasure hunt with balls.</summary>
public static class JourneyGame
{
    /// <summary>All commands of this game begin with this text.</summary>
    public const string CommandPrefix = "69C";

    public static readonly GameInfo Info = new("fish", "Tây du ký", "tiles/slot-journey", "#FFB35A #D8472E #6A1238")
    {
        Scene = "Fish",
        HasDownloadableData = true,
        ServerKey = "rozorez",
        RankingKey = "slotmachine2",
        RankingMenuPosition = 1,
        GuestJackpot = 117_320_110,
        TileBadge = "hot",
        LargeTilePicture = "tiles/slot-journey-tall",
        RoundPictureLayout = (2.5f, 0.05f),
    };

    public static void Add(Host host)
    {
        SavedFreeSpins savedFreeSpins = host.TryGet<SavedFreeSpins>() ?? host.Add(new SavedFreeSpins());
        host.Get<GameRegistry>().AddScreenGame(Info, () => JourneyLook.MakeNode(savedFreeSpins));
        host.Get<BonusGameRegistry>().Add(SanBauVatTDK.BonusGameKey, SanBauVatTDK.MakeNode);
        FirstSpinGuide.Add(host);
    }
}

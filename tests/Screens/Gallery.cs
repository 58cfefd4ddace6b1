using Korval.Kit;

namespace Korval.Screens;

/// <summary>A screen in one of its states. The client is connected to a practice server, but not logged in.</summary>
/// <param name="Prepare">Brings the client into the state to show, and logs in if the screen needs it.</param>
/// <param name="UsesFullClient">Whether the complete client runs, or only the shared services.</param>
/// <param name="Film">Draws the animation that follows instead of a single picture.</param>
internal sealed record GalleryEntry(string Name, Action<TestClient> Prepare, bool UsesFullClient = false, FilmStrip? Film = null);

/// <summary>All screens in their important states.</summary>
internal static class Gallery
{
    public static readonly GalleryEntry[] All =
    [
        .. SheetGallery.Entries,
        .. AccountGallery.Entries,
        .. BootGallery.Entries,
        .. StatesGallery.Entries,
        .. FilmGallery.Entries,
        .. ChatGallery.Entries,
        .. LobbyGallery.Entries,
        .. OverlayGallery.Entries,
        .. MiniGameGallery.Entries,
        .. TableListGallery.Entries,
        .. SharedTableGallery.Entries,
        .. TienLenGallery.Entries,
        .. PhomGallery.Entries,
        .. MauBinhGallery.Entries,
        .. XiToGallery.Entries,
        .. PokerGallery.Entries,
        .. XiDachGallery.Entries,
        .. ChanGallery.Entries,
        .. XocDiaGallery.Entries,
        .. TaiXiuGallery.Entries,
        .. CaoThapGallery.Entries,
        .. FeastGallery.Entries,
        .. ReelsGallery.Entries,
        .. MiniPokerGallery.Entries,
        .. WheelGallery.Entries,
        .. EggGallery.Entries,
        .. SmallSlotsGallery.Entries,
        .. AutoChessGallery.Entries,
        .. JourneyGallery.Entries,
        .. PearlsGallery.Entries,
        .. HeroesGallery.Entries,
        .. RedBlackGallery.Entries,
        .. GoldRushGallery.Entries,
    ];
}

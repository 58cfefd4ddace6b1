using Korval.Kit;

namespace Korval.Screens;

/// <summary>A screen in one of its states. The client is linked to a practice server; log in if the screen needs it.</summary>
/// <param name="Prepare">Brings the client to what is to be seen.</param>
/// <param name="UsesFullClient">With all the client's own screens and panels, from its first picture on.</param>
/// <param name="Film">What follows is a movement, to be seen as a strip of pictures.</param>
internal sealed record GalleryEntry(string Name, Action<TestClient> Prepare, bool UsesFullClient = false, FilmStrip? Film = null);

/// <summary>Every screen in its important states, a file for each part of the game.</summary>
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

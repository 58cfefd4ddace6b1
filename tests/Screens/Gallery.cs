using Korval.Kit;

namespace Korval.Screens;

/// <summary>A picture of a screen in a certain state. The client is connected to a practice server, but not logged in.</summary>
/// <param name="Prepare">Brings the client into this state. Also logs the player in if the screen needs a login.</param>
/// <param name="UsesFullClient">Whether the complete client runs. If false, the client has only the shared services.</param>
/// <param name="Film">If set, draws the animation that follows instead of a single picture.</param>
internal sealed record GalleryEntry(string Name, Action<TestClient> Prepare, bool UsesFullClient = false, FilmStrip? Film = null);

/// <summary>All pictures of the gallery, which show each screen in its important states.</summary>
internal static class Gallery
{
    public static readonly GalleryEntry[] All =
    [
        .. ComponentSheetGallery.Entries,
        .. AccountGallery.Entries,
        .. BootGallery.Entries,
        .. ControlStatesGallery.Entries,
        .. SharedAnimationsGallery.Entries,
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

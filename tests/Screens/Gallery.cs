using Korval.Kit;

namespace Korval.Screens;

/// <summary>A screen in one of its states. The client is linked to a practice server; log in if the screen needs it.</summary>
internal sealed record Entry(string Name, Action<TestClient> Arrange);

/// <summary>Every screen in its important states, a file for each part of the game.</summary>
internal static class Gallery
{
    public static readonly Entry[] All =
    [
        .. SheetGallery.Entries,
        .. StatesGallery.Entries,
        .. ChatGallery.Entries,
    ];
}

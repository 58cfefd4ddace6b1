namespace Korval.Common;

/// <summary>The lobby, as seen by the panels that open over it.</summary>
public interface ILobby
{
    /// <summary>Hides the lobby's chat and wheel buttons until the lifetime ends. Called by panels that cover them.</summary>
    void HideChatAndWheelButtons(Lifetime lifetime);

    /// <summary>
    /// The node to which banners are added while the lobby is shown. The node lies in front of the game tiles and behind the bars at the top
    /// and bottom of the lobby. Null while the lobby has slid away for another screen.
    /// </summary>
    Node? BannerContainer { get; }

    /// <summary>Asks the server which menu entries to show. Called after the player has changed something that can affect them.</summary>
    void RefreshMenuEntries();
}

public static class LobbyExtensions
{
    /// <summary>Returns the lobby, or null if another screen is shown.</summary>
    public static ILobby? GetLobby(this Host host) => host.Scenes.Current is { IsInScene: true } screen ? screen.TryGet<ILobby>() : null;
}

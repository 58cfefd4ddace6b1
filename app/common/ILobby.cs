namespace Korval.Common;

/// <summary>The lobby, as those see it who open something over it.</summary>
public interface ILobby
{
    /// <summary>Hides the round buttons of the chat and the events while something lies over them.</summary>
    void HideButtons(Lifetime until);

    /// <summary>
    /// Here a banner hangs under the notices: in front of the tiles, behind the strips. It ends with the lobby. None while
    /// the lobby has made way.
    /// </summary>
    Node? BannerContainer { get; }

    /// <summary>Asks the server what it offers this player; what he has settled elsewhere can have changed it.</summary>
    void RefreshMenuEntries();
}

public static class LobbyExtensions
{
    /// <summary>The lobby while it is the screen that shows.</summary>
    public static ILobby? GetLobby(this Host host) => host.Scenes.Current is { IsLive: true } screen ? screen.TryGet<ILobby>() : null;
}

namespace Korval.Common;

/// <summary>The lobby, as those see it who open something over it.</summary>
public interface ILobby
{
    /// <summary>Slides strips and tiles away for a screen that fills the canvas, then calls.</summary>
    void MakeWay(Action then);

    /// <summary>Brings all of it back when that screen has closed.</summary>
    void ComeBack();

    /// <summary>
    /// Here a banner hangs under the notices: in front of the tiles, behind the strips. It ends with the lobby. None while
    /// the lobby has made way.
    /// </summary>
    Node? BannerPlace { get; }
}

public static class Lobbies
{
    /// <summary>The lobby while it is the screen that shows.</summary>
    public static ILobby? Lobby(this Host host) => host.Scenes.Current is { IsLive: true } screen ? screen.TryGet<ILobby>() : null;
}

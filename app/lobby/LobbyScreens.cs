/*
 * Wires the lobby into the host: the store for game data and the loading nodes first, then the
 * scene and the way to its chart.
 */
namespace Korval.Lobby;

/// <summary>Adds the lobby, the loading screen of games and the download of game data.</summary>
public static class LobbyScreens
{
    public static void Add(Host host)
    {
        GameDataStore data = host.Add(new GameDataStore());
        Node loadingScreen = EnterGameControl.MakeNode();
        Node games = new("games", Box.InParent(0, 0, 0, 0), data, new LoadingScreenOpener(loadingScreen));
        host.Get<Layers>()[Layer.Notices].Add(loadingScreen, games);
        // Made once, outside the scene's factory, so their contents outlive a lobby that is closed
        // and built again.
        LuckyWheelStatus wheel = new();
        ServerNotices notices = new();
        host.Scenes.Add(SceneNames.Lobby, () => LobbyControl.MakeNode(host.Get<GameRegistry>(), wheel, notices));

        host.Get<ScreenOpener>().Add(Door.TopPlayers, () => (host.GetLobby() as LobbyControl)?.OpenChart(true));
    }
}

namespace Korval.Lobby;

/// <summary>Adds the lobby and everything that opens games from there.</summary>
public static class LobbyScreens
{
    public static void Add(Host host)
    {
        GameDataStore data = host.Add(new GameDataStore());
        Node tip = EnterGameControl.MakeNode();
        host.Get<Layers>()[Layer.Notices].Add(tip, new Node("games", Box.InParent(0, 0, 0, 0), data, new GameTips(tip)));
        LuckyWheelStatus wheel = new();
        host.Scenes.Add(SceneNames.Lobby, () => LobbyLook.MakeNode(host.Get<GameRegistry>(), wheel));

        host.Get<ScreenOpener>().Add(Door.TopPlayers, () => (host.GetLobby() as LobbyControl)?.OpenChart(true));
    }
}

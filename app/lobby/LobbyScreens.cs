namespace Korval.Lobby;

/// <summary>The lobby and the way from it into each game.</summary>
public static class LobbyScreens
{
    public static void Add(Host host)
    {
        GameData data = host.Add(new GameData());
        Node tip = EnterGameControl.Make();
        host.Get<Layers>()[Layer.Notices].Add(tip, new Node("games", Box.In(0, 0, 0, 0), data, new GameTips(tip)));
        WheelStatus wheel = new();
        host.Scenes.Add(SceneNames.Lobby, () => LobbyLook.Make(host.Get<GameRegistry>(), wheel));

        host.Get<Doors>().Add(Door.TopPlayers, () => (host.Lobby() as LobbyControl)?.OpenChart(true));
    }
}

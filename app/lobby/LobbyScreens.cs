namespace Korval.Lobby;

/// <summary>The lobby and what belongs to its player wherever he is.</summary>
public static class LobbyScreens
{
    public const string Lobby = "Lobby";

    /// <summary>Needs the login, which tells when a player has come.</summary>
    public static void Add(Host host)
    {
        MoneyManager money = new();
        GameData data = new();
        host.Add(new Jackpots());
        host.Add(money);
        host.Add(data);
        Node tip = EnterGameControl.Make();
        host.Get<Layers>()[Layer.Notices].Add(tip, new Node("player", Box.In(0, 0, 0, 0), money, data, new PlayerEvents(), new GameTips(tip)));
        host.Scenes.Add(Lobby, LobbyLook.Make);
        host.Scenes.Add(SlotMachineScreen.Scene, SlotMachineScreen.Make);

        Doors doors = host.Get<Doors>();
        doors.Add(Door.TopPlayers, () => (host.Lobby() as LobbyControl)?.OpenChart(true));
        doors.Add(Door.Settings, () => host.TryGet<ISettings>()?.openSettingPanel());
        doors.Add(Door.Events, () => host.TryGet<IEventNotices>()?.OpenNoti(true));
        doors.Add(Door.Chat, () => host.TryGet<IChat>()?.openChatBox(ChatChannel.General));
    }
}

namespace Korval.Boot.Overlays;

/// <summary>What may open over any screen: players' cards, settings, events, coins, banners.</summary>
public static class OverlayScreens
{
    public static void Add(Host host)
    {
        host.Add(new SoundManager(host));
        Layers layers = host.Get<Layers>();
        EventNotices events = Put<EventNotices>(Layer.Panels, EventNoticesLook.Make());
        host.Add<IPlayerCards>(Put<PlayerCard>(Layer.Panels, PlayerCardLook.Make()));
        host.Add<IReports>(Put<ReportPanel>(Layer.Panels, ReportPanelLook.Make()));
        Settings settings = Put<Settings>(Layer.Panels, SettingsLook.Make());
        host.Add<IWebPages>(Put<WebPages>(Layer.Panels, Ui.WebPage("web page").With(new WebPages())));
        host.Add<ICoins>(Put<Coins>(Layer.Notices, new("coins", Box.All, new Coins())));
        host.Add<IBanners>(Put<Banners>(Layer.Notices, new("banners", Box.All, new Banners())));
        host.Add<IInvites>(Put<Invites>(Layer.Notices, new("invites", Box.All, new Invites(), new LobbyMusic())));
        host.Get<Doors>().Add(Door.Events, () => events.OpenNoti(true));
        host.Get<Doors>().Add(Door.Settings, settings.openSettingPanel);

        T Put<T>(Layer layer, Node node) where T : Component
        {
            layers[layer].Add(node);
            return node.Get<T>();
        }
    }
}

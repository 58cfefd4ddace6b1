/*
 * Creates the overlays at start: each node is built and added to its layer, and most of the
 * components are registered with the host under an interface. The events and settings panels are
 * reached through doors of the ScreenOpener instead. Layers and ScreenOpener must already be in
 * the host when Add runs.
 */
namespace Korval.Boot.Overlays;

/// <summary>Adds everything that can appear over any screen, such as the settings, the portal's events, coins and banners.</summary>
public static class OverlayScreens
{
    public static void Add(Host host)
    {
        host.Add(new SoundManager(host));
        Layers layers = host.Get<Layers>();
        PortalEventsPanel portalEvents = AddToLayer<PortalEventsPanel>(Layer.Panels, PortalEventsPanel.MakeNode());
        host.Add<IPlayerInfoPanel>(AddToLayer<PlayerInfoPanel>(Layer.Panels, PlayerInfoPanel.MakeNode()));
        host.Add<IReports>(AddToLayer<ReportPanel>(Layer.Panels, ReportPanel.MakeNode()));
        SettingsPanel settings = AddToLayer<SettingsPanel>(Layer.Panels, SettingsPanel.MakeNode());
        host.Add<IWebPages>(AddToLayer<WebPages>(Layer.Panels, WebPageDialog.MakeNode("web page").With(new WebPages())));
        host.Add<ICoins>(AddToLayer<FlyingCoins>(Layer.Notices, new("coins", Box.FillParent, new FlyingCoins())));
        host.Add<IBanners>(AddToLayer<JackpotBanners>(Layer.Notices, new("banners", Box.FillParent, new JackpotBanners())));
        // LobbyMusic only needs a node to live on: it reacts to loaded scenes by itself and is not
        // registered.
        host.Add<IInvites>(AddToLayer<InviteSender>(Layer.Notices, new("invites", Box.FillParent, new InviteSender(), new LobbyMusic())));
        host.Get<ScreenOpener>().Add(Door.Events, () => portalEvents.OpenNoti(true));
        host.Get<ScreenOpener>().Add(Door.Settings, settings.openSettingPanel);

        T AddToLayer<T>(Layer layer, Node node) where T : Component
        {
            layers[layer].Add(node);
            return node.Get<T>();
        }
    }
}

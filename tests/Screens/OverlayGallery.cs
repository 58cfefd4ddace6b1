using Korval.Boot.Overlays;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;

namespace Korval.Screens;

internal static class OverlayGallery
{
    private static readonly PlayerCardInfo havy = new("Hạ Vy", 2_150_000, 86_300, 204_855);

    public static readonly Entry[] Entries =
    [
        Over("places/table-jade", "player-card", client => client.Host.Host.Get<IPlayerCards>().showPlayerInfo(havy)),
        Over("places/table-jade", "player-card-kick", client => client.Host.Host.Get<IPlayerCards>().showPlayerInfo(havy with { Mode = "kick" })),
        Over("places/table-jade", "player-card-own", client => client.Host.Host.Get<IPlayerCards>().showPlayerInfo(new("Ổ Bánh Mì Thịt Nướng Đầy Đặn", 999_999_999_999, 0, client.Session.userId, Mode: "me"))),
        Over("places/table-jade", "player-report", client =>
        {
            client.Host.Host.Get<IPlayerCards>().showPlayerInfo(havy);
            client.Host.Advance(0.5);
            client.Host.Click("player card/report");
            client.Host.Host.Input.Type("Cố tình bỏ lượt để bạn cùng bàn thắng, đã ba ván liền");
        }),
        Over("places/river-night", "events", client => client.Host.Host.Get<IEventNotices>().OpenNoti(true)),
        Over("places/river-night", "events-empty", client =>
        {
            client.Server.On("EVENT.LIST", (session, _) => session.Reply("EVENT.LIST", reply => reply.WriteByte(0)));
            client.Host.Host.Get<IEventNotices>().OpenNoti(true);
        }),
        Over("places/river-night", "banner", client =>
        {
            client.Host.Host.Get<IBanners>().showNotifyAll("Hải Âu", "Ngọc rồng", "10,000", "35,208,400");
            client.Host.Advance(6);
        }),
        Over("places/river-night", "settings", client =>
        {
            client.Host.Host.Get<ISettings>().openSettingPanel();
            client.Host.Advance(0.4);
            client.Host.Click("settings/music/switch");
        }, scene: "Lobby"),
        Over("places/table-jade", "settings-table", client => client.Host.Host.Get<ISettings>().openSettingPanel()),
        Over("places/river-night", "launcher", client =>
        {
            client.Host.Host.Get<Doors>().Open(Door.MiniGames);
            client.Host.Advance(0.3);
        }),
        Over("places/table-jade", "coins", client =>
        {
            client.Host.Host.Get<ICoins>().flyCoins("line", 10, new(205, 513), new(853, 480));
            client.Host.Advance(0.1);
        }),
    ];

    private static Entry Over(string picture, string name, Action<TestClient> open, string scene = "Table") => new(name, client =>
    {
        client.LogIn();
        client.Host.Host.Scenes.Add(scene, () => new(scene, Box.All, new Picture(picture)));
        client.Host.Host.Scenes.Load(scene);
        OverlayScreens.Add(client.Host.Host);
        client.Host.Advance(0.1);
        open(client);
        client.Host.Advance(0.4);
    });
}

/*
 * Opens player cards, settings, events, banners and flying coins over the lobby or over a table.
 * CreateLobbyEntry runs the full client, while CreateTableEntry sets up just a table picture and
 * the overlay screens. Both log in, run the given action and wait half a second, so an action
 * needs waits of its own only between its steps.
 */
using Korval.Boot.Overlays;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>Panels that open over the lobby and over card tables.</summary>
internal static class OverlayGallery
{
    /// <summary>
    /// Shared by several entries. Where one needs another mode, "with" makes a copy and leaves this
    /// one as it is.
    /// </summary>
    private static readonly PlayerInfo otherPlayer = new("Hạ Vy", 2_150_000, 86_300, 1_001);

    public static readonly GalleryEntry[] Entries =
    [
        CreateTableEntry("player-card", client => client.Host.Engine.Get<IPlayerInfoPanel>().showPlayerInfo(otherPlayer)),
        CreateTableEntry("player-card-kick", client => client.Host.Engine.Get<IPlayerInfoPanel>().showPlayerInfo(otherPlayer with { Mode = PlayerInfoMode.Removable })),
        CreateTableEntry("player-card-own", client => client.Host.Engine.Get<IPlayerInfoPanel>().showPlayerInfo(
            new("Ổ Bánh Mì Thịt Nướng Đầy Đặn", 999_999_999_999, 0, client.Session.userId, Mode: PlayerInfoMode.Own))),
        CreateTableEntry("player-report", client =>
        {
            client.Host.Engine.Get<IPlayerInfoPanel>().showPlayerInfo(otherPlayer);
            client.Host.Advance(0.5);
            client.Host.Click("player card/report");
            // The text goes to whatever has the focus, so the click on the report button has to
            // come first.
            client.Host.Engine.Input.TypeText("Cố tình bỏ lượt để bạn cùng bàn thắng, đã ba ván liền");
        }),
        CreateTableEntry("settings-table", client => client.Host.Engine.Get<ScreenOpener>().Open(Door.Settings)),
        CreateTableEntry("banner-table", ShowJackpotBanner),
        CreateTableEntry("coins", client =>
        {
            client.Host.Engine.Get<ICoins>().flyCoins("line", 10, new(205, 513), new(853, 480));
            // Together with the half second of CreateTableEntry, the coins are pictured 0.6
            // seconds into their flight.
            client.Host.Advance(0.1);
        }),
        CreateLobbyEntry("events", client => client.Host.Click("entries/Events")),
        CreateLobbyEntry("events-link", client =>
        {
            client.Host.Click("entries/Events");
            client.Host.Advance(0.5);
            // Takes the last row, wherever it stands. It throws if the list is empty, so the
            // server must send at least one event.
            client.Host.Click(client.Host.Find("events/rows/content").Children[^1]);
        }),
        CreateLobbyEntry("events-empty", client =>
        {
            // Replaces the answer before the click that asks for it. The zero byte is the number
            // of events.
            client.Server.On("EVENT.LIST", static (session, _) => session.Reply("EVENT.LIST", reply => reply.WriteByte(0)));
            client.Host.Click("entries/Events");
        }),
        CreateLobbyEntry("banner", ShowJackpotBanner),
        CreateLobbyEntry("settings", client =>
        {
            client.Host.Click("top/settings");
            client.Host.Advance(0.5);
            client.Host.Click("settings panel/music");
        }),
        CreateLobbyEntry("feedback", client =>
        {
            client.Host.Click("top/settings");
            client.Host.Advance(0.5);
            client.Host.Click("settings panel/reply");
        }),
    ];

    /// <summary>
    /// Used over the lobby and over a table. The banner needs 6 seconds to get to the wanted point,
    /// and the helper that runs this adds another half.
    /// </summary>
    internal static void ShowJackpotBanner(TestClient client)
    {
        client.Host.Engine.Get<IBanners>().showNotifyAll("Hải Âu", "Ngọc rồng", "10,000", "35,208,400");
        client.Host.Advance(6);
    }

    private static GalleryEntry CreateLobbyEntry(string name, Action<TestClient> openOverlay) => new(name, client =>
    {
        client.LogIn();
        client.Host.Advance(1);
        // The lobby gets a second to settle before this, as most actions click on its buttons at
        // once.
        openOverlay(client);
        client.Host.Advance(0.5);
    }, UsesFullClient: true);

    private static GalleryEntry CreateTableEntry(string name, Action<TestClient> openOverlay) => new(name, client =>
    {
        client.LogIn();
        client.Host.Show(new("table", Box.FillParent, new Picture("places/table-jade"))).SendToBack();
        // The panels must be added before the action runs, because the action fetches them from
        // the engine. The table picture goes to the back so that they appear above it.
        OverlayScreens.Add(client.Host.Engine);
        openOverlay(client);
        client.Host.Advance(0.5);
    });
}

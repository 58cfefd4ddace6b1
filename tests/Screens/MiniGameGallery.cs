using Korval.Kit;

namespace Korval.Screens;

internal static class MiniGameGallery
{
    public static readonly Entry[] Entries =
    [
        OverLobby("launcher", static host => host.Click("mini games/button")),
        OverLobby("mini-button-list", static host => host.Click("shelf/tlmn")),
        OverLobby("mini-button-chart", static host => host.Click("entries/TopPlayers")),
        OverLobby("mini-button-table", static host => SitDown(host)),
        OverLobby("mini-button-dragged", static host =>
        {
            SitDown(host);
            host.Drag(TestHost.MiddleOf(host.Find("mini games/floating")), new(500, 500), release: false);
        }),
    ];

    private static void SitDown(TestHost host)
    {
        host.Click("shelf/tlmn");
        host.Advance(2);
        host.Click("quick");
        host.Advance(9);
    }

    private static Entry OverLobby(string name, Action<TestHost> open) => new(name, client =>
    {
        client.LogIn();
        client.Host.Advance(1);
        open(client.Host);
        client.Host.Advance(0.8);
    }, Whole: true);
}

using Korval.Kit;
using Korval.Lobby;

namespace Korval.Screens;

internal static class LobbyGallery
{
    public static readonly Entry[] Entries =
    [
        new("lobby", client => Enter(client).Advance(5)),
        new("lobby-guest", client => Open(client).Advance(0.5)),
        new("lobby-jackpots", client =>
        {
            Enter(client).Advance(1);
            client.Host.Click("floating/jackpots");
            client.Host.Advance(2);
        }),
        new("top-players", client =>
        {
            Enter(client).Advance(1);
            client.Host.Click("entries/TopPlayers");
            client.Host.Advance(2);
        }),
    ];

    private static TestHost Open(TestClient client)
    {
        LobbyScreens.Add(client.Host.Host);
        client.Host.Host.Scenes.Load(LobbyScreens.Lobby);
        return client.Host;
    }

    private static TestHost Enter(TestClient client)
    {
        Open(client).Advance(0.1);
        Practice.Account account = client.Server.Accounts.Create("maytrang", "matkhau1");
        (account.DisplayName, account.Gold) = ("Mây Trắng", 1_234_567);
        client.LogIn();
        return client.Host;
    }
}

using Korval.Common;
using Korval.Engine;
using Korval.Games.CaoThap;
using Korval.Games.Feast;
using Korval.Kit;
using Korval.MiniGames;

namespace Korval.Screens;

internal static class MiniGameGallery
{
    public static readonly Entry[] Entries =
    [
        OverLobby("launcher", static host => host.Click("mini games/button")),
        OverLobby("launcher-won", static host =>
        {
            host.Click("mini games/button");
            host.Engine.Get<DiceRound>().End(0);
        }),
        OverLobby("mini-button-list", static host => host.Click("shelf/tlmn")),
        OverLobby("mini-button-chart", static host => host.Click("entries/TopPlayers")),
        OverLobby("mini-button-table", static host => SitDown(host)),
        OverLobby("mini-button-dragged", static host =>
        {
            SitDown(host);
            host.Drag(TestHost.MiddleOf(host.Find("mini games/floating")), new(500, 500), release: false);
        }),
        OverLobby("minis-over-table", static host =>
        {
            SitDown(host);
            host.Engine.Get<GameRegistry>().OpenWindow(FeastGame.Info.Id);
            host.Engine.Get<GameRegistry>().OpenWindow(CaoThapGame.Info.Id);
            host.Advance(0.5);
            host.Click("Windows/caothap/start");
            host.Advance(2);
        }),
        Sample("mini-sample", static host => host.Click("Windows/war/spin"), 3),
        Sample("mini-win", static host => host.Click("Windows/war/spin"), 2.6, draws: 777),
        Sample("mini-waits", static host => host.Click("Windows/war/spin"), 0.5),
        Sample("mini-lists", static host => host.Click("Windows/war/best wins button"), 0.6),
        Compact("launcher-compact", new(1600, 520)),
        Compact("launcher-compact-left", new(100, 820)),
    ];

    /// <summary>What all small games share, round a game made for it.</summary>
    private static Entry Sample(string name, Action<TestHost> press, double seconds, int draws = 940) => new(name, client =>
    {
        client.LogIn();
        SampleGame.Serve(client.Server, _ => draws);
        client.Host.Engine.AddGame(SampleGame.Info, SampleGame.Make);
        client.Games.OpenWindow(SampleGame.Code);
        client.Host.Advance(0.5);
        press(client.Host);
        client.Host.Advance(seconds);
    }, Whole: true);

    private static Entry Compact(string name, System.Numerics.Vector2 button) => new(name, client =>
    {
        client.LogIn();
        client.Host.Show(new("table", Box.FillParent, new Picture("places/table-jade"))).SendToBack();
        client.Host.Engine.Add(new SoundManager(client.Host.Engine));
        BlankGames.Add(client.Host.Engine);
        MiniGameScreens.Add(client.Host.Engine, compact: true);
        client.Host.Advance(0.5);
        client.Host.Drag(TestHost.MiddleOf(client.Host.Find("mini games/floating")), button);
        client.Host.Advance(0.5);
        client.Host.Click("mini games/button");
        client.Host.Advance(0.8);
    });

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

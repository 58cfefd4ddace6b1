using Korval.Games.TaiXiu;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>Tài Xỉu in each part of its round.</summary>
internal static class TaiXiuGallery
{
    public static readonly Entry[] Entries =
    [
        Open("taixiu", RoundPhase.Bet, 26),
        Open("taixiu-prepare", RoundPhase.Prepare, 1),
        Open("taixiu-keypad", RoundPhase.Bet, 20, host =>
        {
            Bet(host, 50_000);
            host.Click("tai/enter");
            host.Advance(0.4);
            host.Engine.Input.Type("250000");
        }),
        Open("taixiu-chip", RoundPhase.Bet, 41, host => host.Click("chip4")),
        Open("taixiu-shake", RoundPhase.BetsClosed, 1.9),
        Open("taixiu-still", RoundPhase.BetsClosed, 4),
        Open("taixiu-open", RoundPhase.ShowResult, 2, host =>
        {
            System.Numerics.Vector2 at = TestHost.MiddleOf(host.Find("bowl"));
            host.Drag(at, at + new System.Numerics.Vector2(134, -14), release: false);
            host.Advance(0.2);
        }, molds: true),
        Open("taixiu-result", RoundPhase.ShowResult, 3.05, bets: true),
        Open("taixiu-result-late", RoundPhase.ShowResult, 5, bets: true),
        Open("taixiu-board", RoundPhase.Bet, 10, host => host.Click("trend")),
        Open("taixiu-detail", RoundPhase.Bet, 10, host => host.Click("cell4")),
        Open("taixiu-guide", RoundPhase.Bet, 10, host => host.Click("guide button")),
        Open("taixiu-history-empty", RoundPhase.Bet, 10, host => host.Click("history button")),
        Open("taixiu-history", RoundPhase.Bet, 10, host =>
        {
            for (int i = 0; i < 3; i++)
            {
                Bet(host, 100_000, i % 2 == 0 ? "tai" : "xiu");
                host.Until(() => host.Engine.Get<TaiXiuRound>().Phase == RoundPhase.Prepare, limit: 90);
                host.Until(() => host.Engine.Get<TaiXiuRound>().Phase == RoundPhase.Bet, limit: 90);
            }

            host.Click("history button");
        }),
        Open("taixiu-chat", RoundPhase.Bet, 5, static host =>
        {
            host.Click("Windows/taixiu/chat");
            host.Advance(1); // it rolls down to what was said last
        }),
        Open("taixiu-chat-quick", RoundPhase.Bet, 5, static host =>
        {
            host.Click("Windows/taixiu/chat");
            host.Advance(0.3);
            host.Click("chatTX/phrases");
        }),
        Open("taixiu-chat-down", RoundPhase.Bet, 5, static host =>
        {
            host.Click("Windows/taixiu/chat");
            host.Advance(0.3);
            host.Click("chatTX/handle");
            host.Advance(10); // somebody speaks
        }),
        Open("taixiu-table", RoundPhase.Bet, 5, SitDown),
        Open("taixiu-table-chat", RoundPhase.Bet, 5, static host =>
        {
            SitDown(host);
            host.Click("Windows/taixiu/chat");
        }),
        Open("taixiu-table-board", RoundPhase.Bet, 10, host =>
        {
            SitDown(host);
            host.Click("trend");
        }),
        Open("taixiu-table-history", RoundPhase.Bet, 10, host =>
        {
            Bet(host, 100_000);
            host.Until(() => host.Engine.Get<TaiXiuRound>().Phase == RoundPhase.Prepare, limit: 90);
            SitDown(host);
            host.Click("Windows/taixiu/history button");
        }),
        Open("taixiu-table-keypad", RoundPhase.Bet, 5, host =>
        {
            SitDown(host);
            host.Click("tai/enter");
        }),
        Film("film-taixiu-shake", RoundPhase.BetsClosed, 0.05, 1.9),
        Film("film-taixiu-opens", RoundPhase.ShowResult, 1.25, 0.75),
        Film("film-taixiu-won", RoundPhase.ShowResult, 1.6, 1.9),
        Button("mini-button-seconds", RoundPhase.Bet, 34),
        Button("mini-button-last", RoundPhase.Bet, 46.2),
        Button("mini-button-result", RoundPhase.ShowResult, 1.1),
        Button("launcher-seconds", RoundPhase.Bet, 10, "mini games/button"),
    ];

    /// <summary>The floating button, which follows the round while the window is closed.</summary>
    private static Entry Button(string name, RoundPhase phase, double seconds, string press = "") => new(name, client =>
    {
        client.LogIn();
        client.Host.Until(() => client.Host.Engine.Get<TaiXiuRound>().Phase == phase, limit: 90);
        client.Host.Advance(seconds);
        if (press.Length > 0)
        {
            client.Host.Click(press);
            client.Host.Advance(0.8);
        }
    }, Whole: true);

    private static Entry Film(string name, RoundPhase phase, double from, double seconds) =>
        Open(name, phase, from, bets: true, wait: 0) with { Film = new(seconds, Engine.Box.On(303, 150, 1100, 640)) };

    private static void SitDown(TestHost host)
    {
        host.Click("Windows/taixiu/close");
        host.Advance(0.4);
        host.Click("shelf/tlmn");
        host.Advance(2);
        host.Click("quick");
        host.Advance(9);
        host.Click("mini games/button");
        host.Advance(0.8);
        host.Click("mini games/taixiu");
        host.Advance(0.5);
    }

    private static void Bet(TestHost host, int gold, string side = "tai")
    {
        host.Click(side + "/enter");
        host.Advance(0.4);
        host.Engine.Input.Type($"{gold}");
        host.PressKey(Engine.Key.Enter);
        host.Advance(0.4);
    }

    private static Entry Open(string name, RoundPhase phase, double seconds, Action<TestHost>? then = null, bool molds = false, bool bets = false, double wait = 0.4) => new(name, client =>
    {
        client.LogIn(withWindow: true);
        TestHost host = client.Host;
        host.Advance(1);
        TaiXiuRound round = host.Engine.Get<TaiXiuRound>();
        if (molds)
        {
            host.Click("molding");
        }

        if (bets)
        {
            host.Until(() => round.Phase == RoundPhase.Bet, limit: 90);
            Bet(host, 280_000);
            Bet(host, 20_000, "xiu");
        }

        host.Until(() => round.Phase == phase, limit: 90);
        host.Advance(seconds);
        then?.Invoke(host);
        host.Advance(wait);
    }, Whole: true);
}

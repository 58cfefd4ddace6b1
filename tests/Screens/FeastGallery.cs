using Korval.Games.Feast;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>Bầu Cua in each stage of its round. The dice of the practice server are the same each time.</summary>
internal static class FeastGallery
{
    private static readonly Engine.Box window = Engine.Box.On(250, 90, 1230, 730);

    public static readonly Entry[] Entries =
    [
        Open("feast-prepare", RoundStage.Prepare, 1, static _ => { }),
        Open("feast", RoundStage.Bet, 3, static host =>
        {
            Bet(host);
            Press(host, "own chip");
            host.Engine.Input.Type("250000");
        }),
        Open("feast-own-chip", RoundStage.Bet, 3, static host =>
        {
            Press(host, "own chip");
            host.Engine.Input.Type("250000");
            host.PressKey(Engine.Key.Enter);
            Press(host, "rooster");
        }),
        Open("feast-shake", RoundStage.Shake, 2, static _ => { }),
        Open("feast-result", RoundStage.Result, 2.4, static _ => { }, bets: true),
        Open("feast-chat", RoundStage.Bet, 2, static host => Press(host, "chat")),
        Open("feast-hundred", RoundStage.Bet, 2, static host => Press(host, "hundred rounds button")),
        Open("feast-guide", RoundStage.Bet, 2, static host => Press(host, "guide button")),
        Open("feast-history", RoundStage.Prepare, 1, static host => Press(host, "history button"), bets: true),
        Open("film-feast-shake", RoundStage.Shake, 0, static _ => { }, wait: 0) with { Film = new(0.95, window) },
        Open("film-feast-result", RoundStage.Result, 0, static _ => { }, bets: true, wait: 0) with { Film = new(1.95, window) },
    ];

    private static void Press(TestHost host, string what) => host.Click("Windows/baucua/" + what);

    private static void Bet(TestHost host)
    {
        Press(host, "chip3");
        Press(host, "gourd");
        Press(host, "chip4");
        Press(host, "crab");
        Press(host, "crab");
        Press(host, "accept");
        host.Advance(0.5);
        Press(host, "deer");
    }

    private static Entry Open(string name, RoundStage stage, double seconds, Action<TestHost> then, bool bets = false, double wait = 0.5) => new(name, client =>
    {
        client.LogIn();
        TestHost host = client.Host;
        client.Games.OpenWindow(FeastGame.Info.Id);
        host.Advance(0.6);
        FeastRound round = host.Engine.Get<FeastRound>();
        if (bets)
        {
            host.Until(() => round.Stage == RoundStage.Bet, limit: 90);
            Bet(host);
            Press(host, "rebet");
            Press(host, "shrimp");
            Press(host, "fish");
            Press(host, "rooster");
            Press(host, "accept");
            host.Until(() => round.Stage == RoundStage.Shake, limit: 90);
        }

        host.Until(() => round.Stage == stage, limit: 90);
        host.Advance(seconds);
        then(host);
        host.Advance(wait);
    }, Whole: true);
}

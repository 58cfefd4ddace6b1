using Korval.Games.Heroes;
using Korval.Kit;
using Korval.Practice;

namespace Korval.Screens;

/// <summary>Siêu anh hùng with spins that are drawn for it.</summary>
internal static class HeroesGallery
{
    // Down the first reel, then down the second: three lotus, four, five times lightning, two lines with free spins, four buffaloes.
    private static readonly SlotPlay
        lotus = new(3, 6, 8, 8, 4, 5, 1, 9, 8, 7, 2, 6, 5, 7, 1),
        four = new(3, 6, 8, 8, 4, 5, 1, 9, 8, 8, 2, 6, 5, 7, 1),
        lightning = new(3, 9, 5, 2, 9, 8, 9, 7, 4, 2, 9, 1, 7, 9, 1),
        two = new(4, 6, 9, 5, 4, 6, 7, 4, 6, 7, 4, 7, 3, 4, 1),
        mine = new(7, 8, 8, 9, 7, 6, 4, 4, 7, 5, 7, 7, 9, 2, 3),
        nothing = new(3, 6, 8, 7, 4, 5, 1, 9, 8, 8, 2, 6, 5, 7, 1);

    public static readonly Entry[] Entries =
    [
        Open("heroes-bets", lotus, 0, press: null),
        Open("heroes", lotus, 4),
        Open("heroes-runs", lotus, 0.9),
        Open("heroes-lost", nothing, 3.5),
        Open("heroes-free", two, 5.6),
        Open("heroes-bigwin", four, 6),
        Open("heroes-jackpot", lightning, 9),
        Open("heroes-bigwin-free", four with { Free = 5 }, 6),
        Open("heroes-goldrush", mine, 6),
        Open("heroes-lines", lotus, 0.5, press: "strip/lines/open"),
        Open("heroes-guide", lotus, 0.5, press: "guide button"),
        Open("heroes-history", lotus, 0.5, press: "history button"),
        Open("heroes-achievements", lotus, 0.5, press: "history button", then: "history/pages/tab1"),
        Open("heroes-wins", lotus, 0.5, press: "best wins button"),
        Open("film-heroes-stops", lotus, 2, seconds: 1.95),
        Open("film-heroes-wins", lotus, 2.7, seconds: 1.95),
        Open("film-heroes-storm", two, 2.4, seconds: 0.95),
        Open("film-heroes-bigwin", four, 2.5, seconds: 1.95),
    ];

    /// <param name="name">Of the picture.</param>
    /// <param name="play">What the server draws.</param>
    /// <param name="after">Seconds after the press.</param>
    /// <param name="press">None leaves the choice of stakes open.</param>
    /// <param name="then">A further press.</param>
    /// <param name="seconds">How long it is filmed.</param>
    private static Entry Open(string name, SlotPlay play, double after, string? press = "strip/spin", string? then = null, double seconds = 0) => new(name, client =>
    {
        Account player = client.LogIn();
        foreach (int won in (int[])[0, 0, 34_000, 0, 0, 61_000, 28_000, 0, 0, 0, 33_000, 0, 46_000, 0])
        {
            client.Server.History.AddPlay(player, HeroesGame.Info.ServerKey, HeroesGame.Info.Name, 20_000, won - 20_000);
        }

        client.Server.OnPlayerCommand("RIDERIR.START", (player, _) => play.Paid(HeroesSlot.Rules, 10_000, client.Server.Jackpots[HeroesSlot.Code, 10_000]).Answer(player, "RIDERIR.START"));
        client.Host.Engine.Preferences.Set("needGuide", 2);
        client.Host.Engine.Scenes.Load("Chest");
        client.Host.Advance(3);
        if (press != null)
        {
            client.Host.Click("bets/window/bet 10000");
            client.Host.Advance(0.4);
            client.Host.Click("chest/" + press);
            client.Host.Advance(after);
        }

        if (then != null)
        {
            client.Host.Click(then);
            client.Host.Advance(0.5);
        }
    }, Whole: true, seconds > 0 ? new(seconds) : null);
}

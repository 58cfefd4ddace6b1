using Korval.Games.Heroes;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>Siêu anh hùng with spins that are drawn for it.</summary>
internal static class HeroesGallery
{
    // Down the first reel, then down the second.
    private static readonly SlotPlay
        lotus = new(3, 6, 8, 8, 4, 5, 1, 9, 8, 8, 2, 6, 5, 7, 1) { Won = 800_000, Lines = [(9, 8, 4)] },
        two = new(9, 6, 3, 4, 6, 9, 9, 6, 8, 5, 2, 7, 7, 1, 4) { Won = 1_120_000, Free = 8, Lines = [(1, 6, 3), (8, 9, 3)] },
        nothing = new(3, 6, 8, 7, 4, 5, 1, 9, 8, 8, 2, 6, 5, 7, 1);

    public static readonly Entry[] Entries =
    [
        Open("heroes-bets", lotus, 0, press: null),
        Open("heroes", lotus, 4),
        Open("heroes-runs", lotus, 0.9),
        Open("heroes-lost", nothing, 3.5),
        Open("heroes-free", two, 5.6),
        Open("heroes-bigwin", lotus with { Won = 5_000_000, Big = true }, 6),
        Open("heroes-jackpot", lotus with { Won = 21_760_000, Jackpot = true }, 6),
        Open("heroes-bigwin-free", lotus with { Won = 5_000_000, Big = true, Free = 5 }, 6),
        Open("heroes-goldrush", lotus with { Bonus = 5 }, 6),
        Open("heroes-lines", lotus, 0.5, press: "strip/lines/open"),
        Open("heroes-guide", lotus, 0.5, press: "guide button"),
        Open("heroes-history", lotus, 0.5, press: "history button"),
        Open("heroes-achievements", lotus, 0.5, press: "history button", then: "history/pages/tab1"),
        Open("heroes-wins", lotus, 0.5, press: "best wins button"),
        Open("film-heroes-stops", lotus, 2, seconds: 1.95),
        Open("film-heroes-wins", lotus, 2.7, seconds: 1.95),
        Open("film-heroes-storm", two, 4.7, seconds: 0.95),
        Open("film-heroes-bigwin", lotus with { Won = 5_000_000, Big = true }, 2.5, seconds: 1.95),
    ];

    /// <param name="name">Of the picture.</param>
    /// <param name="play">What the server draws.</param>
    /// <param name="after">Seconds after the press.</param>
    /// <param name="press">None leaves the choice of stakes open.</param>
    /// <param name="then">A further press.</param>
    /// <param name="seconds">How long it is filmed.</param>
    private static Entry Open(string name, SlotPlay play, double after, string? press = "strip/spin", string? then = null, double seconds = 0) => new(name, client =>
    {
        Korval.Practice.Account player = client.LogIn();
        foreach (int won in (int[])[0, 0, 34_000, 0, 0, 61_000, 28_000, 0, 0, 0, 33_000, 0, 46_000, 0])
        {
            client.Server.History.Add(player, HeroesGame.Info.Key, HeroesGame.Info.Name, 20_000, won - 20_000);
        }

        client.Server.OnPlayer("RIDERIR.START", (player, _) => play.Answer(player, "RIDERIR.START"));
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

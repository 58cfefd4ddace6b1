/*
 * Prepares pictures and films of the Heroes slot with scripted spins, so that each entry shows a
 * known outcome. CreateEntry logs in, fills the history, scripts the reply to the spin command and
 * loads the scene; then it selects the bet of 10,000 and clicks a node, by default the spin
 * button. The script and the preference are set before the scene loads. A film, if wanted, starts
 * where the preparation ends.
 */
using Korval.Games.Heroes;
using Korval.Kit;
using Korval.Practice;

namespace Korval.Screens;

/// <summary>The slot Siêu anh hùng. Each entry sets the symbols of a spin.</summary>
internal static class HeroesGallery
{
    // The symbols on the first reel from top to bottom, then those on the second reel, and so on.
    private static readonly ScriptedSpin
        threeLotusSpin = new(3, 6, 8, 8, 4, 5, 1, 9, 8, 7, 2, 6, 5, 7, 1),
        fourLotusSpin = new(3, 6, 8, 8, 4, 5, 1, 9, 8, 8, 2, 6, 5, 7, 1),
        fiveLightningsSpin = new(3, 9, 5, 2, 9, 8, 9, 7, 4, 2, 9, 1, 7, 9, 1),
        spinWinningFreeSpins = new(4, 6, 9, 5, 4, 6, 7, 4, 6, 7, 4, 7, 3, 4, 1),
        spinWinningBonusGame = new(7, 8, 8, 9, 7, 6, 4, 4, 7, 5, 7, 7, 9, 2, 3),
        losingSpin = new(3, 6, 8, 7, 4, 5, 1, 9, 8, 8, 2, 6, 5, 7, 1);

    /// <summary>
    /// The wait counts from the click on clickPath, so the same spin gives several moments:
    /// threeLotusSpin is shown after 0.9 s and after 4 s. "film-heroes-wins" begins 2.7 s after the
    /// click and runs 1.95 s, which makes 40 pictures. Entries that click another node than
    /// "strip/spin" never request their spin.
    /// </summary>
    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("heroes-bets", threeLotusSpin, 0, clickPath: null),
        CreateEntry("heroes", threeLotusSpin, 4),
        CreateEntry("heroes-runs", threeLotusSpin, 0.9),
        CreateEntry("heroes-lost", losingSpin, 3.5),
        CreateEntry("heroes-free", spinWinningFreeSpins, 5.6),
        CreateEntry("heroes-bigwin", fourLotusSpin, 6),
        CreateEntry("heroes-jackpot", fiveLightningsSpin, 9),
        CreateEntry("heroes-bigwin-free", fourLotusSpin with { RemainingFreeSpins = 5 }, 6),
        CreateEntry("heroes-goldrush", spinWinningBonusGame, 6),
        CreateEntry("heroes-lines", threeLotusSpin, 0.5, clickPath: "strip/lines/open"),
        CreateEntry("heroes-guide", threeLotusSpin, 0.5, clickPath: "guide button"),
        CreateEntry("heroes-history", threeLotusSpin, 0.5, clickPath: "history button"),
        CreateEntry("heroes-achievements", threeLotusSpin, 0.5, clickPath: "history button", secondClickPath: "history/pages/tab1"),
        CreateEntry("heroes-wins", threeLotusSpin, 0.5, clickPath: "best wins button"),
        CreateEntry("film-heroes-stops", threeLotusSpin, 2, filmSeconds: 1.95),
        CreateEntry("film-heroes-wins", threeLotusSpin, 2.7, filmSeconds: 1.95),
        CreateEntry("film-heroes-storm", spinWinningFreeSpins, 2.4, filmSeconds: 0.95),
        CreateEntry("film-heroes-bigwin", fourLotusSpin, 2.5, filmSeconds: 1.95),
    ];

    /// <param name="clickPath">The first node to click. If null, the picture shows the panel in which the player selects a bet.</param>
    /// <param name="filmSeconds">Duration of the film. If 0, the entry is a single picture.</param>
    private static GalleryEntry CreateEntry(string name, ScriptedSpin spin, double waitSeconds, string? clickPath = "strip/spin", string? secondClickPath = null, double filmSeconds = 0) => new(name, client =>
    {
        Account player = client.LogIn();
        foreach (int winAmount in (int[])[0, 0, 34_000, 0, 0, 61_000, 28_000, 0, 0, 0, 33_000, 0, 46_000, 0])
        {
            // The last argument is the net result after a stake of 20,000: a win of 34,000 is
            // entered as 14,000, and a win of 0 as -20,000.
            client.Server.History.AddEntry(player, HeroesGame.Info.ServerKey, HeroesGame.Info.Name, 20_000, winAmount - 20_000);
        }

        // The prizes are worked out when the command arrives, with the jackpot as it stands then.
        // The 10,000 has to match the bet clicked below, or the reply would pay for a different
        // bet.
        client.Server.OnPlayerCommand("RIDERIR.START", (player, _) => spin.WithPrizes(HeroesSlot.Rules, 10_000, client.Server.Jackpots[HeroesSlot.Code, 10_000]).SendReply(player, "RIDERIR.START"));
        client.Host.Engine.Preferences.Set("needGuide", 2);
        client.Host.Engine.Scenes.Load("Chest");
        client.Host.Advance(3);
        // Without a click path the bet panel stays open and waitSeconds isn't used.
        if (clickPath != null)
        {
            client.Host.Click("bets/window/bet 10000");
            client.Host.Advance(0.4);
            // This path is relative to "chest/", but secondClickPath is passed to Click as it is.
            client.Host.Click("chest/" + clickPath);
            client.Host.Advance(waitSeconds);
        }

        if (secondClickPath != null)
        {
            client.Host.Click(secondClickPath);
            client.Host.Advance(0.5);
        }
    }, UsesFullClient: true, filmSeconds > 0 ? new(filmSeconds) : null);
}

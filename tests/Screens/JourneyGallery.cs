/*
 * Drives a test client into chosen moments of the slot in the scene "Fish" and offers each moment
 * as a named gallery entry. CreateEntry does the basic run: log in, script the server's answer to
 * a spin, load the scene, pick a bet, click, and let a number of seconds pass. The other helpers
 * copy such an entry and wrap its Prepare, so their extra steps come before or after that run.
 * Server commands have to be registered before the click that sends them. Entries with a Film go
 * on from the moment at which Prepare ends.
 */
using Korval.Engine;
using Korval.Kit;
using Korval.Practice;

namespace Korval.Screens;

/// <summary>The slot Tây du ký. Each entry sets the symbols of a spin.</summary>
internal static class JourneyGallery
{
    // The symbols on the first reel from top to bottom, then those on the second reel, and so on.
    private static readonly ScriptedSpin
        threeInLineSpin = new(5, 8, 3, 2, 1, 8, 7, 4, 8, 3, 9, 4, 6, 2, 5),
        fourInLineSpin = new(5, 8, 3, 2, 1, 8, 7, 4, 8, 3, 9, 8, 6, 2, 5),
        fiveKingsSpin = new(3, 9, 5, 9, 8, 8, 8, 7, 9, 9, 8, 1, 7, 9, 1),
        spinWinningFreeSpins = new(6, 4, 2, 1, 6, 2, 6, 6, 2, 4, 6, 5, 2, 2, 8),
        spinWinningEightBalls = new(6, 6, 5, 8, 9, 5, 6, 5, 2, 5, 5, 2, 2, 2, 3),
        losingSpin = new(5, 8, 3, 2, 1, 6, 7, 4, 9, 3, 9, 8, 6, 2, 5);

    /// <summary>
    /// Static fields are initialised in the order of the text, so the spins must stay above this
    /// array: CreateEntry takes their values while the array is built, and further down they would
    /// still be null.
    /// </summary>
    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("journey-bets", null, 0),
        CreateEntry("journey-first", null, 0),
        CreateEntry("journey-first-lines", null, 0),
        CreateEntry("journey", threeInLineSpin, 3),
        CreateEntry("journey-runs", threeInLineSpin, 0.9),
        CreateEntry("journey-lost", losingSpin, 3),
        AddStep(CreateEntry("journey-free", spinWinningFreeSpins, 6.2), static client =>
        {
            client.Host.Click("strip/spin"); // with the first free spin, the background changes from day to night
            client.Host.Advance(5.6);
        }),
        CreateEntry("journey-bigwin", fourInLineSpin, 4.8),
        CreateEntry("journey-jackpot", fiveKingsSpin, 7.5),
        CreateBallGameEntry("journey-balls-start", 4.5 + 3),
        CreateBallGameEntry("journey-balls-rolls", 4.5 + 15 + 2 + 9),
        CreateBallGameEntry("journey-balls-waits", 4.5 + 16),
        CreateBallGameEntry("journey-balls", 6, static client => DropBalls(client, 3)),
        CreateBallGameEntry("journey-balls-end", 6, static client =>
        {
            // Eight rounds take 7 × 2.8 + 1.6 = 21.2 seconds, and the 4 seconds after them leave
            // time for what follows the last ball.
            DropBalls(client, 8);
            client.Host.Advance(4);
        }),
        CreateBallGameEntry("journey-balls-total", 6, static client =>
        {
            client.Host.Click("balls/open all");
            // The condition looks the node up anew on each check, so the wait ends when the ball
            // game has left the tree, however long that takes. The 2.5 seconds then count from
            // that moment.
            client.Host.AdvanceUntil(() => client.Host.Root.Find("fish/balls") == null);
            client.Host.Advance(2.5);
        }),
        CreateFilm("film-journey-starts", 0, 0.75),
        CreateFilm("film-journey-stops", 1.5, 1.95),
        CreateFilm("film-journey-wins", 2.1, 1.95),
        CreateFilm("film-journey-night", 0, 0.95, isFreeSpin: true),
        new("film-journey-again", static client =>
        {
            // CreateEntry doesn't fit here, because it loads the scene just once. This entry
            // visits the game, goes back to the lobby and enters again through the shelf, so that
            // the film shows a second visit.
            client.LogIn();
            client.Host.Engine.Preferences.Set("needGuide", 2);
            foreach (string scene in new[] { "Fish", "Lobby" })
            {
                client.Host.Engine.Scenes.Load(scene);
                client.Host.Advance(4);
            }

            client.Host.Click("shelf/fish"); // only the first visit shows the loading screen
        }, UsesFullClient: true, new(0.95)),
        CreateEntry("film-journey-jackpot", fiveKingsSpin, 5.3) with { Film = new(2.35) },
        CreateEntry("film-journey-peeks", null, 0, clickPath: "best wins button") with { Film = new(0.55) },
        CreateBallGameEntry("film-journey-balls-come", 4.3) with { Film = new(0.75) },
        CreateBallGameEntry("film-journey-ball", 6, static client => client.Host.Click("balls/strip/drop")) with { Film = new(0.75) },
        CreateBallGameEntry("film-journey-ball-lands", 6, static client =>
        {
            // The film starts right after the second click, whereas the entry before this one
            // starts filming at the first.
            client.Host.Click("balls/strip/drop");
            client.Host.Advance(1.2);
            client.Host.Click("balls/strip/drop");
        }) with { Film = new(0.95) },
        CreateBallGameEntry("film-journey-total", 6, static client =>
        {
            client.Host.Click("balls/open all");
            client.Host.Advance(0.1);
        }) with { Film = new(1.15) },
        CreateEntry("journey-lines", null, 0.5, clickPath: "strip/lines/open"),
        CreateEntry("journey-guide", null, 0.5, clickPath: "guide button"),
        CreateEntry("journey-history", null, 0.5, clickPath: "history button"),
        CreateEntry("journey-wins", null, 0.5, clickPath: "best wins button"),
    ];

    /// <summary>
    /// Plays the given number of rounds, each with two clicks on the same button 0.8 seconds apart.
    /// The ball game must already be open.
    /// </summary>
    private static void DropBalls(TestClient client, int count)
    {
        for (int i = 0; i < count; i++)
        {
            client.Host.Click("balls/strip/drop");
            client.Host.Advance(0.8);
            client.Host.Click("balls/strip/drop");
            // Between rounds 2 seconds pass, but after the last one just 0.8, so that the picture
            // still catches its end. Three rounds take 2.8 + 2.8 + 1.6 = 7.2 seconds.
            client.Host.Advance(i < count - 1 ? 2 : 0.8);
        }
    }

    /// <summary>
    /// Returns a copy that runs the step after the entry's own preparation. The lambda calls
    /// Prepare of the entry passed in, not of the copy, so it doesn't call itself.
    /// </summary>
    private static GalleryEntry AddStep(GalleryEntry entry, Action<TestClient> step) => entry with
    {
        Prepare = client =>
        {
            entry.Prepare(client);
            step(client);
        },
    };

    private static GalleryEntry CreateFilm(string name, double startSeconds, double filmSeconds, bool isFreeSpin = false)
    {
        // The "with" makes a copy, so the spin shared with other entries keeps its own number of
        // free spins.
        GalleryEntry entry = CreateEntry(name, threeInLineSpin with { RemainingFreeSpins = isFreeSpin ? 5 : 0 }, startSeconds);
        return entry with
        {
            Prepare = client =>
            {
                entry.Prepare(client);
                if (isFreeSpin)
                {
                    // The first spin, which reports 5 remaining free spins, gets 6 seconds to
                    // finish. The film then starts at the click for the next spin, not at
                    // startSeconds after the first.
                    client.Host.Advance(6);
                    client.Host.Click("strip/spin");
                }
            },
            Film = new(filmSeconds),
        };
    }

    /// <summary>
    /// Both waitSeconds and the times inside afterOpening follow the click on the spin button:
    /// first waitSeconds pass, then afterOpening runs, if there is one.
    /// </summary>
    private static GalleryEntry CreateBallGameEntry(string name, double waitSeconds, Action<TestClient>? afterOpening = null)
    {
        GalleryEntry entry = CreateEntry(name, spinWinningEightBalls, waitSeconds);
        return entry with
        {
            Prepare = client =>
            {
                int[] ballPrizes = [50_000, 20_000, 500_000];
                // The count lives inside Prepare, so each run begins with the first prize again.
                // The prizes repeat after three balls: the third pays 500,000 and the fourth
                // 50,000.
                int ballCount = 0;
                client.Server.OnPlayerCommand("DROPBALL.START", (player, _) =>
                {
                    int prize = ballPrizes[ballCount++ % 3];
                    // The cashier gets the same amount that the reply names, and gets it before
                    // the reply goes out.
                    client.Server.Cashier.Pay(player.Player, prize);
                    player.Reply("DROPBALL.START", reply => reply.WriteInt(prize).WriteInt(0).WriteByte(0));
                });
                // The answer is a fixed number, whichever balls were dropped before.
                client.Server.OnPlayerCommand("DROPBALL.SHOWUP", static (player, _) => player.Reply("DROPBALL.SHOWUP", static reply => reply.WriteInt(1_910_000)));
                // The commands above must be registered by now, because this call already spins
                // and waits, and the ball game can open during that wait.
                entry.Prepare(client);
                afterOpening?.Invoke(client);
            },
        };
    }

    /// <summary>
    /// The spin may be null for entries whose clicks don't start a spin. If "69C.START" arrived all
    /// the same, the handler would fail on the null.
    /// </summary>
    private static GalleryEntry CreateEntry(string name, ScriptedSpin? spin, double waitSeconds, string clickPath = "spin") => new(name, client =>
    {
        client.LogIn();
        // The 10,000 here must match the bet button clicked below, since prizes and jackpot are
        // worked out for that bet. The jackpot is read when the command arrives, not when it is
        // registered.
        client.Server.OnPlayerCommand("69C.START", (player, _) => spin!.WithPrizes(JourneySlot.Rules, 10_000, client.Server.Jackpots[JourneySlot.Code, 10_000]).SendReply(player, "69C.START"));
        // Has to be set before the scene loads. Names that start with "journey-first" get 0 and
        // see the guide for new players; the others get 2 and can click the bets at once.
        client.Host.Engine.Preferences.Set("needGuide", name.StartsWith("journey-first", StringComparison.Ordinal) ? 0 : 2);
        client.Host.Engine.Scenes.Load("Fish");
        client.Host.Advance(name == "journey-first" ? 6 : 4); // the text of the guide for new players appears letter by letter, which takes longer
        if (name == "journey-first-lines")
        {
            client.Host.Click("first guide/spot");
            client.Host.Advance(0.4);
            client.Host.Click("first guide/spot");
            client.Host.Advance(3);
        }
        else if (name is not ("journey-bets" or "journey-first"))
        {
            // The three entries "journey-bets", "journey-first" and "journey-first-lines" don't
            // get here, so waitSeconds has no effect on them.
            client.Host.Click("bets/window/bet 10000");
            client.Host.Advance(0.4);
            // The path is relative to the game's node: "strip/lines/open" becomes
            // "fish/strip/lines/open".
            client.Host.Click("fish/" + clickPath);
            client.Host.Advance(waitSeconds);
        }
    }, UsesFullClient: true);
}

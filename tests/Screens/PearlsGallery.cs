/*
 * Builds the gallery entries for a slot game, each pairing a name with a callback that brings a
 * test client to the moment to be drawn. The callback logs in, installs scripted replies to the
 * player commands, adds the game, loads its scene and then clicks through it while moving the test
 * clock forward. Nothing is drawn here: the state left when the callback returns is what the
 * picture or the first film frame shows. The replies are installed before the scene loads and
 * before the first click, so they are in place when a command arrives.
 */
using Korval.Games.Pearls;
using Korval.Kit;
using Korval.Practice;
using static Korval.Engine.Box;

namespace Korval.Screens;

/// <summary>The slot Ngọc rồng. Each entry sets the symbols of a spin.</summary>
internal static class PearlsGallery
{
    // The symbols on the first reel from top to bottom, then those on the second reel, and so on.
    private static readonly ScriptedSpin
        winningSpin = new(1, 2, 5, 2, 1, 8, 8, 7, 1, 2, 1, 4, 1, 7, 6),
        bigWinSpin = new(8, 5, 4, 2, 8, 1, 1, 3, 8, 1, 8, 4, 8, 1, 9),
        jackpotSpin = new(9, 2, 5, 2, 9, 8, 8, 7, 9, 2, 9, 1, 9, 7, 1),
        losingSpin = new(5, 9, 3, 2, 9, 6, 7, 4, 1, 3, 8, 5, 6, 2, 5);

    /// <summary>
    /// The rows are sent in this order, newest first. The top balance follows from the row below
    /// it: 484567 + 750000 = 1234567.
    /// </summary>
    private static readonly (long PlayId, string Time, string Bet, string GoldChange, string Balance)[] playHistory =
    [
        (204815, "15-08 21:04", "10000", "750000", "1234567"), (204814, "15-08 21:04", "10000", "-200000", "484567"), (204812, "15-08 21:03", "1000", "-20000", "684567"),
        (204809, "15-08 21:02", "500", "45000", "884567"), (204803, "15-08 21:02", "100", "-2000", "839567"), (204798, "15-08 21:01", "500", "-10000", "859567"),
    ];

    /// <summary>
    /// Each row goes out as one string whose six fields are separated by vertical bars, so a bar
    /// inside a field would shift the ones after it.
    /// </summary>
    private static readonly string[] bestWinRows = ["15/08-20:12|haiau_vungtau|10000|35206800|true|false", "14/08-23:40|banhbao|1000|9845120|true|true", "12/08-17:31|giomua|100|1024300|true|false", "11/08-22:58|havy_2001|500|4112000|true|false"];

    /// <summary>
    /// The number is the wait after the click on clickPath, so it picks the moment of the spin that
    /// is shown. Names are more than labels: CreateEntry tests them for "first", a "bets" ending
    /// and "pearls-blind-rooms", so renaming an entry can change its steps.
    /// </summary>
    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("pearls-bets", null, 0),
        CreateEntry("pearls-first-bets", null, 0),
        CreateEntry("pearls-blind-first-bets", null, 0, usesBlindLayout: true),
        CreateEntry("pearls", winningSpin, 3.7),
        CreateEntry("pearls-runs", winningSpin, 1.5),
        CreateEntry("pearls-lost", losingSpin, 3),
        CreateEntry("pearls-free", losingSpin, 1.25, freeSpins: 7),
        CreateEntry("pearls-bigwin", bigWinSpin, 5),
        CreateEntry("pearls-jackpot", jackpotSpin, 5.2),
        CreateEntry("pearls-jackpot-free", jackpotSpin with { RemainingFreeSpins = 10 }, 6),
        CreateEntry("pearls-lines", null, 0.5, clickPath: "strip/lines/open"),
        CreateEntry("pearls-guide", null, 0.5, clickPath: "guide button"),
        CreateEntry("pearls-eggs", null, 0.5, clickPath: "guide button", secondClickPath: "guide/window/eggs"),
        CreateEntry("pearls-history", null, 0.5, clickPath: "history button"),
        CreateEntry("pearls-wins", null, 0.5, clickPath: "best wins button"),
        CreateEntry("film-pearls-string", winningSpin, 2.5) with { Film = new(1, OnCanvas(276, 156, 1154, 594)) },
        CreateEntry("film-pearls-jackpot", jackpotSpin, 2.4) with { Film = new(1.5) },
        CreateEntry("film-pearls-water", winningSpin with { RemainingFreeSpins = 5 }, 2.3) with { Film = new(1) },
        CreateEntry("pearls-blind-rooms", null, 0, usesBlindLayout: true),
        CreateEntry("pearls-blind", winningSpin, 2.3, usesBlindLayout: true),
        CreateEntry("pearls-blind-falls", winningSpin, 0.55, usesBlindLayout: true),
        CreateEntry("pearls-blind-lines", null, 0.5, clickPath: "strip/lines/open", usesBlindLayout: true),
        CreateEntry("pearls-blind-free", winningSpin, 2.3, freeSpins: 7, usesBlindLayout: true),
        CreateEntry("film-pearls-blind", winningSpin, 0, usesBlindLayout: true) with { Film = new(1.8, OnCanvas(276, 136, 1430, 680)) },
        CreateEntry("film-pearls-enter", null, -1, clickPath: "", usesBlindLayout: true) with { Film = new(1) },
    ];

    /// <summary>
    /// A null spin is allowed only for entries that never cause EGYPT.START, because that handler
    /// dereferences it. Such entries return before a bet is chosen, or replace the default click
    /// path "spin".
    /// </summary>
    private static GalleryEntry CreateEntry(string name, ScriptedSpin? spin, double waitSeconds, string clickPath = "spin", int freeSpins = 0, bool usesBlindLayout = false, string? secondClickPath = null) => new(name, client =>
    {
        client.LogIn();
        // Only a request whose first number is 1,000 gets the free spins; that is the bet clicked
        // below. Other bets get 0.
        client.Server.OnPlayerCommand("EGYPT.GET_INFO_DETAIL", (player, request) => player.Reply("EGYPT.GET_INFO_DETAIL", reply => reply
            .WriteInt(request.ReadInt() == 1_000 ? freeSpins : 0).WriteInt(0).WriteString("0-1-2-3-4-5-6-7-8-9-10-11-12-13-14-15-16-17-18-19").WriteInt(1_000)));
        // With freeSpins 7 the reply says 6 are left, and says so again on a repeated spin because
        // nothing counts down. With freeSpins 0 the spin's own number stays, such as 10 for
        // "pearls-jackpot-free". The prizes are worked out for the same bet of 1,000.
        client.Server.OnPlayerCommand("EGYPT.START", (player, _) => (spin! with { RemainingFreeSpins = freeSpins > 0 ? freeSpins - 1 : spin.RemainingFreeSpins })
            .WithPrizes(PearlsSlot.Rules, 1_000, client.Server.Jackpots[PearlsSlot.Code, 1_000]).SendReply(player, "EGYPT.START"));
        client.Server.OnPlayerCommand("MATCH.HISTORY", (player, request) => player.Reply("MATCH.HISTORY", reply => reply
            .WriteList(playHistory, static (row, play) => row.WriteLong(play.PlayId).WriteString(play.Time).WriteString("Ngọc rồng").WriteString(play.Bet).WriteString(play.GoldChange).WriteString(play.Balance))
            .WriteString("").WriteString("")));
        client.Server.OnPlayerCommand("EGYPT.GLORY_BOARD", (player, _) => player.Reply("EGYPT.GLORY_BOARD", reply => reply
            .WriteList(bestWinRows, static (row, win) => row.WriteString(win))));
        PearlsGame.Add(client.Host.Engine, usesBlindLayout);
        client.Host.Engine.Preferences.Set("needGuide", name.Contains("first") ? 0 : 2);
        client.Host.Engine.Scenes.Load("Bird");
        client.Host.Advance(name.Contains("first") ? 6 : 4); // the text of the guide for new players appears letter by letter, which takes longer
        // These entries show the choice of bets, so they stop before one is clicked.
        if (name.EndsWith("bets", StringComparison.Ordinal) || name == "pearls-blind-rooms")
        {
            return;
        }

        client.Host.Click("tiles/bet 1000");
        // An empty path skips both waits, so the film of "film-pearls-enter" begins right at the
        // click on the bet and its wait of -1 is never used.
        if (clickPath.Length > 0)
        {
            client.Host.Advance(1);
            client.Host.Click("bird/" + clickPath);
            client.Host.Advance(waitSeconds);
        }

        if (secondClickPath != null)
        {
            // This path is used as it stands, without the "bird/" prefix of the first click.
            client.Host.Click(secondClickPath);
            client.Host.Advance(0.5);
        }
    }, UsesFullClient: true);
}

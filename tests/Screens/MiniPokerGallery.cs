/*
 * Plays one scripted hand of mini poker per entry and stops at a chosen time after the click.
 * CreateEntry logs in, fixes the server's answer, opens the window over the lobby or a card table,
 * sets bet and speed, and then clicks. CreateFilm reuses it and adds a film of the window's part
 * of the canvas.
 */
using Korval.Games.MiniPoker;

namespace Korval.Screens;

/// <summary>Mini poker. Each entry sets the cards of the hand.</summary>
internal static class MiniPokerGallery
{
    private const string WindowPath = "Windows/minipoker/window/";
    /// <summary>
    /// The server's answer takes the cards, the name of the hand and the win as separate values, so
    /// nothing checks that they agree. Whoever changes a hand here must adapt the entries that use
    /// it.
    /// </summary>
    private static readonly int[] threeJacksHand = [10, 49, 16, 36, 47], fullHouseHand = [0, 13, 26, 51, 38], royalFlushHand = [12, 9, 11, 0, 10], losingHand = [1, 20, 33, 44, 51];

    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("minipoker-start", losingHand, "", 0, 0),
        CreateEntry("minipoker", threeJacksHand, "Sám cô", 30_000, 3.2, betTab: 2),
        CreateEntry("minipoker-lost", losingHand, "", 0, 3.2),
        CreateEntry("minipoker-runs", threeJacksHand, "Sám cô", 600, 0.9),
        CreateEntry("minipoker-automatic", threeJacksHand, "Sám cô", 600, 3, clickPath: "automatic"),
        CreateEntry("minipoker-bigwin", fullHouseHand, "Cù lũ", 300_000, 6, betTab: 2),
        CreateEntry("minipoker-jackpot", royalFlushHand, "Thùng phá sảnh lớn", 12_845_300, 6, betTab: 2),
        CreateEntry("minipoker-guide", losingHand, "", 0, 0.5, clickPath: "guide button"),
        CreateEntry("minipoker-history", losingHand, "", 0, 0.5, clickPath: "history button"),
        CreateFilm("film-minipoker-starts", threeJacksHand, 0, 0.75),
        CreateFilm("film-minipoker-stops", threeJacksHand, 0.9, 1.55),
        CreateFilm("film-minipoker-quick", threeJacksHand, 0, 0.95, isQuickSpin: true),
        CreateFilm("film-minipoker-tempts", royalFlushHand, 1.6, 1.95),
        CreateEntry("minipoker-table", threeJacksHand, "Sám cô", 600, 3, isAtCardTable: true),
    ];

    /// <summary>
    /// The film begins startSeconds after the click on spin. All films send the same name and a win
    /// of 600, whichever cards they show.
    /// </summary>
    private static GalleryEntry CreateFilm(string name, int[] cards, double startSeconds, double filmSeconds, bool isQuickSpin = false) =>
        CreateEntry(name, cards, "Sám cô", 600, startSeconds, isQuickSpin: isQuickSpin) with { Film = new(filmSeconds, Engine.Box.OnCanvas(443, 180, 820, 590)) };

    private static GalleryEntry CreateEntry(string name, int[] cards, string handName, int winAmount, double waitSeconds, int betTab = 0, string clickPath = "spin", bool isQuickSpin = false, bool isAtCardTable = false) => new(name, client =>
    {
        client.LogIn();
        // The two flags follow from the win: above 1,000,000 sets the first, and between 100,000
        // and 1,000,000 the second. So 12,845,300 sets the first, 300,000 the second, and 30,000
        // neither. Exactly 100,000 or 1,000,000 sets neither.
        client.Server.OnPlayerCommand("MINIPOKER.START", (player, _) => player.Reply("MINIPOKER.START", reply => reply
            .WriteByteList(cards).WriteInt(0).WriteString(handName).WriteBool(winAmount > 1_000_000).WriteBool(winAmount is > 100_000 and < 1_000_000).WriteInt(winAmount).WriteLong(0)));
        if (isAtCardTable)
        {
            // The table has to be reached before the window opens, because the way there starts
            // with a click in the lobby.
            client.Host.Click("shelf/tlmn");
            client.Host.Advance(2);
            client.Host.Click("quick");
            client.Host.Advance(9);
        }

        client.Games.OpenWindow(MiniPokerGame.Info.Id);
        client.Host.Advance(0.6);
        // Bet and speed are chosen before the spin, so that they apply to it.
        client.Host.Click(WindowPath + "bets/tab" + betTab);
        if (isQuickSpin)
        {
            client.Host.Click(WindowPath + "quick");
        }

        client.Host.Advance(0.3);
        // The entry "minipoker-start" shows the untouched window, so it gets no click.
        if (name != "minipoker-start")
        {
            client.Host.Click(WindowPath + "" + clickPath);
        }

        client.Host.Advance(waitSeconds);
    }, UsesFullClient: true);
}

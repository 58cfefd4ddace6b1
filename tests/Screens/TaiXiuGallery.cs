/*
 * Shows the game at chosen moments of a live round. The round runs on the simulated clock, so an
 * entry lets time pass until TaiXiuRound reports the wanted phase, waits some seconds more, and
 * then acts on the window. Bets go in through the same keypad that a player uses, and must be
 * placed during the betting phase. Other entries move the window to a card table or look at the
 * button that stands in for the closed window.
 */
using Korval.Games.TaiXiu;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>The mini game Tài Xỉu in each phase of a round.</summary>
internal static class TaiXiuGallery
{
    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("taixiu", RoundPhase.Bet, 26),
        CreateEntry("taixiu-prepare", RoundPhase.Preparation, 1),
        CreateEntry("taixiu-keypad", RoundPhase.Bet, 20, host =>
        {
            PlaceBet(host, 50_000);
            host.Click("tai/enter");
            host.Advance(0.4);
            host.Engine.Input.TypeText("250000");
        }),
        CreateEntry("taixiu-chip", RoundPhase.Bet, 41, host => host.Click("chip4")),
        CreateEntry("taixiu-shake", RoundPhase.BetsClosed, 1.9),
        CreateEntry("taixiu-still", RoundPhase.BetsClosed, 4),
        CreateEntry("taixiu-open", RoundPhase.ShowResult, 2, host =>
        {
            System.Numerics.Vector2 bowlCentre = TestHost.GetCentre(host.Find("bowl"));
            // The pointer stays down, so the bowl is seen while it is held 134 units to the side.
            host.Drag(bowlCentre, bowlCentre + new System.Numerics.Vector2(134, -14), release: false);
            host.Advance(0.2);
        }, liftsBowlByHand: true),
        CreateEntry("taixiu-result", RoundPhase.ShowResult, 3.05, placesBets: true),
        CreateEntry("taixiu-result-late", RoundPhase.ShowResult, 5, placesBets: true),
        CreateEntry("taixiu-board", RoundPhase.Bet, 10, host => host.Click("trend")),
        CreateEntry("taixiu-detail", RoundPhase.Bet, 10, host => host.Click("cell4")),
        CreateEntry("taixiu-guide", RoundPhase.Bet, 10, host => host.Click("guide button")),
        CreateEntry("taixiu-history-empty", RoundPhase.Bet, 10, host => host.Click("history button")),
        CreateEntry("taixiu-history", RoundPhase.Bet, 10, host =>
        {
            // Plays three rounds with bets on tai, xiu and tai. Both waits are needed: the phase
            // is still Bet after the bet is placed, so waiting for Bet alone would end at once and
            // put the next bet into the same round.
            for (int i = 0; i < 3; i++)
            {
                PlaceBet(host, 100_000, i % 2 == 0 ? "tai" : "xiu");
                host.AdvanceUntil(() => host.Engine.Get<TaiXiuRound>().Phase == RoundPhase.Preparation, maxSeconds: 90);
                host.AdvanceUntil(() => host.Engine.Get<TaiXiuRound>().Phase == RoundPhase.Bet, maxSeconds: 90);
            }

            host.Click("history button");
        }),
        CreateEntry("taixiu-chat", RoundPhase.Bet, 5, static host =>
        {
            host.Click("Windows/taixiu/chat");
            host.Advance(1); // the chat scrolls to the latest message
        }),
        CreateEntry("taixiu-chat-quick", RoundPhase.Bet, 5, static host =>
        {
            host.Click("Windows/taixiu/chat");
            host.Advance(0.3);
            host.Click("chatTX/phrases");
        }),
        CreateEntry("taixiu-chat-down", RoundPhase.Bet, 5, static host =>
        {
            host.Click("Windows/taixiu/chat");
            host.Advance(0.3);
            host.Click("chatTX/handle");
            host.Advance(10); // a bot sends a chat message in this time
        }),
        CreateEntry("taixiu-table", RoundPhase.Bet, 5, OpenCardTable),
        CreateEntry("taixiu-table-chat", RoundPhase.Bet, 5, static host =>
        {
            OpenCardTable(host);
            host.Click("Windows/taixiu/chat");
        }),
        CreateEntry("taixiu-table-board", RoundPhase.Bet, 10, host =>
        {
            OpenCardTable(host);
            host.Click("trend");
        }),
        CreateEntry("taixiu-table-history", RoundPhase.Bet, 10, host =>
        {
            PlaceBet(host, 100_000);
            // Lets the round with the bet finish before the window is closed and reopened at the
            // table.
            host.AdvanceUntil(() => host.Engine.Get<TaiXiuRound>().Phase == RoundPhase.Preparation, maxSeconds: 90);
            OpenCardTable(host);
            host.Click("Windows/taixiu/history button");
        }),
        CreateEntry("taixiu-table-keypad", RoundPhase.Bet, 5, host =>
        {
            OpenCardTable(host);
            host.Click("tai/enter");
        }),
        CreateFilm("film-taixiu-shake", RoundPhase.BetsClosed, 0.05, 1.9),
        CreateFilm("film-taixiu-opens", RoundPhase.ShowResult, 1.25, 0.75),
        CreateFilm("film-taixiu-won", RoundPhase.ShowResult, 1.6, 1.9),
        CreateFloatingButtonEntry("mini-button-seconds", RoundPhase.Bet, 34),
        CreateFloatingButtonEntry("mini-button-last", RoundPhase.Bet, 46.2),
        CreateFloatingButtonEntry("mini-button-result", RoundPhase.ShowResult, 1.1),
        CreateFloatingButtonEntry("launcher-seconds", RoundPhase.Bet, 10, "mini games/button"),
    ];

    /// <summary>Shows the floating button of the mini games. While the game window is closed, this button displays the round.</summary>
    private static GalleryEntry CreateFloatingButtonEntry(string name, RoundPhase phase, double waitSeconds, string clickPath = "") => new(name, client =>
    {
        // LogIn is called without keepsGameWindow here, so that the floating button is what shows
        // the round. An empty clickPath leaves it untouched; otherwise 0.8 second more passes
        // after the click.
        client.LogIn();
        client.Host.AdvanceUntil(() => client.Host.Engine.Get<TaiXiuRound>().Phase == phase, maxSeconds: 90);
        client.Host.Advance(waitSeconds);
        if (clickPath.Length > 0)
        {
            client.Host.Click(clickPath);
            client.Host.Advance(0.8);
        }
    }, UsesFullClient: true);

    /// <summary>
    /// Sets the final wait to 0, so the film starts exactly startSeconds after the phase is
    /// reached. For "film-taixiu-won" it covers 1.6 to 3.5 seconds of the result.
    /// </summary>
    private static GalleryEntry CreateFilm(string name, RoundPhase phase, double startSeconds, double filmSeconds) =>
        CreateEntry(name, phase, startSeconds, placesBets: true, finalWaitSeconds: 0) with { Film = new(filmSeconds, Engine.Box.OnCanvas(303, 150, 1100, 640)) };

    /// <summary>
    /// Closes the window, joins a card table and opens the window again from the launcher there.
    /// The steps take 0.4 + 2 + 9 + 0.8 + 0.5 = 12.7 seconds, and the round goes on meanwhile: an
    /// entry that waited 10 seconds in the betting phase is near 22.7 when this returns.
    /// </summary>
    private static void OpenCardTable(TestHost host)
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

    /// <summary>
    /// Opens the keypad of one side, types the amount as plain digits (50000) and confirms with
    /// Enter. It uses 0.8 second of the round, so the phase must have that much time left.
    /// </summary>
    private static void PlaceBet(TestHost host, int gold, string side = "tai")
    {
        host.Click(side + "/enter");
        host.Advance(0.4);
        host.Engine.Input.TypeText($"{gold}");
        host.PressKey(Engine.Key.Enter);
        host.Advance(0.4);
    }

    /// <summary>
    /// Runs in a fixed order: optional bowl setting, optional bets, wait for the phase,
    /// waitSeconds, afterWaiting, final wait. The seconds count from the moment the phase is seen,
    /// so "taixiu" ends at 26 + 0.4 = 26.4. If the phase is already running, they count from there
    /// and not from its start.
    /// </summary>
    private static GalleryEntry CreateEntry(string name, RoundPhase phase, double waitSeconds, Action<TestHost>? afterWaiting = null, bool liftsBowlByHand = false, bool placesBets = false, double finalWaitSeconds = 0.4) => new(name, client =>
    {
        client.LogIn(keepsGameWindow: true);
        TestHost host = client.Host;
        host.Advance(1);
        TaiXiuRound round = host.Engine.Get<TaiXiuRound>();
        if (liftsBowlByHand)
        {
            // Clicked before the wait, so the setting is on when the result phase arrives.
            host.Click("molding");
        }

        if (placesBets)
        {
            // Bets on both sides, 280,000 on tai and 20,000 on xiu, so the result has a winning
            // and a losing bet whichever side comes up.
            host.AdvanceUntil(() => round.Phase == RoundPhase.Bet, maxSeconds: 90);
            PlaceBet(host, 280_000);
            PlaceBet(host, 20_000, "xiu");
        }

        host.AdvanceUntil(() => round.Phase == phase, maxSeconds: 90);
        host.Advance(waitSeconds);
        afterWaiting?.Invoke(host);
        host.Advance(finalWaitSeconds);
    }, UsesFullClient: true);
}

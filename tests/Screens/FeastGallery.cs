/*
 * Prepares pictures and films of the Feast window in a chosen phase of its round. CreateEntry
 * opens the window and advances time until the FeastRound reaches the phase, waits a little, runs
 * the entry's own action, and waits again. With placesBets it first plays through one betting
 * phase, so that the later result or history contains the player's bets.
 */
using Korval.Games.Feast;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>The mini game Bầu Cua in each phase of a round. The practice server rolls the same dice in each run.</summary>
internal static class FeastGallery
{
    /// <summary>
    /// The films are cut to this part of the canvas, which keeps the window large in their small
    /// pictures.
    /// </summary>
    private static readonly Engine.Box windowArea = Engine.Box.OnCanvas(250, 90, 1230, 730);

    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("feast-prepare", RoundPhase.Preparation, 1, static _ => { }),
        CreateEntry("feast", RoundPhase.Bet, 3, static host =>
        {
            PlaceBets(host);
            ClickInWindow(host, "own chip");
            // Enter isn't pressed, so the amount is still being typed in the picture. The next
            // entry presses Enter and then bets on the rooster.
            host.Engine.Input.TypeText("250000");
        }),
        CreateEntry("feast-own-chip", RoundPhase.Bet, 3, static host =>
        {
            ClickInWindow(host, "own chip");
            host.Engine.Input.TypeText("250000");
            host.PressKey(Engine.Key.Enter);
            ClickInWindow(host, "rooster");
        }),
        CreateEntry("feast-shake", RoundPhase.Shaking, 2, static _ => { }),
        CreateEntry("feast-result", RoundPhase.Result, 2.4, static _ => { }, placesBets: true),
        CreateEntry("feast-chat", RoundPhase.Bet, 2, static host => ClickInWindow(host, "chat")),
        CreateEntry("feast-hundred", RoundPhase.Bet, 2, static host => ClickInWindow(host, "hundred rounds button")),
        CreateEntry("feast-guide", RoundPhase.Bet, 2, static host => ClickInWindow(host, "guide button")),
        CreateEntry("feast-history", RoundPhase.Preparation, 1, static host => ClickInWindow(host, "history button"), placesBets: true),
        CreateEntry("film-feast-shake", RoundPhase.Shaking, 0, static _ => { }, finalWaitSeconds: 0) with { Film = new(0.95, windowArea) },
        CreateEntry("film-feast-result", RoundPhase.Result, 0, static _ => { }, placesBets: true, finalWaitSeconds: 0) with { Film = new(1.95, windowArea) },
    ];

    private static void ClickInWindow(TestHost host, string path) => host.Click("Windows/baucua/" + path);

    /// <summary>
    /// A chip stays selected until another is clicked, so chip4 goes on the crab twice. The click
    /// on the deer comes after "accept", so that bet is still open when the method returns.
    /// </summary>
    private static void PlaceBets(TestHost host)
    {
        ClickInWindow(host, "chip3");
        ClickInWindow(host, "gourd");
        ClickInWindow(host, "chip4");
        ClickInWindow(host, "crab");
        ClickInWindow(host, "crab");
        ClickInWindow(host, "accept");
        host.Advance(0.5);
        ClickInWindow(host, "deer");
    }

    /// <summary>
    /// waitSeconds runs from the start of the phase to the action, finalWaitSeconds from the action
    /// to the picture. The films set both to 0, so their first picture falls at the very start of
    /// the phase.
    /// </summary>
    private static GalleryEntry CreateEntry(string name, RoundPhase phase, double waitSeconds, Action<TestHost> afterWaiting, bool placesBets = false, double finalWaitSeconds = 0.5) => new(name, client =>
    {
        client.LogIn();
        TestHost host = client.Host;
        client.Games.OpenWindow(FeastGame.Info.Id);
        host.Advance(0.6);
        FeastRound round = host.Engine.Get<FeastRound>();
        if (placesBets)
        {
            // Bets need the betting phase, and the round may be in another one when the window
            // opens. The limit is 90 s of the host's time.
            host.AdvanceUntil(() => round.Phase == RoundPhase.Bet, maxSeconds: 90);
            PlaceBets(host);
            ClickInWindow(host, "rebet");
            ClickInWindow(host, "shrimp");
            ClickInWindow(host, "fish");
            ClickInWindow(host, "rooster");
            ClickInWindow(host, "accept");
            // Leaves the betting phase before the wait for the wanted phase begins. "feast-result"
            // then gets the result of this round, and "feast-history" the preparation that follows
            // it.
            host.AdvanceUntil(() => round.Phase == RoundPhase.Shaking, maxSeconds: 90);
        }

        host.AdvanceUntil(() => round.Phase == phase, maxSeconds: 90);
        host.Advance(waitSeconds);
        afterWaiting(host);
        host.Advance(finalWaitSeconds);
    }, UsesFullClient: true);
}

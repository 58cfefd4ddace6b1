/*
 * Sets up scenes of a four-player card game for the gallery, from the deal to the results and the
 * rules window. Most entries open a table through OpenTable with a prepared board, then play
 * scripted server messages on the returned TableScript: cards move, a state is entered, hands are
 * shown, the match ends. The test clock moves only when it is advanced, so the last wait of an
 * entry decides what is seen. Entries with a Film mostly end right after a message, because the
 * film starts when the callback returns.
 */
using Korval.CardTable;
using Korval.Common;
using Korval.Engine;
using Korval.Games.Phom;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>
/// Card codes are 13 × suit + rank, with the suits in the order ♠ ♣ ♦ ♥ and the ace as rank 0. So
/// 29 = 26 + 3 is 4♦, 21 = 13 + 8 is 9♣ and 40 = 39 + 1 is 2♥.
/// </summary>
internal static class PhomGallery
{
    /// <summary>
    /// The groups say where a player's cards lie. DeckSlot stands in for a player's slot when a
    /// card comes from the deck.
    /// </summary>
    private const int HandCardGroup = 1, MeldsCardGroup = 2, DiscardsCardGroup = 4, DeckSlot = -1;

    /// <summary>
    /// Slot 0 is the local player unless OpenTable gets a negative slot.
    /// </summary>
    private static readonly ScriptedPlayer[] players =
        [new(0, "maytrang", 1_234_567, Id: 8), new(1, "Ha Vy", 1_234_567_890, IsTableOwner: true, Id: 3), new(2, "HoangPhuong", 842_300, Id: 2), new(3, "Tuan Kiet", 96_500_000, Id: 10)];

    // The local player's hand is 4♦ 5♦ 6♦ 9♠ 9♣ J♣ K♣ 2♥ 7♠.
    private static readonly ScriptedCardGroup[] thirdRoundCards =
    [
        new(0, HandCardGroup, 29, 30, 31, 8, 21, 23, 25, 40, 6), new(0, DiscardsCardGroup, 48, 24),
        new(1, HandCardGroup) { Count = 9 }, new(1, DiscardsCardGroup, 33, 12),
        new(2, HandCardGroup) { Count = 9 }, new(2, DiscardsCardGroup, 38, 35, 46),
        new(3, HandCardGroup) { Count = 9 }, new(3, DiscardsCardGroup, 36, 20, 47),
    ];

    // The other players have laid down their melds. The local player has taken 7♥ from another player and drawn K♥ from the deck.
    private static readonly ScriptedCardGroup[] lastRoundCards =
    [
        new(0, HandCardGroup, 29, 30, 31, 6, 19, 22, 23, 40, 51), new(0, MeldsCardGroup, 45), new(0, DiscardsCardGroup, 48, 10, 25),
        new(1, HandCardGroup) { Count = 3 }, new(1, MeldsCardGroup, 0, 13, 26, 7, 8, 9), new(1, DiscardsCardGroup, 12, 33, 5, 1),
        new(2, HandCardGroup) { Count = 2 }, new(2, MeldsCardGroup, 11, 37, 50, 14, 15, 16, 17), new(2, DiscardsCardGroup, 38, 35, 46, 18),
        new(3, HandCardGroup) { Count = 3 }, new(3, MeldsCardGroup, 21, 34, 47, 2, 3, 4), new(3, DiscardsCardGroup, 36, 20, 41, 44),
    ];

    /// <summary>
    /// Cards of opponents that must stay hidden are given as a Count without codes; a later
    /// ShowCards names them.
    /// </summary>
    public static readonly GalleryEntry[] Entries =
    [
        new("phom-deal", client =>
        {
            // The table opens without a board because the match starts here. The local player gets
            // ten cards, the usual nine of the third round and K♥ (51), while the others get nine
            // hidden ones.
            OpenTable(client).StartMatch([new(0, HandCardGroup, 29, 30, 31, 8, 21, 23, 25, 40, 6, 51), .. Enumerable.Range(1, 3).Select(slot => new ScriptedCardGroup(slot, HandCardGroup) { Count = 9 })]);
        }, Film: new(1.6)),
        new("phom-take", client => BeginTurn(OpenTable(client, thirdRoundCards), client, "take")),
        new("phom-eat", client => BeginTurn(OpenTable(client, thirdRoundCards), client, "eat", 1)),
        new("phom-eat-windows", client =>
        {
            BeginTurn(OpenTable(client, thirdRoundCards), client, "eat", 1);
            MiniGameGallery.OpenWindowsAtTheSides(client);
        }, UsesFullClient: true),
        new("phom-eat-film", client =>
        {
            TableScript table = OpenTable(client, thirdRoundCards);
            // Lets the table settle before the turn begins; the wait of 0 below then puts the
            // start of the turn into the film.
            client.Host.Advance(0.5);
            BeginTurn(table, client, "eat", 0);
        }, Film: new(0.75)),
        new("phom-ate", client =>
        {
            TableScript table = OpenTable(client, thirdRoundCards);
            BeginTurn(table, client, "eat", 1);
            // 47 is 9♥, the last discard of slot 3, which forms a set with the 9♠ and 9♣ in the
            // local hand. It has to be the card on that pile in thirdRoundCards.
            table.MoveCards([47], 3, DiscardsCardGroup, 0, MeldsCardGroup);
            table.EnterState("remove");
        }, Film: new(0.75)),
        new("phom-draw", client =>
        {
            TableScript table = OpenTable(client, thirdRoundCards);
            BeginTurn(table, client, "take", 0.5);
            // 32 is 7♦. Place 3, counted from zero, is right behind 4♦ 5♦ 6♦, which it extends.
            table.MoveCards([32], DeckSlot, 0, 0, HandCardGroup, 3);
            table.EnterState("remove");
        }, Film: new(0.75)),
        new("phom-discard", client =>
        {
            TableScript table = OpenTable(client, thirdRoundCards);
            // The three moves follow each other without a wait, so the film shows them together:
            // K♣ from the local hand, 6♠ from a hidden hand, and a drawn card with no code because
            // the local player must not see it.
            table.MoveCards([25], 0, HandCardGroup, 0, DiscardsCardGroup);
            table.MoveCards([5], 1, HandCardGroup, 1, DiscardsCardGroup);
            table.MoveCards([], DeckSlot, 0, 2, HandCardGroup);
        }, Film: new(0.55)),
        new("phom-drop", client =>
        {
            TableScript table = OpenTable(client, lastRoundCards);
            BeginTurn(table, client, "drop", 0.5);
            // 7♠ and 7♣ form a set with the 7♥ already among the local player's melds.
            SelectCards(client, 6, 19);
        }),
        new("phom-laid", client =>
        {
            TableScript table = OpenTable(client, lastRoundCards);
            BeginTurn(table, client, "drop", 0.5);
            // The list names both melds whole: 4♦ 5♦ 6♦ and 7♠ 7♣ 7♥. The 7♥ (45) is not in the
            // hand but was put among the melds by lastRoundCards.
            table.MoveCards([29, 30, 31, 6, 19, 45], 0, HandCardGroup, 0, MeldsCardGroup);
            table.EnterState("drop");
        }, Film: new(0.75)),
        new("phom-send", client =>
        {
            TableScript table = OpenTable(client, lastRoundCards);
            // Place 9 is the end of the hand, which holds nine cards at places 0 to 8.
            table.MoveCards([39], DeckSlot, 0, 0, HandCardGroup, 9); // A♥ can be added to the aces of the player on the right
            BeginTurn(table, client, "drop", 0.5);
            table.MoveCards([29, 30, 31, 6, 19, 45], 0, HandCardGroup, 0, MeldsCardGroup);
            table.EnterState("drop");
            client.Host.Advance(1);
        }),
        new("phom-sent", client =>
        {
            TableScript table = OpenTable(client, lastRoundCards);
            table.MoveCards([29, 30, 31, 6, 19, 45], 0, HandCardGroup, 0, MeldsCardGroup);
            // A full second lets the melds arrive first; the 0.1 after the next move then catches
            // that card on its way.
            client.Host.Advance(1);
            table.MoveCards([22], 0, HandCardGroup, 1, MeldsCardGroup);
            client.Host.Advance(0.1);
        }),
        new("phom-results", client => ShowResults(client, 3.4)),
        new("phom-results-none-left", client =>
        {
            TableScript table = OpenTable(client, lastRoundCards);
            table.MoveCards([29, 30, 31, 6, 19, 45], 0, HandCardGroup, 0, MeldsCardGroup);
            // Five of the nine hand cards went into the melds, and these are the other four, so
            // the local hand ends up empty.
            table.MoveCards([22, 23, 40, 51], 0, HandCardGroup, 0, DiscardsCardGroup);
            table.ShowCards(1, 22, 33, 6);
            table.ShowCards(2);
            table.ShowCards(3);
            // The first value is the slot and the last the change in gold. The changes add up to
            // zero: 60,000 - 10,000 - 20,000 - 30,000.
            table.EndMatch((0, 1, 60_000), (2, 2, -10_000), (3, 3, -20_000), (1, 4, -30_000));
            client.Host.Advance(3.4);
        }),
        new("phom-u", client => ShowOwnInstantWin(client, 1.5)),
        new("phom-u-film", client => ShowOwnInstantWin(client, 0), Film: new(3.2)),
        new("phom-u-other", client => ShowOpponentInstantWin(client, 1.1)),
        new("phom-u-end", client => ShowOpponentInstantWin(client, 4)),
        new("phom-watch", client => OpenTable(client, [new(0, HandCardGroup) { Count = 9 }, .. thirdRoundCards[1..]], mySlot: -1).SetTurn(0, 20, 4)),
        new("phom-rules", client => OpenRules(client, "rules/tab0")),
        new("phom-rules-money", client => OpenRules(client, "rules/tab1")),
    ];

    /// <summary>
    /// Logs in, adds the game and opens the table; the other helpers build on it. A null board
    /// leaves the table without cards, as the deal and the rules need. A negative mySlot makes the
    /// client a spectator, and another player then takes slot 0.
    /// </summary>
    private static TableScript OpenTable(TestClient client, ScriptedCardGroup[]? board = null, int mySlot = 0)
    {
        client.LogIn();
        PhomGame.Add(client.Host.Engine);
        TableScript table = new(client, mySlot, mySlot < 0 ? [new(0, "Ca Chep", 500_000, Id: 7), .. players[1..]] : players) { States = [("take", 0), ("eat", 0), ("remove", 1), ("drop", 0), ("wait", 0)], Board = board };
        // The bet is replaced in a copy of the table data, before the table opens. The session
        // must already hold a table at this point.
        client.Session.table = client.Session.table! with { Bet = 10_000 };
        table.OpenTable("Phom");
        // Gives the room a fixed picture. This comes after opening because Find needs the room
        // node.
        client.Host.Find("room").Get<Picture>().Name = "places/table-jade";
        client.Host.Advance(0.3);
        return table;
    }

    /// <summary>
    /// Gives the turn to slot 0, the local player, and then enters the state that decides what can
    /// be done. Pass 0 as the wait when a film should show the turn from its start.
    /// </summary>
    private static void BeginTurn(TableScript table, TestClient client, string state, double waitSeconds = 0.6)
    {
        table.SetTurn(0, 20, 5);
        table.EnterState(state);
        client.Host.Advance(waitSeconds);
    }

    /// <summary>
    /// Looks up each card by code in the hand on screen, so a code that is not there throws. Clicks
    /// land 40 to the left of the card's centre.
    /// </summary>
    private static void SelectCards(TestClient client, params int[] codes)
    {
        foreach (int code in codes)
        {
            Node card = client.Host.Find("hand").Get<OwnHand>().Cards.First(card => card.Code == code).Node;
            client.Host.ClickAt(TestHost.GetCentre(card) - new System.Numerics.Vector2(40, 0));
        }

        // Takes the pointer off the last clicked card before the picture.
        client.Host.Engine.Input.Move(new(600, 600));
        client.Host.Advance(0.4);
    }

    /// <summary>
    /// Uses a board of its own in which no card occurs twice. The codes shown for slots 1 to 3 must
    /// match the hidden counts 6, 6 and 9, and must not repeat a card that already lies open.
    /// </summary>
    private static void ShowResults(TestClient client, double waitSeconds)
    {
        TableScript table = OpenTable(client,
        [
            new(0, HandCardGroup, 13, 40, 15), new(0, MeldsCardGroup, 8, 21, 47, 29, 30, 31), new(0, DiscardsCardGroup, 34, 20, 4, 39),
            new(1, HandCardGroup) { Count = 6 }, new(1, MeldsCardGroup, 10, 11, 12), new(1, DiscardsCardGroup, 44, 27, 23, 3),
            new(2, HandCardGroup) { Count = 6 }, new(2, MeldsCardGroup, 50, 37, 24), new(2, DiscardsCardGroup, 25, 9, 46, 28),
            new(3, HandCardGroup) { Count = 9 }, new(3, DiscardsCardGroup, 51, 48, 45),
        ]);
        table.ShowCards(0, 13, 40, 15);
        table.ShowCards(1, 22, 33, 6, 43, 16, 1);
        table.ShowCards(2, 36, 19, 18, 42, 41, 0);
        table.ShowCards(3, 38, 49, 35, 7, 5, 17, 2, 14, 26);
        table.EndMatch((0, 1, 70_000), (2, 2, -10_000), (1, 3, -20_000), (3, 0, -40_000));
        // The new balance is the starting gold plus the win: 1,234,567 + 70,000 = 1,304,567.
        client.Host.Engine.Get<GameRegistry>().Table!.balanceChanged(0, 1_304_567, 0);
        client.Host.Advance(waitSeconds);
    }

    private static void ShowOwnInstantWin(TestClient client, double waitSeconds)
    {
        // All ten cards fit into melds: 4♦ to 7♦, three nines with the taken 9♥ (47), and J♣ Q♣
        // K♣. The range 2..7 leaves out the local player's groups and the discards of slot 3,
        // which are given anew without the 9♥.
        TableScript table = OpenTable(client, [new(0, HandCardGroup, 29, 30, 31, 32, 8, 21, 23, 24, 25), new(0, MeldsCardGroup, 47), new(0, DiscardsCardGroup, 48, 40), .. thirdRoundCards[2..7], new(3, DiscardsCardGroup, 36, 20)]);
        table.SetAttribute(0, "full_band");
        table.ShowCards(0, 29, 30, 31, 32, 8, 21, 23, 24, 25);
        table.ShowCards(1, 22, 3, 6, 43, 16, 1, 2, 14, 27);
        table.EndMatch((0, 5, 150_000), (1, -1, -50_000), (2, -1, -50_000), (3, -1, -50_000));
        client.Host.Advance(waitSeconds);
    }

    private static void ShowOpponentInstantWin(TestClient client, double waitSeconds)
    {
        // The local hand shown below repeats the one in thirdRoundCards, so keep the two alike.
        // Slot 2 wins with three aces, 10♠ J♠ Q♠ and 5♣ 6♣ 7♣.
        TableScript table = OpenTable(client, thirdRoundCards);
        table.SetAttribute(2, "full_band");
        table.ShowCards(0, 29, 30, 31, 8, 21, 23, 25, 40, 6);
        table.ShowCards(1, 22, 3, 43, 16, 1, 2, 14, 27, 49);
        table.ShowCards(2, 0, 13, 39, 9, 10, 11, 17, 18, 19);
        table.ShowCards(3, 4, 5, 7, 26, 28, 32, 34, 37, 50);
        table.EndMatch((2, 5, 150_000), (0, -1, -50_000), (1, -1, -50_000), (3, -1, -50_000));
        client.Host.Advance(waitSeconds);
    }

    private static void OpenRules(TestClient client, string tab)
    {
        OpenTable(client);
        client.Host.Click("help");
        // Gives the rules window time to open before its tab is clicked.
        client.Host.Advance(0.5);
        client.Host.Click(tab);
        client.Host.Advance(0.5);
    }
}

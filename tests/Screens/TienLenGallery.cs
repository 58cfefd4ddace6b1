/*
 * Replays scripted matches of Tiến Lên from the deal to the results, along with chat, rules,
 * dragging and a second board. The helpers build on each other: OpenTable logs in and seats the
 * players, DealMatch starts a match on that table, and OpenMatch plays it forward to a fixed
 * position. An entry picks the earliest stage it needs, sends further server events through the
 * TableScript, and ends with the wait that fixes the moment shown. The plays match the hands, so a
 * change to one card list can affect others.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.CardTable.List;
using Korval.Common;
using Korval.Engine;
using Korval.Games.TienLen;
using Korval.Kit;
using Korval.Practice;
using static Korval.Engine.Box;

namespace Korval.Screens;

internal static class TienLenGallery
{
    // 3♠ 3♦ 4♣ 5♥ 6♣ 7♦ J♣ J♥ Q♠ Q♥ K♦ A♥ 2♠
    private static readonly int[] ownCards = [2, 28, 16, 43, 18, 32, 23, 49, 11, 50, 38, 39, 1];

    // 10♣ J♦ Q♦
    private static readonly int[] threeCardRun = [22, 36, 37];

    /// <summary>
    /// A card code is 13 times the suit plus the rank. Suits run ♠ 0, ♣ 1, ♦ 2, ♥ 3, and ranks run
    /// from ace 0 to king 12. So 4♣ is 13 + 3 = 16, and J♥ is 39 + 10 = 49.
    /// </summary>
    public static readonly GalleryEntry[] Entries =
    [
        new("tienlen-empty", client => OpenTable(client, playerCount: 1)),
        new("tienlen-countdown", client =>
        {
            OpenTable(client).SetTurn(-2, 10);
            // Lets 5.2 of the ten seconds pass, so the countdown is seen about halfway.
            client.Host.Advance(5.2);
        }),
        new("tienlen-deal", client => DealMatch(client, 0.34)),
        new("tienlen-turn", client =>
        {
            TableScript table = OpenMatch(client);
            table.SetTurn(0, 20, 6);
            table.EnterState("turn");
            client.Host.Engine.Get<GameRegistry>().Table!.showChatPanels("Tuan Kiet", "Chặt nè!", "");
            client.Host.Advance(0.5);
            // Comes after the 0.5 second wait, so this notice is newer than the chat message.
            // SelectCards then picks J♥ and Q♠ and adds its own 0.4 second.
            client.Session.UnreadPrivateMessagesChanged.Raise(2);
            SelectCards(client, 49, 11);
        }),
        new("tienlen-turn-best-hand", client =>
        {
            // The button of the event "Vua bài đẹp" (best hand) is visible only if the settings contain the command numbers of the event.
            client.Host.Engine.Add(new AppUtil(client.Host.Engine, client.Util.Settings with { Commands = new(BestHands.CommandNumbers) })).InitRequestSender();
            TableListScreens.Add(client.Host.Engine);
            TableScript table = OpenMatch(client);
            // Must follow OpenMatch, since the session needs a table that can be copied.
            client.Session.table = client.Session.table! with { Game = TienLenGame.Info };
            table.SetTurn(0, 20, 6);
            table.EnterState("turn");
            client.Host.Advance(0.5);
        }),
        new("tienlen-drag", client =>
        {
            OpenMatch(client);
            Node card = FindCard(client, 16);
            // The card is gripped 30 units left of its centre and not let go, so it is seen in the
            // middle of the drag.
            client.Host.Drag(TestHost.GetCentre(card) - new Vector2(30, 0), new(1100, 190), 12, release: false);
            client.Host.Advance(0.2);
        }),
        new("tienlen-other", client =>
        {
            OpenMatch(client).SetTurn(1, 20, 16);
            client.Host.Advance(0.5);
        }),
        new("tienlen-play", client =>
        {
            OpenMatch(client).PlayCards(3, threeCardRun);
            // Stops 0.12 second after the play, while the cards are still on their way.
            client.Host.Advance(0.12);
        }),
        new("tienlen-round", client =>
        {
            TableScript table = OpenMatch(client);
            // Three runs follow the 8-9-10 that OpenMatch leaves on the table, and each beats the
            // one before: 9♦ 10♦ J♠, then 10♣ J♦ Q♦, then Q♣ K♣ A♣.
            foreach ((int slot, int[] play) in ((int, int[])[])[(3, [34, 35, 10]), (1, threeCardRun), (2, [24, 25, 13])])
            {
                table.PlayCards(slot, play);
                client.Host.Advance(0.6);
            }
        }),
        new("tienlen-two", client =>
        {
            TableScript table = OpenTable(client, playerCount: 2);
            client.Session.table = client.Session.table! with { Seats = 2 };
            // Sends slot 1 again after Seats has become 2, so the seat event is handled with the
            // new number of seats.
            table.SeatPlayer(new(1, "Ha Vy", 2_150_000, IsTableOwner: true, Id: 3));
            client.Host.Advance(0.5);
        }),
        new("tienlen-special", client =>
        {
            TableScript table = OpenMatch(client);
            table.SendEvent("CLEAR_CARDS");
            // Slot 2 plays a single 2♦. Slot 3 answers with 9♣ 9♦ 10♠ 10♣ J♠ J♦, three pairs in a
            // row, and the attribute reports this to the client.
            table.PlayCards(2, 27);
            client.Host.Advance(0.6);
            table.PlayCards(3, 21, 34, 9, 22, 10, 36);
            table.SetAttribute(3, "3_sequence_pair");
            client.Host.Advance(1.4);
        }),
        new("tienlen-results", client =>
        {
            TableScript table = DealMatch(client, 1.5);
            // Together with the last plays below, slot 0 gets rid of its 13 cards: 2 + 4 + 1 + 1 +
            // 1 + 1 here and 3 there. No time passes between these plays, as only the end of the
            // match matters.
            foreach ((int slot, int[] play) in ((int, int[])[])[(1, [3, 4, 5, 6, 7]), (2, [33]), (0, [2, 28]), (0, ownCards[2..6]), (0, [49]), (0, [50]), (0, [39]), (0, [1])])
            {
                table.PlayCards(slot, play);
                table.SendEvent("CLEAR_CARDS");
            }

            table.PlayCards(1, 17, 44, 19);
            table.PlayCards(2, 46, 8, 48);
            table.PlayCards(0, 23, 11, 38);
            client.Host.Advance(5);
            table.SetAttribute(3, "freeze");
            // Shows what the losers still hold. Plays and shown cards add up to 13 for each: 5 + 3
            // + 5 for slot 1, 4 + 9 for slot 2, and 13 for slot 3, which has played nothing. The
            // four hands together use each code from 0 to 51 once, so keep them in step.
            table.ShowCards(1, 30, 31, 22, 36, 25);
            table.ShowCards(2, 41, 45, 20, 21, 47, 9, 37, 12, 0);
            table.ShowCards(3, 15, 29, 42, 34, 35, 10, 24, 51, 13, 26, 14, 27, 40);
            // The amounts add up to zero: 5,500 - 500 - 900 - 4,100.
            table.EndMatch((0, 1, 5_500), (1, 2, -500), (2, 3, -900), (3, 4, -4_100));
            client.Host.Advance(1.5);
        }),
        new("tienlen-results-talk", client =>
        {
            DealMatch(client, 1.5).EndMatch((0, 1, 5_500), (1, 2, -500), (2, 3, -900), (3, 4, -4_100));
            client.Host.Advance(1);
            ICardTable table = client.Host.Engine.Get<GameRegistry>().Table!;
            foreach (string name in (string[])["maytrang", "Tuan Kiet", "Bao Binh", "Ha Vy"])
            {
                table.showChatPanels(name, "Ván nữa nha!", "");
            }

            client.Host.Advance(0.5);
        }),
        new("tienlen-white", client => ShowWhiteWin(client, 2, 1.6)),
        new("tienlen-white-side", client => ShowWhiteWin(client, 1, 1.6)),
        new("tienlen-white-results", client =>
        {
            // The winner takes 2,600 from each of the three others, 7,800 in all.
            ShowWhiteWin(client, 2, 3.5).EndMatch((2, 1, 7_800), (0, 4, -2_600), (1, 4, -2_600), (3, 4, -2_600));
            client.Host.Advance(1.5);
        }),
        new("tienlen-film-white", client => ShowWhiteWin(client, 2, 0), Film: new(1.5)),
        new("tienlen-talk", client =>
        {
            OpenMatch(client);
            ICardTable table = client.Host.Engine.Get<GameRegistry>().Table!;
            table.showChatPanels("Tuan Kiet", "Bài đẹp quá, ván này mình nhất chắc rồi nhé các bạn ơi!", "");
            table.showChatPanels("Bao Binh", "Nhanh lên nào", "");
            table.showChatPanels("maytrang", "<b>Chờ</b> tí", "");
            table.showChatPanels("Ha Vy", "", "emoticons/laughing");
            client.Host.Advance(0.8);
        }),
        new("tienlen-watch", client =>
        {
            // With slot -1 the user has no seat and only watches. The board shows the match by
            // card counts, plus K♠ and K♣ in slot -1.
            TableScript table = OpenTable(client, mySlot: -1, board: [new(0, 1) { Count = 7 }, new(1, 1) { Count = 13 }, new(2, 1) { Count = 4 }, new(3, 1) { Count = 9 }, new(-1, 1, 12, 25)]);
            table.SetTurn(0, 20, 2);
            client.Host.Advance(0.4);
        }),
        new("tienlen-rich", client =>
        {
            client.LogIn();
            TienLenGame.Add(client.Host.Engine);
            // Uses very long and very short names and balances up to twelve digits, to see whether
            // texts still fit their seats.
            TableScript table = new(client, 0, new(0, "maytrang", 999_999_999_999, Id: 8), new(1, "NguyenThiThanhHuong", 1_234_567_890, IsTableOwner: true, Id: 23), new(2, "WWWWWWWWWWWW", 999_999_999_999, Id: 12), new(3, "oc", 7_654_321, Id: 27));
            // Changed between the creation of the script and OpenTable, so the scene opens with
            // this bet.
            client.Session.table = client.Session.table! with { Bet = 5_000_000 };
            table.OpenTable("TLMN");
            table.SetTurn(1, 20, 3);
            table.EndMatch((0, 1, 750_000_000_000), (1, 4, -15_000_000), (2, 2, -735_000_000_000), (3, 3, 0));
            client.Host.Advance(1.5);
        }),
        new("tienlen-leave", client =>
        {
            OpenMatch(client);
            client.Host.Click("back");
            client.Host.Advance(0.5);
        }),
        new("tienlen-rules", client =>
        {
            OpenTable(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
        }),
        new("tienlen-rules-hands", client =>
        {
            OpenTable(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
            client.Host.Click("rules/tab1");
            client.Host.Advance(0.5);
        }),
        new("tienlen-rules-money", client =>
        {
            OpenTable(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
            client.Host.Click("rules/tab2");
            client.Host.Advance(0.5);
        }),
        new("tienlen-unchosen", client =>
        {
            TableScript table = OpenMatch(client);
            table.SetTurn(0, 20, 6);
            table.EnterState("turn");
            // Same position as "tienlen-turn", but with no card selected.
            client.Host.Advance(0.5);
        }),
        new("tienlen-board", client =>
        {
            TableScript table = OpenMatch(client, usesSecondBoard: true);
            table.PlayCards(3, threeCardRun);
            client.Host.Advance(1);
            table.SetTurn(0, 20, 6);
            table.EnterState("turn");
            client.Host.Advance(0.5);
            SelectCards(client, 49, 11);
        }),
        new("tienlen-board-invite", client =>
        {
            OpenMatch(client, usesSecondBoard: true);
            client.Host.Click("TLMN/invite");
            client.Host.Advance(0.5);
            // Clicks the second player in the invitation list, so the list needs at least two.
            client.Host.Click(client.Host.Find("invite panel/players/content").Children[1]);
            client.Host.Advance(0.2);
        }),
        new("tienlen-board-play", client => OpenMatch(client, usesSecondBoard: true).PlayCards(3, threeCardRun), Film: new(0.55, OnCanvas(380, 230, 946, 400))),
        new("tienlen-board-sort", client =>
        {
            TableScript table = OpenMatch(client, usesSecondBoard: true);
            // The server only acknowledges the request here. The sorted hand is sent separately by
            // SET_CARDS 0.1 second later, and the film begins with it. Reverse comes from LINQ and
            // leaves the shared ownCards array as it is.
            client.Server.OnPlayerCommand("SORT_CARD", (session, _) => session.Reply("SORT_CARD"));
            client.Host.Click("sort");
            client.Host.Advance(0.1);
            table.SendEvent("SET_CARDS", message => message.WriteByte(0).WriteByte(1).WriteByte(-1).WriteByteList([.. ownCards.Reverse()]));
        }, Film: new(1.8, OnCanvas(0, 560, 1706, 400))),
        new("tienlen-board-drag", client =>
        {
            OpenMatch(client, usesSecondBoard: true);
            Vector2 from = TestHost.GetCentre(FindCard(client, 16)) - new Vector2(30, 0);
            client.Host.Drag(from, from + new Vector2(300, 20), 20, release: false);
        }, Film: new(0.35, OnCanvas(0, 560, 1706, 400))),
    ];

    /// <summary>
    /// Seats slots 0 to playerCount - 1, so playerCount can be at most 4, and slot 1 is the table
    /// owner. A negative mySlot means the user is not seated, so slot 0 takes another name. The
    /// game is added before OpenTable because its scene must be known by then, and the room picture
    /// is changed afterwards because it exists only in the open scene.
    /// </summary>
    private static TableScript OpenTable(TestClient client, int playerCount = 4, int mySlot = 0, ScriptedCardGroup[]? board = null, bool usesSecondBoard = false)
    {
        client.LogIn();
        TienLenGame.Add(client.Host.Engine, usesSecondBoard);
        ScriptedPlayer[] players = [new(0, mySlot < 0 ? "Ca Chep" : "maytrang", 1_234_567, Id: 8), new(1, "Ha Vy", 2_150_000, IsTableOwner: true, Id: 3), new(2, "Bao Binh", 842_300, Id: 2), new(3, "Tuan Kiet", 96_500, Id: 10)];
        TableScript table = new(client, mySlot, players[..playerCount]) { Board = board };
        table.OpenTable("TLMN");
        client.Host.Find("room").Get<Picture>().Name = "places/table-jade";
        return table;
    }

    /// <summary>
    /// Gives real codes to slot 0 alone; the other players get just a count of 13. A wait of 0.34
    /// second catches the deal in progress, and 1.5 lets it go on to a full hand.
    /// </summary>
    private static TableScript DealMatch(TestClient client, double waitSeconds, bool usesSecondBoard = false)
    {
        TableScript table = OpenTable(client, usesSecondBoard: usesSecondBoard);
        table.StartMatch(new(0, 1, ownCards), new(1, 1) { Count = 13 }, new(2, 1) { Count = 13 }, new(3, 1) { Count = 13 });
        client.Host.Advance(waitSeconds);
        return table;
    }

    /// <summary>
    /// Plays three tricks and starts a fourth. After 4♠ to 8♠, the pair 4♦ 4♥ and 8♦, each cleared
    /// away, 5♣ 6♥ 7♣ and 8♥ 9♠ 10♥ remain on the table. Slots 0 to 3 then hold 13, 5, 9 and 11
    /// cards, and whatever an entry plays next must fit this.
    /// </summary>
    private static TableScript OpenMatch(TestClient client, bool usesSecondBoard = false)
    {
        TableScript table = DealMatch(client, 1.5, usesSecondBoard);
        table.PlayCards(1, 3, 4, 5, 6, 7);
        table.SendEvent("CLEAR_CARDS");
        table.PlayCards(3, 29, 42);
        table.SendEvent("CLEAR_CARDS");
        table.PlayCards(2, 33);
        table.SendEvent("CLEAR_CARDS");
        client.Host.Advance(0.5);
        table.PlayCards(1, 17, 44, 19);
        client.Host.Advance(1);
        table.PlayCards(2, 46, 8, 48);
        client.Host.Advance(1);
        return table;
    }

    /// <summary>Deals a run from three to ace to another player. Such a hand wins immediately.</summary>
    private static TableScript ShowWhiteWin(TestClient client, int winnerSlot, double waitSeconds)
    {
        // The winner gets twelve ranks from 3 to ace plus a second 8. The hand of 3 - winnerSlot
        // goes to the remaining middle player, so winnerSlot must be 1 or 2: with 0 or 3, a slot
        // would be shown twice. The four hands use each of the 52 codes once.
        TableScript table = DealMatch(client, 1.5);
        table.SetAttribute(winnerSlot, "white_win");
        table.ShowCards(0, ownCards);
        table.ShowCards(winnerSlot, 15, 3, 4, 5, 6, 7, 20, 8, 9, 10, 24, 12, 0);
        table.ShowCards(3 - winnerSlot, 41, 30, 31, 44, 45, 34, 47, 22, 25, 51, 14, 27, 40);
        table.ShowCards(3, 29, 42, 17, 19, 33, 46, 21, 35, 48, 36, 37, 13, 26);
        client.Host.Advance(waitSeconds);
        return table;
    }

    /// <summary>
    /// First throws if the code is not in the user's hand, so the card must have been dealt to slot
    /// 0 and not yet played.
    /// </summary>
    private static Node FindCard(TestClient client, int code) => client.Host.Find("hand").Get<OwnHand>().Cards.First(card => card.Code == code).Node;

    private static void SelectCards(TestClient client, params int[] codes)
    {
        foreach (int code in codes)
        {
            client.Host.Click(FindCard(client, code));
        }

        // Leaves the pointer at the same place whichever card was clicked last, so pictures do not
        // depend on the selection order.
        client.Host.Engine.Input.Move(new(600, 600));
        client.Host.Advance(0.4);
    }
}

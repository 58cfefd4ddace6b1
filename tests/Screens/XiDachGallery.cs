/*
 * Builds the test scenes of the Xi Dach card table, from betting to the final results. The helpers
 * form a chain: OpenTable logs in and seats six players, DealMatch starts a match on that table,
 * ShowPlayersTurn plays on to the drawing phase, and ShowOtherDealerTurn and ShowHands continue
 * from there; ShowOwnDealerTurn branches off after the deal. Each helper sends scripted server
 * events and advances the host's time between them, so a change in an early helper moves every
 * scene built on it. Card totals and hand labels are written by hand and must agree with the card
 * codes.
 */
using Korval.Engine;
using Korval.Games.XiDach;
using Korval.Kit;
using static Korval.Engine.Box;

namespace Korval.Screens;

internal static class XiDachGallery
{
    /// <summary>
    /// Codes 0 to 51 run in four blocks of 13, from ace to king in each. For example, 45 is 39 + 6,
    /// the seven of hearts. 52 lies just past them and is used for a card whose face the client
    /// does not know.
    /// </summary>
    private const int FaceDownCardCode = 52;

    public static readonly GalleryEntry[] Entries =
    [
        new("xidach-bet", client =>
        {
            TableScript table = ShowBetting(client);
            client.Host.Find("bet panel/slider").Get<Slider>().Value = 0.04f;
            client.Host.Advance(0.4);
            table.SetTextAttribute(5, "bet", "100000");
            client.Host.Advance(0.12);
        }),
        new("xidach-bet-dealer", client =>
        {
            TableScript table = OpenTable(client, dealerSlot: 0);
            table.SetTurn(-1, 15, 3);
            table.EnterState("wait");
            table.SetTextAttribute(1, "bet", "500000");
            table.SetTextAttribute(4, "bet", "200000");
            client.Host.Advance(0.8);
        }),
        new("xidach-deal", client => DealMatch(client), Film: new(0.6)),
        new("xidach", client => ShowPlayersTurn(client)),
        new("xidach-over", client =>
        {
            TableScript table = ShowPlayersTurn(client);
            // Code 24 is a queen, so the hand goes from 18 to 28. Hands above 21 are sent with
            // "point-2" throughout these scenes.
            table.DrawCard(0, 24, "point-2", 28);
            client.Host.Advance(0.55);
        }),
        new("film-xidach-draw", client =>
        {
            TableScript table = ShowPlayersTurn(client);
            // Code 14 is a two, which takes the hand from 18 to 20, still within the limit.
            table.DrawCard(0, 14, "point0", 20);
        }, Film: new(0.75, OnCanvas(560, 420, 900, 540))),
        new("xidach-special", client =>
        {
            TableScript table = ShowBetting(client);
            // Codes 0 and 26 are two aces. They go out as "point20" with a total of 21, unlike an
            // ordinary 21, which has "point0".
            table.StartXiDachMatch(new(0, 300_000, "point20", 21, 0, 26), new(1, 500_000), new(2, 100_000), new(3, 0), new(4, 200_000), new(5, 100_000));
            client.Host.Advance(1.2);
            table.ShowHand(0, "point20", 21, 0, 26);
            table.SetTextAttribute(0, "done");
            client.Host.Advance(0.4);
        }),
        new("xidach-dealer", client =>
        {
            // The dealer holds 15 and code 44 is a six, which gives exactly 21. The losing film
            // draws code 24 instead, worth ten, and ends on 25.
            ShowOwnDealerTurn(client).DrawCard(0, 44, "point0", 21);
            client.Host.Advance(0.76);
        }),
        new("film-xidach-dealer", client => ShowOwnDealerTurn(client).DrawCard(0, 44, "point0", 21), Film: new(1.5, OnCanvas(560, 420, 900, 540))),
        new("film-xidach-dealer-over", client => ShowOwnDealerTurn(client).DrawCard(0, 24, "point-2", 25), Film: new(1.8, OnCanvas(560, 420, 900, 540))),
        new("xidach-other-dealer", client =>
        {
            TableScript table = ShowOtherDealerTurn(client);
            // The dealer shows a seven and a three; code 16 is a four, so the total becomes 14.
            // The label stays "point-3", as for the other totals from 10 to 14 here.
            table.DrawCard(3, 16, "point-3", 14);
            client.Host.Advance(1);
        }),
        new("film-xidach-other-dealer", client => ShowOtherDealerTurn(client).DrawCard(3, 16, "point-3", 14), Film: new(1.3, OnCanvas(553, 60, 700, 520))),
        new("film-xidach-payment", client => ShowHands(client).SendPayments(3, (0, 300_000), (1, 500_000), (2, 1_000_000), (4, 200_000), (5, -100_000)), Film: new(1.4)),
        new("xidach-results", client =>
        {
            ShowResults(client);
            client.Host.Advance(1.05);
        }),
        new("film-xidach-results", ShowResults, Film: new(2.4)),
        new("xidach-lost", client =>
        {
            TableScript table = ShowPlayersTurn(client);
            table.DrawCard(0, 24, "point-2", 28);
            client.Host.Advance(0.6);
            table.ShowHand(3, "point0", 18, 9, 33);
            client.Host.Advance(0.6);
            table.SendPayments(3, (0, -300_000), (1, -500_000));
            client.Host.Advance(2);
            // The amounts balance: the dealer gains 800,000, which is the 300,000 and 500,000 lost
            // by slots 0 and 1.
            table.EndMatch((3, 11, 800_000), (0, 1, -300_000), (1, 1, -500_000));
            client.Host.Advance(1.05);
        }),
        new("xidach-watch", client =>
        {
            TableScript table = OpenTable(client, mySlot: -1);
            // The helper has already opened the table without a match. Preparing a running match
            // and then opening the table again lets the spectator arrive in the middle of play,
            // with hidden cards in front of slots 0, 1 and 3.
            table.PrepareRunningXiDachMatch(new(0, 100_000, "", 0, FaceDownCardCode, FaceDownCardCode, FaceDownCardCode), new(1, 200_000, "", 0, FaceDownCardCode, FaceDownCardCode), new(3, 0, "", 0, FaceDownCardCode, FaceDownCardCode));
            table.OpenTable("XiDach");
            client.Host.Advance(0.4);
        }),
        new("xidach-rules", client => OpenRules(client)),
        new("xidach-rules-special", client =>
        {
            OpenRules(client);
            client.Host.Click("rules/tab1");
            client.Host.Advance(0.5);
        }),
    ];

    private static void ShowResults(TestClient client)
    {
        TableScript table = ShowHands(client);
        table.SendPayments(3, (0, 300_000), (1, 500_000), (2, 1_000_000), (4, 200_000), (5, 0));
        client.Host.Advance(2);
        // The dealer loses the sum of the wins: 300,000 + 500,000 + 1,000,000 + 200,000 =
        // 2,000,000. Slot 5 has 24 and the dealer 23, both over 21, so that player neither wins
        // nor loses and gets result 10 instead of 11.
        table.EndMatch((3, 1, -2_000_000), (0, 11, 300_000), (1, 11, 500_000), (2, 11, 1_000_000), (4, 11, 200_000), (5, 10, 0));
    }

    /// <summary>
    /// A mySlot of -1 opens the table for a spectator, and slot 0 then carries another player's
    /// name. The dealerSlot decides which of the six players is marked as the owner of the table.
    /// </summary>
    private static TableScript OpenTable(TestClient client, int dealerSlot = 3, int mySlot = 0)
    {
        client.LogIn();
        XiDachGame.Add(client.Host.Engine);
        (string Name, long Gold, long Id)[] players = [(mySlot < 0 ? "Ca Chep" : "maytrang", 12_345_678, 8), ("Ha Vy", 1_234_567_890, 3), ("Hai Au", 88_450_000, 5), ("HoangPhuong", 7_842_300, 2), ("Cao Do", 15_600_000, 11), ("Tuan Kiet", 96_500_000, 10)];
        TableScript table = new(client, mySlot, [.. players.Select((player, slot) => new ScriptedPlayer(slot, player.Name, player.Gold, slot == dealerSlot, player.Id))]) { States = [("bet", 0), ("prepare", 0), ("wait", 0)] };
        // The copy with the new bet has to be in the session before OpenTable runs, and the
        // session must already hold a table, or this line fails on null.
        client.Session.table = client.Session.table! with { Bet = 100_000 };
        // Equals the gold of slot 0 in the list above, so the local player's own balance and seat
        // agree. Change both together.
        client.Session.chipBalance = 12_345_678;
        table.OpenTable("XiDach");
        client.Host.Find("room").Get<Picture>().Name = "places/table-jade";
        return table;
    }

    /// <summary>
    /// Leaves slot 3 as the dealer, slots 1 and 4 with bets, and the local player still to bet.
    /// </summary>
    private static TableScript ShowBetting(TestClient client)
    {
        TableScript table = OpenTable(client);
        table.SetTurn(-1, 15, 4);
        table.EnterState("bet");
        table.SetTextAttribute(1, "bet", "500000");
        table.SetTextAttribute(4, "bet", "200000");
        client.Host.Advance(0.5);
        return table;
    }

    private static TableScript DealMatch(TestClient client, int dealerSlot = 3)
    {
        TableScript table = OpenTable(client, dealerSlot);
        // Just the local player's cards are given: 6 + 5 = 11 as the dealer, or 7 + 5 = 12
        // otherwise. The dealer's own bet is 0, so slot 3 bets 300,000 only when slot 0 deals.
        table.StartXiDachMatch(
            dealerSlot == 0 ? new(0, 0, "point-3", 11, 31, 17) : new(0, 300_000, "point-3", 12, 45, 30),
            new(1, 500_000), new(2, 1_000_000), new(3, dealerSlot == 3 ? 0 : 300_000), new(4, 200_000), new(5, 100_000));
        return table;
    }

    // Opens the table while the players draw cards and the dealer waits. The local player has 7♥ 5♦ 4♠ 2♦.
    private static TableScript ShowPlayersTurn(TestClient client)
    {
        TableScript table = DealMatch(client);
        client.Host.Advance(1);
        table.ShowHand(2, "point20", 21, 0, 26);
        table.SetTurn(-1, 20, 8);
        table.EnterState("prepare");
        // The hand grows from 12 to 16 with a four, and to 18 with the two drawn below. Scenes
        // that draw another card for slot 0 count on this 18.
        table.DrawCard(0, 3, "point0", 16);
        // Gives slot 1 a third card, because ShowHands later reveals three cards for it.
        table.DrawCard(1, FaceDownCardCode);
        table.DrawCard(0, 27, "point0", 18);
        FinishOtherPlayers(table);
        client.Host.Advance(2);
        return table;
    }

    /// <summary>
    /// Needs slots 4 and 5 to hold just their two dealt cards, since the reveals below list the
    /// complete hands.
    /// </summary>
    private static void FinishOtherPlayers(TableScript table)
    {
        table.DrawCard(4, FaceDownCardCode);
        table.DrawCard(4, FaceDownCardCode);
        table.DrawCard(4, FaceDownCardCode);
        // Two dealt cards and three draws make five: 2 + 3 + 4 + 5 + 6 = 20. Five cards within 21
        // are labelled "point5" whatever their total.
        table.ShowHand(4, "point5", 20, 1, 28, 42, 4, 5);
        table.DrawCard(5, FaceDownCardCode);
        table.ShowHand(5, "point-2", 24, 48, 7, 18);
        // Slot 3 is left out because it is the dealer in ShowPlayersTurn. ShowOwnDealerTurn, where
        // it is a player, marks it as done itself.
        foreach (int slot in (int[])[1, 2, 4, 5])
        {
            table.SetTextAttribute(slot, "done");
        }
    }

    // Opens the table during the turn of the local player, who is the dealer and has 6♦ 5♣ 4♠.
    private static TableScript ShowOwnDealerTurn(TestClient client)
    {
        TableScript table = DealMatch(client, dealerSlot: 0);
        client.Host.Advance(1);
        table.DrawCard(1, FaceDownCardCode);
        FinishOtherPlayers(table);
        table.SetTextAttribute(3, "done");
        client.Host.Advance(1.6);
        // The turn passes to slot 0 after the other five are done, as the dealer draws last.
        table.SetTurn(0, 20, 6);
        table.EnterState("prepare");
        table.DrawCard(0, 3, "point0", 15);
        client.Host.Advance(1.6);
        return table;
    }

    private static TableScript ShowOtherDealerTurn(TestClient client)
    {
        TableScript table = ShowPlayersTurn(client);
        table.EnterState("wait");
        table.ShowHand(3, "point-3", 10, 6, 15);
        table.SetTurn(3, 20, 2);
        client.Host.Advance(0.8);
        return table;
    }

    // Shows all hands at the end of a match. The local player has five cards; the dealer has more than 21 points.
    private static TableScript ShowHands(TestClient client)
    {
        TableScript table = ShowPlayersTurn(client);
        // The fifth card is a three: 18 + 3 = 21, hence "point5".
        table.DrawCard(0, 15, "point5", 21);
        // The dealer needs a third card here, because the reveal below names three: 10 + 4 + 9 =
        // 23.
        table.DrawCard(3, FaceDownCardCode);
        client.Host.Advance(0.6);
        table.SetTurn(-1, 0);
        table.EnterState("wait");
        table.ShowHand(1, "point0", 19, 17, 19, 32);
        table.ShowHand(3, "point-2", 23, 9, 16, 47);
        client.Host.Advance(1);
        return table;
    }

    private static void OpenRules(TestClient client)
    {
        OpenTable(client);
        client.Host.Click("help");
        client.Host.Advance(0.5);
    }
}

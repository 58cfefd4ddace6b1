/*
 * Puts card tables into situations that are common to several games, so that their controls can be
 * seen without a real opponent. A TableScript plays the server: it holds the players, states, turn
 * and board, opens the scene and then sends events. One group of entries works on a sample table,
 * whose controls are also changed directly. Another group opens a real game in the middle of a
 * match, and one entry places loose controls on a page with no table at all.
 */
using Korval.CardTable;
using Korval.Engine;
using Korval.Games.MauBinh;
using Korval.Games.Phom;
using Korval.Games.Poker;
using Korval.Games.TienLen;
using Korval.Games.XiDach;
using Korval.Games.XiTo;
using Korval.Kit;
using Korval.Look;

namespace Korval.Screens;

/// <summary>Controls and situations that several card tables share.</summary>
internal static class SharedTableGallery
{
    /// <summary>
    /// The index equals the slot, and code below relies on it: players[1] is changed as slot 1, and
    /// players[..4] gives slots 0 to 3 with the table owner in slot 3. Slot 0 is the player who
    /// uses the client.
    /// </summary>
    private static readonly ScriptedPlayer[] players =
    [
        new(0, "maytrang", 12_345_678, Id: 8), new(1, "Ha Vy", 1_234_567_890, Id: 3), new(2, "Hai Au", 88_450_000, Id: 5), new(3, "HoangPhuong", 7_842_300, IsTableOwner: true, Id: 2),
        new(4, "Cao Do", 0, Id: 11), new(5, "Tuan Kiet", 96_500_000, Id: 10),
    ];

    public static readonly GalleryEntry[] Entries =
    [
        new("shared-pieces", ShowSharedControls),
        new("shared-bets", client =>
        {
            (TableScript script, SampleTable table) = OpenSampleTable(client);
            script.EnterState("bet");
            script.SetTurn(-1, 20, 5);
            script.SetAttribute(1, "bet", 4);
            script.SetAttribute(2, "bet", 12);
            // Slot 4 is the player with 0 Gold, so the all-in mark agrees with the balance beside
            // it.
            table.Seats[4].IsAllIn = true;
            table.Pot.Show(14_500_000);
            client.Host.Click("bet");
            client.Host.Advance(0.6);
        }),
        new("shared-payment", client =>
        {
            (_, SampleTable table) = OpenSampleTable(client);
            table.Pot.Show(34_500_000);
            table.Pot.IsBettingOver = true;
            // The board deals 10, 23 and 8 to slot 1, so this highlights two of three cards there.
            // The next line passes an empty list to another hand.
            table.OtherHands[0].Highlight([10, 23]);
            table.OtherHands[4].Highlight([]);
            table.Node.Get<Spotlight>("moment light").Show(1300, 420, 160, 900, 0.66f);
            table.Pot.CollectBets(table.Bets);
            client.Host.Advance(1);
            // The two payments empty the pot: 10,000,000 + 24,500,000 = 34,500,000. They start one
            // second after the bets are collected, and the picture is taken 0.35 second later,
            // while the payment is recent.
            table.Pot.PayWinner(10_000_000, table.Bets[1].Centre);
            table.Pot.PayWinner(24_500_000, new(390, 160), avoidOwnCards: true);
            client.Host.Advance(0.35);
        }),
        new("film-seat-changes", client =>
        {
            OpenSampleTable(client);
            client.Session.table = client.Session.table! with { Seats = players.Length };
            // An empty name frees the seat. The copy made by "with" leaves the shared players
            // array as it is for other entries.
            ChangeSeat(players[1] with { Name = "" });
            // The new player arrives 0.4 second later on the server's clock. This is inside the
            // 0.75 second film, so the film shows one player leave and another with a new Id sit
            // down.
            client.Server.Clock.After(0.4, () => ChangeSeat(players[1] with { Name = "Hoa Ban", Id = 14 }));

            void ChangeSeat(ScriptedPlayer player) => client.Connection!.Session!.SendEvent("SLOT_IN_TABLE_CHANGED", message => TableScript.WriteSeat(message, player));
        }, Film: new(0.75, Box.OnCanvas(1426, 320, 280, 220))),
        new("waiting-tienlen", static client => OpenRunningMatch(client, host => TienLenGame.Add(host), "TLMN", static script => script.Board = [new(1, 1) { Count = 9 }, new(2, 1) { Count = 5 }, new(-1, 1, 12, 25)])),
        new("waiting-phom", static client => OpenRunningMatch(client, PhomGame.Add, "Phom", static script => script.Board = [new(1, 1) { Count = 9 }, new(2, 1) { Count = 9 }, new(1, 4, 12, 25)])),
        new("waiting-maubinh", static client => OpenRunningMatch(client, MauBinhGame.Add, "MauBinh", static script => (script.Board, script.Turn) = ([.. MauBinhScript.CreateFaceDownRows(1), .. MauBinhScript.CreateFaceDownRows(2)], (-1, 60, 0)))),
        new("waiting-xidach", static client => OpenRunningMatch(client, XiDachGame.Add, "XiDach", static script => script.PrepareRunningXiDachMatch(new(1, 200_000), new(2, 100_000), new(3, 0)))),
        new("waiting-xito", static client => OpenRunningMatch(client, XiToGame.Add, "XiTo", static script => script.PrepareRunningBettingMatch(100_000, [new(1, 100_000, 100_000, 52, 8), new(2, 100_000, 100_000, 52, 23)]))),
        new("waiting-poker", static client => OpenRunningMatch(client, PokerGame.Add, "Poker", static script => script.PrepareRunningBettingMatch(100_000, [new(1, 100_000, 0, 52, 52), new(2, 100_000, 0, 52, 52), new(3, 50_000, 0, 52, 52)], 1, 2, 3))),
        new("waiting-xocdia", static client => _ = new XocDiaScript(client)),
    ];

    // Shows the table to a player who has taken a free seat while a match is running.
    private static void OpenRunningMatch(TestClient client, Action<Host> addGame, string scene, Action<TableScript> prepareMatch)
    {
        // The game must be added before its scene opens, and prepareMatch runs before OpenTable,
        // so the client finds the match already running when it enters. The States and Turn set
        // here are defaults that prepareMatch may replace: Mau Binh sets its own turn of 60
        // seconds.
        client.LogIn();
        addGame(client.Host.Engine);
        TableScript script = new(client, 0, players[..4]) { States = [("turn", 0), ("wait", 0)], Turn = (-1, 20, 5) };
        prepareMatch(script);
        script.OpenTable(scene);
        client.Host.Advance(1);
    }

    // Shows nine seats, long cards, a hand in three rows, and the compact bet panel.
    private static void ShowSharedControls(TestClient client)
    {
        // This deck has ten faces, coin-1 to coin-10, so the codes that the row "line" gets
        // further down stay within 0 to 9.
        CardDeck longCards = new(60, 200, 8, "longcards/back", [.. Enumerable.Range(1, 10).Select(value => "longcards/coin-" + value)]);
        SeatLayout[] seatLayouts =
        [
            SeatLayout.Own, SeatLayout.CreateSmall(1352, 664), SeatLayout.CreateSmall(1490, 470), SeatLayout.CreateSmall(1424, 254), SeatLayout.CreateSmall(1110, 136),
            SeatLayout.CreateSmall(596, 136), SeatLayout.CreateSmall(282, 254), SeatLayout.CreateSmall(216, 470), SeatLayout.CreateSmall(354, 664),
        ];
        // Places 13 cards in rows of 3, 5 and 5. Index 0 to 2 form the top row, which starts about
        // one column further right (601 + 97.5 = 698.5). Index 9 gives column (9 - 3) % 5 = 1 and,
        // as it is not below 8, the bottom row at 784.
        OwnHand hand = new() { Layout = static (index, _) => index < 3 ? CardPosition.At(698 + index * 97.5f, 604, 114) : CardPosition.At(601 + (index - 3) % 5 * 97.5f, index < 8 ? 694 : 784, 114), CanSelect = false };
        client.LogIn();
        client.Host.Show(new("pieces", Box.FillParent, new Picture("places/table-round"),
            longCards.MakePile("deck", 826, 160, 54),
            CardRow.MakeNode("line", new() { Layout = (index, _) => CardPosition.At(560 + index * 60, 300, 54, longCards), Deck = longCards }),
            Ui.Group("seats", Box.FillParent, [.. seatLayouts.Select((seatLayout, seat) => SeatLook.MakeNode(seat, seatLayout))]),
            new Node("hand", Box.FillParent, hand),
            BetPanel.MakeCompactNode("panel", "Tố thêm")));
        client.Host.RunFrame();
        // Nine seats share six players, so i % 6 gives seat 6 the name and Gold of seat 0, but
        // with its own user id, 9. Seats 0, 3 and 6 get the jade tag and the others the red one.
        for (int i = 0; i < seatLayouts.Length; i++)
        {
            Seat seat = client.Host.Find("seat" + i).Get<Seat>();
            seat.Show(new() { slotId = i, userId = i + 3, userName = players[i % 6].Name, chips = players[i % 6].Gold }, isOwn: i == 0);
            seat.StatusTag.Show(i % 3 == 0 ? "THEO" : "ÚP", i % 3 == 0 ? TagColour.Jade : TagColour.Red);
        }

        // Different seats show a turn, a Gold change, a chat message and an emoticon, so that one
        // picture holds them together. The single wait at the end lets them run for the same 1.2
        // seconds.
        client.Host.Find("seat2").Get<Seat>().StartTurn(20, 5);
        client.Host.Find("seat3").Get<Seat>().ShowGoldChange(-1_250_000);
        client.Host.Find("seat5").Get<Seat>().ShowChatMessage("Nhanh lên nào");
        client.Host.Find("seat7").Get<Seat>().ShowEmoticon("emoticons/laughing");
        client.Host.Find("line").Get<CardRow>().PlaceCards([0, 3, 6, 9, 1, 4, 7]);
        client.Host.Find("line").Get<CardRow>().Highlight([3, 9]);
        hand.Deal([25, 38, 49, 19, 5, 43, 29, 2, 9, 22, 35, 11, 37], immediately: true);
        client.Host.Find("panel").Get<BetPanel>().Open(200_000, 9_000_000, 100_000, 1_200_000);
        client.Host.Advance(1.2);
    }

    /// <summary>
    /// Opens the sample table with six players and returns two ways to drive it: the script for
    /// what the server sends, and the table for direct access to its controls. The table is read
    /// from the current scene, so this must come after OpenTable. In the board, a group has either
    /// card codes or just a Count.
    /// </summary>
    private static (TableScript Script, SampleTable Table) OpenSampleTable(TestClient client)
    {
        client.LogIn();
        SampleTable.Add(client.Host.Engine);
        TableScript script = new(client, 0, players)
        {
            States = [("bet", 0), ("prepare", 0)],
            Board =
            [
                new(0, 1, 6, 30, 16, 27), new(0, 2) { Count = 3 }, new(1, 1, 10, 23, 8), new(1, 2) { Count = 5 }, new(2, 1, 0, 26), new(2, 2) { Count = 10 },
                new(3, 1, 52, 52), new(4, 1, 14, 28, 3, 17, 44), new(4, 2) { Count = 2 }, new(5, 1, 48, 7, 31), new(5, 2) { Count = 1 },
            ],
        };
        script.OpenTable(SampleTable.Scene);
        client.Host.Advance(0.5);
        return (script, client.Host.Engine.Scenes.Current!.Get<SampleTable>());
    }
}

/*
 * Builds the test scenes of the Xi To poker table, from the first deal to the showdown. OpenTable
 * logs in and seats five players; OpenMatch uses it to join a match that is already running, and
 * most turn scenes add PlaceBets and a turn state. The showdown helpers prepare their own hands
 * and bets, reveal the cards, divide the pot and end the match. Time moves only when a script
 * advances the host, so the waits decide which moment of an animation a scene stops at. Pots, wins
 * and losses are written by hand and have to balance.
 */
using Korval.Engine;
using Korval.Games.XiTo;
using Korval.Kit;

namespace Korval.Screens;

internal static class XiToGallery
{
    /// <summary>
    /// Codes 0 to 51 are real cards, so 52 can mark a hidden one. The literal 52s in the hands mean
    /// the same.
    /// </summary>
    private const int FaceDownCardCode = 52;

    // The hands as the local player sees them. The local player has 9♥ 9♠ K♦ 4♣ J♥. The first card of each other player is face-down.
    private static readonly int[][] handsBySlot = [[47, 8, 38, 16, 49], [52, 11, 50, 32, 15], [52, 13, 35, 9, 43], [52, 12, 25, 46, 27], [52, 36, 23, 5, 44]];

    public static readonly GalleryEntry[] Entries =
    [
        new("xito-deal", client =>
        {
            // Starts a new match with the first two cards of each hand, while OpenMatch joins one
            // in progress.
            OpenTable(client).StartMatch(100_000, CreatePlayers(2));
            client.Host.Advance(0.7);
        }),
        new("xito-turn", client => ShowOwnTurn(client, "callTurn")),
        new("xito-check", client => ShowOwnTurn(client, "checkTurn", hasBets: false)),
        new("xito-last", client => ShowOwnTurn(client, "lastTurn")),
        new("xito", client =>
        {
            ShowOwnTurn(client, "callTurn");
            client.Host.Click("buttons/raise");
            client.Host.Engine.Input.Move(new(600, 600));
            client.Host.Advance(0.5);
        }),
        new("xito-folded", client =>
        {
            TableScript table = ShowOwnTurn(client, "callTurn");
            // The local player folds as well as slot 3, so the turn goes to slot 1 and the local
            // state becomes "wait".
            table.SendFold(0);
            table.SendFold(3);
            table.SetTurn(1, 20, 3);
            table.EnterState("wait");
            client.Host.Advance(0.6);
        }),
        new("xito-gather", client =>
        {
            TableScript table = OpenMatch(client, 3);
            PlaceBets(table);
            client.Host.Advance(0.5);
            foreach (int slot in (int[])[1, 2, 3, 4, 0])
            {
                // The match was opened with three cards each, so index 3 is the next card of the
                // same hand. The local player is dealt last.
                table.DealCard(slot, handsBySlot[slot][3], potAmount: 17_000_000);
            }
        }, Film: new(1.4)),
        new("xito-showdown", client => ShowHands(client, 3.9)),
        new("xito-showdown-film", client => ShowHands(client, 0), Film: new(5)),
        .. new[] { 1, 2 }.Select(static winnerSlot => new GalleryEntry("xito-lost-to-" + winnerSlot, client => ShowMatchWonByOpponent(client, winnerSlot))),
        new("xito-won-by-fold", client =>
        {
            TableScript table = OpenMatch(client, 4);
            PlaceBets(table);
            foreach (int slot in (int[])[1, 2, 3, 4])
            {
                table.SendFold(slot);
            }

            // The winner put in 1,000,000 and takes 4,900,000. The net win below is therefore
            // 3,900,000, which equals three losses of 1,300,000.
            table.DividePot(4_900_000, (0, 1_000_000, 4_900_000));
            client.Host.Advance(2.2);
            table.EndMatch((0, 1, 3_900_000), (1, 4, -1_300_000), (2, 4, -1_300_000), (3, 4, -1_300_000));
            client.Host.Advance(1.2);
        }),
        new("xito-watch", client =>
        {
            TableScript table = OpenMatch(client, 5, mySlot: -1);
            PlaceBets(table);
            table.SetTurn(3, 20, 4);
            client.Host.Advance(0.5);
        }),
        new("xito-rules", client =>
        {
            OpenTable(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
        }),
        new("xito-rules-hands", client =>
        {
            OpenTable(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
            client.Host.Click("rules/tab1");
            client.Host.Advance(0.5);
        }),
    ];

    /// <summary>
    /// Takes the first cardCount cards of each hand, so the count must lie between 1 and 5. A
    /// spectator may not see slot 0's first card either: with a count of 3 and mySlot -1, slot 0
    /// gets 52, 8, 38 instead of 47, 8, 38.
    /// </summary>
    private static BettingPlayer[] CreatePlayers(int cardCount, int bet = 100_000, int mySlot = 0) =>
        [.. handsBySlot.Select((hand, slot) => new BettingPlayer(slot, bet, bet, slot == 0 && mySlot < 0 ? [FaceDownCardCode, .. hand[1..cardCount]] : hand[..cardCount]) { MaxLoss = 12_000_000 })];

    private static TableScript OpenTable(TestClient client, int mySlot = 0, Action<TableScript>? beforeOpening = null)
    {
        client.LogIn();
        client.Session.avatarSprite = "avatars/monkey";
        XiToGame.Add(client.Host.Engine);
        TableScript table = new(client, mySlot,
            new(0, mySlot == 0 ? "maytrang" : "Ca Chep", 12_345_678, Id: 8), new(1, "Ha Vy", 1_234_567_890, Id: 3), new(2, "Hai Au", 88_450_000, IsTableOwner: true, Id: 5),
            new(3, "HoangPhuong", 7_842_300, Id: 2), new(4, "Tuan Kiet", 96_500_000, Id: 10))
        {
            States = [("checkTurn", 0), ("callTurn", 0), ("lastTurn", 0), ("limitedTurn", 0), ("wait", 0)],
        };
        // The table in the session is replaced by a copy, which must happen before the table opens
        // for the view to start with this bet.
        client.Session.table = client.Session.table! with { Bet = 100_000, BetIndex = 7 };
        // The hook runs once the session is ready but before the table opens. A running match has
        // to be prepared at this point, so that the client finds it on arrival.
        beforeOpening?.Invoke(table);
        table.OpenTable("XiTo");
        return table;
    }

    /// <summary>
    /// Every player starts with 2,900,000 in the pot, the amount on which PlaceBets builds.
    /// </summary>
    private static TableScript OpenMatch(TestClient client, int cardCount, int mySlot = 0) =>
        OpenTable(client, mySlot, table => table.PrepareRunningBettingMatch(100_000, CreatePlayers(cardCount, 2_900_000, mySlot)));

    /// <summary>
    /// Slot 1 raises to 600,000 in this round and slot 2 calls; slot 3 raises to 1,200,000 and slot
    /// 4 calls. Slot 0 has not acted, so it is left with 1,200,000 to call.
    /// </summary>
    private static void PlaceBets(TableScript table)
    {
        // Must equal the bet that OpenMatch gives each player. The events carry totals, so slot
        // 1's raise is sent as 3,500,000 with 2,900,000 of it already in the pot.
        const int AmountInPot = 2_900_000;
        table.SendRaise(1, AmountInPot + 600_000, AmountInPot);
        table.SendCall(2, AmountInPot + 600_000, AmountInPot);
        table.SendRaise(3, AmountInPot + 1_200_000, AmountInPot);
        table.SendCall(4, AmountInPot + 1_200_000, AmountInPot);
    }

    private static TableScript ShowOwnTurn(TestClient client, string state, bool hasBets = true)
    {
        TableScript table = OpenMatch(client, 5);
        client.Session.UnreadPrivateMessagesChanged.Raise(2);
        // Without bets in this round there is nothing to call, which is what the "checkTurn" scene
        // needs.
        if (hasBets)
        {
            PlaceBets(table);
        }

        table.SetTurn(0, 20, 3);
        table.EnterState(state);
        client.Host.Advance(0.6);
        return table;
    }

    // Shows a match that another player wins. The winner's cards appear in a different place than if the local player wins.
    private static void ShowMatchWonByOpponent(TestClient client, int winnerSlot)
    {
        TableScript table = OpenTable(client, beforeOpening: table => table.PrepareRunningBettingMatch(100_000,
        [
            new(0, 4_800_000, 4_200_000, 38, 12, 51, 23, 48), new(1, 4_800_000, 4_200_000, 52, 39, 37, 35, 33), new(2, 4_800_000, 4_200_000, 52, 0, 27, 44, 5),
        ]));
        // Repeats the cards prepared above, with 30 and 18 in place of the hidden first cards of
        // slots 1 and 2. The other cards must stay the same in both lists.
        int[][] hands = [[38, 12, 51, 23, 48], [30, 39, 37, 35, 33], [18, 0, 27, 44, 5]];
        // The cards do not depend on the winner; the names sent with them do, along with the pot
        // shares and results.
        string[] names = ["Sám cô", winnerSlot == 1 ? "Thùng" : "Sảnh", winnerSlot == 1 ? "Sám cô" : "Cù lũ"];
        for (int slot = 0; slot < hands.Length; slot++)
        {
            table.SendEvent("SHOW_PLAYER_CARD", message => message.WriteByte(slot).WriteByteList(hands[slot]).WriteString(names[slot]));
        }

        // The pot is three stakes of 4,800,000, or 14,400,000, and goes whole to the winner. The
        // net win below is 9,600,000, the two stakes of the losers.
        table.DividePot(14_400_000, [.. Enumerable.Range(0, 3).Select(slot => (slot, 4_800_000, slot == winnerSlot ? 14_400_000 : 0))]);
        client.Host.Advance(3.9);
        table.EndMatch([.. Enumerable.Range(0, 3).Select(slot => (slot, slot == winnerSlot ? 1 : 4, slot == winnerSlot ? 9_600_000L : -4_800_000))]);
        client.Host.Advance(0.9);
    }

    /// <summary>
    /// A positive wait plays on to the final results before returning. Zero returns right after the
    /// pot is divided and leaves the end of the match to a timer, so that a film can show the whole
    /// showdown.
    /// </summary>
    private static void ShowHands(TestClient client, double waitSeconds)
    {
        TableScript table = OpenTable(client, beforeOpening: table => table.PrepareRunningBettingMatch(100_000,
        [
            new(0, 4_800_000, 4_200_000, 38, 12, 51, 23, 49), new(1, 4_800_000, 4_200_000, 52, 39, 37, 35, 33), new(2, 4_800_000, 4_200_000, 52, 0, 27, 44, 5),
            new(3, 1_200_000, 1_200_000, 52, 2, 15), new(4, 4_800_000, 4_200_000, 52, 20, 47, 22, 10),
        ]));
        // Slot 3 folds with 1,200,000 in the pot, so it reveals no cards and has no row in the
        // division, yet it still appears among the losers at the end.
        table.SendFold(3);
        client.Host.Advance(0.6);
        ShowHand(0, "Cù lũ", 38, 12, 51, 23, 49);
        ShowHand(1, "Thùng", 30, 39, 37, 35, 33);
        ShowHand(2, "Sám cô", 18, 0, 27, 44, 5);
        ShowHand(4, "Sảnh", 45, 20, 47, 22, 10);
        // Four stakes of 4,800,000 and the 1,200,000 of the folded player make 20,400,000.
        table.DividePot(20_400_000, (0, 4_800_000, 20_400_000), (1, 4_800_000, 0), (2, 4_800_000, 0), (4, 4_800_000, 0));
        if (waitSeconds > 0)
        {
            client.Host.Advance(waitSeconds);
            EndMatch();
            client.Host.Advance(0.9);
        }
        else
        {
            // The table must already be open, because the timer belongs to its controller. It ends
            // the match after 3.9 seconds, the same wait that the "xito-showdown" scene uses.
            client.Host.Engine.Root.Find("XiTo")!.Get<XiToController>().UntilDestroyed.After(3.9, EndMatch);
        }

        void ShowHand(int slot, string name, params int[] cards) =>
            table.SendEvent("SHOW_PLAYER_CARD", message => message.WriteByte(slot).WriteByteList(cards).WriteString(name));

        // Each row is a slot, a result and a net amount. The winner gets 20,400,000 - 4,800,000 =
        // 15,600,000, which matches the sum of the four losses.
        void EndMatch() => client.Connection!.Session!.SendEvent("GAMEOVER", message => message.WriteList(((int, int, long)[])[(0, 1, 15_600_000), (1, 4, -4_800_000), (2, 4, -4_800_000), (3, 4, -1_200_000), (4, 4, -4_800_000)],
            static (row, result) => row.WriteByte(result.Item1).WriteByte(result.Item2).WriteLong(result.Item3)).WriteString(""));
    }
}

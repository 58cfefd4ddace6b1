/*
 * Sets up scenes of a nine-player poker table for the gallery. OpenTable logs in and opens the
 * table, and its hook can prepare a match that is already running. OpenMatch and ShowAllInMatch
 * use that hook for an even match and for one with three players all-in, and the entries then send
 * bets, cards and results through the returned TableScript. The waits on the test clock decide
 * which moment is drawn, and film entries leave off where the film should begin.
 */
using Korval.Games.Poker;
using Korval.Kit;

namespace Korval.Screens;

internal static class PokerGallery
{
    /// <summary>
    /// Real cards have the codes 0 to 51, 13 for each suit, so 52 can't be mistaken for one.
    /// </summary>
    private const int FaceDownCardCode = 52;

    // Own cards: K♠ Q♦. Shared cards: K♦ K♣ 8♣ 8♥ 4♠.
    private static readonly int[] ownCards = [12, 37], sharedCards = [38, 25, 20, 46, 3];

    private static readonly ScriptedPlayer[] players =
    [
        new(0, "maytrang", 12_345_678, Id: 8), new(1, "Ha Vy", 1_234_567_890, Id: 3), new(2, "Hai Au", 88_450_000, Id: 5), new(3, "Ngoc Anh", 4_205_000, Id: 16), new(4, "Truc Xinh", 732_100, Id: 20),
        new(5, "HoangPhuong", 7_842_300, IsTableOwner: true, Id: 2), new(6, "Cao Do", 15_600_000, Id: 11), new(7, "Tuan Kiet", 96_500_000, Id: 10), new(8, "Ong Do", 1_050_000, Id: 27),
    ];

    public static readonly GalleryEntry[] Entries =
    [
        new("poker-deal", client =>
        {
            // Slots 3 and 4 start with 50,000 and 100,000 in the pot, half and all of the table's
            // bet, and the others with nothing. Only the local player's cards are open.
            OpenTable(client).StartMatch(100_000, [.. players.Select(static player => new BettingPlayer(player.Slot, player.Slot switch { 3 => 50_000, 4 => 100_000, _ => 0 }, 0, player.Slot == 0 ? ownCards : [FaceDownCardCode, FaceDownCardCode]))], 2, 3, 4);
            client.Host.Advance(1.5);
        }),
        new("poker-turn", client => ShowOwnTurn(client, "callTurn")),
        new("poker-last", client => ShowOwnTurn(client, "lastTurn")),
        new("poker-raise", client =>
        {
            ShowOwnTurn(client, "callTurn");
            client.Host.Click("buttons/raise");
            client.Host.Advance(0.5);
        }),
        new("poker-flop", client =>
        {
            TableScript table = OpenMatch(client, 0);
            // Slot 1 goes from the 2,900,000 that OpenMatch gave each player to 3,900,000. The
            // first three shared cards are dealt last, so the film shows them arrive.
            table.SendRaise(1, 3_900_000, 2_900_000);
            client.Host.Advance(0.5);
            table.DealSharedCards(sharedCards[..3]);
        }, Film: new(2)),
        new("poker-watch", client =>
        {
            // No player has slot -1, so each hand in OpenMatch is face down.
            TableScript table = OpenMatch(client, 4, mySlot: -1);
            table.SetTurn(3, 20, 4);
            client.Host.Advance(0.5);
        }),
        new("poker-river", client => DealRiver(client, 2)),
        new("poker-river-windows", client =>
        {
            DealRiver(client, 2);
            MiniGameGallery.OpenWindowsAtTheSides(client);
        }, UsesFullClient: true),
        new("poker-river-film", client => DealRiver(client, 0), Film: new(3.2)),
        new("poker-showdown", client => ShowHands(client, 2.15)),
        new("poker-showdown-film", client => ShowHands(client, 0), Film: new(3)),
        new("poker-results", client =>
        {
            TableScript table = ShowHands(client, 2.6);
            // The winner gains what the other two lose: 44,000,000 + 40,000,000 = 84,000,000.
            table.EndMatch((0, 1, 84_000_000), (2, 4, -44_000_000), (5, 4, -40_000_000));
            client.Host.Advance(1.3);
        }),
        new("poker-draw", client =>
        {
            TableScript table = OpenMatch(client, 5);
            // K♠ and K♥ each make the same full house with K♦ K♣ 8♣ 8♥, so the pot is split. It
            // holds nine bets of 2,900,000, or 26,100,000; each half is 13,050,000, which leaves a
            // gain of 10,150,000 after the own bet.
            table.ShowHands(0, "Cù lũ", (0, ownCards, [12, 38, 25, 20, 46], "Cù lũ"), (2, [51, 9], [51, 38, 25, 20, 46], "Cù lũ"));
            table.DividePot(26_100_000, (0, 2_900_000, 13_050_000), (2, 2_900_000, 13_050_000));
            client.Host.Advance(2.7);
            table.EndMatch((0, 10, 10_150_000), (2, 10, 10_150_000), (6, 4, -2_900_000));
            client.Host.Advance(1.3);
        }),
        new("poker-rules", client =>
        {
            OpenTable(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
        }),
    ];

    /// <summary>
    /// Without seatedPlayers the nine standard players sit down. A negative mySlot makes the client
    /// a spectator, and the player in slot 0 then gets another name.
    /// </summary>
    private static TableScript OpenTable(TestClient client, int mySlot = 0, Action<TableScript>? beforeOpening = null, params ScriptedPlayer[] seatedPlayers)
    {
        client.LogIn();
        client.Session.avatarSprite = "avatars/monkey";
        PokerGame.Add(client.Host.Engine);
        TableScript table = new(client, mySlot, [.. (seatedPlayers.Length > 0 ? seatedPlayers : players).Select(player => mySlot < 0 && player.Slot == 0 ? player with { Name = "Ca Chep" } : player)])
        {
            States = [("checkTurn", 0), ("callTurn", 0), ("lastTurn", 0), ("limitedTurn", 0), ("wait", 0)],
        };
        client.Session.table = client.Session.table! with { Bet = 100_000 };
        // Keep this equal to the gold of slot 0 in players.
        client.Session.chipBalance = 12_345_678;
        // Runs before the table opens, so a match prepared here is already under way when the
        // table appears.
        beforeOpening?.Invoke(table);
        table.OpenTable("Poker");
        return table;
    }

    /// <summary>
    /// Puts each player in with 2,900,000. The shared cards travel as an extra entry with slot -1,
    /// which is left out when there are none.
    /// </summary>
    private static TableScript OpenMatch(TestClient client, int sharedCardCount, int mySlot = 0) => OpenTable(client, mySlot, table => table.PrepareRunningBettingMatch(100_000,
    [
        .. players.Select(player => new BettingPlayer(player.Slot, 2_900_000, 2_900_000, player.Slot == mySlot ? ownCards : [FaceDownCardCode, FaceDownCardCode])),
        .. sharedCardCount > 0 ? [new BettingPlayer(-1, 0, 0, sharedCards[..sharedCardCount])] : Array.Empty<BettingPlayer>(),
    ], 2, 3, 4));

    /// <summary>
    /// Plays a round of bets that comes back to the local player, who is in with 3,900,000 after
    /// slot 3 has raised to 4,900,000 and so has 1,000,000 to add. Slots 4 and 7 fold and the
    /// others call, so no one is left undecided before slot 0.
    /// </summary>
    private static void ShowOwnTurn(TestClient client, string state)
    {
        const int AmountInPot = 2_900_000;
        TableScript table = OpenMatch(client, 5);
        client.Session.UnreadPrivateMessagesChanged.Raise(2);
        table.SendCall(0, AmountInPot + 1_000_000, AmountInPot);
        table.SendRaise(3, AmountInPot + 2_000_000, AmountInPot);
        table.SendFold(4);
        table.SendFold(7);
        foreach (int slot in (int[])[5, 6, 8, 1, 2])
        {
            table.SendCall(slot, AmountInPot + 2_000_000, AmountInPot);
        }

        table.SetTurn(0, 20, 16);
        table.EnterState(state);
        client.Host.Advance(0.6);
    }

    // Three players are all-in with A♥ K♥, K♠ 8♠ and Q♠ Q♦. All others have folded. The shared cards are Q♥ J♥ 4♠ 9♦ 10♥.
    private static TableScript ShowAllInMatch(TestClient client, int sharedCardCount)
    {
        // This array hides the field of the same name. The folded slots and the all-in slots 0, 2
        // and 5 together make up the nine players.
        int[] sharedCards = [50, 49, 3, 34, 48], foldedSlots = [1, 3, 4, 6, 7, 8];
        // The all-in players are seated with no gold left, since their whole stake is already in
        // the pot.
        TableScript table = OpenTable(client, 0, table => table.PrepareRunningBettingMatch(100_000,
        [
            new(0, 44_000_000, 44_000_000, 39, 51), new(2, 44_450_000, 44_000_000, FaceDownCardCode, FaceDownCardCode), new(5, 40_000_000, 40_000_000, FaceDownCardCode, FaceDownCardCode),
            .. foldedSlots.Select(static slot => new BettingPlayer(slot, 100_000, 100_000, FaceDownCardCode, FaceDownCardCode)),
            new(-1, 0, 0, sharedCards[..sharedCardCount]),
        ], 2, 3, 4), [.. players.Select(static player => player.Slot is 0 or 2 or 5 ? player with { Gold = 0 } : player)]);
        // The prepared match holds these players as still in, so the folds are sent once the table
        // is open.
        foreach (int slot in foldedSlots)
        {
            table.SendFold(slot);
        }

        client.Host.Advance(0.6);
        return table;
    }

    private static void DealRiver(TestClient client, double waitSeconds)
    {
        // 48 is 10♥, the fifth card that the range of four left out. It completes A♥ K♥ Q♥ J♥ 10♥
        // for the local player.
        ShowAllInMatch(client, 4).DealSharedCards(48);
        client.Host.Advance(waitSeconds);
    }

    /// <summary>
    /// Returns the table so that a caller can go on to end the match.
    /// </summary>
    private static TableScript ShowHands(TestClient client, double waitSeconds)
    {
        TableScript table = ShowAllInMatch(client, 5);
        table.ShowHands(0, "Thùng phá sảnh", (0, [39, 51], [39, 51, 50, 49, 48], "Thùng phá sảnh"), (2, [11, 37], [11, 37, 50, 49, 48], "Sám cô"), (5, [12, 7], [12, 7, 50, 49, 48], "Sảnh"));
        table.DividePot(128_450_000, (0, 44_000_000, 128_450_000), (2, 44_000_000, 0), (5, 40_000_000, 0));
        client.Host.Advance(waitSeconds);
        return table;
    }
}

using Korval.Games.Poker;
using Korval.Kit;

namespace Korval.Screens;

internal static class PokerGallery
{
    private const int Closed = 52;

    // K♠ Q♦; on the board K♦ K♣ 8♣ 8♥ 4♠
    private static readonly int[] own = [12, 37], board = [38, 25, 20, 46, 3];

    private static readonly Guest[] guests =
    [
        new(0, "maytrang", 12_345_678, Id: 8), new(1, "Ha Vy", 1_234_567_890, Id: 3), new(2, "Hai Au", 88_450_000, Id: 5), new(3, "Ngoc Anh", 4_205_000, Id: 16), new(4, "Truc Xinh", 732_100, Id: 20),
        new(5, "HoangPhuong", 7_842_300, Owner: true, Id: 2), new(6, "Cao Do", 15_600_000, Id: 11), new(7, "Tuan Kiet", 96_500_000, Id: 10), new(8, "Ong Do", 1_050_000, Id: 27),
    ];

    public static readonly Entry[] Entries =
    [
        new("poker-deal", client =>
        {
            Table(client).Start(100_000, [.. guests.Select(static guest => new Staked(guest.Slot, guest.Slot switch { 3 => 50_000, 4 => 100_000, _ => 0 }, 0, guest.Slot == 0 ? own : [Closed, Closed]))], 2, 3, 4);
            client.Host.Advance(1.5);
        }),
        new("poker-turn", client => Turn(client, "callTurn")),
        new("poker-last", client => Turn(client, "lastTurn")),
        new("poker-raise", client =>
        {
            Turn(client, "callTurn");
            client.Host.Click("buttons/raise");
            client.Host.Advance(0.5);
        }),
        new("poker-flop", client =>
        {
            TableScript table = InMatch(client, 0);
            table.Raise(1, 3_900_000, 2_900_000);
            client.Host.Advance(0.5);
            table.DealBoard(board[..3]);
        }, Film: new(2)),
        new("poker-watch", client =>
        {
            TableScript table = InMatch(client, 4, mySlot: -1);
            table.SetTurn(3, 20, 4);
            client.Host.Advance(0.5);
        }),
        new("poker-river", client => River(client, 2)),
        new("poker-river-film", client => River(client, 0), Film: new(3.2)),
        new("poker-showdown", client => Showdown(client, 2.15)),
        new("poker-showdown-film", client => Showdown(client, 0), Film: new(3)),
        new("poker-results", client =>
        {
            TableScript table = Showdown(client, 2.6);
            table.GameOver((0, 1, 84_000_000), (2, 4, -44_000_000), (5, 4, -40_000_000));
            client.Host.Advance(1.3);
        }),
        new("poker-draw", client =>
        {
            TableScript table = InMatch(client, 5);
            table.ShowHands(0, "Cù lũ", (0, own, [12, 38, 25, 20, 46], "Cù lũ"), (2, [51, 9], [51, 38, 25, 20, 46], "Cù lũ"));
            table.Divide(26_100_000, (0, 2_900_000, 13_050_000), (2, 2_900_000, 13_050_000));
            client.Host.Advance(2.7);
            table.GameOver((0, 10, 10_150_000), (2, 10, 10_150_000), (6, 4, -2_900_000));
            client.Host.Advance(1.3);
        }),
        new("poker-rules", client =>
        {
            Table(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
        }),
    ];

    private static TableScript Table(TestClient client, int mySlot = 0, Action<TableScript>? before = null, params Guest[] seated)
    {
        client.LogIn();
        client.Session.avatarSprite = "avatars/monkey";
        PokerGame.Add(client.Host.Engine);
        TableScript table = new(client, mySlot, [.. (seated.Length > 0 ? seated : guests).Select(guest => mySlot < 0 && guest.Slot == 0 ? guest with { Name = "Ca Chep" } : guest)])
        {
            States = [("checkTurn", 0), ("callTurn", 0), ("lastTurn", 0), ("limitedTurn", 0), ("wait", 0)],
        };
        client.Session.table = client.Session.table! with { Bet = 100_000 };
        client.Session.chipBalance = 12_345_678;
        before?.Invoke(table);
        table.Open("Poker");
        return table;
    }

    private static TableScript InMatch(TestClient client, int open, int mySlot = 0) => Table(client, mySlot, table => table.InMatch(100_000,
    [
        .. guests.Select(guest => new Staked(guest.Slot, 2_900_000, 2_900_000, guest.Slot == mySlot ? own : [Closed, Closed])),
        .. open > 0 ? [new Staked(-1, 0, 0, board[..open])] : Array.Empty<Staked>(),
    ], 2, 3, 4));

    private static TableScript Turn(TestClient client, string state)
    {
        const int Gathered = 2_900_000;
        TableScript table = InMatch(client, 5);
        client.Session.UnreadPrivateMessagesChanged.Raise(2);
        table.Call(0, Gathered + 1_000_000, Gathered);
        table.Raise(3, Gathered + 2_000_000, Gathered);
        table.Fold(4);
        table.Fold(7);
        foreach (int slot in (int[])[5, 6, 8, 1, 2])
        {
            table.Call(slot, Gathered + 2_000_000, Gathered);
        }

        table.SetTurn(0, 20, 16);
        table.EnterState(state);
        client.Host.Advance(0.6);
        return table;
    }

    // Three have put in all that they had, the others have folded. A♥ K♥ against K♠ 8♠ and Q♠ Q♦; Q♥ J♥ 4♠ 9♦ and at last 10♥.
    private static TableScript AllIn(TestClient client, int open)
    {
        int[] hearts = [50, 49, 3, 34, 48], folded = [1, 3, 4, 6, 7, 8];
        TableScript table = Table(client, 0, table => table.InMatch(100_000,
        [
            new(0, 44_000_000, 44_000_000, 39, 51), new(2, 44_450_000, 44_000_000, Closed, Closed), new(5, 40_000_000, 40_000_000, Closed, Closed),
            .. folded.Select(static slot => new Staked(slot, 100_000, 100_000, Closed, Closed)),
            new(-1, 0, 0, hearts[..open]),
        ], 2, 3, 4), [.. guests.Select(static guest => guest.Slot is 0 or 2 or 5 ? guest with { Gold = 0 } : guest)]);
        foreach (int slot in folded)
        {
            table.Fold(slot);
        }

        client.Host.Advance(0.6);
        return table;
    }

    private static void River(TestClient client, double seconds)
    {
        AllIn(client, 4).DealBoard(48);
        client.Host.Advance(seconds);
    }

    private static TableScript Showdown(TestClient client, double seconds)
    {
        TableScript table = AllIn(client, 5);
        table.ShowHands(0, "Thùng phá sảnh", (0, [39, 51], [39, 51, 50, 49, 48], "Thùng phá sảnh"), (2, [11, 37], [11, 37, 50, 49, 48], "Sám cô"), (5, [12, 7], [12, 7, 50, 49, 48], "Sảnh"));
        table.Divide(128_450_000, (0, 44_000_000, 128_450_000), (2, 44_000_000, 0), (5, 40_000_000, 0));
        client.Host.Advance(seconds);
        return table;
    }
}

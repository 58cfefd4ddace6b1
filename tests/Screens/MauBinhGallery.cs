using System.Numerics;
using Korval.CardTable;
using Korval.Engine;
using Korval.Games.MauBinh;
using Korval.Kit;
using Korval.Practice;
using static Korval.Engine.Box;

namespace Korval.Screens;

internal static class MauBinhGallery
{
    // 10♠ 10♣ 10♦ Q♠ Q♦, 7♣ 6♠ 5♥ 4♦ 3♠, K♦ K♥ J♥
    private static readonly int[] own = [9, 22, 35, 11, 37, 19, 5, 43, 29, 2, 38, 51, 49];
    private static readonly int[] fouled = [.. own[5..10], .. own[..5], .. own[10..]];

    // Right: full house, two pairs, high card. Top: flush, three of a kind, pair. Left: straight, straight, high card.
    private static readonly int[][] hands =
    [
        own,
        [26, 13, 39, 44, 31, 12, 25, 8, 47, 23, 14, 34, 33],
        [27, 30, 32, 33, 36, 1, 14, 40, 10, 44, 6, 45, 3],
        [46, 45, 4, 16, 42, 6, 31, 17, 3, 41, 0, 21, 24],
    ];

    public static readonly Entry[] Entries =
    [
        new("maubinh-deal", client => Deal(client, 0.4)),
        new("maubinh-arrange", client =>
        {
            Arranging(client).Done(2);
            client.Host.Advance(0.5);
        }),
        new("maubinh-drag", client =>
        {
            Arranging(client);
            client.Host.Drag(TestHost.MiddleOf(Card(client, 5)) - new Vector2(30, 0), new(990, 360), 12, release: false);
            client.Host.Advance(0.2);
        }),
        new("maubinh-fouled", client =>
        {
            TableScript table = Arranging(client, fouled);
            table.Done(1);
            table.Done(2);
            client.Host.Advance(0.5);
        }),
        new("maubinh-fouled-front", client => Arranging(client, [.. own[5..10], 13, 14, 28, 3, 7, .. own[10..]])),
        new("maubinh-done", client =>
        {
            Arranging(client);
            client.Server.OnPlayer("SUBMIT", static (_, _) => throw new RefusedException("Hệ thống đang bận."));
            client.Host.Click("send");
            client.Host.Advance(0.6);
        }),
        new("maubinh-compare-1", client => Compare(client, 1)),
        new("maubinh-compare-2", client => Compare(client, 4)),
        new("maubinh-compare", client => Compare(client, 5.9)),
        new("maubinh-compare-3", client => Compare(client, 8.9)),
        new("maubinh-sweep-tags", client => Compare(client, 10.5)),
        new("maubinh-total", client => Compare(client, 12)),
        new("maubinh-results", client =>
        {
            Compare(client, 12.5).GameOver((0, 1, 50_000), (1, 2, 10_000), (3, 3, -20_000), (2, 4, -40_000));
            client.Host.Advance(1.5);
        }),
        new("maubinh-special", client => Special(client, 0, "FullStraight", 1.6)),
        new("maubinh-special-other", client => Special(client, 3, "SixPair", 1.6)),
        new("maubinh-special-results", client =>
        {
            Special(client, 0, "FullStraight", 4).GameOver((0, 1, 720_000), (1, 4, -240_000), (2, 4, -240_000), (3, 4, -240_000));
            client.Host.Advance(1.5);
        }),
        new("maubinh-sweep", client => Sweep(client, loser: 2, 10.9)),
        new("maubinh-sweep-own", client => Sweep(client, loser: 0, 10.9)),
        new("maubinh-sweep-won", client => Sweep(client, loser: -1, 10.9)),
        new("maubinh-film-sweep", client => Sweep(client, loser: 2, 10), Film: new(2)),
        new("maubinh-film-special", client => Special(client, 0, "FullStraight", 0), Film: new(1.8)),
        new("maubinh-watch", client => Watch(client, 2)),
        new("maubinh-watch-compare", client => Watch(client, 5, compared: true)),
        new("maubinh-rules", client =>
        {
            Table(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
        }),
        new("maubinh-rules-hands", client =>
        {
            Table(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
            client.Host.Click("rules/tab1");
            client.Host.Advance(0.5);
        }),
        new("maubinh-film-deal", client => Deal(client, 0), Film: new(2)),
        new("maubinh-film-swap", client =>
        {
            Arranging(client);
            client.Host.Drag(TestHost.MiddleOf(Card(client, 5)) - new Vector2(30, 0), new(990, 360), 12, release: true);
        }, Film: new(0.6, On(200, 480, 1506, 480))),
    ];

    private static TableScript Table(TestClient client, int mySlot = 0)
    {
        client.LogIn();
        MauBinhGame.Add(client.Host.Engine);
        TableScript table = new(client, mySlot,
            new(0, mySlot < 0 ? "Ca Chep" : "maytrang", 1_234_567, Id: 8), new(1, "Ha Vy", 1_234_567_890, Owner: true, Id: 3),
            new(2, "Hoang Phuong", 842_300, Id: 2), new(3, "Tuan Kiet", 96_500_000, Id: 10));
        client.Session.table = client.Session.table! with { Bet = 10_000 };
        table.Open("MauBinh");
        client.Host.Find("room").Get<Picture>().Name = "places/table-jade";
        return table;
    }

    private static void Watch(TestClient client, double seconds, bool compared = false)
    {
        TableScript table = Table(client, mySlot: -1);
        table.Start([.. Enumerable.Range(0, 4).SelectMany(MauBinhScript.Closed)]);
        table.SetTurn(-1, 120, 25);
        client.Host.Advance(2);
        table.Done(0);
        if (compared)
        {
            ShowHands(table);
        }

        client.Host.Advance(seconds);
    }

    private static TableScript Deal(TestClient client, double seconds, int[]? hand = null)
    {
        TableScript table = Table(client);
        table.Start([.. MauBinhScript.Rows(0, hand ?? own), .. MauBinhScript.Closed(1), .. MauBinhScript.Closed(2), .. MauBinhScript.Closed(3)]);
        table.SetTurn(-1, 120, 25);
        client.Host.Advance(seconds);
        return table;
    }

    private static TableScript Arranging(TestClient client, int[]? hand = null) => Deal(client, 2.2, hand);

    private static TableScript Compare(TestClient client, double seconds)
    {
        TableScript table = Arranging(client);
        ShowHands(table);
        client.Host.Advance(seconds);
        return table;
    }

    private static void ShowHands(TableScript table)
    {
        table.SetTurn(-1, 0);
        for (int slot = 0; slot < 4; slot++)
        {
            table.ShowHand(slot, hands[slot]);
        }

        table.Drop(
            new(0, "", ("Cù lũ", -1), ("Sảnh", 1), ("Đôi", 1)), new(1, "", ("Cù lũ", 1), ("Thú", -1), ("Mậu thầu", -1)),
            new(0, "win3band", ("Cù lũ", 1), ("Sảnh", 1), ("Đôi", 1)) { Extra = 3 }, new(2, "lost3band", ("Thùng", -1), ("Sám cô", -1), ("Đôi", -1)) { Extra = -3 },
            new(0, "", ("Cù lũ", 1), ("Sảnh", 0), ("Đôi", 1)), new(3, "", ("Sảnh", -1), ("Sảnh", 0), ("Mậu thầu", -1)),
            new(1, "", ("Cù lũ", 1), ("Thú", -1), ("Mậu thầu", -1)), new(2, "", ("Thùng", -1), ("Sám cô", 1), ("Đôi", 1)),
            new(1, "", ("Cù lũ", 1), ("Thú", -1), ("Mậu thầu", -1)), new(3, "", ("Sảnh", -1), ("Sảnh", 1), ("Mậu thầu", 1)),
            new(2, "", ("Thùng", 1), ("Sám cô", -1), ("Đôi", 1)), new(3, "", ("Sảnh", -1), ("Sảnh", 1), ("Mậu thầu", -1)));
    }

    private static TableScript Special(TestClient client, int winner, string code, double seconds)
    {
        // A run from two to ace, and six pairs.
        int[] run = [1, 15, 29, 43, 5, 19, 33, 47, 9, 23, 37, 51, 0], pairs = [13, 26, 2, 15, 44, 5, 46, 7, 22, 48, 50, 24, 30];
        TableScript table = Deal(client, 1.6, winner == 0 ? run : own);
        table.SetTurn(-1, 0, 0);
        for (int slot = 0; slot < 4; slot++)
        {
            table.ShowHand(slot, slot != winner ? hands[slot] : winner == 0 ? run : pairs, slot == winner ? code : "");
        }

        client.Host.Advance(seconds);
        return table;
    }

    private static TableScript Sweep(TestClient client, int loser, double seconds)
    {
        TableScript table = Arranging(client);
        table.SetTurn(-1, 0);
        for (int slot = 0; slot < 4; slot++)
        {
            table.ShowHand(slot, hands[slot]);
        }

        List<Side> sides = [];
        for (int one = 0; one < 4; one++)
        {
            for (int other = one + 1; other < 4; other++)
            {
                // Without a loser the player himself wins all.
                int point = loser == one || (loser < 0 && other == 0) ? -1 : loser == other || (loser < 0 && one == 0) ? 1 : 0;
                sides.Add(Side(one, point));
                sides.Add(Side(other, -point));
            }
        }

        table.Drop([.. sides]);
        client.Host.Advance(seconds);
        return table;
    }

    private static Side Side(int slot, int point) =>
        new(slot, point switch { 1 => "win3band", -1 => "lost3band", _ => "" }, ("Cù lũ", point), ("Sảnh", point), ("Đôi", point));

    private static Node Card(TestClient client, int code) => client.Host.Find("hand").Get<OwnHand>().Cards.First(card => card.Code == code).Node;
}

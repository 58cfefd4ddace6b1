using Korval.Engine;
using Korval.Games.Chan;
using Korval.Kit;
using static Korval.Engine.Box;

namespace Korval.Screens;

internal static class ChanGallery
{
    // Number and suit: 0 coins, 1 strings, 2 signs.
    private static int Card(int number, int suit) => 10 * suit + number - 1;

    public static readonly Entry[] Entries =
    [
        new("chan-deal", client =>
        {
            TableScript table = Table(client);
            table.DealLines([.. Enumerable.Range(0, 4).Select(static slot => new Lines(slot, slot == 0 ? [5, 0] : [], [], []))]);
            client.Host.Advance(0.3);
        }),
        new("chan", client => InMatch(client)),
        new("film-chan-eat", client => InMatch(client).Move([Card(2, 1), Card(2, 1)], 3, 3, 0, 2), Film: new(0.6, On(200, 500, 900, 460))),
        new("film-chan-paid-back", client => InMatch(client).Move([Card(1, 0)], 0, 1, 3, 3), Film: new(0.6, On(200, 500, 900, 460))),
        new("film-chan-draw", client => InMatch(client).Move([Card(8, 0)], -1, 0, 1, 3), Film: new(0.6, On(800, 340, 820, 440))),
        new("chan-end", client =>
        {
            End(client);
            client.Host.Advance(2.6);
        }),
        new("chan-end-long", client =>
        {
            End(client, "Bạch thủ chi, có lèo, có tôm, thông, chì", "6 + 2 + 1 + 1 + 1 = 11 điểm");
            client.Host.Advance(2.6);
        }),
        new("film-chan-end", client => End(client), Film: new(2.3)),
        new("chan-drawn", client =>
        {
            InMatch(client).GameOver("Hết nọc, ván này hòa");
            client.Host.Advance(1.4);
        }),
        new("chan-watch", client =>
        {
            Table(client, mySlot: -1);
            client.Host.Advance(0.4);
        }),
        new("chan-rules", client => Rules(client, "rules/tab0")),
        new("chan-rules-watch", client => Rules(client, "rules/tab1")),
        new("chan-rules-calls", client => Rules(client, "rules/tab2")),
    ];

    private static TableScript Table(TestClient client, int mySlot = 0, params Lines[] lines)
    {
        client.LogIn();
        ChanGame.Add(client.Host.Engine);
        TableScript table = new(client, mySlot, new(0, mySlot < 0 ? "Ca Chep" : "maytrang", 12_345_678, Id: mySlot < 0 ? 8 : client.Session.userId), new(1, "Ha Vy", 1_234_567_890, Owner: true, Id: 3), new(2, "HoangPhuong", 842_300, Id: 2), new(3, "Tuan Kiet", 96_500_000, Id: 10))
        {
            States = [("play", 0)],
        };
        client.Session.table = client.Session.table! with { Bet = 10_000 };
        if (lines.Length > 0)
        {
            table.LayLines(lines);
            table.State = "play";
        }

        table.Open("Chan");
        client.Host.Find("room").Get<Picture>().Name = "places/table-jade";
        return table;
    }

    private static TableScript InMatch(TestClient client)
    {
        TableScript table = Table(client, 0,
            new(0, [Card(1, 0)], Pairs((5, 2), (9, 1), (3, 1), (7, 2), (8, 0)), [Card(4, 1), Card(6, 0), Card(2, 2), Card(10, 1), Card(9, 0), Card(6, 2), Card(5, 1)]),
            new(1, [], Pairs((3, 2), (5, 0), (8, 1), (9, 2)), [Card(2, 0), Card(7, 2), Card(4, 1), Card(9, 1), Card(10, 0), Card(5, 2)]),
            new(2, [], Pairs((2, 1), (4, 2), (7, 0), (6, 1)), [Card(2, 2), Card(9, 0), Card(5, 1), Card(3, 0), Card(10, 2), Card(7, 1)]),
            new(3, [], Pairs((6, 0), (8, 2), (3, 1)), [Card(10, 1), Card(6, 2), Card(8, 0), Card(4, 0), Card(9, 2), Card(2, 1)]));
        table.SetTurn(2, 20, 6);
        client.Host.Advance(0.5);
        return table;
    }

    private static int[] Pairs(params (int Number, int Suit)[] pairs) => [.. pairs.SelectMany(static pair => new[] { Card(pair.Number, pair.Suit), Card(pair.Number, pair.Suit) })];

    private static void End(TestClient client, string call = "Thông, có chíu", string sum = "3 + 1 = 4 điểm")
    {
        TableScript table = InMatch(client);
        table.Spread(0, call);
        table.Show(0, [.. Pairs((5, 2), (2, 1), (4, 0), (6, 2)), Card(9, 2), Card(9, 0)]);
        table.GameOver(sum, (0, 120_000), (1, -40_000), (2, -40_000), (3, -40_000));
    }

    private static void Rules(TestClient client, string tab)
    {
        Table(client);
        client.Host.Click("help");
        client.Host.Advance(0.5);
        client.Host.Click(tab);
        client.Host.Advance(0.5);
    }
}

/*
 * Lists the pictures and films of the Chan table, with dealing, a running match, its end, a
 * watcher's view and the rules. OpenTable logs in and builds a table of four with a TableScript,
 * which plays the server's part. OpenMatch adds cards and a turn to it, and EndMatch plays the end
 * on top of that. Entries then wait for a still picture, or return at once so that a film catches
 * the movement.
 */
using Korval.Engine;
using Korval.Games.Chan;
using Korval.Kit;
using static Korval.Engine.Box;

namespace Korval.Screens;

internal static class ChanGallery
{
    // The cards have three suits: 0 is coins, 1 strings and 2 signs.
    private static int GetCardCode(int number, int suit) => 10 * suit + number - 1;

    public static readonly GalleryEntry[] Entries =
    [
        new("chan-deal", client =>
        {
            TableScript table = OpenTable(client);
            // Cards are given to slot 0 alone, which is the player's own seat. The short wait
            // after it leaves the dealing unfinished in the picture.
            table.StartChanMatch([.. Enumerable.Range(0, 4).Select(static slot => new ChanPlayer(slot, slot == 0 ? [5, 0] : [], [], []))]);
            client.Host.Advance(0.3);
        }),
        new("chan", client => OpenMatch(client)),
        new("film-chan-eat", client => OpenMatch(client).MoveCards([GetCardCode(2, 1), GetCardCode(2, 1)], 3, 3, 0, 2), Film: new(0.6, OnCanvas(200, 500, 900, 460))),
        new("film-chan-paid-back", client => OpenMatch(client).MoveCards([GetCardCode(1, 0)], 0, 1, 3, 3), Film: new(0.6, OnCanvas(200, 500, 900, 460))),
        new("film-chan-draw", client => OpenMatch(client).MoveCards([GetCardCode(8, 0)], -1, 0, 1, 3), Film: new(0.6, OnCanvas(800, 340, 820, 440))),
        new("chan-end", client =>
        {
            // EndMatch returns without waiting. The 2.6 seconds go past the 2.3 that film-chan-end
            // records, so this picture shows the result after the movement.
            EndMatch(client);
            client.Host.Advance(2.6);
        }),
        new("chan-end-long", client =>
        {
            EndMatch(client, "Bạch thủ chi, có lèo, có tôm, thông, chì", "6 + 2 + 1 + 1 + 1 = 11 điểm");
            client.Host.Advance(2.6);
        }),
        new("film-chan-end", client => EndMatch(client), Film: new(2.3)),
        new("chan-drawn", client =>
        {
            // A drawn match has a text but no winning call, shown cards or amounts, so it ends the
            // table's match directly and not through the EndMatch below.
            OpenMatch(client).EndMatch("Hết nọc, ván này hòa");
            client.Host.Advance(1.4);
        }),
        new("chan-watch", client =>
        {
            OpenTable(client, mySlot: -1);
            client.Host.Advance(0.4);
        }),
        new("chan-rules", client => OpenRules(client, "rules/tab0")),
        new("chan-rules-watch", client => OpenRules(client, "rules/tab1")),
        new("chan-rules-calls", client => OpenRules(client, "rules/tab2")),
    ];

    /// <summary>
    /// A negative mySlot makes the player a watcher. Without players the table opens with no match
    /// prepared.
    /// </summary>
    private static TableScript OpenTable(TestClient client, int mySlot = 0, params ChanPlayer[] players)
    {
        client.LogIn();
        ChanGame.Add(client.Host.Engine);
        // Comes after LogIn, since it needs the user's id. For a watcher slot 0 goes to another
        // name with the id 8, so that no seat belongs to the player.
        TableScript table = new(client, mySlot, new(0, mySlot < 0 ? "Ca Chep" : "maytrang", 12_345_678, Id: mySlot < 0 ? 8 : client.Session.userId), new(1, "Ha Vy", 1_234_567_890, IsTableOwner: true, Id: 3), new(2, "HoangPhuong", 842_300, Id: 2), new(3, "Tuan Kiet", 96_500_000, Id: 10))
        {
            States = [("play", 0)],
        };
        // The table exists in the session once the TableScript has been made. The bet is put into
        // a copy of it before the scene opens.
        client.Session.table = client.Session.table! with { Bet = 10_000 };
        if (players.Length > 0)
        {
            // The cards and the state "play" are set before OpenTable, so the scene opens in the
            // middle of a match and shows no dealing.
            table.PrepareRunningChanMatch(players);
            table.State = "play";
        }

        table.OpenTable("Chan");
        // The picture can be exchanged only now, because its node comes with the scene.
        client.Host.Find("room").Get<Picture>().Name = "places/table-jade";
        return table;
    }

    private static TableScript OpenMatch(TestClient client)
    {
        // The rows follow the slots 0 to 3. The numbers are written as number and suit and turned
        // into codes by GetCardCode, so (1, 0) becomes 10 * 0 + 1 - 1 = 0.
        TableScript table = OpenTable(client, 0,
            new(0, [GetCardCode(1, 0)], CreatePairs((5, 2), (9, 1), (3, 1), (7, 2), (8, 0)), [GetCardCode(4, 1), GetCardCode(6, 0), GetCardCode(2, 2), GetCardCode(10, 1), GetCardCode(9, 0), GetCardCode(6, 2), GetCardCode(5, 1)]),
            new(1, [], CreatePairs((3, 2), (5, 0), (8, 1), (9, 2)), [GetCardCode(2, 0), GetCardCode(7, 2), GetCardCode(4, 1), GetCardCode(9, 1), GetCardCode(10, 0), GetCardCode(5, 2)]),
            new(2, [], CreatePairs((2, 1), (4, 2), (7, 0), (6, 1)), [GetCardCode(2, 2), GetCardCode(9, 0), GetCardCode(5, 1), GetCardCode(3, 0), GetCardCode(10, 2), GetCardCode(7, 1)]),
            new(3, [], CreatePairs((6, 0), (8, 2), (3, 1)), [GetCardCode(10, 1), GetCardCode(6, 2), GetCardCode(8, 0), GetCardCode(4, 0), GetCardCode(9, 2), GetCardCode(2, 1)]));
        table.SetTurn(2, 20, 6);
        // The table comes to rest before it is returned, so a film that starts with the caller's
        // move shows that move alone.
        client.Host.Advance(0.5);
        return table;
    }

    /// <summary>
    /// Writes each card twice in a row: (5, 2) gives 10 * 2 + 5 - 1 = 24, and so 24, 24.
    /// </summary>
    private static int[] CreatePairs(params (int Number, int Suit)[] pairs) => [.. pairs.SelectMany(static pair => new[] { GetCardCode(pair.Number, pair.Suit), GetCardCode(pair.Number, pair.Suit) })];

    private static void EndMatch(TestClient client, string call = "Thông, có chíu", string scoreText = "3 + 1 = 4 điểm")
    {
        TableScript table = OpenMatch(client);
        table.AnnounceWinningCall(0, call);
        table.ShowCards(0, [.. CreatePairs((5, 2), (2, 1), (4, 0), (6, 2)), GetCardCode(9, 2), GetCardCode(9, 0)]);
        // The amounts add up to 0: three players lose 40_000 each, which is 4 points at the bet of
        // 10_000, and the winner gets 120_000. They are fixed and do not follow scoreText.
        table.EndMatch(scoreText, (0, 120_000), (1, -40_000), (2, -40_000), (3, -40_000));
    }

    /// <summary>
    /// The tabs are part of the rules, which the help button opens, so half a second passes before
    /// one is clicked.
    /// </summary>
    private static void OpenRules(TestClient client, string tab)
    {
        OpenTable(client);
        client.Host.Click("help");
        client.Host.Advance(0.5);
        client.Host.Click(tab);
        client.Host.Advance(0.5);
    }
}

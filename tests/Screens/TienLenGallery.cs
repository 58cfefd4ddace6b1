using System.Numerics;
using Korval.CardTable;
using Korval.Common;
using Korval.Engine;
using Korval.Games.TienLen;
using Korval.Kit;
using static Korval.Engine.Box;

namespace Korval.Screens;

internal static class TienLenGallery
{
    // 3♠ 3♦ 4♣ 5♥ 6♣ 7♦ J♣ J♥ Q♠ Q♥ K♦ A♥ 2♠
    private static readonly int[] hand = [2, 28, 16, 43, 18, 32, 23, 49, 11, 50, 38, 39, 1];

    public static readonly Entry[] Entries =
    [
        new("tienlen-empty", client => Table(client, guests: 1)),
        new("tienlen-countdown", client =>
        {
            Table(client).SetTurn(-2, 10);
            client.Host.Advance(5.2);
        }),
        new("tienlen-deal", client => Deal(client, 0.34)),
        new("tienlen-turn", client =>
        {
            TableScript table = InMatch(client);
            table.SetTurn(0, 20, 6);
            table.EnterState("turn");
            client.Host.Engine.Get<GameRegistry>().Table!.showChatPanels("Tuan Kiet", "Chặt nè!", "");
            client.Host.Advance(0.5);
            client.Session.PrivateNewsChanged.Raise(2);
            Choose(client, 49, 11);
        }),
        new("tienlen-drag", client =>
        {
            InMatch(client);
            Node card = Card(client, 16);
            client.Host.Drag(TestHost.MiddleOf(card) - new Vector2(30, 0), new(1100, 190), 12, release: false);
            client.Host.Advance(0.2);
        }),
        new("tienlen-other", client =>
        {
            InMatch(client).SetTurn(1, 20, 16);
            client.Host.Advance(0.5);
        }),
        new("tienlen-play", client =>
        {
            InMatch(client).Move(3, 9, 23, 37);
            client.Host.Advance(0.12);
        }),
        new("tienlen-round", client =>
        {
            TableScript table = InMatch(client);
            foreach (int[] play in (int[][])[[2, 15, 28], [4, 17, 30], [7, 20, 33], [9, 23, 37]])
            {
                table.Move(3, play);
                client.Host.Advance(0.6);
            }
        }),
        new("tienlen-two", client =>
        {
            TableScript table = Table(client, guests: 2);
            client.Session.table = client.Session.table! with { Seats = 2 };
            table.SitDown(new(1, "Ha Vy", 2_150_000, Owner: true, Id: 3));
            client.Host.Advance(0.5);
        }),
        new("tienlen-special", client =>
        {
            TableScript table = InMatch(client);
            table.Move(1, 4, 43, 5, 18, 6, 45);
            table.Attribute(1, "3_sequence_pair");
            client.Host.Advance(1.4);
        }),
        new("tienlen-results", client =>
        {
            TableScript table = InMatch(client);
            table.Move(0, hand[..6]);
            table.Move(0, hand[6..]);
            table.Attribute(3, "freeze");
            table.Show(1, 3, 17, 31, 22, 36);
            table.Show(2, 4, 5, 6, 20, 21, 34, 35, 46, 51);
            table.Show(3, 8, 9, 10, 12, 13, 14, 15, 29, 30, 33, 41, 42, 44);
            table.GameOver((0, 1, 31_000), (1, 2, -5_000), (2, 3, -9_000), (3, 4, -17_000));
            client.Host.Advance(1.5);
        }),
        new("tienlen-white", client =>
        {
            TableScript table = Deal(client, 1.5);
            table.Attribute(2, "white_win");
            table.Show(0, hand);
            table.Show(1, 3, 17, 31, 22, 36, 9, 35, 46, 51, 0, 13, 26, 40);
            table.Show(2, 4, 5, 6, 7, 8, 9, 10, 11, 12, 15, 29, 26, 20);
            table.Show(3, 33, 41, 42, 44, 14, 27, 19, 24, 25, 21, 34, 37, 45);
            client.Host.Advance(1.6);
        }),
        new("tienlen-talk", client =>
        {
            InMatch(client);
            ICardTable table = client.Host.Engine.Get<GameRegistry>().Table!;
            table.showChatPanels("Tuan Kiet", "Bài đẹp quá, ván này mình nhất chắc rồi nhé các bạn ơi!", "");
            table.showChatPanels("Bao Binh", "Nhanh lên nào", "");
            table.showChatPanels("maytrang", "<b>Chờ</b> tí", "");
            table.showChatPanels("Ha Vy", "", "emoticons/laughing");
            client.Host.Advance(0.8);
        }),
        new("tienlen-watch", client =>
        {
            TableScript table = Table(client, mySlot: -1, board: [new(0, 1) { Count = 7 }, new(1, 1) { Count = 13 }, new(2, 1) { Count = 4 }, new(3, 1) { Count = 9 }, new(-1, 1, 12, 25)]);
            table.SetTurn(0, 20, 2);
            client.Host.Advance(0.4);
        }),
        new("tienlen-rich", client =>
        {
            client.LogIn();
            TienLenGame.Add(client.Host.Engine);
            TableScript table = new(client, 0, new(0, "maytrang", 999_999_999_999, Id: 8), new(1, "NguyenThiThanhHuong", 1_234_567_890, Owner: true, Id: 23), new(2, "WWWWWWWWWWWW", 999_999_999_999, Id: 12), new(3, "oc", 7_654_321, Id: 27));
            client.Session.table = client.Session.table! with { Bet = 5_000_000 };
            table.Open("TLMN");
            table.SetTurn(1, 20, 3);
            table.GameOver((0, 1, 750_000_000_000), (1, 4, -15_000_000), (2, 2, -735_000_000_000), (3, 3, 0));
            client.Host.Advance(1.5);
        }),
        new("tienlen-leave", client =>
        {
            InMatch(client);
            client.Host.Click("back");
            client.Host.Advance(0.5);
        }),
        new("tienlen-rules", client =>
        {
            Table(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
        }),
        new("tienlen-rules-money", client =>
        {
            Table(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
            client.Host.Click("rules/tab1");
            client.Host.Advance(0.5);
        }),
        new("tienlen-unchosen", client =>
        {
            TableScript table = InMatch(client);
            table.SetTurn(0, 20, 6);
            table.EnterState("turn");
            client.Host.Advance(0.5);
        }),
        new("tienlen-board", client =>
        {
            TableScript table = InMatch(client, secondBoard: true);
            table.Move(3, 9, 23, 37);
            client.Host.Advance(1);
            table.SetTurn(0, 20, 6);
            table.EnterState("turn");
            client.Host.Advance(0.5);
            Choose(client, 49, 11);
        }),
        new("tienlen-board-invite", client =>
        {
            InMatch(client, secondBoard: true);
            client.Host.Click("TLMN/invite");
            client.Host.Advance(0.5);
            client.Host.Click(client.Host.Find("invite panel/players/content").Children[1]);
            client.Host.Advance(0.2);
        }),
        new("tienlen-board-play", client => InMatch(client, secondBoard: true).Move(3, 9, 23, 37), Film: new(0.55, On(380, 230, 946, 400))),
        new("tienlen-board-sort", client =>
        {
            TableScript table = InMatch(client, secondBoard: true);
            client.Server.OnPlayer("SORT_CARD", (session, _) => session.Reply("SORT_CARD"));
            client.Host.Click("sort");
            client.Host.Advance(0.1);
            table.Push("SET_CARDS", note => note.WriteByte(0).WriteByte(1).WriteByte(-1).WriteByteList([.. hand.Reverse()]));
        }, Film: new(1.8, On(0, 560, 1706, 400))),
        new("tienlen-board-drag", client =>
        {
            InMatch(client, secondBoard: true);
            Vector2 from = TestHost.MiddleOf(Card(client, 16)) - new Vector2(30, 0);
            client.Host.Drag(from, from + new Vector2(300, 20), 20, release: false);
        }, Film: new(0.35, On(0, 560, 1706, 400))),
    ];

    private static TableScript Table(TestClient client, int guests = 4, int mySlot = 0, Held[]? board = null, bool secondBoard = false)
    {
        client.LogIn();
        TienLenGame.Add(client.Host.Engine, secondBoard);
        Guest[] seated = [new(0, mySlot < 0 ? "Ca Chep" : "maytrang", 1_234_567, Id: 8), new(1, "Ha Vy", 2_150_000, Owner: true, Id: 3), new(2, "Bao Binh", 842_300, Id: 2), new(3, "Tuan Kiet", 96_500, Id: 10)];
        TableScript table = new(client, mySlot, seated[..guests]) { Board = board };
        table.Open("TLMN");
        client.Host.Find("room").Get<Picture>().Name = "places/table-jade";
        return table;
    }

    private static TableScript Deal(TestClient client, double seconds, bool secondBoard = false)
    {
        TableScript table = Table(client, secondBoard: secondBoard);
        table.Start(new(0, 1, hand), new(1, 1) { Count = 13 }, new(2, 1) { Count = 13 }, new(3, 1) { Count = 13 });
        client.Host.Advance(seconds);
        return table;
    }

    private static TableScript InMatch(TestClient client, bool secondBoard = false)
    {
        TableScript table = Deal(client, 1.5, secondBoard);
        table.Move(1, 3, 4, 5, 6, 7);
        table.Push("CLEAR_CARDS");
        table.Move(3, 4, 44);
        table.Push("CLEAR_CARDS");
        table.Move(2, 33);
        table.Push("CLEAR_CARDS");
        client.Host.Advance(0.5);
        table.Move(1, 4, 44, 19);
        client.Host.Advance(1);
        table.Move(2, 33, 8, 48);
        client.Host.Advance(1);
        return table;
    }

    private static Node Card(TestClient client, int code) => client.Host.Find("hand").Get<OwnHand>().Cards.First(card => card.Code == code).Node;

    private static void Choose(TestClient client, params int[] codes)
    {
        foreach (int code in codes)
        {
            client.Host.Click(Card(client, code));
        }

        client.Host.Engine.Input.Move(new(600, 600));
        client.Host.Advance(0.4);
    }
}

using System.Numerics;
using Korval.CardTable;
using Korval.Engine;
using Korval.Games.MauBinh;
using Korval.Kit;
using Korval.Practice;
using Korval.Practice.MauBinh;
using static Korval.Engine.Box;

namespace Korval.Screens;

internal static class MauBinhGallery
{
    private static readonly Hand own = Read("10♠ 10♣ 10♦ Q♠ Q♦ 7♣ 6♠ 5♥ 4♦ 3♠ K♦ K♥ J♥");
    private static readonly Hand dragon = Read("2♣ 3♦ 4♥ 5♠ 6♣ 7♦ 8♥ 9♠ 10♣ J♦ Q♥ K♠ A♣"), pairs = Read("A♣ A♦ 3♠ 3♣ 6♠ 6♥ 8♥ 8♠ 10♣ 10♥ Q♥ Q♣ 5♦");

    // Nobody wins or loses all; the player in slot 2 loses all; the player himself wins all.
    private static readonly Hand[] even = Deal(own, seed: 17), lost = Deal(own, seed: 121), won = Deal(own, seed: 9), lostOwn = [lost[2], lost[1], lost[0], lost[3]];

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
            TableScript table = Arranging(client, [.. Codes(own)[5..10], .. Codes(own)[..5], .. Codes(own)[10..]]);
            table.Done(1);
            table.Done(2);
            client.Host.Advance(0.5);
        }),
        new("maubinh-fouled-front", client => Arranging(client, [.. Codes(own)[5..10], 13, 14, 28, 3, 7, .. Codes(own)[10..]])),
        new("maubinh-done", client =>
        {
            Arranging(client);
            client.Server.OnPlayerCommand("SUBMIT", static (_, _) => throw new RefusedException("Hệ thống đang bận."));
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
            Pay(Compare(client, 12.5), even);
            client.Host.Advance(1.5);
        }),
        new("maubinh-special", client => Special(client, 0, dragon, 1.6)),
        new("maubinh-special-other", client => Special(client, 3, pairs, 1.6)),
        new("maubinh-special-results", client =>
        {
            PaySpecial(Special(client, 0, dragon, 4), 0, 240_000);
            client.Host.Advance(1.5);
        }),
        new("maubinh-special-other-results", client =>
        {
            PaySpecial(Special(client, 3, pairs, 4), 3, 60_000);
            client.Host.Advance(1.5);
        }),
        new("maubinh-film-special-return", client => PaySpecial(Special(client, 1, dragon, 4), 1, 240_000), Film: new(0.75)),
        new("maubinh-sweep", client => Compare(client, 10.9, lost)),
        new("maubinh-sweep-own", client => Compare(client, 10.9, lostOwn)),
        new("maubinh-sweep-own-total", client => Compare(client, 13, lostOwn)),
        new("maubinh-sweep-won", client => Compare(client, 10.9, won)),
        new("maubinh-film-sweep", client => Compare(client, 10, lost), Film: new(2.2)),
        new("maubinh-film-special", client => Special(client, 0, dragon, 0), Film: new(1.8)),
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
            ShowHands(table, even);
        }

        client.Host.Advance(seconds);
    }

    private static Hand Read(string cards) => new(cards.Split(' ').Select(Practice.Card.Parse));

    /// <summary>The others get what is left of the deck, and arrange it as well as bots do.</summary>
    private static Hand[] Deal(Hand held, int seed)
    {
        Card[] rest = [.. Practice.Card.CreateShuffledDeck(new(seed)).Except(held.Cards)];
        return [held, .. rest.Chunk(13).Select(static cards => HandArranger.Arrange(cards))];
    }

    private static int[] Codes(Hand hand) => [.. hand.Cards.Select(static card => card.Code)];

    private static TableScript Deal(TestClient client, double seconds, int[]? hand = null)
    {
        TableScript table = Table(client);
        table.Start([.. MauBinhScript.Rows(0, hand ?? Codes(own)), .. MauBinhScript.Closed(1), .. MauBinhScript.Closed(2), .. MauBinhScript.Closed(3)]);
        table.SetTurn(-1, 120, 25);
        client.Host.Advance(seconds);
        return table;
    }

    private static TableScript Arranging(TestClient client, int[]? hand = null) => Deal(client, 2.2, hand);

    private static TableScript Compare(TestClient client, double seconds, Hand[]? hands = null)
    {
        TableScript table = Arranging(client, Codes((hands ?? even)[0]));
        ShowHands(table, hands ?? even);
        client.Host.Advance(seconds);
        return table;
    }

    private static void ShowHands(TableScript table, Hand[] hands)
    {
        table.SetTurn(-1, 0);
        for (int slot = 0; slot < 4; slot++)
        {
            table.ShowHand(slot, Codes(hands[slot]));
        }

        table.Drop([.. Duels(hands).SelectMany(pair => (Side[])[Side(pair.One, hands[pair.One], pair.Duel), Side(pair.Other, hands[pair.Other], pair.Duel.Reversed)])]);
    }

    private static IEnumerable<(int One, int Other, HandComparison Duel)> Duels(Hand[] hands) =>
        from one in Enumerable.Range(0, 4) from other in Enumerable.Range(one + 1, 3 - one) select (one, other, new HandComparison(hands[one], hands[other]));

    private static Side Side(int slot, Hand hand, HandComparison duel) =>
        new(slot, duel.SweepBonus switch { > 0 => "win3band", < 0 => "lost3band", _ => "" }, [.. hand.RowRanks.Zip(duel.RowPoints, static (row, point) => (row.Name, point))]) { Extra = duel.SweepBonus };

    private static void Pay(TableScript table, Hand[] hands)
    {
        (int Slot, long Gold)[] results =
        [
            .. Enumerable.Range(0, 4).Select(slot => (slot, Duels(hands).Sum(pair => pair.One == slot ? pair.Duel.TotalPoints : pair.Other == slot ? -pair.Duel.TotalPoints : 0) * 10_000L))
                .OrderByDescending(static result => result.Item2),
        ];
        table.GameOver([.. results.Select(static (result, place) => (result.Slot, place + 1, result.Gold))]);
    }

    private static TableScript Special(TestClient client, int winner, Hand hand, double seconds)
    {
        Hand[] hands = winner == 0 ? Deal(hand, seed: 2) : Deal(hand, seed: 3);
        (hands[0], hands[winner]) = (hands[winner], hands[0]);
        TableScript table = Deal(client, 1.6, Codes(hands[0]));
        table.SetTurn(-1, 0, 0);
        foreach (int slot in Enumerable.Range(0, 4).OrderByDescending(slot => slot == winner))
        {
            table.ShowHand(slot, Codes(hands[slot]), slot == winner ? $"{hand.Special}" : "");
        }

        client.Host.Advance(seconds);
        return table;
    }

    /// <summary>Everybody pays the hand that has won at once.</summary>
    private static void PaySpecial(TableScript table, int winner, long gold) =>
        table.GameOver([(winner, 1, 3 * gold), .. Enumerable.Range(0, 4).Where(slot => slot != winner).Select(slot => (slot, 4, -gold))]);

    private static Node Card(TestClient client, int code) => client.Host.Find("hand").Get<OwnHand>().Cards.First(card => card.Code == code).Node;
}

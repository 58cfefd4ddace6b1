/*
 * Plays scripted matches of the card game at a table of four and stops them at chosen moments. The
 * helpers build on each other: OpenTable seats the players, DealMatch starts a match,
 * ShowArranging waits until the cards are dealt, and ShowComparison reveals the hands and sends
 * the results of the duels. ShowSpecialHand and WatchMatch branch off earlier, for a special hand
 * and for a spectator. Comparisons and final gold are worked out from the hands themselves, so the
 * calls for one match must be given the same deal.
 */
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
    /// <summary>
    /// The order of the cards matters, because it sets the rows: the first five are a full house of
    /// tens and queens, the next five a straight from 7 down to 3, and the last three a pair of
    /// kings with a jack.
    /// </summary>
    private static readonly Hand ownHand = ParseHand("10♠ 10♣ 10♦ Q♠ Q♦ 7♣ 6♠ 5♥ 4♦ 3♠ K♦ K♥ J♥");
    /// <summary>
    /// The first of these has thirteen different ranks from 2 to ace. The second has pairs of A, 3,
    /// 6, 8, 10 and Q, with the 5♦ left over.
    /// </summary>
    private static readonly Hand dragonHand = ParseHand("2♣ 3♦ 4♥ 5♠ 6♣ 7♦ 8♥ 9♠ 10♣ J♦ Q♥ K♠ A♣"), sixPairsHand = ParseHand("A♣ A♦ 3♠ 3♣ 6♠ 6♥ 8♥ 8♠ 10♣ 10♥ Q♥ Q♣ 5♦");

    // The hands of four players, indexed by seat number. The local player has seat number 0. "Won" and "lost" mean: against all others.
    private static readonly Hand[] dealWithMixedResults = DealHands(ownHand, seed: 17), dealLostBySlot2 = DealHands(ownHand, seed: 121), dealWonByPlayer = DealHands(ownHand, seed: 9), dealLostByPlayer = [dealLostBySlot2[2], dealLostBySlot2[1], dealLostBySlot2[0], dealLostBySlot2[3]];

    /// <summary>
    /// The deals above must be initialised before anything here uses them, and they depend on their
    /// seeds: with another seed or another ownHand, the winners named by the fields may change. In
    /// dealLostByPlayer the hands of seats 0 and 2 of dealLostBySlot2 are swapped, which gives the
    /// losing hand to the local player.
    /// </summary>
    public static readonly GalleryEntry[] Entries =
    [
        new("maubinh-deal", client => DealMatch(client, 0.4)),
        new("maubinh-arrange", client =>
        {
            ShowArranging(client).FinishArranging(2);
            client.Host.Advance(0.5);
        }),
        new("maubinh-drag", client =>
        {
            ShowArranging(client);
            // The card stays in the air because the pointer isn't released. It is grabbed 30 units
            // left of its centre.
            client.Host.Drag(TestHost.GetCentre(FindCard(client, 5)) - new Vector2(30, 0), new(990, 360), 12, release: false);
            client.Host.Advance(0.2);
        }),
        new("maubinh-fouled", client =>
        {
            // Swaps the two rows of five, so that the straight comes first and the stronger full
            // house second. That breaks the rule that no row may beat the one behind it.
            TableScript table = ShowArranging(client, [.. GetCardCodes(ownHand)[5..10], .. GetCardCodes(ownHand)[..5], .. GetCardCodes(ownHand)[10..]]);
            table.FinishArranging(1);
            table.FinishArranging(2);
            client.Host.Advance(0.5);
        }),
        new("maubinh-fouled-front", client => ShowArranging(client, [.. GetCardCodes(ownHand)[5..10], 13, 14, 28, 3, 7, .. GetCardCodes(ownHand)[10..]])),
        new("maubinh-done", client =>
        {
            ShowArranging(client);
            // From here on the server refuses the submitted hand, so the picture shows the table
            // after a failed click on "send". The handler must be in place before that click.
            client.Server.OnPlayerCommand("SUBMIT", static (_, _) => throw new RefusedException("Hệ thống đang bận."));
            client.Host.Click("send");
            client.Host.Advance(0.6);
        }),
        new("maubinh-compare-1", client => ShowComparison(client, 1)),
        new("maubinh-compare-2", client => ShowComparison(client, 4)),
        new("maubinh-compare", client => ShowComparison(client, 5.9)),
        new("maubinh-compare-3", client => ShowComparison(client, 8.9)),
        new("maubinh-sweep-tags", client => ShowComparison(client, 10.5)),
        new("maubinh-total", client => ShowComparison(client, 12)),
        new("maubinh-results", client =>
        {
            // ShowComparison uses dealWithMixedResults when it is given no hands, so the final
            // gold has to be computed from the same deal.
            EndMatch(ShowComparison(client, 12.5), dealWithMixedResults);
            client.Host.Advance(1.5);
        }),
        new("maubinh-special", client => ShowSpecialHand(client, 0, dragonHand, 1.6)),
        new("maubinh-special-other", client => ShowSpecialHand(client, 3, sixPairsHand, 1.6)),
        new("maubinh-special-results", client =>
        {
            // Each of the three others pays 240,000, so the winner gets 720,000. The winner takes
            // place 1 and the others share place 4.
            EndMatchWithSpecialHand(ShowSpecialHand(client, 0, dragonHand, 4), 0, 240_000);
            client.Host.Advance(1.5);
        }),
        new("maubinh-special-other-results", client =>
        {
            EndMatchWithSpecialHand(ShowSpecialHand(client, 3, sixPairsHand, 4), 3, 60_000);
            client.Host.Advance(1.5);
        }),
        new("maubinh-film-special-return", client => EndMatchWithSpecialHand(ShowSpecialHand(client, 1, dragonHand, 4), 1, 240_000), Film: new(0.75)),
        new("maubinh-sweep", client => ShowComparison(client, 10.9, dealLostBySlot2)),
        new("maubinh-sweep-own", client => ShowComparison(client, 10.9, dealLostByPlayer)),
        new("maubinh-sweep-own-total", client => ShowComparison(client, 13, dealLostByPlayer)),
        new("maubinh-sweep-won", client => ShowComparison(client, 10.9, dealWonByPlayer)),
        new("maubinh-film-sweep", client => ShowComparison(client, 10, dealLostBySlot2), Film: new(2.2)),
        new("maubinh-film-special", client => ShowSpecialHand(client, 0, dragonHand, 0), Film: new(1.8)),
        new("maubinh-watch", client => WatchMatch(client, 2)),
        new("maubinh-watch-compare", client => WatchMatch(client, 5, areHandsShown: true)),
        new("maubinh-rules", client =>
        {
            OpenTable(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
        }),
        new("maubinh-rules-hands", client =>
        {
            OpenTable(client);
            client.Host.Click("help");
            client.Host.Advance(0.5);
            client.Host.Click("rules/tab1");
            client.Host.Advance(0.5);
        }),
        new("maubinh-film-deal", client => DealMatch(client, 0), Film: new(2)),
        new("maubinh-film-swap", client =>
        {
            ShowArranging(client);
            // The card is released here, so the film shows what the swap does after the drop, cut
            // to the given part of the canvas.
            client.Host.Drag(TestHost.GetCentre(FindCard(client, 5)) - new Vector2(30, 0), new(990, 360), 12, release: true);
        }, Film: new(0.6, OnCanvas(200, 480, 1506, 480))),
    ];

    /// <summary>
    /// A negative mySlot opens the table for a spectator. Seat 0 then goes to another player,
    /// because the local one has no seat.
    /// </summary>
    private static TableScript OpenTable(TestClient client, int mySlot = 0)
    {
        client.LogIn();
        MauBinhGame.Add(client.Host.Engine);
        TableScript table = new(client, mySlot,
            new(0, mySlot < 0 ? "Ca Chep" : "maytrang", 1_234_567, Id: 8), new(1, "Ha Vy", 1_234_567_890, IsTableOwner: true, Id: 3),
            new(2, "Hoang Phuong", 842_300, Id: 2), new(3, "Tuan Kiet", 96_500_000, Id: 10));
        // The session must already have a table at this point. The bet is set before the table
        // opens and equals the 10,000 gold per point that EndMatch reckons with.
        client.Session.table = client.Session.table! with { Bet = 10_000 };
        table.OpenTable("MauBinh");
        // The node "room" exists only after the table has been opened, so the picture is exchanged
        // last.
        client.Host.Find("room").Get<Picture>().Name = "places/table-jade";
        return table;
    }

    private static void WatchMatch(TestClient client, double waitSeconds, bool areHandsShown = false)
    {
        TableScript table = OpenTable(client, mySlot: -1);
        // A spectator holds no cards, so the rows of all four seats are dealt face down.
        table.StartMatch([.. Enumerable.Range(0, 4).SelectMany(MauBinhScript.CreateFaceDownRows)]);
        table.SetTurn(-1, 120, 25);
        client.Host.Advance(2);
        table.FinishArranging(0);
        if (areHandsShown)
        {
            ShowHands(table, dealWithMixedResults);
        }

        client.Host.Advance(waitSeconds);
    }

    /// <summary>
    /// The cards must be separated by exactly one space, because Split would pass an empty part on
    /// to Parse. Their order is kept, since it decides the rows.
    /// </summary>
    private static Hand ParseHand(string cards) => new(cards.Split(' ').Select(Practice.Card.Parse));

    /// <summary>Deals the remaining cards to the other three players. Their hands are arranged like those of the practice server's bots.</summary>
    private static Hand[] DealHands(Hand firstHand, int seed)
    {
        // The seed makes the shuffle repeatable. Without the 13 cards of the first hand 39 remain,
        // which Chunk splits into three hands of 13.
        Card[] otherCards = [.. Practice.Card.CreateShuffledDeck(new(seed)).Except(firstHand.Cards)];
        return [firstHand, .. otherCards.Chunk(13).Select(static cards => HandArranger.Arrange(cards))];
    }

    private static int[] GetCardCodes(Hand hand) => [.. hand.Cards.Select(static card => card.Code)];

    private static TableScript DealMatch(TestClient client, double waitSeconds, int[]? hand = null)
    {
        TableScript table = OpenTable(client);
        // Only seat 0 gets its cards face up. Without a given hand, the player holds ownHand.
        table.StartMatch([.. MauBinhScript.CreateFaceUpRows(0, hand ?? GetCardCodes(ownHand)), .. MauBinhScript.CreateFaceDownRows(1), .. MauBinhScript.CreateFaceDownRows(2), .. MauBinhScript.CreateFaceDownRows(3)]);
        table.SetTurn(-1, 120, 25);
        client.Host.Advance(waitSeconds);
        return table;
    }

    /// <summary>
    /// The 2.2 seconds let the deal play out, so that callers can drag cards and click buttons
    /// right away.
    /// </summary>
    private static TableScript ShowArranging(TestClient client, int[]? hand = null) => DealMatch(client, 2.2, hand);

    /// <summary>
    /// The time counts from the moment the comparisons are sent, so a larger waitSeconds shows a
    /// later stage of the same sequence: 1 is near its start and 12 shows the total.
    /// </summary>
    private static TableScript ShowComparison(TestClient client, double waitSeconds, Hand[]? hands = null)
    {
        // The player arranges the very hand that is revealed for seat 0 in the next step. With
        // another one, the cards would change on the table.
        TableScript table = ShowArranging(client, GetCardCodes((hands ?? dealWithMixedResults)[0]));
        ShowHands(table, hands ?? dealWithMixedResults);
        client.Host.Advance(waitSeconds);
        return table;
    }

    private static void ShowHands(TableScript table, Hand[] hands)
    {
        // The turn ends first, then all four hands are shown, and the comparisons that refer to
        // them come last.
        table.SetTurn(-1, 0);
        for (int slot = 0; slot < 4; slot++)
        {
            table.ShowHand(slot, GetCardCodes(hands[slot]));
        }

        // Four players make six duels, and each duel yields two entries, twelve in all. The second
        // player gets the reversed comparison, so that points and bonus are seen from that
        // player's side.
        table.SendComparisons([.. CompareAllHands(hands).SelectMany(duel => (ComparedHand[])[CreateComparedHand(duel.FirstSlot, hands[duel.FirstSlot], duel.Comparison), CreateComparedHand(duel.SecondSlot, hands[duel.SecondSlot], duel.Comparison.Reversed)])]);
    }

    /// <summary>
    /// Lists each pair of seats once, the lower seat first: 0 meets 1, 2 and 3, then 1 meets 2 and
    /// 3, then 2 meets 3. Seat 3 adds none, as its range has a length of 0.
    /// </summary>
    private static IEnumerable<(int FirstSlot, int SecondSlot, HandComparison Comparison)> CompareAllHands(Hand[] hands) =>
        from first in Enumerable.Range(0, 4) from second in Enumerable.Range(first + 1, 3 - first) select (first, second, new HandComparison(hands[first], hands[second]));

    /// <summary>
    /// The sign of the sweep bonus picks the tag: positive for winning, negative for losing, and an
    /// empty text for 0.
    /// </summary>
    private static ComparedHand CreateComparedHand(int slot, Hand hand, HandComparison comparison) =>
        new(slot, comparison.SweepBonus switch { > 0 => "win3band", < 0 => "lost3band", _ => "" }, [.. hand.RowRanks.Zip(comparison.RowPoints, static (row, point) => (row.Name, point))]) { SweepBonus = comparison.SweepBonus };

    /// <summary>
    /// Adds up each seat's points from its three duels, negated where it is the second player, and
    /// turns them into gold: 5 points give 50,000. What one seat gains another loses, so the four
    /// amounts add up to zero.
    /// </summary>
    private static void EndMatch(TableScript table, Hand[] hands)
    {
        (int Slot, long Gold)[] results =
        [
            .. Enumerable.Range(0, 4).Select(slot => (slot, CompareAllHands(hands).Sum(duel => duel.FirstSlot == slot ? duel.Comparison.TotalPoints : duel.SecondSlot == slot ? -duel.Comparison.TotalPoints : 0) * 10_000L))
                .OrderByDescending(static result => result.Item2),
        ];
        // Places follow the sorted order, 1 to 4. Seats with equal gold still get different
        // places, the lower seat first, because the sort is stable.
        table.EndMatch([.. results.Select(static (result, index) => (result.Slot, index + 1, result.Gold))]);
    }

    private static TableScript ShowSpecialHand(TestClient client, int winnerSlot, Hand hand, double waitSeconds)
    {
        // DealHands puts the special hand at index 0, and the swap below moves it to the winner's
        // seat. For seat 3, the local player gets the hand dealt to seat 3 instead; for seat 0,
        // the swap changes nothing.
        Hand[] hands = winnerSlot == 0 ? DealHands(hand, seed: 2) : DealHands(hand, seed: 3);
        (hands[0], hands[winnerSlot]) = (hands[winnerSlot], hands[0]);
        TableScript table = DealMatch(client, 1.6, GetCardCodes(hands[0]));
        table.SetTurn(-1, 0, 0);
        // True sorts before false, so the winner's hand is shown first and the others follow by
        // seat. For winner 3 the order is 3, 0, 1, 2.
        foreach (int slot in Enumerable.Range(0, 4).OrderByDescending(slot => slot == winnerSlot))
        {
            // Only the winner's hand carries the name of its special kind; the others send an
            // empty text.
            table.ShowHand(slot, GetCardCodes(hands[slot]), slot == winnerSlot ? $"{hand.Special}" : "");
        }

        client.Host.Advance(waitSeconds);
        return table;
    }

    /// <summary>Ends the match. Each other player pays the given amount to the winner.</summary>
    private static void EndMatchWithSpecialHand(TableScript table, int winnerSlot, long gold) =>
        table.EndMatch([(winnerSlot, 1, 3 * gold), .. Enumerable.Range(0, 4).Where(slot => slot != winnerSlot).Select(slot => (slot, 4, -gold))]);

    /// <summary>
    /// Looks in the local player's own hand and throws if no card there has the code.
    /// </summary>
    private static Node FindCard(TestClient client, int code) => client.Host.Find("hand").Get<OwnHand>().Cards.First(card => card.Code == code).Node;
}

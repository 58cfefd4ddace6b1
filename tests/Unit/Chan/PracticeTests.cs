/*
 * Plays hands on the practice server and checks the frames that a watcher hears, without any
 * client screen. One test runs thirty matches at one table: it forgets the old frames, lets time
 * pass until GAMEOVER comes, rebuilds the winner's cards from the moves and the shown hand, and
 * follows each claim through the moves after it. The other watches without gold. Both ask for the
 * table's data before they let time pass.
 */
using Korval.CardTable;
using Korval.Net;
using Korval.Practice;
using Korval.Practice.Chan;
using Korval.Tests.Practice;

namespace Korval.Tests.Chan;

/// <summary>The practice server's table, in bare frames.</summary>
public sealed class PracticeTests() : ServerFixture(3)
{
    private const int InHand = 1, Eaten = 2, Free = 3;

    [Fact]
    public void Every_hand_that_is_shown_follows_the_rules_and_costs_the_watcher_nothing()
    {
        ChanTable table = (ChanTable)server.TableManager.OpenTable(ChanTable.Info, 0);
        WirePlayer player = new(server, "maytrang");
        player.Ask("ENTER_PLACE", request => request.WriteAsciiString(table.Settings.Path).WriteString(""));
        player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));

        int wins = 0, claims = 0;
        for (int match = 0; match < 30; match++)
        {
            player.Forget();
            // 600 steps of half a second without GAMEOVER fail the match, so a stalled table
            // cannot hang the run.
            for (double waited = 0; player.Heard("GAMEOVER").Length == 0; waited += 0.5)
            {
                Assert.True(waited < 300, "It does not end.");
                server.Advance(0.5);
            }

            IncomingMessage over = player.Heard("GAMEOVER").Single();
            List<MatchResult> results = MatchResult.ReadAll(over);
            Assert.Equal(0, results.Sum(static result => result.Money));
            Assert.DoesNotContain(table.SeatOf(player.Account)!.Slot, results.Select(static result => result.Slot));
            if (player.Heard("SHOW_PLAYER_CARD").SingleOrDefault() is { } shown)
            {
                wins++;
                // The slot has to be read first, since the list of cards follows it in the frame.
                // The list holds only what was left in the hand; the cards he ate come from the
                // moves.
                int winner = shown.ReadByte();
                LongCard[] cards = [.. EatenBy(player, winner).Concat(shown.ReadByteList()).Select(static code => new LongCard(code))];
                Assert.True(new Hand(cards).IsComplete);
                Assert.Equal(20, cards.Length);
            }

            claims += CheckClaims([.. Moves(player)]);
        }

        // At most five of the thirty hands may end without a winner. The lower bound on claims
        // keeps CheckClaims from passing on hands that had none.
        Assert.InRange(wins, 25, 30);
        Assert.InRange(claims, 3, 30);
        Assert.Equal(Accounts.InitialGold, player.Account.Gold);
    }

    [Fact]
    public void Who_has_no_gold_may_look_on_at_any_table()
    {
        WirePlayer player = new(server, "maytrang", gold: 0);
        player.Join("chan", 3);
        player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        server.Advance(900);
        Assert.True(player.Heard("GAMEOVER").Length > 3);
        Assert.NotNull(server.TableManager.TableOf(player.Session));
    }

    private sealed record Moved(List<int> Cards, int From, int FromLine, int To, int ToLine);

    /// <summary>
    /// Arguments are evaluated from left to right, which is the order of the fields in the frame.
    /// </summary>
    private static IEnumerable<Moved> Moves(WirePlayer player) => player.Heard("MOVE").Select(static move =>
        new Moved(move.ReadByteList(), move.ReadByte(), move.ReadByte(), move.ReadByte(), move.ReadByte()));

    private static IEnumerable<int> EatenBy(WirePlayer player, int slot) =>
        Moves(player).Where(move => move.To == slot && move.ToLine == Eaten).SelectMany(static move => move.Cards);

    // Who takes a card out of turn discards to where it lay. It is for the same two players then, and the second of them draws.
    private static int CheckClaims(Moved[] moves)
    {
        int claims = 0;
        // A claim is judged by the two moves after it, so one among the last two moves is neither
        // checked nor counted.
        for (int i = 0; i + 2 < moves.Length; i++)
        {
            if (moves[i] is { Cards.Count: 4 } claim)
            {
                claims++;
                Assert.Equal((claim.To, InHand, claim.From, Free), (moves[i + 1].From, moves[i + 1].FromLine, moves[i + 1].To, moves[i + 1].ToLine));
                // For a card claimed from slot 3 the next slot is (3 + 1) % 4 = 0. The claimer's
                // discard lies at slot 3, where slot 3 or slot 0 may eat it; otherwise slot 0
                // draws, and a draw comes from a negative slot.
                int next = (claim.From + 1) % 4;
                Assert.True(moves[i + 2] switch
                {
                    { Cards.Count: 4 } => true, // claimed again
                    { ToLine: Eaten } eaten => eaten.From == claim.From && (eaten.To == claim.From || eaten.To == next),
                    var drawn => drawn.From < 0 && drawn.To == next,
                });
            }
        }

        return claims;
    }
}

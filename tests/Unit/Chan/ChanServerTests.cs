/*
 * Runs the practice server with a spectator who receives the table's messages, and judges the
 * matches from those messages. One test plays 30 matches, rebuilds the winner's hand from the
 * moves and the shown cards, and checks the move order after each claim. The other checks that an
 * account without gold can stay at a table for several matches.
 */
using Korval.CardTable;
using Korval.Net;
using Korval.Practice;
using Korval.Practice.Chan;
using Korval.Tests.Practice;

namespace Korval.Tests.Chan;

/// <summary>Tests the Chắn table of the practice server by its messages, without a client.</summary>
public sealed class ChanServerTests() : ServerFixture(3)
{
    /// <summary>
    /// The numbers by which MOVE messages name the group that a card leaves or enters.
    /// </summary>
    private const int HandCardGroup = 1, EatenCardGroup = 2, DiscardCardGroup = 3;

    [Fact]
    public void Matches_between_bots_follow_the_rules_and_cost_spectators_nothing()
    {
        ChanTable table = (ChanTable)server.TableManager.OpenTable(ChanTable.Info, 0);
        TestPlayer player = new(server, "maytrang");
        player.Request("ENTER_PLACE", request => request.WriteAsciiString(table.Settings.TablePath).WriteString(""));
        player.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));

        int winCount = 0, claimCount = 0;
        for (int match = 0; match < 30; match++)
        {
            // The messages of the previous match must go first, because the loop below ends at the
            // first GAMEOVER and Single would fail on two of them.
            player.ClearReceived();
            for (double waitedSeconds = 0; player.GetReceived("GAMEOVER").Length == 0; waitedSeconds += 0.5)
            {
                Assert.True(waitedSeconds < 300, "The match does not end.");
                server.Advance(0.5);
            }

            IncomingMessage gameOver = player.GetReceived("GAMEOVER").Single();
            List<MatchResult> results = MatchResult.ReadAll(gameOver);
            // What the losers pay equals what the winners receive, so the sum is zero even if
            // nobody wins.
            Assert.Equal(0, results.Sum(static result => result.Money));
            Assert.DoesNotContain(table.SeatOf(player.Account)!.Slot, results.Select(static result => result.Slot));
            // A match without a winner sends no shown hand, so it is not counted as a win.
            if (player.GetReceived("SHOW_PLAYER_CARD").SingleOrDefault() is { } shownHand)
            {
                winCount++;
                int winner = shownHand.ReadByte();
                // The shown hand lacks the cards that the winner has eaten, so these are collected
                // from the moves. The slot has to be read before the card list, because it comes
                // first in the message.
                ChanCard[] cards = [.. GetEatenCards(player, winner).Concat(shownHand.ReadByteList()).Select(static code => new ChanCard(code))];
                Assert.True(new Hand(cards).IsComplete);
                Assert.Equal(20, cards.Length);
            }

            claimCount += CheckAndCountClaims([.. GetMoves(player)]);
        }

        // Up to five of the 30 matches may end without a winner.
        Assert.InRange(winCount, 25, 30);
        Assert.InRange(claimCount, 3, 30);
        Assert.Equal(Accounts.InitialGold, player.Account.Gold);
    }

    [Fact]
    public void A_player_without_gold_can_watch_any_table()
    {
        TestPlayer player = new(server, "maytrang", gold: 0);
        player.JoinTable("chan", 3);
        player.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        server.Advance(900);
        Assert.True(player.GetReceived("GAMEOVER").Length > 3);
        Assert.NotNull(server.TableManager.TableOf(player.Session));
    }

    private sealed record CardMove(List<int> Cards, int FromSlot, int FromCardGroup, int ToSlot, int ToCardGroup);

    /// <summary>
    /// Arguments are evaluated from left to right, so the reads follow the order of the fields in
    /// the message.
    /// </summary>
    private static IEnumerable<CardMove> GetMoves(TestPlayer player) => player.GetReceived("MOVE").Select(static move =>
        new CardMove(move.ReadByteList(), move.ReadByte(), move.ReadByte(), move.ReadByte(), move.ReadByte()));

    private static IEnumerable<int> GetEatenCards(TestPlayer player, int slot) =>
        GetMoves(player).Where(move => move.ToSlot == slot && move.ToCardGroup == EatenCardGroup).SelectMany(static move => move.Cards);

    // A claim is a card that a player eats out of turn. The player then discards at the seat from which that card came. The player at
    // that seat or the next player can eat the discard. If neither does, the next player draws a card.
    private static int CheckAndCountClaims(CardMove[] moves)
    {
        int claimCount = 0;
        // A claim is checked together with the two moves after it, so one among the last two moves
        // is not counted.
        for (int i = 0; i + 2 < moves.Length; i++)
        {
            if (moves[i] is { Cards.Count: 4 } claim)
            {
                claimCount++;
                Assert.Equal((claim.ToSlot, HandCardGroup, claim.FromSlot, DiscardCardGroup), (moves[i + 1].FromSlot, moves[i + 1].FromCardGroup, moves[i + 1].ToSlot, moves[i + 1].ToCardGroup));
                int nextSlot = (claim.FromSlot + 1) % 4;
                // The order of the cases matters: a move of four cards is recognised as a claim
                // before the case for eaten cards can test its source. The last case expects a
                // card from the deck, which has a negative slot. After a claim from slot 3, the
                // next player is slot (3 + 1) % 4 = 0.
                Assert.True(moves[i + 2] switch
                {
                    { Cards.Count: 4 } => true, // the discard is claimed as well
                    { ToCardGroup: EatenCardGroup } eaten => eaten.FromSlot == claim.FromSlot && (eaten.ToSlot == claim.FromSlot || eaten.ToSlot == nextSlot),
                    var drawn => drawn.FromSlot < 0 && drawn.ToSlot == nextSlot,
                });
            }
        }

        return claimCount;
    }
}

/*
 * Pins down the rules of Tien Len from the single combo up to the payment. Combo.Of recognises a
 * set of cards and Beats compares two of them, while WhiteWins judges a freshly dealt hand. Match
 * then applies these rules to turns, passes and results, and PlayScript drives it through a
 * written list of moves. Settlement finally limits the results to what the losers own. Results of
 * a match are in tenths of the bet, and those of all players add up to zero.
 */
using Korval.Practice;
using Korval.Practice.TienLen;
using Match = Korval.Practice.TienLen.Match;

namespace Korval.Tests.Practice;

public sealed class TienLenRulesTests
{
    /// <summary>
    /// Empty entries are removed, so an empty text gives an empty array and not a failed parse.
    /// </summary>
    private static Card[] ParseCards(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Card.Parse)];

    /// <summary>
    /// Null means that the cards form no combo. The order in which cards are given does not matter,
    /// as 5♥ 3♠ 4♦ shows. The ace is the highest card of a sequence, and a two fits into none,
    /// neither after the ace nor before the three.
    /// </summary>
    [Theory]
    [InlineData("3♠", ComboKind.Single)]
    [InlineData("2♥", ComboKind.Single)]
    [InlineData("9♠ 9♥", ComboKind.Pair)]
    [InlineData("9♠ 10♥", null)]
    [InlineData("K♠ K♣ K♥", ComboKind.Triple)]
    [InlineData("4♠ 4♣ 4♦ 4♥", ComboKind.FourOfAKind)]
    [InlineData("5♥ 3♠ 4♦", ComboKind.Straight)]
    [InlineData("Q♥ K♠ A♦", ComboKind.Straight)]
    [InlineData("K♥ A♠ 2♦", null)]
    [InlineData("A♥ 2♠ 3♦", null)]
    [InlineData("3♥ 4♠ 6♦", null)]
    [InlineData("3♥ 3♠ 4♦ 4♠", null)]
    [InlineData("3♥ 3♠ 4♦ 4♠ 5♠ 5♥", ComboKind.ConsecutivePairs)]
    [InlineData("Q♥ Q♠ K♦ K♠ A♠ A♥", ComboKind.ConsecutivePairs)]
    [InlineData("K♥ K♠ A♦ A♠ 2♠ 2♥", null)]
    [InlineData("3♥ 3♠ 4♦ 4♠ 6♠ 6♥", null)]
    [InlineData("3♥ 3♠ 3♦ 4♠ 4♣ 4♥", null)]
    [InlineData("3♥ 3♠ 3♦ 4♠", null)]
    [InlineData("3♠ 4♠ 5♠ 6♠ 7♠ 8♠ 9♠ 10♠ J♠ Q♠ K♠", ComboKind.Straight)]
    public void Combos_are_recognised_from_their_cards(string cards, ComboKind? expectedKind) => Assert.Equal(expectedKind, Combo.Of(ParseCards(cards))?.Kind);

    /// <summary>
    /// Combos of the same kind and length are compared by their highest card alone, with the suit
    /// deciding between equal ranks. So 4♠ 4♥ beats 4♣ 4♦ because of the heart. Bombs are the
    /// exception to the same-kind rule, but only against twos and weaker bombs: three pairs or four
    /// of a kind beat one two, and four pairs also beat two twos, but none of them beats an ace.
    /// </summary>
    [Theory]
    [InlineData("3♣", "3♠", true)]
    [InlineData("3♠", "3♣", false)]
    [InlineData("2♠", "A♥", true)]
    [InlineData("4♠ 4♣", "3♦ 3♥", true)]
    [InlineData("4♠ 4♥", "4♣ 4♦", true)]
    [InlineData("4♣ 4♦", "4♠ 4♥", false)]
    [InlineData("4♠ 4♣", "3♥", false)]
    [InlineData("2♠ 2♣ 2♦", "A♠ A♣ A♦", true)]
    [InlineData("4♠ 5♠ 6♥", "4♥ 5♥ 6♦", true)]
    [InlineData("4♠ 5♠ 6♠ 7♠", "3♥ 4♥ 5♦", false)]
    [InlineData("3♠ 3♣ 4♠ 4♣ 5♠ 5♣", "2♥", true)] // this and the following combos are bombs
    [InlineData("3♠ 3♣ 4♠ 4♣ 5♠ 5♣", "2♠ 2♥", false)]
    [InlineData("3♠ 3♣ 4♠ 4♣ 5♠ 5♣", "A♥", false)]
    [InlineData("4♠ 4♣ 5♠ 5♣ 6♠ 6♣", "3♠ 3♣ 4♦ 4♥ 5♠ 5♣", true)]
    [InlineData("3♠ 3♣ 3♦ 3♥", "2♥", true)]
    [InlineData("3♠ 3♣ 3♦ 3♥", "2♦ 2♥", false)]
    [InlineData("3♠ 3♣ 4♠ 4♣ 5♠ 5♣ 6♠ 6♣", "2♣ 2♦ 2♥", false)]
    [InlineData("3♠ 3♣ 3♦ 3♥", "K♥", false)]
    [InlineData("3♠ 3♣ 3♦ 3♥", "Q♠ Q♣ K♠ K♣ A♠ A♣", true)]
    [InlineData("4♠ 4♣ 4♦ 4♥", "3♠ 3♣ 3♦ 3♥", true)]
    [InlineData("4♠ 4♣ 5♠ 5♣ 6♠ 6♣", "3♠ 3♣ 3♦ 3♥", false)]
    [InlineData("3♠ 3♣ 4♠ 4♣ 5♠ 5♣ 6♠ 6♣", "2♦ 2♥", true)]
    [InlineData("3♠ 3♣ 4♠ 4♣ 5♠ 5♣ 6♠ 6♣", "A♠ A♣ A♦ A♥", true)]
    [InlineData("3♠ 3♣ 4♠ 4♣ 5♠ 5♣ 6♠ 6♣", "Q♠ Q♣ K♠ K♣ A♠ A♣", true)]
    [InlineData("3♠ 3♣ 4♠ 4♣ 5♠ 5♣ 6♠ 6♣", "A♠ A♣", false)]
    public void A_combo_beats_only_the_combos_that_the_rules_allow(string cards, string other, bool beats) =>
        Assert.Equal(beats, Combo.Of(ParseCards(cards))!.Beats(Combo.Of(ParseCards(other))!));

    /// <summary>
    /// In any match a hand wins at once with all ranks from three to ace, four twos, six pairs or
    /// five consecutive pairs. The first match adds four threes, and three consecutive pairs that
    /// include the 3♠. The same pairs with 3♦ 3♣ do not win.
    /// </summary>
    [Theory]
    [InlineData("3♠ 4♠ 5♦ 6♠ 7♠ 8♥ 9♠ 10♠ J♠ Q♠ K♠ A♠ A♥", false, true)]
    [InlineData("3♠ 4♠ 5♦ 6♠ 7♠ 8♥ 9♠ 10♠ J♠ Q♠ K♠ K♦ 2♥", false, false)]
    [InlineData("3♠ 5♠ 5♦ 6♠ 7♠ 8♥ 9♠ 10♠ J♠ 2♠ 2♣ 2♦ 2♥", false, true)]
    [InlineData("3♠ 3♣ 5♦ 5♠ 7♠ 7♥ 9♠ 9♣ J♠ J♣ K♠ K♣ 2♥", false, true)]
    [InlineData("3♠ 3♣ 4♦ 4♠ 5♠ 5♥ 6♠ 6♣ 7♠ 7♣ K♠ Q♣ 2♥", false, true)]
    [InlineData("3♠ 3♣ 4♦ 4♠ 5♠ 5♥ 6♠ 6♣ 8♠ J♣ K♠ Q♣ 2♥", false, false)]
    [InlineData("3♠ 3♣ 4♦ 4♠ 5♠ 5♥ 6♠ 7♣ 8♠ J♣ K♠ Q♣ 2♥", true, true)]
    [InlineData("3♦ 3♣ 4♦ 4♠ 5♠ 5♥ 6♠ 7♣ 8♠ J♣ K♠ Q♣ 2♥", true, false)]
    [InlineData("3♠ 3♣ 3♦ 3♥ 5♠ 6♥ 7♠ 8♣ 9♠ J♣ K♠ Q♣ 2♥", true, true)]
    [InlineData("3♠ 3♣ 3♦ 3♥ 5♠ 6♥ 7♠ 8♣ 9♠ J♣ K♠ Q♣ 2♥", false, false)]
    public void Hands_that_win_as_soon_as_they_are_dealt_are_recognised(string hand, bool isFirstMatch, bool wins) =>
        Assert.Equal(wins, WhiteWins.IsWhiteWin(ParseCards(hand), isFirstMatch));

    /// <summary>Plays a match from a list of moves. A move is the cards to play, or "-" to pass.</summary>
    private static Match PlayScript(int? winner, string[] hands, params string[] script)
    {
        // Without a winner of a previous match, the holder of the lowest card opens and must play
        // it.
        Match match = new(hands.Select(ParseCards), winner);
        foreach (string play in script)
        {
            if (play == "-")
            {
                // Moves name no player and go to whoever has the turn. Checking each one first
                // makes a script with a wrong turn order fail at that move and not in the final
                // result.
                Assert.True(match.CanPass(match.CurrentPlayer));
                match.Pass(match.CurrentPlayer);
            }
            else
            {
                Assert.Null(match.GetPlayError(match.CurrentPlayer, ParseCards(play)));
                match.Play(match.CurrentPlayer, ParseCards(play));
            }
        }

        return match;
    }

    [Fact]
    public void A_trick_continues_until_all_other_players_have_passed()
    {
        string[] hands = ["4♠ 9♠ K♠", "3♠ 6♠ Q♠", "5♠ 7♠ 2♠"];
        // Player 1 holds the 3♠ and opens, player 2 plays 5♠, player 0 passes and player 1 plays
        // 6♠.
        Match match = PlayScript(null, hands, "3♠", "5♠", "-", "6♠");
        Assert.Equal(2, match.CurrentPlayer); // player 0 has passed and is skipped
        match.Play(2, ParseCards("7♠"));
        match.Pass(1);
        // Once player 1 has passed too, player 2 has won the trick. The top combo is cleared and
        // the same player leads the next one.
        Assert.Equal((2, null), (match.CurrentPlayer, match.TopCombo));
        // The leader of a trick has nothing to answer and must play.
        Assert.False(match.CanPass(2));
        match.Play(2, ParseCards("2♠"));
        Assert.Equal(2, match.Winner);
    }

    [Fact]
    public void Illegal_plays_return_an_error()
    {
        string[] hands = ["4♠ 4♥ 9♠ K♠", "3♠ 6♠ 6♥ Q♠"];
        // No last winner is given, so player 1 starts as the holder of the 3♠.
        Match match = new(hands.Select(ParseCards));
        Assert.NotNull(match.GetPlayError(0, ParseCards("4♠"))); // not this player's turn
        Assert.NotNull(match.GetPlayError(1, ParseCards("6♠"))); // the first combo must contain the lowest card
        Assert.NotNull(match.GetPlayError(1, ParseCards("3♠ 6♠"))); // not a combo
        Assert.NotNull(match.GetPlayError(1, ParseCards("3♥"))); // not in this player's hand
        Assert.NotNull(match.GetPlayError(1, ParseCards("3♠ 3♠"))); // the same card twice
        Assert.NotNull(match.GetPlayError(1, []));
        Assert.False(match.CanPass(1));
        match.Play(1, ParseCards("3♠"));
        Assert.NotNull(match.GetPlayError(0, ParseCards("4♠ 4♥"))); // a pair does not beat a single card
        Assert.Null(match.GetPlayError(0, ParseCards("4♠")));
    }

    [Theory]
    // Losers pay a tenth of the bet for each remaining card, and twice as much if they have not played any card.
    [InlineData(new[] { "K♠ 4♠", "5♠ 7♠ 8♥", "6♠ 9♠ J♥" }, new[] { "K♠", "-", "-", "4♠" }, new[] { 12, -6, -6 })]
    [InlineData(new[] { "K♠ Q♠ 9♥", "5♠ 7♠ 8♥", "6♠ 10♠ J♥" }, new[] { "9♥", "-", "10♠", "Q♠", "-", "K♠" }, new[] { 8, -6, -2 })]
    // Remaining twos and bombs cost extra.
    [InlineData(new[] { "K♠ Q♠ 9♥", "5♠ 7♠ 2♥", "6♠ 10♠ 2♠" }, new[] { "9♥", "-", "10♠", "Q♠", "-", "K♠" }, new[] { 17, -12, -5 })]
    // The owner of a beaten two pays the player of the bomb.
    [InlineData(new[] { "2♥ 4♠ 5♠", "7♠ 7♣ 7♦ 7♥ 9♠", "3♣ 8♥" }, new[] { "2♥", "7♠ 7♣ 7♦ 7♥", "-", "-", "9♠" }, new[] { -8, 12, -4 })]
    // If a bomb beats another bomb, the player who was beaten last pays for both.
    [InlineData(new[] { "2♥ 4♠ 5♠", "7♠ 7♣ 7♦ 7♥ 9♠", "8♠ 8♣ 8♦ 8♥ 3♣" }, new[] { "2♥", "7♠ 7♣ 7♦ 7♥", "8♠ 8♣ 8♦ 8♥", "-", "-", "3♣" }, new[] { -2, -15, 17 })]
    // All losers pay double if the last card is the 3♠. A player with only the 3♠ left pays as much as for a full hand.
    [InlineData(new[] { "2♥ 3♠", "7♠ 7♣", "8♠ 9♣ 3♣" }, new[] { "2♥", "-", "-", "3♠" }, new[] { 20, -8, -12 })]
    [InlineData(new[] { "9♥ J♠ 4♠", "10♣ 3♠", "8♠ 9♣ 3♣" }, new[] { "9♥", "10♣", "-", "J♠", "-", "4♠" }, new[] { 19, -13, -6 })]
    public void Results_include_penalties_for_remaining_and_beaten_cards(string[] hands, string[] script, int[] results)
    {
        // In the first row neither loser has played, so three cards cost each of them 3 × 2 = 6
        // and the winner gets 12. In the second row player 2 has played once and pays 2 for two
        // cards, while player 1 pays 6. In the row with the beaten 2♥, player 0 pays 2 for the
        // cards left and 6 for the two, 8 in all.
        Match match = PlayScript(winner: 0, hands, script);
        Assert.True(match.Winner >= 0);
        Assert.Equal(results, match.GetNetWinsInTenthsOfBet());
    }

    [Fact]
    public void Four_consecutive_pairs_can_be_played_after_passing()
    {
        // The 4♠ keeps player 0 in the match after the 2♥, so there is still a trick to fight for.
        string[] hands = ["5♠ 2♥ 4♠", "6♠ 6♣ 7♠ 7♣ 8♠ 8♣ 9♠ 9♣ 3♥", "10♠ J♣"];
        Match match = PlayScript(0, hands, "5♠", "-", "10♠", "2♥");
        // Player 1 passed earlier in this trick and would normally be skipped, but gets the turn
        // because of the four consecutive pairs.
        Assert.Equal(1, match.CurrentPlayer);
        // Three pairs do beat a single two, so it is the earlier pass that rules them out here.
        Assert.NotNull(match.GetPlayError(1, ParseCards("6♠ 6♣ 7♠ 7♣ 8♠ 8♣"))); // three pairs are not enough
        Assert.Null(match.GetPlayError(1, ParseCards("6♠ 6♣ 7♠ 7♣ 8♠ 8♣ 9♠ 9♣")));
    }

    [Fact]
    public void A_white_win_ends_the_match_as_soon_as_the_cards_are_dealt()
    {
        // Player 0 holds four twos and wins although player 1 won the last match and would have
        // opened.
        Match match = new([ParseCards("3♠ 5♠ 5♦ 6♠ 7♠ 8♥ 9♠ 10♠ J♠ 2♠ 2♣ 2♦ 2♥"), ParseCards("3♣ 4♦ 4♣"), ParseCards("3♦ 4♥ 8♣")], lastWinner: 1);
        Assert.Equal(0, match.Winner);
        // Player 1 could lead this card if the match were still running. After the end no play is
        // accepted.
        Assert.NotNull(match.GetPlayError(1, ParseCards("3♣")));
        // Each loser pays for a full unplayed hand, 13 × 2 = 26, even though only three cards were
        // dealt to them here.
        Assert.Equal([52, -26, -26], match.GetNetWinsInTenthsOfBet());
    }

    /// <summary>
    /// A loser pays at most the whole balance, and the winners share what was really paid. In the
    /// second row that is 10 + 5 = 15. In the third row only 10 of 30 can be paid: shares of 20/30
    /// and 10/30 round down to 6 and 3, and the unit left over goes to the second winner, so
    /// nothing is lost. In the last row, multiplying the amounts in a long would overflow, so the
    /// shares need a wider calculation or another order of steps.
    /// </summary>
    [Theory]
    [InlineData(new long[] { 30, -10, -20 }, new long[] { 0, 100, 100 }, new long[] { 30, -10, -20 })]
    [InlineData(new long[] { 30, -10, -20 }, new long[] { 0, 100, 5 }, new long[] { 15, -10, -5 })]
    [InlineData(new long[] { 20, 10, -30 }, new long[] { 0, 0, 10 }, new long[] { 6, 4, -10 })]
    [InlineData(new long[] { 20, -20 }, new long[] { 0, 0 }, new long[] { 0, 0 })]
    [InlineData(new long[] { 6_000_000_000_000_000_000, -6_000_000_000_000_000_000 }, new long[] { 0, 5_000_000_000_000_000_000 }, new long[] { 5_000_000_000_000_000_000, -5_000_000_000_000_000_000 })]
    public void Players_never_pay_more_than_their_balance(long[] netWins, long[] balances, long[] changes) => Assert.Equal(changes, Settlement.CalculateBalanceChanges(netWins, balances));
}

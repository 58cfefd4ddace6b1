/*
 * Tests the rules of betting without a server: the ranking of hands, the division of the pot, the
 * course of a round and the decisions of the bots. HandRank is checked against known names and
 * against a slow reference that turns each hand into sortable text. Betting works on one current
 * player at a time: forced bets come first, then BeginRound picks who starts, and Call, Raise and
 * Fold act for CurrentPlayer until it is -1. Scenarios are written as short strings that the tests
 * parse into stacks, hands and actions. The random generators have fixed seeds, so a failure can
 * be repeated.
 */
using Korval.Practice;
using Korval.Practice.Bets;

namespace Korval.Tests.Bets;

public sealed class BettingTests
{
    private static Card[] ParseCards(string text) => [.. text.Split(' ').Select(Card.Parse)];

    [Theory]
    [InlineData("A♠ K♠ Q♠ J♠ 10♠", "Thùng phá sảnh")]
    [InlineData("A♠ 2♠ 3♠ 4♠ 5♠", "Thùng phá sảnh")]
    [InlineData("6♠ 6♣ 6♦ 6♥ A♠", "Tứ quý")]
    [InlineData("2♠ 2♣ 2♦ 3♠ 3♣", "Cù lũ")]
    [InlineData("2♠ 9♠ 4♠ K♠ 5♠", "Thùng")]
    [InlineData("A♠ 2♣ 3♠ 4♠ 5♠", "Sảnh")]
    [InlineData("J♠ Q♣ K♠ A♠ 2♠", "Mậu thầu")] // a straight cannot continue from the ace to the two
    [InlineData("7♠ 7♣ 7♦ 2♠ K♠", "Sám cô")]
    [InlineData("7♠ 7♣ 2♦ 2♠ K♠", "Thú")]
    [InlineData("7♠ 7♣ 2♦ 3♠ K♠", "Đôi")]
    public void Each_hand_gets_its_correct_name(string cards, string name) => Assert.Equal(name, HandRank.Of(ParseCards(cards)).Name);

    [Fact]
    public void Hand_ranks_equal_those_of_a_simple_reference_implementation()
    {
        Random random = new(1);
        Span<Card> best = new Card[5];
        for (int i = 0; i < 20_000; i++)
        {
            Card[] deck = Card.CreateShuffledDeck(random), firstHand = deck[..5], secondHand = deck[5..10];
            // Only the signs are compared, since the two comparisons may return numbers of
            // different size for the same order.
            Assert.Equal(Math.Sign(string.CompareOrdinal(GetReferenceRank(firstHand), GetReferenceRank(secondHand))), Math.Sign(HandRank.Of(firstHand).CompareTo(HandRank.Of(secondHand))));
            // One deck in 20, so 1,000 in all, also goes through the choice of the best five from
            // seven cards, which costs 21 reference ranks each time.
            if (i % 20 == 0)
            {
                // BestOf both returns the rank and fills the span with the chosen cards. The two
                // results must agree before the cards are compared with the reference.
                Assert.Equal(HandRank.BestOf(deck.AsSpan(..7), best), HandRank.Of(best));
                Assert.Equal(GetFiveCardHands(deck[..7]).Select(GetReferenceRank).Max(StringComparer.Ordinal), GetReferenceRank(best.ToArray()));
            }
        }
    }

    /// <summary>Returns a text for each hand. Sorting the texts sorts the hands by strength.</summary>
    private static string GetReferenceRank(Card[] hand)
    {
        // The ace has rank 0 and becomes 14, the others become rank + 1. Larger groups come first,
        // then higher cards, so 7 7 2 3 K gives the shape "2111" and the order 7, K, 3, 2, written
        // "hndc".
        var groups = hand.GroupBy(card => card.Rank == 0 ? 14 : card.Rank + 1).OrderByDescending(group => group.Count()).ThenByDescending(group => group.Key).ToList();
        string shape = string.Concat(groups.Select(group => group.Count()));
        string order = string.Concat(groups.Select(group => (char)('a' + group.Key)));
        // "ofedc" is 14, 5, 4, 3, 2: the ace sorts first although it is the lowest card of this
        // straight.
        bool isFlush = hand.DistinctBy(card => card.Suit).Count() == 1, isLowStraight = order == "ofedc";
        // Five different ranks with a distance of 4 between highest and lowest must be
        // consecutive.
        bool isStraight = shape == "11111" && (isLowStraight || groups[0].Key - groups[4].Key == 4);
        string kind = isStraight && isFlush ? "8" : shape switch { "41" => "7", "32" => "6", _ when isFlush => "5", _ when isStraight => "4", "311" => "3", "221" => "2", "2111" => "1", _ => "0" };
        // The kind comes first and outweighs the cards; the pair of sevens above becomes "1hndc".
        // The low straight keeps just its five, so "4f" sorts below the straight up to the six,
        // "4gfedc".
        return kind + (isLowStraight && isStraight ? "f" : order);
    }

    private static IEnumerable<Card[]> GetFiveCardHands(Card[] cards)
    {
        // Leaving out each pair with j < i once gives the 21 hands of five. The bound is fixed, so
        // the method needs exactly seven cards.
        for (int i = 0; i < 7; i++)
        {
            for (int j = 0; j < i; j++)
            {
                yield return [.. cards.Where((_, index) => index != i && index != j)];
            }
        }
    }

    /// <summary>
    /// The pot is paid in layers. For bets of 50, 100, 200 and 200, the best hand takes 4 × 50 =
    /// 200, the second takes 3 × 50 = 150 from the next layer, and the last two split 2 × 100. When
    /// 75 is split between two players, the odd Gold goes to the first, giving 38 and 37. If
    /// everyone else has folded, the remaining player also gets what lies above their own bet.
    /// </summary>
    [Theory]
    [InlineData("100 100 100", "2 1 0", "300 0 0")]
    [InlineData("100 100 100", "1 1 0", "150 150 0")]
    [InlineData("50 100 100", "2 1 0", "150 100 0")] // a player cannot win more from each opponent than they have bet themselves
    [InlineData("50 100 200 200", "3 2 1 1", "200 150 100 100")]
    [InlineData("50 100 100", "2 2 1", "75 175 0")]
    [InlineData("100 60 100", "x 1 0", "0 180 80")] // the bet of a player who has folded stays in the pot
    [InlineData("33 33 33", "1 1 1", "33 33 33")]
    [InlineData("25 25 25", "1 1 x", "38 37 0")]
    [InlineData("10 10 40", "x 0 x", "0 60 0")]
    public void The_pot_is_divided_according_to_the_players_bets(string bets, string handStrengths, string expectedShares)
    {
        (Betting betting, HandRank[] hands) = PlaceBets(bets, handStrengths);
        Assert.Equal(expectedShares, string.Join(' ', betting.DividePot(hands)));
    }

    /// <summary>
    /// With bets of 50, 100 and 100, the first two share 150, but the second also wins the 100
    /// above it alone, so only the first is tied. A single remaining player shares with nobody and
    /// is not tied either.
    /// </summary>
    [Theory]
    [InlineData("100 100 100", "1 1 0", "0 1")]
    [InlineData("50 50 100 100", "3 3 2 1", "0 1")] // the third player wins the rest of the pot alone
    [InlineData("50 100 100", "2 2 1", "0")] // the second player shares only a part of the pot
    [InlineData("50 100 100 100", "3 2 2 1", "1 2")]
    [InlineData("100 100 100", "x 1 x", "")]
    public void Only_a_player_who_shares_everything_they_win_is_tied(string bets, string handStrengths, string tiedPlayers)
    {
        (Betting betting, HandRank[] hands) = PlaceBets(bets, handStrengths);
        Assert.Equal(tiedPlayers, string.Join(' ', Enumerable.Range(0, hands.Length).Where(player => betting.IsTied(player, hands))));
    }

    /// <param name="handStrengths">The value of each player's hand, or "x" for a player who has folded.</param>
    private static (Betting Betting, HandRank[] Hands) PlaceBets(string bets, string handStrengths)
    {
        long[] stacks = [.. bets.Split(' ').Select(long.Parse)];
        string[] strengths = handStrengths.Split(' ');
        // Each stack is one Gold larger than the bet, so nobody is all in after the forced bets
        // and the folds below can still be played.
        Betting betting = new(stacks.Select(stack => stack + 1), 1);
        for (int player = 0; player < stacks.Length; player++)
        {
            betting.PostForcedBet(player, stacks[player]);
        }

        foreach (int player in Enumerable.Range(0, stacks.Length).Where(player => strengths[player] == "x"))
        {
            // Fold acts for the current player, so a round is started at each player who is to
            // fold.
            betting.BeginRound(player);
            betting.Fold();
        }

        // A folded player gets 99, the strongest hand of the test, so the expected shares come out
        // wrong if folded hands are not left out.
        return (betting, [.. strengths.Select(strength => new HandRank(strength == "x" ? 99 : int.Parse(strength)))]);
    }

    // Each action belongs to the player whose turn it is. The expected values are the next player and their options.
    [Theory]
    [InlineData("100 100 100", "check check check", -1, "")]
    [InlineData("100 100 100", "check +10", 2, "call 10 raise")]
    [InlineData("100 100 100", "+10 call fold", -1, "")]
    [InlineData("100 100 100", "+10 +10 +10 call call", -1, "")]
    [InlineData("100 100 100", "+10 +10 +10", 0, "call 20")] // the players have reached the maximum number of raises in this round
    [InlineData("100 30 100", "+50", 1, "call 50 last")] // the player has less Gold than the bet
    [InlineData("100 30 100", "+50 call", 2, "call 50 raise")] // a player has gone all in with less than the bet, but the others still have to match the whole bet
    [InlineData("100 100 30", "check check +20", 0, "call 20 raise")]
    [InlineData("20 100 20", "+10 +90", 2, "call 90 last")]
    [InlineData("20 100 20", "+10 +10 fold", -1, "")]
    [InlineData("20 100 20", "+10 fold call", -1, "")]
    public void A_betting_round_ends_when_all_players_have_matched_the_highest_bet(string stacks, string actions, int nextPlayer, string nextOptions)
    {
        // The limit of three raises is what takes away the option to raise after "+10 +10 +10".
        // The first player has then bet 20 against 40 and has to call 20.
        Betting betting = new(stacks.Split(' ').Select(long.Parse), 10) { MaxRaiseCount = 3 };
        foreach (int player in (int[])[0, 1, 2])
        {
            // The forced bet comes out of the stack: a stack of 30 has 20 left when the round
            // begins.
            betting.PostForcedBet(player, 10);
        }

        betting.BeginRound(0);
        foreach (string action in actions.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (action == "fold")
            {
                betting.Fold();
            }
            else if (action[0] == '+')
            {
                // A raise is cut to what remains after calling. In "+10 +90", the second player
                // has 90 left and owes 10, so 80 is raised on top and the third player faces 90.
                long amount = Math.Min(long.Parse(action), betting.Stakes[betting.CurrentPlayer].RemainingGold - betting.AmountToCall);
                Assert.Null(betting.GetRaiseError(amount));
                betting.Raise(amount);
            }
            else
            {
                // "check" and "call" both end here, because a check is a call with nothing to pay.
                betting.Call();
            }
        }

        Assert.Equal(nextPlayer, betting.CurrentPlayer);
        if (nextPlayer >= 0)
        {
            Assert.Equal(nextOptions, string.Join(' ', ((string[])[betting.AmountToCall > 0 ? $"call {betting.AmountToCall}" : "check", betting.CanRaise ? "raise" : "", betting.IsLastDecision ? "last" : ""]).Where(word => word.Length > 0)));
        }
    }

    [Fact]
    public void The_part_of_a_bet_that_nobody_has_matched_is_returned()
    {
        // The first player bets 10 and both others call. 490 is then left to the first, so 491 is
        // too much. The raise by 190 makes the bet 200, the second can match 80 in total, and the
        // third folds after 10. So 120 goes back, and 80 + 80 + 10 = 170 stays in the pot.
        Betting betting = new([500, 80, 300], 10);
        betting.PostForcedBet(0, 10);
        betting.BeginRound(1);
        betting.Call();
        betting.Call();
        Assert.Equal("Mức tố quá thấp.", betting.GetRaiseError(5));
        Assert.Equal("Bạn không đủ Gold để tố như vậy.", betting.GetRaiseError(491));
        betting.Raise(190);
        betting.Call(); // the player goes all in with 80
        betting.Fold();
        Assert.Equal((0, 120), betting.ReturnUncalledBet());
        Assert.Equal((170, 80), (betting.Pot, betting.HighestBet));
        betting.BeginRound(0);
        Assert.Equal(-1, betting.CurrentPlayer); // the round has no current player, because nobody is left to bet against
    }

    [Fact]
    public void Bots_ignore_the_part_of_a_bet_that_exceeds_their_own_gold()
    {
        for (int hand = 0; hand < 100; hand++)
        {
            // Both calls use the same seed and hand strength, so the bot draws the same random
            // numbers and just the size of the raiser's stack differs. It has 90 Gold left in both
            // cases.
            Assert.Equal(IsCalled(seed: hand, raiserGold: 100), IsCalled(seed: hand, raiserGold: 1_000_000));
        }

        static bool IsCalled(int seed, long raiserGold)
        {
            Betting betting = new([raiserGold, 100], 10);
            betting.PostForcedBet(0, 10);
            betting.PostForcedBet(1, 10);
            betting.BeginRound(0);
            betting.Raise(betting.AllInRaise);
            // Whatever is not a fold counts as called, including a raise.
            return new BettingStrategy(new(seed)).SelectAction(betting, seed / 100.0, 1).Action != BetAction.Fold;
        }
    }

    [Fact]
    public void The_whole_pot_is_paid_out_in_thousands_of_matches_between_bots()
    {
        Random random = new(3);
        int foldCount = 0, raiseCount = 0, showdownCount = 0;
        for (int match = 0; match < 2_000; match++)
        {
            // Two to nine players get 10 to 999 Gold. The lower bound is the forced bet, so some
            // are all in before the first round.
            long[] stacks = [.. Enumerable.Range(0, random.Next(2, 10)).Select(_ => (long)random.Next(10, 1_000))];
            // Even matches limit the raises, odd ones do not, so both ways of ending a round are
            // covered.
            Betting betting = new(stacks, 10) { MaxRaiseCount = match % 2 == 0 ? 3 : int.MaxValue };
            BettingStrategy[] bots = [.. stacks.Select(_ => new BettingStrategy(random))];
            double[] strengths = [.. stacks.Select(_ => random.NextDouble())];
            for (int player = 0; player < stacks.Length; player++)
            {
                betting.PostForcedBet(player, 10);
            }

            for (int round = 0; round < 4 && !betting.IsDecided; round++)
            {
                // The start is drawn from all seats, including those that have folded or are all
                // in. If nobody can act, CurrentPlayer is -1 and the loop is skipped.
                betting.BeginRound(random.Next(stacks.Length), isLast: round == 3);
                for (int steps = 0; betting.CurrentPlayer >= 0; steps++)
                {
                    Assert.True(steps < 500, "The round does not end.");
                    switch (bots[betting.CurrentPlayer].SelectAction(betting, strengths[betting.CurrentPlayer], 1))
                    {
                        case (BetAction.Fold, _):
                            betting.Fold();
                            foldCount++;
                            break;
                        case (BetAction.Raise, var raise):
                            Assert.Null(betting.GetRaiseError(raise));
                            betting.Raise(raise);
                            raiseCount++;
                            break;
                        default:
                            betting.Call();
                            break;
                    }
                }

                // The unmatched part goes back after each round, so later rounds and the division
                // start from bets that have been matched.
                betting.ReturnUncalledBet();
            }

            showdownCount += betting.IsDecided ? 0 : 1;
            Assert.All(betting.Stakes, stake => Assert.InRange(stake.TotalBet, 0, stake.Stack));
            // Cutting the strengths to ten steps, such as 0.37 to 3, makes equal hands frequent,
            // so that divided pots are tested too.
            long[] shares = betting.DividePot([.. strengths.Select(strength => new HandRank((int)(10 * strength)))]);
            Assert.Equal(betting.Pot, shares.Sum());
            Assert.All(shares, share => Assert.True(share >= 0));
        }

        // Without enough folds, raises and showdowns, the checks above would pass without having
        // tested much.
        Assert.True(foldCount > 500 && raiseCount > 500 && showdownCount > 200, $"{foldCount} folds, {raiseCount} raises, {showdownCount} showdowns");
    }
}

/*
 * Checks the rules of the practice server directly on its Match, Melds and BotStrategy types,
 * without a client or a connection. Most tests stack a deck with Deal, so that hands and draws are
 * known, and then play the turns one by one: take a card by drawing or eating, lay melds or add
 * cards in the last round, then discard. The match moves on to the next player by itself, so the
 * order of the calls decides who acts. The last test plays random matches with a fixed seed and
 * checks totals instead of single moves.
 */
using Korval.Practice;
using Korval.Practice.Phom;
using Match = Korval.Practice.Phom.Match;

namespace Korval.Tests.Phom;

/// <summary>The Phỏm rules of the practice server.</summary>
public sealed class PhomRulesTests
{
    private static Card[] Cards(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Card.Parse)];

    /// <summary>Creates a match with the given hands and draws. The rest of the deck follows in order.</summary>
    private static Match Deal(string hands, string draws = "")
    {
        // The match deals from the front of the deck, so the first hand needs ten cards and the
        // others nine; a missing card would shift all later hands and draws.
        Card[] stackedCards = [.. hands.Split('|').SelectMany(Cards), .. Cards(draws)];
        // Except removes the stacked cards from the ordered deck, so that no card exists twice.
        // The number of players is the number of separators plus one.
        return new([.. stackedCards, .. Enumerable.Range(0, 52).Select(code => new Card(code)).Except(stackedCards)], hands.Count(character => character == '|') + 1, 0);
    }

    [Theory]
    [InlineData("7♠ 7♣ 7♥", true)]
    [InlineData("7♠ 7♣ 7♥ 7♦", true)]
    [InlineData("A♠ 2♠ 3♠", true)]
    [InlineData("10♦ J♦ Q♦ K♦", true)]
    [InlineData("Q♠ K♠ A♠", false)] // the ace is low
    [InlineData("K♠ A♣ 2♣", false)]
    [InlineData("4♠ 5♠ 6♣", false)]
    [InlineData("7♠ 7♣", false)]
    public void Melds_are_recognised(string cards, bool expected) => Assert.Equal(expected, Melds.IsMeld(Cards(cards)));

    /// <summary>
    /// A null result means that the eaten cards cannot all be placed in melds, while an empty one
    /// means that no card is left over. In the first case, melding the sevens leaves 13 + 5 + 6 =
    /// 24 points, but melding the run leaves 13 + 7 + 7 = 27.
    /// </summary>
    [Theory]
    [InlineData("5♠ 6♠ 7♠ 7♣ 7♥ K♦", "", "K♦ 5♠ 6♠")] // the sevens are worth more than the run
    [InlineData("5♠ 6♠ 7♠ 8♠ 8♣ 8♥ 2♦", "", "2♦")] // without its last card, the run is still a meld
    [InlineData("7♠ 7♣ 7♦ 4♥ 5♥ 6♥", "7♥", "")]
    [InlineData("4♥ 5♥ 9♠ 9♣", "6♥ 9♥", "")]
    [InlineData("4♥ 5♥ 9♠ 9♣", "6♥ 7♥", null)] // each eaten card needs a meld of its own
    [InlineData("4♥ 9♠ 9♣", "6♥", null)]
    public void The_best_melds_leave_the_fewest_points_in_the_hand(string hand, string eaten, string? expectedUnmeldedCards) =>
        Assert.Equal(expectedUnmeldedCards == null ? null : Cards(expectedUnmeldedCards).Order(Comparer<Card>.Create((a, b) => a.Code - b.Code)), Melds.FindBestSplit(Cards(hand), Cards(eaten))?.UnmeldedCards.OrderBy(card => card.Code));

    [Fact]
    public void Cards_that_form_a_meld_with_a_taken_discard_cannot_be_discarded()
    {
        Match match = Deal("7♥ 2♠ 4♣ 6♦ 8♠ 10♣ Q♦ K♠ A♥ 9♦|7♠ 7♣ 3♦ 5♠ 9♥ J♣ K♦ A♣ 2♥");
        match.Discard(Card.Parse("7♥"));
        Assert.Equal(Card.Parse("7♥"), match.EdibleCard);
        match.Eat();
        // The eaten card moves away from the player who discarded it, so it no longer counts among
        // that player's discards.
        Assert.Empty(match.Hands[0].Discards);
        // Without the 7♠, the eaten 7♥ would have only the 7♣ beside it and no meld.
        Assert.False(match.CanDiscard(Card.Parse("7♠")));
        Assert.True(match.CanDiscard(Card.Parse("K♦")));
        match.Discard(Card.Parse("K♦"));
        Assert.Null(match.EdibleCard);
    }

    [Fact]
    public void Players_can_add_cards_to_the_melds_of_others_in_the_last_round()
    {
        Match match = Deal("4♥ 5♥ 6♥ 2♠ 8♣ 10♦ Q♠ K♣ A♦ J♦|9♠ 9♣ 9♥ 7♥ 8♥ 3♣ 5♠ J♠ K♦", "2♦ 4♠ 6♣ Q♦ 2♥ 7♦ 3♥");
        string[] discards = ["J♦", "K♦", "K♣", "J♠", "Q♠", "Q♦"];
        foreach (string discard in discards)
        {
            // The first player starts with ten cards and discards without drawing, so the first
            // pass through the loop must skip the draw.
            if (match.Step == TurnStep.TakeCard)
            {
                match.Draw();
            }

            match.Discard(Card.Parse(discard));
        }

        match.Draw(); // the last round of the first player
        Assert.Equal(TurnStep.LayMelds, match.Step);
        // The chosen cards must split into melds completely; otherwise the result is empty.
        Assert.Empty(match.FindMelds(Cards("4♥ 5♥ 8♣")));
        match.LayMelds(match.FindMelds(Cards("4♥ 5♥ 6♥")));
        Assert.Equal(TurnStep.Discard, match.Step);
        match.Discard(Card.Parse("10♦"));

        match.Draw();
        match.LayMelds(match.Hands[1].BestSplit.Melds);
        // The 8♥ has no owner yet, because the laid run ends at 6♥. Adding the 7♥ first makes room
        // for it, so the order of the next two calls matters.
        Assert.Equal((-1, 0), (match.FindMeldOwnerFor(Card.Parse("8♥")), match.FindMeldOwnerFor(Card.Parse("7♥"))));
        match.AddCardToMeld(Card.Parse("7♥"));
        match.AddCardToMeld(Card.Parse("8♥")); // fits after the 7♥
        Assert.Equal("4♥ 5♥ 6♥ 7♥ 8♥", string.Join(' ', match.Hands[0].Melds[0]));
        match.StopAddingCards();
        match.Discard(match.Hands[1].Cards[^1]);
        Assert.True(match.IsOver);
    }

    // The match has two players. The first player discards immediately, then the players draw and discard in turn until the last round.
    private static Match PlayToTheLastRound(string hands, string firstDiscard, string draws)
    {
        Match match = Deal(hands, draws);
        match.Discard(Card.Parse(firstDiscard));
        // After the first discard, five turns bring both players to three discards. Each turn
        // discards the card just drawn, so the hands stay as dealt. The sixth card then opens the
        // first player's last round, and a seventh is left for the opponent.
        foreach (Card drawnCard in Cards(draws).Take(5))
        {
            match.Draw();
            match.Discard(drawnCard);
        }

        match.Draw();
        return match;
    }

    [Fact]
    public void The_last_card_must_be_discarded_even_if_it_fits_another_players_meld()
    {
        // The second player draws the 2♦ last and then holds three nines, three jacks, three twos
        // and the 7♥. Nine melded cards and a tenth to discard make a full hand.
        Match match = PlayToTheLastRound("4♥ 5♥ 6♥ K♣ Q♠ 10♦ 8♣ A♦ 3♠ 6♣|9♠ 9♣ 9♥ J♠ J♣ J♥ 2♠ 2♣ 7♥", "K♣", "A♣ 3♦ 5♠ Q♦ K♥ 8♦ 2♦");
        match.LayMelds(match.Hands[0].BestSplit.Melds);
        match.Discard(Card.Parse("8♦"));
        match.Draw();
        match.LayMelds(match.FindMelds(Cards("9♠ 9♣ 9♥")));
        Assert.Equal(-1, match.FindMeldOwnerFor(Card.Parse("7♥"))); // the card fits a meld, but the player has to keep it for the discard
        match.LayMelds(match.Hands[1].BestSplit.Melds);
        match.Discard(Card.Parse("7♥"));
        Assert.Equal(1, match.FullHandPlayer);
    }

    [Fact]
    public void A_full_hand_is_possible_after_adding_a_card_to_a_laid_meld()
    {
        Match match = PlayToTheLastRound("4♥ 5♥ 6♥ 7♥ 9♠ 9♣ K♠ K♣ A♦ J♦|A♠ A♣ 5♦ 7♠ 8♣ 10♦ J♠ Q♣ 2♥", "J♦", "4♠ 3♠ 8♦ 6♣ Q♦ 9♥ K♦");
        // The last draw was the 9♥. The run and the nines take seven cards and the A♦ is
        // discarded, which leaves K♠ K♣ in the hand.
        match.LayMelds(match.FindMelds(Cards("4♥ 5♥ 6♥")));
        match.AddCardToMeld(Card.Parse("7♥"));
        match.LayMelds(match.FindMelds(Cards("9♠ 9♣ 9♥")));
        match.Discard(Card.Parse("A♦"));
        match.Eat(); // gives the first player another turn
        match.LayMelds(match.Hands[1].BestSplit.Melds);
        match.Discard(Card.Parse("Q♣"));
        // Draws the K♦, which completes the kings. With 4 + 3 + 3 cards in melds, the draw alone
        // ends the match, and no discard follows.
        match.Draw();
        Assert.Equal((0, true), (match.FullHandPlayer, match.IsOver));
    }

    [Fact]
    public void A_taken_discard_costs_Gold_and_is_replaced_by_another_discard()
    {
        Match match = Deal("7♥ A♠ 4♣ J♦ 2♥ 5♥ Q♠ 10♦ 3♦ 3♥|7♠ 7♣ 2♠ 5♣ 9♥ Q♦ K♥ 8♦ 10♣|K♠ K♣ 4♠ 6♦ 8♣ J♥ A♦ 2♦ 5♠|9♠ 9♣ A♥ 4♥ 6♣ 8♠ J♠ Q♥ 3♠",
            "9♦ 6♠ A♣ 2♣ J♣ 4♦ 5♦ Q♣ 10♠ 8♥ 6♥ K♦ 10♥ 7♦ 3♣");
        match.Discard(Card.Parse("7♥"));
        EatAndDiscard("Q♦"); // eaten from the player who would have laid melds first: no other discard moves, and now the next player lays melds first
        Assert.Equal("|Q♦||", GetDiscards());
        DrawAndDiscard("9♦");
        EatAndDiscard("Q♥");
        // The fourth player ate the 9♦ of the third. The Q♦ of the second player, who would have
        // laid melds first, moves over to fill the gap, so the third player now lays melds first.
        Assert.Equal("||Q♦|Q♥", GetDiscards());
        foreach (string drawnCard in "6♠ A♣ 2♣ J♣ 4♦ 5♦ Q♣ 10♠ 8♥ 6♥".Split(' '))
        {
            Assert.Equal(TurnStep.TakeCard, match.Step);
            DrawAndDiscard(drawnCard);
        }

        Assert.Equal(2, match.CurrentPlayer); // each player has three discards
        DrawAndDiscard("8♣");
        DrawAndDiscard("3♠");
        EatAndDiscard("5♥"); // in the last round
        // The first player ate the 3♠ of the fourth player, and the 8♣ of the third, who laid
        // melds first, has taken its place. That leaves the third player with three discards and
        // so with one more turn.
        Assert.Equal("6♠ 4♦ 8♥ 5♥|A♣ 5♦ 6♥|Q♦ 2♣ Q♣|Q♥ J♣ 10♠ 8♣", GetDiscards());
        DrawAndDiscard("10♣");
        Assert.Equal((2, false), (match.CurrentPlayer, match.IsOver)); // the player has laid melds already and gets another turn
        match.Draw();
        Assert.Equal(0, match.FindMeldOwnerFor(Card.Parse("3♣")));
        match.AddCardToMeld(Card.Parse("3♣"));
        match.Discard(Card.Parse("J♥"));
        Assert.True(match.IsOver);

        // The players have 18, 37, 40 and 40 points. Of the two players with 40 points, the player who laid melds first ranks higher. For
        // eaten cards, the first player has paid 1 bet to the second, the third 1 to the fourth, and the fourth 4 to the first.
        Assert.Equal([new(2, Grade.First, 6 - 1), new(1, Grade.Second, -1 + 1), new(3, Grade.Third, -2 + 1 - 4), new(0, Grade.Fourth, -3 - 1 + 4)], match.GetResults());

        // Lists the discards in player order, with nothing between the separators for a player who
        // has none: "|Q♦||" means that only the second player has one.
        string GetDiscards() => string.Join('|', match.Hands.Select(static hand => string.Join(' ', hand.Discards)));

        void DrawAndDiscard(string card)
        {
            match.Draw();
            LayAndDiscard(card);
        }

        void EatAndDiscard(string card)
        {
            match.Eat();
            LayAndDiscard(card);
        }

        void LayAndDiscard(string card)
        {
            // Melds are laid only in the last round, and only if the match asks for it, so the
            // same helpers serve all rounds.
            if (match.Step == TurnStep.LayMelds)
            {
                match.LayMelds(match.Hands[match.CurrentPlayer].BestSplit.Melds);
            }

            match.Discard(Card.Parse(card));
        }
    }

    [Fact]
    public void Each_further_discard_taken_from_a_player_costs_that_player_more()
    {
        Match match = Deal("7♥ 9♥ K♥ A♠ 3♣ 5♦ 8♠ 10♣ Q♦ 2♠|7♠ 7♣ 9♠ 9♣ K♠ K♣ A♥ 4♦ 6♥", "J♠ 4♣");
        // The opponent holds pairs of sevens, nines and kings, and each eaten card completes one.
        // After the third, nine cards are in melds and discarding the 6♥ ends the match, so there
        // is no further draw.
        foreach ((string eatenCard, string nextDiscard) in ((string, string)[])[("7♥", "A♥"), ("9♥", "4♦"), ("K♥", "6♥")])
        {
            match.Discard(Card.Parse(eatenCard));
            match.Eat();
            match.Discard(Card.Parse(nextDiscard));
            if (!match.IsOver)
            {
                match.Draw();
            }
        }

        Assert.Equal([new(1, Grade.FullHand, 5 + 1 + 2 + 3), new(0, Grade.None, -5 - 1 - 2 - 3)], match.GetResults());
    }

    /// <summary>
    /// In the second hand no rank occurs twice and cards of one suit are at least three ranks
    /// apart, so no pair could grow into a meld. In the third, the K♠ breaks the run of clubs and
    /// leaves three cards over.
    /// </summary>
    [Theory]
    [InlineData("4♦ 5♦ 6♦ 7♦ 9♠ 9♣ 9♥ J♣ Q♣ K♣|A♠ 2♣ 3♥ 5♠ 7♣ 8♥ 10♠ J♥ K♠", true)] // ten cards in melds
    [InlineData("A♠ 4♠ 7♠ 10♠ 2♣ 5♣ 8♣ 3♦ 6♦ 9♥|A♥ 2♥ 3♥ 5♠ 7♣ 8♥ 10♣ J♥ K♠", true)] // no two cards fit together
    [InlineData("4♦ 5♦ 6♦ 7♦ 9♠ 9♣ 9♥ J♣ Q♣ K♠|A♠ 2♣ 3♥ 5♠ 7♣ 8♥ 10♠ J♥ K♥", false)]
    public void A_full_hand_ends_the_match_immediately(string hands, bool isOver)
    {
        Match match = Deal(hands);
        Assert.Equal(isOver, match.IsOver);
        if (isOver)
        {
            Assert.Equal([new(0, Grade.FullHand, 5), new(1, Grade.None, -5)], match.GetResults());
        }
    }

    [Fact]
    public void No_cards_or_Gold_disappear_in_random_matches()
    {
        // The fixed seed makes the matches and the counts below repeatable.
        Random random = new(7);
        int fullHands = 0, eatenCards = 0, sentCards = 0, playersWithoutMelds = 0;
        for (int matchNumber = 0; matchNumber < 100; matchNumber++)
        {
            int playerCount = random.Next(2, 5);
            Match match = new(Card.CreateShuffledDeck(random), playerCount, random.Next(playerCount));
            for (int moves = 0; !match.IsOver; moves++)
            {
                // Stops a match that would otherwise loop forever and hang the test run.
                Assert.True(moves < 200, "The match does not end.");
                Hand hand = match.Hands[match.CurrentPlayer];
                switch (match.Step)
                {
                    case TurnStep.TakeCard when BotStrategy.WantsToEat(match):
                        match.Eat();
                        eatenCards++;
                        break;
                    case TurnStep.TakeCard:
                        match.Draw();
                        break;
                    case TurnStep.LayMelds when hand.BestSplit.Melds is { Count: > 0 } melds:
                        match.LayMelds(melds);
                        break;
                    case TurnStep.LayMelds:
                        // The step can remain LayMelds without melds in the hand, when a card fits
                        // a meld on the table. First throws if there is no such card, which would
                        // also fail the test.
                        match.AddCardToMeld(hand.Cards.First(card => match.FindMeldOwnerFor(card) >= 0));
                        sentCards++;
                        break;
                    default:
                        match.Discard(BotStrategy.SelectDiscard(match));
                        break;
                }
            }

            IReadOnlyList<PlayerResult> results = match.GetResults();
            Card[] allCards = [.. match.Hands.SelectMany(hand => hand.Cards.Concat(hand.VisibleCards))];
            Assert.Equal(allCards.Length, allCards.Distinct().Count());
            Assert.All(match.Hands.SelectMany(hand => hand.Melds), meld => Assert.True(Melds.IsMeld(meld)));
            // Gold only moves between players, so the wins and losses must cancel out.
            Assert.Equal(0, results.Sum(result => result.NetWinInBets));
            Assert.Equal(playerCount, results.Select(result => result.Player).Distinct().Count());
            fullHands += match.FullHandPlayer >= 0 ? 1 : 0;
            playersWithoutMelds += results.Count(result => result.Grade == Grade.NoMeld);
        }

        // The ranges show that the random play really reached these rules; without them, the
        // checks above could pass without a single eaten or added card.
        Assert.InRange(fullHands, 1, 25); // rare, but possible
        Assert.InRange(eatenCards, 80, 250);
        Assert.InRange(sentCards, 25, 120);
        Assert.InRange(playersWithoutMelds, 15, 90);
    }
}

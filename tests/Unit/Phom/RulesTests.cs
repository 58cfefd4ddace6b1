/*
 * Checks the card rules on fixed positions and on whole matches, in which the test plays every
 * seat. Melds is tested directly with cards written as text. For a match, Deal puts the wanted
 * hands and draws at the front of the deck, and the test then makes each turn in order: take a
 * card by Draw or Eat, in the last round lay melds and send cards, then Discard. The Match keeps
 * the state, so each call depends on those before it, and a card not held or a wrong step would
 * spoil all that follows. The last test lets the bot strategy choose the moves instead.
 */
using Korval.Practice;
using Korval.Practice.Phom;
using Match = Korval.Practice.Phom.Match;

namespace Korval.Tests.Phom;

/// <summary>The rules as the practice server knows them: cards in, verdict out.</summary>
public sealed class RulesTests
{
    /// <summary>
    /// Removing empty entries turns an empty text into no cards, which Deal relies on when no draws
    /// are given.
    /// </summary>
    private static Card[] Cards(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Card.Parse)];

    /// <summary>A match in which these hands are dealt and these cards drawn; the rest of the deck follows.</summary>
    private static Match Deal(string hands, string draws = "")
    {
        // The order is the deal: first the hands, player by player, then the draws in the order
        // they are taken. The first hand needs ten cards and the others nine, or the later cards
        // would slip into the wrong hand. No card may be named twice, because Except removes the
        // chosen cards only from the rest of the deck.
        Card[] chosen = [.. hands.Split('|').SelectMany(Cards), .. Cards(draws)];
        return new([.. chosen, .. Enumerable.Range(0, 52).Select(code => new Card(code)).Except(chosen)], hands.Count(letter => letter == '|') + 1, 0);
    }

    /// <summary>
    /// A meld is three or four cards of one rank, or at least three neighbours in one suit. Each
    /// false row breaks one of these conditions.
    /// </summary>
    [Theory]
    [InlineData("7♠ 7♣ 7♥", true)]
    [InlineData("7♠ 7♣ 7♥ 7♦", true)]
    [InlineData("A♠ 2♠ 3♠", true)]
    [InlineData("10♦ J♦ Q♦ K♦", true)]
    [InlineData("Q♠ K♠ A♠", false)] // the ace is low
    [InlineData("K♠ A♣ 2♣", false)]
    [InlineData("4♠ 5♠ 6♣", false)]
    [InlineData("7♠ 7♣", false)]
    public void What_is_a_meld(string cards, bool expected) => Assert.Equal(expected, Melds.IsMeld(Cards(cards)));

    /// <summary>
    /// A null rest means that no split can serve the eaten cards. In the first row three sevens
    /// leave 13 + 5 + 6 = 24 points, while the run would leave 13 + 7 + 7 = 27. In the fifth row 6♥
    /// and 7♥ both fit only the one run from 4♥, so one of them has no meld of its own. Both sides
    /// are sorted by code, so the order of the cards left over does not matter.
    /// </summary>
    [Theory]
    [InlineData("5♠ 6♠ 7♠ 7♣ 7♥ K♦", "", "K♦ 5♠ 6♠")] // the sevens are worth more than the run
    [InlineData("5♠ 6♠ 7♠ 8♠ 8♣ 8♥ 2♦", "", "2♦")] // the run lets its end go
    [InlineData("7♠ 7♣ 7♦ 4♥ 5♥ 6♥", "7♥", "")]
    [InlineData("4♥ 5♥ 9♠ 9♣", "6♥ 9♥", "")]
    [InlineData("4♥ 5♥ 9♠ 9♣", "6♥ 7♥", null)] // each eaten card needs a meld of its own
    [InlineData("4♥ 9♠ 9♣", "6♥", null)]
    public void The_best_split_leaves_the_fewest_points_and_serves_the_eaten_cards(string hand, string eaten, string? rest) =>
        Assert.Equal(rest == null ? null : Cards(rest).Order(Comparer<Card>.Create((a, b) => a.Code - b.Code)), Melds.FindBestSplit(Cards(hand), Cards(eaten))?.UnmeldedCards.OrderBy(card => card.Code));

    [Fact]
    public void An_eaten_card_is_kept_in_its_meld_and_leaves_the_pile()
    {
        Match match = Deal("7♥ 2♠ 4♣ 6♦ 8♠ 10♣ Q♦ K♠ A♥ 9♦|7♠ 7♣ 3♦ 5♠ 9♥ J♣ K♦ A♣ 2♥");
        match.Discard(Card.Parse("7♥"));
        Assert.Equal(Card.Parse("7♥"), match.EdibleCard);
        match.Eat();
        Assert.Empty(match.Hands[0].Discards);
        // Without the 7♠ only 7♣ and the eaten 7♥ would remain, which is no meld.
        Assert.False(match.CanDiscard(Card.Parse("7♠")));
        Assert.True(match.CanDiscard(Card.Parse("K♦")));
        match.Discard(Card.Parse("K♦"));
        // The first player has one king and no J♦ beside his Q♦, so the K♦ is of no use to him and
        // is not offered.
        Assert.Null(match.EdibleCard);
    }

    [Fact]
    public void In_the_last_round_melds_are_laid_down_and_cards_sent()
    {
        Match match = Deal("4♥ 5♥ 6♥ 2♠ 8♣ 10♦ Q♠ K♣ A♦ J♦|9♠ 9♣ 9♥ 7♥ 8♥ 3♣ 5♠ J♠ K♦", "2♦ 4♠ 6♣ Q♦ 2♥ 7♦ 3♥");
        string[] discards = ["J♦", "K♦", "K♣", "J♠", "Q♠", "Q♦"];
        foreach (string discard in discards)
        {
            // The starting player holds ten cards and discards without taking one, so the first
            // pass must not draw.
            if (match.Step == TurnStep.TakeCard)
            {
                match.Draw();
            }

            match.Discard(Card.Parse(discard));
        }

        match.Draw(); // the first player's last round
        Assert.Equal(TurnStep.LayMelds, match.Step);
        // The 8♣ belongs to no meld, and the answer is empty unless all the given cards can be
        // laid.
        Assert.Empty(match.FindMelds(Cards("4♥ 5♥ 8♣")));
        match.Lay(match.FindMelds(Cards("4♥ 5♥ 6♥")));
        // Nobody else has laid anything yet and no other card fits, so the step moves on by
        // itself.
        Assert.Equal(TurnStep.Discard, match.Step);
        match.Discard(Card.Parse("10♦"));

        match.Draw();
        // The best split takes the three nines, which leaves 7 + 8 = 15 points in hearts. The run
        // 7♥ 8♥ 9♥ would leave two nines, or 18.
        match.Lay(match.Hands[1].BestSplit.Melds);
        Assert.Equal((-1, 0), (match.FindRecipient(Card.Parse("8♥")), match.FindRecipient(Card.Parse("7♥"))));
        match.Send(Card.Parse("7♥"));
        match.Send(Card.Parse("8♥")); // the seven has made room for it
        Assert.Equal("4♥ 5♥ 6♥ 7♥ 8♥", string.Join(' ', match.Hands[0].Melds[0]));
        // The 3♥ just drawn would still fit below the 4♥, so sending has to be ended explicitly
        // before a card can be discarded.
        match.StopSending();
        match.Discard(match.Hands[1].Cards[^1]);
        Assert.True(match.IsOver);
    }

    // Both matches are for two. The first player discards at once, then each draws a card and throws it away, until the last round.
    private static Match PlayToTheLastRound(string hands, string first, string draws)
    {
        Match match = Deal(hands, draws);
        match.Discard(Card.Parse(first));
        // With the opening discard these five turns make three discards for each player, so the
        // draw after the loop begins the last round. The drawn cards can be named in advance
        // because Deal puts them directly behind the hands.
        foreach (Card drawn in Cards(draws).Take(5))
        {
            match.Draw();
            match.Discard(drawn);
        }

        match.Draw();
        return match;
    }

    [Fact]
    public void The_last_card_outside_of_melds_cannot_be_sent_for_one_is_discarded()
    {
        Match match = PlayToTheLastRound("4♥ 5♥ 6♥ K♣ Q♠ 10♦ 8♣ A♦ 3♠ 6♣|9♠ 9♣ 9♥ J♠ J♣ J♥ 2♠ 2♣ 7♥", "K♣", "A♣ 3♦ 5♠ Q♦ K♥ 8♦ 2♦");
        match.Lay(match.Hands[0].BestSplit.Melds);
        match.Discard(Card.Parse("8♦"));
        // This draws the 2♦. Nines, jacks and twos now take nine of the ten cards, and only the 7♥
        // is left over, even while just the nines are on the table.
        match.Draw();
        match.Lay(match.FindMelds(Cards("9♠ 9♣ 9♥")));
        Assert.Equal(-1, match.FindRecipient(Card.Parse("7♥"))); // though it fits
        match.Lay(match.Hands[1].BestSplit.Melds);
        match.Discard(Card.Parse("7♥"));
        Assert.Equal(1, match.FullHandPlayer);
    }

    [Fact]
    public void Who_has_sent_a_card_and_draws_the_one_that_completes_all_the_others_has_a_full_hand()
    {
        Match match = PlayToTheLastRound("4♥ 5♥ 6♥ 7♥ 9♠ 9♣ K♠ K♣ A♦ J♦|A♠ A♣ 5♦ 7♠ 8♣ 10♦ J♠ Q♣ 2♥", "J♦", "4♠ 3♠ 8♦ 6♣ Q♦ 9♥ K♦");
        // The 7♥ is held back from the run on purpose, so that it can be sent to the player's own
        // meld.
        match.Lay(match.FindMelds(Cards("4♥ 5♥ 6♥")));
        match.Send(Card.Parse("7♥"));
        match.Lay(match.FindMelds(Cards("9♠ 9♣ 9♥")));
        match.Discard(Card.Parse("A♦"));
        // The A♦ leaves the first player's pile, which falls from four cards to three, and the
        // match goes on until four lie there again.
        match.Eat(); // so he has another turn
        match.Lay(match.Hands[1].BestSplit.Melds);
        match.Discard(Card.Parse("Q♣"));
        // The K♦ joins the two kings left in the hand, and the match ends without another discard.
        match.Draw();
        Assert.Equal((0, true), (match.FullHandPlayer, match.IsOver));
    }

    [Fact]
    public void An_eaten_card_is_paid_for_and_the_first_to_lay_down_fills_its_gap()
    {
        Match match = Deal("7♥ A♠ 4♣ J♦ 2♥ 5♥ Q♠ 10♦ 3♦ 3♥|7♠ 7♣ 2♠ 5♣ 9♥ Q♦ K♥ 8♦ 10♣|K♠ K♣ 4♠ 6♦ 8♣ J♥ A♦ 2♦ 5♠|9♠ 9♣ A♥ 4♥ 6♣ 8♠ J♠ Q♥ 3♠",
            "9♦ 6♠ A♣ 2♣ J♣ 4♦ 5♦ Q♣ 10♠ 8♥ 6♥ K♦ 10♥ 7♦ 3♣");
        match.Discard(Card.Parse("7♥"));
        EatAndDiscard("Q♦"); // from the first himself: nothing moves, and now the second one is the first
        Assert.Equal("|Q♦||", Piles());
        DrawAndDiscard("9♦");
        EatAndDiscard("Q♥");
        // Player 2 lost his 9♦ to the eater, and the Q♦ of player 1, who is now the first, has
        // moved into the gap.
        Assert.Equal("||Q♦|Q♥", Piles());
        foreach (string drawn in "6♠ A♣ 2♣ J♣ 4♦ 5♦ Q♣ 10♠ 8♥ 6♥".Split(' '))
        {
            Assert.Equal(TurnStep.TakeCard, match.Step);
            DrawAndDiscard(drawn);
        }

        Assert.Equal(2, match.CurrentPlayer); // three cards lie before each
        DrawAndDiscard("8♣");
        DrawAndDiscard("3♠");
        // He eats the 3♠ of player 3. The 8♣ of player 2, who laid down first, fills that gap and
        // leaves player 2 with three cards.
        EatAndDiscard("5♥"); // in the last round
        Assert.Equal("6♠ 4♦ 8♥ 5♥|A♣ 5♦ 6♥|Q♦ 2♣ Q♣|Q♥ J♣ 10♠ 8♣", Piles());
        DrawAndDiscard("10♣");
        Assert.Equal((2, false), (match.CurrentPlayer, match.IsOver)); // he has laid down, and has another turn
        match.Draw();
        Assert.Equal(0, match.FindRecipient(Card.Parse("3♣")));
        match.Send(Card.Parse("3♣"));
        // Player 2 keeps 4♠ 6♦ A♦ 2♦ 5♠, which is 4 + 6 + 1 + 2 + 5 = 18 points.
        match.Discard(Card.Parse("J♥"));
        Assert.True(match.IsOver);

        // 18, 37, 40 and 40 points, and of these two the one who laid down first. The first player paid the second 1, the third
        // the fourth 1, and the fourth the first 4.
        Assert.Equal([new(2, Grade.First, 6 - 1), new(1, Grade.Second, -1 + 1), new(3, Grade.Third, -2 + 1 - 4), new(0, Grade.Fourth, -3 - 1 + 4)], match.GetResults());

        // Piles stand in player order, and an empty pile gives an empty piece between the bars.
        string Piles() => string.Join('|', match.Hands.Select(static hand => string.Join(' ', hand.Discards)));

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

        // Melds are laid only if the match asks for them, so the same helpers serve the early
        // turns and the last round.
        void LayAndDiscard(string card)
        {
            if (match.Step == TurnStep.LayMelds)
            {
                match.Lay(match.Hands[match.CurrentPlayer].BestSplit.Melds);
            }

            match.Discard(Card.Parse(card));
        }
    }

    [Fact]
    public void Each_further_card_from_one_player_costs_him_more()
    {
        Match match = Deal("7♥ 9♥ K♥ A♠ 3♣ 5♦ 8♠ 10♣ Q♦ 2♠|7♠ 7♣ 9♠ 9♣ K♠ K♣ A♥ 4♦ 6♥", "J♠ 4♣");
        foreach ((string given, string thrown) in ((string, string)[])[("7♥", "A♥"), ("9♥", "4♦"), ("K♥", "6♥")])
        {
            match.Discard(Card.Parse(given));
            match.Eat();
            match.Discard(Card.Parse(thrown));
            // The third round leaves nine cards in three melds and ends the match, after which
            // nothing may be drawn.
            if (!match.IsOver)
            {
                match.Draw();
            }
        }

        Assert.Equal([new(1, Grade.FullHand, 5 + 1 + 2 + 3), new(0, Grade.None, -5 - 1 - 2 - 3)], match.GetResults());
    }

    /// <summary>
    /// In the second row no two cards share a rank, and cards of one suit lie at least three ranks
    /// apart.
    /// </summary>
    [Theory]
    [InlineData("4♦ 5♦ 6♦ 7♦ 9♠ 9♣ 9♥ J♣ Q♣ K♣|A♠ 2♣ 3♥ 5♠ 7♣ 8♥ 10♠ J♥ K♠", true)] // ten in melds
    [InlineData("A♠ 4♠ 7♠ 10♠ 2♣ 5♣ 8♣ 3♦ 6♦ 9♥|A♥ 2♥ 3♥ 5♠ 7♣ 8♥ 10♣ J♥ K♠", true)] // nothing near anything
    [InlineData("4♦ 5♦ 6♦ 7♦ 9♠ 9♣ 9♥ J♣ Q♣ K♠|A♠ 2♣ 3♥ 5♠ 7♣ 8♥ 10♠ J♥ K♥", false)]
    public void A_full_hand_ends_the_match_at_once(string hands, bool over)
    {
        Match match = Deal(hands);
        Assert.Equal(over, match.IsOver);
        if (over)
        {
            Assert.Equal([new(0, Grade.FullHand, 5), new(1, Grade.None, -5)], match.GetResults());
        }
    }

    [Fact]
    public void A_hundred_matches_end_and_lose_neither_card_nor_coin()
    {
        // The fixed seed makes the matches, and so the totals at the end, repeatable.
        Random random = new(7);
        int full = 0, eaten = 0, sent = 0, emptyHanded = 0;
        for (int round = 0; round < 100; round++)
        {
            int count = random.Next(2, 5);
            Match match = new(Card.CreateShuffledDeck(random), count, random.Next(count));
            for (int steps = 0; !match.IsOver; steps++)
            {
                // A match that never ended would otherwise hang the test run.
                Assert.True(steps < 200, "The match does not end.");
                Hand hand = match.Hands[match.CurrentPlayer];
                switch (match.Step)
                {
                    case TurnStep.TakeCard when BotStrategy.WantsToEat(match):
                        match.Eat();
                        eaten++;
                        break;
                    case TurnStep.TakeCard:
                        match.Draw();
                        break;
                    // Melds go first. If none is left and the step is still LayMelds, some card
                    // must fit a meld on the table, and First throws if none does.
                    case TurnStep.LayMelds when hand.BestSplit.Melds is { Count: > 0 } melds:
                        match.Lay(melds);
                        break;
                    case TurnStep.LayMelds:
                        match.Send(hand.Cards.First(card => match.FindRecipient(card) >= 0));
                        sent++;
                        break;
                    default:
                        match.Discard(BotStrategy.SelectDiscard(match));
                        break;
                }
            }

            IReadOnlyList<PlayerResult> result = match.GetResults();
            Card[] all = [.. match.Hands.SelectMany(hand => hand.Cards.Concat(hand.VisibleCards))];
            // A card held in two places would make the distinct count smaller than the length.
            Assert.Equal(all.Length, all.Distinct().Count());
            Assert.All(match.Hands.SelectMany(hand => hand.Melds), meld => Assert.True(Melds.IsMeld(meld)));
            Assert.Equal(0, result.Sum(place => place.NetWinInBets));
            Assert.Equal(count, result.Select(place => place.Player).Distinct().Count());
            full += match.FullHandPlayer >= 0 ? 1 : 0;
            emptyHanded += result.Count(place => place.Grade == Grade.NoMeld);
        }

        Assert.InRange(full, 1, 25); // rare, but seen in an evening
        // The totals cover all hundred matches. They would leave these ranges if eating or sending
        // stopped working or became the rule.
        Assert.InRange(eaten, 80, 250);
        Assert.InRange(sent, 25, 120);
        Assert.InRange(emptyHanded, 15, 90);
    }
}

/*
 * Checks the choices of BotStrategy, first in small arranged positions and then over many random
 * matches. In each case a Match holds the hands and the rules, SelectCombo proposes a combo or
 * null for a pass, and the test carries the move out with Play or Pass. The random matches also
 * test the rules themselves, since cards and Gold must add up at the end. Fixed seeds make the
 * deals repeatable, so the expected ranges apply to the same matches on each run.
 */
using Korval.Practice;
using Korval.Practice.TienLen;
using Match = Korval.Practice.TienLen.Match;

namespace Korval.Tests.Practice;

public sealed class TienLenBotTests
{
    private static Card[] ParseCards(string text) => [.. text.Split(' ').Select(Card.Parse)];

    [Theory]
    [InlineData("4♠", "5♣ 9♠ 9♥ K♠ A♣ 2♠", "5♣")] // the lowest card that wins, without breaking up the pair
    [InlineData("8♠", "5♣ 9♠ 9♥ J♠ J♦ 2♠", "")] // saves the two
    [InlineData("2♥", "3♠ 7♠ 7♣ 7♦ 7♥ K♠ A♣", "7♠ 7♣ 7♦ 7♥")]
    [InlineData("A♥", "3♠ 7♠ 7♣ 7♦ 7♥ K♠ J♣", "")] // saves the bomb
    [InlineData("10♠ 10♣", "J♠ J♥", "J♠ J♥")]
    [InlineData("4♠ 5♠ 6♠", "5♥ 6♥ 7♥ 9♠ 9♣ K♦ 2♣", "5♥ 6♥ 7♥")]
    public void The_bot_beats_a_combo_only_with_cards_that_it_can_spare(string table, string hand, string expectedCombo)
    {
        // The seven extra cards keep player 0 from finishing or getting down to one card with the
        // first combo, which would change what the bot should do. With lastWinner 0, that player
        // opens and may lead any combo.
        Match match = new([[.. ParseCards(table), .. ParseCards("3♣ 3♦ 4♣ 4♦ 6♣ 6♦ 8♣")], ParseCards(hand)], lastWinner: 0);
        BotStrategy bot = new(match.Hands[1].Cards);
        match.Play(0, ParseCards(table));
        // A null combo means that the bot passes, and the rows write this as an empty string.
        Assert.Equal(expectedCombo, bot.SelectCombo(match)?.ToString() ?? "");
    }

    [Fact]
    public void The_bot_does_not_let_a_player_with_one_card_left_win_the_trick()
    {
        // After the pair of sevens player 0 holds only 8♣. The queens are the bot's only pair, so
        // its choice is to spend them or to pass, and a pass would let player 0 lead the 8♣ and
        // win.
        Match match = new([ParseCards("7♣ 7♦ 8♣"), ParseCards("4♥ 6♣ 8♥ 9♥ 10♠ J♦ Q♣ Q♦ K♥ A♣ 2♣")], lastWinner: 0);
        BotStrategy bot = new(match.Hands[1].Cards);
        match.Play(0, ParseCards("7♣ 7♦"));
        Assert.Equal("Q♣ Q♦", bot.SelectCombo(match)?.ToString());
    }

    [Theory]
    [InlineData("3♠ 4♠ 5♠ 9♣ K♥ 2♥", "8♠ 8♣ 8♦", "3♠ 4♠ 5♠")]
    [InlineData("3♠ 9♣ K♥", "8♠", "K♥")] // the opponent has only one card left
    [InlineData("3♠ 3♥ 9♣ K♥", "8♠", "3♠ 3♥")]
    [InlineData("3♠ 3♥ 2♥", "8♠ 8♣ 9♦", "2♥")] // nobody can beat the two, and the pair then empties the hand
    [InlineData("3♠ Q♠ Q♥ K♠ K♥ A♠ A♥", "8♠ 8♣ 9♦", "Q♠ Q♥ K♠ K♥ A♠ A♥")] // no other three pairs are higher
    public void The_bot_opens_a_trick_with_the_combo_that_helps_it_finish(string hand, string otherHand, string expectedCombo)
    {
        // Naming a last winner lifts the duty to open with the lowest card. Otherwise K♥ could not
        // be led from a hand that also holds 3♠.
        Match match = new([ParseCards(hand), ParseCards(otherHand)], lastWinner: 0);
        Assert.Equal(expectedCombo, new BotStrategy(match.Hands[0].Cards).SelectCombo(match)!.ToString());
    }

    [Fact]
    public void Matches_between_bots_end_with_no_cards_or_Gold_missing()
    {
        Random random = new(7);
        int comboCount = 0, beatenTwos = 0, whiteWins = 0;
        for (int round = 0; round < 3000; round++)
        {
            int count = random.Next(2, 5);
            Card[] deck = Card.CreateShuffledDeck(random);
            // Each player gets the next 13 cards of the deck, so four players use up all 52. Every
            // third match has no last winner, which also covers the rules for a first match.
            Match match = new(Enumerable.Range(0, count).Select(player => deck.Skip(13 * player).Take(13)), round % 3 == 0 ? null : random.Next(count));
            BotStrategy[] bots = [.. match.Hands.Select(hand => new BotStrategy(hand.Cards))];
            List<Card> playedCards = [];
            int steps = 0;
            // A white win sets Winner during the deal, so such a match skips this loop.
            while (match.Winner < 0)
            {
                Assert.True(++steps < 400, "The match does not end.");
                int currentPlayer = match.CurrentPlayer;
                if (bots[currentPlayer].SelectCombo(match) is { } combo)
                {
                    Assert.Null(match.GetPlayError(currentPlayer, combo.Cards));
                    // This must be counted before Play, which replaces the top combo that the bomb
                    // has beaten.
                    beatenTwos += match.TopCombo is { HasOnlyTwos: true } && combo.IsBomb ? 1 : 0;
                    match.Play(currentPlayer, combo.Cards);
                    playedCards.AddRange(combo.Cards);
                    comboCount++;
                }
                else
                {
                    Assert.True(match.CanPass(currentPlayer));
                    match.Pass(currentPlayer);
                }
            }

            whiteWins += match.WhiteWinner >= 0 ? 1 : 0;
            // Sorting both sides by code compares them as sets of cards, so a card that was lost,
            // doubled or swapped for another shows up whatever the order of play.
            Assert.Equal(deck.Take(13 * count).OrderBy(card => card.Code), playedCards.Concat(match.Hands.SelectMany(hand => hand.Cards)).OrderBy(card => card.Code));
            Assert.Equal(0, match.GetNetWinsInTenthsOfBet().Sum());
            Assert.True(match.GetNetWinsInTenthsOfBet()[match.Winner] > 0 || beatenTwos > 0);
        }

        Assert.InRange(whiteWins, 1, 300);
        Assert.InRange(beatenTwos, 20, 1500);
        // The integer division drops the fraction, so the test accepts from 30,000 to 122,999
        // combos in total, white wins with no combo included.
        Assert.InRange(comboCount / 3000, 10, 40);
    }

    [Fact]
    public void The_bot_beats_players_who_always_play_their_lowest_card()
    {
        Random random = new(3);
        int wins = 0, netWinInTenths = 0;
        for (int round = 0; round < 400; round++)
        {
            Card[] deck = Card.CreateShuffledDeck(random);
            Match match = new(Enumerable.Range(0, 4).Select(player => deck.Skip(13 * player).Take(13)));
            // The bot changes seats each round and so plays 100 matches in each of the four, which
            // evens out any advantage of position.
            int botIndex = round % 4;
            BotStrategy bot = new(match.Hands[botIndex].Cards);
            while (match.Winner < 0)
            {
                int currentPlayer = match.CurrentPlayer;
                // The opponents take the legal combo with the weakest top card. If none is legal,
                // MinBy returns null and they pass.
                Combo? combo = currentPlayer == botIndex
                    ? bot.SelectCombo(match)
                    : ComboFinder.FindAll(match.Hands[currentPlayer].Cards).Where(move => match.GetPlayError(currentPlayer, move.Cards) == null).MinBy(move => move.TopCard.Strength);
                if (combo != null)
                {
                    match.Play(currentPlayer, combo.Cards);
                }
                else
                {
                    match.Pass(currentPlayer);
                }
            }

            wins += match.Winner == botIndex ? 1 : 0;
            netWinInTenths += match.GetNetWinsInTenthsOfBet()[botIndex];
        }

        // Four equal players would win about 100 matches each, so more than 160 is a clear lead.
        // More than 800 tenths means an average gain above a fifth of the bet per match.
        Assert.True(wins > 160 && netWinInTenths > 800, $"Won {wins} of 400 and {netWinInTenths} tenths of the bet.");
    }
}

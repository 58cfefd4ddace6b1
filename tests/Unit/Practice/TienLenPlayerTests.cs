/*
 * Plays Tien Len with BotStrategy and checks what it answers, what it leads and how well it does
 * over many matches. A test builds a Match from written or shuffled hands, asks SelectCombo for a
 * move and passes when it gets null. The long runs check each proposed move with GetPlayError or
 * CanPass before making it, or measure the strategy against a simple opponent. Shuffles come from
 * seeded generators, so a failing round can be repeated.
 */
using Korval.Practice;
using Korval.Practice.TienLen;
using Match = Korval.Practice.TienLen.Match;

namespace Korval.Tests.Practice;

public sealed class TienLenPlayerTests
{
    /// <summary>
    /// Cards are separated by exactly one space. An empty text would still give one empty entry to
    /// Card.Parse, so the empty answers are compared as text and not parsed.
    /// </summary>
    private static Card[] Cards(string text) => [.. text.Split(' ').Select(Card.Parse)];

    [Theory]
    [InlineData("4♠", "5♣ 9♠ 9♥ K♠ A♣ 2♠", "5♣")] // the lowest that wins, without breaking the pair
    [InlineData("8♠", "5♣ 9♠ 9♥ J♠ J♦ 2♠", "")] // the two is kept
    [InlineData("2♥", "3♠ 7♠ 7♣ 7♦ 7♥ K♠ A♣", "7♠ 7♣ 7♦ 7♥")]
    [InlineData("A♥", "3♠ 7♠ 7♣ 7♦ 7♥ K♠ J♣", "")] // a bomb is no answer to an ace
    [InlineData("10♠ 10♣", "J♠ J♥", "J♠ J♥")]
    [InlineData("4♠ 5♠ 6♠", "5♥ 6♥ 7♥ 9♠ 9♣ K♦ 2♣", "5♥ 6♥ 7♥")]
    public void It_answers_as_people_do(string table, string hand, string answer)
    {
        // Player 0 owns the cards on the table plus seven others. After leading 10♠ 10♣, for
        // example, seven cards remain, so the match goes on and the answer is not forced by a
        // nearly empty hand.
        Match match = new([[.. Cards(table), .. Cards("3♣ 3♦ 4♣ 4♦ 6♣ 6♦ 8♣")], Cards(hand)], winner: 0);
        BotStrategy player = new(match.Hands[1].Cards);
        match.Play(0, Cards(table));
        Assert.Equal(answer, player.SelectCombo(match)?.ToString() ?? "");
    }

    [Theory]
    [InlineData("3♠ 4♠ 5♠ 9♣ K♥ 2♥", "8♠ 8♣ 8♦", "3♠ 4♠ 5♠")]
    [InlineData("3♠ 9♣ K♥", "8♠", "K♥")] // the other has one card left
    [InlineData("3♠ 3♥ 9♣ K♥", "8♠", "3♠ 3♥")]
    [InlineData("3♠ 3♥ 2♥", "8♠ 8♣ 9♦", "2♥")] // nobody comes between that and the last two
    public void It_opens_with_what_it_wants_to_lose(string hand, string other, string opening)
    {
        // The other hand matters through its size. Against a single 8♠ the strategy leads K♥, its
        // highest single, or a pair, which one card cannot beat.
        Match match = new([Cards(hand), Cards(other)], winner: 0);
        Assert.Equal(opening, new BotStrategy(match.Hands[0].Cards).SelectCombo(match)!.ToString());
    }

    [Fact]
    public void Thousands_of_matches_end_and_lose_neither_card_nor_coin()
    {
        Random random = new(7);
        int plays = 0, chops = 0, whites = 0;
        for (int round = 0; round < 3000; round++)
        {
            // The upper limit is exclusive, so matches have two, three or four players.
            int count = random.Next(2, 5);
            Card[] deck = Card.CreateShuffledDeck(random);
            Match match = new(Enumerable.Range(0, count).Select(player => deck.Skip(13 * player).Take(13)), round % 3 == 0 ? null : random.Next(count));
            BotStrategy[] players = [.. match.Hands.Select(hand => new BotStrategy(hand.Cards))];
            List<Card> table = [];
            int steps = 0;
            while (match.Winner < 0)
            {
                Assert.True(++steps < 400, "The match does not end.");
                int turn = match.CurrentPlayer;
                if (players[turn].SelectCombo(match) is { } combo)
                {
                    // The strategy must propose only legal moves. Checking before Play makes an
                    // illegal one fail here, with the position still unchanged.
                    Assert.Null(match.GetPlayError(turn, combo.Cards));
                    // TopCombo still shows the combo to be beaten at this point. After Play it
                    // would be the bomb itself.
                    chops += match.TopCombo is { HasOnlyTwos: true } && combo.IsBomb ? 1 : 0;
                    match.Play(turn, combo.Cards);
                    table.AddRange(combo.Cards);
                    plays++;
                }
                else
                {
                    // A leader may not pass, so this also fails if the strategy finds nothing to
                    // open a trick with.
                    Assert.True(match.CanPass(turn));
                    match.Pass(turn);
                }
            }

            whites += match.WhiteWinner >= 0 ? 1 : 0;
            // With fewer than four players part of the deck stays undealt, so only the first 13
            // cards per player are compared, for example 26 for two. Each must be either played or
            // still in a hand.
            Assert.Equal(deck.Take(13 * count).OrderBy(card => card.Code), table.Concat(match.Hands.SelectMany(hand => hand.Cards)).OrderBy(card => card.Code));
            // What the winners gain must be exactly what the losers pay, so the results add up to
            // zero.
            Assert.Equal(0, match.GetNetWinsInTenths().Sum());
            Assert.True(match.GetNetWinsInTenths()[match.Winner] > 0 || chops > 0);
        }

        Assert.InRange(whites, 1, 300);
        Assert.InRange(chops, 20, 1500);
        Assert.InRange(plays / 3000, 10, 40);
    }

    [Fact]
    public void It_beats_those_who_always_play_their_lowest_card_that_fits()
    {
        Random random = new(3);
        int won = 0, tenths = 0;
        for (int round = 0; round < 400; round++)
        {
            Card[] deck = Card.CreateShuffledDeck(random);
            Match match = new(Enumerable.Range(0, 4).Select(player => deck.Skip(13 * player).Take(13)));
            // Rotating the seat gives the strategy each of the four places 100 times.
            int me = round % 4;
            BotStrategy player = new(match.Hands[me].Cards);
            while (match.Winner < 0)
            {
                int turn = match.CurrentPlayer;
                // The opponents ignore what a move breaks up and take the legal one whose top card
                // is weakest. MinBy gives null for an empty sequence, which becomes a pass.
                Combo? combo = turn == me
                    ? player.SelectCombo(match)
                    : ComboFinder.FindAll(match.Hands[turn].Cards).Where(move => match.GetPlayError(turn, move.Cards) == null).MinBy(move => move.TopCard.Strength);
                if (combo != null)
                {
                    match.Play(turn, combo.Cards);
                }
                else
                {
                    match.Pass(turn);
                }
            }

            won += match.Winner == me ? 1 : 0;
            tenths += match.GetNetWinsInTenths()[me];
        }

        // An equal share would be 100 wins out of 400. The limit of 160 leaves room for luck while
        // still demanding a clearly better player.
        Assert.True(won > 160 && tenths > 800, $"Won {won} of 400 and {tenths} tenths of the bet.");
    }
}

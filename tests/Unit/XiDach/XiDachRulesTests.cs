/*
 * Checks how the practice server values a hand and compares it with another, and whether the
 * example hands in the help pages are of the kind that they illustrate. Hands are parsed from text
 * such as "A♠ K♥" or built from the card codes of the help pages.
 */
using Korval.Games.XiDach;
using Korval.Practice;
using Korval.Practice.XiDach;

namespace Korval.Tests.XiDach;

public sealed class XiDachRulesTests
{
    private static Hand ParseHand(string cards) => new(cards.Split(' ').Select(Card.Parse));

    /// <summary>
    /// An ace can count 11, 10 or 1: A 5 is 16, A 5 6 is 21 and A 9 K is 20. Five cards are a
    /// special kind up to 21 points; 2 3 4 5 8 makes 22 and is a bust like any other.
    /// </summary>
    [Theory]
    [InlineData("7♠ 9♥", HandValue.Plain, 16)]
    [InlineData("A♠ 5♥", HandValue.Plain, 16)]
    [InlineData("A♠ 5♥ 6♦", HandValue.Plain, 21)] // the ace counts as 10, because 11 would be too much
    [InlineData("A♠ 9♥ K♦", HandValue.Plain, 20)]
    [InlineData("A♠ A♥ K♦", HandValue.Plain, 21)]
    [InlineData("A♠ A♥ 9♦", HandValue.Plain, 21)]
    [InlineData("10♠ Q♥ 2♦", HandValue.Bust, 22)]
    [InlineData("A♠ K♥", HandValue.AceAndTen, 21)]
    [InlineData("10♠ A♥", HandValue.AceAndTen, 21)]
    [InlineData("A♠ A♥", HandValue.TwoAces, 21)]
    [InlineData("2♠ 3♥ 4♦ 5♣ 6♣", HandValue.FiveCards, 20)]
    [InlineData("A♠ 2♠ 3♥ 4♦ 5♣", HandValue.FiveCards, 15)]
    [InlineData("2♠ 3♥ 4♦ 5♣ 8♣", HandValue.Bust, 22)]
    public void Each_hand_gets_its_kind_and_points(string cards, HandValue kind, int total) => Assert.Equal((kind, total), (ParseHand(cards).Value, ParseHand(cards).Points));

    /// <summary>
    /// 1 means that the first hand wins, 0 a draw and -1 a loss. The kind decides before the
    /// points, so five cards with 20 points beat a plain 21.
    /// </summary>
    [Theory]
    [InlineData("A♠ A♥", "A♦ K♥", 1)]
    [InlineData("A♠ 10♥", "2♠ 3♥ 4♦ 5♣ 6♣", 1)]
    [InlineData("2♠ 3♥ 4♦ 5♣ 6♣", "A♠ 4♥ 6♦", 1)]
    [InlineData("2♠ 3♥ 4♦ 5♣ 6♣", "A♠ 2♥ 3♦ 4♣ 5♥", -1)] // of two hands with five cards, the one with fewer points wins
    [InlineData("10♠ 9♥", "10♦ 8♥", 1)]
    [InlineData("10♠ 8♥", "9♦ 9♥", 0)]
    [InlineData("10♠ 8♥ 5♦", "9♦ 6♥", -1)]
    [InlineData("10♠ 8♥ 5♦", "9♦ 6♥ 8♦", 0)] // both are above 21
    [InlineData("10♠ 6♥", "9♦ 6♥ 8♦", 1)]
    public void Hands_are_compared_with_the_dealers_hand(string hand, string dealerHand, int expected)
    {
        Assert.Equal(expected, ParseHand(hand).CompareTo(ParseHand(dealerHand)));
        // Swapping the hands must reverse the sign, or the result would depend on who is asked.
        Assert.Equal(-expected, ParseHand(dealerHand).CompareTo(ParseHand(hand)));
    }

    [Theory]
    [InlineData("Tính điểm", HandValue.Plain)]
    [InlineData("Rút bài", HandValue.Plain)]
    [InlineData("So bài", HandValue.Plain)]
    [InlineData("Quắc", HandValue.Bust)]
    [InlineData("Xì bàng", HandValue.TwoAces)]
    [InlineData("Xì lát", HandValue.AceAndTen)]
    [InlineData("Ngũ linh", HandValue.FiveCards)]
    public void Each_example_hand_in_the_help_matches_its_rule(string rule, HandValue expected)
    {
        // Single also fails if a rule's name is missing from the pages or occurs twice.
        int[] cards = XiDachRules.Pages.SelectMany(page => page.Rules).Single(other => other.Name == rule).Cards;
        Assert.Equal(expected, new Hand(cards.Select(code => new Card(code))).Value);
    }
}

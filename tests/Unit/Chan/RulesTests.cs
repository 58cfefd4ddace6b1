/*
 * Checks the rules of a hand apart from any table: when twenty cards are complete, what a win is
 * called and worth, which card of his own a player uses to eat another, and when he may claim one
 * out of turn. Each row writes its cards as short words, which Cards and Card turn into LongCard
 * codes; a hand is built from them and its answers are compared with the row. No state is kept
 * between rows.
 */
using Korval.Practice.Chan;

namespace Korval.Tests.Chan;

/// <summary>As players write them: "3v" is tam vạn, "3s" tam sách, "3n" tam văn, "c" chi chi.</summary>
public sealed class RulesTests
{
    /// <summary>
    /// Empty entries are dropped, so an empty text gives no cards, and the space after a comma in
    /// the taken groups does not become a card.
    /// </summary>
    private static LongCard[] Cards(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Card)];

    /// <summary>
    /// Each suit has ten codes and the digit counts from 0 within them: "3s" is 2 + 10 = 12, "2n"
    /// is 1 + 20 = 21. Any second letter other than v and s counts as n.
    /// </summary>
    private static LongCard Card(string text) => new(text == "c" ? 0 : text[0] - '1' + text[1] switch { 'v' => 0, 's' => 10, _ => 20 });

    [Theory]
    [InlineData("2v 2v 3v 3v 4v 4v 5v 5v 6v 6v 7v 7v 8v 8s 9v 9s 2s 2n 3s 3n", 6, 0, true)]
    [InlineData("2v 2v 3v 3v 4v 4v 5v 5v 6v 6v 7v 7s 8v 8s 9v 9s 2s 2n 3s 3n", 5, 0, false)] // too few equal ones
    [InlineData("2v 2v 3v 3v 4v 4v 5v 5v 6v 6v 7v 7v 8v 8s 9v 9s 2s 2n 3s 4s", 6, 2, false)]
    [InlineData("c c c c 2v 2v 2v 2v 3v 3v 3v 3s 3n 3n 4v 4v 4v 4s 5v 5v", 8, 0, true)] // four alike are two pairs
    public void A_hand_is_complete_with_ten_pairs_and_six_of_equal_cards(string cards, int twins, int lone, bool complete)
    {
        // In the last row the four c and the four 2v make two equal pairs each, and 3v, 3n, 4v and
        // 5v one each, which is eight. The left-over 3v with 3s and 4v with 4s bring it to ten
        // pairs.
        Hand hand = new(Cards(cards));
        Assert.Equal((twins, lone, complete), (hand.EqualPairCount, hand.UnpairedCardCount, hand.IsComplete));
        Assert.All(complete ? hand.SortIntoPairs().Chunk(2) : [], static pair => Assert.Equal(pair[0].Number, pair[1].Number));
        LongCard last = hand.Cards[^1];
        // WinsWith is asked with nineteen cards and must agree with what IsComplete said of the
        // twenty: the removed card wins exactly when the whole hand was complete.
        hand.Cards.Remove(last);
        Assert.Equal(complete, hand.WinsWith(last));
    }

    // The cards that he was dealt and has kept; what he took, each time with its partners; the last card; how it came.
    [Theory]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "", "3n", "", "Suông", "2 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "", "3n", "again", "Thông", "3 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "", "3n", "again drawn", "Thông, chì", "3 + 1 = 4 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "", "3n", "first", "Địa ù", "3 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v 3n", "", "", "", "Thiên ù", "3 điểm")]
    [InlineData("2v 2v 2v 2v 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "", "3n", "", "Có thiên khai", "3 điểm")]
    [InlineData("2v 2v 2v 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "2v 2v 2v 2v", "3n", "", "Có chíu", "3 điểm")]
    [InlineData("2v 2v 2v 4v 4v 4s 4s 5v 5v 8v 8v 9n 9n 5s 5n 6v 6s 7v 7s", "", "2v", "", "Có chíu", "3 điểm")] // the last card is the fourth
    [InlineData("2v 2v 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "2v 2v, 2v 2v", "3n", "", "Có ăn bòn", "3 điểm")]
    [InlineData("2v 2v 2v 4s 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "2v 2v 2v 2v, 4s 4s 4s 4s", "3n", "drawn", "Chì, có 2 chíu", "3 + 1 + 1 = 5 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 5s 5n 6v 6s 7v 7s 3v 3n 8v", "", "8v", "", "Bạch thủ", "4 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 6s 6s 7v 7v 6v 6n 3v 3n 8v", "", "8v", "", "Suông", "2 điểm")] // eight pairs of equals
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 5s 5n 6v 6s 7v 7s 3v 3n c", "", "c", "", "Bạch thủ chi", "6 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7n 3v", "", "3s", "", "Có tôm", "4 điểm")]
    [InlineData("2v 2v 4v 4v 8v 8v 3v 3v 7n 7n 2s 2s 5s 5n 6v 6s 4s 4n 3s", "", "3s", "", "Có 2 tôm", "4 + 1 = 5 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v c c 5s 5n 6v 6s 9v 9n 8s", "", "8n", "", "Có lèo", "5 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 3v 3s 7n 7v 9v 9n 8s 8n c", "", "c", "", "Bạch thủ chi, có lèo, có tôm", "6 + 2 + 1 = 9 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 8n 8n 5s 5n 6v 6s 7v 7s 3v", "", "3n", "again", "Bạch định, thông", "7 + 1 = 8 điểm")]
    [InlineData("8v 8v 9v 9v 9s 9s 2s 2s 4v 4v 4s 4s 8s 8n 6v 6s 7v 7s 9n", "", "9s", "", "Tám đỏ", "8 điểm")]
    [InlineData("c c c 2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 5s 5n 6v 6s 3v", "c c c c", "3n", "", "Kính tứ chi, có chíu", "12 + 1 = 13 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 8v 8v 5s 5s 6v 6v 7v 7v 3v", "", "3v", "again", "Thập thành, thông", "12 + 1 = 13 điểm")]
    [InlineData("c c c c 2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 5s 5s 6v 6v 3v", "", "3v", "", "Kính tứ chi, thập thành, có thiên khai", "12 + 9 + 1 = 22 điểm")]
    public void The_best_name_counts_in_full_and_each_other_one_less(string dealt, string taken, string last, string how, string title, string sum)
    {
        Hand hand = new(Cards(dealt));
        foreach (LongCard[] cards in taken.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(Cards))
        {
            // The first card of a group is the one taken, the rest are his own and leave the hand.
            // The row with one chíu deals 18 cards, so 18 - 3 + 4 + 1 = 20 with the last card. One
            // group of four 2v is a chíu, two groups of two are pairs eaten one after the other.
            hand.Eat(cards[0], cards[1..]);
        }

        // The last card joins the hand before the score is asked for, and is also passed on by
        // itself, since names such as Bạch thủ depend on it. The row for Thiên ù has none and
        // passes null.
        hand.Cards.AddRange(Cards(last));
        Assert.Equal((20, true), (hand.AllCards.Count(), hand.IsComplete));
        HandScore reckoning = HandScore.Of(hand, last.Length > 0 ? Card(last) : null, how.Contains("again"), how.Contains("drawn"), how.Contains("first"));
        // The rows show the reduction: Có lèo is worth 5 alone but adds 2 beside Bạch thủ chi,
        // Thông falls from 3 to 1 and Thập thành from 12 to 9.
        Assert.Equal((title, sum), (reckoning.Title, reckoning.PointsText));
        Assert.Contains($"{reckoning.Points} điểm", sum);
    }

    // He needs the sixth pair of equals, or a partner for a lone card.
    [Theory]
    [InlineData("2v 3v 3v 4v 4v 5v 5v 6v 6v 7v 7v 8n 8n 9n 9n 4s 4n 5s 6s", "2n", "2v")]
    [InlineData("2v 2s 3v 3v 4v 4v 5v 5v 6v 6v 7v 7v 8v 8s 8n 9s 9n 5s 6s", "2v", "2v")] // its twin, not the other one
    [InlineData("2v 2v 3v 3v 4v 4v 5v 5v 6v 6v 7v 7v 8v 8v 9v 9v 4s 5s 6s", "2s", "")] // a pair is not torn
    [InlineData("2v 2v 2v 3v 3v 4v 4v 5v 5v 6v 6v 7v 7v 8v 8v 9v 9v 5s 6s", "2s", "2v")] // the third is free
    [InlineData("2v", "2v", "")] // he would have nothing to discard
    public void A_card_is_eaten_with_its_twin_and_no_pair_is_torn_for_it(string cards, string offered, string partner) =>
        Assert.Equal(partner, new Hand(Cards(cards)).SelectPartner(Card(offered)) is { } own ? $"{own.Number}{"vsn"[own.Code / 10]}" : "");

    /// <summary>
    /// The card offered is 2v in each row; three equal ones in the hand and at least one card more
    /// are needed.
    /// </summary>
    [Theory]
    [InlineData("2v 2v 2v 3v 4v", true)]
    [InlineData("2v 2v 3v 3v 4v", false)]
    [InlineData("2v 2v 2v", false)] // he would have nothing to discard
    public void Who_holds_the_other_three_takes_a_card_out_of_turn(string cards, bool may) => Assert.Equal(may, new Hand(Cards(cards)).CanClaim(Card("2v")));
}

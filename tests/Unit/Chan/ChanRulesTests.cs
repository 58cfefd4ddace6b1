using Korval.Practice.Chan;

namespace Korval.Tests.Chan;

/// <summary>Tests the rules of Chắn. Cards are written as a number and a suit: "3v" is tam vạn, "3s" tam sách, "3n" tam văn; "c" is chi chi.</summary>
public sealed class ChanRulesTests
{
    private static ChanCard[] ParseCards(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(ParseCard)];

    private static ChanCard ParseCard(string text) => new(text == "c" ? 0 : text[0] - '1' + text[1] switch { 'v' => 0, 's' => 10, _ => 20 });

    [Theory]
    [InlineData("2v 2v 3v 3v 4v 4v 5v 5v 6v 6v 7v 7v 8v 8s 9v 9s 2s 2n 3s 3n", 6, 0, true)]
    [InlineData("2v 2v 3v 3v 4v 4v 5v 5v 6v 6v 7v 7s 8v 8s 9v 9s 2s 2n 3s 3n", 5, 0, false)] // too few identical pairs
    [InlineData("2v 2v 3v 3v 4v 4v 5v 5v 6v 6v 7v 7v 8v 8s 9v 9s 2s 2n 3s 4s", 6, 2, false)]
    [InlineData("c c c c 2v 2v 2v 2v 3v 3v 3v 3s 3n 3n 4v 4v 4v 4s 5v 5v", 8, 0, true)] // four identical cards are two pairs
    public void A_complete_hand_needs_ten_pairs_including_six_identical_pairs(string cards, int identicalPairs, int unpairedCards, bool isComplete)
    {
        Hand hand = new(ParseCards(cards));
        Assert.Equal((identicalPairs, unpairedCards, isComplete), (hand.EqualPairCount, hand.UnpairedCardCount, hand.IsComplete));
        Assert.All(isComplete ? hand.SortIntoPairs().Chunk(2) : [], static pair => Assert.Equal(pair[0].Number, pair[1].Number));
        ChanCard lastCard = hand.Cards[^1];
        hand.Cards.Remove(lastCard);
        Assert.Equal(isComplete, hand.WinsWith(lastCard));
    }

    // The parameters are the cards in the hand, the eaten cards with their partners, the winning card, and the way in which the player wins.
    [Theory]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "", "3n", "", "Suông", "2 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "", "3n", "again", "Thông", "3 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "", "3n", "again drawn", "Thông, chì", "3 + 1 = 4 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "", "3n", "first", "Địa ù", "3 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v 3n", "", "", "", "Thiên ù", "3 điểm")]
    [InlineData("2v 2v 2v 2v 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "", "3n", "", "Có thiên khai", "3 điểm")]
    [InlineData("2v 2v 2v 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "2v 2v 2v 2v", "3n", "", "Có chíu", "3 điểm")]
    [InlineData("2v 2v 2v 4v 4v 4s 4s 5v 5v 8v 8v 9n 9n 5s 5n 6v 6s 7v 7s", "", "2v", "", "Có chíu", "3 điểm")] // the winning card is the fourth identical one
    [InlineData("2v 2v 4v 4v 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "2v 2v, 2v 2v", "3n", "", "Có ăn bòn", "3 điểm")]
    [InlineData("2v 2v 2v 4s 4s 4s 5v 5v 8v 8v 5s 5n 6v 6s 7v 7s 3v", "2v 2v 2v 2v, 4s 4s 4s 4s", "3n", "drawn", "Chì, có 2 chíu", "3 + 1 + 1 = 5 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 5s 5n 6v 6s 7v 7s 3v 3n 8v", "", "8v", "", "Bạch thủ", "4 điểm")]
    [InlineData("2v 2v 2s 2s 4v 4v 4s 4s 5v 5v 6s 6s 7v 7v 6v 6n 3v 3n 8v", "", "8v", "", "Suông", "2 điểm")] // no Bạch thủ, because the hand has eight identical pairs instead of six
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
    public void The_best_combination_scores_in_full_and_the_others_add_a_bonus(string handCards, string eatenCards, string winningCard, string circumstances, string title, string pointsText)
    {
        Hand hand = new(ParseCards(handCards));
        foreach (ChanCard[] cards in eatenCards.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(ParseCards))
        {
            hand.Eat(cards[0], cards[1..]);
        }

        hand.Cards.AddRange(ParseCards(winningCard));
        Assert.Equal((20, true), (hand.AllCards.Count(), hand.IsComplete));
        HandScore score = HandScore.Of(hand, winningCard.Length > 0 ? ParseCard(winningCard) : null, circumstances.Contains("again"), circumstances.Contains("drawn"), circumstances.Contains("first"));
        Assert.Equal((title, pointsText), (score.Title, score.PointsText));
        Assert.Contains($"{score.Points} điểm", pointsText);
    }

    // The parameters are the hand, the offered card, and the card from the hand with which the player eats the offered card. The last
    // parameter is empty if the player does not eat the offered card.
    [Theory]
    [InlineData("2v 3v 3v 4v 4v 5v 5v 6v 6v 7v 7v 8n 8n 9n 9n 4s 4n 5s 6s", "2n", "2v")]
    [InlineData("2v 2s 3v 3v 4v 4v 5v 5v 6v 6v 7v 7v 8v 8s 8n 9s 9n 5s 6s", "2v", "2v")] // an identical card comes before one of another suit
    [InlineData("2v 2v 3v 3v 4v 4v 5v 5v 6v 6v 7v 7v 8v 8v 9v 9v 4s 5s 6s", "2s", "")] // an identical pair is not split
    [InlineData("2v 2v 2v 3v 3v 4v 4v 5v 5v 6v 6v 7v 7v 8v 8v 9v 9v 5s 6s", "2s", "2v")] // two of the identical cards are a pair, so the third is free
    [InlineData("2v", "2v", "")] // the player would have no card left to discard
    public void A_taken_discard_is_paired_with_an_identical_card_if_possible(string cards, string offered, string partner) =>
        Assert.Equal(partner, new Hand(ParseCards(cards)).SelectPartner(ParseCard(offered)) is { } partnerCard ? $"{partnerCard.Number}{"vsn"[partnerCard.Code / 10]}" : "");

    [Fact]
    public void Bots_discard_a_single_card_rather_than_split_an_identical_pair()
    {
        Hand hand = new(ParseCards("8v 8v 8s 2v 2v 3v 3v 4v 4v 5v 5v 6v 6v 7v 7v 9v 9v"));
        Assert.Equal(ParseCard("8s"), hand.SelectDiscard());
    }

    [Theory]
    [InlineData("2v 2v 2v 3v 4v", true)]
    [InlineData("2v 2v 3v 3v 4v", false)]
    [InlineData("2v 2v 2v", false)] // the player would have no card left to discard
    public void A_player_with_three_identical_cards_can_take_the_fourth_out_of_turn(string cards, bool canClaim) => Assert.Equal(canClaim, new Hand(ParseCards(cards)).CanClaim(ParseCard("2v")));
}

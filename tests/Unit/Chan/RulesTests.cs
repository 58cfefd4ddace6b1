using Korval.Practice.Chan;

namespace Korval.Tests.Chan;

public sealed class RulesTests
{
    private static LongCard[] Cards(string codes) => [.. codes.Split(' ').Select(static code => new LongCard(int.Parse(code)))];

    [Theory]
    [InlineData("1 1 2 2 3 3 4 4 5 5 6 6 7 17 8 18 11 21 12 22", 6, 0, true)]
    [InlineData("1 1 2 2 3 3 4 4 5 5 6 16 7 17 8 18 11 21 12 22", 5, 0, false)] // too few equal ones
    [InlineData("1 1 2 2 3 3 4 4 5 5 6 6 7 17 8 18 11 21 12 13", 6, 2, false)]
    [InlineData("0 0 0 0 1 1 1 1 2 2 2 12 22 22 3 3 3 13 4 4", 8, 0, true)] // four alike are two pairs
    public void A_hand_is_complete_with_ten_pairs_and_six_of_equal_cards(string cards, int twins, int lone, bool complete)
    {
        Hand hand = new(Cards(cards));
        Assert.Equal((twins, lone, complete), (hand.Twins, hand.Lone, hand.IsComplete));
        Assert.All(complete ? hand.InPairs().Chunk(2) : [], static pair => Assert.Equal(pair[0].Number, pair[1].Number));
        LongCard last = hand.Cards[^1];
        hand.Cards.Remove(last);
        Assert.Equal(complete, hand.WinsWith(last));
    }

    [Theory]
    [InlineData(false, false, "Suông", "2 điểm", 2)]
    [InlineData(true, false, "Thông", "3 điểm", 3)]
    [InlineData(true, true, "Thông, chì", "3 + 1 = 4 điểm", 4)]
    public void The_best_name_counts_in_full_and_each_other_one_point(bool wonBefore, bool drewIt, string title, string sum, int points) =>
        Assert.Equal(new Reckoning(title, sum, points), Reckoning.Of(new(Cards("1 1 2 2 3 3 4 4 5 5 6 6 7 17 8 18 11 21 12 22")), wonBefore, drewIt));

    [Fact]
    public void A_claimed_card_and_ten_equal_pairs_have_names_of_their_own()
    {
        Hand hand = new(Cards("1 1 1 2 2 3 3 4 4 5 5 6 6 7 7 8 8 11 11"));
        Assert.True(hand.MayClaim(new(1)));
        hand.Eat(new(1), Cards("1 1 1"));
        Assert.Equal("Thập thành, có chíu", Reckoning.Of(hand, wonBefore: false, drewIt: false).Title);
    }
}

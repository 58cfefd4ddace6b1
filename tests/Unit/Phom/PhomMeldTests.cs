using Korval.Practice;
using Client = Korval.Games.Phom.Melds;
using Server = Korval.Practice.Phom.Melds;

namespace Korval.Tests.Phom;

/// <summary>The client must mark the same melds that the server counts.</summary>
public sealed class PhomMeldTests
{
    private static int[] ParseCodes(string text) => [.. text.Split(' ').Select(card => Card.Parse(card).Code)];

    [Fact]
    public void Client_and_server_find_equally_good_melds()
    {
        Random random = new(4);
        int meldCount = 0;
        for (int handNumber = 0; handNumber < 1500; handNumber++)
        {
            // Half a deck, so that many cards fit into more than one meld.
            Card[] cards = [.. Card.CreateShuffledDeck(random).Where(card => card.Rank < 7).Take(10)];
            int[][] clientMelds = Client.FindBest([.. cards.Select(card => card.Code)]);
            Assert.All(clientMelds, meld => Assert.True(Server.IsMeld(meld.Select(code => new Card(code)))));
            Assert.Equal(Server.FindBestSplit(cards, [])!.Points, cards.Sum(card => card.Rank + 1) - clientMelds.Sum(meld => meld.Sum(Client.PointsOf)));
            meldCount += clientMelds.Length;
        }

        Assert.True(meldCount > 1500);
    }

    [Fact]
    public void A_hand_with_too_many_cards_is_not_searched_for_melds() => Assert.Empty(Client.FindBest([.. Enumerable.Range(0, 52)])); // the search would take too long

    [Theory]
    [InlineData("6♠", "9♣ 9♦ 9♥ 3♠ 4♠ 5♠", 6)]
    [InlineData("2♠", "9♣ 9♦ 9♥ 3♠ 4♠ 5♠", 3)]
    [InlineData("9♠", "9♣ 9♦ 9♥ 3♠ 4♠ 5♠", 3)]
    [InlineData("7♠", "9♣ 9♦ 9♥ 3♠ 4♠ 5♠", -1)]
    [InlineData("A♥", "J♥ Q♥ K♥", -1)]
    [InlineData("7♥", "7♠", -1)] // two eaten cards, not yet a meld
    public void A_card_is_inserted_next_to_a_matching_meld(string card, string row, int expectedIndex) => Assert.Equal(expectedIndex, Client.FindInsertIndex(ParseCodes(card)[0], ParseCodes(row)));
}

using Korval.Practice;
using Client = Korval.Games.Phom.Melds;
using Server = Korval.Practice.Phom.Melds;

namespace Korval.Tests.Phom;

/// <summary>What the client lights up as a meld is what the server pays for.</summary>
public sealed class MeldsTests
{
    private static int[] Codes(string text) => [.. text.Split(' ').Select(card => Card.Parse(card).Code)];

    [Fact]
    public void Client_and_server_leave_the_same_points()
    {
        Random random = new(4);
        int melds = 0;
        for (int round = 0; round < 1500; round++)
        {
            // From half a deck, so that many cards fit in more than one way.
            Card[] cards = [.. Card.CreateShuffledDeck(random).Where(card => card.Rank < 7).Take(10)];
            int[][] found = Client.FindBest([.. cards.Select(card => card.Code)]);
            Assert.All(found, meld => Assert.True(Server.IsMeld(meld.Select(code => new Card(code)))));
            Assert.Equal(Server.FindBestSplit(cards, [])!.Points, cards.Sum(card => card.Rank + 1) - found.Sum(meld => meld.Sum(Client.PointsOf)));
            melds += found.Length;
        }

        Assert.True(melds > 1500);
    }

    [Fact]
    public void A_whole_deck_is_nobodys_hand() => Assert.Empty(Client.FindBest([.. Enumerable.Range(0, 52)])); // it would take for ever

    [Theory]
    [InlineData("6♠", "9♣ 9♦ 9♥ 3♠ 4♠ 5♠", 6)]
    [InlineData("2♠", "9♣ 9♦ 9♥ 3♠ 4♠ 5♠", 3)]
    [InlineData("9♠", "9♣ 9♦ 9♥ 3♠ 4♠ 5♠", 3)]
    [InlineData("7♠", "9♣ 9♦ 9♥ 3♠ 4♠ 5♠", -1)]
    [InlineData("A♥", "J♥ Q♥ K♥", -1)]
    [InlineData("7♥", "7♠", -1)] // an eaten card waits for its meld
    public void A_sent_card_joins_its_meld(string card, string row, int place) => Assert.Equal(place, Client.FindInsertIndex(Codes(card)[0], Codes(row)));
}

/*
 * Tests the evaluation of Mau Binh hands: the name and score of a single row, the order in which
 * the rows must rank, and the agreement of client and server. Cards are written as text and turned
 * into codes in the server's order, back row first, then middle, then front.
 */
using Korval.Games.MauBinh;
using Korval.Practice;
using Korval.Practice.MauBinh;

namespace Korval.Tests.MauBinh;

public sealed class MauBinhHandTests
{
    private static int[] ParseCodes(string cards) => [.. cards.Split(' ').Select(card => Card.Parse(card).Code)];

    /// <summary>
    /// Scores are pairs of decimal digits behind the digit of the category, with 2 counting as 1
    /// and the ace as 13. The pair of sevens with K, 3 and 2 gives 1|06|12|02|01|00. A straight
    /// from the ace counts as 5 high, so it has 04 where the one up to 6 has 05, but A 2 3 in the
    /// front row is no straight. Flushes and straights of three cards carry a second score, which
    /// ranks them as plain high cards, and a row of four cards scores 0.
    /// </summary>
    [Theory]
    [InlineData("A♠ K♠ Q♠ J♠ 10♠", "Thùng phá sảnh", 80_000_000_013)]
    [InlineData("2♠ 3♠ 4♠ 5♠ 6♠", "Thùng phá sảnh", 80_000_000_005)]
    [InlineData("A♥ 2♠ 3♦ 4♣ 5♥", "Sảnh", 40_400_000_000)]
    [InlineData("6♥ 2♠ 4♦ 3♣ 5♥", "Sảnh", 40_500_000_000)]
    [InlineData("A♠ 2♠ 3♠ 4♠ 5♠", "Thùng", 51_304_030_201)]
    [InlineData("2♥ 2♠ 9♥ 2♦ 2♣", "Tứ quý", 70_100_000_008)]
    [InlineData("3♥ 9♣ 3♠ 3♦ 9♥", "Cù lũ", 60_208_000_000)]
    [InlineData("7♥ 7♠ 7♦ 2♣ K♥", "Sám cô", 30_600_120_001)]
    [InlineData("7♥ 7♠ K♦ K♣ 2♥", "Thú", 21_206_010_000)]
    [InlineData("7♥ 7♠ K♦ 3♣ 2♥", "Đôi", 10_612_020_100)]
    [InlineData("2♥ 5♠ 7♦ 9♣ J♥", "Mậu thầu", 1_008_060_401)]
    [InlineData("2♥ 3♥ 4♥", "Thùng", 50_000_030_201, 302_010_000)]
    [InlineData("2♥ 3♠ 4♦", "Sảnh", 40_000_000_003, 302_010_000)]
    [InlineData("A♥ 2♠ 3♦", "Mậu thầu", 1_302_010_000)]
    [InlineData("A♥ A♦ K♣", "Đôi", 11_312_000_000)]
    [InlineData("2♥ 5♠ 9♦", "Mậu thầu", 804_010_000)]
    [InlineData("2♥ 5♠ 9♦ 4♠", "Lủng", 0)]
    public void Each_row_gets_its_name_and_score(string cards, string name, long score, long plainScore = -1) =>
        Assert.Equal(new BandValue(name, score, plainScore), HandEvaluator.evaluateBand(ParseCodes(cards)));

    /// <summary>
    /// The expected number is the first row that beats the one behind it: 1 for the middle, 2 for
    /// the front, and 0 if the order is valid. In the fourth case a middle flush beats two pairs at
    /// the back.
    /// </summary>
    [Theory]
    [InlineData("A♠ K♠ 9♠ 5♠ 3♠ 7♥ 7♦ 5♦ 5♣ 8♥ 2♥ 3♥ 4♥", 0, "Mậu thầu")] // a flush at the front counts only if both other rows are flushes too
    [InlineData("A♠ K♠ 9♠ 5♠ 3♠ 10♦ 7♦ 5♦ 4♦ 2♦ 2♥ 3♥ 9♥", 0, "Thùng")]
    [InlineData("A♠ A♥ Q♠ J♦ 10♠ A♦ A♣ Q♥ J♥ 10♦ 2♥ 5♥ 9♠", 0, "Mậu thầu")] // two equal rows are in the right order
    [InlineData("7♥ 7♦ 5♦ 5♣ 8♥ A♠ K♠ 9♠ 5♠ 3♠ 2♥ 3♣ 9♥", 1, "Mậu thầu")]
    [InlineData("9♠ 9♥ 9♦ 2♣ 3♦ A♥ A♠ Q♥ J♥ 10♦ A♦ A♣ K♥", 2, "Đôi")]
    public void A_row_must_not_beat_the_row_behind_it(string cards, int invalidRow, string frontRowName)
    {
        HandArrangement arrangement = new(HandRows.ConvertFromServerOrder(ParseCodes(cards)));
        Assert.Equal((invalidRow, frontRowName), (arrangement.FirstInvalidRow, arrangement[2].name));
    }

    /// <summary>The client names the rows and the server pays for them, each with its own code. Both must agree.</summary>
    [Fact]
    public void Client_and_server_evaluate_hands_alike()
    {
        // The fixed seed makes a disagreement repeatable.
        Random random = new(3);
        for (int i = 0; i < 4_000; i++)
        {
            Card[] cards = Card.CreateShuffledDeck(random)[..13];
            Hand serverHand = new(cards);
            HandArrangement clientArrangement = new(HandRows.ConvertFromServerOrder([.. cards.Select(card => card.Code)]));
            Assert.Equal(serverHand.RowRanks.Select(row => row.Name), Enumerable.Range(0, 3).Select(row => clientArrangement[row].name));
            // The server has a yes or no and the client a row number, in which 0 means valid.
            Assert.Equal(serverHand.IsInvalid, clientArrangement.FirstInvalidRow > 0);
        }
    }
}

namespace Korval.Practice.TienLen;

/// <summary>What things cost, in tenths of the table's bet: a tenth for each card that is left in the hand.</summary>
public static class Penalties
{
    public const int RemainingCard = 1;

    /// <summary>For each card of somebody who never came to play one.</summary>
    public const int FrozenCard = 2;

    /// <summary>What each pays to a hand that wins as it was dealt.</summary>
    public const int WhiteWin = 26;

    /// <summary>Who waits with nothing but the 3♠ for the last trick and does not get it pays as for a full hand.</summary>
    public const int LeftWithThreeOfSpades = 13;

    private const int BlackTwo = 3, RedTwo = 6, Bomb = 8, FourPairs = 12;

    /// <summary>A two or a bomb costs its owner this when it is beaten, or when he is left with it.</summary>
    public static int Of(Combo combo) => combo switch
    {
        { HasOnlyTwos: true } => combo.Cards.Sum(card => card.IsRed ? RedTwo : BlackTwo),
        { Kind: ComboKind.FourOfAKind } or { Kind: ComboKind.ConsecutivePairs, Count: 6 } => Bomb,
        { Kind: ComboKind.ConsecutivePairs } => FourPairs,
        _ => 0,
    };

    /// <summary>The twos and bombs among the cards that a loser holds.</summary>
    public static int OfRemainingTwosAndBombs(IReadOnlyList<Card> hand)
    {
        int cost = 0;
        ILookup<int, Card> cardsByRank = hand.ToLookup(card => card.RankValue);
        if (Combo.Of(cardsByRank[12]) is { } twos)
        {
            cost += Of(twos);
        }

        int consecutivePairs = 0; // pairs that follow each other
        for (int rankValue = 0; rankValue <= 12; rankValue++)
        {
            int count = rankValue < 12 ? cardsByRank[rankValue].Count() : 0;
            cost += count == 4 ? Bomb : 0;
            if (count is 2 or 3)
            {
                consecutivePairs++;
                continue;
            }

            cost += consecutivePairs >= 4 ? FourPairs : consecutivePairs == 3 ? Bomb : 0;
            consecutivePairs = 0;
        }

        return cost;
    }
}

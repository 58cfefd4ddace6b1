namespace Korval.Practice.TienLen;

/// <summary>The penalties that losers pay, in tenths of the table's bet.</summary>
public static class Penalties
{
    public const int RemainingCard = 1;

    /// <summary>The penalty for each card of a player who has not played a single card.</summary>
    public const int RemainingCardIfNonePlayed = 2;

    /// <summary>What each opponent pays for a white win, a hand that wins as soon as it is dealt.</summary>
    public const int WhiteWin = 26;

    /// <summary>Paid by a loser who has only the 3♠ left, as if all thirteen cards remained.</summary>
    public const int LeftWithThreeOfSpades = 13;

    private const int BlackTwo = 3, RedTwo = 6, Bomb = 8, FourPairs = 12;

    /// <summary>Returns what a two or a bomb costs its owner if a bomb beats it or if it remains in their hand.</summary>
    public static int Of(Combo combo) => combo switch
    {
        { HasOnlyTwos: true } => combo.Cards.Sum(card => card.IsRed ? RedTwo : BlackTwo),
        { Kind: ComboKind.FourOfAKind } or { Kind: ComboKind.ConsecutivePairs, Count: 6 } => Bomb,
        { Kind: ComboKind.ConsecutivePairs } => FourPairs,
        _ => 0,
    };

    /// <summary>Returns the penalty for all twos and bombs that remain in a loser's hand.</summary>
    public static int OfRemainingTwosAndBombs(IReadOnlyList<Card> hand)
    {
        int cost = 0;
        ILookup<int, Card> cardsByRank = hand.ToLookup(card => card.RankValue);
        if (Combo.Of(cardsByRank[12]) is { } twos)
        {
            cost += Of(twos);
        }

        int consecutivePairs = 0;
        for (int rankValue = 0; rankValue <= 12; rankValue++)
        {
            int count = rankValue < 12 ? cardsByRank[rankValue].Count() : 0;
            cost += count == 4 ? Bomb : 0;
            if (count is 2 or 3)
            {
                consecutivePairs++;
                continue;
            }

            cost += consecutivePairs switch
            {
                >= 4 => FourPairs,
                3 => Bomb,
                _ => 0,
            };
            consecutivePairs = 0;
        }

        return cost;
    }
}

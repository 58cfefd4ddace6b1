namespace Korval.Practice.Bets;

/// <summary>What a bot knows of its chances: it deals the cards that it cannot see a few dozen times and counts.</summary>
public static class Odds
{
    private const int SimulatedDeals = 80;

    /// <summary>The chance that a hand beats all others; a draw counts half.</summary>
    /// <param name="handSize">Of a full hand.</param>
    /// <param name="ownCards">The bot's cards.</param>
    /// <param name="otherHands">What it sees of the other hands.</param>
    /// <param name="board">Shared cards that lie there.</param>
    /// <param name="boardSize">How many there will be.</param>
    public static double EstimateWinChance(Random random, int handSize, IReadOnlyList<Card> ownCards, IReadOnlyList<IReadOnlyList<Card>> otherHands, IReadOnlyList<Card>? board = null, int boardSize = 0)
    {
        board ??= [];
        Card[] hiddenCards = [.. Enumerable.Range(0, 52).Select(static code => new Card(code)).Except([.. ownCards, .. board, .. otherHands.SelectMany(static other => other)])];
        Span<Card> cardBuffer = new Card[handSize + boardSize], bestBuffer = new Card[5];
        double totalScore = 0;
        for (int deal = 0; deal < SimulatedDeals; deal++)
        {
            random.Shuffle(hiddenCards);
            int nextHidden = 0;
            for (int i = 0; i < boardSize; i++)
            {
                cardBuffer[handSize + i] = i < board.Count ? board[i] : hiddenCards[nextHidden++];
            }

            HandRank ownRank = RankHand(ownCards, cardBuffer, bestBuffer);
            double score = 1;
            foreach (IReadOnlyList<Card> otherHand in otherHands)
            {
                int comparison = ownRank.CompareTo(RankHand(otherHand, cardBuffer, bestBuffer));
                score = comparison < 0 ? 0 : comparison == 0 ? score / 2 : score;
            }

            totalScore += score;

            HandRank RankHand(IReadOnlyList<Card> knownCards, Span<Card> fullHand, Span<Card> bestFive)
            {
                for (int i = 0; i < handSize; i++)
                {
                    fullHand[i] = i < knownCards.Count ? knownCards[i] : hiddenCards[nextHidden++];
                }

                return HandRank.BestOf(fullHand, bestFive);
            }
        }

        return totalScore / SimulatedDeals;
    }
}

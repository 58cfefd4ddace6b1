namespace Korval.Practice.Bets;

/// <summary>Estimates a bot's chance to win: deals the hidden cards at random many times and counts the wins.</summary>
public static class Odds
{
    private const int SimulatedDealCount = 80;

    /// <summary>Returns the chance that a hand beats all others. A draw counts as half a win.</summary>
    /// <param name="handSize">The number of cards in a complete hand, without shared cards.</param>
    /// <param name="ownCards">The bot's cards.</param>
    /// <param name="otherHands">The cards of each opponent that the bot can see.</param>
    /// <param name="board">The shared cards that have been dealt.</param>
    /// <param name="boardSize">The number of shared cards at the end of the match.</param>
    public static double EstimateWinChance(
        Random random,
        int handSize,
        IReadOnlyList<Card> ownCards,
        IReadOnlyList<IReadOnlyList<Card>> otherHands,
        IReadOnlyList<Card>? board = null,
        int boardSize = 0)
    {
        board ??= [];
        Card[] visibleCards = [.. ownCards, .. board, .. otherHands.SelectMany(static other => other)];
        Card[] hiddenCards = [.. Enumerable.Range(0, 52).Select(static code => new Card(code)).Except(visibleCards)];
        Span<Card> cardBuffer = new Card[handSize + boardSize];
        Span<Card> bestBuffer = new Card[5];
        double totalScore = 0;
        for (int deal = 0; deal < SimulatedDealCount; deal++)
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
                if (comparison < 0)
                {
                    score = 0;
                }
                else if (comparison == 0)
                {
                    score /= 2;
                }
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

        return totalScore / SimulatedDealCount;
    }
}

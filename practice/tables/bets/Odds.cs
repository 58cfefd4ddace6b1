namespace Korval.Practice.Bets;

/// <summary>What a bot knows of its chances: it deals the cards that it cannot see a few dozen times and counts.</summary>
public static class Odds
{
    private const int Deals = 80;

    /// <summary>The chance that a hand beats all others; a draw counts half.</summary>
    /// <param name="size">Of a full hand.</param>
    /// <param name="own">The bot's cards.</param>
    /// <param name="others">What it sees of the other hands.</param>
    /// <param name="board">Shared cards that lie there.</param>
    /// <param name="boardSize">How many there will be.</param>
    public static double Of(Random random, int size, IReadOnlyList<Card> own, IReadOnlyList<IReadOnlyList<Card>> others, IReadOnlyList<Card>? board = null, int boardSize = 0)
    {
        board ??= [];
        Card[] hidden = [.. Enumerable.Range(0, 52).Select(static code => new Card(code)).Except([.. own, .. board, .. others.SelectMany(static other => other)])];
        Span<Card> hand = new Card[size + boardSize], best = new Card[5];
        double won = 0;
        for (int deal = 0; deal < Deals; deal++)
        {
            random.Shuffle(hidden);
            int next = 0;
            for (int i = 0; i < boardSize; i++)
            {
                hand[size + i] = i < board.Count ? board[i] : hidden[next++];
            }

            HandRank mine = Rank(own, hand, best);
            double part = 1;
            foreach (IReadOnlyList<Card> other in others)
            {
                int compared = mine.CompareTo(Rank(other, hand, best));
                part = compared < 0 ? 0 : compared == 0 ? part / 2 : part;
            }

            won += part;

            HandRank Rank(IReadOnlyList<Card> known, Span<Card> full, Span<Card> five)
            {
                for (int i = 0; i < size; i++)
                {
                    full[i] = i < known.Count ? known[i] : hidden[next++];
                }

                return HandRank.BestOf(full, five);
            }
        }

        return won / Deals;
    }
}

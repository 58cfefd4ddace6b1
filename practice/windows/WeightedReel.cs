namespace Korval.Practice;

/// <summary>Draws random symbols. The weights say how often each symbol is drawn, beginning with symbol 0.</summary>
public sealed class WeightedReel(params int[] weights)
{
    private readonly int totalWeight = weights.Sum();

    /// <summary>Returns the probability of a symbol, from 0 to 1. Used to calculate the average payout of a game.</summary>
    public double GetChance(int symbol) => (double)weights[symbol] / totalWeight;

    public int Draw(Random random)
    {
        int symbol = 0;
        for (int remainingWeight = random.Next(totalWeight); remainingWeight >= weights[symbol]; symbol++)
        {
            remainingWeight -= weights[symbol];
        }

        return symbol;
    }
}

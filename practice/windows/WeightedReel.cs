namespace Korval.Practice;

/// <summary>A reel as the server draws it: how often each symbol comes, from symbol 0 on.</summary>
public sealed class WeightedReel(params int[] weights)
{
    private readonly int totalWeight = weights.Sum();

    /// <summary>From 0 to 1: what its game returns in the long run can be worked out with it.</summary>
    public double Chance(int symbol) => (double)weights[symbol] / totalWeight;

    public int Draw(Random random)
    {
        int symbol = 0;
        for (int left = random.Next(totalWeight); left >= weights[symbol]; symbol++)
        {
            left -= weights[symbol];
        }

        return symbol;
    }
}

namespace Korval.Practice;

/// <summary>The bets of players whom the server simulates in one round, so that every round has many players.</summary>
/// <param name="fieldCount">The number of sides or symbols on which players can bet.</param>
internal sealed class SimulatedBets(int fieldCount)
{
    private readonly int[] playerCounts = new int[fieldCount];
    private readonly long[] gold = new long[fieldCount];

    public int GetPlayerCount(int field) => playerCounts[field];

    public long GetGold(int field) => gold[field];

    /// <summary>Adds random bets on each field.</summary>
    /// <param name="newPlayers">The number of new players on a field, before it is multiplied by <paramref name="crowdFactor"/>.</param>
    /// <param name="thousandsOfGold">The average bet of these players, in thousands of Gold.</param>
    public void AddPlayers(Random random, (int Min, int End) newPlayers, (int Min, int End) thousandsOfGold, double crowdFactor)
    {
        for (int field = 0; field < fieldCount; field++)
        {
            int count = (int)(random.Next(newPlayers.Min, newPlayers.End) * crowdFactor);
            playerCounts[field] += count;
            gold[field] += count * random.Next(thousandsOfGold.Min, thousandsOfGold.End) * 1000L;
        }
    }

    /// <summary>Takes Gold from the simulated bets on a field, or all of it if there is not enough.</summary>
    public void Reduce(int field, long amount) => gold[field] -= Math.Min(gold[field], amount);
}

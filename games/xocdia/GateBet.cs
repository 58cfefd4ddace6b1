namespace Korval.Games.XocDia;

/// <summary>The Gold that a player has bet on a gate.</summary>
internal sealed record GateBet(int Gate, long Gold)
{
    /// <summary>Reads bets such as "5000-1;20000-3": 5,000 Gold on gate 1 and 20,000 on gate 3. Malformed entries are skipped.</summary>
    public static IEnumerable<GateBet> ReadAll(string text)
    {
        foreach (string bet in text.Split(';'))
        {
            if (bet.Split('-') is [string goldText, string gateText]
                && long.TryParse(goldText, out long gold) && gold > 0
                && int.TryParse(gateText, out int gate) && gate is >= 0 and < XocDia.Gate.Count)
            {
                yield return new(gate, gold);
            }
        }
    }
}

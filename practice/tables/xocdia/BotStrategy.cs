namespace Korval.Practice.XocDia;

/// <summary>The decisions of bots: they bet at random, and sell a gate with too many bets on it.</summary>
public static class BotStrategy
{
    private static readonly int[] chipValuesInUnits = [1, 1, 1, 5, 5, 10, 20];

    /// <param name="mainGate">Even or odd. A bot must not bet on both of them.</param>
    public static (int Gate, int Units) SelectBet(Random random, int mainGate)
    {
        int gate = random.Next(5) < 3 ? mainGate : random.Next(Match.FourWhiteGate, Match.GateCount);
        return (gate, chipValuesInUnits[random.Next(chipValuesInUnits.Length)]);
    }

    /// <summary>Usually returns even or odd if much more has been bet on it than on the other, otherwise null.</summary>
    public static int? SelectGateToSell(Random random, Match match)
    {
        long even = match.GetTotalBet(Match.EvenGate);
        long odd = match.GetTotalBet(Match.OddGate);
        int preferredGate = even > odd ? Match.EvenGate : Match.OddGate;
        bool isUnbalanced = 3 * Math.Abs(even - odd) > Math.Max(even, odd);
        return isUnbalanced && random.Next(3) > 0 ? preferredGate : null;
    }
}

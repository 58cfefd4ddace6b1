using Korval.Practice;

namespace Korval.Tests.Practice;

internal static class SlotOdds
{
    /// <summary>Returns which fraction of all bets a large slot pays back in the long run.</summary>
    /// <param name="rules">The rules of the slot.</param>
    /// <param name="lineCount">The number of lines with a bet.</param>
    /// <param name="averageJackpotInBets">The average jackpot, as a multiple of the line bet.</param>
    /// <param name="averageBonusInBets">The average payout of one bonus play, as a multiple of the line bet.</param>
    public static double GetPayoutRate(this SlotRules rules, int lineCount, double averageJackpotInBets, double averageBonusInBets)
    {
        double gold = 0, freeSpins = 0, totalWeight = rules.Symbols.Sum(static symbol => symbol.Weight);
        foreach (SlotSymbol symbol in rules.Symbols)
        {
            double chance = symbol.Weight / totalWeight, threeEqualChance = Math.Pow(chance, 3), otherChance = 1 - chance;
            foreach ((int count, double probability) in new[] { (3, threeEqualChance * otherChance * otherChance), (4, threeEqualChance * 2 * chance * otherChance), (5, threeEqualChance * chance * chance) })
            {
                int prize = symbol[count];
                gold += probability * (prize == SlotSymbol.JackpotPrize ? averageJackpotInBets : symbol.PrizeType switch { SlotPrizeType.Gold => prize, SlotPrizeType.Bonus => prize * averageBonusInBets, _ => 0 });
                freeSpins += symbol.PrizeType == SlotPrizeType.FreeSpins ? probability * prize : 0;
            }
        }

        return gold / (1 - lineCount * freeSpins); // a free spin wins as much as a paid one on average, and can also win free spins
    }
}

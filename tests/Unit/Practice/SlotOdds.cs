using Korval.Practice;

namespace Korval.Tests.Practice;

internal static class SlotOdds
{
    /// <summary>What a large slot gives back in the long run, as a share of the stakes.</summary>
    /// <param name="rules">Of the slot.</param>
    /// <param name="lines">How many are played.</param>
    /// <param name="jackpot">It is so many times the bet of a line.</param>
    /// <param name="bonus">A play of the bonus pays so many times that bet on average.</param>
    public static double Return(this SlotRules rules, int lines, double jackpot, double bonus)
    {
        double gold = 0, free = 0, weights = rules.Symbols.Sum(static symbol => symbol.Weight);
        foreach (SlotSymbol symbol in rules.Symbols)
        {
            double chance = symbol.Weight / weights, three = Math.Pow(chance, 3), other = 1 - chance;
            foreach ((int count, double share) in new[] { (3, three * other * other), (4, three * 2 * chance * other), (5, three * chance * chance) })
            {
                int brings = symbol[count];
                gold += share * (brings == SlotSymbol.JackpotPrize ? jackpot : symbol.PrizeType switch { SlotPrizeType.Gold => brings, SlotPrizeType.Bonus => brings * bonus, _ => 0 });
                free += symbol.PrizeType == SlotPrizeType.FreeSpins ? share * brings : 0;
            }
        }

        return gold / (1 - lines * free); // a free spin brings what a paid one does
    }
}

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
        double gold = 0, freeSpins = 0, totalWeight = rules.Symbols.Sum(static symbol => symbol.Weight);
        foreach (SlotSymbol symbol in rules.Symbols)
        {
            double chance = symbol.Weight / totalWeight, threeEqual = Math.Pow(chance, 3), other = 1 - chance;
            foreach ((int count, double probability) in new[] { (3, threeEqual * other * other), (4, threeEqual * 2 * chance * other), (5, threeEqual * chance * chance) })
            {
                int prize = symbol[count];
                gold += probability * (prize == SlotSymbol.JackpotPrize ? jackpot : symbol.PrizeType switch { SlotPrizeType.Gold => prize, SlotPrizeType.Bonus => prize * bonus, _ => 0 });
                freeSpins += symbol.PrizeType == SlotPrizeType.FreeSpins ? probability * prize : 0;
            }
        }

        return gold / (1 - lines * freeSpins); // a free spin brings what a paid one does
    }
}

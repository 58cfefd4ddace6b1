namespace Korval.Practice.Bets;

/// <summary>
/// How a bot bets: by its chance to win, the price of going on, and its mood, which lasts a match. Now and then it bluffs.
/// </summary>
public sealed class BettingStrategy(Random random)
{
    private readonly double courage = 0.85 + 0.35 * random.NextDouble();
    private readonly bool isBluffing = random.Next(10) == 0;

    /// <summary>What it does on its turn.</summary>
    /// <param name="betting">It sees only what all see.</param>
    /// <param name="winChance">To win against so many others.</param>
    /// <param name="opponentCount">As the chance counts them.</param>
    /// <returns>Nothing to fold, 0 to match the bet, else the raise.</returns>
    public long? SelectAction(Betting betting, double winChance, int opponentCount)
    {
        Stake ownStake = betting.Stakes[betting.CurrentPlayer];
        long toCall = betting.CostToContinue(), remainingGold = ownStake.Remaining, maxRaise = Math.Min(remainingGold - toCall, betting.MaxRaise);
        long pot = betting.Stakes.Sum(stake => Math.Min(stake.Paid, ownStake.Paid + toCall)); // nobody wins more from another than he has put in
        double potOdds = (double)toCall / (pot + toCall), riskedFraction = (double)toCall / remainingGold, averageChance = 1.0 / (opponentCount + 1);

        // Who raises has something: the chance was counted against any cards.
        double handValue = winChance * courage * (1 - 0.15 * Math.Min(3, betting.RaiseCount)) + (isBluffing && toCall == 0 ? 0.8 * averageChance : 0);
        if (toCall > 0 && handValue < potOdds + 0.12 * riskedFraction)
        {
            return null;
        }

        // The more often a round has been raised, the better the others must be; and a strong hand may hide.
        bool isStrong = handValue > averageChance * (1.3 + 0.3 * betting.RaiseCount) && random.Next(4) > 0;
        if (!isStrong || !betting.CanRaise)
        {
            return 0;
        }

        long raiseUnits = (long)((pot + toCall) * (0.25 + 0.4 * random.NextDouble()) / betting.MinRaise);
        return Math.Min(Math.Max(1, raiseUnits) * betting.MinRaise, maxRaise);
    }
}

namespace Korval.Practice.Bets;

/// <summary>
/// Decides how a bot bets. The decision depends on the chance to win, the price of staying in the match, and a random courage that
/// each bot has for one match. Some bots bluff.
/// </summary>
public sealed class BettingStrategy(Random random)
{
    private readonly double courage = 0.85 + 0.35 * random.NextDouble();
    private readonly bool isBluffing = random.Next(10) == 0;

    /// <summary>Decides what the bot does in its turn.</summary>
    /// <param name="betting">The bets, which all players can see.</param>
    /// <param name="winChance">The chance to beat all opponents.</param>
    /// <param name="opponentCount">The number of opponents for which the chance was calculated.</param>
    /// <returns>The action and, if the bot raises, by how much.</returns>
    public (BetAction Action, long Raise) SelectAction(Betting betting, double winChance, int opponentCount)
    {
        Stake ownStake = betting.Stakes[betting.CurrentPlayer];
        long toCall = betting.CostToContinue();
        long remainingGold = ownStake.RemainingGold;
        long maxRaise = Math.Min(remainingGold - toCall, betting.MaxRaise);

        // The bot cannot win more from an opponent than it has bet itself.
        long pot = betting.Stakes.Sum(stake => Math.Min(stake.TotalBet, ownStake.TotalBet + toCall));
        double potOdds = (double)toCall / (pot + toCall);
        double riskedFraction = (double)toCall / remainingGold;
        double averageChance = 1.0 / (opponentCount + 1);

        // The chance was calculated against random cards. Players who raise usually have better ones, so each raise lowers the value.
        double raiseFactor = 1 - 0.15 * Math.Min(3, betting.RaiseCount);
        double bluff = isBluffing && toCall == 0 ? 0.8 * averageChance : 0;
        double handValue = winChance * courage * raiseFactor + bluff;
        if (toCall > 0 && handValue < potOdds + 0.12 * riskedFraction)
        {
            return (BetAction.Fold, 0);
        }

        // After each raise, the bot needs a better hand to raise again. Sometimes it does not raise with a strong hand, to hide it.
        bool isStrong = handValue > averageChance * (1.3 + 0.3 * betting.RaiseCount) && random.Next(4) > 0;
        if (!isStrong || !betting.CanRaise)
        {
            return (betting.ActionWithoutRaise, 0);
        }

        long raiseUnits = (long)((pot + toCall) * (0.25 + 0.4 * random.NextDouble()) / betting.MinRaise);
        return (BetAction.Raise, Math.Min(Math.Max(1, raiseUnits) * betting.MinRaise, maxRaise));
    }
}

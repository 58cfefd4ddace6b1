using System.Numerics;

namespace Korval.Practice.TienLen;

/// <summary>
/// Selects a bot's moves. It divides the hand into combos that get rid of all cards soon, and rates each move by how much of
/// this plan remains. Low cards are played first; twos and bombs are saved, but less so when an opponent has few cards left.
/// </summary>
public sealed class BotStrategy
{
    private readonly Card[] dealtCards;
    private readonly (int Mask, Combo Combo)[] moves;

    // The cost of playing a set of cards. Each bit of the key stands for one of the dealt cards.
    private readonly Dictionary<int, double> planCosts = new() { [0] = 0 };

    /// <param name="hand">The cards as they were dealt.</param>
    public BotStrategy(IEnumerable<Card> hand)
    {
        dealtCards = [.. hand];
        moves = [.. ComboFinder.FindAll(dealtCards).Select(combo => (MaskOf(combo.Cards), combo))];
    }

    private int MaskOf(IEnumerable<Card> cards) => cards.Sum(card => 1 << Array.IndexOf(dealtCards, card));

    /// <summary>Returns the combo to play, or null to pass.</summary>
    /// <param name="match">The current match. The bot uses only what its player can see.</param>
    public Combo? SelectCombo(Match match)
    {
        int handMask = MaskOf(match.Hands[match.CurrentPlayer].Cards);
        int minOpponentCardCount = match.Hands.Where((_, player) => player != match.CurrentPlayer).Min(other => other.Cards.Count);
        var allowedMoves = FindAllowedMoves(match, handMask);
        if (allowedMoves.Length == 0)
        {
            return null;
        }

        if (allowedMoves.FirstOrDefault(move => move.Mask == handMask).Combo is { } lastCombo)
        {
            return lastCombo;
        }

        return match.TopCombo == null
            ? SelectOpeningCombo(allowedMoves, handMask, minOpponentCardCount)
            : SelectBeatingCombo(allowedMoves, handMask, minOpponentCardCount, match.TopCombo);
    }

    private (int Mask, Combo Combo)[] FindAllowedMoves(Match match, int handMask) =>
        [.. moves.Where(move => (move.Mask & ~handMask) == 0 && match.GetPlayError(match.CurrentPlayer, move.Combo.Cards) == null)];

    /// <summary>
    /// Returns how hard the decision is, from 0 to 2. It is 0 if the bot has no choice, and 2 if it plays a two or a bomb, or passes
    /// although it could play.
    /// </summary>
    public int GetDifficulty(Match match)
    {
        List<Card> hand = match.Hands[match.CurrentPlayer].Cards;
        return SelectCombo(match) switch
        {
            null => FindAllowedMoves(match, MaskOf(hand)).Length == 0 ? 0 : 2,
            { } lastCombo when lastCombo.Count == hand.Count => 0,
            { HasOnlyTwos: true } or { IsBomb: true } => 2,
            _ => 1,
        };
    }

    private Combo SelectOpeningCombo((int Mask, Combo Combo)[] allowedMoves, int handMask, int minOpponentCardCount) => allowedMoves.MinBy(move =>
    {
        int remainingMask = handMask & ~move.Mask;
        if (move.Combo.IsHighest && moves.Any(nextMove => nextMove.Mask == remainingMask))
        {
            return double.NegativeInfinity; // wins the trick, and the next combo empties the hand
        }

        double cost = GetPlanCost(remainingMask) + GetCost(move.Combo);

        // If plans cost the same, prefers low cards and long combos. Avoids combos that an opponent could beat with their last cards.
        bool letsOpponentFinish = move.Combo.Count == minOpponentCardCount && minOpponentCardCount <= 2;
        double preference = 0.04 * move.Combo.TopCard.RankValue - 0.03 * move.Combo.Count + (move.Combo.IsBomb ? 0.5 : 0);
        return cost + (letsOpponentFinish ? 3 - 0.04 * move.Combo.TopCard.Strength : preference);
    }).Combo;

    private Combo? SelectBeatingCombo((int Mask, Combo Combo)[] allowedMoves, int handMask, int minOpponentCardCount, Combo topCombo)
    {
        (double remainingCost, Combo bestCombo) = allowedMoves
            .Select(move => (Cost: GetPlanCost(handMask & ~move.Mask) + 0.01 * move.Combo.TopCard.RankValue, move.Combo))
            .MinBy(move => move.Cost);
        if (topCombo.HasOnlyTwos || topCombo.IsBomb)
        {
            return bestCombo; // a beaten two or bomb costs its owner Gold
        }

        if (minOpponentCardCount == 1 && topCombo.Count == 1)
        {
            return allowedMoves.MaxBy(move => move.Combo.TopCard.Strength).Combo; // keeps the opponent from playing their last card
        }

        bool isNearlyOut = remainingCost < 1.2;
        double minSaving = minOpponentCardCount switch
        {
            _ when isNearlyOut => -0.3,
            <= 3 => -0.2,
            <= 6 => 0.1,
            <= 9 => 0.3,
            _ => 0.4,
        };
        return GetPlanCost(handMask) - remainingCost >= minSaving ? bestCombo : null;
    }

    /// <summary>
    /// Returns the cost of playing all these cards: roughly the number of tricks that the player must still win to get rid of them.
    /// </summary>
    private double GetPlanCost(int cardMask)
    {
        if (!planCosts.TryGetValue(cardMask, out double minCost))
        {
            int lowestCardBit = 1 << BitOperations.TrailingZeroCount(cardMask);
            minCost = double.MaxValue;
            foreach ((int mask, Combo combo) in moves)
            {
                if ((mask & lowestCardBit) != 0 && (mask & ~cardMask) == 0)
                {
                    minCost = Math.Min(minCost, GetCost(combo) + GetPlanCost(cardMask & ~mask));
                }
            }

            planCosts[cardMask] = minCost;
        }

        return minCost;
    }

    // Strong combos cost little, because the player who wins the trick also opens the next one.
    private static double GetCost(Combo combo)
    {
        double relativeRank = combo.TopCard.RankValue / 12.0;
        return combo switch
        {
            { IsBomb: true } => 0.3,
            { Kind: ComboKind.Single } => 1 - 0.8 * relativeRank * relativeRank,
            { Kind: ComboKind.Straight } => 0.85 - 0.04 * combo.Count - 0.3 * relativeRank,
            _ => 0.95 - 0.7 * relativeRank * relativeRank,
        };
    }
}

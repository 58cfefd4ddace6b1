using System.Numerics;

namespace Korval.Practice.TienLen;

/// <summary>
/// Plays a hand sensibly. It splits the hand into the plays that get rid of it soonest and judges each move by what it
/// does to that plan: low cards go first, twos and bombs wait, and all of that matters less when somebody is nearly out.
/// </summary>
public sealed class BotStrategy
{
    private readonly Card[] dealtCards;
    private readonly (int Mask, Combo Combo)[] moves;

    // The cost of getting rid of some of the dealt cards, by their bits.
    private readonly Dictionary<int, double> planCosts = new() { [0] = 0 };

    /// <param name="hand">The cards as they were dealt.</param>
    public BotStrategy(IEnumerable<Card> hand)
    {
        dealtCards = [.. hand];
        moves = [.. ComboFinder.FindAll(dealtCards).Select(combo => (MaskOf(combo.Cards), combo))];
    }

    private int MaskOf(IEnumerable<Card> cards) => cards.Sum(card => 1 << Array.IndexOf(dealtCards, card));

    /// <summary>What to play now; none to pass.</summary>
    /// <param name="match">Only what lies open to this player is looked at.</param>
    public Combo? SelectCombo(Match match)
    {
        int handMask = MaskOf(match.Hands[match.CurrentPlayer].Cards);
        int minOpponentCards = match.Hands.Where((_, player) => player != match.CurrentPlayer).Min(other => other.Cards.Count);
        var allowedMoves = FindAllowedMoves(match, handMask);
        if (allowedMoves.Length == 0)
        {
            return null;
        }

        if (allowedMoves.FirstOrDefault(move => move.Mask == handMask).Combo is { } lastCombo)
        {
            return lastCombo;
        }

        return match.TopCombo == null ? SelectOpeningCombo(allowedMoves, handMask, minOpponentCards) : SelectBeatingCombo(allowedMoves, handMask, minOpponentCards, match.TopCombo);
    }

    private (int Mask, Combo Combo)[] FindAllowedMoves(Match match, int handMask) =>
        [.. moves.Where(move => (move.Mask & ~handMask) == 0 && match.GetPlayError(match.CurrentPlayer, move.Combo.Cards) == null)];

    /// <summary>How hard the move is: 0 when there is nothing to decide, 2 when something dear is played or held back.</summary>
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

    private Combo SelectOpeningCombo((int Mask, Combo Combo)[] allowedMoves, int handMask, int minOpponentCards) => allowedMoves.MinBy(move =>
    {
        int remainingMask = handMask & ~move.Mask;
        if (move.Combo.IsHighest && moves.Any(nextMove => nextMove.Mask == remainingMask))
        {
            return double.NegativeInfinity; // he has the trick, and is out with the next
        }

        double cost = GetPlanCost(remainingMask) + GetCost(move.Combo);

        // Of equal plans the one that starts low and with many cards; but never what lets the next one out.
        bool letsOpponentFinish = move.Combo.Count == minOpponentCards && minOpponentCards <= 2;
        double preference = 0.04 * move.Combo.TopCard.RankValue - 0.03 * move.Combo.Count + (move.Combo.IsBomb ? 0.5 : 0);
        return cost + (letsOpponentFinish ? 3 - 0.04 * move.Combo.TopCard.Strength : preference);
    }).Combo;

    private Combo? SelectBeatingCombo((int Mask, Combo Combo)[] allowedMoves, int handMask, int minOpponentCards, Combo topCombo)
    {
        (double remainingCost, Combo bestCombo) = allowedMoves
            .Select(move => (GetPlanCost(handMask & ~move.Mask) + 0.01 * move.Combo.TopCard.RankValue, move.Combo))
            .MinBy(move => move.Item1);
        if (topCombo.HasOnlyTwos || topCombo.IsBomb)
        {
            return bestCombo; // a bomb that is paid for
        }

        if (minOpponentCards == 1 && topCombo.Count == 1)
        {
            return allowedMoves.MaxBy(move => move.Combo.TopCard.Strength).Combo; // keep the last card in his hand
        }

        bool isNearlyOut = remainingCost < 1.2;
        double minSaving = isNearlyOut ? -0.3 : minOpponentCards switch { <= 3 => -0.2, <= 6 => 0.1, <= 9 => 0.3, _ => 0.4 };
        return GetPlanCost(handMask) - remainingCost >= minSaving ? bestCombo : null;
    }

    /// <summary>What it costs to play all these cards, in tricks that have to be won back.</summary>
    private double GetPlanCost(int cards)
    {
        if (!planCosts.TryGetValue(cards, out double minCost))
        {
            int lowestCardBit = 1 << BitOperations.TrailingZeroCount(cards);
            minCost = double.MaxValue;
            foreach ((int mask, Combo combo) in moves)
            {
                if ((mask & lowestCardBit) != 0 && (mask & ~cards) == 0)
                {
                    minCost = Math.Min(minCost, GetCost(combo) + GetPlanCost(cards & ~mask));
                }
            }

            planCosts[cards] = minCost;
        }

        return minCost;
    }

    // A play that nobody beats costs no trick.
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

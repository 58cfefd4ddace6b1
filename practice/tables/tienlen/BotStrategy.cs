namespace Korval.Practice.TienLen;

/// <summary>
/// Selects a bot's moves. It divides the hand into combos that get rid of all cards soon, and rates each move by how much of
/// this plan remains. Low cards are played first; twos and bombs are saved, but less so when an opponent has few cards left.
/// </summary>
public sealed class BotStrategy
{
    /// <summary>Some of the cards that the bot was dealt. Each bit stands for one of them.</summary>
    private readonly record struct CardSet(int Bits)
    {
        public CardSet FirstCard => new(Bits & -Bits);
        public bool Contains(CardSet other) => (other.Bits & ~Bits) == 0;
        public CardSet Without(CardSet other) => new(Bits & ~other.Bits);
    }

    private readonly record struct Move(CardSet Cards, Combo Combo);

    private readonly Card[] dealtCards;
    private readonly Move[] moves;
    private readonly Dictionary<CardSet, double> planCosts = new() { [default] = 0 };

    /// <param name="hand">The cards as they were dealt.</param>
    public BotStrategy(IEnumerable<Card> hand)
    {
        dealtCards = [.. hand];
        moves = [.. ComboFinder.FindAll(dealtCards).Select(combo => new Move(SetOf(combo.Cards), combo))];
    }

    private CardSet SetOf(IEnumerable<Card> cards) => new(cards.Sum(card => 1 << Array.IndexOf(dealtCards, card)));

    /// <summary>Returns the combo to play, or null to pass.</summary>
    /// <param name="match">The current match. The bot uses only what its player can see.</param>
    public Combo? SelectCombo(Match match)
    {
        CardSet hand = SetOf(match.Hands[match.CurrentPlayer].Cards);
        int minOpponentCardCount = match.Hands.Where((_, player) => player != match.CurrentPlayer).Min(other => other.Cards.Count);
        Move[] allowedMoves = FindAllowedMoves(match, hand);
        if (allowedMoves.Length == 0)
        {
            return null;
        }

        if (allowedMoves.FirstOrDefault(move => move.Cards == hand).Combo is { } lastCombo)
        {
            return lastCombo;
        }

        return match.TopCombo == null
            ? allowedMoves.MinBy(move => GetOpeningCost(move, hand, minOpponentCardCount)).Combo
            : SelectBeatingCombo(allowedMoves, hand, minOpponentCardCount, match);
    }

    private Move[] FindAllowedMoves(Match match, CardSet hand) =>
        [.. moves.Where(move => hand.Contains(move.Cards) && match.GetPlayError(match.CurrentPlayer, move.Combo.Cards) == null)];

    /// <summary>
    /// Returns how hard the decision is, from 0 to 2. It is 0 if the bot has no choice or plays all its cards, and 2 if it plays a two or
    /// a bomb, or passes although it could play.
    /// </summary>
    public int GetDifficulty(Match match)
    {
        List<Card> hand = match.Hands[match.CurrentPlayer].Cards;
        return SelectCombo(match) switch
        {
            null => FindAllowedMoves(match, SetOf(hand)).Length == 0 ? 0 : 2,
            { } lastCombo when lastCombo.Count == hand.Count => 0,
            { HasOnlyTwos: true } or { IsBomb: true } => 2,
            _ => 1,
        };
    }

    // ---- opening a trick

    private double GetOpeningCost(Move move, CardSet hand, int minOpponentCardCount)
    {
        CardSet remainingCards = hand.Without(move.Cards);
        if (move.Combo.IsHighest && Array.Exists(moves, nextMove => nextMove.Cards == remainingCards))
        {
            return double.NegativeInfinity; // wins the trick, and the next combo empties the hand
        }

        bool letsOpponentFinish = move.Combo.Count == minOpponentCardCount && minOpponentCardCount <= 2;
        double planCost = GetPlanCost(remainingCards) + GetCost(move.Combo);
        return planCost + (letsOpponentFinish ? GetFinishRisk(move.Combo) : GetLossOfStrength(move.Combo));
    }

    // An opponent may beat the combo with their last cards. Low combos are the most dangerous.
    private static double GetFinishRisk(Combo combo) => 3 - 0.04 * combo.TopCard.Strength;

    // Decides between plans that cost the same: low cards and long combos are played first, and bombs are saved.
    private static double GetLossOfStrength(Combo combo) => 0.04 * combo.TopCard.RankValue - 0.03 * combo.Count + (combo.IsBomb ? 0.5 : 0);

    // ---- beating a combo

    private Combo? SelectBeatingCombo(Move[] allowedMoves, CardSet hand, int minOpponentCardCount, Match match)
    {
        Combo topCombo = match.TopCombo!;
        Move bestMove = allowedMoves.MinBy(GetRemainingCost);
        if (topCombo.HasOnlyTwos || topCombo.IsBomb)
        {
            return bestMove.Combo; // a two or bomb that a bomb beats costs its owner Gold
        }

        if (minOpponentCardCount == 1 && topCombo.Count == 1)
        {
            return allowedMoves.MaxBy(move => move.Combo.TopCard.Strength).Combo; // keeps the opponent from playing their last card
        }

        if (match.Hands[match.TopComboPlayer].Cards.Count == 1)
        {
            return bestMove.Combo; // a player who wins the trick with one card left also wins the match
        }

        double saving = GetPlanCost(hand) - GetRemainingCost(bestMove);
        bool isNearlyOut = GetRemainingCost(bestMove) < 1.2;
        return saving >= GetMinSaving(isNearlyOut, minOpponentCardCount) ? bestMove.Combo : null;

        double GetRemainingCost(Move move) => GetPlanCost(hand.Without(move.Cards)) + 0.01 * move.Combo.TopCard.RankValue;
    }

    // How much a move must improve the plan; otherwise the bot passes. Near the end of a match, it also accepts a worse plan.
    private static double GetMinSaving(bool isNearlyOut, int minOpponentCardCount) => minOpponentCardCount switch
    {
        _ when isNearlyOut => -0.3,
        <= 3 => -0.2,
        <= 6 => 0.1,
        <= 9 => 0.3,
        _ => 0.4,
    };

    // ---- the cost of a plan

    /// <summary>
    /// Returns the cost of playing all these cards: roughly the number of tricks that the player must still win to get rid of them.
    /// </summary>
    private double GetPlanCost(CardSet cards)
    {
        if (!planCosts.TryGetValue(cards, out double minCost))
        {
            minCost = double.MaxValue;
            foreach (Move move in moves.Where(move => cards.Contains(move.Cards) && move.Cards.Contains(cards.FirstCard)))
            {
                minCost = Math.Min(minCost, GetCost(move.Combo) + GetPlanCost(cards.Without(move.Cards)));
            }

            planCosts[cards] = minCost;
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

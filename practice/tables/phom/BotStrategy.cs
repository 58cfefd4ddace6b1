namespace Korval.Practice.Phom;

/// <summary>Selects a bot's moves, using only the cards that its player can see.</summary>
public static class BotStrategy
{
    /// <summary>Returns whether the bot takes ("eats") the last discard. It does so unless this would increase the points of its hand.</summary>
    public static bool WantsToEat(Match match)
    {
        Hand hand = match.Hands[match.CurrentPlayer];
        return match.EdibleCard is { } card && Melds.FindBestSplit(hand.Cards, [.. hand.EatenCards, card])!.Points <= hand.BestSplit.Points;
    }

    /// <summary>
    /// Selects the card to discard, preferably a high one. Cards that could still become part of a meld are kept, and so are cards
    /// that an opponent could use. Both are estimated from the number of suitable hidden cards.
    /// </summary>
    public static Card SelectDiscard(Match match)
    {
        const double OwnMeldWeight = 2.2, OpponentMeldWeight = 0.35;
        Hand hand = match.Hands[match.CurrentPlayer];
        Card[] unmeldedCards = hand.BestSplit.UnmeldedCards;
        HashSet<Card> knownCards = [.. hand.Cards, .. match.Hands.SelectMany(other => other.VisibleCards)];
        Card[] hiddenCards = [.. Enumerable.Range(0, 52).Select(code => new Card(code)).Where(card => !knownCards.Contains(card))];
        int remainingDraws = Match.RoundCount - 1 - hand.Discards.Count;
        return (unmeldedCards.Length > 0 ? unmeldedCards : [.. hand.Cards]).Where(match.CanDiscard).MaxBy(card =>
        {
            int meldChances = unmeldedCards
                .Where(other => other != card && Match.AreOneCardFromMeld(card, other))
                .Sum(other => hiddenCards.Count(third => Melds.IsMeld([card, other, third])));
            int opponentMeldChances = hiddenCards.Count(other => Match.AreOneCardFromMeld(card, other));
            return card.Points
                - OwnMeldWeight * Math.Min(remainingDraws, 2) * meldChances
                - OpponentMeldWeight * opponentMeldChances;
        });
    }
}

namespace Korval.Practice.Phom;

/// <summary>Plays a hand sensibly, by what lies open and by its own cards alone.</summary>
public static class BotStrategy
{
    /// <summary>It eats whenever that does not cost it more than it brings.</summary>
    public static bool WantsToEat(Match match)
    {
        Hand hand = match.Hands[match.CurrentPlayer];
        return match.EdibleCard is { } card && Melds.FindBestSplit(hand.Cards, [.. hand.EatenCards, card])!.Points <= hand.BestSplit.Points;
    }

    /// <summary>
    /// High cards go first. Those stay that may still become a meld, and those that the next player seems to wait for: both
    /// count the cards near them that nobody has seen.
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
            int meldChances = unmeldedCards.Where(other => other != card && Match.AreOneCardFromMeld(card, other)).Sum(other => hiddenCards.Count(third => Melds.IsMeld([card, other, third])));
            return card.Points - OwnMeldWeight * Math.Min(remainingDraws, 2) * meldChances - OpponentMeldWeight * hiddenCards.Count(other => Match.AreOneCardFromMeld(card, other));
        });
    }
}

namespace Korval.Practice.Phom;

/// <summary>Plays a hand sensibly, by what lies open and by its own cards alone.</summary>
public static class Player
{
    /// <summary>It eats whenever that does not cost it more than it brings.</summary>
    public static bool WantsToEat(Match match)
    {
        Hand hand = match.Hands[match.Turn];
        return match.Edible is { } card && Melds.Best(hand.Cards, [.. hand.Eaten, card])!.Points <= hand.Best.Points;
    }

    /// <summary>
    /// High cards go first. Those stay that may still become a meld, and those that the next player seems to wait for: both
    /// count the cards near them that nobody has seen.
    /// </summary>
    public static Card ChooseDiscard(Match match)
    {
        const double OwnHope = 2.2, OthersHope = 0.35;
        Hand hand = match.Hands[match.Turn];
        Card[] rest = hand.Best.Rest;
        HashSet<Card> seen = [.. hand.Cards, .. match.Hands.SelectMany(other => other.Open)];
        Card[] hidden = [.. Enumerable.Range(0, 52).Select(code => new Card(code)).Where(card => !seen.Contains(card))];
        int drawsLeft = Match.Rounds - 1 - hand.Discards.Count;
        return (rest.Length > 0 ? rest : [.. hand.Cards]).Where(match.MayDiscard).MaxBy(card =>
        {
            int hopes = rest.Where(other => other != card && Match.AreNear(card, other)).Sum(other => hidden.Count(third => Melds.IsMeld([card, other, third])));
            return card.Points - OwnHope * Math.Min(drawsLeft, 2) * hopes - OthersHope * hidden.Count(other => Match.AreNear(card, other));
        });
    }
}

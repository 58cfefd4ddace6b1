namespace Korval.Practice.TienLen;

public enum ComboKind
{
    Single,
    Pair,
    Triple,
    FourOfAKind,

    /// <summary>At least three consecutive ranks, without twos.</summary>
    Straight,

    /// <summary>At least three pairs of consecutive ranks, without twos.</summary>
    ConsecutivePairs,
}

/// <summary>Cards that can be played together, sorted from low to high.</summary>
public sealed record Combo(ComboKind Kind, IReadOnlyList<Card> Cards)
{
    public int Count => Cards.Count;
    public Card TopCard => Cards[^1];

    /// <summary>Whether the combo consists of one or more twos.</summary>
    public bool HasOnlyTwos => TopCard.IsTwo;

    /// <summary>Whether the combo can beat twos.</summary>
    public bool IsBomb => Kind is ComboKind.FourOfAKind or ComboKind.ConsecutivePairs && !HasOnlyTwos;

    /// <summary>Whether the top card is the highest one possible for this kind of combo. Only a bomb beats such a combo.</summary>
    public bool IsHighest =>
        TopCard is { Suit: 3 } && TopCard.RankValue == (Kind is ComboKind.Straight or ComboKind.ConsecutivePairs ? 11 : 12);

    /// <summary>Returns the combo that the cards form, or null if they form none.</summary>
    public static Combo? Of(IEnumerable<Card> cards)
    {
        Card[] sorted = [.. cards.OrderBy(card => card.Strength)];
        return GetKind(sorted) is { } kind ? new(kind, sorted) : null;
    }

    private static ComboKind? GetKind(Card[] sorted)
    {
        int[] rankValues = [.. sorted.Select(card => card.RankValue)];
        bool isOneRank = rankValues.Distinct().Count() == 1;
        bool hasTwo = sorted.Any(card => card.IsTwo);
        return rankValues.Length switch
        {
            1 => ComboKind.Single,
            2 when isOneRank => ComboKind.Pair,
            3 when isOneRank => ComboKind.Triple,
            4 when isOneRank => ComboKind.FourOfAKind,
            >= 3 when !hasTwo && rankValues.Select((rankValue, i) => rankValue - i).Distinct().Count() == 1 => ComboKind.Straight,
            >= 6 when !hasTwo && rankValues.Length % 2 == 0
                && rankValues.Select((rankValue, i) => rankValue - i / 2).Distinct().Count() == 1 => ComboKind.ConsecutivePairs,
            _ => null,
        };
    }

    /// <summary>
    /// Whether this combo can be played on the other one. It must be of the same kind and length with a higher top card, or a bomb
    /// that beats the other combo.
    /// </summary>
    public bool Beats(Combo other) => Kind == other.Kind && Count == other.Count
        ? TopCard.Strength > other.TopCard.Strength
        : IsBomb && BeatsAsBomb(other);

    private bool BeatsAsBomb(Combo other) => (Kind, Count) switch
    {
        (ComboKind.ConsecutivePairs, 6) => other is { HasOnlyTwos: true, Kind: ComboKind.Single },
        (ComboKind.FourOfAKind, _) => other is { HasOnlyTwos: true, Kind: ComboKind.Single }
            or { Kind: ComboKind.ConsecutivePairs, Count: 6 },
        _ => other is { HasOnlyTwos: true, Kind: ComboKind.Single or ComboKind.Pair } or { Kind: ComboKind.FourOfAKind, HasOnlyTwos: false }
            || (other.Kind == ComboKind.ConsecutivePairs && other.Count < Count),
    };

    public override string ToString() => string.Join(' ', Cards);
}

/// <summary>The order of the cards in Tiến Lên: 3 is the lowest rank and 2 the highest. Within a rank, the order is ♠ ♣ ♦ ♥.</summary>
public static class CardOrder
{
    extension(Card card)
    {
        /// <summary>0 for a three, 12 for a two.</summary>
        public int RankValue => (card.Rank + 11) % 13;

        public int Strength => card.RankValue * 4 + card.Suit;
        public bool IsTwo => card.RankValue == 12;
    }
}

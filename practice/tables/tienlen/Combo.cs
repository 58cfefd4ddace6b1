namespace Korval.Practice.TienLen;

/// <summary>The kinds of plays.</summary>
public enum ComboKind
{
    Single,
    Pair,
    Triple,
    FourOfAKind,

    /// <summary>At least three ranks that follow each other; never a two.</summary>
    Straight,

    /// <summary>At least three pairs whose ranks follow each other; never a two.</summary>
    ConsecutivePairs,
}

/// <summary>Cards that may be played together, lowest first.</summary>
public sealed record Combo(ComboKind Kind, IReadOnlyList<Card> Cards)
{
    public int Count => Cards.Count;
    public Card TopCard => Cards[^1];

    /// <summary>Some twos and nothing else.</summary>
    public bool HasOnlyTwos => TopCard.IsTwo;

    /// <summary>Plays that beat twos.</summary>
    public bool IsBomb => Kind is ComboKind.FourOfAKind or ComboKind.ConsecutivePairs && !HasOnlyTwos;

    /// <summary>Only a bomb beats it: it ends with the highest card that its kind can have.</summary>
    public bool IsHighest => TopCard is { Suit: 3 } && TopCard.RankValue == (Kind == ComboKind.Straight ? 11 : 12);

    /// <summary>What the cards make together, if anything.</summary>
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
            >= 6 when !hasTwo && rankValues.Length % 2 == 0 && rankValues.Select((rankValue, i) => rankValue - i / 2).Distinct().Count() == 1 => ComboKind.ConsecutivePairs,
            _ => null,
        };
    }

    /// <summary>It may be laid on the other: the same kind and number with a higher top card, or a bomb on what it beats.</summary>
    public bool Beats(Combo other) => Kind == other.Kind && Count == other.Count ? TopCard.Strength > other.TopCard.Strength : IsBomb && BeatsAsBomb(other);

    private bool BeatsAsBomb(Combo other) => (Kind, Count) switch
    {
        (ComboKind.ConsecutivePairs, 6) => other is { HasOnlyTwos: true, Kind: ComboKind.Single },
        (ComboKind.FourOfAKind, _) => other is { HasOnlyTwos: true, Kind: ComboKind.Single } or { Kind: ComboKind.ConsecutivePairs, Count: 6 },
        _ => other is { HasOnlyTwos: true, Kind: ComboKind.Single or ComboKind.Pair } or { Kind: ComboKind.FourOfAKind, HasOnlyTwos: false }
            || (other.Kind == ComboKind.ConsecutivePairs && other.Count < Count),
    };

    public override string ToString() => string.Join(' ', Cards);
}

/// <summary>How Tien Len orders the cards: 3 is the lowest, 2 the highest; in a rank ♠ ♣ ♦ ♥.</summary>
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

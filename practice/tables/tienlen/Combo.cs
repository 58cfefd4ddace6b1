namespace Korval.Practice.TienLen;

/// <summary>The kinds of plays.</summary>
public enum Shape
{
    Single,
    Pair,
    Triple,
    FourOfAKind,

    /// <summary>At least three ranks that follow each other; never a two.</summary>
    Straight,

    /// <summary>At least three pairs whose ranks follow each other; never a two.</summary>
    PairRow,
}

/// <summary>Cards that may be played together, lowest first.</summary>
public sealed record Combo(Shape Shape, IReadOnlyList<Card> Cards)
{
    public int Count => Cards.Count;
    public Card Top => Cards[^1];

    /// <summary>Some twos and nothing else.</summary>
    public bool IsTwos => Top.IsTwo;

    /// <summary>Plays that beat twos.</summary>
    public bool IsBomb => Shape is Shape.FourOfAKind or Shape.PairRow && !IsTwos;

    /// <summary>Only a bomb beats it: it ends with the highest card that its kind can have.</summary>
    public bool IsHighest => Top is { Suit: 3 } && Top.Height == (Shape == Shape.Straight ? 11 : 12);

    /// <summary>What the cards make together, if anything.</summary>
    public static Combo? Of(IEnumerable<Card> cards)
    {
        Card[] sorted = [.. cards.OrderBy(card => card.Strength)];
        return ShapeOf(sorted) is { } shape ? new(shape, sorted) : null;
    }

    private static Shape? ShapeOf(Card[] sorted)
    {
        int[] heights = [.. sorted.Select(card => card.Height)];
        bool isOneRank = heights.Distinct().Count() == 1;
        bool hasTwo = sorted.Any(card => card.IsTwo);
        return heights.Length switch
        {
            1 => Shape.Single,
            2 when isOneRank => Shape.Pair,
            3 when isOneRank => Shape.Triple,
            4 when isOneRank => Shape.FourOfAKind,
            >= 3 when !hasTwo && heights.Select((height, i) => height - i).Distinct().Count() == 1 => Shape.Straight,
            >= 6 when !hasTwo && heights.Length % 2 == 0 && heights.Select((height, i) => height - i / 2).Distinct().Count() == 1 => Shape.PairRow,
            _ => null,
        };
    }

    /// <summary>It may be laid on the other: the same kind and number with a higher top card, or a bomb on what it beats.</summary>
    public bool Beats(Combo other) => Shape == other.Shape && Count == other.Count ? Top.Strength > other.Top.Strength : IsBomb && Bombs(other);

    private bool Bombs(Combo other) => (Shape, Count) switch
    {
        (Shape.PairRow, 6) => other is { IsTwos: true, Shape: Shape.Single },
        (Shape.FourOfAKind, _) => other is { IsTwos: true, Shape: Shape.Single } or { Shape: Shape.PairRow, Count: 6 },
        _ => other is { IsTwos: true, Shape: Shape.Single or Shape.Pair } or { Shape: Shape.FourOfAKind, IsTwos: false }
            || (other.Shape == Shape.PairRow && other.Count < Count),
    };

    public override string ToString() => string.Join(' ', Cards);
}

/// <summary>How Tien Len orders the cards: 3 is the lowest, 2 the highest; in a rank ♠ ♣ ♦ ♥.</summary>
public static class Order
{
    extension(Card card)
    {
        /// <summary>0 for a three, 12 for a two.</summary>
        public int Height => (card.Rank + 11) % 13;

        public int Strength => card.Height * 4 + card.Suit;
        public bool IsTwo => card.Height == 12;
    }
}

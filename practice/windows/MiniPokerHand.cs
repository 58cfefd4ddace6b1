namespace Korval.Practice;

/// <summary>What five cards are worth in mini poker.</summary>
/// <param name="Name">As players call it.</param>
/// <param name="Times">It pays so many times the bet.</param>
public sealed record MiniPokerHand(string Name, int Times)
{
    public static readonly MiniPokerHand
        Royal = new("Thùng phá sảnh lớn", 0), StraightFlush = new("Thùng phá sảnh", 500), Four = new("Tứ quý", 100),
        FullHouse = new("Cù lũ", 30), Flush = new("Thùng", 20), Straight = new("Sảnh", 12), Three = new("Sám cô", 6),
        TwoPairs = new("Hai đôi", 4), HighPair = new("Đôi J trở lên", 2), Nothing = new("", 0);

    public static readonly MiniPokerHand[] All = [Royal, StraightFlush, Four, FullHouse, Flush, Straight, Three, TwoPairs, HighPair];

    public bool IsBig => Times >= 30;

    public static MiniPokerHand Of(ReadOnlySpan<Card> cards) => HandRank.Of(cards) switch
    {
        { Kind: HandKind.StraightFlush, Top: HandRank.Ace } => Royal,
        { Kind: HandKind.StraightFlush } => StraightFlush,
        { Kind: HandKind.FourOfAKind } => Four,
        { Kind: HandKind.FullHouse } => FullHouse,
        { Kind: HandKind.Flush } => Flush,
        { Kind: HandKind.Straight } => Straight,
        { Kind: HandKind.Triple } => Three,
        { Kind: HandKind.TwoPairs } => TwoPairs,
        { Kind: HandKind.Pair, Top: > 10 } => HighPair,
        _ => Nothing,
    };
}

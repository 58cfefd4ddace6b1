/*
 * Turns five cards into a prize. Of maps the result of HandRank to one of the shared instances
 * below, and MiniPokerGame multiplies its Multiplier by the bet.
 */
namespace Korval.Practice;

/// <summary>The kinds of hands in Mini Poker, and their prizes.</summary>
/// <param name="Name">The name that players see.</param>
/// <param name="Multiplier">The prize as a multiple of the bet.</param>
public sealed record MiniPokerHand(string Name, int Multiplier)
{
    /// <summary>
    /// RoyalFlush has multiplier 0 because the game settles it as a jackpot.
    /// </summary>
    public static readonly MiniPokerHand
        RoyalFlush = new("Thùng phá sảnh lớn", 0), StraightFlush = new("Thùng phá sảnh", 500), FourOfAKind = new("Tứ quý", 100),
        FullHouse = new("Cù lũ", 30), Flush = new("Thùng", 20), Straight = new("Sảnh", 12), ThreeOfAKind = new("Sám cô", 6),
        TwoPairs = new("Hai đôi", 4), HighPair = new("Đôi J trở lên", 2), Nothing = new("", 0);

    /// <summary>
    /// The index here is the number sent to clients, and Nothing gives -1. This must stay below the
    /// hands, since static fields are initialized in textual order.
    /// </summary>
    public static readonly MiniPokerHand[] WinningHands =
        [RoyalFlush, StraightFlush, FourOfAKind, FullHouse, Flush, Straight, ThreeOfAKind, TwoPairs, HighPair];

    public bool IsBigWin => Multiplier >= 30;

    /// <summary>
    /// The ace case must precede the general straight flush. Pairs of rank 10 or lower become
    /// Nothing.
    /// </summary>
    public static MiniPokerHand Of(ReadOnlySpan<Card> cards) => HandRank.Of(cards) switch
    {
        { Kind: HandKind.StraightFlush, DecidingRank: HandRank.Ace } => RoyalFlush,
        { Kind: HandKind.StraightFlush } => StraightFlush,
        { Kind: HandKind.FourOfAKind } => FourOfAKind,
        { Kind: HandKind.FullHouse } => FullHouse,
        { Kind: HandKind.Flush } => Flush,
        { Kind: HandKind.Straight } => Straight,
        { Kind: HandKind.Triple } => ThreeOfAKind,
        { Kind: HandKind.TwoPairs } => TwoPairs,
        { Kind: HandKind.Pair, DecidingRank: > 10 } => HighPair,
        _ => Nothing,
    };
}

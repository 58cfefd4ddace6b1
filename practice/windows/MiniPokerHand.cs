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

    public static MiniPokerHand Of(IReadOnlyList<Card> cards)
    {
        int[] ranks = [.. cards.Select(static card => card.Rank).Order()];
        int[] equal = [.. ranks.GroupBy(static rank => rank).Select(static group => group.Count()).OrderDescending()];
        bool flush = cards.All(card => card.Suit == cards[0].Suit), high = ranks is [0, 9, 10, 11, 12];
        bool straight = high || equal.Length == 5 && ranks[^1] - ranks[0] == 4;
        return equal switch
        {
            _ when flush && high => Royal,
            _ when flush && straight => StraightFlush,
            [4, ..] => Four,
            [3, 2] => FullHouse,
            _ when flush => Flush,
            _ when straight => Straight,
            [3, ..] => Three,
            [2, 2, ..] => TwoPairs,
            [2, ..] when ranks.GroupBy(static rank => rank).Single(static group => group.Count() == 2).Key is 0 or >= 10 => HighPair,
            _ => Nothing,
        };
    }
}

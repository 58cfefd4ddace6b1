using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Mini poker: five cards of a whole deck, paid by what they are. Royal flushes win the jackpot and come more often than
/// chance would have them; even so less than the stakes comes back.
/// </summary>
internal sealed class MiniPokerGame : WindowGame
{
    private const int RoyalOnceIn = 4_000, ToJackpot = 100;

    /// <summary>The cards lie open on the player's reels so many seconds after the answer.</summary>
    private const double Shown = 2;

    private static readonly int[] bets = [100, 1_000, 10_000];

    /// <param name="Name">As players call it.</param>
    /// <param name="Times">It pays so many times the bet.</param>
    internal sealed record Hand(string Name, int Times)
    {
        public static readonly Hand
            Royal = new("Thùng phá sảnh lớn", 0), StraightFlush = new("Thùng phá sảnh", 500), Four = new("Tứ quý", 100),
            FullHouse = new("Cù lũ", 30), Flush = new("Thùng", 20), Straight = new("Sảnh", 12), Three = new("Sám cô", 6),
            TwoPairs = new("Hai đôi", 4), HighPair = new("Đôi J trở lên", 2), Nothing = new("", 0);

        public static readonly Hand[] All = [Royal, StraightFlush, Four, FullHouse, Flush, Straight, Three, TwoPairs, HighPair];

        public bool IsBig => Times >= 30;

        public static Hand Of(IReadOnlyList<Card> cards)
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

    public MiniPokerGame(PracticeServer server) : base(server, "minipoker", "Mini Poker")
    {
        On("MINIPOKER.GET_INFO", static (player, _) => player.Reply("MINIPOKER.GET_INFO", static reply =>
        {
            reply.WriteList(bets, static (row, bet) => row.WriteInt(bet)).WriteInt(0).WriteInt(Hand.All.Length);
            for (int i = 0; i < Hand.All.Length; i++)
            {
                reply.WriteInt(i).WriteString(Hand.All[i].Name).WriteInt(Hand.All[i].Times);
            }
        }));
        On("MINIPOKER.START", Spin);
    }

    private void Spin(Session player, IncomingMessage request)
    {
        int bet = request.ReadInt();
        if (!bets.Contains(bet))
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        Take(player.Player, bet);
        FeedJackpot(bet, bet / ToJackpot);
        Card[] cards = Random.Next(RoyalOnceIn) == 0 ? Royal() : Card.Shuffled(Random)[..5];
        Hand hand = Hand.Of(cards);
        long won = (long)hand.Times * bet;
        if (hand == Hand.Royal)
        {
            won = PayJackpot(bet, player.Player, Shown);
        }
        else if (won > 0)
        {
            Pay(player.Player, won, Shown);
        }

        if (hand.IsBig)
        {
            Praise(player.Player, bet, won);
        }

        Remember(player.Player, bet, won - bet);
        player.Reply("MINIPOKER.START", reply => reply
            .WriteByteList([.. cards.Select(static card => card.Code)]).WriteInt(Array.IndexOf(Hand.All, hand)).WriteString(hand.Name)
            .WriteBool(hand == Hand.Royal).WriteBool(hand.IsBig).WriteInt((int)won).WriteLong(player.Player.Gold));
    }

    private Card[] Royal()
    {
        int suit = Random.Next(4);
        Card[] cards = [.. new[] { 9, 10, 11, 12, 0 }.Select(rank => new Card(suit * 13 + rank))];
        Random.Shuffle(cards);
        return cards;
    }
}

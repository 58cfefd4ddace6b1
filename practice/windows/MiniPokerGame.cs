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

    public MiniPokerGame(PracticeServer server) : base(server, "minipoker", "Mini Poker")
    {
        On("MINIPOKER.GET_INFO", static (player, _) => player.Reply("MINIPOKER.GET_INFO", static reply =>
        {
            reply.WriteList(bets, static (row, bet) => row.WriteInt(bet)).WriteInt(0).WriteInt(MiniPokerHand.All.Length);
            for (int i = 0; i < MiniPokerHand.All.Length; i++)
            {
                reply.WriteInt(i).WriteString(MiniPokerHand.All[i].Name).WriteInt(MiniPokerHand.All[i].Times);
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
        MiniPokerHand hand = MiniPokerHand.Of(cards);
        long won = (long)hand.Times * bet;
        if (hand == MiniPokerHand.Royal)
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
            .WriteByteList([.. cards.Select(static card => card.Code)]).WriteInt(Array.IndexOf(MiniPokerHand.All, hand)).WriteString(hand.Name)
            .WriteBool(hand == MiniPokerHand.Royal).WriteBool(hand.IsBig).WriteInt((int)won).WriteLong(player.Player.Gold));
    }

    private Card[] Royal()
    {
        int suit = Random.Next(4);
        Card[] cards = [.. new[] { 9, 10, 11, 12, 0 }.Select(rank => new Card(suit * 13 + rank))];
        Random.Shuffle(cards);
        return cards;
    }
}

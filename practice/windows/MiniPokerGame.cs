using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Mini Poker: the player gets five cards from a full deck and is paid for the hand. Royal flushes win the jackpot and are more frequent
/// than with random cards, but on average players still get back less than they bet.
/// </summary>
internal sealed class MiniPokerGame : SmallSlot
{
    private const int SpinsPerRoyalFlush = 4_000;

    public MiniPokerGame(PracticeServer server)
        : base(server, new("minipoker", "Mini Poker")
        {
            RankingKey = "minipoker",
            PrizeMultipliers = [5, 11, 19, 29],
            HistoryPosition = 1,
            InitialJackpotInBets = 550,
        })
    {
        On("MINIPOKER.GET_INFO", static (session, _) => session.Reply("MINIPOKER.GET_INFO", static reply =>
        {
            reply.WriteList(Bets, static (row, bet) => row.WriteInt(bet)).WriteInt(0).WriteInt(MiniPokerHand.WinningHands.Length);
            for (int i = 0; i < MiniPokerHand.WinningHands.Length; i++)
            {
                reply.WriteInt(i).WriteString(MiniPokerHand.WinningHands[i].Name).WriteInt(MiniPokerHand.WinningHands[i].Multiplier);
            }
        }));
        On("MINIPOKER.START", Spin);
    }

    private void Spin(Session session, IncomingMessage request)
    {
        int bet = request.ReadInt();
        int stake = TakeStake(session.Player, bet);
        Card[] cards = Random.Next(SpinsPerRoyalFlush) == 0 ? CreateRoyalFlush() : Card.CreateShuffledDeck(Random)[..5];
        MiniPokerHand hand = MiniPokerHand.Of(cards);
        bool isJackpot = hand == MiniPokerHand.RoyalFlush;
        long winAmount = SettleSpin(session.Player, bet, stake, (long)hand.Multiplier * bet, isJackpot, hand.IsBigWin);
        session.Reply("MINIPOKER.START", reply => reply
            .WriteByteList([.. cards.Select(static card => card.Code)])
            .WriteInt(Array.IndexOf(MiniPokerHand.WinningHands, hand)).WriteString(hand.Name)
            .WriteBool(isJackpot).WriteBool(hand.IsBigWin).WriteInt((int)winAmount).WriteLong(session.Player.Gold));
    }

    private Card[] CreateRoyalFlush()
    {
        int suit = Random.Next(4);
        Card[] cards = [.. new[] { 9, 10, 11, 12, 0 }.Select(rank => new Card(suit * 13 + rank))];
        Random.Shuffle(cards);
        return cards;
    }
}

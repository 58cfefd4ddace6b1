using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Mini poker: five cards of a whole deck, paid by what they are. Royal flushes win the jackpot and come more often than
/// chance would have them; even so less than the stakes comes back.
/// </summary>
internal sealed class MiniPokerGame : SmallSlot
{
    private const int SpinsPerRoyalFlush = 4_000;

    public MiniPokerGame(PracticeServer server) : base(server, new("minipoker", "Mini Poker") { RankingKey = "minipoker", PrizeMultipliers = [5, 11, 19, 29], HistoryPosition = 1, JackpotMultiplier = 550 })
    {
        On("MINIPOKER.GET_INFO", static (player, _) => player.Reply("MINIPOKER.GET_INFO", static reply =>
        {
            reply.WriteList(Bets, static (row, bet) => row.WriteInt(bet)).WriteInt(0).WriteInt(MiniPokerHand.WinningHands.Length);
            for (int i = 0; i < MiniPokerHand.WinningHands.Length; i++)
            {
                reply.WriteInt(i).WriteString(MiniPokerHand.WinningHands[i].Name).WriteInt(MiniPokerHand.WinningHands[i].Multiplier);
            }
        }));
        On("MINIPOKER.START", Spin);
    }

    private void Spin(Session player, IncomingMessage request)
    {
        int bet = request.ReadInt();
        int stake = TakeStake(player.Player, bet);
        Card[] cards = Random.Next(SpinsPerRoyalFlush) == 0 ? CreateRoyalFlush() : Card.CreateShuffledDeck(Random)[..5];
        MiniPokerHand hand = MiniPokerHand.Of(cards);
        long won = SettleSpin(player.Player, bet, stake, (long)hand.Multiplier * bet, hand == MiniPokerHand.RoyalFlush, hand.IsBigWin);
        player.Reply("MINIPOKER.START", reply => reply
            .WriteByteList([.. cards.Select(static card => card.Code)]).WriteInt(Array.IndexOf(MiniPokerHand.WinningHands, hand)).WriteString(hand.Name)
            .WriteBool(hand == MiniPokerHand.RoyalFlush).WriteBool(hand.IsBigWin).WriteInt((int)won).WriteLong(player.Player.Gold));
    }

    private Card[] CreateRoyalFlush()
    {
        int suit = Random.Next(4);
        Card[] cards = [.. new[] { 9, 10, 11, 12, 0 }.Select(rank => new Card(suit * 13 + rank))];
        Random.Shuffle(cards);
        return cards;
    }
}

using Korval.Net;
using Korval.Practice.Bets;

namespace Korval.Practice.Poker;

/// <summary>Two cards each and five for all: three, one and one more, with a round of bets before and after each.</summary>
public sealed class PokerTable(TableOrder order) : BettingTable(order, order.Game.Seats)
{
    public static readonly CardGame Info = new("poker", "Poker", 9, 1, static order => new PokerTable(order))
    {
        HouseRule = new Dictionary<string, string> { ["maxBet"] = "1000" },
    };

    private const int ClosedCard = 52, HandSize = 2, BoardSize = 5;
    private Card[] deck = [];
    private int dealer = -1, smallBlind, bigBlind;
    private int lastDealer = -1; // his slot
    private int open;

    /// <summary>The founder of a table limits a raise; clients know ten bets where he has said nothing.</summary>
    protected override long MostRaise => Order.Choice("maxBet", 10, 10, 50, 100, 200, 500, 1000) * (long)Order.Bet;

    protected override double DealSeconds => 0.7 + 0.18 * Players.Length;

    protected override Card[] HandOf(Seat seat) => Array.IndexOf(Players, seat) is >= 0 and int player ? [.. Board, .. HandOf(player)] : [];

    private Card[] HandOf(int player) => deck[(BoardSize + HandSize * player)..][..HandSize];

    protected override IReadOnlyList<Card> Board => deck[..open];

    // ---- cards

    protected override void Begin()
    {
        (deck, open) = (Cut(Card.Shuffled(Random)), 0);
        dealer = Math.Max(0, Array.FindIndex(Players, seat => seat.Slot > lastDealer));
        lastDealer = Players[dealer].Slot;

        // Where only two play the dealer has the small blind.
        smallBlind = Players.Length == 2 ? dealer : (dealer + 1) % Players.Length;
        bigBlind = (smallBlind + 1) % Players.Length;
        Post(smallBlind, Order.Bet / 2);
        Post(bigBlind, Order.Bet);
    }

    protected override int FirstToSpeak(int round) => ((round == 0 ? bigBlind : dealer) + 1) % Players.Length;

    protected override double DealMore(int round)
    {
        int before = open;
        open = round + 2;
        Everyone("DEAL", note => note.WriteByteList(Codes(Board.Skip(before))).WriteInt((int)Betting.Pot));
        bool isLastAndDear = open == BoardSize && Betting.Stakes.Count(static stake => stake is { HasFolded: false, Left: > 0 }) < 2;
        return isLastAndDear ? 3.4 : 1.9;
    }

    // ---- the end

    private Card[] Seven(int player) => [.. deck[..BoardSize], .. HandOf(player)];

    protected override HandRank RankOf(int player) => HandRank.BestOf(Seven(player), new Card[5]);

    protected override double ShowHands(HandRank[] hands)
    {
        int[] shown = [.. Enumerable.Range(0, Players.Length).Where(player => !Betting.Stakes[player].HasFolded)];
        int best = shown.MaxBy(player => hands[player]);
        Everyone("SHOW_PLAYER_CARD", note => note.WriteByte(Players[best].Slot).WriteString(hands[best].Name).WriteList(shown, (row, player) =>
        {
            Card[] five = new Card[5];
            HandRank.BestOf(Seven(player), five);
            row.WriteByte(Players[player].Slot).WriteByteList(Codes(HandOf(player))).WriteByteList(Codes(five)).WriteString(hands[player].Name);
        }));
        return 3.6;
    }

    // ---- what players see

    protected override IEnumerable<int> CardsOf(int player, bool open) => open ? Codes(HandOf(player)) : [ClosedCard, ClosedCard];

    protected override void WriteMarks(OutgoingRequest message) =>
        message.WriteByte(Players[dealer].Slot).WriteByte(Players[smallBlind].Slot).WriteByte(Players[bigBlind].Slot);

    // Before the first cards of all, most others will fold: two of them count, and against a large raise
    // only who has made it.
    protected override (double, int) Judge(int player)
    {
        int others = Math.Min(open > 0 ? Players.Length : Betting.ToCall > 0.8 * Betting.Pot ? 1 : 2, Betting.Stakes.Count(static stake => !stake.HasFolded) - 1);
        return (Odds.Of(Random, HandSize, HandOf(player), [.. Enumerable.Repeat<Card[]>([], others)], [.. Board], BoardSize), others);
    }
}

using Korval.Practice.Bets;

namespace Korval.Practice.XiTo;

/// <summary>Five cards each, the first one closed, with a round of bets from the second card on.</summary>
public sealed class XiToTable(TableOrder order) : BettingTable(order, order.Game.Seats)
{
    public static readonly CardGame Info = new("xito", "Xì Tố", 5, 1, static order => new XiToTable(order));

    private const int ClosedCard = 52, HandSize = 5;
    private readonly List<Card> deck = [];
    private List<Card>[] hands = [];

    protected override int MostRaises => 3;

    /// <summary>The founder of a table may limit what is lost in one match.</summary>
    protected override long MostStake => Math.Min(base.MostStake, Order.Choice("maxBet", int.MaxValue, 10, 50, 100, 200, 500, 1000) * (long)Order.Bet);

    protected override double DealSeconds => 0.6 + 0.18 * Players.Length;

    // ---- cards

    protected override void Begin()
    {
        deck.Clear();
        deck.AddRange(Cut(Card.Shuffled(Random)));
        hands = [.. Players.Select(_ => new List<Card> { Draw(), Draw() })];
        for (int player = 0; player < Players.Length; player++)
        {
            Post(player, Order.Bet);
        }

        Betting.Gather();
    }

    private Card Draw()
    {
        Card card = deck[^1];
        deck.RemoveAt(deck.Count - 1);
        return card;
    }

    protected override double DealMore(int round)
    {
        for (int i = 0, first = FirstToSpeak(round); i < Players.Length; i++)
        {
            int player = (first + i) % Players.Length;
            if (!Betting.Stakes[player].HasFolded)
            {
                Card card = Draw();
                hands[player].Add(card);
                Everyone("MOVE", note => WriteMove(note, [card.Code], -1, to: Players[player].Slot, place: hands[player].Count - 1).WriteInt((int)Betting.Pot));
            }
        }

        return 1.2 + 0.1 * Players.Length;
    }

    /// <summary>Whoever shows the best cards; of equal ones the highest suit of the highest card decides.</summary>
    protected override int FirstToSpeak(int round) => Enumerable.Range(0, Players.Length)
        .Where(player => !Betting.Stakes[player].HasFolded)
        .MaxBy(player => (HandRank.Of(Open(player)).Value, Open(player).Max(static card => (card.Rank + 12) % 13 * 4 + card.Suit)));

    private Card[] Open(int player) => [.. hands[player].Skip(1)];

    // ---- the end

    protected override HandRank RankOf(int player) => HandRank.Of([.. hands[player]], lowestCounts: false);

    protected override double ShowHands(HandRank[] hands)
    {
        int shown = 0;
        for (int player = 0; player < Players.Length; player++)
        {
            if (!Betting.Stakes[player].HasFolded)
            {
                shown++;
                Everyone("SHOW_PLAYER_CARD", note => note.WriteByte(Players[player].Slot).WriteByteList(Codes(this.hands[player])).WriteString(hands[player].Name));
            }
        }

        return 3.4 + 0.25 * shown;
    }

    // ---- what players see

    protected override Card[] HandOf(Seat seat) => Array.IndexOf(Players, seat) is >= 0 and int player ? [.. hands[player]] : [];

    protected override IEnumerable<int> CardsOf(int player, bool open) => open ? Codes(hands[player]) : [ClosedCard, .. Codes(Open(player))];

    // Against a large raise only those count who have made it, or matched it as far as their Gold goes.
    protected override (double, int) Judge(int player)
    {
        long least = Betting.ToCall > 0.6 * Betting.Pot ? Betting.Highest : 0;
        Card[][] others = [.. Enumerable.Range(0, Players.Length).Where(other => other != player && Betting.Stakes[other] is { HasFolded: false } stake && (stake.Paid >= least || stake.Left == 0)).Select(Open)];
        return (Odds.Of(Random, HandSize, hands[player], others), others.Length);
    }
}

using Korval.Net;

namespace Korval.Practice.Chan;

/// <summary>
/// A table at which Chắn is shown: the house plays all four hands. The regulars play for their own Gold, people look on and
/// stake nothing.
/// </summary>
public sealed class ChanTable : CardTable
{
    private const int PlayerCount = 4, DealtCards = 19, TurnSeconds = 20;
    private const int Nobody = -1, Closed = 0, InHand = 1, Eaten = 2, Free = 3; // the lines of a player's cards

    private Hand[] hands = [];
    private List<LongCard>[] free = [];
    private Seat[] players = [];
    private Queue<LongCard> deck = [];
    private (LongCard Card, int Player)? top; // the latest card that is free
    private int turn;
    private bool hasDrawn, mustDiscard;
    private Account? lastWinner;

    public ChanTable(TableOrder order) : base(order, PlayerCount) { }

    protected override IReadOnlyList<TableState> States { get; } = [new(2, "play")];
    protected override int LeastPlayers => PlayerCount;
    protected override double RestSeconds => 6;

    protected override void MoveFor(Seat seat) { } // nobody is waited for

    // ---- the match, one act at a time, so that it can be followed

    protected override void Deal()
    {
        players = [.. Playing];
        foreach (Seat seat in players.Where(static seat => seat.IsBot))
        {
            Hold(seat, PurseOf(seat));
        }

        deck = new(LongCard.Shuffled(Random));
        hands = [.. players.Select(_ => new Hand(Enumerable.Range(0, DealtCards).Select(_ => deck.Dequeue()).ToArray()))];
        free = [.. players.Select(static _ => new List<LongCard>())];
        turn = Math.Max(0, Array.FindIndex(players, seat => seat.Player == lastWinner));
        hands[turn].Cards.Add(deck.Dequeue());
        (top, hasDrawn, mustDiscard) = (null, false, true);
        TellStart();
        Later(2, () => GiveTurnTo(turn));
    }

    private void Later(double seconds, Action act) => UntilMatchEnds.After(seconds, act);

    private void GiveTurnTo(int player)
    {
        (turn, hasDrawn) = (player, false);
        SetTurn(players[player].Slot, TurnSeconds, static _ => "play");
        Later(0.7 + 0.7 * Random.NextDouble(), Act);
    }

    private void Act()
    {
        Hand hand = hands[turn];
        if (mustDiscard)
        {
            Discard(hand.ChooseDiscard());
        }
        else if (top is { } offered && hand.ChoosePartner(offered.Card) is { } partner)
        {
            Eat(turn, [partner]);
        }
        else if (hasDrawn)
        {
            GiveTurnTo((turn + 1) % PlayerCount);
        }
        else if (deck.TryDequeue(out LongCard card))
        {
            Draw(card);
        }
        else
        {
            lastWinner = null;
            EndMatch([], "Hết nọc, ván này hòa");
        }
    }

    private void Discard(LongCard card)
    {
        hands[turn].Cards.Remove(card);
        mustDiscard = false;
        Offer(card);
        Move([card], players[turn].Slot, InHand, players[turn].Slot, Free);
        if (!SomebodyClaims())
        {
            GiveTurnTo((turn + 1) % PlayerCount);
        }
    }

    private void Draw(LongCard card)
    {
        hasDrawn = true;
        Offer(card);
        Move([card], Nobody, Closed, players[turn].Slot, Free);
        int winner = FromTurnOn().FirstOrDefault(player => hands[player].WinsWith(card), Nobody);
        if (winner >= 0)
        {
            Later(1.4, () => Win(winner));
        }
        else if (!SomebodyClaims())
        {
            Later(0.8 + 0.6 * Random.NextDouble(), Act);
        }
    }

    private void Offer(LongCard card)
    {
        free[turn].Add(card);
        top = (card, turn);
    }

    private IEnumerable<int> FromTurnOn() => Enumerable.Range(0, PlayerCount).Select(i => (turn + i) % PlayerCount);

    // Who holds the other three takes the card out of turn.
    private bool SomebodyClaims()
    {
        LongCard card = top!.Value.Card;
        int player = FromTurnOn().FirstOrDefault(player => hands[player].MayClaim(card), Nobody);
        if (player < 0)
        {
            return false;
        }

        Later(0.9, () =>
        {
            Remark(players[player], "Chíu!", "Chíu nhé!");
            Eat(player, [card, card, card]);
        });
        return true;
    }

    private void Eat(int player, LongCard[] own)
    {
        (LongCard card, int giver) = top!.Value;
        free[giver].RemoveAt(free[giver].Count - 1);
        top = null;
        hands[player].Eat(card, own);
        Move([card, .. own], players[giver].Slot, Free, players[player].Slot, Eaten);
        mustDiscard = true;
        GiveTurnTo(player);
    }

    // ---- the end

    private void Win(int player)
    {
        Seat winner = players[player];
        Hand hand = hands[player];
        (LongCard card, int giver) = top!.Value;
        hand.Cards.Add(card);
        Reckoning reckoning = Reckoning.Of(hand, lastWinner == winner.Player, drewIt: giver == player);
        lastWinner = winner.Player;

        Everyone("SPREAD", note => note.WriteByte(winner.Slot).WriteByte(0).WriteString(reckoning.Title).WriteString(""));
        Everyone("SHOW_PLAYER_CARD", note => note.WriteByte(winner.Slot).WriteByteList(Codes(hand.InPairs())));
        Remark(winner, "Ù!", "Ù rồi nhé!", "Cảm ơn cả nhà!");
        EndMatch(winner.IsBot ? Payments(winner, (long)reckoning.Points * Order.Bet) : [], reckoning.Sum);
    }

    private Result[] Payments(Seat winner, long price)
    {
        Seat[] payers = [.. players.Where(seat => seat.IsBot && seat != winner)];
        return [new(winner, 1, price * payers.Length), .. payers.Select(seat => new Result(seat, 4, -price))];
    }

    // ---- the cards on the wire

    private void Move(IReadOnlyList<LongCard> cards, int from, int fromLine, int to, int toLine) =>
        Everyone("MOVE", note => note.WriteByteList(Codes(cards)).WriteByte(from).WriteByte(fromLine).WriteByte(to).WriteByte(toLine).WriteByte(0));

    private static int[] Codes(IEnumerable<LongCard> cards) => [.. cards.Select(static card => card.Code)];

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        message.WriteByte(players.Length);
        for (int player = 0; player < players.Length; player++)
        {
            message.WriteByte(players[player].Slot).WriteByte(3).WriteByte(InHand);
            if (players[player] == viewer)
            {
                WriteOpen(hands[player].Cards);
            }
            else
            {
                message.WriteByte(hands[player].Cards.Count);
            }

            message.WriteByte(Eaten);
            WriteOpen(hands[player].Eaten);
            message.WriteByte(Free);
            WriteOpen(free[player]);
        }

        void WriteOpen(IEnumerable<LongCard> cards) => message.WriteByte(-1).WriteByteList(Codes(cards));
    }
}

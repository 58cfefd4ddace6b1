using Korval.Net;

namespace Korval.Practice.Chan;

/// <summary>
/// A table at which Chắn is shown: the house plays all four hands. The regulars play for their own Gold, people look on and
/// stake nothing.
/// </summary>
public sealed class ChanTable : CardTable
{
    public static readonly CardGame Info = new("chan", "Chắn", 4, 0, static order => new ChanTable(order));

    private const int PlayerCount = 4, DealtCards = 19, TurnSeconds = 20;
    private const int Nobody = -1, Closed = 0, InHand = 1, Eaten = 2, Free = 3; // the lines of a player's cards

    private Hand[] hands = [];
    private List<LongCard>[] free = [];
    private Seat[] players = [];
    private Queue<LongCard> deck = [];
    private (LongCard Card, int Place, int From)? top; // the latest card that is free, where it lies and whose it was
    private int turn; // free cards come to his place
    private bool hasDrawn; // he may take the free card there himself, before the next one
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

        deck = new(Cut(LongCard.Shuffled(Random)));
        turn = Math.Max(0, Array.FindIndex(players, seat => seat.Player == lastWinner));
        hands = [.. players.Select((_, player) => new Hand([.. Enumerable.Range(0, player == turn ? DealtCards + 1 : DealtCards).Select(_ => deck.Dequeue())]))];
        free = [.. players.Select(static _ => new List<LongCard>())];
        (top, hasDrawn) = (null, false);
        TellStart();
        Later(2, () =>
        {
            if (hands[turn].IsComplete)
            {
                Win(turn);
            }
            else
            {
                Await(turn, () => Discard(turn));
            }
        });
    }

    private void Later(double seconds, Action act) => UntilMatchEnds.After(seconds, act);

    private void Await(int player, Action act)
    {
        SetTurn(players[player].Slot, TurnSeconds, static _ => "play");
        Later(0.7 + 0.7 * Random.NextDouble(), act);
    }

    private void GiveTurnTo(int player)
    {
        (turn, hasDrawn) = (player, false);
        Await(turn, Act);
    }

    private void Act()
    {
        if (top is { } offered && offered.From != turn && hands[turn].ChoosePartner(offered.Card) is { } partner)
        {
            hasDrawn = false;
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

    private void Draw(LongCard card)
    {
        hasDrawn = true;
        Offer(card, Nobody);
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

    // Who has taken a card out of turn discards to where it lay, and play goes on as if that card had come there.
    private void Discard(int player)
    {
        LongCard card = hands[player].ChooseDiscard();
        hands[player].Cards.Remove(card);
        Offer(card, player);
        if (SomebodyClaims())
        {
            return;
        }

        if (hasDrawn)
        {
            Await(turn, Act);
        }
        else
        {
            GiveTurnTo((turn + 1) % PlayerCount);
        }
    }

    private void Offer(LongCard card, int from)
    {
        free[turn].Add(card);
        top = (card, turn, from);
        Move([card], from == Nobody ? Nobody : players[from].Slot, from == Nobody ? Closed : InHand, players[turn].Slot, Free);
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
        (LongCard card, int place, _) = top!.Value;
        free[place].RemoveAt(free[place].Count - 1);
        top = null;
        hands[player].Eat(card, own);
        Move([card, .. own], players[place].Slot, Free, players[player].Slot, Eaten);
        Await(player, () => Discard(player));
    }

    // ---- the end

    private void Win(int player)
    {
        const int DeckAfterFirst = 22;
        Seat winner = players[player];
        Hand hand = hands[player];
        if (top is { } last)
        {
            hand.Cards.Add(last.Card);
        }

        Reckoning reckoning = Reckoning.Of(hand, top?.Card, wonBefore: lastWinner == winner.Player, drewIt: top?.Place == player, isFirst: deck.Count == DeckAfterFirst);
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
        Everyone("MOVE", note => WriteMove(note, Codes(cards), from, fromLine, to, toLine));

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

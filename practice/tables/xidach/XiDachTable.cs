using Korval.Net;

namespace Korval.Practice.XiDach;

/// <summary>A table at which up to five players bet against the owner, who deals: whoever comes nearer to 21 wins.</summary>
public sealed class XiDachTable : DealerTable
{
    public static readonly CardGame Info = new("blackjack", "Xì Dách", 6, 3, static order => new XiDachTable(order));

    private const int PlayersLeast = 16, DealersLeast = 15, Hidden = 52, BetSeconds = 15;
    private const double BetsAreSeen = 0.7, CardsAreDealt = 1.4, HandsAreSeen = 1.6, DealerOpens = 1, CardIsSeen = 1.2, ChipsFly = 2;

    private readonly Dictionary<Seat, long> bets = [];
    private readonly Dictionary<Seat, Hand> hands = [];
    private readonly HashSet<Seat> open = [], done = [];
    private Queue<Card> deck = [];
    private Action next = static () => { };

    public XiDachTable(TableOrder order) : base(order)
    {
        On("BET", Bet);
        On("HIT", Hit);
        On("STAY", Stay);
    }

    protected override IReadOnlyList<TableState> States { get; } = [new(2, "bet"), new(3, "prepare"), new(4, "wait")];

    // The dealer answers for the bets of all.
    protected override int UsualStake => 8 * Order.Bet;
    protected override int BetsOfADealer => SeatCount - 1;

    private IEnumerable<Seat> Players => Playing.Where(seat => seat != Dealer);

    // ---- the bets

    protected override void OpenMatch()
    {
        bets.Clear();
        hands.Clear();
        open.Clear();
        done.Clear();
        next = DealCards;
        if (Server.Options.IsCurt)
        {
            TellStart();
            SeatLate();
        }

        GiveTurns(Players, "bet", BetSeconds);
    }

    protected override void LetIn(Seat late)
    {
        if (next == DealCards)
        {
            (late.Plays, late.State) = (true, "bet");
            GiveTime(late, BetSeconds);
        }
    }

    // Nobody bets what the dealer cannot pay, and as far as it goes one unit is kept for each who has yet to bet.
    private long MostFor(Seat seat)
    {
        long left = Bank - bets.Values.Sum(), kept = Order.Bet * Players.LongCount(other => other.HasTurn && other != seat);
        return Math.Min(int.MaxValue, Math.Min(left, Math.Max(Order.Bet, left - kept)));
    }

    private void Bet(Seat seat, IncomingMessage request)
    {
        int units = request.ReadShort();
        CheckTurn(seat, "bet");
        if ((long)units * Order.Bet > MostFor(seat))
        {
            throw new RefusedException($"Nhà cái chỉ còn nhận cược đến {Math.Max(0, MostFor(seat) / Order.Bet * Order.Bet):N0} Gold.");
        }

        Stake(seat, units);
        seat.Session!.Reply("BET");
        TellAttribute(seat, "bet", $"{bets[seat]}");
        GoOn();
    }

    private void Stake(Seat seat, int units)
    {
        Take(seat, (long)units * Order.Bet);
        bets[seat] = (long)units * Order.Bet;
        Cover(bets.Values.Sum());
        EndTurn(seat);
    }

    // Nobody's Gold is staked for him: who is late or has gone looks on.
    private void BetFor(Seat seat)
    {
        long most = Math.Min(PurseOf(seat), MostFor(seat)) / Order.Bet;
        if (seat.IsBot && most > 0)
        {
            Stake(seat, (int)Math.Min(most, 1 + Random.Next(3) + Random.Next(3)));
            TellAttribute(seat, "bet", $"{bets[seat]}");
        }
        else
        {
            EndTurn(seat);
            seat.Plays = false;
        }
    }

    // ---- the cards

    private void DealCards()
    {
        Cover(bets.Values.Sum(), isFinal: true);
        if (bets.Count == 0)
        {
            EndMatch([]);
            return;
        }

        deck = new(Cut(Card.Shuffled(Random)));
        if (Server.Options.IsCurt)
        {
            DealOneByOne();
        }
        else
        {
            foreach (Seat seat in Playing)
            {
                hands[seat] = new(deck.Dequeue(), deck.Dequeue());
            }

            TellStart();
        }

        UntilMatchEnds.After(CardsAreDealt, OpenSpecialHands);
    }

    private void DealOneByOne()
    {
        foreach (Seat seat in Playing)
        {
            hands[seat] = new();
        }

        foreach (Seat seat in (Seat[])[.. Playing, .. Playing])
        {
            Draw(seat);
        }
    }

    private void OpenSpecialHands()
    {
        foreach (Seat seat in Playing.Where(seat => hands[seat].IsSpecial))
        {
            Remark(seat, "Đỏ quá!", "Hên ghê!", "Ván này của mình rồi!");
            Finish(seat);
        }

        if (hands[Dealer].IsSpecial)
        {
            UntilMatchEnds.After(HandsAreSeen, OpenHands);
            return;
        }

        next = OpenDealer;
        GiveTurns(Players.Where(seat => !hands[seat].IsFull), "prepare");
        GoOn();
    }

    protected override void MoveFor(Seat seat)
    {
        if (seat.State == "bet")
        {
            BetFor(seat);
            GoOn();
        }
        else
        {
            bool isFull = hands[seat].IsFull;
            HasDealerSlept |= seat == Dealer && !isFull;
            if (!isFull && (hands[seat].Total < LeastOf(seat) || (IsPlayedFor(seat) && Dares(seat))))
            {
                seat.WaitEnd = Math.Max(seat.WaitEnd, Server.Clock.Now); // each card that he is late for is seen
                Draw(seat);
            }
            else
            {
                Finish(seat);
                GoOn();
            }
        }
    }

    // It rarely wins as it is; and a dealer who stood on it would pay more than he takes from all who stop at 17.
    private bool Dares(Seat seat) => hands[seat].Total <= 16 && (seat == Dealer || Random.Next(3) == 0);

    // All look at the dealer's cards, one by one.
    protected override double ThinkSeconds(Seat seat) =>
        seat.Session != null ? CardIsSeen : seat == Dealer ? 1.9 + 0.8 * Random.NextDouble() : base.ThinkSeconds(seat);

    // A full hand is finished as soon as its last card has been seen.
    protected override bool HasChoice(Seat seat) => !(hands.TryGetValue(seat, out Hand? hand) && hand.IsFull);

    private int LeastOf(Seat seat) => seat == Dealer ? DealersLeast : PlayersLeast;

    private void Hit(Seat seat, IncomingMessage request)
    {
        CheckTurn(seat, "prepare");
        if (hands[seat].IsFull)
        {
            throw new RefusedException("Bạn không rút thêm được nữa.");
        }

        seat.Session!.Reply("HIT");
        Draw(seat);
    }

    private void Draw(Seat seat)
    {
        Card card = deck.Dequeue();
        Hand hand = hands[seat];
        hand.Cards.Add(card);
        foreach (Session session in Sessions.ToArray())
        {
            session.Push("TAKE_CARD", note => note.WriteByte(seat.Slot).WriteByte(Sees(session, seat) ? card.Code : Hidden));
        }

        TellAttribute(seat, KindOf(seat), $"{hand.Total}", to: Sessions.Where(session => Sees(session, seat)));
        AwaitMove(seat);
    }

    private void Stay(Seat seat, IncomingMessage request)
    {
        CheckTurn(seat, "prepare");
        if (hands[seat].Total < LeastOf(seat))
        {
            throw new RefusedException($"Bạn phải có ít nhất {LeastOf(seat)} điểm mới được dừng.");
        }

        seat.Session!.Reply("STAY");
        Finish(seat);
        GoOn();
    }

    private static void CheckTurn(Seat seat, string state)
    {
        if (!seat.HasTurn || seat.State != state)
        {
            throw new RefusedException(TooLateOrEarly(seat));
        }
    }

    /// <summary>A hand gets no further card. What is decided by then everybody may see.</summary>
    private void Finish(Seat seat)
    {
        if (hands[seat].Kind != HandValue.Plain)
        {
            Open(seat);
        }

        done.Add(seat);
        TellAttribute(seat, "done");
        EndTurn(seat);
    }

    private void GoOn()
    {
        if (!Playing.Any(seat => seat.HasTurn))
        {
            Action now = next;
            next = static () => { };
            UntilMatchEnds.After(BetsAreSeen, now);
        }
    }

    // ---- the dealer, and the end

    private void OpenDealer()
    {
        Open(Dealer);
        if (Players.Any(seat => hands[seat].Kind is HandValue.Plain or HandValue.FiveCards))
        {
            next = OpenHands;
            UntilMatchEnds.After(DealerOpens, () => GiveTurn(Dealer, "prepare"));
        }
        else
        {
            UntilMatchEnds.After(DealerOpens, OpenHands); // nothing that he draws would change anything
        }
    }

    private void OpenHands()
    {
        SetTurn(-1, 0, static _ => "wait");
        foreach (Seat seat in Playing.ToArray())
        {
            Open(seat);
        }

        Result[] players = [.. bets.Select(bet => ResultOf(bet.Key, hands[bet.Key].Against(hands[Dealer]) * bet.Value))];
        long[] changes = Decide([.. players, ResultOf(Dealer, -players.Sum(static player => player.Owed))]);
        UntilMatchEnds.After(HandsAreSeen, () =>
        {
            Everyone("DIVIDE_CHIP", note => note.WriteByte(Dealer.Slot)
                .WriteList([.. players.Zip(changes)], static (row, player) => row.WriteByte(player.First.Seat.Slot).WriteInt((int)player.Second)));
            UntilMatchEnds.After(ChipsFly, () => EndMatch());
        });
    }

    private static Result ResultOf(Seat seat, long won)
    {
        const int Lost = 1, Drawn = 10, Won = 11;
        return new(seat, won > 0 ? Won : won < 0 ? Lost : Drawn, won);
    }

    // ---- the cards on the wire

    private bool Sees(Session? session, Seat seat) => open.Contains(seat) || (session != null && seat.Session == session);

    private void Open(Seat seat)
    {
        if (open.Add(seat))
        {
            Everyone("SHOW_PLAYER_CARD", note => note.WriteByte(seat.Slot).WriteByteList(Codes(seat)).WriteAsciiString(KindOf(seat)).WriteAsciiString($"{hands[seat].Total}"));
            if (hands[seat].Kind == HandValue.Over)
            {
                Remark(seat, "Quắc mất rồi!", "Tham quá rồi!", "Đen thật!"); // a dealer who knew before would draw no more
            }
        }
    }

    // By these clients know what to call a hand.
    private string KindOf(Seat seat) => hands[seat].Kind switch
    {
        HandValue.TwoAces => "point20",
        HandValue.AceAndTen => "point10",
        HandValue.FiveCards => "point5",
        HandValue.Over => "point-2",
        _ => hands[seat].Total < LeastOf(seat) ? "point-3" : "point0",
    };

    private int[] Codes(Seat seat) => [.. hands[seat].Cards.Select(card => card.Code)];

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        message.WriteList([.. hands.Keys], (row, seat) =>
        {
            bool seen = Sees(viewer?.Session, seat);
            row.WriteByte(seat.Slot).WriteByteList(seen ? Codes(seat) : [.. Codes(seat).Select(static _ => Hidden)])
                .WriteAsciiString(seen ? KindOf(seat) : "").WriteAsciiString(seen ? $"{hands[seat].Total}" : "").WriteAsciiString(done.Contains(seat) ? "done" : "");
        });
        message.WriteList([.. bets], static (row, bet) => row.WriteByte(bet.Key.Slot).WriteInt((int)bet.Value));
    }
}

using Korval.Net;

namespace Korval.Practice.MauBinh;

/// <summary>A table for two or four at which Mau Binh is played: all arrange their hands at once, then they are compared.</summary>
public sealed class MauBinhTable : CardTable
{
    public static readonly CardGame Info = new("maubinh", "Mậu Binh", 4, 10, static order => new MauBinhTable(order));

    private const int ArrangeSeconds = 120; // clients send by themselves five seconds before
    private const double DealSeconds = 1.6, SpecialSeconds = 5;

    /// <summary>Somebody who puts the strongest row behind and thinks no further loses 1.5 chi to a bot that sees all, and half of it to the others.</summary>
    private static readonly double[] eyes = [1, 0.1, 0.03];

    private Dictionary<Seat, Hand> hands = [];
    private bool isShown;

    public MauBinhTable(TableOrder order)
        : base(order, order.Choice("maxNumberOfSlot", 4, 2, 4)) => On("SUBMIT", Submit);

    protected override IReadOnlyList<TableState> States { get; } = [new(2, "arrange"), new(3, "wait")];
    protected override bool TellsTimeLeft => true;
    protected override long MostLoss => (long)Duel.Worth(Special.FullStraightFlush) * (Playing.Count() - 1) * Order.Bet;

    // ---- the match

    protected override void Deal()
    {
        Card[] deck = Cut(Card.Shuffled(Random));
        hands = Playing.Select((seat, i) => (seat, Hand.Deal(deck[(13 * i)..(13 * i + 13)], Random))).ToDictionary();
        isShown = false;
        TellStart();
        if (hands.Values.Any(static hand => hand.Special >= Special.SixPair))
        {
            UntilMatchEnds.After(DealSeconds, ShowHands); // there is nothing to arrange
        }
        else
        {
            GiveTurns(Playing, "arrange", seconds: ArrangeSeconds);
        }
    }

    protected override void MoveFor(Seat seat) => Finish(seat, Arrange(seat));

    // Each bot has an eye of his own for the ways to arrange a hand, and people are helped by an ordinary one.
    private Hand Arrange(Seat seat)
    {
        double eye = eyes[seat.IsBot ? seat.Player.Id % eyes.Length : 1];
        return BestHand.Of(hands[seat].Cards, () => eye == 1 || Random.NextDouble() < eye);
    }

    protected override double ThinkSeconds(Seat seat) => seat.IsBot ? 8 + 22 * Math.Pow(Random.NextDouble(), 1.5) : 3;
    protected override double SleeperSeconds => 30;
    protected override bool SendsItself(string command, double secondsLeft) => secondsLeft < 5.6;

    private void Submit(Seat seat, IncomingMessage request)
    {
        if (!seat.HasTurn)
        {
            throw new RefusedException("Bài của bạn đã được gửi.");
        }

        List<List<int>> rows = request.ReadList(static row => row.ReadByteList());
        Card[] cards = [.. rows.SelectMany(static row => row).Select(static code => new Card(code))];
        if (!rows.Select(static row => row.Count).SequenceEqual([5, 5, 3]) || cards.Except(hands[seat].Cards).Any() || cards.Distinct().Count() != cards.Length)
        {
            throw new RefusedException("Bài gửi lên không hợp lệ.");
        }

        Hand hand = new(cards);
        if (hand.IsFouled)
        {
            throw new RefusedException("Bài lủng. Vui lòng xếp lại bài");
        }

        if (!cards.SequenceEqual(hands[seat].Cards))
        {
            WakeUp(seat); // he has moved them, however late they come
        }

        seat.Session!.Reply("SUBMIT");
        Finish(seat, seat.HasSlept ? Arrange(seat) : hand);
    }

    private void Finish(Seat seat, Hand hand)
    {
        hands[seat] = hand;
        EndTurn(seat);
        TellDone(seat);
        if (!Playing.Any(static other => other.HasTurn))
        {
            ShowHands();
        }
    }

    // ---- the end

    private void ShowHands()
    {
        isShown = true;
        SetTurn(-1, 0, static _ => "wait");
        foreach (Seat seat in hands.Keys.OrderByDescending(seat => hands[seat].Special))
        {
            Everyone("SHOW_PLAYER_CARD", note => WriteHand(note, seat, hands[seat].Special));
        }

        if (hands.Values.Any(static hand => hand.Special > Special.None))
        {
            PayOut(SpecialSeconds, static (one, other) =>
                Math.Sign(one.Special.CompareTo(other.Special)) * Duel.Worth(one.Special > other.Special ? one.Special : other.Special));
        }
        else
        {
            Compare();
        }
    }

    private void Compare()
    {
        Seat[] seats = [.. hands.Keys];
        List<(Seat Seat, Duel Duel)> sides = [];
        for (int one = 0; one < seats.Length; one++)
        {
            for (int other = one + 1; other < seats.Length; other++)
            {
                Duel duel = new(hands[seats[one]], hands[seats[other]]);
                sides.AddRange([(seats[one], duel), (seats[other], duel.Reversed)]);
            }
        }

        Everyone("DROP", note => note.WriteByte(1).WriteList(sides, (row, side) => WriteSide(row, side.Seat, side.Duel)));
        bool hasSweep = sides.Exists(static side => side.Duel.Extra != 0);
        PayOut(ShowSeconds(seats.Length, hasSweep), static (one, other) => new Duel(one, other).Total);
    }

    // As long as clients take for it: each row with each opponent, a sweep, and the sum of all.
    private static double ShowSeconds(int players, bool hasSweep) => 3 * (1.125 + 0.625 * (players - 1)) + (hasSweep ? 1.7 : 0) + 3;

    /// <param name="seen">Seconds until all have seen why.</param>
    /// <param name="points">What the first hand wins from the second, in chi.</param>
    private void PayOut(double seen, Func<Hand, Hand, int> points)
    {
        (Seat Seat, long Gold)[] results =
        [
            .. WithinRisk([.. hands.Keys.Select(seat => (seat, hands.Keys.Where(other => other != seat).Sum(other => Between(seat, other, (long)points(hands[seat], hands[other]) * Order.Bet))))])
                .OrderByDescending(static result => result.Gold),
        ];
        Decide([.. results.Zip(Grade([.. results.Select(static result => result.Gold)]), static (result, grade) => new Result(result.Seat, grade, result.Gold))]);
        UntilMatchEnds.After(seen, () =>
        {
            Remark(results[0].Seat, "Xếp khéo ghê ha!", "Hên quá!", "Ván nữa nha!");
            Remark(results[^1].Seat, "Bài gì kỳ vậy trời!", "Xếp lộn rồi!", "Ván sau gỡ!");
            EndMatch();
        });
    }

    /// <summary>The places of results that fall from the best on: equals share the better one, and all who lose most are last.</summary>
    internal static IEnumerable<int> Grade(List<long> gold) => gold.Select(sum => sum < 0 && sum == gold[^1] ? 4 : gold.IndexOf(sum) + 1);

    protected override Card[] HandOf(Seat seat) => hands.GetValueOrDefault(seat)?.Cards ?? [];

    // ---- the cards on the wire

    protected override void Explain(Session session)
    {
        foreach (Seat seat in Playing)
        {
            if (isShown)
            {
                session.Push("SHOW_PLAYER_CARD", note => WriteHand(note, seat, Special.None));
            }
            else if (!seat.HasTurn)
            {
                TellDone(seat, [session]);
            }
        }
    }

    private void TellDone(Seat seat, IEnumerable<Session>? to = null) => TellAttribute(seat, "done", number: -2, to: to);

    private void WriteHand(OutgoingRequest note, Seat seat, Special special) => note
        .WriteByte(seat.Slot).WriteByteList(Codes(hands[seat].Cards)).WriteAsciiString(special == Special.None ? "" : $"{special}").WriteShort(0);

    private void WriteSide(OutgoingRequest note, Seat seat, Duel duel)
    {
        string title = duel.Extra switch { > 0 => "win3band", < 0 => "lost3band", _ => "" };
        note.WriteByte(seat.Slot).WriteAsciiString(title).WriteAsciiString("").WriteByte(duel.Extra).WriteByte(duel.Rows.Count);
        for (int row = 0; row < duel.Rows.Count; row++)
        {
            note.WriteByte(row + 1).WriteString(hands[seat].Rows[row].Name).WriteByte(duel.Rows[row]);
        }
    }

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        const int Open = -1;
        message.WriteList([.. hands], (player, hand) =>
        {
            player.WriteByte(hand.Key.Slot).WriteByte(3);
            int row = 0;
            foreach (Card[] cards in hand.Value.Parts)
            {
                player.WriteByte(++row);
                if (hand.Key == viewer)
                {
                    player.WriteByte(Open).WriteByteList(Codes(cards));
                }
                else
                {
                    player.WriteByte(cards.Length);
                }
            }
        });
    }
}

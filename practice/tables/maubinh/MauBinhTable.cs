using Korval.Net;

namespace Korval.Practice.MauBinh;

/// <summary>
/// A table for Mậu Binh with two or four seats. All players arrange their cards at the same time. Then the hands are compared.
/// </summary>
public sealed class MauBinhTable : CardTable
{
    public static readonly CardGame Info = new("maubinh", "Mậu Binh", 4, 10, static settings => new MauBinhTable(settings))
    {
        States = [new(2, "arrange"), new(3, "wait")],
        IdleTurnSeconds = 30,
        SendsRemainingTime = true,
    };

    private const int ArrangeSeconds = 120; // clients submit the hand by themselves five seconds earlier
    private const double DealSeconds = 1.6, ShowSpecialHandSeconds = 5;

    /// <summary>
    /// The fraction of all arrangements that a bot considers. A player who only puts their strongest row at the back loses on average
    /// 1.5 points per match to a bot that considers all arrangements, and half as much to the other bots.
    /// </summary>
    private static readonly double[] botSkills = [1, 0.1, 0.03];

    private Dictionary<Seat, Hand> hands = [];
    private bool areHandsShown;

    public MauBinhTable(TableSettings settings)
        : base(settings, settings.GetNumber("maxNumberOfSlot", 4, 2, 4)) => OnCommand("SUBMIT", SubmitHand);

    protected override long InitialReservedGold =>
        (long)HandComparison.PointsFor(SpecialHand.FullStraightFlush) * (PlayingSeats.Count() - 1) * Settings.Bet;

    // ---- the match

    protected override void Deal()
    {
        Card[] deck = ArrangeDeckForTests(Card.CreateShuffledDeck(Random));
        hands = PlayingSeats.Select((seat, i) => (seat, Hand.CreateValidHand(deck[(13 * i)..(13 * i + 13)], Random))).ToDictionary();
        areHandsShown = false;
        BroadcastMatchStart();
        if (hands.Values.Any(static hand => hand.Special >= SpecialHand.SixPair))
        {
            MatchTimers.After(DealSeconds, ShowHands); // a special hand wins, so nobody needs to arrange cards
        }
        else
        {
            GiveTurns(PlayingSeats, "arrange", seconds: ArrangeSeconds);
        }
    }

    protected override void MakeMoveFor(Seat seat) => FinishHand(seat, ArrangeHand(seat));

    // The skill of a bot depends on its id. If a person is late or has left, the server arranges their cards with medium skill.
    private Hand ArrangeHand(Seat seat)
    {
        double skill = botSkills[seat.IsBot ? seat.Player.Id % botSkills.Length : 1];
        return HandArranger.Arrange(hands[seat].Cards, () => skill == 1 || Random.NextDouble() < skill);
    }

    protected override double GetThinkSeconds(Seat seat) => seat.IsBot ? 8 + 22 * Math.Pow(Random.NextDouble(), 1.5) : 3;
    protected override bool IsSentAutomatically(string command, double remainingSeconds) => remainingSeconds < 5.6;

    private void SubmitHand(Seat seat, IncomingMessage request)
    {
        if (!seat.HasTurn)
        {
            throw new RefusedException("Bài của bạn đã được gửi.");
        }

        List<List<int>> rows = request.ReadList(static row => row.ReadByteList());
        Card[] cards = [.. rows.SelectMany(static row => row).Select(static code => new Card(code))];
        bool hasAllRows = rows.Select(static row => row.Count).SequenceEqual([5, 5, 3]);
        if (!hasAllRows || cards.Except(hands[seat].Cards).Any() || cards.Distinct().Count() != cards.Length)
        {
            throw new RefusedException("Bài gửi lên không hợp lệ.");
        }

        Hand hand = new(cards);
        if (hand.IsInvalid)
        {
            throw new RefusedException("Bài lủng. Vui lòng xếp lại bài");
        }

        if (!cards.SequenceEqual(hands[seat].Cards))
        {
            seat.Activity.RecordPresence(); // the player has moved cards and is therefore present, even if the hand arrives late
        }

        seat.Session!.Reply("SUBMIT");
        FinishHand(seat, seat.Activity.HasTimedOut ? ArrangeHand(seat) : hand);
    }

    private void FinishHand(Seat seat, Hand hand)
    {
        hands[seat] = hand;
        EndTurn(seat);
        BroadcastHandFinished(seat);
        if (!PlayingSeats.Any(static other => other.HasTurn))
        {
            ShowHands();
        }
    }

    // ---- end of the match

    private void ShowHands()
    {
        areHandsShown = true;
        EndTurns();
        foreach (Seat seat in hands.Keys.OrderByDescending(seat => hands[seat].Special))
        {
            Broadcast("SHOW_PLAYER_CARD", message => WriteHand(message, seat, hands[seat].Special));
        }

        if (hands.Values.Any(static hand => hand.Special > SpecialHand.None))
        {
            PayOut(ShowSpecialHandSeconds, static (one, other) =>
            {
                SpecialHand higher = one.Special > other.Special ? one.Special : other.Special;
                return Math.Sign(one.Special.CompareTo(other.Special)) * HandComparison.PointsFor(higher);
            });
        }
        else
        {
            CompareAndPayOut();
        }
    }

    private void CompareAndPayOut()
    {
        Seat[] seats = [.. hands.Keys];
        List<(Seat Seat, HandComparison Comparison)> comparisons = [];
        for (int first = 0; first < seats.Length; first++)
        {
            for (int second = first + 1; second < seats.Length; second++)
            {
                HandComparison comparison = new(hands[seats[first]], hands[seats[second]]);
                comparisons.AddRange([(seats[first], comparison), (seats[second], comparison.Reversed)]);
            }
        }

        Broadcast("DROP", message => message
            .WriteByte(1)
            .WriteList(comparisons, (row, entry) => WriteComparison(row, entry.Seat, entry.Comparison)));
        bool hasSweep = comparisons.Exists(static entry => entry.Comparison.SweepBonus != 0);
        PayOut(GetComparisonSeconds(seats.Length, hasSweep), static (one, other) => new HandComparison(one, other).TotalPoints);
    }

    // Returns how long clients need to show the comparison of each row with each opponent, a sweep, and the total.
    private static double GetComparisonSeconds(int playerCount, bool hasSweep) =>
        3 * (1.125 + 0.625 * (playerCount - 1)) + (hasSweep ? 1.7 : 0) + 3;

    /// <param name="showSeconds">How long clients need to show the reason for the payments.</param>
    /// <param name="getPoints">Returns the points (chi) that the first hand wins from the second.</param>
    private void PayOut(double showSeconds, Func<Hand, Hand, int> getPoints)
    {
        List<(Seat Seat, long Gold)> netWins = [];
        foreach (Seat seat in hands.Keys)
        {
            long netWin = hands.Keys
                .Where(other => other != seat)
                .Sum(other => Gold.LimitToRisk(seat, other, (long)getPoints(hands[seat], hands[other]) * Settings.Bet));
            netWins.Add((seat, netWin));
        }

        (Seat Seat, long Gold)[] results = [.. Gold.LimitWins(netWins).OrderByDescending(static result => result.Gold)];
        IEnumerable<int> grades = RankResults([.. results.Select(static result => result.Gold)]);
        Gold.PayResults([.. results.Zip(grades, static (result, grade) => new SeatResult(result.Seat, grade, result.Gold))]);
        MatchTimers.After(showSeconds, () =>
        {
            ChatAsBot(results[0].Seat, "Xếp khéo ghê ha!", "Hên quá!", "Ván nữa nha!");
            ChatAsBot(results[^1].Seat, "Bài gì kỳ vậy trời!", "Xếp lộn rồi!", "Ván sau gỡ!");
            EndMatch();
        });
    }

    /// <summary>
    /// Returns the rank of each result. The results must be sorted from best to worst. Equal results share the better rank, and the
    /// largest loss always has rank 4.
    /// </summary>
    internal static IEnumerable<int> RankResults(List<long> gold) =>
        gold.Select(amount => amount < 0 && amount == gold[^1] ? 4 : gold.IndexOf(amount) + 1);

    protected override Card[] HandOf(Seat seat) => hands.GetValueOrDefault(seat)?.Cards ?? [];

    // ---- messages

    protected override void SendAdditionalTableData(Session session)
    {
        foreach (Seat seat in PlayingSeats)
        {
            if (areHandsShown)
            {
                session.SendEvent("SHOW_PLAYER_CARD", message => WriteHand(message, seat, SpecialHand.None));
            }
            else if (!seat.HasTurn)
            {
                BroadcastHandFinished(seat, [session]);
            }
        }
    }

    private void BroadcastHandFinished(Seat seat, IEnumerable<Session>? recipients = null) =>
        BroadcastPlayerAttribute(seat, "done", number: -2, recipients: recipients);

    private void WriteHand(OutgoingRequest message, Seat seat, SpecialHand special) => message
        .WriteByte(seat.Slot)
        .WriteByteList(GetCodes(hands[seat].Cards))
        .WriteAsciiString(special == SpecialHand.None ? "" : $"{special}")
        .WriteShort(0);

    private void WriteComparison(OutgoingRequest message, Seat seat, HandComparison comparison)
    {
        string title = comparison.SweepBonus switch { > 0 => "win3band", < 0 => "lost3band", _ => "" };
        message.WriteByte(seat.Slot).WriteAsciiString(title).WriteAsciiString("")
            .WriteByte(comparison.SweepBonus).WriteByte(comparison.RowPoints.Count);
        for (int row = 0; row < comparison.RowPoints.Count; row++)
        {
            message.WriteByte(row + 1).WriteString(hands[seat].RowRanks[row].Name).WriteByte(comparison.RowPoints[row]);
        }
    }

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        const int FaceUp = -1;
        message.WriteList([.. hands], (row, entry) =>
        {
            row.WriteByte(entry.Key.Slot).WriteByte(3);
            foreach ((int index, Card[] cards) in entry.Value.CardRows.Index())
            {
                row.WriteByte(index + 1);
                _ = entry.Key == viewer ? row.WriteByte(FaceUp).WriteByteList(GetCodes(cards)) : row.WriteByte(cards.Length);
            }
        });
    }
}

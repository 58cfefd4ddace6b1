using Korval.Net;

namespace Korval.Practice.XiDach;

/// <summary>A table for Xì Dách. Up to five players bet against the dealer. The hand that is nearer to 21 points wins.</summary>
public sealed class XiDachTable : DealerTable
{
    public static readonly CardGame Info = new("blackjack", "Xì Dách", 6, 3, static settings => new XiDachTable(settings))
    {
        States = [new(2, "bet"), new(3, "prepare"), new(4, "wait")],
        UsualStakeInBets = 8, // a bot can become the dealer, who may have to pay all other players
    };

    private const int MinPlayerPoints = 16, MinDealerPoints = 15, FaceDownCard = 52, BetSeconds = 15;
    private const double StepPauseSeconds = 0.7, DealSeconds = 1.4, ShowHandsSeconds = 1.6;
    private const double RevealDealerSeconds = 1, ShowCardSeconds = 1.2, MoveChipsSeconds = 2;

    private readonly Dictionary<Seat, long> bets = [];
    private readonly Dictionary<Seat, Hand> hands = [];
    private readonly HashSet<Seat> revealedSeats = [], finishedSeats = [];
    private Queue<Card> deck = [];
    private Action nextStep = static () => { };

    public XiDachTable(TableSettings settings) : base(settings)
    {
        OnCommand("BET", Bet);
        OnCommand("HIT", HandleHit);
        OnCommand("STAY", HandleStay);
    }

    protected override int MinDealerGoldInBets => Seats.Capacity - 1;

    private IEnumerable<Seat> Players => PlayingSeats.Where(seat => seat != Dealer);

    // ---- bets

    protected override void StartMatch()
    {
        bets.Clear();
        hands.Clear();
        revealedSeats.Clear();
        finishedSeats.Clear();
        nextStep = DealCards;
        if (Server.Options.UsesUnusualTableBehaviour)
        {
            BroadcastMatchStart();
            AddBotDuringMatch();
        }

        GiveTurns(Players, "bet", BetSeconds);
    }

    protected override void OnSeatTakenDuringMatch(Seat seat)
    {
        if (nextStep == DealCards)
        {
            JoinMatch(seat, "bet");
            StartTurnClock(seat, BetSeconds);
        }
    }

    // A player can bet as much as the dealer can still pay. If possible, enough remains for a small bet by each player who has not bet yet.
    private long MaxBetFor(Seat seat)
    {
        long remainingGold = DealerPayoutLimit - bets.Values.Sum();
        long reservedGold = Settings.Bet * Players.LongCount(other => other.HasTurn && other != seat);
        return Math.Min(int.MaxValue, Math.Min(remainingGold, Math.Max(Settings.Bet, remainingGold - reservedGold)));
    }

    private void Bet(Seat seat, IncomingMessage request)
    {
        int units = request.ReadShort();
        RequireTurn(seat, "bet");
        if ((long)units * Settings.Bet > MaxBetFor(seat))
        {
            long maxBet = Math.Max(0, MaxBetFor(seat) / Settings.Bet * Settings.Bet);
            throw new RefusedException($"Nhà cái chỉ còn nhận cược đến {maxBet:N0} Gold.");
        }

        PlaceBet(seat, units);
        seat.Session!.Reply("BET");
        BroadcastPlayerAttribute(seat, "bet", $"{bets[seat]}");
        ContinueMatch();
    }

    private void PlaceBet(Seat seat, int units)
    {
        Gold.Take(seat, (long)units * Settings.Bet);
        bets[seat] = (long)units * Settings.Bet;
        ReservePayout(bets.Values.Sum());
        EndTurn(seat);
    }

    // The server never bets for a person: a player who is late or has left does not take part in this match.
    private void BetOrSitOut(Seat seat)
    {
        long maxUnits = Math.Min(Gold.GetAvailable(seat), MaxBetFor(seat)) / Settings.Bet;
        if (seat.IsBot && maxUnits > 0)
        {
            PlaceBet(seat, (int)Math.Min(maxUnits, 1 + Random.Next(3) + Random.Next(3)));
            BroadcastPlayerAttribute(seat, "bet", $"{bets[seat]}");
        }
        else
        {
            EndTurn(seat);
            seat.SitOut();
        }
    }

    // ---- cards

    private void DealCards()
    {
        ReservePayout(bets.Values.Sum(), areBetsFinal: true);
        if (bets.Count == 0)
        {
            EndMatch([]);
            return;
        }

        deck = new(ArrangeDeckForTests(Card.CreateShuffledDeck(Random)));
        if (Server.Options.UsesUnusualTableBehaviour)
        {
            DealOneByOne();
        }
        else
        {
            foreach (Seat seat in PlayingSeats)
            {
                hands[seat] = new(deck.Dequeue(), deck.Dequeue());
            }

            BroadcastMatchStart();
        }

        MatchTimers.After(DealSeconds, StartPlayerTurns);
    }

    private void DealOneByOne()
    {
        foreach (Seat seat in PlayingSeats)
        {
            hands[seat] = new();
        }

        foreach (Seat seat in (Seat[])[.. PlayingSeats, .. PlayingSeats])
        {
            Draw(seat);
        }
    }

    private void StartPlayerTurns()
    {
        foreach (Seat seat in PlayingSeats.Where(seat => hands[seat].IsSpecial))
        {
            ChatAsBot(seat, "Đỏ quá!", "Hên ghê!", "Ván này của mình rồi!");
            FinishHand(seat);
        }

        if (hands[Dealer].IsSpecial)
        {
            MatchTimers.After(ShowHandsSeconds, FinishMatch);
            return;
        }

        nextStep = StartDealerTurn;
        GiveTurns(Players.Where(seat => !hands[seat].IsComplete), "prepare");
        ContinueMatch();
    }

    protected override void MakeMoveFor(Seat seat)
    {
        if (seat.State == "bet")
        {
            BetOrSitOut(seat);
            ContinueMatch();
        }
        else
        {
            bool isComplete = hands[seat].IsComplete;
            if (seat == Dealer && !isComplete)
            {
                RecordDealerTimeout();
            }

            if (!isComplete && (hands[seat].Points < MinPointsToStay(seat) || (seat.IsPlayedByBot && ShouldDrawAnotherCard(seat))))
            {
                Draw(seat);
            }
            else
            {
                FinishHand(seat);
                ContinueMatch();
            }
        }
    }

    // 16 points rarely win. A dealer who always stopped at 16 would lose Gold to players who stop at 17.
    private bool ShouldDrawAnotherCard(Seat seat) => hands[seat].Points <= 16 && (seat == Dealer || Random.Next(3) == 0);

    // The dealer draws slowly, because all players watch these cards.
    protected override double GetThinkSeconds(Seat seat)
    {
        if (seat.Session != null)
        {
            return ShowCardSeconds;
        }

        return seat == Dealer ? 1.9 + 0.8 * Random.NextDouble() : base.GetThinkSeconds(seat);
    }

    // If no card can improve the hand, the server ends the turn as soon as clients have shown the last card.
    protected override bool HasChoice(Seat seat) => !(hands.TryGetValue(seat, out Hand? hand) && hand.IsComplete);

    private int MinPointsToStay(Seat seat) => seat == Dealer ? MinDealerPoints : MinPlayerPoints;

    private void HandleHit(Seat seat, IncomingMessage request)
    {
        RequireTurn(seat, "prepare");
        if (hands[seat].IsComplete)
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
        foreach (Session session in Seats.Sessions.ToArray())
        {
            int cardCode = CanSeeHand(session, seat) ? card.Code : FaceDownCard;
            session.SendEvent("TAKE_CARD", message => message.WriteByte(seat.Slot).WriteByte(cardCode));
        }

        IEnumerable<Session> viewers = Seats.Sessions.Where(session => CanSeeHand(session, seat));
        BroadcastPlayerAttribute(seat, HandCodeOf(seat), $"{hand.Points}", recipients: viewers);
        RestartMoveTimer(seat);
    }

    private void HandleStay(Seat seat, IncomingMessage request)
    {
        RequireTurn(seat, "prepare");
        if (hands[seat].Points < MinPointsToStay(seat))
        {
            throw new RefusedException($"Bạn phải có ít nhất {MinPointsToStay(seat)} điểm mới được dừng.");
        }

        seat.Session!.Reply("STAY");
        FinishHand(seat);
        ContinueMatch();
    }

    private static void RequireTurn(Seat seat, string state)
    {
        if (!seat.HasTurn || seat.State != state)
        {
            throw new RefusedException(GetTurnError(seat));
        }
    }

    /// <summary>Ends the turn of a player. An ordinary hand stays hidden; any other hand, such as one over 21 points, is revealed.</summary>
    private void FinishHand(Seat seat)
    {
        if (hands[seat].Value != HandValue.Plain)
        {
            RevealHand(seat);
        }

        finishedSeats.Add(seat);
        BroadcastPlayerAttribute(seat, "done");
        EndTurn(seat);
    }

    private void ContinueMatch()
    {
        if (!PlayingSeats.Any(seat => seat.HasTurn))
        {
            Action step = nextStep;
            nextStep = static () => { };
            MatchTimers.After(StepPauseSeconds, step);
        }
    }

    // ---- dealer's turn and results

    private void StartDealerTurn()
    {
        RevealHand(Dealer);
        if (Players.Any(seat => hands[seat].Value is HandValue.Plain or HandValue.FiveCards))
        {
            nextStep = FinishMatch;
            MatchTimers.After(RevealDealerSeconds, () => GiveTurn(Dealer, "prepare"));
        }
        else
        {
            MatchTimers.After(RevealDealerSeconds, FinishMatch); // further cards of the dealer would not change any result
        }
    }

    private void FinishMatch()
    {
        EndTurns();
        foreach (Seat seat in PlayingSeats.ToArray())
        {
            RevealHand(seat);
        }

        SeatResult[] playerResults = [.. bets.Select(bet => ResultOf(bet.Key, hands[bet.Key].CompareTo(hands[Dealer]) * bet.Value))];
        long[] changes = Gold.PayResults([.. playerResults, ResultOf(Dealer, -playerResults.Sum(static player => player.NetWin))]);
        MatchTimers.After(ShowHandsSeconds, () =>
        {
            Broadcast("DIVIDE_CHIP", message => message
                .WriteByte(Dealer.Slot)
                .WriteList([.. playerResults.Zip(changes)], static (row, player) => row
                    .WriteByte(player.First.Seat.Slot).WriteInt((int)player.Second)));
            MatchTimers.After(MoveChipsSeconds, () => EndMatch());
        });
    }

    private static SeatResult ResultOf(Seat seat, long netWin)
    {
        const int LossGrade = 1, DrawGrade = 10, WinGrade = 11;
        int grade = netWin switch
        {
            > 0 => WinGrade,
            < 0 => LossGrade,
            _ => DrawGrade,
        };
        return new(seat, grade, netWin);
    }

    // ---- messages

    private bool CanSeeHand(Session? session, Seat seat) => revealedSeats.Contains(seat) || (session != null && seat.Session == session);

    private void RevealHand(Seat seat)
    {
        if (revealedSeats.Add(seat))
        {
            Broadcast("SHOW_PLAYER_CARD", message => message
                .WriteByte(seat.Slot)
                .WriteByteList(CardCodesOf(seat))
                .WriteAsciiString(HandCodeOf(seat))
                .WriteAsciiString($"{hands[seat].Points}"));
            if (hands[seat].Value == HandValue.Bust)
            {
                // The bot must not mention that it has more than 21 points before its cards are revealed.
                ChatAsBot(seat, "Quắc mất rồi!", "Tham quá rồi!", "Đen thật!");
            }
        }
    }

    // These codes tell clients what kind of hand it is.
    private string HandCodeOf(Seat seat) => hands[seat].Value switch
    {
        HandValue.TwoAces => "point20",
        HandValue.AceAndTen => "point10",
        HandValue.FiveCards => "point5",
        HandValue.Bust => "point-2",
        _ => hands[seat].Points < MinPointsToStay(seat) ? "point-3" : "point0",
    };

    private int[] CardCodesOf(Seat seat) => [.. hands[seat].Cards.Select(card => card.Code)];

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        message.WriteList([.. hands.Keys], (row, seat) =>
        {
            bool isVisible = CanSeeHand(viewer?.Session, seat);
            row.WriteByte(seat.Slot)
                .WriteByteList(isVisible ? CardCodesOf(seat) : [.. CardCodesOf(seat).Select(static _ => FaceDownCard)])
                .WriteAsciiString(isVisible ? HandCodeOf(seat) : "")
                .WriteAsciiString(isVisible ? $"{hands[seat].Points}" : "")
                .WriteAsciiString(finishedSeats.Contains(seat) ? "done" : "");
        });
        message.WriteList([.. bets], static (row, bet) => row.WriteByte(bet.Key.Slot).WriteInt((int)bet.Value));
    }
}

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

    /// <summary>What the match waits for. During a pause, clients show what has happened.</summary>
    private enum Step { Bets, Players, Dealer, Pause }

    private const int FaceDownCard = 52, BetSeconds = 15;
    private const double StepPauseSeconds = 0.7, DealSeconds = 1.4, ShowHandsSeconds = 1.6;
    private const double RevealDealerSeconds = 1, ShowCardSeconds = 1.2, MoveChipsSeconds = 2;

    private Match match = null!; // set when the first match begins
    private Step step;

    public XiDachTable(TableSettings settings) : base(settings)
    {
        OnCommand("BET", Bet);
        OnCommand("HIT", HandleHit);
        OnCommand("STAY", HandleStay);
    }

    protected override int MinDealerGoldInBets => Seats.Capacity - 1;

    private IEnumerable<Seat> Players => PlayingSeats.Where(seat => seat != Dealer);

    // ---- steps of a match

    protected override void StartMatch()
    {
        match = new(Dealer);
        step = Step.Bets;
        if (Server.Options.UsesUnusualTableBehaviour)
        {
            BroadcastMatchStart();
            AddBotDuringMatch();
        }

        GiveTurns(Players, "bet", BetSeconds);
    }

    /// <summary>Begins the next step if the match does not wait for any player.</summary>
    private void ContinueMatch()
    {
        if (step == Step.Pause || PlayingSeats.Any(static seat => seat.HasTurn))
        {
            return;
        }

        Action beginNextStep = step switch
        {
            Step.Bets => DealCards,
            Step.Players => StartDealerTurn,
            _ => FinishMatch,
        };
        step = Step.Pause;
        MatchTimers.After(StepPauseSeconds, beginNextStep);
    }

    private void DealCards()
    {
        ReservePayout(match.TotalBets, areBetsFinal: true);
        if (match.Bets.Count == 0)
        {
            EndMatch([]);
            return;
        }

        Card[] deck = ArrangeDeckForTests(Card.CreateShuffledDeck(Random));
        if (Server.Options.UsesUnusualTableBehaviour)
        {
            match.Deal(deck, PlayingSeats, handSize: 0);
            Array.ForEach([.. PlayingSeats, .. PlayingSeats], Draw);
        }
        else
        {
            match.Deal(deck, PlayingSeats, handSize: 2);
            BroadcastMatchStart();
        }

        MatchTimers.After(DealSeconds, StartPlayerTurns);
    }

    private void StartPlayerTurns()
    {
        foreach (Seat seat in PlayingSeats.Where(seat => match.Hands[seat].IsSpecial))
        {
            ChatAsBot(seat, "Đỏ quá!", "Hên ghê!", "Ván này của mình rồi!");
            FinishHand(seat);
        }

        if (match.Hands[Dealer].IsSpecial)
        {
            MatchTimers.After(ShowHandsSeconds, FinishMatch);
            return;
        }

        step = Step.Players;
        GiveTurns(Players.Where(seat => !match.Hands[seat].IsComplete), "prepare");
        ContinueMatch();
    }

    private void StartDealerTurn()
    {
        RevealHand(Dealer);
        if (Players.Any(seat => match.Hands[seat].Value is HandValue.Plain or HandValue.FiveCards))
        {
            step = Step.Dealer;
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

        SeatResult[] playerResults = [.. match.Bets.Keys.Select(seat => ResultOf(seat, match.GetNetWin(seat)))];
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
        return new(seat, netWin switch { > 0 => WinGrade, < 0 => LossGrade, _ => DrawGrade }, netWin);
    }

    // ---- bets

    protected override void OnSeatTakenDuringMatch(Seat seat)
    {
        if (step == Step.Bets)
        {
            JoinMatch(seat, "bet");
            StartTurnClock(seat, BetSeconds);
        }
    }

    // A player can bet as much as the dealer can still pay. If possible, enough remains for a small bet by each player who has not bet yet.
    private long MaxBetFor(Seat seat)
    {
        long remainingGold = DealerPayoutLimit - match.TotalBets;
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
        BroadcastBet(seat);
        ContinueMatch();
    }

    private void PlaceBet(Seat seat, int units)
    {
        long gold = (long)units * Settings.Bet;
        Gold.Take(seat, gold);
        match.PlaceBet(seat, gold);
        ReservePayout(match.TotalBets);
        EndTurn(seat);
    }

    private void BroadcastBet(Seat seat) => BroadcastPlayerAttribute(seat, "bet", $"{match.Bets[seat]}");

    // The server never bets for a person: a player who is late or has left does not take part in this match.
    private void BetOrSitOut(Seat seat)
    {
        long maxUnits = Math.Min(Gold.GetAvailable(seat), MaxBetFor(seat)) / Settings.Bet;
        if (seat.IsBot && maxUnits > 0)
        {
            PlaceBet(seat, (int)Math.Min(maxUnits, 1 + Random.Next(3) + Random.Next(3)));
            BroadcastBet(seat);
        }
        else
        {
            EndTurn(seat);
            seat.SitOut();
        }
    }

    // ---- cards

    private void HandleHit(Seat seat, IncomingMessage request)
    {
        RequireTurn(seat, "prepare");
        if (match.Hands[seat].IsComplete)
        {
            throw new RefusedException("Bạn không rút thêm được nữa.");
        }

        seat.Session!.Reply("HIT");
        Draw(seat);
    }

    private void Draw(Seat seat)
    {
        Card card = match.Draw(seat);
        foreach (Session session in Seats.Sessions.ToArray())
        {
            int cardCode = CanSeeHand(session, seat) ? card.Code : FaceDownCard;
            session.SendEvent("TAKE_CARD", message => message.WriteByte(seat.Slot).WriteByte(cardCode));
        }

        IEnumerable<Session> viewers = Seats.Sessions.Where(session => CanSeeHand(session, seat));
        BroadcastPlayerAttribute(seat, HandCodeOf(seat), $"{match.Hands[seat].Points}", recipients: viewers);
        RestartMoveTimer(seat);
    }

    private void HandleStay(Seat seat, IncomingMessage request)
    {
        RequireTurn(seat, "prepare");
        if (!match.CanStay(seat))
        {
            throw new RefusedException($"Bạn phải có ít nhất {match.GetMinPointsToStay(seat)} điểm mới được dừng.");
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

    // Ends the turn of a player. An ordinary hand stays hidden; any other hand, such as one over 21 points, is revealed.
    private void FinishHand(Seat seat)
    {
        if (match.Hands[seat].Value != HandValue.Plain)
        {
            RevealHand(seat);
        }

        match.Hands[seat].Finish();
        BroadcastPlayerAttribute(seat, "done");
        EndTurn(seat);
    }

    private void RevealHand(Seat seat)
    {
        Hand hand = match.Hands[seat];
        if (hand.IsRevealed)
        {
            return;
        }

        hand.Reveal();
        Broadcast("SHOW_PLAYER_CARD", message => message
            .WriteByte(seat.Slot)
            .WriteByteList(GetCodes(hand.Cards))
            .WriteAsciiString(HandCodeOf(seat))
            .WriteAsciiString($"{hand.Points}"));
        if (hand.Value == HandValue.Bust)
        {
            ChatAsBot(seat, "Quắc mất rồi!", "Tham quá rồi!", "Đen thật!"); // not earlier, because the cards were hidden until now
        }
    }

    // ---- moves of bots and late players

    protected override void MakeMoveFor(Seat seat)
    {
        if (seat.State == "bet")
        {
            BetOrSitOut(seat);
            ContinueMatch();
            return;
        }

        bool isComplete = match.Hands[seat].IsComplete;
        if (seat == Dealer && !isComplete)
        {
            RecordDealerTimeout();
        }

        if (!isComplete && (!match.CanStay(seat) || (seat.IsPlayedByBot && ShouldDrawAnotherCard(seat))))
        {
            Draw(seat);
        }
        else
        {
            FinishHand(seat);
            ContinueMatch();
        }
    }

    // 16 points rarely win. A dealer who always stopped at 16 would lose Gold to players who stop at 17.
    private bool ShouldDrawAnotherCard(Seat seat) => match.Hands[seat].Points <= 16 && (seat == Dealer || Random.Next(3) == 0);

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
    protected override bool HasChoice(Seat seat) => match.Hands.GetValueOrDefault(seat) is not { IsComplete: true };

    // ---- messages

    private bool CanSeeHand(Session? session, Seat seat) => match.Hands[seat].IsRevealed || (session != null && seat.Session == session);

    // These codes tell clients what kind of hand it is.
    private string HandCodeOf(Seat seat) => match.Hands[seat].Value switch
    {
        HandValue.TwoAces => "point20",
        HandValue.AceAndTen => "point10",
        HandValue.FiveCards => "point5",
        HandValue.Bust => "point-2",
        _ => match.CanStay(seat) ? "point0" : "point-3",
    };

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        message.WriteList([.. match.Hands], (row, player) =>
        {
            (Seat seat, Hand hand) = player;
            bool isVisible = CanSeeHand(viewer?.Session, seat);
            row.WriteByte(seat.Slot)
                .WriteByteList(isVisible ? GetCodes(hand.Cards) : [.. hand.Cards.Select(static _ => FaceDownCard)])
                .WriteAsciiString(isVisible ? HandCodeOf(seat) : "")
                .WriteAsciiString(isVisible ? $"{hand.Points}" : "")
                .WriteAsciiString(hand.HasFinished ? "done" : "");
        });
        message.WriteList([.. match.Bets], static (row, bet) => row.WriteByte(bet.Key.Slot).WriteInt((int)bet.Value));
    }
}

using Korval.Net;

namespace Korval.Practice.Bets;

/// <summary>A table at which players bet in rounds. A game deals the cards and knows whose hand is best.</summary>
public abstract class BettingTable : CardTable
{
    private const double ShowLastActionSeconds = 0.8, ReturnChipsSeconds = 0.6;

    private BettingStrategy[] strategies = [];
    private int round;
    private bool areHandsShown; // the hands of all who have stayed in

    protected BettingTable(TableSettings settings, int seatCount) : base(settings, seatCount)
    {
        OnTurnCommand("FOLD", betting => betting.AmountToCall == 0 ? "Bạn có thể xem, không cần úp." : null, _ => Fold());
        OnTurnCommand("CHECK", betting => betting.AmountToCall > 0 ? "Đã có người tố, bạn hãy theo, tố hoặc úp." : null, _ => Check());
        OnTurnCommand("CALL", betting => betting.AmountToCall == 0 ? "Chưa có ai tố, bạn hãy xem hoặc tố." : null, _ => Call());
        OnTurnCommand("OPEN", betting => betting.AmountToCall == 0 ? "Chưa có ai tố, bạn hãy xem hoặc tố." : null, _ => Call());
        OnCommand("RAISE", (seat, request) =>
        {
            CheckTurn(seat);
            long amount = request.ReadInt();
            if (Betting.AmountToCall + amount <= GetAvailableGold(seat))
            {
                amount = Math.Min(amount, Betting.AllInRaise); // who is rich may lose only a part of it here
            }

            ThrowIfError(Betting.GetRaiseError(amount));
            TakeBet(seat, amount);
            seat.Session!.Reply("RAISE");
            Raise(amount);
        });
    }

    /// <summary>Those who play, in their order. Everything else about a match goes by the places in it.</summary>
    protected Seat[] Players { get; private set; } = [];

    protected Betting Betting { get; private set; } = null!; // from the first deal on

    protected override IReadOnlyList<TableState> States { get; } = [new(2, "checkTurn"), new(3, "callTurn"), new(4, "lastTurn"), new(5, "limitedTurn"), new(6, "wait")];

    // ---- what a game adds

    /// <summary>What a player may lose in one match: all that he has, as far as the amounts on the wire reach.</summary>
    protected virtual long MaxStake => int.MaxValue / SeatCount;

    protected virtual long MaxRaise => long.MaxValue;
    protected virtual int MaxRaiseCount => int.MaxValue;

    /// <summary>Rounds of bets in a match.</summary>
    protected const int RoundCount = 4;

    /// <summary>Deals the first cards and takes what is paid before them, with <see cref="PostForcedBet"/>.</summary>
    protected abstract void DealAndPostForcedBets();

    /// <summary>Deals what comes before a further round (1 to 3), and says how long that takes.</summary>
    protected abstract double DealNextCards(int round);

    protected abstract int GetFirstToAct(int round);
    protected abstract double DealSeconds { get; }

    /// <summary>The chance of a hand against so many others, as its owner sees it.</summary>
    protected abstract (double WinChance, int OpponentCount) EstimateWinChance(int player);

    protected abstract HandRank RankOf(int player);

    /// <summary>Opens the hands of those who are still in, and says how long clients take to show who has won.</summary>
    protected abstract double ShowHands(HandRank[] hands);

    /// <summary>A player's cards as he sees them himself, or as the others do.</summary>
    protected abstract IEnumerable<int> CardCodesOf(int player, bool isFaceUp);

    /// <summary>Cards that belong to all.</summary>
    protected virtual IReadOnlyList<Card> Board => [];

    protected virtual void WriteDealerAndBlinds(OutgoingRequest message) { }

    // ---- the match

    protected sealed override void Deal()
    {
        (round, areHandsShown) = (0, false);
        Players = [.. PlayingSeats];
        Betting = new(Players.Select(seat => Math.Min(GetAvailableGold(seat), MaxStake)), Settings.Bet) { MaxRaise = MaxRaise, MaxRaiseCount = MaxRaiseCount };
        strategies = [.. Players.Select(_ => new BettingStrategy(Random))];
        DealAndPostForcedBets();
        BroadcastMatchStart();
        MatchTimers.After(DealSeconds, BeginRound);
    }

    protected void PostForcedBet(int player, long amount) => Take(Players[player], Betting.PostForcedBet(player, amount));

    private void BeginRound()
    {
        Betting.BeginRound(GetFirstToAct(round), isLast: round == RoundCount - 1);
        ContinueRound(pause: 0);
    }

    private void ContinueRound(double pause = ShowLastActionSeconds)
    {
        if (Betting.CurrentPlayer >= 0)
        {
            Seat next = Players[Betting.CurrentPlayer];
            Betting.LimitStack(GetAvailableGold(next));
            GiveTurn(next, GetTurnState());
            return;
        }

        SetTurn(-1, 0, static _ => "wait");
        MatchTimers.After(pause, EndRound);
    }

    private string GetTurnState() => Betting switch
    {
        { AmountToCall: 0 } => "checkTurn",
        { CanRaise: true } => "callTurn",
        { IsLastDecision: true } => "lastTurn",
        _ => "limitedTurn",
    };

    private void EndRound()
    {
        (int player, long refund) = Betting.ReturnUncalledBet();
        if (refund > 0)
        {
            Pay(Players[player], refund);
            BroadcastBet(player, "back");
        }

        MatchTimers.After(refund > 0 ? ReturnChipsSeconds : 0, () =>
        {
            Betting.CollectBets();
            if (Betting.IsDecided || ++round == RoundCount)
            {
                FinishMatch();
            }
            else
            {
                MatchTimers.After(DealNextCards(round), BeginRound);
            }
        });
    }

    private void FinishMatch()
    {
        const double PotFlySeconds = 2;
        HandRank[] hands = [.. Players.Select((_, player) => Betting.IsDecided || Betting.Stakes[player].HasFolded ? default : RankOf(player))];
        areHandsShown = !Betting.IsDecided;
        double seconds = areHandsShown ? ShowHands(hands) : PotFlySeconds;
        long[] shares = Betting.DividePot(hands);
        Broadcast("DIVIDE_CHIP", message =>
        {
            message.WriteByte(Players.Length);
            for (int player = 0; player < Players.Length; player++)
            {
                message.WriteByte(Players[player].Slot).WriteInt((int)Betting.Stakes[player].Paid).WriteInt((int)shares[player]);
            }

            message.WriteInt((int)Betting.Pot);
        });

        int winner = Array.IndexOf(shares, shares.Max());
        bool isDraw = !Betting.IsDecided && hands.Count(hand => hand == hands.Max()) > 1;
        SettleResults(
        [
            .. Players.Select((seat, player) => (seat, Betting.Stakes[player].Paid, Won: shares[player] - Betting.Stakes[player].Paid))
                .Where(static player => player.Paid > 0)
                .Select(player => new Result(player.seat, ResultCodeOf(player.Won, isDraw), player.Won)),
        ]);
        MatchTimers.After(seconds, () =>
        {
            ChatAsBot(Players[winner], "Hên quá!", "Cảm ơn cả nhà!", "Ván nữa nha!", Betting.IsDecided ? "Không ai theo à?" : "Bài đẹp ghê!");
            EndMatch();
        });
    }

    /// <summary>What clients call a result: 1 is a win, 10 a draw, anything else a loss.</summary>
    private static int ResultCodeOf(long won, bool isDraw) => won < 0 ? 4 : won == 0 || isDraw ? 10 : 1;

    // ---- turns

    private void OnTurnCommand(string command, Func<Betting, string?> getError, Action<Seat> action) => OnCommand(command, (seat, _) =>
    {
        CheckTurn(seat);
        ThrowIfError(getError(Betting));
        if (command is "CALL" or "OPEN")
        {
            TakeBet(seat);
        }

        seat.Session!.Reply(command);
        action(seat);
    });

    private void CheckTurn(Seat seat)
    {
        ThrowIfError(seat.HasTurn ? null : GetTurnError(seat));
        Betting.LimitStack(GetAvailableGold(seat));
    }

    // Whoever has nothing left goes on with what lies there.
    private void TakeBet(Seat seat, long raise = 0)
    {
        if (Betting.CostToContinue(raise) is > 0 and long gold)
        {
            Take(seat, gold);
        }
    }

    protected override bool HasFolded(Seat seat) => Betting.Stakes[Array.IndexOf(Players, seat)].HasFolded;

    private static void ThrowIfError(string? error)
    {
        if (error != null)
        {
            throw new RefusedException(error);
        }
    }

    // Who is late or gone risks nothing more.
    protected override void MakeMoveFor(Seat seat)
    {
        int player = Betting.CurrentPlayer;
        (double winChance, int opponentCount) = seat.IsBot ? EstimateWinChance(player) : (0, 1);
        long? raise = seat.IsBot ? strategies[player].SelectAction(Betting, winChance, opponentCount) : Betting.CostToContinue() > 0 ? null : 0;
        if (raise is not { } amount)
        {
            Fold();
        }
        else if (amount == 0 && Betting.AmountToCall == 0)
        {
            Check();
        }
        else
        {
            TakeBet(seat, amount);
            if (amount == 0)
            {
                Call();
            }
            else
            {
                Raise(amount);
            }
        }
    }

    // Large bets take thought; when no person is in the match any more it hurries.
    protected override double ThinkSeconds(Seat seat)
    {
        double randomness = Random.NextDouble(), relativeCost = (double)Betting.CostToContinue() / Betting.Pot;
        bool isAnyPersonActive = Players.Where((other, player) => other.Session != null && !Betting.Stakes[player].HasFolded).Any();
        return (0.6 + 0.5 * randomness + 2.5 * relativeCost * randomness) * (isAnyPersonActive ? 1 : 0.6);
    }

    // ---- acts, whoever does them; the money has moved already

    private void Fold()
    {
        int player = Betting.CurrentPlayer;
        Betting.Fold();
        SetReserved(Players[player], 0);
        Broadcast("FOLD", message => message.WriteByte(Players[player].Slot));
        ContinueRound();
    }

    private void Check()
    {
        int player = Betting.CurrentPlayer;
        Betting.Call();
        Broadcast("CHECK", message => message.WriteByte(Players[player].Slot));
        ContinueRound();
    }

    private void Call()
    {
        int player = Betting.CurrentPlayer;
        Betting.Call();
        BroadcastBet(player, "call");
        ContinueRound();
    }

    private void Raise(long amount)
    {
        int player = Betting.CurrentPlayer;
        Betting.Raise(amount);
        ReserveGoldToCall();
        BroadcastBet(player, "raise");
        if (amount > Betting.Pot / 3)
        {
            ChatAsBot(Players[player], "Tố nè!", "Theo không?", "Ai dám theo?");
        }

        ContinueRound();
    }

    // Whoever is still in may not carry away what he now has to match: he would see the cards for nothing.
    private void ReserveGoldToCall()
    {
        foreach ((Seat seat, Stake stake) in Players.Zip(Betting.Stakes).Where(static player => !player.Second.HasFolded))
        {
            SetReserved(seat, Math.Min(stake.Remaining, Betting.HighestBet - stake.Paid));
        }
    }

    private void BroadcastBet(int player, string type) => Broadcast("RAISE", message => message
        .WriteByte(Players[player].Slot).WriteAsciiString(type).WriteInt((int)Betting.Stakes[player].Paid).WriteInt((int)Betting.Stakes[player].AmountInPot));

    // ---- the whole match

    protected sealed override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        const int TableSlot = -1, HandLine = 1, FaceUp = -1;
        message.WriteInt(Settings.Bet).WriteByte(Players.Length + (Board.Count > 0 ? 1 : 0));
        for (int player = 0; player < Players.Length; player++)
        {
            Stake stake = Betting.Stakes[player];
            int[] cards = stake.HasFolded ? [] : [.. CardCodesOf(player, isFaceUp: areHandsShown || Players[player] == viewer)];
            message.WriteByte(Players[player].Slot).WriteByte(1).WriteByte(HandLine).WriteByte(FaceUp).WriteByteList(cards)
                .WriteInt((int)stake.Stack).WriteInt((int)stake.Paid).WriteInt((int)stake.AmountInPot);
        }

        if (Board.Count > 0)
        {
            message.WriteByte(TableSlot).WriteByte(1).WriteByte(HandLine).WriteByte(FaceUp).WriteByteList(GetCodes(Board));
        }

        WriteDealerAndBlinds(message);
    }
}

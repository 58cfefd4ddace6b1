using Korval.Net;

namespace Korval.Practice.Bets;

/// <summary>The base class for games in which players bet in rounds. The game deals the cards and compares the hands.</summary>
public abstract class BettingTable : CardTable
{
    private const double ShowLastActionSeconds = 0.8, ReturnChipsSeconds = 0.6;

    private BettingStrategy[] strategies = [];
    private int currentRound;
    private bool areHandsShown; // true once the players who have not folded have revealed their cards

    protected BettingTable(TableSettings settings, int seatCount) : base(settings, seatCount)
    {
        OnTurnCommand("FOLD", BetAction.Fold);
        OnTurnCommand("CHECK", BetAction.Check);
        OnTurnCommand("CALL", BetAction.Call);
        OnTurnCommand("OPEN", BetAction.Call);
        OnTurnCommand("RAISE", BetAction.Raise);
    }

    /// <summary>The players of the match in playing order. Other members identify a player by the index in this array.</summary>
    protected Seat[] Players { get; private set; } = [];

    protected Betting Betting { get; private set; } = null!; // set when the first match begins

    protected static IReadOnlyList<TableState> BettingStates { get; } =
        [new(2, "checkTurn"), new(3, "callTurn"), new(4, "lastTurn"), new(5, "limitedTurn"), new(6, "wait")];

    // ---- defined by each game

    /// <summary>
    /// The most that a player can lose in a match. The pot is sent as an int, so all bets together must not exceed the largest int.
    /// </summary>
    protected virtual long MaxStake => int.MaxValue / Seats.Capacity;

    protected virtual long MaxRaise => long.MaxValue;
    protected virtual int MaxRaiseCount => int.MaxValue;

    /// <summary>The number of betting rounds in a match.</summary>
    private const int RoundCount = 4;

    /// <summary>Deals the first cards and takes antes or blinds with <see cref="PostForcedBet"/>.</summary>
    protected abstract void DealAndPostForcedBets();

    /// <summary>
    /// Deals the cards before rounds 1 to 3. Round 0 follows the first deal. Returns how many seconds clients need to show the new cards.
    /// </summary>
    protected abstract double DealNextCards(int round);

    protected abstract int GetFirstPlayer(int round);
    protected abstract double DealSeconds { get; }

    /// <summary>Estimates the chance to win from the cards that the player can see. Also returns the assumed number of opponents.</summary>
    protected abstract (double WinChance, int OpponentCount) EstimateWinChance(int player);

    protected abstract HandRank RankOf(int player);

    /// <summary>Reveals the hands of all players who have not folded. Returns how many seconds clients need to show the winner.</summary>
    protected abstract double ShowHands(HandRank[] hands);

    /// <summary>Returns the numbers of a player's cards, either all face up or as the other players see them.</summary>
    protected abstract IEnumerable<int> CardCodesOf(int player, bool isFaceUp);

    /// <summary>The cards on the table that belong to all players.</summary>
    protected virtual IReadOnlyList<Card> Board => [];

    protected virtual void WriteDealerAndBlinds(OutgoingRequest message) { }

    // ---- the match

    protected sealed override void Deal()
    {
        currentRound = 0;
        areHandsShown = false;
        Players = [.. PlayingSeats];
        IEnumerable<long> maxBets = Players.Select(seat => Math.Min(Gold.GetAvailable(seat), MaxStake));
        Betting = new(maxBets, Settings.Bet) { MaxRaise = MaxRaise, MaxRaiseCount = MaxRaiseCount };
        strategies = [.. Players.Select(_ => new BettingStrategy(Random))];
        DealAndPostForcedBets();
        BroadcastMatchStart();
        MatchTimers.After(DealSeconds, BeginRound);
    }

    protected void PostForcedBet(int player, long amount) => Gold.Take(Players[player], Betting.PostForcedBet(player, amount));

    private void BeginRound()
    {
        Betting.BeginRound(GetFirstPlayer(currentRound), isLast: currentRound == RoundCount - 1);
        ContinueRound(pauseSeconds: 0);
    }

    private void ContinueRound(double pauseSeconds = ShowLastActionSeconds)
    {
        if (Betting.CurrentPlayer >= 0)
        {
            Seat next = Players[Betting.CurrentPlayer];
            Betting.UpdateMaxBet(Gold.GetAvailable(next));
            GiveTurn(next, GetTurnState());
            return;
        }

        EndTurns();
        MatchTimers.After(pauseSeconds, EndRound);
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
            Gold.Pay(Players[player], refund);
            BroadcastBet(player, "back");
        }

        MatchTimers.After(refund > 0 ? ReturnChipsSeconds : 0, () =>
        {
            Betting.MoveBetsToPot();
            currentRound++;
            if (Betting.IsDecided || currentRound == RoundCount)
            {
                FinishMatch();
            }
            else
            {
                MatchTimers.After(DealNextCards(currentRound), BeginRound);
            }
        });
    }

    private void FinishMatch()
    {
        const double PotFlySeconds = 2;
        HandRank[] hands =
        [
            .. Players.Select((_, player) => Betting.IsDecided || Betting.Stakes[player].HasFolded ? default : RankOf(player)),
        ];
        areHandsShown = !Betting.IsDecided;
        double seconds = areHandsShown ? ShowHands(hands) : PotFlySeconds;
        long[] shares = Betting.DividePot(hands);
        BroadcastShares(shares);
        Gold.PayResults(CreateResults(shares, hands));
        MatchTimers.After(seconds, () =>
        {
            string comment = Betting.IsDecided ? "Không ai theo à?" : "Bài đẹp ghê!";
            Seat winner = Players[Array.IndexOf(shares, shares.Max())];
            ChatAsBot(winner, "Hên quá!", "Cảm ơn cả nhà!", "Ván nữa nha!", comment);
            EndMatch();
        });
    }

    private void BroadcastShares(long[] shares) => Broadcast("DIVIDE_CHIP", message => message
        .WriteList([.. Players.Index()], (row, player) => row
            .WriteByte(player.Item.Slot).WriteInt((int)Betting.Stakes[player.Index].TotalBet).WriteInt((int)shares[player.Index]))
        .WriteInt((int)Betting.Pot));

    private SeatResult[] CreateResults(long[] shares, HandRank[] hands) =>
    [
        .. Players
            .Select((seat, player) =>
                (Seat: seat, Bet: Betting.Stakes[player].TotalBet, Share: shares[player], IsTied: Betting.IsTied(player, hands)))
            .Where(static player => player.Bet > 0)
            .Select(player => new SeatResult(player.Seat, GradeOf(player.Share - player.Bet, player.IsTied), player.Share - player.Bet)),
    ];

    /// <summary>Returns the number that clients use for a result: 1 for a win, 10 for a draw, and another number for a loss.</summary>
    private static int GradeOf(long netWin, bool isTied)
    {
        if (netWin < 0)
        {
            return 4;
        }

        return netWin == 0 || isTied ? 10 : 1;
    }

    // ---- turns

    private void OnTurnCommand(string command, BetAction action) => OnCommand(command, (seat, request) =>
    {
        ThrowIfError(seat.HasTurn ? null : GetTurnError(seat));
        Betting.UpdateMaxBet(Gold.GetAvailable(seat));
        long raise = action == BetAction.Raise ? ReadRaise(seat, request) : 0;
        ThrowIfError(action switch
        {
            BetAction.Fold when Betting.AmountToCall == 0 => "Bạn có thể xem, không cần úp.",
            BetAction.Check when Betting.AmountToCall > 0 => "Đã có người tố, bạn hãy theo, tố hoặc úp.",
            BetAction.Call when Betting.AmountToCall == 0 => "Chưa có ai tố, bạn hãy xem hoặc tố.",
            BetAction.Raise => Betting.GetRaiseError(raise),
            _ => null,
        });
        Act(action, raise, command);
    });

    private static void ThrowIfError(string? error)
    {
        if (error != null)
        {
            throw new RefusedException(error);
        }
    }

    // The player may own more Gold than they can lose in one match. If so, a raise that is too high becomes the highest possible one.
    private long ReadRaise(Seat seat, IncomingMessage request)
    {
        long raise = request.ReadInt();
        return Betting.AmountToCall + raise <= Gold.GetAvailable(seat) ? Math.Min(raise, Betting.AllInRaise) : raise;
    }

    protected override bool HasFolded(Seat seat) => Betting.Stakes[Array.IndexOf(Players, seat)].HasFolded;

    // A player who is late or has left bets nothing more: they check if possible, otherwise they fold.
    protected override void MakeMoveFor(Seat seat)
    {
        if (seat.IsBot)
        {
            int player = Betting.CurrentPlayer;
            (double winChance, int opponentCount) = EstimateWinChance(player);
            (BetAction action, long raise) = strategies[player].SelectAction(Betting, winChance, opponentCount);
            Act(action, raise);
        }
        else
        {
            Act(Betting.CostToContinue() > 0 ? BetAction.Fold : Betting.ActionWithoutRaise);
        }
    }

    // Bots think longer about high bets, and less if no person is left in the match.
    protected override double GetThinkSeconds(Seat seat)
    {
        double randomness = Random.NextDouble();
        double relativeCost = (double)Betting.CostToContinue() / Betting.Pot;
        bool isAnyPersonActive = Players.Where((other, player) => other.Session != null && !Betting.Stakes[player].HasFolded).Any();
        return (0.6 + 0.5 * randomness + 2.5 * relativeCost * randomness) * (isAnyPersonActive ? 1 : 0.6);
    }

    /// <summary>Takes the Gold of the current player, carries out their action and notifies everybody.</summary>
    /// <param name="command">The request to which the server replies; null if the server acts for the player.</param>
    private void Act(BetAction action, long raise = 0, string? command = null)
    {
        int player = Betting.CurrentPlayer;
        Seat seat = Players[player];
        // A player without any Gold left pays nothing and stays in the match with what they have bet.
        if (action is BetAction.Call or BetAction.Raise && Betting.CostToContinue(raise) is > 0 and long gold)
        {
            Gold.Take(seat, gold);
        }

        if (command != null)
        {
            seat.Session!.Reply(command);
        }

        switch (action)
        {
            case BetAction.Fold:
                Betting.Fold();
                Gold.Reserve(seat, 0);
                Broadcast("FOLD", message => message.WriteByte(seat.Slot));
                break;
            case BetAction.Check:
                Betting.Call();
                Broadcast("CHECK", message => message.WriteByte(seat.Slot));
                break;
            case BetAction.Call:
                Betting.Call();
                BroadcastBet(player, "call");
                break;
            case BetAction.Raise:
                Betting.Raise(raise);
                ReserveGoldToCall();
                BroadcastBet(player, "raise");
                if (raise > Betting.Pot / 3)
                {
                    ChatAsBot(seat, "Tố nè!", "Theo không?", "Ai dám theo?");
                }

                break;
        }

        ContinueRound();
    }

    // Reserves the Gold that each player needs to match the bet. A player who spent it elsewhere could stay in the match without paying.
    private void ReserveGoldToCall()
    {
        foreach ((Seat seat, Stake stake) in Players.Zip(Betting.Stakes).Where(static player => !player.Second.HasFolded))
        {
            Gold.Reserve(seat, Math.Min(stake.RemainingGold, Betting.HighestBet - stake.TotalBet));
        }
    }

    private void BroadcastBet(int player, string type)
    {
        Stake stake = Betting.Stakes[player];
        Broadcast("RAISE", message => message
            .WriteByte(Players[player].Slot).WriteAsciiString(type).WriteInt((int)stake.TotalBet).WriteInt((int)stake.AmountInPot));
    }

    // ---- messages

    protected sealed override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        const int TableSlot = -1, HandCardGroup = 1, FaceUp = -1;
        message.WriteInt(Settings.Bet).WriteByte(Players.Length + (Board.Count > 0 ? 1 : 0));
        for (int player = 0; player < Players.Length; player++)
        {
            Stake stake = Betting.Stakes[player];
            int[] cards = stake.HasFolded ? [] : [.. CardCodesOf(player, isFaceUp: areHandsShown || Players[player] == viewer)];
            message.WriteByte(Players[player].Slot).WriteByte(1).WriteByte(HandCardGroup).WriteByte(FaceUp).WriteByteList(cards)
                .WriteInt((int)stake.Stack).WriteInt((int)stake.TotalBet).WriteInt((int)stake.AmountInPot);
        }

        if (Board.Count > 0)
        {
            message.WriteByte(TableSlot).WriteByte(1).WriteByte(HandCardGroup).WriteByte(FaceUp).WriteByteList(GetCodes(Board));
        }

        WriteDealerAndBlinds(message);
    }
}

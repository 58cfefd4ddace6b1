using Korval.Net;

namespace Korval.Practice.XocDia;

/// <summary>A table for Xóc Đĩa with seven seats. The dealer shakes four coins under a bowl, and the others bet on how many are red.</summary>
public sealed class XocDiaTable : DealerTable
{
    // The phases of a match. All players and spectators are in the same state.
    private static readonly TableState
        startState = new(2, "start"), shakeState = new(3, "shake"), betState = new(4, "bet"),
        sellGateState = new(5, "sellGate"), buyGateState = new(6, "buyGate");

    public static readonly CardGame Info = new("xocdia", "Xóc Đĩa", 7, 10, static settings => new XocDiaTable(settings))
    {
        States = [startState, shakeState, betState, sellGateState, buyGateState],
        FirstState = startState,
        UsualStakeInBets = 100, // a bot can become the dealer, who pays all winners
        PauseSeconds = 2.5, // clients need this time to put the bowl back
        SendsRemainingTime = true,
    };

    private const int ShakeSeconds = 5, BetSeconds = 20, SellGateSeconds = 10, BuyGateSeconds = 10;
    private const double GraceSeconds = 0.5; // a bet sent at the last moment needs time to arrive
    private const double ShowGateSaleSeconds = 1;
    private const int MaxHistoryLength = 20, MaxSideBetUnits = 20;

    // Both times are measured from the moment when the bowl is lifted.
    private const double NewBalanceDelaySeconds = 5, MatchEndDelaySeconds = 9;

    private readonly List<int> redCoinHistory = [];
    private Match match = null!; // set when the first match begins
    private TableState state = startState;
    private Clock.Timer? nextStepTimer;

    public XocDiaTable(TableSettings settings) : base(settings)
    {
        OnCommand("BET", Bet);
        OnCommand("UNBET", WithdrawBets);
        OnCommand("SELL_GATE", SellGate);
        OnCommand("BUY_GATE", BuyGate);
        OnCommand("SIDE_BET", HandleSideBet);
        if (settings.Rules.Count == 0)
        {
            // Adds results of earlier matches, as if the table had been open for a long time.
            redCoinHistory.AddRange(Enumerable.Range(0, Random.Next(5, MaxHistoryLength)).Select(_ => ShakeAndCountRedCoins()));
        }
    }

    // Low enough that a player can be the dealer after creating a table with the bet that the client proposes.
    protected override int MinDealerGoldInBets => 100;

    private Seat SeatAt(int slot) => PlayingSeats.First(seat => seat.Slot == slot);

    // ---- the steps of a match

    private void EnterState(TableState newState, int seconds = 0)
    {
        state = newState;
        ShowCountdown(null, seconds, newState.Name);
        foreach (Session spectator in Seats.Spectators)
        {
            SendState(spectator);
        }
    }

    // Replaces the pending step, if there is one: a player can end a phase before its time is up.
    private void ContinueAfter(double seconds, Action nextStep)
    {
        nextStepTimer?.Stop();
        nextStepTimer = MatchTimers.After(seconds, nextStep);
    }

    // Players can bet at any time, so no turn has a time limit of its own.
    protected override void MakeMoveFor(Seat seat) { }

    protected override void StartMatch()
    {
        match = new(Dealer.Slot);
        BroadcastMatchStart();
        EnterState(shakeState);
        AddBotDuringMatch();
        ContinueAfter(ShakeSeconds, StartBetting);
    }

    protected override void OnSeatTakenDuringMatch(Seat seat)
    {
        if (state == shakeState || state == betState)
        {
            JoinMatch(seat, state.Name);
        }
    }

    private void StartBetting()
    {
        EnterState(betState, BetSeconds);
        foreach (Seat bot in PlayingSeats.Where(seat => seat.IsBot && seat != Dealer))
        {
            PlanBets(bot);
        }

        ContinueAfter(BetSeconds + GraceSeconds, StartGateSale);
    }

    // If too much was bet on even or odd, the dealer can sell this gate before the bowl is lifted. The buyer then pays its winners.
    private void StartGateSale()
    {
        ReservePayout(match.MaxPayout, areBetsFinal: true);
        if (match.GetTotalBet(Match.EvenGate) + match.GetTotalBet(Match.OddGate) == 0)
        {
            LiftBowl();
            return;
        }

        EnterState(sellGateState, SellGateSeconds);
        double decisionSeconds = Dealer.IsBot ? 2 + 2 * Random.NextDouble() : SellGateSeconds + GraceSeconds;
        ContinueAfter(decisionSeconds, () => ApplySaleDecision(Dealer.IsBot ? BotStrategy.SelectGateToSell(Random, match) : null));
    }

    /// <param name="gate">The gate that the dealer sells: even, odd or null.</param>
    private void ApplySaleDecision(int? gate)
    {
        BroadcastPlayerAttribute(Dealer, "sell_gate", $"{gate ?? -1}");
        if (gate is not { } soldGate)
        {
            LiftBowl();
            return;
        }

        foreach (IGrouping<int, Stake> refund in match.SellGate(soldGate).GroupBy(static stake => stake.Player))
        {
            Gold.Refund(SeatAt(refund.Key), refund.Sum(static stake => stake.Gold));
        }

        ContinueAfter(ShowGateSaleSeconds, () =>
        {
            EnterState(buyGateState, BuyGateSeconds);
            PlanGatePurchase();
            ContinueAfter(BuyGateSeconds + GraceSeconds, LiftBowl);
        });
    }

    private void BuyGate(Seat buyer)
    {
        Gold.Reserve(buyer, match.GetMaxPayoutAsBuyer(buyer.Slot));
        match.BuyGate(buyer.Slot);
        BroadcastPlayerAttribute(buyer, "buy_gate");
        ContinueAfter(ShowGateSaleSeconds, LiftBowl);
    }

    private void LiftBowl()
    {
        int redCoins = ShakeAndCountRedCoins();
        redCoinHistory.AddLast(redCoins, MaxHistoryLength);
        EnterState(startState);
        (Seat Seat, long Gold)[] goldChanges = PayResults(redCoins);
        Broadcast("DIVIDE_CHIP", message => message
            .WriteByte(redCoins).WriteByte(redCoins % 2).WriteByte(Match.FindWinningSideGate(redCoins) ?? 0)
            .WriteList(goldChanges, static (row, change) => row.WriteByte(change.Seat.Slot).WriteInt((int)change.Gold)));
        match = new(match.Dealer); // the old bets are being paid out, so players who arrive now must see empty gates
        MatchTimers.After(NewBalanceDelaySeconds, () =>
        {
            Gold.ShowBalances();
            ChatAboutResults(goldChanges);
        });
        ContinueAfter(MatchEndDelaySeconds, EndMatchAfterResults);
    }

    private int ShakeAndCountRedCoins() => Enumerable.Range(0, Match.CoinCount).Sum(_ => Random.Next(2));

    /// <summary>Pays the results. Returns what each player has really won or lost, without those whose Gold has not changed.</summary>
    private (Seat Seat, long Gold)[] PayResults(int redCoins)
    {
        const int WinGrade = 1, LossGrade = 4;
        SeatResult[] results =
        [
            .. match.CalculateNetWins(redCoins)
                .Select(result => new SeatResult(SeatAt(result.Key), result.Value > 0 ? WinGrade : LossGrade, result.Value)),
        ];
        long[] changes = Gold.PayResults(results);
        return [.. results.Select((result, i) => (result.Seat, Gold: changes[i])).Where(static change => change.Gold != 0)];
    }

    // ---- bets on the gates

    private void RequireBetAllowed(Seat seat)
    {
        if (seat == Dealer || state != betState)
        {
            throw new RefusedException("Bây giờ không đặt cược được.");
        }
    }

    private void Bet(Seat seat, IncomingMessage request)
    {
        int units = request.ReadShort();
        int gate = request.ReadByte();
        RequireBetAllowed(seat);
        if (units < 1 || gate is < 0 or >= Match.GateCount)
        {
            throw new RefusedException("Cược không hợp lệ.");
        }

        Stake bet = new(seat.Slot, gate, (long)units * Settings.Bet);
        Server.Cashier.RequireBalance(seat.Player, bet.Gold);
        if (!CanDealerPay(bet, DealerPayoutLimit))
        {
            throw new RefusedException(DealerPayoutLimit < Gold.GetAvailable(Dealer)
                ? "Cửa này đã nhận đủ cược."
                : "Nhà cái không đủ Gold để nhận thêm cược ở cửa này.");
        }

        if (!CanOthersStillBet(seat, bet))
        {
            throw new RefusedException("Mức cược vượt quá giới hạn của bạn ở cửa này.");
        }

        seat.Session!.Reply("BET");
        Bet(seat, bet);
    }

    // The dealer must be able to pay the winners of any result. The amount is sent as an int.
    private bool CanDealerPay(Stake bet, long payoutLimit) =>
        Match.MaxPayoutFor([.. match.Stakes, bet]) <= Math.Min(payoutLimit, int.MaxValue);

    // The dealer's Gold limits all bets together. If other people play, one player can use at most half of the Gold that is not needed for
    // the bets of bots. The rest remains for the others.
    private bool CanOthersStillBet(Seat seat, Stake bet)
    {
        bool isAlone = !PlayingSeats.Any(other => other.Session != null && other != seat && other != Dealer);
        return isAlone || Match.MaxPayoutFor([.. match.Stakes.Where(stake => stake.Player == seat.Slot), bet])
            <= (DealerPayoutLimit - Match.MaxPayoutFor(match.Stakes.Where(stake => SeatAt(stake.Player).IsBot))) / 2;
    }

    // Clients subtract a bet from the balance when they receive this event, so the new balance must be sent after it.
    private void Bet(Seat seat, Stake bet)
    {
        BroadcastPlayerAttribute(seat, "bet", FormatStakes([bet]));
        match.Bet(bet.Player, bet.Gate, bet.Gold);
        Gold.Take(seat, bet.Gold);
        ReservePayout(match.MaxPayout);
    }

    private void WithdrawBets(Seat seat, IncomingMessage request)
    {
        RequireBetAllowed(seat);
        Server.RateLimiter.RecordOrRefuse(seat.Player, "rút cược"); // everybody at the table sees the chips move
        seat.Session!.Reply("UNBET");
        IReadOnlyList<Stake> withdrawnStakes = match.WithdrawBets(seat.Slot);
        if (withdrawnStakes.Count > 0)
        {
            BroadcastPlayerAttribute(seat, "unbet", FormatStakes(withdrawnStakes));
            Gold.Pay(seat, withdrawnStakes.Sum(stake => stake.Gold));
            ReservePayout(match.MaxPayout);
        }
    }

    // ---- the sale of a gate

    private void SellGate(Seat seat, IncomingMessage request)
    {
        int gate = request.ReadByte();
        if (seat != Dealer || state != sellGateState || match.OfferedGate != null)
        {
            throw new RefusedException("Bây giờ không bán cửa được.");
        }

        seat.Session!.Reply("SELL_GATE");
        ApplySaleDecision(gate is Match.EvenGate or Match.OddGate ? gate : null);
    }

    private void BuyGate(Seat seat, IncomingMessage request)
    {
        request.ReadByte(); // the gate number is not needed, because only one gate is for sale
        if (seat == Dealer || state != buyGateState || match.Buyer != null)
        {
            throw new RefusedException("Bây giờ không mua cửa được.");
        }

        Server.Cashier.RequireBalance(seat.Player, match.GetMaxPayoutAsBuyer(seat.Slot));
        seat.Session!.Reply("BUY_GATE");
        BuyGate(seat);
    }

    // ---- side bets

    private const int SideBetOfferMessageType = 1, SideBetAcceptMessageType = 2;

    private void HandleSideBet(Seat seat, IncomingMessage request)
    {
        int type = request.ReadByte();
        int slot = request.ReadByte();
        int units = request.ReadShort();
        int gate = request.ReadByte();
        RequireBetAllowed(seat);
        Seat other = PlayingSeats.FirstOrDefault(other => other.Slot == slot && other != seat && other != Dealer)
            ?? throw new RefusedException("Không cược biên được với người này.");
        long gold = (long)units * Settings.Bet;
        Server.Cashier.RequireBalance(seat.Player, gold);
        if (type == SideBetOfferMessageType)
        {
            if (units is < 1 or > MaxSideBetUnits || gate is not (Match.EvenGate or Match.OddGate))
            {
                throw new RefusedException("Cược không hợp lệ.");
            }

            Server.RateLimiter.RecordOrRefuse(seat.Player, "mời cược");
            seat.Session!.Reply("SIDE_BET");
            OfferSideBet(new(seat.Slot, other.Slot, gate, gold));
        }
        else
        {
            SideBet offer = new(other.Slot, seat.Slot, gate, gold);
            if (!match.IsOffered(offer) || Gold.GetAvailable(other) < gold)
            {
                throw new RefusedException("Lời mời cược biên không còn nữa.");
            }

            seat.Session!.Reply("SIDE_BET");
            AcceptSideBet(offer);
        }
    }

    private void OfferSideBet(SideBet offer)
    {
        match.OfferSideBet(offer);
        Seat from = SeatAt(offer.Player), to = SeatAt(offer.Opponent);
        SendSideBet(to, SideBetOfferMessageType, from, offer);
        if (to.IsBot && Random.Next(3) > 0)
        {
            MatchTimers.After(1.5 + 2 * Random.NextDouble(), () =>
            {
                if (state == betState && match.IsOffered(offer) && Math.Min(Gold.GetAvailable(from), Gold.GetAvailable(to)) >= offer.Gold)
                {
                    AcceptSideBet(offer);
                }
            });
        }
    }

    private void AcceptSideBet(SideBet offer)
    {
        Seat from = SeatAt(offer.Player), to = SeatAt(offer.Opponent);
        SendSideBet(from, SideBetAcceptMessageType, to, offer);
        match.AddSideBet(offer);
        Gold.Take(from, offer.Gold);
        Gold.Take(to, offer.Gold);
    }

    private void SendSideBet(Seat recipient, int type, Seat other, SideBet bet) =>
        recipient.Session?.SendEvent("SIDE_BET", message => message
            .WriteByte(type).WriteByte(other.Slot).WriteShort((int)(bet.Gold / Settings.Bet)).WriteByte(bet.Gate));

    // ---- bots

    private void PlanBets(Seat bot)
    {
        int mainGate = Random.Next(2);
        for (int count = Random.Next(1, 5); count > 0; count--)
        {
            MatchTimers.After(1 + (BetSeconds - 3) * Random.NextDouble(), () =>
            {
                (int gate, int units) = BotStrategy.SelectBet(Random, mainGate);
                Stake bet = new(bot.Slot, gate, (long)units * Settings.Bet);

                // The bets of bots use up at most half of what the dealer can pay, so that people can still bet.
                if (bet.Gold <= bot.Player.Gold / 10 && CanDealerPay(bet, DealerPayoutLimit / 2))
                {
                    Bet(bot, bet);
                }
            });
        }

        if (Random.Next(8) == 0 && PlayingSeats.Where(seat => seat.Session != null && seat != Dealer).ToArray() is [_, ..] people)
        {
            Seat person = people[Random.Next(people.Length)];
            MatchTimers.After(3 + 8 * Random.NextDouble(), () =>
            {
                // The client shows only one offer at a time. The bot must not replace the offer of a friend.
                if (!match.HasSideBetOffer(person.Slot))
                {
                    OfferSideBet(new(bot.Slot, person.Slot, mainGate, Random.Next(1, 6) * (long)Settings.Bet));
                }
            });
        }
    }

    // Bots wait a few seconds, so that people can buy the gate first.
    private void PlanGatePurchase()
    {
        Seat[] possibleBuyers =
        [
            .. PlayingSeats.Where(seat => seat.IsBot && seat != Dealer && match.GetMaxPayoutAsBuyer(seat.Slot) <= seat.Player.Gold / 3),
        ];
        if (possibleBuyers.Length > 0 && Random.Next(3) > 0)
        {
            MatchTimers.After(4 + 4 * Random.NextDouble(), () =>
            {
                if (state == buyGateState && match.Buyer == null)
                {
                    BuyGate(possibleBuyers[Random.Next(possibleBuyers.Length)]);
                }
            });
        }
    }

    private void ChatAboutResults((Seat Seat, long Gold)[] results)
    {
        foreach ((Seat seat, long gold) in results.Where(result => Math.Abs(result.Gold) >= 20 * Settings.Bet))
        {
            string[] messages = gold > 0
                ? ["Biết ngay mà!", "Về bờ rồi!", "Cửa này thơm quá!"]
                : ["Trời ơi!", "Gãy cầu rồi!", "Ván sau gỡ lại!"];
            ChatAsBot(seat, messages);
        }
    }

    // ---- messages

    private void SendState(Session spectator) => spectator.SendEvent("ENTER_STATE", message => message.WriteByte(state.Id));

    protected override void SendAdditionalTableData(Session session)
    {
        if (!PlayingSeats.Any())
        {
            return;
        }

        if (SeatOf(session.Account!) == null)
        {
            SendState(session); // spectators must see the bowl being shaken, too
        }

        if (match.OfferedGate is { } offeredGate)
        {
            BroadcastPlayerAttribute(Dealer, "sell_gate", $"{offeredGate}", recipients: [session]);
            if (match.Buyer is { } buyer)
            {
                BroadcastPlayerAttribute(SeatAt(buyer), "buy_gate", recipients: [session]);
            }
        }
    }

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        message.WriteList([.. match.Stakes.GroupBy(stake => stake.Player)], static (row, stakes) =>
            row.WriteByte(stakes.Key).WriteString(FormatStakes(stakes)).WriteByte(1));
        WriteHistory(message);
    }

    protected override void WriteBoardBetweenMatches(OutgoingRequest message, Seat? viewer) => WriteHistory(message.WriteByte(0));

    private void WriteHistory(OutgoingRequest message) =>
        message.WriteList(redCoinHistory, static (row, redCoins) => row.WriteByte(redCoins));

    private static string FormatStakes(IEnumerable<Stake> stakes) => string.Join(';', stakes.Select(stake => $"{stake.Gold}-{stake.Gate}"));
}

using Korval.Net;

namespace Korval.Practice.XocDia;

/// <summary>A table for Xóc Đĩa with seven seats. The dealer shakes four coins under a bowl, and the others bet on how many are red.</summary>
public sealed partial class XocDiaTable : DealerTable
{
    private static readonly TableState start = new(2, "start");

    public static readonly CardGame Info = new("xocdia", "Xóc Đĩa", 7, 10, static settings => new XocDiaTable(settings))
    {
        States = [start, new(3, "shake"), new(4, "bet"), new(5, "sellGate"), new(6, "buyGate")],
        FirstState = start,
        UsualStakeInBets = 100, // a bot can become the dealer, who pays all winners
        PauseSeconds = 2.5, // clients need this time to put the bowl back
        SendsRemainingTime = true,
    };

    private const int ShakeSeconds = 5, BetSeconds = 20, SellGateSeconds = 10, BuyGateSeconds = 10;
    private const double GraceSeconds = 0.5; // a bet sent at the last moment needs time to arrive
    private const double ShowGateSaleSeconds = 1;
    private const int MaxHistoryLength = 20;

    // Both times are measured from the moment when the bowl is lifted.
    private const double NewBalanceDelaySeconds = 5, MatchEndDelaySeconds = 9;

    private readonly List<int> redCoinHistory = [];
    private Match match = new(-1);
    private Clock.Timer? nextStepTimer;
    private string state = "start";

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

    // ---- phases of a match

    protected override void StartMatch()
    {
        match = new(Dealer.Slot);
        sideBetOffers.Clear();
        BroadcastMatchStart();
        ChangeState("shake");
        AddBotDuringMatch();
        MatchTimers.After(ShakeSeconds, StartBetting);
    }

    protected override void OnSeatTakenDuringMatch(Seat seat)
    {
        if (state is "shake" or "bet")
        {
            JoinMatch(seat, state);
        }
    }

    private void StartBetting()
    {
        ChangeState("bet", BetSeconds);
        foreach (Seat bot in PlayingSeats.Where(seat => seat.IsBot && seat != Dealer))
        {
            PlanBets(bot);
        }

        MatchTimers.After(BetSeconds + GraceSeconds, StartGateSale);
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

        ChangeState("sellGate", SellGateSeconds);
        nextStepTimer = Dealer.IsBot
            ? MatchTimers.After(2 + 2 * Random.NextDouble(), () => EndGateSale(SelectGateToSell()))
            : MatchTimers.After(SellGateSeconds + GraceSeconds, () => EndGateSale(-1));
    }

    private void EndGateSale(int gate)
    {
        nextStepTimer?.Stop();
        BroadcastPlayerAttribute(Dealer, "sell_gate", $"{gate}");
        if (gate < 0)
        {
            LiftBowl();
            return;
        }

        foreach (IGrouping<int, Stake> refund in match.SellGate(gate).GroupBy(static stake => stake.Player))
        {
            Gold.Pay(SeatAt(refund.Key), refund.Sum(static stake => stake.Gold));
        }

        nextStepTimer = MatchTimers.After(ShowGateSaleSeconds, () =>
        {
            ChangeState("buyGate", BuyGateSeconds);
            PlanGatePurchase();
            nextStepTimer = MatchTimers.After(BuyGateSeconds + GraceSeconds, LiftBowl);
        });
    }

    private void BuyGate(Seat buyer)
    {
        nextStepTimer?.Stop();
        Gold.Reserve(buyer, MaxPayoutAsBuyer(buyer));
        match.BuyGate(buyer.Slot);
        BroadcastPlayerAttribute(buyer, "buy_gate");
        nextStepTimer = MatchTimers.After(ShowGateSaleSeconds, LiftBowl);
    }

    private void LiftBowl()
    {
        int redCoins = ShakeAndCountRedCoins();
        int sideGate = Enumerable.Range(Match.FourWhiteGate, 4).FirstOrDefault(gate => Match.IsWinningGate(gate, redCoins));
        redCoinHistory.AddLast(redCoins, MaxHistoryLength);
        ChangeState("start");

        SeatResult[] results =
        [
            .. match.CalculateNetWins(redCoins)
                .Select(result => new SeatResult(SeatAt(result.Key), result.Value > 0 ? 1 : 4, result.Value)),
        ];
        long[] changes = Gold.PayResults(results);
        (Seat Seat, long Gold)[] goldChanges =
        [
            .. results.Select((result, i) => (result.Seat, Gold: changes[i])).Where(static change => change.Gold != 0),
        ];
        Broadcast("DIVIDE_CHIP", message => message.WriteByte(redCoins).WriteByte(redCoins % 2).WriteByte(sideGate)
            .WriteList(goldChanges, static (row, change) => row.WriteByte(change.Seat.Slot).WriteInt((int)change.Gold)));
        match = new(match.Dealer); // the old bets are being paid out, so players who arrive now must see empty gates
        MatchTimers.After(NewBalanceDelaySeconds, () =>
        {
            Gold.ShowBalances();
            ChatAboutResults(goldChanges);
        });
        MatchTimers.After(MatchEndDelaySeconds, () => EndMatch([])); // the results have already been shown
    }

    private int ShakeAndCountRedCoins() => Enumerable.Range(0, Match.CoinCount).Sum(_ => Random.Next(2));

    // Players can bet at any time, so no turn has a time limit of its own.
    protected override void MakeMoveFor(Seat seat) { }

    // ---- messages

    private void ChangeState(string newState, int seconds = 0)
    {
        state = newState;
        ShowCountdown(null, seconds, newState);
        foreach (Session spectator in Seats.Spectators)
        {
            SendState(spectator);
        }
    }

    // Spectators must see the bowl being shaken, too.
    private void SendState(Session spectator)
    {
        int stateId = Info.States.Single(tableState => tableState.Name == state).Id;
        spectator.SendEvent("ENTER_STATE", message => message.WriteByte(stateId));
    }

    protected override void SendMatchDetails(Session session)
    {
        if (PlayingSeats.Any() && SeatOf(session.Account!) == null)
        {
            SendState(session);
        }

        if (match.SoldGate is { } soldGate && PlayingSeats.Any())
        {
            BroadcastPlayerAttribute(Dealer, "sell_gate", $"{soldGate}", recipients: [session]);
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

    protected override void WriteBoardBetweenMatches(OutgoingRequest message, Seat? viewer) =>
        WriteHistory(message.WriteByte(0));

    private void WriteHistory(OutgoingRequest message) =>
        message.WriteList(redCoinHistory, static (row, redCoins) => row.WriteByte(redCoins));

    private static string FormatStakes(IEnumerable<Stake> stakes) => string.Join(';', stakes.Select(stake => $"{stake.Gold}-{stake.Gate}"));
}

using Korval.Net;

namespace Korval.Practice.XocDia;

/// <summary>A table for seven: the dealer shakes four coins, the others bet on what comes, and the bowl goes round.</summary>
public sealed partial class XocDiaTable : DealerTable
{
    public static readonly CardGame Info = new("xocdia", "Xóc Đĩa", 7, 10, static order => new XocDiaTable(order));

    private const int ShakeSeconds = 5, BetSeconds = 20, SellSeconds = 10, BuySeconds = 10;
    private const double Grace = 0.5; // a bet sent in the last moment is still under way
    private const double SaleIsSeen = 1, MoneyIsSeen = 5, MatchEnds = 9; // after the coins are out
    private const int LongestHistory = 20;

    private readonly List<int> history = [];
    private Match match = new(-1);
    private Clock.Alarm? next;
    private string state = "start";

    public XocDiaTable(TableOrder order) : base(order)
    {
        On("BET", Bet);
        On("UNBET", Withdraw);
        On("SELL_GATE", Sell);
        On("BUY_GATE", Buy);
        On("SIDE_BET", SideBet);
        if (order.Rule.Count == 0)
        {
            history.AddRange(Enumerable.Range(0, Random.Next(5, LongestHistory)).Select(_ => ShakeCoins())); // the house has been open all day
        }
    }

    protected override IReadOnlyList<TableState> States { get; } = [new(2, "start"), new(3, "shake"), new(4, "bet"), new(5, "sellGate"), new(6, "buyGate")];
    protected override TableState FirstState => States[0];
    protected override bool TellsTimeLeft => true;
    protected override int UsualStake => 100 * Order.Bet; // as the dealer he pays for all
    protected override int BetsOfADealer => 100; // whoever founds the table that is proposed to him can deal there
    protected override double RestSeconds => 2.5; // until the bowl lies on the dish again

    private Seat SeatAt(int slot) => Playing.First(seat => seat.Slot == slot);

    // ---- the way of a match

    protected override void OpenMatch()
    {
        match = new(Dealer.Slot);
        offers.Clear();
        TellStart();
        Enter("shake");
        SeatLate();
        UntilMatchEnds.After(ShakeSeconds, OpenGates);
    }

    protected override void LetIn(Seat late)
    {
        if (state is "shake" or "bet")
        {
            (late.Plays, late.State) = (true, state);
        }
    }

    private void OpenGates()
    {
        Enter("bet", BetSeconds);
        foreach (Seat bot in Playing.Where(seat => seat.IsBot && seat != Dealer))
        {
            PlanBets(bot);
        }

        UntilMatchEnds.After(BetSeconds + Grace, WeighGates);
    }

    // The dealer can give one side away when too much lies there.
    private void WeighGates()
    {
        Cover(match.MostOwed, isFinal: true);
        if (match.Sum(Match.Even) + match.Sum(Match.Odd) == 0)
        {
            LiftBowl();
            return;
        }

        Enter("sellGate", SellSeconds);
        next = Dealer.IsBot
            ? UntilMatchEnds.After(2 + 2 * Random.NextDouble(), () => Sell(ChooseSale()))
            : UntilMatchEnds.After(SellSeconds + Grace, () => Sell(-1));
    }

    private void Sell(int gate)
    {
        next?.Stop();
        TellAttribute(Dealer, "sell_gate", $"{gate}");
        if (gate < 0)
        {
            LiftBowl();
            return;
        }

        foreach (IGrouping<int, Stake> back in match.Sell(gate).GroupBy(static stake => stake.Player))
        {
            Pay(SeatAt(back.Key), back.Sum(static stake => stake.Gold));
        }

        next = UntilMatchEnds.After(SaleIsSeen, () =>
        {
            Enter("buyGate", BuySeconds);
            PlanPurchase();
            next = UntilMatchEnds.After(BuySeconds + Grace, LiftBowl);
        });
    }

    private void Buy(Seat buyer)
    {
        next?.Stop();
        Hold(buyer, CostOfSold(buyer));
        match.Buy(buyer.Slot);
        TellAttribute(buyer, "buy_gate");
        next = UntilMatchEnds.After(SaleIsSeen, LiftBowl);
    }

    private void LiftBowl()
    {
        int reds = ShakeCoins();
        int sideGate = Enumerable.Range(Match.FourWhite, 4).FirstOrDefault(gate => Match.Wins(gate, reds));
        history.AddLast(reds, LongestHistory);
        Enter("start");

        Result[] results = [.. match.Results(reds).Select(result => new Result(SeatAt(result.Key), result.Value > 0 ? 1 : 4, result.Value))];
        long[] changes = Decide(results);
        (Seat Seat, long Gold)[] told = [.. results.Select((result, i) => (result.Seat, changes[i])).Where(change => change.Item2 != 0)];
        Everyone("DIVIDE_CHIP", note => note.WriteByte(reds).WriteByte(reds % 2).WriteByte(sideGate)
            .WriteList(told, static (row, change) => row.WriteByte(change.Seat.Slot).WriteInt((int)change.Gold)));
        match = new(match.Dealer); // what lay there is on its way: who comes now finds empty gates
        UntilMatchEnds.After(MoneyIsSeen, () =>
        {
            TellResults();
            Remark(told);
        });
        UntilMatchEnds.After(MatchEnds, End);
    }

    private int ShakeCoins() => Enumerable.Range(0, Match.Coins).Sum(_ => Random.Next(2));

    private void End()
    {
        TellEnd([]);
        Rest();
    }

    // All act whenever they like; nobody has a turn of his own.
    protected override void MoveFor(Seat seat) { }

    // ---- what is told

    private void Enter(string next, int seconds = 0)
    {
        state = next;
        SetTurn(-1, seconds, _ => next);
        foreach (Session watcher in Sessions.Except(Seats.Select(seat => seat.Session)).OfType<Session>().ToArray())
        {
            TellState(watcher);
        }
    }

    // The bowl is shaken for who only watches, too.
    private void TellState(Session watcher) => watcher.Push("ENTER_STATE", note => note.WriteByte(States.Single(known => known.Name == state).Id));

    protected override void Explain(Session session)
    {
        if (Playing.Any() && SeatOf(session.Account!) == null)
        {
            TellState(session);
        }

        if (match.Sold is { } sold && Playing.Any())
        {
            TellAttribute(Dealer, "sell_gate", $"{sold}", to: [session]);
            if (match.Buyer is { } buyer)
            {
                TellAttribute(SeatAt(buyer), "buy_gate", to: [session]);
            }
        }
    }

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        message.WriteList([.. match.Stakes.GroupBy(stake => stake.Player)], static (row, stakes) =>
            row.WriteByte(stakes.Key).WriteString(Written(stakes)).WriteByte(1));
        WriteHistory(message);
    }

    protected override void WriteIdleBoard(OutgoingRequest message, Seat? viewer) =>
        WriteHistory(message.WriteByte(0));

    private void WriteHistory(OutgoingRequest message) => message.WriteList(history, static (row, reds) => row.WriteByte(reds));

    private static string Written(IEnumerable<Stake> stakes) => string.Join(';', stakes.Select(stake => $"{stake.Gold}-{stake.Gate}"));
}

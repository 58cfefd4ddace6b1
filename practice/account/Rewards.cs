/*
 * Lets players exchange Gold for made-up phone cards and keeps each player's orders in that
 * player's account data. Start registers the commands and a stake lookup with the cashier; from
 * then on the work is driven by incoming messages. OrderReward takes the Gold at once and stores a
 * waiting order, and CancelOrder gives the Gold back while the order still waits. No timer
 * completes an order: GetOrders does so when the list is next read, so code that needs a current
 * state must go through it.
 */
using System.Globalization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>Phone cards that players buy with Gold. An order can be cancelled for a few minutes; after that the card is delivered.</summary>
internal sealed class Rewards(PracticeServer server)
{
    private const int MaxOrders = 60;
    /// <summary>
    /// Texts show only the Minutes component, so this should stay a whole number of minutes below
    /// 60; 90 minutes would be shown as 30.
    /// </summary>
    private static readonly TimeSpan processingTime = TimeSpan.FromMinutes(3);
    /// <summary>
    /// Static fields are initialized in textual order, and ruleTableRows reads this array and
    /// processingTime, so both must stay above it.
    /// </summary>
    private static readonly string[] phoneNetworks = ["VTT", "VNP", "VMS"];

    /// <summary>
    /// No value may be 0, because OrderReward takes 0 to mean that nothing was found. SendAllOrders
    /// relies on there being eight entries.
    /// </summary>
    private static readonly (int Value, int Gold)[] catalogue =
    [
        (10_000, 12_500), (20_000, 25_000), (30_000, 37_500), (50_000, 62_000),
        (100_000, 124_000), (200_000, 246_000), (300_000, 368_000), (500_000, 610_000),
    ];

    /// <summary>
    /// The table with the rules for rewards. Its columns are: reward, card values, time to cancel, time of delivery, fee in per cent.
    /// </summary>
    private static readonly string[][] ruleTableRows =
    [
        .. phoneNetworks.Select(static network => new[]
        {
            "Thẻ " + network, "10K đến 500K", $"Trong {processingTime.Minutes} phút", $"Sau {processingTime.Minutes} phút", "0",
        }),
        ["Quà tặng", "Chưa có", "Không thể đổi thưởng", "Không thể đổi thưởng", "-1"],
    ];

    /// <summary>
    /// Waits comes first and is therefore the default, so a new order waits without being told to.
    /// The other two states are final.
    /// </summary>
    private enum State { Waits, IsDone, IsCancelled }

    private sealed class Order
    {
        public int Number { get; init; }
        public string Reward { get; init; } = "";
        public int Gold { get; init; }
        public DateTimeOffset Time { get; init; }
        public State State { get; set; }
        /// <summary>
        /// Stays empty until GetOrders completes the order, and so also for a cancelled one.
        /// </summary>
        public string Card { get; set; } = "";
    }

    /// <summary>A player's orders, newest last.</summary>
    private sealed class Orders
    {
        public List<Order> All { get; init; } = [];
    }

    public void Start()
    {
        // Gives 0 while an order waits and null otherwise. As GetOrders runs first, an order whose
        // time is up no longer counts.
        server.Cashier.AddStakeLookup(player => GetOrders(player).Exists(static order => order.State == State.Waits) ? 0 : null);
        server.OnPlayerCommand("CASH_OUT.GET_DATA", static (session, _) => session.Reply("CASH_OUT.GET_DATA", static reply => reply
            .WriteList(phoneNetworks, static (row, network) => row.WriteAsciiString(network).WriteString(network))
            .WriteList(catalogue, static (row, item) => row.WriteInt(item.Value).WriteInt(item.Gold))));
        server.OnPlayerCommand("CASH_OUT.EXCHANGE_ITEM", OrderReward);
        server.OnPlayerCommand("CASH_OUT.GET_HISTORY", SendOwnOrders);
        server.OnPlayerCommand("CASH_OUT.CANCEL", CancelOrder);
        server.OnPlayerCommand("CASH_OUT.GET_HISTORY_ALL", SendAllOrders);
        server.OnPlayerCommand("CASH_OUT.GET_POLICY", static (session, _) => session.Reply("CASH_OUT.GET_POLICY", static reply => reply
            .WriteString("Quy định đổi thưởng")
            .WriteList(ruleTableRows, static (row, rule) => Array.ForEach(rule, cell => row.WriteString(cell)))));
    }

    private DateTimeOffset Now => server.Options.Time.GetLocalNow();

    /// <summary>Returns the player's orders, after completing those that have waited long enough.</summary>
    private List<Order> GetOrders(Account player)
    {
        List<Order> orders = server.Accounts.GetData<Orders>(player).All;
        // An order that is exactly three minutes old still waits.
        foreach (Order order in orders.Where(order => order.State == State.Waits && Now - order.Time > processingTime))
        {
            order.State = State.IsDone;
            // The card is derived from the order number: order 5001 gets the code 9000000005001
            // and the serial 10000005001.
            order.Card = "Thẻ chơi thử, không nạp được vào điện thoại.\n"
                + $"Mã thẻ: 9{order.Number:000000000000}, seri: 1{order.Number:0000000000}";
        }

        return orders;
    }

    /// <summary>
    /// Evaluated anew at each enumeration, which also completes the due orders of every account.
    /// </summary>
    private IEnumerable<(Account Player, Order Order)> AllOrders =>
        server.Accounts.All.SelectMany(player => GetOrders(player).Select(order => (player, order)));

    private void OrderReward(Session session, IncomingMessage request)
    {
        string network = request.ReadAsciiString();
        int value = request.ReadInt();
        (int Value, int Gold) item = Array.Find(catalogue, item => item.Value == value);
        // Array.Find returns (0, 0) for an unknown value, hence the test for 0.
        if (item.Value == 0 || !phoneNetworks.Contains(network))
        {
            throw new RefusedException("Phần thưởng này không còn nữa.");
        }

        Account player = session.Player;
        // Charging comes before the order is stored, so if it throws, no order is left behind.
        server.Cashier.Charge(player, PaymentKind.Reward, item.Gold);
        // Numbers are unique across players, being one above the highest stored number. Without
        // any orders, DefaultIfEmpty supplies 5000, so the first is 5001; Max would throw on an
        // empty sequence.
        Order order = new()
        {
            Number = 1 + AllOrders.Select(static entry => entry.Order.Number).DefaultIfEmpty(5_000).Max(),
            Reward = $"{network} {item.Value.ToString("N0", CultureInfo.InvariantCulture)} Đ",
            Gold = item.Gold,
            Time = Now,
        };
        GetOrders(player).AddLast(order, MaxOrders);
        session.Reply("CASH_OUT.EXCHANGE_ITEM", reply => reply.WriteString($"Yêu cầu đổi thẻ {order.Reward} đã được ghi nhận. "
            + "Đây là thẻ chơi thử, không nạp được vào điện thoại. "
            + $"Bạn có thể hủy trong {processingTime.Minutes} phút ở Lịch sử đổi."));
    }

    private static string GetStateText(State state) => state switch
    {
        State.Waits => "Đang chờ duyệt",
        State.IsDone => "Đã trả thẻ",
        _ => "Đã hủy",
    };

    private static string FormatTime(DateTimeOffset time) => time.ToString("dd-MM-yyyy HH:mm", CultureInfo.InvariantCulture);

    /// <summary>
    /// Enumerable.Reverse leaves the stored list in its order, whereas the list's own Reverse
    /// method would turn it round in place.
    /// </summary>
    private void SendOwnOrders(Session session, IncomingMessage request) => session.Reply("CASH_OUT.GET_HISTORY", reply => reply
        .WriteList([.. Enumerable.Reverse(GetOrders(session.Player))], static (row, order) => row
            .WriteString(order.Reward).WriteString(GetStateText(order.State)).WriteString(FormatTime(order.Time))
            .WriteString(order.Card).WriteInt(order.Number)));

    private void CancelOrder(Session session, IncomingMessage request)
    {
        int number = request.ReadInt();
        // Searches only the player's own orders, so the number of somebody else's order is refused
        // like an unknown one.
        Order order = GetOrders(session.Player).Find(order => order.Number == number)
            ?? throw new RefusedException("Không tìm thấy yêu cầu này.");
        // Read once, before the state changes, so that the message and the refund agree. An order
        // that is done or already cancelled gives false, so a second request refunds nothing.
        bool isWaiting = order.State == State.Waits;
        session.Reply("CASH_OUT.CANCEL", reply => reply.WriteString(isWaiting
            ? $"Đã hủy yêu cầu. Bạn được hoàn lại {order.Gold:N0} Gold."
            : "Yêu cầu này đã được xử lý, không thể hủy."));
        if (isWaiting)
        {
            order.State = State.IsCancelled;
            server.Cashier.Credit(session.Player, PaymentKind.Reward, order.Gold);
        }
    }

    // Lists the orders of all players and made-up orders of bots, latest first.
    private void SendAllOrders(Session session, IncomingMessage request)
    {
        IEnumerable<(DateTime Time, string Player, string Reward, State State)> playerOrders = AllOrders
            .Where(static entry => entry.Order.State != State.IsCancelled)
            .Select(static entry => (entry.Order.Time.DateTime, entry.Player.Name, entry.Order.Reward, entry.Order.State));
        // Times count back from midnight today in steps of five hours: 21:00 yesterday, then
        // 16:00, and so on, which places them below any player's order from today. The divisors 3
        // and 8 are the lengths of the two arrays and must change with them. Steps of 5 modulo 8
        // reach all eight values; bot 1, for example, gets VNP 200,000.
        IEnumerable<(DateTime Time, string Player, string Reward, State State)> botOrders = BotAccounts.LobbyBots.Take(12)
            .Select((player, i) => (
                Now.Date.AddHours(-3 - 5 * i),
                player.Name,
                $"{phoneNetworks[i % 3]} {catalogue[i * 5 % 8].Value:N0} Đ",
                State.IsDone));
        // Sorting precedes Take, so the 40 latest of both kinds remain. Names are cut to three
        // characters, which requires names at least that long.
        session.Reply("CASH_OUT.GET_HISTORY_ALL", reply => reply.WriteList(
            [.. playerOrders.Concat(botOrders).OrderByDescending(static order => order.Time).Take(40)],
            static (row, order) => row
                .WriteString(order.Player[..3] + "***").WriteString(order.Reward)
                .WriteString(FormatTime(order.Time)).WriteString(GetStateText(order.State))));
    }
}

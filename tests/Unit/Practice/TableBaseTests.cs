using Korval.Net;
using Korval.Practice;
using Korval.Practice.XocDia;
using TableSnapshot = Korval.CardTable.TableSnapshot;

namespace Korval.Tests.Practice;

/// <summary>What tables with a dealer, stakes and many who act at once ask of the base, seen at a small game.</summary>
public sealed class TableBaseTests : ServerFixture
{
    private const int SeatsAtTable = 4;
    private readonly DiceTable table;
    private readonly WirePlayer one, two;

    public TableBaseTests() : base(8)
    {
        CardGame game = XocDiaTable.Info with { CreateTable = static order => new DiceTable(order) };
        table = (DiceTable)server.TableManager.OpenTable(game, 0);
        (one, two) = (new(server, "maytrang"), new(server, "trangtron"));
        Array.ForEach([one, two], player => player.Ask("ENTER_PLACE", request => request.WriteAsciiString(table.Settings.Path).WriteString("")));
    }

    /// <summary>The owner deals. The others stake at once, up to two times, and win or lose against him.</summary>
    private sealed class DiceTable : Korval.Practice.CardTable
    {
        private readonly Dictionary<Seat, long> bets = [];

        public DiceTable(TableSettings order) : base(order, SeatsAtTable)
        {
            On("BET", (seat, request) =>
            {
                CheckTurn(seat);
                Bet(seat, request.ReadInt());
                if (Fault == "bet")
                {
                    throw new InvalidOperationException("bet");
                }

                seat.Session!.Reply("BET");
                GoOn();
            });
            On("STAY", (seat, _) =>
            {
                CheckTurn(seat);
                seat.Session!.Reply("STAY");
                EndTurn(seat);
                GoOn();
            });
        }

        public string Fault { get; set; } = "";
        public List<string> Results { get; } = [];
        public string Dealer => Owner!.Player.Name;

        protected override IReadOnlyList<TableState> States { get; } = [new(2, "bet"), new(3, "wait")];
        protected override TableState FirstState => States[0];
        protected override long InitialReserve => 100 * Settings.Bet;

        protected override void Deal()
        {
            bets.Clear();
            BroadcastMatchStart();
            GiveTurns(PlayingSeats.Where(seat => seat != Owner), "bet", seconds: 15);
        }

        private static void CheckTurn(Seat seat)
        {
            if (!seat.HasTurn)
            {
                throw new RefusedException("Chưa đến lượt của bạn.");
            }
        }

        private void Bet(Seat seat, long gold)
        {
            Take(seat, gold);
            bets[seat] = bets.GetValueOrDefault(seat) + gold;
            GiveTime(seat, 10);
        }

        protected override void MakeMoveFor(Seat seat)
        {
            if (seat.IsBot)
            {
                Bet(seat, 100);
            }

            EndTurn(seat);
            GoOn();
        }

        private void GoOn()
        {
            if (Fault == "end")
            {
                throw new InvalidOperationException("end");
            }

            if (PlayingSeats.Any(seat => seat.HasTurn))
            {
                return;
            }

            int sign = Results.Count % 2 == 0 ? 1 : -1;
            Results.Add(sign > 0 ? "even" : "odd");
            EndMatch([new Result(Owner!, 1, -sign * bets.Values.Sum()), .. bets.Select(bet => new Result(bet.Key, sign > 0 ? 1 : 4, sign * bet.Value))]);
        }

        protected override void WriteBoard(OutgoingRequest message, Seat? viewer) => message.WriteByte(bets.Count).WriteByte(Results.Count);
        protected override void WriteIdleBoard(OutgoingRequest message, Seat? viewer) => message.WriteByte(0).WriteByte(Results.Count);
    }

    private void Until(Func<bool> condition)
    {
        for (double waited = 0; !condition(); waited += 0.25)
        {
            Assert.True(waited < 120, "It does not come.");
            server.Advance(0.25);
        }
    }

    private static IncomingMessage Look(WirePlayer player) => player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));

    private static int LastByteOf(IncomingMessage message)
    {
        int last = 0;
        while (message.RemainingBytes > 0)
        {
            last = message.ReadByte();
        }

        return last;
    }

    private void Begin()
    {
        int before = two.Heard("START_MATCH").Length;
        Look(one);
        Until(() => two.Heard("START_MATCH").Length > before);
    }

    [Fact]
    public void No_clock_runs_for_whoever_comes_in_during_the_countdown()
    {
        Look(one);
        Until(() => two.Heard("SET_TURN").Length > 0);
        server.Advance(1);
        Assert.Equal(0, TableSnapshot.Read(Look(two)).Turn.Seconds);
        Assert.Equal(-2, two.Heard("SET_TURN")[^1].ReadByte());
    }

    private static void Bet(WirePlayer player, int gold) => player.Ask("BET", request => request.WriteInt(gold));
    private long[] Purses => [one.Account.Gold, two.Account.Gold];

    [Fact]
    public void All_but_the_dealer_stake_at_once_each_in_his_own_time()
    {
        Assert.Equal("maytrang", table.Dealer);
        Begin();
        Seat[] bots = [.. table.Seats.Where(static seat => seat.IsBot)];
        Assert.NotEmpty(bots);
        one.Refused("BET", static request => request.WriteInt(100));
        Assert.Equal("Bạn không đủ Gold.", two.Refused("BET", static request => request.WriteInt(2_000_001)));
        Bet(two, 700);
        Assert.Equal(Accounts.InitialGold - 700, two.Account.Gold);
        server.Advance(9);
        Bet(two, 300);
        server.Advance(10); // 15 seconds have long passed, but not his
        Assert.Empty(table.Results);
        Assert.DoesNotContain(bots, static bot => bot.HasTurn);
        two.Ask("STAY");
        Assert.Equal(["even"], table.Results);
        Assert.Equal([Accounts.InitialGold - 1_000 - 100 * bots.Length, Accounts.InitialGold + 1_000], Purses);

        Assert.Equal(1, LastByteOf(Look(two))); // the results stay to be seen
        Begin();
        Bet(two, 1_000);
        Until(() => table.Results.Count == 2); // his time runs out
        Assert.Equal(Accounts.InitialGold, two.Account.Gold);
    }

    [Theory]
    [InlineData("bet")]
    [InlineData("end")]
    public void A_fault_calls_off_the_match_gives_back_the_stakes_and_the_table_plays_on(string fault)
    {
        Begin();
        Bet(two, 700);
        table.Fault = fault;
        if (fault == "bet")
        {
            Assert.Equal("Hệ thống gặp lỗi, vui lòng thử lại.", two.Refused("BET", static request => request.WriteInt(300)));
        }
        else
        {
            server.Advance(4); // it happens when a bot has had its turn
        }

        ForgetError();
        Assert.Equal([Accounts.InitialGold, Accounts.InitialGold], Purses);
        Assert.All(table.Seats, static seat => Assert.False(seat.HasTurn));
        Assert.Equal(0, one.Heard("GAMEOVER").Single().ReadByte());
        table.Fault = "";
        Begin();
        Bet(two, 700);
        two.Ask("STAY");
        Until(() => table.Results.Count == 1);
        Assert.Equal(Accounts.InitialGold + 700, two.Account.Gold);
    }

    [Fact]
    public void A_server_that_closes_gives_back_what_is_at_stake()
    {
        Begin();
        Bet(two, 700);
        server.Dispose();
        Assert.Equal([Accounts.InitialGold, Accounts.InitialGold], Purses);
    }

    [Fact]
    public void A_player_who_is_gone_is_played_for_and_his_stake_counts_but_he_is_not_dealt_in_again()
    {
        Begin();
        Bet(two, 700);
        two.Session.Disconnect();
        Until(() => table.Results.Count == 1);
        Assert.Equal(Accounts.InitialGold + 700, two.Account.Gold);
        Until(() => one.Heard("START_MATCH").Length == 2);
        Assert.Null(table.SeatOf(two.Account));
    }
}

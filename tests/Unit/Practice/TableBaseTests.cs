/*
 * Runs the base class of card tables through DiceTable, a minimal game whose results are known in
 * advance: the bettors win the first finished match, the dealer the second, and so on. Commands
 * and expired turns both lead to ContinueMatch, which ends the match as soon as nobody has a turn
 * left. The tests play as a dealer and a bettor beside bots, move the clock with AdvanceUntil or
 * server.Advance, and compare balances. FailingStep makes the table throw at a chosen point, to
 * test that a cancelled match is refunded.
 */
using Korval.Net;
using Korval.Practice;
using Korval.Practice.XocDia;
using TableSnapshot = Korval.CardTable.TableSnapshot;

namespace Korval.Tests.Practice;

/// <summary>Tests the base class of card tables with a small game, in which all players bet at the same time against a dealer.</summary>
public sealed class TableBaseTests : ServerFixture
{
    private const int DiceTableSeats = 4;
    private readonly DiceTable table;
    private readonly TestPlayer dealer, bettor;

    public TableBaseTests() : base(8)
    {
        CardGame game = XocDiaTable.Info with
        {
            CreateTable = static settings => new DiceTable(settings),
            States = [new(2, "bet"), new(3, "wait")],
        };
        table = (DiceTable)server.TableManager.OpenTable(game, 0);
        (dealer, bettor) = (new(server, "maytrang"), new(server, "trangtron"));
        // The order matters: the first to enter becomes the owner of the table and so the dealer.
        Array.ForEach([dealer, bettor], player => player.Request("ENTER_PLACE", request => request.WriteAsciiString(table.Settings.TablePath).WriteString("")));
    }

    /// <summary>The owner is the dealer, who loses the first match, wins the second, and so on.</summary>
    private sealed class DiceTable : Korval.Practice.CardTable
    {
        /// <summary>
        /// The gold each seat has bet in the current match. It is cleared only by the next Deal, so
        /// between matches it still holds the old bets, and WriteBoardBetweenMatches writes 0 in
        /// its place.
        /// </summary>
        private readonly Dictionary<Seat, long> bets = [];

        public DiceTable(TableSettings settings) : base(settings, DiceTableSeats)
        {
            OnCommand("BET", (seat, request) =>
            {
                RequireTurn(seat);
                Bet(seat, request.ReadInt());
                // Fails after the gold has been taken, so the refund has to cover this last bet as
                // well as the earlier ones.
                if (FailingStep == "bet")
                {
                    throw new InvalidOperationException("bet");
                }

                seat.Session!.Reply("BET");
                ContinueMatch();
            });
            // Only this command ends a turn by choice. BET leaves it open, so a player can raise
            // the bet several times.
            OnCommand("STAY", (seat, _) =>
            {
                RequireTurn(seat);
                seat.Session!.Reply("STAY");
                EndTurn(seat);
                ContinueMatch();
            });
        }

        /// <summary>
        /// Empty for a normal match, "bet" to fail inside the BET command, or "end" to fail
        /// whenever ContinueMatch is reached.
        /// </summary>
        public string FailingStep { get; set; } = "";
        /// <summary>
        /// One word for each finished match. The count also decides who wins the next one, so a
        /// cancelled match must add nothing.
        /// </summary>
        public List<string> Results { get; } = [];
        public string Dealer => Seats.Owner!.Player.Name;

        protected override long InitialReservedGold => 100 * Settings.Bet;

        protected override void Deal()
        {
            bets.Clear();
            BroadcastMatchStart();
            // All bettors have their turns at the same time, and the match lasts until the last of
            // these has ended.
            GiveTurns(PlayingSeats.Where(seat => seat != Seats.Owner), "bet", seconds: 15);
        }

        private static void RequireTurn(Seat seat)
        {
            if (!seat.HasTurn)
            {
                throw new RefusedException("Chưa đến lượt của bạn.");
            }
        }

        private void Bet(Seat seat, long gold)
        {
            // Take comes first because it refuses when the gold is short, and then neither the bet
            // nor the clock changes. Bets add up: 700 and then 300 are kept as 1,000.
            Gold.Take(seat, gold);
            bets[seat] = bets.GetValueOrDefault(seat) + gold;
            StartTurnClock(seat, 10);
        }

        protected override void MakeMoveFor(Seat seat)
        {
            // A bot bets 100 and is done. For a person whose time has run out nothing is added,
            // and the bets already made stand. EndTurn must follow Bet, which starts the turn
            // clock again.
            if (seat.IsBot)
            {
                Bet(seat, 100);
            }

            EndTurn(seat);
            ContinueMatch();
        }

        private void ContinueMatch()
        {
            if (FailingStep == "end")
            {
                throw new InvalidOperationException("end");
            }

            if (PlayingSeats.Any(seat => seat.HasTurn))
            {
                return;
            }

            // Read before the new result is added: with 0 finished matches the sign is 1 and the
            // bettors win, with 1 it is -1 and the dealer wins.
            int bettorSign = Results.Count % 2 == 0 ? 1 : -1;
            Results.Add(bettorSign > 0 ? "even" : "odd");
            // The amounts are net gains that add up to zero: bets of 1,000, 100 and 100 in an even
            // match give the dealer -1,200. The stakes were taken when they were bet, and the base
            // class returns them to the winners on top of the gain.
            EndMatch([new SeatResult(Seats.Owner!, 1, -bettorSign * bets.Values.Sum()), .. bets.Select(bet => new SeatResult(bet.Key, bettorSign > 0 ? 1 : 4, bettorSign * bet.Value))]);
        }

        protected override void WriteBoard(OutgoingRequest message, Seat? viewer) => message.WriteByte(bets.Count).WriteByte(Results.Count);
        protected override void WriteBoardBetweenMatches(OutgoingRequest message, Seat? viewer) => message.WriteByte(0).WriteByte(Results.Count);
    }

    private void AdvanceUntil(Func<bool> condition)
    {
        // Checks before it advances, so a condition that already holds costs no time. After 120
        // simulated seconds the test fails instead of running forever.
        for (double waitedSeconds = 0; !condition(); waitedSeconds += 0.25)
        {
            Assert.True(waitedSeconds < 120, "The condition does not become true.");
            server.Advance(0.25);
        }
    }

    private static IncomingMessage ReadTable(TestPlayer player) => player.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));

    /// <summary>
    /// Finds the number of results without parsing the whole table, which works because the board
    /// ends with that byte and nothing follows it. A message with no bytes left gives 0.
    /// </summary>
    private static int ReadLastByte(IncomingMessage message)
    {
        int last = 0;
        while (message.RemainingBytes > 0)
        {
            last = message.ReadByte();
        }

        return last;
    }

    private void StartNextMatch()
    {
        // Counted first, so the START_MATCH messages of earlier matches do not end the wait.
        int previousCount = bettor.GetReceived("START_MATCH").Length;
        ReadTable(dealer);
        AdvanceUntil(() => bettor.GetReceived("START_MATCH").Length > previousCount);
    }

    [Fact]
    public void Players_arriving_during_the_countdown_see_no_running_turn()
    {
        ReadTable(dealer);
        AdvanceUntil(() => bettor.GetReceived("SET_TURN").Length > 0);
        server.Advance(1);
        Assert.Equal(0, TableSnapshot.Read(ReadTable(bettor)).Turn.Seconds);
        Assert.Equal(-2, bettor.GetReceived("SET_TURN")[^1].ReadByte());
    }

    private static void PlaceBet(TestPlayer player, int gold) => player.Request("BET", request => request.WriteInt(gold));
    /// <summary>
    /// Read afresh at each use, with the dealer first and the bettor second.
    /// </summary>
    private long[] Balances => [dealer.Account.Gold, bettor.Account.Gold];

    [Fact]
    public void All_players_except_the_dealer_bet_simultaneously()
    {
        Assert.Equal("maytrang", table.Dealer);
        StartNextMatch();
        Seat[] bots = [.. table.Seats.Where(static seat => seat.IsBot)];
        Assert.NotEmpty(bots);
        dealer.GetRefusal("BET", static request => request.WriteInt(100));
        Assert.Equal("Bạn không đủ Gold.", bettor.GetRefusal("BET", static request => request.WriteInt(2_000_001)));
        PlaceBet(bettor, 700);
        Assert.Equal(Accounts.InitialGold - 700, bettor.Account.Gold);
        // The second bet comes after 9 seconds and the check after 19, beyond the 15 seconds that
        // the turn began with, so the match is still open only because a bet restarts the clock.
        server.Advance(9);
        PlaceBet(bettor, 300);
        server.Advance(10); // each bet gives the player ten more seconds
        Assert.Empty(table.Results);
        Assert.DoesNotContain(bots, static bot => bot.HasTurn);
        bettor.Request("STAY");
        Assert.Equal(["even"], table.Results);
        Assert.Equal([Accounts.InitialGold - 1_000 - 100 * bots.Length, Accounts.InitialGold + 1_000], Balances);

        Assert.Equal(1, ReadLastByte(ReadTable(bettor))); // the earlier results are still shown after the match
        StartNextMatch();
        PlaceBet(bettor, 1_000);
        AdvanceUntil(() => table.Results.Count == 2); // the player's time runs out
        // The 1,000 won in the first match is lost again in the second.
        Assert.Equal(Accounts.InitialGold, bettor.Account.Gold);
    }

    [Theory]
    [InlineData("bet")]
    [InlineData("end")]
    public void A_server_error_cancels_the_match_and_refunds_all_bets(string failingStep)
    {
        StartNextMatch();
        PlaceBet(bettor, 700);
        table.FailingStep = failingStep;
        if (failingStep == "bet")
        {
            Assert.Equal("Hệ thống gặp lỗi, vui lòng thử lại.", bettor.GetRefusal("BET", static request => request.WriteInt(300)));
        }
        else
        {
            server.Advance(4); // the error occurs when a bot has made its move
        }

        RemoveExpectedError();
        Assert.Equal([Accounts.InitialGold, Accounts.InitialGold], Balances);
        Assert.All(table.Seats, static seat => Assert.False(seat.HasTurn));
        Assert.Equal(0, dealer.GetReceived("GAMEOVER").Single().ReadByte());
        table.FailingStep = "";
        StartNextMatch();
        PlaceBet(bettor, 700);
        bettor.Request("STAY");
        // Bots may still have their turns after STAY, so the match need not be over yet. The
        // cancelled match left no result, so this one counts as the first and the bettor wins.
        AdvanceUntil(() => table.Results.Count == 1);
        Assert.Equal(Accounts.InitialGold + 700, bettor.Account.Gold);
    }

    [Fact]
    public void Closing_the_server_refunds_the_bets_of_running_matches()
    {
        StartNextMatch();
        PlaceBet(bettor, 700);
        server.Dispose();
        Assert.Equal([Accounts.InitialGold, Accounts.InitialGold], Balances);
    }

    [Fact]
    public void A_disconnected_player_finishes_the_match_and_then_loses_their_seat()
    {
        StartNextMatch();
        PlaceBet(bettor, 700);
        bettor.Session.Disconnect();
        // Nobody answers for the bettor any more, so his turn ends when the clock runs out, and
        // the bet of 700 still wins.
        AdvanceUntil(() => table.Results.Count == 1);
        Assert.Equal(Accounts.InitialGold + 700, bettor.Account.Gold);
        // The seat is checked only once the second match has started, since he keeps it while the
        // first is running.
        AdvanceUntil(() => dealer.GetReceived("START_MATCH").Length == 2);
        Assert.Null(table.SeatOf(bettor.Account));
    }
}

using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>What the server does for every game in a window, seen at a small one.</summary>
public sealed class WindowGameTests : ServerFixture
{
    private readonly Dice game;
    private readonly WirePlayer one, two;

    public WindowGameTests() : base(3)
    {
        game = new(server);
        (one, two) = (new(server, "maytrang", gold: 10_000), new(server, "trangtron", gold: 10_000));
    }

    /// <summary>A spin for one player, and a round in which all bet for ten seconds.</summary>
    private sealed class Dice : WindowGame
    {
        private sealed class Spins
        {
            public int Count { get; set; }
        }

        private readonly Dictionary<Account, long> bets = [];

        public Dice(PracticeServer server) : base(server, new("minipoker", "Mini Poker"))
        {
            On("BAUCUA.ENTER", (player, _) =>
            {
                Enter(player);
                player.Reply("BAUCUA.ENTER");
            });
            On("BAUCUA.EXIT", (player, _) =>
            {
                Leave(player);
                player.Reply("BAUCUA.EXIT");
            });
            On("BAUCUA.BET", Bet);
            On("MINIPOKER.START", Spin);
            RegisterWinnersCommand("GUMMY.GLORY_BOARD");
            PlayRounds(Round);
        }

        /// <summary>Where its code goes wrong.</summary>
        public string Fault { get; set; } = "";

        private void Bet(Session player, IncomingMessage request)
        {
            int bet = request.ReadInt();
            Take(player.Player, bet);
            bets[player.Player] = bets.GetValueOrDefault(player.Player) + bet;
            player.Reply("BAUCUA.BET");
        }

        private void Spin(Session player, IncomingMessage request)
        {
            int bet = request.ReadInt();
            Take(player.Player, bet);
            ContributeToJackpot(bet, 10);
            long won = PayJackpot(bet, player.Player);
            AddToHistory(player.Player, bet, won - bet);
            AddToGloryBoard(player.Player, bet, won);
            if (Fault == "spin")
            {
                throw new InvalidOperationException("spin");
            }

            player.Reply("MINIPOKER.START", reply => reply.WriteInt(++player.GetState<Spins>().Count).WriteLong(won));
        }

        private IEnumerator<double> Round()
        {
            bets.Clear();
            Broadcast("BAUCUA.START");
            yield return 10;
            foreach ((Account player, long bet) in bets)
            {
                Pay(player, 2 * bet);
                if (Fault == "round")
                {
                    throw new InvalidOperationException("round");
                }
            }

            Broadcast("BAUCUA.GAMEOVER");
            yield return 5;
        }
    }

    [Fact]
    public void A_spin_costs_its_stake_pays_the_jackpot_and_is_remembered()
    {
        server.Jackpots.AddToPot("minipoker", 100, 10_000); // else somebody may have just won it
        long pot = server.Jackpots["minipoker", 100];
        IncomingMessage result = one.Ask("MINIPOKER.START", static request => request.WriteInt(100));
        Assert.Equal((1, pot + 10), (result.ReadInt(), result.ReadLong()));
        Assert.Equal(10_000 - 100 + pot + 10, one.Account.Gold);
        Assert.Equal(10_000 - 100, Balance(one)); // the win follows the answer
        server.Advance(0.01);
        Assert.Equal(one.Account.Gold, Balance(one));
        Assert.Empty(two.Heard("NOTIFY_ALL")); // the reels still turn
        Assert.Equal(pot + 10, server.Jackpots["minipoker", 100]);
        server.Advance(7);
        Assert.Single(two.Heard("NOTIFY_ALL"));
        Assert.True(server.Jackpots["minipoker", 100] < pot);

        IncomingMessage glory = two.Ask("GUMMY.GLORY_BOARD");
        List<string> wins = glory.ReadList(static row => row.ReadString());
        Assert.EndsWith($"|maytrang|100|{pot + 10}|true|false", wins[0]);
        Assert.EndsWith($"|maytrang|100|{pot + 10}|false|true", wins[1]);

        Assert.Equal(2, one.Ask("MINIPOKER.START", static request => request.WriteInt(100)).ReadInt());
        Assert.Equal(1, two.Ask("MINIPOKER.START", static request => request.WriteInt(100)).ReadInt());
        string today = server.Options.Time.GetLocalNow().ToString("dd-MM-yyyy"), before = server.Options.Time.GetLocalNow().AddDays(-3).ToString("dd-MM-yyyy");
        Assert.Equal(2, History("minipoker", "", ""));
        Assert.Equal(2, History("all", before, today));
        Assert.Equal(0, History("all", before, before));
        Assert.Equal(0, History("taixiu", "", ""));
    }

    private static long Balance(WirePlayer player)
    {
        IncomingMessage note = player.Heard("BALANCE_CHANGED")[^1];
        note.ReadByte();
        return note.ReadLong();
    }

    private int History(string game, string from, string to)
    {
        IncomingMessage reply = one.Ask("MATCH.HISTORY", request => request.WriteString(game).WriteByte(1).WriteString(from).WriteString(to));
        var rows = reply.ReadList(static row => (Number: row.ReadLong(), row.ReadString(), row.ReadString(), Bet: row.ReadString(), Change: row.ReadString(), row.ReadString()));
        Assert.All(rows, row => Assert.Equal("100", row.Bet));
        Assert.Equal(rows.OrderByDescending(row => row.Number), rows);
        Assert.Equal(("Tất cả,Mini Poker,Bầu Cua,Tài Xỉu", "all,minipoker,baucua,taixiu"), (reply.ReadString(), reply.ReadString()));
        return rows.Count;
    }

    [Fact]
    public void What_fails_costs_nothing()
    {
        OddRequests = true;
        long pot = server.Jackpots["minipoker", 100];
        Assert.Equal("Bạn không đủ Gold.", one.Refused("BAUCUA.BET", static request => request.WriteInt(10_001)));
        Assert.NotEmpty(one.Refused("BAUCUA.BET", static request => request.WriteInt(-500)));
        Assert.NotEmpty(one.Refused("MINIPOKER.START"));

        game.Fault = "spin";
        Assert.Equal("Hệ thống gặp lỗi, vui lòng thử lại.", one.Refused("MINIPOKER.START", static request => request.WriteInt(100)));
        ForgetError();
        Assert.Equal((10_000, 10_000, pot), (one.Account.Gold, Balance(one), server.Jackpots["minipoker", 100]));
        server.Advance(3);
        Assert.Empty(two.Heard("NOTIFY_ALL"));

        one.Session.Receive([0x7F, 0x01, 9]); // an unknown command is refused and no more
        Assert.Equal("#32513", one.Names.Last(static name => name.StartsWith('#')));
    }

    [Fact]
    public void The_house_tells_of_no_jackpot_for_somebody_who_sits_at_a_table()
    {
        string[] seated = [.. Enumerable.Range(0, 20).Select(_ => server.Bots.Acquire(100, excluded: []).Name)];
        server.Advance(3_000);
        string[] winners = [.. two.Heard("NOTIFY_ALL").Select(static note => (note.ReadByte(), note.ReadString()).Item2)];
        Assert.NotEmpty(winners);
        Assert.Empty(winners.Intersect(seated));
    }

    [Fact]
    public void A_round_that_fails_gives_back_all_stakes_and_the_next_one_is_played()
    {
        one.Ask("BAUCUA.ENTER");
        two.Ask("BAUCUA.ENTER");
        two.Ask("BAUCUA.EXIT");
        one.Ask("BAUCUA.BET", static request => request.WriteInt(3_000));
        two.Ask("BAUCUA.BET", static request => request.WriteInt(4_000));
        two.Session.Disconnect();
        game.Fault = "round";
        server.Advance(11);
        ForgetError();
        Assert.Equal((10_000, 10_000), (one.Account.Gold, two.Account.Gold));

        game.Fault = "";
        server.Advance(5);
        one.Ask("BAUCUA.BET", static request => request.WriteInt(3_000));
        server.Advance(15);
        Assert.Equal(13_000, one.Account.Gold);
        Assert.Equal(["BAUCUA.START", "BAUCUA.GAMEOVER", "BAUCUA.START"], one.Names.Where(static name => name is "BAUCUA.START" or "BAUCUA.GAMEOVER"));
        Assert.DoesNotContain("BAUCUA.START", two.Names);
    }

    [Fact]
    public void Who_has_lost_everything_gets_new_play_money_in_the_lobby()
    {
        one.Join("1");
        one.Account.Gold = 999;
        server.Advance(20);
        Assert.Equal(999, one.Account.Gold); // at a table nobody helps
        one.GoUp();
        one.GoUp();
        one.GoUp();
        server.Advance(3);
        Assert.Equal(Accounts.InitialGold, one.Account.Gold);
        Assert.Contains("2,000,000 Gold", one.Heard("ALERT")[^1].ReadString());

        two.Account.Gold = 0;
        two.Session.Disconnect();
        Assert.Equal(0, two.Account.Gold);
        WirePlayer back = new(server, "trangtron", gold: null);
        Assert.Equal(Accounts.InitialGold, back.Account.Gold);
    }
}

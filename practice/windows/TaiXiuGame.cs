using System.Text.Json;
using System.Text.Json.Serialization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Tài Xỉu: the whole house bets on one of two sides, then both are brought into balance and three dice decide. Who has won
/// gets his stake twice.
/// </summary>
internal sealed class TaiXiuGame : WindowGame
{
    private const int Tai = 0, Xiu = 1, DiceThrown = 3, MostResults = 20, MostReported = 60, MostPlays = 50;
    private const int PrepareSeconds = 5, BetSeconds = 50, GateSeconds = 5, ResultSeconds = 15;

    private sealed record PastRound(int Session, int[] Dice) : IJsonOnDeserialized
    {
        public int Sum => Dice.Sum();
        public int Winner => Sum >= 11 ? Tai : Xiu;

        public void OnDeserialized()
        {
            if (Dice.Length != DiceThrown)
            {
                throw new JsonException("A round has lost a die.");
            }
        }
    }

    /// <summary>A bet, in the order in which they came.</summary>
    private sealed record Bet(Account Player, int Side, long Gold);

    /// <summary>What a player sees in his history of this game.</summary>
    public sealed record Played(string Session, string Time, long Gold, int Side, int[] Dice, long Won, long Back);

    private sealed class Plays
    {
        public List<Played> All { get; init; } = [];
    }

    /// <summary>The rounds go on where they were when the server ended.</summary>
    private sealed class Rounds
    {
        public int Session { get; set; } = 128_400;

        /// <summary>Newest last.</summary>
        public List<PastRound> Past { get; init; } = [];
    }

    private readonly List<Bet> bets = [];
    private readonly Dictionary<(Account Player, int Side), long> refunds = [];

    // The many others in the house: how many bet on each side, and how much.
    private readonly int[] others = [0, 0];
    private readonly long[] othersGold = [0, 0];

    private string phase = "prepare";
    private double phaseEnds;

    public TaiXiuGame(PracticeServer server) : base(server, new("taixiu", "Tài Xỉu") { Ranking = "diduv", Bets = [10_000, 50_000, 100_000, 500_000], Prizes = [1], HistoryPlace = 3 })
    {
        while (Kept.Past.Count < MostReported)
        {
            Kept.Past.Add(new(++Kept.Session, Throw())); // the house is older than this evening
        }

        On("TAIXIU.ENTER", OnEnter);
        On("TAIXIU.EXIT", (player, _) =>
        {
            Leave(player);
            player.Reply("TAIXIU.EXIT");
        });
        On("TAIXIU.BET", OnBet);
        On("TAIXIU.REPORT", (player, _) => player.Reply("TAIXIU.REPORT", WriteReport));
        On("TAIXIU.MATCH_INFO", OnMatchInfo);
        On("TAIXIU.GET_INFO", OnHistory);
        PlayRounds(Round);
    }

    private Rounds Kept => Server.Accounts.Keep<Rounds>();

    private int[] Throw() => [Random.Next(1, 7), Random.Next(1, 7), Random.Next(1, 7)];

    // ---- the round

    private IEnumerator<double> Round()
    {
        bets.Clear();
        refunds.Clear();
        Array.Clear(others);
        Array.Clear(othersGold);
        Begin("prepare", PrepareSeconds);
        Everyone("TAIXIU.PREPARE", static note => note.WriteByte(0).WriteByte(PrepareSeconds));
        yield return PrepareSeconds;

        Kept.Session++;
        Begin("bet", BetSeconds);
        Everyone("TAIXIU.START", note => note.WriteByte(0).WriteByte(BetSeconds).WriteInt(Kept.Session));
        for (int second = 0; second < BetSeconds; second++)
        {
            yield return 1;
            OthersBet(second);
            TellPots();
        }

        yield return Grace;
        Begin("sellGate", GateSeconds);
        Everyone("TAIXIU.SELL_GATE", static note => note.WriteByte(0).WriteByte(GateSeconds));
        Balance();
        TellPots();
        yield return GateSeconds;

        PastRound result = new(Kept.Session, Throw());
        Begin("showResult", ResultSeconds);
        Everyone("TAIXIU.SHOW_RESULT", note =>
        {
            WriteDice(note.WriteByte(0), result);
            note.WriteInt(ResultSeconds);
        });
        PayOut(result, TellChanges(result));
        CloseBooks();
        yield return ResultSeconds;

        // Strip and report tell of it together, and not while the player still holds the bowl.
        Kept.Past.AddLast(result, MostReported);
        Everyone("TAIXIU.GAMEOVER", note => WriteResults(note.WriteByte(0)));
    }

    private void Begin(string next, int seconds) => (phase, phaseEnds) = (next, Clock.Now + seconds);

    // They come slowly, most of them shortly before the end; both sides are about equally loved.
    private void OthersBet(int second)
    {
        double crowd = second < 3 ? 0.2 : second > BetSeconds - 12 ? 2 : 1;
        for (int side = Tai; side <= Xiu; side++)
        {
            int more = (int)(Random.Next(8, 32) * crowd);
            others[side] += more;
            othersGold[side] += more * Random.Next(20, 140) * 1000L;
        }
    }

    private long OwnPot(int side) => bets.Where(bet => bet.Side == side).Sum(static bet => bet.Gold);

    private long OwnOf(Account player, int side) => bets.Where(bet => bet.Player == player && bet.Side == side).Sum(static bet => bet.Gold);

    /// <summary>Both sides come to the same sum. What is too much on one goes back.</summary>
    private void Balance()
    {
        long tai = othersGold[Tai] + OwnPot(Tai), xiu = othersGold[Xiu] + OwnPot(Xiu);
        int larger = tai >= xiu ? Tai : Xiu;
        long tooMuch = Math.Abs(tai - xiu);

        // The crowd bears most of it; a player gets back a tenth, and more only if there is no other way: first who has staked most.
        long fromOthers = Math.Min(othersGold[larger], tooMuch);
        Account[] players = [.. bets.Where(bet => bet.Side == larger).Select(static bet => bet.Player).Reverse().Distinct().OrderByDescending(player => OwnOf(player, larger))];
        foreach (Account player in players)
        {
            long own = OwnOf(player, larger), back = Math.Min(own, Math.Max(own / 10 / 1000 * 1000, tooMuch - fromOthers));
            if (back > 0 && back <= tooMuch)
            {
                tooMuch -= back;
                bets.RemoveAll(bet => bet.Player == player && bet.Side == larger);
                if (own > back)
                {
                    bets.Add(new(player, larger, own - back));
                }

                refunds[(player, larger)] = back;
                Pay(player, back);
                Server.SessionOf(player)?.Push("TAIXIU.REFUND", note => note.WriteByte(0).WriteLong(own - back).WriteByte(larger));
            }
        }

        othersGold[larger] -= Math.Min(othersGold[larger], tooMuch);
    }

    /// <summary>Players hear what they have won or lost.</summary>
    private Dictionary<Account, long> TellChanges(PastRound result)
    {
        Dictionary<Account, long> changes = [];
        foreach (Bet bet in bets)
        {
            changes[bet.Player] = changes.GetValueOrDefault(bet.Player) + (bet.Side == result.Winner ? bet.Gold : -bet.Gold);
        }

        foreach ((Account player, long change) in changes)
        {
            Server.SessionOf(player)?.Push("TAIXIU.DIVIDE_CHIP", note => note.WriteByte(0).WriteInt((int)Math.Clamp(change, int.MinValue, int.MaxValue)));
        }

        return changes;
    }

    private void PayOut(PastRound result, Dictionary<Account, long> changes)
    {
        string time = Server.Options.Time.GetLocalNow().ToString("dd-MM HH:mm");
        foreach ((Account player, long change) in changes)
        {
            long staked = OwnOf(player, Tai) + OwnOf(player, Xiu), won = 2 * OwnOf(player, result.Winner);
            if (won > 0)
            {
                Pay(player, won);
            }

            Server.History.Cover(Remember(player, staked, change), ResultSeconds);
            List<Played> plays = Server.Accounts.Keep<Plays>(player).All;
            for (int side = Tai; side <= Xiu; side++)
            {
                if (OwnOf(player, side) is > 0 and long gold)
                {
                    plays.AddFirst(new($"#{result.Session}", time, gold, side, result.Dice, side == result.Winner ? 2 * gold : 0, refunds.GetValueOrDefault((player, side))), MostPlays);
                }
            }
        }
    }

    // ---- what players ask

    private void OnEnter(Session player, IncomingMessage request)
    {
        Enter(player);
        player.Reply("TAIXIU.ENTER", reply =>
        {
            reply.WriteString(phase).WriteByte((int)Math.Ceiling(phaseEnds - Clock.Now));
            WritePots(reply);
            reply.WriteLong(OwnOf(player.Player, Tai)).WriteLong(OwnOf(player.Player, Xiu));
            WriteResults(reply);
            reply.WriteInt(Kept.Session);
        });
    }

    private void OnBet(Session player, IncomingMessage request)
    {
        (long gold, int side) = (request.ReadLong(), request.ReadByte());
        if (phase != "bet")
        {
            throw new RefusedException("Đã hết thời gian đặt cược.");
        }

        if (side is not (Tai or Xiu))
        {
            throw new RefusedException("Cửa đặt không hợp lệ.");
        }

        Take(player.Player, gold);
        bets.Add(new(player.Player, side, gold));
        player.Reply("TAIXIU.BET");
        player.Push("TAIXIU.UPDATE_POT", note => WritePots(note.WriteByte(0))); // the others hear of it with the next second
    }

    private void OnMatchInfo(Session player, IncomingMessage request)
    {
        int asked = request.ReadInt();
        PastRound round = Kept.Past.Find(round => round.Session == asked) ?? throw new RefusedException("Phiên này đã qua lâu, không còn xem lại được.");
        player.Reply("TAIXIU.MATCH_INFO", reply => WriteDice(reply, round));
    }

    // A bet is kept as soon as it is decided, but told of with its round.
    private void OnHistory(Session player, IncomingMessage request)
    {
        string running = Kept.Past[^1].Session == Kept.Session ? "" : $"#{Kept.Session}";
        player.Reply("TAIXIU.GET_INFO", reply => reply
            .WriteList([.. Server.Accounts.Keep<Plays>(player.Player).All.Where(play => play.Session != running)], static (row, play) => row
                .WriteString(play.Session).WriteString(play.Time).WriteString($"{play.Gold:N0}").WriteString(play.Side == Tai ? "Tài" : "Xỉu")
                .WriteString(string.Join('-', play.Dice)).WriteString($"{play.Dice.Sum()}").WriteString($"{play.Won:N0}").WriteString($"{play.Back:N0}")));
    }

    // ---- writing

    private void TellPots() => Everyone("TAIXIU.UPDATE_POT", note => WritePots(note.WriteByte(0)));

    private void WritePots(OutgoingRequest note) => note
        .WriteInt(others[Tai] + PlayersOn(Tai)).WriteInt(others[Xiu] + PlayersOn(Xiu))
        .WriteLong(othersGold[Tai] + OwnPot(Tai)).WriteLong(othersGold[Xiu] + OwnPot(Xiu));

    private int PlayersOn(int side) => bets.Where(bet => bet.Side == side).Select(static bet => bet.Player).Distinct().Count();

    private static void WriteDice(OutgoingRequest note, PastRound round) =>
        note.WriteByte(round.Dice[0]).WriteByte(round.Dice[1]).WriteByte(round.Dice[2]).WriteByte(round.Winner);

    private void WriteResults(OutgoingRequest note) =>
        note.WriteList([.. Kept.Past.TakeLast(MostResults)], static (row, round) => row.WriteByte(round.Winner));

    private void WriteReport(OutgoingRequest reply)
    {
        reply.WriteInt(Kept.Past.Count);
        foreach (PastRound round in Kept.Past)
        {
            reply.WriteInt(round.Session).WriteInt(round.Dice[0]).WriteInt(round.Dice[1]).WriteInt(round.Dice[2]).WriteInt(round.Sum);
        }
    }
}

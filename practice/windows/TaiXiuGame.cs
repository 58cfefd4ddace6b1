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
    private const int Tai = 0, Xiu = 1, DiceCount = 3, MaxShownRounds = 20, MaxReportedRounds = 60, MaxSavedPlays = 50;
    private const int PrepareSeconds = 5, BetSeconds = 50, BalanceSeconds = 5, ResultSeconds = 15;

    private sealed record PastRound(int Session, int[] Dice) : IJsonOnDeserialized
    {
        public int Sum => Dice.Sum();
        public int Winner => Sum >= 11 ? Tai : Xiu;

        public void OnDeserialized()
        {
            if (Dice.Length != DiceCount)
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
    private readonly int[] simulatedPlayers = [0, 0];
    private readonly long[] simulatedGold = [0, 0];

    private string phase = "prepare";
    private double phaseEndTime;

    public TaiXiuGame(PracticeServer server) : base(server, new("taixiu", "Tài Xỉu") { RankingKey = "diduv", Bets = [10_000, 50_000, 100_000, 500_000], PrizeMultipliers = [1], HistoryPosition = 3 })
    {
        while (SavedRounds.Past.Count < MaxReportedRounds)
        {
            SavedRounds.Past.Add(new(++SavedRounds.Session, ThrowDice())); // the house is older than this evening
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
        PlayRounds(PlayRound);
    }

    private Rounds SavedRounds => Server.Accounts.GetData<Rounds>();

    private int[] ThrowDice() => [Random.Next(1, 7), Random.Next(1, 7), Random.Next(1, 7)];

    // ---- the round

    private IEnumerator<double> PlayRound()
    {
        bets.Clear();
        refunds.Clear();
        Array.Clear(simulatedPlayers);
        Array.Clear(simulatedGold);
        BeginPhase("prepare", PrepareSeconds);
        Broadcast("TAIXIU.PREPARE", static message => message.WriteByte(0).WriteByte(PrepareSeconds));
        yield return PrepareSeconds;

        SavedRounds.Session++;
        BeginPhase("bet", BetSeconds);
        Broadcast("TAIXIU.START", message => message.WriteByte(0).WriteByte(BetSeconds).WriteInt(SavedRounds.Session));
        for (int second = 0; second < BetSeconds; second++)
        {
            yield return 1;
            AddSimulatedBets(second);
            BroadcastPots();
        }

        yield return GraceSeconds;
        BeginPhase("sellGate", BalanceSeconds);
        Broadcast("TAIXIU.SELL_GATE", static message => message.WriteByte(0).WriteByte(BalanceSeconds));
        BalanceSides();
        BroadcastPots();
        yield return BalanceSeconds;

        PastRound result = new(SavedRounds.Session, ThrowDice());
        BeginPhase("showResult", ResultSeconds);
        Broadcast("TAIXIU.SHOW_RESULT", message =>
        {
            WriteDice(message.WriteByte(0), result);
            message.WriteInt(ResultSeconds);
        });
        PayOut(result, SendGoldChanges(result));
        CloseLedger();
        yield return ResultSeconds;

        // Strip and report tell of it together, and not while the player still holds the bowl.
        SavedRounds.Past.AddLast(result, MaxReportedRounds);
        Broadcast("TAIXIU.GAMEOVER", message => WriteResults(message.WriteByte(0)));
    }

    private void BeginPhase(string newPhase, int seconds) => (phase, phaseEndTime) = (newPhase, Clock.Now + seconds);

    // They come slowly, most of them shortly before the end; both sides are about equally loved.
    private void AddSimulatedBets(int second)
    {
        double crowd = second < 3 ? 0.2 : second > BetSeconds - 12 ? 2 : 1;
        for (int side = Tai; side <= Xiu; side++)
        {
            int more = (int)(Random.Next(8, 32) * crowd);
            simulatedPlayers[side] += more;
            simulatedGold[side] += more * Random.Next(20, 140) * 1000L;
        }
    }

    private long RealPot(int side) => bets.Where(bet => bet.Side == side).Sum(static bet => bet.Gold);

    private long BetOf(Account player, int side) => bets.Where(bet => bet.Player == player && bet.Side == side).Sum(static bet => bet.Gold);

    /// <summary>Both sides come to the same sum. What is too much on one goes back.</summary>
    private void BalanceSides()
    {
        long tai = simulatedGold[Tai] + RealPot(Tai), xiu = simulatedGold[Xiu] + RealPot(Xiu);
        int larger = tai >= xiu ? Tai : Xiu;
        long tooMuch = Math.Abs(tai - xiu);

        // The crowd bears most of it; a player gets back a tenth, and more only if there is no other way: first who has staked most.
        long fromOthers = Math.Min(simulatedGold[larger], tooMuch);
        Account[] players = [.. bets.Where(bet => bet.Side == larger).Select(static bet => bet.Player).Reverse().Distinct().OrderByDescending(player => BetOf(player, larger))];
        foreach (Account player in players)
        {
            long own = BetOf(player, larger), back = Math.Min(own, Math.Max(own / 10 / 1000 * 1000, tooMuch - fromOthers));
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
                Server.SessionOf(player)?.Push("TAIXIU.REFUND", message => message.WriteByte(0).WriteLong(own - back).WriteByte(larger));
            }
        }

        simulatedGold[larger] -= Math.Min(simulatedGold[larger], tooMuch);
    }

    /// <summary>Players hear what they have won or lost.</summary>
    private Dictionary<Account, long> SendGoldChanges(PastRound result)
    {
        Dictionary<Account, long> changes = [];
        foreach (Bet bet in bets)
        {
            changes[bet.Player] = changes.GetValueOrDefault(bet.Player) + (bet.Side == result.Winner ? bet.Gold : -bet.Gold);
        }

        foreach ((Account player, long change) in changes)
        {
            Server.SessionOf(player)?.Push("TAIXIU.DIVIDE_CHIP", message => message.WriteByte(0).WriteInt((int)Math.Clamp(change, int.MinValue, int.MaxValue)));
        }

        return changes;
    }

    private void PayOut(PastRound result, Dictionary<Account, long> changes)
    {
        string time = Server.Options.Time.GetLocalNow().ToString("dd-MM HH:mm");
        foreach ((Account player, long change) in changes)
        {
            long staked = BetOf(player, Tai) + BetOf(player, Xiu), won = 2 * BetOf(player, result.Winner);
            if (won > 0)
            {
                Pay(player, won);
            }

            Server.History.HidePlay(AddToHistory(player, staked, change), ResultSeconds);
            List<Played> plays = Server.Accounts.GetData<Plays>(player).All;
            for (int side = Tai; side <= Xiu; side++)
            {
                if (BetOf(player, side) is > 0 and long gold)
                {
                    plays.AddFirst(new($"#{result.Session}", time, gold, side, result.Dice, side == result.Winner ? 2 * gold : 0, refunds.GetValueOrDefault((player, side))), MaxSavedPlays);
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
            reply.WriteString(phase).WriteByte((int)Math.Ceiling(phaseEndTime - Clock.Now));
            WritePots(reply);
            reply.WriteLong(BetOf(player.Player, Tai)).WriteLong(BetOf(player.Player, Xiu));
            WriteResults(reply);
            reply.WriteInt(SavedRounds.Session);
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
        player.Push("TAIXIU.UPDATE_POT", message => WritePots(message.WriteByte(0))); // the others hear of it with the next second
    }

    private void OnMatchInfo(Session player, IncomingMessage request)
    {
        int asked = request.ReadInt();
        PastRound round = SavedRounds.Past.Find(round => round.Session == asked) ?? throw new RefusedException("Phiên này đã qua lâu, không còn xem lại được.");
        player.Reply("TAIXIU.MATCH_INFO", reply => WriteDice(reply, round));
    }

    // A bet is kept as soon as it is decided, but told of with its round.
    private void OnHistory(Session player, IncomingMessage request)
    {
        string running = SavedRounds.Past[^1].Session == SavedRounds.Session ? "" : $"#{SavedRounds.Session}";
        player.Reply("TAIXIU.GET_INFO", reply => reply
            .WriteList([.. Server.Accounts.GetData<Plays>(player.Player).All.Where(play => play.Session != running)], static (row, play) => row
                .WriteString(play.Session).WriteString(play.Time).WriteString($"{play.Gold:N0}").WriteString(play.Side == Tai ? "Tài" : "Xỉu")
                .WriteString(string.Join('-', play.Dice)).WriteString($"{play.Dice.Sum()}").WriteString($"{play.Won:N0}").WriteString($"{play.Back:N0}")));
    }

    // ---- writing

    private void BroadcastPots() => Broadcast("TAIXIU.UPDATE_POT", message => WritePots(message.WriteByte(0)));

    private void WritePots(OutgoingRequest message) => message
        .WriteInt(simulatedPlayers[Tai] + CountRealPlayers(Tai)).WriteInt(simulatedPlayers[Xiu] + CountRealPlayers(Xiu))
        .WriteLong(simulatedGold[Tai] + RealPot(Tai)).WriteLong(simulatedGold[Xiu] + RealPot(Xiu));

    private int CountRealPlayers(int side) => bets.Where(bet => bet.Side == side).Select(static bet => bet.Player).Distinct().Count();

    private static void WriteDice(OutgoingRequest message, PastRound round) =>
        message.WriteByte(round.Dice[0]).WriteByte(round.Dice[1]).WriteByte(round.Dice[2]).WriteByte(round.Winner);

    private void WriteResults(OutgoingRequest message) =>
        message.WriteList([.. SavedRounds.Past.TakeLast(MaxShownRounds)], static (row, round) => row.WriteByte(round.Winner));

    private void WriteReport(OutgoingRequest reply)
    {
        reply.WriteInt(SavedRounds.Past.Count);
        foreach (PastRound round in SavedRounds.Past)
        {
            reply.WriteInt(round.Session).WriteInt(round.Dice[0]).WriteInt(round.Dice[1]).WriteInt(round.Dice[2]).WriteInt(round.Sum);
        }
    }
}

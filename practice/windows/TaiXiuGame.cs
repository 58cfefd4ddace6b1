using System.Text.Json;
using System.Text.Json.Serialization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Tài Xỉu: all players bet on one of two sides. Then part of the bets is refunded, so that both sides have the same total, and three dice
/// decide the winner. A winning player gets twice their bet.
/// </summary>
internal sealed class TaiXiuGame : RoundGame
{
    private const int TaiSide = 0, XiuSide = 1, DiceCount = 3, MaxShownRounds = 20, MaxReportedRounds = 60, MaxHistoryRows = 50;
    private const int PrepareSeconds = 5, BetSeconds = 50, RefundSeconds = 5, ResultSeconds = 15;

    private sealed record PastRound(int Session, int[] Dice) : IJsonOnDeserialized
    {
        public int Sum => Dice.Sum();
        public int Winner => Sum >= 11 ? TaiSide : XiuSide;

        public void OnDeserialized()
        {
            if (Dice.Length != DiceCount)
            {
                throw new JsonException("A stored round does not have three dice.");
            }
        }
    }

    /// <summary>A player's bet on one side. The list of bets is in the order in which they were placed.</summary>
    private sealed record Bet(Account Player, int Side, long Gold);

    /// <summary>A row in the player's history of this game.</summary>
    public sealed record Played(string Session, string Time, long Gold, int Side, int[] Dice, long Won, long Back);

    private sealed class Plays
    {
        public List<Played> All { get; init; } = [];
    }

    /// <summary>The saved rounds, so that a restarted server continues with the next number.</summary>
    private sealed class Rounds
    {
        public int Session { get; set; } = 128_400;

        /// <summary>The finished rounds, newest last.</summary>
        public List<PastRound> Past { get; init; } = [];
    }

    private readonly List<Bet> bets = [];
    private readonly Dictionary<(Account Player, int Side), long> refunds = [];

    // The number of simulated players on each side, and their bets.
    private readonly int[] simulatedPlayerCounts = [0, 0];
    private readonly long[] simulatedBets = [0, 0];

    private string phase = "prepare";
    private double phaseEndTime;

    public TaiXiuGame(PracticeServer server)
        : base(server, new("taixiu", "Tài Xỉu")
        {
            RankingKey = "diduv",
            Bets = [10_000, 50_000, 100_000, 500_000],
            PrizeMultipliers = [1],
            HistoryPosition = 3,
        })
    {
        // Simulated rounds, so that the statistics are complete from the start.
        while (SavedRounds.Past.Count < MaxReportedRounds)
        {
            SavedRounds.Session++;
            SavedRounds.Past.Add(new(SavedRounds.Session, ThrowDice()));
        }

        On("TAIXIU.ENTER", OnEnter);
        On("TAIXIU.EXIT", (session, _) =>
        {
            UnsubscribeFromEvents(session);
            session.Reply("TAIXIU.EXIT");
        });
        On("TAIXIU.BET", OnBet);
        On("TAIXIU.REPORT", (session, _) => session.Reply("TAIXIU.REPORT", WritePastRounds));
        On("TAIXIU.MATCH_INFO", SendRoundDice);
        On("TAIXIU.GET_INFO", OnHistory);
        PlayRounds(PlayRound);
    }

    private Rounds SavedRounds => Server.Accounts.GetPortalData<Rounds>();

    private int[] ThrowDice() => [Random.Next(1, 7), Random.Next(1, 7), Random.Next(1, 7)];

    // ---- round

    private IEnumerator<double> PlayRound()
    {
        bets.Clear();
        refunds.Clear();
        Array.Clear(simulatedPlayerCounts);
        Array.Clear(simulatedBets);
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
            BroadcastBetTotals();
        }

        yield return BetGraceSeconds;
        BeginPhase("sellGate", RefundSeconds);
        Broadcast("TAIXIU.SELL_GATE", static message => message.WriteByte(0).WriteByte(RefundSeconds));
        RefundExcessBets();
        BroadcastBetTotals();
        yield return RefundSeconds;

        PastRound result = new(SavedRounds.Session, ThrowDice());
        BeginPhase("showResult", ResultSeconds);
        Broadcast("TAIXIU.SHOW_RESULT", message =>
        {
            WriteDice(message.WriteByte(0), result);
            message.WriteInt(ResultSeconds);
        });
        PayOut(result, SendGoldChanges(result));
        FinalizeBets();
        yield return ResultSeconds;

        // The round is added only now: a player may still be uncovering the dice, and the list of results would reveal them.
        SavedRounds.Past.AddLast(result, MaxReportedRounds);
        Broadcast("TAIXIU.GAMEOVER", message => WriteWinningSides(message.WriteByte(0)));
    }

    private void BeginPhase(string newPhase, int seconds)
    {
        phase = newPhase;
        phaseEndTime = Clock.Now + seconds;
    }

    // Few players bet at the beginning, and most shortly before the end. Both sides get about the same amount.
    private void AddSimulatedBets(int second)
    {
        double crowdFactor = second switch
        {
            < 3 => 0.2,
            > BetSeconds - 12 => 2,
            _ => 1,
        };
        for (int side = TaiSide; side <= XiuSide; side++)
        {
            int newPlayers = (int)(Random.Next(8, 32) * crowdFactor);
            simulatedPlayerCounts[side] += newPlayers;
            simulatedBets[side] += newPlayers * Random.Next(20, 140) * 1000L;
        }
    }

    private long GetRealBetTotal(int side) => bets.Where(bet => bet.Side == side).Sum(static bet => bet.Gold);

    private long GetBet(Account player, int side) =>
        bets.Where(bet => bet.Player == player && bet.Side == side).Sum(static bet => bet.Gold);

    /// <summary>Reduces the side with more Gold to the total of the other side. The difference is refunded.</summary>
    private void RefundExcessBets()
    {
        long taiTotal = simulatedBets[TaiSide] + GetRealBetTotal(TaiSide);
        long xiuTotal = simulatedBets[XiuSide] + GetRealBetTotal(XiuSide);
        int largerSide = taiTotal >= xiuTotal ? TaiSide : XiuSide;
        long excess = Math.Abs(taiTotal - xiuTotal);

        // Most of the excess is taken from the simulated bets. Each player gets back a tenth of their bet, or more if the simulated bets
        // are not enough. Players with the largest bets come first.
        long simulatedRefund = Math.Min(simulatedBets[largerSide], excess);
        Account[] players =
        [
            .. bets.Where(bet => bet.Side == largerSide).Select(static bet => bet.Player).Reverse().Distinct()
                .OrderByDescending(player => GetBet(player, largerSide)),
        ];
        foreach (Account player in players)
        {
            long playerBet = GetBet(player, largerSide);
            long refund = Math.Min(playerBet, Math.Max(playerBet / 10 / 1000 * 1000, excess - simulatedRefund));
            if (refund > 0 && refund <= excess)
            {
                excess -= refund;
                bets.RemoveAll(bet => bet.Player == player && bet.Side == largerSide);
                if (playerBet > refund)
                {
                    bets.Add(new(player, largerSide, playerBet - refund));
                }

                refunds[(player, largerSide)] = refund;
                Pay(player, refund);
                Server.FindSession(player)?.SendEvent("TAIXIU.REFUND", message => message
                    .WriteByte(0).WriteLong(playerBet - refund).WriteByte(largerSide));
            }
        }

        simulatedBets[largerSide] -= Math.Min(simulatedBets[largerSide], excess);
    }

    /// <summary>Sends each player the amount that they have won or lost, and returns these amounts.</summary>
    private Dictionary<Account, long> SendGoldChanges(PastRound result)
    {
        Dictionary<Account, long> changes = [];
        foreach (Bet bet in bets)
        {
            changes[bet.Player] = changes.GetValueOrDefault(bet.Player) + (bet.Side == result.Winner ? bet.Gold : -bet.Gold);
        }

        foreach ((Account player, long change) in changes)
        {
            Server.FindSession(player)?.SendEvent("TAIXIU.DIVIDE_CHIP", message => message
                .WriteByte(0).WriteInt((int)Math.Clamp(change, int.MinValue, int.MaxValue)));
        }

        return changes;
    }

    private void PayOut(PastRound result, Dictionary<Account, long> changes)
    {
        string time = Server.Options.Time.GetLocalNow().ToString("dd-MM HH:mm");
        foreach ((Account player, long change) in changes)
        {
            long totalBet = GetBet(player, TaiSide) + GetBet(player, XiuSide);
            long payout = 2 * GetBet(player, result.Winner);
            if (payout > 0)
            {
                Pay(player, payout);
            }

            Server.History.HideEntry(AddToHistory(player, totalBet, change), ResultSeconds);
            List<Played> plays = Server.Accounts.GetData<Plays>(player).All;
            for (int side = TaiSide; side <= XiuSide; side++)
            {
                if (GetBet(player, side) is > 0 and long gold)
                {
                    long won = side == result.Winner ? 2 * gold : 0;
                    long refund = refunds.GetValueOrDefault((player, side));
                    plays.AddFirst(new($"#{result.Session}", time, gold, side, result.Dice, won, refund), MaxHistoryRows);
                }
            }
        }
    }

    // ---- commands

    private void OnEnter(Session session, IncomingMessage request)
    {
        SubscribeToEvents(session);
        session.Reply("TAIXIU.ENTER", reply =>
        {
            reply.WriteString(phase).WriteByte((int)Math.Ceiling(phaseEndTime - Clock.Now));
            WriteBetTotals(reply);
            reply.WriteLong(GetBet(session.Player, TaiSide)).WriteLong(GetBet(session.Player, XiuSide));
            WriteWinningSides(reply);
            reply.WriteInt(SavedRounds.Session);
        });
    }

    private void OnBet(Session session, IncomingMessage request)
    {
        long gold = request.ReadLong();
        int side = request.ReadByte();
        if (phase != "bet")
        {
            throw new RefusedException("Đã hết thời gian đặt cược.");
        }

        if (side is not (TaiSide or XiuSide))
        {
            throw new RefusedException("Cửa đặt không hợp lệ.");
        }

        Take(session.Player, gold);
        bets.Add(new(session.Player, side, gold));
        session.Reply("TAIXIU.BET");

        // The other players receive the new totals with the next update.
        session.SendEvent("TAIXIU.UPDATE_POT", message => WriteBetTotals(message.WriteByte(0)));
    }

    private void SendRoundDice(Session session, IncomingMessage request)
    {
        int roundNumber = request.ReadInt();
        PastRound round = SavedRounds.Past.Find(round => round.Session == roundNumber)
            ?? throw new RefusedException("Phiên này đã qua lâu, không còn xem lại được.");
        session.Reply("TAIXIU.MATCH_INFO", reply => WriteDice(reply, round));
    }

    // The bets of a round are stored as soon as it is decided, but listed only after its end, because the dice may still be covered.
    private void OnHistory(Session session, IncomingMessage request)
    {
        string runningRound = SavedRounds.Past[^1].Session == SavedRounds.Session ? "" : $"#{SavedRounds.Session}";
        List<Played> plays = Server.Accounts.GetData<Plays>(session.Player).All;
        session.Reply("TAIXIU.GET_INFO", reply => reply
            .WriteList([.. plays.Where(play => play.Session != runningRound)], static (row, play) => row
                .WriteString(play.Session).WriteString(play.Time).WriteString($"{play.Gold:N0}")
                .WriteString(play.Side == TaiSide ? "Tài" : "Xỉu")
                .WriteString(string.Join('-', play.Dice)).WriteString($"{play.Dice.Sum()}")
                .WriteString($"{play.Won:N0}").WriteString($"{play.Back:N0}")));
    }

    // ---- message formats

    private void BroadcastBetTotals() => Broadcast("TAIXIU.UPDATE_POT", message => WriteBetTotals(message.WriteByte(0)));

    private void WriteBetTotals(OutgoingRequest message) => message
        .WriteInt(simulatedPlayerCounts[TaiSide] + CountRealPlayers(TaiSide))
        .WriteInt(simulatedPlayerCounts[XiuSide] + CountRealPlayers(XiuSide))
        .WriteLong(simulatedBets[TaiSide] + GetRealBetTotal(TaiSide)).WriteLong(simulatedBets[XiuSide] + GetRealBetTotal(XiuSide));

    private int CountRealPlayers(int side) => bets.Where(bet => bet.Side == side).Select(static bet => bet.Player).Distinct().Count();

    private static void WriteDice(OutgoingRequest message, PastRound round) =>
        message.WriteByte(round.Dice[0]).WriteByte(round.Dice[1]).WriteByte(round.Dice[2]).WriteByte(round.Winner);

    private void WriteWinningSides(OutgoingRequest message) =>
        message.WriteList([.. SavedRounds.Past.TakeLast(MaxShownRounds)], static (row, round) => row.WriteByte(round.Winner));

    private void WritePastRounds(OutgoingRequest reply)
    {
        reply.WriteInt(SavedRounds.Past.Count);
        foreach (PastRound round in SavedRounds.Past)
        {
            reply.WriteInt(round.Session).WriteInt(round.Dice[0]).WriteInt(round.Dice[1]).WriteInt(round.Dice[2]).WriteInt(round.Sum);
        }
    }
}

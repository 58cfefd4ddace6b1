/*
 * Drives a shared dice round through the iterator PlayRound, whose yielded numbers are the seconds
 * to wait before its next step. Commands arriving during those waits work on the same bets object:
 * OnBet fills it, and PlayRound later equalises the sides, throws the dice and pays from it.
 * SavedRounds keeps the current number and the finished rounds. The number rises when betting
 * opens, but the result joins the list only when the round is over, and OnHistory compares the two
 * to keep a running round hidden.
 */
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
    /// <summary>
    /// The sides must stay 0 and 1: TaiXiuBets finds the opposite side as 1 - side, PayOut loops
    /// from TaiSide to XiuSide, and clients receive these numbers.
    /// </summary>
    private const int TaiSide = 0, XiuSide = 1, DiceCount = 3, MaxShownRounds = 20, MaxReportedRounds = 60, MaxHistoryRows = 50;
    /// <summary>
    /// Together 75 seconds, to which PlayRound adds BetGraceSeconds after the betting.
    /// </summary>
    private const int PrepareSeconds = 5, BetSeconds = 50, RefundSeconds = 5, ResultSeconds = 15;

    private sealed record PastRound(int Session, int[] Dice) : IJsonOnDeserialized
    {
        public int Sum => Dice.Sum();
        /// <summary>
        /// Three dice give 3 to 18. The sums 3 to 10 and 11 to 18 each cover 108 of the 216 throws,
        /// so both sides are equally likely: 4-4-3 is Tài, 4-3-3 is Xỉu.
        /// </summary>
        public int Winner => Sum >= 11 ? TaiSide : XiuSide;

        public void OnDeserialized()
        {
            // WriteDice and WritePastRounds read exactly three dice by index, so a wrong count is
            // rejected on loading instead of breaking a later reply.
            if (Dice.Length != DiceCount)
            {
                throw new JsonException("A stored round does not have three dice.");
            }
        }
    }

    /// <summary>A row in the player's history of this game.</summary>
    public sealed record Played(string Session, string Time, long Gold, int Side, int[] Dice, long Won, long Back);

    private sealed class Plays
    {
        public List<Played> All { get; init; } = [];
    }

    /// <summary>The saved rounds, so that a restarted server continues with the next number.</summary>
    private sealed class Rounds
    {
        /// <summary>
        /// The number of the latest round that was started. With nothing stored, the constructor
        /// simulates 128,401 to 128,460, and the first real round is 128,461.
        /// </summary>
        public int Session { get; set; } = 128_400;

        /// <summary>The finished rounds, newest last.</summary>
        public List<PastRound> Past { get; init; } = [];
    }

    /// <summary>The bets of the current round.</summary>
    private TaiXiuBets bets = new();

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
            // Raised before the round is added, so that the last finished round carries the
            // current number, which OnHistory reads as "no round is running".
            SavedRounds.Session++;
            SavedRounds.Past.Add(new(SavedRounds.Session, ThrowDice()));
        }

        On("TAIXIU.ENTER", OnEnter);
        RegisterExitCommand("TAIXIU.EXIT");
        On("TAIXIU.BET", OnBet);
        On("TAIXIU.REPORT", (session, _) => session.Reply("TAIXIU.REPORT", WritePastRounds));
        On("TAIXIU.MATCH_INFO", SendRoundDice);
        On("TAIXIU.GET_INFO", OnHistory);
        PlayRounds(PlayRound);
    }

    /// <summary>
    /// Callers change the returned object in place, as with Session++, so repeated calls have to
    /// return the same instance.
    /// </summary>
    private Rounds SavedRounds => Server.Accounts.GetPortalData<Rounds>();

    /// <summary>
    /// The upper bound of Next is exclusive, so each die shows 1 to 6.
    /// </summary>
    private int[] ThrowDice() => [Random.Next(1, 7), Random.Next(1, 7), Random.Next(1, 7)];

    // ---- round

    private IEnumerator<double> PlayRound()
    {
        // Replaced only here, so the bets of the last round can still be read while its result is
        // shown. Refunds disappear together with them.
        bets = new();
        BeginPhase("prepare", PrepareSeconds);
        Broadcast("TAIXIU.PREPARE", static message => message.WriteByte(0).WriteByte(PrepareSeconds));
        yield return PrepareSeconds;

        SavedRounds.Session++;
        BeginPhase(BetPhase, BetSeconds);
        Broadcast("TAIXIU.START", message => message.WriteByte(0).WriteByte(BetSeconds).WriteInt(SavedRounds.Session));
        for (int second = 0; second < BetSeconds; second++)
        {
            yield return 1;
            AddSimulatedBets(second);
            BroadcastBetTotals();
        }

        // The phase is still BetPhase during this wait. The sides are equalised only after the
        // next phase has begun, because a bet added afterwards would make the totals unequal
        // again.
        yield return BetGraceSeconds;
        BeginPhase("sellGate", RefundSeconds);
        Broadcast("TAIXIU.SELL_GATE", static message => message.WriteByte(0).WriteByte(RefundSeconds));
        // EqualiseSides has already lowered the bets, so the Gold must be returned here. Example:
        // one player has 500,000 and the simulated bets 2,000,000 on a side, against 2,300,000.
        // The excess is 200,000; the player gets back a tenth, 50,000, and the simulated bets
        // shrink by 150,000.
        foreach (TaiXiuBets.Refund refund in bets.EqualiseSides())
        {
            Refund(refund.Player, refund.Gold);
            Server.FindSession(refund.Player)?.SendEvent("TAIXIU.REFUND", message => message
                .WriteByte(0).WriteLong(refund.RemainingBet).WriteByte(refund.Side));
        }

        BroadcastBetTotals();
        yield return RefundSeconds;

        // Thrown after the refunds, so the result cannot influence who gets Gold back. It stays in
        // this local variable until the round is added to the list.
        PastRound result = new(SavedRounds.Session, ThrowDice());
        BeginPhase("showResult", ResultSeconds);
        Broadcast("TAIXIU.SHOW_RESULT", message =>
        {
            WriteDice(message.WriteByte(0), result);
            message.WriteInt(ResultSeconds);
        });
        PayOut(result);
        FinalizeBets();
        yield return ResultSeconds;

        // The round is added only now: a player may still be uncovering the dice, and the list of results would reveal them.
        SavedRounds.Past.AddLast(result, MaxReportedRounds);
        Broadcast("TAIXIU.GAMEOVER", message => WriteWinningSides(message.WriteByte(0)));
    }

    // Few players bet at the beginning, and most shortly before the end. Both sides get about the same amount.
    private void AddSimulatedBets(int second)
    {
        // Seconds run from 0 to 49: 0 to 2 count a fifth, 39 to 49 count double.
        double crowdFactor = second switch
        {
            < 3 => 0.2,
            > BetSeconds - 12 => 2,
            _ => 1,
        };
        bets.Simulated.AddPlayers(Random, newPlayers: (8, 32), thousandsOfGold: (20, 140), crowdFactor);
    }

    /// <summary>
    /// Works with the bets left after the refund. The stakes were taken when the bets were placed,
    /// so a win pays stake and prize together. With 100,000 on the winning and 20,000 on the losing
    /// side, the payout is 200,000 and the net win 80,000.
    /// </summary>
    private void PayOut(PastRound result)
    {
        Dictionary<Account, long> netWins = bets.GetNetWins(result.Winner);
        foreach ((Account player, long netWin) in netWins)
        {
            // The message has room for an int only, so larger amounts are capped here. The payment
            // below uses the full long.
            Server.FindSession(player)?.SendEvent("TAIXIU.DIVIDE_CHIP", message => message
                .WriteByte(0).WriteInt((int)Math.Clamp(netWin, int.MinValue, int.MaxValue)));
        }

        string time = Server.Options.Time.GetLocalNow().ToString("dd-MM HH:mm");
        foreach ((Account player, long netWin) in netWins)
        {
            long totalBet = bets.GetBet(player, TaiSide) + bets.GetBet(player, XiuSide);
            long payout = 2 * bets.GetBet(player, result.Winner);
            if (payout > 0)
            {
                Pay(player, payout);
            }

            // Hidden while the result is shown, since the change of balance would give away the
            // dice.
            Server.History.HideEntry(AddToHistory(player, totalBet, netWin), ResultSeconds);
            List<Played> plays = Server.Accounts.GetData<Plays>(player).All;
            for (int side = TaiSide; side <= XiuSide; side++)
            {
                // Skips a side without a bet, so a player who bet on both sides gets two rows.
                if (bets.GetBet(player, side) is > 0 and long gold)
                {
                    long won = side == result.Winner ? 2 * gold : 0;
                    long refund = bets.GetRefund(player, side);
                    // The refund is added back to show what was placed: of 100,000 with 10,000
                    // refunded, a winning row shows 100,000 bet, 180,000 won and 10,000 back.
                    plays.AddFirst(new($"#{result.Session}", time, gold + refund, side, result.Dice, won, refund), MaxHistoryRows);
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
            WriteBetTotals(WritePhase(reply));
            reply.WriteLong(bets.GetBet(session.Player, TaiSide)).WriteLong(bets.GetBet(session.Player, XiuSide));
            WriteWinningSides(reply);
            reply.WriteInt(SavedRounds.Session);
        });
    }

    private void OnBet(Session session, IncomingMessage request)
    {
        long gold = request.ReadLong();
        int side = request.ReadByte();
        RefuseIfBettingIsClosed();
        if (side is not (TaiSide or XiuSide))
        {
            throw new RefusedException("Cửa đặt không hợp lệ.");
        }

        // Must come before the bet is added: if the player cannot pay, the request ends here and
        // no unpaid bet is counted.
        Take(session.Player, gold);
        bets.Add(session.Player, side, gold);
        session.Reply("TAIXIU.BET");

        // The other players receive the new totals with the next update.
        session.SendEvent("TAIXIU.UPDATE_POT", message => WriteBetTotals(message.WriteByte(0)));
    }

    private void SendRoundDice(Session session, IncomingMessage request)
    {
        // Searches finished rounds only, so asking for the running round is refused and does not
        // reveal its dice.
        int roundNumber = request.ReadInt();
        PastRound round = SavedRounds.Past.Find(round => round.Session == roundNumber)
            ?? throw new RefusedException("Phiên này đã qua lâu, không còn xem lại được.");
        session.Reply("TAIXIU.MATCH_INFO", reply => WriteDice(reply, round));
    }

    // The bets of a round are stored as soon as it is decided, but listed only after its end, because the dice may still be covered.
    private void OnHistory(Session session, IncomingMessage request)
    {
        // Past has at least one entry because the constructor fills it. The text must match the
        // "#" format that PayOut stores, or the running round would not be filtered out.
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

    /// <summary>
    /// Player counts come first, then Gold, each with Tài before Xỉu. Simulated bets are included
    /// in both. The reply to TAIXIU.ENTER and the updates share this order.
    /// </summary>
    private void WriteBetTotals(OutgoingRequest message) => message
        .WriteInt(bets.CountPlayers(TaiSide)).WriteInt(bets.CountPlayers(XiuSide))
        .WriteLong(bets.GetTotal(TaiSide)).WriteLong(bets.GetTotal(XiuSide));

    private static void WriteDice(OutgoingRequest message, PastRound round) =>
        message.WriteByte(round.Dice[0]).WriteByte(round.Dice[1]).WriteByte(round.Dice[2]).WriteByte(round.Winner);

    /// <summary>
    /// Sends the last 20 finished rounds, oldest first.
    /// </summary>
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

/*
 * PlayRound drives a round that all players share: it is an iterator that yields the seconds to
 * wait before its next step, and it moves through preparing, betting, shaking and showing the
 * result. Between these steps, OnBet collects the players' bets in a dictionary, which PlayRound
 * pays out after the throw and empties when the next round starts. Simulated bets only raise the
 * totals that clients see and are never paid. Round numbers and past dice are kept in the portal
 * data, while each player has a separate history.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Bầu Cua: all players bet on six symbols, then three dice are shaken under a bowl. For each die that shows its symbol, a bet wins its own
/// amount. A winning bet is also returned.
/// </summary>
internal sealed class BauCuaGame : RoundGame
{
    private const int FaceCount = 6, DiceCount = 3, MaxShownRounds = 20, MaxReportedRounds = 100, MaxHistoryRows = 50;
    /// <summary>
    /// With the thirty one-second steps of betting and the last second after the game-over message,
    /// a round takes 5 + 30 + 6 + 1 + 7 + 1 = 50 seconds, plus BetGraceSeconds.
    /// </summary>
    private const int PrepareSeconds = 5, BetSeconds = 30, ShakeSeconds = 6, UncoverSeconds = 1, ShowPayoutSeconds = 7;

    /// <summary>The symbols in the order of their numbers. Clients count them from 1.</summary>
    private static readonly string[] faceNames = ["Bầu", "Tôm", "Cua", "Cá", "Gà", "Hươu"];

    /// <summary>
    /// Dice holds indexes into faceNames, from 0 to 5. Messages that send dice as numbers add 1.
    /// </summary>
    private sealed record PastRound(int Number, int[] Dice) : IJsonOnDeserialized
    {
        public string Names => string.Join('-', Dice.Select(static die => faceNames[die]));

        /// <summary>
        /// The JSON serializer calls this after reading a stored round. A face outside the range
        /// would otherwise fail only later, when Names looks it up.
        /// </summary>
        public void OnDeserialized()
        {
            if (Dice.Length != DiceCount || Dice.Any(static die => die is < 0 or >= FaceCount))
            {
                throw new JsonException("A stored round has missing or invalid dice.");
            }
        }
    }

    /// <summary>A row in the player's history of this game.</summary>
    public sealed record Played(string Round, string Time, string Result, string Bets, long Change);

    private sealed class Plays
    {
        public List<Played> All { get; init; } = [];
    }

    /// <summary>The saved rounds, so that a restarted server continues with the next number.</summary>
    private sealed class Rounds
    {
        /// <summary>
        /// The number of the latest round whose betting has begun. It rises only after the prepare
        /// phase, so until then it still belongs to the previous round.
        /// </summary>
        public int Number { get; set; } = 48_100;

        /// <summary>The finished rounds, newest last.</summary>
        public List<PastRound> Past { get; init; } = [];
    }

    /// <summary>
    /// The Gold that each player has bet in this round, indexed by face. Entries stay until the
    /// next round starts, so a player who enters while the result is shown still gets their own
    /// bets.
    /// </summary>
    private readonly Dictionary<Account, long[]> bets = [];
    private SimulatedBets simulatedBets = new(FaceCount);

    public BauCuaGame(PracticeServer server) : base(server, new("baucua", "Bầu Cua") { HistoryPosition = 2 })
    {
        // Simulated rounds, so that the statistics are complete from the start.
        while (SavedRounds.Past.Count < MaxReportedRounds)
        {
            // Only missing rounds are added, so a full saved list stays as it is. From an empty
            // one, the number goes from 48,100 to 48,200, and the first real round is 48,201.
            SavedRounds.Number++;
            SavedRounds.Past.Add(new(SavedRounds.Number, ThrowDice()));
        }

        On("BAUCUA.ENTER", OnEnter);
        RegisterExitCommand("BAUCUA.EXIT");
        On("BAUCUA.BET", OnBet);
        On("BAUCUA.GET_INFO", (session, _) => session.Reply("BAUCUA.GET_INFO", reply => reply
            .WriteList(Server.Accounts.GetData<Plays>(session.Player).All, static (row, play) => row
                .WriteString(play.Round).WriteString(play.Time).WriteString(play.Result).WriteString(play.Bets)
                .WriteString($"{play.Change}"))));
        On("BAUCUA.REPORT", (session, _) => session.Reply("BAUCUA.REPORT", WriteSymbolCounts));
        PlayRounds(PlayRound);
    }

    /// <summary>
    /// Callers change the returned object in place, as in SavedRounds.Number++, so they rely on
    /// getting the same stored object each time.
    /// </summary>
    private Rounds SavedRounds => Server.Accounts.GetPortalData<Rounds>();

    private int[] ThrowDice() => [.. Enumerable.Range(0, DiceCount).Select(_ => Random.Next(FaceCount))];

    // ---- round

    private IEnumerator<double> PlayRound()
    {
        bets.Clear();
        simulatedBets = new(FaceCount);
        BeginPhase("prepare", PrepareSeconds);
        Broadcast("BAUCUA.PREPARE", static message => message.WriteByte(0).WriteByte(PrepareSeconds));
        yield return PrepareSeconds;

        SavedRounds.Number++;
        BeginPhase(BetPhase, BetSeconds);
        Broadcast("BAUCUA.START", message => message.WriteByte(0).WriteByte(BetSeconds).WriteInt(SavedRounds.Number));
        for (int second = 0; second < BetSeconds; second++)
        {
            yield return 1;
            AddSimulatedBets(second);
            BroadcastBetTotals();
        }

        // The bet phase ends only after this extra wait, which leaves time for bets sent at the
        // last moment.
        yield return BetGraceSeconds;
        BeginPhase("shake", ShakeSeconds);
        Broadcast("BAUCUA.COMPLETED", static message => message.WriteByte(0).WriteByte(ShakeSeconds));
        yield return ShakeSeconds;

        // The dice are thrown only now, after the bet phase has ended, so no result exists while
        // bets are accepted.
        PastRound result = new(SavedRounds.Number, ThrowDice());
        SavedRounds.Past.AddLast(result, MaxReportedRounds);
        BeginPhase("result", UncoverSeconds + ShowPayoutSeconds);
        Broadcast("BAUCUA.SHOW_RESULT", message =>
        {
            message.WriteByte(0);
            Array.ForEach(result.Dice, die => message.WriteByte(die + 1));
            message.WriteString(string.Join('-', result.Dice.Select(static die => die + 1)));
        });
        (Account Player, string Prizes)[] payouts = [.. bets.Select(bet => (bet.Key, PayOut(bet.Key, bet.Value, result)))];
        FinalizeBets();
        yield return UncoverSeconds;

        // PayOut has already run for everyone, because the array was filled before the wait. Only
        // the message is held back until the bowl is off, and a player without a session misses
        // just that message.
        foreach ((Account player, string prizes) in payouts)
        {
            Server.FindSession(player)?.SendEvent("BAUCUA.DIVIDE_CHIP", message => message.WriteByte(0).WriteString(prizes));
        }

        yield return ShowPayoutSeconds;
        Broadcast("BAUCUA.GAMEOVER", static message => message.WriteByte(0).WriteByte(0));
        yield return 1;
    }

    // Few players bet at the beginning, and most shortly before the end.
    private void AddSimulatedBets(int second)
    {
        // With 30 seconds of betting, steps 0 and 1 use 0.3, steps 2 to 22 use 1, and the last
        // seven steps, 23 to 29, use 2.
        double crowdFactor = second switch
        {
            < 2 => 0.3,
            > BetSeconds - 8 => 2,
            _ => 1,
        };
        simulatedBets.AddPlayers(Random, newPlayers: (1, 7), thousandsOfGold: (2, 40), crowdFactor);
    }

    /// <returns>The prize for each winning symbol, as a text in the format of the client.</returns>
    private string PayOut(Account player, long[] betsByFace, PastRound result)
    {
        // Example: the dice show 0, 0 and 3, and the player has 1,000 on face 0 and 500 on face 1.
        // The payout is 1,000 × (2 + 1) = 3,000 with the returned bet, the prize text is "1-2000;"
        // without it, and the change is 3,000 - 1,500 = 1,500.
        long totalBet = betsByFace.Sum();
        long payout = 0;
        string prizes = "";
        for (int face = 0; face < FaceCount; face++)
        {
            int matchingDice = result.Dice.Count(die => die == face);
            if (matchingDice > 0 && betsByFace[face] > 0)
            {
                payout += betsByFace[face] * (matchingDice + 1);
                prizes += $"{face + 1}-{betsByFace[face] * matchingDice};";
            }
        }

        if (payout > 0)
        {
            Pay(player, payout);
        }

        // Losing players get a history entry too: with no payout, the change is minus the total
        // bet.
        AddToHistory(player, totalBet, payout - totalBet);
        string time = Server.Options.Time.GetLocalNow().ToString("dd-MM HH:mm", CultureInfo.InvariantCulture);
        IEnumerable<string> betTexts = Enumerable.Range(0, FaceCount)
            .Where(face => betsByFace[face] > 0)
            .Select(face => $"{faceNames[face]} {betsByFace[face] / 1000d:#,0.###}K");
        Played play = new($"#{result.Number}", time, result.Names, string.Join(", ", betTexts), payout - totalBet);
        Server.Accounts.GetData<Plays>(player).All.AddFirst(play, MaxHistoryRows);
        return prizes;
    }

    // ---- commands

    private void OnEnter(Session session, IncomingMessage request)
    {
        SubscribeToEvents(session);
        session.Reply("BAUCUA.ENTER", reply =>
        {
            WriteBetTotals(WritePhase(reply));
            // A player without bets gets six zeros, so the message always has the same number of
            // fields here.
            Array.ForEach(bets.GetValueOrDefault(session.Player) ?? new long[FaceCount], bet => reply.WriteLong(bet));
            reply.WriteList([.. SavedRounds.Past.TakeLast(MaxShownRounds)], static (row, round) => row.WriteString(round.Names))
                .WriteInt(SavedRounds.Number);
        });
    }

    // The request contains a total and six amounts, one for each symbol.
    private void OnBet(Session session, IncomingMessage request)
    {
        int total = request.ReadInt();
        string[] amounts = request.ReadString().Split('-');
        RefuseIfBettingIsClosed();
        // NumberStyles.None accepts digits only, so a sign or a space makes the parse fail. No
        // accepted text can yield -1, which makes it a clear mark for invalid amounts.
        int[] newBets = [.. amounts.Select(static amount =>
            int.TryParse(amount, NumberStyles.None, CultureInfo.InvariantCulture, out int gold) ? gold : -1)];
        // The amounts are added as long, because a sum of ints beyond int.MaxValue would throw an
        // OverflowException instead of being refused here.
        if (newBets.Length != FaceCount || newBets.Contains(-1) || newBets.Sum(static gold => (long)gold) != total)
        {
            throw new RefusedException("Tiền cược không hợp lệ.");
        }

        // Gold is taken before the bets change, so if Take throws, no unpaid bet is recorded.
        Take(session.Player, total);
        if (!bets.TryGetValue(session.Player, out long[]? playerBets))
        {
            bets[session.Player] = playerBets = new long[FaceCount];
        }

        for (int face = 0; face < FaceCount; face++)
        {
            // Several requests in one round add up; each carries only the new amounts, not the sum
            // so far.
            playerBets[face] += newBets[face];
        }

        session.Reply("BAUCUA.BET");

        // The other players receive the new totals with the next update.
        session.SendEvent("BAUCUA.UPDATE_POT", message => WriteBetTotals(message.WriteByte(0)));
    }

    // ---- message formats

    private void BroadcastBetTotals() => Broadcast("BAUCUA.UPDATE_POT", message => WriteBetTotals(message.WriteByte(0)));

    /// <summary>
    /// Clients get six player counts first, then six Gold totals. A real player counts once for
    /// each face they bet on, however many requests they sent.
    /// </summary>
    private void WriteBetTotals(OutgoingRequest message)
    {
        for (int face = 0; face < FaceCount; face++)
        {
            message.WriteInt(simulatedBets.GetPlayerCount(face) + bets.Values.Count(playerBets => playerBets[face] > 0));
        }

        for (int face = 0; face < FaceCount; face++)
        {
            message.WriteLong(simulatedBets.GetGold(face) + bets.Values.Sum(playerBets => playerBets[face]));
        }
    }

    /// <summary>Writes how often each symbol has appeared in the last hundred rounds.</summary>
    private void WriteSymbolCounts(OutgoingRequest reply)
    {
        reply.WriteInt(FaceCount);
        for (int face = 0; face < FaceCount; face++)
        {
            // A face on two dice of one round counts twice, so with 100 stored rounds the six
            // counts add up to 300.
            reply.WriteInt(SavedRounds.Past.Sum(round => round.Dice.Count(die => die == face)));
        }
    }
}

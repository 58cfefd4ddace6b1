using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Bầu Cua: the whole house bets on six faces, then three dice are shaken under a bowl. A face wins once for each die that
/// shows it, and its stake comes back.
/// </summary>
internal sealed class BauCuaGame : WindowGame
{
    private const int FaceCount = 6, DiceCount = 3, MaxShownRounds = 20, MaxReportedRounds = 100, MaxSavedPlays = 50;
    private const int PrepareSeconds = 5, BetSeconds = 30, ShakeSeconds = 6, UncoverSeconds = 1, ShowPayoutSeconds = 7;

    /// <summary>From 1 to 6 on the wire.</summary>
    private static readonly string[] faceNames = ["Bầu", "Tôm", "Cua", "Cá", "Gà", "Hươu"];

    private sealed record PastRound(int Number, int[] Dice) : IJsonOnDeserialized
    {
        public string Names => string.Join('-', Dice.Select(static die => faceNames[die]));

        public void OnDeserialized()
        {
            if (Dice.Length != DiceCount || Dice.Any(static die => die is < 0 or >= FaceCount))
            {
                throw new JsonException("A die shows nothing.");
            }
        }
    }

    /// <summary>What a player sees in his history of this game.</summary>
    public sealed record Played(string Round, string Time, string Result, string Bets, long Change);

    private sealed class Plays
    {
        public List<Played> All { get; init; } = [];
    }

    /// <summary>The rounds go on where they were when the server ended.</summary>
    private sealed class Rounds
    {
        public int Number { get; set; } = 48_100;

        /// <summary>Newest last.</summary>
        public List<PastRound> Past { get; init; } = [];
    }

    private readonly Dictionary<Account, long[]> bets = [];

    // What the many others in the house have bet on each face, and how many they are.
    private readonly long[] simulatedGold = new long[FaceCount];
    private readonly int[] simulatedPlayers = new int[FaceCount];

    private string phase = "prepare";
    private double phaseEndTime;

    public BauCuaGame(PracticeServer server) : base(server, new("baucua", "Bầu Cua") { HistoryPosition = 2 })
    {
        while (SavedRounds.Past.Count < MaxReportedRounds)
        {
            SavedRounds.Past.Add(new(++SavedRounds.Number, ThrowDice())); // the house is older than this evening
        }

        On("BAUCUA.ENTER", OnEnter);
        On("BAUCUA.EXIT", (player, _) =>
        {
            Leave(player);
            player.Reply("BAUCUA.EXIT");
        });
        On("BAUCUA.BET", OnBet);
        On("BAUCUA.GET_INFO", (player, _) => player.Reply("BAUCUA.GET_INFO", reply => reply
            .WriteList(Server.Accounts.GetData<Plays>(player.Player).All, static (row, play) => row
                .WriteString(play.Round).WriteString(play.Time).WriteString(play.Result).WriteString(play.Bets).WriteString($"{play.Change}"))));
        On("BAUCUA.REPORT", (player, _) => player.Reply("BAUCUA.REPORT", WriteReport));
        PlayRounds(PlayRound);
    }

    private Rounds SavedRounds => Server.Accounts.GetData<Rounds>();

    private int[] ThrowDice() => [.. Enumerable.Range(0, DiceCount).Select(_ => Random.Next(FaceCount))];

    // ---- the round

    private IEnumerator<double> PlayRound()
    {
        bets.Clear();
        Array.Clear(simulatedPlayers);
        Array.Clear(simulatedGold);
        BeginPhase("prepare", PrepareSeconds);
        Broadcast("BAUCUA.PREPARE", static message => message.WriteByte(0).WriteByte(PrepareSeconds));
        yield return PrepareSeconds;

        SavedRounds.Number++;
        BeginPhase("bet", BetSeconds);
        Broadcast("BAUCUA.START", message => message.WriteByte(0).WriteByte(BetSeconds).WriteInt(SavedRounds.Number));
        for (int second = 0; second < BetSeconds; second++)
        {
            yield return 1;
            AddSimulatedBets(second);
            BroadcastPots();
        }

        yield return GraceSeconds;
        BeginPhase("shake", ShakeSeconds);
        Broadcast("BAUCUA.COMPLETED", static message => message.WriteByte(0).WriteByte(ShakeSeconds));
        yield return ShakeSeconds;

        PastRound result = new(SavedRounds.Number, ThrowDice());
        SavedRounds.Past.AddLast(result, MaxReportedRounds);
        BeginPhase("result", UncoverSeconds + ShowPayoutSeconds);
        Broadcast("BAUCUA.SHOW_RESULT", message =>
        {
            message.WriteByte(0);
            Array.ForEach(result.Dice, die => message.WriteByte(die + 1));
            message.WriteString(string.Join('-', result.Dice.Select(static die => die + 1)));
        });
        (Account Player, string Prizes)[] paid = [.. bets.Select(bet => (bet.Key, PayOut(bet.Key, bet.Value, result)))];
        CloseLedger();
        yield return UncoverSeconds;

        foreach ((Account player, string prizes) in paid)
        {
            Server.SessionOf(player)?.Push("BAUCUA.DIVIDE_CHIP", message => message.WriteByte(0).WriteString(prizes));
        }

        yield return ShowPayoutSeconds;
        Broadcast("BAUCUA.GAMEOVER", static message => message.WriteByte(0).WriteByte(0));
        yield return 1;
    }

    private void BeginPhase(string newPhase, int seconds) => (phase, phaseEndTime) = (newPhase, Clock.Now + seconds);

    // They come slowly, most of them shortly before the end, and each has his favourite.
    private void AddSimulatedBets(int second)
    {
        double crowd = second < 2 ? 0.3 : second > BetSeconds - 8 ? 2 : 1;
        for (int face = 0; face < FaceCount; face++)
        {
            int more = (int)(Random.Next(1, 7) * crowd);
            simulatedPlayers[face] += more;
            simulatedGold[face] += more * Random.Next(2, 40) * 1000L;
        }
    }

    /// <returns>What each face has won, as the window reads it.</returns>
    private string PayOut(Account player, long[] betsByFace, PastRound result)
    {
        long total = betsByFace.Sum(), back = 0;
        string prizes = "";
        for (int face = 0; face < FaceCount; face++)
        {
            int times = result.Dice.Count(die => die == face);
            if (times > 0 && betsByFace[face] > 0)
            {
                back += betsByFace[face] * (times + 1);
                prizes += $"{face + 1}-{betsByFace[face] * times};";
            }
        }

        if (back > 0)
        {
            Pay(player, back);
        }

        AddToHistory(player, total, back - total);
        List<Played> plays = Server.Accounts.GetData<Plays>(player).All;
        string stakes = string.Join(", ", Enumerable.Range(0, FaceCount).Where(face => betsByFace[face] > 0).Select(face => $"{faceNames[face]} {betsByFace[face] / 1000d:#,0.###}K"));
        plays.AddFirst(new($"#{result.Number}", Server.Options.Time.GetLocalNow().ToString("dd-MM HH:mm", CultureInfo.InvariantCulture), result.Names, stakes, back - total), MaxSavedPlays);
        return prizes;
    }

    // ---- what players ask

    private void OnEnter(Session player, IncomingMessage request)
    {
        Enter(player);
        player.Reply("BAUCUA.ENTER", reply =>
        {
            reply.WriteString(phase).WriteByte((int)Math.Ceiling(phaseEndTime - Clock.Now));
            WritePots(reply);
            Array.ForEach(bets.GetValueOrDefault(player.Player) ?? new long[FaceCount], own => reply.WriteLong(own));
            reply.WriteList([.. SavedRounds.Past.TakeLast(MaxShownRounds)], static (row, round) => row.WriteString(round.Names)).WriteInt(SavedRounds.Number);
        });
    }

    /// <summary>Six stakes, one for each face, and their sum.</summary>
    private void OnBet(Session player, IncomingMessage request)
    {
        int total = request.ReadInt();
        string[] stakes = request.ReadString().Split('-');
        if (phase != "bet")
        {
            throw new RefusedException("Đã hết thời gian đặt cược.");
        }

        if (stakes.Length != FaceCount || !stakes.All(static stake => int.TryParse(stake, NumberStyles.None, CultureInfo.InvariantCulture, out _)) || stakes.Sum(long.Parse) != total)
        {
            throw new RefusedException("Tiền cược không hợp lệ.");
        }

        Take(player.Player, total);
        if (!bets.TryGetValue(player.Player, out long[]? staked))
        {
            bets[player.Player] = staked = new long[FaceCount];
        }

        for (int face = 0; face < FaceCount; face++)
        {
            staked[face] += long.Parse(stakes[face], CultureInfo.InvariantCulture);
        }

        player.Reply("BAUCUA.BET");
        player.Push("BAUCUA.UPDATE_POT", message => WritePots(message.WriteByte(0))); // the others hear of it with the next second
    }

    // ---- writing

    private void BroadcastPots() => Broadcast("BAUCUA.UPDATE_POT", message => WritePots(message.WriteByte(0)));

    private void WritePots(OutgoingRequest message)
    {
        for (int face = 0; face < FaceCount; face++)
        {
            message.WriteInt(simulatedPlayers[face] + bets.Values.Count(staked => staked[face] > 0));
        }

        for (int face = 0; face < FaceCount; face++)
        {
            message.WriteLong(simulatedGold[face] + bets.Values.Sum(staked => staked[face]));
        }
    }

    /// <summary>How often each face has come in the last hundred rounds.</summary>
    private void WriteReport(OutgoingRequest reply)
    {
        reply.WriteInt(FaceCount);
        for (int face = 0; face < FaceCount; face++)
        {
            reply.WriteInt(SavedRounds.Past.Sum(round => round.Dice.Count(die => die == face)));
        }
    }
}

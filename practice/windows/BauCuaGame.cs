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
    private const int Faces = 6, DiceThrown = 3, MostShown = 20, MostReported = 100, MostPlays = 50;
    private const int PrepareSeconds = 5, BetSeconds = 30, ShakeSeconds = 6, UncoverSeconds = 1, PaidSeconds = 7;

    /// <summary>From 1 to 6 on the wire.</summary>
    private static readonly string[] names = ["Bầu", "Tôm", "Cua", "Cá", "Gà", "Hươu"];

    private sealed record PastRound(int Number, int[] Dice) : IJsonOnDeserialized
    {
        public string Names => string.Join('-', Dice.Select(static die => names[die]));

        public void OnDeserialized()
        {
            if (Dice.Length != DiceThrown || Dice.Any(static die => die is < 0 or >= Faces))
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
    private readonly long[] othersGold = new long[Faces];
    private readonly int[] others = new int[Faces];

    private string stage = "prepare";
    private double stageEnds;

    public BauCuaGame(PracticeServer server) : base(server, new("baucua", "Bầu Cua") { HistoryPlace = 2 })
    {
        while (Kept.Past.Count < MostReported)
        {
            Kept.Past.Add(new(++Kept.Number, Throw())); // the house is older than this evening
        }

        On("BAUCUA.ENTER", OnEnter);
        On("BAUCUA.EXIT", (player, _) =>
        {
            Leave(player);
            player.Reply("BAUCUA.EXIT");
        });
        On("BAUCUA.BET", OnBet);
        On("BAUCUA.GET_INFO", (player, _) => player.Reply("BAUCUA.GET_INFO", reply => reply
            .WriteList(Server.Accounts.Keep<Plays>(player.Player).All, static (row, play) => row
                .WriteString(play.Round).WriteString(play.Time).WriteString(play.Result).WriteString(play.Bets).WriteString($"{play.Change}"))));
        On("BAUCUA.REPORT", (player, _) => player.Reply("BAUCUA.REPORT", WriteReport));
        PlayRounds(Round);
    }

    private Rounds Kept => Server.Accounts.Keep<Rounds>();

    private int[] Throw() => [.. Enumerable.Range(0, DiceThrown).Select(_ => Random.Next(Faces))];

    // ---- the round

    private IEnumerator<double> Round()
    {
        bets.Clear();
        Array.Clear(others);
        Array.Clear(othersGold);
        Begin("prepare", PrepareSeconds);
        Everyone("BAUCUA.PREPARE", static note => note.WriteByte(0).WriteByte(PrepareSeconds));
        yield return PrepareSeconds;

        Kept.Number++;
        Begin("bet", BetSeconds);
        Everyone("BAUCUA.START", note => note.WriteByte(0).WriteByte(BetSeconds).WriteInt(Kept.Number));
        for (int second = 0; second < BetSeconds; second++)
        {
            yield return 1;
            OthersBet(second);
            TellPots();
        }

        yield return Grace;
        Begin("shake", ShakeSeconds);
        Everyone("BAUCUA.COMPLETED", static note => note.WriteByte(0).WriteByte(ShakeSeconds));
        yield return ShakeSeconds;

        PastRound result = new(Kept.Number, Throw());
        Kept.Past.AddLast(result, MostReported);
        Begin("result", UncoverSeconds + PaidSeconds);
        Everyone("BAUCUA.SHOW_RESULT", note =>
        {
            note.WriteByte(0);
            Array.ForEach(result.Dice, die => note.WriteByte(die + 1));
            note.WriteString(string.Join('-', result.Dice.Select(static die => die + 1)));
        });
        (Account Player, string Prizes)[] paid = [.. bets.Select(bet => (bet.Key, PayOut(bet.Key, bet.Value, result)))];
        CloseBooks();
        yield return UncoverSeconds;

        foreach ((Account player, string prizes) in paid)
        {
            Server.SessionOf(player)?.Push("BAUCUA.DIVIDE_CHIP", note => note.WriteByte(0).WriteString(prizes));
        }

        yield return PaidSeconds;
        Everyone("BAUCUA.GAMEOVER", static note => note.WriteByte(0).WriteByte(0));
        yield return 1;
    }

    private void Begin(string next, int seconds) => (stage, stageEnds) = (next, Clock.Now + seconds);

    // They come slowly, most of them shortly before the end, and each has his favourite.
    private void OthersBet(int second)
    {
        double crowd = second < 2 ? 0.3 : second > BetSeconds - 8 ? 2 : 1;
        for (int face = 0; face < Faces; face++)
        {
            int more = (int)(Random.Next(1, 7) * crowd);
            others[face] += more;
            othersGold[face] += more * Random.Next(2, 40) * 1000L;
        }
    }

    /// <returns>What each face has won, as the window reads it.</returns>
    private string PayOut(Account player, long[] staked, PastRound result)
    {
        long total = staked.Sum(), back = 0;
        string prizes = "";
        for (int face = 0; face < Faces; face++)
        {
            int times = result.Dice.Count(die => die == face);
            if (times > 0 && staked[face] > 0)
            {
                back += staked[face] * (times + 1);
                prizes += $"{face + 1}-{staked[face] * times};";
            }
        }

        if (back > 0)
        {
            Pay(player, back);
        }

        Remember(player, total, back - total);
        List<Played> plays = Server.Accounts.Keep<Plays>(player).All;
        string stakes = string.Join(", ", Enumerable.Range(0, Faces).Where(face => staked[face] > 0).Select(face => $"{names[face]} {staked[face] / 1000d:#,0.###}K"));
        plays.AddFirst(new($"#{result.Number}", Server.Options.Time.GetLocalNow().ToString("dd-MM HH:mm", CultureInfo.InvariantCulture), result.Names, stakes, back - total), MostPlays);
        return prizes;
    }

    // ---- what players ask

    private void OnEnter(Session player, IncomingMessage request)
    {
        Enter(player);
        player.Reply("BAUCUA.ENTER", reply =>
        {
            reply.WriteString(stage).WriteByte((int)Math.Ceiling(stageEnds - Clock.Now));
            WritePots(reply);
            Array.ForEach(bets.GetValueOrDefault(player.Player) ?? new long[Faces], own => reply.WriteLong(own));
            reply.WriteList([.. Kept.Past.TakeLast(MostShown)], static (row, round) => row.WriteString(round.Names)).WriteInt(Kept.Number);
        });
    }

    /// <summary>Six stakes, one for each face, and their sum.</summary>
    private void OnBet(Session player, IncomingMessage request)
    {
        int total = request.ReadInt();
        string[] stakes = request.ReadString().Split('-');
        if (stage != "bet")
        {
            throw new RefusedException("Đã hết thời gian đặt cược.");
        }

        if (stakes.Length != Faces || !stakes.All(static stake => int.TryParse(stake, NumberStyles.None, CultureInfo.InvariantCulture, out _)) || stakes.Sum(long.Parse) != total)
        {
            throw new RefusedException("Tiền cược không hợp lệ.");
        }

        Take(player.Player, total);
        if (!bets.TryGetValue(player.Player, out long[]? staked))
        {
            bets[player.Player] = staked = new long[Faces];
        }

        for (int face = 0; face < Faces; face++)
        {
            staked[face] += long.Parse(stakes[face], CultureInfo.InvariantCulture);
        }

        player.Reply("BAUCUA.BET");
        player.Push("BAUCUA.UPDATE_POT", note => WritePots(note.WriteByte(0))); // the others hear of it with the next second
    }

    // ---- writing

    private void TellPots() => Everyone("BAUCUA.UPDATE_POT", note => WritePots(note.WriteByte(0)));

    private void WritePots(OutgoingRequest note)
    {
        for (int face = 0; face < Faces; face++)
        {
            note.WriteInt(others[face] + bets.Values.Count(staked => staked[face] > 0));
        }

        for (int face = 0; face < Faces; face++)
        {
            note.WriteLong(othersGold[face] + bets.Values.Sum(staked => staked[face]));
        }
    }

    /// <summary>How often each face has come in the last hundred rounds.</summary>
    private void WriteReport(OutgoingRequest reply)
    {
        reply.WriteInt(Faces);
        for (int face = 0; face < Faces; face++)
        {
            reply.WriteInt(Kept.Past.Sum(round => round.Dice.Count(die => die == face)));
        }
    }
}

using System.Globalization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>What each player has played, for the history of every game and of his profile.</summary>
public sealed class History
{
    private const int MaxPlays = 500, DefaultPageLength = 20;
    private const string DayFormat = "dd-MM-yyyy", AllGames = "all";

    /// <summary>What moves Gold outside of games.</summary>
    public static readonly (string Code, string Title) Transfer = ("transfer", "Chuyển Gold"), Recharge = ("recharge", "Nạp Gold"),
        Gift = ("gift", "Quà tặng"), Reward = ("reward", "Đổi thưởng");

    /// <param name="Number">Counts the plays of all players.</param>
    /// <param name="Balance">His Gold after it.</param>
    internal sealed record Play(long Number, DateTimeOffset Time, string Code, string Title, long Bet, long Change, long Balance);

    /// <summary>Newest last.</summary>
    private sealed class Plays
    {
        public List<Play> All { get; init; } = [];
    }

    /// <summary>What has been won in each game on each of the last days: longer than single plays are kept.</summary>
    private sealed class Wins : Dictionary<string, long>
    {
        private const int KeptDays = 31;

        public static string MakeKey(string code, int day) => $"{day} {code}";

        public void Add(string code, int day, long gold)
        {
            foreach (string old in Keys.Where(key => !int.TryParse(key.Split(' ')[0], out int of) || of <= day - KeptDays).ToArray())
            {
                Remove(old);
            }

            this[MakeKey(code, day)] = this.GetValueOrDefault(MakeKey(code, day)) + gold;
        }
    }

    private sealed class Count
    {
        public long Last { get; set; } = 1_482_000;
    }

    private readonly PracticeServer server;
    private readonly HashSet<long> hiddenPlays = [];

    internal History(PracticeServer server)
    {
        this.server = server;
        server.OnPlayerCommand("MATCH.HISTORY", ListPlays);
    }

    /// <summary>The latest plays of a player, newest last.</summary>
    internal IReadOnlyList<Play> GetPlays(Account player) => server.Accounts.GetData<Plays>(player).All;

    /// <summary>What a player has won in a game today and on the days before, without what he has lost.</summary>
    internal long GetWinnings(Account player, string code, int days) =>
        Enumerable.Range(0, days).Sum(day => server.Accounts.GetData<Wins>(player).GetValueOrDefault(Wins.MakeKey(code, server.Today.DayNumber - day)))
        - GetPlays(player).Where(play => play.Code == code && hiddenPlays.Contains(play.Number)).Sum(static play => Math.Max(0, play.Change));

    /// <summary>Adds a finished play.</summary>
    /// <param name="title">The game as players know it.</param>
    /// <param name="change">What it brought him in all: a lost stake of 100 is -100.</param>
    /// <returns>Its number.</returns>
    public long AddPlay(Account player, string code, string title, long bet, long change)
    {
        List<Play> plays = server.Accounts.GetData<Plays>(player).All;
        Play play = new(++server.Accounts.GetData<Count>().Last, server.Options.Time.GetLocalNow(), code, title, bet, change, player.Gold);
        if (plays.Count >= MaxPlays)
        {
            string most = plays.CountBy(static play => play.Code).MaxBy(static game => game.Value).Key;
            plays.RemoveAt(plays.FindIndex(play => play.Code == most)); // a night with one slot leaves what he has played besides
        }

        plays.Add(play);
        server.Accounts.RequireSave();
        server.UndoOnFailure(() => plays.Remove(play));
        if (change > 0)
        {
            (Wins wins, int day) = (server.Accounts.GetData<Wins>(player), server.Today.DayNumber);
            wins.Add(code, day, change);
            server.UndoOnFailure(() => wins.Add(code, day, -change));
        }

        return play.Number;
    }

    /// <summary>Says nothing of a play for so many seconds: the player may still hold its result under the bowl.</summary>
    /// <param name="number">As <see cref="AddPlay"/> gave it.</param>
    public void HidePlay(long number, double seconds)
    {
        hiddenPlays.Add(number);
        server.Clock.After(seconds, () => hiddenPlays.Remove(number));
    }

    // The numbers are plain digits: some windows count with them, and all write them in their own way.
    private void ListPlays(Session session, IncomingMessage request)
    {
        string game = request.ReadString();
        int page = Math.Max(1, request.ReadByte() & 0xFF), length = server.Options.PageLength ?? DefaultPageLength;
        DateTime? from = ReadDay(request), to = ReadDay(request);
        HashSet<string> asked = [game, .. server.Games.Where(other => other.AwardingSlotCode == game).Select(static other => other.Code)];
        List<Play> plays = server.Accounts.GetData<Plays>(session.Account!).All;
        Play[] found =
        [
            .. plays.Where(play => (game is "" or AllGames || asked.Contains(play.Code)) && !hiddenPlays.Contains(play.Number))
                .Where(play => !(play.Time.Date < from) && !(play.Time.Date > to))
                .Reverse().Skip((page - 1) * length).Take(length),
        ];
        (string Code, string Title)[] games =
        [
            (AllGames, "Tất cả"),
            // Clients offer these themselves, and take a longer list only.
            .. server.Games.Where(static game => game.HistoryPosition > 0).OrderBy(static game => game.HistoryPosition).Select(static game => (game.Code, game.Title))
                .Concat(plays.Select(static play => (play.Code, play.Title))).DistinctBy(static game => game.Item1),
        ];
        session.Reply("MATCH.HISTORY", reply => reply
            .WriteList(found, static (row, play) => row
                .WriteLong(play.Number).WriteString(play.Time.ToString("dd-MM HH:mm", CultureInfo.InvariantCulture)).WriteString(play.Title)
                .WriteString($"{play.Bet}").WriteString($"{play.Change}").WriteString($"{play.Balance}"))
            .WriteString(string.Join(',', games.Select(static game => game.Title)))
            .WriteString(string.Join(',', games.Select(static game => game.Code))));
    }

    // Game windows send none.
    private static DateTime? ReadDay(IncomingMessage request) =>
        DateTime.TryParseExact(request.ReadString(), DayFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out DateTime day) ? day : null;
}

using System.Globalization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>The finished rounds, spins, matches and payments of each player, for the histories in the games and in the profile.</summary>
public sealed class History
{
    private const int MaxEntries = 500, DefaultPageLength = 20;
    private const string DayFormat = "dd-MM-yyyy", AllGames = "all";

    /// <summary>The kinds of payments outside of games. The history lists each kind like a game.</summary>
    public static readonly (string Code, string Title) Transfer = ("transfer", "Chuyển Gold"), Recharge = ("recharge", "Nạp Gold"),
        Gift = ("gift", "Quà tặng"), Reward = ("reward", "Đổi thưởng");

    /// <param name="Number">The number of the entry. All players' entries are numbered together.</param>
    /// <param name="Balance">The player's balance afterwards.</param>
    internal sealed record Play(long Number, DateTimeOffset Time, string Code, string Title, long Bet, long Change, long Balance);

    /// <summary>A player's entries, newest last.</summary>
    private sealed class Plays
    {
        public List<Play> All { get; init; } = [];
    }

    /// <summary>
    /// The Gold that a player has won, by game and day. It is stored separately, because the history contains only the latest entries.
    /// </summary>
    private sealed class Wins : Dictionary<string, long>
    {
        private const int StoredDays = 31;

        public static string MakeKey(string code, int day) => $"{day} {code}";

        public void Add(string code, int day, long gold)
        {
            string[] oldKeys = [.. Keys.Where(key => !int.TryParse(key.Split(' ')[0], out int keyDay) || keyDay <= day - StoredDays)];
            foreach (string oldKey in oldKeys)
            {
                Remove(oldKey);
            }

            this[MakeKey(code, day)] = this.GetValueOrDefault(MakeKey(code, day)) + gold;
        }
    }

    private sealed class Count
    {
        public long Last { get; set; } = 1_482_000;
    }

    private readonly PracticeServer server;
    private readonly HashSet<long> hiddenEntryNumbers = [];

    internal History(PracticeServer server)
    {
        this.server = server;
        server.OnPlayerCommand("MATCH.HISTORY", SendEntries);
    }

    /// <summary>Returns the latest entries of a player's history, newest last.</summary>
    internal IReadOnlyList<Play> GetEntries(Account player) => server.Accounts.GetData<Plays>(player).All;

    /// <summary>
    /// Returns how much a player has won in a game in the last days, including today. Losses are not subtracted, and hidden entries do not
    /// count.
    /// </summary>
    internal long GetWinnings(Account player, string gameCode, int days)
    {
        Wins wins = server.Accounts.GetData<Wins>(player);
        long winnings = Enumerable.Range(0, days)
            .Sum(day => wins.GetValueOrDefault(Wins.MakeKey(gameCode, server.Today.DayNumber - day)));
        long hiddenWinnings = GetEntries(player)
            .Where(play => play.Code == gameCode && hiddenEntryNumbers.Contains(play.Number))
            .Sum(static play => Math.Max(0, play.Change));
        return winnings - hiddenWinnings;
    }

    /// <summary>Adds a finished round, spin or match, or a payment, to a player's history.</summary>
    /// <param name="title">The name of the game that players see.</param>
    /// <param name="balanceChange">The change of the player's balance. A lost bet of 100 is -100.</param>
    /// <returns>The number of the new entry.</returns>
    public long AddEntry(Account player, string code, string title, long bet, long balanceChange)
    {
        List<Play> plays = server.Accounts.GetData<Plays>(player).All;
        long number = ++server.Accounts.GetPortalData<Count>().Last;
        Play play = new(number, server.Options.Time.GetLocalNow(), code, title, bet, balanceChange, player.Gold);
        if (plays.Count >= MaxEntries)
        {
            // The game with the most entries loses one, so that hundreds of spins on one slot do not displace the other games.
            string mostPlayedGame = plays.CountBy(static play => play.Code).MaxBy(static game => game.Value).Key;
            plays.RemoveAt(plays.FindIndex(play => play.Code == mostPlayedGame));
        }

        plays.Add(play);
        server.Accounts.RequireSave();
        server.UndoOnFailure(() => plays.Remove(play));
        if (balanceChange > 0)
        {
            Wins wins = server.Accounts.GetData<Wins>(player);
            int day = server.Today.DayNumber;
            wins.Add(code, day, balanceChange);
            server.UndoOnFailure(() => wins.Add(code, day, -balanceChange));
        }

        return play.Number;
    }

    /// <summary>Hides an entry for some seconds, so that the history does not reveal a result before the game has shown it.</summary>
    /// <param name="number">The number that <see cref="AddEntry"/> returned.</param>
    public void HideEntry(long number, double seconds)
    {
        hiddenEntryNumbers.Add(number);
        server.Clock.After(seconds, () => hiddenEntryNumbers.Remove(number));
    }

    // Amounts are sent as plain digits, because clients format them and calculate with them.
    private void SendEntries(Session session, IncomingMessage request)
    {
        string game = request.ReadString();
        int page = Math.Max(1, request.ReadByte() & 0xFF);
        int pageLength = server.Options.PageLength ?? DefaultPageLength;
        DateTime? firstDay = ReadDay(request);
        DateTime? lastDay = ReadDay(request);
        HashSet<string> gameCodes =
        [
            game,
            .. server.WindowGames.Where(other => other.AwardingSlotCode == game).Select(static other => other.Code),
        ];
        List<Play> plays = server.Accounts.GetData<Plays>(session.Account!).All;
        Play[] shownPlays =
        [
            .. plays.Where(play => (game is "" or AllGames || gameCodes.Contains(play.Code)) && !hiddenEntryNumbers.Contains(play.Number))
                .Where(play => !(play.Time.Date < firstDay) && !(play.Time.Date > lastDay))
                .Reverse().Skip((page - 1) * pageLength).Take(pageLength),
        ];
        (string Code, string Title)[] games =
        [
            (AllGames, "Tất cả"),
            // Clients have a built-in menu of these games, and replace it only if the received list is longer. So the list must contain
            // them, too.
            .. server.WindowGames
                .Where(static game => game.HistoryPosition > 0)
                .OrderBy(static game => game.HistoryPosition)
                .Select(static game => (game.Code, game.Title))
                .Concat(plays.Select(static play => (play.Code, play.Title)))
                .DistinctBy(static game => game.Item1),
        ];
        session.Reply("MATCH.HISTORY", reply => reply
            .WriteList(shownPlays, static (row, play) => row
                .WriteLong(play.Number).WriteString(play.Time.ToString("dd-MM HH:mm", CultureInfo.InvariantCulture)).WriteString(play.Title)
                .WriteString($"{play.Bet}").WriteString($"{play.Change}").WriteString($"{play.Balance}"))
            .WriteString(string.Join(',', games.Select(static game => game.Title)))
            .WriteString(string.Join(',', games.Select(static game => game.Code))));
    }

    // Returns null if the request contains no date, as in requests from game windows.
    private static DateTime? ReadDay(IncomingMessage request)
    {
        string text = request.ReadString();
        bool isDay = DateTime.TryParseExact(text, DayFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out DateTime day);
        return isDay ? day : null;
    }
}

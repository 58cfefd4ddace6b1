using System.Globalization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>The finished rounds, spins, matches and payments of each player, for the histories in the games and in the profile.</summary>
public sealed class History
{
    private const int MaxEntries = 2_000, MinEntriesPerGame = 50, DefaultPageLength = 20;
    private const string DayFormat = "dd-MM-yyyy", AllGames = "all";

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

        private static string MakeKey(string code, int day) => $"{day} {code}";

        /// <summary>Returns the total of some days, the last of which is given by its number.</summary>
        public long GetTotal(string code, int lastDay, int dayCount) =>
            Enumerable.Range(0, dayCount).Sum(daysBefore => this.GetValueOrDefault(MakeKey(code, lastDay - daysBefore)));

        public void Add(string code, int day, long gold)
        {
            string[] oldKeys = [.. Keys.Where(key => !int.TryParse(key.Split(' ')[0], out int keyDay) || keyDay <= day - StoredDays)];
            foreach (string oldKey in oldKeys)
            {
                Remove(oldKey);
            }

            string key = MakeKey(code, day);
            this[key] = this.GetValueOrDefault(key) + gold;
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
        long hiddenWinnings = GetEntries(player)
            .Where(play => play.Code == gameCode && hiddenEntryNumbers.Contains(play.Number))
            .Sum(static play => Math.Max(0, play.Change));
        return server.Accounts.GetData<Wins>(player).GetTotal(gameCode, server.Today.DayNumber, days) - hiddenWinnings;
    }

    // ---- new entries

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
            RemoveOldEntry(plays);
        }

        plays.Add(play);
        server.Accounts.RequireSave();
        server.Steps.UndoOnFailure(() => plays.Remove(play));

        // The entry is logged after the current step, because a step that fails removes it again.
        server.Steps.SendAfterCurrentStep(() =>
        {
            if (plays.Contains(play))
            {
                string amounts = $"amount {bet:N0}, result {balanceChange:+#,0;-#,0;0}, balance {play.Balance:N0}";
                server.Log.Info($"{player.Name}, {title} #{number}: {amounts}.");
            }
        });
        if (balanceChange > 0)
        {
            Wins wins = server.Accounts.GetData<Wins>(player);
            int day = server.Today.DayNumber;
            wins.Add(code, day, balanceChange);
            server.Steps.UndoOnFailure(() => wins.Add(code, day, -balanceChange));
        }

        return number;
    }

    // Hundreds of spins on one slot must not displace the entries of the other games.
    private static void RemoveOldEntry(List<Play> plays)
    {
        Dictionary<string, int> countsByGame = plays.CountBy(static play => play.Code).ToDictionary();
        plays.RemoveAt(Math.Max(0, plays.FindIndex(play => countsByGame[play.Code] > MinEntriesPerGame)));
    }

    /// <summary>Hides an entry for some seconds, so that the history does not reveal a result before the game has shown it.</summary>
    /// <param name="number">The number that <see cref="AddEntry"/> returned.</param>
    public void HideEntry(long number, double seconds)
    {
        hiddenEntryNumbers.Add(number);
        server.Clock.After(seconds, () => hiddenEntryNumbers.Remove(number));
    }

    // ---- requests

    // Amounts are sent as plain digits, because clients format them and calculate with them.
    private void SendEntries(Session session, IncomingMessage request)
    {
        string game = request.ReadString();
        int page = Math.Max(1, request.ReadByte() & 0xFF);
        DateTime firstDay = ReadDay(request) ?? DateTime.MinValue;
        DateTime lastDay = ReadDay(request) ?? DateTime.MaxValue;
        int pageLength = server.Options.PageLength ?? DefaultPageLength;
        IReadOnlyList<Play> plays = GetEntries(session.Player);
        IEnumerable<Play> requestedPlays = plays.Where(play => IsOfGame(play, game)
            && play.Time.Date >= firstDay
            && play.Time.Date <= lastDay
            && !hiddenEntryNumbers.Contains(play.Number));
        Play[] shownPlays = [.. requestedPlays.Reverse().Skip((page - 1) * pageLength).Take(pageLength)];
        (string Code, string Title)[] games = GetGameMenu(plays);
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

    /// <summary>Whether an entry belongs to a game. The history of a slot includes the bonus game that the slot awards.</summary>
    private bool IsOfGame(Play play, string game) => game is "" or AllGames
        || play.Code == game
        || server.WindowGames.Any(other => other.Code == play.Code && other.AwardingSlotCode == game);

    /// <summary>
    /// Returns the games by which the player can filter the history. Clients have a built-in menu of a few games, and replace it only if the
    /// received list is longer. So the list always contains these games, too.
    /// </summary>
    private (string Code, string Title)[] GetGameMenu(IEnumerable<Play> plays) =>
    [
        (AllGames, "Tất cả"),
        .. server.WindowGames
            .Where(static game => game.HistoryPosition != null)
            .OrderBy(static game => game.HistoryPosition)
            .Select(static game => (game.Code, game.Title))
            .Concat(plays.Select(static play => (play.Code, play.Title)))
            .DistinctBy(static game => game.Code),
    ];
}

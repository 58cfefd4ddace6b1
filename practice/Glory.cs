using System.Globalization;

namespace Korval.Practice;

/// <summary>The board of each game that names those who won much there lately.</summary>
public sealed class Glory
{
    private const int MostKept = 40, Invented = 14;

    private sealed record Win(DateTimeOffset Time, string Name, long Bet, long Gold, bool IsJackpot);

    private sealed class Boards
    {
        /// <summary>By the key of the game, newest first.</summary>
        public Dictionary<string, List<Win>> Games { get; init; } = [];
    }

    private readonly PracticeServer server;
    private readonly Random random;

    internal Glory(PracticeServer server)
    {
        this.server = server;
        random = server.Options.Seed is { } seed ? new(seed) : new(); // its own, so that no board changes the cards
    }

    public void Add(string game, string name, long bet, long gold, bool isJackpot)
    {
        List<Win> wins = Of(game);
        Win win = new(server.Options.Time.GetLocalNow(), name, bet, gold, isJackpot);
        wins.Insert(0, win);
        server.OnFailure(() => wins.Remove(win));
        if (wins.Count > MostKept)
        {
            wins.RemoveAt(MostKept);
        }
    }

    private List<Win> Of(string game)
    {
        Dictionary<string, List<Win>> games = server.Accounts.Keep<Boards>().Games;
        if (!games.TryGetValue(game, out List<Win>? wins))
        {
            games[game] = wins = [.. Invent()];
        }

        return wins;
    }

    // The portal is older than this evening.
    private IEnumerable<Win> Invent()
    {
        DateTimeOffset time = server.Options.Time.GetLocalNow();
        for (int i = 0; i < Invented; i++)
        {
            time -= TimeSpan.FromMinutes(20 + 300 * random.NextDouble());
            bool isJackpot = i % 3 == 1;
            int bet = (int)Math.Pow(10, random.Next(2, 5));
            yield return new(time, Champions.Someone(random), bet, bet * random.Next(60, 400) * (isJackpot ? 12L : 1), isJackpot);
        }
    }

    /// <summary>Answers a command with the board of a game, as all windows read it.</summary>
    public void Reply(Session player, string command, string game) => player.Reply(command, reply => reply.WriteList(Of(game), static (row, win) =>
        row.WriteString(string.Create(CultureInfo.InvariantCulture,
            $"{win.Time:dd-MM HH:mm}|{win.Name}|{win.Bet}|{win.Gold}|{(win.IsJackpot ? "true" : "false")}|{(win.IsJackpot ? "false" : "true")}"))));
}

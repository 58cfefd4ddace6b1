using System.Globalization;

namespace Korval.Practice;

/// <summary>The recent big wins of each game, which clients show as a list of winners.</summary>
public sealed class Glory
{
    private const int MaxWins = 40, SimulatedWinCount = 14;

    private sealed record Win(DateTimeOffset Time, string Name, long Bet, long Gold, bool IsJackpot);

    private sealed class Boards
    {
        /// <summary>The wins by game code, newest first.</summary>
        public Dictionary<string, List<Win>> Games { get; init; } = [];
    }

    private readonly PracticeServer server;
    private readonly Random random;

    internal Glory(PracticeServer server)
    {
        this.server = server;
        random = server.Options.MakeRandom();
    }

    public void AddWin(string game, string name, long bet, long gold, bool isJackpot)
    {
        List<Win> wins = GetWins(game);
        Win win = new(server.Options.Time.GetLocalNow(), name, bet, gold, isJackpot);
        wins.AddFirst(win, MaxWins);
        server.Steps.UndoOnFailure(() => wins.Remove(win));
    }

    private List<Win> GetWins(string game)
    {
        Dictionary<string, List<Win>> games = server.Accounts.GetPortalData<Boards>().Games;
        if (!games.TryGetValue(game, out List<Win>? wins))
        {
            games[game] = wins = [.. SimulateWins(server.WindowGames.First(info => info.Code == game))];
        }

        return wins;
    }

    // Creates the first entries of a game's list: made-up wins of bots, as if the portal had been running for days.
    private IEnumerable<Win> SimulateWins(WindowGameInfo game)
    {
        DateTimeOffset time = server.Options.Time.GetLocalNow();
        for (int i = 0; i < SimulatedWinCount && game.PrizeMultipliers.Count > 0; i++)
        {
            time -= TimeSpan.FromMinutes(20 + 300 * random.NextDouble());
            bool isJackpot = i % 3 == 1 && game.InitialJackpotInBets > 0;
            (int bet, long gold) = game.SimulateWin(random);
            string name = BotAccounts.PickRandom(random).Name;
            long winAmount = isJackpot ? Jackpots.SimulateAmount(game, bet, random) : gold;
            yield return new(time, name, bet, winAmount, isJackpot);
        }
    }

    /// <summary>Replies to a command with a game's list of winners. All games use the same format.</summary>
    public void SendWins(Session session, string command, string game) =>
        session.Reply(command, reply => reply.WriteList(GetWins(game), static (row, win) =>
        {
            string flags = win.IsJackpot ? "true|false" : "false|true"; // the second flag marks a big win
            row.WriteString(string.Create(CultureInfo.InvariantCulture, $"{win.Time:dd-MM HH:mm}|{win.Name}|{win.Bet}|{win.Gold}|{flags}"));
        }));
}

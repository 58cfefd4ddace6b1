using System.Globalization;

namespace Korval.Practice;

/// <summary>The board of each game that names those who won much there lately.</summary>
public sealed class Glory
{
    private const int MostKept = 40, Imagined = 14;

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
        random = server.Options.MakeRandom();
    }

    public void Add(string game, string name, long bet, long gold, bool isJackpot)
    {
        List<Win> wins = Of(game);
        Win win = new(server.Options.Time.GetLocalNow(), name, bet, gold, isJackpot);
        wins.AddFirst(win, MostKept);
        server.OnFailure(() => wins.Remove(win));
    }

    private List<Win> Of(string game)
    {
        Dictionary<string, List<Win>> games = server.Accounts.Keep<Boards>().Games;
        if (!games.TryGetValue(game, out List<Win>? wins))
        {
            games[game] = wins = [.. Imagine(server.Games.First(one => one.Code == game))];
        }

        return wins;
    }

    // The portal is older than this evening.
    private IEnumerable<Win> Imagine(HouseGame game)
    {
        DateTimeOffset time = server.Options.Time.GetLocalNow();
        for (int i = 0; i < Imagined && game.Prizes.Count > 0; i++)
        {
            time -= TimeSpan.FromMinutes(20 + 300 * random.NextDouble());
            bool isJackpot = i % 3 == 1 && game.JackpotTimes > 0;
            (int bet, long gold) = game.ImagineWin(random);
            yield return new(time, Regulars.Someone(random).Name, bet, isJackpot ? Jackpots.Imagine(game, bet, random) : gold, isJackpot);
        }
    }

    /// <summary>Answers a command with the board of a game, as all windows read it.</summary>
    public void Reply(Session player, string command, string game) => player.Reply(command, reply => reply.WriteList(Of(game), static (row, win) =>
        row.WriteString(string.Create(CultureInfo.InvariantCulture,
            $"{win.Time:dd-MM HH:mm}|{win.Name}|{win.Bet}|{win.Gold}|{(win.IsJackpot ? "true" : "false")}|{(win.IsJackpot ? "false" : "true")}"))));
}

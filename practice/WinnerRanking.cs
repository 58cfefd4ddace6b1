namespace Korval.Practice;

/// <summary>
/// The ranking of the players who have won most in a game today, in the last week or in the last month. It includes bots with simulated
/// wins.
/// </summary>
internal static class WinnerRanking
{
    private const int MaxRows = 30, SimulatedWinsPerDayLimit = 12;
    private static readonly int[] periodDays = [1, 7, 30];

    public static void RegisterCommands(PracticeServer server) => server.OnPlayerCommand("UTIL.TOP_GAME_PLAYER", (session, request) =>
    {
        string rankingKey = request.ReadString();
        int periodIndex = request.ReadByte();
        WindowGameInfo? game = server.WindowGames.FirstOrDefault(game => game.RankingKey == rankingKey);
        if (game == null || periodIndex < 0 || periodIndex >= periodDays.Length)
        {
            throw new RefusedException("Không có bảng xếp hạng này.");
        }

        DateTime now = server.Options.Time.GetLocalNow().DateTime;
        int days = periodDays[periodIndex];
        (Account Player, long Gold)[] winners =
        [
            .. BotAccounts.LobbyBots.Select(bot => (bot, SimulateWinnings(bot, game, now, days)))
                .Concat(server.Accounts.All.Select(player => (player, server.History.GetWinnings(player, game.Code, days))))
                .Where(static entry => entry.Item2 > 0).OrderByDescending(static entry => entry.Item2).Take(MaxRows),
        ];
        session.Reply("UTIL.TOP_GAME_PLAYER", reply => reply
            .WriteList(winners, static (row, entry) => row
                .WriteLong(entry.Player.Id).WriteString(entry.Player.Name).WriteString("").WriteLong(entry.Gold)));
    });

    // The random numbers depend only on the bot, the game and the day. So each request returns the same wins, plus those since the
    // last request.
    private static long SimulateWinnings(Account bot, WindowGameInfo game, DateTime now, int days)
    {
        long totalGold = 0;
        for (int day = 0; day < days && game.PrizeMultipliers.Count > 0; day++)
        {
            int dayNumber = DateOnly.FromDateTime(now).DayNumber - day;
            int gameNumber = game.Code.Sum(static character => character);
            long seed = bot.Id * 7_919 + dayNumber * 104_729L + gameNumber * 31;
            Random dayRandom = new(unchecked((int)(seed * 2_654_435_761)));
            for (int remainingWins = dayRandom.Next(SimulatedWinsPerDayLimit); remainingWins > 0; remainingWins--)
            {
                long gold = game.SimulateWin(dayRandom).Gold;
                totalGold += dayRandom.NextDouble() < now.TimeOfDay.TotalDays || day > 0 ? gold : 0;
            }
        }

        return totalGold;
    }
}

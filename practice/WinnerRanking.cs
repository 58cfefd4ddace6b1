namespace Korval.Practice;

/// <summary>
/// Who has won most in each game today, in a week and in a month: the players, and the regulars with such wins as the game
/// can bring.
/// </summary>
internal static class WinnerRanking
{
    private const int MaxRows = 30, WinsPerDayBound = 12;
    private static readonly int[] periodDays = [1, 7, 30];

    public static void Add(PracticeServer server) => server.OnPlayerCommand("UTIL.TOP_GAME_PLAYER", (session, request) =>
    {
        (string ranking, int type) = (request.ReadString(), request.ReadByte());
        HouseGame? game = server.Games.FirstOrDefault(game => game.RankingKey == ranking && ranking.Length > 0);
        if (game == null || type < 0 || type >= periodDays.Length)
        {
            throw new RefusedException("Không có bảng xếp hạng này.");
        }

        DateTime now = server.Options.Time.GetLocalNow().DateTime;
        (Account Player, long Gold)[] best =
        [
            .. BotAccounts.All.Select(regular => (regular, SimulateWinnings(regular, game, now, periodDays[type])))
                .Concat(server.Accounts.All.Select(player => (player, server.History.GetWinnings(player, game.Code, periodDays[type]))))
                .Where(static entry => entry.Item2 > 0).OrderByDescending(static entry => entry.Item2).Take(MaxRows),
        ];
        session.Reply("UTIL.TOP_GAME_PLAYER", reply => reply
            .WriteList(best, static (row, entry) => row.WriteLong(entry.Player.Id).WriteString(entry.Player.Name).WriteString("").WriteLong(entry.Gold)));
    });

    // Each day has its wins, each at its time: whoever asks again finds them all, and later ones too.
    private static long SimulateWinnings(Account bot, HouseGame game, DateTime now, int days)
    {
        long won = 0;
        for (int day = 0; day < days && game.PrizeMultipliers.Count > 0; day++)
        {
            int number = DateOnly.FromDateTime(now).DayNumber - day;
            Random luck = new(unchecked((int)((bot.Id * 7_919 + number * 104_729L + game.Code.Sum(static letter => letter) * 31) * 2_654_435_761)));
            for (int left = luck.Next(WinsPerDayBound); left > 0; left--)
            {
                long gold = game.SimulateWin(luck).Gold;
                won += luck.NextDouble() < now.TimeOfDay.TotalDays || day > 0 ? gold : 0;
            }
        }

        return won;
    }
}

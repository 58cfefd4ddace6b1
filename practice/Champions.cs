namespace Korval.Practice;

/// <summary>
/// Who has won most in each game today, in a week and in a month: the players, and the regulars with such wins as the game
/// can bring.
/// </summary>
internal static class Champions
{
    private const int Shown = 30, WinsADay = 12;
    private static readonly int[] days = [1, 7, 30];

    public static void Add(PracticeServer server) => server.OnPlayer("UTIL.TOP_GAME_PLAYER", (session, request) =>
    {
        (string ranking, int type) = (request.ReadString(), request.ReadByte());
        HouseGame? game = server.Games.FirstOrDefault(game => game.Ranking == ranking && ranking.Length > 0);
        if (game == null || type < 0 || type >= days.Length)
        {
            throw new RefusedException("Không có bảng xếp hạng này.");
        }

        DateTime now = server.Options.Time.GetLocalNow().DateTime;
        (Account Player, long Gold)[] best =
        [
            .. Regulars.All.Select(regular => (regular, WonBy(regular, game, now, days[type])))
                .Concat(server.Accounts.All.Select(player => (player, server.History.WonBy(player, game.Code, days[type]))))
                .Where(static entry => entry.Item2 > 0).OrderByDescending(static entry => entry.Item2).Take(Shown),
        ];
        session.Reply("UTIL.TOP_GAME_PLAYER", reply => reply
            .WriteList(best, static (row, entry) => row.WriteLong(entry.Player.Id).WriteString(entry.Player.Name).WriteString("").WriteLong(entry.Gold)));
    });

    // Each day has its wins, each at its time: whoever asks again finds them all, and later ones too.
    private static long WonBy(Account regular, HouseGame game, DateTime now, int days)
    {
        long won = 0;
        for (int day = 0; day < days && game.Prizes.Count > 0; day++)
        {
            int number = DateOnly.FromDateTime(now).DayNumber - day;
            Random luck = new(unchecked((int)((regular.Id * 7_919 + number * 104_729L + game.Code.Sum(static letter => letter) * 31) * 2_654_435_761)));
            for (int left = luck.Next(WinsADay); left > 0; left--)
            {
                long gold = game.ImagineWin(luck).Gold;
                won += luck.NextDouble() < now.TimeOfDay.TotalDays || day > 0 ? gold : 0;
            }
        }

        return won;
    }
}

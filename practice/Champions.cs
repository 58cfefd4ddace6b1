namespace Korval.Practice;

/// <summary>The portal's best players, and how they stand in each game.</summary>
internal static class Champions
{
    // The numbers carry their pictures.
    private static readonly (string Name, int Id)[] players =
    [
        ("Hải Âu", 30_004), ("Hạ Vy", 30_033), ("Gió Mùa", 30_066), ("Trống Choai", 30_099), ("Sóc Nâu", 30_120), ("Bánh Bao", 30_161),
        ("Cáo Lửa", 30_204), ("Sáo Trúc", 30_227), ("Cú Đêm", 30_265), ("Gấu Trúc", 30_293), ("Đồ Nghệ", 30_316), ("Cóc Tía", 30_356),
        ("Nữ Tướng", 30_379), ("Voi Con", 30_419), ("Vẹt Xanh", 30_448), ("Nón Lá", 30_464), ("Rắn Lục", 30_485), ("Bà Ngoại", 30_525),
        ("Trống Hội", 30_561), ("Dê Núi", 30_577), ("Ông Đồ", 30_620), ("Thỏ Ngọc", 30_657), ("Lân Sư", 30_682), ("Đầu Bếp", 30_708),
        ("Cô Thắm", 30_733), ("Trâu Vàng", 30_751), ("Hổ Con", 30_782), ("Cậu Tí", 30_822), ("Cún Vàng", 30_850), ("Ễnh Ương", 30_896),
        ("Mèo Mun", 30_903),
    ];

    public static string Someone(Random random) => players[random.Next(players.Length)].Name;

    public static void Add(PracticeServer server) => server.OnPlayer("UTIL.TOP_GAME_PLAYER", (session, request) =>
    {
        (string game, int type) = (request.ReadString(), request.ReadByte());
        if (game.Length == 0 || !server.Games.Any(one => one.Ranking == game) || type is < 0 or > 2)
        {
            throw new RefusedException("Không có bảng xếp hạng này.");
        }

        // Every day, week and month has its own order, and keeps it while it lasts.
        int period = server.Options.Time.GetUtcNow().DayOfYear / (type switch { 0 => 1, 1 => 7, _ => 31 });
        Random luck = new(HashCode(game, type, period));
        (string Name, int Id)[] ranking = [.. players];
        luck.Shuffle(ranking);
        long score = (type switch { 0 => 4_000_000, 1 => 24_000_000, _ => 90_000_000 }) + luck.Next(6_000) * 1_000L;
        session.Reply("UTIL.TOP_GAME_PLAYER", reply => reply.WriteList(ranking, (row, player) =>
        {
            row.WriteLong(player.Id).WriteString(player.Name).WriteString("").WriteLong(score);
            score = (long)(score * (0.8 + 0.19 * luck.NextDouble())) / 5_000 * 5_000;
        }));
    });

    private static int HashCode(string game, int type, int period) => (game.Sum(static letter => letter) * 3 + type) * 1_000 + period;
}

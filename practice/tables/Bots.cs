namespace Korval.Practice;

/// <summary>The players of the house: they take free seats, play with a purse of their own and go again.</summary>
public sealed class Bots(PracticeServer server)
{
    private const int FirstId = 1_001;

    private static readonly string[] names =
    [
        "TuanKiet", "HaVy", "BaoBinh", "HaiAu", "TrongChoai", "MaiLan", "QuocBao", "ThuyTien", "MinhKhoi", "NgocHan", "AnhThu", "DucHuy",
        "KimNgan", "GiaBao", "HoangYen", "LamPhong", "MyLinh", "NhatNam", "PhuongMai", "QuangVinh", "SonCa", "TamDan", "ThanhTruc", "TrucLy",
        "TuongVi", "VanAnh", "VietHung", "XuanMai", "YenNhi", "BachDuong", "ChuonChuon", "HoaMi", "GioBien", "HoaSua", "KeoDua", "LaBang",
        "MatNai", "NangMai", "OcTieu", "RongCon", "SaoMai", "SuongSom", "TreLang", "TraDa", "VeSau", "BanhMi", "CaPhe", "MuaRao",
    ];

    private readonly List<Account> all = [];
    private readonly List<Account> idle = [];

    public Account? Find(long id) => id >= FirstId && id < FirstId + all.Count ? all[(int)(id - FirstId)] : null;

    /// <summary>Somebody who is free, with a purse that fits the bet.</summary>
    public Account Hire(int bet)
    {
        if (idle.Count == 0)
        {
            for (int i = 0; i < names.Length; i++)
            {
                string number = all.Count < names.Length ? "" : $"{all.Count / names.Length + 1}";
                Account made = new() { Id = FirstId + all.Count, Name = names[i] + number, Avatar = server.Random.Next(30) };
                all.Add(made);
                idle.Add(made);
            }
        }

        Account bot = idle[server.Random.Next(idle.Count)];
        idle.Remove(bot);

        // Uneven, as the purse of somebody who has played before.
        bot.Gold = (long)(bet * (12 + 140 * Math.Pow(server.Random.NextDouble(), 2))) / 10 * 10;
        bot.Man = server.Random.Next(200) * 100;
        return bot;
    }

    public void Dismiss(Account bot) => idle.Add(bot);
}

namespace Korval.Practice;

/// <summary>The players of the house: they take free seats, play with a purse of their own and go again.</summary>
public sealed class Bots(PracticeServer server)
{
    private const int FirstId = 1_001;

    private static readonly string[] names =
    [
        "havy", "haiau", "giomua", "trongchoai", "banhbao", "tuankiet", "baobinh", "socnau", "tramhuong", "anhtho",
        "cafesua", "nangmai", "thuyenco", "phohanoi", "meoluoi", "dauphong", "suongdem", "hoangyen", "trauvang", "bupsen",
        "chuonchuon", "lamtim", "bienxanh", "comtam", "ongbaba", "traxanh", "kimngan", "vuaphom", "saobang", "dieugiay",
    ];

    private readonly List<Account> all = [];
    private readonly List<Account> idle = [];

    /// <summary>Those who are free. Who is called like one of the people stays at home.</summary>
    public IEnumerable<Account> Idle => idle.Where(bot => server.Accounts.Find(bot.Name) == null);

    public Account? Find(long id) => id >= FirstId && id < FirstId + all.Count ? all[(int)(id - FirstId)] : null;

    /// <summary>Somebody who is free, with a purse that fits the bet.</summary>
    public Account Hire(int bet)
    {
        Account[] free = [.. Idle];
        if (free.Length == 0)
        {
            Introduce();
            return Hire(bet);
        }

        Account bot = free[server.Random.Next(free.Length)];
        idle.Remove(bot);

        // Uneven, as the purse of somebody who has played before.
        bot.Gold = (long)(bet * (12 + 140 * Math.Pow(server.Random.NextDouble(), 2))) / 10 * 10;
        bot.Man = server.Random.Next(200) * 100;
        return bot;
    }

    private void Introduce()
    {
        string number = all.Count < names.Length ? "" : $"{all.Count / names.Length + 1}";
        for (int i = 0; i < names.Length; i++)
        {
            Account bot = new() { Id = FirstId + all.Count, Name = names[i] + number, Avatar = i };
            all.Add(bot);
            idle.Add(bot);
        }
    }

    public void Dismiss(Account bot) => idle.Add(bot);
}

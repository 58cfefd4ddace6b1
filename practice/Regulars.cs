namespace Korval.Practice;

/// <summary>Players of the house, so that nobody is alone. They are always there and keep no file.</summary>
public static class Regulars
{
    private static readonly string[] names =
    [
        "havy", "haiau", "giomua", "trongchoai", "banhbao", "tuankiet", "baobinh", "socnau", "tramhuong", "anhtho",
        "cafesua", "nangmai", "thuyenco", "phohanoi", "meoluoi", "dauphong", "suongdem", "hoangyen", "trauvang", "bupsen",
        "chuonchuon", "lamtim", "bienxanh", "comtam", "ongbaba", "traxanh", "kimngan", "vuaphom", "saobang", "dieugiay",
    ];

    /// <summary>Speaks for the house.</summary>
    public static Account Admin { get; } = new() { Id = 1, Name = "admin", Avatar = 16 };

    public static IReadOnlyList<Account> All { get; } = [.. names.Select((name, i) => new Account { Id = 1_001 + i, Name = name, Avatar = i, Gold = 1_000_000 + 370_000L * i })];

    public static Account Someone(Random random) => All[random.Next(All.Count)];

    public static Account? Find(string name) => All.Append(Admin).FirstOrDefault(player => player.Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    public static Account? Find(long id) => All.Append(Admin).FirstOrDefault(player => player.Id == id);

    /// <summary>The name of one of them, also with the number that further ones carry.</summary>
    public static bool IsTheirs(string name) => Find(name.TrimEnd([.. "0123456789"])) != null;

    public static bool Includes(Account player) => player == Admin || All.Contains(player);
}

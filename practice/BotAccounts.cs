namespace Korval.Practice;

/// <summary>The accounts of the bots, which the server controls so that nobody has to play alone. They are not saved.</summary>
public static class BotAccounts
{
    private static readonly string[] lobbyBotNames =
    [
        "havy", "haiau", "giomua", "trongchoai", "banhbao", "tuankiet", "baobinh", "socnau", "tramhuong", "anhtho",
        "cafesua", "nangmai", "thuyenco", "phohanoi", "meoluoi", "dauphong", "suongdem", "hoangyen", "trauvang", "bupsen",
        "chuonchuon", "lamtim", "bienxanh", "comtam", "ongbaba", "traxanh", "kimngan", "vuaphom", "saobang", "dieugiay",
    ];

    private static readonly string[] tableOnlyBotNames =
    [
        "gaurung", "thocon", "raumuong", "bunbohue", "cakho", "chimsao", "domdom", "nguathep", "coxanh", "mattroi",
        "trangkhuyet", "maybay", "hoamai", "hoadao", "hoagao", "hoabuoi", "rungthong", "suoimat", "songhuong", "nuixa",
        "dongque", "lungdoi", "bensong", "caudua", "chodem", "phoco", "hemnho", "ngoilang", "sanvan", "canhdong",
        "banhmi", "banhxeo", "banhcuon", "banhtet", "cheda", "chethung", "suadau", "mitchin", "xoaicat", "buoihong",
        "mantim", "nhanlong", "vaithieu", "chuoihot", "dualeo", "khoailang", "bapluoc", "hatdieu", "goicuon", "chagio",
        "cahoi", "tomhum", "muckho", "ocgiang", "cualua", "cangua", "vitbau", "bocau", "chimse", "vetxanh",
        "sonca", "hoami", "chichbong", "meomun", "meotam", "cunvang", "cunbong", "thonau", "sockien", "nhimnho",
        "ruavang", "ruabien", "cachep", "cavang", "baosao", "voicon", "huoucao", "traurung", "nghedong", "kienlua",
        "ongmat", "buomdem", "desoi", "cocvang", "echop", "omaigung", "keodua", "mutdua", "xichlo", "xedap",
        "taulua", "thuyenthung", "nonla", "aodai", "guocmoc", "khanran", "quatmo", "denlong", "diengio", "saotruc",
        "danbau", "dantranh", "khenla", "phaohoa", "longden", "muaxuan", "nanghe", "giobac", "thuvang", "dongve",
        "suongmai", "cauvong", "tiengve", "gioxoay", "songbac", "bacsau", "chuhai", "cohai", "chutu", "onggiao",
        "chibay", "utmai", "hailua", "sauriet", "bayngot", "lasen", "ngosen", "hatsen", "xoixeo", "chaolong",
    ];

    /// <summary>The account that sends the portal's messages.</summary>
    public static Account Admin { get; } = Create(1, "admin", gold: 0);

    /// <summary>The bots that chat, win jackpots and appear in rankings. They also play at tables.</summary>
    public static IReadOnlyList<Account> LobbyBots { get; } =
        [.. lobbyBotNames.Select(static (name, i) => Create(1_001 + i, name, 1_000_000 + 370_000L * i))];

    /// <summary>
    /// The bots that only play at tables. If more bots are needed, <see cref="BotPool"/> copies those of <see cref="LobbyBots"/>. A copy has a
    /// number after its name, and an id between those of the two lists.
    /// </summary>
    public static IReadOnlyList<Account> TableOnlyBots { get; } =
        [.. tableOnlyBotNames.Select(static (name, i) => Create(10_001 + i, name, 1_000_000 + 70_000L * i))];

    private static readonly Account[] allAccounts = [Admin, .. LobbyBots, .. TableOnlyBots];

    private static Account Create(long id, string name, long gold) =>
        new() { Id = id, Name = name, Avatar = Account.GetInitialAvatar(id), Gold = gold };

    public static Account PickRandom(Random random) => LobbyBots[random.Next(LobbyBots.Count)];

    public static Account? Find(string name) =>
        allAccounts.FirstOrDefault(player => player.Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    public static Account? Find(long id) => allAccounts.FirstOrDefault(player => player.Id == id);

    /// <summary>Whether a name is reserved for bots: it is the name of a bot, or such a name followed by a number.</summary>
    public static bool IsBotName(string name) => Find(name.TrimEnd([.. "0123456789"])) != null;

    public static bool Includes(Account player) => allAccounts.Contains(player);
}
